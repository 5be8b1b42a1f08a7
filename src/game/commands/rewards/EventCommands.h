#pragma once
#include "game/commands/Callbacks.h"

struct DBGame_tb_pvp_nvsn_player;
struct DBGame_tb_pvp_nvsn_player_history;
struct DBGame_tb_pvp_nvsn_player_rank;
struct DBGame_tb_pvp_nvsn_rule;

// The snow collection, and the arena of many against many.
namespace WebClientController {

// Each brings the hero's `event_snow_collect` up to date.
void GetEventSnow(Callback<> callback = {});
void GiveEventSnow(Callback<> callback, int32_t itemCount);

// The coming games and who has signed up for them. Lists are empty when it failed.
void ArenaNvsNGetRules(int32_t game_id,
                       Callback<Records<DBGame_tb_pvp_nvsn_rule>, Records<DBGame_tb_pvp_nvsn_player>> callback = {});
// The callback gets the server's code, 1 for success.
void ArenaNvsNRegister(Callback<int32_t> callback = {});
void ArenaNvsNCanJoin(Callback<bool> callback = {});
void ArenaNvsNGetReward(Callback<bool> callback = {});
// The ranking, and the hero's own place.
void ArenaNvsNGetRank(Callback<Records<DBGame_tb_pvp_nvsn_player_rank>, int32_t> callback = {});
void ArenaNvsNGetHistory(Callback<Records<DBGame_tb_pvp_nvsn_player_history>> callback = {});

}  // namespace WebClientController
