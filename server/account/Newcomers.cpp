/*
 * Makes an account for a newcomer if his address and the world have room, and clears out accounts
 * that would not be missed. Register counts the address, fills the queue of unplayed accounts once
 * from the world, looks at a few from its front, and only then checks the total and adds the new
 * account at the back. Queued accounts are examined again before they go, since somebody may have
 * played them meanwhile.
 */
#include "server/account/Newcomers.h"

#include "engine/core/Log.h"
#include "records/Account.h"
#include "records/Player.h"
#include "server/Command.h"
#include "server/home/Warehouse.h"
#include "server/rules/Post.h"

namespace server {

static constexpr size_t kMostAccounts = 100'000, kMostUnplayed = 1000;

// Whether anything would be missed.
static bool HasAnything(const World& world, const Account& account) {
  const auto* mail = world.Peek<AccountMail>(account);
  const auto* warehouse = world.Peek<Warehouse>(account);
  // The letter of welcome comes to everybody.
  const auto is_gift = [](const auto& mail) { return !UntakenItemsOf(*mail).empty() && !IsPersonal(*mail); };
  const auto has_lived = [&](const auto& hero) {
    return hero.second->stat->level > 1 || hero.second->stat->exp > 0 ||
           std::ranges::any_of(hero.second->mails, is_gift);
  };
  // An account with an empty user counts as having something, so made-up inhabitants are not
  // cleared out.
  return account.user.empty() || account.record->user_cash + account.record->user_cash_bonus > 0 ||
         std::ranges::any_of(account.heroes, has_lived) || (mail && !mail->letters.empty()) ||
         (warehouse && !warehouse->stacks.empty());
}

Account* Newcomers::Register(World& world, const std::string& user, const std::string& address) {
  if (!HasRoomFor(address)) {
    engine::LogWarning("server", "more than " + std::to_string(_most_an_hour) +
                                     " new accounts came from one address in an hour (serve_accounts_from_address)");
    return nullptr;
  }
  ListUnplayed(world);
  ForgetUnplayed(world);
  if (world.CountAccounts() >= kMostAccounts) return nullptr;
  Account& account = world.Register(user);
  _unplayed.push_back(account.id);
  return &account;
}

bool Newcomers::HasRoomFor(const std::string& address) {
  const int32_t hour = Clock().Now() / kHour;
  // The counts are dropped when the hour number changes, so an address can use up its share at the
  // end of one hour and again at the start of the next.
  if (std::exchange(_hour, hour) != hour) _came.clear();
  // Refused attempts count too: with a limit of 3, the fourth raises the count to 4 and is turned
  // away. A limit of 0 or less counts nothing.
  return _most_an_hour <= 0 || ++_came[address] <= _most_an_hour;
}

void Newcomers::ListUnplayed(const World& world) {
  if (std::exchange(_is_listed, true)) return;
  for (const Account* account : world.Accounts())
    if (!HasAnything(world, *account)) _unplayed.push_back(account->id);
}

// Looks at a few for each newcomer, so that they grow fewer again, but nobody waits while it goes through them all.
void Newcomers::ForgetUnplayed(World& world) {
  constexpr int32_t kLooks = 10;
  // Below 1000 queued accounts nothing is looked at. From there on up to ten can go for each one
  // that comes.
  for (int32_t look = 0; look < kLooks && _unplayed.size() >= kMostUnplayed; ++look) {
    const Account* account = world.PeekAccount(_unplayed.front());
    _unplayed.pop_front();
    // An account that is gone or has been played leaves the queue for good; one visited lately
    // goes to the back instead.
    if (!account || HasAnything(world, *account)) continue;
    if (WasHereLately(world, *account)) {
      _unplayed.push_back(account->id);
      continue;
    }
    for (const auto& [id, hero] : account->heroes) Whenever().deletion.Happen(world, *world.FindHero(id));
    world.RemoveAccount(account->id);
  }
}

}  // namespace server
