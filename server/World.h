#pragma once
#include "data/records/Record.h"

struct DBGame_tb_account;
struct DBGame_tb_player;

namespace server {

struct Account {
  int32_t id = 0;
  std::string user;  // what the sign-in service calls him; for a device without one, its own id
  std::shared_ptr<DBGame_tb_account> record;
  RecordMap<DBGame_tb_player> heroes;
};

// Who somebody is: the user whom the sign-in service names, or else his device.
inline const std::string& UserOf(const std::string& signed_in, const std::string& device) {
  return signed_in.empty() ? device : signed_in;
}

// Everything that the local server remembers, until it ends.
//
// It belongs to the server's own thread. The records are plain data here: what else they can do in the game
// reaches for the game's services, which belong to the game's thread.
class World {
 public:
  // None when there is no such account.
  Account* Find(const std::string& user);
  Account& Register(const std::string& user);

  // ---- Logins: an account has one at a time. ----
  struct Session {
    std::string token, cookie;
    Account* account = nullptr;
  };
  Session& Login(Account& account);
  // None unless both are the ones given out.
  Account* FindSession(std::string_view token, std::string_view cookie);
  // Gives the session a new token. The old one is good until then.
  const std::string& RenewToken(const Account& account);

  // ---- Heroes ----
  std::shared_ptr<DBGame_tb_player> FindHero(int32_t id) const;  // anybody's
  bool IsNameTaken(std::string_view name) const;
  int32_t NextHeroId() { return ++_last_hero; }
  // True once a day, for things that are.
  bool IsFirstToday(int32_t hero, const std::string& what);

  std::string payload_key, payload_vector;  // of enciphered parameters, as in the client's settings

 private:
  std::map<std::string, Account, std::less<>> _accounts;
  std::vector<Session> _sessions;
  std::map<std::pair<int32_t, std::string>, int32_t> _last_days;
  int32_t _last_hero = 1000;
};

}  // namespace server
