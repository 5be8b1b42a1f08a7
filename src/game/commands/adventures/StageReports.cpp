/*
 * Holds the steps that stage, tower and raid commands share: which run is current, how an entry
 * becomes that run, how a clear is credited, and what analytics hear of it. `TakeEntry` has to
 * succeed first, since `CurrentStageParams`, `CreditClear` and `LogLevelEnd` all read the run it
 * stored. Outside of a run they work on a blank record.
 */
#include "game/commands/adventures/StageReports.h"

#include "core/Analytics.h"
#include "core/Messages.h"
#include "data/lookups/Quests.h"
#include "data/lookups/Stages.h"
#include "data/records/ClearCounters.h"
#include "data/tables/TableManager.h"
#include "engine/core/Engine.h"
#include "engine/device/Attribution.h"
#include "game/commands/Command.h"
#include "game/commands/social/MailCommands.h"
#include "game/dungeon/DungeonInfo.h"
#include "records/Account.h"
#include "records/Player.h"
#include "records/Stage.h"

namespace WebClientController {

const DBGame_tb_player_stage& CurrentStage() {
  // Static, so that the reference outlives the call. Don't hold on to a reference from this
  // function across an entry, which may replace the record behind it.
  static const DBGame_tb_player_stage kNone;
  return TheHero().current_stage ? *TheHero().current_stage : kNone;
}

Params CurrentStageParams() {
  return {{"dungeon_id", Dec(CurrentStage().dungeon_id)}, {"stage_no", Dec(CurrentStage().stage_no)}};
}

bool TakeEntry(const Reply& reply) {
  // The order matters: a refused result stops at the first test and never reaches `current_stage`.
  return reply.Result().IsSuccess() && reply.Update("result", TheHero().current_stage);
}

std::shared_ptr<DBGame_DungeonClear_Result> CreditClear(const Reply& reply) {
  const auto result = reply.ResultAs<DBGame_DungeonClear_Result>();
  if (!result) return nullptr;
  DungeonInfo::Instance()._is_reported = !DungeonInfo::Instance().IsTower();  // a climb goes on
  DBGame_tb_player& hero = TheHero();
  // Must come before the credits below: with 1,000 gold and a result of 150, the backup keeps
  // 1,000 while the hero goes on to 1,150.
  BackupPlayerStat();
  hero.SetClearStage(CurrentStage().dungeon_id, CurrentStage().stage_no, result->remain_seconds);
  if (NoteVictory(hero)) ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnUpdateNpcQuest());
  hero._last_clear_result = result;
  if (result->gold > 0) hero.AddGold(result->gold);
  if (result->soul > 0) engine::Increase(TheAccount().user_cash_bonus, result->soul);
  if (reply.Update("stat", hero.stat)) hero.UpdatePlayerStat();
  if (result->guild_point > 0) GetPlayerMail({});  // they lie in one letter with those that still waited
  return result;
}

// ---- Analytics ----

void LogLevelStart(std::string_view content, int32_t dungeon_id, int32_t stage_no) {
  if (const auto* stage = FindStage(dungeon_id, stage_no))
    Analytics::LogEvent("level_start",
                        {{"content", content}, {"level_name", TableManager::GetString(stage->_stage_name)}});
}

void LogLevelEnd(std::string_view content, bool success, std::string_view name) {
  const auto* stage = FindStage(CurrentStage().dungeon_id, CurrentStage().stage_no);
  if (!stage) return;
  if (name.empty()) name = TableManager::GetString(stage->_stage_name);
  Analytics::LogEvent("level_end", {{"content", content}, {"level_name", name}, {"success", success ? 1 : 0}});
}

void LogClearReported(int32_t dungeon_id, int32_t stage_no, bool killed_boss) {
  // Dungeon ids that are not whole thousands, such as 6001, log nothing here.
  if (!FindStage(dungeon_id, stage_no) || dungeon_id % 1000 != 0) return;
  if (IsFieldId(dungeon_id)) Analytics::LogEvent("clear_field" + Dec(dungeon_id / 1000));
  // The number is counted from 6000: that id gives "clear_dungeon1", and 10000 gives
  // "clear_dungeon5", or "clear_boss5" with the boss killed.
  if (IsDungeonId(dungeon_id) && dungeon_id <= 10000)
    Analytics::LogEvent((killed_boss ? "clear_boss" : "clear_dungeon") + Dec(dungeon_id / 1000 - 5));

  // The first field and the first dungeon are followed stage by stage. Every fourth stage there is a boss's.
  if (dungeon_id == kFirstFieldId && stage_no <= 5) Analytics::LogEvent("clear_field1_" + Dec(stage_no));
  // Stage 8 gives "clear_boss1_2". Stage 7 gives "clear_dungeon1_6", as the one boss stage before
  // it is left out of the count.
  if (dungeon_id == kFirstDungeonId && stage_no <= 16)
    Analytics::LogEvent(stage_no % 4 == 0 ? "clear_boss1_" + Dec(stage_no / 4)
                                          : "clear_dungeon1_" + Dec(stage_no - stage_no / 4));
}

void LogClearAccepted(int32_t dungeon_id, int32_t stage_no) {
  static constexpr struct {
    int32_t dungeon_id, stage_no;
    const char* token;
  } kMilestones[] = {{1000, 5, "m2v7qd"},  {2000, 5, "c5j3ka"},  {3000, 5, "z9e1hy"},
                     {6000, 4, "b6t2mx"},  {6000, 8, "b6t2mx"},  {7000, 20, "f3p8wu"},
                     {8000, 20, "s1k6zg"}, {9000, 20, "v7r4ne"}, {10000, 20, "j2y9ft"}};
  // Stages 4 and 8 of 6000 share one token. Nothing here remembers earlier clears, so a repeated
  // one calls `Track` again.
  for (const auto& milestone : kMilestones)
    if (milestone.dungeon_id == dungeon_id && milestone.stage_no == stage_no)
      engine::Engine::Current().Get<engine::Attribution>().Track(milestone.token);
  if (dungeon_id == kMineId && stage_no >= 1 && stage_no <= 3) Analytics::LogEvent("clear_mine" + Dec(stage_no));
}

}  // namespace WebClientController
