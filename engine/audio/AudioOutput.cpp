#include "engine/audio/AudioOutput.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <future>

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioRecording.h"
#include "engine/audio/MasterVolume.h"
#include "engine/core/Engine.h"
#include "engine/core/Log.h"

namespace engine {
namespace {

constexpr int kVoices = 64;
// A long clip is decoded this far ahead, so that a frame that takes seconds does not silence the music.
constexpr int kPieces = 32;
constexpr double kPieceSeconds = 0.1;
constexpr size_t kPiecesAtOnce = 8;
// Seconds until a lost card is looked for again, and then twice as long each time: the library writes a page to the
// terminal about every card that it does not find.
constexpr double kSearchPause = 4, kLongestPause = 60;

ALenum FormatOf(const AudioClip& clip) { return clip.Channels() == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16; }

void Fill(ALuint buffer, const AudioClip& clip, std::span<const int16_t> samples) {
  alBufferData(buffer, FormatOf(clip), samples.data(), static_cast<ALsizei>(samples.size_bytes()), clip.Rate());
}

template <class T>
bool IsReady(const std::future<T>& result) {
  return result.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

// Decodes a long clip piece by piece, aside from the game.
class Decoder {
 public:
  using Pieces = std::vector<std::vector<int16_t>>;

  explicit Decoder(std::shared_ptr<const AudioClip> clip) : _clip(std::move(clip)) {}

  // Begins to decode the next pieces; at the end of a loop it goes on from the beginning.
  void Ask(bool loop) { _pieces = std::async(std::launch::async, &Decoder::Decode, this, loop); }
  bool IsAsked() const { return _pieces.valid(); }
  // Gives what was asked for, once it is there: fewer pieces than usual only at the clip's end.
  std::optional<Pieces> Take() {
    // A recording runs ahead of the real time, and waits.
    if (!IsAsked() || (!AudioRecording::Running() && !IsReady(_pieces))) return std::nullopt;
    return _pieces.get();
  }

 private:
  Pieces Decode(bool loop) {
    if (!_reader) _reader.emplace(_clip);
    Pieces pieces;
    while (pieces.size() < kPiecesAtOnce) {
      std::vector<int16_t> samples(static_cast<size_t>(_clip->Rate() * kPieceSeconds) * _clip->Channels());
      size_t count = _reader->Read(samples);
      if (count < samples.size() && loop) {
        _reader->Rewind();
        count += _reader->Read(std::span(samples).subspan(count));
      }
      if (count == 0) break;
      samples.resize(count);
      pieces.push_back(std::move(samples));
    }
    return pieces;
  }

  std::shared_ptr<const AudioClip> _clip;
  std::optional<AudioReader> _reader;
  std::future<Pieces> _pieces;  // ends first, and waits for its work
};

// One sound that is being played, on a source of the card while there is one.
class Playing {
 public:
  Playing(std::shared_ptr<const AudioClip> clip, float gain, float pitch, bool loop)
      : _clip(std::move(clip)), _gain(gain), _pitch(pitch), _loop(loop) {}
  ~Playing() { LeaveCard(); }
  Playing(const Playing&) = delete;

  const std::shared_ptr<const AudioClip>& clip() const { return _clip; }
  bool Loops() const { return _loop; }

  // `whole` is the card's copy of a short clip; a recording is told what was heard.
  void Begin(ALuint whole, AudioRecording* recording) {
    alGenSources(1, &_source);
    _recording = recording;
    if (recording) _began = recording->Seconds();
    alSourcef(_source, AL_GAIN, _gain);
    alSourcef(_source, AL_PITCH, _pitch);
    if (_clip->IsLong()) {
      _is_at_end = false;
      _decoder.emplace(_clip);
      _pieces.resize(kPieces);
      alGenBuffers(kPieces, _pieces.data());
      _free = _pieces;
      _decoder->Ask(_loop);
    } else {
      alSourcei(_source, AL_LOOPING, _loop);
      alSourcei(_source, AL_BUFFER, static_cast<ALint>(whole));
      if (!_paused) alSourcePlay(_source);
    }
  }
  void LeaveCard() {
    if (_source == 0) return;
    if (_recording && _loudest > 0) _recording->Note(_began, _clip->Name(), _loudest);
    alDeleteSources(1, &_source);
    _source = 0;
    _decoder.reset();
    if (!_pieces.empty()) alDeleteBuffers(static_cast<ALsizei>(_pieces.size()), _pieces.data());
    _pieces.clear();
  }

  void Adjust(float gain, float pitch, bool loop) {
    if (_source != 0) {
      if (gain != _gain) alSourcef(_source, AL_GAIN, gain);
      if (pitch != _pitch) alSourcef(_source, AL_PITCH, pitch);
      if (loop != _loop && !_decoder) alSourcei(_source, AL_LOOPING, loop);
    }
    _gain = gain, _pitch = pitch, _loop = loop;
    _loudest = std::max(_loudest, gain);
  }
  void Pause() {
    if (_source != 0) alSourcePause(_source);
    _paused = true;
  }
  void Resume() {
    if (_source != 0) alSourcePlay(_source);
    _paused = false;
  }
  void LetEnd() { _ending = true; }

  // False once a sound that was let end has ended.
  bool Update() {
    if (_source == 0) return !_ending;
    if (_paused) return true;
    ALint state = AL_STOPPED;
    alGetSourcei(_source, AL_SOURCE_STATE, &state);
    const bool has_more = _decoder && Feed(state);
    return !_ending || has_more || state != AL_STOPPED;
  }

 private:
  // Hands the card what has been decoded, and asks for more. False when nothing more will come.
  bool Feed(ALint state) {
    ALint done = 0;
    alGetSourcei(_source, AL_BUFFERS_PROCESSED, &done);
    _free.resize(_free.size() + static_cast<size_t>(done));
    alSourceUnqueueBuffers(_source, done, _free.data() + _free.size() - done);
    if (const auto pieces = _decoder->Take()) {
      for (const auto& samples : *pieces) {
        Fill(_free.back(), *_clip, samples);
        alSourceQueueBuffers(_source, 1, &_free.back());
        _free.pop_back();
      }
      _is_at_end = pieces->empty();
      // It has not begun yet, or the card ran dry while a frame took too long.
      if (!_is_at_end && state != AL_PLAYING) alSourcePlay(_source);
    }
    const bool loops = _loop && !_ending, has_more = loops || !_is_at_end;
    if (has_more && !_decoder->IsAsked() && _free.size() >= kPiecesAtOnce) _decoder->Ask(loops);
    return has_more;
  }

  ALuint _source = 0;  // none without a card
  std::shared_ptr<const AudioClip> _clip;
  std::optional<Decoder> _decoder;  // of a long clip
  std::vector<ALuint> _pieces, _free;
  float _gain, _pitch;
  bool _loop, _paused = false, _ending = false, _is_at_end = false;
  AudioRecording* _recording = nullptr;
  float _loudest = _gain;
  double _began = 0;
};

}  // namespace

// Made by the first sound and shared by all outputs: the library knows only one current context. Without a card the
// voices go on in silence; whatever still loops begins anew once there is one again.
struct AudioOutput::Card {
  Card() {
    // Only the first sound waits for the card.
    Search();
    search.wait();
    Take();
  }
  ~Card() {
    voices.clear();
    Close(device);
    if (search.valid()) Close(search.get());
  }

  // It takes a while, and is done aside from the game.
  void Search() {
    recording = AudioRecording::Running();
    search = std::async(std::launch::async, recording ? alcLoopbackOpenDeviceSOFT : alcOpenDevice, nullptr);
  }

  void Take() {
    device = search.get();
    // However many sounds come together, a card bends them before they clip. A recording shows it.
    static constexpr ALCint kHeard[] = {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0};
    static constexpr ALCint kRecorded[] = {ALC_FORMAT_CHANNELS_SOFT,
                                           ALC_STEREO_SOFT,
                                           ALC_FORMAT_TYPE_SOFT,
                                           ALC_FLOAT_SOFT,
                                           ALC_FREQUENCY,
                                           AudioRecording::kRate,
                                           0};
    ALCcontext* context = device ? alcCreateContext(device, recording ? kRecorded : kHeard) : nullptr;
    if (context && alcMakeContextCurrent(context)) {
      pause = kSearchPause;
      volume = 1;
      for (auto& [voice, playing] : voices)
        if (playing.Loops()) playing.Begin(WholeOf(playing.clip()), recording.get());
      return;
    }
    if (!std::exchange(is_missed, true)) LogWarning("audio", "no sound card: the game is silent until there is one");
    Close(std::exchange(device, nullptr));
    rest = std::exchange(pause, std::min(pause * 2, kLongestPause));
  }

  void Close(ALCdevice* closed) {
    if (!closed) return;
    for (auto& [clip, whole] : wholes) alDeleteBuffers(1, &whole.buffer);
    wholes.clear();
    if (ALCcontext* context = alcGetCurrentContext(); context && alcGetContextsDevice(context) == closed) {
      alcMakeContextCurrent(nullptr);
      alcDestroyContext(context);
    }
    alcCloseDevice(closed);
  }

  bool IsLost() const {
    ALCint is_connected = ALC_TRUE;
    if (alcIsExtensionPresent(device, "ALC_EXT_disconnect")) alcGetIntegerv(device, ALC_CONNECTED, 1, &is_connected);
    if (!is_connected) LogWarning("audio", "the sound card is lost");
    return !is_connected;
  }

  // Lets go of a card that is lost, or whose place a recording takes, and looks for another now and then.
  void Watch(double seconds) {
    if (device && (recording != AudioRecording::Running() || IsLost())) {
      is_missed = true;
      for (auto& [voice, playing] : voices) playing.LeaveCard();
      Close(std::exchange(device, nullptr));
      recording = nullptr;
    }
    if (device) return;
    rest -= seconds;
    if (!search.valid() && rest <= 0) Search();
    if (search.valid() && IsReady(search)) Take();
  }

  void Record(double seconds) {
    std::vector<float> sound(recording->FramesUntil(seconds) * 2);
    alcRenderSamplesSOFT(device, sound.data(), static_cast<ALCsizei>(sound.size() / 2));
    recording->Write(sound);
  }

  // The card's copy of a short clip; copies of clips that are gone make room.
  ALuint WholeOf(const std::shared_ptr<const AudioClip>& clip) {
    if (clip->IsLong()) return 0;
    const auto found = wholes.find(clip.get());
    if (found != wholes.end() && !found->second.clip.expired()) return found->second.buffer;
    std::erase_if(wholes, [](auto& entry) {
      if (!entry.second.clip.expired()) return false;
      alDeleteBuffers(1, &entry.second.buffer);
      return true;
    });
    ALuint buffer = 0;
    alGenBuffers(1, &buffer);
    Fill(buffer, *clip, clip->Samples());
    wholes[clip.get()] = {clip, buffer};
    return buffer;
  }

  // Every voice but 0 comes from here, so that there is a card when it is asked for.
  static Playing* Find(const std::shared_ptr<Card>& card, Voice voice) {
    if (voice == 0) return nullptr;
    const auto found = card->voices.find(voice);
    return found == card->voices.end() ? nullptr : &found->second;
  }

  struct Whole {
    std::weak_ptr<const AudioClip> clip;
    ALuint buffer = 0;
  };
  std::shared_ptr<AudioRecording> recording;  // none for a real card
  ALCdevice* device = nullptr;                // none while there is no card
  std::future<ALCdevice*> search;
  double rest = 0, pause = kSearchPause;  // seconds until the next search; how many after that
  bool is_missed = false;
  std::map<Voice, Playing> voices;
  std::unordered_map<const AudioClip*, Whole> wholes;
  Voice last = 0;
  float volume = 1;
};

AudioOutput::AudioOutput() = default;
AudioOutput::~AudioOutput() = default;

AudioOutput::Voice AudioOutput::Start(const std::shared_ptr<const AudioClip>& clip, float gain, float pitch,
                                      bool loop) {
  static std::weak_ptr<Card> shared;
  if (!std::exchange(_opened, true) && !(_card = shared.lock())) shared = _card = std::make_shared<Card>();
  if (_card->voices.size() >= kVoices) return 0;
  Playing& playing = _card->voices.try_emplace(++_card->last, clip, gain, pitch, loop).first->second;
  if (_card->device) playing.Begin(_card->WholeOf(clip), _card->recording.get());
  return _card->last;
}

void AudioOutput::Adjust(Voice voice, float gain, float pitch, bool loop) {
  if (Playing* playing = Card::Find(_card, voice)) playing->Adjust(gain, pitch, loop);
}
void AudioOutput::Pause(Voice voice) {
  if (Playing* playing = Card::Find(_card, voice)) playing->Pause();
}
void AudioOutput::Resume(Voice voice) {
  if (Playing* playing = Card::Find(_card, voice)) playing->Resume();
}
void AudioOutput::LetEnd(Voice voice) {
  if (Playing* playing = Card::Find(_card, voice)) playing->LetEnd();
}
void AudioOutput::Stop(Voice voice) {
  if (voice != 0) _card->voices.erase(voice);
}

void AudioOutput::Update() {
  if (!_card) return;
  Engine& engine = Engine::Current();
  const double seconds = engine.clock.real_frame_time;
  _card->Watch(seconds);
  for (auto voice = _card->voices.begin(); voice != _card->voices.end();)
    voice = voice->second.Update() ? std::next(voice) : _card->voices.erase(voice);
  if (!_card->device) return;
  const float volume = engine.Get<MasterVolume>().value;
  if (volume != _card->volume) alListenerf(AL_GAIN, _card->volume = volume);
  if (_card->recording) _card->Record(seconds);
}

}  // namespace engine
