#include "ui/crafting/smithy/UIPanel_EquipUpgrade.h"

#include "data/GlobalColors.h"
#include "data/lookups/SmithStep.h"
#include "ui/crafting/bench/Crafting.h"
#include "ui/framework/Screens.h"

using namespace Crafting;

REGISTER_COMPONENT(UIPanel_EquipUpgrade);
OPERATIONS(UIPanel_EquipUpgrade, OnBtnUpgrade);

// The scrolls that protect a piece during its next step.
static ItemCount ProtectionOf(const SlotPointer& piece) {
  const auto options = piece ? piece->Equip()->_raw_options : nullptr;
  return options ? ItemTool::ProtectionOf(*options) : ItemCount{};
}

void UIPanel_EquipUpgrade::MakeSlots() {
  const Inventory& inventory = Inventory::Instance();
  MakeGrid(SlotType::Upgrade_Inventory);
  MakeView(*_slot_registed, inventory.pSlot_upgrade(), SlotType::RegisterItem_Upgrade, kEquipmentCaption);
  MakeView(*_slot_boost_protect, inventory.pSlot_upgrade_protect(), SlotType::RegisterItem_UpgradeProtect,
           244002 /* Protection */);
}

// ---- What lies on the anvil ----

void UIPanel_EquipUpgrade::OnItemBtn(EItemButtonType button, const SlotPointer& slot) {
  if (button == EItemButtonType::Regist_Protect) return OnItemBtn_RegistProtect(slot);
  UIPanel_ItemBench::OnItemBtn(button, slot);
}

void UIPanel_EquipUpgrade::Regist(const SlotPointer& slot) {
  if (ItemTool::IsProtectItem(slot->ItemKey())) return OnItemBtn_RegistProtect(slot);
  const auto equip = slot->Equip();
  if (!equip) return Tell(1172 /* Only equipment belongs on the anvil */);
  const ReinforceStep* step = equip->_raw_options ? NextReinforceStep(equip->_reinforce) : nullptr;
  if (!step) return Tell(3126 /* This can't get any better */);
  if (step->_merge != 0) return Tell(3127 /* This is ready for its next grade */);
  Register(*slot);
}

bool UIPanel_EquipUpgrade::IsHelper(const Slot& slot) const { return ItemTool::IsProtectItem(slot.ItemKey()); }

void UIPanel_EquipUpgrade::OnItemBtn_RegistProtect(const SlotPointer& slot) {
  if (!Registered()) return Tell(1173 /* Put your equipment on the anvil first */);
  if (!ItemTool::IsProtectItem(slot->ItemKey())) return Tell(3064 /* Only a protection scroll goes there */);
  if (ProtectionOf(Registered()).count == 0) return Tell(3065 /* This step needs no protection */);
  _protect_inven_id = slot->_id;
  Refresh();
}

void UIPanel_EquipUpgrade::Unregist(const SlotPointer& slot) {
  if (slot->Equip()) ClearBench();
  _protect_inven_id = kNoSlot;
  Refresh();
}

void UIPanel_EquipUpgrade::ClearBench() {
  UIPanel_ItemBench::ClearBench();
  _protect_inven_id = kNoSlot;
}

void UIPanel_EquipUpgrade::FollowSwap(BagSwap swap) {
  UIPanel_ItemBench::FollowSwap(swap);
  swap.Follow(_protect_inven_id);
}

std::optional<int32_t> UIPanel_EquipUpgrade::RefusalOf(const Slot& slot) const {
  if (IsPracticeGear(slot.ItemKey())) return 3137 /* Practice gear can't be reinforced */;
  const ReinforceStep* step = StepOf(*slot.Equip());
  if (!step) return 0;
  if (step->_merge != 0) return 3139 /* This is ready for its next grade */;
  return {};
}

void UIPanel_EquipUpgrade::Redraw() {
  UIPanel_ItemBench::Redraw();
  const SlotPointer piece = Registered();

  // The scrolls of all stacks count, and the next stack takes the place of one that is used up.
  const ItemCount protection = ProtectionOf(piece);
  SlotPointer scrolls = FindSlot(_protect_inven_id);
  if (scrolls && scrolls->ItemKey() != protection.item_id)
    scrolls = protection.count > 0 ? Inventory::Instance().GetInvenSlotByItemId(protection.item_id) : nullptr;
  _protect_inven_id = RowIn(scrolls) ? scrolls->_id : kNoSlot;
  Mirror(*_slot_boost_protect, scrolls, Held(protection.item_id));
  _slot_boost_protect->SetTextCountColor(Held(protection.item_id) < protection.count ? GlobalColors::Disabled
                                                                                     : GlobalColors::White);
  protectionCountText->SetText(Format("x {0}", protection.count));

  const ReinforceStep* step = piece ? NextReinforceStep(piece->Equip()->_reinforce) : nullptr;
  const int32_t chance = step ? PlayedChanceOf(*step) : 0;
  _btnUpgrade->interactable = step != nullptr;
  _percent_wrapper->SetActive(step || !piece);
  _text_percent->SetText(step ? ChanceText(chance) : "0%");
  _text_percent->color = step ? ChanceColor(static_cast<float>(chance) / 10'000) : GlobalColors::Gray;
}

void UIPanel_EquipUpgrade::OnBtnUpgrade() {
  PlayButtonSound();
  if (!Registered()) return;
  const ItemCount protection = ProtectionOf(Registered());
  if (_protect_inven_id != kNoSlot && RefuseWithout(protection, 3063 /* You don't have enough: {0} x {1} */)) return;
  _detail->Show(_inven_id, _equip_id, _protect_inven_id, Bind(this, [this, protection] {
                  if (Held(protection.item_id) < protection.count) _protect_inven_id = kNoSlot;
                  Refresh();
                }));
}
