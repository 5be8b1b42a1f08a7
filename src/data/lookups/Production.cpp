/*
 * Answers what crafting needs and yields, and what items are worth as dust, red soulstones or
 * engraving gold. The functions only read tables and change nothing; what the hero owns comes in
 * through `count_of`.
 */
#include "data/lookups/Production.h"

#include "data/lookups/Rows.h"

int32_t HighestProductionLevel() {
  // The experience table must hold one row for each level, since its length is the highest level.
  return static_cast<int32_t>(Table_Item_Production_Production_Level_Exp::_list.size());
}

std::vector<const Recipe*> RecipesOfLevel(int32_t level) {
  static RowGroups<Table_Item_Production, &Recipe::_level> levels;
  std::vector<const Recipe*> recipes;
  if (level < 1 || level > HighestProductionLevel()) return recipes;
  for (const Recipe* recipe : levels[level]) {
    const bool is_usable = recipe->_success_ratio != 0 && recipe->_product_count != 0;
    // A recipe's key is also the id of its product, so the product must exist as an item.
    if (is_usable && RowOf<Table_Item_Base>(recipe->_key)) recipes.push_back(recipe);
  }
  return recipes;
}

std::vector<ItemCount> MaterialsOf(const Recipe& recipe, int32_t times) {
  std::vector<ItemCount> materials;
  // Slots are filled from the front, and the first 0 ends the list.
  for (size_t i = 0; i < recipe._mat.size() && recipe._mat[i] != 0; ++i)
    materials.push_back({recipe._mat[i], recipe._count[i] * times});
  return materials;
}

std::set<EItemType> TypesMadeWith(int32_t item_id) {
  std::set<EItemType> types;
  for (const Recipe* recipe : Table_Item_Production::_list)
    if (std::ranges::count(recipe->_mat, item_id))
      if (const auto* product = Table_Item_Base::GetItem(recipe->_key)) types.insert(product->_item_type);
  return types;
}

// The scarcest material decides: with 10 of an item needed 3 at a time and 5 of one needed 2 at a
// time, min(3, 2) gives 2. A material whose count isn't positive gives 0, and a recipe without
// materials INT32_MAX.
int32_t MostProductions(const Recipe& recipe, const std::function<int64_t(int32_t item_id)>& count_of) {
  std::optional<int64_t> most;
  for (size_t i = 0; i < recipe._mat.size(); ++i) {
    if (recipe._mat[i] == 0) continue;
    const int64_t times = recipe._count[i] > 0 ? count_of(recipe._mat[i]) / recipe._count[i] : 0;
    most = std::min(most.value_or(times), times);
  }
  return static_cast<int32_t>(std::clamp<int64_t>(most.value_or(INT32_MAX), 0, INT32_MAX));
}

int32_t RedSoulstonesOf(int32_t item_id) {
  const auto* row = Table_Item_Redsoulstone_ToRedSoulstone::GetItem(item_id);
  return row ? row->_redsoulstone : 0;
}

int32_t UnsealCost(int32_t item_id) {
  const auto* row = Table_Item_Redsoulstone_NeedRedSoulstone::GetItem(item_id);
  return row ? row->_redsoulstone : 0;
}

int32_t DustOf(const Table_Item_Base::Values& piece) {
  constexpr int32_t kGreyBladeDust = 1104, kGreyPlateDust = 1112, kGreyGemDust = 1120;
  // This leans on the order of EItemType: whatever stands before Necklace and is no weapon counts
  // as plate.
  const int32_t grey = piece._item_type == EItemType::Weapon    ? kGreyBladeDust
                       : piece._item_type < EItemType::Necklace ? kGreyPlateDust
                                                                : kGreyGemDust;
  // Rarities follow the grey dust one by one: a weapon whose clamped rarity has the value 3 gives
  // 1104 + 3 - 1 = 1106.
  return grey + static_cast<int32_t>(std::clamp(piece._rarity, EEquipRarity::Common, EEquipRarity::Legend)) - 1;
}

// Widened before multiplying, so the product can't overflow 32 bits.
int64_t EngraveGold(const Table_Item_Base::Values& piece) { return int64_t{piece._item_level} * 10; }
