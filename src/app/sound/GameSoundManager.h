#pragma once
#include "app/sound/GameSound.h"
#include "engine/audio/AudioSource.h"

enum class sound : int32_t;

// All music and sound effects, by their ids. Clips are loaded when first wanted and then kept; what is asked for
// sounds once its clip is there. Volumes and mutes are the player's (GameOption).
class GameSoundManager final : public engine::Component {
 public:
  // Made when first wanted; it outlives scenes, and so does the music.
  static GameSoundManager& Instance();

  // ---- Music: one track at a time, faded in and out ----

  // Takes the place of what plays. The track that was last asked for is not begun again, not even after StopAllMusic:
  // who wants that calls Init first.
  void PlayMusic(sound musicid, float volumeRate = 0.5f, bool loop = true, float time = 1, bool isFirst = false);
  void Init() { _last_music = {}; }
  void StopMusic(sound id, float time = 1);
  void StopAllMusic(float time = 1);
  bool IsPlayingMusic() const;
  engine::AudioSource* CurrentMusicSource() const { return _current_music_source.get(); }
  // 0 plays as recorded, 0.5 half as fast again.
  void SetMusicTempo(float ratio);
  // 0 to 1, whatever the player's volume is; of one track, or of all.
  void SetMusicVolume(sound snd, float volume, float delay = 0, float time = 0);
  void SetMusicVolume(float volume, float delay = 0, float time = 0);

  // ---- Effects ----

  struct Effect {
    float delay = 0;  // seconds
    float pitch = 1;
    float multi_volume_ratio = 1;
    bool isLoop = false;               // only with a delay
    bool ignore_loadingpanel = false;  // sounds behind the loading screen too
    bool checkContains = true;         // false: on a source of its own, which may be changed while it sounds
    bool checkOverlap = true;          // false: also when the same clip has just begun
  };
  static_assert(std::is_trivially_destructible_v<Effect>, "It is braced within a co_await: engine/core/Task.h");
  // PlaySFXWithTable(sound::UI_MessageBox, {.pitch = 1.2f}). Whoever awaits it gets the source that sounds, and may
  // destroy it to cut the sound short.
  engine::Job<engine::Ref<engine::AudioSource>> PlaySFXWithTable(sound soundKey, Effect effect);
  void PlaySFXWithTableNoTask(sound soundKey) { PlaySFXWithTable(soundKey, {}); }
  void PlaySFXWithTableNoTask(sound soundKey, Effect effect) { PlaySFXWithTable(soundKey, effect); }
  // The same, also behind the loading screen.
  void PlaySFX(sound soundKey, float pitch = 1, float volume_ratio = 1, float delay = 0, bool checkOverlap = true);
  // Begins again when it still sounds. Voices are those of the chosen hero, one line at a time.
  void PlaySFX(GameSound soundid, float delay = 0, float pitch = 1, float multi_volume_ratio = 1, bool isLoop = false);
  // A sound that stays at an object and is heard up to `max_distance`. False if there is no such clip.
  engine::Job<bool> AttachSound(engine::SceneObject& parent, sound soundKey, float max_distance = 1);
  void StopAllSfx();

  // ---- The player's settings, after a change ----

  void MuteMusic(bool mute);
  void MuteSfx(bool mute);
  void ChangeMusicVolume();
  void ChangeEffectVolume();

  void OnStarted() override;
  void OnFixedStep() override;

 private:
  using Clip = std::shared_ptr<const engine::AudioClip>;
  using Source = engine::Ref<engine::AudioSource>;

  engine::Task<> CoPlayMusic(sound musicid, float volumeRate, bool loop, float time, bool isFirst);
  engine::Task<Source> CoPlayEffect(sound soundKey, Effect effect);
  engine::Task<> CoPlaySFX(GameSound soundid, float delay, float pitch, float multi_volume_ratio, bool isLoop);
  engine::Task<bool> CoAttachSound(engine::Ref<engine::SceneObject> parent, sound soundKey, float max_distance);
  template <class Sound>
  engine::Task<Clip> LoadAudio(Sound key);
  auto& ClipsOf(sound) { return mAudioDataForTable; }
  auto& ClipsOf(GameSound) { return mAudioDataForKey; }
  GameSound PickClip(GameSound soundid);
  bool MayPlay(bool also_while_loading) const;
  Source SourceFor(const Clip& clip);
  void FadeOut(engine::AudioSource& source, float time);

  std::map<sound, Source> mMusics;
  Source _current_music_source;
  sound _last_music{};
  uint32_t _music_requests = 0;  // only the newest one begins

  engine::Ref<engine::SceneObject> _soundEffect;  // has a source for each clip that was ever played
  std::unordered_map<const engine::AudioClip*, Source> mAudioSourceForClip;
  std::unordered_map<const engine::AudioClip*, double>
      _dic_clip_timeToBegan;  // real time from which it may begin again
  std::unordered_map<sound, Clip> mAudioDataForTable;
  std::unordered_map<GameSound, Clip> mAudioDataForKey;
  float _voice_delay = 0;  // a voice may speak below 0
};
