/*
 * Turns packets of the realtime connection into calls. Each of the three entry points at the end
 * owns a table from command to handler, and Dispatch looks the packet up in it. The adapters at
 * the top build these handlers: they decode the payload into a message or a list of numbers or
 * texts, and call a plain function or an operation of a manager with it. The functions between
 * them pass the result to the managers of the current scene, or broadcast it for the panels. A
 * manager is looked up when a packet arrives, as many scenes lack one.
 */
#include "game/realtime/Events.h"

#include "app/AppInitializer.h"
#include "app/scenes/SceneController.h"
#include "core/GameOption.h"
#include "core/Messages.h"
#include "data/PlayedHero.h"
#include "data/tables/TableManager.h"
#include "game/dungeon/DungeonManager.h"
#include "game/hero/Player.h"
#include "game/monsters/RegionMonsterManager.h"
#include "game/realtime/FriendEvents.h"
#include "game/realtime/Payloads.h"
#include "game/realtime/QvClient.h"
#include "game/village/RegionManager.h"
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
    // An empty payload, or one that FromBytes can't read, drops the packet silently, so a handler
    // always gets a message that has been read.
    if (payload.empty()) return;
    if (const auto message = FromBytes<Message>(payload)) handle(*message);
  };
}

// The same for an operation of a manager; nothing in a scene that has none.
template <class Manager, class Result, class Message>
Handle Call(Result (Manager::*handle)(const Message&)) {
  return [handle](const std::string& payload) {
    // The instance is looked up for every packet and not when the handler is made: the tables are
    // static and outlive the managers of a scene.
    if (payload.empty() || !Manager::Instance()) return;
    if (const auto message = FromBytes<Message>(payload)) (Manager::Instance()->*handle)(*message);
  };
}

// Spreads a list over the parameters of `handle`, if it is long enough.
template <class List, size_t count>
Handle Spread(auto handle) {
  return [handle](const std::string& payload) {
    const auto list = FromBytes<List>(payload);
    // A list that is too short is dropped whole, while surplus values are ignored. WorldMegaPhone
    // needs three texts: two do nothing, and of four the first three are used.
    if (!list || static_cast<size_t>(list->values_size()) < count) return;
    // The index sequence numbers the parameters at compile time. For a count of 3 this becomes a
    // call with values 0, 1 and 2.
    [&]<size_t... i>(std::index_sequence<i...>) { handle(list->values(i)...); }
    (std::make_index_sequence<count>());
  };
}

// The parameters of the function decide how many numbers a packet must bring. Whoever adds one
// makes the handler deaf to senders of the shorter list.
template <class... Ints>
Handle WithNumbers(void (*handle)(Ints...)) {
  return Spread<PlayerEvent::IntValues, sizeof...(Ints)>(handle);
}

template <class Manager, class... Ints>
Handle WithNumbers(void (Manager::*handle)(Ints...)) {
  // The manager is tested inside the lambda, so after the list has been read and found long
  // enough.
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
  // False means only that the table has no such command; a handler that fails still counts as
  // found.
  if (handler == handlers.end()) return false;
  // An exception ends here in the log, so one packet that can't be handled does not keep later
  // ones from being read.
  try {
    handler->second(packet.data());
  } catch (...) {
    engine::LogException("realtime");
  }
  return true;
}

// ---- Other heroes ----

void ParseEvent_RetrievePlayerInVillage(int32_t asker) {
  // The hero's own question is left unanswered, and without a hero there is nobody to describe.
  if (HeroOrNull() && asker != OwnId()) QvClient::Instance()->DescribeTo(asker);
}

void ParseEvent_RetrievePlayerInStage(const std::string& channel) { QvClient::Instance()->PublishPlayerInfo(channel); }

// A player who is asked in private answers from whichever village he is in. His leave would not be heard on another
// channel, and his avatar would stay for ever.
void ParseEvent_PlayerEnterVillage(const PlayerEvent::PlayerInfo& info) {
  SharedPlaceManager* place = SharedPlaceManager::Instance();
  if (place && QvClient::Instance()->IsOwnRegionChannel(info.channel())) place->AddVillagePlayer(info);
}

void ParseEvent_PlayerMove(const PlayerEvent::PlayerMove& move) {
  // The delay handed on is the mean of both latencies: with 80 here and 120 in the packet,
  // MovePlayer gets 100.
  if (auto* place = SharedPlaceManager::Instance())
    place->MovePlayer(move, (QvClient::Instance()->Latency() + move.latency()) * 0.5f);
}

void ParseEvent_PlayerLeaveVillage(int32_t player_id) {
  if (!SharedPlaceManager::Instance()) return;
  SharedPlaceManager::Instance()->RemoveVillagePlayer(player_id);
  // The panel is refreshed only if the one who left is a friend; other players don't concern it.
  if (FindFriend(player_id)) RefreshFriendsPanel();
}

void ParseWorldEvent_PlayerLogout(int32_t player_id) {
  // The friend's disconnect goes first, because the leave step below ends with a refresh of the
  // friends panel.
  if (SharedPlaceManager::Instance()) ParseEvent_PlayerFriendDisconnect(player_id);
  ParseEvent_PlayerLeaveVillage(player_id);
}

// These go straight to the manager of the place.
constexpr auto ParseEvent_PlayerEmoji = &SharedPlaceManager::ShowPlayerEmoji;
// These name member functions, so the table below picks the adapter overloads that look for the
// manager first. Whether Call or WithNumbers fits depends on the parameters: a message, or plain
// integers.
constexpr auto ParseEvent_PlayerSkillChanged = &SharedPlaceManager::UpdatePlayerSkills;
constexpr auto ParseEvent_PlayerDecoChanged = &SharedPlaceManager::UpdatePlayerDeco;
constexpr auto ParseEvent_PlayerEquipmentChanged = &SharedPlaceManager::UpdatePlayerEquip;
constexpr auto ParseEvent_PlayerPerkChanged = &SharedPlaceManager::UpdatePlayerPerk;
constexpr auto ParseEvent_PlayerSkinChangedOne = &SharedPlaceManager::UpdatePlayerPerkOne;  // a perk, for all its name
constexpr auto ParseEvent_PlayerSkinChanged = &SharedPlaceManager::UpdatePlayerSkin;
constexpr auto ParseEvent_PlayerStatusChanged = &SharedPlaceManager::UpdatePlayerStatus;
constexpr auto ParseEvent_PlayerOptionsChanged = &SharedPlaceManager::UpdatePlayerOptions;
constexpr auto ParseEvent_PlayerRoomIdChanged = &SharedPlaceManager::UpdatePlayerRoom;
constexpr auto ParseEvent_PlayerPetChanged = &SharedPlaceManager::UpdatePlayerPet;
constexpr auto ParseEvent_PlayerGuildChanged = &SharedPlaceManager::UpdatePlayerGuild;

// Signs this client out when its account or hero has logged in elsewhere.
void ParseWorldEvent_PlayerLogin(const PlayerEvent::Login& login) {
  // Logins of strangers arrive here too. The same account is enough, even with another hero, and
  // so is the same hero.
  if (!HeroOrNull() || (login.account_id() != TheHero().account_id && login.player_id() != OwnId())) return;
  // An equal token means that the login announced is this client's own, which must not sign itself
  // out.
  if (GameOption::Instance().IsSameLoginToken(login.login_token())) return;
  // Signing out waits until the box is closed, and its answer makes no difference. The logout
  // comes before the first scene is loaded again.
  UIManager::PopupMessageBox(TableManager::GetString(271 /* Logged in elsewhere */), EMessageBoxType::OK, [](bool) {
    AppInitializer::Instance().LogoutProcess();
    SceneController::LoadScene("Logo");
  });
}

// ---- Chat and notices ----

// What is said before the village stands comes with its old chat.
void ParseEvent_PlayerChat(const PlayerEvent::Chat& line) {
  const RegionManager* village = RegionManager::Instance();
  // Only a village that is still being built drops the line. Where there is no village at all, as
  // in a dungeon, the chat goes on to whichever managers exist.
  if (village && village->GetState() < ERegionState::Play) return;
  if (auto* place = SharedPlaceManager::Instance()) place->InsertChat(line, false);
  if (auto* dungeon = DungeonManager::Instance()) dungeon->InsertChat(line, false);
}

void ParseEvent_PlayerOldChat(const PlayerEvent::OldChat& old) {
  if (auto* place = SharedPlaceManager::Instance()) place->InsertOldChat(old);
}

void ParseWorldEvent_GMNotice(const std::string& text) {
  Handler::Broadcast(Msg::OnNetwork_GMNotce(Shown(text, kLongestNotice)));
}

// The level comes as a text like the other two, since one list carries all three. The boasts below
// bring it as a number and turn it into text themselves.
void ParseWorldEvent_MegaPhone(const std::string& name, const std::string& level, const std::string& message) {
  Handler::Broadcast(Msg::OnNetwork_MegaPhone(Shown(name), Shown(level), Shown(message, kLongestNotice)));
}

void ParseWorldEvent_BoastItem(const PlayerEvent::BoastItem& boast) {
  Handler::Broadcast(Msg::OnNetwork_BoastItem(Shown(boast.type()), Shown(boast.player_name()),
                                              std::to_string(boast.player_level()), boast.item_id(),
                                              Shown(boast.data())));
}

void ParseWorldEvent_BoastItemReinforce(const PlayerEvent::BoastItemReinforce& boast) {
  Handler::Broadcast(Msg::OnNetwork_BoastItemReinforce(Shown(boast.type()), Shown(boast.player_name()),
                                                       std::to_string(boast.player_level()), boast.item_id(),
                                                       boast.item_reinforce(), Shown(boast.data())));
}

// ---- Channels, fields and the raid ----

void ParseEvent_Channel_GetAllVillage(const PlayerEvent::MapChannels& list) {
  // The list is replaced and not changed in place, so whoever still holds the old pointer keeps a
  // complete list.
  QvClient::Instance()->_map_channels = std::make_shared<PlayerEvent::MapChannels>(list);
}

constexpr auto ParseEvent_Channel_Join = &QvClient::RegionChannel_Join;

void ParseEvent_MonsterRequestGetAll(const PlayerEvent::Monsters& list) {
  // The list is added to what already stands there, as nothing is cleared first; clearing has a
  // command of its own.
  if (auto* monsters = RegionMonsterManager::Instance())
    for (const PlayerEvent::Monster& monster : list.monsters()) monsters->Spawn(monster);
}

// Takes the raw payload so that it fits the table without an adapter. Call would drop the packet,
// since an empty payload does not reach its handler.
void ParseEvent_MonsterClear(const std::string& /*no payload*/) {
  if (auto* monsters = RegionMonsterManager::Instance()) monsters->Clear();
}

constexpr auto ParseEvent_MonsterMove = &RegionMonsterManager::Move;
constexpr auto ParseEvent_MonsterSkill = &RegionMonsterManager::Skill;
constexpr auto ParseEvent_MonsterAttack = &RegionMonsterManager::AttackToPlayer;
constexpr auto ParseEvent_MonsterDead = &RegionMonsterManager::Killed;
constexpr auto ParseEvent_MonsterRegen = &RegionMonsterManager::Spawn;

void ParseEvent_EntityDamaged(const PlayerEvent::HitResult& hit) {
  RegionMonsterManager* monsters = RegionMonsterManager::Instance();
  if (!monsters) return;
  const auto target = static_cast<EEntityType>(hit.target_type());
  // Without a Player in the scene no hit counts as the hero's own.
  const bool is_own = Player::Instance() && Player::Instance()->pUniqueKey() == hit.target_id();
  // Hits on the own hero are passed over here, and only those on other players are shown. A hit on
  // a net monster goes to Damaged, and targets of any other type are ignored.
  if (target == EEntityType::Player && !is_own) monsters->AttackToNetPlayer(hit);
  if (target == EEntityType::NetMonster) monsters->Damaged(hit);
}

// Joining and updating differ only in the notice type, so both come through here. Leaving carries
// just the player's number and is broadcast on its own.
void TellFieldRecord(Msg::OnNetwork_FieldRecord::NoticeType type, const PlayerEvent::FieldRecord& record) {
  Handler::Broadcast(Msg::OnNetwork_FieldRecord(type, record.player_id(), record.round(), Shown(record.player_name()),
                                                record.player_level()));
}

void ParseEvent_PlayerFieldJoin(const PlayerEvent::FieldRecord& record) {
  TellFieldRecord(Msg::OnNetwork_FieldRecord::Join, record);
}

void ParseEvent_PlayerFieldRecord(const PlayerEvent::FieldRecord& record) {
  TellFieldRecord(Msg::OnNetwork_FieldRecord::Update, record);
}

void ParseEvent_PlayerFieldLeave(int32_t player_id) {
  Handler::Broadcast(Msg::OnNetwork_FieldRecord(Msg::OnNetwork_FieldRecord::Leave, player_id));
}

void ParseWorldEvent_RecordRaid(const PlayerEvent::RaidRecord& record) {
  Handler::Broadcast(Msg::OnNetwork_WorldRaidRecord(Shown(record.name()), record.level(), record.damage()));
}

}  // namespace

void ParseData(const PlayerEvent::EventPacket& packet) {
  // Built with the first packet and kept from then on; the entries hold functions and no manager,
  // so they stay valid when the scene changes. Private and public chat share a handler. A new
  // command needs an entry here with the adapter that suits its payload, or it ends up in the log
  // below.
  static const Handlers handlers{
      {Code::RetrievePlayerInVillage, WithNumbers(ParseEvent_RetrievePlayerInVillage)},
      {Code::RetrievePlayerInStage, WithTexts(ParseEvent_RetrievePlayerInStage)},
      {Code::RetrieveFriendPlayerLocation, WithNumbers(ParseEvent_RetrieveFriendPlayerLocation)},
      {Code::PlayerChat, Call(ParseEvent_PlayerChat)},
      {Code::PlayerPrivateChat, Call(ParseEvent_PlayerChat)},
      {Code::PlayerOldChat, Call(ParseEvent_PlayerOldChat)},
      {Code::PlayerMove, Call(ParseEvent_PlayerMove)},
      {Code::PlayerEmoji, WithNumbers(ParseEvent_PlayerEmoji)},
      {Code::PlayerEnterVillage, Call(ParseEvent_PlayerEnterVillage)},
      {Code::PlayerLeaveVillage, WithNumbers(ParseEvent_PlayerLeaveVillage)},
      {Code::PlayerSkillChanged, Call(ParseEvent_PlayerSkillChanged)},
      {Code::PlayerDecoChanged, Call(ParseEvent_PlayerDecoChanged)},
      {Code::PlayerEquipmentChanged, Call(ParseEvent_PlayerEquipmentChanged)},
      {Code::PlayerPerkChanged, Call(ParseEvent_PlayerPerkChanged)},
      {Code::PlayerPerkChangedOne, Call(ParseEvent_PlayerSkinChangedOne)},
      {Code::PlayerSkinChanged, WithNumbers(ParseEvent_PlayerSkinChanged)},
      {Code::PlayerStatusChanged, Call(ParseEvent_PlayerStatusChanged)},
      {Code::PlayerOptionsChanged, Call(ParseEvent_PlayerOptionsChanged)},
      {Code::PlayerRoomIdChanged, WithNumbers(ParseEvent_PlayerRoomIdChanged)},
      {Code::PlayerPetChanged, WithNumbers(ParseEvent_PlayerPetChanged)},
      {Code::PlayerGuildChanged, Call(ParseEvent_PlayerGuildChanged)},
      {Code::PlayerFriendConnect, WithNumbers(ParseEvent_PlayerFriendConnect)},
      {Code::PlayerFriendDisonnect, WithNumbers(ParseEvent_PlayerFriendDisconnect)},
      {Code::PlayerRequestFriend, WithTexts(ParseEvent_PlayerRequestFriend)},
      {Code::PlayerAcceptFriend, Call(ParseEvent_PlayerAcceptFriend)},
      {Code::PlayerRemoveFriend, WithNumbers(ParseEvent_PlayerRemoveFriend)},
      {Code::PlayerEnteredDungeon, WithNumbers(ParseEvent_PlayerEnteredDungeon)},
      {Code::PlayerUpdateLocation, Call(ParseEvent_PlayerUpdateLocation)},
      {Code::EntityDamaged, Call(ParseEvent_EntityDamaged)},
      {Code::PlayerFieldJoin, Call(ParseEvent_PlayerFieldJoin)},
      {Code::PlayerFieldRecord, Call(ParseEvent_PlayerFieldRecord)},
      {Code::PlayerFieldLeave, WithNumbers(ParseEvent_PlayerFieldLeave)},
      {Code::ChannelGetAllVillage, Call(ParseEvent_Channel_GetAllVillage)},
      {Code::ChannelJoin, Call(ParseEvent_Channel_Join)},
      {Code::MonsterRequestGetAll, Call(ParseEvent_MonsterRequestGetAll)},
      {Code::MonsterClear, ParseEvent_MonsterClear},
      {Code::MonsterMove, Call(ParseEvent_MonsterMove)},
      {Code::MonsterSkill, Call(ParseEvent_MonsterSkill)},
      {Code::MonsterAttack, Call(ParseEvent_MonsterAttack)},
      {Code::MonsterDead, WithNumbers(ParseEvent_MonsterDead)},
      {Code::MonsterRegen, Call(ParseEvent_MonsterRegen)},
  };
  // Only this entry point reports a command that it does not know; the other two pass over it.
  if (!Dispatch(handlers, packet))
    engine::LogInfo("realtime", "ParseData Missing CMD = " + std::to_string(packet.cmd()));
}

void ParseWorldData(const PlayerEvent::EventPacket& packet) {
  // Logins and logouts are handled in this table and not in the one above, so ParseData would log
  // them as missing.
  static const Handlers handlers{
      {Code::WorldGMNotice, WithTexts(ParseWorldEvent_GMNotice)},
      {Code::WorldMegaPhone, WithTexts(ParseWorldEvent_MegaPhone)},
      {Code::WorldBoastItem, Call(ParseWorldEvent_BoastItem)},
      {Code::WorldBoastItemReinforce, Call(ParseWorldEvent_BoastItemReinforce)},
      {Code::WorldRecordRaid, Call(ParseWorldEvent_RecordRaid)},
      {Code::PlayerLogin, Call(ParseWorldEvent_PlayerLogin)},
      {Code::PlayerLogout, WithNumbers(ParseWorldEvent_PlayerLogout)},
  };
  // The result is dropped on purpose of the flow here: a command outside the table has no effect
  // and leaves no trace in the log.
  Dispatch(handlers, packet);
}

void ParseGuildData(const PlayerEvent::EventPacket& packet) {
  // The guild commands have a table to themselves, so the same code arriving through another entry
  // point finds no handler.
  static const Handlers handlers{
      {Code::WorldGuildJoin, WithNumbers(ParseEvent_GuildJoin)},
      {Code::WorldGuildLeave, WithNumbers(ParseEvent_GuildLeave)},
      {Code::WorldGuildCommand, Call(ParseEvent_GuildCommand)},
  };
  Dispatch(handlers, packet);
}

}  // namespace Events
