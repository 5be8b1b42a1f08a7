#include "server/realtime/Realtime.h"

#include <ctime>

#include "data/records/RecordReader.h"
#include "engine/core/Log.h"
#include "engine/crypto/SecureRandom.h"
#include "engine/value/MessagePack.h"
#include "engine/value/TextFormat.h"
#include "engine/value/Unicode.h"
#include "net/messages/Messages.h"
#include "net/messages/player_event.proto.txt.pb.h"
#include "records/Account.h"
#include "records/Player.h"
#include "server/guilds/Guild.h"
#include "server/realtime/Admission.h"
#include "server/realtime/Herd.h"
#include "server/social/Friends.h"

using namespace engine;

namespace server {

static constexpr int32_t kPlayersInChannel = 32;   // then the next one is filled
static constexpr size_t kLongestFrame = 32 << 10;  // bytes; a hero with all that it wears takes a tenth
static constexpr size_t kOldLines = 50, kLongestLine = 128;
static constexpr int32_t kGuildChat = 2;      // the group of a line
static constexpr int32_t kFieldMonster = 10;  // the type of what a blow has hit
static constexpr char kLetters[] = "abcdefghijklmnopqrstuvwxyz0123456789";

static Value Packed(PacketEventEnum cmd, const google::protobuf::Message& payload) {
  const std::string bytes = ToBytes(MakePacket(cmd, payload));
  return Bytes(bytes.begin(), bytes.end());
}

static std::string TimeOfDay() {
  const std::time_t now = Clock().Now();
  std::tm local{};
  char text[20];
  std::strftime(text, sizeof text, "%F %T", localtime_r(&now, &local));
  return text;
}

static PlayerEvent::IntValues ListOf(int32_t number) {
  PlayerEvent::IntValues list;
  list.add_values(number);
  return list;
}

// ---- Connections ----

Realtime::Realtime(World& world) : _world(world) {}
Realtime::~Realtime() = default;

void Realtime::Opened(const Peer& peer) {
  Client& client = _clients[peer.get()];
  client.peer = peer;
  client.id = ++_last_client;
}

void Realtime::Closed(const Peer& peer) {
  if (auto node = _clients.extract(peer.get())) Logout(node.mapped());
}

void Realtime::HangUp() {
  for (const auto& [key, client] : _clients) client.peer->HangUp();
}

void Realtime::Received(const Peer& peer, ByteView bytes) {
  const auto client = _clients.find(peer.get());
  const auto frame = bytes.size() <= kLongestFrame ? ReadMessagePack(bytes) : std::nullopt;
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
    Handshake(client, map ? TextOf(*map, "authToken") : "");
    answer = ValueMap{{"id", "socket" + std::to_string(client.id)}, {"isAuthenticated", client.hero != 0}};
  } else if (event == "#subscribe") {
    if (!map || !Subscribe(client, TextOf(*map, "channel"))) error = "not allowed";
  } else if (event == "#unsubscribe") {
    client.channels.erase(data.ToText());
  } else if (event == "#publish" && map) {
    Publish(client, *map);
  } else if (event == "pe" && data.Bytes()) {
    if (const auto packet = FromBytes<PlayerEvent::EventPacket>(AsText(*data.Bytes()))) OnRequest(client, *packet);
  }
  if (cid.IsNothing()) return;
  ValueMap reply{{"rid", cid}, {"error", error}, {"data", answer}};
  client.peer->SendBinary(WriteMessagePack(reply));
}

void Realtime::Handshake(Client& client, const std::string& token) {
  for (const auto& [account, ticket] : _tickets) {
    if (ticket.token != token || client.hero != 0) continue;
    client.hero = ticket.hero;
    client.server_id = ticket.server_id;
    TellFriends(client, PacketEventEnum::PlayerFriendConnect);
  }
}

bool Realtime::Subscribe(Client& client, const std::string& channel) {
  const HeroRecord* hero = HeroOf(client);
  if (!hero || !MaySubscribe({_world, *hero, client.server_id, client.channels}, channel)) return false;
  client.channels.insert(channel);
  return true;
}

// Tells the monsters what they must know of a player's word.
static void Overhear(Herd& herd, int32_t hero, PacketEventEnum cmd, const google::protobuf::Message& payload) {
  const auto place = [&](const auto& news) {
    herd.Place(hero, news.room_id() == 0 ? std::optional(news.position().x()) : std::nullopt);
  };
  if (cmd == PacketEventEnum::PlayerEnterVillage) place(static_cast<const PlayerEvent::PlayerInfo&>(payload));
  if (cmd == PacketEventEnum::PlayerMove) place(static_cast<const PlayerEvent::PlayerMove&>(payload));
  if (cmd == PacketEventEnum::PlayerLeaveVillage) herd.Place(hero, std::nullopt);
  if (cmd != PacketEventEnum::EntityDamaged) return;
  const auto& hit = static_cast<const PlayerEvent::HitResult&>(payload);
  if (hit.target_type() == kFieldMonster) herd.Strike(hit.target_id(), hit.damage());
}

void Realtime::Publish(Client& client, const ValueMap& publication) {
  const std::string channel = TextOf(publication, "channel");
  const Value* data = publication.Find("data");
  const auto packet =
      data && data->Bytes() ? FromBytes<PlayerEvent::EventPacket>(AsText(*data->Bytes())) : std::nullopt;
  const HeroRecord* hero = HeroOf(client);
  if (!hero || !packet) return;
  const auto cmd = static_cast<PacketEventEnum>(packet->cmd());
  if (cmd == PacketEventEnum::MonsterRequestGetAll && channel.starts_with("AI.region.")) {
    const std::string region = channel.substr(std::string_view("AI.").size());
    PlayerEvent::Monsters living;
    if (client.channels.contains(region)) HerdOf(region).ListLiving(living);
    return Answer(client, cmd, living);
  }
  const auto payload = Admit({_world, *hero, client.server_id, client.channels}, channel, *packet);
  if (!payload) return;
  Deliver(channel, cmd, *payload);
  if (channel.starts_with("region.")) Overhear(HerdOf(channel), hero->id, cmd, *payload);
}

// Who may no longer hear a channel, such as that of a guild that has sent him away, hears this as its last word.
void Realtime::Deliver(const std::string& channel, PacketEventEnum cmd, const google::protobuf::Message& payload) {
  const ValueMap publication{{"channel", channel}, {"data", Packed(cmd, payload)}};
  for (auto& [key, client] : _clients) {
    if (!client.channels.erase(channel)) continue;
    Emit(client, "#publish", publication);
    Subscribe(client, channel);
  }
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
  if (cmd == PacketEventEnum::PlayerLogin) return Login(client, packet.data());
  if (!HeroOf(client)) return;
  if (cmd == PacketEventEnum::PlayerChat) return Chat(client, packet.data());
  if (cmd == PacketEventEnum::PlayerOldChat) return GiveOldChat(client, packet.data());
  if (cmd == PacketEventEnum::ChannelGetAllVillage) return ListMapChannels(client);
  if (cmd == PacketEventEnum::ChannelJoin) return JoinMapChannel(client, packet.data());
  if (cmd == PacketEventEnum::ChannelLeave) client.map_channel = 0;
}

// Takes only who has logged in to the game's server, and has chosen a hero there.
void Realtime::Login(Client& client, const std::string& payload) {
  const auto login = FromBytes<PlayerEvent::Login>(payload);
  const Account* account = login ? _world.Find(UserOf(login->gameservice_playerid(), login->deviceid())) : nullptr;
  Logout(client);
  if (!account || !_world.HasSession(*account) || !account->heroes.Find(account->record->player_id))
    return Emit(client, "#removeAuthToken", {});
  client.hero = account->record->player_id;
  client.server_id = login->server_id();
  const Ticket& ticket = _tickets[account->id] = {SecureRandomText(40, kLetters), client.hero, client.server_id};
  Emit(client, "#setAuthToken", ValueMap{{"token", ticket.token}});

  // Whoever else plays this account learns of it here.
  PlayerEvent::Login notice;
  notice.set_server_id(client.server_id);
  notice.set_account_id(account->id);
  notice.set_player_id(client.hero);
  notice.set_login_token(login->login_token());
  Deliver(Format("world.{0}", client.server_id), PacketEventEnum::PlayerLogin, notice);
  TellFriends(client, PacketEventEnum::PlayerFriendConnect);
}

void Realtime::Logout(Client& client) {
  if (client.hero == 0) return;
  client.channels.clear();
  TellFriends(client, PacketEventEnum::PlayerFriendDisonnect);
  for (const auto& [channel, herd] : _herds) herd->Place(client.hero, std::nullopt);
  Deliver(Format("world.{0}", client.server_id), PacketEventEnum::PlayerLogout, ListOf(std::exchange(client.hero, 0)));
}

void Realtime::TellFriends(const Client& client, PacketEventEnum cmd) {
  if (!HeroOf(client)) return;
  for (const int32_t id : FriendsOf(_world, *HeroOf(client)))
    Deliver(Format("player_{0}_{1}", client.server_id, id), cmd, ListOf(client.hero));
}

// ---- Field monsters ----

Herd& Realtime::HerdOf(const std::string& channel) {
  std::unique_ptr<Herd>& herd = _herds[channel];
  if (!herd)
    herd = std::make_unique<Herd>(field_monsters, _world.random,
                                  [this, channel](auto cmd, const auto& payload) { Deliver(channel, cmd, payload); });
  return *herd;
}

// A channel that everybody has left begins anew.
void Realtime::Tick(float seconds) {
  std::erase_if(_herds, [this](const auto& herd) {
    return std::ranges::none_of(_clients, [&](const auto& each) { return each.second.channels.contains(herd.first); });
  });
  for (const auto& [channel, herd] : _herds) herd->Tick(seconds);
}

// ---- Chat ----

void Realtime::Chat(Client& client, const std::string& payload) {
  const auto sent = FromBytes<PlayerEvent::Chat>(payload);
  const HeroRecord& hero = *HeroOf(client);
  if (!sent || !sent->channel().starts_with("region.") || !client.channels.contains(sent->channel())) return;
  PlayerEvent::Chat line;
  line.set_server_id(client.server_id);
  line.set_channel(sent->channel());
  line.set_player_id(hero.id);  // nobody speaks for another
  line.set_player_name(hero.name);
  line.set_player_level(hero.stat->level);
  line.set_gm(hero.is_gm ? 1 : 0);
  line.set_message(std::string(CutText(sent->message(), 0, kLongestLine)));
  line.set_region(sent->region());
  line.set_room_id(sent->room_id());
  line.set_group(sent->group());
  line.set_regdate(TimeOfDay());

  const int32_t guild = GuildIdOf(_world, hero);
  const auto hears = [&](const Client& other) {
    if (line.group() != kGuildChat) return other.channels.contains(line.channel());
    return guild != 0 && HeroOf(other) && GuildIdOf(_world, *HeroOf(other)) == guild;
  };
  for (const auto& [key, other] : _clients)
    if (hears(other)) Answer(other, PacketEventEnum::PlayerChat, line);
  if (line.group() == kGuildChat) return;
  auto& old = _old_chat[line.channel()];
  old.push_back(ToBytes(line));
  if (old.size() > kOldLines) old.pop_front();
}

void Realtime::GiveOldChat(Client& client, const std::string& payload) {
  const auto channel = FromBytes<PlayerEvent::Channel>(payload);
  if (!channel || !client.channels.contains(channel->channel())) return;
  PlayerEvent::OldChat old;
  old.set_serverid(channel->serverid());
  old.set_channel(channel->channel());
  if (const auto lines = _old_chat.find(channel->channel()); lines != _old_chat.end())
    for (const std::string& line : lines->second) old.add_chat()->ParseFromString(line);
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
    channel->set_language("en");  // the only one that the game speaks
    channel->set_user_count(CountPlayers(id));
  }
  Answer(client, PacketEventEnum::ChannelGetAllVillage, list);
}

// The one asked for, or the first in which there is room.
void Realtime::JoinMapChannel(Client& client, const std::string& payload) {
  auto channel = FromBytes<PlayerEvent::MapChannel>(payload);
  if (!channel) return;
  client.map_channel = 0;
  int32_t id = channel->id();
  if (id < 1 || id > kMapChannels)
    for (id = 1; id < kMapChannels && CountPlayers(id) >= kPlayersInChannel;) ++id;
  client.map_channel = id;
  channel->set_id(id);
  channel->set_serverid(client.server_id);
  channel->set_regionid(HeroOf(client)->region);
  channel->set_user_count(CountPlayers(id));
  Answer(client, PacketEventEnum::ChannelJoin, *channel);
}

}  // namespace server
