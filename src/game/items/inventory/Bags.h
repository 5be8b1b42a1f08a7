#pragma once
#include "engine/core/Component.h"
#include "game/items/inventory/Workbenches.h"

class DropItem;
struct DBGame_tb_data_store_item;
struct DBGame_tb_player;
struct DBGame_tb_player_disassembled_item;
struct DBGame_tb_player_equipment;
struct DBGame_tb_player_inn_warehouse;
struct DBGame_tb_player_inventory;
namespace WebClientController {
class Reply;
}

// Everything that the selected hero keeps items in. It stands here twice: as the server's rows, in the hero's record,
// and as slots. The slots are what the hero has now; all that is shown or decided reads them. The rows are what the
// server told last, and slots are rebuilt from them. Both are written by `Inventory` alone: what an answer tells comes in
// through TakeRows and TakeRow. A chapter of `Inventory`.
class Bags : public engine::Component, public Workbenches {
 public:
  using SlotPointer = std::shared_ptr<Slot>;

  // ---- The containers. Each has a slot for each of the server's rows, in the order in which they came. ----

  Slots<Slot_Equip> _equip_slots;
  Slots<Slot_Inven> _inven_slots;  // of all bags
  Slots<Slot_Store> _store_slots;  // of all stores, without what is sold out
  Slots<Slot_Warehouse> _warehouse_slots;
  Slots<Slot_HouseBookcase> _house_bookcase_slots;
  Slots<Slot_HouseDecocase> _house_decocase_slots;
  Slots<Slot_DisassembleResult> _disassemble_result_slots;
  std::vector<int32_t> _invenBagIDs, _house_bookcaseGroupIDs, _house_decocaseGroupIDs;  // the pages that there are

  // The same as screens ask for them. The slots are the live ones.
  const auto& pEquipSlots() const { return _equip_slots; }
  const auto& pInvenBagIDs() const { return _invenBagIDs; }
  const auto& pInvenSlots() const { return _inven_slots; }
  const auto& pStoreSlots() const { return _store_slots; }
  const auto& pWarehouseSlots() const { return _warehouse_slots; }
  const auto& pHouseBookcaseGroupIDs() const { return _house_bookcaseGroupIDs; }
  const auto& pHouseBookcaseSlots() const { return _house_bookcase_slots; }
  const auto& pHouseDecocaseGroupIDs() const { return _house_decocaseGroupIDs; }
  const auto& pHouseDecocaseSlots() const { return _house_decocase_slots; }
  const auto& pDisassembleResultSlots() const { return _disassemble_result_slots; }

  // ---- The door for the server's rows ----

  // Takes every container that the answer lists whole: "inventory", "equipment", "bookcase" and "decocase". A row keeps
  // its slot, and with it an item that is the same as before. OnChangedInven tells of it. False if it lists none.
  bool TakeRows(const WebClientController::Reply& answer);
  // The same for all containers of the hero that has just been loaded anew.
  void TakeRows(const DBGame_tb_player& fresh);
  // Takes one row of the bags that has changed, and gives its slot, which stays the same; none if there is no such slot.
  // The caller broadcasts OnChangedInven.
  std::shared_ptr<Slot_Inven> TakeRow(std::shared_ptr<DBGame_tb_player_inventory> row);

  // Takes what disassembling gave, in place of what lay in the bag of results.
  using Results = std::vector<std::shared_ptr<DBGame_tb_player_disassembled_item>>;
  void TakeResults(Results results);
  // Moves one of them into the bags, as the server has. False if they have no room for it here.
  bool UnpackResult(int32_t id);

  // ---- Building from the selected hero's records. None of these broadcasts. ----

  // Rebuilds all but the stores, and clears the market and the linked workbenches.
  void Init();
  void Init_EquipSlots_WithDB();
  void Init_InvenSlots_WithDB();
  void Init_WarehouseSlots_WithDB();
  void Init_HouseBookcaseSlots_WithDB();
  void Init_HouseDecocaseSlots_WithDB();
  void Init_DisassembleResultSlots_WithDB();
  void Init_StoreSlots_WithDB();
  // Fill the slot of a row anew and give it; none if there is no such slot.
  std::shared_ptr<Slot_Inven> ReplaceInvenSlot_WithDB(const DBGame_tb_player_inventory& row);
  std::shared_ptr<Slot_Store> ReplaceStoreSlot_WithDB(const DBGame_tb_data_store_item& row, EStoreType storeType);

  // The record behind the slot with that id.
  std::shared_ptr<DBGame_tb_player_inventory> GetDBSlot_Inven(int32_t id) const;
  std::shared_ptr<DBGame_tb_player_equipment> GetDBSlot_Equip(int32_t id) const;
  std::shared_ptr<DBGame_tb_player_inn_warehouse> GetDBSlot_InnWarehouse(int32_t id) const;
  std::shared_ptr<DBGame_tb_player_inventory> GetDBSlot_HouseBookcase(int32_t id) const;
  std::shared_ptr<DBGame_tb_player_inventory> GetDBSlot_HouseDecocase(int32_t id) const;

  // ---- Finding. Each gives the first that fits, or none. ----

  std::shared_ptr<Slot_Inven> GetInvenSlot(int32_t id) const;
  std::shared_ptr<Slot_Inven> GetInvenSlot(int32_t bagID, int32_t slotID) const;
  std::shared_ptr<Slot_HouseBookcase> GetHouseBookcaseSlot(int32_t bagID, int32_t slotID) const;
  std::shared_ptr<Slot_HouseDecocase> GetHouseDecocaseSlot(int32_t bagID, int32_t slotID) const;
  std::shared_ptr<Slot_Store> GetStoreSlot(int32_t bagID, int32_t slotID) const;
  std::shared_ptr<Slot_Equip> GetEquipSlot(int32_t id) const;
  std::shared_ptr<Slot_Equip> GetEquipSlot(EItemType itemType) const;
  std::shared_ptr<Slot_Equip> GetEquipSlot_WithEquipID(int32_t equipID) const;

  std::shared_ptr<Slot_Inven> GetInvenEmptySlot() const;
  std::shared_ptr<Slot_Inven> GetInvenEmptySlot(int32_t bagID) const;
  std::shared_ptr<Slot_HouseBookcase> GetBookcaseEmptySlot(int32_t bagID) const;
  std::shared_ptr<Slot_HouseDecocase> GetDecocaseEmptySlot(int32_t bagID) const;

  // What the hero wears.
  std::shared_ptr<EquipInfo> GetEquipInfo(int32_t itemKey) const;
  std::shared_ptr<EquipInfo> GetWeaponItem() const;
  bool GetIsEquipWeapon() const;
  std::vector<std::shared_ptr<EquipInfo>> GetEquipItems() const;

  // What lies in the bags. Of skill books only those count that the hero's class can read.
  std::shared_ptr<Slot_Inven> GetInvenSlotByItemId(int32_t item_id) const;
  Slots<Slot_Inven> GetInvenItemSlotsAll(int32_t item_id) const;
  std::shared_ptr<Slot_Inven> GetRuneSlot(int32_t itemKey) const;
  std::shared_ptr<Slot_Inven> IsExistSkillBook() const;
  Slots<Slot_Inven> GetInvenSkillBookSlots() const;
  int32_t GetItemCountInInventory(int32_t itemKey) const;
  int32_t GetItemCountInInventory(EItemType itemType) const;
  // How many more fit onto the stacks of that item.
  int32_t GetInvenEmptySpaceInSameItem(int32_t key) const;

  // ---- Changing the mirror only. The caller talks to the server, and broadcasts OnChangedInven. ----

  // Tells whether all of it fits into the bags. Dropped gold always does.
  bool CheckInsertAllItemToInventory(const DropItem* dropItem) const;
  bool CheckInsertAllItemToInventory(int32_t itemKey, int32_t itemCount) const;
  bool CheckInsertAllItemToInventory(const Table_Item_Base::Values& baseInfo, int32_t itemCount) const;
  // Tops up the stacks of that item, then fills empty slots. False, and nothing changes, unless all of it fits.
  bool InsertAllItemToInventory(std::shared_ptr<ItemInfo> iteminfo, int32_t item_count, bool vested);
  bool InsertAllItemToInventory_ToTarget(std::shared_ptr<ItemInfo> iteminfo, int32_t item_count, bool vested,
                                         const Slot& target_slot);

  void ReduceInvenItem(Slot_Inven& invenSlot, int32_t count, bool isRemoveWhenEmpty = true);
  // Takes from the first stacks. False, and nothing changes, when there are fewer.
  bool ReduceInvenItem(int32_t itemKey, int32_t itemCount);
  void RemoveWhenEmpty(Slot_Inven& invenSlot);
  // Empty the slot with that id.
  bool ReduceEquipItem(int32_t equipId);
  void EmptyInvenSlot(int32_t invenSlotId);

  // Exchange the contents of two slots; the first two tell of it on the bus.
  void Swap(Slot_Inven& slot_1, Slot_Inven& slot_2);
  void Swap(Slot_Inven& invenSlot, Slot_Equip& equipSlot);
  void Swap(Slot_HouseDecocase& slot_1, Slot_HouseDecocase& slot_2);
  void Swap(Slot_HouseBookcase& slot_1, Slot_HouseBookcase& slot_2);

  // Puts a bag item up for the market. False, with a word to the player, for what is bound. Both broadcast.
  bool RegisterMarketSlot(const Slot* slot);
  void CancelRegisterMarketSlot();

  // ---- The collection book: both light its badge when a step can be claimed ----

  void CheckCollection();
  // Counts what was just gained.
  void AlertCollection(int32_t itemKey, int32_t itemCount, EItemType itemType);

 private:
  void BuildSlots();
};
