#include "game/dungeon/LeavingEarly.h"

#include "app/scenes/Scenes.h"
#include "data/PlayedHero.h"
#include "game/dungeon/DungeonClearManager.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/monsters/MonsterManager.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"

// What a field's round has brought is paid at its end; a quest's stage costs no entry. On the first visit to where
// guided play teaches, nothing stands in the way out.
static int32_t WarningBeforeLeaving() {
  const DungeonClearManager* score = DungeonClearManager::Instance();
  const DungeonInfo& run = DungeonInfo::Instance();
  if (!Scene_Base::Is<Scene_Dungeon>() || !score || score->GetIsSuccess() || !HeroOrNull()) return 0;
  if (run._dungeonType == EDungeonType::Field) {
    const MonsterManager* monsters = MonsterManager::Instance();
    return monsters && monsters->KillCount() > 0 ? 247084 /* Leave in the middle of a round? */ : 0;
  }
  const auto is_here = [&run](const auto& limit) {
    return limit->dungeon_id == run._dungeonID && limit->stage_no == run._stage_no;
  };
  const bool is_led = run.IsForBeginners() && !TheHero().IsStageCleared(run._dungeonID, run._stage_no);
  const bool costs_entry = !is_led && std::ranges::any_of(TheHero().stages_enter_limit, is_here);
  return costs_entry ? 247080 /* Leave before the end? */ : 0;
}

void LeaveRunThen(std::function<void()> go_on) {
  const int32_t warning = WarningBeforeLeaving();
  warning == 0 ? go_on() : AskThen(TableManager::GetString(warning), std::move(go_on));
}
