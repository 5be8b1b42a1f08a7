#include "server/World.h"

#include <ctime>

#include "data/records/NewRecords.h"
#include "engine/crypto/SecureRandom.h"
#include "records/Account.h"
#include "records/Player.h"

namespace server {

static std::string Secret() {
  return engine::SecureRandomText(40, "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789");
}

Account* World::Find(const std::string& user) {
  const auto found = _accounts.find(user);
  return found == _accounts.end() ? nullptr : &found->second;
}

Account& World::Register(const std::string& user) {
  Account& account = _accounts[user];
  if (account.record) return account;
  account.id = static_cast<int32_t>(_accounts.size());
  account.user = user;
  account.record = MakeNewAccount("D" + std::to_string(100000 + account.id));
  return account;
}

World::Session& World::Login(Account& account) {
  std::erase_if(_sessions, [&](const Session& session) { return session.account == &account; });
  return _sessions.emplace_back(Session{Secret(), "session=" + Secret(), &account});
}

Account* World::FindSession(std::string_view token, std::string_view cookie) {
  for (const Session& session : _sessions)
    if (session.token == token && cookie.substr(0, cookie.find(';')) == session.cookie) return session.account;
  return nullptr;
}

const std::string& World::RenewToken(const Account& account) {
  for (Session& session : _sessions)
    if (session.account == &account) return session.token = Secret();
  throw std::logic_error("nobody is logged in");
}

std::shared_ptr<DBGame_tb_player> World::FindHero(int32_t id) const {
  for (const auto& [user, account] : _accounts)
    if (auto hero = account.heroes.Find(id)) return hero;
  return nullptr;
}

bool World::IsNameTaken(std::string_view name) const {
  for (const auto& [user, account] : _accounts)
    for (const auto& [id, hero] : account.heroes)
      if (hero->name == name) return true;
  return false;
}

bool World::IsFirstToday(int32_t hero, const std::string& what) {
  const std::time_t now = std::time(nullptr);
  std::tm local{};
  localtime_r(&now, &local);
  const int32_t today = local.tm_year * 366 + local.tm_yday + 1;
  return std::exchange(_last_days[{hero, what}], today) != today;
}

}  // namespace server
