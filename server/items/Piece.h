#pragma once
#include "server/rules/Bags.h"
#include "tables/Item.h"

namespace server {

// A piece of equipment that a command works on, worn or in the bags.
struct Piece {
  const Table_Item_Base::Values& item;
  DBGame_tb_item_option& options;
  std::function<void()> destroy;  // empties its row, and ends `options`

  // The piece that a call names by "equip_uid" or "inven_uid", after a prefix; none when no equipment lies there.
  static std::optional<Piece> Named(const Call& call, const std::string& prefix = {});
  static std::optional<Piece> InBags(const HeroRecord& hero, int32_t row_id);
};

}  // namespace server
