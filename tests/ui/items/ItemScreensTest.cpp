/*
 * Drives the item screens by their buttons, taps and drags, and checks what the bags, the account
 * and the visible texts hold afterwards. The drop rules are tested on free-standing slots made by
 * Holding; the other tests use the fixture, whose helpers wait for panels, answer questions and
 * find items in the bags. Requests are answered later, so a test calls Settle or Until before it
 * looks at their result. Several tests change the item, the page or the bags between a question
 * and its answer, or let the server spoil one reply.
 */
#include "data/lookups/Quests.h"
#include "engine/window/Input.h"
#include "game/items/ItemTool.h"
#include "records/Item.h"
#include "records/Quest.h"
#include "tests/game/OnServer.h"
#include "ui/framework/UIMessageBox.h"
#include "ui/items/ItemScreens.h"
#include "ui/items/UIPanel_UsingBox.h"
#include "ui/items/cells/ItemDrops.h"
#include "ui/items/cells/MaterialCells.h"
#include "ui/items/cells/UIItemListBox.h"
#include "ui/items/grids/UIInventorySlots.h"
#include "ui/items/information/UIPanel_ItemInformation.h"
#include "ui/items/screens/UIPanel_Inventory_WithEquipment.h"
#include "ui/items/screens/UIPanel_Inventory_WithStore.h"
#include "ui/items/trade/UIPanel_ItemTrade.h"

namespace {

using enum EUIPanelType;

constexpr int32_t kPotion = 1003, kManaPotion = 1013, kMedal = 6, kCurseBreaker = 7013;
constexpr int32_t kCoat = 11630, kRareHelm = 11520, kEpicCoat = 11730, kLegend = 16010;

// Makes a slot that lies in no bag. Without a key it stays empty with a count of 0; with one it
// holds a single item, whose options are given as JSON.
template <class Kind>
SlotPointer Holding(int32_t key = 0, std::string_view options = "{}") {
  const auto slot = std::make_shared<Kind>();
  if (key) slot->_itemInfo = ItemTool::CreateItem(key, std::make_shared<DBGame_tb_item_option>(options));
  slot->_item_count = key ? 1 : 0;
  return slot;
}

TEST(ItemDropRules, EachKindOfSlotGoesOnlyWhereItMay) {
  const std::map<char, SlotPointer> kinds{{'b', Holding<Slot_Inven>()},
                                          {'w', Holding<Slot_Equip>()},
                                          {'s', Holding<Slot_Store>()},
                                          {'k', Holding<Slot_HouseBookcase>()},
                                          {'d', Holding<Slot_HouseDecocase>()},
                                          {'r', Holding<Slot_DisassembleResult>()},
                                          {'a', Holding<Slot_Upgrade>()},
                                          {'p', Holding<Slot_UpgradeProtect>()},
                                          {'o', Holding<Slot_Sacrifice_Upgrade>()},
                                          {'l', Holding<Slot_DisassembleRegisted>()},
                                          {'x', Holding<Slot_Warehouse>()}};
  // Each source is tried on every kind, itself included, in the order of the map, so the accepted
  // letters come out alphabetically. A kind that is missing here, such as 'x', gets an empty
  // string from operator[] and must be accepted nowhere.
  std::map<char, std::string> targets{{'b', "abdklops"}, {'w', "abo"}, {'s', "b"},
                                      {'r', "b"},        {'k', "bk"},  {'d', "bd"}};
  for (const auto& [from, source] : kinds) {
    std::string accepted;
    for (const auto& [to, target] : kinds)
      if (ItemDrops::Accepts(*source, *target)) accepted += to;
    EXPECT_EQ(accepted, targets[from]) << from;
  }
}

struct ItemScreensTest : OnServer {
  UIManager& ui = *UIManager::Instance();

  // Waits for the panel without showing it, so that a test can prepare it first; Open also shows
  // it and waits until the manager agrees.
  template <class Panel>
  Panel& Loaded(EUIPanelType type) {
    const auto loading = ui.GetPanel(type);
    Until([&] { return loading.Done(); });
    return dynamic_cast<Panel&>(**loading.Result());
  }
  template <class Panel>
  Panel& Open(EUIPanelType type) {
    Loaded<Panel>(type).Show();
    Until([&] { return ui.IsShowingPanel(type); });
    return Loaded<Panel>(type);
  }
  // Waits for the question before answering it, so a test fails here if none comes. The panel of
  // the given type has to be a UIMessageBox, or the cast throws.
  void Answer(bool yes, EUIPanelType type = Panel_MessageBox) {
    Until([&] { return ui.IsShowingPanel(type); });
    yes ? Loaded<UIMessageBox>(type).OnBtnConfirm() : Loaded<UIMessageBox>(type).OnBtnCancel();
  }
  // Counts real time, so it also ends while time_scale is 0.
  void Pass(double seconds) {
    const double end = engine.clock.real_time + seconds;
    Until([&] { return engine.clock.real_time >= end; });
  }
  // The callback returns false at a text that holds the words, and the negation turns that into
  // true.
  bool Shows(std::string_view words) {
    return !ui.object().Visit<Text>(false, [&](const Text& text) { return text.GetText().find(words) == words.npos; });
  }
  static SlotPointer SlotOf(int32_t key) { return bags().GetInvenSlotByItemId(key); }
  static int32_t Count(int32_t key) { return bags().GetItemCountInInventory(key); }
};

TEST_F(ItemScreensTest, ADropOnAWorkbenchIsAWishUnlessThePieceIsCursed) {
  using enum EItemButtonType;
  const SlotPointer coat = Holding<Slot_Inven>(kCoat), cursed = Holding<Slot_Inven>(kCoat, R"({"cursed": 1})");
  const std::pair<SlotPointer, EItemButtonType> cases[] = {{Holding<Slot_Fix>(), Regist},
                                                           {Holding<Slot_UpgradeChanceUp>(), Regist_ChanceUp},
                                                           {Holding<Slot_UpgradeProtect>(), Regist_Protect},
                                                           {Holding<Slot_Sacrifice_Upgrade>(), Regist_Sacrifice}};
  for (const auto& [target, wish] : cases) {
    // The result is just the wish that belongs to the bench; the cursed coat gets none on any of
    // the four.
    EXPECT_EQ(ItemDrops::SwapProcess(coat, target), wish);
    EXPECT_FALSE(ItemDrops::SwapProcess(cursed, target));
  }
  EXPECT_EQ(ItemDrops::SwapProcess(Holding<Slot_Equip>(kCoat), Holding<Slot_Sacrifice_Upgrade>()), Regist_Sacrifice);
  EXPECT_EQ(ItemDrops::SwapProcess(Holding<Slot_DisassembleResult>(kPotion), Holding<Slot_Inven>()), Take);
}

TEST_F(ItemScreensTest, StacksHeapUntilOneIsFullAndThenChangePlaces) {
  Give(kPotion, 59);
  const auto stacks = [] { return bags().GetInvenItemSlotsAll(kPotion); };
  // The stacks hold 99 and 20. As one is full they change places, which leaves 20 in front.
  // Selling 50 makes the other 99 - 50 = 49, and the next drop heaps them: 49 + 20 = 69 in one
  // stack. The slots are looked up anew each time because every step may move them.
  ItemDrops::SwapProcess(stacks()[0], stacks()[1]);
  Settle();
  EXPECT_EQ(stacks()[0]->_item_count, 20);
  bags().RequestPacket_SellMyInventory(stacks()[1], 50);
  Settle();
  ItemDrops::SwapProcess(stacks()[0], stacks()[1]);
  Settle();
  ASSERT_EQ(stacks().size(), 1u);
  EXPECT_EQ(stacks()[0]->_item_count, 69);
}

TEST_F(ItemScreensTest, APieceLiesOnceOnABenchAndOnlyBesideItsLike) {
  const auto& bench = bags()._slots_equipCombine_registed;
  // The bench keeps links to bag slots by their id, so laying the helm on the second place has to
  // clear the first.
  ItemDrops::SwapProcess(SlotOf(kRareHelm), bench[0]);
  ItemDrops::SwapProcess(SlotOf(kRareHelm), bench[1]);
  EXPECT_EQ(bench[0]->_linkedSlotID, LinkedSlot::kNoLink);
  EXPECT_EQ(bench[1]->_linkedSlotID, SlotOf(kRareHelm)->_id);
  // The helm still lies on the second place, and each of these differs from it too much to lie
  // beside it.
  for (const int32_t unlike : {kEpicCoat, kLegend, kPotion}) {
    ItemDrops::SwapProcess(SlotOf(unlike), bench[0]);
    EXPECT_EQ(bench[0]->_linkedSlotID, LinkedSlot::kNoLink) << unlike;
  }
  // Here the coat replaces the helm itself, so there is no other piece left that it would have to
  // match.
  ItemDrops::SwapProcess(SlotOf(kEpicCoat), bench[1]);
  EXPECT_EQ(bench[1]->_linkedSlotID, SlotOf(kEpicCoat)->_id) << "in its place it may";
}

TEST_F(ItemScreensTest, StockRoomAndMoneyBoundAPurchase) {
  must_agree = false;
  Slot_Store product;
  product._itemInfo = ItemTool::CreateItem(kPotion);
  // The smallest bound wins: 30 / 10 = 3 is below a stock of 5, while 900 gold leaves the stock to
  // decide. An empty purse or a price of 0 still gives 1, and an empty stock gives 0. The last
  // case has more gold than 32 bits can hold and stops at 99, below its stock of 500.
  const struct {
    int64_t gold;
    int32_t price, stock, most;
  } cases[] = {{30, 10, 5, 3}, {0, 10, 5, 1},   {900, 10, 5, 5},
               {900, 0, 5, 1}, {900, 10, 0, 0}, {3'000'000'000, 1, 500, 99}};
  for (const auto& [gold, price, stock, most] : cases) {
    hero().gold = gold;
    product._item_buy_price_for_gold = price;
    product._remain = stock;
    EXPECT_EQ(UIPanel_ItemTrade::MostToBuy(product), most) << gold << " for " << price;
  }
}

TEST_F(ItemScreensTest, SellingAllGoesOnPastARefusalAndRunsOnce) {
  auto& store = Loaded<UIPanel_Inventory_WithStore>(Panel_Inventory_WithStore);
  store.Init(EStoreType::Consumable_items);
  store.Show();
  store.OnBtnAllSell(1192);
  Answer(true);
  // Comes right after the yes, with no time between, and must not bring up a second question.
  store.OnBtnAllSell(1192);
  Until([] { return Count(1308 /* the shovels, behind the medals */) == 0; });
  EXPECT_FALSE(ui.IsShowingPanel(Panel_MessageBox));
  EXPECT_EQ(Count(kPotion), 0);
  EXPECT_EQ(Count(kMedal), 2000) << "they have no price";
  // The medals are still there, but nothing that can be sold is.
  store.OnBtnAllSell(1192);
  EXPECT_FALSE(ui.IsShowingPanel(Panel_MessageBox)) << "about nothing there is no question";
  store.Hide();
}

TEST_F(ItemScreensTest, ABatchEndsHoweverItsItemsDo) {
  Give(kCoat, 1);
  auto& screen = Open<UIPanel_Inventory_WithEquipment>(Panel_Inventory_WithEquipment);
  UIInventorySlots& grid = *screen.InventorySlot();
  const auto discard = [&](std::vector<int32_t> keys) {
    grid.StartToSelecting();
    for (const int32_t key : keys) grid.GetItemSlot(SlotOf(key))->OnBtn();
    grid.OnClick_TaskBatchSelect();
  };
  discard({kPotion, kCoat});
  // The coat is cursed only after it was ticked, so the batch meets a second question on its way.
  // The no keeps the coat and the curse breakers, yet the potion is gone and the batch must still
  // end.
  SlotOf(kCoat)->Equip()->_cursed = 1;
  Answer(true, Panel_ItemListBox);
  Answer(false);
  Until([] { return !UIInventorySlots::batchJob; });
  EXPECT_EQ(Count(kPotion), 0);
  EXPECT_EQ(Count(kCoat), 1);
  EXPECT_EQ(Count(kCurseBreaker), 3);

  discard({kManaPotion, kCoat});
  Answer(true, Panel_ItemListBox);
  EXPECT_TRUE(UIInventorySlots::batchJob);
  // The coat is still cursed, so the batch is under way when its screen goes. batchJob is static
  // and would stay set beyond this screen if hiding did not end the batch.
  screen.Hide();
  Until([] { return !UIInventorySlots::batchJob; });
}

TEST_F(ItemScreensTest, OnlyAQuickSecondTapTicksAWholeBagThoughTimeStandsStill) {
  UIInventorySlots& grid = *Open<UIPanel_Inventory_WithEquipment>(Panel_Inventory_WithEquipment).InventorySlot();
  engine.clock.time_scale = 0;
  grid.StartToSelecting();
  grid.OnBtnBag(0);
  // The second tap comes 0.4 seconds after the first and is too late; the third follows the second
  // at once and ticks the bag. With time_scale at 0 the gap has to be measured in real time.
  Pass(0.4);
  grid.OnBtnBag(0);
  EXPECT_FALSE(grid.GetItemSlot(SlotOf(kPotion))->IsSelected());
  grid.OnBtnBag(0);
  EXPECT_TRUE(grid.GetItemSlot(SlotOf(kPotion))->IsSelected());
  engine.clock.time_scale = 1;
}

TEST_F(ItemScreensTest, ABagGetsItsCellsWhenItShowsOrIsAskedFor) {
  UIInventorySlots& grid = *Open<UIPanel_Inventory_WithEquipment>(Panel_Inventory_WithEquipment).InventorySlot();
  const auto cells = [&] { return grid.object().GetComponentsInChildren<UIItemSlot>(true).size(); };
  constexpr size_t kInBag = 18;
  EXPECT_EQ(cells(), kInBag);
  // Cells are made bag by bag: 18 at opening, 36 once bag 1 shows, and 54 when a slot of bag 4 is
  // asked for, though that bag is not on show.
  grid.SelectBag(1);
  EXPECT_EQ(cells(), 2 * kInBag);
  EXPECT_TRUE(grid.GetItemSlot(bags().GetInvenSlot(4, 3)));
  EXPECT_EQ(cells(), 3 * kInBag);
}

TEST_F(ItemScreensTest, AnItemHeldOverATabTurnsToThatBag) {
  UIInventorySlots& grid = *Open<UIPanel_Inventory_WithEquipment>(Panel_Inventory_WithEquipment).InventorySlot();
  engine::Input& finger = engine.Get<engine::Input>();
  finger.Press(0, grid.GetItemSlot(SlotOf(kPotion))->object().Position().xy());
  Pass(0.05);
  finger.Move(0, grid.SelectedBagPosition(4).xy());
  // Half a second over the tab is not enough, 0.8 seconds are. The short passes around the moves
  // let the grid see each step of the finger before the next.
  Pass(0.5);
  EXPECT_EQ(grid.pSelectedBag(), 0);
  Pass(0.3);
  EXPECT_EQ(grid.pSelectedBag(), 4);
  const Vec2 cell = grid.GetItemSlot(bags().GetInvenSlot(4, 3))->object().Position().xy();
  finger.Move(0, cell);
  Pass(0.05);
  finger.Release(0, cell);
  Pass(0.05);
  EXPECT_EQ(bags().GetInvenSlot(4, 3)->ItemKey(), kPotion);
}

TEST_F(ItemScreensTest, AnAnswerCountsOnlyForTheItemThatWasAskedAbout) {
  auto& page = Open<UIPanel_ItemInformation>(Panel_ItemInformation);
  int32_t wishes = 0;
  const auto show = [&](int32_t key) {
    page.Init(nullptr, SlotType::Equipment_Inventory, SlotOf(key), [&](auto, auto) { ++wishes; });
  };
  show(kPotion);
  page.OnClick_Discard();
  // The page turns to another item while the question about the potion is open, so the yes must
  // not reach the callback for either.
  show(kLegend);
  Answer(true);
  EXPECT_EQ(wishes, 0);

  const int32_t soul_stones = account().Cash();
  page.OnClick_ReleaseVested();
  // The same change of item, this time before a request that costs soul stones: nothing may be
  // paid, and the player is told why.
  show(kEpicCoat);
  Answer(true);
  Settle();
  EXPECT_EQ(account().Cash(), soul_stones);
  EXPECT_TRUE(Shows(TableManager::GetString(420 /* The item is gone */)));
}

TEST_F(ItemScreensTest, AnAnswerCountsAlsoOnceTheBagsHaveBeenLoadedAnew) {
  auto& page = Open<UIPanel_ItemInformation>(Panel_ItemInformation);
  int32_t wishes = 0;
  page.Init(nullptr, SlotType::Equipment_Inventory, SlotOf(kEpicCoat), [&](auto, auto) { ++wishes; });
  page.OnClick_Discard();
  // The item is still the same one after the reload, so unlike in the test before, the yes has to
  // count.
  WebClientController::ReloadBelongings();
  Settle();
  Answer(true);
  EXPECT_EQ(wishes, 1);
}

TEST_F(ItemScreensTest, AnOpenPageTellsWhatLiesThereOnceAMoveIsRefused) {
  auto& page = Open<UIPanel_ItemInformation>(Panel_ItemInformation);
  const SlotPointer place = SlotOf(kLegend);
  // Spoils the reply to one move. The bags show the swap before the server answers, so the page
  // opens on the potion and has to turn back to the legend once the move is undone.
  local->Misbehave("rubbish:/item/change_position*1");
  bags().RequestPacket_Swap(SlotOf(kPotion), place);
  page.Init(nullptr, SlotType::Store_Inventory, place);
  Settle();
  EXPECT_TRUE(Shows(TableManager::GetItemName(kLegend)));
}

TEST_F(ItemScreensTest, WhatAQuestStillNeedsIsThrownAwayOnlyFromWhereItLay) {
  int32_t needed = 0, quest_id = 0;
  // Picks an item that a quest asks for and that is not itself a quest item; the last match in the
  // table stays.
  for (const auto* quest : Table_NpcQuest::_list)
    for (const auto* item : ItemsOfQuest(*quest))
      if (quest->_quest_type != EQuestType::Item_Reinforce &&
          Table_Item_Base::GetItem(item->_item_id)->_item_type != EItemType::Quest)
        needed = item->_item_id, quest_id = quest->_key;
  const auto record = std::make_shared<DBGame_tb_player_npcquest>();
  record->is_begin = true;
  hero().npcquests.Set(quest_id, record);
  Give(needed, 1);

  const SlotPointer legend = SlotOf(kLegend);
  local->Misbehave("rubbish:/item/change_position*1");
  bags().RequestPacket_Swap(SlotOf(needed), legend);
  // The question is about the needed item, but the refused move puts the legend back into this
  // slot before the yes, which must not throw the legend away.
  bags().RequestPacket_DiscardItem(legend);  // where the other one seems to lie by now
  Settle();
  Answer(true);
  Settle();
  EXPECT_TRUE(SlotOf(kLegend));
}

TEST_F(ItemScreensTest, AMakersNameIsNoMarkup) {
  auto& page = Open<UIPanel_ItemInformation>(Panel_ItemInformation);
  page.Init(nullptr, SlotType::Reward, Holding<Slot_Reward>(kCoat, R"({"maker": "<size=99>Pim"})"));
  // Shows reads the text as the component holds it, so the tag has to be gone from the string
  // itself.
  EXPECT_TRUE(Shows("Pim"));
  EXPECT_FALSE(Shows("<size=99>"));
}

TEST_F(ItemScreensTest, TheBackKeyCancelsTheNewestListAndShowsTheOneBefore) {
  std::vector<bool> answers;
  const auto ask = [&](std::vector<SlotPointer> slots) {
    UIItemListBox::PopupItemListBox(slots, "?", EMessageBoxType::ConfirmCancel,
                                    [&](bool yes) { answers.push_back(yes); });
    Until([&] { return ui.IsShowingPanel(Panel_ItemListBox); });
  };
  ask({SlotOf(kPotion)});
  ask({SlotOf(kLegend), SlotOf(kRareHelm)});
  auto& box = Loaded<UIItemListBox>(Panel_ItemListBox);
  // Both lists share one panel. Going back answers just the newer one, with no, and the single
  // cell of the older one returns.
  engine::Detach(box.HideByBackButton());
  EXPECT_EQ(answers, std::vector{false});
  const auto cells = box.object().GetComponentsInChildren<UIItemSlot>();
  ASSERT_EQ(cells.size(), 1u);
  EXPECT_EQ(cells[0]->pSlot(), SlotOf(kPotion));
  // Closes the older list while the vector that its callback writes to still exists.
  box.OnBtnConfirm();
}

TEST_F(ItemScreensTest, AChestBeatsUntilItsGiftsAreKnownAndClosesOnceTheyAreOut) {
  auto& box = Loaded<UIPanel_UsingBox>(Panel_UsingBox);
  box._box_item_key = 120 /* Miner's Chest */;
  box.Show();
  // However long the chest has been beating, the back key must not close it before its gifts are
  // known.
  Pass(4);
  engine::Detach(box.HideByBackButton());
  EXPECT_TRUE(box.IsShow());
  box.ShowItems({std::make_shared<ItemInfoEx>(kPotion, 7)});
  box.DoProgress();
  Until([&] { return Shows(TableManager::GetItemName(kPotion)); });
  EXPECT_TRUE(box.IsShow());
  Until([&] { return !box.IsShow(); });
}

TEST_F(ItemScreensTest, TheRewardButtonTellsWhenItIsReady) {
  const engine::Template layout = engine.Get<engine::LayoutFiles>().Read("<RewardButton/>", "test");
  auto& button = *engine::Instantiate(layout.root(), &ui.object()).GetComponent<UIRewardItem>();
  // While the first argument is false, the last one picks the words: 2 gives "Not ready" and 5 "No
  // more today". Once it is true, the same 5 must not show them.
  button.ShowRemainTime(false, 0, 2);
  EXPECT_TRUE(Shows(TableManager::GetString(897 /* Not ready */)));
  button.ShowRemainTime(false, 0, 5);
  EXPECT_TRUE(Shows(TableManager::GetString(1943 /* No more today */)));
  button.ShowRemainTime(true, 0, 5);
  EXPECT_FALSE(Shows(TableManager::GetString(1943)));
}

}  // namespace
