/*
 * Fills a page with one skin and carries out what its owner can do with it: wear it, upgrade it or
 * give it back. Init decides from ownership and from the related forms which of the three buttons
 * appear, and ShowSkin draws the rest. The actions run as chains of callbacks: the player agrees,
 * the server answers, the owned skins are loaded again, and then the page is filled with the form
 * that the hero ends up with. A step that fails ends its chain, so later steps can rely on the
 * earlier ones.
 */
#include "ui/hero/skins/UIPanel_SkinItemPopup.h"

#include "app/scenes/Scenes.h"
#include "data/PlayedHero.h"
#include "data/lookups/Looks.h"
#include "game/commands/Command.h"
#include "game/commands/account/ServiceCommands.h"
#include "game/commands/account/StatCommands.h"
#include "records/Account.h"
#include "ui/framework/Screens.h"
#include "ui/hero/HeroScreens.h"

using namespace HeroScreens;

REGISTER_COMPONENT(UIPanel_SkinItemPopup);
OPERATIONS(UIPanel_SkinItemPopup, OnBtnClose, OnBtnCloseZoomView, OnBtnZoom, BtnViewType_1, BtnViewType_2, ChangeSkin,
           OnBtnUpgrade, OnBtnRefund);

void UIPanel_SkinItemPopup::ListFields(engine::FieldList& fields) {
  UIPanel_Base::ListFields(fields);
  ListDisplayFields(fields);
  fields.AddAll("_btnEquip, _btnPurchase_upgrade, _btnPurchase_refund", _btnEquip, _btnPurchase_upgrade,
                _btnPurchase_refund);
}

void UIPanel_SkinItemPopup::Init(int32_t skinItemKey) { Init(RowOf<Table_Item_Skin>(skinItemKey)); }

void UIPanel_SkinItemPopup::Init(const SkinRow* skinInfo) {
  _skinInfo = skinInfo;
  // A null row closes the page, which is also what becomes of a key that RowOf cannot find.
  if (!_skinInfo) return Hide();
  _zoomView->SetActive(false);
  if (!ShowSkin(*_skinInfo, EViewType::_1)) return;
  _equipIcon->SetActive(false);
  // The finer form is looked up by the key of the look, not by that of the item.
  const SkinRow* upgraded = UpgradeOfSkin(_skinInfo->_character_skin_key);
  _btnEquip->SetActive(IsSkinOwned(*_skinInfo) && !IsSkinWorn(_skinInfo));
  // Three things must hold: the hero owns this form, a finer one exists, and that one is not owned
  // yet. Once it is bought, the plain form's page offers no upgrade.
  _btnPurchase_upgrade->SetActive(IsSkinOwned(*_skinInfo) && upgraded && !IsSkinOwned(*upgraded));
  // Only a form that was made from a plainer one can be given back, as the hero needs something to
  // fall back to.
  _btnPurchase_refund->SetActive(IsSkinOwned(*_skinInfo) && PlainFormOf(*_skinInfo));
}

void UIPanel_SkinItemPopup::Hide() {
  // The portrait is let go before the page closes. Closing by the button comes through here as
  // well.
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
  // The village is checked at the press, not in Init, so the button can be seen elsewhere but only
  // explains itself.
  if (!IsInVillage()) return TellInBox(1046 /* Only in the village */);
  WearSkin(_skinInfo, Bind(this, [this] {
             Tell(1957 /* A perfect fit! */);
             // The skin is now worn, and what is worn has no equip button, as in Init.
             _btnEquip->SetActive(false);
           }));
}

void UIPanel_SkinItemPopup::OnBtnUpgrade() {
  PlayButtonSound();
  // The finer form is looked up again at the press, and the action ends quietly if there is none.
  const SkinRow* upgraded = _skinInfo ? UpgradeOfSkin(_skinInfo->_character_skin_key) : nullptr;
  if (!upgraded) return;
  // Having exactly the price is enough. The check comes before the question, so a player who
  // cannot pay is sent to the shop and not asked to agree first.
  if (TheAccount().Cash() < kSkinUpgradePrice)
    return WebClientController::OfferCashShop(378 /* Not enough soul stones. Visit the shop? */);
  AskThen(TableManager::GetString(242088 /* Have {0} made finer? */, TableManager::GetItemName(_skinInfo->_key),
                                  kSkinUpgradePrice),
          Bind(this, [this, upgraded] { Upgrade(upgraded); }));
}

void UIPanel_SkinItemPopup::Upgrade(const SkinRow* upgraded) {
  // The server is given the look key of the finer form, not that of the one on the page.
  WebClientController::UpgradeSkin(upgraded->_character_skin_key, Bind(this, [this, upgraded](bool is_upgraded) {
                                     is_upgraded ? WearUpgraded(upgraded) : Tell(420 /* That didn't work */);
                                   }));
}

void UIPanel_SkinItemPopup::WearUpgraded(const SkinRow* upgraded) {
  // The button goes before the reload starts, so that a second press cannot buy the same form
  // while the answer is on its way.
  _btnPurchase_upgrade->SetActive(false);
  // The order matters: the list of owned skins must hold the new form before the hero puts it on,
  // and the page is filled last, when the form is both owned and worn.
  ReloadSkins([upgraded, show_it = ThenShow(upgraded)] { WearSkin(upgraded, show_it); });
}

// What is worn cannot be given back, so the hero puts on the form that it keeps.
void UIPanel_SkinItemPopup::OnBtnRefund() {
  PlayButtonSound();
  const SkinRow* plain = _skinInfo ? PlainFormOf(*_skinInfo) : nullptr;
  if (!plain) return;
  // The skin is captured with the question, so the answer concerns the skin that was asked about
  // even if the page has been filled with another since.
  AskThen(TableManager::GetString(242089 /* Give {0} back? */, TableManager::GetItemName(_skinInfo->_key),
                                  kSkinUpgradePrice),
          Bind(this, [this, plain, skin = _skinInfo] {
            const std::function<void()> give_back = Bind(this, [this, plain, skin] { Refund(*skin, plain); });
            // For a worn skin the refund waits until the server has agreed to the change of
            // clothes. If it refuses, give_back is not called and the skin is kept.
            IsSkinWorn(skin) ? WearSkin(plain, give_back) : give_back();
          }));
}

void UIPanel_SkinItemPopup::Refund(const SkinRow& skin, const SkinRow* plain) {
  WebClientController::RefundSkin(skin._character_skin_key, Bind(this, [this, plain](bool is_returned) {
                                    // After the refund the page moves on to the plain form, since
                                    // the one it showed is no longer owned.
                                    is_returned ? ReloadSkins(ThenShow(plain)) : Tell(420 /* That didn't work */);
                                  }));
}

std::function<void()> UIPanel_SkinItemPopup::ThenShow(const SkinRow* skin) {
  return Bind(this, [this, skin] {
    // The reply can come after the player has closed the page, and then it must not be filled
    // again.
    if (object().IsActive()) Init(skin);
  });
}

// The wardrobe hears of it, too.
void UIPanel_SkinItemPopup::ReloadSkins(std::function<void()> then) {
  // Listeners are told before `then` runs, so they see the new list before the hero is dressed or
  // the page is filled. A failed load does neither.
  WebClientController::GetPlayerSkin([then](bool is_loaded) {
    if (!is_loaded) return;
    ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnUpdatePlayerSkin());
    then();
  });
}
