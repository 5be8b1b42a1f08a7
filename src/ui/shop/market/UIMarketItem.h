#pragma once
#include "game/commands/items/MarketCommands.h"
#include "records/Shop.h"
#include "ui/framework/Widgets.h"
#include "ui/items/ItemButton.h"

using Listing = std::shared_ptr<DBGame_tb_player_auction>;
using SoldListing = std::shared_ptr<DBGame_tb_player_auction_sold>;

// Makes a slot that shows the goods of a listing.
std::shared_ptr<Slot_Market> MakeListingSlot(const DBGame_tb_player_auction& listing);
// Begins a letter about these goods.
void WriteToSeller(const Slot_Market& goods);

// A row of the market: a listing, or a sale that waits to be paid out, with the buttons that fit it.
class UIMarketItem final : public Component {
 public:
  // Gives the row one of the two, and draws it.
  void Set(Listing listing, SoldListing sale);
  void Refresh();

  void OnClick_TryBuy() { PassOn(eventItemBuy, !IsOwn()); }
  void OnClick_TryCancel() { PassOn(eventItemCancelSell, IsOwn()); }
  void OnClick_Discard() { PassOn(eventItemDiscard, IsOwn()); }
  void OnClick_ChangePrice() { PassOn(eventItemChangePrice, IsOwn()); }
  void OnClick_GetPayment();
  void OnClick_ItemDetail();

  std::function<void(Listing)> eventItemBuy, eventItemCancelSell, eventItemChangePrice, eventItemDiscard;
  std::function<void(SoldListing)> eventItemGetPayment;

  FIELDS(Component, _item_icon_back, _item_icon, _item_rune_icon, _item_name, _item_count, _item_price, _item_seller,
         _item_enddate, _item_upgrade, _item_discount, _btn_cancel_sell, _btn_discard, _btn_change_price, _btn_buy,
         _btn_get_payment)

 private:
  bool IsOwn() const;
  void PassOn(std::function<void(Listing)> event, bool is_allowed);
  // Answers a button on the item's page. The row may show another listing by then.
  void OnItemBtn(Listing listing, EItemButtonType button, const SlotPointer& slot);
  void ShowItem(int32_t item_id, const std::shared_ptr<DBGame_tb_item_option>& options);
  void ShowListing(const DBGame_tb_player_auction& listing);
  void ShowDiscount(const DBGame_tb_player_auction& listing);
  void ShowOwnersButtons(const DBGame_tb_player_auction& listing);
  void ShowSale(const DBGame_tb_player_auction_sold& sale);

  Ref<Image> _item_icon_back, _item_icon, _item_rune_icon;
  Ref<Text> _item_name, _item_count, _item_price, _item_seller, _item_enddate, _item_upgrade, _item_discount;
  Ref<SceneObject> _btn_cancel_sell, _btn_discard, _btn_change_price, _btn_buy, _btn_get_payment;
  Listing _auction_item;
  SoldListing _sold_item;
  Job<> _withdrawal_ends;
};
