/*
 * Plays music and effects in coroutines that first wait for the clip and then set up a source for
 * it. Each music track has a source of its own, whose MusicTrack does the fading, and a request
 * counter lets only the newest request begin. Effects share one source per clip unless the caller
 * wants a separate one. Two brakes hold effects back: a repeated table clip has to wait for half
 * its length, and voices wait for one common countdown. Changed settings reach the existing
 * sources through the tags of their objects.
 */
#include "app/sound/GameSoundManager.h"

#include "app/assets/ResourceManager.h"
#include "app/sound/MusicTrack.h"
#include "core/EditorDebug.h"
#include "core/EnumName.h"
#include "core/GameOption.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "engine/tween/Tween.h"
#include "enums/Resource.h"
#include "records/Player.h"
#include "ui/framework/panels/UIPanel_Loading.h"

using engine::AudioSource;
using engine::Engine;
using engine::Job;
using engine::Ref;
using engine::SceneObject;
using engine::Task;

namespace {

// The settings find sources by these tags, so a source on an object without its tag is passed over
// by mute and volume changes.
constexpr char kMusicTag[] = "MusicEffect", kEffectTag[] = "SoundEffect";
constexpr float kClickVolume = 0.05f;
constexpr float kVoicePause = 0.77f;   // of the last line's length
constexpr float kOverlapPause = 0.5f;  // of the clip's length

// The option counts in hundredths: 70 gives a volume of 0.7.
float MusicVolume() { return static_cast<float>(GameOption::Instance()._musicVolume) * 0.01f; }
float EffectVolume() { return static_cast<float>(GameOption::Instance()._sfxVolume) * 0.01f; }

// What some ids stand for: any of the clips from `first` to `last`. Voices are given as a woman's.
struct Choice {
  // Both ends belong to the draw, and equal ends always give that one clip.
  GameSound id, first, last;
  bool is_voice = false;
};
constexpr Choice kChoices[] = {
    {GameSound::sfx_character_hit, GameSound::sfx_character_hit1, GameSound::sfx_character_hit9},
    {GameSound::sfx_hero_walk, GameSound::sfx_hero_walk_1, GameSound::sfx_hero_walk_4},
    {GameSound::sfx_character_critical, GameSound::sfx_character_critical1, GameSound::sfx_character_critical2},
    {GameSound::voice_deffendA, GameSound::voice_female_deffend_A1, GameSound::voice_female_deffend_A3, true},
    {GameSound::voice_deffendB, GameSound::voice_female_deffend_B1, GameSound::voice_female_deffend_B3, true},
    {GameSound::voice_deffendACri, GameSound::voice_female_deffend_B3, GameSound::voice_female_deffend_B3, true},
    {GameSound::voice_deffendBCri, GameSound::voice_female_deffend_B3, GameSound::voice_female_deffend_B3, true},
    {GameSound::voice_critical, GameSound::voice_female_attack_normal_1, GameSound::voice_female_attack_normal_3, true},
    {GameSound::voice_stand, GameSound::voice_female_stand, GameSound::voice_female_stand, true},
    {GameSound::voice_defence, GameSound::voice_female_defence, GameSound::voice_female_defence, true},
    {GameSound::voice_laugh, GameSound::voice_female_laugh_1, GameSound::voice_female_laugh_3, true},
};
// 218 - 204 = 14. One distance serves all voices because both sets list the same lines in the same
// order.
constexpr int32_t kFromWomanToMan =
    static_cast<int32_t>(GameSound::voice_male_stand) - static_cast<int32_t>(GameSound::voice_female_stand);

// The clips that are asked for by their own id.
constexpr std::pair<GameSound, GameSound> kPlain[] = {
    {GameSound::ui_btn_action, GameSound::ui_equip_weapone_sword},
    {GameSound::sfx_boss_battle1, GameSound::sfx_box_open},
    {GameSound::sfx_character_miss, GameSound::sfx_hero_levelup},
    {GameSound::sfx_magic_fire, GameSound::sfx_weapon_dagger},
    {GameSound::sfx_monster_killed1, GameSound::sfx_drop_ladder},
};

auto AskForClip(sound key) { return ResourceManager::Instance().AssetRefContainer().Sound.TryGetTableSound(key); }
auto AskForClip(GameSound key) { return ResourceManager::Instance().AssetRefContainer().Sound.TryGetGameSound(key); }

// Holds only as long as the voices stand last in GameSound.
bool IsVoice(GameSound id) { return id >= GameSound::voice_deffendA; }

template <class F>
void VisitTagged(Engine& engine, std::string_view tag, F visit) {
  engine.Visit<AudioSource>(true, [&](AudioSource& source) {
    if (source.object().tag == tag) visit(source);
    return true;
  });
}

}  // namespace

GameSoundManager& GameSoundManager::Instance() { return LastingInstance<GameSoundManager>("_GameSoundManager"); }

void GameSoundManager::OnStarted() {
  _soundEffect = &object().AddChild("SoundEffect");
  _soundEffect->tag = kEffectTag;
}

// Goes on counting below 0, which is the state in which a voice may speak.
void GameSoundManager::OnFixedStep() { _voice_delay -= engine().clock.fixed_step; }

template <class Sound>
Task<GameSoundManager::Clip> GameSoundManager::LoadAudio(Sound key) {
  // ClipsOf and AskForClip both choose by the type of the key, so this one template serves both
  // kinds of id.
  auto& clips = ClipsOf(key);
  if (const auto known = clips.find(key); known != clips.end()) co_return known->second;
  const auto load = AskForClip(key);
  Clip clip = co_await load;
  if (clip) {
    // Only a clip that was found is kept; a missing one is asked for, and logged, again at the
    // next request.
    clips[key] = clip;
  } else {
    EditorDebug::LogError("no sound source = " + EnumName(key));
  }
  co_return clip;
}

// ---- Music ----

void GameSoundManager::PlayMusic(sound musicid, float volumeRate, bool loop, float time, bool isFirst) {
  if (musicid == sound::None || musicid == _last_music) return;
  // Has to come before CoPlayMusic, since it fades every track. It also raises the request count:
  // from 4 it goes to 5, and CoPlayMusic then takes 6 as its own. A track still loading under 4
  // finds itself outdated and does not begin.
  StopAllMusic(1);
  _last_music = musicid;
  Detach(CoPlayMusic(musicid, volumeRate, loop, time, isFirst));
}

Task<> GameSoundManager::CoPlayMusic(sound musicid, float volumeRate, bool loop, float time, bool isFirst) {
  const uint32_t request = ++_music_requests;
  Source& known = mMusics[musicid];
  // Each track gets its own object, because MusicTrack fades the source that stands beside it.
  if (!known) {
    SceneObject& holder = object().AddChild("MusicEffect");
    holder.tag = kMusicTag;
    known = &holder.AddComponent<AudioSource>();
    holder.AddComponent<MusicTrack>();
  }
  const Source source = known;
  if (!source->clip) source->clip = co_await LoadAudio(musicid);
  if (request != _music_requests) co_return;  // another track was wanted meanwhile, or silence

  source->mute = GameOption::Instance()._mute_music;
  // Starts silent for FadeTo below to raise. If the track was still fading out, FadeTo also ends
  // that older fade.
  source->volume = 0;
  source->loop = loop;
  // A track that was faded out is only paused, so one that is to start afresh is stopped first.
  if (isFirst) source->Stop();
  source->Play();
  _current_music_source = source;
  source->GetComponent<MusicTrack>()->FadeTo(volumeRate, time);
}

void GameSoundManager::FadeOut(AudioSource& source, float time) { source.GetComponent<MusicTrack>()->FadeTo(0, time); }

void GameSoundManager::StopMusic(sound id, float time) {
  if (const auto music = mMusics.find(id); music != mMusics.end() && music->second) FadeOut(*music->second, time);
}

void GameSoundManager::StopAllMusic(float time) {
  // A track still loading may have no sound to fade yet. The higher count keeps it from beginning
  // once its clip arrives.
  ++_music_requests;
  for (const auto& [id, source] : mMusics)
    if (source) FadeOut(*source, time);
}

bool GameSoundManager::IsPlayingMusic() const {
  return std::any_of(mMusics.begin(), mMusics.end(),
                     [](const auto& music) { return music.second && music.second->IsPlaying(); });
}

void GameSoundManager::SetMusicTempo(float ratio) {
  VisitTagged(engine(), kMusicTag, [&](AudioSource& source) { source.pitch = ratio + 1; });
}

static void SetVolume(AudioSource& source, float volume, float delay, float time) {
  if (delay == 0 && time == 0) {
    KillTweens(source);  // a fade would go on in the next frame
    source.volume = volume;
  } else {
    TweenTo(source, &AudioSource::volume, volume, time).Delay(delay);
  }
}

void GameSoundManager::SetMusicVolume(sound snd, float volume, float delay, float time) {
  const auto music = mMusics.find(snd);
  if (music != mMusics.end() && music->second) SetVolume(*music->second, volume, delay, time);
}

void GameSoundManager::SetMusicVolume(float volume, float delay, float time) {
  for (const auto& [id, source] : mMusics)
    if (source) SetVolume(*source, volume, delay, time);
}

// ---- Effects ----

bool GameSoundManager::MayPlay(bool also_while_loading) const {
  // _soundEffect is made in OnStarted; effects asked for before that are dropped, not put off.
  return _soundEffect && !GameOption::Instance()._mute_sfx && (also_while_loading || !UIPanel_Loading::isShowing());
}

GameSoundManager::Source GameSoundManager::SourceFor(const Clip& clip) {
  // The clip's address can serve as the key because LoadAudio keeps every clip it has loaded. An
  // empty entry is either new or belongs to a source that a caller has destroyed, and both get a
  // fresh source.
  Source& source = mAudioSourceForClip[clip.get()];
  if (!source) source = &_soundEffect->AddComponent<AudioSource>();
  return source;
}

Job<GameSoundManager::Source> GameSoundManager::PlaySFXWithTable(sound soundKey, Effect effect) {
  return Start(CoPlayEffect(soundKey, effect));
}

void GameSoundManager::PlaySFX(sound soundKey, float pitch, float volume_ratio, float delay, bool checkOverlap) {
  PlaySFXWithTable(soundKey, {.delay = delay,
                              .pitch = pitch,
                              .multi_volume_ratio = volume_ratio,
                              .ignore_loadingpanel = true,
                              .checkOverlap = checkOverlap});
}

Task<GameSoundManager::Source> GameSoundManager::CoPlayEffect(sound soundKey, Effect effect) {
  if (!MayPlay(effect.ignore_loadingpanel)) co_return nullptr;
  const Clip clip = co_await LoadAudio(soundKey);
  if (!clip) {
    EditorDebug::LogError("NO Sound key = " + EnumName(soundKey));
    co_return nullptr;
  }

  const Source source = effect.checkContains ? SourceFor(clip) : &_soundEffect->AddComponent<AudioSource>();
  source->clip = clip;
  // Read again here, as the player may have changed the option while the clip was loading.
  source->mute = GameOption::Instance()._mute_sfx;
  source->volume = effect.multi_volume_ratio * EffectVolume();
  source->pitch = effect.pitch;
  source->loop = effect.isLoop;
  const double now = engine().clock.real_time;
  // A new entry is 0, so a clip's first request goes through. A clip of 1 second begun at 10.0
  // sets this to 10.5; a request at 10.3 then starts nothing, although the caller still receives
  // the source.
  double& next_start = _dic_clip_timeToBegan[clip.get()];
  // A delayed start neither heeds next_start nor moves it.
  if (effect.delay != 0) {
    source->Play(effect.delay);
  } else if (!effect.checkOverlap || next_start < now) {
    next_start = now + kOverlapPause * clip->Seconds();
    source->PlayOneShot(clip);
  }
  co_return source;
}

// An id in kPlain is its own clip, and one in kChoices is drawn from its range. Any other id gives
// None, and so does a voice while there is no hero.
GameSound GameSoundManager::PickClip(GameSound soundid) {
  for (const auto& [first, last] : kPlain)
    if (soundid >= first && soundid <= last) return soundid;
  const auto choice = std::ranges::find(kChoices, soundid, &Choice::id);
  if (choice == std::end(kChoices)) return GameSound::None;
  int32_t shift = 0;
  if (choice->is_voice) {
    auto* hero = HeroOrNull();
    if (!hero) return GameSound::None;
    // Gender 2 keeps the female clips, and any other value moves the draw to the male ones. For
    // voice_laugh, 201 to 203 becomes 215 to 217.
    if (hero->gender != 2) shift = kFromWomanToMan;
  }
  return static_cast<GameSound>(shift + engine().effect_random.RangeInclusive(static_cast<int32_t>(choice->first),
                                                                              static_cast<int32_t>(choice->last)));
}

void GameSoundManager::PlaySFX(GameSound soundid, float delay, float pitch, float multi_volume_ratio, bool isLoop) {
  Detach(CoPlaySFX(soundid, delay, pitch, multi_volume_ratio, isLoop));
}

Task<> GameSoundManager::CoPlaySFX(GameSound soundid, float delay, float pitch, float multi_volume_ratio, bool isLoop) {
  if (!MayPlay(false)) co_return;
  if (IsVoice(soundid) && _voice_delay >= 0) co_return;  // the last line is still heard
  const GameSound picked = PickClip(soundid);
  Clip clip;
  if (picked != GameSound::None) clip = co_await LoadAudio(picked);
  if (!clip) co_return EditorDebug::LogWarning("Sound id " + EnumName(soundid) + " is null");
  // After a line of 2 seconds, other voices are refused for about 1.54 seconds, counted from here
  // and not from the request.
  if (IsVoice(soundid)) _voice_delay = kVoicePause * static_cast<float>(clip->Seconds());

  AudioSource& source = *SourceFor(clip);
  // These two play at kClickVolume, whatever ratio was asked for and whatever the player's effect
  // volume is.
  const bool is_click = soundid == GameSound::ui_btn_action || soundid == GameSound::ui_btn_common;
  source.clip = clip;
  source.mute = GameOption::Instance()._mute_sfx;
  source.volume = is_click ? kClickVolume : multi_volume_ratio * EffectVolume();
  source.pitch = pitch;
  source.loop = isLoop;
  source.Play(delay);
}

Job<bool> GameSoundManager::AttachSound(SceneObject& parent, sound soundKey, float max_distance) {
  // The tag lets MuteSfx and ChangeEffectVolume find the source that CoAttachSound adds to this
  // object.
  parent.tag = kEffectTag;
  return Start(CoAttachSound(&parent, soundKey, max_distance));
}

Task<bool> GameSoundManager::CoAttachSound(Ref<SceneObject> parent, sound soundKey, float max_distance) {
  const Clip clip = co_await LoadAudio(soundKey);
  // The object may have been destroyed while the clip was loading, which is why it is held as a
  // Ref and tested here.
  if (!clip || !parent) co_return false;
  auto& source = parent->AddComponent<AudioSource>();
  source.clip = clip;
  source.mute = GameOption::Instance()._mute_sfx;
  source.volume = EffectVolume();
  source.loop = true;
  source.positional = true;
  source.max_distance = max_distance;
  source.Play();
  co_return true;
}

void GameSoundManager::StopAllSfx() {
  if (!_soundEffect) return;
  // Reaches only the sources at or below _soundEffect; a sound attached to an object elsewhere
  // goes on.
  for (AudioSource* source : _soundEffect->GetComponentsInChildren<AudioSource>(true)) source->Stop();
}

// ---- The player's settings ----

void GameSoundManager::MuteMusic(bool mute) {
  // Changes the sources that exist now. Those that start later read the option themselves.
  VisitTagged(engine(), kMusicTag, [&](AudioSource& source) { source.mute = mute; });
}

void GameSoundManager::MuteSfx(bool mute) {
  VisitTagged(engine(), kEffectTag, [&](AudioSource& source) { source.mute = mute; });
}

void GameSoundManager::ChangeMusicVolume() {
  VisitTagged(engine(), kMusicTag, [](AudioSource& source) { source.volume = MusicVolume(); });
}

void GameSoundManager::ChangeEffectVolume() {
  VisitTagged(engine(), kEffectTag, [](AudioSource& source) { source.volume = EffectVolume(); });
}
