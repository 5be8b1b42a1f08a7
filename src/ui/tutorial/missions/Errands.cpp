// The button of new quests, the merchant's errand, and the mailbox.
#include "data/PlayedHero.h"
#include "data/lookups/Mail.h"
#include "game/items/inventory/Inventory.h"
#include "ui/items/grids/UIInventorySlots.h"
#include "ui/items/grids/UIStoreSlots.h"
#include "ui/items/information/UIPanel_ItemInformation.h"
#include "ui/items/screens/UIPanel_Inventory_WithStore.h"
#include "ui/items/trade/UIPanel_ItemTrade.h"
#include "ui/npc/UIPanel_NpcQuestReward.h"
#include "ui/npc/people/UIPanel_ItemMerchant.h"
#include "ui/social/mail/UIPanel_PlayerMailbox.h"
#include "ui/tutorial/missions/Missions.h"

// ---- New quests ----

// The button shows only for this step; the next mission does what it stands for.
Task<> Guide::PointAtNewQuest(Hint hint) {
  // The menu entry is switched on before the button is looked up and pointed at, so the hint has
  // something to stand beside.
  _panel_hud->ShowHudMenuItem(MenuItem::QuestList, true);
  const Ref<SceneObject> target_new_quest = GetObjectInHud("Button_NewQuest");
  // One callback both shows the button and hides it again, which ties its visibility to this
  // scope. The reference is tested each time, since the button may be gone by the time of the
  // second call.
  const Lock shown([target_new_quest](bool is_shown) {
    if (target_new_quest) target_new_quest->SetActive(is_shown);
  });
  co_await ClearScreen();
  co_await Point(target_new_quest, hint);
}

Task<> Guide::PlayStateHelper_Tutorial_NewQuest1() {
  if (!IsDue(NewQuest1, PlayerStat)) co_return;
  co_await PointAtNewQuest({.text = 3353 /* A new quest! */, .corner = RightBottom, .lock = 1});
  CompleteAndSave(NewQuest1);
}

Task<> Guide::PlayStateHelper_Tutorial_NewQuest2() {
  if (!IsDue(NewQuest2, Quest3010_Rewarded)) co_return;
  co_await PointAtNewQuest({.text = 3366 /* Another quest! */, .corner = RightBottom, .lock = 0});
  CompleteAndSave(NewQuest2);
}

// Unlike the two before it, this mission does not switch the button on through PointAtNewQuest. It
// waits until the button is seen, and at the end it presses the button for the player.
Task<> Guide::PlayStateHelper_Tutorial_NewQuest3() {
  if (!IsDue(NewQuest3, ItemEquip_Helm)) co_return;
  co_await ClearScreen();
  _panel_hud->ShowHudMenuItem(MenuItem::QuestList, true);
  const Ref<SceneObject> target_new_quest = GetObjectInHud("Button_NewQuest");
  co_await Until([&] { return IsSeen(target_new_quest); });
  co_await Point(target_new_quest, {.text = 3366 /* Another quest! */, .corner = RightBottom, .lock = 0});
  // This must stand before the click. The click ends this routine too, so a later save would not
  // be reached and IsDue would offer the mission again.
  CompleteAndSave(NewQuest3);
  _panel_hud->OnClick_NewQuest();  // last, for it ends all routines
}

// ---- The merchant ----

static constexpr int32_t kPotion = 1001;

// Picks the errand up wherever it was left. A paid quest is only marked, one already begun is not
// chosen again, and one whose goal is met goes straight to the report. Progress is kept under
// Quest3010_Rewarded, the mark that NewQuest2 waits for.
Task<> Guide::PlayStateHelper_Tutorial_MoveToNpcForQuest3010() {
  constexpr int32_t kHasBought = 6;  // a step
  if (!IsDue(Quest3010_Rewarded, NewQuest1)) co_return;
  if (WasPaid(kPurchaseQuest)) co_return CompleteAndSave(Quest3010_Rewarded);
  const auto panel_npc = co_await Fetch<UIPanel_ItemMerchant>(Panel_ItemMerchant);
  const auto panel_npc_quest_reward = co_await Fetch<UIPanel_NpcQuestReward>(Panel_NpcQuestReward);
  // The purchase needs a place in the bags, so room is awaited before the visit. With the goal
  // already met nothing will be bought, and the wait is skipped.
  if (!HasCompleted(kPurchaseQuest))
    co_await AwaitRoom([] { return Inventory::Instance().CheckInsertAllItemToInventory(kPotion, 1); });
  co_await Visit(panel_npc);
  if (!HasBegun(kPurchaseQuest)) {
    co_await ChooseQuest(panel_npc, kPurchaseQuest);
    Reach(Quest3010_Rewarded, 1);
    co_await SayYes(panel_npc, kPurchaseQuest);
    Save();
  }
  // He may find by himself that the purchase was made before the game was ended.
  co_await Expect([&] { return WasPaid(kPurchaseQuest) || (panel_npc->IsShowMainMenu() && !IsAsking()); });
  // BuyPotions records step 6 once the potions are in the bags. A hero who comes back with step 4
  // is led through the shop again; one with step 6 goes on to the report.
  if (TheHero().GetTutorialStep(Quest3010_Rewarded) < kHasBought && !HasCompleted(kPurchaseQuest))
    co_await BuyPotions(panel_npc);
  co_await Report(panel_npc, kPurchaseQuest);
  // Saved before the reward windows are dealt with, so leaving the game during them does not bring
  // the errand back.
  CompleteAndSave(Quest3010_Rewarded);

  // Either the reward window or the merchant's menu may come up, which is why the reward is only
  // pointed at further down if it is really showing.
  co_await Expect([&] { return panel_npc_quest_reward->IsShow() || panel_npc->IsShowMainMenu(); });
  co_await engine::Seconds(2);
  co_await Until([] { return !IsUp(Panel_PlayerLevelUp); });
  if (panel_npc_quest_reward->IsShow()) {
    co_await Point(panel_npc_quest_reward->btnOk, {.tap = Anywhere});
    panel_npc_quest_reward->OnClick_Close();
  }
  co_await Expect([&] { return IsSeen(panel_npc->_go_btn_close); });
  co_await Point(panel_npc->_go_btn_close);
  panel_npc->OnClick_Close();
}

// Expects the merchant's talk to be open. It records steps 2 to 8 on the way, and the caller
// relies on step 6 alone to know that the purchase is done.
Task<> Guide::BuyPotions(Ref<UIPanel_ItemMerchant> panel_npc) {
  constexpr int32_t kEnough = 10;
  const auto panel_store = co_await Fetch<UIPanel_Inventory_WithStore>(Panel_Inventory_WithStore);
  const auto panel_trade = co_await Fetch<UIPanel_ItemTrade>(Panel_ItemTrade);
  const auto reach = [](int32_t step) { Reach(Quest3010_Rewarded, step); };
  co_await Listen(panel_npc);
  co_await Point(panel_npc->_go_btn_consume_menu, {3357 /* Let's see what he's selling */, LeftTop});
  panel_npc->OnClick_ShopEtc();
  reach(2);
  // A shown store may still have no slots, and front() on an empty list is undefined, so both are
  // asked for.
  co_await Expect([&] { return panel_store->IsShow() && !panel_store->StopSlot_Consumable_items()->pSlots().empty(); });
  co_await Frames(5);
  const Ref<UIItemSlot> product = panel_store->StopSlot_Consumable_items()->pSlots().front();
  co_await Point(product, {3358 /* Potions! */, LeftBottom});
  product->OnBtn();
  reach(3);
  co_await ExpectShown(_panel_iteminformation);
  co_await Point(_panel_iteminformation->_btn_buy);
  _panel_iteminformation->OnClick_Buy();
  reach(4);
  co_await ExpectShown(panel_trade);
  {
    // The inner braces end this lock before the purchase button is pointed at; it covers only the
    // choice of the amount.
    const Lock commands([panel_trade](bool locked) {
      if (panel_trade) panel_trade->LockCommands(locked);
    });
    Hint hint{.text = 3360 /* Take ten */, .corner = RightTop, .stays = true};
    // Ten potions, or fewer if the trade allows less: a limit of 4 gives 4, a limit of 25 gives
    // 10.
    const int32_t amount = std::min(kEnough, UIPanel_ItemTrade::MostToBuy(*panel_trade->pStoreItem()));
    // The count is read from the panel on each pass. Starting at 1 with a goal of 10, the player
    // taps nine times. Only the first tap keeps the hint's own lock; the rest have none, so the
    // tapping can go quickly.
    for (; panel_trade->Trade_item_count() < amount; hint.lock = 0) {
      co_await Point(panel_trade->amountAddButton, hint);
      panel_trade->OnClick_IncreaseAmount();
    }
    reach(5);
  }
  co_await Point(panel_trade->_go_btn_purchase);
  // The hero may already carry potions, so the purchase is recognised by growth. With 3 in the
  // bags the wait ends at 4 or more, while a test for any potion at all would pass at once.
  const int32_t before = Inventory::Instance().GetItemCountInInventory(kPotion);
  panel_trade->OnClick_Buy();
  co_await Expect([&] { return Inventory::Instance().GetItemCountInInventory(kPotion) > before; });
  reach(6);
  Save();

  const auto stack = Inventory::Instance().GetInvenItemSlotsAll(kPotion).back();
  // The stack may lie in another bag than the open one, so its bag is selected before its slot is
  // asked for.
  panel_store->InvenSlot()->SelectBag(stack->_bag_id);
  co_await Point(panel_store->InvenSlot()->GetItemSlot(stack), {3362 /* Safe in your bag */, LeftBottom, Anywhere});
  reach(7);
  co_await Point(panel_store->_go_btn_close);
  panel_store->OnBtnClose();
  reach(8);
}

// ---- The mailbox ----

// Quests pay by mail, so it is taught as soon as the first has paid.
Task<> Guide::PlayStateHelper_Tutorial_MailBox() {
  if (!IsDue(Mail, PlayerStat)) co_return;
  co_await EmptyMailbox();
  CompleteAndSave(Mail);
}

// Has the player take everything out of the letters. Who has learned how is only shown the buttons.
Task<> Guide::EmptyMailbox() {
  // Read once at the start, so the whole visit is either explained or merely pointed out.
  const bool is_new = !IsDone(Mail);
  // For a hero who knows the mailbox, only the way of tapping survives; text and corner fall back
  // to their defaults.
  const auto explained = [is_new](Hint hint) { return is_new ? hint : Hint{.tap = hint.tap}; };
  _panel_hud->ShowHudMenuItem(MenuItem::Mail, true);
  const auto mailbox = co_await Fetch<UIPanel_PlayerMailbox>(Panel_PlayerMailbox);
  co_await ClearScreen();
  co_await Point(GetObjectInHud("Btn_MailBox"), explained({3414 /* Someone wrote to you! */, RightBottom}));
  _panel_hud->Click_PlayerMailBox();
  Reach(Mail, 1);
  co_await ExpectShown(mailbox);
  if (is_new) {
    co_await Point(mailbox->object().FindDeep("Scroll View Received"),
                   {3415 /* Letters bring presents */, LeftTop, Anywhere});
    Reach(Mail, 2);
  }
  co_await Point(mailbox->_go_get_all_items, explained({3416 /* Take out everything at once */, LeftTop}));
  mailbox->OnClick_Clean();
  Reach(Mail, 3);
  // Closing waits until no question is open and no letter holds goods; an empty mailbox passes at
  // once. The result is not used, so letters that stay full do not keep the player here.
  co_await Comes([] {
    return !IsAsking() && std::ranges::none_of(TheHero().mails, [](const auto& mail) { return HoldsGoods(*mail); });
  });
  co_await Point(mailbox->_go_close, explained({3417 /* And close the box */, RightTop}));
  mailbox->OnBtnClose();
}
