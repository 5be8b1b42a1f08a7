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
  // Gives a better form back for its soul stones.
  void OnBtnRefund();

  void ListFields(engine::FieldList& fields) override;

 private:
  void Upgrade(const SkinRow* upgraded);
  void WearUpgraded(const SkinRow* upgraded);
  void Refund(const SkinRow& skin, const SkinRow* plain);
  // Shows that skin if the page is still open.
  std::function<void()> ThenShow(const SkinRow* skin);
  static void ReloadSkins(std::function<void()> then);

  Ref<SceneObject> _btnEquip, _btnPurchase_upgrade, _btnPurchase_refund;
  const SkinRow* _skinInfo = nullptr;
};
