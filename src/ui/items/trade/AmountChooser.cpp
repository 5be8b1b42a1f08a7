/*
 * Keeps a chosen amount within its bound. Begin and all steps go through Set, which clamps, writes
 * the text and tells the owner.
 */
#include "ui/items/trade/AmountChooser.h"

#include "engine/value/TextFormat.h"
#include "ui/framework/UISound.h"

REGISTER_COMPONENT(AmountChooser);
OPERATIONS(AmountChooser, OnClick_Step);

void AmountChooser::Begin(int32_t most) {
  _most = std::max(most, 0);
  Set(1);
}

void AmountChooser::Set(int64_t amount) {
  // The lower end is 1, or 0 when the bound is 0, which keeps the clamp's range valid.
  _amount = static_cast<int32_t>(std::clamp<int64_t>(amount, std::min(1, _most), _most));
  if (_item_amount) _item_amount->SetText(engine::Format("<color=#00cc00><size=50>{0}</size></color> / {1}", _amount, _most));
  if (changed) changed();
}

void AmountChooser::IncreaseAmount(int32_t step, bool isRolling) {
  const int64_t wanted = int64_t{_amount} + step;
  // With a bound of 5, one step up from 5 rolls to 1, while a step of 10 without rolling stops at
  // 5.
  Set(isRolling && wanted > _most ? 1 : wanted);
}

void AmountChooser::DecraseAmount(int32_t step, bool isRolling) {
  const int64_t wanted = int64_t{_amount} - step;
  Set(isRolling && wanted < 1 ? _most : wanted);
}

void AmountChooser::OnClick_Step(int32_t step) {
  PlayButtonSound();
  step > 0 ? IncreaseAmount(step, _goes_round && step == 1) : DecraseAmount(-step, _goes_round && step == -1);
}
