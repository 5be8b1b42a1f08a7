#pragma once
#include "ui/items/grids/UIPagedSlots.h"

// The goods of one store, shelf by shelf. The stalls of other heroes also tell when new goods come.
class UIStoreSlots final : public UIPagedSlots {
 public:
  // Turns to a store, and to the shelf with which it begins.
  void Open(EStoreType store_type);
  void Refresh() override;
  void OnBtnBag(int32_t bagID) override;
  void OnClick_PlayerShowRefresh();
  // Asks first whether they are worth the soul stones.
  void OnClick_NewGoods();

  std::function<void()> _onChangedBag;

  FIELDS(UIPagedSlots, _panel_playershop, _text_remain_time, _btn_playershop_refresh_free, _btn_new_goods,
         _text_refresh_price, _bagBtns_sprite_consumable_items, _bagBtns_sprite_equipments, _bagBtns_sprite_weapons,
         _bagBtns_sprite_skillbook, _bagBtns_sprite_foods, _bagBtns_sprite_others)

 private:
  std::vector<SlotPointer> SlotsOfPage(int32_t bagID) const override;
  bool IsPlayerShop() const { return _store_type == EStoreType::Equipments || _store_type == EStoreType::Weapons; }
  void ShowPlayerShopPanel();
  const engine::SpritePointer& IconOfShelf(int32_t bagID) const;
  void Restock();

  Ref<SceneObject> _panel_playershop, _btn_playershop_refresh_free, _btn_new_goods;
  Ref<Text> _text_remain_time, _text_refresh_price;
  engine::SpritePointer _bagBtns_sprite_consumable_items, _bagBtns_sprite_equipments, _bagBtns_sprite_weapons,
      _bagBtns_sprite_skillbook, _bagBtns_sprite_foods, _bagBtns_sprite_others;
  EStoreType _store_type = EStoreType::Last;
};
