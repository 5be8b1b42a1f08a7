/*
 * Writes the game's music from text and makes it into samples. Each piece is a function that
 * builds a Score, adds its parts by bar number and returns the finished mix; a Setting gives it
 * key, tempo and players, so one piece can serve several places. All notes and strokes end in
 * Score::Play, the one place where beats become seconds and the key is added. Music makes one
 * sound per row of kPieces, and the piece itself is only played when that sound is called with a
 * path.
 */
#include "tools/sounds/Synth.h"

// Music is written as text. A melody is notes with their length in beats, "A4:1.5 Bb4 r:2" (r rests; without
// a length, the last one holds). Chords are one a bar, "D A/C# Em7 Asus4"; after the stroke stands the bass.
namespace {

// Takes the letter and any sharps or flats off the front of `text`, so the caller goes on with
// what follows: "Bb4:2" gives 10 and leaves "4:2". The letter must be a capital from A to G, as it
// indexes the table directly.
int Pitch(std::string_view& text) {
  static constexpr int kSteps[] = {9, 11, 0, 2, 4, 5, 7};  // from A to G, above C
  int pitch = kSteps[text[0] - 'A'];
  text.remove_prefix(1);
  for (; !text.empty() && (text[0] == '#' || text[0] == 'b'); text.remove_prefix(1)) pitch += text[0] == '#' ? 1 : -1;
  return pitch;
}

// Bar strokes count as spaces: they help the reader and set no time, so a melody's lengths must
// add up to its bars by themselves.
std::vector<std::string> Words(const std::string& text) {
  std::vector<std::string> words;
  for (size_t at = 0; (at = text.find_first_not_of(" |\n", at)) != std::string::npos;) {
    const size_t end = std::min(text.find_first_of(" |\n", at), text.size());
    words.push_back(text.substr(at, end - at));
    at = end;
  }
  return words;
}

struct Chord {
  int bass;                // above C
  std::vector<int> notes;  // above C, the root first; what is to sound high, 12 more
};

// Reads root, kind and bass: "D/F#" gives notes 2, 6 and 9 and bass 6, while plain "D" has its
// root as bass. A kind that is not in the table makes `at` throw.
std::vector<Chord> Chords(const std::string& text) {
  static const std::map<std::string_view, std::vector<int>> kKinds = {
      {"", {0, 4, 7}},         {"m", {0, 3, 7}},    {"7", {0, 4, 7, 10}},    {"m7", {0, 3, 7, 10}},
      {"maj7", {0, 4, 7, 23}}, {"sus4", {0, 5, 7}}, {"m7b5", {0, 3, 6, 10}}, {"add9", {0, 4, 7, 14}}};
  std::vector<Chord> chords;
  for (const std::string& word : Words(text)) {
    std::string_view rest = word;
    const int root = Pitch(rest);
    const size_t stroke = rest.find('/');
    Chord chord{root, {}};
    for (int step : kKinds.at(rest.substr(0, stroke))) chord.notes.push_back(root + step);
    if (stroke != std::string_view::npos) rest.remove_prefix(stroke + 1), chord.bass = Pitch(rest);
    chords.push_back(chord);
  }
  return chords;
}

struct Part {
  Instrument instrument;
  float volume;
  float pan = 0;
  float room = 0.15f;
};

// Who sings a tune or breaks its chords, and how loud and high to be as present as the others.
struct Musician {
  Instrument instrument;
  float volume;
  int octaves = 0;
};
constexpr Musician kFlute{Flute, 0.17f}, kBells{Bell, 0.115f}, kHarp{Harp, 0.32f}, kLute{Lute, 0.36f},
    kStrings{Strings, 0.27f}, kHorns{Brass, 0.3f, -1};

// What a place makes of a piece: all of it so many half-tones higher, its tempo, who sings, and who breaks the chords. A
// short piece has a second round, in which somebody else sings.
struct Setting {
  // A `second` left empty has no instrument, and that is how Music knows to play a single round.
  int key = 0;
  double tempo;
  Musician lead, ground, second = {};
};

constexpr double kRing = 3;  // seconds that a piece rings on after its last bar

// A piece being written down, from a given bar on.
class Score {
 public:
  // 16 bars of 4 beats at 84 a minute last 45.7 s, and the mix is kRing longer. `bars` has to
  // match the bars that the parts fill, since it alone sets the length.
  Score(double beats_a_minute, int beats_a_bar, int bars, int key = 0)
      : _beat(60 / beats_a_minute),
        _bar(beats_a_bar),
        _seconds(bars * beats_a_bar * _beat),
        _key(key),
        _mix(_seconds + kRing) {}

  // Gives every leader the same place, a little to one side, and the same room; the musician's own
  // octaves and those of the call are added up.
  void Lead(const Musician& musician, int bar, const std::string& notes, int octaves = 0, float volume = 1) {
    Melody({musician.instrument, musician.volume * volume, 0.2f, 0.3f}, bar, notes, musician.octaves + octaves);
  }

  // Reads notes one after another from the start of `bar`. A length stays in force until the next
  // one, also through rests: in "D5:2 | r E5:1" the rest lasts 2 beats.
  void Melody(const Part& part, int bar, const std::string& notes, int octaves = 0) {
    double at = bar * _bar, beats = 1;
    for (const std::string& word : Words(notes)) {
      const size_t colon = word.find(':');
      if (colon != std::string::npos) beats = std::stod(word.substr(colon + 1));
      if (word[0] != 'r') {
        std::string_view rest = word;
        const int pitch = Pitch(rest);
        // A4 becomes 9 + 12 * 5 = 69, the MIDI number of concert A, and C4 is 60. The octave is a
        // single digit. Each note is asked for 0.95 of its length, which parts repeated notes.
        Play(part, at, beats * 0.95, pitch + 12 * (rest[0] - '0' + 1 + octaves));
      }
      at += beats;
    }
  }

  // Broken chords: each figure of the pattern is a note of the chord, counted upwards from its bass; '.'
  // rests.
  void Arpeggio(const Part& part, int bar, const std::string& chords, const std::string& pattern, int lowest,
                double held_beats = 1) {
    for (const Chord& chord : Chords(chords)) {
      // The bass after a stroke is not used here: D/F# is broken into the same notes as D.
      std::vector<int> notes = Near(chord, lowest);
      for (size_t i = 0; i < pattern.size(); ++i) {
        if (pattern[i] == '.') continue;
        const size_t figure = static_cast<size_t>(pattern[i] - '0');
        // Figures past the end of the chord go on an octave higher: with three notes, 4 is the
        // second note plus 12, but with four notes it is the first plus 12.
        const int note = notes[figure % notes.size()] + 12 * static_cast<int>(figure / notes.size());
        // The pattern is spread evenly over the bar whatever its length: eight signs in four beats
        // are half a beat apart, and notes held for a whole beat overlap.
        Play(part, (bar + static_cast<double>(i) / pattern.size()) * _bar, held_beats, note);
      }
      ++bar;
    }
  }

  // Whole chords, close together, from `lowest` upwards.
  void Pad(const Part& part, int bar, const std::string& chords, int lowest) {
    for (const Chord& chord : Chords(chords)) {
      float pan = -0.5f;
      for (int note : Near(chord, lowest)) {
        Part side = part;
        // The notes sit at -0.5, -0.1, 0.3 and 0.7, lowest first, in place of the part's own pan.
        side.pan = pan, pan += 0.4f;
        Play(side, bar * _bar, _bar * 0.98, note);
      }
      ++bar;
    }
  }

  // The bass of each chord: '1' is the bass itself, '5' the fifth of the chord, '8' the octave.
  void Bassline(const Part& part, int bar, const std::string& chords, const std::string& pattern, int lowest,
                double held_beats) {
    for (const Chord& chord : Chords(chords)) {
      // Puts the bass on its first place from `lowest` on: with 38 and A it is 38 + 7 = 45. The 24
      // keeps the remainder from going negative. The fifth is counted from the bass, so D/F# has
      // 42 and 45, the A above its F#.
      const int bass = lowest + (chord.bass - lowest % 12 + 24) % 12,
                fifth = bass + (chord.notes[2] - chord.bass + 24) % 12;
      for (size_t i = 0; i < pattern.size(); ++i) {
        if (pattern[i] == '.') continue;
        Play(part, (bar + static_cast<double>(i) / pattern.size()) * _bar, held_beats,
             pattern[i] == '1'   ? bass
             : pattern[i] == '5' ? fifth
                                 : bass + 12);
      }
      ++bar;
    }
  }

  // One bar of strokes, 'X' loud, 'x' soft, from one bar up to another.
  void Beat(const Part& part, int bar, int end, const std::string& pattern, int pitch) {
    for (; bar < end; ++bar)
      for (size_t i = 0; i < pattern.size(); ++i) {
        if (pattern[i] == '.') continue;
        Part stroke = part;
        stroke.volume *= pattern[i] == 'X' ? 1 : 0.5f;
        // Play adds the key to every note; taking it off first leaves the drums as they are when a
        // piece is moved.
        Play(stroke, (bar + static_cast<double>(i) / pattern.size()) * _bar, 1, pitch - _key);
      }
  }

  // All of it, and how it rings on.
  Mix Finish() {
    // Moves the mix out, so this must be the last call on a score.
    _mix.AddRoom();
    return std::move(_mix);
  }

 private:
  // The notes of a chord, each in its first place from `lowest` on, in rising order.
  static std::vector<int> Near(const Chord& chord, int lowest) {
    std::vector<int> notes;
    // Each note goes to its first place from `lowest` on, plus an octave for every 12 that it lies
    // above the root. Cmaj7 from 50 gives 60, 52, 55 and, as its 23 counts for one octave more,
    // 71; sorted, E comes first, so figure 0 is the lowest note and not always the root.
    for (int note : chord.notes)
      notes.push_back(lowest + (note - lowest % 12 + 24) % 12 + (note - chord.notes[0]) / 12 * 12);
    std::sort(notes.begin(), notes.end());
    return notes;
  }

  // People are never quite together, nor equally loud.
  void Play(const Part& part, double beat, double beats, int midi) {
    // While Noise stays between -1 and 1, a note comes 0 to 12 ms late and never early, so the
    // first beat cannot fall before the start.
    const double at = beat * _beat + 0.006 * (1 + Noise());
    _mix.Add(part.instrument(Frequency(midi + _key), beats * _beat), at, part.volume * (1 + 0.1f * Noise()), part.pan,
             part.room);
  }

  // Members are set in this order, and it matters: _seconds needs _beat, and _mix needs _seconds.
  double _beat, _bar, _seconds;
  int _key;
  Mix _mix;
};

// Dawn over a wide country: a harp, then a flute that asks and strings that answer.
Mix Login(const Setting& setting) {
  // Only the lead, key and tempo come from the setting here; the harp is fixed, so `ground`
  // changes nothing.
  Score score(setting.tempo, 4, 16, setting.key);
  // Each half has eight chords, one for each of its bars; the last, Asus4, leaves the ear waiting
  // for the D at the start when the piece loops.
  const std::string chords = "D A/C# Bm F#m G D/F# Em7 A", second = "D A/C# Bm F#m G A Bm Asus4";
  score.Arpeggio({Harp, 0.30f, -0.3f, 0.25f}, 0, chords, "01234321", 50, 1);
  score.Arpeggio({Harp, 0.30f, -0.3f, 0.25f}, 8, second, "01234321", 50, 1);
  score.Bassline({Bass, 0.22f}, 0, chords, "1...", 38, 3.6);
  score.Bassline({Bass, 0.24f}, 8, second, "1..5", 38, 1.8);
  score.Pad({Strings, 0.10f, 0, 0.3f}, 0, chords, 57);
  score.Pad({Strings, 0.15f, 0, 0.3f}, 8, second, 57);
  const std::string first_tune =
      "F#5:1.5 E5:.5 D5:2 | E5:1.5 F#5:.5 E5:1 A4 | D5:1.5 E5:.5 F#5:1 B5 | A5:3 r:1 |"
      "B5:1.5 A5:.5 G5:1 D5 | A5:1.5 G5:.5 F#5:2 | G5:1 F#5 E5 B4 | E5:3 r:1";
  const std::string second_tune =
      "F#5:1.5 E5:.5 D5:1 A5 | E5:1.5 F#5:.5 E5:1 C#5 | D5:1.5 E5:.5 F#5:1 B5 | C#6:2 A5 |"
      "D6:1.5 C#6:.5 B5:1 G5 | C#6:1.5 B5:.5 A5:2 | B5:1 A5:.5 G5 F#5:2 | E5:2 D5:1 E5";
  score.Lead(setting.lead, 0, first_tune);
  score.Lead(setting.lead, 8, second_tune);
  score.Melody({Strings, 0.14f, 0.35f, 0.3f}, 8, second_tune, -1);
  // Here and at bar 7 the bells fill the last two beats, while the lead holds a long note and then
  // rests.
  score.Melody({Bell, 0.05f, 0.5f, 0.5f}, 3, "r:2 F#6:.5 E6 C#6:1");
  score.Melody({Bell, 0.05f, 0.5f, 0.5f}, 7, "r:2 A5:.5 C#6 E6:1");
  score.Melody({Bell, 0.05f, 0.5f, 0.5f}, 15, "r:2 A5:.5 C#6 E6:1");
  score.Beat({Shaker, 0.16f, -0.5f}, 8, 16, "x.X.x.X.", 112);
  score.Beat({Drum, 0.16f, 0, 0.3f}, 8, 16, "X.....x.", 38);
  return score.Finish();
}

// Market day: a round dance.
Mix Village(const Setting& setting) {
  Score score(setting.tempo, 3, 32, setting.key);
  const std::string first = "G D/F# Em C G/B C Am7 D", second = "G D/F# Em C G/B C D G";
  const std::string third = "C D Bm Em C D G G", fourth = "Am D Bm Em Am C D D7";
  const std::string whole = first + " " + second + " " + third + " " + fourth;
  score.Arpeggio({setting.ground.instrument, setting.ground.volume * 0.75f, -0.35f, 0.12f}, 0, whole, ".12.13", 55,
                 0.7);
  score.Bassline({Lute, 0.42f, -0.1f, 0.1f}, 0, whole, "1..", 40, 2.4);
  score.Bassline({Bass, 0.20f}, 0, whole, "1.5", 40, 0.9);
  // The pieces of text are joined without a break, so each must end in a space or a stroke;
  // otherwise two notes would run into one word.
  const std::string tune =
      "B4:1 D5 G5 | F#5:1.5 E5:.5 D5:1 | E5 G5 B5 | G5:2 E5:1 | D5 G5 B5 | C6 B5:.5 A5 G5:1 | A5 E5 C5 | D5 "
      "E5 F#5 |"
      "B4 D5 G5 | F#5:1.5 E5:.5 D5:1 | E5 G5 B5 | C6:1.5 B5:.5 A5:1 | B5 G5 D5 | E5:1.5 F#5:.5 G5:1 | A5 "
      "B5:.5 A5 F#5:1 | G5:3 |";
  const std::string answer =
      "E5:1 G5 C6 | A5:2 F#5:1 | D5 F#5 B5 | G5:3 | E5:1 G5 C6 | D6:1.5 C6:.5 A5:1 | B5:3 | G5:2 r:1 |"
      "C6:1.5 B5:.5 A5:1 | A5:1.5 G5:.5 F#5:1 | B5:1.5 A5:.5 F#5:1 | G5:2 E5:1 | C5 E5 A5 | G5:1.5 E5:.5 "
      "C5:1 | D5 E5 F#5 | A5:2 r:1";
  score.Lead(setting.lead, 0, tune);
  score.Melody({Lute, 0.30f, 0.3f, 0.15f}, 8,
               "D5:1 B4 D5 | A4:2 D5:1 | B4 E5 G5 | E5:2 C5:1 | D5:2 B4:1 | C5:2 E5:1 | F#5 G5:.5 F#5 D5:1 | B4:3");
  score.Lead(setting.ground, 16, answer);
  // The lead joins for the last eight bars of the answer, cut at the first "C6:1.5", which opens
  // its ninth bar. The cut has to fall on a note with its own length, as nothing is carried over.
  // If that text is changed, find may hit elsewhere or nothing, and then substr throws.
  score.Lead(setting.lead, 24, answer.substr(answer.find("C6:1.5")), 0, 0.85f);
  score.Pad({Strings, 0.09f, 0, 0.3f}, 16, third + " " + fourth, 59);
  score.Beat({Drum, 0.26f, 0.1f, 0.1f}, 0, 32, "X..x.x", 45);
  score.Beat({Shaker, 0.16f, -0.4f}, 0, 32, "x.X.X.", 110);
  return score.Finish();
}

// Under a roof, at somebody's counter: a harp, a music box, and time for a talk. In the key of the village's dance.
Mix Indoors(const Setting& setting) {
  Score score(setting.tempo, 3, 16, setting.key);
  const std::string chords = "G Em7 Cmaj7 Dsus4 G Bm7 C D Em C G/B Am7 C G/D Dsus4 D";
  score.Arpeggio({Harp, 0.28f, -0.3f, 0.2f}, 0, chords, "012321", 50, 1);
  score.Bassline({Bass, 0.2f}, 0, chords, "1..", 38, 2.7);
  score.Pad({Strings, 0.06f, 0, 0.25f}, 0, chords, 55);
  score.Lead(setting.lead, 0, "B5:2 D6:1 | B5:2 G5:1 | E5 G5 B5 | A5:3 | B5:2 D6:1 | F#5:2 A5:1 | G5 E5 G5 | F#5:3", 0,
             1.15f);
  // The lead has the first eight bars and a flute, whatever the setting, the other eight.
  score.Melody(
      {Flute, 0.13f, 0.2f, 0.3f}, 8,
      "G5:2 B5:1 | G5:1.5 F#5:.5 E5:1 | D5:2 G5:1 | E5:3 | E5:1 G5 C6 | B5:2 G5:1 | A5:1.5 G5:.5 A5:1 | F#5:2 r:1");
  return score.Finish();
}

// The open road at dusk: a walking bass, a lute that keeps the step, and somebody who looks ahead.
Mix Road(const Setting& setting) {
  Score score(setting.tempo, 4, 16, setting.key);
  const std::string chords = "Am G F Em Am C Dm E F G Am C Dm Am Esus4 E";
  // One stroke a beat: for Am from 33 that is 33, 40, 45, 40, each held for 0.8 of its beat.
  score.Bassline({Bass, 0.28f}, 0, chords, "1.5.8.5.", 33, 0.8);
  score.Arpeggio({setting.ground.instrument, setting.ground.volume * 0.7f, -0.35f, 0.15f}, 0, chords, "0.120.21", 57,
                 0.5);
  score.Pad({Strings, 0.1f, 0, 0.3f}, 0, chords, 52);
  const std::string answer =
      "A5:1.5 G5:.5 F5:1 A5 | B5:1.5 A5:.5 G5:1 B5 | C6:2 B5:1 A5 | G5:3 E5:1 |"
      "F5:1.5 E5:.5 D5:1 F5 | E5:1.5 D5:.5 C5:1 E5 | A5:2 E5:2 | G#5:3 r:1";
  score.Lead(setting.lead, 0,
             "A4:1 C5 E5:1.5 C5:.5 | D5:1.5 C5:.5 B4:1 G4 | A4 C5 F5:1.5 E5:.5 | E5:3 r:1 |"
             "A5:1.5 G5:.5 E5:1 C5 | E5:1.5 F5:.5 G5:2 | F5:1 E5 D5 A4 | B4:3 r:1");
  score.Lead(setting.lead, 8, answer);
  score.Melody({Brass, 0.1f, -0.2f, 0.3f}, 8, answer, -1);
  score.Beat({Drum, 0.26f, 0, 0.2f}, 0, 16, "X..xX...", 40);
  score.Beat({Shaker, 0.15f, 0.4f}, 0, 16, "x.X.x.Xx", 111);
  return score.Finish();
}

// Between hedges and full trees: a song for the hands at work.
Mix Meadow(const Setting& setting) {
  Score score(setting.tempo, 4, 16, setting.key);
  const std::string chords = "D C G D D C G A D Bm G A D C G D";
  score.Bassline({Bass, 0.26f}, 0, chords, "1..51...", 38, 0.9);
  score.Arpeggio({setting.ground.instrument, setting.ground.volume * 0.75f, -0.35f, 0.15f}, 0, chords, "01231213", 55,
                 0.6);
  // The strings wait for the chorus, so these are the last eight of `chords` again; change both
  // together.
  score.Pad({Strings, 0.07f, 0, 0.3f}, 8, "D Bm G A D C G D", 57);
  const std::string verse =
      "A4:1 D5 F#5:1.5 E5:.5 | E5:1 G5 E5 C5 | D5:1.5 B4:.5 D5:1 G5 | F#5:3 r:1 |"
      "A5:1.5 F#5:.5 D5:1 F#5 | G5 E5 C5 E5 | D5 G5 B5 G5 | E5:3 r:1";
  const std::string chorus =
      "F#5:1 A5 D6:1.5 A5:.5 | B5:1 F#5 D5:2 | G5:1 B5 D6:1.5 B5:.5 | C#6:1 A5 E5:2 |"
      "A5:1.5 F#5:.5 A5:1 D5 | G5:1.5 E5:.5 G5:1 C5 | B4 D5 G5 F#5:.5 E5 | D5:3 r:1";
  score.Lead(setting.lead, 0, verse);
  score.Lead(setting.lead, 8, chorus);
  // Whoever breaks the chords also sings the chorus, an octave below the lead's text.
  score.Lead(setting.ground, 8, chorus, -1, 0.6f);
  score.Beat({Drum, 0.22f, 0, 0.15f}, 0, 16, "X..x..x.", 42);
  score.Beat({Shaker, 0.14f, 0.4f}, 0, 16, "x.Xxx.X.", 110);
  return score.Finish();
}

// Deep halls: few notes, far drums, something that drips.
Mix Halls(const Setting& setting) {
  Score score(setting.tempo, 4, 16, setting.key);
  const std::string chords = "Dm Dm Bbmaj7 Bbmaj7 Gm7 Gm7 Asus4 A Dm F C/E Gm Bb Gm Em7b5 A7";
  score.Pad({Strings, 0.15f, 0, 0.4f}, 0, chords, 50);
  score.Bassline({Strings, 0.14f, 0, 0.3f}, 0, chords, "1", 33, 3.9);
  score.Bassline({Bass, 0.22f}, 0, chords, "1..1...5", 33, 0.8);
  score.Lead(setting.lead, 0,
             "A5:1 F5 D5:2 | r E5:1 F5 | D5:2 A5 | r:4 | Bb5:1 G5 D5:2 | r F5:1 G5 | E5:2 D5 | C#5 r |"
             "F5:1 A5 D6:2 | C6:1 A5 F5:2 | G5:1 E5 C5:2 | Bb5 A5:1 G5 | F5 D5 F5:2 | G5:1 F5 D5:2 | E5:1 "
             "G5 Bb5:2 | A5 C#5",
             0, 1.4f);
  score.Melody({Flute, 0.10f, -0.3f, 0.6f}, 8,
               "D5:4 | C5:3 A4:1 | C5:4 | Bb4:3 D5:1 | D5:4 | Bb4:3 A4:1 | G4:4 | A4:3 r:1");
  score.Arpeggio({setting.ground.instrument, setting.ground.volume * 0.5f, -0.5f, 0.5f}, 0, chords, "0..2..3.", 62, 1);
  // Sixteen signs make steps of a quarter beat: this drum strikes at beats 0 and 1.5, the softer
  // one below at 2.5 and 3.25, so they never meet.
  score.Beat({Drum, 0.26f, -0.2f, 0.6f}, 0, 16, "X.....x.........", 31);
  score.Beat({Drum, 0.10f, 0.4f, 0.7f}, 0, 16, "..........x..x..", 43);
  score.Beat({Shaker, 0.16f, 0.5f, 0.4f}, 8, 16, "..x...x.", 112);
  return score.Finish();
}

// Still water under a vault: a harp that never stops, and long breaths over it.
Mix Water(const Setting& setting) {
  Score score(setting.tempo, 4, 16, setting.key);
  const std::string chords = "Em Em A A Em Em Bm Bm C G Am Em Cmaj7 D Em Em";
  // A note each quarter beat, held for a whole one, so up to four overlap.
  score.Arpeggio({setting.ground.instrument, setting.ground.volume * 0.8f, -0.3f, 0.4f}, 0, chords, "0123432134543212",
                 52, 1);
  score.Pad({Strings, 0.12f, 0, 0.4f}, 0, chords, 52);
  score.Bassline({Bass, 0.24f}, 0, chords, "1...", 33, 3.6);
  score.Lead(setting.lead, 0,
             "B4:3 E5:1 | G5:2 F#5:1 E5 | E5:3 C#5:1 | A4:4 | B4:2 E5:1 F#5 | G5:3 B5:1 | A5 F#5 D5:2 | B4:3 r:1 |"
             "E5:2 G5 | D5:3 B4:1 | C5:2 E5:1 D5 | B4:4 | G5:2 E5:1 G5 | F#5:2 A5 | G5:1.5 F#5:.5 E5:2 | E5:3 r:1",
             0, 1.3f);
  score.Melody({Bell, 0.05f, 0.5f, 0.6f}, 1,
               "r:3 B5:.5 E6 | r:4 | r:2 C#6:1 E6 | r:4 | r:3 G5:.5 B5 | r:4 | r:2 F#6:1 D6");
  score.Beat({Drum, 0.14f, 0.2f, 0.6f}, 0, 16, "X.......", 33);
  return score.Finish();
}

// Wheels, hammers and steam that keep one beat.
Mix Works(const Setting& setting) {
  Score score(setting.tempo, 4, 16, setting.key);
  const std::string chords = "Cm Cm Ab Ab Fm Fm G G Cm Eb Bb Fm Ab Eb Fm G";
  score.Bassline({Bass, 0.3f}, 0, chords, "1.1.5.1.", 33, 0.45);
  // The notes are held exactly as long as the step, 4 / 16 = 0.25 beats, so they follow each other
  // without overlap, like a machine.
  score.Arpeggio({setting.ground.instrument, setting.ground.volume * 0.7f, -0.35f, 0.15f}, 0, chords,
                 "0102010301020103", 60, 0.25);
  score.Pad({Strings, 0.11f, 0, 0.25f}, 0, chords, 53);
  score.Lead(setting.lead, 0,
             "G4:1 C5 Eb5:1.5 D5:.5 | C5:2 G4:1 r | C5 Eb5 Ab5:1.5 G5:.5 | Eb5:3 r:1 |"
             "F5 Ab5 C6:1.5 Ab5:.5 | F5:2 Eb5:1 F5 | D5 F5 B4:2 | D5:1 B4 G4:2 |"
             "C5:1.5 D5:.5 Eb5:1 G5 | G5:1.5 F5:.5 Eb5:2 | D5:1.5 F5:.5 Bb5:1 F5 | Ab5:2 F5:1 C5 |"
             "C5:1.5 Eb5:.5 Ab5:2 | G5:1.5 Bb5:.5 G5:2 | F5:1 Ab5 G5 F5 | D5 F5 B4 D5");
  score.Beat({Drum, 0.3f, 0, 0.2f}, 0, 16, "X.x.X.x.", 38);
  score.Beat({Snare, 0.14f, 0.3f, 0.3f}, 0, 16, "......X.......x.", 90);
  score.Beat({Shaker, 0.16f, -0.4f, 0.2f}, 0, 16, "x.x.X.x.", 112);
  return score.Finish();
}

// A dance at a court that has forgotten why it dances.
Mix Court(const Setting& setting) {
  Score score(setting.tempo, 3, 24, setting.key);
  const std::string chords = "Gm D/F# Gm Cm F Bb Cm D Gm D/F# Gm Cm Gm/D D Gm Gm Bb F Gm D Eb Bb Cm D";
  score.Bassline({Bass, 0.26f}, 0, chords, "1..", 36, 1.8);
  // The bass has the first beat and these notes the other two, which makes the waltz.
  score.Arpeggio({setting.ground.instrument, setting.ground.volume * 0.8f, -0.35f, 0.2f}, 0, chords, "..1.2.", 55, 0.6);
  score.Pad({Strings, 0.09f, 0, 0.35f}, 0, chords, 55);
  // Three bars that open both of the first two lines; the stroke and space at the end keep D6
  // apart from the note that is added.
  const std::string theme = "D5:1 G5 Bb5 | A5:1.5 G5:.5 F#5:1 | G5 Bb5 D6 | ";
  score.Lead(setting.lead, 0, theme + "C6:1.5 Bb5:.5 G5:1 | A5 C6 F5 | D5:2 F5:1 | Eb5 G5 C5 | D5:2 r:1");
  score.Lead(setting.lead, 8, theme + "Eb6:1.5 D6:.5 C6:1 | Bb5 G5 D5 | A5 F#5 A5 | G5:3 | G5:2 r:1");
  score.Lead(setting.lead, 16,
             "F5:1 Bb5 D6 | C6:1.5 Bb5:.5 A5:1 | Bb5 G5 D5 | F#5:2 A5:1 |"
             "G5 Bb5 Eb6 | D6:1.5 C6:.5 Bb5:1 | C6 Eb5 G5 | F#5:2 r:1");
  score.Beat({Drum, 0.2f, 0.1f, 0.3f}, 0, 24, "X.....", 40);
  score.Beat({Shaker, 0.12f, 0.4f, 0.2f}, 8, 24, "..x.x.", 112);
  return score.Finish();
}

// It has seen you: at once a tune of horns over a running bass and war drums, and a breath before it comes again.
Mix Boss(const Setting& setting) {
  Score score(setting.tempo, 4, 32, setting.key);
  // Bars 0, 8, 16 and 24 begin the four sections: the tune, an answer of the strings, the tune
  // with both, and `rise`, which has no tune.
  const std::string call = "Em D C D Em C Am B", deep = "Am Em F Em Am C B B", rise = "Em Em C D Em Em Am B";
  const std::string whole = call + " " + deep + " " + call + " " + rise;
  score.Bassline({Bass, 0.36f}, 0, whole, "11811851", 28, 0.4);
  score.Bassline({Brass, 0.10f, 0, 0.1f}, 0, whole, "11.11.1.", 40, 0.35);
  score.Arpeggio({setting.ground.instrument, setting.ground.volume * 0.55f, 0.4f, 0.15f}, 0, whole, "0120120120210120",
                 64, 0.25);
  score.Pad({Strings, 0.15f, 0, 0.25f}, 0, call + " " + deep + " " + call, 57);
  // In the last eight bars these broken chords replace the pad, and the snare stops at bar 24 too,
  // which makes room for the tune to return on the loop.
  score.Arpeggio({Strings, 0.10f, -0.4f, 0.2f}, 24, rise, "0.0.1.2.", 64, 0.6);
  const std::string tune =
      "E5:1.5 F#5:.5 G5:1 B5 | A5:1.5 G5:.5 F#5:1 D5 | G5:1.5 F#5:.5 E5:1 C5 | D5 E5:.5 F#5 A5:2 |"
      "B5:1.5 A5:.5 G5:1 E5 | C6:1.5 B5:.5 G5:1 E5 | A5 C6 B5:.5 A5 G5:1 | F#5:2 D#5";
  score.Lead(setting.lead, 0, tune, 0, 1.35f);
  score.Lead(setting.lead, 16, tune, 0, 1.4f);
  score.Melody({Strings, 0.20f, -0.2f, 0.25f}, 16, tune);
  score.Melody({Strings, 0.24f, 0.15f, 0.3f}, 8,
               "A5:3 G5:.5 A5 | B5:2 G5 | A5:1.5 G5:.5 F5:1 C5 | E5:4 | C6:1.5 B5:.5 A5:1 E5 | G5 C6 E6:2 | "
               "D#6 B5 | F#5:1 A5 B5 D#6");
  score.Beat({Drum, 0.42f, 0, 0.2f}, 0, 32, "X..x..X.", 36);
  score.Beat({Drum, 0.22f, 0.3f, 0.3f}, 0, 32, "......x...x.x.xx", 43);
  score.Beat({Snare, 0.34f, -0.1f, 0.15f}, 0, 24, "..X...X.", 55);
  score.Beat({Shaker, 0.15f, 0.4f}, 0, 32, "x.X.x.X.x.X.x.X.", 111);
  return score.Finish();
}

// The way home with full bags.
Mix Result(const Setting& setting) {
  Score score(setting.tempo, 4, 3, setting.key);
  // The added octave makes up for the horns' own -1, so they sound as written.
  score.Lead(setting.lead, 0, "G4:.5 C5 E5 G5 C6:1 G5 | G5:1.5 A5:.5 B5:2 | C6:3.5", 1);
  score.Melody({Brass, 0.17f, -0.3f, 0.3f}, 0, "E4:.5 G4 C5 E5 G5:1 E5 | D5:1.5 F5:.5 G5:2 | G5:3.5");
  score.Pad({Strings, 0.14f, 0, 0.3f}, 0, "C G C", 55);
  score.Bassline({Bass, 0.30f}, 0, "C G C", "1.5.", 36, 1.8);
  score.Melody({Bell, 0.09f, 0.4f, 0.4f}, 2, "C6:.25 E6 G6 C7:1");
  score.Beat({Drum, 0.30f, 0, 0.3f}, 0, 3, "X.......", 38);
  // Only in bar 1, the second: the strokes go from one beat apart to a quarter beat and lead into
  // the last chord.
  score.Beat({Snare, 0.25f, 0, 0.2f}, 1, 2, "x...x...x.x.xxxx", 55);
  return score.Finish();
}

// At the volumes that the game plays them.
constexpr Level kPlace{-23, 0.4}, kScreen{-23, 0.5}, kFight{-22.5, 0.5}, kOnce{-20};

// One row a sound. A setting reads key, tempo, lead, ground and, if given, second; the three
// Village rows differ only in these and their names.
const struct {
  const char* name;
  Level level;
  Mix (*piece)(const Setting&);
  Setting setting;
} kPieces[] = {
    {"music_login", kScreen, Login, {0, 84, kFlute, kHarp}},
    {"music_indoors", kScreen, Indoors, {0, 92, kBells, kHarp, kFlute}},
    {"music_result", kOnce, Result, {0, 112, kHorns, kHarp}},
    {"music_village", kPlace, Village, {0, 132, kFlute, kLute}},
    {"music_coalhearth", kPlace, Village, {-4, 116, kHorns, kLute}},
    {"music_greenmantle", kPlace, Village, {3, 108, kFlute, kHarp}},
    {"music_acres", kPlace, Meadow, {0, 112, kFlute, kLute, kStrings}},
    {"music_mire", kPlace, Road, {-2, 88, kStrings, kHarp}},
    {"music_orchard", kPlace, Meadow, {3, 92, kBells, kHarp}},
    {"music_heath", kPlace, Road, {0, 120, kHorns, kLute, kFlute}},
    {"music_shore", kPlace, Road, {3, 100, kFlute, kHarp}},
    {"music_undercroft", kPlace, Halls, {0, 80, kBells, kHarp}},
    {"music_baths", kPlace, Water, {0, 76, kFlute, kHarp}},
    {"music_candles", kPlace, Works, {0, 92, kBells, kLute}},
    {"music_bastion", kPlace, Works, {3, 108, kHorns, kLute, kBells}},
    {"music_palace", kPlace, Court, {0, 104, kStrings, kHarp}},
    {"music_parade", kPlace, Court, {2, 126, kHorns, kLute, kFlute}},
    {"music_tower", kPlace, Halls, {3, 96, kFlute, kLute}},
    {"music_mine", kPlace, Works, {-3, 80, kStrings, kHarp}},
    {"music_colossus", kPlace, Water, {-4, 66, kHorns, kLute}},
    {"music_boss", kFight, Boss, {0, 152, kHorns, kLute}},
    {"music_wick", kFight, Boss, {2, 160, kHorns, kHarp}},
    {"music_raid", kFight, Boss, {-3, 138, kStrings, kLute}},
};

}  // namespace

std::vector<Sound> Music() {
  std::vector<Sound> music;
  for (const auto& [name, level, piece, setting] : kPieces)
    music.push_back({name, level, [=](const std::string& path) {
                       // If there is a `second`, the same piece is played again with it as the
                       // lead, in the same key and tempo and over the same ground, and appended.
                       Mix mix = piece(setting);
                       if (setting.second.instrument)
                         mix.Append(piece({setting.key, setting.tempo, setting.second, setting.ground}), kRing);
                       // The fanfare ends; all other pieces loop. Both use kRing, the same time
                       // that Score added behind the last bar.
                       piece == Result ? mix.FadeOut(kRing) : mix.Loop(kRing);
                       mix.Master(level);
                       mix.Write(path);
                     }});
  return music;
}
