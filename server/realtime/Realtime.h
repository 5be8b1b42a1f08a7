#pragma once
#include "engine/net/WebServer.h"
#include "engine/value/Value.h"
#include "server/World.h"
#include "server/realtime/Admission.h"
#include "server/realtime/Allowance.h"

namespace google::protobuf {
class Message;
}
namespace PlayerEvent {
class EventPacket;
}
enum class PacketEventEnum : int32_t;

namespace server {

class Herd;

// The realtime server: clients subscribe to channels, and what one publishes there reaches them all; Admission.h says
// who may do which, and Allowance.h how much. It also answers requests of its own (logins, chat, the map channels among
// which a village is split), tells friends of each other, and runs the monsters that all in a channel share.
class Realtime {
 public:
  static constexpr char kPath[] = "/socketcluster/";

  explicit Realtime(World& world);
  ~Realtime();

  using Peer = std::shared_ptr<engine::WebPeer>;
  void Opened(const Peer& peer);
  void Closed(const Peer& peer);
  void Received(const Peer& peer, engine::ByteView frame);
  void HangUp();  // on everybody
  void Forget() { _clients.clear(); }
  // Tells those members of a guild who are here.
  void TellGuildOfLeaving(int32_t guild_id, int32_t hero);

  std::vector<int32_t> field_monsters;  // the keys of those that roam every region's channel
  // Lets them act.
  void Tick(float seconds);

 private:
  using Owed = std::pair<std::string, PacketEventEnum>;  // an answer: on whose private channel, and its kind

  struct Client {
    Peer peer;
    int32_t id = 0;
    int32_t hero = 0;  // 0 before the login
    int32_t server_id = 0;
    int32_t map_channel = 0;
    std::set<std::string> channels;
    Allowance allowance;           // before the login
    bool is_cut = false;           // its line, and what still comes from there is nothing
    std::map<Owed, int32_t> owed;  // how many of each answer others wait for
  };
  // What a token stands for, when its socket comes back.
  struct Ticket {
    std::string token;
    int32_t hero = 0, server_id = 0;
  };

  struct Frame;

  static std::optional<Frame> Read(engine::ByteView bytes);
  // Notes that all who hear that question there will answer the hero.
  void NoteQuestion(const Client& asker, const std::string& channel, PacketEventEnum question);
  // Whether that is an answer for which somebody waits. It is at the asker's cost, and he has paid for it.
  static bool IsOwed(Client& client, const Frame* frame);
  // Judges whether the client may send that after all it has sent of late. Who knows no end loses his line.
  bool IsWithinLimits(Client& client, const Frame* frame, size_t bytes);
  void OnFrame(Client& client, const Frame& frame);
  void Handshake(Client& client, const std::string& token);
  bool Subscribe(Client& client, const std::string& channel);
  void Publish(Client& client, const Frame& frame);
  void Deliver(const std::string& channel, PacketEventEnum cmd, const google::protobuf::Message& payload);

  Speaker SpeakerFor(const Client& client, const HeroRecord& hero);
  // Whether the hero has another client, such as one that came back before its old line was known to be dead.
  bool IsElsewhere(const Client& client) const;

  void OnRequest(Client& client, const PlayerEvent::EventPacket& packet);
  void Login(Client& client, const std::string& payload);
  // Greets a client that has got its hero.
  void Welcome(Client& client);
  void Logout(Client& client);
  void LeaveVillages(int32_t hero, const std::set<std::string>& channels);
  void TellFriends(const Client& client, PacketEventEnum cmd);
  void Chat(Client& client, const std::string& payload);
  void GiveOldChat(Client& client, const std::string& payload);
  void ListMapChannels(Client& client);
  void JoinMapChannel(Client& client, const std::string& payload);
  int32_t CountPlayers(int32_t map_channel) const;
  Herd& HerdOf(const std::string& channel);

  const HeroRecord* HeroOf(const Client& client) const { return _world.PeekHero(client.hero); }
  static void Emit(const Client& client, const std::string& event, engine::Value data);
  static void Answer(const Client& client, PacketEventEnum cmd, const google::protobuf::Message& payload);

  World& _world;
  std::map<engine::WebPeer*, Client> _clients;
  // The last lines of each region's channel, and of each guild, as sent; by their number, of which no two have the same.
  std::map<std::string, std::map<int64_t, std::string>> _old_chat;
  std::map<int32_t, Ticket> _tickets;                   // by account
  std::map<int32_t, Allowance> _allowances;             // by hero: a new line gives no new one
  std::map<int32_t, Told> _told;                        // by hero or guild
  std::map<std::string, std::unique_ptr<Herd>> _herds;  // by channel
  int32_t _last_client = 0;
  int64_t _last_line = 0;
};

}  // namespace server
