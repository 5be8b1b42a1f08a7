#pragma once
#include "engine/value/Value.h"
#include "game/commands/Callbacks.h"

// How the entry into a stage ended.
enum class WebClientRespose : int32_t {
  Success = 1,
  Postponed = 0,       // not now, and the player has been told why: go on as if nothing had been asked
  NoDungeonData = -1,  // no reply, or one that makes no sense
  NotAvailable = -2,   // no entry is left
  NoMopupTicket = -5,
};

struct DBGame_DungeonClear_Result;

// Stages, played alone or in a party, and the boss rush.
namespace WebClientController {

// Notes gold, soul stones and the stat record in the hero's `backupdata_` fields, to show later what has changed.
void BackupPlayerStat();

using EntryCallback = Callback<WebClientRespose>;
// Gets none when the server did not take the report.
using ResultCallback = Callback<std::shared_ptr<DBGame_DungeonClear_Result>>;
// The `uid`s of the monsters of one kind that were killed in the run.
using MonsterUids = std::vector<std::string>;
// The five blessings that can be bought for a run, at 10 soul stones each.
using Boosts = std::array<bool, 5>;

// ---- Alone. An entry puts the run into the hero's `current_stage`, and reports tell of that one. ----

void EnterStage(int32_t dungeon_id, int32_t stage_no, Boosts boosts, EntryCallback callback = {},
                bool is_show_loading = true);
// Sweeps a cleared stage with so many tickets. On success the callback also gets what the server said of the gains.
void MopupStage(int32_t dungeon_id, int32_t stage_no, int32_t mopupTiekct,
                Callback<WebClientRespose, const engine::ValueMap*> callback = {}, bool show_loading = true,
                bool is_show_loading = true);
// Credits the result before the callback, and counts it for quests and missions after it.
void ClearStage(MonsterUids normal_monsters, MonsterUids elite_monsters, MonsterUids boss_monsters,
                ResultCallback callback = {}, bool is_show_loading = true);
void DeadInStage(ResultCallback callback = {});
void GiveUpStage(ResultCallback callback = {});

// ---- Loot. Nothing is sent once the run is finished. ----

// On success the callback also gets the rows of the bags that have changed.
using PickUpCallback = Callback<bool, const engine::ValueList*>;
void PickUpItemInStage(const std::string& item_uid, int32_t item_count, PickUpCallback callback = {});
void PickUpItemInStage(int32_t dungeon_id, int32_t stage_no, const std::string& item_uid, int32_t item_count,
                       bool showLoding, PickUpCallback callback = {});
void PickUpGoldInStage(int32_t dungeon_id, int32_t stage_no, const std::string& item_uid, bool showLoding,
                       Callback<bool> callback = {});

// ---- In a party ----

void Party_EnterStage(int32_t stage_id, EntryCallback callback = {}, bool is_show_loading = true);
void Party_ClearStage(MonsterUids normal_monsters, MonsterUids elite_monsters, MonsterUids boss_monsters,
                      ResultCallback callback = {}, bool is_show_loading = true);
void Party_DeadInStage(ResultCallback callback = {});
void Party_GiveUpStage(ResultCallback callback = {});

// ---- The boss rush. Its results are empty: what it gives is picked up. ----

// Answers once the tickets are up to date. Without a ticket it offers the cash shop.
void EnterBossRushStage(EntryCallback callback = {}, bool is_show_loading = true);
void ClearBossRushStage(ResultCallback callback = {}, bool is_show_loading = true);
void DeadInBossRushStage(ResultCallback callback = {});
void GiveUpBossRushStage(ResultCallback callback = {});

}  // namespace WebClientController
