#pragma once
#include "records/Guild.h"

// What members give their guild, and the nine supplies of its depot, whose records have a field for each.

inline constexpr int32_t kGuildMark = 5;  // the item; each is one point
inline constexpr int32_t kMostMarksAtOnce = 1000;

struct Supply {
  using Depot = DBGame_tb_guild_supplydepot;
  using Member = DBGame_tb_guild_supplydepot_member;
  int32_t Depot::*points;
  int32_t Depot::*seconds;
  int32_t Member::*taken;
};
inline constexpr std::array<Supply, 9> kSupplies{{
    {&Supply::Depot::supply1_guildpoint, &Supply::Depot::remaintime1, &Supply::Member::supply1},
    {&Supply::Depot::supply2_guildpoint, &Supply::Depot::remaintime2, &Supply::Member::supply2},
    {&Supply::Depot::supply3_guildpoint, &Supply::Depot::remaintime3, &Supply::Member::supply3},
    {&Supply::Depot::supply4_guildpoint, &Supply::Depot::remaintime4, &Supply::Member::supply4},
    {&Supply::Depot::supply5_guildpoint, &Supply::Depot::remaintime5, &Supply::Member::supply5},
    {&Supply::Depot::supply6_guildpoint, &Supply::Depot::remaintime6, &Supply::Member::supply6},
    {&Supply::Depot::supply7_guildpoint, &Supply::Depot::remaintime7, &Supply::Member::supply7},
    {&Supply::Depot::supply8_guildpoint, &Supply::Depot::remaintime8, &Supply::Member::supply8},
    {&Supply::Depot::supply9_guildpoint, &Supply::Depot::remaintime9, &Supply::Member::supply9},
}};

// A supply is asked for by the id of its box, 120 to 128. None for other ids.
inline constexpr int32_t kFirstSupplyId = 120;
inline const Supply* FindSupply(int32_t supply_id) {
  const bool is_known = supply_id >= kFirstSupplyId && supply_id < kFirstSupplyId + std::ssize(kSupplies);
  return is_known ? &kSupplies[static_cast<size_t>(supply_id - kFirstSupplyId)] : nullptr;
}
