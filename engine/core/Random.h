#pragma once

namespace engine {

// One stream of random numbers. The game, the shuffles and the engine's own effects each have theirs, so
// that drawing for one never moves another; a test seeds them all.
class Random {
 public:
  explicit Random(uint64_t seed = 0x9E3779B97F4A7C15u) { Seed(seed); }
  void Seed(uint64_t seed);
  // For tests: lets the next draws fall at these parts of their ranges, 0 to 1. The last one holds until it is seeded.
  void Script(std::vector<double> parts) { _script = std::move(parts); }

  // From `low` up to but without `high`. Equal bounds give `low`; reversed ones are swapped.
  int32_t Range(int32_t low, int32_t high);
  // Both ends included.
  int32_t RangeInclusive(int32_t low, int32_t high);
  // Both ends included.
  float Range(float low, float high);
  // 0 to 1, both ends included.
  float Unit() { return Range(0.0f, 1.0f); }

  template <class T>
  void Shuffle(std::vector<T>& items) {
    for (size_t i = items.size(); i > 1; --i) std::swap(items[i - 1], items[Below(i)]);
  }

  // From 0 up to but without `bound`, which is above 0.
  uint64_t Below(uint64_t bound);

 private:
  uint64_t Next();
  uint64_t _state;
  std::vector<double> _script;
};

}  // namespace engine
