#pragma once
#include "ui/framework/UIPanel_Base.h"
#include "ui/hero/skins/SkinDisplay.h"

// One skin in detail. A hero who owns it may put it on here, or have it upgraded.
class UIPanel_SkinItemPopup final : public UIPanel_Base, public SkinDisplay {
 public:
  // Fill it, after Show. It hides when there is no such skin.
  void Init(int32_t skinItemKey);
  void Init(const SkinRow* skinInfo);
  void Hide() override;
  void OnBtnClose(bool isSound = true);
  void OnBtnCloseZoomView();

  void ChangeSkin();
  // Buys the better form of the skin, and puts that on.
  void OnBtnUpgrade();

  void ListFields(engine::FieldList& fields) override;

 private:
  void WearUpgraded(const SkinRow* upgraded);

  Ref<SceneObject> _btnEquip, _btnPurchase_upgrade;
  const SkinRow* _skinInfo = nullptr;
};
