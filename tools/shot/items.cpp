// The screens of items.
#include "game/items/ItemTool.h"
#include "records/Item.h"
#include "tools/shot/Sample.h"
#include "ui/items/ItemScreens.h"
#include "ui/items/cells/UIItemListBox.h"
#include "ui/items/information/UIPanel_ItemInformation.h"
#include "ui/items/trade/UIPanel_ItemTrade.h"

// Shows the page of a bound item in the bags; `options` as a JSON object.
static Sample::Show PageOfItem(int32_t itemKey, const char* options = "{}") {
  // The item is made when the sample is shown and not when it is built, as the tables are not read
  // before main. The capture copies the pointer and not the text, so options must outlive the
  // sample, as a string literal does.
  return [=](UIManager&) {
    const auto slot = std::make_shared<Slot_Inven>();
    // The options are read from the JSON text; the default of {} names no field, which leaves the
    // item plain.
    slot->_itemInfo = ItemTool::CreateItem(itemKey, std::make_shared<DBGame_tb_item_option>(options));
    slot->_item_count = 1;
    slot->_vested = true;
    UIPanel_ItemInformation::Open(nullptr, SlotType::Equipment_Inventory, slot);
  };
}

static Sample inventory("Panel_Inventory_WithEquipment", "do village\ntap Button Inventory");
// Neighbouring literals are joined into one, so the line break at the end of each piece is what
// separates its last step from the next one. The count of 2,000,000,000 still fits a signed 32-bit
// number, which ends at 2,147,483,647.
static Sample riches("Panel_Inventory_WithEquipment:riches",
                     "do village\ngive 1 2000000000\ngive 1108 999\ngive 1116 5\ngive 1124 5\n"
                     "give 11830 1 {\"reinforce_level\": 13, \"cursed\": 2}\ntap Button Inventory\nbag-of 11830");

// The raw string lets quotes and line breaks stand unescaped. Options 522 and 525 come twice, once
// among the item's own and once from a rune, so the page has to cope with the same option from two
// sources.
static Sample legend_page("Panel_ItemInformation", "do village", PageOfItem(16020, R"({
  "def_phy": 96, "def_mag": 81, "reinforce_level": 12, "sealed": false, "rune_cost": 9,
  "options": [{"id": 509, "value": 9000}, {"id": 507, "value": 8000}, {"id": 522, "value": 240000}, {"id": 530, "value": 90000},
              {"id": 525, "value": 31000}, {"id": 524, "value": 22}, {"id": 529, "value": 35}],
  "produce_options": [{"id": 535, "value": 12000}],
  "runes": [{"rune": 7003, "id": 522, "value": 80000}, {"rune": 7004, "id": 525, "value": 14000}]})"));
// Pairs a long item name with a curse and a maker's name of twelve letters and digits, which
// compete for the same page.
static Sample long_name_page("Panel_ItemInformation:longest-name", "do village", PageOfItem(11830, R"({
  "def_phy": 310, "def_mag": 280, "status": 10, "cursed": 2, "maker": "Wilhelmina12"})"));
static Sample book_page("Panel_ItemInformation:book", "do village", PageOfItem(8005));
// This panel is reached by taps alone: the item is found by its key in the name Item_16010, after
// bag-of has been given the same key. The two must change together.
static Sample set_piece("Panel_SetItemInfo",
                        "do village\ntap Button Inventory\nbag-of 16010\ntap Item_16010\ntap _set_icon");

// The message is given the number of slots, seven here, so it follows the list when a key is
// added. The slots are made for the preview, and the hero need not own the items.
static Sample item_list("Panel_ItemListBox", "do village", [](UIManager&) {
  std::vector<SlotPointer> slots;
  for (const int32_t key : {1003, 1013, 1202, 11000, 11520, 11700, 16010})
    slots.push_back(ItemScreens::MakePreviewSlot(key));
  UIItemListBox::PopupItemListBox(slots, TableManager::GetString(1114 /* Throw these away? */, slots.size()),
                                  EMessageBoxType::ConfirmCancel);
});

// The 37 pieces exist just in this slot, which is why the way gives the hero nothing beforehand.
static Sample sale("Panel_ItemTrade", "do village",
                   [](UIManager&) { UIPanel_ItemTrade::AskToSell(ItemScreens::MakePreviewSlot(1002, 37)); });
static Sample large_sale("Panel_ItemTrade:large", "do village\ngive 1 2000000000",
                         [](UIManager&) { UIPanel_ItemTrade::AskToSell(ItemScreens::MakePreviewSlot(11830, 9999)); });
static Sample boost("Panel_SetBoostItemCount", "do village\ntap Button Inventory\ntap Item_1323\ntap _btn_use");
static Sample gifts("Panel_UsingBox",
                    "do village\ntap Button Inventory\ntap Item_1602\ntap _btn_use\nsee Tap to go on");

static Sample store("Panel_Inventory_WithStore", "do village\nstore");
static Sample stall("Panel_Inventory_WithStore:stall", "do village\nstore weapons");
static Sample warehouse("Panel_Warehouse_Put", "do village\nwarehouse");
// The way drags item 1013 into the storeroom before it taps ToWarehouse, so that there is
// something to take out again.
static Sample stored("Panel_Warehouse_Get",
                     "do village\nwarehouse\ndrag Item_1013 Storeroom\ntap OK\nhas 1013 59\ntap ToWarehouse");
static Sample bookcase("Panel_Inventory_WithHouseBookcase", "do village\ndo house\nbookcase");
static Sample decocase("Panel_Inventory_WithHouseDecocase", "do village\ndo house\ndecocase");
static Sample collection("Panel_Collection", "do village\ntap Btn_Collection");
