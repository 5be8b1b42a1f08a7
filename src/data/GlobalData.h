#pragma once
#include <queue>

#include "core/Messages.h"
#include "core/Singleton.h"
#include "data/records/Record.h"

struct DBGame_tb_guild;
struct DBGame_tb_player;
struct DBGame_tb_player_dungeon;
struct Database;
struct UsersMarket;

// What the whole client shares: the servers' records, the hero being played, who this client is to the
// servers.
class GlobalData : public GenericSingleton<GlobalData> {
 public:
  GlobalData();

  // The name of the game, for the window and for messages about it.
  static constexpr char AppName[] = "Duskmere";

  // Forgets everything about the account, to sign in anew.
  void Clear();
  // Forgets the hero being played; the account and its list of heroes stay.
  void ClearPlayer();

  double pRemainTimeOfToday() const { return _remainTimeOfToday; }
  void pRemainTimeOfToday(double seconds) { _remainTimeOfToday = seconds; }

  bool _is_test_version = false;  // asks the channel server for tests
  int32_t _version = 308;         // of this client, which the servers compare with what they need
  std::string _encrypt_key2;      // of enciphered requests; from the setting payload_key

  std::string _push_user_id, _push_token;
  bool _push_subscribed = false;

  std::shared_ptr<Database> _database;                 // always there
  std::shared_ptr<DBGame_tb_player> _selected_player;  // none before a hero is chosen
  RecordMap<DBGame_tb_guild> _dic_loaded_guilds;       // by id, those asked for so far
  std::shared_ptr<DBGame_tb_player_dungeon> _selected_dungeon;
  std::vector<int32_t> _selected_parts;
  std::shared_ptr<UsersMarket> _userMarket;  // always there

  // Boasts of other players that are still to be shown.
  std::queue<ObserverSystem::Msg::OnNetwork_BoastItem> _boast_data;
  std::queue<ObserverSystem::Msg::OnNetwork_BoastItemReinforce> _boast_reinforce_data;

  // Each renderer's own drawing order, by its Id, from before its character was sorted for the first time.
  std::unordered_map<uint64_t, int32_t> _components_sortingorder;

  float _fixedDeltaTime_1 = 0.02f;                    // the usual fixed step
  float _fixedDeltaTime_2 = 0.0625;                   // the one while certain panels are open
  double _remainTimeOfToday = 0;                      // seconds left in the server's day
  bool _isChangedLanguage = false;                    // for the next start of the logo scene
  std::map<int32_t, std::string> _dicTableCryptoKey;  // keys of the tables' ciphers, by version
};
