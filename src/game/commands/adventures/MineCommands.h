#pragma once
#include "game/commands/Callbacks.h"

struct DBGame_tb_item;
struct DBGame_tb_player_mine_chest;
struct DBGame_tb_player_mine_upgrade;

// The chests and the stages of the mine. Lists belong to the caller, and are empty when it failed.
namespace WebClientController {

void Mine_Get_Chests(Callback<Records<DBGame_tb_player_mine_chest>> callback = {});
// Starts the chest's time. The callback gets the chest as it is now; none when it failed.
void Mine_Unlock_Chests(const DBGame_tb_player_mine_chest& chest,
                        Callback<std::shared_ptr<DBGame_tb_player_mine_chest>> callback = {});
// Opens it, and answers with what was in it once the bags are reloaded.
void Mine_Claim_Chests(const DBGame_tb_player_mine_chest& chest, Callback<bool, Records<DBGame_tb_item>> callback = {});

void Mine_Get_Upgrade_State(Callback<Records<DBGame_tb_player_mine_upgrade>> callback = {});
// Raises the `dungeon_level` of the given record, and takes the price out of the bags.
void Mine_Upgrade_Stage(std::shared_ptr<DBGame_tb_player_mine_upgrade> stage, Callback<bool> callback = {});

}  // namespace WebClientController
