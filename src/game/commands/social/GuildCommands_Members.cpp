/*
 * Carries out what a member does in the hero's guild: settings, ranks, newcomers, gifts of marks,
 * skills, the board and the supply depots. Most requests go through SendAsMember, which looks for
 * a guild before sending and again when the reply comes, so that handlers may use OwnGuild().
 * After a success a handler usually changes the local records, answers the callback, tells the
 * other members over the realtime connection and has the guild reloaded. Some replies carry their
 * code at the top and others inside "result", so each handler must read the level that its request
 * uses.
 */
#include "core/EditorDebug.h"
#include "core/Handler.h"
#include "core/Messages.h"
#include "core/text/OthersWords.h"
#include "core/time/TimeUtils.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "data/records/GuildSupplies.h"
#include "data/tables/TableManager.h"
#include "game/commands/Command.h"
#include "game/commands/social/GuildCommands.h"
#include "game/items/inventory/Inventory.h"
#include "game/realtime/FriendEvents.h"
#include "game/realtime/QvClient.h"
#include "records/Guild.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"

namespace WebClientController {

// Texts that several refusals below share. The same code can mean different things: -2 is a lack
// of rights for a change of rank, but a lack of marks for a skill.
static constexpr int32_t kNoRightInGuild = 2185, kGuildLacksMarks = 2186, kGuildLevelTooLow = 2189;

// Only while the hero has one.
static DBGame_GuildInfo& OwnGuild() { return *TheHero().guild_info; }

// Sends a request about the hero's guild. Without a guild it fails, also when that is left before the reply comes.
template <class... Values, class Handle>
static void SendAsMember(Request request, Answer<Values...> caller, Handle handle) {
  if (!TheHero().HasMyGuild()) return caller.Fail();
  // The hero can leave or be sent away while the request is under way, and a handler that then
  // used OwnGuild() would follow a null pointer. In that case, or when the reply itself failed,
  // the handler is skipped and the caller gets his failure values.
  Send(std::move(request), std::move(caller), [handle](const Reply& reply, auto& answer) {
    if (reply && TheHero().HasMyGuild()) handle(reply, answer);
  });
}

// Callers build their parameters before SendAsMember looks for a guild, so this must work without
// one. The "0" that it gives then is not sent, because the call fails or ends at that check.
static std::string OwnGuildId() { return Dec(TheHero().HasMyGuild() ? OwnGuild().guild->id : 0); }

// Does nothing without a realtime client. The zeros stand in commands that concern no single
// member; only "change_grade" fills them in here.
static void TellGuild(const std::string& command, int32_t player_id = 0, int32_t grade = 0) {
  if (auto* realtime = QvClient::Instance()) realtime->PlayerEvent_GuildCmd(command, player_id, grade);
}

// ---- Settings ----

// Replies to these have no fixed shape: all that is no refusal counts as done.
static void ChangeGuildSetting(Request request, Callback<bool> callback, std::function<void()> store) {
  SendAsMember(std::move(request), Answer(callback, false), [store](const Reply& reply, auto& answer) {
    // A refusal is a negative code at either level, or an error without a result. A reply with
    // code 0, or with an error beside a result, therefore counts as done.
    if (reply.Code() < 0 || reply.Result().Code() < 0 || (reply.Has("error") && !reply.Has("result"))) return;
    // Stored before the callback runs, so that a screen which redraws itself there reads the new
    // value.
    store();
    answer(true);
    TellGuild("refresh_skill");
    if (const std::string missed = reply.Text("missed"); !missed.empty())  // by a letter to all
      TellInBox(245920 /* On its way to all but {0} */, ShownText(missed));
  });
}

// The text is copied into the function that stores it, since the caller's string may be gone when
// the reply arrives. The settings below follow the same pattern and differ in path, parameter and
// field.
void Guild_Set_Intro(const std::string& text, Callback<bool> callback) {
  ChangeGuildSetting({"/guild/intro", Params{{"text", text}}, kQuietWithBar}, callback,
                     [text] { OwnGuild().guild->guild_introduce = text; });
}

void Guild_Set_Notice(const std::string& text, Callback<bool> callback) {
  ChangeGuildSetting({"/guild/notice", Params{{"text", text}}, kQuietWithBar}, callback,
                     [text] { OwnGuild().guild->guild_notice = text; });
}

void Guild_SetAutoJoin(bool apply_auto_join, Callback<bool> callback) {
  ChangeGuildSetting({"/guild/auto_join", Params{{"auto_join", Flag(apply_auto_join)}}, kQuietWithBar}, callback,
                     [=] { OwnGuild().guild->auto_join_apply = apply_auto_join; });
}

void Guild_SetOpenGuild(bool is_open, Callback<bool> callback) {
  ChangeGuildSetting({"/guild/is_open", Params{{"is_open", Flag(is_open)}}, kQuietWithBar}, callback,
                     [=] { OwnGuild().guild->open_guild = is_open; });
}

// A letter leaves nothing to store, so the storing step is used to announce the mail on the hero's
// own screen once the server has taken it. An empty letter fails without a request.
void Guild_SendMail(const std::string& text, Callback<bool> callback) {
  using ObserverSystem::Msg::OnHUDNotice;
  if (text.empty()) return Answer(callback, false).Fail();
  ChangeGuildSetting({"/guild/mail", Params{{"text", text}}}, callback,
                     [] { ObserverSystem::Handler::Broadcast(OnHUDNotice(OnHUDNotice::Mail)); });
}

// The caller has changed the records already, so there is nothing to store and no callback. The
// other members are still told, by ChangeGuildSetting. An empty name is ignored.
void Guild_SetGradeName(int32_t id, int32_t grade, const std::string& guild_grade_name) {
  if (guild_grade_name.empty()) return;
  const Params params{{"id", id}, {"grade", grade}, {"grade_name", guild_grade_name}};
  ChangeGuildSetting({"/guild/grade_name", params, kQuietWithBar}, {}, [] {});
}

void Guild_SetCofigManageGrade() {
  // Both checks are needed here, ahead of those in SendAsMember, because the parameters are read
  // from the config first. The config can be null even when the hero has a guild.
  if (!TheHero().HasMyGuild() || !OwnGuild().config) return;
  const DBGame_tb_guild_config& config = *OwnGuild().config;
  const Params params{{"grade_manage_cash", Dec(config.grade_manage_cash)},
                      {"grade_manage_guild", Dec(config.grade_manage_guild)},
                      {"grade_manage_member", Dec(config.grade_manage_member)},
                      {"grade_manage_resource", Dec(config.grade_manage_resource)},
                      {"grade_use_inventory", Dec(config.grade_use_inventory)}};
  ChangeGuildSetting({"/guild/config_grade", params, kQuietWithBar, true}, {}, [] {});
}

// ---- Members ----

static bool MayManage(const GuildMember& member) { return member && TheHero().IsGuildAuth_ManageMember(); }

// The server wants the same player id under different names: "player_id" for changing a rank or
// sending someone away, "member_id" for answering a request to join. The member must not be null,
// so callers check MayManage first.
static Params MemberParams(const GuildMember& member, const char* id_key) {
  return {{"guild_id", Dec(member->guild_id)}, {id_key, Dec(member->player_id)}};
}

// The guild may have been loaded anew since the caller took the member's record.
static void SetGrade(int32_t player_id, int32_t grade) {
  // A player who is no longer on the list is passed over.
  for (const GuildMember& member : OwnGuild().members)
    if (member->player_id == player_id) member->grade = grade;
}

// Codes -1 and -2 have their own texts, and any other failure is silent; in all these cases the
// callback gets false. The new rank goes to the record on the current list, found by player id,
// because the captured member may belong to an older list.
void GuildInfo_ChangeMemberGrade(GuildMember member, int32_t guild_grade, Callback<bool> callback) {
  Answer caller(callback, false);
  if (!MayManage(member)) return caller.Fail();
  Params params = MemberParams(member, "player_id");
  params["grade"] = Dec(guild_grade);
  SendAsMember({"/guild/set_member_grade", params}, caller, [=](const Reply& reply, auto& answer) {
    if (reply.Code() == -1) TellInBox(2199 /* The rank couldn't be changed */);
    if (reply.Code() == -2) TellInBox(kNoRightInGuild);
    if (!reply.IsSuccess()) return;
    TellInBox(2198 /* The rank has been changed */);
    SetGrade(member->player_id, guild_grade);
    answer(true);
    TellGuild("change_grade", member->player_id, guild_grade);
    Events::ReloadGuild();  // its news tell of this, as of all below
  });
}

void Guild_Kick(GuildMember member, Callback<bool> callback) {
  static constexpr int32_t kHadLeft = -2;
  Answer caller(callback, false);
  if (!MayManage(member)) return caller.Fail();
  SendAsMember({"/guild/kick", MemberParams(member, "player_id")}, caller, [member](const Reply& reply, auto& answer) {
    // A member who had already left counts as a success: he still stands in the local list and has
    // to be removed from it just the same.
    if (!reply.IsSuccess() && reply.Code() != kHadLeft) return;
    TellInBox(reply.IsSuccess() ? 2196 /* The member has been sent away */ : 2197 /* That member had already left */);
    // The hero's guild and the cached one can be the same record, see Guild_Get. The count is
    // therefore lowered once and then assigned to the cache: 30 becomes 29 in both, where lowering
    // each would make a shared record 28.
    const int32_t members = --OwnGuild().guild->guild_member_count;
    std::erase_if(OwnGuild().members, [&](const GuildMember& other) { return other->player_id == member->player_id; });
    if (const auto known = GlobalData::Instance()._dic_loaded_guilds.Find(OwnGuild().guild->id))
      known->guild_member_count = members;
    answer(true);
    Events::ReloadGuild();
    if (auto* realtime = QvClient::Instance())
      realtime->PlayerEvent_GuildLeaveOrKick(member->guild_id, member->player_id, true);
  });
}

// The rank that a newcomer gets locally, so that he shows as a member before the reloaded guild
// arrives.
static constexpr int32_t kNewcomersGrade = 10;

// The callback gets the plain code so that the caller can explain a refusal himself: 1 for
// success, the server's code for a refusal, and 0 when nothing was sent or no usable reply came.
void Guild_JoinApply(GuildMember member, Callback<int32_t> callback) {
  Answer caller(callback, 0);
  if (!MayManage(member)) return caller.Fail();
  SendAsMember({"/guild/join/apply", MemberParams(member, "member_id")}, caller,
               [member](const Reply& reply, auto& answer) {
                 Events::ReloadGuild();  // in any case: somebody else may have taken him in
                 if (!reply.IsSuccess()) return answer(reply.Code());
                 SetGrade(member->player_id, kNewcomersGrade);
                 if (auto* realtime = QvClient::Instance())
                   realtime->PlayerEvent_GuildJoinApply(member->guild_id, member->player_id);
                 answer(1);
               });
}

// A rejected request is announced with the same event as a dismissal, the last argument being true
// in both; it is false where the hero goes of his own accord. The callback is answered before the
// guild is reloaded, and a refusal changes nothing locally.
void Guild_JoinReject(GuildMember member, Callback<bool> callback) {
  Answer caller(callback, false);
  if (!MayManage(member)) return caller.Fail();
  const auto take = [member](const Reply& reply, auto& answer) {
    if (reply.Has("result") && !reply.IsSuccess()) EditorDebug::LogError(" ret = " + Dec(reply.Code()));
    answer(reply.IsSuccess());
    if (!reply.IsSuccess()) return;
    Events::ReloadGuild();
    if (auto* realtime = QvClient::Instance())
      realtime->PlayerEvent_GuildLeaveOrKick(member->guild_id, member->player_id, true);
  };
  SendAsMember({"/guild/join/cancel", MemberParams(member, "member_id")}, caller, take);
}

// ---- Gifts ----

static void HandOverMarks(int32_t points) {
  // Reached only after the server has accepted a gift, from both kinds of giving. A refused gift
  // must not get here, or the hero's bags would show too few marks.
  Inventory::Instance().ReduceInvenItem(kGuildMark, points);
  Tell(TableManager::GetString(2179 /* You gave your guild {0} marks */, points));
  TellGuild("refresh_skill");  // the others see how full its boxes are
  Events::ReloadGuild();
}

void Guild_Exploit(int32_t points, Callback<bool> callback) {
  Answer caller(callback, false);
  // The range is checked only for a hero with a guild. Without one, giving 0 marks shows no text
  // about amounts and simply fails in SendAsMember.
  if (TheHero().HasMyGuild() && (points < 1 || points > kMostMarksAtOnce)) {
    Tell(2178 /* Give 1 to 1,000 marks at a time */);
    return caller.Fail();
  }
  SendAsMember({"/guild/exploit", Params{{"points", points}}}, caller, [points](const Reply& reply, auto& answer) {
    if (!reply.IsSuccess()) {
      answer(false);
      return TellRefusal(reply.Code(),
                         {{-1, 2180 /* You aren't in this guild */},
                          {-2, 2181 /* You don't have that many marks */},
                          {-3, 2182 /* You have given enough for today */},
                          {-4, 2183 /* The guild's coffers are full */}},
                         202 /* That didn't work */);
    }
    // The day's total comes from the server, while the time and the guild's points are worked out
    // here. With 5000 points and a gift of 200, the guild shows 5200 until the reload brings the
    // server's figure.
    reply.Update("today_exploit", OwnGuild().member_me->today_exploit);
    OwnGuild().member_me->today_exploit_time = engine::DateTime::FromSeconds(Utils::GetCurrentTimestamp());
    engine::Increase(OwnGuild().guild->guild_point, points);
    HandOverMarks(points);
    answer(true);
  });
}

// Copies the fill and the remaining time of each depot from the reply. The keys count from 1 by
// place in kSupplies and don't use the depot's id: i = 0 reads "supply1_guildpoint" and
// "remaintime1". The order of kSupplies must therefore match the server's numbering. Without a
// depot record the loop doesn't start.
static void TakeDepotTotals(const Reply& totals) {
  const auto& depot = OwnGuild().supplydepot;
  for (size_t i = 0; depot && i < kSupplies.size(); ++i) {
    totals.Update("supply" + std::to_string(i + 1) + "_guildpoint", (*depot).*kSupplies[i].points);
    totals.Update("remaintime" + std::to_string(i + 1), (*depot).*kSupplies[i].seconds);
  }
}

void Guild_Exploit_ToSupplyDepot(int32_t supply_id, int32_t points, Callback<bool> callback) {
  SendAsMember({"/guild/exploit_to_supply_depot", Params{{"supply_id", supply_id}, {"points", points}}},
               Answer(callback, false), [points](const Reply& reply, auto& answer) {
                 if (!reply.Has("result")) return;
                 // Taken before the success is checked, because a refusal can bring totals too.
                 // After code -1 the hero then sees the box as full as the server says it is.
                 TakeDepotTotals(reply.Result());
                 if (!reply.Result().IsSuccess()) {
                   answer(false);
                   const int32_t text = TextOfRefusal(
                       reply.Result().Code(),
                       {{-1, 2332 /* The box is full already */}, {-2, 2333 /* You don't have that many marks */}});
                   // A code that isn't listed gives 0 for its text, and the general message is
                   // shown in a box instead.
                   return text ? Tell(text) : TellInBox(420 /* That didn't work */);
                 }
                 // This kind of gift is credited to the member's own figures, not to the guild's
                 // guild_point as in Guild_Exploit. The depot's fill needs no adding, as the
                 // totals above already contain it.
                 engine::Increase(OwnGuild().member_me->exploit, points);
                 engine::Increase(OwnGuild().member_me->guild_point, points);
                 HandOverMarks(points);
                 answer(true);
               });
}

// ---- Skills ----

static std::shared_ptr<DBGame_tb_guild_skill> FindOwnGuildSkill(int32_t skill_id) {
  // Null means that the guild has no record of the skill. Guild_ActivateSkill then makes one,
  // while Guild_LevelUpSkill leaves the local list as it is.
  for (const auto& skill : OwnGuild().skills)
    if (skill->skill_id == skill_id) return skill;
  return nullptr;
}

// The reply's result is the guild, with the points that it has left.
static void TakeChangedSkill(const Reply& reply, int32_t text) {
  using ObserverSystem::Msg::GuildCommand;
  // Only a result with a numeric id is taken for a guild; otherwise the old record stays until the
  // reload.
  if (reply.Result().HasNumber("id")) reply.Update("result", OwnGuild().guild);
  Tell(text);
  // This reaches the hero's own screens, and the next line the other members.
  ObserverSystem::Handler::Broadcast(GuildCommand(GuildCommand::Refresh));
  TellGuild("refresh_skill");
  Events::ReloadGuild();
}

// Only the key of the skill is captured, so the caller's table row need not outlive the call.
void Guild_ActivateSkill(const Table_Guild_GuildSkill::Values& skill, Callback<bool> callback) {
  static constexpr int32_t kSecondsOfWeek = 604800;
  SendAsMember({"/guild/activate_skill", Params{{"skill_id", Dec(skill._key)}}}, Answer(callback, false),
               [skill_id = skill._key](const Reply& reply, auto& answer) {
                 if (!reply.Result().IsSuccess())
                   return TellRefusal(reply.Result().Code(), {{-1, kNoRightInGuild}, {-2, kGuildLacksMarks}});
                 auto active = FindOwnGuildSkill(skill_id);
                 if (!active) {
                   active = OwnGuild().skills.emplace_back(std::make_shared<DBGame_tb_guild_skill>());
                   active->guild_id = OwnGuild().guild->id;
                   active->skill_id = skill_id;
                   // A skill that is activated for the first time starts at level 1; a known one
                   // keeps the level it has.
                   active->skill_level = 1;
                 }
                 // The week is added to the time that is left, and a negative rest counts as none:
                 // 100000 seconds become 704800, while -50 become 604800 and not 604750.
                 active->remain_sec = std::max(active->remain_sec, 0) + kSecondsOfWeek;
                 TakeChangedSkill(reply, 2184 /* The guild's blessing has begun! */);
                 answer(true);
               });
}

void Guild_LevelUpSkill(const Table_Guild_GuildSkill::Values& skill, Callback<bool> callback) {
  SendAsMember({"/guild/levelup_skill", Params{{"skill_id", Dec(skill._key)}}}, Answer(callback, false),
               [skill_id = skill._key](const Reply& reply, auto& answer) {
                 if (!reply.Result().IsSuccess())
                   return TellRefusal(reply.Result().Code(), {{-1, kNoRightInGuild},
                                                              {-2, kGuildLacksMarks},
                                                              {-3, 2188 /* This blessing is at its strongest */},
                                                              {-4, kGuildLevelTooLow}});
                 // The level is raised by one here and not read from the reply, which brings only
                 // the guild. The change has to come before TakeChangedSkill, whose broadcast
                 // makes screens refresh.
                 if (const auto active = FindOwnGuildSkill(skill_id)) engine::Increase(active->skill_level);
                 TakeChangedSkill(reply, 2187 /* The guild's blessing has grown stronger! */);
                 answer(true);
               });
}

// ---- The board ----

void Guild_Get_Board_Contents(int32_t offset, int32_t id_start,
                              Callback<std::optional<Records<DBGame_tb_guild_board>>> callback) {
  const Params params{{"guild_id", OwnGuildId()}, {"id_start", Dec(id_start)}, {"offset", Dec(offset)}};
  SendAsMember({"/guild/get_board_contents", params, kQuiet}, Answer(callback, std::nullopt),
               [](const Reply& reply, auto& answer) {
                 // Without success nothing is answered, and the callback gets no list at all. It
                 // can tell that from an empty page.
                 if (reply.Result().IsSuccess()) answer(reply.Result().ListOf<DBGame_tb_guild_board>("contents"));
               });
}

void Guild_Write_Board_Contents(const std::string& message) {
  // This request has no callback and doesn't pass through SendAsMember, so it must look for the
  // guild itself.
  if (TheHero().HasMyGuild())
    Send({"/guild/write_board_contents", Params{{"guild_id", OwnGuildId()}, {"message", message}}, kQuiet});
}

// ---- The supply depots ----

void Guild_Supply_Depot_Info(Callback<> callback) {
  // The handler never answers, since the callback takes no values and can't be told of a failure.
  // The caller has to look at the stored depot records, which stay as they were if the reply had
  // no result.
  SendAsMember({"/guild/get_supplydepot", Params{{"guild_id", OwnGuildId()}}}, Answer(callback),
               [](const Reply& reply, auto&) {
                 if (!reply.Has("result")) return;
                 reply.Update("supplydepot", OwnGuild().supplydepot);
                 reply.Update("supplydepot_member", OwnGuild().supplydepot_member);
               });
}

static bool HasTakenSupply(int32_t supply_id) {
  // False also means unknown: for an id that isn't in the table, without a guild, or before the
  // member's record has come. The request is then sent and the server decides.
  const Supply* supply = FindSupply(supply_id);
  return supply && TheHero().HasMyGuild() && OwnGuild().supplydepot_member &&
         (*OwnGuild().supplydepot_member).*supply->taken != 0;
}

void Guild_Supply_Depot_Get_Item(int32_t supply_id,
                                 Callback<bool, const engine::ValueMap*, const std::string&> callback) {
  static constexpr int32_t kFailed = 408, kShareIsTaken = 2328;
  // These are the values for a failure without a code, such as a missing guild or reply, so the
  // callback has a text to show even then.
  Answer caller(callback, false, nullptr, TableManager::GetString(kFailed));
  // A share that is known to be taken is refused here without a request, with the same text as the
  // server's code -5.
  if (HasTakenSupply(supply_id)) return caller(false, nullptr, TableManager::GetString(kShareIsTaken));
  SendAsMember({"/guild/get_supplydepot_item", Params{{"guild_id", OwnGuildId()}, {"supply_id", Dec(supply_id)}}},
               caller, [](const Reply& reply, auto& answer) {
                 const int32_t code = reply.Result().Code();
                 // Any positive code is a success here, not just 1. The map comes out of the
                 // reply, so a callback should copy what it wants to keep.
                 if (code > 0) return answer(true, reply.Result().map(), "");
                 // Zero and codes that aren't listed get the general text 408. The text goes to
                 // the callback and isn't shown here, so the caller must show it.
                 const int32_t text = TextOfRefusal(code,
                                                    {{-1, 2326 /* You aren't in this guild */},
                                                     {-2, kGuildLevelTooLow},
                                                     {-3, 2340 /* The box is closed again */},
                                                     {-4, 2327 /* The box isn't full yet */},
                                                     {-5, kShareIsTaken},
                                                     {-6, 2342 /* You joined too late for this box */},
                                                     {-7, 2341 /* Your bags are full */}},
                                                    kFailed);
                 answer(false, nullptr, TableManager::GetString(text));
               });
}

}  // namespace WebClientController
