/*
 * Computes points on a spline and lets a tween move an object along it.
 */
#include "engine/tween/Curve.h"

namespace engine {

// A Catmull-Rom spline whose ends are doubled.
Vec3 PointOnCurve(std::span<const Vec3> points, float part) {
  if (points.empty()) return {};
  const ptrdiff_t last = std::ssize(points) - 1;
  const float place = std::clamp(part, 0.0f, 1.0f) * static_cast<float>(last);
  const auto index = static_cast<ptrdiff_t>(place);
  // Clamping doubles the ends. Of four points, part 0.5 gives place 1.5, halfway between the
  // second and third.
  const auto at = [&](ptrdiff_t step) { return points[static_cast<size_t>(std::clamp<ptrdiff_t>(index + step, 0, last))]; };
  const Vec3 a = at(-1), b = at(0), c = at(1), d = at(2);
  const float t = place - static_cast<float>(index);
  return b + ((c - a) + (a * 2 - b * 5 + c * 4 - d + ((b - c) * 3 + d - a) * t) * t) * (t / 2);
}

Tween MoveAlong(SceneObject& object, std::vector<Vec3> way, float seconds) {
  // The start is read when the tween is made, not when it begins.
  way.insert(way.begin(), object.Position());
  return TweenValue<float>(&object, 0, 1, seconds,
                           [&object, way = std::move(way)](float part) { object.SetPosition(PointOnCurve(way, part)); });
}

}  // namespace engine
