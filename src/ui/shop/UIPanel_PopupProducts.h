#pragma once
#include "ui/framework/UIPanel_Base.h"

// A showcase of packages. What stands in it is its layout's alone.
class UIPanel_PopupProducts final : public UIPanel_Base {
 public:
  // The only way to open it: a plain Show leaves it hidden.
  void ShowForce();
  void Show() override { Hide(); }
  void Hide() override;
  Task<bool> HideByBackButton() override;
  void OnClick_Close(bool isSound = true);
  void SetPackageItems(bool& isAllBuys) { isAllBuys = true; }

  FIELDS(UIPanel_Base, _template_GoToEvent, _scroll_products, _toggleLockForOneDay)

 private:
  Ref<SceneObject> _template_GoToEvent;
  Ref<ScrollView> _scroll_products;
  Ref<Toggle> _toggleLockForOneDay;
};
