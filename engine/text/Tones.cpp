/*
 * Keeps one table for the whole program, keyed by packed colour at full alpha; a colour without an
 * entry passes unchanged.
 */
#include "engine/text/Tones.h"

namespace engine::tones {

static std::map<uint32_t, Color>& All() {
  static std::map<uint32_t, Color> tones;
  return tones;
}

void Define(Color asked, Color shown) { All()[asked.WithAlpha(1).Packed()] = shown; }

Color Shown(Color asked) {
  const auto tone = All().find(asked.WithAlpha(1).Packed());
  return tone == All().end() ? asked : tone->second.WithAlpha(asked.a);
}

}  // namespace engine::tones
