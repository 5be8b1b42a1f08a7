#include <filesystem>

#include "tests/ui/framework/PanelTest.h"

namespace {

// Every panel can be made from its layout, and has all widgets that its class works with.
TEST(PanelLayouts, HaveNoMistakes) {
  Engine engine;
  UIManager& ui = engine.Create("UI").AddComponent<UIManager>();
  LogCapture log;
  for (const auto& file : std::filesystem::recursive_directory_iterator("content/ui/panels")) {
    if (file.is_directory()) continue;
    SceneObject* made = engine.Get<LayoutFiles>().Make(std::string(file.path().stem()), &ui.object());
    EXPECT_TRUE(made && made->GetComponent<UIPanel_Base>()) << file.path();
  }
  for (const std::string& line : log.Lines()) ADD_FAILURE() << line;
}

}  // namespace
