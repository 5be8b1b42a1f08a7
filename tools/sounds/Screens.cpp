/*
 * Holds the recipes for the sounds of the game's screens, from a click to the joys of a victory.
 * Each recipe's function builds a list of gestures, and a gesture is a finished sound, the second
 * at which it starts and its volume. Play adds runs of notes and chords to such a list.
 * ScreenSounds hands the whole table to Add, which fills the list of sounds it returns.
 */
#include "tools/sounds/Gestures.h"

namespace {

// Only the loudness heard is given, so the volume stays 1. Nearer to zero is louder: a joy stands
// 13 above a press.
constexpr Level kTouch{-28}, kPress{-33}, kNews{-25}, kReward{-22}, kJoy{-20};

// Appends one note for each MIDI number, the first at `at` and the others `step` seconds apart; a
// step of 0 makes a chord. The list goes in by value and comes back, so calls can be chained with
// std::move.
Gestures Play(Gestures gestures, Instrument instrument, std::initializer_list<int> notes, double at, double step,
              double held, float volume) {
  for (const int midi : notes) gestures.push_back({Note(instrument, midi, held), at, volume}), at += step;
  return gestures;
}

const Recipe kScreenSounds[] = {
    {"click", 0.12, kTouch, 0.02f,
     [] {
       return Gestures{{Glide(1500, 900, 0.05), 0, 0.6f}, {Rush(3000, 2000, 0.015, 0.1), 0, 0.4f}};
     }},
    // The wheel of fortune runs past a field: the game plays it at a twentieth.
    {"tick",
     0.12,
     {-37, 0.05},
     0,
     [] {
       // A volume of 0.05 takes 26 dB away, so to be heard at -37 the file needs about -11, less
       // the mix gain.
       return Gestures{{Glide(1300, 1000, 0.09), 0, 1}};
     }},
    // Somebody in the street says a line.
    {"chat",
     0.4,
     {-33, 0.25},
     0.1f,
     [] {
       return Gestures{{Glide(620, 880, 0.07), 0, 0.6f}, {Glide(760, 1100, 0.08), 0.09, 0.5f}};
     }},
    // With every blow.
    {"press", 0.2, kPress, 0.03f,
     [] {
       return Gestures{{Glide(700, 520, 0.07), 0, 0.7f}, {Glide(1050, 1040, 0.09), 0.045, 0.5f}};
     }},
    {"message", 1.1, kNews, 0.2f,
     [] {
       // The second note is a fifth above the first.
       return Gestures{{Note(Bell, 76), 0, 0.5f}, {Note(Bell, 83), 0.11, 0.5f}};
     }},
    {"error", 0.45, kNews, 0.05f,
     [] {
       // Falls by six semitones, and the lower note is held twice as long.
       return Gestures{{Note(Brass, 68, 0.06), 0, 0.5f}, {Note(Brass, 62, 0.12), 0.12, 0.5f}};
     }},
    {"reward", 1.8, kReward, 0.25f,
     [] {
       // The bells start at 0, 0.08, 0.16 and 0.24, so the harp's note falls together with the
       // last of them.
       return Play({{Note(Harp, 72), 0.24, 0.4f}, {Rush(6000, 9000, 0.7, 0.3), 0.2, 0.05f}}, Bell, {79, 84, 88, 91}, 0,
                   0.08, 0.1, 0.4f);
     }},
    // Somebody asks for something: a sheet is unrolled, and a harp waits for the answer.
    {"quest_begin", 1.4, kReward, 0.25f,
     [] {
       return Play({{Rush(2200, 4600, 0.2, 0.6), 0, 0.25f}}, Harp, {67, 72, 74, 79}, 0.14, 0.13, 0.5, 0.45f);
     }},
    // The last blow on the anvil, and what was made shines.
    {"forged",
     1.8,
     {-22},
     0.25f,
     [] {
       return Play({{Metal(1180, 0.17), 0, 0.45f},
                    {Rush(5000, 2500, 0.03, 0.05), 0, 0.5f},
                    {Rush(5000, 9000, 0.8, 0.4), 0.2, 0.06f}},
                   Bell, {81, 85, 88, 93}, 0.16, 0.07, 0.1, 0.3f);
     }},
    {"treasure", 1.5, kReward, 0.25f,
     [] {
       Gestures gestures = Play({}, Harp, {72, 76, 79, 84}, 0, 0.06, 0.5, 0.45f);
       // The factor i * 3 % 7 runs 0, 3, 6, 2, 5, 1, 4, 0, 3, so the pitches leap about (2100,
       // 3030, 3960, 2720 and so on) instead of climbing.
       for (int i = 0; i < 9; ++i) gestures.push_back({Metal(2100 + 310 * (i * 3 % 7), 0.05), 0.1 + 0.06 * i, 0.22f});
       return gestures;
     }},
    {"round_won",
     1.2,
     {-22},
     0.25f,
     [] {
       // Each drum beat falls on a brass note, at 0 and at 0.2; change the step and both must
       // move.
       return Play({{Note(Drum, 41), 0, 0.14f}, {Note(Drum, 41), 0.2, 0.18f}}, Brass, {67, 74}, 0, 0.2, 0.18, 0.35f);
     }},
    // Five joys, each with a voice of its own: a rise of brass; a call of horns over the fields; kettle-drums and a wide
    // chord; a herald; a harp that runs into the light.
    {"level_up", 2.4, kJoy, 0.25f,
     [] {
       // The held 79 at 0.33 is the fourth step of the brass run below, whose notes start at 0,
       // 0.11 and 0.22.
       Gestures gestures = {{Rush(3000, 9000, 1.2, 0.5), 0.25, 0.06f}, {Note(Brass, 79, 0.8), 0.33, 0.35f}};
       gestures = Play(std::move(gestures), Brass, {67, 72, 76}, 0, 0.11, 0.09, 0.35f);
       gestures = Play(std::move(gestures), Strings, {60, 64, 72}, 0.3, 0, 0.9, 0.25f);
       return Play(std::move(gestures), Bell, {84, 88, 91, 95, 99}, 0.4, 0.07, 0.1, 0.15f);
     }},
    {"stage_won", 2.0, kJoy, 0.3f,
     [] {
       Gestures gestures = {{Note(Brass, 65, 0.14), 0, 0.3f},
                            {Note(Brass, 69, 0.14), 0, 0.25f},
                            {Note(Brass, 72, 0.75), 0.22, 0.35f},
                            {Note(Brass, 69, 0.75), 0.22, 0.25f}};
       // Steps of 0.035 make a strum that begins with the long brass notes at 0.22 and ends at
       // 0.395.
       return Play(std::move(gestures), Lute, {53, 60, 65, 69, 72, 77}, 0.22, 0.035, 0.9, 0.4f);
     }},
    {"boss_won",
     3.6,
     {-18},
     0.35f,
     [] {
       // Strokes at 0, 0.17 and 0.34: the first two carry the short brass notes, the third the
       // wide brass chord.
       Gestures gestures = Play({}, Drum, {38, 38, 33}, 0, 0.17, 0.1, 0.8f);
       gestures = Play(std::move(gestures), Brass, {62, 62}, 0, 0.17, 0.1, 0.3f);
       gestures = Play(std::move(gestures), Brass, {57, 62, 66, 69, 74}, 0.34, 0, 1.5, 0.25f);
       gestures = Play(std::move(gestures), Strings, {62, 66, 69, 74, 78}, 0.3, 0, 1.7, 0.2f);
       return Play(std::move(gestures), Bell, {86, 90, 93, 98}, 0.6, 0.16, 0.1, 0.16f);
     }},
    {"duel_won", 2.4, kJoy, 0.2f,
     [] {
       Gestures gestures;
       // A roll that swells from 0.12 to 0.37 and ends at 0.25, just before the brass enters at
       // 0.3.
       for (int i = 0; i < 6; ++i)
         gestures.push_back({Note(Snare, 55), 0.05 * i, 0.12f + 0.05f * static_cast<float>(i)});
       gestures = Play(std::move(gestures), Brass, {70, 70, 70}, 0.3, 0.1, 0.07, 0.4f);
       return Play(std::move(gestures), Brass, {77, 74, 82}, 0.62, 0.22, 0.2, 0.4f);
     }},
    {"legend_find", 2.8, kJoy, 0.4f,
     [] {
       // Twelve notes 0.055 apart end at 0.605; the bells enter at 0.66, where a thirteenth would
       // have come.
       Gestures gestures = Play({{Rush(4000, 10000, 1.4, 0.4), 0.3, 0.06f}}, Harp,
                                {67, 69, 71, 73, 74, 76, 78, 79, 81, 83, 85, 86}, 0, 0.055, 0.6, 0.35f);
       gestures = Play(std::move(gestures), Strings, {67, 71, 74, 81}, 0.5, 0, 1.2, 0.12f);
       return Play(std::move(gestures), Bell, {91, 97, 98, 103}, 0.66, 0.11, 0.1, 0.22f);
     }},
    {"defeat",
     3,
     {-22},
     0.3f,
     [] {
       // The flute's 74 at 0.9 ends the fall of 81, 79 and 77 and meets the drum. The strings
       // start at 0.8 because they need 0.28 s to swell.
       Gestures gestures = {{Note(Drum, 33), 0.9, 0.4f}, {Note(Flute, 74, 1), 0.9, 0.3f}};
       gestures = Play(std::move(gestures), Flute, {81, 79, 77}, 0, 0.3, 0.26, 0.3f);
       return Play(std::move(gestures), Strings, {62, 65, 69, 74}, 0.8, 0, 1.1, 0.3f);
     }},
};

}  // namespace

std::vector<Sound> ScreenSounds() {
  std::vector<Sound> sounds;
  Add(sounds, kScreenSounds);
  return sounds;
}
