#include "game/dungeon/LeavingEarly.h"

#include "app/scenes/Scenes.h"
#include "data/PlayedHero.h"
#include "game/dungeon/DungeonClearManager.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/dungeon/DungeonManager.h"
#include "game/field_pvp/PVPSystemManager.h"
#include "game/monsters/MonsterManager.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"

static bool CostsEntry(const DungeonInfo& run) {
  return std::ranges::any_of(TheHero().stages_enter_limit, [&run](const auto& limit) {
    return limit->dungeon_id == run._dungeonID && limit->stage_no == run._stage_no;
  });
}

static bool HasWon() {
  const DungeonManager* stage = DungeonManager::Instance();
  return stage && stage->GetCurrentStateId() >= EDungeonState::Game && DungeonClearManager::Instance()->GetIsSuccess();
}

// The lobby reports it, back in the village.
static bool HasWonDuel() {
  return PVPSystemManager::Instance().GetPVPNormalResult() == PVPSystemManager::EPVPResult::Win;
}

static bool HasKilled() { return MonsterManager::Instance() && MonsterManager::Instance()->KillCount() > 0; }

// The text that tells what is lost: what the run has cost or won, until it has been reported. 0 for nothing.
static int32_t WarningBeforeLeaving(bool by_portal) {
  if (Scene_Base::Is<Scene_PVPNormal>())
    return HasWonDuel() ? 260120 /* Leave without your victory? */ : 605 /* Give up this match? */;
  const DungeonInfo& run = DungeonInfo::Instance();
  if (!Scene_Base::Is<Scene_Dungeon>() || !HeroOrNull() || run._is_reported) return 0;

  const bool is_parade = run._dungeonType == EDungeonType::BossRush;
  if (by_portal && (HasWon() || run.IsTower() || is_parade)) return 0;
  if (is_parade) return 1971 /* Leave the parade? */;
  if (run.IsTower()) return 260121 /* Leave in the middle of a climb? */;
  if (run._dungeonType == EDungeonType::Field) return HasKilled() ? 247084 /* Leave in the middle of a round? */ : 0;
  if (HasWon()) return 260120 /* Leave without your victory? */;
  return CostsEntry(run) ? 247080 /* Leave before the end? */ : 0;
}

void LeaveRunThen(std::function<void()> go_on, bool by_portal) {
  const int32_t warning = WarningBeforeLeaving(by_portal);
  warning == 0 ? go_on() : AskThen(TableManager::GetString(warning), std::move(go_on));
}
