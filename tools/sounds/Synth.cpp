/*
 * Computes the instruments sample by sample and mixes them into a finished Ogg Vorbis file. An
 * instrument returns one channel at kRate; Mix::Add lays it into left, right and a send for the
 * room, and AddRoom turns that send into reverberation. Mixes can then be joined, looped, faded,
 * folded to one channel or raised in pitch, before Master sets the loudness and Write encodes.
 * AddRoom belongs before any change of length, because the send keeps its old size. Noise comes
 * from one shared generator, so its sequence depends on the order of calls since BeginNoise.
 */
#include "tools/sounds/Synth.h"

#include <numbers>
#include <sndfile.h>

#include "app/sound/MixGain.h"
#include "tools/sounds/Loudness.h"

namespace {

constexpr double kTurn = 2 * std::numbers::pi;

// Drops the fraction of a sample. The seconds must not be negative, as the result is unsigned.
size_t Count(double seconds) { return static_cast<size_t>(seconds * kRate); }

// A saw-tooth without the harsh overtones of a plain one.
float Saw(double phase, double step) {
  double value = 2 * phase - 1;
  if (phase < step) value += std::pow(phase / step - 1, 2);
  if (phase > 1 - step) value -= std::pow((phase - 1) / step + 1, 2);
  return static_cast<float>(value);
}

// Up in `attack` seconds, on while the key is held, then fading with `release`.
struct Envelope {
  double attack, release, held;
  float At(double t) const {
    // Rise and fall are multiplied, so a note released during its attack fades without a jump. The
    // rise is an S-curve: halfway through the attack it gives 0.25 * 2 = 0.5.
    const double up = std::min(t / attack, 1.0), down = t < held ? 1 : std::exp((held - t) / release);
    return static_cast<float>(up * up * (3 - 2 * up) * down);
  }
  // After six releases exp(-6) leaves 0.0025, about -52 dB, so the cut is hardly heard.
  size_t Length() const { return Count(held + release * 6); }
};

// Several saws beside each other, dulled by a filter that the envelope opens.
Samples Section(double frequency, const Envelope& envelope, double dull, double bright, std::span<const double> cents) {
  Samples out(envelope.Length());
  std::vector<double> phases(cents.size());
  // Noise in -1..1 becomes a phase in 0..1. Voices that all started at the same phase would jump
  // together at the onset.
  for (double& phase : phases) phase = (Noise() + 1) / 2;
  Filter filter(Filter::Low, dull), second(Filter::Low, dull);
  for (size_t i = 0; i < out.size(); ++i) {
    const double t = static_cast<double>(i) / kRate;
    const float loud = envelope.At(t);
    const double vibrato = 1 + 0.0025 * std::min(t, 1.0) * std::sin(kTurn * 5.1 * t);
    float sum = 0;
    for (size_t v = 0; v < phases.size(); ++v) {
      // 1200 cents make an octave: 10 cents turn 440 Hz into about 442.5.
      const double step = frequency * vibrato * std::exp2(cents[v] / 1200) / kRate;
      sum += Saw(phases[v], step);
      phases[v] = std::fmod(phases[v] + step, 1.0);
    }
    // Tuning needs a sine and a cosine, so it is done every 32 samples only. The filters keep
    // their history through it. For brass, half loudness gives a cutoff of 600 + 4200 / 2 = 2700
    // Hz.
    if (i % 32 == 0) {
      const double cutoff = dull + (bright - dull) * loud;
      filter.Tune(cutoff), second.Tune(cutoff);
    }
    out[i] = second(filter(sum)) * loud / static_cast<float>(phases.size());
  }
  return out;
}

// A plucked string: the shape of the pull runs round a delay line and loses its edge with every turn.
Samples Pluck(double frequency, double seconds, double softness, double ring) {
  // High strings lose their edge more slowly, or they would be dead at once.
  const float edge = static_cast<float>(std::min(0.5, 0.5 * std::sqrt(200 / frequency)));
  // The averaging in the loop delays by about `edge` samples, so they are taken off the line's
  // length, or the string would sound flat.
  const double period = kRate / frequency - edge;
  // Taking 0.1 off first keeps `part` between 0.1 and 1.1, and so `turn` well below 1: a period of
  // 100.5 gives 100 and 0.5, one of 100.05 gives 99 and 1.05.
  const size_t whole = static_cast<size_t>(period - 0.1);
  // The rest of the period, less than a sample, is made by an all-pass.
  const float part = static_cast<float>(period - static_cast<double>(whole)), turn = (1 - part) / (1 + part);
  Samples line(whole), out(Count(std::min(seconds + ring, ring * 2)));
  Filter soft(Filter::Low, softness);
  // Pulled at a fifth of its length, with a little scratch of the nail; twice, until the filter has settled.
  for (size_t i = 0; i < line.size() * 2; ++i) {
    // 0.8 over one fifth and -0.2 over four fifths cancel out, so the pull brings no constant
    // offset into the loop.
    const bool short_side = i % line.size() < line.size() / 5;
    line[i % line.size()] = soft((short_side ? 0.8f : -0.2f) + 0.25f * Noise());
  }
  // Frequency times `ring` is the number of turns, after which `loss` has brought the string down
  // to a thousandth. At 200 Hz and 3 s that is 600 turns of 0.9886 each. `damped` fades it much
  // faster once the string is let go.
  const double loss = std::pow(0.001, 1 / (frequency * ring)), damped = std::exp(-1 / (frequency * 0.1));
  size_t at = 0;
  float before = 0, came = 0;
  for (size_t i = 0; i < out.size(); ++i) {
    const float value = turn * (line[at] - before) + came;
    // Must be kept before the line is overwritten below: the all-pass needs its last input, just
    // as `before` is its last output.
    came = line[at];
    const double held = static_cast<double>(i) / kRate < seconds ? 1 : damped;
    line[at] = static_cast<float>(loss * held) * (value * (1 - edge) + before * edge);
    before = value;
    out[i] = value;
    at = (at + 1) % line.size();
  }
  // The string may still ring at the end, so the last 0.05 s run down to exactly 0.
  for (size_t i = 0, fade = std::min(out.size(), Count(0.05)); i < fade; ++i)
    out[out.size() - 1 - i] *= static_cast<float>(i) / static_cast<float>(fade);
  return out;
}

}  // namespace

static uint32_t state;
void BeginNoise() { state = 12345; }
float Noise() {
  // Overflow is meant: unsigned arithmetic wraps round at 2^32. The upper 24 bits fit a float
  // exactly and give -1 up to just below 1.
  state = state * 1664525 + 1013904223;
  return static_cast<float>(state >> 8) / 8388608.0f - 1;
}

// Twelve steps double the frequency: 69 gives 440 and 81 gives 880. Fractions are allowed.
double Frequency(double midi) { return 440 * std::exp2((midi - 69) / 12); }

// Sets the coefficients only and leaves the past samples alone, so it may be called while a sound
// runs. The cap at 0.45 of the rate keeps the frequency below half the rate, beyond which the
// filter would be unstable.
void Filter::Tune(double frequency) {
  const double w = kTurn * std::min(frequency, kRate * 0.45) / kRate, cosine = std::cos(w),
               alpha = std::sin(w) / (2 * _q);
  const double a0 = 1 + alpha;
  const double edge = _kind == Low ? 1 - cosine : 1 + cosine;
  _b0 = (_kind == Band ? alpha : edge / 2) / a0;
  _b1 = (_kind == Band ? 0 : _kind == Low ? edge : -edge) / a0;
  _b2 = _kind == Band ? -_b0 : _b0;
  _a1 = -2 * cosine / a0;
  _a2 = (1 - alpha) / a0;
}

float Filter::operator()(float in) {
  const double out = _b0 * in + _b1 * _x1 + _b2 * _x2 - _a1 * _y1 - _a2 * _y2;
  // The older values must be moved on before the newer ones are replaced.
  _x2 = _x1, _x1 = in, _y2 = _y1, _y1 = out;
  return static_cast<float>(out);
}

// The harp is damped only 1.5 s after the key is let go, the lute at once.
Samples Harp(double frequency, double seconds) { return Pluck(frequency, seconds + 1.5, 3600, 3.0); }
Samples Lute(double frequency, double seconds) { return Pluck(frequency, seconds, 5600, 1.6); }

Samples Flute(double frequency, double seconds) {
  const Envelope envelope{0.06, 0.07, seconds};
  Samples out(envelope.Length());
  Filter breath(Filter::Band, frequency * 2, 1.5);
  double phase = 0;
  for (size_t i = 0; i < out.size(); ++i) {
    // Vibrato sets in after 0.25 s and is full at 0.65 s, so short notes stay straight.
    const double t = static_cast<double>(i) / kRate, depth = std::clamp((t - 0.25) / 0.4, 0.0, 1.0);
    const float loud = envelope.At(t) * static_cast<float>(1 + 0.08 * depth * std::sin(kTurn * 5.2 * t));
    // The phase is summed up because the pitch changes; multiplying a changing frequency by t
    // would make the swings grow with time.
    phase += kTurn * frequency * (1 + 0.004 * depth * std::sin(kTurn * 5.2 * t)) / kRate;
    const double tone = std::sin(phase) + 0.28 * loud * std::sin(2 * phase) + 0.12 * loud * std::sin(3 * phase) +
                        0.03 * std::sin(4 * phase);
    const double chiff = 0.05 + 0.25 * std::exp(-t / 0.03);
    out[i] = loud * (static_cast<float>(tone * 0.7) + static_cast<float>(chiff) * breath(Noise()));
  }
  return out;
}

Samples Strings(double frequency, double seconds) {
  static constexpr double kCents[] = {-9, -4, 1, 5, 10};
  return Section(frequency, {0.28, 0.3, seconds}, 900, 3400, kCents);
}

Samples Brass(double frequency, double seconds) {
  static constexpr double kCents[] = {-5, 0, 6};
  return Section(frequency, {0.035, 0.08, seconds}, 600, 4800, kCents);
}

Samples Bell(double frequency, double) {
  struct Partial {
    double ratio, loud, ring;
  };
  // Higher partials die sooner, so the strike is bright and the tail nearly pure.
  static constexpr Partial kPartials[] = {
      {1, 1, 1.1}, {2.0, 0.25, 0.7}, {3.01, 0.2, 0.35}, {5.4, 0.12, 0.12}, {9.1, 0.06, 0.04}};
  Samples out(Count(4));
  for (const Partial& partial : kPartials) {
    // Keeps partials well away from half the sample rate: at 2093 Hz the one at 9.1 would lie at
    // 19046 and is left out.
    if (frequency * partial.ratio > 15000) continue;
    for (size_t i = 0; i < out.size(); ++i) {
      const double t = static_cast<double>(i) / kRate;
      // The smallest of the three wins: a rise of 2 ms, then 1, then a fall to 0 through the last
      // second. The 4 must match the length above.
      out[i] += static_cast<float>(partial.loud * std::exp(-t / partial.ring) * std::min({t / 0.002, 1.0, 4 - t}) *
                                   std::sin(kTurn * frequency * partial.ratio * t));
    }
  }
  return out;
}

Samples Bass(double frequency, double seconds) {
  const Envelope envelope{0.008, 0.06, seconds};
  Samples out(envelope.Length());
  Filter filter(Filter::Low, 500);
  double phase = 0;
  const double step = frequency / kRate;
  for (size_t i = 0; i < out.size(); ++i) {
    const double t = static_cast<double>(i) / kRate;
    if (i % 32 == 0) filter.Tune(220 + 700 * std::exp(-t / 0.12));
    // This phase counts turns, from 0 to 1, as Saw wants it, so the sine has to multiply it by
    // kTurn.
    const double tone = 0.8 * std::sin(kTurn * phase) + filter(Saw(phase, step)) * 0.7;
    out[i] = static_cast<float>(tone * std::exp(-t / 1.2)) * envelope.At(t);
    phase = std::fmod(phase + step, 1.0);
  }
  return out;
}

Samples Drum(double frequency, double) {
  Samples out(Count(0.9));
  Filter skin(Filter::Low, 900);
  double phase = 0;
  for (size_t i = 0; i < out.size(); ++i) {
    const double t = static_cast<double>(i) / kRate;
    // The pitch drops from 1.9 times the frequency to the frequency itself: note 41 starts near
    // 166 Hz and settles at 87.
    phase += kTurn * frequency * (1 + 0.9 * std::exp(-t / 0.035)) / kRate;
    out[i] = static_cast<float>(std::sin(phase) * std::exp(-t / 0.16) * std::min(t / 0.001, 1.0)) +
             skin(Noise()) * static_cast<float>(0.6 * std::exp(-t / 0.018));
  }
  return out;
}

Samples Snare(double frequency, double) {
  Samples out(Count(0.4));
  Filter wires(Filter::Band, 3200, 0.5);
  for (size_t i = 0; i < out.size(); ++i) {
    const double t = static_cast<double>(i) / kRate;
    out[i] = static_cast<float>(0.5 * std::sin(kTurn * frequency * t) * std::exp(-t / 0.05)) +
             wires(Noise()) * static_cast<float>(std::exp(-t / 0.075));
  }
  return out;
}

Samples Shaker(double frequency, double) {
  Samples out(Count(0.12));
  // The frequency is no pitch here but the edge below which the noise is cut.
  Filter beads(Filter::High, frequency);
  for (size_t i = 0; i < out.size(); ++i) {
    const double t = static_cast<double>(i) / kRate;
    out[i] = beads(Noise()) * static_cast<float>(std::min(t / 0.012, 1.0) * std::exp(-t / 0.025));
  }
  return out;
}

// The other two take their size from _left, so _left must be declared first in the class.
Mix::Mix(double seconds) : _left(Count(seconds)), _right(_left.size()), _room(_left.size()) {}

// Pan runs from -1 to 1 and keeps the power equal: the middle gives each side 0.707. A start
// before 0 is moved to 0, and what runs past the end is cut. Only _left is checked for length, so
// this must come before Fold.
void Mix::Add(const Samples& sound, double at_seconds, float volume, float pan, float room) {
  const size_t at = Count(std::max(at_seconds, 0.0));
  const double turn = (pan + 1) * std::numbers::pi / 4;
  const float left = volume * static_cast<float>(std::cos(turn)), right = volume * static_cast<float>(std::sin(turn));
  for (size_t i = 0; i < sound.size() && at + i < _left.size(); ++i) {
    _left[at + i] += sound[i] * left;
    _right[at + i] += sound[i] * right;
    _room[at + i] += sound[i] * volume * room;
  }
}

// Eight combs and four all-passes a side, the usual small hall.
void Mix::AddRoom() {
  static constexpr int kCombs[] = {1116, 1188, 1277, 1356, 1422, 1491, 1557, 1617};
  static constexpr int kPasses[] = {556, 441, 341, 225};
  for (int side = 0; side < 2; ++side) {
    Samples wet(_room.size());
    for (int length : kCombs) {
      // The right side's lines are 23 samples longer (1139 against 1116), so the two sides differ
      // and the room sounds wide.
      Samples line(static_cast<size_t>(length + side * 23));
      float dull = 0;
      for (size_t i = 0, at = 0; i < wet.size(); ++i, at = (at + 1) % line.size()) {
        const float out = line[at];
        dull = out * 0.75f + dull * 0.25f;
        // The low-pass never amplifies, and 0.84 takes something away on each turn, so the echo
        // dies out, high tones first.
        line[at] = _room[i] + dull * 0.84f;
        wet[i] += out * 0.12f;
      }
    }
    for (int length : kPasses) {
      Samples line(static_cast<size_t>(length + side * 23));
      for (size_t i = 0, at = 0; i < wet.size(); ++i, at = (at + 1) % line.size()) {
        // Both old values are needed: the line is rewritten only after `out` is taken, and wet[i]
        // last of all. Unlike the combs, which run side by side, the passes work one after the
        // other on the same samples.
        const float out = line[at] - wet[i];
        line[at] = wet[i] + line[at] * 0.5f;
        wet[i] = out;
      }
    }
    Samples& dry = side == 0 ? _left : _right;
    Filter rumble(Filter::High, 30);
    for (size_t i = 0; i < wet.size(); ++i) dry[i] = rumble(dry[i] + wet[i]);
  }
}

// The next mix starts `ring` seconds before this one ends, so the tail sounds on beneath it: 10 s
// with a ring of 2 and a next of 5 make 13. `ring` must not be longer than this mix, and `next`
// not shorter than `ring`, or the tail is cut.
void Mix::Append(const Mix& next, double ring) {
  const size_t at = _left.size() - Count(ring);
  const auto add = [at](Samples& side, const Samples& more) {
    side.resize(at + more.size());
    for (size_t i = 0; i < more.size(); ++i) side[at + i] += more[i];
  };
  add(_left, next._left), add(_right, next._right);
}

// Lays the tail over the beginning, so the end runs into the start without a gap: of 10 s with a
// ring of 2, the last 2 s are added to the first 2 and 8 remain. `ring` must be shorter than the
// mix.
void Mix::Loop(double ring) {
  const size_t length = _left.size() - Count(ring);
  for (Samples* side : {&_left, &_right}) {
    for (size_t i = length; i < side->size(); ++i) (*side)[i % length] += (*side)[i];
    side->resize(length);
  }
}

// The last sample becomes 0. The fade must not be longer than the mix.
void Mix::FadeOut(double seconds) {
  const size_t fade = Count(seconds);
  for (Samples* side : {&_left, &_right})
    for (size_t i = 0; i < fade; ++i) (*side)[side->size() - 1 - i] *= static_cast<float>(i) / static_cast<float>(fade);
}

// An empty _right is the sign of a single channel for Master and Write. Call it only once, as the
// loop reads _right over the full length.
void Mix::Fold() {
  for (size_t i = 0; i < _left.size(); ++i) _left[i] += _right[i];
  _right.clear();
}

// Reads the sound faster: a factor of 2 raises it by an octave and halves its length. Only _left
// is changed, so Fold comes first. One sample is held back because each value is drawn between two
// neighbours.
void Mix::Raise(double factor) {
  if (factor == 1) return;
  Samples raised(static_cast<size_t>(static_cast<double>(_left.size() - 1) / factor));
  for (size_t i = 0; i < raised.size(); ++i) {
    const double at = static_cast<double>(i) * factor;
    const auto before = static_cast<size_t>(at);
    raised[i] = std::lerp(_left[before], _left[before + 1], static_cast<float>(at - static_cast<double>(before)));
  }
  _left = std::move(raised);
}

// In decibels: halving the volume takes off 6. The volume must be above 0.
double Level::Gain() const { return 20 * std::log10(volume * kMixGain); }

// Up to 65% of `top` the sound is only scaled; above that it bends smoothly and never passes
// `top`. With a top of 0.75 the knee is 0.4875, and a value of 1 becomes about 0.74.
void Mix::Bend(float gain, float top) {
  const float knee = top * 0.65f, rest = top - knee;
  for (Samples* side : {&_left, &_right})
    for (float& value : *side) {
      const float size = std::abs(value * gain);
      value = std::copysign(size < knee ? size : knee + rest * std::tanh((size - knee) / rest), value);
    }
}

void Mix::Master(const Level& level) {
  // If the game amplifies the file, the ceiling is lowered by as much, so that peaks stay within
  // 0.75 after the gain too.
  const float top = 0.75f / std::max(1.0f, static_cast<float>(level.volume) * kMixGain);
  // Bending takes some of the loudness away again.
  for (int pass = 0; pass < 4; ++pass) {
    const std::array sides{_left, _right};
    // Measured anew in each pass, so each corrects what the last bend took away.
    const double missing = level.OfFile() - HowLoud(std::span(sides).first(_right.empty() ? 1 : 2));
    Bend(static_cast<float>(std::pow(10, missing / 20)), top);
  }
}

void Mix::Write(const std::string& path) const {
  SF_INFO info = {};
  info.samplerate = kRate;
  info.channels = _right.empty() ? 1 : 2;
  info.format = SF_FORMAT_OGG | SF_FORMAT_VORBIS;
  SNDFILE* file = sf_open(path.c_str(), SFM_WRITE, &info);
  if (!file) throw std::runtime_error(path + ": " + sf_strerror(nullptr));
  double quality = 0.35;
  // Has to be set before the first samples are written.
  sf_command(file, SFC_SET_VBR_ENCODING_QUALITY, &quality, sizeof quality);
  Samples frames;
  for (size_t i = 0; i < _left.size(); ++i) {
    frames.push_back(_left[i]);
    if (!_right.empty()) frames.push_back(_right[i]);
    // The encoder wants small portions.
    if (frames.size() >= 4096 || i + 1 == _left.size()) {
      sf_write_float(file, frames.data(), static_cast<sf_count_t>(frames.size()));
      frames.clear();
    }
  }
  sf_close(file);
}
