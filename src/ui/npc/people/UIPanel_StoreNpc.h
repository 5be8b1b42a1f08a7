#pragma once
#include "game/items/inventory/Slot.h"
#include "ui/npc/UIPanel_NpcMenu.h"

// The menu of somebody who sells. Only the merchant buys, too.
class UIPanel_StoreNpc : public UIPanel_NpcMenu {
 public:
  void Show() override;

 protected:
  struct Stock {
    const char* category;  // as the server calls it
    EStoreType store;
    int32_t excuse;  // the key of what is said when there is nothing to sell
    int32_t seller_id = 0;
  };
  // Loads the goods, and opens the store with them.
  void OpenStock(Stock stock);
};
