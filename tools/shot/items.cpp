// The screens of items.
#include "tools/shot/Sample.h"
#include "ui/items/ItemScreens.h"
#include "ui/items/information/UIPanel_ItemInformation.h"
#include "ui/items/trade/UIPanel_ItemTrade.h"

static Sample inventory("Panel_Inventory_WithEquipment", "do village\ntap Button Inventory");

static Sample item_page("Panel_ItemInformation", "do village", [](UIManager&) {
  UIPanel_ItemInformation::Open(nullptr, SlotType::Equipment_Inventory, ItemScreens::MakePreviewSlot(16010));
});

static Sample sale("Panel_ItemTrade", "do village",
                   [](UIManager&) { UIPanel_ItemTrade::AskToSell(ItemScreens::MakePreviewSlot(1002, 37)); });

static Sample store("Panel_Inventory_WithStore", "do village\nstore");
static Sample warehouse("Panel_Warehouse_Put", "do village\nwarehouse");
static Sample bookcase("Panel_Inventory_WithHouseBookcase", "do village\nbookcase");
