/*
 * Fills the small cells for materials and the button that offers soul stones. Both material cells
 * wrap a UIItemSlot and write what Inventory holds against what is needed; the first keeps the
 * need and can be counted again, the second writes it once per Init. The button works out its
 * amount on every frame.
 */
#include "ui/items/cells/MaterialCells.h"

#include "core/time/TimeUtils.h"
#include "data/PlayedHero.h"
#include "game/items/inventory/Inventory.h"
#include "records/Player.h"
#include "records/Shop.h"
#include "ui/items/ItemScreens.h"

REGISTER_COMPONENT(UIMaterialItem);
REGISTER_COMPONENT(UIItem_MaterialProduct);
REGISTER_COMPONENT(UIRewardItem);
OPERATIONS(UIRewardItem, OnClick);

void UIMaterialItem::Init(std::shared_ptr<ItemInfo> item, int32_t needCount, std::function<void()> hideAction) {
  const auto slot = std::make_shared<Slot_Reward>();
  slot->_itemInfo = std::move(item);
  // UIItemSlot draws a count of 0 as an empty cell, and writes no number for 1.
  slot->_item_count = 1;
  _needCount = needCount;
  _cell->Init(slot, {.type = SlotType::MaterialIndex, .onClickAction = std::move(hideAction)});
  CompareInvenWithNeedCount();
}

void UIMaterialItem::CompareInvenWithNeedCount() {
  const int32_t held = Inventory::Instance().GetItemCountInInventory(_cell->pSlot()->ItemKey());
  // Holding 3 of 5 gives a red 3/5; 5 of 5 is already green.
  _count->SetText(
      engine::Format("<color={2}>{0}/{1}</color>", held, _needCount, held >= _needCount ? "#34cd58" : "#d23b2c"));
}

void UIItem_MaterialProduct::Init(int32_t itemKey, int32_t needCount) {
  _cell->Init(ItemScreens::MakePreviewSlot(itemKey), {.type = SlotType::MaterialIndex});
  _count->SetText(engine::Format("{0}/{1}", Inventory::Instance().GetItemCountInInventory(itemKey), needCount));
}

void UIRewardItem::OnFrame() {
  constexpr int32_t kDoublingProduct = 40;
  const bool is_doubled = std::ranges::any_of(TheHero().cashitem_buy_log, [](const auto& bought) {
    return bought->item_id == kDoublingProduct && bought->item_count > 0;
  });
  const int32_t soul = is_doubled ? 20 : 10;
  // The label is written only when the amount changes. As `_soul` starts at 10, the layout's own
  // text stays until the first change.
  if (std::exchange(_soul, soul) != soul && _textSoul) _textSoul->SetText(std::to_string(soul));
}

void UIRewardItem::ShowRemainTime(bool is_ready, int32_t seconds, int32_t view_count) {
  constexpr int32_t kViewsADay = 5;
  _remain_time_wrapper->SetActive(!is_ready || seconds > 0);
  // The daily limit outranks the time: after 5 views, 30 seconds left still give text 1943.
  _remain_time_text->SetText(view_count >= kViewsADay ? TableManager::GetString(1943 /* No more today */)
                             : seconds > 0            ? Utils::GetRemainTimeString(int64_t{seconds})
                                                      : TableManager::GetString(897 /* No film to show */));
}

void UIRewardItem::OnClick() {
  PlayButtonSound();
  // Taken out before it runs, so a second tap finds nothing and the action may set a new one.
  if (const auto click = std::exchange(eventClick, nullptr)) click();
}
