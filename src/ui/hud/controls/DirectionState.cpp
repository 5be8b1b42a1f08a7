/*
 * Reports changes of direction input by comparing the present state with a remembered one. The
 * memory moves on only with saveLast; without it, the same change is reported again on the next
 * call.
 */
#include "ui/hud/controls/DirectionState.h"

#include "engine/core/Engine.h"
#include "engine/window/Input.h"

bool DirectionKeyState::IsChanged(bool saveLast) {
  using engine::Key;
  const auto& input = engine::Engine::Current().Get<engine::Input>();
  const DirectionKeyState now{input.IsHeld(Key::Left), input.IsHeld(Key::Right), input.IsHeld(Key::Up),
                              input.IsHeld(Key::Down)};
  if (now == *this) return false;
  if (saveLast) *this = now;
  return true;
}

bool DirectionButtonState::IsChanged(bool saveLast) {
  if (left == prev_left && right == prev_right) return false;
  if (saveLast) prev_left = left, prev_right = right;
  return true;
}
