/*
 * Draws start in Next, which gives 64 bits from a stepped and mixed state, or from the script
 * while there is one; the other methods scale them into their range.
 */
#include "engine/core/Random.h"

namespace engine {

void Random::Seed(uint64_t seed) {
  _state = seed;
  _script.clear();
}

uint64_t Random::Next() {
  if (!_script.empty()) {
    const double part = _script.front();
    if (_script.size() > 1) _script.erase(_script.begin());
    // Part 0.5 gives 2^63; part 1 would give 2^64, which does not fit.
    return part < 1 ? static_cast<uint64_t>(std::ldexp(part, 64)) : UINT64_MAX;
  }
  uint64_t z = (_state += 0x9E3779B97F4A7C15u);
  z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9u;
  z = (z ^ (z >> 27)) * 0x94D049BB133111EBu;
  return z ^ (z >> 31);
}

uint64_t Random::Below(uint64_t bound) {
  // The high half of the product: a draw of 2^63 with bound 6 gives 3, and the result stays below
  // the bound.
  return static_cast<uint64_t>((static_cast<unsigned __int128>(Next()) * bound) >> 64);
}

int32_t Random::Range(int32_t low, int32_t high) {
  if (low == high) return low;
  if (low > high) std::swap(low, high);
  return static_cast<int32_t>(low + static_cast<int64_t>(Below(static_cast<uint64_t>(int64_t{high} - low))));
}

int32_t Random::RangeInclusive(int32_t low, int32_t high) {
  if (low > high) std::swap(low, high);
  return static_cast<int32_t>(low + static_cast<int64_t>(Below(static_cast<uint64_t>(int64_t{high} - low + 1))));
}

float Random::Range(float low, float high) {
  // 24 bits over their largest value, so that 1 can be reached.
  const double part = static_cast<double>(Next() >> 40) / 0xFFFFFF;
  return static_cast<float>(low + (static_cast<double>(high) - low) * part);
}

}  // namespace engine
