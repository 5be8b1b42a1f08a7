/*
 * Sends the requests of the collection book and puts what comes back into the hero's lists. A full
 * load replaces both lists, while raising a piece exchanges one entry. The hero is updated before
 * the caller is answered, so a callback that redraws the book reads the new state.
 */
#include "game/commands/items/CollectionCommands.h"

#include "core/EnumName.h"
#include "game/commands/Command.h"
#include "game/hero/Player.h"
#include "game/items/inventory/Inventory.h"
#include "records/Player.h"

namespace WebClientController {

void GetCollectionItem(Callback<bool> callback, bool show_loading) {
  const auto take = [](const Reply& reply, auto& answer) {
    // A reply that isn't accepted leaves both lists as they were.
    if (!reply.IsAccepted()) return;
    TheHero().collection_item = reply.ListOf<DBGame_tb_player_collection_item>("collection_item");
    TheHero().collection_stat = reply.ListOf<DBGame_tb_player_collection_stat>("collection_stat");
    answer(true);
  };
  Load({"/item/get_collection", Params(), {show_loading, false}}, Answer(callback, false), take);
}

void ReloadCollection(bool show_loading) {
  GetCollectionItem([](bool) { Inventory::Instance().CheckCollection(); }, show_loading);
}

void CollectionItemGradeup(int32_t item_id, Callback<const engine::ValueMap*> callback) {
  Send({"/item/collection_item_grade_up", Params{{"item_id", Dec(item_id)}}, kWaitWithoutBar},
       Answer(callback, nullptr), [](const Reply& reply, auto& answer) {
         if (!reply.Has("result")) return;
         DBGame_tb_player& hero = TheHero();
         reply.Update("collection_stat", hero.collection_stat);
         if (const auto raised = reply.Map("collection_item").As<DBGame_tb_player_collection_item>()) {
           // The entry with the same item id goes first, so the raised piece doesn't stand beside
           // its old self. It moves to the end, so positions in this list don't last.
           std::erase_if(hero.collection_item, [&](const auto& item) { return item->item_id == raised->item_id; });
           hero.collection_item.push_back(raised);
         }
         answer(reply.map());
       });
}

void CollectionStatLevelUp(EItemType group, Callback<const engine::ValueMap*> callback) {
  Send({"/item/collection_stat_level_up", Params{{"group", EnumName(group)}}, kWaitWithoutBar},
       Answer(callback, nullptr), [](const Reply& reply, auto& answer) {
         if (!reply.Has("result")) return;
         // The status is refreshed after the list has changed, and only if a player exists;
         // without one the new stats are still kept.
         if (reply.Update("collection_stat", TheHero().collection_stat) && Player::Instance())
           Player::Instance()->RefreshStatus();
         answer(reply.map());
       });
}

}  // namespace WebClientController
