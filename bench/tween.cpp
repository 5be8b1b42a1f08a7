/*
 * Compares what the engine spends on a frame full of looping tweens with a plain loop that eases
 * and sets the same objects' positions.
 */
#include "bench/Figure.h"
#include "engine/core/Engine.h"
#include "engine/tween/Moves.h"

using namespace engine;

FIGURE("a frame of 2,000 running tweens, against moving 2,000 objects by hand", 5) {
  Engine engine;
  std::vector<SceneObject*> objects;
  for (int i = 0; i < 2000; ++i) objects.push_back(&engine.Create("icon"));
  for (SceneObject* object : objects) LocalMoveTo(*object, {7, 5}, 1).Loops(Tween::kForever, true);
  float time = 0;
  return bench::Ratio([&] { engine.Advance(0.001); },
                      [&] {
                        // Stays below 1 by starting over: 0.9995 + 0.001 becomes 0.0005.
                        time = std::fmod(time + 0.001f, 1.0f);
                        for (SceneObject* object : objects)
                          object->SetLocalPosition(Mix(Vec3(), Vec3(7, 5), EaseAt(Ease::OutQuad, time)));
                      });
}
