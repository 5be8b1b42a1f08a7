#pragma once
#include "game/items/inventory/Bags.h"

struct Repair;

// What the open store allows.
enum class StorePermission : int32_t { Unable, All, SellOnly, BuyOnly };

// One pick-up of the present run.
struct Booty {
  std::shared_ptr<ItemInfo> _itemInfo;
  int32_t _count = 0;
};

// What the hero does with items. The server has the last word: the slots follow its replies. A chapter of `Inventory`.
class BagRequests : public Bags {
 public:
  bool BatchSelectionMode = false;  // the player is ticking several items: all requests are refused
  StorePermission _storePermission = StorePermission::All;

  // What the present run has brought; whoever begins a run clears both.
  std::vector<Booty> _booties;
  int32_t getGoldInDungeon = 0;
  auto& pBooties() { return _booties; }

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
