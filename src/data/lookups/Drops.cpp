/*
 * Answers two opposite questions from the same drop tables: what a stage can give, and which
 * stages give an item. For a stage, the ratio rows first decide which categories count at all, and
 * only those drop tables are read; the booty of its normal and elite monsters follows. For an
 * item, its type picks the tables to search, and the keys of the matching rows lead back to the
 * stages.
 */
#include "data/lookups/Drops.h"

#include "data/lookups/DungeonIds.h"
#include "data/lookups/Rows.h"
#include "tables/Drop.h"
#include "tables/Item.h"
#include "tables/Monster.h"

namespace {

// Which categories can drop in a stage.
struct Categories {
  bool equipment = false, potion = false, tool = false, etc = false, reinforce = false;
};

// Ratio rows of fields and of dungeons are different types with the same column names, hence the
// template. Without a row, no category can drop.
template <class Ratios>
Categories CategoriesOf(const Ratios* ratios) {
  if (!ratios) return {};
  return {ratios->_equipment != 0, ratios->_potion != 0, ratios->_tool != 0, ratios->_etc != 0,
          ratios->_Reinforce != 0};
}

Categories CategoriesOf(const Table_Stage_Stage::Values& stage) {
  // A dungeon's ratios are found at its id plus 10, so 6000 reads row 6010. All fields share row
  // 1, and reinforcing items are never listed for them, whatever that row says.
  if (!IsFieldId(stage._dungeon_id)) return CategoriesOf(RowOf<Table_ItemDropRatio_Dungeon>(stage._dungeon_id + 10));
  Categories field = CategoriesOf(RowOf<Table_ItemDropRatio_Field>(1));
  field.reinforce = false;
  return field;
}

// Only some stages have skill books: those where a dungeon's boss lives.
bool HasSkillBooks(int32_t stage) {
  // Dungeon ids are multiples of 1000, so the key modulo 4 tests the stage number: 6008 is stage 8
  // and passes, 6009 doesn't.
  if (stage <= kFirstDungeonId || stage % 4 != 0) return false;
  // These ratios stand at the dungeon's id plus 12: stage 6008 belongs to 6000 and reads row 6012.
  const auto* ratios = RowOf<Table_ItemDropRatio_Dungeon>(DungeonIdOfStage(stage) + 12);
  return ratios && ratios->_skillbook != 0;
}

template <class Table>
void AddDrops(std::vector<int32_t>& items, int32_t stage) {
  const auto* drops = Table::GetItem(stage);
  if (!drops) return;
  // Ids and weights are parallel lists. A slot with id 0 is empty, and one with weight 0 can't be
  // rolled.
  for (size_t i = 0; i < drops->_id.size(); ++i) {
    if (drops->_id[i] != 0 && drops->_weight[i] != 0) items.push_back(drops->_id[i]);
  }
}

template <class Table>
void AddMonsterDrops(std::vector<int32_t>& items, int32_t stage) {
  const auto* monsters = Table::GetItem(stage);
  if (!monsters) return;
  for (const int32_t id : monsters->_id) {
    const auto* monster = id == 0 ? nullptr : RowOf<Table_Character_Monster>(id);
    if (!monster || monster->_booty_id == 0) continue;
    // The search covers the whole list, so booty that a category or another monster already added
    // isn't repeated.
    const bool is_listed = std::find(items.begin(), items.end(), monster->_booty_id) != items.end();
    if (!is_listed) items.push_back(monster->_booty_id);
  }
}

template <class Table>
void AddStagesThatDrop(std::vector<const Table_Stage_Stage::Values*>& stages, int32_t item_id) {
  for (const auto* drops : Table::_list) {
    if (std::find(drops->_id.begin(), drops->_id.end(), item_id) == drops->_id.end()) continue;
    // The key of a drop row is also the key of its stage.
    if (const auto* stage = RowOf<Table_Stage_Stage>(drops->_key)) stages.push_back(stage);
  }
}

// The same for what monsters carry.
template <class Table>
void AddStagesOfCarriers(std::vector<const Table_Stage_Stage::Values*>& stages, int32_t item_id) {
  const auto carries_it = [item_id](int32_t id) {
    const auto* monster = Table_Character_Monster::GetItem(id);
    return monster && monster->_booty_id == item_id;
  };
  for (const auto* monsters : Table::_list) {
    // One carrier is enough, so a stage with several of them is added once for each table.
    if (!std::ranges::any_of(monsters->_id, carries_it)) continue;
    if (const auto* stage = RowOf<Table_Stage_Stage>(monsters->_key)) stages.push_back(stage);
  }
}

}  // namespace

std::vector<int32_t> BootyOfStage(const Table_Stage_Stage::Values& stage) {
  std::vector<int32_t> items;
  const Categories can_drop = CategoriesOf(stage);
  // The order of these calls is the order in which the player sees the items.
  if (HasSkillBooks(stage._key)) AddDrops<Table_Stage_DropItem_Skillbook>(items, stage._key);
  if (can_drop.equipment) AddDrops<Table_Stage_DropItem_Equipments>(items, stage._key);
  if (can_drop.potion) AddDrops<Table_Stage_DropItem_Potion>(items, stage._key);
  if (can_drop.tool) AddDrops<Table_Stage_DropItem_Tool>(items, stage._key);
  if (can_drop.etc) AddDrops<Table_Stage_DropItem_Etc>(items, stage._key);
  if (can_drop.reinforce) AddDrops<Table_Stage_DropItem_Reinforce>(items, stage._key);
  AddMonsterDrops<Table_Stage_Monster_Normal>(items, stage._key);
  AddMonsterDrops<Table_Stage_Monster_Elite>(items, stage._key);
  return items;
}

std::vector<const Table_Stage_Stage::Values*> StagesThatDrop(int32_t item_id) {
  std::vector<const Table_Stage_Stage::Values*> stages;
  const auto* item = RowOf<Table_Item_Base>(item_id);
  if (!item || item_id == 0) return stages;
  // Relies on EItemType keeping all equipment between Weapon and Ring. A new kind outside that
  // range would be searched for among the materials.
  if (item->_item_type >= EItemType::Weapon && item->_item_type <= EItemType::Ring) {
    AddStagesThatDrop<Table_Stage_DropItem_Equipments>(stages, item_id);
  } else if (item->_item_type == EItemType::SkillBook) {
    AddStagesThatDrop<Table_Stage_DropItem_Skillbook>(stages, item_id);
  } else {
    AddStagesThatDrop<Table_Stage_DropItem_Reinforce>(stages, item_id);
    AddStagesThatDrop<Table_Stage_DropItem_Etc>(stages, item_id);
    AddStagesThatDrop<Table_Stage_DropItem_Ore>(stages, item_id);
    AddStagesOfCarriers<Table_Stage_Monster_Normal>(stages, item_id);
    AddStagesOfCarriers<Table_Stage_Monster_Elite>(stages, item_id);
    AddStagesOfCarriers<Table_Stage_Monster_Boss>(stages, item_id);
  }
  // The raid is added only when an ordinary stage was found, so an item that drops nowhere still
  // gives an empty list. Its stage has the key 15001.
  const auto* raid = stages.empty() ? nullptr : RowOf<Table_Stage_Stage>(kRaidId + 1);
  if (raid) stages.push_back(raid);
  return stages;
}
