/*
 * Sends the raid's requests to the server and keeps what comes back in the hero's record. The two
 * loading commands replace the hero's raid and ranking records, and the report of a finished run
 * takes its stage from the hero's `current_stage`, so an entry must have gone before it. The
 * exchange's three commands go through one shared `Exchange` object.
 */
#include "game/commands/adventures/RaidCommands.h"

#include "core/Analytics.h"
#include "game/commands/Command.h"
#include "game/commands/Exchange.h"
#include "game/commands/adventures/StageReports.h"
#include "game/dungeon/DungeonInfo.h"
#include "records/Player.h"
#include "records/Pvp.h"
#include "records/Quest.h"
#include "records/Stage.h"

namespace WebClientController {

void Raid_GetInfo(int32_t dungeon_id, int32_t stage_no, Callback<bool> callback) {
  Send({"/stage/get_raidinfo", Params{{"dungeon_id", Dec(dungeon_id)}, {"stage_no", Dec(stage_no)}}},
       Answer(callback, false), [](const Reply& reply, auto& answer) {
         // Checked before the first assignment, so that a refused reply leaves the old records in
         // place. The early return leaves the caller with the `false` given to `Answer`.
         if (!reply.ExpectResult() || !reply.IsAccepted()) return;
         TheHero().raid = reply.RecordOf<DBGame_tb_raid>("raid");
         TheHero().raid_myinfo = reply.RecordOf<DBGame_tb_raid_myinfo>("myinfo");
         answer(true);
       });
}

void Raid_GetRank(Callback<bool> callback) {
  Send({"/stage/get_raidrank", Params{{"data", "1"}}}, Answer(callback, false), [](const Reply& reply, auto& answer) {
    if (!reply.ExpectResult() || !reply.IsAccepted()) return;
    TheHero().raid_rank = reply.ListOf<DBGame_tb_raid_rank>("rankers");
    TheHero().raid_rank_myinfo = reply.RecordOf<DBGame_tb_raid_rank>("myrank");
    answer(true);
  });
}

void Raid_Clear(int32_t total_damage, Callback<std::shared_ptr<DBGame_tb_dungeon_reward>> callback) {
  Defer([=] {
    LogLevelEnd("single", false, "raid1");
    Params params = CurrentStageParams();
    params["damage"] = Dec(total_damage);
    Send({"/stage/clear_raid1_v1", params}, Answer(callback, nullptr), [](const Reply& reply, auto& answer) {
      if (!reply.ExpectResult() || !reply.IsAccepted()) return;
      // Set only once the server has taken the report; a refused one leaves the flag as it was.
      DungeonInfo::Instance()._is_reported = true;
      Analytics::LogEvent("clear_raid");
      if (const auto& missions = TheHero().guide_mission) engine::Increase(missions->mission_raid_clear);
      // The reward is only handed on here; nothing in this command adds it to the hero.
      answer(reply.RecordOf<DBGame_tb_dungeon_reward>("reward"));
    });
  });
}

void RaidStore_GetPrevWeekReward(Callback<std::shared_ptr<DBGame_tb_raid_rankreward>> callback) {
  SendForRecord({"/stage/get_prevweek_reward"}, "reward", callback);
}

static constexpr Exchange kRaidExchange{&DBGame_tb_player::raid_store};

void RaidStore_GetItems(Callback<bool> callback) { kRaidExchange.Load("/stage/get_raidstore", callback); }
void RaidStore_Buy(int32_t id, Callback<bool> callback) { kRaidExchange.Buy("/stage/buy_raidstore", id, callback); }
void RaidStore_Refresh(Callback<bool> callback) { kRaidExchange.Refresh("/stage/get_raidstore_refresh", callback); }

}  // namespace WebClientController
