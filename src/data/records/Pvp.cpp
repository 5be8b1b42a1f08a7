/*
 * Sets fallbacks for a PvP log and a raid, and works out where a tomb raider's group of ten levels
 * begins.
 */
#include "records/Pvp.h"

#include "data/records/RecordReader.h"

void DBGame_tb_log_pvp::ReadRest(const engine::ValueMap& dic) {
  if (!Holds(dic, "killer_guild_id")) killer_guild_id = -1;
  if (!Holds(dic, "killed_guild_id")) killed_guild_id = -1;
}

void DBGame_tb_raid::ReadRest(const engine::ValueMap&) { custom_hp = std::max(custom_hp, 0); }

// ---- The tomb ----

void DBGame_tb_player_tomb_raider::OnChallengedAtFirst() {
  current_level = 1;
  current_level_room_index = current_score = 0;
}

// Level 10 gives 1, 11 gives 11 and 25 gives 21; level 0 counts with the first group.
static int32_t GroupStart(int32_t level) {
  if (level == 0) return 1;
  const int32_t rest = level % 10;
  return rest == 0 ? level - 9 : level - rest + 1;
}
int32_t DBGame_tb_player_tomb_raider::GetStartLevelInCurrentGroup() const { return GroupStart(current_level); }
int32_t DBGame_tb_player_tomb_raider::GetStartLevelInMaxGroup() const { return GroupStart(max_level); }
