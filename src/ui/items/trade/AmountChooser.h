#pragma once
#include "ui/framework/Widgets.h"

// A number between 1 and a bound, and the buttons that change it. Layouts have it as the widget <AmountSteps>.
class AmountChooser final : public Component {
 public:
  // Begins at 1, or at 0 where there is nothing to choose from.
  void Begin(int32_t most);
  int32_t Amount() const { return _amount; }
  int32_t Most() const { return _most; }
  void Set(int64_t amount);
  // Past an end they stop there, or with `isRolling` go on from the other end.
  void IncreaseAmount(int32_t step, bool isRolling);
  void DecraseAmount(int32_t step, bool isRolling);

  // For buttons: single steps go round, larger ones stop. With `_goes_round="false"` all stop.
  void OnClick_Step(int32_t step);

  std::function<void()> changed;
  FIELDS(Component, _item_amount, _goes_round)

 private:
  Ref<Text> _item_amount;  // none where the owner writes the number itself
  bool _goes_round = true;
  int32_t _amount = 1, _most = 1;
};
