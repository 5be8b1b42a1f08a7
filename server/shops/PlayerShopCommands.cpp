// The two stocks of equipment that are drawn for each hero, and sold for soul stones.
#include "core/AtStart.h"
#include "data/lookups/Equipment.h"
#include "data/lookups/Prices.h"
#include "data/lookups/Quests.h"
#include "data/lookups/Rows.h"
#include "records/Shop.h"
#include "server/Command.h"
#include "server/rules/Post.h"
#include "server/rules/Wealth.h"
#include "tables/Item.h"

using engine::ValueMap;

namespace server {
namespace {

// Both the time between free stocks and the span given to the clock when it counts the seconds
// left.
constexpr int32_t kRenewal = 6 * kHour;

// The values are indexes into both arrays of PlayerShops.
enum Stock : size_t { kWeapons, kDefense };

// A renewal time of zero lies in the past, so a hero's first visit draws a stock for free.
struct PlayerShops {
  std::array<std::vector<DBGame_tb_data_store_item>, 2> goods;  // by Stock
  std::array<int32_t, 2> renewal{};                             // from when on a new stock is free
  BOOK("player shops", goods, renewal)
};

// What suits the hero now or soon, and has a price; the rarer, the more seldom.
std::vector<const Item_EquipmentRow*> Assortment(const HeroRecord& hero, Stock stock) {
  constexpr int32_t kLevelsBelow = 20, kLevelsAbove = 8;
  std::vector<const Item_EquipmentRow*> rows;
  for (const auto* item : Table_Item_Base::_list) {
    // Negative for items below the hero's level. A hero of level 30 is offered levels 10 to 38.
    // Equipment that is not a weapon belongs to the defense stock, whatever its type.
    const int32_t ahead = item->_equip_level - hero.stat->level;
    if (IsEquipment(item->_key) && (item->_item_type == EItemType::Weapon) == (stock == kWeapons) &&
        item->_sell_price > 0 && IsForClass(item->_key, hero.player_class) && ahead >= -kLevelsBelow &&
        ahead <= kLevelsAbove)
      rows.push_back(FindEquipment(item->_key));
  }
  return rows;
}

// Replaces one stock and leaves the other alone. The time of the next free stock starts over, also
// when this one was paid for.
void Restock(const Call& call, Stock stock) {
  constexpr int32_t kPieces = 6;
  PlayerShops& shops = call.world.Book<PlayerShops>(*call.hero);
  shops.renewal[stock] = call.world.clock.Now() + kRenewal;
  shops.goods[stock].clear();
  const auto assortment = Assortment(*call.hero, stock);
  for (int32_t left = kPieces; left > 0; --left) {
    // The assortment is not reduced by a draw, so the same item may turn up more than once, each
    // time with its own id and options. If nothing can be drawn, the stock stays as short as it is
    // until it is renewed.
    const auto* drawn = DrawByWeight(assortment, &Item_EquipmentRow::_create_weight, call.world.random);
    if (!drawn) return;
    const auto& item = *Table_Item_Base::GetItem(drawn->_key);
    const auto grade = static_cast<int32_t>(item._rarity);
    DBGame_tb_data_store_item& offer = shops.goods[stock].emplace_back();
    offer.id = call.world.NextId();
    offer.player_id = call.hero->id;
    offer.item_id = item._key;
    offer.item_count = offer.remain = 1;
    // The options are rolled now and kept with the offer, so the buyer gets exactly the piece that
    // was shown.
    offer.item_options = MakeItem(call.world.random, item._key).options;
    offer.item_sell_price = item._sell_price;
    // Multiplies first and divides last, rounding down. Level 20 at grade 3 costs 10 + 20 * 9 / 4
    // = 55 soul stones; level 5 at grade 1 costs 10 + 5 / 4 = 11.
    offer.need_soulstone = 10 + item._item_level * grade * grade / 4;
  }
}

// Sends the times of both stocks, but the goods of only the one asked for.
ValueMap DescribeStock(const Call& call, Stock stock) {
  const PlayerShops& shops = call.world.Book<PlayerShops>(*call.hero);
  DBGame_tb_data_shop_renewtime renewal;
  renewal.player_id = call.hero->id;
  renewal.weapon_remains = call.world.clock.SecondsUntil(shops.renewal[kWeapons], kRenewal);
  renewal.defense_remains = call.world.clock.SecondsUntil(shops.renewal[kDefense], kRenewal);
  return CodedResult(1, {{"renewtime", renewal.ToMap()}, {"items", ToList(shops.goods[stock])}});
}

// A client that has just loaded its hero does not know the time of the renewal, and asks for a free one: ahead of that
// time it gets the stock as it is.
template <Stock stock>
Answer GetStock(const Call& call) {
  const bool pays = call.Int("use_soulstone") == 1;
  // The stones are spent before the draw. Without enough of them the old stock and its time
  // remain.
  if (pays && !SpendSoulStones(call.account, Prices::kPlayerShopRefresh)) return CodedResult(-1);
  const int32_t renewal = call.world.Book<PlayerShops>(*call.hero).renewal[stock];
  if (pays || call.world.clock.SecondsUntil(renewal, kRenewal) == 0) Restock(call, stock);
  return DescribeStock(call, stock);
}

template <Stock stock>
Answer BuyFromStock(const Call& call) {
  // The offer is looked for only in the stock that the command stands for. Restocking gives out
  // new ids, so a request for a piece from a replaced stock finds nothing.
  auto& goods = call.world.Book<PlayerShops>(*call.hero).goods[stock];
  const auto offer = std::ranges::find(goods, call.Int("id"), &DBGame_tb_data_store_item::id);
  if (offer == goods.end()) return Result(0);
  if (!SpendSoulStones(call.account, offer->need_soulstone)) return Result(-1);
  // The piece comes by letter, so full bags are no obstacle. It must be sent before the offer is
  // erased, as its item and options are read from there.
  SendLetter(call.world, call.hero->id, Letter::Purchase, {{offer->item_id, 1, offer->item_options}});
  goods.erase(offer);
  NoteService(*call.hero, EQuestType::Item_Buy);
  return Result(1);
}

// Getting and refreshing share a handler: whether stones are spent depends on "use_soulstone", not
// on the command's name.
AT_START {
  AddCommands({
      {"/item/get_player_shop_weapons", ForHero(GetStock<kWeapons>)},
      {"/item/get_player_shop_defense", ForHero(GetStock<kDefense>)},
      {"/item/refresh_player_shop_weapons", ForHero(GetStock<kWeapons>)},
      {"/item/refresh_player_shop_defense", ForHero(GetStock<kDefense>)},
      {"/item/buy_player_shop_weapons", ForHero(BuyFromStock<kWeapons>)},
      {"/item/buy_player_shop_defense", ForHero(BuyFromStock<kDefense>)},
  });
}

}  // namespace
}  // namespace server
