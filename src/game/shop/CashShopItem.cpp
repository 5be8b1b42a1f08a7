/*
 * Turns rows of three kinds of table into one kind of product, so that its users need not know
 * where it came from. A constructor fills in what its row has and leaves the rest at the defaults;
 * sale and free-with-ad rows share CopyBundle for their key and five items. Contents then reads
 * the five slots back as a list without gaps.
 */
#include "game/shop/CashShopItem.h"

template <class Row>
static void CopyBundle(const Row& row, CashShopItem& item) {
  item._key = row._key;
  item._item_id1 = row._item_id_1, item._item_count1 = row._item_count_1;
  item._item_id2 = row._item_id_2, item._item_count2 = row._item_count_2;
  item._item_id3 = row._item_id_3, item._item_count3 = row._item_count_3;
  item._item_id4 = row._item_id_4, item._item_count4 = row._item_count_4;
  item._item_id5 = row._item_id_5, item._item_count5 = row._item_count_5;
}

CashShopItem::CashShopItem(const BasicProductRow& row)
    : _key(row._key),
      _group_id(row._group_id),
      _product_id(row._product_id),
      _item_id1(row._item_id),
      _item_count1(row._item_count),
      _price_gold(row._price_gold),
      _price_soul(row._price_soul),
      _price_cash(row._price_cash),
      _free_count(row._free_count),
      _order(row._order),
      _purchase_check(row._purchase_check != 0) {}

// A limit column fills two fields: a weekly limit of 3 sets _week_limit and a count of 3, while 0
// leaves the flag false. The seconds and the picture come from the caller, not from the row.
CashShopItem::CashShopItem(const SaleProductRow& row, int32_t remains_start, int32_t remains_finish,
                           std::shared_ptr<engine::Texture> picture)
    : _group_id(row._group_id),
      _product_id(row._product_id),
      _price_cash(row._price_cash),
      _order(row._order),
      _purchase_check(row._purchase_check != 0),
      _week_limit(row._week_limit != 0),
      _month_limit(row._month_limit != 0),
      _character_limit(row._character_limit != 0),
      _account_limit(row._account_limit != 0),
      _week_limit_count(row._week_limit),
      _month_limit_count(row._month_limit),
      _character_limit_count(row._character_limit),
      _account_limit_count(row._account_limit),
      _remains_start(remains_start),
      _remains_finish(remains_finish),
      _texture(std::move(picture)) {
  CopyBundle(row, *this);
}

// Product id and prices stay empty here, so the flag is what marks such an item.
CashShopItem::CashShopItem(const Table_CashShop_FreeWithAD::Values& row) : _is_free_with_ad(true) {
  CopyBundle(row, *this);
}

std::vector<ItemCount> CashShopItem::Contents() const {
  std::vector<ItemCount> items{{_item_id1, _item_count1},
                               {_item_id2, _item_count2},
                               {_item_id3, _item_count3},
                               {_item_id4, _item_count4},
                               {_item_id5, _item_count5}};
  // Slots (10, 2), (0, 4), (12, 0), (13, 1), (0, 0) leave (10, 2) and (13, 1).
  std::erase_if(items, [](const ItemCount& item) { return item.item_id == 0 || item.count < 1; });
  return items;
}
