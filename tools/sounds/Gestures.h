#pragma once
#include "tools/sounds/Sounds.h"
#include "tools/sounds/Synth.h"

// Short sounds are a few gestures laid over each other, dry enough to be heard a thousand times.

// A tone that glides from one frequency to another while it fades; `growl` roughens it.
Samples Glide(double from, double to, double seconds, double growl = 0);
// A rush of air whose colour moves from one frequency to another; it is loudest at `peak`, 0 to 1.
Samples Rush(double from, double to, double seconds, double peak, double q = 1.2);
// Struck metal: overtones that fit no scale.
Samples Metal(double frequency, double ring);
// A small voice: a buzz through the two hollows of a mouth, which is open (1) or closed (0) at the beginning, and at
// the end. The taller the speaker, the lower `pitch` and hollows.
Samples Voice(double pitch, double glide, double seconds, double mouth_from, double mouth_to);
Samples Note(Instrument instrument, int midi, double seconds = 0.1);

struct Gesture {
  Samples sound;
  double at;
  float volume;
};
using Gestures = std::vector<Gesture>;

// So many short clicks, scattered over a time and softer towards its end: embers, bones, rubble, splinters.
Gestures Scatter(Gestures gestures, int count, double from, double seconds, double frequency, float volume);

struct Recipe {
  std::string name;
  double seconds;  // the game begins a sound anew at most twice in its length: silence at its end makes it rarer
  Level level;
  float room;
  std::function<Gestures()> gestures;
  int siblings = 1;  // files that are the same a little higher or lower: hit, hit_2, hit_3. The game draws one
  bool is_loop = false;
};

void Add(std::vector<Sound>& sounds, std::span<const Recipe> recipes);
