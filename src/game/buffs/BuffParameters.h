#pragma once

// The numbers that a buff is made with, from a table row or written out: `{chance, seconds}`. What each place means is
// the buff's own affair; a hostile one has its chance at 0 and its duration at 1. Places that were not given read as 0.
class BuffParameters {
 public:
  static constexpr size_t kMost = 10;

  BuffParameters() = default;
  BuffParameters(std::initializer_list<float> values) : BuffParameters(std::span(values.begin(), values.size())) {}
  template <std::convertible_to<std::span<const float>> Floats>
  BuffParameters(const Floats& values) {
    const std::span<const float> given = values;
    std::copy_n(given.begin(), std::min(given.size(), kMost), _values.begin());
  }

  float operator[](size_t index) const { return index < kMost ? _values[index] : 0; }
  float& operator[](size_t index) { return _values.at(index); }

 private:
  std::array<float, kMost> _values{};
};
