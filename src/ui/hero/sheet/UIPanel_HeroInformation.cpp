// The hero's window: opening and closing, its tabs, its picture and introduction, and the ways to other screens.
#include "ui/hero/sheet/UIPanel_HeroInformation.h"

#include "app/scenes/Scenes.h"
#include "core/GameUtils.h"
#include "core/text/OthersWords.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "data/lookups/CashShop.h"
#include "engine/device/Device.h"
#include "game/combat/HeroStatus.h"
#include "game/commands/account/CharacterCommands.h"
#include "game/commands/social/FriendCommands.h"
#include "game/hero/Player.h"
#include "game/village/SCNetPlayer.h"
#include "records/Account.h"
#include "records/Channel.h"
#include "records/Database.h"
#include "records/Guild.h"
#include "records/Player.h"
#include "records/Shop.h"
#include "ui/framework/Screens.h"
#include "ui/hero/HeroScreens.h"
#include "ui/hero/portraits/UIPortrait.h"
#include "ui/shop/UIPanel_CashShop.h"
#include "ui/social/mail/UIPanel_PlayerMailbox.h"

using namespace HeroScreens;
using ObserverSystem::Handler;

REGISTER_COMPONENT(UIPanel_HeroInformation_StatButton);
REGISTER_COMPONENT(UIPanel_HeroInformation);
OPERATIONS(UIPanel_HeroInformation, OnClick_Close, OnTabBtn_Base, OnTabBtn_Detail, OnTabBtn_Upgrade, OnClick_STR,
           OnClick_INT, OnClick_CON, OnClick_WIS, OnClick_DEX, OnClick_LUK, OnClick_Save, OnClick_Cancel,
           OnClick_Cancel_2, OnBtnZoom, OnBtnZoomOut, OnClick_ShowSelfIntroduction, OnClick_CloseSelfIntroduction,
           OnClick_WriteSelfIntroduction, OnClick_Share, OnClick_AddFriend, OnClick_InvateParty, OnClick_WriteMail,
           OnClick_ShowGuild, OnClick_Skills, OnBtnSkin, OnBtnPet, OnBtnPetChange, OnBtnAutoSkill,
           OnClick_ShowChangeName, OnClick_SoulAdd, OnClick_GoldAdd, OnClick_Tickets, OnClick_QuestReward,
           OnClick_ADsReward);

// ---- Opening and closing ----

void UIPanel_HeroInformation::OnCreated() {
  UIPanel_Base::OnCreated();
  _player_stat->UpdateStat();
}

void UIPanel_HeroInformation::Init(Hero* hero, const EquipMap* equips, std::function<void()> onHide) {
  // The unsaved points belong to the hero shown so far, so they are taken back before SetHero puts
  // another in its place.
  if (HasUnsavedPoints()) Rollback();
  SetHero(hero, equips, std::move(onHide));
  if (!_hero) return;
  _name = _hero->pHeroStatus()->_name;
  if (IsOwnHero()) Player::Instance()->OnChangedDbStat();
  // An avatar's numbers leave out its equipment after its player has reported new ones.
  if (auto* avatar = dynamic_cast<RemoteHero*>(hero)) avatar->WorkOutStatus();
  CloseZoom();
  // Index 2 is the Upgrade tab, since the tab types start at 1. Another's sheet has no such tab,
  // so it goes to the first one in case Upgrade was left open.
  _tabBtns[2]->object().SetActive(IsOwnHero());
  if (!IsOwnHero()) _tabBtns[0]->SetOn(true);
  Refresh();
  if (!IsOwnHero()) AskForIntroduction();
  if (dynamic_cast<SCNetPlayer*>(hero)) _btn_show_guild->interactable = false;
  // Writes soul and gold at once instead of a frame later.
  OnFrame();
}

void UIPanel_HeroInformation::Show() {
  UIPanel_Base::Show();
  // A callback left from the hero before must not run for the next one. Init brings the new one,
  // which is why it has to follow Show.
  _onHide = nullptr;
  Handler::RegListner(this, EType::OnChangedSkin);
  Handler::RegListner(this, EType::OnChangedPet);
  Handler::RegListner(this, EType::OnChangedSkillQuick);
  const auto chosen = std::ranges::find_if(_tabBtns, [](const auto& tab) { return tab->IsOn(); });
  // Toggles count from 0 and tab types from 1, with 0 for None: the second toggle, at index 1,
  // gives 2, which is Detail.
  if (chosen != _tabBtns.end()) ShowTab(static_cast<ETabType>(chosen - _tabBtns.begin() + 1));
  _isBackButton = true;
  _player_stat->UpdateStat();
  btnChangeName->SetActive(TheHero().change_name_count > 0);
  _btn_quest_gifts->SetActive(IsOffered(kMoreFromQuests, TheHero()));
  _btn_film_gifts->SetActive(IsOffered(kDoubleFromFilms, TheHero()));
}

void UIPanel_HeroInformation::Hide() {
  if (HasUnsavedPoints()) Rollback();
  // Runs after the rollback, so that the callback finds the hero without its unsaved points.
  RunOnHide();
  UIPanel_Base::Hide();
  _uiPortrait->Release();
  CloseZoom();
  Handler::RemoveListner(this);
}

// Each press takes away one layer: first the zoomed picture, then the introduction's popup, and at
// last the window. While _isBackButton is off, nothing closes.
Task<bool> UIPanel_HeroInformation::HideByBackButton() {
  if (!_isBackButton) co_return false;
  if (_zoom->IsActive()) {
    CloseZoom();
  } else if (_popup_selfIntroduction->IsActive()) {
    _popup_selfIntroduction->SetActive(false);
  } else {
    Close();
  }
  co_return true;
}

void UIPanel_HeroInformation::OnClick_Close() {
  PlayButtonSound();
  Close();
}

// The hero is worked out from its record once more, so that an upgrade just bought counts from now on.
void UIPanel_HeroInformation::Close() {
  Rollback();
  Hide();
}

void UIPanel_HeroInformation::Refresh() {
  ShowEquipment();
  ShowSkills();
  RefreshSheet();
  ShowPortrait();
}

void UIPanel_HeroInformation::OnFrame() {
  const auto follow = [](int64_t amount, int64_t& written, Text& text) {
    // The exchange stores the new amount and returns the old one, so the text is formatted only
    // when the amount has changed. Both start at -1, which gets even a balance of 0 written the
    // first time.
    if (std::exchange(written, amount) != amount) text.SetText(engine::Format("{0:N0}", amount));
  };
  follow(TheAccount().Cash(), _soul, *_textSoul);
  follow(TheHero().gold, _gold, *_textGold);
}

void UIPanel_HeroInformation::OnEvent(const ObserverSystem::Msg::Base& msg) {
  if (!_hero) return;
  if (msg._type == EType::OnChangedSkillQuick) return ShowSkills();
  // A change of pet redraws the portrait for whichever hero is shown, a change of skin only for
  // the player's own.
  if (msg._type == EType::OnChangedPet || IsOwnHero()) ShowPortrait();
}

// ---- Tabs ----

void UIPanel_HeroInformation::OnTabBtn(ETabType type) {
  if (type == _tabType) return;
  PlayButtonSound();
  // Only a toggle that is on opens its tab. The rollback follows either way, so unsaved points do
  // not survive a move from Detail to Base.
  if (_tabBtns[static_cast<size_t>(type) - 1]->IsOn()) ShowTab(type);
  Rollback();
}

void UIPanel_HeroInformation::ShowTab(ETabType type) {
  _tabType = type;
  _gbjBase->SetActive(type == ETabType::Base);
  _gbjDetail->SetActive(type == ETabType::Detail);
  _gbjUpgrade->SetActive(type == ETabType::Upgrade);
  // The upgrades are read anew each time their tab opens.
  if (type == ETabType::Upgrade) _playerinfo_upgrade->RefreshUpgradeInfo();
}

// ---- The picture ----

void UIPanel_HeroInformation::OnBtnZoom() {
  PlayButtonSound();
  _zoom->SetActive(true);
  // The order of the checks matters: the picture is only looked for once there is a hero with a
  // skin. If any step fails, the live portrait takes its place.
  const bool has_picture = _hero && _hero->pSkinInfo() && SetIcon(*_illustration, _hero->pSkinInfo()->_image);
  ShowPart(_illustration, has_picture);
  if (!has_picture) _zoomPortrait->Refresh(_hero.get());
}

void UIPanel_HeroInformation::OnBtnZoomOut() {
  PlayButtonSound();
  CloseZoom();
}

void UIPanel_HeroInformation::CloseZoom() {
  _zoom->SetActive(false);
  // Either the picture or the portrait may have been in use, so both are emptied. The portrait's
  // figure goes back to its pool.
  _illustration->SetSprite(nullptr);
  _zoomPortrait->Release();
}

// ---- The introduction ----

void UIPanel_HeroInformation::ShowIntroduction() {
  const std::string& introduction = _hero->pHeroStatus()->_introduction;
  _self_introduction->SetText(ShownText(introduction));
  _others_introduction->SetText(introduction.empty() ? TableManager::GetString(242085 /* A traveller of few words. */)
                                                     : ShownText(introduction));
  // The field gets the hero's own words and stays empty if there are none. The stock sentence
  // shown to others must not end up there, or it could be saved as the hero's.
  _input_selfintroduction->SetText(Utils::PlainSigns(introduction));
}

// An avatar comes without these words. A hero made from its record has them, and no key.
void UIPanel_HeroInformation::AskForIntroduction() {
  const auto show = [this, hero = _hero](const std::shared_ptr<DBGame_tb_player>& player) {
    // The answer may come after the sheet has moved on to another hero or lost this one. Comparing
    // with the hero that was asked about keeps one player's words off another's sheet.
    if (!player || !hero || !(hero == _hero)) return;
    hero->pHeroStatus()->_introduction = player->introduction;
    ShowIntroduction();
  };
  WebClientController::SelectViewPlayer(_hero->pUniqueKey(), Bind(this, show));
}

void UIPanel_HeroInformation::OnClick_ShowSelfIntroduction() {
  PlayButtonSound();
  _popup_selfIntroduction->SetActive(IsOwnHero());
}

void UIPanel_HeroInformation::OnClick_CloseSelfIntroduction() {
  PlayButtonSound();
  _popup_selfIntroduction->SetActive(false);
}

void UIPanel_HeroInformation::OnClick_WriteSelfIntroduction() {
  constexpr size_t kLongest = 255;
  OnClick_CloseSelfIntroduction();
  // The text is cut to 255 before it is cleaned, and the cleaned form is compared below, so words
  // that come out the same as the present ones cause no request.
  const std::string text = Utils::CleanWords(engine::CutText(_input_selfintroduction->GetText(), 0, kLongest));
  if (!_hero || text == _hero->pHeroStatus()->_introduction) return;
  WebClientController::Player_WriteSelfIntroduction(text, Bind(this, [this, text](bool is_saved) {
                                                      is_saved ? OnIntroductionSaved(text)
                                                               : Tell(242000 /* Your introduction stays as it was */);
                                                      // Runs after a failure too, which puts the stored
                                                      // words back into the input field.
                                                      if (_hero) ShowIntroduction();
                                                    }));
}

void UIPanel_HeroInformation::OnIntroductionSaved(const std::string& text) {
  Tell(1006 /* Saved */);
  // The words are held twice, in the status and in the record behind it. Both are written, so that
  // the two keep agreeing.
  if (Player* player = Player::Instance())
    player->pHeroStatus()->_dbStat->_introduction = player->pHeroStatus()->_introduction = text;
  AnnounceStatus();
}

// The line that tells where to get the game, on phones.
static std::string StoreLink() {
  const std::string platform = GameUtils::GetPlatformName();
  const auto& configs = GlobalData::Instance()._database->cmsDB->configs;
  // Each platform other than Android looks up the iOS entry. An undefined platform or a missing
  // entry gives an empty line, and the shared text then ends after the stats.
  const auto link = configs.find(platform == "Android" ? "http_android_url" : "http_ios_url");
  if (platform == "undefined" || link == configs.end()) return "";
  return TableManager::GetString(1010 /* Come and play: {0} */, link->second);
}

void UIPanel_HeroInformation::OnClick_Share() {
  PlayButtonSound();
  if (!_hero) return Tell(242090 /* This hero has just left */);
  const HeroStatus& hero = *_hero->pHeroStatus();
  engine().Get<engine::Device>().SetClipboard(
      hero._name + TableManager::GetString(1007 /* , keeper of a lantern */) +
      TableManager::GetString(1008 /* Level {0} */, hero._level) +
      TableManager::GetString(1009 /* the stats */, hero._str, hero._dex, hero._int, hero._con, hero._wis, hero._luk) +
      StoreLink());
  Tell(242001 /* Copied */);
}

// ---- Other players ----

void UIPanel_HeroInformation::OnClick_AddFriend() {
  PlayButtonSound();
  WebClientController::Friend_Request(_name);
}

void UIPanel_HeroInformation::OnClick_InvateParty() {
  constexpr int32_t kPartyLevel = 3;
  PlayButtonSound();
  if (!_hero) return;
  // The player's own level is checked before the other's. Both need at least 3, so at level 2 the
  // player is told about the rule whoever was picked.
  if (PlayedLevel() < kPartyLevel) return TellInBox(1011 /* Parties from level 3 */);
  // Names are chosen by players, so signs in them that would count as markup are escaped before
  // they go into a message.
  const std::string name = engine::EscapeMarkup(_hero->pHeroStatus()->_name);
  if (_hero->pHeroStatus()->_level < kPartyLevel) return TellInBox(1012 /* {0} is too young */, name);
  AskThen(TableManager::GetString(1013 /* Invite {0}? */, name), Bind(this, &UIPanel_HeroInformation::Hide));
}

void UIPanel_HeroInformation::OnClick_WriteMail() {
  PlayButtonSound();
  UIPanel_PlayerMailbox::WriteTo(_name);
}

// ---- Other screens ----

void UIPanel_HeroInformation::Open(EUIPanelType panel) {
  PlayButtonSound();
  OpenPanel(panel);
}

void UIPanel_HeroInformation::OnClick_ShowGuild() {
  using ObserverSystem::Msg::GuildCommand;
  // The last step of the lesson turns the guild button on without looking at whose sheet it is, so
  // village avatars are turned away here as well.
  if (dynamic_cast<SCNetPlayer*>(_hero.get())) return;
  PlayButtonSound();
  // Has to come before the panel opens, for the message below reads the guild's id through
  // guild_info.
  if (!TheHero().HasMyGuild()) return Tell(242002 /* You are in no guild */);
  OpenPanel(EUIPanelType::Panel_Guild, [](UIPanel_Base&) {
    // Sent from the callback of the opening, so that the guild panel is there to hear which page
    // to show.
    Handler::Broadcast(GuildCommand(GuildCommand::GotoGuildInfo, TheHero().guild_info->guild->id));
  });
}

void UIPanel_HeroInformation::OnBtnSkin() {
  // Skins can be changed only in the village; elsewhere a box says so, and the sheet stays as it
  // is.
  if (IsInVillage()) return Open(EUIPanelType::Panel_PlayerSkin);
  PlayButtonSound();
  TellInBox(1005 /* Only in the village */);
}

void UIPanel_HeroInformation::OnClick_Skills() { Open(EUIPanelType::Panel_SkillManage); }
void UIPanel_HeroInformation::OnBtnPet() { Open(EUIPanelType::Panel_PlayerPet); }
void UIPanel_HeroInformation::OnBtnPetChange() { Open(EUIPanelType::Panel_PlayerPetChange); }
void UIPanel_HeroInformation::OnBtnAutoSkill() { Open(EUIPanelType::Panel_PlayerAutoSkill); }
void UIPanel_HeroInformation::OnClick_ShowChangeName() { Open(EUIPanelType::Panel_ChangeName); }

// The page is turned in a callback that receives the shop, since there is no shop panel to speak
// to before it has opened.
static void OpenShopFromSheet(std::function<void(UIPanel_CashShop&)> turn_page) {
  PlayButtonSound();
  OpenPanel<UIPanel_CashShop>(EUIPanelType::Panel_CashShop, std::move(turn_page));
}

static void OfferPackageOnce(int32_t lasting_item) {
  // The gift buttons were shown or hidden in Show. The offer is checked again at the press, as it
  // may have ended while the sheet stood open.
  if (IsOffered(lasting_item, TheHero())) OpenShopFromSheet([](UIPanel_CashShop& shop) { shop.GoToPackage(); });
}

void UIPanel_HeroInformation::OnClick_SoulAdd() {
  OpenShopFromSheet([](UIPanel_CashShop& shop) { shop.GoToSoul(); });
}

void UIPanel_HeroInformation::OnClick_GoldAdd() {
  OpenShopFromSheet([](UIPanel_CashShop& shop) { shop.GoToGold(); });
}

void UIPanel_HeroInformation::OnClick_Tickets() {
  OpenShopFromSheet([](UIPanel_CashShop& shop) { shop.GoToEtc(1339 /* a ticket */); });
}

void UIPanel_HeroInformation::OnClick_QuestReward() { OfferPackageOnce(kMoreFromQuests); }
void UIPanel_HeroInformation::OnClick_ADsReward() { OfferPackageOnce(kDoubleFromFilms); }

// ---- The lesson about stats ----

void UIPanel_HeroInformation::SetWaysOutInteractable(bool on) {
  // The device's back button is not among these. It follows _isBackButton, which has to be set
  // separately.
  for (const auto& button : {_btn_close, _btn_save, _btn_cancel, _btn_cancel_2, _btn_cancel_3})
    button->interactable = on;
}

void UIPanel_HeroInformation::Tutorial_Stat_Step_1() {
  SetWaysOutInteractable(false);
  _btn_show_guild->interactable = false;
}

void UIPanel_HeroInformation::Tutorial_Stat_Step_2() {
  SetWaysOutInteractable(false);
  // Covers all buttons below the Detail tab, those for the stats included. The guild button is
  // left as the first step set it.
  engine::SetButtonsInteractable(*_gbjDetail, false, true);
}

void UIPanel_HeroInformation::Tutorial_Stat_Step_3() {
  // Undoes both earlier steps at once, so whatever they lock has to be freed here too.
  SetWaysOutInteractable(true);
  _btn_show_guild->interactable = true;
  engine::SetButtonsInteractable(*_gbjDetail, true, true);
}
