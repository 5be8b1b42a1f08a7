#include "ui/hero/skins/UIPanel_SkinItemPopup.h"

#include "app/scenes/Scenes.h"
#include "data/lookups/Looks.h"
#include "game/commands/account/ServiceCommands.h"
#include "game/commands/account/StatCommands.h"
#include "ui/framework/Screens.h"
#include "ui/hero/HeroScreens.h"

using namespace HeroScreens;

REGISTER_COMPONENT(UIPanel_SkinItemPopup);
OPERATIONS(UIPanel_SkinItemPopup, OnBtnClose, OnBtnCloseZoomView, OnBtnZoom, BtnViewType_1, BtnViewType_2, ChangeSkin,
           OnBtnUpgrade);

void UIPanel_SkinItemPopup::ListFields(engine::FieldList& fields) {
  UIPanel_Base::ListFields(fields);
  ListDisplayFields(fields);
  fields.AddAll("_btnEquip, _btnPurchase_upgrade", _btnEquip, _btnPurchase_upgrade);
}

void UIPanel_SkinItemPopup::Init(int32_t skinItemKey) { Init(RowOf<Table_Item_Skin>(skinItemKey)); }

void UIPanel_SkinItemPopup::Init(const SkinRow* skinInfo) {
  _skinInfo = skinInfo;
  if (!_skinInfo) return Hide();
  _zoomView->SetActive(false);
  if (!ShowSkin(*_skinInfo, EViewType::_1)) return;
  _equipIcon->SetActive(false);
  const SkinRow* upgraded = UpgradeOfSkin(_skinInfo->_character_skin_key);
  _btnEquip->SetActive(IsSkinOwned(*_skinInfo) && !IsSkinWorn(_skinInfo));
  _btnPurchase_upgrade->SetActive(IsSkinOwned(*_skinInfo) && upgraded && !IsSkinOwned(*upgraded));
}

void UIPanel_SkinItemPopup::Hide() {
  _uiPortrait->Release();
  UIPanel_Base::Hide();
}

void UIPanel_SkinItemPopup::OnBtnClose(bool isSound) {
  if (isSound) PlayButtonSound();
  Hide();
}

void UIPanel_SkinItemPopup::OnBtnCloseZoomView() {
  PlayButtonSound();
  _zoomView->SetActive(false);
}

void UIPanel_SkinItemPopup::ChangeSkin() {
  if (!IsInVillage()) return TellInBox(1046 /* Only in the village */);
  WearSkin(_skinInfo, Bind(this, [this] { _btnEquip->SetActive(false); }));
}

void UIPanel_SkinItemPopup::OnBtnUpgrade() {
  PlayButtonSound();
  const SkinRow* upgraded = _skinInfo ? UpgradeOfSkin(_skinInfo->_character_skin_key) : nullptr;
  if (!upgraded) return;
  WebClientController::UpgradeSkin(upgraded->_character_skin_key, Bind(this, [this, upgraded](bool is_upgraded) {
                                     if (is_upgraded) WearUpgraded(upgraded);
                                   }));
}

void UIPanel_SkinItemPopup::WearUpgraded(const SkinRow* upgraded) {
  _btnPurchase_upgrade->SetActive(false);
  const std::function<void()> show_it = Bind(this, [this, upgraded] {
    if (object().IsActive()) Init(upgraded);
  });
  WebClientController::GetPlayerSkin([upgraded, show_it](bool is_loaded) {
    if (is_loaded) WearSkin(upgraded, show_it);
  });
}
