/*
 * Keeps the scene's own ambient light and works out the shown light from it, so repeated changes
 * do not add up.
 */
#include "app/scenes/Brightness.h"

#include "core/GameOption.h"
#include "engine/graphics/Screen.h"

namespace {

struct SceneLight {
  engine::Color own;
};

engine::Color& Ambient() { return engine::Engine::Current().Get<engine::Screen>().ambient; }

}  // namespace

void Brightness::Show(float brightness) {
  const engine::Color own = engine::Engine::Current().Get<SceneLight>().own;
  // Below 0.3 it scales, above it adds: light 0.4 becomes 0.2 at brightness 0.15 and 0.6 at 0.5.
  const auto tone = [brightness](float light) {
    return brightness < kUsual ? light * brightness / kUsual : light + brightness - kUsual;
  };
  Ambient() = {tone(own.r), tone(own.g), tone(own.b), 1};
}

void Brightness::Begin() {
  // Must be saved before Show overwrites it.
  engine::Engine::Current().Get<SceneLight>().own = Ambient();
  Show(GameOption::Instance()._ambientLight);
}

void Brightness::End() { Ambient() = {}; }
