#pragma once
#include "game/commands/Callbacks.h"

struct DBGame_tb_player_auction;
struct DBGame_tb_player_auction_sold;

// The price of one piece. The remainder is dropped, and every cost on the market is reckoned from this.
int64_t UnitPrice(const DBGame_tb_player_auction& listing);

// The market on which players sell to each other. The lists arrive in `GlobalData::_userMarket`.
namespace WebClientController {

// Searches the listings; pages after the first are appended. `order_by`: 0 newest, 1 oldest, 2 dearest, 3 cheapest.
void Market_GetListAll(int32_t offset, int32_t limit, int32_t item_min_level, int32_t item_max_level,
                       const std::vector<int32_t>& itemidList, bool weapon, bool defense, bool accessory, bool food,
                       bool potion, bool tool, bool gem, bool ore, bool material, bool skillbook, bool rune, bool etc,
                       int32_t order_by, Callback<bool> callback);
void Market_GetMyItemList(int32_t offset, int32_t limit, Callback<bool> callback);
void Market_GetMySoldItemList(int32_t offset, int32_t limit, Callback<bool> callback);
void GetAuctionLogs(int32_t offset, int32_t limit, Callback<bool> callback);

// `item_price` is for all pieces together. They are the caller's to take out of the bag.
void Market_AddItem(int32_t inven_uid, int32_t itemKey, int32_t item_count, int64_t item_price,
                    Callback<bool> callback);
void Market_ModifyItemPrice(int32_t auction_uid, int32_t item_count, int64_t item_price, Callback<bool> callback);
// Takes the pieces back, and reloads the bags.
void Market_CancelItem(int32_t auction_uid, Callback<bool> callback);
void Market_DiscardItem(int32_t auction_uid, Callback<bool> callback);

// Pays, and reduces the listing. The result is 1 when it is bought; the pieces are the caller's to put into the bags.
void Market_BuyItem(std::shared_ptr<DBGame_tb_player_auction> item, int32_t amount,
                    Callback<bool /*answered*/, int32_t /*result*/> callback);

// Collect what sales have brought: 0 or less for nothing, none without an answer. The gold is the caller's to add.
void Market_GetAllPayments(Callback<std::optional<int64_t> /*gold*/> callback);
void Market_GetPayments(std::shared_ptr<DBGame_tb_player_auction_sold> item, Callback<int64_t /*gold*/> callback);

}  // namespace WebClientController
