/*
 * Adds to and takes from what a hero or account owns. Give is the common way in: it credits
 * currencies, tickets, skins, pets and the like directly, and puts what takes a slot into the
 * bags, or into a letter when they are full. Gold that passes through AddGold and SpendGold is
 * also counted in the hero's Lifetime book. What reaches the bags through Give is entered in the
 * collection by Collect.
 */
#include "server/rules/Wealth.h"

#include "data/lookups/Collection.h"
#include "data/lookups/Heroes.h"
#include "data/lookups/Pets.h"
#include "data/records/NewRecords.h"
#include "engine/value/Numbers.h"
#include "records/Account.h"
#include "records/Quest.h"
#include "records/Stage.h"
#include "server/rules/Bags.h"
#include "server/rules/Pets.h"
#include "tables/Item.h"

namespace server {
namespace {

constexpr int32_t kHighestCount = 1'000'000'000;  // two of them still fit 32 bits

void AddUpToLimit(int32_t& count, int64_t more) {
  // The sum is made in 64 bits, so it cannot overflow before it is cut: 999,999,990 and 20 more
  // give 1,000,000,000.
  count = static_cast<int32_t>(std::clamp<int64_t>(count + more, 0, kHighestCount));
}

void AddSkin(World& world, HeroRecord& hero, int32_t skin_id) {
  if (std::ranges::any_of(hero.skins, [&](const auto& skin) { return skin->skin_id == skin_id; })) return;
  auto skin = std::make_shared<DBGame_tb_player_skin>();
  skin->id = world.NextId();
  skin->player_id = hero.id;
  skin->skin_id = skin_id;
  hero.skins.push_back(std::move(skin));
}

}  // namespace

void AddGold(World& world, HeroRecord& hero, int64_t amount) {
  if (amount <= 0) return;
  hero.gold += amount;
  world.Book<Lifetime>(hero).done.stat_gold_get += amount;
}

// Too little gold or a negative amount changes nothing, neither the purse nor the count of what
// was spent, and gives false.
bool SpendGold(World& world, HeroRecord& hero, int64_t amount) {
  if (amount < 0 || hero.gold < amount) return false;
  hero.gold -= amount;
  world.Book<Lifetime>(hero).done.stat_gold_use += amount;
  return true;
}

void AddSoulStones(Account& account, int64_t amount) {
  if (amount > 0) engine::Increase(account.record->user_cash_bonus, amount);
}

bool SpendSoulStones(Account& account, int64_t amount) {
  if (amount < 0 || account.record->Cash() < amount) return false;
  account.record->UseCash_ClientOnly(static_cast<int32_t>(amount));
  return true;
}

// Gives the number of levels gained, and keeps the guide mission in step with the new level.
int32_t AddExperience(HeroRecord& hero, int64_t amount) {
  const int32_t before = hero.stat->level;
  hero.stat->AddExp(amount);
  hero.guide_mission->mission_level = hero.stat->level;
  return hero.stat->level - before;
}

void RaiseToLevel(HeroRecord& hero, int32_t level) {
  // The number of rounds is fixed before the first one: from level 3 to 5 there are two, each
  // adding what the present level still lacks. A level at or below the present one does nothing.
  for (int32_t left = std::min(level, HighestHeroLevel()) - hero.stat->level; left > 0; --left)
    AddExperience(hero, hero.stat->exp_max - hero.stat->exp);
}

bool Give(World& world, HeroRecord& hero, const Item& item) {
  if (item.count < 1) return true;
  if (item.id == kGold) AddGold(world, hero, item.count);
  if (item.id == kExperience) AddExperience(hero, item.count);
  if (item.id == kSoulStone) AddSoulStones(world.AccountOf(hero), item.count);
  if (item.id == kEntryTicket) AddUpToLimit(hero.stages_extra_enter_ticket->stage_limit_ticket, item.count);
  if (item.id == kMopUpTicket) AddUpToLimit(hero.stages_mopping_ticket->stage_mopping_ticket, item.count);
  if (item.id == kBag) AddBag(hero);
  if (IsSkinItem(item.id)) AddSkin(world, hero, item.id);
  if (IsPetItem(item.id)) KeepPet(world, hero, item.id, HoursOfGivenPet(item.id) * item.count);
  // What takes no slot has been credited above and is done; the rest still needs a place.
  if (!TakesSlot(item.id)) return true;

  // An empty result means that nothing found room, and the whole item goes by mail. It is not
  // collected here, as it has not reached the bags.
  if (PutIntoBags(hero, item).empty()) {
    SendLetter(world, hero.id, Letter::BagsFull, {item});
    return false;
  }
  Collect(hero, item.id, item.count);
  return true;
}

// Unlike Give, this sends what takes no slot by letter instead of crediting it at once. False
// means that the item went by mail.
bool GiveByBagsOrMail(World& world, HeroRecord& hero, const Item& item, Letter letter) {
  if (TakesSlot(item.id)) return Give(world, hero, item);
  SendLetter(world, hero.id, letter, {item});
  return false;
}

void Collect(HeroRecord& hero, int32_t item_id, int32_t count) {
  auto entry = std::ranges::find(hero.collection_item, item_id, &DBGame_tb_player_collection_item::item_id);
  if (entry == hero.collection_item.end()) {
    auto first = std::make_shared<DBGame_tb_player_collection_item>();
    first->item_id = item_id;
    if (CurrentStep(*first).is_complete) return;  // it has no page in the book
    // insert returns the position of the new entry; without it `entry` would still be the end and
    // could not be counted up below.
    entry = hero.collection_item.insert(entry, std::move(first));
  }
  AddUpToLimit((*entry)->collection_count, count);
}

}  // namespace server
