#include "server/account/Newcomers.h"

#include "engine/core/Log.h"
#include "records/Account.h"
#include "records/Player.h"
#include "server/Command.h"

namespace server {

static constexpr size_t kMostAccounts = 100'000, kMostUnplayed = 1000;

// Whether anything would be missed.
static bool IsPlayed(const Account& account) {
  const auto has_lived = [](const auto& hero) { return hero.second->stat->level > 1 || hero.second->stat->exp > 0; };
  return account.user.empty() || account.record->user_cash + account.record->user_cash_bonus > 0 ||
         std::ranges::any_of(account.heroes, has_lived);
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
  _unplayed.insert(account.id);
  return &account;
}

bool Newcomers::HasRoomFor(const std::string& address) {
  const int32_t hour = Clock().Now() / kHour;
  if (std::exchange(_hour, hour) != hour) _came.clear();
  return _most_an_hour <= 0 || ++_came[address] <= _most_an_hour;
}

void Newcomers::ListUnplayed(const World& world) {
  if (std::exchange(_is_listed, true)) return;
  for (const Account* account : world.Accounts())
    if (!IsPlayed(*account)) _unplayed.insert(account->id);
}

void Newcomers::ForgetUnplayed(World& world) {
  while (_unplayed.size() >= kMostUnplayed) {
    const Account* account = world.PeekAccount(_unplayed.extract(_unplayed.begin()).value());
    if (!account || IsPlayed(*account)) continue;
    for (const auto& [id, hero] : account->heroes) Whenever().deletion.Happen(world, *world.FindHero(id));
    world.RemoveAccount(account->id);
  }
}

}  // namespace server
