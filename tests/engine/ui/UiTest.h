#pragma once
#include "engine/core/Engine.h"
#include "engine/core/Log.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/LayoutFiles.h"
#include "engine/ui/Text.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiDriver.h"

using namespace engine;

// An engine with a canvas of 720 x 1280, filled from XML.
struct UiTest : testing::Test {
  Engine engine;
  UiDriver player{engine};
  SceneObject* root = nullptr;

  // The elements stand side by side on the canvas.
  void Show(const std::string& xml) {
    layouts.push_back(engine.Get<LayoutFiles>().Read("<Canvas>" + xml + "</Canvas>", "test"));
    root = &Instantiate(layouts.back().root());
    engine.Advance(0.01);
  }
  template <class T>
  T& Get(std::string_view name) {
    const SceneObject* found = root->FindDeep(name);
    return *Ref<T>(found ? found->GetComponent<T>() : nullptr);  // throws if there is none
  }
  RectTransform& Rect(std::string_view name) { return Get<RectTransform>(name); }
  // From the lower left corner of the screen.
  engine::Rect Box(std::string_view name) { return Rect(name).ScreenRect(); }

  std::vector<Template> layouts;
};

// Test programs print what differs.
namespace engine {
inline void PrintTo(const Vec2& v, std::ostream* out) { *out << "(" << v.x << ", " << v.y << ")"; }
inline void PrintTo(const Rect& r, std::ostream* out) {
  *out << "(" << r.x << ", " << r.y << " " << r.width << " x " << r.height << ")";
}
}  // namespace engine
