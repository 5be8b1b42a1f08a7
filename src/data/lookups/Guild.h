#pragma once
#include "tables/Guild.h"

// What guild skills do, and the supplies of the guild's depot.

// Level 0 stands for a skill that the guild doesn't have yet, and tells what level 1 would do.
std::string GuildSkillText(const Table_Guild_GuildSkill::Values& skill, int32_t level);

// The market keeps a share of what is sold; the guild's first skill lowers it.
struct MarketFee {
  float percent;
  int64_t gold;
};
MarketFee MarketFeeOf(int64_t price, int32_t guild_skill_level);
// What the guild's fourth skill adds to the speed of its members, 0.01 for 1 %.
float GuildSpeedBonus(int32_t guild_skill_level);

enum class SupplyState { Locked, Collecting, Ready, Taken };
// `taken` is the member's own note of supply 1 to 9: -1 locked, 1 taken.
SupplyState StateOfSupply(int32_t supply, int32_t guild_level, int32_t taken, int32_t points,
                          int32_t remaining_seconds);
