#pragma once
#include "engine/core/Component.h"

// Keeps the sound that stands on its object in line with the player's settings.
class GameEnvAudio final : public engine::Component {
 public:
  void OnFrame() override;
};

// Destroys its object once the sound on it has ended.
class AudioSelfDestory final : public engine::Component {
 public:
  void OnFixedStep() override;
};
