// Opening the screens of items without the way to those who keep them.
#include "game/commands/items/StoreCommands.h"
#include "game/items/inventory/Inventory.h"
#include "journey/Fingers.h"
#include "ui/items/ItemScreens.h"
#include "ui/items/screens/UIPanel_Inventory_WithStore.h"

namespace journey {

// Shows item panels straight from a word of the journey. The warehouse, the cases and the market
// go directly to the UI manager, while the store first asks the web client for its goods and opens
// its panel from the callback. "store weapons" opens the players' stall; with another word or
// none, the consumables appear.
static void OpenStore(Journey&, Arguments arguments) {
  const bool is_stall = !arguments.IsEmpty() && arguments.Word() == "weapons";
  const auto open = [is_stall](UIPanel_Inventory_WithStore& store) {
    Inventory::Instance()._storePermission = StorePermission::All;
    store.Init(is_stall ? EStoreType::Weapons : EStoreType::Consumable_items);
    store.Show();
  };
  // Both callbacks hold copies, since the answer may come after this function has returned. The
  // flag they are handed is ignored, so the panel opens whatever it says.
  const auto loaded = [open](bool) {
    UsePanel<UIPanel_Inventory_WithStore>(EUIPanelType::Panel_Inventory_WithStore, open);
  };
  if (is_stall) return WebClientController::GetPlayerShopWeapons(loaded);
  WebClientController::GetStoreItems(0, loaded, "consumable_items");
}

static void OpenWarehouse(Journey&, Arguments) { UIManager::Instance()->ShowPanel(EUIPanelType::Panel_Warehouse_Put); }

static void OpenBookcase(Journey&, Arguments) {
  UIManager::Instance()->ShowPanel(EUIPanelType::Panel_Inventory_WithHouseBookcase);
}

static void OpenDecocase(Journey&, Arguments) {
  UIManager::Instance()->ShowPanel(EUIPanelType::Panel_Inventory_WithHouseDecocase);
}

static void OpenMarket(Journey&, Arguments) { UIManager::Instance()->ShowPanel(EUIPanelType::Panel_Market); }

AT_START {
  AddShortcut("store", OpenStore);
  AddShortcut("warehouse", OpenWarehouse);
  AddShortcut("bookcase", OpenBookcase);
  AddShortcut("decocase", OpenDecocase);
  AddShortcut("market", OpenMarket);
}

}  // namespace journey
