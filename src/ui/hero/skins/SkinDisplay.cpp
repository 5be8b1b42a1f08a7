/*
 * Tells which skin the hero owns and wears, changes it, and shows a skin's picture, texts and
 * bonuses. A null skin stands for the plain look throughout. A change goes to the server first;
 * only after it agrees is the hero dressed, and then the other players and the local listeners are
 * told. On the display, ShowView alone decides between picture and portrait, for skins and the
 * plain look alike.
 */
#include "ui/hero/skins/SkinDisplay.h"

#include "app/scenes/Scenes.h"
#include "data/PlayedHero.h"
#include "game/combat/HeroStatus.h"
#include "game/commands/account/StatCommands.h"
#include "game/hero/Player.h"
#include "game/party/NetPlayerClient.h"
#include "game/realtime/QvClient.h"
#include "records/Player.h"
#include "ui/hero/HeroScreens.h"

using namespace HeroScreens;

// ---- Owning and wearing ----

int32_t LookOfSkin(const SkinRow* skin) {
  if (skin) return skin->_character_skin_key;
  // The plain look comes from the hero's own table row; without a hero it is 0.
  return PlayedStatus() && PlayedStatus()->_tableInfo ? PlayedStatus()->_tableInfo->_skin : 0;
}

bool IsSkinWorn(const SkinRow* skin) {
  const Player* hero = Player::Instance();
  // Compares looks, not skin keys, so that the plain look can be tested with null as well.
  return hero && hero->pSkinInfo() && hero->pSkinInfo()->_key == LookOfSkin(skin);
}

bool IsSkinOwned(const SkinRow& skin) {
  return std::ranges::any_of(TheHero().skins, [&](const auto& owned) { return owned->skin_id == skin._key; });
}

// `look` is 0 for the plain one.
static Task<> ChangeSkin(Ref<Player> hero, int32_t look, std::function<void()> dressed) {
  const Job<> dressing = look != 0 ? hero->ChangeSkin(look, true, true) : hero->ChangeDefaultSkin(true, true);
  // Others are told only once the hero has finished changing.
  co_await dressing;
  if (IsInVillage() && QvClient::Instance()) QvClient::Instance()->PlayerEvent_ChangeSkin(look);
  NetPlayerClient::Instance().PlayerEvent_ChangeSkin(look);
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnChangedSkin());
  if (dressed) dressed();
}

// `dressed` runs only if the server agrees and the hero still exists when the answer comes. The
// row is held by pointer until then, so it has to outlive the request.
void WearSkin(const SkinRow* skin, std::function<void()> dressed) {
  WebClientController::SetPlayerSkin(skin ? skin->_key : 0, [skin, dressed](bool is_set) {
    if (is_set && Player::Instance())
      engine::Detach(ChangeSkin(Player::Instance(), skin ? skin->_character_skin_key : 0, dressed));
  });
}

// ---- Describing ----

void SkinDisplay::ListDisplayFields(engine::FieldList& fields) {
  fields.AddAll("_container, _name, _desc, _illustration, _uiPortrait, _equipIcon", _container, _name, _desc,
                _illustration, _uiPortrait, _equipIcon);
  fields.AddAll("_bonus, _bonusGold, _bonusSoulStone, _bonusEtc", _bonus, _bonusGold, _bonusSoulStone, _bonusEtc);
  fields.AddAll("_btnZoom, _btnViewType_1, _btnViewType_2, _zoomView, _zoomView_Illustration", _btnZoom, _btnViewType_1,
                _btnViewType_2, _zoomView, _zoomView_Illustration);
}

bool SkinDisplay::ShowSkin(const SkinRow& skin, EViewType view) {
  const bool has_item = Table_Item_Base::GetItem(skin._key) != nullptr;
  const auto* look = Table_Character_Skin::GetItem(skin._character_skin_key);
  // A skin needs both an item row, for its texts, and a look. If either is missing the whole
  // display is hidden and false is returned.
  _container->SetActive(has_item && look);
  if (!has_item || !look) {
    EditorDebug::LogError(has_item ? "Table_Character_Skin is null = " + std::to_string(skin._character_skin_key)
                                   : "Table_Item_Base is null = " + std::to_string(skin._key));
    return false;
  }
  // If the picture cannot be set, the portrait is shown even when the picture view was asked for.
  ShowView(view, SetIcon(*_illustration, look->_image));
  _uiPortrait->Refresh(Player::Instance(), look, false, false);
  _name->SetText(TableManager::GetItemName(skin._key));
  _desc->SetText(TableManager::GetItemDesc(skin._key));
  ShowBonuses(skin, *look);
  return true;
}

void SkinDisplay::ShowPlainLook() {
  _container->SetActive(true);
  ShowView(EViewType::_2, false);
  _uiPortrait->Refresh(Player::Instance(), LookOfSkin(nullptr), false, false, false);
  _name->SetText(TableManager::GetString(242003 /* Just as you are */));
  _desc->SetText("");
  _bonus->SetActive(false);
}

void SkinDisplay::ShowBonuses(const SkinRow& skin, const Table_Character_Skin::Values& look) {
  // Trimmed so that a text of blanks counts as none and does not keep the bonus box open.
  const std::string other(engine::Trim(TableManager::GetString(look._bonus_desc)));
  _bonus->SetActive(skin._bonus_gold > 0 || skin._bonus_cash > 0 || !other.empty());
  ShowLabel(_bonusGold, skin._bonus_gold > 0 ? TableManager::GetString(1041 /* +{0} gold */, skin._bonus_gold) : "");
  // Thousands are grouped: 1500 shows as 1,500.
  ShowLabel(_bonusSoulStone, skin._bonus_cash > 0 ? engine::Format("{0:#,###}", skin._bonus_cash) : "");
  ShowLabel(_bonusEtc, other);
}

void SkinDisplay::ShowView(EViewType view, bool has_picture) {
  // With a picture, view _1 shows it and offers the button for _2, and view _2 does the reverse.
  // Without one, the portrait is shown and both view buttons and the zoom are hidden.
  const bool shows_picture = has_picture && view == EViewType::_1;
  ShowPart(_illustration, shows_picture);
  ShowPart(_uiPortrait, !shows_picture);
  _btnViewType_1->SetActive(has_picture && !shows_picture);
  _btnViewType_2->SetActive(shows_picture);
  _btnZoom->SetActive(has_picture);
}

void SkinDisplay::ChooseView(EViewType view) {
  PlayButtonSound();
  // The view buttons are visible only when there is a picture, so true can be passed here.
  ShowView(view, true);
  OnViewChosen(view);
}

void SkinDisplay::OnBtnZoom() {
  PlayButtonSound();
  _zoomView->SetActive(true);
  _zoomView_Illustration->SetSprite(_illustration->GetSprite());
  // The size is taken from the sprite, so the sprite has to be set first.
  _zoomView_Illustration->SetNativeSize();
}
