/*
 * Builds two tables of recipes, one for single sounds of things being handled and one for loops
 * that play near a place. A recipe's function lays short gestures over one another, giving each a
 * start in seconds and a strength, and the rest of the row holds the name, length and loudness.
 * ThingSounds turns both tables into one list, which main filters by name and writes out as one
 * file per sound. The pitches and times come from fixed numbers and small formulas in the loop
 * counter, so no gesture depends on another recipe.
 */
#include "tools/sounds/Gestures.h"

namespace {

// A lower number is softer: things dropped and coins sit 8 and 7 below what is merely handled.
constexpr Level kHandled{-26}, kOpened{-25}, kWorked{-24}, kDropped{-34}, kCoin{-33};
// What goes on for as long as the hero stands near stays below the music.
constexpr Level kNear{-33};

// What the hero's hands do to the things of the world.
const Recipe kThingSounds[] = {
    {"coin", 0.6, kCoin, 0.08f,
     [] {
       return Gestures{{Metal(2350, 0.06), 0, 0.4f}, {Metal(3120, 0.10), 0.065, 0.5f}};
     }},
    {"purse", 0.9, kHandled, 0.08f,
     [] {
       Gestures gestures = {{Rush(900, 700, 0.08, 0.1), 0, 0.5f}};
       // The remainder shuffles the pitches so that the coins don't climb like a scale: 2100,
       // 2840, 3580, 2470, 3210, 2100, starting from 0.03 to 0.305 seconds.
       for (int i = 0; i < 6; ++i) gestures.push_back({Metal(2100 + 370 * (i * 2 % 5), 0.05), 0.03 + 0.055 * i, 0.3f});
       return gestures;
     }},
    // A monster may drop a dozen things at once.
    {"drop", 1.2, kDropped, 0.05f,
     [] {
       // The bounces come closer together, after 0.14 and then 0.08 seconds, each a little higher
       // and weaker than the one before.
       return Gestures{{Glide(620, 340, 0.08), 0, 0.7f},
                       {Rush(1500, 900, 0.03, 0.1), 0, 0.5f},
                       {Glide(650, 370, 0.06), 0.14, 0.35f},
                       {Glide(680, 390, 0.05), 0.22, 0.15f}};
     }},
    // Something rare lies on the floor. In a raid it does every second, so that it is soft, and keeps silent after.
    {"find",
     6,
     {-29},
     0.3f,
     [] {
       return Gestures{
           {Note(Bell, 86, 0.1), 0, 0.4f}, {Note(Bell, 93, 0.1), 0.12, 0.3f}, {Note(Harp, 74, 0.3), 0, 0.3f}};
     }},
    {"equip", 0.5, kHandled, 0.06f,
     [] {
       return Gestures{{Rush(1200, 2600, 0.14, 0.5), 0, 0.4f},
                       {Metal(1250, 0.05), 0.12, 0.3f},
                       {Glide(560, 350, 0.08), 0.12, 0.4f}};
     }},
    {"hammer", 1.0, kWorked, 0.15f,
     [] {
       return Gestures{
           {Metal(1180, 0.17), 0, 0.5f}, {Glide(240, 90, 0.12), 0, 0.5f}, {Rush(5000, 2500, 0.03, 0.05), 0, 0.5f}};
     }},
    {"heal", 1.7, kWorked, 0.3f,
     [] {
       Gestures gestures = {{Note(Flute, 72, 0.7), 0.05, 0.15f}, {Note(Flute, 79, 0.6), 0.15, 0.12f}};
       // The flute's 72 and 79 are both in this scale, so the held notes agree with the run above
       // them.
       static constexpr int kScale[] = {67, 69, 72, 74, 76, 79, 81, 84};
       // The count must match the table. The last note starts at 0.42 seconds, while the flutes
       // are still held.
       for (int i = 0; i < 8; ++i) gestures.push_back({Note(Harp, kScale[i], 0.3), i * 0.06, 0.45f});
       return gestures;
     }},
    {"door", 1.0, kOpened, 0.2f,
     [] {
       Gestures gestures = {{Glide(110, 48, 0.35), 0.42, 0.5f},
                            {Rush(1200, 650, 0.2, 0.05, 1), 0.42, 3},
                            {Glide(820, 560, 0.07), 0.42, 0.4f}};
       // The hinge: ticks of old wood, quicker and quicker.
       for (double at = 0, step = 0.034; at < 0.4; at += step, step *= 0.955)
         gestures.push_back({Rush(900 + 900 * at, 700, 0.02, 0.1, 5), at, static_cast<float>(0.2 + 0.4 * at)});
       return gestures;
     }},
    {"portal", 2.0, kOpened, 0.35f,
     [] {
       return Gestures{{Rush(450, 2400, 1.1, 0.7, 3), 0, 0.7f},
                       {Rush(3000, 500, 0.9, 0.2, 3), 0.6, 0.5f},
                       {Glide(110, 440, 1.2, 1.2), 0, 0.25f},
                       {Note(Bell, 74), 0.8, 0.25f},
                       {Note(Bell, 81), 0.88, 0.2f}};
     }},
    // Away, and a last spark where the hero stood.
    {"portal_enter", 1.4, kWorked, 0.35f,
     [] {
       // The two bells are those of the portal an octave higher, and come in as the sweep ends.
       return Gestures{{Rush(600, 5200, 0.5, 0.9, 2.5), 0, 0.8f},
                       {Glide(330, 1320, 0.5, 0.4), 0, 0.25f},
                       {Note(Bell, 86), 0.48, 0.3f},
                       {Note(Bell, 93), 0.54, 0.2f}};
     }},
    {"stairs", 0.8, kOpened, 0.2f,
     [] {
       Gestures gestures;
       // Four steps, 0.14 seconds apart, each starting lower: the glides begin at 170, 156, 142
       // and 128 and all fall to 80.
       for (int i = 0; i < 4; ++i) {
         gestures.push_back({Glide(170 - 14 * i, 80, 0.07), 0.14 * i, 0.4f});
         gestures.push_back({Rush(1400 - 90 * i, 800, 0.08, 0.15, 0.9), 0.14 * i, 2});
       }
       return gestures;
     }},
    {"knock", 0.55, kHandled, 0.1f,
     [] {
       Gestures gestures;
       for (const double at : {0.0, 0.17}) {
         gestures.push_back({Glide(690, 520, 0.08), at, 0.8f});
         gestures.push_back({Rush(1200, 900, 0.05, 0.05, 4), at, 0.5f});
       }
       return gestures;
     }},
    {"stone", 0.4, kHandled, 0.1f,
     [] {
       return Gestures{{Glide(190, 80, 0.12), 0, 0.4f},
                       {Rush(1500, 900, 0.1, 0.05, 1), 0, 2.5f},
                       {Rush(2100, 1500, 0.04, 0.1, 4), 0.1, 0.4f}};
     }},
    {"chain", 0.8, kHandled, 0.12f,
     [] {
       Gestures gestures = {{Glide(170, 110, 0.1), 0, 0.3f}};
       // Multiplying by 3 modulo 7 visits all seven pitches before one returns: 1500, 2190, 2880,
       // 1960, 2650, 1730, 2420, and 1500 again.
       for (int i = 0; i < 8; ++i) gestures.push_back({Metal(1500 + 230 * (i * 3 % 7), 0.03), 0.05 * i, 0.35f});
       return gestures;
     }},
    {"paper", 0.5, kHandled, 0.04f,
     [] {
       return Scatter({{Rush(2200, 4800, 0.16, 0.6), 0, 0.5f}, {Rush(4200, 2400, 0.16, 0.2), 0.17, 0.4f}}, 6, 0.02, 0.3,
                      3800, 0.08f);
     }},
    {"glass", 0.6, kHandled, 0.1f,
     [] {
       return Gestures{{Metal(3300, 0.07), 0, 0.5f}, {Metal(3700, 0.05), 0.09, 0.3f}};
     }},
    {"crumble", 1.1, kWorked, 0.18f,
     [] {
       return Scatter({{Glide(90, 38, 0.6, 1.5), 0, 0.4f}, {Rush(1100, 650, 0.7, 0.2), 0, 1.5f}}, 14, 0.05, 0.7, 1000,
                      0.6f);
     }},
};

// These are loops without a joint.
const Recipe kPlaceSounds[] = {
    {"near_fire", 6, kNear, 0.05f,
     [] {
       Gestures gestures;
       for (int i = 0; i < 6; ++i) {
         // One rush starts every second, the last at 5, so the loop of 6 seconds has no second
         // without a fresh one.
         gestures.push_back({Rush(260, 500, 3, 0.5, 0.7), 1.0 * i, 0.7f});
         // The crackle changes from second to second so that no beat is heard: the first number
         // runs 3, 4, 5, 6, 3, 4 and the start is shifted by 0, 0.1 or 0.2. The list is handed
         // over and taken back, so the next turn builds on what Scatter returned.
         gestures = Scatter(std::move(gestures), 3 + i * 5 % 4, i + 0.1 * (i % 3), 0.9, 2600, 0.1f);
       }
       return gestures;
     },
     1, true},
    {"near_anvil",
     4.4,
     {-30},
     0.2f,
     [] {
       // The two heavy strokes use the metal and the thud of "hammer"; change them together if
       // both should stay the same anvil. After the last light tap at 1.62 the smith rests until
       // the loop comes round.
       return Gestures{{Metal(1180, 0.17), 0.1, 0.5f},   {Glide(240, 90, 0.12), 0.1, 0.5f},
                       {Metal(1180, 0.17), 1.0, 0.45f},  {Glide(240, 90, 0.12), 1.0, 0.45f},
                       {Metal(1240, 0.08), 1.45, 0.18f}, {Metal(1240, 0.06), 1.62, 0.1f}};
     },
     1,
     true},
    // The bard tries a few notes. They are of the scale of the village's tune, and fit all its chords.
    {"near_lute",
     8,
     {-30},
     0.2f,
     [] {
       // Two phrases with a rest between 1.6 and 4.2. The last note starts at 5.6 and is held 0.8,
       // which leaves over a second and a half for it to ring before the loop ends at 8.
       static constexpr std::pair<double, int> kNotes[] = {{0.2, 55}, {0.45, 62}, {0.7, 67}, {1.15, 69}, {1.6, 71},
                                                           {4.2, 74}, {4.45, 71}, {4.7, 69}, {5.15, 64}, {5.6, 67}};
       Gestures gestures;
       for (const auto& [at, midi] : kNotes) gestures.push_back({Note(Lute, midi, 0.8), at, 0.5f});
       return gestures;
     },
     1,
     true},
    {"near_drip", 5, kNear, 0.3f,
     [] {
       // The gaps are uneven, 1.8, 1.1 and, across the joint of the loop, 2.1 seconds, so the
       // drops don't tick like a clock.
       return Gestures{{Glide(620, 1500, 0.06), 0.3, 0.5f},
                       {Glide(540, 1300, 0.06), 2.1, 0.4f},
                       {Glide(700, 1700, 0.05), 3.2, 0.3f}};
     },
     1, true},
};

}  // namespace

// Things come before places, each in the order of its table. The name becomes the file's name in
// main, so it must differ from those of all other sounds, or the later one is written to the same
// path.
std::vector<Sound> ThingSounds() {
  std::vector<Sound> sounds;
  Add(sounds, kThingSounds);
  Add(sounds, kPlaceSounds);
  return sounds;
}
