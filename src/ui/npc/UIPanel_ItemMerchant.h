#pragma once
#include "game/items/Slot.h"
#include "ui/npc/UIPanel_NpcMenu.h"

// The merchant's menu.
class UIPanel_ItemMerchant final : public UIPanel_NpcMenu {
 public:
  EStoreType _store_type = EStoreType::Market;  // the shop front through which the hero has come; set before Show

  void Show() override;
  void OnClick_Shop();
};
