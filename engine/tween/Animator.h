#pragma once
#include "engine/core/Component.h"

namespace engine {

// Named switches for the movements on its object and below. A TweenPlayer whose `flag` names one goes to its end when
// that is set, and back when it is cleared:
//
//   <Node with="Animator ScaleTween" flag="press" from="1, 1, 1" to="0.9, 0.9, 1" seconds="0.08"/>
class Animator final : public Component {
 public:
  void SetBool(std::string_view flag, bool on);
  bool GetBool(std::string_view flag) const { return _set.contains(flag); }

 private:
  std::set<std::string, std::less<>> _set;
};

}  // namespace engine
