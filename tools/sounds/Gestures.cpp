/*
 * Makes raw sounds one sample at a time and turns recipes into sounds that can write themselves.
 * Glide, Rush, Metal and Voice each fill a buffer of their own, its length rounded down to whole
 * samples. Add only stores a copy of each recipe with a pitch; when such a sound is called with a
 * path, MakeRecipe has the gestures made, mixes them and writes the result.
 */
#include "tools/sounds/Gestures.h"

#include <numbers>

Samples Glide(double from, double to, double seconds, double growl) {
  Samples out(static_cast<size_t>(seconds * kRate));
  double phase = 0;
  for (size_t i = 0; i < out.size(); ++i) {
    const double part = static_cast<double>(i) / static_cast<double>(out.size());
    // The frequency moves by equal ratios, so halfway from 190 to 55 it is about 102 Hz; both ends
    // must be above zero. Adding up the phase keeps the wave unbroken while the frequency changes.
    phase += 2 * std::numbers::pi * from * std::pow(to / from, part) / kRate;
    // The first fortieth fades in, 5 ms of a 0.2 s tone, so that it does not start with a click.
    const double loud = std::min(part * 40, 1.0) * std::pow(1 - part, 1.5);
    out[i] =
        static_cast<float>(loud * std::sin(phase + growl * std::sin(phase * 0.5) + growl * std::sin(phase * 2.01)));
  }
  return out;
}

Samples Rush(double from, double to, double seconds, double peak, double q) {
  Samples out(static_cast<size_t>(seconds * kRate));
  Filter air(Filter::Band, from, q);
  for (size_t i = 0; i < out.size(); ++i) {
    const double part = static_cast<double>(i) / static_cast<double>(out.size());
    if (i % 32 == 0) air.Tune(from * std::pow(to / from, part));
    // With `peak` at 0 or 1 one side of the triangle is never used, so neither division is by
    // zero.
    const double loud = part < peak ? part / peak : (1 - part) / (1 - peak);
    out[i] = air(Noise()) * static_cast<float>(loud * loud * q);
  }
  return out;
}

Samples Metal(double frequency, double ring) {
  Samples out(static_cast<size_t>(ring * 5 * kRate));
  static constexpr double kRatios[] = {1, 1.47, 2.09, 2.56, 3.39, 4.12};
  for (size_t n = 0; n < std::size(kRatios); ++n)
    for (size_t i = 0; i < out.size(); ++i) {
      const double t = static_cast<double>(i) / kRate;
      // The overtones fade faster the higher they are, the sixth 4.5 times as fast as the first.
      out[i] +=
          static_cast<float>(std::sin(2 * std::numbers::pi * frequency * kRatios[n] * t) *
                             std::exp(-t / ring * (1 + 0.7 * static_cast<double>(n))) * std::min(t / 0.0008, 1.0) / 3);
    }
  return out;
}

Samples Voice(double pitch, double glide, double seconds, double mouth_from, double mouth_to) {
  // The hollows follow the pitch only by its fourth root: 150 gives 1, 290 about 1.18.
  const double size = std::pow(pitch / 150, 0.25);
  const auto hollow = [&](double closed, double open, double part) {
    return size * (closed + (open - closed) * (mouth_from + (mouth_to - mouth_from) * part));
  };
  Filter throat(Filter::Band, 500, 5), mouth(Filter::Band, 1000, 7), lips(Filter::Low, 3800 * size);
  Samples out(static_cast<size_t>(seconds * kRate));
  double phase = 0;
  for (size_t i = 0; i < out.size(); ++i) {
    const double t = static_cast<double>(i) / kRate, part = t / seconds;
    if (i % 64 == 0) {
      throat.Tune(hollow(290, 820, part));
      mouth.Tune(hollow(780, 1250, part));
    }
    phase += pitch * std::pow(glide, part) * (1 + 0.012 * std::sin(38 * t)) / kRate;
    const double buzz = 1 - 2 * (phase - std::floor(phase));
    const double breath = 0.5 * std::exp(-t / 0.025) + 0.04;
    const float air = static_cast<float>(buzz + breath * static_cast<double>(Noise()));
    const double loud = std::min(t / 0.012, 1.0) * std::pow(1 - part, 0.7);
    out[i] = lips(throat(air) + 0.7f * mouth(air)) * static_cast<float>(loud);
  }
  return out;
}

Samples Note(Instrument instrument, int midi, double seconds) { return instrument(Frequency(midi), seconds); }

Gestures Scatter(Gestures gestures, int count, double from, double seconds, double frequency, float volume) {
  for (int i = 0; i < count; ++i) {
    // Each click gets its own slot, and squaring its place crowds the early ones: of 12 over 0.6 s
    // from 0.1 s, the first lies near 0.101 s, the last near 0.65 s.
    const double part = (i + 0.5 + 0.45 * static_cast<double>(Noise())) / count;
    const double pitch = frequency * (1 + 0.4 * static_cast<double>(Noise()));
    gestures.push_back({Rush(pitch, pitch * 0.7, 0.03, 0.08, 4), from + seconds * part * part,
                        volume * static_cast<float>(1 - 0.7 * part)});
  }
  return gestures;
}

static void MakeRecipe(const std::string& path, const Recipe& recipe, double pitch) {
  constexpr double kRingsOn = 3;
  Mix mix(recipe.seconds + (recipe.is_loop ? kRingsOn : 0));
  for (const Gesture& gesture : recipe.gestures()) mix.Add(gesture.sound, gesture.at, gesture.volume, 0, recipe.room);
  mix.AddRoom();
  recipe.is_loop ? mix.Loop(kRingsOn) : mix.FadeOut(recipe.seconds / 3);
  mix.Fold();
  mix.Raise(pitch);
  mix.Master(recipe.level);
  mix.Write(path);
}

void Add(std::vector<Sound>& sounds, std::span<const Recipe> recipes) {
  // A recipe may have up to six siblings, one for each pitch; the first, at 1, is unaltered and
  // gets no number.
  static constexpr double kPitches[] = {1, 1.1, 0.9, 1.15, 0.86, 0.95};
  for (const Recipe& recipe : recipes)
    for (int i = 0; i < recipe.siblings; ++i)
      sounds.push_back({recipe.name + (i > 0 ? "_" + std::to_string(i + 1) : ""), recipe.level,
                        [recipe, pitch = kPitches[i]](const std::string& path) { MakeRecipe(path, recipe, pitch); }});
}
