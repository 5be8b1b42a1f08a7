#pragma once
#include "engine/value/Value.h"
#include "tables/Equipment.h"

// What a piece of equipment carries beyond its base values. The options come as a part of the item's option
// map.

struct ItemRandomOption {
  ItemRandomOption() = default;
  explicit ItemRandomOption(const engine::ValueMap* dic);

  const Table_Item_Equipment_RandOption::Values* _tableInfo = nullptr;  // none for an id without a row
  int32_t _value = 0;
};

struct ItemRandomOptionList {
  ItemRandomOptionList() = default;
  explicit ItemRandomOptionList(const engine::ValueMap* dic);

  std::vector<std::shared_ptr<ItemRandomOption>> options;
};

struct ItemProduceOptionList {
  ItemProduceOptionList() = default;
  explicit ItemProduceOptionList(const engine::ValueMap* dic);

  std::vector<std::shared_ptr<ItemRandomOption>> produceOptions;
};

struct DBRuneOption {
  DBRuneOption() = default;
  explicit DBRuneOption(const engine::ValueMap* dic);

  int32_t _rune = 0;                                                    // item of the rune, 7001 to 7017
  const Table_Item_Equipment_RandOption::Values* _tableInfo = nullptr;  // none for an id without a row
  int32_t _value = 0;
};

struct DBRuneOptionList {
  DBRuneOptionList() = default;
  explicit DBRuneOptionList(const engine::ValueMap* dic);

  bool HasRune(int32_t rune_id) const;
  int32_t Cost() const;  // rune capacity that they take together

  std::vector<std::shared_ptr<DBRuneOption>> options;
};
