#pragma once
#include "data/records/Record.h"
#include "game/commands/Callbacks.h"

struct DBGame_tb_player;

enum class EDailyQuestType : int32_t { None = 0, Today = 1, Weekly = 2, WeeklyHard = 3, All = 99 };

// The account's heroes: making, choosing and changing them.
namespace WebClientController {

// `dictionary` holds "player_name", "gender", "deco1" to "deco7", "answer1" to "answer5" and "choiceclass". The result
// is the new hero's id, or 0 and less for a refusal; none when the command has told the player why itself.
void CreatePlayer(engine::ValueMap dictionary, Callback<std::optional<int32_t> /*result*/> callback);
// `unique_id` is the hero's own, typed to confirm. The result is 1 when the hero is gone.
void DeletePlayer(int32_t player_id, const std::string& unique_id, Callback<int32_t /*result*/> callback);
// `dictionary` holds "gender" and "deco1" to "deco7".
void CustomizePlayer(engine::ValueMap dictionary, Callback<bool> callback);
// Makes a hero the selected one and builds its inventory. The result is 1 when it is loaded, -1 when the account is
// barred, else 0 or less; the player has been told of every failure.
void SelectAndLoadPlayer(int32_t id, Callback<int32_t /*result*/> callbackFinish);
// Reloads the account's list of heroes; none on failure.
void GetPlayers(Callback<const RecordMap<DBGame_tb_player>* /*players*/> callback);
// Loads one of the account's heroes, and stores it nowhere; none on failure.
void GetPlayer(int32_t player_id, Callback<std::shared_ptr<DBGame_tb_player>> callback);
// Fetches anew all that the selected hero owns, wherever it is kept: purse, experience, tickets, costumes, and every
// container of items. It is for whoever cannot tell, or mirror, what the server has given or taken.
void ReloadBelongings(Callback<bool /*reloaded*/> callback = {}, bool show_loading = true);
// Loads what anybody may see of a hero; none on failure.
void SelectViewPlayer(int32_t player_id, Callback<std::shared_ptr<DBGame_tb_player>> callback);
// An empty text is refused within the call.
void Player_WriteSelfIntroduction(const std::string& text, Callback<bool> callback);
void ChangePlayerName(const std::string& new_name, Callback<bool> callback);
void Player_UpdateRegion(int32_t region);
// Refreshes the tickets of the boss rush.
void Player_GetTickets(Callback<> callback = {});
void TutorialComplete(Callback<bool> callback);
// Reloads the daily and weekly quests of every type, and keeps the old ones as their backups.
void Player_GetDailyQuest(EDailyQuestType type, Callback<> callback);

}  // namespace WebClientController
