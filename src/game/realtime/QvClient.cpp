// The connection, the login, and the queues of what arrives.
#include "game/realtime/QvClient.h"

#include "app/scenes/Scenes.h"
#include "core/GameOption.h"
#include "data/PlayedHero.h"
#include "engine/core/Log.h"
#include "engine/storage/Preferences.h"
#include "game/realtime/Events.h"
#include "game/realtime/PacketQueue.h"
#include "game/village/RegionManager.h"
#include "net/http/ServerUrl.h"
#include "net/http/WebClient.h"
#include "net/messages/Messages.h"
#include "net/messages/login_proof.pb.h"
#include "net/messages/player_event.proto.txt.pb.h"
#include "records/Player.h"

using namespace engine;

namespace {

constexpr const char* PLAYER_EVENT = "pe";
constexpr const char* PINGPONG_EVENT = "pp";

struct Server {
  std::string address, port;
  friend bool operator==(const Server&, const Server&) = default;
};
Server& TheServer() { return Engine::Current().Get<Server>(); }

Value ToValue(PacketEventEnum cmd, const google::protobuf::Message& payload) {
  const std::string packet = ToBytes(MakePacket(cmd, payload));
  return Bytes(packet.begin(), packet.end());
}

// The packet that an event brings; none if its bytes are rubbish.
std::optional<PlayerEvent::EventPacket> PacketOf(const Value& data) {
  if (const Bytes* bytes = data.Bytes()) return FromBytes<PlayerEvent::EventPacket>(AsText(*bytes));
  LogError("realtime", "Deserialize Exception: an event without its packet");
  return std::nullopt;
}

}  // namespace

QvClient::QvClient() = default;
QvClient::~QvClient() = default;

bool QvClient::SetServer(const std::string& address, const std::string& port) {
  const Server server{address, port};
  return std::exchange(TheServer(), server) != server;
}

void QvClient::Connect() {
  if (_socket && (_socket->State() == WebSocketState::Connecting || _socket->State() == WebSocketState::Open)) return;
  _selected_server_id = engine().Get<Preferences>().GetInt("SERVER_GROUP_ID", -1);
  const auto& [address, port] = TheServer();
  std::string url = ServerUrl(address, port, "/socketcluster/");
  url.replace(0, std::string_view("http").size(), "ws");  // and https becomes wss
  _socket = std::make_unique<ScClient::Socket>(engine().Get<WebSocketMaker>(), url);
  _is_greeted = _authStatus = false;
  _socket->SetListerner(this);
  _socket->SetReconnectStrategy(ScClient::ReconnectStrategy());
  _socket->On(PLAYER_EVENT, [this](const std::string&, const Value& data) { OnResponse(data); });
  _socket->On(PINGPONG_EVENT, [this](const std::string&, const Value&) { OnPingPong(); });
  _socket->Connect();
}

void QvClient::Disconnect() {
  PingPongDisable();
  StopRoutines();
  _wants_login = false;
  _logged_in_hero = 0;
  for (PacketQueue* queue : {&_response_queue_player, &_response_queue_world, &_response_queue_guild}) queue->Clear();
  for (Askers* askers : {&_ask_who, &_ask_where}) askers->Clear();
  if (!_socket) return;
  _socket->SetReconnectStrategy(std::nullopt);
  _socket->Disconnect();
}

bool QvClient::IsValid() const {
  if (!HeroOrNull()) return false;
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

bool QvClient::PublishOn(const Channel& channel, PacketEventEnum cmd, const google::protobuf::Message& payload) {
  if (channel) PublishPlayerEvent(channel->GetChannelName(), cmd, payload);
  return channel != nullptr;
}

// ---- Login ----

void QvClient::PlayerEvent_Login() {
  _wants_login = !_is_greeted;
  if (_wants_login) return;
  // The server's token stands for the hero who was chosen when it was given.
  auto* hero = HeroOrNull();
  if (_authStatus && (!hero || hero->id == _logged_in_hero)) return PlayerEvent_EnterVillage();
  _logged_in_hero = hero ? hero->id : 0;
  SendLogin();
}

void QvClient::SendLogin() {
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
  PlayerEvent::LoginProof proof;  // a server that doesn't know it passes over it
  proof.set_session(WebClient::Instance()._jwt_token.value_or(""));
  login.MergeFromString(ToBytes(proof));
  SendPlayerEvent(PacketEventEnum::PlayerLogin, login);
}

// ---- Receiving ----

// These are the answers on which the client itself waits. Monsters stay in line with the news about them, and old chat
// with the lines that were said just before it.
static bool IsOwnAnswer(const PlayerEvent::EventPacket& packet) {
  const auto cmd = static_cast<PacketEventEnum>(packet.cmd());
  return cmd == PacketEventEnum::ChannelJoin || cmd == PacketEventEnum::ChannelGetAllVillage;
}

void QvClient::OnResponse(const Value& data) {
  auto packet = PacketOf(data);
  if (!packet) return;
  IsOwnAnswer(*packet) ? _response_queue_player.PutAnswer(std::move(*packet))
                       : _response_queue_player.PutNews(std::move(*packet));
}

void QvClient::Enqueue(PacketQueue& queue, const Value& data) {
  auto packet = PacketOf(data);
  if (!packet) return;
  queue.PutNews(*packet);

  // The world's queue is short, so a logout can overtake its player's description. A leave goes in line behind that.
  const bool is_logout = static_cast<PacketEventEnum>(packet->cmd()) == PacketEventEnum::PlayerLogout;
  if (!is_logout || &queue != &_response_queue_world || !_response_queue_player.HasNews()) return;
  packet->set_cmd(static_cast<int32_t>(PacketEventEnum::PlayerLeaveVillage));
  _response_queue_player.PutNews(std::move(*packet));
}

// A few wait their turn, a packet a frame. When there are more, others tell more than there are frames.
static void ParseWaiting(PacketQueue& queue, void (*parse)(const PlayerEvent::EventPacket&)) {
  using Clock = std::chrono::steady_clock;
  constexpr size_t kFew = 6;
  const Clock::time_point end = Clock::now() + std::chrono::milliseconds(2);
  do {
    const auto packet = queue.Take();
    if (!packet) return;
    parse(*packet);
  } while (queue.Count() > kFew && Clock::now() < end);
}

void QvClient::OnLateFrame() {
  ParseWaiting(_response_queue_player, Events::ParseData);
  ParseWaiting(_response_queue_world, Events::ParseWorldData);
  ParseWaiting(_response_queue_guild, Events::ParseGuildData);
  AnswerAskers();
}

void QvClient::AnswerAskers() {
  const double now = engine().clock.real_time;
  _ask_who.Pass(now, [this](int32_t asker) {
    if (SharedPlaceManager::Instance()) PublishPlayerInfo(GetPlayerPrivateChannel(asker));
  });
  _ask_where.Pass(now, [this](int32_t asker) { PublishLocation(PacketEventEnum::PlayerUpdateLocation, asker); });
}

void QvClient::CalculateLatency() { _latency = static_cast<float>(engine().clock.real_time - _ping_begin_time); }

// ---- The connection's life ----

// Who was logged in comes back, but only the answer to the handshake tells whether that takes a new login.
void QvClient::OnConnected(ScClient::Socket&) {
  LogInfo("realtime", "OnConnected");
  if (std::exchange(_disconnected, false) && _logged_in_hero != 0) _wants_login = true;
}

void QvClient::OnAuthentication(ScClient::Socket&, bool status) {
  _is_greeted = true;
  _authStatus = status;
  if (_wants_login) PlayerEvent_Login();
}

void QvClient::OnSetAuthToken(const std::string& token, ScClient::Socket& socket) {
  if (token.empty()) return;
  _authStatus = true;
  socket.SetAuthToken(token);
  PlayerEvent_EnterVillage();
}

void QvClient::OnDisconnected(ScClient::Socket&) {
  LogInfo("realtime", "OnDisconnected");
  PingPongDisable();
  _disconnected = _missed_news = true;
  _is_greeted = _authStatus = false;
  // Nobody tells who leaves meanwhile. Those who are still there answer when the hero is back.
  if (const auto* hero = HeroOrNull())
    for (const auto& [id, record] : hero->friends) record->is_online = false;
}

// Takes the other players out of the village, once for each loss of the connection.
void QvClient::PingPongDisable() {
  RegionManager* village = RegionManager::Instance();
  if (!_disconnected && village && IsInVillage()) village->ClearVillagePlayers();
}

void QvClient::OnConnectError(ScClient::Socket&, const std::string& error) {
  LogWarning("realtime", "OnConnectError " + error);
}

void QvClient::OnDestroyed() {
  Disconnect();
  Singleton<QvClient>::OnDestroyed();
}
