/*
 * Measures how loud samples sound. Each channel runs through an optional bass cut and two
 * weighting filters, and its power is summed into overlapping blocks of 0.4 s, shared by all
 * channels; Measure gives the loudest block and the average of those that are not pauses.
 */
#include "tools/sounds/Loudness.h"

#include <numbers>

#include "tools/sounds/Synth.h"

namespace {

// The standard's weighting: the head makes what is high louder, and rumble does not count.
struct Weighting {
  double b0, b1, b2, a1, a2, x1 = 0, x2 = 0, y1 = 0, y2 = 0;

  static Weighting Head() {
    const double k = std::tan(std::numbers::pi * 1681.97 / kRate), high = 1.5849, band = std::pow(high, 0.49967),
                 q = 0.70718, a0 = 1 + k / q + k * k;
    return {(high + band * k / q + k * k) / a0, 2 * (k * k - high) / a0, (high - band * k / q + k * k) / a0,
            2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0};
  }
  static Weighting Rumble() {
    const double k = std::tan(std::numbers::pi * 38.135 / kRate), q = 0.50033, a0 = 1 + k / q + k * k;
    return {1, -2, 1, 2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0};
  }
  double operator()(double in) {
    const double out = b0 * in + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
    x2 = x1, x1 = in, y2 = y1, y1 = out;
    return out;
  }
};

// The floor keeps silence finite, at about -120.7.
double Lufs(double power) { return -0.691 + 10 * std::log10(std::max(power, 1e-12)); }

}  // namespace

Loudness Measure(std::span<const std::vector<float>> channels, double above) {
  constexpr size_t kStep = kRate / 10;
  constexpr double kBothSides = 2 * 0.596 * 0.596;
  const double share = (channels.size() == 1 ? kBothSides : 1) / (4 * kStep);
  // Each step of 0.1 s feeds four blocks, and the 4 extra make room for the last step's. Blocks at
  // the edges are only partly filled: a sound of 0.16 s is thus averaged over 0.4 s.
  std::vector<double> blocks(channels[0].size() / kStep + 4);
  for (const std::vector<float>& channel : channels) {
    // The filters remember past samples, so every channel gets fresh ones.
    Weighting head = Weighting::Head(), rumble = Weighting::Rumble();
    std::vector<Filter> bass;
    for (const double q : {0.51, 0.6, 0.9, 2.56})
      if (above > 0) bass.emplace_back(Filter::High, above, q);
    for (size_t i = 0; i < channel.size(); ++i) {
      float value = channel[i];
      for (Filter& filter : bass) value = filter(value);
      const double heard = rumble(head(value));
      for (size_t b = 0; b < 4; ++b) blocks[i / kStep + b] += heard * heard * share;
    }
  }
  const double loudest = *std::ranges::max_element(blocks);
  // What lies 10 below the average, or 70 below full scale, is a pause.
  const auto average = [&](double least) {
    double sum = 0, count = 0;
    for (const double block : blocks)
      if (block > least) sum += block, ++count;
    return sum / std::max(count, 1.0);
  };
  // The inner average drops blocks of at most 1e-7; a tenth of it, 10 dB less, is the limit for
  // the outer one.
  return {Lufs(loudest), Lufs(average(average(1e-7) / 10))};
}
