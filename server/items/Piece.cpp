/*
 * Finds the row that a call names and wraps it as a `Piece`. A worn row is asked for first;
 * "inven_uid" counts only when "equip_uid" is 0.
 */
#include "server/items/Piece.h"

#include "records/Player.h"
#include "server/Command.h"

namespace server {

template <class Row>
static std::optional<Piece> PieceIn(const std::shared_ptr<Row>& row) {
  if (!row || !row->item_options || !IsEquipment(row->item_id)) return std::nullopt;
  // The captured pointer keeps the row alive as long as `destroy` exists.
  return Piece{*Table_Item_Base::GetItem(row->item_id), *row->item_options, [row] { PutInto(*row, {.count = 0}); }};
}

std::optional<Piece> Piece::Named(const Call& call, const std::string& prefix) {
  const int32_t worn = call.Int(prefix + "equip_uid");
  return worn != 0 ? PieceIn(call.hero->equipment.Find(worn)) : InBags(*call.hero, call.Int(prefix + "inven_uid"));
}

std::optional<Piece> Piece::InBags(const HeroRecord& hero, int32_t row_id) {
  return PieceIn(hero.inventory.Find(row_id));
}

}  // namespace server
