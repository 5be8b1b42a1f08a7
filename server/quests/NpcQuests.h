#pragma once
#include "server/World.h"

// What the quests of NPCs ask of stages.
namespace server {

// Monsters that stand in a stage because a quest wants them defeated.
struct Quarry {
  int32_t quest_id, monster_id;
  int32_t level;  // its strength in percent
  int32_t count;
  bool is_named;
};
std::vector<Quarry> QuarriesIn(const HeroRecord& hero, int32_t dungeon_id, int32_t stage_no);

// Whether a running quest wants more of an item than the hero has.
bool IsSought(const HeroRecord& hero, int32_t item_id);

}  // namespace server
