#pragma once

#include "tools/sounds/Sounds.h"

// Instruments and a small studio. Everything is written as plain samples, so the same program always makes the same
// sounds.

constexpr int kRate = 44100;

using Samples = std::vector<float>;

// Noise from -1 to 1. Each file begins it anew.
float Noise();
void BeginNoise();

// A filter with two poles; its frequency may be moved while it runs.
class Filter {
 public:
  enum Kind { Low, High, Band };
  Filter(Kind kind, double frequency, double q = 0.7) : _kind(kind), _q(q) { Tune(frequency); }
  void Tune(double frequency);
  float operator()(float in);

 private:
  Kind _kind;
  double _q, _b0 = 0, _b1 = 0, _b2 = 0, _a1 = 0, _a2 = 0, _x1 = 0, _x2 = 0, _y1 = 0, _y2 = 0;
};

// An instrument plays one note: its frequency, and how long the key is held in seconds. It may ring on after.
using Instrument = Samples (*)(double frequency, double seconds);

Samples Harp(double frequency, double seconds);
Samples Lute(double frequency, double seconds);
Samples Flute(double frequency, double seconds);
Samples Strings(double frequency, double seconds);
Samples Brass(double frequency, double seconds);
Samples Bell(double frequency, double seconds);
Samples Bass(double frequency, double seconds);
// Drums ignore the length; the frequency is that of their skin.
Samples Drum(double frequency, double seconds);
Samples Snare(double frequency, double seconds);
Samples Shaker(double frequency, double seconds);

double Frequency(double midi);

// A stereo mix with a room of its own.
class Mix {
 public:
  explicit Mix(double seconds);
  // `pan` -1 left to 1 right; `room` is how much of the sound goes into the reverberation.
  void Add(const Samples& sound, double at_seconds, float volume, float pan = 0, float room = 0.15f);
  void AddRoom();
  // Goes on with another mix, while the last `ring` seconds of this one still sound.
  void Append(const Mix& next, double ring);
  // Carries the last `ring` seconds over to the beginning, so that a loop has no joint.
  void Loop(double ring);
  void FadeOut(double seconds);
  // Both sides become one.
  void Fold();
  // So much higher, and shorter.
  void Raise(double factor);
  // Makes it as loud as that, with its peaks bent softly below what the card can play.
  void Master(const Level& level);
  void Write(const std::string& path) const;

 private:
  void Bend(float gain, float top);
  Samples _left, _right, _room;  // no right side once folded
};
