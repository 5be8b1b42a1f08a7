#pragma once
#include "engine/core/Engine.h"

namespace engine {
class BoxCollider;
}

namespace Utils {

// The roll of the dice in fights and drops, in steps of a millionth. 1 is always.
bool IsSuccessInChance(float chance);
// `chance` out of `total`.
bool IsSuccessInChance(float chance, float total);

template <class T>
void Shuffle(std::vector<T>& list) {
  engine::Engine::Current().shuffle_random.Shuffle(list);
}

// The collider's box in its object's units, of an object of that scale. None gives the empty box at (0, 0).
engine::Rect GetBox(const engine::BoxCollider* collider, engine::Vec2 scale);
// Such a box where the object stands; its turn and scale play no part.
engine::Rect GetWorldBox(const engine::SceneObject& trans, const engine::Rect& box_local);

// Whether a list of devices names this one. A comma, a semicolon or the end of a line separates two.
bool NamesThisDevice(std::string_view devices);
// Whether this device may play while the servers are under maintenance.
bool IsInternalTester();

}  // namespace Utils
