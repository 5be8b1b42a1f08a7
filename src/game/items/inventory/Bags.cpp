// The containers: taking the server's rows, building slots from them, and finding things.
#include "game/items/inventory/Bags.h"

#include <ranges>

#include "core/EditorDebug.h"
#include "core/Handler.h"
#include "core/Messages.h"
#include "core/Singleton.h"
#include "data/PlayedHero.h"
#include "data/lookups/Items.h"
#include "game/commands/Command.h"
#include "game/items/ItemTool.h"
#include "game/items/inventory/Inventory.h"
#include "records/Item.h"
#include "records/Player.h"
#include "records/Shop.h"

using WebClientController::Reply;

namespace {

// Keeps the slots that screens show in step with the server's rows, which live in the record of
// TheHero(). TakeRows, TakeRow and TakeResults store rows there and then bring the slots up to
// date, mostly through Rebuild, which matches old slots to new rows by id so that pointers held by
// screens stay good. Shop slots are the exception and are made anew each time. The lookups further
// down walk the slot lists from the front and return the first match or null, and they hand out
// the slots themselves, so a change to a result changes the bag.
constexpr int32_t kProductsOnAPage = 18;

bool IsItem(const ItemInfo& item, int32_t key, const DBGame_tb_item_option* options) {
  // Options are compared by content when both sides have them. Otherwise the pointers are
  // compared, which are equal only if both are null, so an item with options never matches one
  // without.
  const DBGame_tb_item_option* own = item._raw_options.get();
  return item.Key() == key && (own && options ? own->ToMap() == options->ToMap() : own == options);
}

// What is the same as before stays the same object, because screens ask about it.
template <class Row>
void Fill(Slot& slot, const Row& row) {
  // An item id of 0 stands for an empty place: the slot is emptied and no item is created, but it
  // still takes the row's id below.
  if (!slot._itemInfo || !IsItem(*slot._itemInfo, row.item_id, row.item_options.get())) {
    slot.Empty();
    if (row.item_id != 0) slot._itemInfo = ItemTool::CreateItem(row.item_id, row.item_options);
  }
  // Written after Empty, so that the row's values are the ones that remain.
  slot._id = row.id;
  slot._item_count = row.item_count;
  slot._vested = row.vested;
}

// Leaves its price in soul stones as it is.
void FillProduct(Slot_Store& slot, const DBGame_tb_data_store_item& row) {
  slot._id = row.id;
  // Always makes a new item, unlike Fill, so an ItemInfo taken from a product earlier is no longer
  // the one in the slot.
  slot._itemInfo = ItemTool::CreateItem(row.item_id, row.item_options);
  slot._item_count = row.item_count;
  slot._vested = false;
  slot._item_buy_price_for_gold = row.item_buy_price;
  slot._item_sell_price_for_gold = row.item_sell_price;
  slot._remain = row.remain;
  slot._mapobject_id = row.mapobject_id;
}

// A row keeps its slot, because screens hold that.
template <class Kind, class Rows>
void Rebuild(Bags::Slots<Kind>& slots, Rows&& rows) {
  std::map<int32_t, std::shared_ptr<Kind>> known;
  // Moves the old slots into a map by id and leaves the list empty for refilling. With old ids 1
  // and 2 and new rows 2 and 3, slot 2 is reused, 3 is made new and 1 is emptied at the end.
  for (const auto& slot : std::exchange(slots, {})) known[slot->_id] = slot;
  for (const auto& row : rows) {
    // Taking the slot leaves null in the map. The last loop therefore skips slots in use, and a
    // second row with the same id gets a slot of its own instead of sharing one.
    std::shared_ptr<Kind> kept = std::exchange(known[row->id], nullptr);
    Kind& slot = *slots.emplace_back(kept ? std::move(kept) : std::make_shared<Kind>());
    Fill(slot, *row);
    if constexpr (std::is_same_v<Kind, Slot_Equip>) slot._equip_id = row->equip_id;
    if constexpr (std::is_base_of_v<PagedSlot, Kind>) slot._bag_id = row->bag_id, slot._slot_id = row->inven_id;
  }
  // These slots have lost their row. They are emptied because a screen may still hold them and
  // would go on showing the old item.
  for (const auto& [id, gone] : known)
    if (gone) gone->Empty();
}

// Replaces the rows by those that the answer lists under `key`. False if there is no such list.
template <class Row>
bool TakeList(RecordMap<Row>& rows, const Reply& answer, std::string_view key) {
  // Checked before Clear, so an answer that doesn't mention the list leaves the known rows alone.
  if (!answer.List(key)) return false;
  rows.Clear();
  for (const auto& row : answer.ListOf<Row>(key)) {
    // Works only because the rows were cleared first; otherwise rows known from before would be
    // reported too. A repeated id is logged and the later row is set all the same.
    if (rows.Find(row->id)) engine::LogError("game", "has same inventory row id = " + std::to_string(row->id));
    rows.Set(row->id, row);
  }
  return true;
}

// In the order in which they first appear.
template <class Kind>
std::vector<int32_t> PagesOf(const Bags::Slots<Kind>& slots) {
  // Bag ids 2, 0, 2, 1 give the pages 2, 0, 1.
  std::vector<int32_t> pages;
  for (const auto& slot : slots)
    if (std::ranges::find(pages, slot->_bag_id) == pages.end()) pages.push_back(slot->_bag_id);
  return pages;
}

// Keeps the slots that there are: screens hold them.
template <class Kind>
void ClearWorkbench(Bags::Slots<Kind>& slots, size_t size) {
  // The list is filled up to `size` but never shortened, so calling this again only empties the
  // slots.
  for (const auto& slot : slots) slot->Empty();
  while (slots.size() < size) slots.push_back(std::make_shared<Kind>());
}

template <class T, class Fits>
std::shared_ptr<T> FirstOf(const std::vector<std::shared_ptr<T>>& list, Fits fits) {
  // `fits` gets the element itself and not its pointer, so the list must not contain null.
  const auto found = std::ranges::find_if(list, [&](const auto& each) { return fits(*each); });
  return found == list.end() ? nullptr : *found;
}

template <class Fits>
Bags::Slots<Slot_Inven> AllOf(const Bags::Slots<Slot_Inven>& slots, Fits fits) {
  Bags::Slots<Slot_Inven> all;
  std::ranges::copy_if(slots, std::back_inserter(all), [&](const auto& slot) { return fits(*slot); });
  return all;
}

template <class Fits>
int32_t CountOf(const Bags::Slots<Slot_Inven>& slots, Fits fits) {
  int32_t count = 0;
  for (const auto& slot : slots)
    if (fits(*slot)) count += slot->_item_count;
  return count;
}

auto RowWithId(int32_t id) {
  // For the server's rows, whose field is `id`. WithId does the same for slots, whose field is
  // `_id`.
  return [id](const auto& row) { return row.id == id; };
}
auto WithId(int32_t id) {
  return [id](const Slot& slot) { return slot._id == id; };
}
auto AtPlace(int32_t bagID, int32_t slotID) {
  return [=](const auto& slot) { return slot._bag_id == bagID && slot._slot_id == slotID; };
}
auto EmptyOnPage(int32_t bagID) {
  // Empty means that there is no item; the count is not looked at.
  return [bagID](const PagedSlot& slot) { return slot._bag_id == bagID && !slot._itemInfo; };
}
auto Holding(int32_t key) {
  // The item is tested first, so an empty slot never matches, whatever the key.
  return [key](const Slot& slot) { return slot._itemInfo && slot.ItemKey() == key; };
}

bool HoldsReadableBook(const Slot& slot) {
  // Asks for the hero's class on each call, so the result follows the hero now being played.
  return slot._itemInfo && slot._itemInfo->Type() == EItemType::SkillBook &&
         IsForClass(slot.ItemKey(), TheHero().player_class);
}

}  // namespace

Inventory& Inventory::Instance() { return LastingInstance<Inventory>("_Inventory"); }

// ---- The server's rows ----

bool Bags::TakeRows(const Reply& answer) {
  DBGame_tb_player& hero = TheHero();
  // Each part is taken in a statement of its own. Joined by ||, the first success would keep the
  // later parts from being read.
  const bool has_bags = TakeList(hero.inventory, answer, "inventory");
  const bool has_worn = TakeList(hero.equipment, answer, "equipment");
  const bool has_books = answer.Update("bookcase", hero.bookcase);
  const bool has_pieces = answer.Update("decocase", hero.decocase);
  if (has_bags) Init_InvenSlots_WithDB();
  if (has_worn) Init_EquipSlots_WithDB();
  if (has_books) Init_HouseBookcaseSlots_WithDB();
  if (has_pieces) Init_HouseDecocaseSlots_WithDB();
  const bool has_any = has_bags || has_worn || has_books || has_pieces;
  // Sent once, after all slots are built, so that listeners don't find new bags beside old
  // equipment. An answer without any of the four parts sends nothing.
  if (has_any) ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnChangedInven());
  return has_any;
}

void Bags::TakeRows(const DBGame_tb_player& fresh) {
  DBGame_tb_player& hero = TheHero();
  hero.inventory = fresh.inventory;
  hero.equipment = fresh.equipment;
  hero.innwarehouse_items = fresh.innwarehouse_items;
  hero.bookcase = fresh.bookcase;
  hero.decocase = fresh.decocase;
  hero.disassembled_items = fresh.disassembled_items;
  // Builds from the rows just stored, so it has to follow all the assignments. The shop's stock is
  // neither taken over nor rebuilt here.
  BuildSlots();
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnChangedInven());
}

std::shared_ptr<Slot_Inven> Bags::TakeRow(std::shared_ptr<DBGame_tb_player_inventory> row) {
  // The row is stored only if a slot with its id exists. For null or an unknown id the result is
  // null and the hero's rows stay as they were. Nothing is broadcast; that is left to the caller.
  const auto slot = row ? ReplaceInvenSlot_WithDB(*row) : nullptr;
  if (slot) TheHero().inventory.Set(row->id, row);
  return slot;
}

void Bags::TakeResults(Results results) {
  TheHero().disassembled_items = std::move(results);
  Init_DisassembleResultSlots_WithDB();
}

bool Bags::UnpackResult(int32_t id) {
  // The row goes first and in any case, so a later rebuild won't bring the result back. An id
  // without a slot counts as done and gives true.
  std::erase_if(TheHero().disassembled_items, [id](const auto& row) { return row->id == id; });
  const auto result = FirstOf(_disassemble_result_slots, WithId(id));
  if (!result) return true;
  // Item and count are copied out before Empty clears the slot. False means that not all of it
  // went into the bags, although row and slot are already cleared.
  const auto item = result->_itemInfo;
  const int32_t count = result->_item_count;
  result->Empty();
  const bool fits = InsertAllItemToInventory(item, count, false);
  if (fits) AlertCollection(item->Key(), count, item->Type());
  return fits;
}

// ---- Building ----

void Bags::Init() {
  BuildSlots();
  ClearWorkbenches();
}

void Bags::BuildSlots() {
  // Shop slots are not among these; they need their own call to Init_StoreSlots_WithDB.
  Init_EquipSlots_WithDB();
  Init_InvenSlots_WithDB();
  Init_WarehouseSlots_WithDB();
  Init_HouseBookcaseSlots_WithDB();
  Init_HouseDecocaseSlots_WithDB();
  Init_DisassembleResultSlots_WithDB();
}

void Workbenches::ClearWorkbenches() {
  _slot_market->Empty();
  ClearWorkbench(_slots_disassemble_registed, 5);
  ClearWorkbench(_slots_equipAlchemy_registed, 3);
  ClearWorkbench(_slots_equipCombine_registed, 5);
}

void Bags::Init_EquipSlots_WithDB() { Rebuild(_equip_slots, TheHero().equipment | std::views::values); }
void Bags::Init_WarehouseSlots_WithDB() { Rebuild(_warehouse_slots, TheHero().innwarehouse_items); }
void Bags::Init_DisassembleResultSlots_WithDB() { Rebuild(_disassemble_result_slots, TheHero().disassembled_items); }

void Bags::Init_InvenSlots_WithDB() {
  Rebuild(_inven_slots, TheHero().inventory | std::views::values);
  // Derived from the slots, so it must follow Rebuild, or the pages would be those of the old
  // bags.
  _invenBagIDs = PagesOf(_inven_slots);
}

void Bags::Init_HouseBookcaseSlots_WithDB() {
  Rebuild(_house_bookcase_slots, TheHero().bookcase);
  _house_bookcaseGroupIDs = PagesOf(_house_bookcase_slots);
}

void Bags::Init_HouseDecocaseSlots_WithDB() {
  Rebuild(_house_decocase_slots, TheHero().decocase);
  _house_decocaseGroupIDs = PagesOf(_house_decocase_slots);
}

void Bags::Init_StoreSlots_WithDB() {
  // Pairs each shop type with the member of StoreItems that lists its goods. The order here is
  // also the order of the products in _store_slots.
  static constexpr std::array kStocks = {std::pair{EStoreType::Consumable_items, &StoreItems::consumable_items},
                                         std::pair{EStoreType::Equipments, &StoreItems::equipments},
                                         std::pair{EStoreType::Weapons, &StoreItems::weapons},
                                         std::pair{EStoreType::Dungeon, &StoreItems::mapobject_items},
                                         std::pair{EStoreType::Foods, &StoreItems::foods},
                                         std::pair{EStoreType::BasicSkillBook, &StoreItems::basic_skillbook},
                                         std::pair{EStoreType::NormalSkillBook, &StoreItems::normal_skillbook}};
  // Cleared before the null check, so without shop data the list ends up empty instead of keeping
  // old goods.
  _store_slots.clear();
  const std::shared_ptr<StoreItems> stores = TheHero().store_items;
  if (!stores) return;
  for (const auto& [type, stock] : kStocks) {
    // Starts again for each stock, so every shop type has its own page 0.
    int32_t place = 0;
    for (const auto& row : (*stores).*stock) {
      // Sold-out goods are skipped before a place is counted, so they leave no gap on the page.
      if (row->remain < 1) continue;
      Slot_Store& slot = *_store_slots.emplace_back(std::make_shared<Slot_Store>());
      FillProduct(slot, *row);
      // Set here because FillProduct doesn't touch it.
      slot._item_buy_price_for_cash = row->need_soulstone;
      slot._store_type = type;
      // Places 0 to 17 are page 0 and place 18 opens page 1. The slot id runs on across pages: the
      // third product of page 1 has slot id 20, not 2.
      slot._bag_id = place / kProductsOnAPage;
      slot._slot_id = place++;
    }
  }
}

std::shared_ptr<Slot_Inven> Bags::ReplaceInvenSlot_WithDB(const DBGame_tb_player_inventory& row) {
  // Fill changes the contents only; bag and place of the slot stay as they are, even if the row
  // names others.
  const auto slot = GetInvenSlot(row.id);
  if (slot) Fill(*slot, row);
  return slot;
}

std::shared_ptr<Slot_Store> Bags::ReplaceStoreSlot_WithDB(const DBGame_tb_data_store_item& row, EStoreType storeType) {
  // Both type and id must match, so a row of one stock can't overwrite a product of another. The
  // slot keeps its place, its type and its price in soul stones.
  const auto slot = FirstOf(
      _store_slots, [&](const Slot_Store& each) { return each._store_type == storeType && each._id == row.id; });
  if (slot) FillProduct(*slot, row);
  return slot;
}

std::shared_ptr<DBGame_tb_player_inventory> Bags::GetDBSlot_Inven(int32_t id) const {
  return TheHero().inventory.Find(id);
}
std::shared_ptr<DBGame_tb_player_equipment> Bags::GetDBSlot_Equip(int32_t id) const {
  return TheHero().equipment.Find(id);
}
std::shared_ptr<DBGame_tb_player_inn_warehouse> Bags::GetDBSlot_InnWarehouse(int32_t id) const {
  return FirstOf(TheHero().innwarehouse_items, RowWithId(id));
}
std::shared_ptr<DBGame_tb_player_inventory> Bags::GetDBSlot_HouseBookcase(int32_t id) const {
  return FirstOf(TheHero().bookcase, RowWithId(id));
}
std::shared_ptr<DBGame_tb_player_inventory> Bags::GetDBSlot_HouseDecocase(int32_t id) const {
  return FirstOf(TheHero().decocase, RowWithId(id));
}

// ---- Slots ----

std::shared_ptr<Slot_Inven> Bags::GetInvenSlot(int32_t id) const { return FirstOf(_inven_slots, WithId(id)); }
std::shared_ptr<Slot_Inven> Bags::GetInvenSlot(int32_t bagID, int32_t slotID) const {
  return FirstOf(_inven_slots, AtPlace(bagID, slotID));
}
std::shared_ptr<Slot_HouseBookcase> Bags::GetHouseBookcaseSlot(int32_t bagID, int32_t slotID) const {
  return FirstOf(_house_bookcase_slots, AtPlace(bagID, slotID));
}
std::shared_ptr<Slot_HouseDecocase> Bags::GetHouseDecocaseSlot(int32_t bagID, int32_t slotID) const {
  return FirstOf(_house_decocase_slots, AtPlace(bagID, slotID));
}
std::shared_ptr<Slot_Store> Bags::GetStoreSlot(int32_t bagID, int32_t slotID) const {
  return FirstOf(_store_slots, AtPlace(bagID, slotID));
}

std::shared_ptr<Slot_Equip> Bags::GetEquipSlot(int32_t id) const { return FirstOf(_equip_slots, WithId(id)); }
std::shared_ptr<Slot_Equip> Bags::GetEquipSlot(EItemType itemType) const {
  // The slot found may hold no item, which is why GetIsEquipWeapon tests _itemInfo as well.
  return FirstOf(_equip_slots, [&](const Slot_Equip& slot) { return slot.Type() == itemType; });
}
std::shared_ptr<Slot_Equip> Bags::GetEquipSlot_WithEquipID(int32_t equipID) const {
  // This is the row's equip_id, a different number from the row id that GetEquipSlot takes.
  return FirstOf(_equip_slots, [&](const Slot_Equip& slot) { return slot._equip_id == equipID; });
}

std::shared_ptr<Slot_Inven> Bags::GetInvenEmptySlot() const {
  // Takes the first free place in list order, on whatever page it lies. The overload with a bag id
  // stays on one page.
  return FirstOf(_inven_slots, [](const Slot& slot) { return !slot._itemInfo; });
}
std::shared_ptr<Slot_Inven> Bags::GetInvenEmptySlot(int32_t bagID) const {
  return FirstOf(_inven_slots, EmptyOnPage(bagID));
}
std::shared_ptr<Slot_HouseBookcase> Bags::GetBookcaseEmptySlot(int32_t bagID) const {
  return FirstOf(_house_bookcase_slots, EmptyOnPage(bagID));
}
std::shared_ptr<Slot_HouseDecocase> Bags::GetDecocaseEmptySlot(int32_t bagID) const {
  return FirstOf(_house_decocase_slots, EmptyOnPage(bagID));
}

// ---- What the hero wears ----

std::shared_ptr<EquipInfo> Bags::GetEquipInfo(int32_t itemKey) const {
  // Null both when the item isn't worn and when what is worn isn't an EquipInfo.
  const auto slot = FirstOf(_equip_slots, Holding(itemKey));
  return slot ? slot->Equip() : nullptr;
}

std::shared_ptr<EquipInfo> Bags::GetWeaponItem() const {
  const auto slot = GetEquipSlot(EItemType::Weapon);
  return slot ? slot->Equip() : nullptr;
}

bool Bags::GetIsEquipWeapon() const {
  const auto slot = GetEquipSlot(EItemType::Weapon);
  return slot && slot->_itemInfo;
}

std::vector<std::shared_ptr<EquipInfo>> Bags::GetEquipItems() const {
  std::vector<std::shared_ptr<EquipInfo>> items;
  for (const auto& slot : _equip_slots) {
    if (auto equip = slot->Equip()) {
      items.push_back(std::move(equip));
    } else if (slot->_itemInfo) {
      EditorDebug::LogError("NO EQUIPMENT ITEM : " + std::to_string(slot->ItemKey()));
      EditorDebug::LogError("EQUIPMENT TABLE ID : " + std::to_string(slot->_id));
    }
  }
  return items;
}

// ---- What lies in the bags ----

std::shared_ptr<Slot_Inven> Bags::GetInvenSlotByItemId(int32_t item_id) const {
  return FirstOf(_inven_slots, Holding(item_id));
}
Bags::Slots<Slot_Inven> Bags::GetInvenItemSlotsAll(int32_t item_id) const {
  return AllOf(_inven_slots, Holding(item_id));
}
std::shared_ptr<Slot_Inven> Bags::GetRuneSlot(int32_t itemKey) const {
  // Equipment with the same key is passed over, and so is a stack whose count has dropped to 0
  // while its item is still set.
  return FirstOf(_inven_slots,
                 [&](const Slot& slot) { return Holding(itemKey)(slot) && !slot.Equip() && slot._item_count != 0; });
}
std::shared_ptr<Slot_Inven> Bags::IsExistSkillBook() const { return FirstOf(_inven_slots, HoldsReadableBook); }
Bags::Slots<Slot_Inven> Bags::GetInvenSkillBookSlots() const { return AllOf(_inven_slots, HoldsReadableBook); }

int32_t Bags::GetItemCountInInventory(int32_t itemKey) const {
  // Keys below 1 name no item and give 0 without a search. Otherwise the stacks are added up: 5
  // and 7 give 12.
  return itemKey < 1 ? 0 : CountOf(_inven_slots, Holding(itemKey));
}

int32_t Bags::GetItemCountInInventory(EItemType itemType) const {
  return CountOf(_inven_slots, [&](const Slot& slot) { return slot._itemInfo && slot._itemInfo->Type() == itemType; });
}

int32_t Bags::GetInvenEmptySpaceInSameItem(int32_t key) const {
  int32_t room = 0;
  // Counts only the room in stacks already begun. With a limit of 99, stacks of 90 and 99 give 9 +
  // 0 = 9. Empty slots add nothing, so an item not yet in the bags gives 0.
  for (const auto& slot : GetInvenItemSlotsAll(key)) room += slot->_itemInfo->_baseInfo->_item_max - slot->_item_count;
  return room;
}
