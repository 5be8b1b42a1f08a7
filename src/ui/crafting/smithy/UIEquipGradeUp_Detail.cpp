/*
 * Runs the card for grading a piece up: Show keeps the twin and the closing action, the button
 * checks the means, and CoGradeUp sends both pieces with the scrolls and waits for the answer.
 */
#include "ui/crafting/smithy/UIEquipGradeUp_Detail.h"

#include "ui/crafting/bench/Crafting.h"

using namespace Crafting;

REGISTER_COMPONENT(UIEquipGradeUp_Detail);
OPERATIONS(UIEquipGradeUp_Detail, OnBtnGradeUp);

void UIEquipGradeUp_Detail::Show(int32_t inven_id, int32_t equip_id, SlotPointer sacrifice,
                                 std::function<void()> on_close) {
  sacrifice_slot = std::move(sacrifice);
  callback = std::move(on_close);
  Open(inven_id, equip_id);
}

std::string UIEquipGradeUp_Detail::DescribeStep() {
  const int32_t grade = GradeOfLevel(_equipInfo->_reinforce).grade;
  ShowChance("100%", 100);
  return Format("{0} > {1}", grade, grade + 1);
}

void UIEquipGradeUp_Detail::OnBtnGradeUp() {
  PlayButtonSound();
  // Gold is asked for where `_merge` is 1. For other steps the scrolls alone are counted, though a
  // missing price still refuses.
  if (!_isWorking && !RefuseWithoutMeans(_reinforceTableInfo->_merge == 1)) StartRoutine(CoGradeUp());
}

Task<> UIEquipGradeUp_Detail::CoGradeUp() {
  const auto prevSelectEquip = KeepPiece();
  const Job<int32_t> answer;
  Inventory::Instance().RequestPacket_ReinforceItemGradeUp(_slot, sacrifice_slot, _needReinforceScroll->item_id,
                                                           _needReinforceScroll->count, Finisher(answer));
  const int32_t result = co_await CoWork(answer);
  // The popup's end closes the card, and that runs the callback given to Show.
  if (result == 1) _popupSuccess->Show(_slot, Bind(this, [this] { OnBtnClose(false); }), *prevSelectEquip);
}
