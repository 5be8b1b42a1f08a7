#pragma once
#include "data/lookups/ItemCount.h"
#include "tables/CashShop.h"

namespace engine {
class Texture;
}

// A product of the cash shop, whichever table it comes from. What its row does not say stays 0.
struct CashShopItem {
  CashShopItem() = default;
  explicit CashShopItem(const BasicProductRow& row);
  explicit CashShopItem(const SaleProductRow& row, int32_t remains_start = 0, int32_t remains_finish = 0,
                        std::shared_ptr<engine::Texture> picture = nullptr);
  explicit CashShopItem(const Table_CashShop_FreeWithAD::Values& row);

  // Those of its five items that are there, in their order.
  std::vector<ItemCount> Contents() const;
  bool IsLimited() const { return _week_limit || _month_limit || _character_limit || _account_limit; }

  int32_t _key = 0;  // of its row, and of the item whose name and icon it has
  int32_t _group_id = 0;
  std::string _product_id;  // what store and server call it
  int32_t _item_id1 = 0, _item_count1 = 0;
  int32_t _price_gold = 0, _price_soul = 0;
  int32_t _price_cash = 0;  // in won; above 0 it is paid through the store
  int32_t _free_count = 0, _order = 0;
  bool _purchase_check = false;  // the player is asked first
  int32_t _item_id2 = 0, _item_count2 = 0, _item_id3 = 0, _item_count3 = 0;
  int32_t _item_id4 = 0, _item_count4 = 0, _item_id5 = 0, _item_count5 = 0;
  bool _week_limit = false, _month_limit = false, _character_limit = false, _account_limit = false;
  int32_t _week_limit_count = 0, _month_limit_count = 0, _character_limit_count = 0, _account_limit_count = 0;
  int32_t _remains_start = 0, _remains_finish = 0;  // seconds until an event's sale begins, and ends
  std::shared_ptr<engine::Texture> _texture;        // an event's banner
  bool _is_free_with_ad = false;
};
