#pragma once
#include "ui/crafting/bench/UIPanel_Workbench.h"
#include "ui/crafting/smithy/UIEquipGradeUp_Detail.h"

// Lifts a piece of equipment to its next grade, by melting its twin into it. That never fails.
class UIPanel_EquipGradeUp final : public UIPanel_ItemBench {
 public:
  // Lays a piece on the anvil; call it after Show.
  void SetGradeUpItem(int32_t itemSlotId, bool equippedItem) { RegisterFromOutside(itemSlotId, equippedItem); }
  // Opens the card.
  void OnBtnGradeUp();

  FIELDS(UIPanel_ItemBench, _detail, _slot_sacrifice_Item, _text_percent)

 private:
  void MakeSlots() override;
  void OnItemBtn(EItemButtonType button, const SlotPointer& slot) override;
  void OnItemBtn_RegistGradeUp(const SlotPointer& slot);
  void Regist(const SlotPointer& slot) override;
  void ClearBench() override;
  void FollowSwap(BagSwap swap) override;
  std::optional<int32_t> RefusalOf(const Slot& slot) const override;
  void Redraw() override;

  Ref<UIEquipGradeUp_Detail> _detail;
  Ref<UIItemSlot> _slot_sacrifice_Item;
  Ref<Text> _text_percent;
  int32_t sacrifice_inven_id = -1, sacrifice_equip_id = -1;
};
