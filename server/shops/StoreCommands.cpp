// What the NPCs sell and buy for gold.
#include "core/AtStart.h"
#include "data/lookups/Quests.h"
#include "records/Shop.h"
#include "server/Command.h"
#include "server/rules/Bags.h"
#include "server/rules/Wealth.h"
#include "tables/Item.h"

using engine::ValueMap;

namespace server {
namespace {

using Ware = Table_Item_Base::Values;

// One list of goods.
struct Shelf {
  std::string_view category, key;  // by which the client asks for it, and under which it gets it
  bool (*sells)(const Ware& ware, const HeroRecord& hero);
  int32_t daily_stock;  // of each ware, for each hero; 0 never runs out
  int32_t markup;       // its prices, against what merchants pay
};

bool IsBookFor(const Ware& ware, const HeroRecord& hero) {
  return ware._item_type == EItemType::SkillBook && IsForClass(ware._key, hero.player_class);
}

// The merchant's own goods: one page, as the store opens on the second if there is one. Who is new finds plain armour
// there, for whoever has none yet; others find the dearer potions in its place.
bool IsOnMerchantsPage(const Ware& ware, const HeroRecord& hero) {
  constexpr int32_t kLevelOfArmour = 8, kGrownUp = 15;
  const bool is_new = hero.stat->level < kGrownUp;
  if (ware._key == 1304 /* Charm against Curses */ || ware._key == 1310 /* Map of the Dungeon */) return false;
  if (ware._rarity > EEquipRarity::Excellent) return false;
  if (ware._item_type == EItemType::Potion) return !is_new || ware._rarity == EEquipRarity::Common;
  const bool is_armour = ware._item_type >= EItemType::Helm && ware._item_type <= EItemType::Shoes;
  return ware._item_type == EItemType::Tool || (is_armour && is_new && ware._equip_level == kLevelOfArmour);
}

constexpr Shelf kShelves[] = {
    {"consumable_items", "consumable_items", IsOnMerchantsPage, 0, 4},
    {"foods", "foods", [](const Ware& ware, const HeroRecord&) { return ware._item_type == EItemType::Food; }, 50, 4},
    {"basic_skillbook", "basic_skillbook",
     [](const Ware& ware, const HeroRecord& hero) {
       return IsBookFor(ware, hero) && ware._rarity == EEquipRarity::Common;
     },
     5, 4},
    {"normal_skillbook", "normal_skillbook",
     [](const Ware& ware, const HeroRecord& hero) {
       return IsBookFor(ware, hero) && ware._rarity > EEquipRarity::Common;
     },
     2, 20},
    // The goblin in the dungeons: what one runs out of down there, and what the smith wants, at a goblin's prices.
    {"dungeon_npc", "mapobject_items",
     [](const Ware& ware, const HeroRecord& hero) {
       return IsForSmithOf(ware._key, MeasureOf(hero)) || ware._item_type == EItemType::Scroll ||
              ware._item_type == EItemType::Tool ||
              (ware._item_type == EItemType::Potion && ware._rarity != EEquipRarity::Excellent);
     },
     10, 8}};

constexpr int32_t kEndlessStock = 9999;
constexpr int32_t kOffersOnShelf = 10'000'000;  // an offer's id is its shelf's number of these, and its item

struct BoughtToday {
  std::map<int32_t, int32_t> counts;  // by offer
  BOOK("bought today", counts)
};

// None when the shelf has no such ware for the hero.
std::optional<DBGame_tb_data_store_item> FindOffer(const Call& call, const Shelf& shelf, const Ware& ware) {
  if (ware._sell_price < 1 || !shelf.sells(ware, *call.hero)) return std::nullopt;
  DBGame_tb_data_store_item offer;
  offer.id = static_cast<int32_t>(&shelf - kShelves) * kOffersOnShelf + ware._key;
  offer.item_id = ware._key;
  offer.item_buy_price = ware._buy_price > 0 ? ware._buy_price : ware._sell_price * shelf.markup;
  offer.item_sell_price = ware._sell_price;
  const auto& bought = call.world.Book<BoughtToday>(*call.hero).counts;
  offer.remain = shelf.daily_stock == 0 ? kEndlessStock
                                        : shelf.daily_stock - (bought.contains(offer.id) ? bought.at(offer.id) : 0);
  offer.item_count = shelf.daily_stock == 0 ? 1 : offer.remain;
  offer.item_options = MakePlainItem(ware._key).options;
  return offer;
}

Answer GetStore(const Call& call) {
  ValueMap goods{{"remain_seconds", call.world.clock.SecondsLeftOfDay()}};
  for (const Shelf& shelf : kShelves) {
    if (shelf.category != call.Text("category")) continue;
    std::vector<DBGame_tb_data_store_item> offers;
    for (const Ware* ware : Table_Item_Base::_list) {
      if (auto offer = FindOffer(call, shelf, *ware)) {
        offer->mapobject_id = call.Int("seller_id");
        offers.push_back(*offer);
      }
    }
    goods[shelf.key] = ToList(offers);
  }
  return Result(std::move(goods));
}

Answer BuyFromNpc(const Call& call) {
  constexpr int32_t kNotForSale = -1, kSoldOut = -2, kLacksGold = -3, kBagsFull = -4;
  HeroRecord& hero = *call.hero;
  const auto shelf = static_cast<size_t>(call.Int("id") / kOffersOnShelf);
  const Ware* ware = Table_Item_Base::GetItem(call.Int("item_id"));
  const auto offer = ware && shelf < std::size(kShelves) ? FindOffer(call, kShelves[shelf], *ware) : std::nullopt;
  if (!offer || offer->id != call.Int("id")) return Error(kNotForSale);
  const Item item = MakePlainItem(offer->item_id, call.Int("item_count"));
  if (item.count < 1 || item.count > offer->remain) return Error(kSoldOut);
  const auto target = hero.inventory.Find(call.Int("target_slot"));
  if (target ? target->item_id != 0 || item.count > StackSize(item.id) : !HasRoom(hero, item)) return Error(kBagsFull);
  const int64_t price = int64_t{offer->item_buy_price} * item.count;
  if (!SpendGold(call.world, hero, price)) return Error(kLacksGold);

  if (target)
    PutInto(*target, item);
  else
    PutIntoBags(hero, item);
  if (kShelves[shelf].daily_stock != 0) call.world.Book<BoughtToday>(hero).counts[offer->id] += item.count;
  NoteService(hero, EQuestType::Item_Buy);
  return Result(ValueMap{{"inventory", ValueMap{{"result", 1}, {"price", price}}}});
}

Answer SellToNpc(const Call& call) {
  constexpr int32_t kWorthless = -1, kNotThatMany = -2, kNotFound = -3;
  BagRow* row = FindFilled(*call.hero, call.Int("item_uid"));
  if (!row || row->item_id != call.Int("item_id")) return Error(kNotFound);
  const int32_t count = call.Int("item_count");
  if (count < 1 || count > row->item_count) return Error(kNotThatMany);
  const Ware* ware = Table_Item_Base::GetItem(row->item_id);
  const int64_t gold = ware ? int64_t{ware->_sell_price} * count : 0;
  if (gold < 1) return Error(kWorthless);
  row->Consume(count);
  AddGold(call.world, *call.hero, gold);
  NoteService(*call.hero, EQuestType::Item_Sell);
  return Result(gold);
}

AT_START {
  AddCommands(
      {{"/store", ForHero(GetStore)}, {"/store/buy", ForHero(BuyFromNpc)}, {"/store/sell", ForHero(SellToNpc)}});
  Whenever().new_day.Add([](World& world, HeroRecord& hero) { world.Book<BoughtToday>(hero).counts.clear(); });
}

}  // namespace
}  // namespace server
