#pragma once
#include "engine/core/Component.h"
#include "game/items/inventory/Slot.h"

class DropItem;
struct DBGame_tb_data_store_item;
struct DBGame_tb_player_equipment;
struct DBGame_tb_player_inn_warehouse;
struct DBGame_tb_player_inventory;
struct Repair;

// What the open store allows.
enum class StorePermission : int32_t { Unable, All, SellOnly, BuyOnly };

// One pick-up of the present run.
struct Booty {
  std::shared_ptr<ItemInfo> _itemInfo;
  int32_t _count = 0;
};

// The client's mirror of everything that the selected hero keeps items in, and all that the hero does with them. The
// server has the last word: the mirror is built from its records, and follows its replies. It outlives scenes.
class Inventory final : public engine::Component {
 public:
  template <class Kind>
  using Slots = std::vector<std::shared_ptr<Kind>>;
  using SlotPointer = std::shared_ptr<Slot>;

  // Made when first wanted.
  static Inventory& Instance();

  // ---- The containers. Each has a slot for each of the server's rows, in the order in which they came. ----

  Slots<Slot_Equip> _equip_slots;
  Slots<Slot_Inven> _inven_slots;  // of all bags
  Slots<Slot_Store> _store_slots;  // of all stores, without what is sold out
  Slots<Slot_Warehouse> _warehouse_slots;
  Slots<Slot_HouseBookcase> _house_bookcase_slots;
  Slots<Slot_HouseDecocase> _house_decocase_slots;
  Slots<Slot_DisassembleResult> _disassemble_result_slots;
  std::vector<int32_t> _invenBagIDs, _house_bookcaseGroupIDs, _house_decocaseGroupIDs;  // the pages that there are

  // The workbenches, which their screens fill and empty.
  const std::shared_ptr<Slot_Market> _slot_market = std::make_shared<Slot_Market>();
  const std::shared_ptr<Slot_Upgrade> _slot_upgrade = std::make_shared<Slot_Upgrade>();
  const std::shared_ptr<Slot_UpgradeProtect> _slot_upgrade_protect = std::make_shared<Slot_UpgradeProtect>();
  const std::shared_ptr<Slot_Sacrifice_Upgrade> _slot_sacrifice_upgrade = std::make_shared<Slot_Sacrifice_Upgrade>();
  const std::shared_ptr<Slot_Fix> _slot_fix = std::make_shared<Slot_Fix>();
  const std::shared_ptr<Slot_Unseal> _slot_unseal = std::make_shared<Slot_Unseal>();
  const std::shared_ptr<Slot_MakeRedSoul> _slot_makeRedSoul = std::make_shared<Slot_MakeRedSoul>();
  const std::shared_ptr<Slot_ReformRegisted> _slot_reform_registed = std::make_shared<Slot_ReformRegisted>();
  const std::shared_ptr<Slot_EngraveRegisted> _slot_engrave_registed = std::make_shared<Slot_EngraveRegisted>();
  const std::shared_ptr<Slot_EngraveRuneRegisted> _slot_engrave_rune_registed =
      std::make_shared<Slot_EngraveRuneRegisted>();
  Slots<Slot_DisassembleRegisted> _slots_disassemble_registed;     // 5, from Init on
  Slots<Slot_EquipdAlchemyRegisted> _slots_equipAlchemy_registed;  // 3
  Slots<Slot_EquipdCombineRegisted> _slots_equipCombine_registed;  // 5

  // What the present run has brought; whoever begins a run clears both.
  std::vector<Booty> _booties;
  int32_t getGoldInDungeon = 0;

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
  auto& pBooties() { return _booties; }
  const auto& pSlot_market() const { return _slot_market; }
  const auto& pSlot_upgrade() const { return _slot_upgrade; }
  const auto& pSlot_upgrade_protect() const { return _slot_upgrade_protect; }
  const auto& pSlot_sacrifice_upgrade() const { return _slot_sacrifice_upgrade; }
  const auto& pSlot_fix() const { return _slot_fix; }
  const auto& pSlot_unseal() const { return _slot_unseal; }
  const auto& pSlot_makeRedSoul() const { return _slot_makeRedSoul; }
  const auto& pSlot_reformRegisted() const { return _slot_reform_registed; }
  const auto& pSlot_engraveRegisted() const { return _slot_engrave_registed; }
  const auto& pSlot_engraveRuneRegisted() const { return _slot_engrave_rune_registed; }
  const auto& pSlots_disassembleRegisted() const { return _slots_disassemble_registed; }
  const auto& pSlots_equipAlchemyRegisted() const { return _slots_equipAlchemy_registed; }
  const auto& pSlots_equipCombineRegisted() const { return _slots_equipCombine_registed; }

  bool BatchSelectionMode = false;  // the player is ticking several items: all requests are refused
  StorePermission _storePermission = StorePermission::All;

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
  // Fills the slot of a row anew and gives it; none if there is no such slot.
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

  // ---- The collection book: both light its badge when a step is reached ----

  void CheckCollection();
  // Counts what was just gained.
  void AlertCollection(int32_t itemKey, int32_t itemCount, EItemType itemType);

  // ---- Requests ----
  // They tell the player of refusals themselves, and broadcast what they change. A callback is called only in the
  // outcomes that its comment names; the Job is done in every outcome, so whoever works through a list awaits that.

  // Moves, swaps, puts on or takes off at once, and tells the server. False if nothing moved.
  bool RequestPacket_Swap(SlotPointer slot_1, SlotPointer slot_2, bool broadcast = true);
  // Asks first where putting it on would bind it.
  void RequestPacket_Equip(SlotPointer slot);
  void RequestPacket_Unequip(SlotPointer equipSlot);
  // Heaps the first stack onto the second.
  engine::Job<> RequestPacket_CombineInventoryItem(SlotPointer slot_1, SlotPointer slot_2);

  // `onResult` hears only of the few items that wait for the server's consent.
  void RequestPacket_UseItem(int32_t itemKey, int32_t count, std::function<void(bool)> onResult = {});
  engine::Job<> RequestPacket_UseItem(SlotPointer slot, int32_t count, std::function<void(bool)> onResult = {});
  // Calls back at once for what is not cursed. Else it answers true, and calls back once a blessing has been used up:
  // never when there is none, or when the player declines.
  bool CheckCursed(const ItemInfo* iteminfo, std::function<void()> callback);
  static bool IsCursed(const ItemInfo* iteminfo);
  // Tells whether it holds equipment that may leave the game.
  static bool IsUpgrade(const Slot* slot);

  // `callback`: after a sale, and after a refusal that needs no server.
  engine::Job<> RequestPacket_SellMyInventory(SlotPointer slot, int32_t count, std::function<void()> callback = {});
  // It goes into `target_slot` if that is an empty bag slot.
  engine::Job<> RequestPacket_BuyStoreItem(SlotPointer slot, int32_t count, SlotPointer target_slot = nullptr);
  // These come by mail.
  engine::Job<> RequestPacket_BuyPlayerShopItemWeapon(std::shared_ptr<Slot_Store> store_item, int32_t trade_item_count);
  engine::Job<> RequestPacket_BuyPlayerShopItemDefense(std::shared_ptr<Slot_Store> store_item,
                                                       int32_t trade_item_count);
  // Throw a whole stack away. `finish_callback`: in every outcome, if it is a bag slot.
  engine::Job<> RequestPacket_DiscardItem(SlotPointer slot, std::function<void()> finish_callback = {});
  engine::Job<> RequestPacket_RemoveSoldItem(SlotPointer slot, std::function<void()> finish_callback = {});

  // `callback`: once the server has answered, with yes or no.
  engine::Job<> RequestPacket_PutWarehouse(SlotPointer slot, int32_t count, bool showPopupErrorMessage = true,
                                           std::function<void()> callback = {});
  engine::Job<> RequestPacket_GetWarehouse(SlotPointer slot, int32_t item_count, std::function<void()> callback = {},
                                           bool show_loading = true, bool visible_loading_bar = true);
  engine::Job<> RequestPacket_PutHouseBookcase(SlotPointer slot);
  engine::Job<> RequestPacket_GetHouseBookcase(SlotPointer slot);
  engine::Job<> RequestPacket_PutHouseDecocase(SlotPointer slot);
  engine::Job<> RequestPacket_GetHouseDecocase(SlotPointer slot);

  static constexpr int32_t kNotAnswered = -100;  // the result of a request that was not sent, or got lost
  // The smith's work on a bag slot or a worn one. These call back in every outcome.
  // The result of reinforcing is 1 for success, 0 for destroyed, 2 for failed but protected; below 0 it was refused.
  // `breakPreventionSlotId` is that of the protecting scrolls, -1 for none.
  void RequestPacket_ReinforceItem(SlotPointer slot, int32_t scrollKey, int32_t scrollCount,
                                   int32_t breakPreventionSlotId, std::function<void(int32_t result)> callback);
  void RequestPacket_ReinforceItemGradeUp(SlotPointer slot, SlotPointer sacrificeSlot, int32_t scrollKey,
                                          int32_t scrollCount, std::function<void(int32_t result)> callback);
  // `repair` is what FindRepair tells of the item. The result is 1 for mended, 0 for an attempt that failed.
  void RequestPacket_FixItem(SlotPointer slot, const Repair& repair, std::function<void(int32_t result)> callback);
  void RequestPacket_IdentifyLegendItem(SlotPointer slot, std::function<void(bool identified)> callback);

  // Takes a drop at once and tells the server afterwards. `callback` hears during the call whether it was taken.
  void RequestPacket_PickUpItemInStage(DropItem* dropItem, const std::function<void(bool taken)>& callback);
  // Coins spring from the hero.
  void ShowGoldCollectEffectInGame(int32_t itemCount);

  // Lets the server sort the bags; at most once in three seconds.
  void Ordering_Method_ASC();
  // Closes the gaps in all bags but the first, one move a frame.
  void Ordering_Method_Fill_EmptySlot();
  // Makes 17 random moves, to try the server with.
  engine::Task<> Test_SwapItem();

 private:
  // Says so and answers true while the player is ticking items.
  bool RefusesRequests() const;
  void PickUpGold(const DropItem& drop);
  bool PickUpItem(const DropItem& drop);
  // Replaces the journal, here and in the preferences.
  void pRequestingDropItemInfos(std::string journal);
  engine::Task<> CoShowGoldCollectEffect(int32_t itemCount);
  engine::Task<> CoOrdering_Method_ASC();
  engine::Task<> CoOrdering_Method_Fill_EmptySlot();

  // The journal of the pick-ups that the server has not answered yet, each as ",hero:dungeon:stage:uid:count".
  std::string _requestingDropItemInfos;
  double _last_ordering_time = 0;  // real time before which no sort begins
};
