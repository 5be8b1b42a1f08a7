#include "engine/ui/Ui.h"
#include "ui/framework/Widgets.h"

// Shows the whole of its canvas, whatever shape the screen had when it was made.
class CanvsResolution final : public Component {
 public:
  void OnCreated() override {
    const Vec2 screen = engine().Get<engine::Ui>().ScreenSize();
    if (auto* canvas = GetComponent<Canvas>()) canvas->SetScaleFactor(std::min(screen.x / 720, screen.y / 1280));
  }
};
REGISTER_COMPONENT(CanvsResolution);
