/*
 * Carries the realtime traffic between players. Received reads a frame, weighs it against the
 * sender's limits and hands it to OnFrame, which serves logins, subscriptions, publications and
 * requests. A publication has to pass Admit before Deliver sends it to the channel's listeners; in
 * a region it also reaches that channel's Herd, whose own news goes out by Deliver too. A client's
 * hero is 0 until Login or Handshake sets it, and subscriptions and publications need one.
 * Tickets, heroes' allowances and old chat lines are kept apart from the connection, so they
 * outlast it.
 */
#include "server/realtime/Realtime.h"

#include <ctime>

#include "data/records/RecordReader.h"
#include "engine/core/Log.h"
#include "engine/crypto/SecureRandom.h"
#include "engine/value/MessagePack.h"
#include "engine/value/TextFormat.h"
#include "engine/value/Unicode.h"
#include "net/messages/Messages.h"
#include "net/messages/login_proof.pb.h"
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

// What may wait for a client that doesn't read: bytes, before its login and after it.
static constexpr size_t kMostForStranger = 64 << 10, kMostForPlayer = 4 << 20;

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

// What a client has sent.
struct Realtime::Frame {
  std::string event;
  std::string channel;  // of a subscription or a publication
  Value data, cid;
  std::optional<PlayerEvent::EventPacket> packet;  // to the server, or to the channel
};

// None if the frame is too long, is no MessagePack or has no map at the top; one that is too long
// isn't even parsed. A frame may come out without a packet, so callers have to look before they
// use it.
std::optional<Realtime::Frame> Realtime::Read(ByteView bytes) {
  const auto value = bytes.size() <= kLongestFrame ? ReadMessagePack(bytes) : std::nullopt;
  const ValueMap* map = value ? value->Map() : nullptr;
  if (!map) return std::nullopt;
  const auto field = [](const ValueMap& from, std::string_view name) {
    const Value* found = from.Find(name);
    return found ? *found : Value();
  };
  Frame frame{.event = TextOf(*map, "event"), .data = field(*map, "data"), .cid = field(*map, "cid")};
  const ValueMap* fields = frame.data.Map();
  if (fields) frame.channel = TextOf(*fields, "channel");
  // A publication has a map here, with the channel and, under an inner data, the packet. A request
  // of event "pe" has the packet's bytes directly, and #unsubscribe has the channel's name itself,
  // so for that one `channel` stays empty.
  const Value packet = fields ? field(*fields, "data") : frame.data;
  if (packet.Bytes()) frame.packet = FromBytes<PlayerEvent::EventPacket>(AsText(*packet.Bytes()));
  return frame;
}

// ---- Connections ----

Realtime::Realtime(World& world) : _world(world) {}
Realtime::~Realtime() = default;

void Realtime::Opened(const Peer& peer) {
  Client& client = _clients[peer.get()];
  client.peer = peer;
  client.id = ++_last_client;
  peer->SetMostWaiting(kMostForStranger);
}

// The client is taken out of the map before Logout, so farewells go to the others only, while the
// node keeps it alive until Logout is done.
void Realtime::Closed(const Peer& peer) {
  if (auto node = _clients.extract(peer.get())) Logout(node.mapped());
}

void Realtime::HangUp() {
  for (const auto& [key, client] : _clients) client.peer->HangUp();
}

// Limits come before any other work on a frame. One that can't be read is charged too, as kind
// None, so rubbish uses up the allowance as well. What still arrives from a client that was cut
// off is passed over.
void Realtime::Received(const Peer& peer, ByteView bytes) {
  const auto client = _clients.find(peer.get());
  if (client == _clients.end() || client->second.is_cut) return;
  const auto frame = Read(bytes);
  if (!IsWithinLimits(client->second, frame ? &*frame : nullptr, bytes.size())) return;
  frame ? OnFrame(client->second, *frame) : LogWarning("server", "a realtime frame is rubbish");
}

static std::string PrivateChannel(int32_t server_id, int32_t hero) { return Format("player_{0}_{1}", server_id, hero); }

// Lets each other listener of the channel send the asker one answer outside its own limits, since
// it didn't choose to be asked. If hero 7 on server 1 asks a village who is there, each listener
// then owes one PlayerEnterVillage to player_1_7.
void Realtime::NoteQuestion(const Client& asker, const std::string& channel, PacketEventEnum question) {
  constexpr int32_t kMostOwed = 200;  // to one asker, by a client that doesn't answer
  static const std::map<PacketEventEnum, PacketEventEnum> kAnswers{
      {PacketEventEnum::RetrievePlayerInVillage, PacketEventEnum::PlayerEnterVillage},
      {PacketEventEnum::RetrieveFriendPlayerLocation, PacketEventEnum::PlayerUpdateLocation}};
  const auto answer = kAnswers.find(question);
  if (answer == kAnswers.end()) return;
  const Owed owed{PrivateChannel(asker.server_id, asker.hero), answer->second};
  for (auto& [key, client] : _clients)
    if (&client != &asker && client.channels.contains(channel))
      client.owed[owed] = std::min(client.owed[owed] + 1, kMostOwed);
}

// Uses up one owed answer if channel and kind both match. An entry is erased at 0, so one that is
// found holds at least 1, and the map doesn't fill with askers long served.
bool Realtime::IsOwed(Client& client, const Frame* frame) {
  if (!frame || !frame->packet || frame->event != "#publish") return false;
  const auto owed = client.owed.find({frame->channel, PacketEventEnum{frame->packet->cmd()}});
  if (owed == client.owed.end()) return false;
  if (--owed->second == 0) client.owed.erase(owed);
  return true;
}

// Owed answers are charged neither as packets nor as bytes. After login the allowance belongs to
// the hero and not to the connection, so a new line doesn't bring a fresh one. A question to a
// whole village weighs 8: against a stock of 80 that refills by 8 a second, ten may come at once
// and then one a second.
bool Realtime::IsWithinLimits(Client& client, const Frame* frame, size_t bytes) {
  if (IsOwed(client, frame)) return true;
  constexpr int32_t kAnswers = 8;  // that a question to a whole village counts as
  const auto kind = frame && frame->packet ? PacketEventEnum{frame->packet->cmd()} : PacketEventEnum::None;
  const bool asks_all = kind == PacketEventEnum::RetrievePlayerInVillage && frame->channel.starts_with("region.");
  Allowance& allowance = client.hero != 0 ? _allowances[client.hero] : client.allowance;
  const Allowance::Verdict verdict = allowance.Take(kind, bytes, Clock().Now(), asks_all ? kAnswers : 1);
  if (verdict == Allowance::Verdict::HangUp) {
    LogWarning("server", Format("client {0} of hero {1} sends packets without end, of kind {2} at last: it is cut off",
                                client.id, client.hero, static_cast<int32_t>(kind)));
    client.is_cut = true;
    client.peer->HangUp();
  }
  return verdict == Allowance::Verdict::Fine;
}

// ---- Channels ----

void Realtime::OnFrame(Client& client, const Frame& frame) {
  const std::string& event = frame.event;
  Value error, answer;
  if (event == "#handshake") {
    Handshake(client, frame.data.Map() ? TextOf(*frame.data.Map(), "authToken") : "");
    answer = ValueMap{{"id", "socket" + std::to_string(client.id)}, {"isAuthenticated", client.hero != 0}};
  } else if (event == "#subscribe") {
    if (!Subscribe(client, frame.channel)) error = "not allowed";
  } else if (event == "#unsubscribe") {
    client.channels.erase(frame.data.ToText());
  } else if (event == "#publish" && frame.packet) {
    Publish(client, frame);
  } else if (event == "pe" && frame.packet) {
    OnRequest(client, *frame.packet);
  }
  // Only a frame with a cid gets this reply, which carries it back as rid. An event unknown here
  // is answered too, with neither error nor data.
  if (frame.cid.IsNothing()) return;
  ValueMap reply{{"rid", frame.cid}, {"error", error}, {"data", answer}};
  client.peer->SendBinary(WriteMessagePack(reply));
}

// Restores a login on a new line by the token that Login has given out. Once the hero is set the
// remaining tickets are skipped, so Welcome runs once at most, and a client already logged in
// keeps its hero.
void Realtime::Handshake(Client& client, const std::string& token) {
  for (const auto& [account, ticket] : _tickets) {
    if (ticket.token != token || client.hero != 0) continue;
    client.hero = ticket.hero;
    client.server_id = ticket.server_id;
    Welcome(client);
  }
}

bool Realtime::Subscribe(Client& client, const std::string& channel) {
  const HeroRecord* hero = HeroOf(client);
  if (!hero || !MaySubscribe(SpeakerFor(client, *hero), channel)) return false;
  client.channels.insert(channel);
  return true;
}

// Blows are struck between monsters and heroes, and only where there are monsters.
static bool CanLand(const Herd& herd, const google::protobuf::Message& blow) {
  const auto& hit = static_cast<const PlayerEvent::HitResult&>(blow);
  return hit.target_type() == kFieldMonster ? herd.IsAlive(hit.target_id()) : herd.CanReach(hit.target_id());
}

// Tells the monsters what they must know of a player's word.
static void Overhear(Herd& herd, int32_t hero, PacketEventEnum cmd, const google::protobuf::Message& payload) {
  // Room 0 is the open sky. In any other room the hero is taken off the herd's list and can't be
  // struck.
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

void Realtime::Publish(Client& client, const Frame& frame) {
  const std::string& channel = frame.channel;
  const HeroRecord* hero = HeroOf(client);
  if (!hero) return;
  const auto cmd = static_cast<PacketEventEnum>(frame.packet->cmd());
  if (cmd == PacketEventEnum::MonsterRequestGetAll && channel.starts_with("AI.region.")) {
    const std::string region = channel.substr(std::string_view("AI.").size());
    PlayerEvent::Monsters living;
    if (client.channels.contains(region)) HerdOf(region).ListLiving(living);
    return Answer(client, cmd, living);
  }
  const auto payload = Admit(SpeakerFor(client, *hero), channel, *frame.packet);
  // Checked before anybody hears of it, so a blow at a monster already dead, such as the later of
  // two last blows, is dropped.
  if (!payload || (cmd == PacketEventEnum::EntityDamaged && !CanLand(HerdOf(channel), *payload))) return;
  // Must come before Deliver, which may end some subscriptions: those listeners still get the
  // question, and so are owed an answer too.
  NoteQuestion(client, channel, cmd);
  Deliver(channel, cmd, *payload);
  // Comes after Deliver, so the channel hears of the blow before the MonsterDead that Strike may
  // send.
  if (channel.starts_with("region.")) Overhear(HerdOf(channel), hero->id, cmd, *payload);
}

// Who may no longer hear a channel, such as that of a guild that has sent him away, hears this as its last word.
void Realtime::Deliver(const std::string& channel, PacketEventEnum cmd, const google::protobuf::Message& payload) {
  const ValueMap publication{{"channel", channel}, {"data", Packed(cmd, payload)}};
  for (auto& [key, client] : _clients) {
    // The subscription is taken out here and asked for again below, after the sending. `channel`
    // must not refer into a client's own set, since erase would destroy it before the next lines
    // use it.
    if (!client.channels.erase(channel)) continue;
    Emit(client, "#publish", publication);
    Subscribe(client, channel);
  }
}

void Realtime::Emit(const Client& client, const std::string& event, Value data) {
  client.peer->SendBinary(WriteMessagePack(ValueMap{{"event", event}, {"data", std::move(data)}}));
}

Speaker Realtime::SpeakerFor(const Client& client, const HeroRecord& hero) {
  return {_world, hero, client.server_id, client.channels, _told};
}

// ---- Requests ----

void Realtime::Answer(const Client& client, PacketEventEnum cmd, const google::protobuf::Message& payload) {
  Emit(client, "pe", Packed(cmd, payload));
}

void Realtime::OnRequest(Client& client, const PlayerEvent::EventPacket& packet) {
  const auto cmd = static_cast<PacketEventEnum>(packet.cmd());
  if (cmd == PacketEventEnum::PlayerLogin) return Login(client, packet.data());
  // The handlers below use HeroOf without a check and rely on this line. Login is the one request
  // let through without a hero.
  if (!HeroOf(client)) return;
  if (cmd == PacketEventEnum::PlayerChat) return Chat(client, packet.data());
  if (cmd == PacketEventEnum::PlayerOldChat) return GiveOldChat(client, packet.data());
  if (cmd == PacketEventEnum::ChannelGetAllVillage) return ListMapChannels(client);
  if (cmd == PacketEventEnum::ChannelJoin) return JoinMapChannel(client, packet.data());
  if (cmd == PacketEventEnum::ChannelLeave) client.map_channel = 0;
}

// Takes only who has logged in to the game's server, shows the token of that, and has chosen a hero there.
void Realtime::Login(Client& client, const std::string& payload) {
  const auto login = FromBytes<PlayerEvent::Login>(payload);
  // Both are read from the same bytes: protobuf lets a message pass over fields it doesn't know,
  // so each picks out its own.
  const auto proof = FromBytes<PlayerEvent::LoginProof>(payload);
  const Account* account =
      login && proof ? _world.Find(UserOf(login->gameservice_playerid(), login->deviceid())) : nullptr;
  // Comes before the checks, so a failed login also ends the one this line had.
  Logout(client);
  if (!account || !_world.HasSession(*account, proof->session()) || !account->heroes.Find(account->record->player_id))
    return Emit(client, "#removeAuthToken", {});
  client.hero = account->record->player_id;
  client.server_id = login->server_id();
  // An account has one ticket: a new login overwrites it, and the former token no longer works in
  // Handshake.
  const Ticket& ticket = _tickets[account->id] = {SecureRandomText(40, kLetters), client.hero, client.server_id};
  Emit(client, "#setAuthToken", ValueMap{{"token", ticket.token}});

  // Whoever else plays this account learns of it here.
  PlayerEvent::Login notice;
  notice.set_server_id(client.server_id);
  notice.set_account_id(account->id);
  notice.set_player_id(client.hero);
  notice.set_login_token(login->login_token());
  Deliver(Format("world.{0}", client.server_id), PacketEventEnum::PlayerLogin, notice);
  Welcome(client);
}

// Needs client.hero to be set already. ToldOf is called for its effect: it marks earlier deeds as
// told, so that they don't pass for news later. Friends hear nothing if another line of the same
// hero is open, since for them he was there all along.
void Realtime::Welcome(Client& client) {
  client.peer->SetMostWaiting(kMostForPlayer);
  if (const HeroRecord* hero = HeroOf(client)) ToldOf(_told, _world, *hero);
  if (!IsElsewhere(client)) TellFriends(client, PacketEventEnum::PlayerFriendConnect);
}

// Needs a hero other than 0, or any two strangers would count as the same one.
bool Realtime::IsElsewhere(const Client& client) const {
  return std::ranges::any_of(
      _clients, [&](const auto& entry) { return &entry.second != &client && entry.second.hero == client.hero; });
}

// The order matters. The channels go first, so the client doesn't hear its own farewell; the id is
// still needed for friends and herds, and is set to 0 last. If another line of the hero is open he
// stays online, and only villages that he is no longer in are told.
void Realtime::Logout(Client& client) {
  if (client.hero == 0) return;
  const std::set<std::string> left = std::exchange(client.channels, {});
  client.owed.clear();
  if (IsElsewhere(client)) return LeaveVillages(std::exchange(client.hero, 0), left);
  if (const HeroRecord* hero = HeroOf(client)) _world.Transact([&] { NoteSeen(_world, *hero); });
  TellFriends(client, PacketEventEnum::PlayerFriendDisonnect);
  for (const auto& [channel, herd] : _herds) herd->Place(client.hero, std::nullopt);
  Deliver(Format("world.{0}", client.server_id), PacketEventEnum::PlayerLogout, ListOf(std::exchange(client.hero, 0)));
}

// Who is back on another line may have come back elsewhere. Then he is no longer seen where the old line has left him.
void Realtime::LeaveVillages(int32_t hero, const std::set<std::string>& channels) {
  // With the old line in region.1 and the new one in region.2, region.1 is told that he has left;
  // if the new one is in region.1 as well, nothing is said. The caller has already set the old
  // line's hero to 0, so it isn't found here.
  for (const std::string& channel : channels) {
    const auto is_there = [&](const auto& entry) {
      return entry.second.hero == hero && entry.second.channels.contains(channel);
    };
    if (!channel.starts_with("region.") || std::ranges::any_of(_clients, is_there)) continue;
    Deliver(channel, PacketEventEnum::PlayerLeaveVillage, ListOf(hero));
    HerdOf(channel).Place(hero, std::nullopt);
  }
}

void Realtime::TellFriends(const Client& client, PacketEventEnum cmd) {
  if (!HeroOf(client)) return;
  for (const int32_t id : FriendsOf(_world, *HeroOf(client)))
    Deliver(PrivateChannel(client.server_id, id), cmd, ListOf(client.hero));
}

void Realtime::TellGuildOfLeaving(int32_t guild_id, int32_t hero) {
  PlayerEvent::IntValues news = ListOf(guild_id);
  news.add_values(hero);
  news.add_values(0);  // nobody has sent him away
  // A guild has a channel for each server id, and the set folds equal names together. With three
  // clients on server 1 and one on server 2, guild 7 is told once in guild.1.7 and once in
  // guild.2.7.
  std::set<std::string> channels;
  for (const auto& [key, client] : _clients) channels.insert(Format("guild.{0}.{1}", client.server_id, guild_id));
  for (const std::string& channel : channels) Deliver(channel, PacketEventEnum::WorldGuildLeave, news);
}

// ---- Field monsters ----

Herd& Realtime::HerdOf(const std::string& channel) {
  // Made at first use. The callback keeps its own copy of the channel's name, because the herd may
  // outlive the string passed in.
  std::unique_ptr<Herd>& herd = _herds[channel];
  if (!herd)
    herd = std::make_unique<Herd>(field_monsters, _world.random,
                                  [this, channel](auto cmd, const auto& payload) { Deliver(channel, cmd, payload); });
  return *herd;
}

// A channel that everybody has left begins anew.
void Realtime::Tick(float seconds) {
  // Dropping comes first, so no deserted herd is ticked. The next HerdOf builds a new one, with
  // full life and no heroes noted.
  std::erase_if(_herds, [this](const auto& herd) {
    return std::ranges::none_of(_clients, [&](const auto& each) { return each.second.channels.contains(herd.first); });
  });
  for (const auto& [channel, herd] : _herds) herd->Tick(seconds);
}

// ---- Chat ----

// Under what a guild's old lines are kept; under that of 0 there are none.
static std::string GuildsChat(int32_t guild) { return Format("guild.{0}", guild); }

// Channel, text, region, room and group come from the sender; name, level, gm and time are the
// server's. Even a guild line must name a region channel the sender has subscribed, though members
// of the guild hear it wherever they are.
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
  if (line.group() == kGuildChat && guild == 0) return;
  auto& old = _old_chat[line.group() == kGuildChat ? GuildsChat(guild) : line.channel()];
  // One counter numbers the lines of all chats, so the first key is the oldest, and GiveOldChat
  // can merge two chats in the order they were spoken. The 51st line pushes out the first.
  old.emplace(++_last_line, ToBytes(line));
  if (old.size() > kOldLines) old.erase(old.begin());
}

void Realtime::GiveOldChat(Client& client, const std::string& payload) {
  const auto channel = FromBytes<PlayerEvent::Channel>(payload);
  if (!channel || !client.channels.contains(channel->channel())) return;
  PlayerEvent::OldChat old;
  old.set_serverid(channel->serverid());
  old.set_channel(channel->channel());
  std::map<int64_t, std::string> lines = _old_chat[channel->channel()];
  // Merges from a copy, because merge moves entries out of its source and would empty the guild's
  // chat. Numbers are unique, so no line is lost, and at most 50 and 50 come together.
  lines.merge(std::map(_old_chat[GuildsChat(GuildIdOf(_world, *HeroOf(client)))]));
  for (const auto& [number, line] : lines) old.add_chat()->ParseFromString(line);
  Answer(client, PacketEventEnum::PlayerOldChat, old);
}

// ---- Map channels ----

int32_t Realtime::CountPlayers(int32_t map_channel) const {
  return static_cast<int32_t>(std::count_if(
      _clients.begin(), _clients.end(), [&](const auto& entry) { return entry.second.map_channel == map_channel; }));
}

constexpr char kLanguage[] = "en";  // of all channels

void Realtime::ListMapChannels(Client& client) {
  PlayerEvent::MapChannels list;
  for (int32_t id = 1; id <= kMapChannels; ++id) {
    auto* channel = list.add_channels();
    channel->set_id(id);
    channel->set_serverid(client.server_id);
    channel->set_language(kLanguage);
    channel->set_user_count(CountPlayers(id));
  }
  Answer(client, PacketEventEnum::ChannelGetAllVillage, list);
}

// The one asked for, or the first in which there is room.
void Realtime::JoinMapChannel(Client& client, const std::string& payload) {
  auto channel = FromBytes<PlayerEvent::MapChannel>(payload);
  if (!channel) return;
  // Given up first, so the client doesn't count against the room it is looking for.
  client.map_channel = 0;
  int32_t id = channel->id();
  // A valid id is taken even if that channel is full. Otherwise, with 32 players in channel 1 and
  // 5 in channel 2, the result is 2; if the first three are full it is 4, however many are there.
  if (id < 1 || id > kMapChannels)
    for (id = 1; id < kMapChannels && CountPlayers(id) >= kPlayersInChannel;) ++id;
  client.map_channel = id;
  channel->set_id(id);
  channel->set_language(kLanguage);
  channel->set_serverid(client.server_id);
  channel->set_regionid(HeroOf(client)->region);
  channel->set_user_count(CountPlayers(id));
  Answer(client, PacketEventEnum::ChannelJoin, *channel);
}

}  // namespace server
