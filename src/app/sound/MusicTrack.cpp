/*
 * Fades a music source to a share of the player's volume, and remembers the share so that
 * RestoreAll can aim for it again.
 */
#include "app/sound/MusicTrack.h"

#include "core/GameOption.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Engine.h"
#include "engine/tween/Tween.h"

using engine::AudioSource;

void MusicTrack::FadeTo(float rate, float seconds) {
  _rate = rate;
  AudioSource& source = *GetComponent<AudioSource>();
  // A rate of 0.5 with the player's volume at 80 gives 0.4.
  const float target = rate * (static_cast<float>(GameOption::Instance()._musicVolume) * 0.01f);
  const auto arrive = [&source, target, is_over = rate == 0] {
    source.volume = target;
    if (is_over) source.Pause();
  };
  // An earlier fade to 0 would otherwise still reach its end and pause the track.
  KillTweens(source);
  if (seconds <= 0) return arrive();
  TweenTo(source, &AudioSource::volume, target, seconds).OnEnd(arrive);
}

void MusicTrack::RestoreAll(float seconds) {
  engine::Engine::Current().Visit<MusicTrack>(true, [&](MusicTrack& track) {
    track.FadeTo(track._rate, seconds);
    return true;
  });
}
