#pragma once
#include "engine/core/Component.h"

// Stands beside the source of each piece of music, and knows how loud that is to be.
class MusicTrack final : public engine::Component {
 public:
  // Fades the music to that part of the player's volume; with 0 it pauses there.
  void FadeTo(float rate, float seconds);
  // Brings all music back to where it belongs, after it was hushed, or a change of scene has cut off its fade.
  static void RestoreAll(float seconds);

 private:
  float _rate = 0;
};
