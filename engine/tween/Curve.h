#pragma once
#include "engine/core/SceneObject.h"
#include "engine/tween/Tween.h"

namespace engine {

// Finds the point on a smooth curve through all of `points`: the first at 0, the last at 1, the others evenly between.
Vec3 PointOnCurve(std::span<const Vec3> points, float part);

// Moves an object in the world, from where it is now along such a curve through `way`.
Tween MoveAlong(SceneObject& object, std::vector<Vec3> way, float seconds);

}  // namespace engine
