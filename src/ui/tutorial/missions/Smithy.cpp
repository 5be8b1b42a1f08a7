// The smith's quest: a first reinforcing.
#include "core/EditorDebug.h"
#include "game/commands/adventures/QuestCommands.h"
#include "game/items/ItemTool.h"
#include "game/items/inventory/Inventory.h"
#include "game/quests/NpcQuestChecker.h"
#include "ui/crafting/smithy/SmithPopups.h"
#include "ui/crafting/smithy/UIPanel_EquipUpgrade.h"
#include "ui/items/grids/UIInventorySlots.h"
#include "ui/items/information/UIPanel_ItemInformation.h"
#include "ui/npc/people/UIPanel_Smith.h"
#include "ui/tutorial/missions/Missions.h"

// Finds the weapon to practise on, the worn one first; else a helm.
static UIItemSlot* FindWorkpiece(UIInventorySlots& bags) {
  // Worn gear goes to the front of a copy of the bag cells, so it wins over anything carried. With
  // no weapon but a helm in a bag, the first round finds nothing and the second returns the helm's
  // cell.
  for (const EItemType type : {EItemType::Weapon, EItemType::Helm}) {
    std::vector<UIItemSlot*> cells = bags.pSlots();
    cells.insert(cells.begin(), bags.GetItemSlot(Inventory::Instance().GetEquipSlot(type)));
    for (UIItemSlot* cell : cells) {
      // A missing cell and an empty slot both come out as key 0 and are passed over, so a bare
      // equipment slot does no harm here.
      const int32_t key = cell ? cell->pSlot()->ItemKey() : 0;
      if (key != 0 && ItemTool::CheckItemType(key, type) && !IsPracticeGear(key)) return cell;
    }
  }
  return nullptr;
}

// Looks through worn gear and bags alike. The quest step uses it to skip the smithy lesson for a
// player who already owns a piece at +1 or higher.
static bool HasReinforcedPiece() {
  const auto is_reinforced = [](const auto& slot) { return slot->Equip() && slot->Equip()->_reinforce >= 1; };
  const Inventory& inventory = Inventory::Instance();
  return std::ranges::any_of(inventory.pEquipSlots(), is_reinforced) ||
         std::ranges::any_of(inventory.pInvenSlots(), is_reinforced);
}

// Can be entered again at any point: each part is skipped if the quest's state shows it has been
// done. A player who has begun the quest but reinforced nothing goes straight to the smith.
Task<> Guide::PlayStateHelper_Tutorial_MoveToNpcForQuest3080() {
  if (!IsDue(Quest3080_Rewarded, Quest4020_Rewarded)) co_return;
  if (WasPaid(kAnvilQuest)) co_return CompleteAndSave(Quest3080_Rewarded);
  if (!HasBegun(kAnvilQuest)) {
    co_await AwaitRoom([] { return NpcQuestChecker::HasRoomForGiftsOf(kAnvilQuest); });
    co_await Say(3376 /* The smith could use a hand */);
    // The callback only logs the answer. What lets the mission go on is the quest showing up as
    // begun, which the wait below looks for.
    WebClientController::NpcQuest_Begin(kAnvilQuest, [](bool is_begun, int32_t) {
      EditorDebug::Log(engine::Format("NpcQuest_Begin result = {0}", is_begun));
    });
    co_await Expect([] { return HasBegun(kAnvilQuest); });
  }
  const auto panel_npc = co_await Fetch<UIPanel_Smith>(Panel_Smith);
  co_await Visit(panel_npc);
  Reach(Quest3080_Rewarded, 1);
  if (!HasReinforcedPiece()) {
    co_await ReinforceWeapon(panel_npc);
    // Opens the quest by itself after the lesson. If that gets it paid within the short wait at
    // the start of Report, the player is not led to the button again.
    if (UINpcQuestAnswer* entry = panel_npc->FindQuestButton(kAnvilQuest)) entry->OnClick_Item();
  }
  co_await Report(panel_npc, kAnvilQuest, {3378 /* Show the smith what you've done */, RightTop});
  co_await SeeReward(panel_npc);
  CompleteAndSave(Quest3080_Rewarded);
  co_await EmptyMailbox();  // there is a weapon in it
}

// Point only waits for the player's tap; the action behind each button is then called from here.
// Steps 2 to 11 carry on from step 1, which the caller has set.
Task<> Guide::ReinforceWeapon(Ref<UIPanel_Smith> panel_npc) {
  constexpr float kLongestHammering = 8;
  const auto reach = [](int32_t step) { Reach(Quest3080_Rewarded, step); };
  const auto panel_reinforce = co_await Fetch<UIPanel_EquipUpgrade>(Panel_EquipUpgrade);
  co_await Expect([&] { return panel_npc->IsShowMainMenu(); });
  co_await Settle();
  co_await Listen(panel_npc);
  co_await Point(panel_npc->_go_btn_reinforce, {3379 /* Time for hammer and fire */, LeftTop});
  panel_npc->OnClick_Reinforce();
  reach(2);
  // The search is part of the condition, so the cell fetched right after it is not null.
  co_await Expect([&] { return panel_reinforce->IsShow() && FindWorkpiece(*panel_reinforce->_inventory_slots); });
  const Ref<UIItemSlot> target_item = FindWorkpiece(*panel_reinforce->_inventory_slots);
  // Only bag cells have a PagedSlot. The matching bag or the worn gear is opened first, so that
  // the finger points at a cell on the open page.
  const auto* in_bag = target_item->pSlot()->As<PagedSlot>();
  in_bag ? panel_reinforce->_inventory_slots->OnBtnBag(in_bag->_bag_id)
         : panel_reinforce->_inventory_slots->OnBtnEquip();
  co_await Point(target_item, {3380 /* Choose your weapon */, LeftTop});
  target_item->OnBtn();
  reach(3);
  co_await ExpectShown(_panel_iteminformation);
  co_await Frames(4);
  co_await Point(_panel_iteminformation->DetailsView(), {3381 /* See what it can do now */, LeftTop});
  reach(4);
  co_await Point(_panel_iteminformation->_btn_regist);
  _panel_iteminformation->OnClick_Regist();
  reach(5);
  co_await Point(panel_reinforce->_btnUpgrade);
  panel_reinforce->OnBtnUpgrade();
  reach(6);

  const auto card = panel_reinforce->_detail;
  co_await Point(card->_text_percent->object().Parent(), {3384 /* This is your chance of success */, RightTop});
  reach(7);
  co_await Point(card->_go_alert_need_stone->Parent()->Parent(), {3429 /* This is what it costs */, RightTop});
  reach(8);
  co_await Point(card->_btnUpgrade, {.lock = 2});
  card->OnBtnUpgrade();
  reach(9);
  // Saves step 9 before the wait for the hammering, which gets a limit of its own.
  Save();
  co_await Expect([&] { return card->_popupSuccess->IsRunning(); }, kLongestHammering);
  co_await Say(3386 /* Well struck! */);
  reach(10);
  co_await Point(card->_popupSuccess->btnClose, {.tap = Anywhere});
  panel_reinforce->Hide();
  reach(11);
}
