/*
 * Runs the card on which one item is bought or sold in a chosen amount. Either _store_item or
 * _inven_item is set, and a null _store_item means a sale; the two Init methods set this before
 * Begin, which reads it. Each change of the amount calls Refresh, which works out the money before
 * and after the deal. Every trade finishes in Hide, which also runs the caller's callback.
 */
#include "ui/items/trade/UIPanel_ItemTrade.h"

#include "core/EditorDebug.h"
#include "data/PlayedHero.h"
#include "game/items/ItemTool.h"
#include "game/items/inventory/Inventory.h"
#include "records/Account.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"
#include "ui/items/ItemScreens.h"

using namespace ItemScreens;

REGISTER_COMPONENT(UIPanel_ItemTrade);
OPERATIONS(UIPanel_ItemTrade, OnClick_Buy, OnClick_Buy_All, OnClick_Sell, OnClick_Sell_All, OnBtnClose);

namespace {

// What one piece does to the money that it is traded for.
struct Deal {
  int64_t purse, price;
  bool is_gold;
};

Deal DealOf(const Slot_Store& product) {
  // A gold price of at least 1 takes precedence over a cash price. A product with neither counts
  // as a cash deal at price 0, that is, free.
  if (product._item_buy_price_for_gold >= 1) return {TheHero().gold, product._item_buy_price_for_gold, true};
  return {TheAccount().Cash(), std::max(product._item_buy_price_for_cash, 0), false};
}

}  // namespace

void UIPanel_ItemTrade::AskToBuy(std::shared_ptr<Slot_Store> product, SlotPointer target) {
  // The pointers are captured by value, so product and target stay alive until the panel is ready.
  OpenPanel<UIPanel_ItemTrade>(EUIPanelType::Panel_ItemTrade, [=](auto& trade) { trade.InitItemBuy(product, target); });
}

void UIPanel_ItemTrade::AskToSell(SlotPointer slot) {
  OpenPanel<UIPanel_ItemTrade>(EUIPanelType::Panel_ItemTrade, [=](auto& trade) { trade.InitItemSell(slot); });
}

void UIPanel_ItemTrade::Buy(const std::shared_ptr<Slot_Store>& product, int32_t count, SlotPointer target) {
  Inventory& inventory = Inventory::Instance();
  // Only the general request takes the target slot; for weapons and equipment it goes unused.
  if (product->_store_type == EStoreType::Weapons) {
    inventory.RequestPacket_BuyPlayerShopItemWeapon(product, count);
  } else if (product->_store_type == EStoreType::Equipments) {
    inventory.RequestPacket_BuyPlayerShopItemDefense(product, count);
  } else {
    inventory.RequestPacket_BuyStoreItem(product, count, std::move(target));
  }
}

int32_t UIPanel_ItemTrade::MostToBuy(const Slot_Store& product) {
  constexpr int64_t kMostAtOnce = 99;
  const Inventory& inventory = Inventory::Instance();
  const auto& row = *product._itemInfo->_baseInfo;
  // A free slot makes room for one full stack. Without one, only the gaps in stacks of the same
  // item count.
  const int32_t room = inventory.GetInvenEmptySlot() ? row._item_max : inventory.GetInvenEmptySpaceInSameItem(row._key);
  const Deal deal = DealOf(product);
  // Held between 1 and 99, so an empty purse does not by itself bring the result to 0. A purse of
  // 1000 at price 80 allows 12, a purse of 50 still allows 1, and a free product is limited to 1
  // at a time. Testing the price also avoids a division by zero.
  const int64_t affordable = std::clamp<int64_t>(deal.price ? deal.purse / deal.price : 1, 1, kMostAtOnce);
  return std::min({product._remain, room, static_cast<int32_t>(affordable)});
}

void UIPanel_ItemTrade::InitItemBuy(std::shared_ptr<Slot_Store> product, SlotPointer target,
                                    std::function<void()> onFinished) {
  if (!RowIn(product)) return Hide();
  _store_item = std::move(product);
  _target_slot = std::move(target);
  _inven_item = nullptr;
  Begin(*_store_item, MostToBuy(*_store_item), std::move(onFinished));
  if (_amount->Most() >= 1) return;
  // The second text tells the player to sell something here, which makes sense only where the
  // store buys.
  Inventory::Instance()._storePermission == StorePermission::BuyOnly
      ? TellOfFullBags(201 /* Your bags are full */)
      : TellInBox(246905 /* Your bags are full. Sell something from them here */);
  // Begin has already stored onFinished, so the caller hears of the end even though nothing was
  // bought.
  Hide();
}

void UIPanel_ItemTrade::InitItemSell(SlotPointer slot, std::function<void()> onFinished) {
  if (!RowIn(slot)) return Hide();
  _store_item = nullptr;
  _inven_item = std::move(slot);
  Begin(*_inven_item, _inven_item->_item_count, std::move(onFinished));
}

void UIPanel_ItemTrade::Begin(const Slot& slot, int32_t most, std::function<void()> onFinished) {
  _onFinished = std::move(onFinished);
  // These read _store_item to choose the side, so the slot pointers must be set before Begin is
  // called.
  _wrapper_buy->SetActive(_store_item != nullptr);
  _wrapper_sell->SetActive(_store_item == nullptr);
  _item_slot->SetItem(slot.ItemKey());
  ItemTool::SetItemText(*_item_name, TableManager::GetItemName(slot.ItemKey()), slot._itemInfo.get());
  _amount->wording = _store_item ? "<color=#00cc00><size=50>{0}</size></color> / {1}"
                                 : "<color=#00cc00><size=50>{0}</size></color> /{1}";
  // Connected before the chooser begins, because its first Set already reports a change and so
  // fills in the money texts.
  _amount->changed = Bind(this, &UIPanel_ItemTrade::Refresh);
  _amount->Begin(most);
}

void UIPanel_ItemTrade::Refresh() {
  // A sale needs the item's row for its price, so without one the texts stay as they are.
  if (!_store_item && !RowIn(_inven_item)) return;
  const Deal deal = _store_item ? DealOf(*_store_item) : Deal{TheHero().gold, RowIn(_inven_item)->_sell_price, true};
  const int64_t total = deal.price * _amount->Amount();
  // Hidden only for a free purchase, where no money changes hands.
  _purse->SetActive(deal.price > 0 || !_store_item);
  _gold_icon->SetActive(deal.is_gold);
  _cash_icon->SetActive(!deal.is_gold);
  _text_old->SetText(engine::Format("{0:N0}", deal.purse));
  _text_changed->SetText(engine::Format(_store_item ? "- {0:N0}" : "+ {0:N0}", total));
  // Buying 12 at 80 with 1000 shows 1000, - 960 and 40. With a purse of 50, a single piece at 80
  // shows -30, because the amount never falls below 1 for lack of money. The addition saturates so
  // that a sale cannot overflow a very full purse.
  _text_new->SetText(engine::Format("{0:N0}", engine::SaturatingAdd(deal.purse, _store_item ? -total : total)));
}

// The card may show the sum for a single piece, so the question names the whole one.
void UIPanel_ItemTrade::AskForAll(int32_t question, const Slot& slot, int64_t price,
                                  void (UIPanel_ItemTrade::*trade)(int32_t)) {
  // Fixed when the question is asked, so the count that is traded is the one the player read and
  // confirmed.
  const int32_t count = _amount->Most();
  const std::string goods =
      TableManager::GetString(1259 /* {0} x {1} */, TableManager::GetItemName(slot.ItemKey()), count);
  // The member pointer decides whether the confirmed count goes to FinishPurchase or FinishSale.
  AskThen(TableManager::GetString(question, goods, price * count),
          Bind(this, [this, trade, count] { (this->*trade)(count); }));
}

void UIPanel_ItemTrade::OnClick_Buy_All() {
  // Without a product there is nothing to ask about; FinishPurchase then logs the error and closes
  // the panel without sending a request.
  if (!_store_item) return FinishPurchase(0);
  const Deal deal = DealOf(*_store_item);
  const int32_t question = deal.is_gold ? 1250 /* Buy {0} for {1} gold? */ : 236045 /* Buy {0} for {1} soul stones? */;
  AskForAll(question, *_store_item, deal.price, &UIPanel_ItemTrade::FinishPurchase);
}

void UIPanel_ItemTrade::OnClick_Sell_All() {
  const auto* row = RowIn(_inven_item);
  if (!row) return FinishSale(0);
  AskForAll(236046 /* Sell {0} for {1} gold? */, *_inven_item, row->_sell_price, &UIPanel_ItemTrade::FinishSale);
}

void UIPanel_ItemTrade::FinishPurchase(int32_t count) {
  if (_store_item) {
    Buy(_store_item, count, _target_slot);
  } else {
    EditorDebug::LogError("No Store Item");
  }
  // The panel closes right after sending and does not wait for the outcome.
  Hide();
}

void UIPanel_ItemTrade::FinishSale(int32_t count) {
  if (_inven_item) {
    Inventory::Instance().RequestPacket_SellMyInventory(_inven_item, count);
  } else {
    EditorDebug::LogError("No Inven Item");
  }
  Hide();
}

void UIPanel_ItemTrade::Hide() {
  UIPanel_Base::Hide();
  // The callback is taken out of the member before it runs. It can therefore run only once, and if
  // it opens this panel again, the new callback is not overwritten.
  if (const auto finished = std::exchange(_onFinished, nullptr)) finished();
}

void UIPanel_ItemTrade::OnBtnClose(bool isSound) {
  if (isSound) PlayButtonSound();
  Hide();
}

void UIPanel_ItemTrade::LockCommands(bool locked) {
  // Covers both button groups, so it does not matter which side is showing.
  for (const auto& buttons : {_wrapper_buy, _wrapper_sell}) engine::SetButtonsInteractable(*buttons, !locked, true);
}
