#include "game/realtime/Events.h"

#include "app/AppInitializer.h"
#include "app/scenes/SceneController.h"
#include "core/GameOption.h"
#include "core/Messages.h"
#include "data/tables/TableManager.h"
#include "game/dungeon/DungeonManager.h"
#include "game/hero/Player.h"
#include "game/monsters/RegionMonsterManager.h"
#include "game/realtime/FriendEvents.h"
#include "game/realtime/Payloads.h"
#include "game/realtime/QvClient.h"
#include "game/village/SharedPlaceManager.h"
#include "net/messages/Messages.h"
#include "ui/framework/UIManager.h"

namespace Events {
namespace {

using Code = PacketEventEnum;
using Handle = std::function<void(const std::string& payload)>;
using Handlers = std::map<Code, Handle>;
using ObserverSystem::Handler;
namespace Msg = ObserverSystem::Msg;

// ---- From a payload to a call ----

// Calls a function with the message that it takes.
template <class Message>
Handle Call(void (*handle)(const Message&)) {
  return [handle](const std::string& payload) {
    if (payload.empty()) return;
    if (const auto message = FromBytes<Message>(payload)) handle(*message);
  };
}

// The same for an operation of a manager; nothing in a scene that has none.
template <class Manager, class Result, class Message>
Handle Call(Result (Manager::*handle)(const Message&)) {
  return [handle](const std::string& payload) {
    if (payload.empty() || !Manager::Instance()) return;
    if (const auto message = FromBytes<Message>(payload)) (Manager::Instance()->*handle)(*message);
  };
}

// Spreads a list over the parameters of `handle`, if it is long enough.
template <class List, size_t count>
Handle Spread(auto handle) {
  return [handle](const std::string& payload) {
    const auto list = FromBytes<List>(payload);
    if (!list || static_cast<size_t>(list->values_size()) < count) return;
    [&]<size_t... i>(std::index_sequence<i...>) { handle(list->values(i)...); }
    (std::make_index_sequence<count>());
  };
}

template <class... Ints>
Handle WithNumbers(void (*handle)(Ints...)) {
  return Spread<PlayerEvent::IntValues, sizeof...(Ints)>(handle);
}

template <class Manager, class... Ints>
Handle WithNumbers(void (Manager::*handle)(Ints...)) {
  return Spread<PlayerEvent::IntValues, sizeof...(Ints)>([handle](Ints... numbers) {
    if (Manager::Instance()) (Manager::Instance()->*handle)(numbers...);
  });
}

template <class... Strings>
Handle WithTexts(void (*handle)(Strings...)) {
  return Spread<PlayerEvent::StringValues, sizeof...(Strings)>(handle);
}

bool Dispatch(const Handlers& handlers, const PlayerEvent::EventPacket& packet) {
  const auto handler = handlers.find(static_cast<Code>(packet.cmd()));
  if (handler == handlers.end()) return false;
  try {
    handler->second(packet.data());
  } catch (...) {
    engine::LogException("realtime");
  }
  return true;
}

// ---- Other heroes ----

void ParseEvent_RetrievePlayerInVillage(int32_t asker) {
  QvClient& client = *QvClient::Instance();
  if (OwnRecord() && asker != OwnId()) client.PublishPlayerInfo(client.GetPlayerPrivateChannel(asker));
}

void ParseEvent_RetrievePlayerInStage(const std::string& channel) { QvClient::Instance()->PublishPlayerInfo(channel); }

void ParseEvent_PlayerMove(const PlayerEvent::PlayerMove& move) {
  if (auto* place = SharedPlaceManager::Instance())
    place->MovePlayer(move, (QvClient::Instance()->Latency() + move.latency()) * 0.5f);
}

void ParseEvent_PlayerLeaveVillage(int32_t player_id) {
  if (!SharedPlaceManager::Instance()) return;
  SharedPlaceManager::Instance()->RemoveVillagePlayer(player_id);
  if (FindFriend(player_id)) RefreshFriendsPanel();
}

void ParseWorldEvent_PlayerLogout(int32_t player_id) {
  if (SharedPlaceManager::Instance()) ParseEvent_PlayerFriendDisconnect(player_id);
  ParseEvent_PlayerLeaveVillage(player_id);
}

// Signs this client out when its account or hero has logged in elsewhere.
void ParseWorldEvent_PlayerLogin(const PlayerEvent::Login& login) {
  if (!OwnRecord() || (login.account_id() != OwnRecord()->account_id && login.player_id() != OwnId())) return;
  if (GameOption::Instance().IsSameLoginToken(login.login_token())) return;
  UIManager::PopupMessageBox(TableManager::GetString(271 /* Logged in elsewhere */), EMessageBoxType::OK, [](bool) {
    AppInitializer::Instance().LogoutProcess();
    SceneController::LoadScene("Logo");
  });
}

// ---- Chat and notices ----

void ParseEvent_PlayerChat(const PlayerEvent::Chat& line) {
  if (auto* place = SharedPlaceManager::Instance()) place->InsertChat(line, false);
  if (auto* dungeon = DungeonManager::Instance()) dungeon->InsertChat(line, false);
}

void ParseEvent_PlayerOldChat(const PlayerEvent::OldChat& old) {
  if (auto* place = SharedPlaceManager::Instance())
    for (const PlayerEvent::Chat& line : old.chat()) place->InsertChat(line, true);
}

void ParseWorldEvent_GMNotice(const std::string& text) { Handler::Broadcast(Msg::OnNetwork_GMNotce(Shown(text, kLongestNotice))); }

void ParseWorldEvent_MegaPhone(const std::string& name, const std::string& level, const std::string& message) {
  Handler::Broadcast(Msg::OnNetwork_MegaPhone(Shown(name), Shown(level), Shown(message, kLongestNotice)));
}

void ParseWorldEvent_BoastItem(const PlayerEvent::BoastItem& boast) {
  Handler::Broadcast(Msg::OnNetwork_BoastItem(Shown(boast.type()), Shown(boast.player_name()), std::to_string(boast.player_level()),
                                              boast.item_id(), Shown(boast.data())));
}

void ParseWorldEvent_BoastItemReinforce(const PlayerEvent::BoastItemReinforce& boast) {
  Handler::Broadcast(Msg::OnNetwork_BoastItemReinforce(Shown(boast.type()), Shown(boast.player_name()),
                                                       std::to_string(boast.player_level()), boast.item_id(),
                                                       boast.item_reinforce(), Shown(boast.data())));
}

// ---- Channels, fields and the raid ----

void ParseEvent_Channel_GetAllVillage(const PlayerEvent::MapChannels& list) {
  QvClient::Instance()->_map_channels = std::make_shared<PlayerEvent::MapChannels>(list);
}

void ParseEvent_MonsterRequestGetAll(const PlayerEvent::Monsters& list) {
  if (auto* monsters = RegionMonsterManager::Instance())
    for (const PlayerEvent::Monster& monster : list.monsters()) monsters->Spawn(monster);
}

void ParseEvent_MonsterClear(const std::string& /*no payload*/) {
  if (auto* monsters = RegionMonsterManager::Instance()) monsters->Clear();
}

void ParseEvent_EntityDamaged(const PlayerEvent::HitResult& hit) {
  RegionMonsterManager* monsters = RegionMonsterManager::Instance();
  if (!monsters) return;
  const auto target = static_cast<EEntityType>(hit.target_type());
  const bool is_own = Player::Instance() && Player::Instance()->pUniqueKey() == hit.target_id();
  if (target == EEntityType::Player && !is_own) monsters->AttackToNetPlayer(hit);
  if (target == EEntityType::NetMonster) monsters->Damaged(hit);
}

template <Msg::OnNetwork_FieldRecord::NoticeType type>
void ParseEvent_PlayerFieldRecord(const PlayerEvent::FieldRecord& record) {
  Handler::Broadcast(Msg::OnNetwork_FieldRecord(type, record.player_id(), record.round(), Shown(record.player_name()),
                                                record.player_level()));
}

void ParseEvent_PlayerFieldLeave(int32_t player_id) {
  Handler::Broadcast(Msg::OnNetwork_FieldRecord(Msg::OnNetwork_FieldRecord::Leave, player_id));
}

void ParseWorldEvent_RecordRaid(const PlayerEvent::RaidRecord& record) {
  Handler::Broadcast(Msg::OnNetwork_WorldRaidRecord(Shown(record.name()), record.level(), record.damage()));
}

}  // namespace

void ParseData(const PlayerEvent::EventPacket& packet) {
  static const Handlers handlers{
      {Code::RetrievePlayerInVillage, WithNumbers(ParseEvent_RetrievePlayerInVillage)},
      {Code::RetrievePlayerInStage, WithTexts(ParseEvent_RetrievePlayerInStage)},
      {Code::RetrieveFriendPlayerLocation, WithNumbers(ParseEvent_RetrieveFriendPlayerLocation)},
      {Code::PlayerChat, Call(ParseEvent_PlayerChat)},
      {Code::PlayerPrivateChat, Call(ParseEvent_PlayerChat)},
      {Code::PlayerOldChat, Call(ParseEvent_PlayerOldChat)},
      {Code::PlayerMove, Call(ParseEvent_PlayerMove)},
      {Code::PlayerEmoji, WithNumbers(&SharedPlaceManager::ShowPlayerEmoji)},
      {Code::PlayerEnterVillage, Call(&SharedPlaceManager::AddVillagePlayer)},
      {Code::PlayerLeaveVillage, WithNumbers(ParseEvent_PlayerLeaveVillage)},
      {Code::PlayerSkillChanged, Call(&SharedPlaceManager::UpdatePlayerSkills)},
      {Code::PlayerDecoChanged, Call(&SharedPlaceManager::UpdatePlayerDeco)},
      {Code::PlayerEquipmentChanged, Call(&SharedPlaceManager::UpdatePlayerEquip)},
      {Code::PlayerPerkChanged, Call(&SharedPlaceManager::UpdatePlayerPerk)},
      {Code::PlayerPerkChangedOne, Call(&SharedPlaceManager::UpdatePlayerPerkOne)},
      {Code::PlayerSkinChanged, WithNumbers(&SharedPlaceManager::UpdatePlayerSkin)},
      {Code::PlayerStatusChanged, Call(&SharedPlaceManager::UpdatePlayerStatus)},
      {Code::PlayerOptionsChanged, Call(&SharedPlaceManager::UpdatePlayerOptions)},
      {Code::PlayerRoomIdChanged, WithNumbers(&SharedPlaceManager::UpdatePlayerRoom)},
      {Code::PlayerPetChanged, WithNumbers(&SharedPlaceManager::UpdatePlayerPet)},
      {Code::PlayerGuildChanged, Call(&SharedPlaceManager::UpdatePlayerGuild)},
      {Code::PlayerFriendConnect, WithNumbers(ParseEvent_PlayerFriendConnect)},
      {Code::PlayerFriendDisonnect, WithNumbers(ParseEvent_PlayerFriendDisconnect)},
      {Code::PlayerRequestFriend, WithTexts(ParseEvent_PlayerRequestFriend)},
      {Code::PlayerAcceptFriend, Call(ParseEvent_PlayerAcceptFriend)},
      {Code::PlayerRemoveFriend, WithNumbers(ParseEvent_PlayerRemoveFriend)},
      {Code::PlayerEnteredDungeon, WithNumbers(ParseEvent_PlayerEnteredDungeon)},
      {Code::PlayerUpdateLocation, Call(ParseEvent_PlayerUpdateLocation)},
      {Code::EntityDamaged, Call(ParseEvent_EntityDamaged)},
      {Code::PlayerFieldJoin, Call(ParseEvent_PlayerFieldRecord<Msg::OnNetwork_FieldRecord::Join>)},
      {Code::PlayerFieldRecord, Call(ParseEvent_PlayerFieldRecord<Msg::OnNetwork_FieldRecord::Update>)},
      {Code::PlayerFieldLeave, WithNumbers(ParseEvent_PlayerFieldLeave)},
      {Code::ChannelGetAllVillage, Call(ParseEvent_Channel_GetAllVillage)},
      {Code::ChannelJoin, Call(&QvClient::RegionChannel_Join)},
      {Code::MonsterRequestGetAll, Call(ParseEvent_MonsterRequestGetAll)},
      {Code::MonsterClear, ParseEvent_MonsterClear},
      {Code::MonsterMove, Call(&RegionMonsterManager::Move)},
      {Code::MonsterSkill, Call(&RegionMonsterManager::Skill)},
      {Code::MonsterAttack, Call(&RegionMonsterManager::AttackToPlayer)},
      {Code::MonsterDead, WithNumbers(&RegionMonsterManager::Killed)},
      {Code::MonsterRegen, Call(&RegionMonsterManager::Spawn)},
  };
  if (!Dispatch(handlers, packet))
    engine::LogInfo("realtime", engine::Format("ParseData Missing CMD = {0}", packet.cmd()));
}

void ParseWorldData(const PlayerEvent::EventPacket& packet) {
  static const Handlers handlers{
      {Code::WorldGMNotice, WithTexts(ParseWorldEvent_GMNotice)},
      {Code::WorldMegaPhone, WithTexts(ParseWorldEvent_MegaPhone)},
      {Code::WorldBoastItem, Call(ParseWorldEvent_BoastItem)},
      {Code::WorldBoastItemReinforce, Call(ParseWorldEvent_BoastItemReinforce)},
      {Code::WorldRecordRaid, Call(ParseWorldEvent_RecordRaid)},
      {Code::PlayerLogin, Call(ParseWorldEvent_PlayerLogin)},
      {Code::PlayerLogout, WithNumbers(ParseWorldEvent_PlayerLogout)},
  };
  Dispatch(handlers, packet);
}

void ParseGuildData(const PlayerEvent::EventPacket& packet) {
  static const Handlers handlers{
      {Code::WorldGuildJoin, WithNumbers(ParseEvent_GuildJoin)},
      {Code::WorldGuildLeave, WithNumbers(ParseEvent_GuildLeave)},
      {Code::WorldGuildCommand, Call(ParseEvent_GuildCommand)},
  };
  Dispatch(handlers, packet);
}

}  // namespace Events
