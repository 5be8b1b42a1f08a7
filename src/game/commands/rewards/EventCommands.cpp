/*
 * Exchanges snowflakes for progress in the snow collection and serves the arena's lists, sign-up
 * and reward. The snow commands store the returned collection in the hero, while the arena
 * commands keep nothing and hand everything to the callback.
 */
#include "game/commands/rewards/EventCommands.h"

#include "data/PlayedHero.h"
#include "data/lookups/Items.h"
#include "game/commands/Command.h"
#include "game/items/inventory/Inventory.h"
#include "records/Mail.h"
#include "records/Player.h"
#include "records/Pvp.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIOneLineNotice.h"

namespace WebClientController {

// ---- The snow collection ----

static bool TakeSnowCollection(const Reply& reply) {
  // Replaces the hero's collection only if the reply holds one, and returns whether it did, which
  // GiveEventSnow takes as the sign of success.
  const auto collection = reply.ResultAs<DBGame_tb_event_snow_collect>();
  if (collection) TheHero().event_snow_collect = collection;
  return collection != nullptr;
}

void GetEventSnow(Callback<> callback) { Send({"/event/get_snow", Params{{"id", "0"}}}, TakeSnowCollection, callback); }

void GiveEventSnow(Callback<> callback, int32_t itemCount) {
  const auto take = [itemCount](const Reply& reply) {
    // The snowflakes leave the bag only after the server has returned a collection; after a
    // failure the bag is unchanged. The amount is the one captured when sending.
    if (TakeSnowCollection(reply)) Inventory::Instance().ReduceInvenItem(ItemId::kSnowflake, itemCount);
  };
  Send({"/event/give_snow", Params{{"item_count", Dec(itemCount)}}}, take, callback);
}

// ---- The arena ----

static Request ArenaRequest(const char* path, int32_t game_id = 0) { return {path, Params{{"game_id", Dec(game_id)}}}; }

// The one arena request here that names a game; the others send the default `game_id` of 0.
void ArenaNvsNGetRules(int32_t game_id,
                       Callback<Records<DBGame_tb_pvp_nvsn_rule>, Records<DBGame_tb_pvp_nvsn_player>> callback) {
  Send(ArenaRequest("/arena/pvp_nvsn_get_rule", game_id), Answer(callback, {}, {}),
       [](const Reply& reply, auto& answer) {
         // Without a result both lists arrive empty, just as they would if the server had nothing
         // to list.
         if (reply.Has("result"))
           answer(reply.ListOf<DBGame_tb_pvp_nvsn_rule>("rule"), reply.ListOf<DBGame_tb_pvp_nvsn_player>("players"));
       });
}

// Passes on the code itself, so the caller can tell refusals apart, where ArenaNvsNCanJoin gives
// only yes or no.
void ArenaNvsNRegister(Callback<int32_t> callback) { SendForCode(ArenaRequest("/arena/pvp_nvsn_reg"), callback); }
void ArenaNvsNCanJoin(Callback<bool> callback) { SendForSuccess(ArenaRequest("/arena/pvp_nvsn_can_join"), callback); }

void ArenaNvsNGetReward(Callback<bool> callback) {
  Send(ArenaRequest("/arena/pvp_nvsn_get_reward"), Answer(callback, false), [](const Reply& reply, auto& answer) {
    if (!reply.Has("result")) return;
    // Only a refusal by the server is told here; a reply without a result ends in false with no
    // text from this handler.
    if (!reply.IsSuccess()) return Tell(360 /* This can't be claimed */);
    UIOneLineNotice::Noti_Received_Mailitem();
    answer(true);
  });
}

void ArenaNvsNGetRank(Callback<Records<DBGame_tb_pvp_nvsn_player_rank>, int32_t> callback) {
  Send(ArenaRequest("/arena/pvp_nvsn_rank"), Answer(callback, {}, 0), [](const Reply& reply, auto& answer) {
    // On failure the place is 0, together with an empty list.
    if (reply.Has("result")) answer(reply.ListOf<DBGame_tb_pvp_nvsn_player_rank>("players"), reply.Int("myrank"));
  });
}

void ArenaNvsNGetHistory(Callback<Records<DBGame_tb_pvp_nvsn_player_history>> callback) {
  SendForList(ArenaRequest("/arena/pvp_nvsn_history"), callback);
}

}  // namespace WebClientController
