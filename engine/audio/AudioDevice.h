#pragma once

#include "engine/audio/AudioOutput.h"
#include "engine/core/Geometry.h"

namespace engine {

class AudioDevice;
class Engine;

// How much of a sound is left at a distance: all up to `min`, then evenly less, nothing from `max` on.
float LinearRollOff(float distance, float min, float max);

// Something that makes sound: one clip that can be paused, looped and delayed, and any number of one-shots
// over it. What is written to its fields is heard from the next frame on.
class AudioEmitter {
 public:
  // The device must live longer. Without one, nothing ever plays.
  explicit AudioEmitter(AudioDevice* device = nullptr) : _device(device) {}
  virtual ~AudioEmitter() { Stop(); }
  AudioEmitter(const AudioEmitter&) = delete;

  std::shared_ptr<const AudioClip> clip;  // none is silent; a new one counts from the next Play
  float volume = 1;                       // 0 to 1
  float pitch = 1;                        // speed and height, 1 as recorded
  bool loop = false;                      // the clip; one-shots never loop
  bool mute = false;                      // not heard, but time goes on
  bool positional = false;                // heard only near its place
  float min_distance = 0;                 // full volume up to here, then fading evenly
  float max_distance = 1;                 // silent from here on

  // From the beginning, also when it is still playing; but a paused clip goes on where it was.
  void Play(double delay_seconds = 0);
  void PlayOneShot(std::shared_ptr<const AudioClip> clip, float volume = 1);
  // The clip and the one-shots.
  void Pause();
  void Stop();
  // While the clip (also one that waits for its start) or a one-shot sounds; not while paused.
  bool IsPlaying() const { return !_paused && !_sounds.empty(); }

 protected:
  void Connect(AudioDevice& device) { _device = &device; }
  virtual Vec2 Place() const { return {}; }

 private:
  friend class AudioDevice;
  struct Sound {
    std::shared_ptr<const AudioClip> clip;
    double at = 0;  // seconds of the clip; below 0 it has not begun
    float volume = 1;
    bool one_shot = false;
    AudioOutput::Voice voice = 0;
  };
  void Add(Sound sound);
  void Hear(Sound& sound);
  void Advance(double seconds);
  float Gain(const Sound& sound) const;
  bool Loops(const Sound& sound) const { return loop && !sound.one_shot; }
  float Speed() const { return std::max(pitch, 0.01f); }

  AudioDevice* _device;
  std::vector<Sound> _sounds;
  bool _paused = false;
};

// All sound of one engine, a service: engine.Get<AudioDevice>(). What plays, and for how long, follows from
// the engine's clock alone, so it is the same with a sound card, without one, and in a test.
class AudioDevice {
 public:
  AudioDevice();

  Vec2 listener;

 private:
  friend class AudioEmitter;
  void Update();

  Engine& _engine;
  double _now;  // real time in seconds
  AudioOutput _output;
  std::vector<AudioEmitter*> _emitters;  // those with sounds
};

}  // namespace engine
