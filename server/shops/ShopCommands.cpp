/*
 * Builds two catalogues straight from the game's tables: goods of a merchant by category, and the
 * offers of the cash shop. GetStore picks an item type for the category and has SellEverything
 * turn the fitting table rows into offers, while GetOffers copies three cash shop tables through
 * one template. Nothing is sold or stored here, so the same request gives the same list as long as
 * the tables stay the same.
 */
#include "core/AtStart.h"
#include "enums/Item.h"
#include "records/Shop.h"
#include "server/Command.h"
#include "tables/CashShop.h"
#include "tables/Item.h"

using engine::ValueList;
using engine::ValueMap;

namespace server {
namespace {

constexpr int32_t kPriceFactor = 4;  // what a merchant asks for an item against what he pays for it
// A fixed figure shown with every offer; nothing here counts it down.
constexpr int32_t kStock = 99;

ValueList SellEverything(EItemType type) {
  ValueList goods;
  for (const auto* item : Table_Item_Base::_list) {
    // Only common items with a selling price are listed. The price asked is derived from that one,
    // so an item without it would be offered for nothing.
    if (item->_item_type != type || item->_rarity != EEquipRarity::Common || item->_sell_price <= 0) continue;
    DBGame_tb_data_store_item offer;
    // The item's key also serves as the offer's id, which is unique since an item appears once in
    // the list.
    offer.id = offer.item_id = item->_key;
    offer.item_count = 1;
    offer.item_buy_price = item->_sell_price * kPriceFactor;
    offer.item_sell_price = item->_sell_price;
    offer.remain = kStock;
    goods.push_back(offer.ToMap());
  }
  return goods;
}

std::optional<ValueMap> GetStore(const Call& call) {
  static const std::map<std::string, EItemType> kSold{{"consumable_items", EItemType::Potion},
                                                      {"foods", EItemType::Food}};
  ValueMap goods;
  const std::string category = call.Text("category");
  // The category is also the key of the goods in the answer. An unknown one gives an empty map
  // rather than an error.
  if (const auto sold = kSold.find(category); sold != kSold.end()) goods[category] = SellEverything(sold->second);
  return Result(std::move(goods));
}

// ---- Cash shop: what its tables say is on offer, always. ----

ValueMap Offer(const SaleProductRow& row) {
  // All five item slots are sent as the row has them, whether or not they are filled.
  return {{"id", row._key},
          {"product_id", row._product_id},
          {"item_id_1", row._item_id_1},
          {"item_id_2", row._item_id_2},
          {"item_id_3", row._item_id_3},
          {"item_id_4", row._item_id_4},
          {"item_id_5", row._item_id_5},
          {"item_count_1", row._item_count_1},
          {"item_count_2", row._item_count_2},
          {"item_count_3", row._item_count_3},
          {"item_count_4", row._item_count_4},
          {"item_count_5", row._item_count_5},
          {"week_limit", row._week_limit},
          {"month_limit", row._month_limit},
          {"character_limit", row._character_limit},
          {"account_limit", row._account_limit},
          {"price_cash", row._price_cash}};
}

// Works for any table whose rows can be used as SaleProductRow, so the three kinds of offer share
// one description.
template <class Table>
ValueList Offers() {
  ValueList offers;
  for (const SaleProductRow* row : Table::_list) offers.push_back(Offer(*row));
  return offers;
}

std::optional<ValueMap> GetOffers(const Call&) {
  return ValueMap{{"package_items", Offers<Table_CashShop_Package>()},
                  {"event_items", Offers<Table_CashShop_Event>()},
                  {"main_event_items", Offers<Table_CashShop_MainEvent>()}};
}

AT_START { AddCommands({{"/store", ForHero(GetStore)}, {"/table/tb_data_cash", GetOffers}}); }

}  // namespace
}  // namespace server
