// The hero's house with its two cases, and sleep there or at the inn.
#include "core/AtStart.h"
#include "data/lookups/Buffs.h"
#include "data/lookups/House.h"
#include "data/lookups/Rows.h"
#include "records/Account.h"
#include "server/Command.h"
#include "server/rules/Bags.h"
#include "server/rules/Buffs.h"
#include "server/rules/Wealth.h"
#include "tables/Item.h"

using engine::ValueMap;

namespace server {
namespace {

// The bookcase or the decoration case.
struct Case {
  // Pointers to members say which rows and which flag of the house belong to a case, so the code
  // below serves both cases.
  std::vector<std::shared_ptr<BagRow>> HeroRecord::*rows;
  bool DBGame_tb_player_house::*is_owned;
  bool (*takes)(int32_t item_id);

  static constexpr int32_t kRowsOnPage = 18;

  // Rows are only added by whole pages, so the division leaves nothing over: 36 rows are 2 pages.
  int32_t CountPages(const HeroRecord& hero) const { return static_cast<int32_t>((hero.*rows).size()) / kRowsOnPage; }
  // The first row whose `field` has that value.
  BagRow* Find(const HeroRecord& hero, int32_t BagRow::*field, int32_t value) const {
    // Looking for the item_id 0 finds the first empty place, which is how PutIntoCase uses it.
    const auto found = std::ranges::find(hero.*rows, value, field);
    return found == (hero.*rows).end() ? nullptr : found->get();
  }
  void AddPage(World& world, HeroRecord& hero) const {
    (*hero.house).*is_owned = true;
    // Counted before the rows are added: pages are numbered from 0, so the number of pages so far
    // is the number of the new one.
    const int32_t page = CountPages(hero);
    for (int32_t place = 0; place < kRowsOnPage; ++place) {
      BagRow& row = *(hero.*rows).emplace_back(std::make_shared<BagRow>());
      row.id = world.NextId();
      row.player_id = hero.id;
      row.bag_id = page;
      row.inven_id = place;
    }
  }
};
constexpr Case kBookcase{&HeroRecord::bookcase, &DBGame_tb_player_house::village_1_bookcase,
                         [](int32_t item_id) { return Table_Item_SkillBook::GetItem(item_id) != nullptr; }};
constexpr Case kDecocase{&HeroRecord::decocase, &DBGame_tb_player_house::village_1_decocase, IsEquipment};

// ---- Buying ----

ValueMap DescribeHouse(const HeroRecord& hero) {
  return {{"result", 1},
          {"house", hero.house->ToMap()},
          {"bookcase", ToList(hero.bookcase)},
          {"decocase", ToList(hero.decocase)}};
}

Answer BuyHouse(const Call& call) {
  constexpr int32_t kLacksGold = -1, kLacksSoulStones = -2;
  HeroRecord& hero = *call.hero;
  // A negative type becomes a huge number here, so the one comparison below refuses it too.
  const auto type = static_cast<size_t>(call.Int("house_type"));
  if (type >= std::size(kHouseOffers) || hero.house->village_1_house) return Result(0);
  const HouseOffer& offer = kHouseOffers[type];
  // The gold is only looked at here and spent after the soul stones. If the stones are lacking,
  // nothing has been paid yet and nothing has to be returned.
  if (hero.gold < offer.gold) return Result(kLacksGold);
  if (!SpendSoulStones(call.account, offer.soul_stones)) return Result(kLacksSoulStones);
  SpendGold(call.world, hero, offer.gold);
  // The bed comes with the house; SleepAtHome asks for it.
  hero.house->village_1_house = hero.house->village_1_bed = true;
  if (offer.has_bookcase) kBookcase.AddPage(call.world, hero);
  if (offer.has_decocase) kDecocase.AddPage(call.world, hero);
  return DescribeHouse(hero);
}

template <const Case& furniture>
Answer BuyPage(const Call& call) {
  HeroRecord& hero = *call.hero;
  // Who bought a house without this case can buy its first page here, since AddPage also marks the
  // case as owned.
  if (!hero.house->village_1_house || furniture.CountPages(hero) >= kMostCasePages) return Result(0);
  if (!SpendSoulStones(call.account, kCasePagePrice)) return Result(-2);
  furniture.AddPage(call.world, hero);
  return DescribeHouse(hero);
}

// ---- The cases ----

// Of a pile it takes one.
template <const Case& furniture>
Answer PutIntoCase(const Call& call) {
  constexpr int32_t kNotFound = -1, kCaseFull = -4, kUnfit = -6;
  BagRow* row = FindFilled(*call.hero, call.Int("inven_uid"));
  if (!row) return CodedResult(kNotFound);
  if (!furniture.takes(row->item_id)) return CodedResult(kUnfit);
  // Empty places stay in the case as rows with the item_id 0.
  BagRow* place = furniture.Find(*call.hero, &BagRow::item_id, 0);
  if (!place) return CodedResult(kCaseFull);
  // The item is copied before one is consumed, while the row in the bags still surely holds it.
  PutInto(*place, {row->item_id, 1, row->item_options, row->vested});
  row->Consume(1);
  return CodedResult(1, place->ToMap());
}

template <const Case& furniture>
Answer TakeFromCase(const Call& call) {
  constexpr int32_t kNotFound = -1, kBagsFull = -4;
  // Only the hero's own case is searched, so an id from elsewhere finds nothing.
  BagRow* place = furniture.Find(*call.hero, &BagRow::id, call.Int("warehouse_uid"));
  if (!place || place->item_id == 0) return CodedResult(kNotFound);
  const std::vector<BagRow*> filled = PutIntoBags(*call.hero, ItemIn(*place));
  if (filled.empty()) return CodedResult(kBagsFull);
  // Emptied only once the bags have taken the item; with full bags it stays in the case.
  place->Discard();
  return CodedResult(1, filled.front()->ToMap());
}

template <const Case& furniture>
Answer MoveInCase(const Call& call) {
  // Both rows are looked up in the same case, so nothing moves between the two cases or to another
  // hero.
  const auto row = [&](const char* key) { return furniture.Find(*call.hero, &BagRow::id, call.Int(key)); };
  return Result(SwapAsTold(call, row("from"), row("to")) ? 1 : -1);
}

// ---- Sleep ----

constexpr int32_t kAwake = 2 * kHour;  // after each sleep

// One time for both beds: who has slept at the inn has to wait before sleeping at home as well. It
// is 0 for who has never slept.
struct Bedtime {
  int32_t next = 0;
  BOOK("bedtime", next)
};

// Gives one of the dreams for an hour.
ValueMap Sleep(const Call& call, const std::vector<EBufType>& dreams) {
  int32_t& bedtime = call.world.Book<Bedtime>(*call.hero).next;
  // Anything but 0 means that it is too early, and the client is told how many seconds remain.
  if (const int32_t awake = call.world.clock.SecondsUntil(bedtime, kAwake))
    return {{"result", 0}, {"remaintime", awake}};
  const auto* dream = FindBuff(DrawOne(dreams, call.world.random));
  // Tested before the bedtime is set, so that a dream that isn't found doesn't cost the hero its
  // sleep.
  if (!dream) return Result(-1);
  // The dream lasts one hour and the next sleep is two hours away: who sleeps at eight dreams
  // until nine and can sleep again at ten.
  bedtime = call.world.clock.Now() + kAwake;
  ProlongBuff(call.world, *call.hero, dream->_key, kHour);
  return {{"result", 1}, {"buff_id", dream->_key}};
}

// Needs no house, but its boosts are smaller than those at home: 3 to 10 percent instead of 10 to
// 15.
Answer SleepAtInn(const Call& call) {
  using enum EBufType;
  return Sleep(call, {Bf_ExpBoost_3Percents, Bf_ExpBoost_5Percents, Bf_GoldBoost_5Percents, Bf_GoldBoost_10Percents});
}

Answer SleepAtHome(const Call& call) {
  using enum EBufType;
  if (!call.hero->house->village_1_bed) return Result(-1);
  return Sleep(call, {Bf_ExpBoost_10Percents, Bf_ExpBoost_15Percents, Bf_GoldBoost_15Percents, Bf_AutoPotion});
}

// The same test as in Sleep, but it changes nothing, so it can be asked at any time.
Answer AskForBed(const Call& call) {
  return Result(call.world.clock.SecondsUntil(call.world.Book<Bedtime>(*call.hero).next, kAwake) == 0 ? 1 : 0);
}

// The template commands are made once for each case, so the path alone decides which case a call
// is about.
AT_START {
  AddCommands({
      {"/house/buy", ForHero(BuyHouse)},
      {"/house/buy/bookcase", ForHero(BuyPage<kBookcase>)},
      {"/house/buy/decocase", ForHero(BuyPage<kDecocase>)},
      {"/item/bookcase/put", ForHero(PutIntoCase<kBookcase>)},
      {"/item/decocase/put", ForHero(PutIntoCase<kDecocase>)},
      {"/item/bookcase/get", ForHero(TakeFromCase<kBookcase>)},
      {"/item/decocase/get", ForHero(TakeFromCase<kDecocase>)},
      {"/item/bookcase/change_position", ForHero(MoveInCase<kBookcase>)},
      {"/item/decocase/change_position", ForHero(MoveInCase<kDecocase>)},
      {"/house/sleep", ForHero(SleepAtHome)},
      {"/inn/sleep", ForHero(SleepAtInn)},
      {"/inn/request/sleep", ForHero(AskForBed)},
  });
}

}  // namespace
}  // namespace server
