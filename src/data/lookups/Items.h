#pragma once
#include "tables/Item.h"

struct DBGame_tb_item_option;
struct DBGame_tb_player_stat;

// Items of every kind: those that the rules know by their id, and who may have or use what.

namespace ItemId {
inline constexpr int32_t kGold = 1, kPaidSoulStone = 2, kExperience = 3, kRedSoulStone = 4, kSoulStone = 99;
inline constexpr int32_t kSteelSplinters = 1156, kStarPick = 1305, kSnowflake = 1423, kRuneOfFreedom = 7014;
inline constexpr int32_t kBag = 20310;
inline constexpr int32_t kEntryTicket = 1341, kMopUpTicket = 1342;
}  // namespace ItemId

// A hero begins with five, and buys the others.
inline constexpr int32_t kMostBags = 9;

bool IsSkinItem(int32_t item_id);
// Whether it lies in the bags. Money, experience, tickets and skins are only counted.
bool TakesSlot(int32_t item_id);

// What is worn in a place of the equipment, where 0 is the weapon's.
inline EItemType KindWornAt(int32_t equip_id) {
  return static_cast<EItemType>(static_cast<int32_t>(EItemType::Weapon) + equip_id);
}
// Whether heroes of a class can wear or read it.
bool IsForClass(int32_t item_id, int32_t hero_class);

// The stats that an item may ask for: STR, INT, DEX, CON, WIS, LUK.
using SixStats = std::array<int32_t, 6>;
SixStats StatsOf(const DBGame_tb_player_stat& stat);
// Whether they suffice to wear or read it.
bool MeetsNeeds(const Table_Item_Base::Values& item, const SixStats& stats);
// Finds the first of them that does not; none if all do.
std::optional<size_t> FirstStatTooLow(const Table_Item_Base::Values& item, const SixStats& stats);

// Whether it may go to others: it is not bound, or has the rune that frees it.
bool CanChangeHands(bool is_bound, const DBGame_tb_item_option* options);
// What the runes on a piece of that rarity may cost together.
int32_t UsualRuneCapacity(EEquipRarity rarity);
