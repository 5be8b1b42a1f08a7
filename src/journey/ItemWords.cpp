// Opening the screens of items without the way to those who keep them.
#include "game/commands/StoreCommands.h"
#include "game/items/Inventory.h"
#include "journey/Fingers.h"
#include "ui/items/ItemScreens.h"
#include "ui/items/screens/UIPanel_Inventory_WithStore.h"

namespace journey {

// Works through callbacks: `loaded` goes with the request for the items, and `open` with the
// request for the panel. No frames are run here, so a script that needs the store has to wait for
// it.
static void OpenMerchantsStore(Journey&, Arguments) {
  const auto open = [](UIPanel_Inventory_WithStore& store) {
    Inventory::Instance()._storePermission = StorePermission::All;
    store.Init(EStoreType::Consumable_items);
    store.Show();
  };
  // Holds `open` by value and refers to no local variable, so it may run after this function has
  // returned.
  const auto loaded = [open](bool) {
    ItemScreens::UsePanel<UIPanel_Inventory_WithStore>(EUIPanelType::Panel_Inventory_WithStore, open);
  };
  WebClientController::GetStoreItems(0, loaded, "consumable_items");
}

// Like the two words below, it reads no arguments; what follows the word is ignored.
static void OpenWarehouse(Journey&, Arguments) { UIManager::Instance()->ShowPanel(EUIPanelType::Panel_Warehouse_Put); }

static void OpenBookcase(Journey&, Arguments) {
  UIManager::Instance()->ShowPanel(EUIPanelType::Panel_Inventory_WithHouseBookcase);
}

static void OpenMarket(Journey&, Arguments) { UIManager::Instance()->ShowPanel(EUIPanelType::Panel_Market); }

AT_START {
  AddWord("store", OpenMerchantsStore);
  AddWord("warehouse", OpenWarehouse);
  AddWord("bookcase", OpenBookcase);
  AddWord("market", OpenMarket);
}

}  // namespace journey
