/*
 * Sends the requests for trading and, where goods are loaded, writes the reply into the hero's
 * `store_items` before the store slots are rebuilt and listeners are told. The hero's own two
 * shops share one set of functions, and a PlayerShop tells those which paths, list and countdown
 * to use. NPC goods go through one table of categories instead. The values given to Answer after
 * the callback are what the caller gets when a handler returns without answering, so a bare
 * `return` in a handler means failure.
 */
#include "game/commands/items/StoreCommands.h"

#include "app/scenes/Scenes.h"
#include "core/Messages.h"
#include "data/PlayedHero.h"
#include "data/lookups/Prices.h"
#include "game/commands/Command.h"
#include "game/items/inventory/Inventory.h"
#include "game/quests/NpcQuestChecker.h"
#include "game/realtime/QvClient.h"
#include "records/Account.h"
#include "records/Player.h"
#include "records/Shop.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIOneLineNotice.h"

namespace WebClientController {
namespace {

using Goods = Records<DBGame_tb_data_store_item> StoreItems::*;

// Shown when a paid refresh is refused with -1, and for every purchase in the hero's own shops
// that is answered without success.
constexpr int32_t kLacksSoulStones = 447;

// One of the hero's own two stocks.
struct PlayerShop {
  // Members are literals and member pointers, so handlers can capture a PlayerShop by value and
  // still use it when the reply comes.
  const char *get, *refresh, *buy;  // paths
  Goods goods;
  int32_t DBGame_tb_data_shop_renewtime::*remains;
};
constexpr PlayerShop kWeaponShop{"/item/get_player_shop_weapons", "/item/refresh_player_shop_weapons",
                                 "/item/buy_player_shop_weapons", &StoreItems::weapons,
                                 &DBGame_tb_data_shop_renewtime::weapon_remains};
constexpr PlayerShop kDefenseShop{"/item/get_player_shop_defense", "/item/refresh_player_shop_defense",
                                  "/item/buy_player_shop_defense", &StoreItems::equipments,
                                  &DBGame_tb_data_shop_renewtime::defense_remains};

// Each name serves twice: as the category a caller asks for and as the key of the list in the
// reply.
constexpr std::pair<std::string_view, Goods> kNpcGoods[] = {{"mapobject_items", &StoreItems::mapobject_items},
                                                            {"consumable_items", &StoreItems::consumable_items},
                                                            {"foods", &StoreItems::foods},
                                                            {"basic_skillbook", &StoreItems::basic_skillbook},
                                                            {"normal_skillbook", &StoreItems::normal_skillbook}};

// Creates the stores on first use, so callers need no null check for them. The records inside,
// such as `renew_player_shop`, are not created here.
StoreItems& TheStores() {
  auto& stores = TheHero().store_items;
  if (!stores) stores = std::make_shared<StoreItems>();
  return *stores;
}

// The slots come first, so that whoever hears the broadcast finds them already rebuilt.
void RebuildStores() {
  Inventory::Instance().Init_StoreSlots_WithDB();
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnChangedInven());
}

// Replaces the whole list, but only if the reply has the key; otherwise the rows held so far stay.
void TakeGoods(const Reply& stock, std::string_view key, Goods goods) {
  if (stock.Has(key)) TheStores().*goods = stock.ListOf<DBGame_tb_data_store_item>(key);
}

void TakeStock(const PlayerShop& shop, const Reply& stock) {
  stock.Update("renewtime", TheStores().renew_player_shop);
  TakeGoods(stock, "items", shop.goods);
  RebuildStores();
}

void LoadPlayerShop(const PlayerShop& shop, Callback<bool> callback) {
  Send({shop.get, Params{{"tmp", "0"}}}, Answer(callback, false), [shop](const Reply& reply, auto& answer) {
    if (!reply.Result() || !reply.IsAccepted()) return;
    TakeStock(shop, reply.Result());
    answer(true);
  });
}

// Reads the countdown before anything is sent, so `renew_player_shop` must already be there from
// an earlier load.
void RefreshPlayerShop(const PlayerShop& shop, Callback<bool> callback) {
  Answer caller(callback, false);
  // With 600 seconds remaining the refresh is paid; at 0 it is free and the soul stones are not
  // looked at.
  const bool is_paid = (*TheStores().renew_player_shop).*shop.remains > 0;
  if (is_paid && TheAccount().Cash() < Prices::kPlayerShopRefresh) {
    OfferCashShop(378 /* Not enough soul stones. Visit the shop? */);
    return caller.Fail();
  }
  Send({shop.refresh, Params{{"use_soulstone", Flag(is_paid)}}}, caller,
       [shop, is_paid](const Reply& reply, auto& answer) {
         const Reply stock = reply.Result();
         if (!stock.IsSuccess()) return TellRefusal(stock.Code(), {{-1, kLacksSoulStones}});
         TakeStock(shop, stock);
         // Goes by the `is_paid` captured before sending. TakeStock has just stored the new renew
         // times, so reading the countdown again here could charge for a draw that was free: 0
         // when asked, 3600 after the reply.
         if (is_paid) PaySoulStones(Prices::kPlayerShopRefresh);
         answer(true);
       });
}

// The handler keeps its own copy of the offer, because the slots may be rebuilt before the reply
// arrives.
void BuyInPlayerShop(const PlayerShop& shop, const Slot_Store& offer, Callback<bool> callback) {
  Send({shop.buy, Params{{"id", offer._id}}}, Answer(callback, false), [shop, offer](const Reply& reply, auto& answer) {
    if (!reply.Has("result")) return;
    if (!reply.IsSuccess()) return Tell(kLacksSoulStones);
    PaySoulStones(offer._item_buy_price_for_cash);
    NpcQuestChecker::NoteService(EQuestType::Item_Buy);
    UIOneLineNotice::Noti_Received_Mailitem();
    // The answer goes out before the row is removed, so the callback must not expect the list to
    // be shorter yet.
    answer(true);

    // Nothing is removed when the list no longer has this row, for instance after a refresh in
    // between. The purchase still counts, but the notice and the rebuild are skipped.
    if (std::erase_if(TheStores().*shop.goods, [&](const auto& row) { return row->id == offer._id; }) == 0) return;
    const auto* item = Table_Item_Base::GetItem(offer.ItemKey());
    if (item && item->_rarity == EEquipRarity::Legend && QvClient::Instance())
      QvClient::Instance()->WorldEvent_GetItemNotice(item->_key, "get", "");
    RebuildStores();
  });
}

// The list that a category's reply replaces, also when it names none.
Goods GoodsOfCategory(std::string_view category) {
  // "foods" gives the foods list; a name outside the table, such as "weapons", falls back to
  // `mapobject_items`.
  const auto found = std::ranges::find(kNpcGoods, category, [](const auto& list) { return list.first; });
  return found == std::end(kNpcGoods) ? &StoreItems::mapobject_items : found->second;
}

}  // namespace

void GetPlayerShopWeapons(Callback<bool> callback) { LoadPlayerShop(kWeaponShop, callback); }
void GetPlayerShopDefense(Callback<bool> callback) { LoadPlayerShop(kDefenseShop, callback); }
void RefreshPlayerShopWeapons(Callback<bool> callback) { RefreshPlayerShop(kWeaponShop, callback); }
void RefreshPlayerShopDefense(Callback<bool> callback) { RefreshPlayerShop(kDefenseShop, callback); }

// The count is ignored: the request carries only the offer's id.
void BuyItemInPlayerShopWeapons(const Slot_Store& store_item, int32_t, Callback<bool> callback) {
  BuyInPlayerShop(kWeaponShop, store_item, callback);
}
void BuyItemInPlayerShopDefense(const Slot_Store& store_item, int32_t, Callback<bool> callback) {
  BuyInPlayerShop(kDefenseShop, store_item, callback);
}

void GetStoreItems(int32_t seller_id, Callback<bool> callback, const std::string& category) {
  Answer caller(callback, false);
  // An empty list does not count as loaded, so it is asked for again. This early answer leaves the
  // slots as they are.
  if (category == "consumable_items" && !TheStores().consumable_items.empty()) return caller(true);
  Send({"/store", Params{{"category", category}, {"seller_id", Dec(seller_id)}}}, caller,
       [asked = GoodsOfCategory(category)](const Reply& reply, auto& answer) {
         const Reply stock = reply.Result();
         // Must stay ahead of the clearing below, so that a failed request leaves the old goods in
         // place.
         if (!stock || !reply.IsAccepted()) return;
         (TheStores().*asked).clear();
         int32_t& restocking = TheHero().remain_seconds_to_store_refreshing;
         // Without a countdown in the reply the largest value stands in, about 68 years, so that
         // an old countdown does not run on.
         if (!stock.Update("remain_seconds", restocking)) restocking = INT32_MAX;
         // Takes whichever lists the reply brings. If "foods" was asked for and only
         // "basic_skillbook" comes, foods stays empty from the clearing, the skillbooks are
         // replaced and the other lists keep their rows.
         for (const auto& [key, goods] : kNpcGoods) TakeGoods(stock, key, goods);
         RebuildStores();
         answer(true);
       });
}

void SellItemInStore(int32_t slot_uid, int32_t item_id, int32_t count, Callback<int32_t> callback) {
  Answer caller(callback, 0);
  if (Scene_Base::Is<Scene_Dungeon>()) {
    Tell(371 /* Nobody to trade with down here */);
    return caller.Fail();
  }
  const Params params{{"item_uid", Dec(slot_uid)}, {"item_id", Dec(item_id)}, {"item_count", Dec(count)}};
  Send({"/store/sell", params}, caller, [](const Reply& reply, auto& answer) {
    // Any reply with a result passes its code on, so the caller has to check that it is above 0.
    // Refusals under "error" are told to the player here and leave the caller with 0.
    if (reply.Has("result")) {
      NpcQuestChecker::NoteService(EQuestType::Item_Sell);
      return answer(reply.Code());
    }
    if (!reply.Has("error")) return Tell(202 /* That didn't work */);
    // Offering what the merchant does not buy is ordinary play, and no error.
    engine::LogWarning("game", "the merchant refuses to buy: " + reply.Text("error"));
    TellRefusal(reply.Int("error"),
                {{-1, 372 /* You can't sell this */}, {-2, 373 /* Not that many */}, {-3, 365 /* Not found */}},
                202 /* That didn't work */);
  });
}

void BuyItemInStore(const Slot_Store& slot, int32_t count, const Slot* target_slot,
                    Callback<const engine::ValueMap*, int32_t> callback) {
  constexpr int32_t kCategory = 1;
  Answer caller(callback, nullptr, 0);
  // With 5 remaining, counts from 0 to 5 pass and 6 fails without a request.
  if (count < 0 || count > slot._remain || slot.ItemKey() == 0) return caller.Fail();
  const Params params{{"item_category", Dec(kCategory)},
                      {"mapobject_id", Dec(slot._mapobject_id)},
                      {"id", Dec(slot._id)},
                      {"item_id", Dec(slot.ItemKey())},
                      {"item_count", Dec(count)},
                      {"target_slot", target_slot ? Dec(target_slot->_id) : ""}};
  Send({"/store/buy", params}, caller, [=](const Reply& reply, auto& answer) {
    if (reply.Has("result")) NpcQuestChecker::NoteService(EQuestType::Item_Buy);
    // Any reply is handed over, a refusal included, so the caller must look for the result before
    // changing bag or gold.
    if (reply) answer(reply.map(), kCategory);
  });
}

}  // namespace WebClientController
