/*
 * Two components that work on the AudioSource beside them: one brings it in line with the settings
 * each frame, the other destroys its object when the source is not playing.
 */
#include "app/spare/SceneSounds.h"

#include "core/GameOption.h"
#include "engine/audio/AudioSource.h"

REGISTER_COMPONENT(GameEnvAudio);
REGISTER_COMPONENT(AudioSelfDestory);

void GameEnvAudio::OnFrame() {
  auto* source = GetComponent<engine::AudioSource>();
  if (!source) return;
  const GameOption& option = GameOption::Instance();
  source->mute = option._mute_sfx;
  // A setting of 50 becomes 0.5.
  source->volume = static_cast<float>(option._sfxVolume) * 0.01f;
}

void AudioSelfDestory::OnFixedStep() {
  const auto* source = GetComponent<engine::AudioSource>();
  if (source && !source->IsPlaying()) object().Destroy(true);
}
