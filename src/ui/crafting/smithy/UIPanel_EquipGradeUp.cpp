/*
 * Holds a piece and its twin on the anvil and hands both to the card. The bench underneath keeps
 * the piece, while this panel keeps the twin as a pair of slot ids. Regist decides which of the
 * two places a chosen slot takes, and Redraw checks the pair anew, dropping a twin that no longer
 * matches. When the card closes, it refreshes the panel.
 */
#include "ui/crafting/smithy/UIPanel_EquipGradeUp.h"

#include "data/GlobalColors.h"
#include "ui/crafting/bench/Crafting.h"
#include "ui/framework/Screens.h"

using namespace Crafting;

REGISTER_COMPONENT(UIPanel_EquipGradeUp);
OPERATIONS(UIPanel_EquipGradeUp, OnBtnGradeUp);

// An empty slot has no twin. A slot does count as its own twin here, so Regist and
// OnItemBtn_RegistGradeUp compare the slots themselves as well.
static bool AreTwins(const SlotPointer& piece, const SlotPointer& other) {
  return piece && other && other->ItemKey() == piece->ItemKey() &&
         other->Equip()->_reinforce == piece->Equip()->_reinforce;
}

void UIPanel_EquipGradeUp::MakeSlots() {
  const Inventory& inventory = Inventory::Instance();
  MakeGrid(SlotType::Upgrade_Inventory);
  MakeView(*_slot_registed, inventory.pSlot_upgrade(), SlotType::RegisterItem_Upgrade, kEquipmentCaption);
  MakeView(*_slot_sacrifice_Item, inventory.pSlot_sacrifice_upgrade(), SlotType::RegisterItem_UpgradeSacrifice,
           244003 /* Its twin */);
}

void UIPanel_EquipGradeUp::OnItemBtn(EItemButtonType button, const SlotPointer& slot) {
  if (button == EItemButtonType::Regist_Sacrifice) return OnItemBtn_RegistGradeUp(slot);
  UIPanel_ItemBench::OnItemBtn(button, slot);
}

void UIPanel_EquipGradeUp::Regist(const SlotPointer& slot) {
  if (!slot->Equip()) return Tell(1172 /* Only equipment belongs on the anvil */);
  const SlotPointer piece = Registered();
  const bool lacks_twin = !FindSlot(sacrifice_inven_id, sacrifice_equip_id);
  // While the twin's place is free, a matching slot fills it. Once it is taken, the same choice
  // goes on to replace the piece.
  if (lacks_twin && slot != piece && AreTwins(piece, slot)) return OnItemBtn_RegistGradeUp(slot);
  const ReinforceStep* step = NextReinforceStep(slot->Equip()->_reinforce);
  if (!step) return Tell(3126 /* This can't get any better */);
  if (step->_merge == 0) return Tell(3128 /* Reinforce it a little more first */);
  Register(*slot);
}

void UIPanel_EquipGradeUp::OnItemBtn_RegistGradeUp(const SlotPointer& slot) {
  const SlotPointer piece = Registered();
  if (!piece) return Tell(1173 /* Put your equipment on the anvil first */);
  if (!AreTwins(piece, slot)) return Tell(3136 /* You need the same item with the same + */);
  if (slot == piece) Tell(3135 /* One can't be melted into itself */);
  // Choosing the piece itself also empties the twin's place, so an earlier twin does not stay
  // there after the message.
  sacrifice_inven_id = slot == piece ? kNoSlot : InvenIdOf(*slot);
  sacrifice_equip_id = slot == piece ? kNoSlot : EquipIdOf(*slot);
  Refresh();
}

void UIPanel_EquipGradeUp::ClearBench() {
  UIPanel_ItemBench::ClearBench();
  sacrifice_inven_id = sacrifice_equip_id = kNoSlot;
}

void UIPanel_EquipGradeUp::FollowSwap(BagSwap swap) {
  UIPanel_ItemBench::FollowSwap(swap);
  swap.Follow(sacrifice_inven_id);
}

std::optional<int32_t> UIPanel_EquipGradeUp::RefusalOf(const Slot& slot) const {
  if (IsPracticeGear(slot.ItemKey())) return 3137 /* Practice gear can't be reinforced */;
  // A piece that has its new grade leaves the anvil without a word.
  const ReinforceStep* step = StepOf(*slot.Equip());
  if (!step || step->_merge == 0) return 0;
  return {};
}

void UIPanel_EquipGradeUp::Redraw() {
  UIPanel_ItemBench::Redraw();
  const SlotPointer piece = Registered();
  // With a +5 piece and a +5 twin, putting a +6 piece on the anvil ends the match, and so does
  // taking the piece away. Both ids are then cleared together.
  if (!AreTwins(piece, FindSlot(sacrifice_inven_id, sacrifice_equip_id)))
    sacrifice_inven_id = sacrifice_equip_id = kNoSlot;
  const SlotPointer twin = FindSlot(sacrifice_inven_id, sacrifice_equip_id);
  Mirror(*_slot_sacrifice_Item, twin);
  MarkInGrid({piece, twin});
  // The chance shows as soon as a piece lies there, but the button waits for the twin.
  _btnUpgrade->interactable = twin != nullptr;
  _text_percent->SetText(piece ? "100%" : "0%");
  _text_percent->color = piece ? ChanceColor(100) : GlobalColors::Gray;
}

void UIPanel_EquipGradeUp::OnBtnGradeUp() {
  PlayButtonSound();
  _detail->Show(_inven_id, _equip_id, FindSlot(sacrifice_inven_id, sacrifice_equip_id),
                Bind(this, &UIPanel_EquipGradeUp::Refresh));
}
