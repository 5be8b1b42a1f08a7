/*
 * Covers single item requests where timing or failure matters: refused answers, moves during a
 * reload or a sale, and fillings that cannot succeed. Most tests arrange the hero, may tell the
 * local server to spoil certain answers, send a request and then call Settle before they compare.
 * Checks placed before Settle are deliberate, as they show what the client does without waiting
 * for the server.
 */
#include "data/lookups/Tools.h"
#include "engine/storage/Preferences.h"
#include "tables/Equipment.h"
#include "tests/game/commands/belongings/Belongings.h"
#include "ui/framework/UIOneLineNotice.h"

namespace {

using Requests = BelongingsTest;

TEST_F(Requests, ARefusedUseGivesBackWhatWasTaken) {
  Give(ItemId::kLanternOil, 1);
  const auto slot = SlotOf(ItemId::kLanternOil);
  // The stack is what this slot holds, while Count adds up all stacks of the item. They need not
  // be equal, so both are noted.
  const int32_t stack = slot->_item_count, all = Count(ItemId::kLanternOil);
  local->Misbehave("rubbish:/item/use*1");
  bags().RequestPacket_UseItem(slot, stack);
  EXPECT_EQ(Count(ItemId::kLanternOil), all - stack) << "at once";
  Settle();
  EXPECT_EQ(Count(ItemId::kLanternOil), all);
}

// Both slots are fetched before the reload, and the first is taken off while the bags are still
// being loaded. The move must survive the reading of the new bags, also after two spoiled answers.
TEST_F(Requests, BagsAreLoadedUntilTheyAreReadAndKnowEveryMove) {
  const auto sword = bags().GetEquipSlot(EItemType::Weapon), boots = bags().GetEquipSlot(EItemType::Shoes);
  local->Misbehave("rubbish:/player/get*2");
  WebClientController::ReloadBelongings();
  bags().RequestPacket_Unequip(sword);
  Settle();
  EXPECT_FALSE(sword->_itemInfo);
  EXPECT_EQ(DifferencesFromServer(*local), "");

  bags().RequestPacket_Unequip(boots);  // a screen still holds the slot from before the bags were loaded
  Settle();
  // The slot is looked up anew, because the pointer from before the reload need not be the one the
  // bags use now.
  EXPECT_FALSE(bags().GetEquipSlot(EItemType::Shoes)->_itemInfo);
  EXPECT_EQ(DifferencesFromServer(*local), "");
}

TEST_F(Requests, GoldFromABoxGoesIntoThePurse) {
  constexpr int32_t kBox = 1601, kBoxes = 10;
  Give(kBox, kBoxes);
  const int64_t gold = hero().gold;
  // The gold is compared only after the last box, so it is enough if some of the ten add to it.
  for (int32_t left = kBoxes; left > 0; --left) {
    bags().RequestPacket_UseItem(SlotOf(kBox), 1);
    Settle();
  }
  EXPECT_GT(hero().gold, gold);
}

TEST_F(Requests, WhatIsMovedWhileItIsSoldIsSoldOnce) {
  Give(kPotion, 5);
  const int32_t all = Count(kPotion);
  const auto slot = SlotOf(kPotion);
  bags().RequestPacket_SellMyInventory(slot, 2);
  // Sent without waiting for the sale, so its answer arrives when the potions are already in
  // another slot. Exactly 2 must be missing afterwards, wherever the stack went.
  bags().RequestPacket_Swap(slot, bags().GetInvenEmptySlot());
  Settle();
  EXPECT_EQ(Count(kPotion), all - 2);
}

// A failed sale does not call back, so code that must go on in either case has to wait for the job
// and not for the callback.
TEST_F(Requests, ARequestEndsAlsoWhereItsCallbackStaysSilent) {
  Give(kPotion, 5);
  bool is_called = false;
  local->Misbehave("rubbish:/store/sell*1");
  const engine::Job<> sale = bags().RequestPacket_SellMyInventory(SlotOf(kPotion), 1, [&] { is_called = true; });
  EXPECT_FALSE(sale.Done());
  Settle();
  EXPECT_TRUE(sale.Done());
  EXPECT_FALSE(is_called);

  // While a batch is being selected, the job is already done when it is returned. There is no
  // Settle here, so a job left open would fail the check.
  bags().BatchSelectionMode = true;
  EXPECT_TRUE(bags().RequestPacket_PutWarehouse(SlotOf(kPotion), 1).Done());
}

TEST_F(Requests, FillingClosesTheGapsAndGivesUpWhenMovesAreRefused) {
  const auto last = bags()._inven_slots.back();
  // The last slot must lie in a bag other than the first, or the filling would not be tested
  // across bags.
  ASSERT_NE(last->_bag_id, 0);
  ASSERT_TRUE(bags().RequestPacket_Swap(bags()._inven_slots.front(), last));
  bags().Ordering_Method_Fill_EmptySlot();
  Until([&] { return !last->_itemInfo; });
  Settle();

  for (const int32_t place : {1, 2})
    bags().RequestPacket_Swap(bags()._inven_slots[place], *(bags()._inven_slots.end() - place));
  bags().Ordering_Method_Fill_EmptySlot();
  // Set after the filling has begun, so that its moves are refused on the way. It has to give up
  // and leave the item in the last slot.
  bags().BatchSelectionMode = true;
  // Waits for the panel to appear before waiting for it to go. The second wait alone could pass
  // before the filling has even started.
  Until([] { return UIManager::Instance()->IsShowingPanel(EUIPanelType::Panel_WaitGlobal); });
  Until([] { return !UIManager::Instance()->IsShowingPanel(EUIPanelType::Panel_WaitGlobal); });
  EXPECT_TRUE(last->_itemInfo);
}

TEST_F(Requests, FillingEndsAlsoWhenTheServerUndoesEveryMove) {
  // Every slot gets one potion and a single one is emptied again, so there is exactly one gap to
  // fill.
  Arrange([](server::World&, server::HeroRecord& hero) {
    for (const auto& [id, row] : hero.inventory) server::PutInto(*row, {kPotion, 1});
    server::PutInto(*hero.inventory.Find(bags().GetInvenSlot(1, 0)->_id), {0, 0});
  });
  // Without a number the trouble does not stop after a few requests. The gap therefore stays open,
  // and the filling must not try forever.
  local->Misbehave("rubbish:/item/change_position");
  bags().Ordering_Method_Fill_EmptySlot();
  Until([] { return UIManager::Instance()->IsShowingPanel(EUIPanelType::Panel_WaitGlobal); });
  Until([] { return !UIManager::Instance()->IsShowingPanel(EUIPanelType::Panel_WaitGlobal); });
}

TEST_F(Requests, ABoostIsUsedUpOnceTheServerHasBegunIt) {
  constexpr int32_t kBoost = 1323;
  const int32_t boosts = Count(kBoost);
  bags().RequestPacket_UseItem(kBoost, 1);
  // Unlike the lantern oil above, the boost is not taken at once; it goes only after the answer,
  // together with the new buff.
  EXPECT_EQ(Count(kBoost), boosts);
  Settle();
  EXPECT_EQ(Count(kBoost), boosts - 1);
  EXPECT_EQ(hero().buffs.size(), 1u);
}

TEST_F(Requests, WhatCannotBeWornSaysWhetherItIsTheClassOrTheStrength) {
  constexpr int32_t kNeedsStrength = 11100, kForAWizard = 11110;
  // Looks through the notices on screen for the text with this number.
  const auto told = [this](int32_t text) {
    return std::ranges::any_of(engine.FindAll<UIOneLineNotice>(), [text](const UIOneLineNotice* notice) {
      return notice->pText() == TableManager::GetString(text);
    });
  };
  // The strength is lowered on the server and in the client's hero alike. The refusal is checked
  // right after the swap, so it has to come from what the client knows.
  OnTheServer([](server::World&, server::HeroRecord& hero) { hero.stat->strength = 5; });
  hero().stat->strength = 5;
  Give(kNeedsStrength, 1);
  Give(kForAWizard, 1);
  bags().RequestPacket_Swap(SlotOf(kNeedsStrength), bags().GetEquipSlot(EItemType::Weapon));
  EXPECT_TRUE(told(364 /* You aren't skilled enough */));
  EXPECT_FALSE(told(3073 /* Your class can't use this */));
  bags().RequestPacket_Swap(SlotOf(kForAWizard), bags().GetEquipSlot(EItemType::Weapon));
  EXPECT_TRUE(told(3073));
}

TEST_F(Requests, WhatIsCursedIsStoredOnlyAtThePriceOfACurseBreaker) {
  constexpr int32_t kSword = 11000, kCurseBreaker = 7013;
  engine.Get<engine::Preferences>().SetInt("no_ask_2130", 1);
  Give(kSword, 1, R"({"cursed": 1})");
  const int32_t breakers = Count(kCurseBreaker);
  bags().RequestPacket_PutWarehouse(SlotOf(kSword), 1);
  Settle();
  EXPECT_EQ(Count(kCurseBreaker), breakers - 1);
  EXPECT_EQ(bags().pWarehouseSlots().size(), 1u);

  // Uses up the remaining breakers, so that the second sword meets an empty supply.
  bags().RequestPacket_UseItem(kCurseBreaker, breakers - 1);
  Give(kSword, 1, R"({"cursed": 1})");
  bags().RequestPacket_PutWarehouse(SlotOf(kSword), 1);
  Settle();
  // The first sword is in the warehouse and the second has stayed in the bag. Had it been stored
  // too, the count would be 0.
  EXPECT_EQ(Count(kSword), 1);
}

TEST_F(Requests, ALegendIsIdentifiedOnce) {
  const int32_t legend = Table_Item_LegendOption::_list.front()->_key;
  Arrange([&](server::World& world, server::HeroRecord& hero) {
    server::Give(world, hero, server::MakePlainItem(legend));
  });
  const auto slot = bags().GetInvenItemSlotsAll(legend).back();
  // The first call identifies the legend and fills its options. The second must report false
  // through its callback and not roll them again.
  EXPECT_TRUE(Hear<bool>([&](auto done) { bags().RequestPacket_IdentifyLegendItem(slot, done); }));
  EXPECT_FALSE(slot->Equip()->_options.empty());
  EXPECT_FALSE(Hear<bool>([&](auto done) { bags().RequestPacket_IdentifyLegendItem(slot, done); }));
}

}  // namespace
