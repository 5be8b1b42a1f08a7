#pragma once
#include "ui/framework/Widgets.h"

class ItemInfo;

// A square that may hold an item, with marks for "chosen" and "may be chosen".
class UISlotButton final : public Component {
 public:
  std::function<void(UISlotButton&)> eventClick;
  std::shared_ptr<ItemInfo> iteminfo;  // none: it is empty

  void OnClick_Item();
  void ShowSelected(bool show) { ShowPart(_selected, show); }
  void ShowAvailable(bool show) { ShowPart(_available, show); }
  void ShowIcon(bool show) { ShowPart(_icon, show); }
  // After a change of `iteminfo`.
  void SetItemImage() { ShowIcon(iteminfo != nullptr); }

  void OnStarted() override;
  FIELDS(Component, _selected, _available, _icon)

 private:
  static void ShowPart(const Ref<SceneObject>& part, bool show);
  Ref<SceneObject> _selected, _available, _icon;
};
