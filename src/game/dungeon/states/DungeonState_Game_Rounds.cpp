#include "app/AppInitializer.h"
#include "app/scenes/SceneController.h"
#include "app/sound/GameSoundManager.h"
#include "core/EditorDebug.h"
#include "core/GameOption.h"
#include "data/GlobalDefines.h"
#include "data/PlayedHero.h"
#include "data/tables/TableManager.h"
#include "game/commands/adventures/StageCommands.h"
#include "game/dungeon/DungeonClearManager.h"
#include "game/dungeon/states/DungeonState_Game.h"
#include "game/hero/Player.h"
#include "game/map/drops/DropItemManager.h"
#include "game/monsters/MonsterManager.h"
#include "game/party/Together.h"
#include "net/http/WebClient.h"
#include "records/Player.h"
#include "records/Stage.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UIPanel_Base.h"

using namespace engine;

// A field is played in rounds, all in one scene. To the server each is a stage of its own: it is reported when all its
// monsters are dead, and the same stage is entered again for the next ones.

Task<> DungeonState_Game::CoCheckStageClear() {
  if (Run()._dungeonType == EDungeonType::Endless) co_return;
  for (bool goes_on = true; goes_on;) {
    co_await Until(
        [] { return DungeonClearManager::Instance()->GetIsSuccess() && WebClient::Instance().IsAllTaskDone(); });
    goes_on = co_await CoRequestEndlessFieldInfo();
  }
}

Task<bool> DungeonState_Game::CoRequestEndlessFieldInfo() {
  constexpr float kFade = 0.25f;
  if (Me().IsDied_EnterPortal() && !Together::IsOn()) co_return false;
  const auto result = co_await ReportClear(false);
  if (!result) {
    // The field stays open, but no further round comes: without a word the player would wait for one.
    EditorDebug::Log("NO RESULT");
    UI().ShowMessageBox(TableManager::GetString(258000 /* The result of this round got lost */));
    co_return false;
  }
  CelebrateRound(*result);
  ++Run()._field_round;
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnStageClear(Run()._dungeonID, Run()._stage_no));

  // The next round is made ready while the player looks at what this one gave.
  const Job<bool> next_round = StartRoutine(CoEnterToEndlessStage());
  co_await Seconds(GlobalDefines::_StageRestartWaitTime);
  const Ref<UIPanel_Base> level_up = co_await UI().GetPanel(EUIPanelType::Panel_PlayerLevelUp);
  while (level_up && level_up->IsShow()) co_await NextFrame();
  UI().FadeOut(kFade, true);
  const bool is_ready = co_await next_round;

  if (Run()._field_round > Run()._field_round_max) {
    LeaveField();
    GoToVillage();
    co_return false;
  }
  UI().FadeIn(kFade, true);
  if (is_ready) {
    ObserverSystem::Handler::Broadcast(
        ObserverSystem::Msg::OnStageRestart(Run()._dungeonID, Run()._stage_no, Run()._field_round));
  } else {
    LeaveField();
    LeaveWithMessage(168 /* The way is blocked. */);
  }
  co_return is_ready;
}

// The music makes way for a new level, and takes a breath every sixth round.
void DungeonState_Game::CelebrateRound(const DBGame_DungeonClear_Result& result) {
  if (ShowLevelUp()) {
    StopMusic(0);
    PlayDungeonBGM(2);
  } else if (Run()._field_round % 6 == 5) {
    StopMusic(7);
    PlayDungeonBGM(7);
  }
  ShowGains(result);
  GameSoundManager::Instance().PlaySFXWithTableNoTask(sound::Field_Round_Clear);
  if (result.exp > 0) Tell(158 /* You gained {0:N0} experience. */, result.exp);
  Me().RefreshStatus(TheHero().GetDBStat());
}

Task<bool> DungeonState_Game::CoEnterToEndlessStage() {
  constexpr size_t kInstantPetBoost = 4;
  if (Me().IsDied_EnterPortal() && !Together::IsOn()) co_return false;
  GameSoundManager::Instance().PlaySFXWithTableNoTask(sound::Field_Begin, {.delay = 0.5f});
  const WebClientController::Boosts boosts = GameOption::Instance().last_dungeon_boost;
  Job<WebClientRespose> entry;
  WebClientController::EnterStage(Run()._dungeonID, Run()._stage_no, boosts, Into(entry), false);
  const WebClientRespose answer = co_await entry;
  if (answer == WebClientRespose::NoDungeonData || answer == WebClientRespose::NotAvailable) {
    UI().ShowMessageBox(TableManager::GetString(168 /* The way is blocked. */), EMessageBoxType::OK, [](bool) {
      AppInitializer::Instance().LogoutProcess();
      SceneController::LoadScene("Logo");
    });
    StopRoutines();
    co_return false;
  }
  if (answer != WebClientRespose::Success || !TakeCurrentStage(boosts[kInstantPetBoost])) {
    // The log says: the way into the dungeon has failed.
    EditorDebug::Log("던전 입장 실패! (WebClientRespose)enter_ret = " + EnumName(answer));
    co_return false;
  }

  // Those who are cleared away must not count for the new round.
  MonsterManager& monsters = *MonsterManager::Instance();
  monsters.Clear();
  DungeonClearManager::Instance()->Init();
  DropItemManager::Instance()->DespawnAll();
  DungeonSpawnInfo::Instance().ClearMonsterInfos();
  monsters.SetSpawnInfos(true);
  co_await monsters.SpawnMonsters();
  co_return true;
}
