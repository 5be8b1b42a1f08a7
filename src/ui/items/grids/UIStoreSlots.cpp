/*
 * Shows the goods of one store and, for the two player shops, the time until their goods can be
 * renewed. Open sets _store_type, on which the filter of SlotsOfPage, the icons of the tabs and
 * the panel depend; the cells follow with the next Refresh. Requests for new goods answer through
 * callbacks that draw the view again.
 */
#include "ui/items/grids/UIStoreSlots.h"

#include "core/time/TimeUtils.h"
#include "data/PlayedHero.h"
#include "data/lookups/Prices.h"
#include "game/commands/items/StoreCommands.h"
#include "game/items/inventory/Inventory.h"
#include "records/Player.h"
#include "records/Shop.h"
#include "ui/framework/Screens.h"
#include "ui/items/ItemScreens.h"

REGISTER_COMPONENT(UIStoreSlots);
OPERATIONS(UIStoreSlots, OnClick_PlayerShowRefresh, OnClick_NewGoods);

std::vector<SlotPointer> UIStoreSlots::SlotsOfPage(int32_t bagID) const {
  std::vector<SlotPointer> goods = OnPage(Inventory::Instance().pStoreSlots(), bagID);
  // Page numbers repeat from store to store, so the type has to match as well.
  std::erase_if(goods, [this](const SlotPointer& slot) { return slot->As<Slot_Store>()->_store_type != _store_type; });
  return goods;
}

const engine::SpritePointer& UIStoreSlots::IconOfShelf(int32_t bagID) const {
  using enum EStoreType;
  // Only the consumables have a different icon for each shelf: 0, 1 and 2 have their own, and
  // later ones share the last.
  switch (_store_type) {
    case Consumable_items:
      if (bagID == 0) return _bagBtns_sprite_consumable_items;
      return bagID == 1 ? _bagBtns_sprite_weapons : bagID == 2 ? _bagBtns_sprite_equipments : _bagBtns_sprite_others;
    case Equipments: return _bagBtns_sprite_equipments;
    case Weapons: return _bagBtns_sprite_weapons;
    case Foods: return _bagBtns_sprite_foods;
    case BasicSkillBook:
    case NormalSkillBook: return _bagBtns_sprite_skillbook;
    default: return _bagBtns_sprite_others;
  }
}

void UIStoreSlots::Open(EStoreType store_type) {
  _store_type = store_type;
  for (int32_t bag = 0; HasPage(bag); ++bag) _bagBtns[bag]->SetIcon(IconOfShelf(bag));
  _selectedBag = 0;
  // Begins with shelf 1 if it has goods, else with shelf 2, else with shelf 0. This needs
  // _store_type to be set already, as SlotsOfPage filters by it.
  if (store_type == EStoreType::Consumable_items)
    _selectedBag = !SlotsOfPage(1).empty() ? 1 : !SlotsOfPage(2).empty() ? 2 : 0;
}

// Steps back from a shelf that has become bare: from 3, with 2 bare and 1 filled, it ends on 1.
// Shelf 0 is kept even when bare.
void UIStoreSlots::Refresh() {
  while (_selectedBag > 0 && SlotsOfPage(_selectedBag).empty()) --_selectedBag;
  UIPagedSlots::Refresh();
  // The base class hides the tab of an empty page. The first one must stay, since a tap on it is
  // what asks for new goods, so this comes after the base call.
  ItemScreens::ShowPart(_bagBtns.front(), true);
  ShowPlayerShopPanel();
}

void UIStoreSlots::ShowPlayerShopPanel() {
  _panel_playershop->SetActive(IsPlayerShop());
  if (!IsPlayerShop()) return;
  const auto& renewal = *TheHero().store_items->renew_player_shop;
  const int64_t seconds = _store_type == EStoreType::Weapons ? renewal.weapon_remains : renewal.defense_remains;
  // Just one of the two buttons shows: the free one once less than a second remains, until then
  // the one that costs soul stones.
  _btn_playershop_refresh_free->SetActive(seconds < 1);
  _btn_new_goods->SetActive(seconds >= 1);
  _text_refresh_price->SetText(std::to_string(Prices::kPlayerShopRefresh));
  _text_remain_time->SetText(
      seconds < 1 ? "" : TableManager::GetString(1264 /* These goods: {0} */, Utils::GetRemainTimeString(seconds)));
}

void UIStoreSlots::OnBtnBag(int32_t bagID) {
  PlayButtonSound();
  UIPagedSlots::OnBtnBag(bagID);
  if (bagID == 0 && SlotsOfPage(0).empty()) Restock();
  if (_onChangedBag) _onChangedBag();
}

// The merchant is asked for new goods when the player looks at his bare shelf.
void UIStoreSlots::Restock() {
  if (_store_type != EStoreType::Consumable_items && !IsPlayerShop()) return;
  WebClientController::GetStoreItems(0, Bind(this, [this](bool) { Refresh(); }), "consumable_items");
}

void UIStoreSlots::OnClick_NewGoods() {
  PlayButtonSound();
  AskThen(TableManager::GetString(236044 /* New goods for {0} soul stones? */, Prices::kPlayerShopRefresh),
          Bind(this, &UIStoreSlots::OnClick_PlayerShowRefresh));
}

void UIStoreSlots::OnClick_PlayerShowRefresh() {
  const auto renewed = Bind(this, [this](bool) { ShowPlayerShopPanel(); });
  // Each player shop has its own request; in any other store this sends nothing.
  if (_store_type == EStoreType::Equipments) WebClientController::RefreshPlayerShopDefense(renewed);
  if (_store_type == EStoreType::Weapons) WebClientController::RefreshPlayerShopWeapons(renewed);
}
