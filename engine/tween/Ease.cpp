/*
 * Maps a part of the time to a part of the way. A table holds one In curve for each family, and
 * EaseAt derives Out and InOut from it, so the table's order must match the enum's groups of
 * three.
 */
#include "engine/tween/Ease.h"

#include <numbers>

namespace engine {
namespace {

// Each family by its In curve; the others are that curve turned round, or put together from both halves.
// `half` says that it is for an InOut, where some swing less.
using Curve = float (*)(float t, bool half);

float Bounce(float t, bool) {
  // The arcs are written for the Out side, so time and result are both turned round.
  const float u = 1 - t;
  constexpr float k = 7.5625f;
  const auto arc = [u](float middle, float top) { return k * (u - middle) * (u - middle) + top; };
  if (u < 1 / 2.75f) return 1 - k * u * u;
  if (u < 2 / 2.75f) return 1 - arc(1.5f / 2.75f, 0.75f);
  if (u < 2.5f / 2.75f) return 1 - arc(2.25f / 2.75f, 0.9375f);
  return 1 - arc(2.625f / 2.75f, 0.984375f);
}

constexpr struct {
  const char* name;
  Curve in;
} kFamilies[] = {
    {"Sine", [](float t, bool) { return 1 - std::cos(t * std::numbers::pi_v<float> / 2); }},
    {"Quad", [](float t, bool) { return t * t; }},
    {"Cubic", [](float t, bool) { return t * t * t; }},
    {"Quart", [](float t, bool) { return t * t * t * t; }},
    {"Quint", [](float t, bool) { return t * t * t * t * t; }},
    {"Expo", [](float t, bool) { return t <= 0 ? 0 : std::exp2(10 * (t - 1)); }},
    {"Circ", [](float t, bool) { return 1 - std::sqrt(std::max(1 - t * t, 0.0f)); }},
    {"Elastic",
     [](float t, bool half) {
       const float period = half ? 0.45f : 0.3f;
       // Without the test for 0 the curve would start slightly off, as exp2(-10) isn't zero.
       return t <= 0 ? 0 : std::exp2(10 * (t - 1)) * std::cos((1 - t) * 2 * std::numbers::pi_v<float> / period);
     }},
    {"Back",
     [](float t, bool half) {
       const float beyond = half ? 1.70158f * 1.525f : 1.70158f;
       // Negative until t is about 0.63, which is the swing backwards.
       return t * t * ((beyond + 1) * t - beyond);
     }},
    {"Bounce", Bounce},
    {"Flash", [](float t, bool) { return t * (0.5f - 0.5f * std::cos(t * 7 * std::numbers::pi_v<float>)); }},
};

}  // namespace

float EaseAt(Ease ease, float part) {
  if (ease == Ease::Linear) return part;
  uint32_t index = static_cast<uint32_t>(ease) - static_cast<uint32_t>(Ease::InSine);
  // Numbers below InSine wrap round to huge ones, so this one test catches both ends.
  if (index >= std::size(kFamilies) * 3)
    index = static_cast<uint32_t>(Ease::OutQuad) - static_cast<uint32_t>(Ease::InSine);
  // InCubic is 8, so its index is 6: family 2, side 0.
  const Curve in = kFamilies[index / 3].in;
  switch (index % 3) {
    case 0: return in(part, false);
    case 1: return 1 - in(1 - part, false);
    // InOutQuad at 0.75 takes the In curve at 0.5, which is 0.25, and gives 1 - 0.125 = 0.875.
    default: return part < 0.5f ? in(part * 2, true) / 2 : 1 - in(2 - part * 2, true) / 2;
  }
}

bool FromText(std::string_view text, Ease& ease) {
  if (text == "Linear") return ease = Ease::Linear, true;
  for (size_t i = 0; i < std::size(kFamilies) * 3; ++i) {
    static constexpr const char* kSides[] = {"In", "Out", "InOut"};
    if (text != std::string(kSides[i % 3]) + kFamilies[i / 3].name) continue;
    ease = static_cast<Ease>(static_cast<size_t>(Ease::InSine) + i);
    return true;
  }
  return false;
}

}  // namespace engine
