#include "game/realtime/FriendEvents.h"

#include "core/Handler.h"
#include "core/Messages.h"
#include "data/PlayedHero.h"
#include "data/tables/TableManager.h"
#include "engine/core/Engine.h"
#include "engine/value/Unicode.h"
#include "game/commands/social/FriendCommands.h"
#include "game/commands/social/GuildCommands.h"
#include "game/realtime/Payloads.h"
#include "game/realtime/QvClient.h"
#include "game/village/SCNetPlayer.h"
#include "game/village/SCNetPlayerManager.h"
#include "records/Guild.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/hud/UIPanel_Log.h"
#include "ui/social/friends/UIPanel_Friends.h"
#include "ui/social/guild/Panel_Guild.h"

namespace Events {

using ObserverSystem::Handler;
namespace Msg = ObserverSystem::Msg;

static constexpr int32_t kApplicantGrade = 0;

// None while it is hidden: it loads everything when it is opened.
template <class Panel>
static Panel* ShownPanel(EUIPanelType type) {
  const UIManager* panels = UIManager::Instance();
  return panels && panels->IsShowingPanel(type) ? dynamic_cast<Panel*>(panels->GetShowingPanel(type)) : nullptr;
}

// ---- Friends ----

std::shared_ptr<DBGame_tb_player_friend> FindFriend(int32_t player_id) {
  return HeroOrNull() ? TheHero().friends.Find(player_id) : nullptr;
}

void RefreshFriendsPanel() {
  if (auto* panel = ShownPanel<UIPanel_Friends>(EUIPanelType::Panel_PlayerFriend)) panel->Refresh(true);
}

static void ResetNamePlate(int32_t player_id) {
  const SCNetPlayerManager* avatars = SCNetPlayerManager::Instance();
  if (SCNetPlayer* avatar = avatars ? avatars->GetPlayer(player_id) : nullptr) avatar->ChangeNameColorToNothing();
}

static void AnnounceFriend(int32_t text, const std::string& name) {
  UIPanel_Log::WriteFriendChat(TableManager::GetString(text, Shown(name)));
  Handler::Broadcast(Msg::OnHUDNotice(Msg::OnHUDNotice::Setting, true));
  Handler::Broadcast(Msg::OnHUDNotice(Msg::OnHUDNotice::Friends, true));
}

// False when all of it was known.
static bool TakeLocation(DBGame_tb_player_friend& record, const PlayerEvent::PlayerLocaiton& location) {
  const auto known = [&] { return std::tuple(record.is_online, record.channel, record.region_id, record.room_id); };
  const auto before = known();
  record.is_online = true;
  record.channel = engine::CutText(location.channel(), 0, kLongestName);
  record.region_id = location.region_id();
  record.room_id = location.room_id();
  return known() != before;
}

void ParseEvent_RetrieveFriendPlayerLocation(int32_t asker) { QvClient::Instance()->LocateFor(asker); }

void ParseEvent_PlayerFriendConnect(int32_t player_id) {
  const auto record = FindFriend(player_id);
  if (!record) return;
  record->is_online = true;
  UIPanel_Log::WriteFriendChat(TableManager::GetString(268 /* {0} has come */, Shown(record->friend_name)));
}

void ParseEvent_PlayerFriendDisconnect(int32_t player_id) {
  if (const auto record = FindFriend(player_id)) record->is_online = false;
}

void ParseEvent_PlayerRequestFriend(const std::string& asker_name) {
  AnnounceFriend(269 /* {0} asks to be your friend */, asker_name);
  RefreshFriendsPanel();
}

void ParseEvent_PlayerAcceptFriend(const PlayerEvent::PlayerLocaiton& location) {
  if (const auto record = FindFriend(location.player_id())) return void(TakeLocation(*record, location));
  const std::string name(engine::CutText(location.player_name(), 0, kLongestName));
  TakeLocation(*WebClientController::Friend_Add(location.player_id(), name), location);
  RefreshFriendsPanel();
  ResetNamePlate(location.player_id());
  AnnounceFriend(270 /* {0} is your friend now */, location.player_name());
}

void ParseEvent_PlayerRemoveFriend(int32_t player_id) {
  if (!FindFriend(player_id)) return;
  ResetNamePlate(player_id);
  TheHero().friends.Remove(player_id);
  RefreshFriendsPanel();
}

void ParseEvent_PlayerEnteredDungeon(int32_t player_id, int32_t dungeon_id) {
  const auto record = FindFriend(player_id);
  if (!record) return;
  record->region_id = dungeon_id;
  record->room_id = 0;
}

void ParseEvent_PlayerUpdateLocation(const PlayerEvent::PlayerLocaiton& location) {
  const auto record = FindFriend(location.player_id());
  if (!record) return;
  const std::string name(engine::CutText(location.player_name(), 0, kLongestName));
  const bool is_renamed = std::exchange(record->friend_name, name) != name;
  const PlayerEvent::Vector3& at = location.position();
  if (std::isfinite(at.x() + at.y() + at.z())) record->position = {at.x(), at.y(), at.z()};
  if (TakeLocation(*record, location) || is_renamed) RefreshFriendsPanel();
}

// ---- The guild ----

static void RefreshGuildPanel(bool then_hide = false) {
  auto* window = ShownPanel<Panel_Guild>(EUIPanelType::Panel_Guild);
  if (!window) return;
  window->Refresh();
  if (then_hide) window->Hide();
}

static bool IsOwnGuild(int32_t guild_id) {
  const auto info = HeroOrNull() ? TheHero().guild_info : nullptr;
  return info && info->guild && info->guild->id == guild_id;
}

static std::shared_ptr<DBGame_tb_guild_member> FindMember(const DBGame_GuildInfo& guild, int32_t player_id) {
  const auto member = std::ranges::find(guild.members, player_id, &DBGame_tb_guild_member::player_id);
  return member == guild.members.end() ? nullptr : *member;
}

// Makes it the hero's guild, and tells everybody; none: it has left.
static void ChangeGuild(const std::shared_ptr<DBGame_GuildInfo>& info) {
  TheHero().guild_info = info;
  QvClient* realtime = QvClient::Instance();
  if (!info && realtime) realtime->JoinGuildChannel();
  RefreshGuildPanel(!info);
  Handler::Broadcast(Msg::OnPlayerGuildChanged(info));
  if (realtime) realtime->PlayerEvent_ChangeGuildName(OwnId(), info && info->guild ? info->guild->guild_name : "");
}

// The guild that the hero has had or asked until now, although the server knows of none.
static int32_t LostGuild() {
  const DBGame_tb_player& hero = TheHero();
  return hero.HasMyGuild() ? hero.guild_info->guild->id : hero.guild_member ? hero.guild_member->guild_id : 0;
}

static void TakeGuildWithNewcomers(std::shared_ptr<DBGame_GuildInfo> info, const std::set<int32_t>& newcomers) {
  if (!info->member_me) return ParseEvent_GuildLeave(LostGuild(), OwnId(), true);  // while nobody could tell him
  if (info->member_me->grade == kApplicantGrade) return;                           // the hero is still waiting
  TheHero().UnsetRequestJoinAGuild();
  ChangeGuild(info);
  for (const int32_t id : newcomers) {
    const auto member = FindMember(*info, id);
    if (id == OwnId() || !member || member->grade == kApplicantGrade) continue;
    Tell(256003 /* {0} {1} has joined the guild */, member->player_level, Shown(member->player_name));
  }
}

namespace {
// Who has joined the guild since it was last asked for.
struct GuildNewcomers {
  std::set<int32_t> ids;
  bool is_guild_asked_for = false;
};
}  // namespace

// However many join, one question is on its way at a time: those who come meanwhile wait for the next.
static void AskForGuildWithNewcomers() {
  auto& newcomers = engine::Engine::Current().Get<GuildNewcomers>();
  if (newcomers.ids.empty() || std::exchange(newcomers.is_guild_asked_for, true)) return;
  const auto take = [&newcomers, asked = std::exchange(newcomers.ids, {}),
                     asker = OwnId()](std::shared_ptr<DBGame_GuildInfo> info) {
    newcomers.is_guild_asked_for = false;
    if (info && OwnId() == asker) TakeGuildWithNewcomers(std::move(info), asked);
    AskForGuildWithNewcomers();
  };
  WebClientController::GuildInfo_Get(OwnId(), take, false);
}

void ParseEvent_GuildJoin(int32_t /*guild_id*/, int32_t player_id) {
  if (!HeroOrNull()) return;
  engine::Engine::Current().Get<GuildNewcomers>().ids.insert(player_id);
  AskForGuildWithNewcomers();
}

void ReloadGuild() { ParseEvent_GuildJoin(0, OwnId()); }  // with the hero's own id nobody is announced

// The hero may ask again, this guild or another.
static void TakeRefusedRequest() {
  TheHero().UnsetRequestJoinAGuild();
  QvClient::Instance()->JoinGuildChannel();
  Tell(245903 /* The guild has turned down your request. */);
  RefreshGuildPanel();
}

void ParseEvent_GuildLeave(int32_t guild_id, int32_t player_id, int32_t is_kicked) {
  if (HeroOrNull() && player_id == OwnId()) {
    if (TheHero().IsWaitingApplyJoinGuild(guild_id)) return TakeRefusedRequest();
    if (!IsOwnGuild(guild_id)) return;  // what still comes of an earlier guild is old news
    ChangeGuild(nullptr);
    if (is_kicked == 1) TellInBox(245906 /* You have been sent away from your guild. */);
    return;
  }
  if (!IsOwnGuild(guild_id)) return;
  ReloadGuild();  // it has news, and perhaps another master
  DBGame_GuildInfo& info = *TheHero().guild_info;
  const auto member = FindMember(info, player_id);
  if (!member) return;
  if (member->grade == kApplicantGrade) {  // never was one of them
    std::erase(info.members, member);
    return RefreshGuildPanel();
  }
  const int32_t text = is_kicked == 1 ? 2338 /* {0} was sent away */ : 2339 /* {0} has left */;
  Tell(text, Shown(member->player_name));
  if (info.guild->guild_member_count > 0) --info.guild->guild_member_count;
  std::erase(info.members, member);
  RefreshGuildPanel();
}

void ParseEvent_GuildCommand(const PlayerEvent::GuildCmd& command) {
  if (!IsOwnGuild(command.guild_id())) return;
  if (command.cmd() == "refresh_skill") return ReloadGuild();  // the names of ranks come with it, too
  const auto member = FindMember(*TheHero().guild_info, command.player_id());
  if (member && command.cmd() == "change_grade") member->grade = command.grade();
  RefreshGuildPanel();
}

}  // namespace Events
