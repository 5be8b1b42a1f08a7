#pragma once
#include "game/commands/Callbacks.h"

struct DBGame_tb_log_pvp;
struct DBGame_tb_stats_famous;
struct DBGame_tb_stats_market;

// What the village and the settings do for a hero: resets, boards, prayers, coupons, skins.
namespace WebClientController {

// The answers are those of the interview that made the hero.
void Reset_PlayerStat(bool use_gold, int32_t answer1, int32_t answer2, int32_t answer3, int32_t answer4,
                      int32_t answer5, Callback<bool> callback = {});
void Reset_PlayerPerk(bool use_gold, Callback<bool> callback = {});

void LoadStatistics_Pvp(Callback<std::optional<Records<DBGame_tb_log_pvp>>> callback = {});
void LoadStatistics_Market(int32_t type, Callback<std::shared_ptr<DBGame_tb_stats_market>> callback = {});
void LoadStatistics_Famous(Callback<std::shared_ptr<DBGame_tb_stats_famous>> callback = {});

void GetPrays(Callback<std::optional<std::vector<std::string>>> callback = {});
void WritePray(const std::string& pray, Callback<bool> callback = {});
void Request_PrayGift(Callback<bool> callback = {});

// The callback gets none for a coupon that is unknown or used: the player has then been told so.
void CheckCoupon(const std::string& coupon, Callback<std::optional<bool>> callback = {});
// Frees an item of its binding to the hero, for soul stones.
void Item_ChangeVested(int32_t inven_uid, Callback<bool> callback = {});
void UpgradeSkin(int32_t skin_id, Callback<bool> callback = {});
void RefundSkin(int32_t skin_id, Callback<bool> callback = {});

// Loads the account's `noti_` switches.
void GetNotification(Callback<> callback = {});
// `key` is "market", "mail", "pray" or "guild".
void SetNotification(const std::string& key, bool noti_market);

// Reviews go to the platform's store: the server is told nothing.
inline void Write_GameReview() {}

}  // namespace WebClientController
