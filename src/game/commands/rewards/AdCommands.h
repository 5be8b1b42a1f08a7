#pragma once
#include "game/commands/Callbacks.h"

struct DBGame_tb_player_free_with_ad;
struct DBGame_tb_player_pass_right;
struct DBGame_tb_player_pass_season;
struct DBGame_tb_player_pass_stageclear;

// What is given for watching an advertisement, and the season pass.
namespace WebClientController {

// Asks whether an advertisement of a kind, such as "GoldBox", may be watched; and claims its reward afterwards.
void CheckRewardVideo(const std::string& type, Callback<bool> callback = {});
void RewardVideo(const std::string& type, int32_t value, Callback<bool> callback = {});

// The free items of the cash shop: check, show the advertisement, claim. The reward comes by mail.
void FreeItemWithAd_Get(Callback<Records<DBGame_tb_player_free_with_ad>> callback = {});
void FreeItemWithAd_Check(int32_t id, Callback<bool> callback = {});
// The callback also gets the seconds until the next claim: a day when this one failed.
void FreeItemWithAd_Claim(int32_t id, Callback<bool, int32_t> callback = {});

// Right and season are none when it failed. If nobody has tapped for it, play goes on meanwhile.
void PassStageClear_Get(
    Callback<Records<DBGame_tb_player_pass_stageclear>, std::shared_ptr<DBGame_tb_player_pass_right>,
             std::shared_ptr<DBGame_tb_player_pass_season>>
        callback = {},
    bool is_tapped_for = true);
// `claim_type` is 0 for the step's free reward, 1 for that of an advertisement, 2 for the paid one.
void PassStageClear_Claim(int32_t step, int32_t claim_type, Callback<bool> callback = {});

// The callback gets the server's code, 1 for success.
void CashShop_Buy_Soul(int32_t item_key, Callback<int32_t> callback = {});

}  // namespace WebClientController
