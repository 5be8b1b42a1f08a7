// Choosing a hero, making one, and completing the looks of one that lacks some.
#include "app/sound/GameSoundManager.h"
#include "core/Analytics.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "data/lookups/Missions.h"
#include "data/tables/TableManager.h"
#include "engine/core/Finisher.h"
#include "engine/storage/Preferences.h"
#include "game/commands/Command.h"
#include "game/commands/account/AccountCommands.h"
#include "game/commands/account/CharacterCommands.h"
#include "game/hero/Player.h"
#include "game/realtime/QvClient.h"
#include "game/village/states/RegionStates.h"
#include "records/Database.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/hero/making/UIPanel_PlayerBuildDetail.h"
#include "ui/hero/making/UIPanel_PlayerCustomizing.h"
#include "ui/hero/making/UIPanel_PlayerSelect.h"

using namespace engine;
using WebClientController::Dec;

namespace {

// How far the device has come with a hero that the player was asked to make.
enum class Creation : int32_t { None, Requested, Unfinished };
constexpr char kCreationKey[] = "SET_CREATE_NEWPLAYER";

void NoteCreation(Creation creation) {
  Preferences& preferences = Engine::Current().Get<Preferences>();
  preferences.SetInt(kCreationKey, static_cast<int32_t>(creation));
  preferences.Save();
}

// Adds so many fields, from "deco1" on. Those for which there is no part are "0".
void AddLooks(ValueMap& request, const std::vector<int32_t>& parts, size_t count) {
  for (size_t i = 0; i < count; ++i) request["deco" + std::to_string(i + 1)] = Dec(i < parts.size() ? parts[i] : 0);
}

ValueMap CreationRequest(const UIPanel_PlayerBuildDetail& panel) {
  const auto hero_class = static_cast<int32_t>(panel.choiceClass);
  ValueMap request{{"player_name", panel.playerName}, {"gender", hero_class - 1}};
  AddLooks(request, panel._customInfo.Keys(), 16);
  for (int32_t question = 1; question <= 5; ++question) request["answer" + Dec(question)] = "0";
  request["choiceclass"] = Dec(hero_class);
  return request;
}

}  // namespace

// ---- The calendars of a hero who logs in ----

namespace {

// Whether the hero stands about, and nothing is open. Not while the scene is being taken down, either.
bool IsAtLeisure(const RegionManager& village) {
  const UIManager* screens = UIManager::Instance();
  const Player* hero = Player::Instance();
  return village.GetState() == ERegionState::Play && screens && hero && hero->IsIdle() &&
         screens->IsShowingPanel(EUIPanelType::Panel_HUD) && !screens->GetShowingTopPanel();
}

// Opens one if a gift waits in it, once on this device for each of its days. A full calendar begins again, so that a
// lower day is as new as a higher one.
Task<> CoOpenCalendar(Ref<RegionManager> village, EUIPanelType type, std::string day_seen, int32_t day) {
  Preferences& preferences = village->engine().Get<Preferences>();
  if (day == 0 || preferences.GetInt(day_seen) == day) co_return;
  const Ref<UIPanel_Base> calendar = co_await UIManager::Instance()->GetPanel(type);
  co_await Until([&] { return IsAtLeisure(*village); });
  if (!calendar) co_return;
  preferences.SetInt(day_seen, day);
  preferences.Save();
  calendar->Show();
  co_await calendar->Closed();
}

Task<> CoOpenCalendars(Ref<RegionManager> village) {
  using enum EUIPanelType;
  co_await Until([&] { return IsAtLeisure(*village); });
  const DBGame_tb_player& hero = TheHero();
  const int32_t month = WaitingDay(hero.attendance_reward), fair = WaitingDay(hero.attendance_event);
  const int32_t week = WaitingDay(hero.attendance_reward_loop);
  co_await CoOpenCalendar(village, Panel_AttendanceReward, "ATTENDANCE_REWARD_LOGIN_COUNT", month);
  co_await CoOpenCalendar(village, Panel_AttendanceLoopReward, "ATTENDANCE_REWARD_LOOP_LOGIN_COUNT", week);
  co_await CoOpenCalendar(village, Panel_AttendanceEvent, "ATTENDANCE_EVENT_LOGIN_COUNT", fair);
}

}  // namespace

// ---- Making and selecting ----

Task<Ref<UIPanel_PlayerBuildDetail>> RegionState_MakingHero::ShowCreation() {
  const auto panel =
      co_await UIManager::Instance()->GetPanel<UIPanel_PlayerBuildDetail>(EUIPanelType::Panel_PlayerBuildDetail);
  if (!panel) co_return panel;
  panel->eventFinish = WhileCurrent([this, panel] { CreatePlayer(panel); });
  panel->eventCancel = {};
  panel->Show();
  co_return panel;
}

void RegionState_MakingHero::CreatePlayer(Ref<UIPanel_PlayerBuildDetail> panel) {
  Analytics::LogEvent("make_character_finish");
  const auto on_created = [this, panel, name = panel->playerName](std::optional<int32_t> id) {
    if (id > 0) return CreateAndSelectPlayer(*id);
    if (!panel) return;
    if (id) TellInBox(286 /* This hero couldn't be made */);
    panel->Show();
    panel->RemainedName(name);
  };
  WebClientController::CreatePlayer(CreationRequest(*panel), WhileCurrent(on_created));
}

// A new hero that cannot be selected is there all the same, so the list has to be loaded anew.
void RegionState_MakingHero::CreateAndSelectPlayer(int32_t player_id) {
  SelectPlayer(player_id, [this](bool is_selected) {
    is_selected ? NoteCreation(Creation::None) : pFsm().ChangeState(ERegionState::Loading, true);
  });
}

void RegionState_MakingHero::SelectPlayer(int32_t player_id, std::function<void(bool is_selected)> answered) {
  constexpr int32_t kSelected = 1, kBarred = -1;
  UIManager::Instance()->HidePanel(EUIPanelType::Panel_PlayerSelect);
  UIManager::Instance()->ShowPanel(EUIPanelType::Panel_Loading);
  const auto on_selected = WhileCurrent([this, answered](int32_t result) {
    if (result == kSelected) StartRoutine(CoEnterToVillage());
    if (result != kSelected) UIManager::Instance()->HidePanel(EUIPanelType::Panel_Loading);
    if (result == kBarred) TellInBox(TextWhenBarred());
    answered(result == kSelected);
  });
  if (GlobalData::Instance()._database->account)
    return WebClientController::SelectAndLoadPlayer(player_id, on_selected);
  WebClientController::GetAccount(WhileCurrent([=](const std::shared_ptr<DBGame_tb_account>& account) {
    account ? WebClientController::SelectAndLoadPlayer(player_id, on_selected) : RegionManager::LogOut();
  }));
}

Task<> RegionState_MakingHero::CoEnterToVillage() {
  engine().clock.time_scale = 1;
  co_await EndOfFrame();
  if (TheHero().tutorial_complete) Manager().StartRoutine(CoOpenCalendars(&Manager()));
  pFsm().ChangeState(ERegionState::Enter, true);
}

// ---- The list of heroes ----

Task<> RegionState_SelectPlayer::SelectPlayerProcess() {
  // After the launch it plays already; who comes from the village has left that one's music behind.
  GameSoundManager::Instance().PlayMusic(sound::BGM_Login, 0.5f, true, 5);
  const auto list = co_await UIManager::Instance()->GetPanel<UIPanel_PlayerSelect>(EUIPanelType::Panel_PlayerSelect);
  if (!list) co_return;
  list->eventEnter = WhileCurrent([this](UIPlayerSelectItem& chosen) {
    if (!chosen._player) return;
    SelectPlayer(chosen._player->id, [](bool is_selected) {
      if (!is_selected) UIManager::Instance()->ShowPanel(EUIPanelType::Panel_PlayerSelect);
    });
  });
  list->eventDeleteFinished = WhileCurrent([this] { OnHeroDeleted(); });
  list->eventNewPlayer = WhileCurrent([this] { StartRoutine(CoMakeAnother()); });
  list->Show();
  ResumeCreation();
}

void RegionState_SelectPlayer::ResumeCreation() {
  const auto creation = static_cast<Creation>(engine().Get<Preferences>().GetInt(kCreationKey));
  auto on_answer = WhileCurrent([this](bool go_on) {
    NoteCreation(go_on ? Creation::Unfinished : Creation::None);
    if (go_on) StartRoutine(CoMakeAnother());
  });
  if (creation == Creation::Requested) on_answer(true);
  if (creation == Creation::Unfinished)
    UIManager::Instance()->ShowMessageBox(
        TableManager::GetString(326 /* Go on making your new hero? */), EMessageBoxType::ConfirmCancel, on_answer,
        TableManager::GetString(327 /* Go on */), TableManager::GetString(328 /* Later */));
}

Task<> RegionState_SelectPlayer::CoMakeAnother() {
  UIManager::Instance()->HidePanel(EUIPanelType::Panel_PlayerSelect);
  const auto creation = co_await ShowCreation();
  if (!creation) co_return;
  creation->eventCancel = [creation] {
    creation->Hide();
    UIManager::Instance()->ShowPanel(EUIPanelType::Panel_PlayerSelect);
  };
}

// Showing the list again reads the heroes anew.
void RegionState_SelectPlayer::OnHeroDeleted() {
  if (GlobalData::Instance()._database->players.empty()) {
    Analytics::LogEvent("start_make_charater");
    return pFsm().ChangeState(ERegionState::BuildPlayer, true);
  }
  UIManager::Instance()->HideAllPanel(false, false);
  StartRoutine(SelectPlayerProcess());
}

Task<> RegionState_BuildPlayer::CoMakeFirst() {
  UIManager::Instance()->HidePanel(EUIPanelType::Panel_PlayerSelect);
  const auto creation = co_await ShowCreation();
  if (creation) creation->HideGoPreviusButton();
}

// ---- Completing a hero's looks ----

Task<> RegionState_ChangeDeco::ShowCustomizing() {
  const auto panel =
      co_await UIManager::Instance()->GetPanel<UIPanel_PlayerCustomizing>(EUIPanelType::Panel_PlayerCustomizing);
  if (!panel) co_return;
  panel->pTweenFade(true);
  panel->Show();
  panel->HideCancelBtn();
  panel->pTweenFade(false);
  panel->_eventConfirm = WhileCurrent([this, panel] {
    panel->Hide();
    StartRoutine(CoCustomizing(panel->pCustomInfo().Keys(), panel->pGender()));
  });
}

Task<> RegionState_ChangeDeco::CoCustomizing(std::vector<int32_t> parts, int32_t gender) {
  UIManager::Instance()->FadeOut(1);
  co_await Seconds(1);

  ValueMap request;
  request["gender"] = gender;
  AddLooks(request, parts, parts.size());
  Job<bool> accepted;
  WebClientController::CustomizePlayer(request, Finisher(accepted));
  while (!accepted.Done()) {
    Tell(288 /* A moment, please */);
    co_await Seconds(2);
  }
  UIManager::Instance()->FadeIn(1);
  if (accepted.Result() != true) co_return co_await ShowCustomizing();

  DBGame_tb_player& hero = TheHero();
  hero.SetDeco(parts);
  hero.gender = gender;
  Player::Instance()->_customizingKeys = parts;
  Player::Instance()->RefreshParts();
  if (QvClient* client = QvClient::Instance()) client->PlayerEvent_Login();
  pFsm().ChangeState(ERegionState::Play, true);
}
