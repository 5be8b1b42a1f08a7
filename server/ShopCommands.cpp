/*
 * Answers "/store" with a merchant's goods, which are gathered from the item table anew at each
 * request, so no stock is kept between calls.
 */
#include "enums/Item.h"
#include "records/Shop.h"
#include "server/Command.h"
#include "tables/Item.h"

using engine::ValueList;
using engine::ValueMap;

namespace server {
namespace {

constexpr int32_t kPriceFactor = 4;  // what a merchant asks for an item against what he pays for it
constexpr int32_t kStock = 99;

ValueList SellEverything(EItemType type) {
  ValueList goods;
  for (const auto* item : Table_Item_Base::_list) {
    // Without a selling price an item would be offered for nothing, as the asking price is a
    // multiple of it: 25 gives 100, but 0 gives 0.
    if (item->_item_type != type || item->_rarity != EEquipRarity::Common || item->_sell_price <= 0) continue;
    DBGame_tb_data_store_item offer;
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
  // An unknown category is no error: the result is then an empty map.
  if (const auto sold = kSold.find(category); sold != kSold.end())
    goods[category] = SellEverything(sold->second);
  return Result(std::move(goods));
}

// Runs while the program's statics are set up; nothing else refers to GetStore.
[[maybe_unused]] const bool registered = AddCommands({{"/store", ForHero(GetStore)}});

}  // namespace
}  // namespace server
