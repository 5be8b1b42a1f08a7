/*
 * Limits how often a stage can be entered in a day, with tickets for entries beyond that. Each new
 * day RenewEntries writes a fresh row for each limited stage, PayEntries takes from it, and
 * TellEntriesLeft reports the rest.
 */
#include "server/stages/Entries.h"

#include "core/AtStart.h"
#include "data/records/ClearCounters.h"
#include "records/Player.h"
#include "records/Stage.h"
#include "server/Command.h"

using engine::ValueMap;

namespace server {

// Fields are played round after round, and the errands of quests as often as it takes.
static bool IsLimited(const StageRow& stage) { return stage._dungeon_id >= kFirstDungeonId && stage._limit_enter > 0; }

// Starts from an empty list, so unused entries do not carry over. The row's id is the stage's key,
// by which PayEntries finds it.
static void RenewEntries(World&, HeroRecord& hero) {
  hero.stages_enter_limit.clear();
  for (const StageRow* stage : Table_Stage_Stage::_list) {
    if (!IsLimited(*stage)) continue;
    auto& limit = *hero.stages_enter_limit.emplace_back(std::make_shared<DBGame_tb_player_stage_limit>());
    limit.id = stage->_key;
    limit.player_id = hero.id;
    limit.dungeon_id = stage->_dungeon_id;
    limit.stage_no = stage->_stage_no;
    limit.stage_remain_limit = stage->_limit_enter;
  }
}

bool PayEntries(HeroRecord& hero, const StageRow& stage, int32_t count) {
  const auto limit = std::ranges::find(hero.stages_enter_limit, stage._key, &DBGame_tb_player_stage_limit::id);
  // A stage without a row has no limit and costs nothing.
  if (limit == hero.stages_enter_limit.end()) return true;
  int32_t& entries = (*limit)->stage_remain_limit;
  int32_t& tickets = hero.stages_extra_enter_ticket->stage_limit_ticket;
  // For 5 entries with 3 left and a cost of 2, beyond is 2 and 4 tickets are needed; afterwards no
  // entries are left. A cost below 1 means that none can be bought. The check comes before both
  // subtractions, so a refusal changes nothing.
  const int32_t beyond = std::max(count - entries, 0);
  if (beyond > 0 && (stage._add_enter_cost < 1 || tickets < beyond * stage._add_enter_cost)) return false;
  entries -= count - beyond;
  tickets -= beyond * stage._add_enter_cost;
  return true;
}

void TellEntriesLeft(const HeroRecord& hero, ValueMap& entry) {
  entry["stages_enter_limit"] = ToList(hero.stages_enter_limit);
  entry["stage_extra_ticket"] = hero.stages_extra_enter_ticket->ToMap();
}

AT_START { Whenever().new_day.Add(RenewEntries); }

}  // namespace server
