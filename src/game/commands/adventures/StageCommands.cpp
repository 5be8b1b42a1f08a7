/*
 * Takes the hero through stages and the boss rush, alone or in a party: entering, sweeping,
 * clearing, failing and picking up loot. An accepted entry stores the run in the hero's
 * `current_stage`, and the reports that follow read their ids from there, so they have to come
 * after it. Gains from a clear or a sweep are credited before the callback runs, which can then
 * compare the new values with the `backupdata_` fields. Where a handler returns without answering,
 * the caller gets the failure values given to `Answer`.
 */
#include "game/commands/adventures/StageCommands.h"

#include "core/Analytics.h"
#include "core/GameOption.h"
#include "core/time/TimeUtils.h"
#include "data/PlayedHero.h"
#include "data/lookups/Prices.h"
#include "data/records/ClearCounters.h"
#include "data/tables/TableManager.h"
#include "game/commands/Command.h"
#include "game/commands/account/CharacterCommands.h"
#include "game/commands/adventures/StageReports.h"
#include "game/commands/items/ItemCommands.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/items/inventory/Inventory.h"
#include "records/Account.h"
#include "records/Item.h"
#include "records/Player.h"
#include "records/Stage.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"

namespace WebClientController {

using enum WebClientRespose;

// The stat record is cloned, so that a later change to the hero's own one doesn't reach the
// backup; `hero.stat` must be set, as it is dereferenced. Call this before crediting anything, or
// the gain is already part of the backup.
void BackupPlayerStat() {
  DBGame_tb_player& hero = TheHero();
  hero.backupdata_gold = hero.gold;
  hero.backupdata_user_cash = TheAccount().user_cash;
  hero.backupdata_user_cash_bonus = TheAccount().user_cash_bonus;
  hero.backupdata_stat = std::make_shared<DBGame_tb_player_stat>(*hero.stat);
}

// ---- Entering ----

static Params EntryParams(int32_t dungeon_id, int32_t stage_no) {
  return {{"time", Dec(Utils::GetCurrentTimestamp())}, {"dungeon_id", Dec(dungeon_id)}, {"stage_no", Dec(stage_no)}};
}

static WebClientRespose TellTimeToWait(const Reply& entry, std::string_view until_what) {
  TellInBox(Utils::GetRemainTimeString(entry.Int64("remain_seconds"), until_what));
  return Postponed;
}

// Tells the player why a stage cannot be entered or swept, where the server has said so.
static WebClientRespose ExplainRefusedEntry(const Reply& entry) {
  // Code -1 comes with `remain_seconds` for the box and -2 gets its own message. Any other code,
  // such as -7, ends as `NoDungeonData` without a word to the player.
  if (entry.Code() == -1) return TellTimeToWait(entry, TableManager::GetString(256029 /* until the boss comes back */));
  if (entry.Code() != -2) return NoDungeonData;
  Tell(3058 /* You can't go in there any more today */);
  return NotAvailable;
}

static void TakeEntriesLeft(const Reply& entry) {
  DBGame_tb_player& hero = TheHero();
  // Kept before the updates, so that a changed `stage_limit_ticket` can be logged as the use of an
  // extra entry. A hero who had no ticket record before logs nothing.
  const auto old_tickets = hero.stages_extra_enter_ticket;
  entry.Update("stages_enter_limit", hero.stages_enter_limit);
  entry.Update("stage_extra_ticket", hero.stages_extra_enter_ticket);
  if (old_tickets && old_tickets->stage_limit_ticket != hero.stages_extra_enter_ticket->stage_limit_ticket)
    Analytics::LogEvent("use_enter");
}

void EnterStage(int32_t dungeon_id, int32_t stage_no, Boosts boosts, EntryCallback callback, bool is_show_loading) {
  Defer([=] {
    LogLevelStart("single", dungeon_id, stage_no);
    Params params = EntryParams(dungeon_id, stage_no);
    for (size_t i = 0; i < boosts.size(); ++i) params["boost" + std::to_string(i)] = Flag(boosts[i]);
    Send({"/stage/enter_v2", params, {is_show_loading, true}}, Answer(callback, NoDungeonData),
         [=](const Reply& reply, auto& answer) {
           if (!TakeEntry(reply)) return answer(ExplainRefusedEntry(reply.Result()));
           TakeEntriesLeft(reply.Result());
           GameOption::Instance().last_dungeon_boost = boosts;
           if (dungeon_id == kRaidId) Analytics::LogEvent("enter_raid");
           // The client lowers its own cash once per blessing bought: with two of the five set,
           // `kStageBoost` is taken twice. This comes before the answer, so that the callback
           // finds the lower balance.
           for (const bool is_bought : boosts)
             if (is_bought) TheAccount().UseCash_ClientOnly(Prices::kStageBoost);
           answer(Success);
         });
  });
}

// Puts the sweep's outcome into the hero, the ticket counts and the bags. `MopupStage` must have
// made its backup of the stats before this, as `stat` is updated here.
static void TakeSweep(const Reply& sweep) {
  DBGame_tb_player& hero = TheHero();
  if (sweep.Update("stat", hero.stat)) hero.UpdatePlayerStat();
  TakeEntriesLeft(sweep);
  sweep.Update("stages_mopping_ticket", hero.stages_mopping_ticket);
  Inventory::Instance().TakeRows(sweep);
  Player_GetDailyQuest(EDailyQuestType::All, {});
  Analytics::LogEvent("use_swipe");
}

// Only a real result with code 0 counts as `Postponed`; a missing one must not pass for it. Code
// -5 is the sweep's own, for too few tickets, and the rest are read as for an entry: -2 becomes
// `NotAvailable`, for example.
static WebClientRespose ExplainRefusedSweep(const Reply& sweep) {
  if (sweep && sweep.Code() == 0) return Postponed;
  if (sweep.Code() != -5) return ExplainRefusedEntry(sweep);
  Tell(3212 /* You don't have enough sweeping tickets */);
  return NoMopupTicket;
}

void MopupStage(int32_t dungeon_id, int32_t stage_no, int32_t mopupTiekct,
                Callback<WebClientRespose, const engine::ValueMap*> callback, bool show_loading, bool is_show_loading) {
  Defer([=] {
    LogLevelStart("single", dungeon_id, stage_no);
    Params params = EntryParams(dungeon_id, stage_no);
    params["mop_up_ticket"] = Dec(mopupTiekct);
    Send({"/stage/mop_up", params, {show_loading, is_show_loading}}, Answer(callback, NoDungeonData, nullptr),
         [](const Reply& reply, auto& answer) {
           if (auto* ui = UIManager::Instance()) ui->ShowWait(true);  // until the transport moves on
           if (!reply) return;
           // Cloned before `TakeSweep` updates the stats, and so done even for a sweep that is
           // then refused. Gold and cash are not noted here, unlike in `BackupPlayerStat`.
           TheHero().backupdata_stat = std::make_shared<DBGame_tb_player_stat>(*TheHero().stat);
           // A sweep passes through the same `TakeEntry` as a real entry, so a success also
           // updates the hero's `current_stage`.
           if (!TakeEntry(reply)) return answer(ExplainRefusedSweep(reply.Result()), nullptr);
           TakeSweep(reply.Result());
           answer(Success, reply.Result().map());
         });
  });
}

void Party_EnterStage(int32_t stage_id, EntryCallback callback, bool is_show_loading) {
  Send({"/party/stage/enter", Params{{"stage_id", Dec(stage_id)}}, {is_show_loading, true}},
       Answer(callback, NoDungeonData), [](const Reply& reply, auto& answer) {
         // Looked at before `TakeEntry`, since a wait can be explained to the player. Other
         // refusals return without an answer and leave the caller with `NoDungeonData`.
         if (reply.Result().Code() == -1)
           return answer(TellTimeToWait(reply.Result(), TableManager::GetString(434 /* until you can go in again */)));
         if (!TakeEntry(reply)) return;
         // Logged after the entry, unlike in `EnterStage`: the request knows only `stage_id`, and
         // the dungeon and stage numbers come with the run in the reply.
         LogLevelStart("party", CurrentStage().dungeon_id, CurrentStage().stage_no);
         answer(Success);
       });
}

// ---- Clearing ----

static engine::ValueList AllKills(const MonsterUids& normal, const MonsterUids& elite, const MonsterUids& boss) {
  engine::ValueList all;
  for (const MonsterUids* kind : {&normal, &elite, &boss}) all.insert(all.end(), kind->begin(), kind->end());
  return all;
}

void ClearStage(MonsterUids normal_monsters, MonsterUids elite_monsters, MonsterUids boss_monsters,
                ResultCallback callback, bool is_show_loading) {
  Defer([=] {
    const DBGame_tb_player_stage& stage = CurrentStage();
    // Copied into a value of its own, because the reply arrives later, when `current_stage` may
    // hold another run. With 12 normal monsters, 2 elites and 1 boss killed, the three counts are
    // 12, 2 and 1, while the request lists all 15 uids in that order.
    const StageClear clear{stage.dungeon_id, stage.stage_no, static_cast<int32_t>(normal_monsters.size()),
                           static_cast<int32_t>(elite_monsters.size()), static_cast<int32_t>(boss_monsters.size())};
    LogClearReported(stage.dungeon_id, stage.stage_no, clear.boss_kills > 0);
    const Params params{{"monsters", AllKills(normal_monsters, elite_monsters, boss_monsters)},
                        {"time", Dec(Utils::GetCurrentTimestamp())},
                        {"id", stage.id},
                        {"dungeon_id", stage.dungeon_id},
                        {"stage_no", stage.stage_no}};
    Send({"/stage/clear_v4", params, {is_show_loading, true}}, Answer(callback, nullptr),
         [clear](const Reply& reply, auto& answer) {
           const auto result = CreditClear(reply);
           if (!result) return;
           LogClearAccepted(clear.dungeon_id, clear.stage_no);
           // The gains are credited by now. The counting for quests and missions follows the
           // answer, and is skipped when the reply has no result.
           answer(result);
           if (!result->rewards.empty()) Item_GetPlayerInventory({}, false);  // they are in the bags already
           CountClearForQuests(TheHero(), clear);
           CountClearForMissions(TheHero(), clear);
         });
  });
}

void Party_ClearStage(MonsterUids normal_monsters, MonsterUids elite_monsters, MonsterUids boss_monsters,
                      ResultCallback callback, bool is_show_loading) {
  LogLevelEnd("party", true);
  const Params params{{"monsters", AllKills(normal_monsters, elite_monsters, boss_monsters)},
                      {"dungeon_id", Dec(CurrentStage().dungeon_id)},
                      {"stage_no", Dec(CurrentStage().stage_no)}};
  Send({"/party/stage/clear", params, {is_show_loading, true}}, Answer(callback, nullptr),
       [](const Reply& reply, auto& answer) {
         // `CreditClear` has to run first, so that gold, cash and stats are up to date when the
         // callback gets the result.
         if (CreditClear(reply)) answer(reply.ResultAs<DBGame_DungeonClear_Result>());
       });
}

// ---- Dying and giving up ----

// What the result lists was picked up on the way and is the hero's already: the backup tells what there was before.
static void ReportFailedRun(const char* path, std::string_view content, ResultCallback callback) {
  LogLevelEnd(content, false);
  Send({path, CurrentStageParams()}, Answer(callback, nullptr), [](const Reply& reply, auto& answer) {
    const auto result = reply.ResultAs<DBGame_DungeonClear_Result>();
    if (!result) return;
    DungeonInfo::Instance()._is_reported = true;
    DBGame_tb_player& hero = TheHero();
    // Worked out backwards: with 1,500 gold now and 200 in the result, the backup says 1,300 and
    // the hero's gold stays at 1,500. Adding the result here, as `CreditClear` does, would count
    // it twice.
    hero.backupdata_gold = hero.gold - result->gold;
    hero.backupdata_user_cash_bonus = TheAccount().user_cash_bonus - result->soul;
    hero.backupdata_stat = std::make_shared<DBGame_tb_player_stat>(*hero.stat);
    answer(result);
  });
}

void DeadInStage(ResultCallback callback) {
  Defer([=] { ReportFailedRun("/stage/die", "single", callback); });
}

void GiveUpStage(ResultCallback callback) {
  Defer([=] { ReportFailedRun("/stage/giveup", "single", callback); });
}

void Party_DeadInStage(ResultCallback callback) { ReportFailedRun("/party/stage/die", "party", callback); }
void Party_GiveUpStage(ResultCallback callback) { ReportFailedRun("/party/stage/giveup", "party", callback); }

// ---- Loot ----

static void NoticeFailedPickUp(const Reply& reply) {
  if (!reply || !reply.ExpectResult()) Tell(210 /* That didn't work */);
}

void PickUpItemInStage(const std::string& item_uid, int32_t item_count, PickUpCallback callback) {
  PickUpItemInStage(CurrentStage().dungeon_id, CurrentStage().stage_no, item_uid, item_count, false, callback);
}

void PickUpItemInStage(int32_t dungeon_id, int32_t stage_no, const std::string& item_uid, int32_t item_count,
                       bool showLoding, PickUpCallback callback) {
  Answer caller(callback, false, nullptr);
  // Refused on the spot, without a request. `caller` is made first so that the callback still
  // hears of it, with false and no rows.
  if (item_count < 1 || DungeonInfo::Instance()._finish_dungeon) return caller.Fail();
  const Params params{{"p1", dungeon_id}, {"p2", stage_no}, {"p3", item_uid}, {"p4", item_count}};
  Send({"/stage/pickup", params, {showLoding, true}, true}, caller, [](const Reply& reply, auto& answer) {
    NoticeFailedPickUp(reply);
    if (const engine::ValueList* rows = reply.List("result")) answer(true, rows);
  });
}

void PickUpGoldInStage(int32_t dungeon_id, int32_t stage_no, const std::string& item_uid, bool showLoding,
                       Callback<bool> callback) {
  Answer caller(callback, false);
  if (DungeonInfo::Instance()._finish_dungeon) return caller.Fail();
  const Params params{{"p1", dungeon_id}, {"p2", stage_no}, {"p3", item_uid}};
  Send({"/stage/pickup_gold", params, {showLoding, true}, true}, caller, [](const Reply& reply, auto& answer) {
    NoticeFailedPickUp(reply);
    answer(reply.IsSuccess());
  });
}

// ---- The boss rush ----

static void OfferBossRushTickets() {
  UIManager* ui = UIManager::Instance();
  if (!ui) return;
  const auto answered = [](bool confirmed) {
    if (confirmed) OpenPanel(EUIPanelType::Panel_CashShop);
  };
  ui->ShowMessageBox(TableManager::GetString(1950 /* You have no tickets left. Visit the shop? */),
                     EMessageBoxType::ConfirmCancel, answered, TableManager::GetString(1739 /* To the shop */),
                     TableManager::GetString(1289 /* Cancel */));
}

void EnterBossRushStage(EntryCallback callback, bool is_show_loading) {
  Defer([=] {
    Analytics::LogEvent("level_start", {{"content", "single"}, {"level_name", "bossrush"}});
    Send({"/stage/bossrush/enter", Params{{"t", "t"}}, {is_show_loading, true}}, Answer(callback, NoDungeonData),
         [](const Reply& reply, auto& answer) {
           // `Postpone` takes the answer out of this handler, so that Success is given only when
           // `Player_GetTickets` calls back.
           if (TakeEntry(reply)) return Player_GetTickets([entered = answer.Postpone()] { entered(Success); });
           // Only -1 leads to the offer of tickets. Other refusals return unanswered, and the
           // caller gets `NoDungeonData`.
           if (reply.Result().Code() != -1) return;
           OfferBossRushTickets();
           answer(Postponed);
         });
  });
}

static void ReportBossRush(Request request, bool is_cleared, ResultCallback callback) {
  LogLevelEnd("single", is_cleared, "bossrush");
  Send(std::move(request), Answer(callback, nullptr), [](const Reply& reply, auto& answer) {
    if (!reply.ExpectResult() || !reply.IsAccepted()) return;
    DungeonInfo::Instance()._is_reported = true;
    // An empty result rather than none: whether it gets an object is how the callback tells a
    // report that was taken from one that wasn't.
    answer(std::make_shared<DBGame_DungeonClear_Result>());
  });
}

void ClearBossRushStage(ResultCallback callback, bool is_show_loading) {
  Defer([=] {
    const Params params{{"dungeon_id", CurrentStage().dungeon_id}, {"stage_no", CurrentStage().stage_no}};
    ReportBossRush({"/stage/bossrush/clear", params, {is_show_loading, true}}, true, callback);
  });
}

void DeadInBossRushStage(ResultCallback callback) {
  Defer([=] { ReportBossRush({"/stage/bossrush/die", CurrentStageParams()}, false, callback); });
}

void GiveUpBossRushStage(ResultCallback callback) {
  Defer([=] { ReportBossRush({"/stage/bossrush/giveup", CurrentStageParams()}, false, callback); });
}

}  // namespace WebClientController
