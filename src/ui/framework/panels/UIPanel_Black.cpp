#include "ui/framework/UIPanel_Base.h"

namespace {

// A black cover over the world, which comes and goes at once.
class UIPanel_Black final : public UIPanel_Base {
 public:
  UIPanel_Black() { pTweenFade(false); }
};
REGISTER_COMPONENT(UIPanel_Black);

}  // namespace
