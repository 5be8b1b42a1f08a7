#pragma once
#include "engine/tween/Tween.h"

namespace engine {
class SkeletonRenderer;
}

// How heroes and pets get from one room to another. All of it counts real time, since the game stands still meanwhile.
namespace Passage {

using Figure = engine::Ref<engine::SkeletonRenderer>;
// Is told how far something has come, from 0 to 1.
using Progress = std::function<void(float part)>;

// Calls `step` in each frame for so long, and last with 1.
engine::Task<> Over(engine::Unowned, float seconds, Progress step);
// Turns the figure into a shadow that fades, calls `travel` while it is gone, and lets it come back.
engine::Task<> ThroughTheDark(engine::Unowned, Figure figure, Progress travel);
// Gives it its colours back: for whoever is stopped on the way.
void Light(engine::SkeletonRenderer* figure);

}  // namespace Passage

// Lets a hero or a pet be swallowed by the exit portal, and takes that back.
class PortalPull {
 public:
  void Begin(engine::SceneObject& figure);
  void Undo(engine::SceneObject& figure);

 private:
  engine::Tween _shrink, _lift;
  float _floor_y = 0;
};
