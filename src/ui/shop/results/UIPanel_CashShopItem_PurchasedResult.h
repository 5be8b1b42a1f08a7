#pragma once
#include "game/commands/rewards/CashCommands.h"
#include "ui/framework/UIPanel_Base.h"

class UIBaseItemSlot;
struct DBGame_tb_account;
struct DBGame_tb_player;

// Shows what a purchase, a draw or a gift has brought, in the way that fits the product. It is this panel that adds the
// gold and soul stones among it to the player's records: once, when they are seen to arrive, or else when it closes.
class UIPanel_CashShopItem_PurchasedResult final : public UIPanel_Base {
 public:
  using Items = WebClientController::PurchasedItems;
  struct Money {
    int64_t gold = 0, soul = 0, bonus = 0;
  };

  // Sets what to present. Call it before each Show.
  void SetPurchasedItems(std::string purchased_product_id, Items items);
  void Show() override;
  // Lists goods that the records have already.
  void ShowReceipt(Items items);
  void RefreshItems();
  void ShowAllItemList() { ShowGeneralItemsList(_general_items); }
  void ShowGeneralItemsList(const Items& items);
  void OnClick_Chest();
  void OnClick_Close();

  static Money MoneyIn(const Items& items);
  // Counts the money among `items` up on the resource bar and adds it, unless that has been done.
  void Credit(const Items& items);

  void OnCreated() override;
  void OnDisabled() override;
  void OnDestroyed() override;
  FIELDS(UIPanel_Base, _wrapper_gotcha_equipment, _wrapper_gotcha_resource, _wrapper_package, _wrapper_event,
         _wrapper_ticket, _wrapper_gold_cash, _go_item_list, _wrapper_item_list, _cells_view, _cells)

 private:
  // None for the plain grid.
  SceneObject* AreaOfProduct() const;
  void HideAreas();
  Money TakeUncredited(const Items& items);
  void Add(Money money);

  Ref<SceneObject> _wrapper_gotcha_equipment, _wrapper_gotcha_resource, _wrapper_package, _wrapper_event;
  Ref<SceneObject> _wrapper_ticket, _wrapper_gold_cash, _go_item_list;
  std::array<Ref<SceneObject>, 7> _wrappers;    // all of these
  Ref<SceneObject> _wrapper_item_list, _cells;  // the grid's frame, and the parent of its cells
  Ref<ScrollView> _cells_view;

  std::string _purchased_product_id;
  std::optional<Items> _purchased_items;
  Items _general_items, _uncredited;
  // Whose they are: the panel may outlive the hero's being played.
  std::shared_ptr<DBGame_tb_player> _hero;
  std::shared_ptr<DBGame_tb_account> _account;
};
