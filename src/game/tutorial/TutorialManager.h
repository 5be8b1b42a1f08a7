#pragma once
#include "core/Singleton.h"

// Runs the scripted first dungeon.
class TutorialManager final : public Singleton<TutorialManager> {
 public:
  // Leaves for the village.
  void Exit();
};
