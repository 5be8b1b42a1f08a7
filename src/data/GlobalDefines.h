#pragma once

// Constants of play: lengths in seconds unless said otherwise.
struct GlobalDefines {
  static constexpr float _gravity = 9;
  static constexpr float _portalTime = 10;
  static constexpr float _moveTime = 0.3f;
  static constexpr float _doorTime = 0.5f;
  static constexpr float _flyingTime = 0.3f;
  static constexpr float _knockbackTime = 0.1f;
  static constexpr float _horrorSpeed = 0.1f;     // factor of the walking speed
  static constexpr float _polymorphSpeed = 0.3f;  // the same
  static constexpr float _lanterOilSyncTime = 5;
  static constexpr int32_t _equipUpgradeMax = 15;
  static constexpr int32_t _platinumBoxGlodKeyCount = 0;
  static inline int32_t _StageRestartWaitTime = 3;  // after a cleared round of the endless field
};
