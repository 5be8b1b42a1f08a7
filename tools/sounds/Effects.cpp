/*
 * Builds sound effects from nothing but arithmetic. Glide, Rush, Metal, Voice and Note each return
 * a buffer of samples; a Gesture gives such a buffer a start and a volume, and Write or WriteLoop
 * mixes the gestures, adds the room, sets the loudness and saves the result. The sounds are
 * offered as lists of names with functions: WorldSounds wraps the recipe tables, Effects holds its
 * own lambdas. No sound is computed until its function is called with a path.
 */
#include <numbers>

#include "tools/sounds/Sounds.h"
#include "tools/sounds/Synth.h"

// The short sounds: each is a few gestures laid over each other, dry enough to be heard a thousand times.
namespace {

// A tone that glides from one frequency to another while it fades; `growl` roughens it.
Samples Glide(double from, double to, double seconds, double growl = 0) {
  // The length is cut down to whole samples, and a length of zero gives an empty buffer.
  Samples out(static_cast<size_t>(seconds * kRate));
  double phase = 0;
  for (size_t i = 0; i < out.size(); ++i) {
    const double part = static_cast<double>(i) / static_cast<double>(out.size());
    // The phase is summed up step by step because the frequency keeps changing; frequency times
    // time would bend the pitch wrongly. The glide is even to the ear, by ratio: from 220 to 440
    // it passes 311 halfway, not 330. Neither frequency may be 0.
    phase += 2 * std::numbers::pi * from * std::pow(to / from, part) / kRate;
    // The tone swells over the first fortieth of its length, 5 ms of a 0.2 s sound, so that it
    // doesn't start with a click. Then it fades: halfway through, 0.5 to the power 1.5 leaves
    // about 0.35.
    const double loud = std::min(part * 40, 1.0) * std::pow(1 - part, 1.5);
    // Growl bends the phase by waves at half and about twice the pitch; at 0 a plain sine is left.
    // The 2.01 is slightly off a whole number, so the roughness drifts instead of repeating with
    // the tone.
    out[i] =
        static_cast<float>(loud * std::sin(phase + growl * std::sin(phase * 0.5) + growl * std::sin(phase * 2.01)));
  }
  return out;
}

// A rush of air whose colour moves from one frequency to another; it is loudest at `peak`, 0 to 1.
Samples Rush(double from, double to, double seconds, double peak, double q = 1.2) {
  Samples out(static_cast<size_t>(seconds * kRate));
  Filter air(Filter::Band, from, q);
  for (size_t i = 0; i < out.size(); ++i) {
    const double part = static_cast<double>(i) / static_cast<double>(out.size());
    // The band moves once in 32 samples, which saves most of the pow and Tune calls. The first
    // sample tunes it too.
    if (i % 32 == 0) air.Tune(from * std::pow(to / from, part));
    // A peak of 0 or 1 divides by nothing: at 0 the first branch is never taken, and at 1 the
    // second never is, since part stays below 1.
    const double loud = part < peak ? part / peak : (1 - part) / (1 - peak);
    // Squaring makes the rise and fall steeper: halfway to the peak the rush has a quarter of its
    // strength. The factor q lifts narrow bands, which let less of the noise through.
    out[i] = air(Noise()) * static_cast<float>(loud * loud * q);
  }
  return out;
}

// Struck metal: overtones that fit no scale.
Samples Metal(double frequency, double ring) {
  // Five times the ring is long enough to end unheard: the slowest overtone is then down to
  // exp(-5), less than 1%.
  Samples out(static_cast<size_t>(ring * 5 * kRate));
  // The top overtone lies at 4.12 times the frequency, so Metal(4200) reaches 17304 Hz. Half of
  // kRate must stay above that, or the overtone folds back to a lower pitch.
  static constexpr double kRatios[] = {1, 1.47, 2.09, 2.56, 3.39, 4.12};
  for (size_t n = 0; n < std::size(kRatios); ++n)
    for (size_t i = 0; i < out.size(); ++i) {
      const double t = static_cast<double>(i) / kRate;
      // The overtones are added up in a buffer that starts at zero. Each higher one dies sooner,
      // the sixth 4.5 times as fast as the first, so the clang turns duller as it rings. The rise
      // of 0.8 ms keeps the start from clicking.
      out[i] +=
          static_cast<float>(std::sin(2 * std::numbers::pi * frequency * kRatios[n] * t) *
                             std::exp(-t / ring * (1 + 0.7 * static_cast<double>(n))) * std::min(t / 0.0008, 1.0) / 3);
    }
  return out;
}

// A small voice: a buzz through the two hollows of a mouth, which is open (1) or closed (0) at the beginning, and at
// the end. The taller the speaker, the lower `pitch` and hollows.
Samples Voice(double pitch, double glide, double seconds, double mouth_from, double mouth_to) {
  // A pitch of 150 gives size 1, and twice that only about 1.19: the hollows shift far less than
  // the voice. A hero's cry at a raised pitch moves them a little as well.
  const double size = std::pow(pitch / 150, 0.25);
  // Finds how open the mouth is at this moment, then the hollow's frequency for it. At 0.35 open
  // and size 1 the throat lies at 290 + 530 * 0.35 = 475.5.
  const auto hollow = [&](double closed, double open, double part) {
    return size * (closed + (open - closed) * (mouth_from + (mouth_to - mouth_from) * part));
  };
  // The 500 and 1000 are only starting values: the loop tunes both filters anew at its first
  // sample.
  Filter throat(Filter::Band, 500, 5), mouth(Filter::Band, 1000, 7), lips(Filter::Low, 3800 * size);
  Samples out(static_cast<size_t>(seconds * kRate));
  double phase = 0;
  for (size_t i = 0; i < out.size(); ++i) {
    const double t = static_cast<double>(i) / kRate, part = t / seconds;
    if (i % 64 == 0) {
      throat.Tune(hollow(290, 820, part));
      mouth.Tune(hollow(780, 1250, part));
    }
    // This phase counts whole cycles, not radians, as the buzz below needs only its fraction. The
    // pitch ends at pitch * glide, and the sine lets it waver by 1.2%, about six times a second.
    phase += pitch * std::pow(glide, part) * (1 + 0.012 * std::sin(38 * t)) / kRate;
    const double buzz = 1 - 2 * (phase - std::floor(phase));
    // The noise starts at 0.54 and sinks within a few hundredths of a second towards 0.04, so the
    // voice sets in with a puff of breath.
    const double breath = 0.5 * std::exp(-t / 0.025) + 0.04;
    const float air = static_cast<float>(buzz + breath * static_cast<double>(Noise()));
    // Since the length was rounded down, part stays below 1; beyond it, pow would get a negative
    // base and give no number.
    const double loud = std::min(t / 0.012, 1.0) * std::pow(1 - part, 0.7);
    out[i] = lips(throat(air) + 0.7f * mouth(air)) * static_cast<float>(loud);
  }
  return out;
}

// A sound with its place in the mix: `at` counts seconds from the start. The samples belong to the
// gesture, so copying one copies the whole buffer.
struct Gesture {
  Samples sound;
  double at;
  float volume;
};

// The order matters: the room is added before the fade, so that its echo fades too instead of
// being cut off at the end, and the loudness is set last, on the mix as it will be heard.
void Write(const std::string& path, double seconds, double loudness, float room, const std::vector<Gesture>& gestures) {
  Mix mix(seconds);
  for (const Gesture& gesture : gestures) mix.Add(gesture.sound, gesture.at, gesture.volume, 0, room);
  mix.AddRoom();
  mix.FadeOut(seconds / 3);
  mix.Master(loudness);
  mix.Write(path, false);
}

Samples Note(Instrument instrument, int midi, double seconds = 0.1) { return instrument(Frequency(midi), seconds); }

// Levels for Mix::Master; nearer to 0 is louder. Some sounds go a step lower still, to kSoft - 3 =
// -26.
constexpr double kSoft = -23, kPlain = -18, kStrong = -15;

// What heroes say, by the pitch of who says it.
template <int pitch>
void Attack(const std::string& path) {
  // The pitch is a template argument so that Attack<kMan> is an ordinary function of a path, fit
  // for the list in Effects. For a man the cry falls from 195 to 136.5.
  Write(path, 0.3, kSoft, 0.05f, {{Voice(pitch * 1.3, 0.7, 0.2, 1, 0.8), 0, 0.8f}});
}
template <int pitch>
void Ward(const std::string& path) {
  // Lower and shorter than the attack, with the mouth closing fully: a grunt, for a man from 142.5
  // down to 114.
  Write(path, 0.25, kSoft, 0.05f, {{Voice(pitch * 0.95, 0.8, 0.16, 0.35, 0), 0, 0.8f}});
}
template <int pitch>
void Hurt(const std::string& path) {
  // The highest start and the deepest fall of these voices: for a man from 240 to 132, while the
  // mouth nearly closes.
  Write(path, 0.4, kSoft, 0.05f, {{Voice(pitch * 1.6, 0.55, 0.28, 1, 0.1), 0, 0.8f}});
}
template <int pitch>
void Laugh(const std::string& path) {
  std::vector<Gesture> gestures;
  // Each of the four syllables starts lower, at 1.5, 1.37, 1.24 and 1.11 times the pitch. They
  // last 0.13 s and start every 0.15 s, which leaves a short gap between them.
  for (int i = 0; i < 4; ++i) gestures.push_back({Voice(pitch * (1.5 - 0.13 * i), 0.9, 0.13, 1, 0.7), 0.15 * i, 0.7f});
  Write(path, 0.8, kSoft, 0.08f, gestures);
}
template <int pitch>
void Wonder(const std::string& path) {
  // A glide above 1 lets this voice rise, like a question, where the others fall. The mouth stays
  // almost closed, so it is a hum.
  Write(path, 0.5, kSoft, 0.05f, {{Voice(pitch * 0.95, 1.35, 0.34, 0.05, 0.2), 0, 0.8f}});
}

// So many short clicks, scattered over a time and softer towards its end: embers, bones, rubble, splinters.
std::vector<Gesture> Scatter(std::vector<Gesture> gestures, int count, double from, double seconds, double frequency,
                             float volume) {
  for (int i = 0; i < count; ++i) {
    // Each click has its own slot and strays within it by less than half, provided Noise stays
    // between -1 and 1. So the clicks keep their order, and part stays between 0 and 1.
    const double part = (i + 0.5 + 0.45 * static_cast<double>(Noise())) / count;
    const double pitch = frequency * (1 + 0.4 * static_cast<double>(Noise()));
    // Squaring part crowds the clicks towards the beginning: the one halfway through the count
    // sounds after a quarter of the time. The volume sinks towards 30%.
    gestures.push_back({Rush(pitch, pitch * 0.7, 0.03, 0.08, 4), from + seconds * part * part,
                        volume * static_cast<float>(1 - 0.7 * part)});
  }
  return gestures;
}

// The gestures are a plain function pointer, so the lambdas in the tables must not capture
// anything. This lets the tables be constants while the buffers are made only on demand.
struct Recipe {
  const char* name;
  double seconds, loudness;
  float room;
  std::vector<Gesture> (*gestures)();
};
using Gestures = std::vector<Gesture>;

// What is heard in a fight. Blows are air, shots are tones that leave, spells take their time, hits are short and low,
// deaths fall.
constexpr Recipe kFightSounds[] = {
    {"swing_heavy", 0.5, kPlain, 0.08f,
     [] {
       return Gestures{{Rush(250, 1600, 0.36, 0.65, 1.5), 0, 0.9f}, {Glide(90, 140, 0.3), 0.05, 0.25f}};
     }},
    {"miss", 0.25, kSoft, 0.03f,
     [] {
       return Gestures{{Rush(3800, 1200, 0.16, 0.3, 2.2), 0, 0.7f}};
     }},
    {"claw", 0.35, kPlain, 0.05f,
     [] {
       return Gestures{{Rush(2200, 900, 0.09, 0.2, 3), 0, 0.6f},
                       {Rush(2600, 1000, 0.09, 0.2, 3), 0.05, 0.6f},
                       {Rush(3000, 1100, 0.12, 0.2, 3), 0.1, 0.6f}};
     }},
    {"bite", 0.35, kPlain, 0.04f,
     [] {
       // The snap and its clicks begin at 0.13, just as the growl of the opening jaw ends.
       return Scatter({{Glide(170, 260, 0.13, 2.4), 0, 0.5f}, {Glide(420, 120, 0.05), 0.13, 0.8f}}, 3, 0.13, 0.05, 2400,
                      0.4f);
     }},
    {"throw", 0.35, kSoft, 0.05f,
     [] {
       return Gestures{{Rush(500, 1500, 0.1, 0.6, 2), 0, 0.7f}, {Glide(620, 1150, 0.2), 0.07, 0.16f}};
     }},
    {"shot", 0.4, kPlain, 0.12f,
     [] {
       return Gestures{{Rush(3000, 500, 0.06, 0.03, 0.8), 0, 1}, {Glide(1800, 500, 0.2), 0.01, 0.3f}};
     }},
    {"bolt", 0.55, kSoft, 0.15f,
     [] {
       return Gestures{{Glide(1500, 420, 0.24, 0.5), 0, 0.5f},
                       {Rush(5000, 1800, 0.2, 0.15, 3), 0, 0.25f},
                       {Note(Bell, 93, 0.05), 0.01, 0.12f}};
     }},
    {"fire", 0.9, kPlain, 0.12f,
     [] {
       return Scatter({{Rush(250, 1100, 0.6, 0.25, 0.7), 0, 1}, {Glide(120, 70, 0.35, 1), 0.04, 0.4f}}, 12, 0.1, 0.6,
                      3200, 0.12f);
     }},
    {"frost", 1.1, kSoft, 0.25f,
     [] {
       Gestures gestures = {{Rush(7000, 3500, 0.6, 0.2, 3), 0, 0.2f}};
       // Six splinters of ice, from 4200 down to 2300. Each rings for 0.3 s but the next follows
       // after 0.055 s, so they overlap.
       for (int i = 0; i < 6; ++i) gestures.push_back({Metal(4200 - 380 * i, 0.06), 0.055 * i, 0.25f});
       return gestures;
     }},
    {"zap", 0.5, kPlain, 0.08f,
     [] {
       // A growl of 7 bends the phase so far that the low tone breaks up into a buzz.
       return Scatter({{Glide(130, 110, 0.32, 7), 0, 0.35f}, {Glide(2600, 700, 0.08, 3), 0, 0.3f}}, 14, 0, 0.3, 4800,
                      0.2f);
     }},
    {"curse", 1.0, kSoft, 0.3f,
     [] {
       // The two tones start a semitone apart and cross on the way down: the one that begins
       // higher, at 415, ends lower, at 247. They rub against each other throughout.
       return Gestures{{Glide(392, 262, 0.7, 0.3), 0, 0.35f},
                       {Glide(415, 247, 0.7, 0.3), 0.04, 0.35f},
                       {Rush(2400, 900, 0.6, 0.4, 4), 0, 0.2f}};
     }},
    {"ward", 1.0, kSoft, 0.25f,
     [] {
       return Gestures{{Glide(220, 440, 0.25), 0, 0.4f}, {Metal(660, 0.16), 0.14, 0.3f}, {Note(Bell, 83), 0.16, 0.25f}};
     }},
    {"dizzy", 0.7, kSoft, 0.1f,
     [] {
       Gestures gestures = {{Glide(520, 240, 0.08), 0, 0.7f}};
       for (int i = 0; i < 3; ++i) gestures.push_back({Glide(2100, 2900, 0.08), 0.14 + 0.13 * i, 0.15f});
       return gestures;
     }},
    {"bubbles", 0.8, kSoft, 0.1f,
     [] {
       Gestures gestures;
       // The remainder shuffles the starting pitches to 220, 430, 290, 500, 360, 220, 430, so the
       // bubbles don't climb like a scale.
       for (int i = 0; i < 7; ++i) gestures.push_back({Glide(220 + 70 * (i * 3 % 5), 760, 0.07), 0.08 * i, 0.4f});
       return gestures;
     }},
    {"hiss", 0.7, kSoft, 0.1f,
     [] {
       return Gestures{{Rush(5200, 2600, 0.55, 0.15, 1), 0, 0.6f}};
     }},
    {"splat", 0.35, kPlain, 0.04f,
     [] {
       return Gestures{{Rush(1700, 350, 0.16, 0.08, 3), 0, 0.7f}, {Glide(180, 520, 0.07), 0.05, 0.4f}};
     }},
    {"hit_sharp", 0.28, kPlain, 0.05f,
     [] {
       return Gestures{{Glide(240, 70, 0.14), 0, 0.8f}, {Rush(3600, 900, 0.08, 0.04), 0, 1}};
     }},
    {"hit_dull", 0.32, kPlain, 0.05f,
     [] {
       return Gestures{{Glide(150, 48, 0.22), 0, 1}, {Rush(1000, 300, 0.1, 0.05), 0, 0.9f}};
     }},
    {"hit_wood", 0.3, kPlain, 0.06f,
     [] {
       return Gestures{{Glide(430, 330, 0.09), 0, 0.8f}, {Rush(1400, 1000, 0.05, 0.05, 4), 0, 0.4f}};
     }},
    {"break_wood", 0.8, kPlain, 0.12f,
     [] {
       return Scatter({{Glide(260, 70, 0.2), 0, 0.8f}, {Rush(2600, 700, 0.12, 0.04), 0, 0.8f}}, 9, 0.05, 0.5, 1100,
                      0.3f);
     }},
    {"slam", 0.7, kStrong, 0.15f,
     [] {
       return Scatter({{Glide(120, 36, 0.45), 0, 1}, {Rush(600, 140, 0.3, 0.04), 0, 1}}, 5, 0.08, 0.35, 800, 0.15f);
     }},
    {"blast", 1.3, kStrong, 0.25f,
     [] {
       // The volume of 1.6 makes up for the q of 0.6, by which Rush scales its sound: together
       // they come to 0.96.
       return Scatter({{Glide(100, 30, 0.8, 1), 0, 1}, {Rush(2400, 120, 0.9, 0.02, 0.6), 0, 1.6f}}, 10, 0.15, 0.7, 1500,
                      0.1f);
     }},
    {"dead_squish", 0.7, kPlain, 0.08f,
     [] {
       return Gestures{{Glide(520, 110, 0.3, 0.8), 0, 0.6f},
                       {Rush(1500, 300, 0.3, 0.1, 3), 0, 0.5f},
                       {Glide(250, 800, 0.06), 0.34, 0.4f}};
     }},
    {"dead_yelp", 0.7, kPlain, 0.1f,
     [] {
       // The body lands at 0.34, shortly before the yelp has quite ended.
       return Gestures{{Voice(620, 0.4, 0.38, 0.9, 0.1), 0, 0.9f}, {Glide(140, 55, 0.16), 0.34, 0.6f}};
     }},
    {"dead_bones", 0.9, kPlain, 0.1f,
     [] {
       return Scatter({{Glide(300, 110, 0.1), 0, 0.5f}}, 14, 0, 0.6, 1700, 0.45f);
     }},
    {"dead_stone", 1.1, kPlain, 0.18f,
     [] {
       return Scatter({{Glide(90, 38, 0.6, 1.5), 0, 0.8f}, {Rush(500, 150, 0.7, 0.2), 0, 0.7f}}, 12, 0.05, 0.7, 650,
                      0.35f);
     }},
    {"dead_ghost", 1.4, kSoft, 0.4f,
     [] {
       return Gestures{{Glide(880, 300, 0.9, 0.15), 0, 0.5f}, {Rush(1200, 5000, 0.9, 0.4, 3), 0, 0.2f}};
     }},
    {"dead_giant", 2.2, kStrong, 0.3f,
     [] {
       // The roar is still dying away when the body hits the ground at 1.05; the last two gestures
       // are that fall.
       return Gestures{{Glide(150, 42, 1.3, 2.8), 0, 0.8f},
                       {Rush(700, 200, 1.2, 0.15, 1.5), 0, 0.5f},
                       {Glide(100, 30, 0.6), 1.05, 1},
                       {Rush(900, 120, 0.6, 0.03, 0.7), 1.05, 1}};
     }},
};

// What the hero's hands do to the things of the world, and how a run ends.
constexpr Recipe kThingSounds[] = {
    {"knock", 0.55, kSoft, 0.1f,
     [] {
       Gestures gestures;
       for (const double at : {0.0, 0.17}) {
         gestures.push_back({Glide(310, 220, 0.08), at, 0.8f});
         gestures.push_back({Rush(1100, 800, 0.04, 0.05, 4), at, 0.35f});
       }
       return gestures;
     }},
    {"chain", 0.8, kSoft, 0.12f,
     [] {
       Gestures gestures = {{Glide(170, 110, 0.1), 0, 0.3f}};
       // Steps through the links out of order: 1500, 2190, 2880, 1960, 2650, 1730, 2420 and 1500
       // again.
       for (int i = 0; i < 8; ++i) gestures.push_back({Metal(1500 + 230 * (i * 3 % 7), 0.03), 0.05 * i, 0.35f});
       return gestures;
     }},
    {"paper", 0.5, kSoft - 3, 0.04f,
     [] {
       return Scatter({{Rush(2200, 4800, 0.16, 0.6), 0, 0.5f}, {Rush(4200, 2400, 0.16, 0.2), 0.17, 0.4f}}, 6, 0.02, 0.3,
                      3800, 0.08f);
     }},
    {"glass", 0.6, kSoft - 3, 0.1f,
     [] {
       return Gestures{{Metal(3300, 0.07), 0, 0.5f}, {Metal(3700, 0.05), 0.09, 0.3f}};
     }},
    {"stairs", 0.8, kSoft, 0.2f,
     [] {
       Gestures gestures;
       for (int i = 0; i < 4; ++i) {
         gestures.push_back({Glide(170 - 14 * i, 80, 0.07), 0.14 * i, 0.7f});
         gestures.push_back({Rush(1200, 500, 0.06, 0.15, 0.8), 0.14 * i, 0.45f});
       }
       return gestures;
     }},
    {"defeat", 3, kPlain, 0.3f,
     [] {
       Gestures gestures = {{Note(Drum, 33), 0.9, 0.5f}};
       static constexpr int kFall[] = {69, 67, 65, 62};
       // The fourth note starts at 0.9 together with the drum and is held for a second. It is a D,
       // over the D minor chord of the strings.
       for (int i = 0; i < 4; ++i) gestures.push_back({Note(Flute, kFall[i], i < 3 ? 0.26 : 1), 0.3 * i, 0.25f});
       for (int midi : {50, 53, 57}) gestures.push_back({Note(Strings, midi, 1.1), 0.8, 0.3f});
       return gestures;
     }},
};

// What goes on for as long as the hero stands near: these are loops without a joint, and stay below the music.
constexpr double kNear = -29;
// Here the seconds are the length of one turn of the loop. Gestures may run past it, but have to
// die away within the time that WriteLoop adds.
constexpr Recipe kPlaceSounds[] = {
    {"near_fire", 6, kNear, 0.05f,
     [] {
       Gestures gestures;
       for (int i = 0; i < 6; ++i) {
         gestures.push_back({Rush(160, 300, 3, 0.5, 0.7), 1.0 * i, 0.7f});
         // The clicks in each second number 3, 4, 5, 6, 3 and 4, and their start shifts a little,
         // so the crackling has no beat. The list is moved in and handed back, which spares
         // copying the buffers.
         gestures = Scatter(std::move(gestures), 3 + i * 5 % 4, i + 0.1 * (i % 3), 0.9, 2600, 0.07f);
       }
       return gestures;
     }},
    {"near_anvil", 4.4, kNear + 3, 0.2f,
     [] {
       // Two full blows and two light taps, then a rest until the loop turns. The metal and thud
       // of the blows are those of the "hammer" effect.
       return Gestures{{Metal(1180, 0.17), 0.1, 0.5f},   {Glide(240, 90, 0.12), 0.1, 0.5f},
                       {Metal(1180, 0.17), 1.0, 0.45f},  {Glide(240, 90, 0.12), 1.0, 0.45f},
                       {Metal(1240, 0.08), 1.45, 0.18f}, {Metal(1240, 0.06), 1.62, 0.1f}};
     }},
    // The bard tries a few notes. They are of the scale of the village's tune, and fit all its chords.
    {"near_lute", 8, kNear + 3, 0.2f,
     [] {
       static constexpr std::pair<double, int> kNotes[] = {{0.2, 55}, {0.45, 62}, {0.7, 67}, {1.15, 69}, {1.6, 71},
                                                           {4.2, 74}, {4.45, 71}, {4.7, 69}, {5.15, 64}, {5.6, 67}};
       Gestures gestures;
       for (const auto& [at, midi] : kNotes) gestures.push_back({Note(Lute, midi, 0.8), at, 0.5f});
       return gestures;
     }},
    {"near_drip", 5, kNear - 3, 0.3f,
     [] {
       // The drops fall 1.8 s and 1.1 s apart, and 2.1 s pass from the last one to the first of
       // the next turn.
       return Gestures{{Glide(620, 1500, 0.06), 0.3, 0.5f},
                       {Glide(540, 1300, 0.06), 2.1, 0.4f},
                       {Glide(700, 1700, 0.05), 3.2, 0.3f}};
     }},
};

void WriteLoop(const std::string& path, const Recipe& recipe) {
  // Leaves space for what still sounds when the loop ends: the last rush of near_fire starts at 5
  // and lasts until 8, in a loop of 6. There is no fade as in Write, since it would be heard as a
  // dip at every turn.
  constexpr double kRingsOn = 3;
  Mix mix(recipe.seconds + kRingsOn);
  for (const Gesture& gesture : recipe.gestures()) mix.Add(gesture.sound, gesture.at, gesture.volume, 0, recipe.room);
  mix.AddRoom();
  mix.Loop(recipe.seconds);
  mix.Master(recipe.loudness);
  mix.Write(path, false);
}

void WriteOnce(const std::string& path, const Recipe& recipe) {
  Write(path, recipe.seconds, recipe.loudness, recipe.room, recipe.gestures());
}

// The usual pitch of each speaker, which the functions above raise or lower.
constexpr int kWoman = 290, kMan = 150, kGoblin = 430;

}  // namespace

std::vector<Sound> WorldSounds() {
  std::vector<Sound> sounds;
  // The functions keep a reference to their recipe, which works because the tables live as long as
  // the program. A recipe made on the spot would be gone by the time its sound is written.
  const auto add = [&](std::span<const Recipe> recipes, auto write) {
    for (const Recipe& recipe : recipes)
      sounds.push_back({recipe.name, [&recipe, write](const std::string& path) { write(path, recipe); }});
  };
  add(kFightSounds, WriteOnce);
  add(kThingSounds, WriteOnce);
  // The places need WriteLoop: WriteOnce would fade them out at the end.
  add(kPlaceSounds, WriteLoop);
  return sounds;
}

// The list is built at the first call and kept, so the reference stays valid; WorldSounds makes a
// new list each time.
const std::vector<Sound>& Effects() {
  static const std::vector<Sound> effects = {
      {"click",
       [](const std::string& path) {
         Write(path, 0.12, kSoft, 0.02f, {{Glide(1500, 900, 0.05), 0, 0.6f}, {Rush(3000, 2000, 0.015, 0.1), 0, 0.4f}});
       }},
      {"press",
       [](const std::string& path) {
         Write(path, 0.2, kSoft, 0.03f, {{Glide(700, 520, 0.07), 0, 0.7f}, {Glide(1050, 1040, 0.09), 0.045, 0.5f}});
       }},
      {"message",
       [](const std::string& path) {
         Write(path, 1.1, kSoft, 0.2f, {{Note(Bell, 76), 0, 0.5f}, {Note(Bell, 83), 0.11, 0.5f}});
       }},
      {"reward",
       [](const std::string& path) {
         // The bells climb a C major chord in steps of 0.08 s, and the harp's C joins the last of
         // them.
         Write(path, 1.8, kPlain, 0.25f,
               {{Note(Bell, 79), 0, 0.4f},
                {Note(Bell, 84), 0.08, 0.4f},
                {Note(Bell, 88), 0.16, 0.4f},
                {Note(Bell, 91), 0.24, 0.5f},
                {Note(Harp, 72), 0.24, 0.4f},
                {Rush(6000, 9000, 0.7, 0.3), 0.2, 0.05f}});
       }},
      {"error",
       [](const std::string& path) {
         Write(path, 0.45, kSoft, 0.05f, {{Note(Brass, 56, 0.06), 0, 0.5f}, {Note(Brass, 50, 0.12), 0.12, 0.5f}});
       }},
      {"hit",
       [](const std::string& path) {
         Write(path, 0.3, kPlain, 0.05f, {{Glide(190, 55, 0.2), 0, 0.9f}, {Rush(1900, 500, 0.09, 0.05), 0, 0.9f}});
       }},
      {"critical",
       [](const std::string& path) {
         Write(path, 0.8, kStrong, 0.12f,
               {{Glide(230, 45, 0.32), 0, 1},
                {Rush(4500, 600, 0.16, 0.04), 0, 1},
                {Metal(980, 0.14), 0.005, 0.25f},
                {Rush(1200, 300, 0.3, 0.1), 0.04, 0.5f}});
       }},
      {"slash",
       [](const std::string& path) {
         Write(path, 0.35, kPlain, 0.06f,
               {{Rush(900, 6500, 0.2, 0.55, 1.6), 0, 0.8f}, {Metal(2900, 0.05), 0.1, 0.05f}});
       }},
      {"cast",
       [](const std::string& path) {
         // The rush is loudest at 0.8 * 0.6 = 0.48 s, just when the second bell strikes.
         Write(path, 1.2, kPlain, 0.25f,
               {{Rush(500, 5000, 0.6, 0.8, 2), 0, 0.5f},
                {Glide(330, 990, 0.55, 0.6), 0, 0.2f},
                {Note(Bell, 81), 0.42, 0.25f},
                {Note(Bell, 88), 0.48, 0.25f}});
       }},
      {"heal",
       [](const std::string& path) {
         std::vector<Gesture> gestures = {{Note(Flute, 72, 0.7), 0.05, 0.15f}, {Note(Flute, 79, 0.6), 0.15, 0.12f}};
         static constexpr int kScale[] = {67, 69, 72, 74, 76, 79, 81, 84};
         for (int i = 0; i < 8; ++i) gestures.push_back({Note(Harp, kScale[i], 0.3), i * 0.06, 0.45f});
         Write(path, 1.7, kPlain, 0.3f, gestures);
       }},
      {"coin",
       [](const std::string& path) {
         Write(path, 0.6, kSoft, 0.08f, {{Metal(2350, 0.06), 0, 0.4f}, {Metal(3120, 0.10), 0.065, 0.5f}});
       }},
      {"drop",
       [](const std::string& path) {
         // The thing bounces: the knocks come after 0.14 s and then 0.08 s, each shorter and
         // weaker.
         Write(path, 0.4, kSoft, 0.05f,
               {{Glide(300, 140, 0.08), 0, 0.7f},
                {Rush(1500, 900, 0.03, 0.1), 0, 0.4f},
                {Glide(330, 170, 0.06), 0.14, 0.35f},
                {Glide(350, 190, 0.05), 0.22, 0.15f}});
       }},
      {"equip",
       [](const std::string& path) {
         Write(path, 0.5, kSoft, 0.06f,
               {{Rush(1200, 2600, 0.14, 0.5), 0, 0.4f},
                {Metal(1250, 0.05), 0.12, 0.3f},
                {Glide(260, 150, 0.08), 0.12, 0.5f}});
       }},
      {"hammer",
       [](const std::string& path) {
         Write(
             path, 1.0, kPlain, 0.15f,
             {{Metal(1180, 0.17), 0, 0.5f}, {Glide(240, 90, 0.12), 0, 0.8f}, {Rush(5000, 2500, 0.03, 0.05), 0, 0.5f}});
       }},
      {"door",
       [](const std::string& path) {
         // The door shuts at 0.42, after the last tick of the hinge at about 0.39. The shrinking
         // steps could add up to 0.034 / 0.045, about 0.76 s, so they do pass 0.4 and the loop
         // ends. With a factor below 0.915 they would never get there.
         std::vector<Gesture> gestures = {{Glide(110, 48, 0.35), 0.42, 1}, {Rush(700, 200, 0.2, 0.05), 0.42, 0.8f}};
         // The hinge: ticks of old wood, quicker and quicker.
         for (double at = 0, step = 0.034; at < 0.4; at += step, step *= 0.955)
           gestures.push_back({Rush(900 + 900 * at, 700, 0.02, 0.1, 5), at, static_cast<float>(0.10 + 0.2 * at)});
         Write(path, 1.0, kPlain, 0.2f, gestures);
       }},
      {"portal",
       [](const std::string& path) {
         Write(path, 2.0, kPlain, 0.35f,
               {{Rush(250, 2400, 1.1, 0.7, 3), 0, 0.7f},
                {Rush(3000, 400, 0.9, 0.2, 3), 0.6, 0.5f},
                {Glide(110, 440, 1.2, 1.2), 0, 0.25f},
                {Note(Bell, 74), 0.8, 0.25f},
                {Note(Bell, 81), 0.88, 0.2f}});
       }},
      {"footstep",
       [](const std::string& path) {
         Write(path, 0.16, kSoft - 3, 0.03f,
               {{Glide(130, 70, 0.07), 0, 0.7f}, {Rush(1100, 500, 0.07, 0.15, 0.8), 0.005, 0.5f}});
       }},
      {"level_up",
       [](const std::string& path) {
         std::vector<Gesture> gestures = {{Rush(3000, 9000, 1.2, 0.5), 0.25, 0.06f}};
         static constexpr int kRise[] = {67, 72, 76, 79};
         // The first three notes are short and lead to the fourth, which is held from 0.33 on.
         for (int i = 0; i < 4; ++i) gestures.push_back({Note(Brass, kRise[i], i < 3 ? 0.09 : 0.8), i * 0.11, 0.35f});
         for (int midi : {60, 64, 72}) gestures.push_back({Note(Strings, midi, 0.9), 0.3, 0.25f});
         // The bells ring 84, 88, 91, 95 and 99: steps of four, but for the one of three that the
         // comparison makes.
         for (int i = 0; i < 5; ++i) gestures.push_back({Note(Bell, 84 + i * 4 - (i > 1), 0.1), 0.4 + i * 0.07, 0.15f});
         Write(path, 2.4, kPlain, 0.25f, gestures);
       }},
      {"monster_dead",
       [](const std::string& path) {
         Write(path, 1.1, kPlain, 0.15f,
               {{Glide(360, 75, 0.6, 2.2), 0, 0.7f},
                {Rush(1200, 250, 0.55, 0.1, 2), 0, 0.4f},
                {Rush(500, 1800, 0.35, 0.15, 0.8), 0.5, 0.6f}});
       }},
      {"monster_roar",
       [](const std::string& path) {
         // Two rough tones, about a fifth apart at 95 and 142, make one large throat.
         Write(path, 1.6, kStrong, 0.25f,
               {{Glide(95, 60, 1.2, 2.8), 0, 0.8f},
                {Glide(142, 84, 1.1, 2.4), 0.03, 0.5f},
                {Rush(500, 300, 1.2, 0.25, 1.5), 0, 0.6f}});
       }},
      {"goblin_laugh", Laugh<kGoblin>},
      {"man_attack", Attack<kMan>},
      {"man_hurt", Hurt<kMan>},
      {"man_laugh", Laugh<kMan>},
      {"man_ward", Ward<kMan>},
      {"man_wonder", Wonder<kMan>},
      {"woman_attack", Attack<kWoman>},
      {"woman_hurt", Hurt<kWoman>},
      {"woman_laugh", Laugh<kWoman>},
      {"woman_ward", Ward<kWoman>},
      {"woman_wonder", Wonder<kWoman>}};
  return effects;
}
