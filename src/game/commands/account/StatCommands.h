#pragma once
#include "game/commands/Callbacks.h"

struct DBGame_tb_player_stat;

enum class EBuffOverwriteMode : int32_t { None = 0, Overwrite = 1, Overwrite_TimeAdd = 2 };

// The selected hero's attributes, achievements, skins, pets and lasting buffs.
namespace WebClientController {

// Spends stat points. The local record is the caller's to change.
void AddPlayerStat(int32_t str, int32_t dex, int32_t intelligence, int32_t wis, int32_t con, int32_t luk,
                   Callback<bool> callback);
// Replaces the hero's `stat`, and gives it to the hero on the scene.
void GetPlayerStat(Callback<bool> callback, bool is_show_loading = true);
// Loads anybody's attributes; none on failure.
void GetPlayerStatByName(const std::string& player_name, Callback<std::shared_ptr<DBGame_tb_player_stat>> callback,
                         bool is_show_loading = true);

// Reloads the hero's lifetime counters and the achievements that were claimed.
void PlayingStat_Get(Callback<> callback);
// Claims the next achievement of a counter, 0 to 13. The reward comes by mail.
void PlayingStatReward_Claim(int32_t type, Callback<> callback);

// Reloads the skins that the hero owns.
void GetPlayerSkin(Callback<bool> callback, bool is_show_loading = true);
void SetPlayerSkin(int32_t skin_id, Callback<bool> callback, bool is_show_loading = true);
void GetPlayerPets(Callback<bool> callback, bool is_show_loading = true);
// Pet 0 sends the pet home.
void SetPlayerPet(int32_t pet_id, Callback<bool> callback, bool is_show_loading = true);

void GetPlayerBuffs(Callback<bool> callback, bool is_show_loading = true);
// Fetches one buff that the server has granted into the hero's `buffs`.
void GetPlayerBuff(int32_t buff_id, Callback<bool> callback, bool is_show_loading = true);
void SetPlayerBuff(EBuffOverwriteMode mode, int32_t buff_id, float buff_value1, float buff_value2, float buff_value3,
                   float buff_value4, float buff_value5, int32_t seconds, Callback<bool> callback,
                   bool is_show_loading = true);

}  // namespace WebClientController
