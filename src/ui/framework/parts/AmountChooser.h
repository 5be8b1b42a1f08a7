#pragma once
#include "ui/framework/Widgets.h"

// A count within its bounds, with the buttons and the field that change it: whoever asks "how many?" does it by this.
// Its widgets stand in widgets/amount.xml.
class AmountChooser : public Component {
 public:
  // Begins at the least count, or at 0 where there is nothing to choose from.
  void Begin(int32_t most);
  // Moves the upper bound, and keeps the choice within it.
  void Limit(int32_t most);
  void Set(int64_t amount);
  int32_t Amount() const { return _points; }
  int32_t Most() const { return _max; }

  // For buttons: single steps go round, larger ones stop at the bounds. With `_goes_round="false"` all stop.
  void OnClick_Step(int32_t step);
  // For the field: takes what was typed, with or without separators. What is no number counts as 0.
  void OnSubmitPoints();

  std::function<void()> changed;  // after Begin, Set and the player's changes
  std::string wording = "<color=#00cc00><size=50>{0}</size></color> / {1}";  // of the label: count and bound
  FIELDS(Component, _item_amount, _input_point, _goes_round, _is_silent)

 protected:
  Ref<Text> _item_amount;  // a layout may have the label, the field, or neither
  Ref<TextInput> _input_point;
  int32_t _least = 1, _points = 1, _max = 1;
  bool _goes_round = true;

 private:
  void Choose(int64_t amount);

  bool _is_silent = false;
};
