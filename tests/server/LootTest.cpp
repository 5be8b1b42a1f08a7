/*
 * Checks that each piece of equipment which StagesThatDrop names for a stage, raids aside, can
 * really come out of DrawLoot for the boss there, and that no such stage is an endless tower.
 */
#include "data/lookups/Drops.h"
#include "data/lookups/DungeonIds.h"
#include "data/tables/TableFolder.h"
#include "server/World.h"
#include "server/stages/Loot.h"
#include "tables/Item.h"

namespace {

// The album and the pages of items name the stages by the tables' lists; the server draws also by chances.
TEST(Loot, EquipmentFallsWhereTheFinderLeads) {
  constexpr int32_t kMostDraws = 50'000;
  TableFolder::ReadAll();
  server::World world;
  std::map<const server::StageRow*, std::set<int32_t>> fallen;
  for (const auto* item : Table_Item_Base::_list) {
    // Relies on the order of EItemType: everything from Weapon to Shoes counts as equipment.
    if (item->_item_type < EItemType::Weapon || item->_item_type > EItemType::Shoes) continue;
    for (const auto* stage : StagesThatDrop(item->_key)) {
      if (stage->_dungeon_id == kRaidId) continue;
      const auto* dungeon = Table_Stage_Dungeon::GetItem(stage->_dungeon_id);
      EXPECT_NE(dungeon->_type, EDungeonType::Endless) << item->_key << ": nothing can be picked up in a tower";
      // The finds of a stage are shared between items, so one that fell while another was sought
      // needs no draws of its own.
      for (int32_t draws = 0; !fallen[stage].contains(item->_key) && draws < kMostDraws; ++draws)
        for (const server::Item& loot : server::DrawLoot(world, *stage, server::LootOf::Boss))
          fallen[stage].insert(loot.id);
      EXPECT_TRUE(fallen[stage].contains(item->_key)) << item->_key << " in stage " << stage->_key;
    }
  }
}

}  // namespace
