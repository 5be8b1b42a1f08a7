// The cash shop. What its tables say is on offer, always. No money changes hands: the store of this device gives
// everything away, so a purchase that was announced is believed.
#include "core/AtStart.h"
#include "data/lookups/CashShop.h"
#include "data/lookups/Items.h"
#include "data/records/NewRecords.h"
#include "enums/Combat.h"
#include "records/Shop.h"
#include "server/Command.h"
#include "server/rewards/SeasonPass.h"
#include "server/rules/Post.h"
#include "server/rules/Wealth.h"
#include "tables/Item.h"

using engine::ValueList;
using engine::ValueMap;

namespace server {
namespace {

// ---- Offers ----

std::vector<Item> BundleOf(const SaleProductRow& row) {
  // All five places are given, even those with id 0, since ListBundles numbers them by position.
  // GoodsOf leaves the empty ones out.
  return {{row._item_id_1, row._item_count_1},
          {row._item_id_2, row._item_count_2},
          {row._item_id_3, row._item_count_3},
          {row._item_id_4, row._item_count_4},
          {row._item_id_5, row._item_count_5}};
}

template <class Table>
ValueList ListBundles() {
  ValueList offers;
  for (const SaleProductRow* row : Table::_list) {
    ValueMap offer{{"id", row->_key},
                   {"product_id", row->_product_id},
                   {"week_limit", row->_week_limit},
                   {"month_limit", row->_month_limit},
                   {"character_limit", row->_character_limit},
                   {"account_limit", row->_account_limit},
                   {"price_cash", row->_price_cash}};
    int32_t place = 0;
    for (const Item& item : BundleOf(*row)) {
      offer["item_id_" + std::to_string(++place)] = item.id;
      offer["item_count_" + std::to_string(place)] = item.count;
    }
    offers.push_back(std::move(offer));
  }
  return offers;
}

Answer GetOffers(const Call&) {
  return ValueMap{{"package_items", ListBundles<Table_CashShop_Package>()},
                  {"event_items", ListBundles<Table_CashShop_Event>()},
                  {"main_event_items", ListBundles<Table_CashShop_MainEvent>()}};
}

// ---- Limits ----

struct Purchases {
  // One entry for each purchase, with the week and month in which it was made, so a weekly or
  // monthly limit lapses by itself when the clock moves on.
  struct Purchase {
    std::string product_id;
    int32_t hero_id = 0, time = 0, week = 0, month = 0;
    KEEPS(product_id, hero_id, time, week, month)
  };
  std::vector<Purchase> limited;  // of the account's heroes
  bool has_cost_money = false;    // whether any purchase has
  BOOK("purchases", limited, has_cost_money)
};

// One kind of limit: the column with the highest number allowed, the test for which purchases
// count, and the time until it starts anew. For limits that never do, seconds_left stays null and
// AddLimits reports 0.
struct Limit {
  const char* key;  // of its list in a hero's map
  int32_t SaleProductRow::*most;
  bool (*counts)(const Purchases::Purchase&, const HeroRecord&, const Clock&);
  int32_t (Clock::*seconds_left)() const = nullptr;
};
// The account limit counts every entry, since the list already belongs to one account; the other
// three count just those of the same hero.
constexpr Limit kLimits[] = {
    {"inapp_limit_week", &SaleProductRow::_week_limit,
     [](auto& bought, auto& hero, auto& clock) { return bought.hero_id == hero.id && bought.week == clock.Week(); },
     &Clock::SecondsLeftOfWeek},
    {"inapp_limit_month", &SaleProductRow::_month_limit,
     [](auto& bought, auto& hero, auto& clock) { return bought.hero_id == hero.id && bought.month == clock.Month(); },
     &Clock::SecondsLeftOfMonth},
    {"inapp_limit_chatacter", &SaleProductRow::_character_limit,
     [](auto& bought, auto& hero, auto&) { return bought.hero_id == hero.id; }},
    {"inapp_limit_account", &SaleProductRow::_account_limit, [](auto&, auto&, auto&) { return true; }}};

// Gives 0, which means no limit, for an unknown product and for one without a sale row.
int32_t MostOf(const Limit& limit, const std::string& product_id) {
  const auto product = FindProduct(product_id);
  return product && product->sale ? product->sale->*limit.most : 0;
}

// The purchases that count against a limit of their product.
std::vector<Purchases::Purchase> CountedBy(const Limit& limit, World& world, const HeroRecord& hero) {
  // A copy, so that erasing from it leaves the account's own list whole.
  std::vector<Purchases::Purchase> purchases = world.Book<Purchases>(world.AccountOf(hero)).limited;
  std::erase_if(purchases, [&](const Purchases::Purchase& bought) {
    return MostOf(limit, bought.product_id) < 1 || !limit.counts(bought, hero, world.clock);
  });
  return purchases;
}

// With a week limit of 2, two purchases in this week close the product for the hero until the next
// week begins.
bool IsClosedBy(const Limit& limit, World& world, const HeroRecord& hero, const std::string& product_id) {
  const int32_t most = MostOf(limit, product_id);
  return most > 0 &&
         std::ranges::count(CountedBy(limit, world, hero), product_id, &Purchases::Purchase::product_id) >= most;
}

void AddLimits(World& world, HeroRecord& hero, ValueMap& map) {
  for (const Limit& limit : kLimits) {
    ValueList list;
    // Two purchases of one product make two entries with a count of 1 each. Under the account
    // limit the player_id can be that of another hero of the account.
    for (const Purchases::Purchase& bought : CountedBy(limit, world, hero))
      list.push_back(ValueMap{{"account_id", hero.account_id},
                              {"player_id", bought.hero_id},
                              {"product_id", bought.product_id},
                              {"purchased_count", 1},
                              {"last_purchased", bought.time},
                              {"remains", limit.seconds_left ? (world.clock.*limit.seconds_left)() : 0}});
    map[limit.key] = std::move(list);
  }
}

Answer GetLimits(const Call& call) {
  ValueMap limits;
  AddLimits(call.world, *call.hero, limits);
  return limits;
}

// ---- Free draws ----

struct FreeDraw {
  const char* product_id;
  const char* key;  // of its seconds in a hero's "cashitem_free"
  int32_t pause;
};
constexpr FreeDraw kFreeDraws[] = {{"equipment_1", "remainsec_free_equipment_gotcha1", kDay},
                                   {"equipment_2", "remainsec_free_equipment_gotcha2", kWeek},
                                   {"resources_1", "remainsec_free_resource_gotcha", 8 * kHour}};

struct FreeDraws {
  // The time from which a product is free again, set by UseFreeDraw. One that was never drawn gets
  // the entry 0 when it is first looked up.
  std::map<std::string, int32_t> next;  // by product
  // The client does not count these times down, and pays unless it has been told that a draw is free.
  std::set<std::string> offered;
  bool has_had_present = false;
  BOOK("free draws", next, offered, has_had_present)
};

// Reports the free draws and also records them: what is free now goes into offered, and apart from
// the present of the tutorial UseFreeDraw accepts nothing else. So a draw can be taken for free
// only after this has run, by the call for it or by loading the hero.
ValueMap OfferFreeDraws(World& world, const HeroRecord& hero) {
  FreeDraws& draws = world.Book<FreeDraws>(hero);
  ValueMap seconds;
  for (const FreeDraw& draw : kFreeDraws) {
    const int32_t left = world.clock.SecondsUntil(draws.next[draw.product_id], draw.pause);
    if (left == 0) draws.offered.insert(draw.product_id);
    // A draw that is free now is told as -1, not as 0 seconds.
    seconds[draw.key] = left == 0 ? -1 : left;
  }
  return seconds;
}

Answer GetFreeDraws(const Call& call) {
  return ValueMap{{"result", 1}, {"cashitem_free", OfferFreeDraws(call.world, *call.hero)}};
}

// Two draws are named after a class, and hold its things whoever buys them; the others are for the buyer's own.
int32_t ClassOfDraw(const HeroRecord& buyer, std::string_view product_id) {
  if (product_id == "equipment_3") return static_cast<int32_t>(EClass::Knight);
  if (product_id == "equipment_4") return static_cast<int32_t>(EClass::Wizard);
  return buyer.player_class;
}

// The draw that a hero of its class gets once, during the tutorial.
bool IsPresentFor(const HeroRecord& hero, std::string_view product_id) {
  // Needed because ClassOfDraw gives the buyer's own class for all other products, which would
  // make each of them a present.
  const bool is_for_a_class = product_id == "equipment_3" || product_id == "equipment_4";
  return !hero.tutorial_complete && is_for_a_class && ClassOfDraw(hero, product_id) == hero.player_class;
}

// Gives true when this purchase costs nothing, and uses that chance up. It must come after
// FindOpenProduct, which is where a second present is refused.
bool UseFreeDraw(const Call& call, const std::string& product_id) {
  FreeDraws& draws = call.world.Book<FreeDraws>(*call.hero);
  // An assignment, not a comparison: it marks the present as taken and gives true.
  if (IsPresentFor(*call.hero, product_id)) return draws.has_had_present = true;
  // Takes the offer back, so the next purchase has to be paid unless the draw has been offered
  // anew.
  if (draws.offered.erase(product_id) == 0) return false;
  for (const FreeDraw& draw : kFreeDraws)
    if (draw.product_id == product_id) draws.next[product_id] = call.world.clock.Now() + draw.pause;
  return true;
}

// ---- Buying ----

// The product, unless it is unknown or closed for the hero.
std::optional<ShopProduct> FindOpenProduct(const Call& call, const std::string& product_id) {
  // During the tutorial a second present is closed even to those who would pay; once the tutorial
  // is complete, the draw is an ordinary one.
  if (IsPresentFor(*call.hero, product_id) && call.world.Book<FreeDraws>(*call.hero).has_had_present)
    return std::nullopt;
  for (const Limit& limit : kLimits)
    if (IsClosedBy(limit, call.world, *call.hero, product_id)) return std::nullopt;
  const auto product = FindProduct(product_id);
  // A bag beyond kMostBags is refused here, before anything is paid.
  const bool is_bag = product && product->basic && product->basic->_item_id == ItemId::kBag;
  return is_bag && CountBags(*call.hero) >= kMostBags ? std::nullopt : product;
}

// Needs a product with a basic or a sale row, as the sale row is read whenever the basic one is
// missing.
bool CostsMoney(const ShopProduct& product) {
  return (product.basic ? product.basic->_price_cash : product.sale->_price_cash) > 0;
}

// A draw's boxes are opened on the spot.
std::vector<Item> GoodsOf(const Call& call, const ShopProduct& product) {
  // Chance has a part in making the goods, so a second call could give others. Deliver calls this
  // once and both hands out and reports that one result.
  engine::Random& random = call.world.random;
  std::vector<Item> goods;
  if (product.sale) {
    for (const Item& item : BundleOf(*product.sale))
      if (item.id != 0) goods.push_back(MakeItem(random, item.id, item.count));
  } else if (product.section == ShopSection::Equipment || product.section == ShopSection::Resources) {
    const Measure measure{ClassOfDraw(*call.hero, product.basic->_product_id), call.hero->stat->level};
    // Each box is opened on its own: an _item_count of 10 makes 10 openings, whose contents all go
    // into one list.
    for (int32_t left = product.basic->_item_count; left > 0; --left)
      std::ranges::move(OpenBox(random, product.basic->_item_id, measure), std::back_inserter(goods));
  } else {
    goods.push_back(MakeItem(random, product.basic->_item_id, product.basic->_item_count));
  }
  return goods;
}

// The client credits everything but skins by itself, so those come by mail.
ValueMap Deliver(const Call& call, const ShopProduct& product) {
  // Takes no payment and asks about no limit; the callers see to that before they come here.
  World& world = call.world;
  HeroRecord& hero = *call.hero;
  ValueList delivered;
  for (Item item : GoodsOf(call, product)) {
    const bool is_skin = Table_Item_Skin::GetItem(item.id) != nullptr;
    if (is_skin) {
      SendLetter(world, hero.id, Letter::Purchase, {item});
      // Read back from the letter just sent, so that the answer names what the hero really got.
      item = UntakenItemsOf(*hero.mails.back()).back();  // not the skin, if the hero has it
    }
    ValueMap entry = item.ToMap();
    // A skin must not reach Give, since the letter has delivered it already. For the rest, 1 tells
    // that there was no room and the item went by mail.
    entry["mailitem"] = is_skin || !Give(world, hero, item) ? 1 : 0;
    delivered.push_back(std::move(entry));
  }
  if (product.section == ShopSection::Pass) GrantPaidPass(world, hero);
  if (CostsMoney(product)) world.Book<Purchases>(call.account).has_cost_money = true;
  // Only sale products with at least one limit are noted, since the limits count nothing else. The
  // one entry serves all four kinds.
  if (product.sale && std::ranges::any_of(kLimits, [&](const Limit& limit) { return product.sale->*limit.most > 0; }))
    world.Book<Purchases>(call.account)
        .limited.push_back(
            {product.sale->_product_id, hero.id, world.clock.Now(), world.clock.Week(), world.clock.Month()});
  return {{"result", 1}, {"items", std::move(delivered)}};
}

// Asks about limits, the present and room for bags, not whether the hero can pay.
Answer CanBuy(const Call& call) { return Result(FindOpenProduct(call, call.Text("product_id")) ? 1 : 0); }

ValueMap BuyWithoutMoney(const Call& call, const std::string& product_id) {
  const auto product = FindOpenProduct(call, product_id);
  // Bundles and whatever has a price in money are refused here; what costs money goes by
  // AnnouncePurchase and CreditPurchase.
  if (!product || !product->basic || CostsMoney(*product)) return Result(0);
  if (!UseFreeDraw(call, product_id)) {
    // The gold is checked before the stones are spent, so a hero that is short of gold loses no
    // stones. For the same reason the result of SpendGold below needs no check.
    if (call.hero->gold < product->basic->_price_gold) return Result(-1);
    if (!SpendSoulStones(call.account, product->basic->_price_soul)) return Result(-2);
    SpendGold(call.world, *call.hero, product->basic->_price_gold);
  }
  return Deliver(call, *product);
}

Answer BuyByName(const Call& call) { return BuyWithoutMoney(call, call.Text("product_id")); }

Answer BuyByKey(const Call& call) {
  using enum ShopSection;
  // The first match in this order of sections wins, and the purchase then goes on by its
  // product_id, just as in BuyByName.
  for (const ShopSection section : {Gold, Ticket, Equipment, Resources})
    for (const BasicProductRow* product : ProductsOfSection(section))
      if (product->_key == call.Int("item_key")) return BuyWithoutMoney(call, product->_product_id);
  return Result(0);
}

// The purchases in the store that an account has announced, by their numbers.
struct StorePurchases {
  struct Purchase {
    std::string product_id;
    // Empty until the delivery, which is how ForgetOldestUnpaid and CreditPurchase tell the open
    // ones from the rest.
    ValueMap receipt;  // once it is delivered, for a client that asks again
    KEEPS(product_id, receipt)
  };
  std::map<int32_t, Purchase> announced;
  BOOK("store purchases", announced)
};

// Makes room for another: most of those that are not paid at once never are.
void ForgetOldestUnpaid(std::map<int32_t, StorePurchases::Purchase>& announced) {
  constexpr auto kMostUnpaid = 20;
  const auto is_unpaid = [](const auto& entry) { return entry.second.receipt.empty(); };
  // Runs before the new one is added, so at most 20 unpaid ones remain. The map is ordered by
  // number, so the unpaid one with the lowest number goes; delivered ones keep their receipts.
  if (std::ranges::count_if(announced, is_unpaid) >= kMostUnpaid)
    announced.erase(std::ranges::find_if(announced, is_unpaid));
}

// The first of two steps: checks that the product is open and costs money, and gives the number
// under which CreditPurchase finds it. Nothing is delivered yet.
Answer AnnouncePurchase(const Call& call) {
  const auto product = FindOpenProduct(call, call.Text("product_id"));
  if (!product || !CostsMoney(*product)) return ValueMap{{"result", 0}, {"request_id", 0}};
  auto& announced = call.world.Book<StorePurchases>(call.account).announced;
  ForgetOldestUnpaid(announced);
  const int32_t request_id = call.world.NextId();
  announced[request_id].product_id = call.Text("product_id");
  return ValueMap{{"result", 1}, {"request_id", request_id}};
}

// What is paid for is delivered, even if a limit has closed it since.
Answer CreditPurchase(const Call& call) {
  auto& announced = call.world.Book<StorePurchases>(call.account).announced;
  const auto found = announced.find(call.Int("request_id"));
  const auto product = FindProduct(call.Text("product_id"));
  // The number counts just for the product that was announced under it.
  if (found == announced.end() || !product || found->second.product_id != call.Text("product_id")) return Result(0);
  ValueMap& receipt = found->second.receipt;
  // Delivers once: a further call with the same number gets the stored receipt. What Deliver gives
  // is not empty, as it holds a result, so it also serves as the mark of delivery.
  if (receipt.empty()) receipt = Deliver(call, *product);
  return receipt;
}

AT_START {
  AddCommands({
      {"/table/tb_data_cash", GetOffers},
      {"/inapp/get_limits", ForHero(GetLimits)},
      {"/inapp/cashitem_free", ForHero(GetFreeDraws)},
      {"/inapp/can_buy_item", ForHero(CanBuy)},
      {"/inapp/buy_non_cash_item", ForHero(BuyByName)},
      {"/cashshop/buy_soul", ForHero(BuyByKey)},
      {"/inapp/purchase", ForHero(AnnouncePurchase)},
      {"/inapp/credit", ForHero(CreditPurchase)},
  });
  Whenever().loading.Add([](World& world, HeroRecord& hero, ValueMap& map) {
    // A hero that is loaded gets the same lists as from the separate calls, and its free draws
    // count as offered from then on.
    AddLimits(world, hero, map);
    map["paiduser"] = int32_t{world.Book<Purchases>(world.AccountOf(hero)).has_cost_money};
    map["cashitem_free"] = OfferFreeDraws(world, hero);
  });
}

}  // namespace
}  // namespace server
