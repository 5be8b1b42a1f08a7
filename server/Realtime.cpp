/*
 * Turns MessagePack frames from sockets into channel traffic and answers. A frame goes from
 * Received to OnEvent, which handles channel events itself and hands the binary packets of "pe"
 * events to OnRequest; what comes of it leaves through Emit, to one client or to a channel's
 * subscribers. A socket must log in, or come back with the token of an earlier login, before it
 * can subscribe, publish or chat, as these look at its account. Clients, tokens and old chat lie
 * in memory and are used without a lock here, so calls must come one at a time.
 */
#include "server/Realtime.h"

#include <ctime>

#include "data/records/RecordReader.h"
#include "engine/core/Log.h"
#include "engine/crypto/SecureRandom.h"
#include "engine/value/MessagePack.h"
#include "net/messages/Messages.h"
#include "net/messages/player_event.proto.txt.pb.h"
#include "records/Account.h"
#include "records/Player.h"

using namespace engine;

namespace server {

static constexpr int32_t kMapChannels = 4;        // into which every village is split
static constexpr int32_t kPlayersInChannel = 50;  // then the next one is filled
static constexpr size_t kOldLines = 50;
static constexpr char kLetters[] = "abcdefghijklmnopqrstuvwxyz0123456789";

// Wrapped as bytes, not as text, since that is the form in which OnEvent and Publish take packets
// from clients, too.
static Value Packed(PacketEventEnum cmd, const google::protobuf::Message& payload) {
  const std::string bytes = ToBytes(MakePacket(cmd, payload));
  return Bytes(bytes.begin(), bytes.end());
}

static std::string TimeOfDay() {
  const std::time_t now = std::time(nullptr);
  std::tm local{};
  char text[20];
  // The format gives 19 characters, YYYY-MM-DD HH:MM:SS, and the closing zero takes the twentieth.
  std::strftime(text, sizeof text, "%F %T", localtime_r(&now, &local));
  return text;
}

// ---- Connections ----

void Realtime::Opened(const Peer& peer) {
  Client& client = _clients[peer.get()];
  client.peer = peer;
  client.id = ++_last_client;
}

// The client is taken out of the map first, so that the farewell isn't sent to the socket that has
// just closed; the node keeps its data alive for the channel's name. A client without a hero
// leaves unannounced. Tokens stay, so that the player can come back on a new socket.
void Realtime::Closed(const Peer& peer) {
  const auto node = _clients.extract(peer.get());
  const auto hero = node ? HeroOf(node.mapped()) : nullptr;
  if (!hero) return;
  PlayerEvent::IntValues gone;
  gone.add_values(hero->id);
  Deliver("world." + std::to_string(node.mapped().server_id), Packed(PacketEventEnum::PlayerLogout, gone));
}

void Realtime::HangUp() {
  for (const auto& [key, client] : _clients) client.peer->HangUp();
}

void Realtime::Received(const Peer& peer, ByteView bytes) {
  const auto client = _clients.find(peer.get());
  const auto frame = ReadMessagePack(bytes);
  const ValueMap* map = frame ? frame->Map() : nullptr;
  if (client == _clients.end() || !map) return LogWarning("server", "a realtime frame is rubbish");
  const Value* data = map->Find("data");
  const Value* cid = map->Find("cid");
  OnEvent(client->second, TextOf(*map, "event"), data ? *data : Value(), cid ? *cid : Value());
}

// ---- Channels ----

void Realtime::OnEvent(Client& client, const std::string& event, const Value& data, const Value& cid) {
  const ValueMap* map = data.Map();
  Value error, answer;
  if (event == "#handshake") {
    const auto token = _tokens.find(map ? TextOf(*map, "authToken") : std::string());
    // An unknown token is no error: a new socket then merely hears that it isn't authenticated,
    // and can still log in through "pe".
    if (token != _tokens.end()) client.account = _world.Find(token->second);
    answer = ValueMap{{"id", "socket" + std::to_string(client.id)}, {"isAuthenticated", client.account != nullptr}};
  } else if (event == "#subscribe") {
    if (!map || !Subscribe(client, TextOf(*map, "channel"))) error = "not allowed";
  } else if (event == "#unsubscribe") {
    // Here the data is the channel's name itself, not a map that holds it as for a subscription.
    client.channels.erase(data.ToText());
  } else if (event == "#publish" && map) {
    Publish(client, *map);
  } else if (event == "pe" && data.Bytes()) {
    if (const auto packet = FromBytes<PlayerEvent::EventPacket>(AsText(*data.Bytes()))) OnRequest(client, *packet);
  }
  // Without a cid the client wants no reply. The reply goes out after whatever the event itself
  // has sent, and returns the cid as rid to match the two. Only a refused subscription fills in
  // the error.
  if (cid.IsNothing()) return;
  ValueMap reply{{"rid", cid}, {"error", error}, {"data", answer}};
  client.peer->SendBinary(WriteMessagePack(reply));
}

// A hero's private channel is his own.
bool Realtime::Subscribe(Client& client, const std::string& channel) {
  if (!client.account || channel.empty()) return false;
  if (channel.starts_with("player_")) {
    // The hero's id is what follows the last underscore: in "player_1_42" that one is at 8, so the
    // text from 9 on, "42", is compared whole with the ids of the account's heroes. The prefix
    // ensures that there is an underscore.
    const size_t id = channel.rfind('_') + 1;
    const auto& heroes = client.account->heroes;
    const bool is_own = std::any_of(heroes.begin(), heroes.end(), [&](const auto& hero) {
      return channel.compare(id, std::string::npos, std::to_string(hero.first)) == 0;
    });
    if (!is_own) return false;
  }
  client.channels.insert(channel);
  return true;
}

void Realtime::Publish(Client& client, const ValueMap& publication) {
  const std::string channel = TextOf(publication, "channel");
  const Value* data = publication.Find("data");
  // The packet is parsed only to learn its command and to drop rubbish; subscribers get the bytes
  // as they came.
  const auto packet =
      data && data->Bytes() ? FromBytes<PlayerEvent::EventPacket>(AsText(*data->Bytes())) : std::nullopt;
  if (!client.account || !packet) return;
  const auto cmd = static_cast<PacketEventEnum>(packet->cmd());
  const auto hero = HeroOf(client);
  if (cmd == PacketEventEnum::WorldGMNotice && !(hero && hero->is_gm)) return;
  // Answered to the asker alone, with an empty list, and not passed on to the channel.
  if (cmd == PacketEventEnum::MonsterRequestGetAll) return Answer(client, cmd, PlayerEvent::Monsters());
  Deliver(channel, *data);
}

// Reaches whoever has subscribed to exactly this name, the sender included if he has.
void Realtime::Deliver(const std::string& channel, const Value& data) {
  for (const auto& [key, client] : _clients)
    if (client.channels.contains(channel)) Emit(client, "#publish", ValueMap{{"channel", channel}, {"data", data}});
}

void Realtime::Emit(const Client& client, const std::string& event, Value data) {
  client.peer->SendBinary(WriteMessagePack(ValueMap{{"event", event}, {"data", std::move(data)}}));
}

// ---- Requests ----

void Realtime::Answer(const Client& client, PacketEventEnum cmd, const google::protobuf::Message& payload) {
  Emit(client, "pe", Packed(cmd, payload));
}

void Realtime::OnRequest(Client& client, const PlayerEvent::EventPacket& packet) {
  const auto cmd = static_cast<PacketEventEnum>(packet.cmd());
  // Comes ahead of the account check, since it is what sets the account.
  if (cmd == PacketEventEnum::PlayerLogin) return Login(client, packet.data());
  if (!client.account) return;
  if (cmd == PacketEventEnum::PlayerChat) return Chat(client, packet.data());
  if (cmd == PacketEventEnum::PlayerOldChat) return GiveOldChat(client, packet.data());
  if (cmd == PacketEventEnum::ChannelGetAllVillage) return ListMapChannels(client);
  if (cmd == PacketEventEnum::ChannelJoin) return JoinMapChannel(client, packet.data());
  if (cmd == PacketEventEnum::ChannelLeave) client.map_channel = 0;
}

// Looked up afresh at each call, so a change of the account's current hero counts at once. Null
// before the login or when the account has no such hero; callers must check.
std::shared_ptr<DBGame_tb_player> Realtime::HeroOf(const Client& client) const {
  return client.account ? client.account->heroes.Find(client.account->record->player_id) : nullptr;
}

void Realtime::Login(Client& client, const std::string& payload) {
  auto login = FromBytes<PlayerEvent::Login>(payload);
  client.account = login ? _world.Find(UserOf(login->gameservice_playerid(), login->deviceid())) : nullptr;
  // A failed login also ends an earlier one on this socket, as the account has been overwritten by
  // now.
  if (!client.account) return Emit(client, "#removeAuthToken", {});
  client.server_id = login->server_id();
  const std::string token = SecureRandomText(40, kLetters);
  _tokens[token] = client.account->user;
  Emit(client, "#setAuthToken", ValueMap{{"token", token}});

  // Whoever else plays this account learns of it here.
  PlayerEvent::Login notice;
  notice.set_server_id(login->server_id());
  notice.set_account_id(client.account->id);
  notice.set_player_id(client.account->record->player_id);
  notice.set_login_token(login->login_token());
  Deliver("world." + std::to_string(client.server_id), Packed(PacketEventEnum::PlayerLogin, notice));
}

// ---- Chat ----

void Realtime::Chat(Client& client, const std::string& payload) {
  auto line = FromBytes<PlayerEvent::Chat>(payload);
  const auto hero = HeroOf(client);
  // Subscribe has already kept strangers out of private channels, so being subscribed is
  // permission enough to speak there.
  if (!line || !hero || !client.channels.contains(line->channel())) return;
  line->set_player_id(hero->id);  // nobody speaks for another
  line->set_player_name(hero->name);
  line->set_gm(hero->is_gm ? 1 : 0);
  line->set_regdate(TimeOfDay());

  // Kept once the server has filled in its fields, so that old chat reads just as it was
  // delivered. One line comes in at a time, so dropping one is enough: the 51st pushes out the
  // first.
  auto& old = _old_chat[line->channel()];
  old.push_back(ToBytes(*line));
  if (old.size() > kOldLines) old.pop_front();
  for (const auto& [key, other] : _clients)
    if (other.channels.contains(line->channel())) Answer(other, PacketEventEnum::PlayerChat, *line);
}

void Realtime::GiveOldChat(Client& client, const std::string& payload) {
  const auto channel = FromBytes<PlayerEvent::Channel>(payload);
  if (!channel || !client.channels.contains(channel->channel())) return;
  PlayerEvent::OldChat old;
  old.set_serverid(channel->serverid());
  old.set_channel(channel->channel());
  // Oldest first. A channel where nobody has spoken gives an empty list, which is still sent.
  for (const std::string& line : _old_chat[channel->channel()]) old.add_chat()->ParseFromString(line);
  Answer(client, PacketEventEnum::PlayerOldChat, old);
}

// ---- Map channels ----

int32_t Realtime::CountPlayers(int32_t map_channel) const {
  return static_cast<int32_t>(std::count_if(
      _clients.begin(), _clients.end(), [&](const auto& entry) { return entry.second.map_channel == map_channel; }));
}

void Realtime::ListMapChannels(Client& client) {
  PlayerEvent::MapChannels list;
  for (int32_t id = 1; id <= kMapChannels; ++id) {
    auto* channel = list.add_channels();
    channel->set_id(id);
    channel->set_serverid(client.server_id);
    channel->set_user_count(CountPlayers(id));
  }
  Answer(client, PacketEventEnum::ChannelGetAllVillage, list);
}

// The one asked for, or the first in which there is room.
void Realtime::JoinMapChannel(Client& client, const std::string& payload) {
  auto channel = FromBytes<PlayerEvent::MapChannel>(payload);
  const auto hero = HeroOf(client);
  if (!channel || !hero) return;
  // Leaves the old channel before counting, or the client would take up room against himself: in a
  // channel of 50 he would find it full, though without him it holds 49.
  client.map_channel = 0;
  int32_t id = channel->id();
  if (id < 1 || id > kMapChannels)
    for (id = 1; id < kMapChannels && CountPlayers(id) >= kPlayersInChannel;) ++id;
  client.map_channel = id;
  channel->set_id(id);
  channel->set_serverid(client.server_id);
  channel->set_regionid(hero->region);
  // Counted after joining, so it includes this client: 13 where there were 12.
  channel->set_user_count(CountPlayers(id));
  Answer(client, PacketEventEnum::ChannelJoin, *channel);
}

}  // namespace server
