#pragma once
#include "engine/core/Geometry.h"
#include "engine/value/Numbers.h"

namespace engine {

// The value at a part of the way from one to another, which may also lie beyond both.
inline float Mix(float from, float to, float part) { return from + (to - from) * part; }
inline double Mix(double from, double to, float part) { return from + (to - from) * part; }
inline int64_t Mix(int64_t from, int64_t to, float part) {
  return ToInt64(std::round(Mix(static_cast<double>(from), static_cast<double>(to), part)));
}
inline int32_t Mix(int32_t from, int32_t to, float part) {
  return ToInt32(std::round(Mix(static_cast<double>(from), static_cast<double>(to), part)));
}
inline Vec2 Mix(Vec2 from, Vec2 to, float part) { return from + (to - from) * part; }
inline Vec3 Mix(Vec3 from, Vec3 to, float part) { return from + (to - from) * part; }
inline Color Mix(Color from, Color to, float part) {
  return {Mix(from.r, to.r, part), Mix(from.g, to.g, part), Mix(from.b, to.b, part), Mix(from.a, to.a, part)};
}

}  // namespace engine
