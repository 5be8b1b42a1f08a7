#pragma once
#include "engine/value/Value.h"
#include "game/commands/Callbacks.h"

struct DBGame_tb_player_offline_reward;
struct DBGame_tb_pvp_normal_rank;
struct DBGame_tb_raid_rank;
struct DBGame_tb_rank_gold;
struct DBGame_tb_rank_level;

// How a hero grows, and how it compares: rankings, gains while away, upgrades, guide missions.
namespace WebClientController {

// The rows of the ranking "level", "gold", "raid" or "pvp_normal"; the first alternative when it failed.
using RankRows = std::variant<std::monostate, Records<DBGame_tb_rank_level>, Records<DBGame_tb_rank_gold>,
                              Records<DBGame_tb_raid_rank>, Records<DBGame_tb_pvp_normal_rank>>;
// The callback also gets the hero's own place.
void GetRanks(const std::string& type, Callback<RankRows, int32_t> callback = {});

// The callback gets whatever the server says; anything but nothing means that rewards wait.
void GetOfflineInfo(Callback<const engine::Value&> callback = {});
// Collects them, and tells for how long the hero was away. Crediting them is the caller's part.
void GetOfflineRewards(Callback<std::optional<Records<DBGame_tb_player_offline_reward>>, int32_t> callback = {});

// Buys one step with soul stones (1, 0) or gold (0, 1), which the caller takes away. The callback gets the server's
// code, 1 for success, and the upgrade that has risen.
void UpgradePlayerBuy(int32_t use_soul, int32_t use_gold, Callback<int32_t, int32_t> callback = {});
// The stats to which the interview's answers are added: strength, intelligence, constitution, wisdom, dexterity and
// luck. All are 0 when it failed.
void Roll_PlayerStat(int32_t answer1, int32_t answer2, int32_t answer3, int32_t answer4, int32_t answer5,
                     Callback<int32_t, int32_t, int32_t, int32_t, int32_t, int32_t> callback = {});

// Each brings the hero's `guide_mission` up to date. The callback gets the server's code, 1 for success.
void GetGuideMission(Callback<int32_t> callback = {});
void GetGuideMissionReward(int32_t missionIndex, Callback<int32_t> callback = {});
void GetGuideMissionSectionReward(int32_t sectionIndex, Callback<int32_t> callback = {});
void GetGuideMissionSectionReward(Callback<int32_t> callback = {});

}  // namespace WebClientController
