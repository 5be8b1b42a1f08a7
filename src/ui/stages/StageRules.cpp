/*
 * Answers questions about stages from the tables and the selected hero's records: their names and
 * goals, what opens them, and how many entries are left. The functions keep no state and ask for
 * TheHero() anew at each call, so answers follow a change of hero. Entries rest on EnterLimit,
 * whose null means that there is no limit, and on the extra tickets that pay once the day's
 * entries are gone. HeroPreference alone writes something, namely to the device's preferences.
 */
#include "ui/stages/StageRules.h"

#include "core/time/TimeUtils.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "data/lookups/Stages.h"
#include "data/tables/TableManager.h"
#include "engine/storage/Preferences.h"
#include "engine/value/Numbers.h"
#include "game/combat/CharacterStatus.h"
#include "game/hero/Player.h"
#include "records/Player.h"

namespace StageRules {

std::string DungeonName(int32_t dungeon_id) {
  const auto* dungeon = Table_Stage_Dungeon::GetItem(dungeon_id);
  return dungeon ? TableManager::GetString(dungeon->_dungeon_name) : "";
}

const Table_Character_Monster::Values* BossOf(const Stage& stage) {
  const auto* bosses = Table_Stage_Monster_Boss::GetItem(stage._key);
  // The first id in the row decides; further ones are not looked at.
  return bosses ? Table_Character_Monster::GetItem(bosses->_id[0]) : nullptr;
}

std::string GoalText(const Stage& stage) {
  const auto* row = Table_Stage_Clear_Condition::GetItem(stage._key);
  const auto text = [&] {
    // A stage without a condition row is treated as None, which ends in the default case and so in
    // an empty text.
    switch (row ? row->_clear_condition : EDungeonClearCondition::None) {
      case EDungeonClearCondition::MonsterKillRate:
      case EDungeonClearCondition::MonsterKillCount: return 513 /* Defeat the monsters */;
      case EDungeonClearCondition::EliteKillRate:
      case EDungeonClearCondition::EliteKillCount: return 247070 /* Defeat the elites */;
      case EDungeonClearCondition::ExploringRate: return 514 /* Explore the rooms */;
      case EDungeonClearCondition::BossKill: return 515 /* Defeat the boss */;
      default: return 0;
    }
  }();
  return text == 0 ? "" : TableManager::GetString(text);
}

std::string_view LevelColorTag(int32_t stage_level, int32_t reach) {
  // The level comes from the live Player while there is one, otherwise from the hero's record. At
  // level 20 with a reach of 14, stage level 19 is green, 20 to 34 yellow and 35 red.
  const int32_t level = Player::Instance() ? Player::Instance()->pStatus()._level : TheHero().stat->level;
  return stage_level > level + reach ? "<color=#DD1818>" : stage_level < level ? "<color=#18DD22>" : "<color=#DDD818>";
}

// ---- Progress ----

const DBGame_tb_player_stage_clear* FindClear(int32_t dungeon_id, int32_t stage_no) {
  return FindStageClear(TheHero(), dungeon_id, stage_no);
}

bool IsOpen(const Stage& stage) { return IsOpenOnMap(TheHero(), stage); }

std::string WhatOpens(const Stage& stage) {
  const bool is_field = IsFieldId(stage._dungeon_id);
  // A field names the stage that opens it in its own row; in a dungeon it is the stage one number
  // lower.
  int32_t dungeon = is_field ? stage._open_condition_dungeon_id : stage._dungeon_id;
  int32_t before = is_field ? stage._open_condition_stage_no : stage._stage_no - 1;
  // Stage 1 has none before it in its dungeon, so the last stage of the dungeon one step lower
  // takes its place: for 7000 that is the last of 6000. `dungeon` changes along with it, and the
  // texts below depend on that.
  if (before == 0) before = LastStageNo(dungeon -= kDungeonIdStep);
  // Stage 8 of dungeon 6000 is named as boss 1-2. If the stage has no row, one of the general
  // texts below is used.
  if (const Stage* last = IsBossStage(before) ? FindStage(dungeon, before) : nullptr) {
    const auto* boss = BossOf(*last);
    return TableManager::GetString(3084 /* Defeat {2} (boss {0}-{1}) first. */, Chapter(dungeon), before / 4,
                                   boss ? TableManager::GetString(boss->_name) : "");
  }
  // For boss stage 8 of dungeon 6000, `before` is 7 and its door number 7 - 1 = 6, so the text
  // names 1-6.
  if (!is_field && IsBossStage(stage._stage_no))
    return TableManager::GetString(3082 /* Clear stage {0}-{1} first. */, Chapter(dungeon), DoorNumber(before));
  return TableManager::GetString(530 /* Clear {0}, stage {1} first. */, DungeonName(dungeon), DoorNumber(before));
}

int32_t HeroPreference::Get() const {
  return engine::Engine::Current().Get<engine::Preferences>().GetInt(engine::Format(key, TheHero().id));
}

void HeroPreference::Set(int32_t value) const {
  auto& preferences = engine::Engine::Current().Get<engine::Preferences>();
  preferences.SetInt(engine::Format(key, TheHero().id), value);
  // Saves at once, so the value does not hang on a later save.
  preferences.Save();
}

// ---- Entries ----

const DBGame_tb_player_stage_limit* EnterLimit(const Stage& stage) {
  for (const auto& limit : TheHero().stages_enter_limit)
    if (limit->dungeon_id == stage._dungeon_id && limit->stage_no == stage._stage_no) return limit.get();
  return nullptr;
}

int32_t ExtraTickets() { return TheHero().stages_extra_enter_ticket->stage_limit_ticket; }
int32_t MopupTickets() { return TheHero().stages_mopping_ticket->stage_mopping_ticket; }

bool CanAffordEntry(const Stage& stage) {
  const auto* limit = EnterLimit(stage);
  // The tickets matter only when a limit exists and is used up. At a cost of 3, two tickets are
  // too few and three will do.
  return !limit || limit->stage_remain_limit >= 1 || ExtraTickets() >= stage._add_enter_cost;
}

int32_t EntriesForMopup(const Stage& stage) {
  const auto* limit = EnterLimit(stage);
  if (!limit) return 0;
  if (limit->stage_remain_limit != 0) return limit->stage_remain_limit;
  // Rounds down: 7 tickets at a cost of 2 pay for 3 entries. The check on the cost also prevents a
  // division by zero.
  return stage._add_enter_cost > 0 ? ExtraTickets() / stage._add_enter_cost : 0;
}

std::string TimeToNewEntries() {
  const int32_t seconds = engine::ToInt32(std::trunc(GlobalData::Instance().pRemainTimeOfToday()));
  return TableManager::GetString(3055 /* Open again in {0} */, TimeUtils::GetRemainTimeString_12(seconds));
}

}  // namespace StageRules
