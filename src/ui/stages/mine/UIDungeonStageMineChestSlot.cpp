/*
 * Draws one chest place of the mine and turns a tap on it into the callback that fits the chest's
 * state. The state isn't stored: StateOf works it out from the record each time, for drawing, for
 * taps and for the page. The record is shared with the page, which counts its time down and calls
 * Init again to redraw.
 */
#include "ui/stages/mine/UIDungeonStageMineChestSlot.h"

#include "core/time/TimeUtils.h"
#include "data/lookups/Mine.h"
#include "data/tables/TableManager.h"
#include "game/items/ItemTool.h"
#include "records/Mine.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UISound.h"

REGISTER_COMPONENT(UIDungeonStageMineChestSlot);
OPERATIONS(UIDungeonStageMineChestSlot, OnClick_Item);

// The order matters: `remains` says something about the state only once the chest is unlocked, so
// a locked chest stays Locked whatever time it carries.
EMineChestState StateOf(const DBGame_tb_player_mine_chest* chest) {
  if (!chest) return EMineChestState::Empty;
  if (!chest->unlocked) return EMineChestState::Locked;
  return chest->remains > 0 ? EMineChestState::Unlocking : EMineChestState::Claimable;
}

void UIDungeonStageMineChestSlot::Init(std::shared_ptr<DBGame_tb_player_mine_chest> chest, bool is_one_unlocking) {
  _chest = std::move(chest);
  const EMineChestState state = StateOf(_chest.get());
  // The looks must stand in the order of EMineChestState: for Unlocking, whose value is 2,
  // _looks[2] is switched on and the others off.
  for (size_t i = 0; i < _looks.size(); ++i) _looks[i]->SetActive(i == static_cast<size_t>(state));
  _image_chest->object().SetActive(_chest != nullptr);
  if (!_chest) return;

  ItemTool::SetItemIcon(nullptr, _image_chest.get(), _chest->chest_id);
  _text_boxname->SetText(TableManager::GetItemName(_chest->chest_id));
  _text_tap_to_unlock->SetActive(!is_one_unlocking);
  _text_locked->SetActive(is_one_unlocking);
  _text_require_time->SetText(TimeUtils::GetRemainTimeString_6(_chest->remains));
  _text_remain_time->SetText(TimeUtils::GetRemainTimeString_8(_chest->remains));
  _text_need_soul_for_open_now->SetText(std::to_string(PicksToOpen(*_chest)));
  // The exchange marks the chest as announced while testing whether it was, so the redraw each
  // second doesn't repeat the arrival. It is reached only for a locked chest; in other states the
  // mark stays as it is.
  if (state == EMineChestState::Locked && !std::exchange(_chest->take_effect, true)) ShowArrival();
}

void UIDungeonStageMineChestSlot::OnClick_Item() {
  PlayButtonSound();
  switch (StateOf(_chest.get())) {
    case EMineChestState::Empty: return;
    case EMineChestState::Locked: return _eventclick_unlock(*this);
    case EMineChestState::Unlocking: return _eventclick_claim_bypass(*this);
    case EMineChestState::Claimable: return _eventclick_claim(*this);
  }
}

void UIDungeonStageMineChestSlot::ShowArrival() {
  Tell(358 /* You received {0}. */, TableManager::GetItemName(_chest->chest_id));
  LocalMoveYTo(*_wrapper_slot, 0, 1.5f).From(-100).With(Ease::OutBack).RealTime();
  ScaleTo(*_wrapper_slot, 1.0f, 1.5f).From(0).With(Ease::OutBack).RealTime();
  // The labels wait 1.5 seconds, which is how long the place takes to rise and grow, and only then
  // appear.
  for (const Text* label : _looks[static_cast<size_t>(EMineChestState::Locked)]->GetComponentsInChildren<Text>())
    ScaleTo(label->object(), 1.0f, 1).From(0).Delay(1.5f).With(Ease::OutBack).RealTime();
}
