#pragma once
#include "ui/framework/Widgets.h"

// Keeps a text telling how long a pet is still rented: green while it is, red once its time is over.
class RentalClock {
 public:
  // Makes the next Update write the text, whatever it said.
  void Reset() { _remainTime = std::numeric_limits<int32_t>::max(); }
  void Update(Text& text, int32_t petKey);
  bool IsOver() const { return _remainTime < 1; }

 private:
  int32_t _remainTime = std::numeric_limits<int32_t>::max();  // seconds, as last seen
};
