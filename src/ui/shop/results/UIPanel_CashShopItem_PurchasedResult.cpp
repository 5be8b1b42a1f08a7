/*
 * Presents what a purchase, a draw or a gift has brought, and adds the money in it to the records.
 * SetPurchasedItems keeps the goods twice, as the list to show and as _uncredited; Show then picks
 * an area by the product id, or the plain grid if no area fits. Credit takes the entries that have
 * arrived out of _uncredited before it adds their money, so a second call for them adds nothing.
 * What is left there is added without display when the panel is disabled, destroyed or given new
 * goods.
 */
#include "ui/shop/results/UIPanel_CashShopItem_PurchasedResult.h"

#include "data/GlobalData.h"
#include "data/lookups/CashShop.h"
#include "data/lookups/Items.h"
#include "engine/value/Numbers.h"
#include "game/commands/Command.h"
#include "records/Account.h"
#include "records/Database.h"
#include "records/Player.h"
#include "records/Shop.h"
#include "ui/items/ItemScreens.h"
#include "ui/items/cells/UIBaseItemSlot.h"
#include "ui/shop/results/UIPurchasedResultContainer.h"

using PurchasedResultPanel = UIPanel_CashShopItem_PurchasedResult;

REGISTER_COMPONENT(UIPanel_CashShopItem_PurchasedResult);
OPERATIONS(UIPanel_CashShopItem_PurchasedResult, OnClick_Chest, OnClick_Close);

void PurchasedResultPanel::OnCreated() {
  UIPanel_Base::OnCreated();
  _wrappers = {_wrapper_gotcha_equipment, _wrapper_gotcha_resource, _wrapper_package, _wrapper_event,
               _wrapper_ticket,           _wrapper_gold_cash,       _go_item_list};
  // Further cells are copied from the first one, so it is prepared here, before there are any
  // copies.
  _cells->GetComponentInChildren<UIBaseItemSlot>(true)->IconInsertIntoBack();
}

void PurchasedResultPanel::SetPurchasedItems(std::string purchased_product_id, Items items) {
  // Settles the previous goods before anything is replaced: Add still needs their hero, their
  // account and, through AreaOfProduct, their product id. Passing _uncredited itself takes all of
  // it.
  Add(TakeUncredited(_uncredited));
  _hero = GlobalData::Instance()._selected_player;
  _account = GlobalData::Instance()._database->account;
  _purchased_product_id = std::move(purchased_product_id);
  _purchased_items = _uncredited = std::move(items);
}

void PurchasedResultPanel::Show() {
  UIPanel_Base::Show();
  UIManager::Instance()->SetAsLastSibling(object());
  RefreshItems();
}

void PurchasedResultPanel::ShowReceipt(Items items) {
  // A second receipt does not push out the one on show: with two goods listed and one more
  // arriving, the grid lists three, the older ones first. This reads _general_items before Show
  // overwrites it.
  if (object().IsActive() && _purchased_product_id.empty())
    items.insert(items.begin(), _general_items.begin(), _general_items.end());
  SetPurchasedItems("", std::move(items));
  // Has to follow SetPurchasedItems, which has just entered these goods as uncredited. Left there,
  // they would be added to the records a second time.
  _uncredited.clear();
  Show();
}

void PurchasedResultPanel::OnClick_Chest() { PlayButtonSound(); }

void PurchasedResultPanel::OnClick_Close() {
  PlayButtonSound();
  Hide();
}

// ---- Choosing the presentation ----

void PurchasedResultPanel::RefreshItems() {
  if (!_purchased_items) return Hide();
  // Switching the areas off first also ends a presentation that is still running, so that the next
  // one does not mix with it.
  HideAreas();
  _general_items = *_purchased_items;
  SceneObject* area = _general_items.empty() ? nullptr : AreaOfProduct();
  if (!area) return ShowAllItemList();
  area->SetActive(true);
  area->GetComponent<UIPurchasedResultContainer>()->Show(_general_items);
}

template <class Table>
static bool ListsOnce(const std::string& product_id) {
  // An id that a table lists twice counts as little as one that it does not list at all.
  return std::ranges::count_if(Table::_list, [&](const auto* row) { return row->_product_id == product_id; }) == 1;
}

SceneObject* PurchasedResultPanel::AreaOfProduct() const {
  const std::pair<bool (*)(const std::string&), Ref<SceneObject>> areas[] = {
      {ListsOnce<Table_CashShop_Basic_Gold>, _wrapper_gold_cash},
      {ListsOnce<Table_CashShop_Basic_Soul>, _wrapper_gold_cash},
      {ListsOnce<Table_CashShop_Basic_Gotcha_Equipment>, _wrapper_gotcha_equipment},
      {ListsOnce<Table_CashShop_Basic_Gotcha_Resources>, _wrapper_gotcha_resource},
      {ListsOnce<Table_CashShop_Basic_Ticket>, _wrapper_ticket},
      {ListsOnce<Table_CashShop_Package>, _wrapper_package},
      {ListsOnce<Table_CashShop_Event>, _wrapper_event},
      {ListsOnce<Table_CashShop_MainEvent>, _wrapper_event}};
  // The first table that lists the id decides, so the order above matters for an id that stands in
  // several tables.
  for (const auto& [lists, area] : areas)
    if (lists(_purchased_product_id)) return area.get();
  return nullptr;
}

void PurchasedResultPanel::HideAreas() {
  for (const auto& area : _wrappers) area->SetActive(false);
}

void PurchasedResultPanel::ShowGeneralItemsList(const Items& items) {
  HideAreas();
  _go_item_list->SetActive(true);
  while (_cells->ChildCount() < items.size()) AddCopy(*_cells->Child(0), *_cells);
  // Cells are kept for reuse: with five cells and three items, the last two are only switched off.
  for (size_t i = 0; i < _cells->ChildCount(); ++i) {
    SceneObject& cell = *_cells->Child(i);
    cell.SetActive(i < items.size());
    if (i < items.size()) cell.GetComponent<UIBaseItemSlot>()->SetItem(items[i]->item_id, items[i]->item_count);
  }
  constexpr float kHighestGrid = 680;
  RectTransform& view = _cells_view->rect();
  // The view is as high as its content, up to the limit: content of 300 gives 300, content of 900
  // gives 680 and the rest is scrolled to.
  view.SetExtent({0, std::min(_cells_view->content->PreferredHeight(view.Width()), kHighestGrid)});
  _cells_view->content->SetAnchoredPosition({});
  ScaleTo(*_wrapper_item_list, 1, 0.3f).From(0).With(Ease::OutElastic).RealTime();
  if (const Money rest = MoneyIn(_uncredited); rest.gold + rest.soul + rest.bonus > 0) Credit(items);
}

// ---- Crediting ----

PurchasedResultPanel::Money PurchasedResultPanel::MoneyIn(const Items& items) {
  Money money;
  for (const auto& item : items) {
    // Mailed goods are not counted as money here. With 500 gold and another 100 gold by mail, the
    // sum is 500.
    if (item->mailitem || item->item_count < 1) continue;
    if (item->item_id == ItemId::kGold) money.gold += item->item_count;
    if (item->item_id == ItemId::kPaidSoulStone) money.soul += item->item_count;
    if (item->item_id == ItemId::kSoulStone) money.bonus += item->item_count;
  }
  return money;
}

PurchasedResultPanel::Money PurchasedResultPanel::TakeUncredited(const Items& items) {
  Items taken, left;
  // Splits by the entries themselves, not by item id, so two piles of gold can be credited one
  // after the other. _uncredited is replaced only after the loop, because `items` may be that very
  // list.
  for (const auto& item : _uncredited) (std::ranges::count(items, item) > 0 ? taken : left).push_back(item);
  _uncredited = std::move(left);
  return MoneyIn(taken);
}

void PurchasedResultPanel::Add(Money money) {
  if (_hero && money.gold > 0) {
    // Gold that was bought as such is not reported as earned.
    if (AreaOfProduct() == _wrapper_gold_cash.get()) {
      engine::Increase(_hero->gold, money.gold);
    } else {
      _hero->AddGold(money.gold);
    }
  }
  if (!_account) return;
  engine::Increase(_account->user_cash, money.soul);
  engine::Increase(_account->user_cash_bonus, money.bonus);
}

void PurchasedResultPanel::Credit(const Items& items) {
  const Money money = TakeUncredited(items);
  // The bar shows both kinds of soul stones as one sum, while Add keeps them apart in the account.
  WebClientController::ShowChange({.soul = money.soul + money.bonus, .gold = money.gold});
  Add(money);
}

// Closing early loses nothing: what no presentation has credited yet is added here. If OnDestroyed
// follows, it finds the list empty.
void PurchasedResultPanel::OnDisabled() { Add(TakeUncredited(_uncredited)); }
void PurchasedResultPanel::OnDestroyed() { Add(TakeUncredited(_uncredited)); }
