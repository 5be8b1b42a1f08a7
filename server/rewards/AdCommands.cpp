// What is given for watching an advertisement.
#include "core/AtStart.h"
#include "data/lookups/CashShop.h"
#include "records/Account.h"
#include "records/Player.h"
#include "records/Shop.h"
#include "server/Command.h"
#include "server/rules/Post.h"
#include "server/rules/Wealth.h"
#include "tables/CashShop.h"

using engine::ValueList;
using engine::ValueMap;

namespace server {
namespace {

// Pays a hero for watched advertisements, either with the gold box of the village or with free
// items of the cash shop. The checks and the claims share their conditions through
// HasGoldBoxesLeft and DueFreeItem, and only the claims reward anything. AdPauses keeps for each
// hero when the next reward is due, while the day's count of gold boxes stands in the hero's own
// record and returns to 0 on a new day. A claim notes its pause before it gives the reward, and
// loading turns the gold box's pause into seconds left.
constexpr int32_t kGoldBoxesADay = 20, kGoldBoxPause = 20 * kMinute;

// When a hero may next be rewarded, in seconds since 1970.
struct AdPauses {
  int32_t gold_box = 0;
  // By the _key of the offer. An offer this hero has never claimed gets an entry of 0 when
  // SecondsUntilFree first looks it up.
  std::map<int32_t, int32_t> free_items;
  BOOK("advertisements", gold_box, free_items)
};

// ---- The gold box of the village ----

bool HasGoldBoxesLeft(const HeroRecord& hero, const std::string& type) {
  // The count is of boxes already paid: at 19 the twentieth may still be had, which makes it 20
  // and closes the day.
  return type == "GoldBox" && hero.admob_goldbox->view_count < kGoldBoxesADay;
}

// The client itself tells the player of a pause.
Answer CheckVideo(const Call& call) { return Result(HasGoldBoxesLeft(*call.hero, call.Text("type")) ? 1 : 0); }

Answer RewardVideo(const Call& call) {
  constexpr int32_t kOldestClaim = 10 * kMinute;
  const ValueMap data = call.Deciphered("data");
  // A second call around the deciphered values, so that Text and Int read the claim just as they
  // would read plain parameters.
  const Call claim{call.world, call.account, call.hero, data};
  const int32_t now = call.world.clock.Now();
  int32_t& next = call.world.Book<AdPauses>(*call.hero).gold_box;
  // The claim carries its own time and lapses after ten minutes: with now at 100000, a time of
  // 99400 still passes and 99399 does not. The pause is tested only here, so CheckVideo can say 1
  // while this still says 0.
  if (!HasGoldBoxesLeft(*call.hero, claim.Text("type")) || claim.Int("time") < now - kOldestClaim ||
      call.world.clock.SecondsUntil(next, kGoldBoxPause) > 0)
    return Result(0);
  next = now + kGoldBoxPause;
  ++call.hero->admob_goldbox->view_count;
  AddGold(call.world, *call.hero, GoldOfChest(*call.hero));
  return Result(1);
}

// ---- The free items of the cash shop. Their limit is spread evenly over the day, and a new day frees them all. ----

int32_t SecondsUntilFree(const Call& call, int32_t id) {
  return call.world.clock.SecondsUntil(call.world.Book<AdPauses>(*call.hero).free_items[id], kDay);
}

// Null for an unknown id as well as for an offer still on its pause, so check and claim answer 0
// to both.
const Table_CashShop_FreeWithAD::Values* DueFreeItem(const Call& call) {
  const auto* offer = Table_CashShop_FreeWithAD::GetItem(call.Int("id"));
  return offer && SecondsUntilFree(call, offer->_key) == 0 ? offer : nullptr;
}

Answer GetFreeItems(const Call& call) {
  ValueList offers;
  for (const auto* offer : Table_CashShop_FreeWithAD::_list)
    offers.push_back(ValueMap{{"free_id", offer->_key}, {"remains", SecondsUntilFree(call, offer->_key)}});
  return Result(std::move(offers));
}

Answer CheckFreeItem(const Call& call) { return Result(DueFreeItem(call) ? 1 : 0); }

Answer ClaimFreeItem(const Call& call) {
  const auto* offer = DueFreeItem(call);
  if (!offer) return Result(0);
  // A limit of 4 a day gives a pause of 21600 seconds, but with 7200 left of the day it is 7200,
  // so that no pause reaches into the next day. A limit of 0 counts as 1, which keeps the division
  // from failing.
  const int32_t pause = std::min(kDay / std::max(offer->_limit_per_day, 1), call.world.clock.SecondsLeftOfDay());
  call.world.Book<AdPauses>(*call.hero).free_items[offer->_key] = call.world.clock.Now() + pause;
  // Only the first item grows with the level, and only if it is gold: a count of 100 becomes 3000
  // at level 30. The other four are sent as the table has them.
  const int32_t times = offer->_item_id_1 == kGold ? call.hero->stat->level : 1;
  SendLetter(call.world, call.hero->id, Letter::Purchase,
             MakeItems(call.world, {{offer->_item_id_1, offer->_item_count_1 * times},
                                    {offer->_item_id_2, offer->_item_count_2},
                                    {offer->_item_id_3, offer->_item_count_3},
                                    {offer->_item_id_4, offer->_item_count_4},
                                    {offer->_item_id_5, offer->_item_count_5}}));
  return ValueMap{{"result", 1}, {"remains", pause}};
}

AT_START {
  AddCommands({
      {"/admob/reward_check", ForHero(CheckVideo)},
      {"/admob/reward_v2", ForHero(RewardVideo)},
      {"/player/free_with_ad", ForHero(GetFreeItems)},
      {"/player/free_with_ad_check", ForHero(CheckFreeItem)},
      {"/player/free_with_ad_claim", ForHero(ClaimFreeItem)},
  });
  Whenever().new_day.Add([](World&, HeroRecord& hero) { hero.admob_goldbox->view_count = 0; });
  Whenever().loading.Add([](World& world, HeroRecord& hero, ValueMap& map) {
    // Worked out before ToMap, so that the map carries the seconds left now and not those of an
    // earlier loading.
    hero.admob_goldbox->remain_time = world.clock.SecondsUntil(world.Book<AdPauses>(hero).gold_box, kGoldBoxPause);
    map["admob_goldbox"] = hero.admob_goldbox->ToMap();
  });
}

}  // namespace
}  // namespace server
