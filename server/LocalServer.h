#pragma once
#include "engine/net/WebServer.h"
#include "server/Realtime.h"
#include "server/Troubles.h"
#include "server/World.h"

namespace engine {
class Settings;
}

namespace server {

// The stand-in of the game's three servers, all on one port: channel server, game API, realtime. `./play` and
// the tests play on it; any number of clients may. It decides by the same tables as the game, forgets
// everything when it ends, and can be told to fail.
//
//   server::LocalServer server;
//   settings.Set("channel_host", server.Address());
class LocalServer {
 public:
  struct Options {
    std::string address = "127.0.0.1";  // of this machine, on which it listens; "0.0.0.0" for all it has
    uint16_t port = 0;                  // 0: any that is free
    std::string payload_key, payload_vector, table_key;  // as the clients have them
    std::string troubles;
  };
  // Those of the game's settings that it shares with its clients.
  static Options From(const engine::Settings& settings);

  LocalServer() : LocalServer(Options()) {}
  // Throws when it cannot listen there.
  explicit LocalServer(const Options& options);

  // "127.0.0.1:40123": what clients need to know.
  std::string Address() const { return _options.address + ":" + std::to_string(_web->Port()); }

  // What goes wrong from now on, in place of what did: see `Troubles`. The empty text heals it.
  void Misbehave(const std::string& troubles);
  // Looks at, or changes, what the server remembers.
  void Visit(const std::function<void(World&)>& visit);

 private:
  engine::WebReply Answer(const engine::WebRequest& request);
  std::optional<engine::WebReply> Misbehaved(std::string_view path);
  std::optional<engine::WebReply> AnswerChannel(const engine::WebRequest& request);
  engine::WebReply AnswerGame(const engine::WebRequest& request);
  std::optional<engine::ValueMap> Login(const std::string& cmd, const engine::ValueMap& data,
                                        engine::WebReply& reply);

  const Options _options;
  Troubles _troubles;
  World _world;
  Realtime _realtime{_world};
  std::unique_ptr<engine::WebServer> _web;  // ends first: its thread uses all of the above
};

}  // namespace server
