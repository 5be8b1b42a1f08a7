#pragma once

// What the platform gives achievements for. This one gives none.
class GPGSAchievement {
 public:
  static void TutorialComplete() {}
  static void LevelUp(int32_t) {}
};
