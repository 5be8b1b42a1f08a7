/*
 * Runs the market between players: searching, selling, buying and collecting payments. The loaders
 * put their records into the UsersMarket held by GlobalData, replacing a list or adding a page to
 * it. Buying and collecting a single payment then edit those lists, finding a record by its shared
 * pointer, so one from before a reload is simply not found. Costs and new prices are reckoned with
 * UnitPrice. Buying takes the gold off the hero here, while collected gold is handed to the
 * callback.
 */
#include "game/commands/items/MarketCommands.h"

#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "data/tables/TableManager.h"
#include "engine/value/Numbers.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/commands/Command.h"
#include "game/commands/items/ItemCommands.h"
#include "game/hero/Player.h"
#include "game/quests/NpcQuestChecker.h"
#include "records/Player.h"
#include "records/Shop.h"
#include "tables/Item.h"
#include "ui/framework/Screens.h"

// A listing without pieces gives 0 instead of dividing by zero. A price of 1000 for 3 pieces gives
// 333.
int64_t UnitPrice(const DBGame_tb_player_auction& listing) {
  return listing.item_count > 0 ? listing.price / listing.item_count : 0;
}

namespace WebClientController {

static constexpr int32_t kMarketFailed = 420, kListingIsGone = 419;

static UsersMarket& TheMarket() { return *GlobalData::Instance()._userMarket; }

// ---- Lists ----

static Params MarketPage(int32_t offset, int32_t limit) { return {{"offset", Dec(offset)}, {"limit", Dec(limit)}}; }

template <class Record>
static void LoadMarketList(Request request, Records<Record> UsersMarket::*list, bool appends, Callback<bool> callback) {
  Send(std::move(request), Answer(callback, false), [list, appends](const Reply& reply, auto& answer) {
    // This check comes before the clearing, so a reply without a list leaves the old records in
    // place. An empty list is a proper answer: it clears the records on a first page and still
    // answers true.
    if (!reply.List("result")) return;
    Records<Record>& records = TheMarket().*list;
    if (!appends) records.clear();
    std::ranges::move(reply.ListOf<Record>("result"), std::back_inserter(records));
    answer(true);
  });
}

void Market_GetListAll(int32_t offset, int32_t limit, int32_t item_min_level, int32_t item_max_level,
                       const std::vector<int32_t>& itemidList, bool weapon, bool defense, bool accessory, bool food,
                       bool potion, bool tool, bool gem, bool ore, bool material, bool skillbook, bool rune, bool etc,
                       int32_t order_by, Callback<bool> callback) {
  Params params = MarketPage(offset, limit);
  params["item_min_level"] = Dec(item_min_level);
  params["item_max_level"] = Dec(item_max_level);
  const std::pair<const char*, bool> categories[] = {{"weapon", weapon},
                                                     {"defense", defense},
                                                     {"accessory", accessory},
                                                     {"food", food},
                                                     {"potion", potion},
                                                     {"tool", tool},
                                                     {"gem", gem},
                                                     {"ore", ore},
                                                     {"material", material},
                                                     {"skillbook", skillbook},
                                                     {"rune", rune},
                                                     {"etc", etc}};
  for (const auto& [key, is_wanted] : categories) params[key] = Flag(is_wanted);
  // 0 gives date_start descending, 1 date_start ascending, 2 the price per piece descending and 3
  // the same ascending: the half picks the column, an odd number the direction. A value outside 0
  // to 3 leaves both keys out.
  if (order_by >= 0 && order_by <= 3) {
    params["order_by"] = order_by < 2 ? "date_start" : "price/item_count";
    params["order_asc"] = Flag(order_by % 2 == 1);
  }
  std::string ids;
  // Ids 5 and 9 become "5,9". With no ids the key is left out.
  for (const int32_t id : itemidList) ids += (ids.empty() ? "" : ",") + Dec(id);
  if (!ids.empty()) params["item_ids"] = ids;
  LoadMarketList({"/item/auction/list", std::move(params)}, &UsersMarket::buy_itemlist, offset != 0, callback);
}

// The own listings and the sold ones replace their list whatever the offset, unlike the search and
// the logs, which append when the offset is not 0.
void Market_GetMyItemList(int32_t offset, int32_t limit, Callback<bool> callback) {
  LoadMarketList({"/item/auction/mylist", MarketPage(offset, limit)}, &UsersMarket::sell_itemlist, false, callback);
}
void Market_GetMySoldItemList(int32_t offset, int32_t limit, Callback<bool> callback) {
  LoadMarketList({"/item/auction/mysoldlist", MarketPage(offset, limit)}, &UsersMarket::sold_itemlist, false, callback);
}
void GetAuctionLogs(int32_t offset, int32_t limit, Callback<bool> callback) {
  LoadMarketList({"/item/auction/logs", MarketPage(offset, limit)}, &UsersMarket::logs, offset != 0, callback);
}

// ---- Selling ----

static bool HasWiderStall() {
  const Player* player = Player::Instance();
  return player &&
         (player->pBuffs().HasBuff(EBufType::Perk_18_Moon_2_0) || player->pBuffs().HasBuff(EBufType::Perk_18_Moon_2_1));
}

static void ExplainRefusedListing(int32_t code, int32_t item_id) {
  // Market_AddItem calls this for replies with a result before it looks at success, so a code
  // without a case shows nothing.
  switch (code) {
    case 0: return Tell(414 /* It couldn't be put up for sale */);
    case -1: return Tell(413 /* That item can't be found */);
    case -2:
      return Tell(TableManager::GetString(412 /* {0} can't be sold here */, Table_Item_Base::GetItem(item_id)
                                                                                ? TableManager::GetItemName(item_id)
                                                                                : "___"));
    case -3: return TellInBox(411 /* Not enough gold for the fee */);
    case -4: return HasWiderStall() ? Tell(409 /* That stall is full, too */) : TellInBox(410 /* No more at once */);
  }
}

void Market_AddItem(int32_t inven_uid, int32_t itemKey, int32_t item_count, int64_t item_price,
                    Callback<bool> callback) {
  Answer caller(callback, false);
  // The smallest of the four must be at least 1. They are compared as 64-bit values because the
  // price may exceed 32 bits, as 5000000000 does.
  if (std::min<int64_t>({inven_uid, itemKey, item_count, item_price}) < 1) return caller.Fail();
  // `itemKey` is not sent; it serves the text of a refusal.
  const Params params{{"inven_uid", Dec(inven_uid)}, {"item_count", Dec(item_count)}, {"item_price", Dec(item_price)}};
  Send({"/item/auction/add", params}, caller, [itemKey](const Reply& reply, auto& answer) {
    if (reply.ExpectResult()) ExplainRefusedListing(reply.Code(), itemKey);
    if (reply.IsSuccess()) NpcQuestChecker::NoteService(EQuestType::Market_Register);
    answer(reply.IsSuccess());
  });
}

static Request ListingRequest(const char* path, int32_t auction_uid) {
  return {path, Params{{"auction_uid", Dec(auction_uid)}}};
}

// The price is for so many pieces. Some of them may have been sold meanwhile.
void Market_ModifyItemPrice(int32_t auction_uid, int32_t item_count, int64_t item_price, Callback<bool> callback) {
  if (std::min<int64_t>({auction_uid, item_count, item_price}) < 1) return Answer(callback, false).Fail();
  const Params params{
      {"auction_uid", Dec(auction_uid)}, {"item_count", Dec(item_count)}, {"item_price", Dec(item_price)}};
  SendForSuccess({"/item/auction/modify", params}, callback);
}

void Market_CancelItem(int32_t auction_uid, Callback<bool> callback) {
  Send(ListingRequest("/item/auction/cancel_sell", auction_uid), Answer(callback, false),
       [](const Reply& reply, auto& answer) {
         if (!reply.ExpectResult()) return;
         // The answer is postponed until the bags have been fetched, so the caller can find the
         // returned pieces there. It is true whatever the reload brings, because the sale has been
         // cancelled either way.
         if (reply.IsSuccess())
           return Item_GetPlayerInventory([callback = answer.Postpone()](bool) { callback(true); });
         TellRefusalInBox(
             reply.Code(),
             {{0, kMarketFailed}, {-1, kListingIsGone}, {-2, 422 /* Bags are full */}, {-3, 421 /* Not yet */}});
       });
}

void Market_DiscardItem(int32_t auction_uid, Callback<bool> callback) {
  Send(ListingRequest("/item/auction/discard", auction_uid), Answer(callback, false),
       [](const Reply& reply, auto& answer) {
         if (!reply.ExpectResult()) return;
         TellRefusal(reply.Code(), {{1, 423 /* It is off the market */}, {-1, 424 /* No longer on offer */}},
                     kMarketFailed);
         answer(reply.IsSuccess());
       });
}

void Market_GetAllPayments(Callback<std::optional<int64_t>> callback) {
  Send({"/item/auction/get_all_payments"}, Answer(callback, std::nullopt), [](const Reply& reply, auto& answer) {
    if (!reply.ExpectResult()) return;
    // One collection is noted once, however many sales it covers. A result of 0 or less goes to
    // the caller as it is, and nullopt is kept for a missing answer.
    if (reply.Int64("result") > 0) NpcQuestChecker::NoteService(EQuestType::Market_Sell);
    answer(reply.Int64("result"));
  });
}

void Market_GetPayments(std::shared_ptr<DBGame_tb_player_auction_sold> item, Callback<int64_t> callback) {
  Answer caller(callback, 0);
  if (!item) return caller.Fail();
  Send(ListingRequest("/item/auction/get_payment", item->id), caller, [item](const Reply& reply, auto& answer) {
    if (!reply.ExpectResult()) return;
    // With 0 or less the record stays in the sold list, so its payment can be asked for again.
    if (reply.Int64("result") > 0) {
      std::erase(TheMarket().sold_itemlist, item);
      NpcQuestChecker::NoteService(EQuestType::Market_Sell);
    }
    answer(reply.Int64("result"));
  });
}

// ---- Buying ----

// The listing keeps its discount.
static void Reprice(DBGame_tb_player_auction& listing, int32_t pieces) {
  // With 1000 for 10 pieces, an original price of 1250 and 6 pieces left, the price becomes 600
  // and the original 600 * 1250 / 1000 = 750. Both steps need the old figures, so price and count
  // are written last. A price of 0 is kept out of the division.
  const int64_t price = UnitPrice(listing) * pieces;
  if (listing.price > 0)
    listing.price_origin =
        engine::ToInt64(engine::RoundToEven(static_cast<double>(price) * listing.price_origin / listing.price));
  listing.price = price;
  listing.item_count = pieces;
}

static void ReduceListing(const std::shared_ptr<DBGame_tb_player_auction>& listing, int32_t amount) {
  auto& listings = TheMarket().buy_itemlist;
  // The list may have been reloaded since the purchase was sent; the listing is then no longer in
  // it and is left alone.
  if (std::ranges::find(listings, listing) == listings.end()) return;
  if (amount >= listing->item_count)
    std::erase(listings, listing);
  else
    Reprice(*listing, listing->item_count - amount);
}

void Market_BuyItem(std::shared_ptr<DBGame_tb_player_auction> item, int32_t amount, Callback<bool, int32_t> callback) {
  constexpr int32_t kSoldOut = -2;
  Answer caller(callback, false, 0);
  if (!item || std::min<int64_t>({item->item_count, item->price, item->price_origin}) < 1) return caller.Fail();
  // The price goes along as it is known here, so that one changed meanwhile can be refused with
  // -3.
  const Params params{{"auction_uid", Dec(item->id)}, {"request_price", Dec(item->price)}, {"amount", Dec(amount)}};
  Send({"/item/auction/buy", params}, caller, [=](const Reply& reply, auto& answer) {
    if (!reply.ExpectResult()) return;
    if (reply.IsSuccess()) {
      const int64_t cost = UnitPrice(*item) * amount;
      ShowChange({.gold = -cost});
      TheHero().AddGold(-cost);
      NpcQuestChecker::NoteService(EQuestType::Market_Buy);
    }
    TellRefusalInBox(reply.Code(), {{0, kMarketFailed},
                                    {-1, 200 /* Not enough gold */},
                                    {kSoldOut, kListingIsGone},
                                    {-3, 418 /* The price has changed */},
                                    {-4, 417 /* Bags are full */},
                                    {-5, 416 /* Not that many left */},
                                    {-6, 415 /* Your own goods */}});
    // Buying all the pieces removes the listing, buying some reprices the rest. When another
    // refusal reports remaining pieces, the listing is brought to that count: 4 left of 10 for
    // 1000 makes it 4 for 400.
    if (reply.IsSuccess() || reply.Code() == kSoldOut)
      ReduceListing(item, amount);
    else if (reply.Int("remains") > 0)
      Reprice(*item, reply.Int("remains"));
    // True says that the server answered, a refusal included; the code tells whether the goods
    // were bought.
    answer(true, reply.Code());
  });
}

}  // namespace WebClientController
