#pragma once
#include "core/Singleton.h"
#include "net/messages/PacketEventEnum.h"
#include "net/realtime/Socket.h"

namespace google::protobuf {
class Message;
}
namespace PlayerEvent {
class EventPacket;
}

// The realtime client: events from other players, the world and the guild, and those that the player sends. One for
// the whole process. What arrives waits in three queues, of which each gives one packet a frame.
class QvClient final : public Singleton<QvClient>, private ScClient::IBasicListener {
 public:
  using Singleton<QvClient>::Instance;

  // What the game around it does with events, and says about itself. Higher rooms set these at the program's start.
  struct Surroundings {
    std::function<void(const PlayerEvent::EventPacket&)> ParseData = [](auto&) {};
    std::function<void(const PlayerEvent::EventPacket&)> ParseWorldData = [](auto&) {};
    std::function<void(const PlayerEvent::EventPacket&)> ParseGuildData = [](auto&) {};
    std::function<bool()> in_village = [] { return false; };
    std::function<void()> clear_village_players = [] {};
    std::function<void()> enter_village = [] {};  // joins the channels there and tells the others
  };
  static Surroundings& Around();

  // False, and nothing changes, when the address is the one it has.
  static bool SetServer(const std::string& address, const std::string& port);
  // Opens the connection, which then opens itself again whenever it breaks.
  void Connect();
  void Disconnect();
  bool IsConnected() const { return _socket && _socket->State() == engine::WebSocketState::Open; }
  // The server has accepted the login.
  bool AuthStatus() const { return _authStatus; }
  // Whether there is a hero to speak for, and a line to speak on.
  bool IsValid() const;
  std::string GetClientId() const { return _socket ? _socket->Id() : std::string(); }
  int32_t SelectedServerId() const { return _selected_server_id; }
  float Latency() const { return _latency; }  // seconds

  // The server answers by setting the socket's token, and only then is the village entered.
  void PlayerEvent_Login();
  void SendPlayerEvent(PacketEventEnum cmd, const google::protobuf::Message& payload);
  void PublishPlayerEvent(const std::string& channel_name, PacketEventEnum cmd,
                          const google::protobuf::Message& payload);

  // Where a packet waits for its turn.
  enum class Queue { Player, World, Guild };
  // For the listeners of channels: checks the bytes and puts the packet in line.
  void Enqueue(Queue queue, const engine::Value& data);
  ScClient::Socket* socket() const { return _socket.get(); }

  void OnLateFrame() override;
  void OnDestroyed() override;
  QvClient();
  ~QvClient() override;

 private:
  void OnConnected(ScClient::Socket& socket) override;
  void OnDisconnected(ScClient::Socket& socket) override;
  void OnConnectError(ScClient::Socket& socket, const std::string& error) override;
  void OnAuthentication(ScClient::Socket& socket, bool status) override;
  void OnSetAuthToken(const std::string& token, ScClient::Socket& socket) override;
  void PingPongDisable();

  std::unique_ptr<ScClient::Socket> _socket;
  int32_t _selected_server_id = -1;
  bool _disconnected = false;  // since the last opening
  bool _authStatus = false;
  std::array<std::deque<PlayerEvent::EventPacket>, 3> _response_queues;
  double _ping_begin_time = 0;
  float _latency = 0;
};
