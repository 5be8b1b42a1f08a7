/*
 * Reads tunable numbers from rows of Table_Global and turns them into levels, fees and costs. A
 * GlobalConstant falls back to its own default when its row is missing, while the reforming costs
 * come back empty.
 */
#include "data/lookups/Constants.h"

#include "data/lookups/Rows.h"
#include "engine/value/Numbers.h"
#include "tables/Global.h"

float GlobalConstant::Get() const {
  using Row = Table_Global::Values;
  // Maps param 1 to 5 to a column; any other number would read outside this array.
  static constexpr float Row::*kParams[] = {&Row::_param1, &Row::_param2, &Row::_param3, &Row::_param4, &Row::_param5};
  const Row* row = RowOf<Table_Global>(key);
  return row ? row->*kParams[param - 1] : otherwise;
}

int32_t GlobalConstant::Whole() const { return engine::ToInt32(std::floor(Get())); }

bool IsBoastLevel(int32_t reinforce_level) {
  const auto* row = RowOf<Table_Global>(2001 /* levels to boast of */);
  const auto level = static_cast<float>(reinforce_level);
  return row && (row->_param1 == level || row->_param2 == level || row->_param3 == level);
}

int64_t WarehouseFee(int32_t stored_items, int32_t hero_slots) {
  constexpr int32_t kFreePerHero = 24;
  constexpr GlobalConstant kFee{500, 2};
  // Two heroes store 48 items free. With 47 stored the next is free; with 48 it costs one fee,
  // with 49 two.
  const int64_t beyond = int64_t{stored_items} - int64_t{hero_slots} * kFreePerHero;
  return beyond < 0 ? 0 : (beyond + 1) * engine::ToInt32(kFee.Get());
}

std::optional<int64_t> ReformGold(int32_t item_level, int32_t reforms_so_far) {
  const auto* row = RowOf<Table_Global>(301 /* gold for reforming */);
  if (!row) return {};
  const int64_t first = engine::ToInt64(std::floor(row->_param1)), more = engine::ToInt64(std::floor(row->_param2));
  // At item level 10, with 100 and 50 in the row, the third reform costs 10 * (100 + 50 * 2) =
  // 2000.
  return item_level * (first + more * reforms_so_far);
}

std::optional<int32_t> ReformMaterials() {
  const auto* row = RowOf<Table_Global>(300 /* materials for reforming */);
  if (!row) return {};
  return engine::ToInt32(row->_param1);
}
