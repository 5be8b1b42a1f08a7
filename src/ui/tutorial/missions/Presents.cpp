// The shop's two free draws, and putting on what the bags hold.
#include "app/scenes/Scenes.h"
#include "data/PlayedHero.h"
#include "engine/core/Finisher.h"
#include "game/commands/account/TutorialCommands.h"
#include "game/hero/Player.h"
#include "game/items/ItemTool.h"
#include "game/items/inventory/Inventory.h"
#include "ui/framework/panels/UIPanel_ContentsInformation.h"
#include "ui/items/ItemScreens.h"
#include "ui/items/UIPanel_UsingBox.h"
#include "ui/items/grids/UIInventorySlots.h"
#include "ui/items/information/UIPanel_ItemInformation.h"
#include "ui/items/screens/UIPanel_Inventory_WithEquipment.h"
#include "ui/shop/UIPanel_CashShop.h"
#include "ui/tutorial/missions/Missions.h"

// ---- The shop ----

Task<> Guide::PlayStateHelper_Tutorial_CashShop() {
  // The steps that stand for the two draws. A hero who left at step 2 is led to both again, but
  // Draw passes over the first if it is no longer free.
  constexpr int32_t kFirstDraw = 2, kSecondDraw = 4;
  if (!IsDue(CashShop, FirstField)) co_return;
  const bool has_had_both = TheHero().GetTutorialStep(CashShop) >= kSecondDraw;
  const auto panel_shop = co_await Fetch<UIPanel_CashShop>(Panel_CashShop);
  co_await FetchPanel(Panel_CashShopItem_PurchasedResult);
  co_await ClearScreen();
  _panel_hud->ShowHudMenuItem(MenuItem::Shop, true);
  co_await Point(GetObjectInHud("Button Shop"), {3396 /* A little present is waiting */, RightTop});
  // A hero who has had both draws keeps the recorded step instead of being given a 1 after it.
  if (!has_had_both) Reach(CashShop, 1);
  panel_shop->Show();
  const bool has_opened = co_await Comes([&] { return panel_shop->IsShow(); });
  // Marked even so, because the lessons about dressing wait for CashShop and would otherwise stay
  // shut out.
  if (!has_opened) co_return CompleteAndSave(CashShop);  // the operators may have closed it
  {
    // Switches the shop's menu buttons off for the length of the lesson. The braces bring them
    // back before the close button is pointed at.
    const Lock menu([panel_shop](bool locked) {
      if (panel_shop) panel_shop->SettingActiveButtonInTutorial(!locked);
    });
    co_await Settle();
    panel_shop->OnClick_BottomMenu_Gotcha();
    // The tiles move while the list scrolls, so pointing waits until it rests.
    co_await Until([&] { return !panel_shop->IsScrolling(); });
    if (!has_had_both) {
      // The draws lie in pairs by class: a knight takes entries 0 and 2, any other class 1 and 3.
      // The corners of the hints are mirrored to match.
      const size_t column = IsKnight() ? 0 : 1;
      const Hint first{3397 /* Your first draw is free */, IsKnight() ? LeftBottom : RightBottom};
      const Hint second{3399 /* And one more, on the house */, IsKnight() ? LeftTop : RightTop};
      co_await Draw(panel_shop, column, kFirstDraw, first);
      co_await Draw(panel_shop, column + 2, kSecondDraw, second);
    }
    panel_shop->OnClick_BottomMenu_Free();
    co_await Until([&] { return !panel_shop->IsScrolling(); });
    co_await Point(panel_shop->_wrapper_free, {3400 /* These cost only a short film */, RightTop, Anywhere});
    Reach(CashShop, 6);
    co_await Point(panel_shop->_go_wrapper_menu, {3401 /* The rest is here */, LeftTop});
    Reach(CashShop, 7);
  }
  co_await Point(panel_shop->_go_close, {.lock = 2});
  panel_shop->Hide();
  CompleteAndSave(CashShop);
}

// Has the player take one free draw. One that is not free any more is passed over, and so is one that the server refuses.
Task<> Guide::Draw(Ref<UIPanel_CashShop> panel_shop, size_t entry, int32_t step, Hint hint) {
  const auto& tiles = panel_shop->_gotcha_equiupment_items;
  if (entry >= tiles.size() || !tiles[entry]->IsFree()) co_return;
  // Taken out of the list before the first wait, so the lines after it do not depend on the list
  // staying as it is.
  const Ref<UICashShopBasicItem> target_gotcha = tiles[entry];
  co_await Point(target_gotcha, hint);
  Reach(CashShop, step);
  // The step is saved and the answer awaited before the draw is made, so the record does not lag
  // behind the present.
  Job<> saved;
  WebClientController::Save_Tutorial(engine::Finisher(saved));
  co_await saved;
  // Asked again, since the tap and the save took time in which the draw may have been used up.
  if (target_gotcha->IsFree()) target_gotcha->OnClick();
  // The result is ignored on purpose: a refused draw brings up no window, and the lesson goes on
  // without it.
  co_await Comes([] { return IsUp(Panel_CashShopItem_PurchasedResult); });
  co_await Settle();
}

// ---- Dressing ----

struct UIPanel_SmartTutorial::DressingHints {
  // In the order in which PutOn uses them: opening the bags, tapping the piece, pressing the
  // button that wears it.
  Hint bags, piece, wear;
  std::optional<Hint> stats{};  // none: they are not pointed at
  bool keeps_marks = false;     // the piece and its place stay marked as new
};

namespace {

using BagScreen = UIPanel_Inventory_WithEquipment;

// A place can exist with no item in it, or with an item lacking its base data, and neither counts
// as worn.
bool IsWorn(EItemType type) {
  const auto slot = Inventory::Instance().GetEquipSlot(type);
  return slot && slot->_itemInfo && slot->_itemInfo->_baseInfo;
}

// Finds the best of its kind in the bags; with `must_fit`, of those that the hero can wear.
SlotPointer FindPiece(EItemType type, bool must_fit) {
  // Stays null if nothing of the kind is found, and callers take that as nothing to put on.
  SlotPointer best;
  for (const auto& slot : Inventory::Instance().pInvenSlots()) {
    if (!slot->_itemInfo || !ItemTool::CheckItemType(slot->ItemKey(), type)) continue;
    const Table_Item_Base::Values& row = *slot->_itemInfo->_baseInfo;
    const bool fits =
        ItemTool::IsAbleToEquipForPlayer(row, ItemScreens::PlayedStatus()) && ItemTool::CanIWearingThis_Level(row);
    // Only a higher item level replaces the find, so the first of equals is kept: of levels 5, 8
    // and 8 it is the first 8. Without `must_fit` a piece too heavy for the hero may be returned.
    if ((fits || !must_fit) && (!best || row._item_level > best->_itemInfo->_baseInfo->_item_level)) best = slot;
  }
  return best;
}

// Finds the best weapon in the bags, if the worn one is weaker: that was only borrowed.
SlotPointer FindBetterWeapon() {
  // A missing weapon counts as level 0, so an empty hand loses to any weapon above that. Worn 3
  // against 7 gives the 7; worn 7 against 7 gives null.
  const auto level = [](const auto& slot) {
    return slot && slot->_itemInfo && slot->_itemInfo->_baseInfo ? slot->_itemInfo->_baseInfo->_item_level : 0;
  };
  const SlotPointer best = FindPiece(EItemType::Weapon, true);
  return level(best) > level(Inventory::Instance().GetEquipSlot(EItemType::Weapon)) ? best : nullptr;
}

Button* CloseButtonOf(const BagScreen& bags) {
  return bags.object().FindDeep("Button Close(Main)")->GetComponent<Button>();
}

// Rests on the order in which the missions are declared: value 41 gives 40. Putting another
// mission between two pieces of equipment changes what the later one waits for.
ETutorialMission Before(ETutorialMission mission) { return ETutorialMission{static_cast<int32_t>(mission) - 1}; }

}  // namespace

// Does nothing when the bags are already open, so several pieces can be put on in a row without
// the button being pointed at again.
Task<> Guide::OpenBags(ETutorialMission mission, Hint hint) {
  const auto panel_inventory = co_await Fetch<BagScreen>(Panel_Inventory_WithEquipment);
  if (panel_inventory->IsShow()) co_return;
  if (IsInVillage()) co_await ClearScreen();
  co_await Point(GetObjectInHud("Button Inventory"), hint);
  panel_inventory->Show();
  Reach(mission, 1);
  co_await ExpectShown(panel_inventory);
}

// The smith's thanks come wrapped, and a hero who overlooks them fights on with the first weapon.
Task<> Guide::Unwrap(ETutorialMission mission, Hint bags) {
  constexpr float kLongestRattle = 15;
  const auto slots = Inventory::Instance().pInvenSlots();
  const auto parcel = std::ranges::find_if(
      slots, [](const auto& slot) { return slot->_itemInfo && ItemTool::IsGiftBox(slot->ItemKey()); });
  if (parcel == slots.end()) co_return;
  co_await OpenBags(mission, bags);
  const auto panel_inventory = co_await Fetch<BagScreen>(Panel_Inventory_WithEquipment);
  const auto panel_box = co_await Fetch<UIPanel_UsingBox>(Panel_UsingBox);
  // Held until this routine ends, so the player cannot close the bags halfway through the
  // unwrapping.
  const Lock way_out = LockButton(CloseButtonOf(*panel_inventory));
  // The parcel may lie in a bag that is not open, so its bag is selected before the slot is looked
  // up.
  panel_inventory->InventorySlot()->SelectBag((*parcel)->As<PagedSlot>()->_bag_id);
  const Ref<UIItemSlot> slot = panel_inventory->InventorySlot()->GetItemSlotById((*parcel)->_id);
  if (!slot) co_return;
  co_await Point(slot, {.text = 248190 /* A parcel! */, .place = Vec2{65, 540}});
  slot->OnBtn();
  co_await ExpectShown(_panel_iteminformation);
  co_await Point(_panel_iteminformation->_btn_use);
  _panel_iteminformation->OnClick_Use();
  const Ref<SceneObject> hint = panel_box->object().FindDeep("_hint");
  // The box opens with some delay. If its hint is not seen in time, the routine leaves rather than
  // holding the player up.
  const bool is_open = co_await Comes([&] { return IsUp(Panel_UsingBox) && IsSeen(hint); }, kLongestRattle);
  if (!is_open) co_return;
  co_await Point(hint, {.tap = Anywhere});
  panel_box->Hide();
  co_await Settle();
}

// Has the player put a piece on, and leaves the bags open. False if they do not show the piece, or its place.
Task<bool> Guide::PutOn(ETutorialMission mission, SlotPointer target_slot, EEquipment position, DressingHints hints) {
  static_assert(std::is_trivially_destructible_v<DressingHints>, "It is braced within a co_await: engine/core/Task.h");
  co_await OpenBags(mission, hints.bags);
  const auto panel_inventory = co_await Fetch<BagScreen>(Panel_Inventory_WithEquipment);
  // Lasts until the return, which is why closing the bags is left to the callers, once PutOn is
  // done.
  const Lock way_out = LockButton(CloseButtonOf(*panel_inventory));
  panel_inventory->InventorySlot()->SelectBag(target_slot->As<PagedSlot>()->_bag_id);
  const Ref<UIItemSlot> slot_inven = panel_inventory->InventorySlot()->GetItemSlotById(target_slot->_id);
  const Ref<UIItemSlot> slot_equip = panel_inventory->EquipmentSlot()->GetItemSlotByPosition(position);
  // Nothing has been marked or tapped yet, but the bags are open by now and stay so.
  if (!slot_inven || !slot_equip) co_return false;
  // Both slots are tested again on each call, since the second call comes after several waits.
  const auto mark = [&](bool is_new) {
    for (const auto& slot : {slot_inven, slot_equip})
      if (slot) slot->SetNew(is_new);
  };
  mark(true);
  co_await Point(slot_inven, hints.piece);
  slot_inven->OnBtn();
  Reach(mission, 2);
  co_await ExpectShown(_panel_iteminformation);
  co_await Point(_panel_iteminformation->_btn_wear, hints.wear);
  _panel_iteminformation->OnClick_Wear();
  Reach(mission, 3);
  co_await Settle();
  if (_panel_iteminformation->IsShow()) _panel_iteminformation->Hide();  // it may have been too heavy
  if (!hints.keeps_marks) mark(false);
  // True means that the steps were gone through, not that the piece is worn: it may have been
  // refused above.
  if (!hints.stats) co_return true;
  co_await Point(panel_inventory->StatArea(), *hints.stats);
  Reach(mission, 5);
  co_return true;
}

Task<> Guide::CloseBags(ETutorialMission mission, Hint hint) {
  const auto panel_inventory = co_await Fetch<BagScreen>(Panel_Inventory_WithEquipment);
  // Lets callers close without knowing whether any piece was found and the bags were opened.
  if (!panel_inventory->IsShow()) co_return;
  co_await Point(CloseButtonOf(*panel_inventory), hint);
  panel_inventory->Hide();
  Reach(mission, 6);
}

// Goes through the table once and puts on what is useful, opening the bags at the first find and
// closing them after the last. Pieces that are already done are skipped, so an interrupted round
// goes on where it stopped.
Task<> Guide::PlayStateHelper_Tutorial_CheckAllItemEquipment() {
  struct Piece {
    ETutorialMission mission;
    EItemType type;
    EEquipment position;
  };
  // The order matters, for each mission has its turn only after the one declared before it. The
  // weapon has no mission of its own here and shares that of the helm.
  static constexpr Piece equipTutorialArray[] = {
      {ItemEquip_Helm, EItemType::Weapon, EEquipment::Weapon},  // on the way to the helm
      {ItemEquip_Helm, EItemType::Helm, EEquipment::Helm},
      {ItemEquip_Armor, EItemType::Armor, EEquipment::Armor},
      {ItemEquip_Gloves, EItemType::Gloves, EEquipment::Gloves},
      {ItemEquip_Shoes, EItemType::Shoes, EEquipment::Shoes},
      {ItemEquip_Necklace, EItemType::Necklace, EEquipment::Necklace},
      {ItemEquip_Earring, EItemType::Earring, EEquipment::Earring},
      {ItemEquip_Ring, EItemType::Ring, EEquipment::Ring},
  };
  if (!IsDue(ItemEquip_Ring, CashShop)) co_return;
  _panel_hud->ShowHudMenuItem(MenuItem::Inventory, true);
  DressingHints hints{.bags = {3403 /* You found something to wear! */, RightTop},
                      .piece = {.text = 3404 /* This is better than what you have on */, .place = Vec2{65, 540}},
                      .wear = {},
                      .stats = Hint{3406 /* Every piece makes you a little stronger */, RightBottom, Anywhere}};
  // Done before the search, so that what was in the parcel is already among the pieces the loop
  // looks through.
  if (IsInVillage() && !IsDone(ItemEquip_Helm)) co_await Unwrap(ItemEquip_Helm, hints.bags);
  for (const Piece& piece : equipTutorialArray) {
    co_await NextFrame();
    if (!IsDue(piece.mission, Before(piece.mission))) continue;
    const bool is_weapon = piece.type == EItemType::Weapon;
    // A weapon is exchanged for a better one, while other pieces only fill an empty place. A hero
    // wearing gloves is not asked to change them.
    const SlotPointer slot = is_weapon            ? FindBetterWeapon()
                             : IsWorn(piece.type) ? nullptr
                                                  : FindPiece(piece.type, true);
    if (slot) {
      const bool is_shown = co_await PutOn(piece.mission, slot, piece.position, hints);
      // The mission stays open, and so a piece whose turn depends on it is passed over in this
      // round as well.
      if (!is_shown) continue;
      // From the second piece on the lesson is shorter: the stats are not explained again, and the
      // marks stay on.
      hints.piece.lock = 1;
      hints.stats.reset();
      hints.keeps_marks = true;
    }
    // Completed even if no piece was found, or the round would stop at the first kind that is
    // missing. The weapon is left out, because completing its mission would skip the helm that
    // follows.
    if (!is_weapon) Complete(piece.mission);
  }
  // One save for the whole round, made before the player is asked to close the bags.
  Save();
  co_await CloseBags(ItemEquip_Ring, {});
}

// Teaches a single kind of piece. The search does not ask whether the hero can wear it, and if the
// place is taken or nothing is found the mission is simply completed.
Task<> Guide::PlayStateHelper_Tutorial_CheckItemEquipment(ETutorialMission mission, EItemType type,
                                                          EEquipment position) {
  if (!IsDone(CashShop) || !IsDue(mission, Before(mission))) co_return;
  _panel_hud->ShowHudMenuItem(MenuItem::Inventory, true);
  if (const SlotPointer slot = IsWorn(type) ? nullptr : FindPiece(type, false)) {
    co_await Until([this] { return Player::Instance() && IsSeen(_go_hud); });
    const bool is_shown = co_await PutOn(mission, slot, position,
                                         {.bags = {3430 /* Something glitters in your bags */, RightTop},
                                          .piece = {3431 /* Tap it */, LeftTop},
                                          .wear = {3432 /* Put it on */, LeftTop},
                                          .stats = Hint{3433 /* Small things matter */, RightBottom, Anywhere}});
    // Left unmarked, so the lesson can be given another time.
    if (!is_shown) co_return;
    co_await CloseBags(mission, {3434 /* Off you go! */, LeftTop});
  }
  CompleteAndSave(mission);
}

// Checks its conditions itself, because IsDue holds only in the village and this lesson belongs in
// a dungeon.
Task<> Guide::PlayStateHelper_Tutorial_CheckItemEquipment_Weapon() {
  if (!IsInDungeon()) co_return;
  co_await Until([this] { return Player::Instance() && IsSeen(_go_hud); });
  if (!IsDone(MoveToNpcForQuest1010_Step1) || IsDone(ItemEquip_Weapon)) co_return;
  _panel_hud->ShowHudMenuItem(MenuItem::Inventory, true);
  const SlotPointer weapon = IsWorn(EItemType::Weapon) ? nullptr : FindPiece(EItemType::Weapon, false);
  // Nothing is marked here, so a weapon found later can still start the lesson.
  if (!weapon) co_return;
  // No hint for the stats is given, so PutOn does not point at them; they are brought into focus
  // below instead.
  const bool is_shown = co_await PutOn(ItemEquip_Weapon, weapon, EEquipment::Weapon,
                                       {.bags = {3340 /* You found a weapon! */, RightTop},
                                        .piece = {3341 /* Here it is */, LeftTop},
                                        .wear = {3342 /* Put it on */, LeftTop}});
  if (!is_shown) co_return;

  const auto panel_inventory = co_await Fetch<BagScreen>(Panel_Inventory_WithEquipment);
  {
    const Lock focus([panel_inventory](bool is_on) {
      if (panel_inventory) panel_inventory->ShowFocusStat(is_on);
    });
    co_await engine::RealSeconds(2);
  }
  // PutOn also returns true when the weapon was refused, so the praise and the mark depend on what
  // is really worn.
  if (IsWorn(EItemType::Weapon)) {
    co_await UIPanel_ContentsInformation::ShowInformation(&Screens(), 100001 /* Well equipped */, 100002);
    CompleteAndSave(ItemEquip_Weapon);
    // The bags stay open until the player has done with the information window.
    co_await Until([] { return !IsUp(Panel_ContentsInformation); });
  }
  panel_inventory->Hide();
}
