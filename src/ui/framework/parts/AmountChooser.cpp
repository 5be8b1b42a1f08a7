/*
 * Keeps a count within its bounds; buttons, field and callers all end in Choose, which clamps it
 * and refreshes the widgets.
 */
#include "ui/framework/parts/AmountChooser.h"

#include "core/ScriptExtensions.h"
#include "engine/value/TextFormat.h"
#include "engine/value/Unicode.h"
#include "ui/framework/UISound.h"

REGISTER_COMPONENT(AmountChooser);
OPERATIONS(AmountChooser, OnClick_Step, OnSubmitPoints);

void AmountChooser::Choose(int64_t amount) {
  // When `_max` is below `_least` the lower bound sinks with it, as std::clamp needs ordered
  // bounds; a `_max` of 0 gives 0.
  _points = static_cast<int32_t>(std::clamp<int64_t>(amount, std::min(_least, _max), _max));
  if (_item_amount) _item_amount->SetText(engine::Format(wording, _points, _max));
  if (_input_point) _input_point->SetTextSilently(engine::Format("{0:N0}", _points));
}

void AmountChooser::Begin(int32_t most) {
  Limit(most);
  Set(_least);
}

void AmountChooser::Limit(int32_t most) {
  _max = std::max(most, 0);
  Choose(_points);
}

void AmountChooser::Set(int64_t amount) {
  Choose(amount);
  if (changed) changed();
}

void AmountChooser::OnClick_Step(int32_t step) {
  if (!_is_silent) PlayButtonSound();
  // Added in 64 bits, so a large step cannot overflow before it is clamped.
  const int64_t wanted = int64_t{_points} + step;
  const bool is_rolling = _goes_round && (step == 1 || step == -1);
  // Between 1 and 10, a step of 1 from 10 goes to 1, but a step of 10 from 5 stops at 10.
  Set(is_rolling && wanted > _max ? _least : is_rolling && wanted < _least ? _max : wanted);
}

void AmountChooser::OnSubmitPoints() {
  std::string text = _input_point->GetText();
  std::erase_if(text, [](char letter) { return letter == '.' || letter == ','; });
  // An empty field keeps the count, and Set writes it back into the field.
  Set(text.empty() ? _points : ScriptExtensions::AsInt(engine::Trim(text)));
}
