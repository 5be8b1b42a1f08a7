/*
 * Runs two towers, one of them weekly, through the same three steps: enter a floor, clear it, and
 * end the climb. A `Tower` value names the server paths and the hero's fields to use, and the
 * public commands pick one of the two. The hero holds the climb's record together with a backup of
 * how it stood before the last clear; ending a climb sets both to the same record. Floors share
 * `current_stage` and `CreditClear` with ordinary stages, so a report needs an entry before it.
 */
#include "game/commands/adventures/TowerCommands.h"

#include "core/EditorDebug.h"
#include "game/commands/Command.h"
#include "game/commands/adventures/StageReports.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/quests/NpcQuestChecker.h"
#include "records/Player.h"
#include "records/Pvp.h"

namespace WebClientController {

namespace {

// The two towers differ in their paths and in the hero's records of them.
struct Tower {
  using Climb = std::shared_ptr<DBGame_tb_player_tomb_raider> DBGame_tb_player::*;
  // Marks the tower whose total and scores start again at floor 1, and whose entry can answer
  // `NotAvailable`.
  bool is_weekly;
  // Pointers to members, not to records: `TheHero().*tower.climb` looks the field up at the time
  // of use, so the two constants stay right when the hero's record is replaced.
  Climb climb, backup;
  const char *enter, *clear, *fail, *ranking;
};
constexpr Tower kTower{.is_weekly = false,
                       .climb = &DBGame_tb_player::tomb_dungeon,
                       .backup = &DBGame_tb_player::tomb_dungeon_backup,
                       .enter = "/stage/enter_infinite",
                       .clear = "/stage/clear_infinite",
                       .fail = "/stage/fail_infinite",
                       .ranking = "/stage/get_tombraider_list"};
constexpr Tower kWeeklyTower{.is_weekly = true,
                             .climb = &DBGame_tb_player::tomb_dungeon_weekly,
                             .backup = &DBGame_tb_player::tomb_dungeon_backup_weekly,
                             .enter = "/stage/enter_infinite_weekly",
                             .clear = "/stage/clear_infinite_weekly",
                             .fail = "/stage/fail_infinite_weekly",
                             .ranking = "/stage/get_tombraider_list_weekly"};

// Stands in for the server's count when the reply to an entry has none. Does nothing for a hero
// without a climb record. Entering floor 5 sets only `current_level`; floor 1 begins a new climb,
// and in the weekly tower also clears the total and both scores.
void BeginFloor(Tower tower, int32_t level) {
  const auto& climb = TheHero().*tower.climb;
  if (!climb) return;
  climb->current_level = level;
  if (level != 1) return;
  climb->OnChallengedAtFirst();
  if (tower.is_weekly) climb->current_total = climb->max_score = climb->rank_score = 0;
}

void EnterFloor(Tower tower, int32_t level, EntryCallback callback, bool is_show_loading) {
  Defer([=] {
    LogLevelStart(tower.is_weekly ? "infinite_weekly_single" : "infinite_single", 900 /* The Crooked Tower */, 1);
    Send({tower.enter, Params{{"request_level", Dec(level)}}, {is_show_loading, true}},
         Answer(callback, WebClientRespose::NoDungeonData), [=](const Reply& reply, auto& answer) {
           // Only the weekly tower gives -1 a meaning of its own. In the other one it goes on to
           // `TakeEntry`, and the caller gets `NoDungeonData`.
           if (tower.is_weekly && reply.Result().Code() == -1) return answer(WebClientRespose::NotAvailable);
           if (!TakeEntry(reply)) return;
           // The server counts what a climb has brought. One that doesn't say leaves it to the client.
           if (!reply.Update("tomb_dungeon", TheHero().*tower.climb)) BeginFloor(tower, level);
           answer(WebClientRespose::Success);
         });
  });
}

void ClearFloor(Tower tower, int32_t kills, ResultCallback callback, bool is_show_loading) {
  Defer([=] {
    LogLevelEnd("single", true);
    Params params = CurrentStageParams();
    params["monster_kill_count"] = Dec(kills);
    Send({tower.clear, params, {is_show_loading, true}}, Answer(callback, nullptr),
         [tower](const Reply& reply, auto& answer) {
           const auto result = CreditClear(reply);
           if (!result) return;
           NpcQuestChecker::NoteService(EQuestType::Explorer);
           // Has to come before the update, which brings the new count. The backup shares the old
           // record rather than copying it.
           TheHero().*tower.backup = TheHero().*tower.climb;
           reply.Update("tomb_dungeon", TheHero().*tower.climb);
           answer(result);
         });
  });
}

void EndClimb(Tower tower, int32_t kills, int32_t last_room_index, ClimbCallback callback) {
  Defer([=] {
    LogLevelEnd("single", false);
    Params params = CurrentStageParams();
    params["last_room_index"] = Dec(last_room_index);
    params["monster_kill_count"] = Dec(kills);
    Send({tower.fail, params}, Answer(callback, nullptr), [tower](const Reply& reply, auto& answer) {
      const auto climb = reply.ResultAs<DBGame_tb_player_tomb_raider>();
      if (climb) TheHero().*tower.climb = TheHero().*tower.backup = climb;
      // Set in both directions: a reply without a climb record marks the run as not reported, and
      // the callback gets none. Cleared floors don't set the flag in a tower, so this is where a
      // climb counts as reported.
      DungeonInfo::Instance()._is_reported = climb != nullptr;
      answer(climb);
    });
  });
}

void GetClimbers(Tower tower, int32_t offset, int32_t limit, TowerRankCallback callback) {
  SendForList({tower.ranking, Params{{"offset", Dec(offset)}, {"limit", Dec(limit)}}}, callback);
}

}  // namespace

void Infinite_EnterStage(int32_t request_level, EntryCallback callback, bool is_show_loading) {
  // Floors count from 1. A lower request never reaches the server, and its callback runs at once,
  // before this function returns.
  if (request_level >= 1) return EnterFloor(kTower, request_level, callback, is_show_loading);
  EditorDebug::LogError("error request_level");
  if (callback) callback(WebClientRespose::NoDungeonData);
}

void Infinite_ClearStage(int32_t monster_kill_count, ResultCallback callback, bool is_show_loading) {
  ClearFloor(kTower, monster_kill_count, callback, is_show_loading);
}

void Infinite_Fail(int32_t monster_kill_count, int32_t last_room_index, ClimbCallback callback) {
  EndClimb(kTower, monster_kill_count, last_room_index, callback);
}

void GetTombRader(int32_t offset, int32_t limit, TowerRankCallback callback) {
  GetClimbers(kTower, offset, limit, callback);
}

void Infinite_GetClimbsLeft_Weekly(Callback<int32_t> callback) {
  SendForCode({"/stage/get_climbs_left_weekly"}, callback);
}

void Infinite_EnterStage_Weekly(int32_t request_level, EntryCallback callback, bool is_show_loading) {
  EnterFloor(kWeeklyTower, request_level, callback, is_show_loading);
}

void Infinite_ClearStage_Weekly(int32_t monster_kill_count, ResultCallback callback, bool is_show_loading) {
  ClearFloor(kWeeklyTower, monster_kill_count, callback, is_show_loading);
}

void Infinite_Fail_Weekly(int32_t monster_kill_count, int32_t last_room_index, ClimbCallback callback) {
  EndClimb(kWeeklyTower, monster_kill_count, last_room_index, callback);
}

void GetTombRader_Weekly(int32_t offset, int32_t limit, TowerRankCallback callback) {
  GetClimbers(kWeeklyTower, offset, limit, callback);
}

}  // namespace WebClientController
