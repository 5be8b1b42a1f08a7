/*
 * Builds the short sounds of a fight from a table of recipes, and the heroes' voices from one set
 * of recipes that is tuned to a speaker's pitch. A recipe names its length, level and room and
 * holds a function that lays gestures over each other, each with its start in seconds and its
 * volume. FightSounds passes the table and the voices to Add, which turns every recipe into as
 * many named sounds as it has siblings. Nothing is synthesised at that point: a recipe's function
 * runs only when its sound is written to a path.
 */
#include "tools/sounds/Gestures.h"

namespace {

// At the volumes that the code asks for: Blow::kThudVolume and kVoiceVolume, a monster's cry, a footstep.
constexpr Level kBlow{-23, 0.3}, kCritical{-20, 0.3}, kDeath{-23, 0.33}, kCry{-26, 0.5}, kStep{-30, 0.5};
constexpr Level kSwing{-25}, kSpell{-27}, kMiss{-31}, kSpoken{-27}, kHeavy{-23}, kGreat{-20};

// Blows are air, shots are tones that leave, spells take their time, hits are short, deaths fall. What is to be felt has
// its weight below 200 Hz and its edge between 500 and 1500, where a phone begins.
const Recipe kFightSounds[] = {
    {"slash", 0.35, kSwing, 0.06f,
     [] {
       // The rush peaks at 0.55 of its 0.2 s, so at 0.11 s, just after the metal starts. Metal
       // sounds for five times its ring, here 0.25 s, and so ends with the recipe at 0.35 s.
       return Gestures{{Rush(900, 6500, 0.2, 0.55, 1.6), 0, 0.8f}, {Metal(2900, 0.05), 0.1, 0.05f}};
     },
     3},
    {"swing_heavy", 0.5, kSwing, 0.08f,
     [] {
       return Gestures{{Rush(400, 1900, 0.36, 0.65, 1.5), 0, 0.9f}, {Glide(90, 140, 0.3), 0.05, 0.2f}};
     },
     3},
    {"punch", 0.25, kSwing, 0.04f,
     [] {
       return Gestures{{Rush(700, 1600, 0.1, 0.7, 1.2), 0, 1.5f}, {Glide(720, 360, 0.07), 0.09, 0.4f}};
     }},
    {"sidestep", 0.3, kSpell, 0.05f,
     [] {
       return Gestures{{Rush(2600, 900, 0.2, 0.25, 1.4), 0, 0.7f}, {Rush(700, 500, 0.06, 0.1), 0.15, 0.4f}};
     }},
    // Nothing is cut: a sleeve flaps twice.
    {"miss", 0.3, kMiss, 0.03f,
     [] {
       // The flaps last 0.07 and 0.09 s and the second starts at 0.085 s, which leaves a gap of 15
       // ms; the faint glide from 0.02 to 0.15 s bridges it.
       return Gestures{{Rush(820, 520, 0.07, 0.3, 1.5), 0, 0.8f},
                       {Rush(700, 430, 0.09, 0.3, 1.5), 0.085, 0.6f},
                       {Glide(760, 540, 0.13), 0.02, 0.1f}};
     }},
    {"claw", 0.35, kSwing, 0.05f,
     [] {
       // Three strokes start 0.05 s apart but last at least 0.09 s, so they overlap; each begins
       // 400 Hz above the one before.
       return Gestures{{Rush(2200, 900, 0.09, 0.2, 3), 0, 0.6f},
                       {Rush(2600, 1000, 0.09, 0.2, 3), 0.05, 0.6f},
                       {Rush(3000, 1100, 0.12, 0.2, 3), 0.1, 0.6f}};
     },
     2},
    {"bite", 0.35, kSwing, 0.04f,
     [] {
       return Scatter({{Glide(170, 260, 0.13, 2.4), 0, 0.5f}, {Glide(620, 240, 0.05), 0.13, 0.8f}}, 3, 0.13, 0.05, 2400,
                      0.4f);
     },
     2},
    {"throw", 0.35, kSpell, 0.05f,
     [] {
       return Gestures{{Rush(500, 1500, 0.1, 0.6, 2), 0, 0.7f}, {Glide(620, 1150, 0.2), 0.07, 0.16f}};
     },
     2},
    {"shot", 0.4, kSpell, 0.12f,
     [] {
       return Gestures{{Rush(3000, 500, 0.06, 0.03, 0.8), 0, 1}, {Glide(1800, 500, 0.2), 0.01, 0.3f}};
     },
     2},
    {"bolt", 0.55, kSwing, 0.15f,
     [] {
       return Gestures{{Glide(1500, 420, 0.24, 0.5), 0, 0.5f},
                       {Rush(5000, 1800, 0.2, 0.15, 3), 0, 0.25f},
                       {Note(Bell, 93, 0.05), 0.01, 0.12f}};
     },
     3},
    {"cast", 1.2, kSpell, 0.25f,
     [] {
       // The rush swells up to 0.8 of its 0.6 s, which is 0.48 s: there the second bell strikes,
       // with the first 0.06 s ahead of it.
       return Gestures{{Rush(500, 5000, 0.6, 0.8, 2), 0, 0.5f},
                       {Glide(330, 990, 0.55, 0.6), 0, 0.2f},
                       {Note(Bell, 81), 0.42, 0.25f},
                       {Note(Bell, 88), 0.48, 0.25f}};
     }},
    {"fire", 0.9, kSpell, 0.12f,
     [] {
       return Scatter({{Rush(600, 1700, 0.6, 0.25, 0.7), 0, 1.8f}, {Glide(120, 70, 0.35, 1), 0.04, 0.25f}}, 12, 0.1,
                      0.6, 3200, 0.12f);
     },
     2},
    {"frost", 1.1, kSpell, 0.25f,
     [] {
       Gestures gestures = {{Rush(7000, 3500, 0.6, 0.2, 3), 0, 0.2f}};
       // Six strokes step down from 4200 to 2300 Hz, 0.055 s apart; the last starts at 0.275 s and
       // rings for 0.3 s, about as long as the rush.
       for (int i = 0; i < 6; ++i) gestures.push_back({Metal(4200 - 380 * i, 0.06), 0.055 * i, 0.25f});
       return gestures;
     },
     2},
    {"zap", 0.5, kSpell, 0.08f,
     [] {
       return Scatter({{Glide(130, 110, 0.32, 7), 0, 0.35f}, {Glide(2600, 700, 0.08, 3), 0, 0.3f}}, 14, 0, 0.3, 4800,
                      0.2f);
     },
     2},
    {"curse", 1.0, kSpell, 0.3f,
     [] {
       // The first two glides cross: they start at 392 and 415 Hz and end at 262 and 247, so the
       // one that begins higher ends lower.
       return Gestures{{Glide(392, 262, 0.7, 0.3), 0, 0.35f},
                       {Glide(415, 247, 0.7, 0.3), 0.04, 0.35f},
                       {Glide(1175, 740, 0.7, 0.3), 0.02, 0.2f},
                       {Rush(2400, 900, 0.6, 0.4, 4), 0, 0.5f}};
     },
     2},
    {"ward", 1.0, kSpell, 0.25f,
     [] {
       return Gestures{{Glide(220, 440, 0.25), 0, 0.4f}, {Metal(660, 0.16), 0.14, 0.3f}, {Note(Bell, 83), 0.16, 0.25f}};
     }},
    {"dizzy", 0.7, kSpell, 0.1f,
     [] {
       Gestures gestures = {{Glide(820, 380, 0.08), 0, 0.7f}};
       for (int i = 0; i < 3; ++i) gestures.push_back({Glide(2100, 2900, 0.08), 0.14 + 0.13 * i, 0.15f});
       return gestures;
     }},
    {"bubbles", 0.8, kSpell, 0.1f,
     [] {
       Gestures gestures;
       // The factor i * 3 % 5 runs 0, 3, 1, 4, 2, 0, 3, so the bubbles start at 300, 570, 390,
       // 660, 480, 300 and 570 Hz: an uneven row that is the same each time.
       for (int i = 0; i < 7; ++i) gestures.push_back({Glide(300 + 90 * (i * 3 % 5), 1000, 0.07), 0.08 * i, 0.4f});
       return gestures;
     }},
    {"hiss", 0.7, kSpell, 0.1f,
     [] {
       return Gestures{{Rush(5200, 2600, 0.55, 0.15, 1), 0, 0.6f}};
     },
     2},
    {"splat", 0.35, kSpell, 0.04f,
     [] {
       return Gestures{{Rush(1700, 500, 0.16, 0.08, 3), 0, 0.7f}, {Glide(300, 720, 0.07), 0.05, 0.4f}};
     },
     2},
    {"hit", 0.3, kBlow, 0.05f,
     [] {
       return Gestures{
           {Glide(190, 55, 0.2), 0, 0.5f}, {Rush(1500, 800, 0.12, 0.05, 0.9), 0, 3}, {Glide(980, 560, 0.06), 0, 0.4f}};
     },
     3},
    {"hit_sharp", 0.28, kBlow, 0.05f,
     [] {
       return Gestures{
           {Glide(240, 70, 0.14), 0, 0.4f}, {Rush(3600, 1000, 0.09, 0.04), 0, 1.5f}, {Glide(1300, 700, 0.05), 0, 0.4f}};
     },
     3},
    {"hit_dull", 0.32, kBlow, 0.05f,
     [] {
       return Gestures{{Glide(150, 48, 0.22), 0, 0.5f},
                       {Rush(1100, 650, 0.14, 0.05, 1), 0, 3.5f},
                       {Glide(720, 430, 0.08), 0, 0.6f}};
     },
     3},
    {"critical", 0.8, kCritical, 0.12f,
     [] {
       return Gestures{{Glide(230, 45, 0.32), 0, 0.7f},
                       {Rush(4500, 800, 0.2, 0.04), 0, 1.3f},
                       {Glide(1100, 420, 0.12), 0, 0.6f},
                       {Metal(980, 0.14), 0.005, 0.4f},
                       {Rush(1300, 600, 0.3, 0.1), 0.04, 0.7f}};
     },
     2},
    {"hit_wood", 0.3, kSpell, 0.06f,
     [] {
       return Gestures{{Glide(730, 480, 0.09), 0, 0.8f}, {Rush(1400, 1000, 0.05, 0.05, 4), 0, 0.4f}};
     }},
    {"break_wood", 0.8, kSwing, 0.12f,
     [] {
       return Scatter({{Glide(260, 70, 0.2), 0, 0.4f}, {Rush(2600, 900, 0.14, 0.04), 0, 2}}, 9, 0.05, 0.5, 1100, 0.4f);
     }},
    {"thud", 0.35, kSwing, 0.06f,
     [] {
       return Gestures{{Glide(140, 50, 0.22), 0, 0.5f}, {Rush(1050, 650, 0.14, 0.05, 1), 0, 3.5f}};
     }},
    {"slam", 0.7, kHeavy, 0.15f,
     [] {
       return Scatter({{Glide(120, 36, 0.45), 0, 0.7f},
                       {Rush(1300, 600, 0.3, 0.03, 0.8), 0, 2.6f},
                       {Glide(760, 300, 0.12), 0, 0.6f}},
                      7, 0.08, 0.35, 950, 0.4f);
     },
     2},
    {"stomp",
     0.6,
     {-26},
     0.2f,
     [] {
       return Gestures{{Glide(110, 40, 0.3), 0, 0.5f},
                       {Rush(1000, 600, 0.16, 0.05, 0.9), 0, 3.5f},
                       {Metal(760, 0.05), 0.02, 0.15f}};
     }},
    {"blast", 1.3, kGreat, 0.25f,
     [] {
       return Scatter({{Glide(100, 30, 0.8, 1), 0, 0.7f}, {Rush(2400, 400, 0.9, 0.02, 0.6), 0, 2}}, 10, 0.15, 0.7, 1500,
                      0.2f);
     }},
    {"monster_dead", 1.1, kDeath, 0.15f,
     [] {
       return Gestures{{Glide(620, 160, 0.6, 2.2), 0, 0.7f},
                       {Rush(1400, 500, 0.55, 0.1, 2), 0, 0.5f},
                       {Rush(600, 1800, 0.35, 0.15, 0.8), 0.5, 0.6f}};
     }},
    {"dead_squish", 0.7, kDeath, 0.08f,
     [] {
       return Gestures{{Glide(820, 220, 0.3, 0.8), 0, 0.6f},
                       {Rush(1700, 550, 0.3, 0.1, 3), 0, 0.6f},
                       {Glide(350, 1000, 0.06), 0.34, 0.4f}};
     }},
    {"dead_yelp", 0.7, kDeath, 0.1f,
     [] {
       // The pitch falls to 0.4 of 620 Hz, 248 Hz, while the mouth shuts; the low thump starts at
       // 0.34 s, just before the voice stops at 0.38 s.
       return Gestures{{Voice(620, 0.4, 0.38, 0.9, 0.1), 0, 0.9f}, {Glide(140, 55, 0.16), 0.34, 0.4f}};
     }},
    {"dead_bones", 0.9, kDeath, 0.1f,
     [] {
       // The clicks carry this sound. Scatter squares their places in time, so the 14 lie close
       // together at first and farther apart towards 0.6 s.
       return Scatter({{Glide(500, 210, 0.1), 0, 0.5f}}, 14, 0, 0.6, 1700, 0.45f);
     }},
    {"dead_stone", 1.1, kDeath, 0.18f,
     [] {
       return Scatter({{Glide(90, 38, 0.6, 1.5), 0, 0.5f}, {Rush(1100, 650, 0.7, 0.2), 0, 1.5f}}, 14, 0.05, 0.7, 1000,
                      1.2f);
     }},
    {"dead_ghost", 1.4, kDeath, 0.4f,
     [] {
       return Gestures{{Glide(980, 400, 0.9, 0.15), 0, 0.5f}, {Rush(1200, 5000, 0.9, 0.4, 3), 0, 0.2f}};
     }},
    {"dead_giant",
     2.2,
     {-19, 0.33},
     0.3f,
     [] {
       // The fall comes at 1.05 s, while the cry still runs to 1.3 s; the last layers end at 1.65
       // s and leave the rest of the 2.2 s to the room.
       return Gestures{{Glide(230, 62, 1.3, 2.8), 0, 0.7f},
                       {Rush(1100, 500, 1.2, 0.15, 1.5), 0, 0.9f},
                       {Glide(100, 30, 0.6), 1.05, 0.7f},
                       {Rush(1200, 450, 0.6, 0.03, 0.7), 1.05, 1.3f}};
     }},
    {"monster_roar", 1.6, kGreat, 0.25f,
     [] {
       return Gestures{{Glide(125, 80, 1.2, 2.8), 0, 0.6f},
                       {Glide(192, 114, 1.1, 2.4), 0.03, 0.5f},
                       {Rush(900, 600, 1.2, 0.25, 1.5), 0, 1}};
     }},
    {"footstep", 0.16, kStep, 0.03f,
     [] {
       return Gestures{{Glide(130, 70, 0.07), 0, 0.3f}, {Rush(1250, 800, 0.08, 0.15, 0.9), 0.005, 2}};
     },
     4},
};

// What heroes say, by the pitch of who says it.
std::vector<Recipe> VoicesOf(const std::string& who, double pitch) {
  // The recipes outlive this call, so each function holds its own copy of `pitch`. Their order
  // matters: FightSounds takes the laugh by its index, 2.
  return {
      {who + "_attack", 0.3, kCry, 0.05f,
       [=] {
         // For the man, at 150, the cry starts at 195 Hz and sinks to 0.7 of that, 136.5 Hz.
         return Gestures{{Voice(pitch * 1.3, 0.7, 0.2, 1, 0.8), 0, 0.8f}};
       },
       3},
      {who + "_hurt", 0.4, kCry, 0.05f,
       [=] {
         return Gestures{{Voice(pitch * 1.6, 0.55, 0.28, 1, 0.1), 0, 0.8f}};
       },
       6},
      {who + "_laugh", 0.8, kSpoken, 0.08f,
       [=] {
         Gestures gestures;
         // Each syllable lasts 0.13 s and the next starts after 0.15 s, so 0.02 s of silence parts
         // them. The factor drops from 1.5 to 1.11: for the man from 225 to 166.5 Hz.
         for (int i = 0; i < 4; ++i)
           gestures.push_back({Voice(pitch * (1.5 - 0.13 * i), 0.9, 0.13, 1, 0.7), 0.15 * i, 0.7f});
         return gestures;
       },
       3},
      {who + "_ward", 0.25, kSpoken, 0.05f,
       [=] {
         return Gestures{{Voice(pitch * 1.05, 0.8, 0.16, 0.7, 0.4), 0, 0.8f}};
       }},
      {who + "_wonder", 0.5, kSpoken, 0.05f,
       [=] {
         // A glide above 1 lets the voice rise while the mouth opens, like a question: from 142.5
         // to about 192 Hz for the man.
         return Gestures{{Voice(pitch * 0.95, 1.35, 0.34, 0.4, 0.8), 0, 0.8f}};
       }},
  };
}

}  // namespace

// The vectors from VoicesOf are temporaries that die at the end of each statement; that works
// because Add copies the recipes into its sounds.
std::vector<Sound> FightSounds() {
  std::vector<Sound> sounds;
  Add(sounds, kFightSounds);
  Add(sounds, VoicesOf("man", 150));
  Add(sounds, VoicesOf("woman", 290));
  Recipe goblin = VoicesOf("goblin", 430)[2];  // nobody has heard him do anything but laugh
  // One sibling gives the plain name goblin_laugh, without a goblin_laugh_2 and _3.
  goblin.siblings = 1;
  Add(sounds, std::span(&goblin, 1));
  return sounds;
}
