#pragma once
#include "tables/Guild.h"

struct DBGame_tb_guild_skill;
struct DBGame_tb_player;

// What guild skills do, and the supplies of the guild's depot.

// The keys of Table_Guild_GuildSkill. The server knows what the first three do, the client the others.
enum class EGuildSkill : int32_t { Haggling = 1, Experience, Gold, Speed, PhysicalAttack, MagicAttack, Hp, Defence };

// What a skill gives at a level, 0.01 for 1 %.
float GuildSkillBonus(EGuildSkill skill, int32_t level);
// What it gives the hero now; 0 without a guild, and while it sleeps.
float GuildSkillBonus(EGuildSkill skill, const DBGame_tb_player& hero);
// The record of a skill that is at work in the hero's guild; else none.
const DBGame_tb_guild_skill* GuildSkillAtWork(EGuildSkill skill, const DBGame_tb_player& hero);

// Level 0 stands for a skill that the guild doesn't have yet, and tells what level 1 would do.
std::string GuildSkillText(const Table_Guild_GuildSkill::Values& skill, int32_t level);

// The market keeps a share of what is sold; the guild's first skill lowers it.
struct MarketFee {
  float percent;
  int64_t gold;
};
MarketFee MarketFeeOf(int64_t price, int32_t guild_skill_level);
// What buyers there think one piece is worth: more than a merchant pays, and less than he asks. Nothing for an item
// that this version doesn't know.
int32_t MarketPriceOf(int32_t item_id);

enum class SupplyState { Locked, Collecting, Ready, Taken };
// `taken` is the member's own note of supply 1 to 9: -1 locked, 1 taken.
SupplyState StateOfSupply(int32_t supply, int32_t guild_level, int32_t taken, int32_t points,
                          int32_t remaining_seconds);
