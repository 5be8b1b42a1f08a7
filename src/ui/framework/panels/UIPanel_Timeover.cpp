#include "ui/framework/UIPanel_Base.h"

namespace {

// The banner that says that a stage's time has run out.
class UIPanel_Timeover final : public UIPanel_Base {
 public:
  void Show() override {
    UIPanel_Base::Show();
    CallLater("hide", 3, [this] { Hide(); });
  }
};
REGISTER_COMPONENT(UIPanel_Timeover);

}  // namespace
