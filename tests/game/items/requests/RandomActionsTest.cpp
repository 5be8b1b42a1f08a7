/*
 * Performs 2000 random actions one at a time and checks after each that it either happened
 * completely or not at all. DoAnything starts an action and returns a Deed with the change it
 * should cause; Finish waits for it; CountHere then has to show the old count or the old count
 * plus that change. This holds on a failing line too, where nobody can say beforehand which of the
 * two it will be. Client and server must agree after every step.
 */
#include "engine/storage/Preferences.h"
#include "game/commands/items/HouseCommands.h"
#include "game/commands/items/StoreCommands.h"
#include "tests/game/commands/belongings/Belongings.h"
#include "ui/framework/UIMessageBox.h"

namespace {

// A player who does anything with anything, on a line that loses requests.
class RandomActions : public BelongingsTest {
 protected:
  using Census = std::map<int32_t, int64_t>;  // how many there are of each item
  using SlotPointer = Inventory::SlotPointer;

  // What an action is doing, and by how much it may change the count of one item if it goes through.
  struct Deed {
    // An action that returns no job counts as finished from the start, so Finish does not wait for
    // it. Item 0 with a change of 0 means that the totals must stay as they are.
    engine::Job<> job = Done();
    int32_t item = 0, change = 0;
  };

  void SetUp() override {
    engine.Get<engine::Preferences>().SetInt("no_ask_2130", 1);
    // Enough gold that the purchases in 2000 steps do not fail for want of money.
    Arrange([](server::World&, server::HeroRecord& hero) { hero.gold = 1'000'000'000; });
    // The house comes before its two cases, and the hero is loaded again afterwards so that the
    // bags show what was bought.
    ASSERT_TRUE(Hear<bool>([](auto done) { WebClientController::House_BuyHouse(0, done); }));
    WebClientController::House_BuyBookcase({});
    WebClientController::House_BuyDecocase({});
    Reload();
    Play("Aldric");
    ASSERT_TRUE(Hear<bool>([](auto done) { WebClientController::GetStoreItems(0, done, "consumable_items"); }));
    // Without these slots Any would return null: the cases would never be tried, and Buy, which
    // reads the product's key, needs a product.
    ASSERT_FALSE(bags()._store_slots.empty() || bags()._house_bookcase_slots.empty() ||
                 bags()._house_decocase_slots.empty());
  }

  // Picks one action by dice. The bag must hold at least one item, because the chosen slot is read
  // straight away; the other slots may be null or empty and are passed on like that to see the
  // request cope with it.
  Deed DoAnything() {
    Inventory& inventory = bags();
    const SlotPointer slot = AnyFilled(inventory._inven_slots);
    // The limit lies above a small stack: with 3 items, 4 can be asked for. A stack of 9 is never
    // overdrawn, as the limit is 5 + 2.
    const int32_t key = slot->ItemKey(),
                  count = dice.Range(1, std::min(slot->_item_count, 5) + 2);  // at times too many
    switch (dice.Range(0, 16)) {
      case 0: inventory.RequestPacket_Swap(slot, Any(inventory._inven_slots)); return {};
      case 1: inventory.RequestPacket_Swap(Any(inventory._equip_slots), slot); return {};
      case 2: inventory.RequestPacket_Equip(AnyOfType(EItemType::Weapon, EItemType::Ring)); return {};
      case 3: inventory.RequestPacket_Unequip(Any(inventory._equip_slots)); return {};
      case 4: return {inventory.RequestPacket_CombineInventoryItem(slot, Any(inventory.GetInvenItemSlotsAll(key)))};
      case 5: return {inventory.RequestPacket_PutWarehouse(slot, count, false)};
      case 6: return {inventory.RequestPacket_GetWarehouse(Any(inventory._warehouse_slots), dice.Range(1, 4))};
      case 7: return {inventory.RequestPacket_PutHouseBookcase(AnyOfType(EItemType::SkillBook, EItemType::SkillBook))};
      case 8: return {inventory.RequestPacket_GetHouseBookcase(AnyFilled(inventory._house_bookcase_slots))};
      case 9: return {inventory.RequestPacket_PutHouseDecocase(AnyOfType(EItemType::Weapon, EItemType::Ring))};
      case 10: return {inventory.RequestPacket_GetHouseDecocase(AnyFilled(inventory._house_decocase_slots))};
      case 11:
        inventory.RequestPacket_Swap(AnyFilled(inventory._house_decocase_slots), Any(inventory._house_decocase_slots));
        return {};
      // If more is asked for than is there, the sale may be refused; the count then stays the
      // same, which the test accepts as well.
      case 12: return {inventory.RequestPacket_SellMyInventory(slot, count), key, -count};
      case 13: return Buy(Any(inventory._store_slots), count);
      case 14:
        // A gift box would add other items, and a Deed can describe the change of one item only.
        if (ItemTool::IsGiftBox(key) || count > slot->_item_count) return {};
        return {inventory.RequestPacket_UseItem(slot, count), key, -count};
      default:
        // Discarding and sorting are kept rare, so that the bags do not run empty and stay in
        // disorder for the other actions.
        if (dice.Range(0, 20) == 0) return Discard(slot);
        if (dice.Range(0, 10) == 0) inventory.Ordering_Method_ASC();
        return {};
    }
  }

  // Waits until the deed is done and all is answered; a question that is asked is answered with yes.
  void Finish(const Deed& deed) {
    // The boxes are confirmed on every pass, since a job may be waiting for the answer and would
    // otherwise never end.
    Until([&] {
      for (auto* box : UIManager::Instance()->GetShowingPanels<UIMessageBox>()) box->OnBtnConfirm();
      return deed.job.Done();
    });
    Settle();
  }

  // Empty slots also pass through the sum and leave entries of 0. These are erased, because two
  // maps with the same items would otherwise compare as different.
  Census CountHere() const {
    Census census;
    const auto add = [&](const auto&... containers) {
      (std::ranges::for_each(containers, [&](const auto& slot) { census[slot->ItemKey()] += slot->_item_count; }), ...);
    };
    add(bags()._inven_slots, bags()._equip_slots, bags()._warehouse_slots, bags()._house_bookcase_slots,
        bags()._house_decocase_slots);
    std::erase_if(census, [](const auto& entry) { return entry.second == 0; });
    return census;
  }

  // The fixed seed gives the same row of dice in each run, so a failing step can be found again.
  engine::Random dice{7};

 private:
  static engine::Job<> Done() {
    engine::Job<> job;
    job.Finish();
    return job;
  }

  Deed Buy(const SlotPointer& product, int32_t count) {
    // Sometimes the purchase names a slot of the bag, which may be taken already; otherwise it
    // names none.
    const SlotPointer target = dice.Range(0, 2) == 0 ? Any(bags()._inven_slots) : nullptr;
    return {bags().RequestPacket_BuyStoreItem(product, count, target), product->ItemKey(), count};
  }
  static Deed Discard(const SlotPointer& slot) {
    return {bags().RequestPacket_DiscardItem(slot), slot->ItemKey(), -slot->_item_count};
  }

  template <class Kind>
  std::shared_ptr<Kind> Any(const Inventory::Slots<Kind>& slots) {
    return slots.empty() ? nullptr : slots[dice.Below(slots.size())];
  }
  // Takes the list by value: the empty slots are erased from the copy, while the pointers in it
  // still lead to the real slots.
  template <class Kind>
  std::shared_ptr<Kind> AnyFilled(Inventory::Slots<Kind> slots) {
    std::erase_if(slots, [](const auto& slot) { return !slot->_itemInfo; });
    return Any(slots);
  }
  // Both ends belong to the range, which follows the order of EItemType. If nothing fits, the
  // result is null.
  SlotPointer AnyOfType(EItemType first, EItemType last) {
    auto slots = bags()._inven_slots;
    std::erase_if(slots, [&](const auto& slot) {
      return !slot->_itemInfo || slot->_itemInfo->Type() < first || slot->_itemInfo->Type() > last;
    });
    return Any(slots);
  }
};

TEST_F(RandomActions, NothingIsLostOrDoubled) {
  engine::LogCapture quiet;
  for (int32_t step = 1; step <= 2000; ++step) {
    Census before = CountHere();
    // Every 50th step is disturbed, by turns with a lost and a dropped request: 50 loses, 100
    // drops, 150 loses.
    if (step % 50 == 0) local->Misbehave(step % 100 == 0 ? "drop*1" : "lose*1");
    const Deed deed = DoAnything();
    Finish(deed);

    const Census after = CountHere();
    // Only if something changed is the expected change applied. Selling 2 of 5 turns the 5 into 3,
    // and selling the last 2 gives 0, whose entry must go because CountHere has none. For a Deed
    // without a change this leaves the old count, so any difference then fails the test.
    if (after != before && (before[deed.item] += deed.change) == 0) before.erase(deed.item);
    ASSERT_EQ(after, before) << "step " << step;
    ASSERT_EQ(DifferencesFromServer(*local), "") << "step " << step;
    if (step % 100 == 0) {
      Play("Aldric");
      ASSERT_EQ(CountHere(), after) << "reloaded at step " << step;
      // Buy picks from the store's slots, so they are requested anew after the reload.
      WebClientController::GetStoreItems(0, {}, "consumable_items");
      Settle();
    }
  }
}

}  // namespace
