#pragma once

// In LUFS, after ITU-R BS.1770. A single channel counts as the game plays it: from both sides, at 0.6 each.
struct Loudness {
  double loudest;  // 0.4 s of it
  double whole;    // on average, without the pauses
};

// `above`: only what lies above so many hertz. A phone's loudspeaker gives nothing below 500.
Loudness Measure(std::span<const std::vector<float>> channels, double above = 0);
constexpr double kPhone = 500;
// What counts: of a short sound its loudest moment, of music, which has two channels, the average.
inline double HowLoud(std::span<const std::vector<float>> channels, double above = 0) {
  const Loudness loudness = Measure(channels, above);
  return channels.size() == 1 ? loudness.loudest : loudness.whole;
}
