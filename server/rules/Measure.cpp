/*
 * Fits items to a hero's class and level. BestEquipment finds the piece that the hero could wear
 * by now, and MadeToMeasure exchanges outgrown or foreign equipment for it. Smith's materials
 * instead keep their kind and take the grade that GradeOf derives from the hero's best weapon.
 */
#include "server/rules/Measure.h"

#include "records/Player.h"
#include "server/rules/Item.h"

namespace server {
namespace {

// Whetstones, then rivets, then polish: five grades of each, for twenty levels of equipment a grade.
constexpr int32_t kFirstForSmith = 1380, kLastForSmith = 1394, kGrades = 5, kLevelsInGrade = 20;

bool IsForAnySmith(int32_t item_id) { return item_id >= kFirstForSmith && item_id <= kLastForSmith; }

// Weapon levels 1 to 20 give grade 0, 21 to 40 grade 1, and anything from 81 on grade 4. Without a
// fitting weapon it is 0.
int32_t GradeOf(Measure hero) {
  const auto* weapon = BestEquipment(EItemType::Weapon, hero);
  return weapon ? std::clamp((weapon->_item_level - 1) / kLevelsInGrade, 0, kGrades - 1) : 0;
}

}  // namespace

Measure MeasureOf(const DBGame_tb_player& hero) { return {hero.player_class, hero.stat->level}; }

const Table_Item_Base::Values* BestEquipment(EItemType type, Measure hero) {
  const Table_Item_Base::Values* best = nullptr;
  for (const auto* item : Table_Item_Base::_list) {
    const bool fits = item->_item_type == type && item->_rarity < EEquipRarity::Legend &&
                      item->_equip_level <= hero.level && IsForClass(item->_key, hero.hero_class);
    // With equal levels the later row of the table wins, so the order of the table matters.
    if (fits && (!best || item->_equip_level >= best->_equip_level)) best = item;
  }
  return best;
}

bool IsForSmithOf(int32_t item_id, Measure hero) {
  return IsForAnySmith(item_id) && (item_id - kFirstForSmith) % kGrades == GradeOf(hero);
}

int32_t ForSmithOf(int32_t item_id, Measure hero) {
  // Goes back to the first grade of the same kind and adds the hero's: 1387 is 7 past the first,
  // so its kind starts at 1385, and grade 4 gives 1389.
  return IsForAnySmith(item_id) ? item_id - (item_id - kFirstForSmith) % kGrades + GradeOf(hero) : item_id;
}

int32_t MadeToMeasure(int32_t item_id, Measure hero) {
  const auto* item = Table_Item_Base::GetItem(item_id);
  // A level below 1 means that there is no hero to measure, so the item stays as it is.
  if (!item || hero.level < 1) return item_id;
  if (IsForAnySmith(item_id)) return ForSmithOf(item_id, hero);
  if (!IsEquipment(item_id) || item->_rarity >= EEquipRarity::Legend) return item_id;
  const auto* best = BestEquipment(item->_item_type, hero);
  const bool is_outgrown = best && best->_equip_level > item->_equip_level;
  // Both reasons for an exchange need a `best`; without one the item stays. A piece above the
  // hero's level is kept if it is for his class.
  return is_outgrown || (best && !IsForClass(item_id, hero.hero_class)) ? best->_key : item_id;
}

}  // namespace server
