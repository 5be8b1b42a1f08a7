/*
 * Follows each sound on the engine's clock and tells the output what to start, change and end.
 * Once per late frame the device passes the elapsed time to its emitters; each moves its sounds
 * on, starts those whose delay is over and drops those past their clip's length. The output is
 * updated last, with that frame's changes already made.
 */
#include "engine/audio/AudioDevice.h"

#include "engine/audio/AudioClip.h"
#include "engine/core/Engine.h"

namespace engine {

void AudioEmitter::Play(double delay_seconds) {
  const auto main = std::find_if(_sounds.begin(), _sounds.end(), [](const Sound& sound) { return !sound.one_shot; });
  // Only the same clip without a new delay is resumed; a paused one that still waits for its start
  // then waits out the rest. Otherwise the one-shots go on, but the clip is replaced.
  const bool resumes = _paused && main != _sounds.end() && main->clip == clip && delay_seconds <= 0;
  if (_paused) {
    _paused = false;
    for (const Sound& sound : _sounds) _device->_output.Resume(sound.voice);
  }
  if (resumes) return;
  if (main != _sounds.end()) {
    _device->_output.Stop(main->voice);
    _sounds.erase(main);
  }
  // A delay is a negative position: 1.5 seconds give -1.5. `_paused` is already false here, so Add
  // does not pause the new sound.
  if (clip) Add({.clip = clip, .at = std::min(-delay_seconds, 0.0)});
}

void AudioEmitter::PlayOneShot(std::shared_ptr<const AudioClip> shot, float shot_volume) {
  if (shot) Add({.clip = std::move(shot), .volume = shot_volume, .one_shot = true});
}

void AudioEmitter::Add(Sound sound) {
  if (!_device) return;
  if (_sounds.empty()) _device->_emitters.push_back(this);
  _sounds.push_back(std::move(sound));
  if (_sounds.back().at >= 0) Hear(_sounds.back());
  if (_paused) _device->_output.Pause(_sounds.back().voice);
}

void AudioEmitter::Hear(Sound& sound) {
  sound.voice = _device->_output.Start(sound.clip, Gain(sound), Speed(), Loops(sound));
}

void AudioEmitter::Pause() {
  if (_sounds.empty()) return;
  _paused = true;
  for (const Sound& sound : _sounds) _device->_output.Pause(sound.voice);
}

void AudioEmitter::Stop() {
  if (_sounds.empty()) return;
  for (const Sound& sound : _sounds) _device->_output.Stop(sound.voice);
  _sounds.clear();
  _paused = false;
  std::erase(_device->_emitters, this);
}

float LinearRollOff(float distance, float min, float max) {
  // From 2 to 10, a distance of 4 leaves (10 - 4) / 8 = 0.75. Without a span between them it is
  // all or nothing at `min`, which also avoids dividing by zero.
  return max > min ? std::clamp((max - distance) / (max - min), 0.0f, 1.0f) : distance <= min;
}

float AudioEmitter::Gain(const Sound& sound) const {
  if (mute) return 0;
  const float loud = std::clamp(volume * sound.volume, 0.0f, 1.0f);
  return positional ? loud * LinearRollOff((Place() - _device->listener).Length(), min_distance, max_distance) : loud;
}

void AudioEmitter::Advance(double seconds) {
  if (_paused) return;
  std::erase_if(_sounds, [&](Sound& sound) {
    const bool waited = sound.at < 0;
    // The wait counts in seconds, the clip in its own time.
    sound.at += waited ? seconds : seconds * Speed();
    if (sound.at < 0) return false;
    if (waited) Hear(sound);
    const double length = sound.clip->Seconds();
    // Keeps the place within the current round, 5.2 in a clip of 2 seconds becoming 1.2, so that a
    // loop switched off later ends with that round.
    if (Loops(sound)) sound.at = std::fmod(sound.at, length);
    if (sound.at >= length) {
      // Not Stop: the card may lag behind the clock and still have the tail to play.
      _device->_output.LetEnd(sound.voice);
      return true;
    }
    _device->_output.Adjust(sound.voice, Gain(sound), Speed(), Loops(sound));
    return false;
  });
}

AudioDevice::AudioDevice() : _engine(Engine::Current()), _now(_engine.clock.real_time) {
  _engine.On(Phase::LateFrame, [this] { Update(); });
}

void AudioDevice::Update() {
  const double seconds = std::max(_engine.clock.real_time - _now, 0.0);
  _now = _engine.clock.real_time;
  for (AudioEmitter* emitter : _emitters) emitter->Advance(seconds);
  std::erase_if(_emitters, [](const AudioEmitter* emitter) { return emitter->_sounds.empty(); });
  _output.Update();
}

}  // namespace engine
