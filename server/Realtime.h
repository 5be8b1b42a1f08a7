#pragma once
#include "engine/net/WebServer.h"
#include "engine/value/Value.h"
#include "server/World.h"

namespace google::protobuf {
class Message;
}
namespace PlayerEvent {
class Chat;
class EventPacket;
class MapChannel;
}  // namespace PlayerEvent
enum class PacketEventEnum : int32_t;

namespace server {

// The realtime server: clients subscribe to channels, and what one publishes there reaches them all. It also
// answers a few requests of its own: logins, chat, and the map channels among which a village is split.
class Realtime {
 public:
  static constexpr char kPath[] = "/socketcluster/";

  explicit Realtime(World& world) : _world(world) {}

  using Peer = std::shared_ptr<engine::WebPeer>;
  void Opened(const Peer& peer);
  void Closed(const Peer& peer);
  void Received(const Peer& peer, engine::ByteView frame);
  void HangUp();  // on everybody
  void Forget() { _clients.clear(); }

 private:
  struct Client {
    Peer peer;
    int32_t id = 0;
    Account* account = nullptr;  // none before the login
    int32_t server_id = 0;
    int32_t map_channel = 0;
    std::set<std::string> channels;
  };

  void OnEvent(Client& client, const std::string& event, const engine::Value& data, const engine::Value& cid);
  bool Subscribe(Client& client, const std::string& channel);
  void Publish(Client& client, const engine::ValueMap& publication);
  void Deliver(const std::string& channel, const engine::Value& data);

  void OnRequest(Client& client, const PlayerEvent::EventPacket& packet);
  void Login(Client& client, const std::string& payload);
  void Chat(Client& client, const std::string& payload);
  void GiveOldChat(Client& client, const std::string& payload);
  void ListMapChannels(Client& client);
  void JoinMapChannel(Client& client, const std::string& payload);
  int32_t CountPlayers(int32_t map_channel) const;

  std::shared_ptr<DBGame_tb_player> HeroOf(const Client& client) const;
  static void Emit(const Client& client, const std::string& event, engine::Value data);
  static void Answer(const Client& client, PacketEventEnum cmd, const google::protobuf::Message& payload);

  World& _world;
  std::map<engine::WebPeer*, Client> _clients;
  std::map<std::string, std::deque<std::string>> _old_chat;  // the last lines of each channel, as sent
  std::map<std::string, std::string> _tokens;                // of sockets that come back, with their user
  int32_t _last_client = 0;
};

}  // namespace server
