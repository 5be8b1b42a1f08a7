/*
 * Sends bursts of random item moves over a disturbed line, then checks that the hero's total of
 * each item is unchanged and that the client agrees with the server. Requests overlap on purpose:
 * DoSomething does not wait for an answer, only the end of a burst does. The stock counted at the
 * start stays the measure for every round.
 */
#include "engine/core/Random.h"
#include "tests/game/commands/belongings/Belongings.h"

namespace {

// A player who shuffles items about without waiting for answers, on a line that fails now and then.
struct RandomActions : BelongingsTest {
  RandomActions() {
    // Closes each error at once, as nobody is there to press a button.
    WebClient::Around().show_error = [](auto, auto, auto closed) { closed(); };
  }
  ~RandomActions() override { WebClient::Around() = around; }

  template <class List>
  Inventory::SlotPointer AnyOf(const List& slots) {
    return slots.empty() ? nullptr : slots[random.Below(slots.size())];
  }

  // None of these makes or uses up an item.
  void DoSomething() {
    const auto slot = AnyOf(bags()._inven_slots);
    const auto stored = AnyOf(bags()._warehouse_slots);
    // An empty slot counts 0, so the upper end is raised to 1 to keep the range valid.
    const auto some_of = [&](const Slot& stack) { return random.RangeInclusive(1, std::max(stack._item_count, 1)); };
    // Numbers without a case of their own, 5 to 7, all swap, which makes swapping the most
    // frequent action.
    switch (random.Below(8)) {
      case 0: return bags().RequestPacket_Equip(slot);
      case 1: return bags().RequestPacket_Unequip(AnyOf(bags()._equip_slots));
      case 2:
        bags().RequestPacket_CombineInventoryItem(slot, AnyOf(bags().GetInvenItemSlotsAll(slot->ItemKey())));
        return;
      case 3: bags().RequestPacket_PutWarehouse(slot, some_of(*slot), false); return;
      case 4:
        if (stored) bags().RequestPacket_GetWarehouse(stored, some_of(*stored));
        return;
      default: bags().RequestPacket_Swap(slot, AnyOf(bags()._inven_slots));
    }
  }

  void BreakSomething() {
    // Two of the six entries are empty, so about a third of the bursts run undisturbed.
    static constexpr const char* kTroubles[] = {"", "", "drop*1", "drop*3", "rubbish*1", "lose*3"};
    local->Misbehave(kTroubles[random.Below(std::size(kTroubles))]);
  }

  // How many the hero has of each item.
  static std::map<int32_t, int32_t> Stock() {
    std::map<int32_t, int32_t> stock;
    const auto add = [&](const auto& slots) {
      for (const auto& slot : slots)
        if (slot->_itemInfo) stock[slot->ItemKey()] += slot->_item_count;
    };
    add(bags()._equip_slots), add(bags()._inven_slots), add(bags()._warehouse_slots);
    return stock;
  }

  // A copy, not a reference, made before the constructor's body replaces show_error. The
  // destructor puts it back for later tests.
  const std::remove_reference_t<decltype(WebClient::Around())> around = WebClient::Around();
  engine::Random random;
};

TEST_F(RandomActions, NoItemIsLostOrDoubled) {
  const engine::LogCapture complaints;
  const auto stock = Stock();
  for (int round = 0; round < 10; ++round) {
    for (int burst = 0; burst < 40; ++burst) {
      BreakSomething();
      for (int action = 0; action < 5; ++action) DoSomething();
      Until([] { return WebClient::Instance().IsAllTaskDone(); });
    }
    // The trouble has to end first, or the last requests and the reload could still fail and the
    // comparison would mean nothing.
    local->Misbehave("");
    Settle();
    Play("Aldric");
    ASSERT_EQ(Stock(), stock) << "in round " << round;
    ASSERT_EQ(DifferencesFromServer(*local), "");
  }
}

}  // namespace
