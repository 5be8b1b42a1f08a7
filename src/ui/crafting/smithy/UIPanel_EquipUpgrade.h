#pragma once
#include "ui/crafting/bench/UIPanel_Workbench.h"
#include "ui/crafting/smithy/UIEquipUpgrade_Detail.h"

// The smith's anvil: raises a piece of equipment by one level, at the risk of breaking it. A protection scroll beside it
// takes that risk away.
class UIPanel_EquipUpgrade final : public UIPanel_ItemBench {
 public:
  // Lays a piece on the anvil; call it after Show.
  void SetReinforceItem(int32_t itemSlotId, bool equippedItem) { RegisterFromOutside(itemSlotId, equippedItem); }
  // Opens the card.
  void OnBtnUpgrade();

  Ref<UIEquipUpgrade_Detail> _detail;

  FIELDS(UIPanel_ItemBench, _detail, _slot_boost_protect, protectionCountText, _text_percent, _percent_wrapper)

 private:
  void MakeSlots() override;
  void OnItemBtn(EItemButtonType button, const SlotPointer& slot) override;
  void OnItemBtn_RegistProtect(const SlotPointer& slot);
  void Regist(const SlotPointer& slot) override;
  void Unregist(const SlotPointer& slot) override;
  void ClearBench() override;
  void FollowSwap(BagSwap swap) override;
  std::optional<int32_t> RefusalOf(const Slot& slot) const override;
  bool IsHelper(const Slot& slot) const override;
  void Redraw() override;

  Ref<UIItemSlot> _slot_boost_protect;
  Ref<Text> protectionCountText, _text_percent;
  Ref<SceneObject> _percent_wrapper;
  int32_t _protect_inven_id = -1;
};
