#pragma once
#include <thread>

#include "engine/net/WebServer.h"
#include "engine/net/WebSocket.h"
#include "server/Troubles.h"
#include "server/World.h"
#include "server/account/Newcomers.h"
#include "server/realtime/Realtime.h"

namespace engine {
class Settings;
}
namespace PlayerEvent {
class RestAPIPacket;
}

namespace server {

// The stand-in of the game's three servers: channel server, game API, realtime. `./play` and the tests play
// on it; any number of clients may. Players choose between two worlds, each at a port of its own, where all
// three answer. It decides by the same tables as the game, keeps each world in a file, and can be told to fail.
//
//   server::LocalServer server;
//   settings.Set("channel_host", server.Address());
class LocalServer {
 public:
  static constexpr int32_t kVersion = 308;  // of the games that may play here: GlobalData's

  struct Options {
    std::string address = "127.0.0.1";  // of this machine, on which it listens; "0.0.0.0" for all it has
    uint16_t port = 0;                  // 0: any that are free; else the second world has the next one
    std::string payload_key, payload_vector, table_key;  // as the clients have them
    std::string troubles;
    std::string folder;                   // of the worlds' files; without one everything is forgotten in the end
    bool seasons_heroes = false;          // a new account comes with two heroes of level 60
    bool keeps_logins = false;            // players go on after a restart, unless the server was killed
    int32_t games_from_address = 128;     // at once; 0 for any number
    std::vector<int32_t> field_monsters;  // the keys of those that roam the villages
    int32_t new_accounts = 0;             // that each world takes in an hour from one address; 0 for any number
    uint64_t seed = 0;                    // of all that is drawn; 0 for another one each time
  };
  // What the game's settings say. The folder is left to `WorldFolder`, so that no test plays in a player's world.
  static Options From(const engine::Settings& settings);
  static std::string WorldFolder(const engine::Settings& settings);

  LocalServer() : LocalServer(Options()) {}
  // Throws when it cannot listen there.
  explicit LocalServer(const Options& options);
  ~LocalServer();

  // "127.0.0.1:40123": what clients need to know.
  std::string Address() const { return _options.address + ":" + std::to_string(_web->Port()); }

  // What goes wrong from now on, in place of what did: see `Troubles`. The empty text heals it.
  void Misbehave(const std::string& troubles);
  // Looks at, or changes, the world that was last played in, as one transaction. The tables must have been read.
  void Visit(const std::function<void(World&)>& visit);
  // Forgets all that is not in its files, as at a restart; but players stay logged in.
  void ReadAgain();
  // Makes sockets that reach it without a network: what is sent on one has been answered when the call returns, and
  // the answers lie in the inbox. They must end before the server does.
  engine::WebSocketMaker DirectSockets(engine::Inbox& inbox);

 private:
  struct Realm {
    Realm(const char* file, const char* name, const Options& options);
    // Runs a transaction; ahead of a world's very first one its inhabitants move in.
    bool Transact(const std::function<void()>& work, bool may_change = true);

    const char* name;
    uint16_t port = 0;
    World world;
    Realtime realtime{world};
    Newcomers newcomers;
  };
  engine::WebHandlers MakeHandlers();
  Realm& RealmAt(uint16_t port) { return port == _realms[1].port ? _realms[1] : _realms[0]; }
  engine::ValueMap ListConfigs();
  engine::ValueMap ListServers(const engine::WebRequest& request);
  engine::WebReply Answer(const engine::WebRequest& request);
  // What `answer` gives, unless something is to go wrong at that path.
  engine::WebReply AnswerWithTroubles(std::string_view path, const std::function<engine::WebReply()>& answer);
  std::optional<engine::WebReply> AnswerChannel(const engine::WebRequest& request);

  // Who asks something of the game API. Clients may number their requests, each higher than the last.
  struct Caller {
    std::string token, cookie;
    int64_t number = 0;  // 0: it does not
    std::string address;
  };
  engine::WebReply AnswerGame(const engine::WebRequest& request);
  static engine::WebReply AnswerAgain(const World::Session& session, int64_t number);
  engine::WebReply CarryOut(const PlayerEvent::RestAPIPacket& packet, const Caller& caller);
  // Both for whom the sign-in service or his device names.
  std::optional<engine::ValueMap> Register(const engine::ValueMap& data, const std::string& address);
  std::optional<engine::ValueMap> Login(const engine::ValueMap& data, engine::WebReply& reply, bool can_day_turn);

  const Options _options;
  Troubles _troubles;
  // Players choose between their names, which are no places: all heroes begin in Wickhollow, and no road joins the two.
  Realm _realms[2]{{"wickhollow", "Candlelight", _options}, {"coalhearth", "Moonlight", _options}};
  Realm* _last_played = _realms;
  std::unique_ptr<engine::WebServer> _web;  // ends first: its thread uses all of the above
  std::jthread _herder;                     // lets the field monsters act, while there are any
};

}  // namespace server
