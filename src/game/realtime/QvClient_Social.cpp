// What the player says, and tells friends, guild, field and world.
#include "core/Messages.h"
#include "data/PlayedHero.h"
#include "data/tables/TableManager.h"
#include "game/hero/Player.h"
#include "game/realtime/Payloads.h"
#include "game/realtime/QvClient.h"
#include "records/Guild.h"

// 0 without a hero or its stat record.
static int32_t OwnLevel() { return HeroOrNull() && TheHero().stat ? TheHero().stat->level : 0; }

// A message that names the own hero and its level.
template <class Message>
static Message Signed() {
  Message message;
  // Without a hero the name is empty and the level 0, so a message may be built before IsValid is
  // asked, as the two boasts below do.
  message.set_player_name(HeroOrNull() ? TheHero().name : "");
  message.set_player_level(OwnLevel());
  return message;
}

// ---- Chat ----

void QvClient::PlayerEvent_GetOldChat(const std::string& channel_name) {
  // The request goes to the server with the channel's name inside it; it is not published on that
  // channel.
  if (!IsValid()) return;
  PlayerEvent::Channel channel;
  channel.set_serverid(_selected_server_id);
  channel.set_channel(channel_name);
  channel.set_language(TableManager::GetLanguageCode());
  SendPlayerEvent(PacketEventEnum::PlayerOldChat, channel);
}

void QvClient::PlayerEvent_GetOldChat_ForVillage() {
  if (_channel_region) PlayerEvent_GetOldChat(_channel_region->GetChannelName());
}

bool QvClient::PlayerEvent_Chat(const std::string& message, const std::string& channel_name, int32_t group) {
  // IsValid has to come first, since it vouches for the hero that TheHero() then reads. A hero
  // without a name cannot speak.
  if (!IsValid() || TheHero().name.empty()) return false;
  auto line = Signed<PlayerEvent::Chat>();
  line.set_server_id(_selected_server_id);
  line.set_channel(channel_name);
  line.set_player_id(OwnId());
  line.set_message(message);
  line.set_region(TheHero().region);
  // The hero's record is enough to chat; without a Player the room is given as 0.
  line.set_room_id(Player::Instance() ? Player::Instance()->pRoomID() : 0);
  line.set_group(group);
  line.set_gm(TheHero().is_gm ? 1 : 0);
  SendPlayerEvent(PacketEventEnum::PlayerChat, line);
  // True means that the line was handed over for sending, not that the server has accepted it.
  return true;
}

// Takes the group first and the text second, and speaks in the region's channel. False before
// there is one.
bool QvClient::PlayerEvent_Chat(int32_t group, const std::string& message) {
  return _channel_region && PlayerEvent_Chat(message, _channel_region->GetChannelName(), group);
}

bool QvClient::PlayerEvent_Chat_ForRegion(const std::string& message) {
  // Global is only the group that the line is marked with. It still goes to the region's channel,
  // not to the world's.
  return PlayerEvent_Chat(ObserverSystem::Msg::OnNetwork_ChatMessage::Global, message);
}

// ---- The whole world ----

void QvClient::GMNotice(const std::string& text) {
  if (IsValid() && TheHero().is_gm) PublishOn(_channel_world, PacketEventEnum::WorldGMNotice, Texts({text}));
}

bool QvClient::WorldEvent_MegaPhone(const std::string& name, const std::string& message) {
  // Three texts, told apart by their order. The name is the caller's, but the level is the hero's
  // own, written as text: 42 becomes "42".
  return IsValid() &&
         PublishOn(_channel_world, PacketEventEnum::WorldMegaPhone, Texts({name, std::to_string(OwnLevel()), message}));
}

// Fills the fields that both boast messages share; the one for reinforcement adds its level
// afterwards.
template <class Boast>
static Boast BoastOf(int32_t item_key, const std::string& type, const std::string& data) {
  auto boast = Signed<Boast>();
  boast.set_type(type);
  boast.set_item_id(item_key);
  boast.set_data(data);
  return boast;
}

bool QvClient::WorldEvent_GetItemNotice(int32_t item_key, const std::string& type, const std::string& data) {
  const auto boast = BoastOf<PlayerEvent::BoastItem>(item_key, type, data);
  return IsValid() && PublishOn(_channel_world, PacketEventEnum::WorldBoastItem, boast);
}

bool QvClient::WorldEvent_GetItemReinforceNotice(int32_t item_key, int32_t reinforce_level, const std::string& type,
                                                 const std::string& data) {
  auto boast = BoastOf<PlayerEvent::BoastItemReinforce>(item_key, type, data);
  boast.set_item_reinforce(reinforce_level);
  return IsValid() && PublishOn(_channel_world, PacketEventEnum::WorldBoastItemReinforce, boast);
}

// ---- Friends ----

void QvClient::PublishPlayerEventToFriends(PacketEventEnum cmd, const google::protobuf::Message& payload) {
  if (!HeroOrNull()) return;
  // One message for each friend, on that friend's private channel. The id comes from the record,
  // not from the map's key.
  for (const auto& [id, record] : TheHero().friends)
    PublishPlayerEvent(GetPlayerPrivateChannel(record->friend_id), cmd, payload);
}

void QvClient::RetrieveFriendPlayerLocation() {
  PublishPlayerEventToFriends(PacketEventEnum::RetrieveFriendPlayerLocation, Numbers({OwnId()}));
}

void QvClient::PublishLocation(PacketEventEnum cmd, int32_t to_player_id) {
  const Player* hero = Player::Instance();
  // The hero is needed twice: as a Player for its room and position, and as a record, through
  // IsValid, for its name.
  if (!hero || !_current_region_channel || !IsValid()) return;
  PlayerEvent::PlayerLocaiton location;
  location.set_player_id(OwnId());
  location.set_player_name(TheHero().name);
  // Here the channel is only the map channel's number, as text. For server 2, map channel 5 and
  // region 3, GetPlayerInfo sends "region.2.5.3" but this sends "5".
  location.set_channel(std::to_string(_current_region_channel->id()));
  location.set_region_id(hero->pRegionID());
  location.set_room_id(hero->pRoomID());
  // The live position even in a stage, unlike GetPlayerPosition, which puts a fixed point in its
  // place there.
  Put(*location.mutable_position(), hero->object().Position());
  PublishPlayerEvent(GetPlayerPrivateChannel(to_player_id), cmd, location);
}

void QvClient::PlayerEvent_UpdateLocationForFriend() {
  if (!HeroOrNull()) return;
  for (const auto& [id, record] : TheHero().friends)
    PublishLocation(PacketEventEnum::PlayerUpdateLocation, record->friend_id);
}

void QvClient::PlayerEvent_EnteredDungeon(int32_t dungeon_id, int32_t stage_no) {
  PublishPlayerEventToFriends(PacketEventEnum::PlayerEnteredDungeon, Numbers({OwnId(), dungeon_id, stage_no}));
}

void QvClient::PlayerEvent_RequestFriend(const std::string& own_name, int32_t friend_id,
                                         const std::string& friend_name) {
  if (!IsValid()) return;
  PublishPlayerEvent(GetPlayerPrivateChannel(friend_id), PacketEventEnum::PlayerRequestFriend,
                     Texts({own_name, friend_name}));
}

// The acceptance is itself a location, so the new friend learns at once where the hero is. Like
// any location, it is not sent without a Player or an assigned map channel.
void QvClient::PlayerEvent_AcceptFriend(int32_t friend_id) {
  PublishLocation(PacketEventEnum::PlayerAcceptFriend, friend_id);
}

void QvClient::PlayerEvent_RemoveFriend(int32_t friend_id) {
  if (!IsValid()) return;
  PublishPlayerEvent(GetPlayerPrivateChannel(friend_id), PacketEventEnum::PlayerRemoveFriend, Numbers({OwnId()}));
}

// ---- The guild ----

// The channel is named, because who has only just asked to join may not be on it yet.
bool QvClient::PlayerEvent_GuildJoinApply(int32_t guild_id, int32_t player_id) {
  if (!IsValid()) return false;
  // The name must be built exactly as in JoinGuildChannel, or the guild's members will not hear
  // it.
  PublishPlayerEvent(engine::Format("guild.{0}.{1}", _selected_server_id, guild_id), PacketEventEnum::WorldGuildJoin,
                     Numbers({guild_id, player_id}));
  return true;
}

// Goes out on the guild channel the client holds, whatever guild_id says, and is false if it has
// none. The last number is 1 for a kick and 0 for leaving.
bool QvClient::PlayerEvent_GuildLeaveOrKick(int32_t guild_id, int32_t player_id, bool kick) {
  return IsValid() &&
         PublishOn(_channel_guild, PacketEventEnum::WorldGuildLeave, Numbers({guild_id, player_id, kick ? 1 : 0}));
}

bool QvClient::PlayerEvent_GuildCmd(const std::string& cmd, int32_t player_id, int32_t grade) {
  // HasMyGuild guards the pointers that are followed below to the guild's id.
  if (!IsValid() || !TheHero().HasMyGuild()) return false;
  PlayerEvent::GuildCmd command;
  command.set_cmd(cmd);
  command.set_guild_id(TheHero().guild_info->guild->id);
  command.set_player_id(player_id);
  command.set_grade(grade);
  return PublishOn(_channel_guild, PacketEventEnum::WorldGuildCommand, command);
}

// ---- Fields and the raid ----

void QvClient::PlayerEvent_RequestAllMonster() {
  if (!_channel_region || !Player::Instance()) return;
  // The monsters' channel is the region's name with a prefix, such as "AI.region.2.5.3".
  // RegionChannel_Join asks this only once it may listen to the region.
  PublishPlayerEvent("AI." + _channel_region->GetChannelName(), PacketEventEnum::MonsterRequestGetAll,
                     Numbers({_selected_server_id, OwnId()}));
}

void QvClient::PlayerEvent_Damaged(const PlayerEvent::HitResult& hit) {
  PublishOn(_channel_region, PacketEventEnum::EntityDamaged, hit);
}

// Signed does not fit here, because this message calls its fields name and level.
void QvClient::PlayerEvent_RecordRaid(int32_t damage) {
  if (!HeroOrNull()) return;
  PlayerEvent::RaidRecord record;
  record.set_name(TheHero().name);
  record.set_level(OwnLevel());
  record.set_damage(damage);
  PublishOn(_channel_world_raid, PacketEventEnum::WorldRecordRaid, record);
}

static PlayerEvent::FieldRecord OwnFieldRecord(int32_t round) {
  auto record = Signed<PlayerEvent::FieldRecord>();
  record.set_player_id(OwnId());
  record.set_round(round);
  return record;
}

// Joining is told as a record of round 1. FieldChannel_Join calls this once the subscription has
// been accepted.
void QvClient::PlayerEvent_FieldJoin() {
  PublishOn(_channel_field, PacketEventEnum::PlayerFieldJoin, OwnFieldRecord(1));
}

// FieldChannel_Leave only unsubscribes and does not send this, so the farewell is a call of its
// own.
void QvClient::PlayerEvent_FieldLeave() {
  PublishOn(_channel_field, PacketEventEnum::PlayerFieldLeave, Numbers({OwnId()}));
}

void QvClient::PlayerEvent_FieldRecord(int32_t round) {
  PublishOn(_channel_field, PacketEventEnum::PlayerFieldRecord, OwnFieldRecord(round));
}
