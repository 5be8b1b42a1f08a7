#include "engine/ui/Ui.h"
#include "ui/framework/Widgets.h"

namespace {

// Shows the whole of its canvas, whatever shape the screen has.
class CanvsResolution final : public Component {
 public:
  void OnCreated() override { Fit(); }
  void OnFrame() override { Fit(); }

 private:
  void Fit() {
    const Vec2 screen = engine().Get<engine::Ui>().ScreenSize();
    const float factor = std::min(screen.x / 720, screen.y / 1280);
    auto* canvas = GetComponent<Canvas>();
    if (canvas && canvas->ScaleFactor() != factor) canvas->SetScaleFactor(factor);
  }
};
REGISTER_COMPONENT(CanvsResolution);

}  // namespace
