#pragma once
#include "records/Player.h"
#include "tables/Encyclopedia.h"

// The collection book: items are collected in steps, and each kind of item forms a group whose level gives
// the hero a bonus.

std::vector<int32_t> CollectibleItems(EItemType type);

// How far the current step of an item has come; nothing is left to do for a complete one.
struct CollectionStep {
  int64_t have = 0, need = 0;
  bool is_complete = true;
  int32_t exp = 0;  // that claiming it gives the item's group
  bool CanClaim() const { return !is_complete && have >= need; }
};
CollectionStep CurrentStep(const DBGame_tb_player_collection_item& item);

using CollectionLevel = Table_Encyclopedia_Main::Values;
inline constexpr int32_t kHighestCollectionLevel = 999;

// The bonus and the next target of a group at a level; none when there is no such level.
const CollectionLevel* FindCollectionLevel(EItemType group, int32_t level);
// The level that follows: one more, and after the last of these the highest. None when no row has it.
const CollectionLevel* NextCollectionLevel(const DBGame_tb_player_collection_stat& group);
bool CanLevelUp(const DBGame_tb_player_collection_stat& group);
// How near the next level is, 0 to 1.
float CollectionGauge(const DBGame_tb_player_collection_stat& group);

// A bonus is called by a text, and counted in points or thousandths.
struct CollectionBonus {
  std::string name;
  int32_t value = 0;
};
CollectionBonus BonusOf(const DBGame_tb_player_collection_stat& group);
// Those of the same name together.
std::vector<CollectionBonus> BonusesOf(const std::vector<std::shared_ptr<DBGame_tb_player_collection_stat>>& groups);
