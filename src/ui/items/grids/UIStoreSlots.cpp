#include "ui/items/grids/UIStoreSlots.h"

#include "core/time/TimeUtils.h"
#include "game/commands/StoreCommands.h"
#include "game/items/Inventory.h"
#include "records/Player.h"
#include "records/Shop.h"
#include "ui/items/ItemScreens.h"

REGISTER_COMPONENT(UIStoreSlots);
OPERATIONS(UIStoreSlots, OnClick_PlayerShowRefresh);

std::vector<SlotPointer> UIStoreSlots::SlotsOfPage(int32_t bagID) const {
  std::vector<SlotPointer> goods = OnPage(Inventory::Instance()._store_slots, bagID);
  std::erase_if(goods, [this](const SlotPointer& slot) { return slot->As<Slot_Store>()->_store_type != _store_type; });
  return goods;
}

void UIStoreSlots::Open(EStoreType store_type) {
  _store_type = store_type;
  _selectedBag = 0;
  if (store_type == EStoreType::Consumable_items)
    _selectedBag = !SlotsOfPage(1).empty() ? 1 : !SlotsOfPage(2).empty() ? 2 : 0;
}

void UIStoreSlots::Refresh() {
  while (_selectedBag > 0 && SlotsOfPage(_selectedBag).empty()) --_selectedBag;
  UIPagedSlots::Refresh();
  ShowPlayerShopPanel();
}

void UIStoreSlots::ShowPlayerShopPanel() {
  _panel_playershop->SetActive(IsPlayerShop());
  if (!IsPlayerShop()) return;
  const auto& renewal = *ItemScreens::PlayedHero().store_items->renew_player_shop;
  const int64_t seconds = _store_type == EStoreType::Weapons ? renewal.weapon_remains : renewal.defense_remains;
  _btn_playershop_refresh_free->SetActive(seconds < 1);
  _text_remain_time->SetText(
      seconds < 1 ? "" : TableManager::GetString(1264 /* New goods in {0} */, Utils::GetRemainTimeString(seconds)));
}

void UIStoreSlots::OnBtnBag(int32_t bagID) {
  PlayButtonSound();
  UIPagedSlots::OnBtnBag(bagID);
  if (_onChangedBag) _onChangedBag();
}

void UIStoreSlots::OnClick_PlayerShowRefresh() {
  const auto renewed = Bind(this, [this](bool) { ShowPlayerShopPanel(); });
  if (_store_type == EStoreType::Equipments) WebClientController::RefreshPlayerShopDefense(renewed);
  if (_store_type == EStoreType::Weapons) WebClientController::RefreshPlayerShopWeapons(renewed);
}
