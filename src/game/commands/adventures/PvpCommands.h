#pragma once
#include "game/commands/Callbacks.h"

struct DBGame_tb_player;
struct DBGame_tb_player_pvp_normal;
struct DBGame_tb_player_pvp_normal_challengers;
struct DBGame_tb_pvp_normal;
struct DBGame_tb_pvp_normal_rank;
struct DBGame_tb_pvp_normal_rankreward;

// The league in which heroes fight copies of other heroes. What comes back belongs to the caller.
namespace WebClientController {

using PvpStanding = std::shared_ptr<DBGame_tb_player_pvp_normal>;
using PvpChallengers = Records<DBGame_tb_player_pvp_normal_challengers>;  // by id, as their heroes are
using PvpRanking = Records<DBGame_tb_pvp_normal_rank>;

// The round, the hero's standing, the challengers, their heroes, the best, and the hero's own rank. When it failed the
// records are none.
void PVPNormal_GetInfo(Callback<std::shared_ptr<DBGame_tb_pvp_normal>, PvpStanding, PvpChallengers,
                                Records<DBGame_tb_player>, PvpRanking, std::shared_ptr<DBGame_tb_pvp_normal_rank>>
                           callback = {});
// The last answer is the price in soul stones, which the caller takes from the account. No standing: it failed.
void PVPNormal_RefreshChallengers(
    Callback<PvpStanding, PvpChallengers, Records<DBGame_tb_player>, int32_t> callback = {});
// Buys the day's tries back. No standing: it failed.
void PVPNormal_ResetTryCount(Callback<PvpStanding> callback = {});
// Collects the reward of one earlier round; none when no more wait.
void PVPNormal_GetPrevWeekReward(Callback<std::shared_ptr<DBGame_tb_pvp_normal_rankreward>> callback = {});
void PVPNormal_GetRank(Callback<std::optional<PvpRanking>> callback = {});
void PVPNormal_GetChallenger(int32_t player_id, Callback<std::shared_ptr<DBGame_tb_player>> callback = {});

// The callback hears whether the match may begin. A server need not say yes: any reply but a refusal will do.
void PVPNormal_BeginChallenge(int32_t challenger_id, Callback<bool> callback = {});
// The callback hears whether it was won, whether the reward went into the bags, the new standing (none: it failed), how
// many medals were earned and how many points. `refused` runs before it when the server has heard the report and
// turned it down.
void PVPNormal_FinishChallenge(int32_t challenger_id, bool is_win,
                               Callback<bool, bool, PvpStanding, int32_t, int32_t> callback = {},
                               Callback<> refused = {});

// Each brings the hero's `pvpnormal_store` up to date.
void PVPNormal_Store_GetItems(Callback<bool> callback = {});
void PVPNormal_Store_Buy(int32_t id, Callback<bool> callback = {});
void PVPNormal_Store_Refresh(Callback<bool> callback = {});

}  // namespace WebClientController
