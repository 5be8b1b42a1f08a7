/*
 * Works at the crafting benches of the real game and checks what they cost when answers fail, come
 * late or are refused. A test opens a bench, lays items on it by dragging, presses its buttons and
 * then counts what is left in the bags. Where an error is wanted, the next answer of the local
 * server is spoilt beforehand, or the server's records are changed behind the client's back.
 * Whatever happens, client and server must hold the same goods at the end of each test.
 */
#include "data/GlobalData.h"
#include "journey/Journey.h"
#include "journey/Journeys.h"
#include "records/Item.h"
#include "records/Player.h"
#include "server/LocalServer.h"
#include "ui/crafting/bench/UIPanel_Workbench.h"
#include "ui/framework/UIManager.h"
#include "ui/items/cells/UIItemSlot.h"
#include "ui/items/grids/UIInventorySlots.h"

namespace {

// The real game at the benches. `agree` compares gold and all items with the server's: nothing is lost or doubled.
struct WorkbenchTest : testing::Test {
  WorkbenchTest() { Play({"do village", "no-daily-cards"}); }
  // Done here and not in the tests, because TearDown runs even after an assertion has ended the
  // body early, and the journey is still alive.
  void TearDown() override { Play({"agree"}); }

  void Play(std::initializer_list<std::string> lines) {
    for (const std::string& line : lines) journey.Do(line);
  }
  // The bag is turned to the item first, since the drag needs the item's cell in the grid.
  void Lay(const std::string& item, const std::string& place = "_anvil") {
    Play({"bag-of " + item, "drag _inventory_slots/Item_" + item + " " + place});
  }
  // Lets the server answer the next request with nonsense, which does nothing there.
  void Spoil(const std::string& path) {
    // The errors are announced before the trouble, as they are wanted here. Only one request is
    // hit, so trying again gets a proper answer.
    Play({"expect HTTP REQUEST ERROR", "expect error cmd", "trouble rubbish:/item/" + path + "*1"});
  }
  void Leave(const std::string& panel) {
    Play({"gone Panel_Wait"});
    // One press may not be enough to close the bench, so up to three are made while it shows. The
    // limit turns a bench that stays open into a failed check below rather than an endless loop.
    for (int32_t presses = 0; presses < 3 && UIManager::Instance()->GetShowingPanels<UIPanel_Workbench>().size();
         ++presses)
      Play({"back", "wait 0.2"});
    Play({"gone " + panel});
  }

  const journey::FreshFolders folders;
  journey::Journey journey{"workbench", {.headless = true, .in_step = true}};
};

TEST_F(WorkbenchTest, WithoutAnAnswerTheBenchKeepsWhatLiesOnItAndWorksAtTheNextTry) {
  Play({"dice good", "give 11600 1", "bench Panel_EquipUpgrade"});
  Lay("11600");
  Spoil("reinforce_v3");
  Play({"tap Proceed", "tap Begin", "see The smith's fire went out", "unsee Hold your breath"});
  // The count is still 200 after the failed try and 199 after the good one, so only the answered
  // request was paid for.
  Play({"has 1382 200", "tap Begin", "tap Screen", "see Reinforced!", "has 1382 199", "dice"});
  Leave("Panel_EquipUpgrade");

  Play({"bench Panel_EquipEngraveRunes", "drag Item_11700 _slot_registed"});
  Lay("7003");
  Spoil("engrave");
  Play({"tap Proceed", "see That can't be done", "gone Panel_Wait", "has 7003 5", "tap Proceed",
        "see has been engraved", "has 7003 4"});
  Leave("Panel_EquipEngraveRunes");

  Play({"bench Panel_PotionProduct 2", "tap Recipe_1001/Make"});
  Spoil("produce_v2");
  // The spoilt MakeAll leaves all 99; the second try then takes two and leaves 97.
  Play({"tap MakeAll", "tap Screen", "see That can't be done", "has 1131 99", "tap Recipe_1001/Make", "tap MakeThese"});
  Play({"see Well made!", "has 1131 97"});
}

TEST_F(WorkbenchTest, AnAnswerThatCannotBeReadIsToldAndCostsNothing) {
  // First makes sure that the message of an earlier try is gone, so that the one seen belongs to
  // this try. Both stocks are checked at every bench, whichever of them it draws on; when it
  // succeeds, unsealing takes 60 of item 4 and reforming one of item 1107.
  const auto try_in_vain = [this](const std::string& path, const std::string& button) {
    Spoil(path);
    Play({"unsee That can't be done", "tap " + button, "see That can't be done", "has 4 2000", "has 1107 99"});
  };
  Play({"bench Panel_EquipUnseal"});
  Lay("16010");
  Play({"tap Proceed"});
  try_in_vain("item_unseal", "Begin");
  Leave("Panel_EquipUnseal");

  Play({"bench Panel_Reform", "drag Item_11700 _slot_registed", "tap Option1", "tap Proceed"});
  try_in_vain("reform", "Begin");
  Leave("Panel_Reform");

  Play({"bench Panel_EquipAlchemy"});
  // This bench needs three items before it can proceed.
  for (const char* legend : {"16010", "16020", "16110"}) Lay(legend);
  Play({"tap Proceed"});
  try_in_vain("item_make_new_legend", "_btnConfirm");
}

TEST_F(WorkbenchTest, AutoModeGoesOnForWhoHasPaidUntilNothingIsLeft) {
  // Without payment one run takes five of the seven and stops, which leaves two.
  Play({"give 11120 7", "bench Panel_Disassemble", "tap Auto", "tap Begin", "has 11120 2", "gone Panel_WaitGlobal"});
  Play({"give 11120 9"});
  GlobalData::Instance()._selected_player->paiduser = true;
  // Nine more make eleven, over twice what one run took, so reaching zero shows that auto mode
  // started the further runs by itself.
  Play({"tap Auto", "tap _toggle_auto", "tap Begin", "has 11120 0", "gone Panel_WaitGlobal"});
  Play({"unsee They will wait here"});
}

TEST_F(WorkbenchTest, TheThirteenthHeapOfPiecesLiesOnASecondPage) {
  // Fills the server's list before the bench is opened, so the bench finds twelve heaps and the
  // item taken apart next adds the one that needs another page.
  journey.game().localServer()->Visit([](server::World& world) {
    auto& heaps = world.FindHero(GlobalData::Instance()._selected_player->id)->disassembled_items;
    while (heaps.size() < 12) {
      // The reference may dangle once the list grows again, so it is used only within its own turn
      // of the loop.
      const auto& heap = heaps.emplace_back(std::make_shared<DBGame_tb_player_disassembled_item>());
      heap->id = world.NextId();
      heap->item_id = 1101;
      heap->item_count = 1;
    }
  });
  Play({"bench Panel_Disassemble"});
  Lay("11530");
  Play({"tap Proceed", "see 1 / 2", "tap _btnPageRight", "see 2 / 2", "tap _result_slots/Item_1114", "tap _btn_take"});
  Play({"gone Panel_ItemInformation", "tap TakeAll", "has 1101 111", "unsee They will wait here"});
}

TEST_F(WorkbenchTest, ARuneIsToldOfByItsOwnOptionAlsoBesideTheFangs) {
  Play({"dice good", "give 7015 1", "give 7016 1", R"(give 16030 1 {"rune_cost": 20})",
        "bench Panel_EquipEngraveRunes"});
  Lay("16030");
  // The other two go first, so that 7003 is engraved when they are already on the item and still
  // has to be told of by its own text.
  for (const char* rune : {"7015", "7016", "7003"}) {
    Lay(rune);
    Play({"tap Proceed", "gone Panel_Wait"});
  }
  Play({"has 7003 4", "see Rune of Thorns: "});
}

TEST_F(WorkbenchTest, ARefusedGradeUpIsNoSuccess) {
  Play({"bench Panel_EquipGradeUp", "do twins", "tap Proceed"});
  // Comes after Proceed: the client has already let the player through with a scroll that the
  // server no longer has, so the refusal must come from the server.
  journey.game().localServer()->Visit([](server::World& world) {
    for (const auto& [id, row] : world.FindHero(GlobalData::Instance()._selected_player->id)->inventory)
      if (row->item_id == 1382) row->Discard();
  });
  // Both items are still there and no success is shown. With a new scroll the same step then turns
  // two into one.
  Play({"tap Begin", "see There aren't enough scrolls", "unsee Two become one", "unsee A new grade!", "has 11700 2"});
  Play({"give 1382 1", "tap CloseCard", "tap Proceed", "tap Begin", "see A new grade!", "has 11700 1"});
}

TEST_F(WorkbenchTest, WhatIsUsedUpIsTakenAlsoWhenTheBenchClosesBeforeTheAnswer) {
  // Click and Hide follow each other without a frame between them, so the request is out but its
  // answer finds the bench closed.
  const auto press_and_close = [](const char* button) {
    UIPanel_Workbench& bench = *UIManager::Instance()->GetShowingPanels<UIPanel_Workbench>().at(0);
    bench.object().FindDeep(button)->GetComponent<Button>()->Click();
    bench.Hide();
  };
  Play({"bench Panel_EquipUnseal"});
  Lay("16010");
  Play({"tap Proceed"});
  press_and_close("Begin");
  // The price is taken all the same: 60 of 2,000 here, then one of 99 at the next bench and one of
  // five at the last.
  Play({"has 4 1940", "gone Panel_Wait", "bench Panel_Reform", "drag Item_11700 _slot_registed", "tap Option1"});
  Play({"tap Proceed"});
  press_and_close("Begin");
  Play({"has 1107 98", "gone Panel_Wait", "bench Panel_EquipEngraveRunes", "drag Item_11700 _slot_registed"});
  Lay("7003");
  press_and_close("Proceed");
  Play({"has 7003 4"});
}

TEST_F(WorkbenchTest, ASkippedBarDoesNotCutTheNextOneShort) {
  Play({"dice good", "give 11600 1", "bench Panel_EquipUpgrade"});
  Lay("11600");
  // The tap on the screen skips the first bar; the second is left to run its full length.
  Play({"tap Proceed", "tap Begin", "tap Screen", "tap btnClose", "tap Proceed", "tap Begin"});
  const double begun = journey.engine().clock.real_time;
  Play({"see Reinforced!"});
  // Measured on the engine's clock from the second Begin; anything from 3.15 to 3.55 seconds
  // passes, while a bar still marked as skipped would end sooner.
  EXPECT_NEAR(journey.engine().clock.real_time - begun, 3.35, 0.2);
}

TEST_F(WorkbenchTest, WhatLiesOnABenchIsTickedAndStaysThereWhenItMovesInTheBags) {
  Play({"bench Panel_EquipAlchemy"});
  for (const char* legend : {"16010", "16020", "16110"}) Lay(legend);
  // Moves an item that lies on the bench to another cell of the bags; the bench must hold on to
  // the item and not to its old cell.
  Play({"see Result: level 38 to 48", "drag _inventory_slots/Item_16010 _inventory_slots/Item_11540"});
  const auto* bags = UIManager::Instance()->GetShowingPanels<UIPanel_Workbench>().at(0)->pInventorySlots().get();
  const auto ticked = [](const UIItemSlot* cell) { return cell->IsSelected(); };
  EXPECT_EQ(std::ranges::count_if(bags->object().GetComponentsInChildren<UIItemSlot>(true), ticked), 3);
  // The price of 115 leaves 1,885 of 2,000, and item 11540, whose cell was the target of the drag,
  // is not used up.
  Play({"see X 115 / 2,000", "tap Proceed", "tap _btnConfirm", "see Something new!", "has 11540 1", "has 4 1885"});
}

}  // namespace
