/*
 * Finds guilds and takes the hero into and out of them, by founding, asking, taking a request back
 * or leaving. As a rule a call is checked locally first and then sent, and the handler of the
 * reply changes the hero and the cache of guilds. A handler that returns without answering leaves
 * the callback with the failure values that were given to Answer. The realtime channel follows
 * from the hero's guild or open request, so the hero's records are changed first and the channel
 * after them.
 */
#include "game/commands/social/GuildCommands.h"

#include "core/Handler.h"
#include "core/Messages.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "engine/core/Engine.h"
#include "game/commands/Command.h"
#include "game/realtime/QvClient.h"
#include "records/Guild.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"

namespace WebClientController {

using Guild = DBGame_tb_guild;

// ---- Finding ----

void Guild_Get(int32_t guild_id, Callback<std::shared_ptr<Guild>> callback) {
  Answer caller(callback, nullptr);
  if (!HeroOrNull()) return caller.Fail();
  const auto known = GlobalData::Instance()._dic_loaded_guilds.Find(guild_id);
  // A cached record serves until its tick_for_update has passed on the engine's clock; after that
  // the guild is asked for again and the new record replaces it.
  if (known && known->tick_for_update > engine::Engine::Current().clock.real_time) return caller(known);

  Send({"/guild/get", Params{{"id", Dec(guild_id)}}}, caller, [guild_id](const Reply& reply, auto& answer) {
    const auto guild = reply.ResultAs<Guild>();
    if (!guild) return;
    const auto& own = TheHero().guild_info;
    // The hero's own guild and the cache now share one record, so a later change through either is
    // seen in both. Code that changes a count in both places has to allow for this, as Guild_Kick
    // does.
    if (own && own->guild && own->guild->id == guild_id) own->guild = guild;
    GlobalData::Instance()._dic_loaded_guilds.Set(guild_id, guild);
    answer(guild);
  });
}

// Hands the record over without storing it; TakeJoinedGuild is the callback that makes it the
// hero's own. Any failure gives null, also a reply that has a result but no success.
void GuildInfo_Get(int32_t player_id, Callback<std::shared_ptr<DBGame_GuildInfo>> callback, bool loading) {
  if (!HeroOrNull()) return Answer(callback, nullptr).Fail();
  Load({"/guild/get_guild_data", Params{{"player_id", player_id}}, {loading, loading}}, Answer(callback, nullptr),
       [](const Reply& reply, auto& answer) {
         if (reply.ExpectResult() && reply.IsSuccess()) answer(reply.Map("guild_info").As<DBGame_GuildInfo>());
       });
}

void Guild_GetAll(int32_t offset, const std::string& guild_name, const std::string& order, SQLOrderDirection ascending,
                  Callback<std::optional<Records<Guild>>> callback) {
  // The server puts the order into a query of its database.
  static constexpr std::string_view kOrders[] = {"guild_name", "guild_level", "guild_member_count", "guild_point"};
  Params params{{"offset", offset}};
  if (!guild_name.empty()) params["guild_name"] = guild_name;
  // An order that isn't on the list is dropped without an error, and the request goes out without
  // it. The direction is still sent.
  if (std::ranges::count(kOrders, order)) params["order"] = order;
  // The enum counts backwards: TRUE, for ascending, is sent as "0" and FALSE as "1". Turning a
  // bool into this number would reverse the list.
  params["ascending"] = Dec(static_cast<int32_t>(ascending));
  SendForList({"/guild/get_all", params}, callback);
}

// ---- Founding, joining and leaving ----

void Guild_Register(const std::string& guild_name, const std::string& intro, int32_t mark0, int32_t mark1,
                    int32_t mark2, bool is_open, bool auto_join, Callback<bool> callback) {
  static constexpr int32_t kNameIsMissing = 2176, kIntroductionIsMissing = 2177;
  Answer caller(callback, false);
  // With both texts empty only the missing name is told. Nothing is sent in either case.
  if (guild_name.empty() || intro.empty()) {
    Tell(guild_name.empty() ? kNameIsMissing : kIntroductionIsMissing);
    return caller.Fail();
  }
  const Params params{{"guild_name", guild_name},
                      {"intro", intro},
                      {"mark0", mark0},
                      {"mark1", mark1},
                      {"mark2", mark2},
                      {"is_open", Flag(is_open)},
                      {"auto_join", Flag(auto_join)}};
  Send({"/guild/guild_make", params}, caller, [](const Reply& reply, auto& answer) {
    if (!reply.Has("result")) return;
    // Success counts only if the reply also brings a guild_info that can be stored. Otherwise the
    // code goes on to the refusals, where one that isn't listed gets the general text 420.
    if (reply.IsSuccess() && reply.Update("guild_info", TheHero().guild_info)) return answer(true);
    TellRefusal(reply.Code(),
                {{-100, 1020 /* This name can't be used */},
                 {-200, kNameIsMissing},
                 {-300, 447 /* Not enough soul stones */},
                 {-400, 200 /* Not enough gold */},
                 {-500, 433 /* Your level is too low */}},
                420 /* That didn't work */);
  });
}

static Request GuildRequest(const char* path, int32_t guild_id) { return {path, Params{{"guild_id", Dec(guild_id)}}}; }

// Callback of GuildInfo_Get after a join that took effect at once. It gets null when the guild
// couldn't be loaded, and the check of HasMyGuild then ends it before info is read. The hero's
// guild has to be stored before JoinGuildChannel, which is told of no guild and so depends on the
// hero's state.
static void TakeJoinedGuild(std::shared_ptr<DBGame_GuildInfo> info) {
  DBGame_tb_player& hero = TheHero();
  hero.guild_info = info;
  if (!hero.HasMyGuild()) return;
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnPlayerGuildChanged(info));
  if (auto* realtime = QvClient::Instance()) {
    realtime->PlayerEvent_ChangeGuildName(hero.id, info->guild->guild_name);
    realtime->JoinGuildChannel();
    realtime->PlayerEvent_GuildJoinApply(info->guild->id, hero.id);
  }
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::GuildCommand(ObserverSystem::Msg::GuildCommand::Refresh));
}

// Corrects the caller's record to fit the refusal, so that it shows the guild as full or closed
// without another fetch. Code -1 raises the member count to its maximum; -2, -3 and -4 set
// open_guild to 0, even where the cause is the number of requests or the hero's own waiting time.
static void ExplainRefusedJoin(Guild& guild, int32_t code) {
  if (code == -1) guild.guild_member_count = guild.guild_member_count_max;
  if (code >= -4 && code <= -2) guild.open_guild = 0;
  TellRefusal(code, {{-1, 2192 /* This guild is full */},
                     {-2, 2193 /* This guild isn't taking anyone in */},
                     {-3, 2323 /* So many ask to join */},
                     {-4, 2324 /* Wait a day after leaving a guild */}});
}

// The reply has two good outcomes, so its code is compared directly: 1 means that the request now
// waits for an answer, 2 that the hero is already in. Any other code is explained as a refusal and
// leaves the callback with false. The handler holds the shared record, which keeps it alive until
// ExplainRefusedJoin may have to mark it.
void Guild_RequestJoin(std::shared_ptr<Guild> guild, Callback<bool> callback) {
  static constexpr int32_t kAsked = 1, kJoined = 2;
  Answer caller(callback, false);
  if (!guild || TheHero().HasMyGuild()) return caller.Fail();
  Send(GuildRequest("/guild/request_join", guild->id), caller, [guild](const Reply& reply, auto& answer) {
    if (reply.Code() == kAsked) {
      TellInBox(2190 /* Your request has been sent */);
      TheHero().SetRequestJoinAGuild(*guild);
      if (auto* realtime = QvClient::Instance()) {
        realtime->PlayerEvent_GuildJoinApply(guild->id, TheHero().id);
        // Somebody who only waits joins the channel too, which is why Guild_CancelJoin has to
        // leave it again.
        realtime->JoinGuildChannel();
      }
    } else if (reply.Code() == kJoined) {
      Tell(2191 /* Welcome to the guild! */);
      // The guild's data needs a second request. The callback's true doesn't vouch for it:
      // guild_info is set only when TakeJoinedGuild runs.
      GuildInfo_Get(TheHero().id, TakeJoinedGuild, true);
    } else {
      return ExplainRefusedJoin(*guild, reply.Code());
    }
    answer(true);
  });
}

// Whoever is left there takes the hero off the list.
static void LeaveGuildChannel(int32_t guild_id) {
  QvClient* realtime = QvClient::Instance();
  if (!realtime) return;
  realtime->JoinGuildChannel();  // of no guild now: it only leaves the old one
  realtime->PlayerEvent_GuildLeaveOrKick(guild_id, TheHero().id, false);
}

void Guild_CancelJoin(std::shared_ptr<Guild> guild, Callback<bool> callback) {
  Answer caller(callback, false);
  if (!guild || !TheHero().IsWaitingApplyJoinGuild(guild->id)) return caller.Fail();
  Send(GuildRequest("/guild/cancel_join", guild->id), caller, [guild_id = guild->id](const Reply& reply, auto& answer) {
    if (!reply.IsSuccess()) return;
    TellInBox(2194 /* You have taken back your request */);
    // The request must be gone before LeaveGuildChannel, or the channel would still be chosen for
    // the guild that the hero asked. The id was copied into the handler for use after this point.
    TheHero().UnsetRequestJoinAGuild();
    LeaveGuildChannel(guild_id);
    answer(true);
  });
}

// Call this only after the hero's guild and request have been cleared. The id is passed in because
// the hero no longer has it by then.
static void AnnounceLeaving(int32_t guild_id) {
  LeaveGuildChannel(guild_id);
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnPlayerGuildChanged(nullptr));
  if (auto* realtime = QvClient::Instance()) realtime->PlayerEvent_ChangeGuildName(TheHero().id, "");
}

void Guild_Leave(std::shared_ptr<Guild> guild, Callback<bool> callback) {
  Answer caller(callback, false);
  if (!guild || !TheHero().HasMyGuild() || !TheHero().IsMyGuild(guild->id)) return caller.Fail();
  Send(GuildRequest("/guild/leave", guild->id), caller, [guild_id = guild->id](const Reply& reply, auto& answer) {
    if (!reply.IsSuccess()) return;
    TellInBox(2195 /* You have left the guild */);
    TheHero().guild_info = nullptr;
    TheHero().UnsetRequestJoinAGuild();
    // Only a guild in the cache is counted down. The hero's own reference was dropped above, so a
    // record that both shared loses just one member.
    if (const auto known = GlobalData::Instance()._dic_loaded_guilds.Find(guild_id)) --known->guild_member_count;
    answer(true);
    AnnounceLeaving(guild_id);
  });
}

}  // namespace WebClientController
