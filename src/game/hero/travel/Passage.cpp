/*
 * Plays timed steps frame by frame as coroutines, and tweens a figure into the portal and back.
 */
#include "game/hero/travel/Passage.h"

#include "data/GlobalDefines.h"
#include "engine/core/Engine.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "engine/tween/Moves.h"

using namespace engine;

// Half a second at 0.2 a frame gives the steps 0, 0.4, 0.8 and then 1. If there is no time to
// spend, only the last step runs and nothing is divided by zero.
Task<> Passage::Over(Unowned, float seconds, Progress step) {
  for (float elapsed = 0; elapsed < seconds; elapsed += Engine::Current().clock.real_frame_time) {
    step(elapsed / seconds);
    co_await NextFrame();
  }
  step(1);
}

Task<> Passage::ThroughTheDark(Unowned, Figure figure, Progress travel) {
  constexpr float kFade = GlobalDefines::_doorTime / 4, kTravel = GlobalDefines::_doorTime / 2;
  const Progress fade_in = [figure](float part) {
    if (figure) figure->skeleton().color = {0, 0, 0, part};
  };
  const Progress fade_out = [&](float part) { fade_in(1 - part); };
  co_await Over({}, kFade, fade_out);
  co_await Over({}, kTravel, travel);
  co_await Over({}, kFade, fade_in);
  // The fade ends in opaque black, so the colours still have to be reset.
  Light(figure.get());
}

void Passage::Light(SkeletonRenderer* figure) {
  if (figure) figure->skeleton().color = {};
}

void PortalPull::Begin(SceneObject& figure) {
  _floor_y = figure.LocalPosition().y;
  _shrink = ScaleTo(figure, 0.0f, 0.5f).With(Ease::InElastic);
  _lift = LocalMoveYTo(figure, 0.05f, 1).With(Ease::InElastic);
}

void PortalPull::Undo(SceneObject& figure) {
  // Both tweens have to stop first, or they could go on changing what is reset here.
  _shrink.Kill();
  _lift.Kill();
  const Vec3 place = figure.LocalPosition();
  figure.SetLocalPosition({place.x, _floor_y, place.z});
  figure.SetLocalScale({1, 1, 1});
}
