/*
 * Talks to the server about the normal PvP league: its lobby, the start and end of a fight, and
 * its exchange. StandingOf, ChallengersOf and RivalsOf read the parts that several replies have in
 * common, so each command only has to decide whether the reply counts as a success. Standings,
 * opponents and ranks are handed to the callback and not stored here. The exchange is different:
 * its three commands work on the hero's own `pvpnormal_store`.
 */
#include "game/commands/adventures/PvpCommands.h"

#include "core/EditorDebug.h"
#include "game/commands/Command.h"
#include "game/commands/Exchange.h"
#include "game/quests/NpcQuestChecker.h"
#include "records/Player.h"
#include "records/Pvp.h"

namespace WebClientController {

using PvpRank = DBGame_tb_pvp_normal_rank;

static PvpStanding StandingOf(const Reply& reply) { return reply.Map("info").As<DBGame_tb_player_pvp_normal>(); }

static PvpChallengers ChallengersOf(const Reply& reply) {
  auto challengers = reply.ListOf<DBGame_tb_player_pvp_normal_challengers>("challenger_infos");
  // Sorted by challenger_id as RivalsOf sorts by id, so the two lists line up by place: ids 30,
  // 12, 25 become 12, 25, 30 in both. Change one order and the other must follow.
  std::ranges::stable_sort(challengers, {}, &DBGame_tb_player_pvp_normal_challengers::challenger_id);
  return challengers;
}

static Records<DBGame_tb_player> RivalsOf(const Reply& reply) {
  Records<DBGame_tb_player> rivals;
  // A reply without the list gives no rivals, and an entry that isn't a map is passed over, so the
  // places match only while each challenger has a hero here.
  if (const engine::ValueList* list = reply.List("players"))
    for (const engine::Value& rival : *list)
      if (rival.Map()) rivals.push_back(std::make_shared<DBGame_tb_player>(rival.Map(), true));
  std::ranges::stable_sort(rivals, {}, &DBGame_tb_player::id);
  return rivals;
}

// ---- The lobby ----

void PVPNormal_GetInfo(Callback<std::shared_ptr<DBGame_tb_pvp_normal>, PvpStanding, PvpChallengers,
                                Records<DBGame_tb_player>, PvpRanking, std::shared_ptr<PvpRank>>
                           callback) {
  Send({"/pvp/normal/get_info"}, Answer(callback, nullptr, nullptr, {}, {}, {}, nullptr),
       [](const Reply& reply, auto& answer) {
         const PvpStanding standing = StandingOf(reply);
         // The standing alone decides whether the lobby loaded. The other records can be null or
         // empty and are still passed on.
         if (!standing) return;
         PvpRanking best = reply.ListOf<PvpRank>("rankers");
         // Ascending by rank, so rank 1 comes first; equal ranks keep the server's order.
         std::ranges::stable_sort(best, {}, &PvpRank::rank);
         answer(reply.RecordOf<DBGame_tb_pvp_normal>("pvp_info"), standing, ChallengersOf(reply), RivalsOf(reply), best,
                reply.RecordOf<PvpRank>("my_rank"));
       });
}

void PVPNormal_RefreshChallengers(Callback<PvpStanding, PvpChallengers, Records<DBGame_tb_player>, int32_t> callback) {
  Send({"/pvp/normal/refresh_challengers", Params(), kQuiet}, Answer(callback, nullptr, {}, {}, 0),
       [](const Reply& reply, auto& answer) {
         // The price is only reported on success. Otherwise the fallback answers with no standing
         // and a price of 0.
         if (reply.IsSuccess())
           answer(StandingOf(reply), ChallengersOf(reply), RivalsOf(reply), reply.Int("used_soulstone_count"));
       });
}

void PVPNormal_ResetTryCount(Callback<PvpStanding> callback) {
  Send({"/pvp/normal/reset_try_count", Params(), kQuiet}, Answer(callback, nullptr),
       [](const Reply& reply, auto& answer) {
         // Returning here keeps the refusal texts below for failures; codes -2 and -3 share one
         // text.
         if (reply.IsSuccess()) return answer(StandingOf(reply));
         TellRefusal(reply.Code(),
                     {{-1, 701 /* This is closed at the moment */}, {-2, 447 /* Not enough soul stones */}, {-3, 447}});
       });
}

void PVPNormal_GetPrevWeekReward(Callback<std::shared_ptr<DBGame_tb_pvp_normal_rankreward>> callback) {
  SendForRecord({"/pvp/normal/get_prevweek_reward", Params(), kQuiet}, "reward", callback);
}

void PVPNormal_GetRank(Callback<std::optional<PvpRanking>> callback) {
  Send({"/pvp/normal/get_rank", Params(), kQuiet}, Answer(callback, std::nullopt),
       [](const Reply& reply, auto& answer) {
         // Tests the reply and not a result code, so an empty ranking is a valid answer, distinct
         // from the nullopt of a failure.
         if (reply) answer(reply.ListOf<PvpRank>("rankers"));
       });
}

void PVPNormal_GetChallenger(int32_t player_id, Callback<std::shared_ptr<DBGame_tb_player>> callback) {
  Send({"/pvp/normal/get_challenger", Params{{"player_id", player_id}}, kQuietWithBar}, Answer(callback, nullptr),
       [](const Reply& reply, auto& answer) {
         if (!reply.Map("player")) return EditorDebug::LogError("GetPlayer FAILED");
         answer(std::make_shared<DBGame_tb_player>(reply.Map("player").map(), true));
       });
}

// ---- A fight ----

void PVPNormal_BeginChallenge(int32_t challenger_id, Callback<bool> callback) {
  Send({"/pvp/normal/begin_challenge", Params{{"challenger_id", challenger_id}}, kQuietWithBar},
       Answer(callback, false), [](const Reply& reply, auto& answer) {
         // The result comes in two shapes with different limits. As a plain number, 0 or less
         // refuses; otherwise only a negative code within the result does. So a bare 0 is a
         // refusal, while a code of 0 inside a result is not.
         const bool is_refused = reply.HasNumber("result") ? reply.Code() <= 0 : reply.Result().Code() < 0;
         answer(reply && !reply.Has("error") && !is_refused);
       });
}

void PVPNormal_FinishChallenge(int32_t challenger_id, bool is_win,
                               Callback<bool, bool, PvpStanding, int32_t, int32_t> callback, Callback<> refused) {
  const Params params{{"challenger_id", challenger_id}, {"is_win", is_win ? 1 : 0}};
  Send({"/pvp/normal/finish_challenge", params, kQuietWithBar}, Answer(callback, false, false, nullptr, 0, 0),
       [is_win, refused](const Reply& reply, auto& answer) {
         // Without a usable reply nobody knows whether the report arrived, so `refused` isn't run
         // and the fallback stands.
         if (!reply) return;
         if (!reply.IsSuccess()) {
           if (refused) refused();
           return EditorDebug::LogError("PVPNormal_FinishChallenge ERROR ret = " + Dec(reply.Code()));
         }
         // Counts for a lost fight as well as a won one, once the server has accepted the report.
         NpcQuestChecker::NoteService(EQuestType::Character_Training);
         // The first value is the caller's own is_win handed back, not something read from the
         // reply.
         answer(is_win, reply.Int("insert_inventory") == 1, StandingOf(reply), reply.Int("reward_item_count"),
                reply.Int("scores"));
       });
}

// ---- The exchange ----

static constexpr Exchange kPvpExchange{&DBGame_tb_player::pvpnormal_store};

// The three store commands differ only in their path; kPvpExchange holds the pointer to the member
// they all act on.
void PVPNormal_Store_GetItems(Callback<bool> callback) { kPvpExchange.Load("/pvp/normal/get_store", callback); }
void PVPNormal_Store_Buy(int32_t id, Callback<bool> callback) {
  kPvpExchange.Buy("/pvp/normal/buy_store", id, callback);
}
void PVPNormal_Store_Refresh(Callback<bool> callback) {
  kPvpExchange.Refresh("/pvp/normal/get_store_refresh", callback);
}

}  // namespace WebClientController
