/*
 * Closes a run by sending the report that fits its kind and then showing a panel or going straight
 * to the village. Enter starts one coroutine per kind of run, and the endings of a stage all pass
 * through CoFinishStage before they report. CoPausedUntil holds the game still during a wait, and
 * CoReportPaused builds on it for reports. Where a panel is shown for a stage or a tower, the
 * OnConfirmResult event leads out; a boss rush may load the dungeon again instead.
 */
#include "game/dungeon/states/DungeonState_Result.h"

#include "app/scenes/SceneController.h"
#include "app/sound/GameSoundManager.h"
#include "core/time/TimeScaler.h"
#include "game/commands/adventures/RaidCommands.h"
#include "game/commands/adventures/TowerCommands.h"
#include "game/dungeon/DungeonClearManager.h"
#include "game/monsters/MonsterManager.h"
#include "game/party/NetPlayerClient.h"
#include "game/realtime/QvClient.h"
#include "records/Pvp.h"
#include "ui/framework/UIManager.h"
#include "ui/stages/results/UIPanel_DungeonClear.h"
#include "ui/stages/results/UIPanel_InfiniteDungeonResult.h"
#include "ui/stages/results/UIPanel_RaidReward.h"

using namespace engine;

// The panel is loaded with the stage, so that the end of the fight does not wait for it.
void DungeonState_Result::OnInited() {
  if (Run().IsTower())
    UI().GetPanel(EUIPanelType::Panel_InfiniteDungeonResult);
  else if (Run()._dungeonEndType == EDungeonEndType::Instance && Run()._dungeonType != EDungeonType::BossRush)
    UI().GetPanel(EUIPanelType::Panel_DungeonClear);
}

void DungeonState_Result::Enter(const StateParameters& parameters) {
  StopMusic();
  // Registered before any panel can open, because confirming the result is what leads to the
  // village. The leading colons pick the global event type, not this class's own EType.
  ObserverSystem::Handler::RegListner(this, ::EType::OnConfirmResult);
  if (Run()._dungeonType == EDungeonType::BossRush) {
    StartRoutine(EndedBossRush());
  } else if (Run()._dungeonEndType == EDungeonEndType::Raid1) {
    StartRoutine(EndedRaid1());
  } else if (Run().IsTower()) {
    StartRoutine(EndedInfiniteDungeon());
  } else {
    LeaveField();
    if (Run()._dungeonType == EDungeonType::Endless) return GoToVillage();  // the server has no report for it
    const auto how = parameters.Get<EType>(0);
    // Whatever is neither Clear nor Dead is handled as giving up.
    StartRoutine(how == EType::Clear ? Clear_Dungeon() : how == EType::Dead ? Dead_InDungeon() : GiveUp_Dungeon());
  }
}

void DungeonState_Result::OnEvent(const ObserverSystem::Msg::Base& msg) {
  if (msg._type == ::EType::OnConfirmResult) GoToVillage();
}

template <class T>
Task<T> DungeonState_Result::CoPausedUntil(Job<T> answer) {
  constexpr auto kOwner = TimeScaler::EPauseOwnerType::RequestDungeonResult;
  TimeScaler::Instance()->Pause(kOwner);
  // The pause lasts exactly as long as this wait, and both calls must name the same owner or the
  // game would stay still.
  T value = co_await answer;
  TimeScaler::Instance()->Resume(kOwner);
  co_return value;
}

template <class T>
Task<std::shared_ptr<T>> DungeonState_Result::CoReportPaused(
    std::function<void(std::function<void(std::shared_ptr<T>)>)> report) {
  // Every call makes a new Job and a new pause, so a repeated report starts afresh. The report is
  // caught by reference, which holds because this coroutine keeps it until CoReport is done.
  const auto ask = [this, &report] {
    Job<std::shared_ptr<T>> answer;
    report(Into(answer));
    return StartRoutine(CoPausedUntil(answer));
  };
  co_return co_await CoReport<T>(ask);
}

// ---- A stage ----

bool DungeonState_Result::IsQuestOnly() {
  // An empty list also gives true, so a run without monsters counts as one for quests only.
  return std::ranges::all_of(Run()._monsters, [](const auto& monster) { return monster->_questId != 0; });
}

Task<> DungeonState_Result::CoFinishStage(EType how) {
  Run()._finish_dungeon = true;
  co_await RealSeconds(0.5f);
  NetPlayerClient& room = NetPlayerClient::Instance();
  // A clear looks at the channel the player is in now, giving up looks at how the stage was
  // entered, and a death never resets the party's stage.
  const bool ends_for_party =
      how == EType::Clear ? room.pChannelType() == EChannelType::Party : how == EType::GiveUp && Run()._isPartyEnterd;
  if (ends_for_party && room.pJoinedRoom()) room.PlayerEvent_Party_ResetStage();
  co_await AllRequestsDone();
}

Task<> DungeonState_Result::Clear_Dungeon() {
  co_await CoFinishStage(EType::Clear);
  // A cleared quest run is not reported at all, whereas CoShowFailure reports first and only then
  // skips the panel.
  if (IsQuestOnly()) co_return GoToVillage();
  const auto report = [] { return ReportClear(true); };
  const Result result = co_await CoReport<DBGame_DungeonClear_Result>(report);
  co_await CoShowResult(result, false);
}

Task<> DungeonState_Result::Dead_InDungeon() {
  using namespace WebClientController;
  co_await CoFinishStage(EType::Dead);
  co_await CoShowFailure(Run()._isPartyEnterd ? Party_DeadInStage : DeadInStage);
}

Task<> DungeonState_Result::GiveUp_Dungeon() {
  using namespace WebClientController;
  co_await CoFinishStage(EType::GiveUp);
  co_await CoShowFailure(Run()._isPartyEnterd ? Party_GiveUpStage : GiveUpStage);
}

Task<> DungeonState_Result::CoShowFailure(std::function<void(std::function<void(Result)>)> report) {
  const Result result = co_await CoReportPaused<DBGame_DungeonClear_Result>(report);
  const bool has_no_panel = Run()._dungeonEndType != EDungeonEndType::Instance || IsQuestOnly();
  // A missing result does not go to the village from here; it falls through to CoShowResult, which
  // returns at once on null.
  if (result && has_no_panel) co_return GoToVillage();
  co_await CoShowResult(result, true);
}

Task<> DungeonState_Result::CoShowResult(Result result, bool is_given_up) {
  if (!result) co_return;
  const auto panel = co_await UI().GetPanel<UIPanel_DungeonClear>(EUIPanelType::Panel_DungeonClear);
  if (!panel) co_return GoToVillage();
  // The panel gets its data before Show, so that it has them when it opens.
  panel->_result = result;
  panel->_is_given_up = is_given_up;
  panel->Show();
}

// ---- A tower ----

Task<> DungeonState_Result::EndedInfiniteDungeon() {
  using namespace WebClientController;
  co_await AllRequestsDone();
  const auto report = [](auto answered) {
    // Only Infinite_Instance takes the plain report; any other tower run is reported as weekly.
    const auto fail =
        Run()._dungeonEndType == EDungeonEndType::Infinite_Instance ? Infinite_Fail : Infinite_Fail_Weekly;
    fail(MonsterManager::Instance()->KillCount(), DungeonClearManager::Instance()->pRoom_Cur(), answered);
  };
  const auto climb = co_await CoReportPaused<DBGame_tb_player_tomb_raider>(report);
  if (!climb) co_return;
  UI().FadeIn(0);

  const auto panel = co_await UI().GetPanel<UIPanel_InfiniteDungeonResult>(EUIPanelType::Panel_InfiniteDungeonResult);
  if (!panel) co_return GoToVillage();
  panel->Show();
  panel->Init(climb->finish_level, climb->is_new_record, climb->rank_total_current, climb->finish_total,
              climb->rank_total, climb->max_total);
}

// ---- A boss rush ----

Task<> DungeonState_Result::EndedBossRush() {
  co_await AllRequestsDone();
  Job<Result> answer;
  WebClientController::ClearBossRushStage(Into(answer), true);
  // The answer is awaited but not looked at: the run goes on to the village or the next entry
  // either way.
  co_await CoPausedUntil(answer);
  if (!Run()._isReEnter) co_return GoToVillage();
  co_await CoReEnterBossRush();
}

Task<> DungeonState_Result::CoReEnterBossRush() {
  StopMusic(0.5f);
  Job<WebClientRespose> entry;
  WebClientController::EnterBossRushStage(Into(entry), true);
  const WebClientRespose answer = co_await entry;
  // The stage is taken over only after a successful entry, since the second test is not reached
  // otherwise.
  if (answer != WebClientRespose::Success || !TakeCurrentStage())
    co_return LeaveWithMessage(509 /* You can't fight this one again right now. */);

  // The music gets at most three seconds to end: from a clock of 120.0 the wait stops at 123.0, or
  // sooner if the music is over.
  const double latest = engine().clock.real_time + 3;
  while (GameSoundManager::Instance().IsPlayingMusic() && engine().clock.real_time < latest) co_await NextFrame();
  UI().ShowWait(false);
  SceneController::LoadScene("Dungeon");
}

// ---- The raid ----

Task<> DungeonState_Result::EndedRaid1() {
  UI().ShowPanel(EUIPanelType::Panel_TimeOver);
  co_await RealSeconds(2);
  co_await AllRequestsDone();
  // Copied once after the open requests are done, so the server, the realtime client and the panel
  // all get the same number.
  const int32_t damage = Run()._raid_total_damage;
  const auto report = [&damage](auto answered) { WebClientController::Raid_Clear(damage, answered); };
  const auto reward = co_await CoReportPaused<DBGame_tb_dungeon_reward>(report);
  if (!reward) co_return;
  if (QvClient* realtime = QvClient::Instance()) realtime->PlayerEvent_RecordRaid(damage);

  if (const auto panel = co_await UI().GetPanel<UIPanel_RaidReward>(EUIPanelType::Panel_RaidReward)) {
    // The value itself means nothing; CoPausedUntil needs a type it can store and return, and so
    // the game stands still until the panel is closed.
    Job<bool> closed;
    panel->_damage = damage;
    panel->_reward = reward;
    panel->Show();
    panel->AfterClose([closed]() mutable { closed.Finish(true); });
    co_await CoPausedUntil(closed);
  }
  GoToVillage();
}
