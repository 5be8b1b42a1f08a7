#include "game/realtime/QvClient.h"

#include "core/GameOption.h"
#include "data/GlobalData.h"
#include "engine/core/Log.h"
#include "engine/storage/Preferences.h"
#include "net/http/ServerUrl.h"
#include "net/http/WebClient.h"
#include "net/messages/Messages.h"
#include "net/messages/player_event.proto.txt.pb.h"

using namespace engine;

namespace {

constexpr const char* PLAYER_EVENT = "pe";
constexpr const char* PINGPONG_EVENT = "pp";

struct Server {
  std::string address, port;
};
Server& TheServer() { return Engine::Current().Get<Server>(); }

Value ToValue(PacketEventEnum cmd, const google::protobuf::Message& payload) {
  const std::string packet = ToBytes(MakePacket(cmd, payload));
  return Bytes(packet.begin(), packet.end());
}

}  // namespace

QvClient::QvClient() = default;
QvClient::~QvClient() = default;

bool QvClient::SetServer(const std::string& address, const std::string& port) {
  if (TheServer().address == address) return false;
  TheServer() = {address, port};
  return true;
}

void QvClient::Connect() {
  if (_socket && (_socket->State() == WebSocketState::Connecting || _socket->State() == WebSocketState::Open)) return;
  _selected_server_id = engine().Get<Preferences>().GetInt("SERVER_GROUP_ID", -1);
  const auto& [address, port] = TheServer();
  std::string url = ServerUrl(address, port, "/socketcluster/");
  url.replace(0, std::string_view("http").size(), "ws");  // and https becomes wss
  _socket = std::make_unique<ScClient::Socket>(engine().Get<WebSocketMaker>(), url);
  _socket->SetListerner(this);
  _socket->SetReconnectStrategy(ScClient::ReconnectStrategy());
  _socket->On(PLAYER_EVENT, [this](auto&, const Value& data) { Enqueue(Queue::Player, data); });
  _socket->On(PINGPONG_EVENT,
              [this](auto&, auto&) { _latency = static_cast<float>(engine().clock.real_time - _ping_begin_time); });
  _socket->Connect();
}

void QvClient::Disconnect() {
  PingPongDisable();
  if (!_socket) return;
  _socket->SetReconnectStrategy(std::nullopt);
  _socket->Disconnect();
}

bool QvClient::IsValid() const {
  if (!GlobalData::Instance()._selected_player) return false;
  if (!IsConnected()) LogWarning("realtime", _socket ? "ChatClient is null" : "ChatClient client is null");
  return IsConnected();
}

// ---- Sending ----

void QvClient::SendPlayerEvent(PacketEventEnum cmd, const google::protobuf::Message& payload) {
  if (!_socket) return LogError("realtime", "SendPlayerEvent socket is null");
  _socket->Emit(PLAYER_EVENT, ToValue(cmd, payload));
}

void QvClient::PublishPlayerEvent(const std::string& channel_name, PacketEventEnum cmd,
                                  const google::protobuf::Message& payload) {
  if (!_socket) return LogError("realtime", "PublishPlayerEvent socket is null");
  _socket->Publish(channel_name, ToValue(cmd, payload));
}

void QvClient::PlayerEvent_Login() {
  if (_authStatus) return PlayerEvent_EnterVillage();
  const ValueMap data = WebClient::GetLoginData();
  const auto text = [&](std::string_view key) {
    const Value* value = data.Find(key);
    return value ? value->ToText() : std::string();
  };
  PlayerEvent::Login login;
  login.set_deviceid(text("deviceid"));
  login.set_fingerprint(text("fingerprint"));
  login.set_gameservice_playerid(text("gameservice_playerid"));
  login.set_language(text("language"));
  login.set_os(text("os"));
  login.set_push_token(text("push_token"));
  login.set_push_user_id(text("push_user_id"));
  login.set_version(text("version"));
  login.set_server_id(_selected_server_id);
  login.set_login_token(GameOption::Instance().GetLoginToken());
  SendPlayerEvent(PacketEventEnum::PlayerLogin, login);
}

// ---- Receiving ----

void QvClient::Enqueue(Queue queue, const Value& data) {
  const Bytes* bytes = data.Bytes();
  if (!bytes) return LogError("realtime", "Deserialize Exception: an event without its packet");
  if (auto packet = FromBytes<PlayerEvent::EventPacket>(AsText(*bytes)))
    _response_queues[static_cast<size_t>(queue)].push_back(std::move(*packet));
}

void QvClient::OnLateFrame() {}

// ---- The connection's life ----

void QvClient::OnConnected(ScClient::Socket&) {
  LogInfo("realtime", "OnConnected");
  if (!std::exchange(_disconnected, false)) return;
  false ? PlayerEvent_Login() : PlayerEvent_EnterVillage();
}

void QvClient::OnDisconnected(ScClient::Socket&) {
  LogInfo("realtime", "OnDisconnected");
  PingPongDisable();
  _disconnected = true;
}

// Once for each loss of the connection.
void QvClient::PingPongDisable() {
  if (!_disconnected && false) return;
}

void QvClient::OnConnectError(ScClient::Socket&, const std::string& error) {
  LogWarning("realtime", "OnConnectError " + error);
}

void QvClient::OnAuthentication(ScClient::Socket&, bool status) { _authStatus = status; }

void QvClient::OnSetAuthToken(const std::string& token, ScClient::Socket& socket) {
  if (token.empty()) return;
  _authStatus = true;
  socket.SetAuthToken(token);
  PlayerEvent_EnterVillage();
}

void QvClient::OnDestroyed() {
  Disconnect();
  Singleton<QvClient>::OnDestroyed();
}
