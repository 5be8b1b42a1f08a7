/*
 * Draws what monsters, bosses and containers leave behind. DrawLoot takes the ratios for the stage
 * and the owner, decides from them how many draws there are, picks a category for each, and then
 * an item from that category's list for the stage or from the table of all items. DrawContents
 * turns a map object into a number of such rounds, or into one draw of a fixed kind. DrawIndex
 * makes the weighted choice at each of these steps.
 */
#include "server/stages/Loot.h"

#include "data/records/ClearCounters.h"
#include "server/rules/Item.h"
#include "tables/Drop.h"
#include "tables/Item.h"
#include "tables/Monster.h"
#include "tables/World.h"

namespace server {
namespace {

// The order is that of the weights in RatiosIn, because DrawLoot casts an index drawn there
// straight to a category. A new category needs its place in both, and a longer array in Ratios.
enum class Category {
  Nothing,
  Gold,
  Booty,
  Equipment,
  Potion,
  Tool,
  Oil,
  Ore,
  Food,
  Gem,
  SkillBook,
  Rune,
  Etc,
  Reinforce
};

struct Ratios {
  float draws = 0;
  std::array<int32_t, 14> weights{};  // by category
};

template <class Row>
Ratios RatiosIn(const Row* row) {
  // Without a row the number of draws stays 0, so DrawLoot gives nothing.
  if (!row) return {};
  return {row->_drop_count,
          {row->_none, row->_gold, row->_booty, row->_equipment, row->_potion, row->_tool, row->_oil, row->_ore,
           row->_food, row->_gem, row->_skillbook, row->_rune, row->_etc, row->_Reinforce}};
}

Ratios RatiosOf(const StageRow& stage, LootOf owner) {
  constexpr int32_t kMonsterRow = 10, kBossRow = 12;  // added to the dungeon's id
  // A boss without a row of its own falls back to the monsters' row. Containers use the monsters'
  // row too, and fields share a single row whoever the owner is.
  const auto* of_boss =
      owner == LootOf::Boss ? Table_ItemDropRatio_Dungeon::GetItem(stage._dungeon_id + kBossRow) : nullptr;
  Ratios ratios =
      IsFieldId(stage._dungeon_id)
          ? RatiosIn(Table_ItemDropRatio_Field::GetItem(1))
          : RatiosIn(of_boss ? of_boss : Table_ItemDropRatio_Dungeon::GetItem(stage._dungeon_id + kMonsterRow));
  if (IsFieldId(stage._dungeon_id)) ratios.weights[static_cast<size_t>(Category::Reinforce)] = 0;
  // A weight of 0 takes a category out while the others keep their proportions: of 60 for nothing,
  // 30 for gold and 10 for potions, gold is left with three chances in four.
  if (owner != LootOf::Monster) ratios.weights[static_cast<size_t>(Category::Nothing)] = 0;
  if (owner == LootOf::Container) ratios.weights[static_cast<size_t>(Category::Booty)] = 0;
  return ratios;
}

template <class Table>
ItemCount DrawListed(World& world, const StageRow& stage) {
  const auto* list = Table::GetItem(stage._key);
  const auto drawn = list ? DrawIndex(world, list->_weight) : std::nullopt;
  // The index drawn from the weights serves for ids and counts alike, so the three lists must run
  // in step. A count below 1 is raised to 1.
  return drawn ? ItemCount{list->_id[*drawn], std::max(list->_count[*drawn], 1)} : ItemCount();
}

// For categories without a list for each stage. Each grade of rarity is four times as rare as the one before.
ItemCount DrawOfType(World& world, EItemType type) {
  constexpr int32_t kFirstGoods = 1000;  // what comes before are currencies
  std::vector<int32_t> ids, weights;
  for (const auto* item : Table_Item_Base::_list) {
    if (item->_item_type != type || item->_key < kFirstGoods) continue;
    ids.push_back(item->_key);
    // Rarity 0 weighs 4096, 1 weighs 1024, 2 weighs 256. At 6 the weight is down to 1; from 7 on
    // it would be 0, and such an item could not be drawn.
    weights.push_back(4096 >> (2 * static_cast<int32_t>(item->_rarity)));
  }
  const auto drawn = DrawIndex(world, weights);
  return drawn ? ItemCount{ids[*drawn], 1} : ItemCount();
}

ItemCount DrawGold(World& world, const StageRow& stage, LootOf owner) {
  const auto* monsters = Table_Stage_Monster_Normal::GetItem(stage._key);
  if (!monsters) return {};
  // One roll is multiplied, not made anew for each purse: a roll of 15 gives 150 for a boss and 45
  // for a container. The range is that of the stage's normal monsters for all owners.
  const int32_t purses = owner == LootOf::Boss ? 10 : owner == LootOf::Container ? 3 : 1;
  return {kGold, purses * world.random.RangeInclusive(monsters->_gold_min, monsters->_gold_max)};
}

ItemCount DrawOfCategory(World& world, const StageRow& stage, Category category, LootOf owner, int32_t monster_id) {
  const auto* monster = Table_Character_Monster::GetItem(monster_id);
  switch (category) {
    case Category::Nothing: return {};
    case Category::Gold: return DrawGold(world, stage, owner);
    // Without a known monster the id is 0, which DrawLoot leaves out.
    case Category::Booty: return {monster ? monster->_booty_id : 0, 1};
    case Category::Equipment: return DrawListed<Table_Stage_DropItem_Equipments>(world, stage);
    case Category::Potion: return DrawListed<Table_Stage_DropItem_Potion>(world, stage);
    case Category::Tool: return DrawListed<Table_Stage_DropItem_Tool>(world, stage);
    case Category::Oil: return DrawListed<Table_Stage_DropItem_Oil>(world, stage);
    case Category::Ore: return DrawListed<Table_Stage_DropItem_Ore>(world, stage);
    case Category::Food: return DrawOfType(world, EItemType::Food);
    case Category::Gem: return DrawOfType(world, EItemType::Gem);
    case Category::SkillBook: return DrawListed<Table_Stage_DropItem_Skillbook>(world, stage);
    case Category::Rune: return DrawOfType(world, EItemType::Rune);
    case Category::Etc: return DrawListed<Table_Stage_DropItem_Etc>(world, stage);
    case Category::Reinforce: return DrawListed<Table_Stage_DropItem_Reinforce>(world, stage);
  }
  return {};
}

std::vector<Item> DrawContainer(World& world, const StageRow& stage, int32_t draws) {
  std::vector<Item> items;
  // Counts rounds of DrawLoot, not items; a round may itself bring several items or none.
  for (; draws > 0; --draws) std::ranges::move(DrawLoot(world, stage, LootOf::Container), std::back_inserter(items));
  return items;
}

}  // namespace

// Takes the weights off the roll one by one until it falls below 0. With weights 5, 0 and 3, a
// roll of 4 gives the first and a roll of 5 the third; an entry of weight 0 cannot push it below
// 0, so it is passed over. That is also why a total of 0 ends with no index.
std::optional<size_t> DrawIndex(World& world, std::span<const int32_t> weights) {
  const int32_t total = std::accumulate(weights.begin(), weights.end(), 0);
  int32_t left = total > 0 ? world.random.Range(0, total) : 0;
  for (size_t i = 0; i < weights.size(); ++i)
    if ((left -= weights[i]) < 0) return i;
  return std::nullopt;
}

std::vector<Item> DrawLoot(World& world, const StageRow& stage, LootOf owner, int32_t monster_id) {
  const Ratios ratios = RatiosOf(stage, owner);
  std::vector<Item> items;
  // The whole part of the ratio gives certain draws and the rest is a chance: 2.3 means two draws
  // and a third in about three cases of ten.
  for (float draws = ratios.draws; draws > 0 && world.random.Unit() <= draws; draws -= 1) {
    // If all weights are 0, the fallback 0 stands for Category::Nothing.
    const auto category = static_cast<Category>(DrawIndex(world, ratios.weights).value_or(0));
    const ItemCount drawn = DrawOfCategory(world, stage, category, owner, monster_id);
    if (drawn.item_id != 0 && drawn.count > 0) items.push_back(MakeItem(world.random, drawn.item_id, drawn.count));
  }
  return items;
}

std::vector<Item> DrawContents(World& world, const StageRow& stage, int32_t map_object) {
  const auto* object = Table_MapObject::GetItem(map_object);
  // An unknown object is treated as one of type None, and so holds nothing.
  switch (object ? object->_type : EMapObjectType::None) {
    case EMapObjectType::Shelf:
    case EMapObjectType::BookShelf:
    case EMapObjectType::Books:
    case EMapObjectType::Sack:
    case EMapObjectType::Stuff: return DrawContainer(world, stage, 1);
    case EMapObjectType::TreasureBox: return DrawContainer(world, stage, 2);
    case EMapObjectType::TreasureBox_Cursed: return DrawContainer(world, stage, 3);
    case EMapObjectType::TreasureBox_Gold: return DrawContainer(world, stage, 4);
    case EMapObjectType::TreasureBox_Platinum: return DrawContainer(world, stage, 6);
    case EMapObjectType::Lantern: return MakeItems(world, {DrawListed<Table_Stage_DropItem_Oil>(world, stage)});
    case EMapObjectType::GemInPyramidCoffin:
    case EMapObjectType::GemInBrick: return MakeItems(world, {DrawOfType(world, EItemType::Gem)});
    default: return {};
  }
}

}  // namespace server
