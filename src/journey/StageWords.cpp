/*
 * Takes a journey into a stage, waits for the run there to reach a state, and lets the hero die.
 * Entering has three steps that build on each other: the server agrees, DungeonInfo is set up from
 * the selected player's record, and only then the scene is loaded. The waiting goes through
 * Journey::Until, whose conditions check the singletons for null, as these may not exist yet.
 */
#include "app/scenes/SceneController.h"
#include "core/EnumName.h"
#include "data/GlobalData.h"
#include "game/commands/TowerCommands.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/dungeon/DungeonManager.h"
#include "game/hero/Player.h"
#include "journey/Journey.h"
#include "records/Player.h"

// Short cuts for journeys about what happens inside a stage.
namespace journey {

static void AskToEnter(const Table_Stage_Stage::Values& stage, const WebClientController::EntryCallback& done) {
  using namespace WebClientController;
  // Dereferenced unchecked, so every stage row has to name a dungeon that exists.
  const auto& dungeon = *Table_Stage_Dungeon::GetItem(stage._dungeon_id);
  if (dungeon._type == EDungeonType::BossRush) return EnterBossRushStage(done);
  // Both endless kinds are entered with 1, whatever the number of the stage is.
  if (dungeon._end_type == EDungeonEndType::Infinite_Instance) return Infinite_EnterStage(1, done);
  if (dungeon._end_type == EDungeonEndType::Infinite_Weekly_Instance) return Infinite_EnterStage_Weekly(1, done);
  EnterStage(stage._dungeon_id, stage._stage_no, {}, done);
}

static void EnterByKey(Journey& journey, Arguments key) {
  const auto* stage = Table_Stage_Stage::GetItem(static_cast<int32_t>(key.Number()));
  if (!stage) throw Failure("there is no such stage");
  engine::Job<WebClientRespose> entry;
  // The callback fills a copy of the job while the loop below asks the original, so the copies
  // must share one result.
  AskToEnter(*stage, [entry](WebClientRespose answer) mutable { entry.Finish(answer); });
  journey.Until("the server's answer", [&] { return entry.Done(); });
  const auto& record = GlobalData::Instance()._selected_player->current_stage;
  // The record is touched only after a success, because the || stops at the first failure.
  if (entry.Result() != WebClientRespose::Success || !DungeonInfo::Instance().Init(*record, false, false))
    throw Failure("the stage cannot be entered");
  SceneController::LoadScene("Dungeon");
}

static void WaitForRunState(Journey& journey, Arguments arguments) {
  const std::string state = arguments.Word();
  journey.Until("the run to be in " + state, [&] {
    return DungeonManager::Instance() && EnumName(DungeonManager::Instance()->GetCurrentStateId()) == state;
  });
}

static void LetHeroFall(Journey& journey, Arguments) {
  journey.Until("a hero who can fall", [] { return Player::Instance() && !Player::Instance()->IsDied_EnterPortal(); });
  Player::Instance()->Kill(true);
}

AT_START {
  AddWord("enter", EnterByKey);
  AddWord("run", WaitForRunState);
  AddWord("fall", LetHeroFall);
}

}  // namespace journey
