// The daily roulette.
#include "core/AtStart.h"
#include "data/lookups/CashShop.h"
#include "data/lookups/Rows.h"
#include "records/Player.h"
#include "records/Shop.h"
#include "server/Command.h"
#include "server/rules/Post.h"

using engine::ValueMap;

namespace server {
namespace {

constexpr int32_t kPause = 10 * kMinute;  // between two spins

// A spin is settled in two steps: Spin draws the prize and notes it here, and SendPrize posts it
// later. A prize of 0 means that none is waiting.
struct Wheel {
  int32_t spins_today = 0, spins = 0;
  int32_t next_spin = 0;
  int32_t last_item_id = 0;
  int32_t prize = 0;  // the key of the one that is won and not yet sent
  BOOK("roulette", spins_today, spins, next_spin, last_item_id, prize)
};

ValueMap RouletteStatus(int32_t status) { return {{"status", status}}; }

ValueMap DescribeWheel(World& world, const HeroRecord& hero) {
  const Wheel& wheel = world.Book<Wheel>(hero);
  DBGame_tb_player_roulette record;
  record.id = hero.id;
  record.claim_count = wheel.spins_today;
  record.total_claim_count = wheel.spins;
  record.last_item_id = wheel.last_item_id;
  // While spins are left today the wait runs to the next one, otherwise to the end of the day. No
  // wait is sent as -1 instead of 0.
  const int32_t wait = CanSpinRoulette(wheel.spins_today) ? world.clock.SecondsUntil(wheel.next_spin, kPause)
                                                          : world.clock.SecondsLeftOfDay();
  record.remain_nexttime = static_cast<float>(wait > 0 ? wait : -1);
  return record.ToMap();
}

// Clears the noted prize while reading it, so that a repeated call can't send it twice. Returns
// whether there was one to send.
bool SendPrize(World& world, const HeroRecord& hero) {
  const auto* prize = Table_Roulette::GetItem(std::exchange(world.Book<Wheel>(hero).prize, 0));
  if (prize)
    SendLetter(world, hero.id, Letter::Roulette, {MakeItem(world.random, prize->_item_id, prize->_item_count)});
  return prize != nullptr;
}

Answer GetWheel(const Call& call) {
  return ValueMap{{"status", 1}, {"roulette", DescribeWheel(call.world, *call.hero)}};
}

// Draws and records a prize but does not hand it over; TakePrize does, or else the next spin.
Answer Spin(const Call& call) {
  constexpr int32_t kDoneForToday = -1, kTooEarly = -2;
  constexpr int32_t kClientsLead = 5;  // seconds by which its countdown may be ahead
  Wheel& wheel = call.world.Book<Wheel>(*call.hero);
  if (!CanSpinRoulette(wheel.spins_today)) return RouletteStatus(kDoneForToday);
  // With 5 seconds left the spin is allowed, with 6 it is refused.
  if (call.world.clock.SecondsUntil(wheel.next_spin, kPause) > kClientsLead) return RouletteStatus(kTooEarly);
  // Must come before the new prize is noted, which would overwrite the old one. Having nothing to
  // send is normal here, so the result is ignored.
  SendPrize(call.world, *call.hero);  // of a spin whose end the client has missed

  // The prizes depend on the spins made before this one, so the count is raised only further down.
  const Table_Roulette::Values& prize = *DrawOne(RoulettePrizes(wheel.spins_today), call.world.random);
  wheel.prize = prize._key;
  wheel.last_item_id = prize._item_id;
  wheel.next_spin = call.world.clock.Now() + kPause;
  ++wheel.spins;
  RouletteClaimData claim;
  claim.roulette_id = prize._key;
  claim.item_id = prize._item_id;
  claim.item_count = prize._item_count;
  // Raised first and then sent, so the client's count includes this spin.
  claim.claim_count = ++wheel.spins_today;
  claim.remain_nexttime = kPause;
  return ValueMap{{"status", 1}, {"claim_data", claim.ToMap()}};
}

Answer TakePrize(const Call& call) { return RouletteStatus(SendPrize(call.world, *call.hero) ? 1 : -1); }

// A new day resets only the day's count. The pause, the overall count and a prize not yet sent
// carry over.
AT_START {
  AddCommands({
      {"/item/roulette_get_info", ForHero(GetWheel)},
      {"/item/roulette_claim_gift", ForHero(Spin)},
      {"/item/roulette_get_gift", ForHero(TakePrize)},
  });
  Whenever().new_day.Add([](World& world, HeroRecord& hero) { world.Book<Wheel>(hero).spins_today = 0; });
  Whenever().loading.Add(
      [](World& world, HeroRecord& hero, ValueMap& map) { map["roulette"] = DescribeWheel(world, hero); });
}

}  // namespace
}  // namespace server
