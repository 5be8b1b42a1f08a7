#pragma once

// The arrow keys, as they were last seen.
struct DirectionKeyState {
  bool left = false, right = false, up = false, down = false;

  // Whether the keys are held otherwise now; if asked, it then takes note.
  bool IsChanged(bool saveLast);
  bool IsConflict() const { return (left && right) || (up && down); }
  bool operator==(const DirectionKeyState&) const = default;
};

// The two move buttons, as they are and as they were last seen.
struct DirectionButtonState {
  bool left = false, right = false, prev_left = false, prev_right = false;

  bool IsChanged(bool saveLast);
  bool IsConflict() const { return left && right; }
};
