#pragma once
#include "ui/npc/people/UIPanel_StoreNpc.h"

// The merchant's menu.
class UIPanel_ItemMerchant final : public UIPanel_StoreNpc {
 public:
  EStoreType _store_type = EStoreType::Market;  // the shop front through which the hero has come; set before Show
  Ref<SceneObject> _go_btn_consume_menu;        // lessons point at it

  void Show() override;
  // Both open the shelves of consumables. The first also loads the goods of the shop front; the second clears them away.
  void OnClick_Shop();
  void OnClick_ShopEtc();
  // The heroes' stall stands behind the shop fronts of weapons and armour, the players' market behind himself.
  void OnClick_ShopWeapon();
  void OnClick_ShopEquipments();
  void OnClick_Market();

  FIELDS(UIPanel_NpcMenu, _go_btn_consume_menu, _btn_weapons, _btn_equipments, _btn_market)

 private:
  bool RequireErrand();
  void OpenShelves(const char* category);
  // Answers whether the goods of that stall have come.
  std::function<void(bool)> ThenStall(EStoreType stall);
  void MakeWayForStore() override { Hide(); }

  Ref<SceneObject> _btn_weapons, _btn_equipments, _btn_market;
};
