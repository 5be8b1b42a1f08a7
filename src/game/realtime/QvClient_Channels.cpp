// The channels that the client listens to, and its arrival in the village.
#include "data/PlayedHero.h"
#include "data/tables/TableManager.h"
#include "game/hero/Player.h"
#include "game/monsters/RegionMonsterManager.h"
#include "game/realtime/FriendEvents.h"
#include "game/realtime/Payloads.h"
#include "game/realtime/QvClient.h"
#include "game/village/SharedPlaceManager.h"
#include "records/Guild.h"

using namespace engine;

void QvClient::Join(Channel& channel, const std::string& name, PacketQueue& queue, std::function<void(bool)> answered) {
  if (channel) channel->Unsubscribe();
  channel = _socket ? _socket->GetChannelByName(name) : nullptr;
  if (!_socket) return;
  if (!channel) channel = _socket->CreateChannel(name);
  channel->Subscribe([answered = std::move(answered)](const std::string& name, const Value& error, const Value&) {
    if (error.IsNothing())
      LogInfo("realtime", "Subscribed to channel " + name + " successfully");
    else
      LogWarning("realtime", "Subscribed to channel " + name + " error " + error.ToText());
    if (answered) answered(error.IsNothing());
  });
  channel->OnMessage([this, &queue](const std::string&, const Value& data) { Enqueue(queue, data); });
}

std::string QvClient::GetPlayerPrivateChannel(int32_t player_id) const {
  return Format("player_{0}_{1}", _selected_server_id, player_id);
}

void QvClient::JoinPrivateChannel() {
  Join(_channel_private, GetPlayerPrivateChannel(OwnId()), _response_queue_player);
}

void QvClient::WorldChannel_Join() {
  Join(_channel_world, Format("world.{0}", _selected_server_id), _response_queue_world);
}

void QvClient::WorldRaidChannel_Join(bool join) {
  if (join)
    Join(_channel_world_raid, Format("worldraid.{0}", _selected_server_id), _response_queue_world);
  else if (_channel_world_raid)
    _channel_world_raid->Unsubscribe();
}

// Those meet in a field who entered it in the same hour of their day.
void QvClient::FieldChannel_Join(int32_t dungeon_id, int32_t stage_no) {
  const int64_t hour = engine().clock.LocalMilliseconds() / 3'600'000 % 24;
  Join(_channel_field, Format("field.{0}.{1}.{2}.{3}", _selected_server_id, dungeon_id, stage_no, hour),
       _response_queue_player, [this](bool may_listen) {
         if (may_listen) PlayerEvent_FieldJoin();
       });
}

void QvClient::FieldChannel_Leave() {
  if (!_channel_field) return;
  _channel_field->Unsubscribe(
      [](const std::string& name, const Value&, const Value&) { LogInfo("realtime", "Left channel " + name); });
}

bool QvClient::IsOwnRegionChannel(const std::string& name) const {
  return _channel_region && _channel_region->GetChannelName() == name;
}

// Until now the hero has answered questions as a member of the old channel, also after its leave, and has heard of who
// came there. So it says its leave once more, and forgets them.
void QvClient::RegionChannel_Join(const PlayerEvent::MapChannel& assigned) {
  _current_region_channel = std::make_shared<PlayerEvent::MapChannel>(assigned);
  if (!HeroOrNull()) return;
  const std::string name = Format("region.{0}.{1}.{2}", assigned.serverid(), assigned.id(), TheHero().region);
  if (!IsOwnRegionChannel(name)) {
    PlayerEvent_LeaveVillage();
    if (auto* place = SharedPlaceManager::Instance()) place->ClearVillagePlayers();
  }
  Join(_channel_region, name, _response_queue_player, [this](bool may_listen) {
    if (may_listen) PlayerEvent_RequestAllMonster();
  });
}

// The hero's guild, or that which it asks to join: there it hears that it has been taken in. 0 for none.
static int32_t GuildToListenTo(const DBGame_tb_player& hero) {
  if (hero.guild_info && hero.guild_info->guild) return hero.guild_info->guild->id;
  const int32_t asked = hero.guild_member ? hero.guild_member->guild_id : 0;
  return hero.IsWaitingApplyJoinGuild(asked) ? asked : 0;
}

void QvClient::JoinGuildChannel() {
  if (const int32_t guild_id = HeroOrNull() ? GuildToListenTo(TheHero()) : 0; guild_id > 0)
    Join(_channel_guild, Format("guild.{0}.{1}", _selected_server_id, guild_id), _response_queue_guild, [this](bool) {
      if (IsConnected() && std::exchange(_missed_news, false)) Events::ReloadGuild();  // also once he may not listen
    });
  else if (_channel_guild)
    _channel_guild->Unsubscribe();
}

// ---- Map channels ----

void QvClient::PlayerEvent_GetAllMapChannels() {
  _map_channels = nullptr;
  SendPlayerEvent(PacketEventEnum::ChannelGetAllVillage, Numbers({_selected_server_id}));
}

void QvClient::PlayerEvent_JoinMapCustomChannel(const std::string& custom) {
  if (!Player::Instance() || !HeroOrNull()) return LogError("realtime", "Player.Instance is null");
  PlayerEvent::MapChannel wanted;
  wanted.set_serverid(_selected_server_id);
  wanted.set_regionid(TheHero().region);
  wanted.set_language(TableManager::GetLanguageCode());
  wanted.set_custom(custom);
  // Who comes back from a stage, or on a new line, wants to be where his friends have left him.
  const auto& last = _current_region_channel;
  if (custom.empty() && last && last->serverid() == _selected_server_id) wanted.set_id(last->id());
  PlayerEvent_JoinMapChannelByChannel(wanted);
}

void QvClient::PlayerEvent_JoinMapChannelByChannel(const PlayerEvent::MapChannel& channel) {
  SendPlayerEvent(PacketEventEnum::ChannelJoin, channel);
}

void QvClient::PlayerEvent_JoinMapChannelsById(int32_t channel_id) {
  PlayerEvent::MapChannel wanted;
  wanted.set_id(channel_id);
  if (Player::Instance()) PlayerEvent_JoinMapChannelByChannel(wanted);
}

void QvClient::PlayerEvent_LeaveMapChannels() {
  SendPlayerEvent(PacketEventEnum::ChannelLeave, Numbers({_selected_server_id}));
}

// ---- Arrival ----

void QvClient::PlayerEvent_EnterVillage() {
  StopRoutines();  // an earlier arrival that still waits
  StartRoutine(COPlayerEvent_EnterVillage());
}

Task<> QvClient::COPlayerEvent_EnterVillage() {
  if (auto* place = SharedPlaceManager::Instance()) place->ClearVillagePlayers();
  if (auto* monsters = RegionMonsterManager::Instance()) monsters->Clear();
  co_await Until([this] { return _authStatus && HeroOrNull() && Player::Instance(); });

  JoinPrivateChannel();
  WorldChannel_Join();
  JoinGuildChannel();
  const auto last_assigned = _current_region_channel;
  PlayerEvent_JoinDefaultMapChannels();
  co_await Until([&] { return _current_region_channel != last_assigned && _channel_region; });
  GreetVillage();
  PlayerEvent_GetOldChat_ForVillage();
}

void QvClient::GreetVillage() {
  if (!_channel_region) return;
  if (SharedPlaceManager::Instance()) {
    PublishPlayerInfo(_channel_region->GetChannelName());
    _told_equipment.clear();  // it may have changed on the way
    PublishOn(_channel_region, PacketEventEnum::RetrievePlayerInVillage, Numbers({OwnId()}));
  }
  PlayerEvent_UpdateLocationForFriend();
  RetrieveFriendPlayerLocation();
}
