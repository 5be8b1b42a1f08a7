#pragma once
#include "ui/framework/UIPanel_Base.h"
#include "ui/framework/parts/AmountChooser.h"
#include "ui/items/ItemButton.h"
#include "ui/items/cells/UIBaseItemSlot.h"

// Asks how many to buy from a store or to sell to it, and shows what that does to the purse.
class UIPanel_ItemTrade final : public UIPanel_Base {
 public:
  // Both show the panel and begin.
  static void AskToBuy(std::shared_ptr<Slot_Store> product, SlotPointer target = nullptr);
  static void AskToSell(SlotPointer slot);
  // Sends the request that fits the product's store.
  static void Buy(const std::shared_ptr<Slot_Store>& product, int32_t count, SlotPointer target);
  // How many can be bought at once, by stock, room and money.
  static int32_t MostToBuy(const Slot_Store& product);

  // Call them after Show. `onFinished` runs however it closes.
  void InitItemBuy(std::shared_ptr<Slot_Store> product, SlotPointer target, std::function<void()> onFinished = {});
  void InitItemSell(SlotPointer slot, std::function<void()> onFinished = {});
  void Refresh();
  void Hide() override;
  // Switches the buttons that end the trade off, for a lesson.
  void LockCommands(bool locked);

  void OnClick_IncreaseAmount() { _amount->OnClick_Step(1); }
  void OnClick_Buy() { FinishPurchase(_amount->Amount()); }
  void OnClick_Buy_All();
  void OnClick_Sell() { FinishSale(_amount->Amount()); }
  void OnClick_Sell_All();
  void OnBtnClose(bool isSound = true);

  const std::shared_ptr<Slot_Store>& pStoreItem() const { return _store_item; }
  const SlotPointer& pInvenItem() const { return _inven_item; }
  int32_t Trade_item_count() const { return _amount->Amount(); }

  Ref<SceneObject> amountAddButton, _go_btn_purchase;  // lessons point at these

  FIELDS(UIPanel_Base, _wrapper_buy, _wrapper_sell, _item_slot, _item_name, _amount, _purse, _gold_icon, _cash_icon,
         _text_old, _text_changed, _text_new, amountAddButton, _go_btn_purchase)

 private:
  void Begin(const Slot& slot, int32_t most, std::function<void()> onFinished);
  void AskForAll(int32_t question, const Slot& slot, int64_t price, void (UIPanel_ItemTrade::*trade)(int32_t count));
  void FinishPurchase(int32_t count);
  void FinishSale(int32_t count);

  Ref<SceneObject> _wrapper_buy, _wrapper_sell, _purse, _gold_icon, _cash_icon;
  Ref<UIBaseItemSlot> _item_slot;
  Ref<Text> _item_name, _text_old, _text_changed, _text_new;
  Ref<AmountChooser> _amount;

  std::shared_ptr<Slot_Store> _store_item;  // of a purchase
  SlotPointer _target_slot;
  SlotPointer _inven_item;  // of a sale
  std::function<void()> _onFinished;
};
