#include "engine/audio/AudioOutput.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <future>

#include "engine/audio/AudioClip.h"
#include "engine/core/Log.h"

namespace engine {
namespace {

constexpr int kVoices = 64;
// A long clip is decoded this far ahead, so that a frame that takes seconds does not silence the music.
constexpr int kPieces = 32;
constexpr double kPieceSeconds = 0.1;
constexpr size_t kPiecesAtOnce = 8;

ALenum FormatOf(const AudioClip& clip) { return clip.Channels() == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16; }

void Fill(ALuint buffer, const AudioClip& clip, std::span<const int16_t> samples) {
  alBufferData(buffer, FormatOf(clip), samples.data(), static_cast<ALsizei>(samples.size_bytes()), clip.Rate());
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
    if (!IsAsked() || _pieces.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return std::nullopt;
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

// One sound that is being played, on a source of the card.
class Playing {
 public:
  Playing() { alGenSources(1, &_source); }
  ~Playing() {
    alDeleteSources(1, &_source);
    if (!_pieces.empty()) alDeleteBuffers(static_cast<ALsizei>(_pieces.size()), _pieces.data());
  }
  Playing(const Playing&) = delete;

  void Start(const std::shared_ptr<const AudioClip>& clip, ALuint whole, float gain, float pitch, bool loop) {
    _clip = clip;
    if (clip->IsLong()) _decoder.emplace(clip);
    Adjust(gain, pitch, loop);
    if (_decoder) {
      _pieces.resize(kPieces);
      alGenBuffers(kPieces, _pieces.data());
      _free = _pieces;
      _decoder->Ask(loop);
    } else {
      alSourcei(_source, AL_BUFFER, static_cast<ALint>(whole));
      alSourcePlay(_source);
    }
  }

  void Adjust(float gain, float pitch, bool loop) {
    if (gain != _gain) alSourcef(_source, AL_GAIN, _gain = gain);
    if (pitch != _pitch) alSourcef(_source, AL_PITCH, _pitch = pitch);
    if (loop != _loop && !_decoder) alSourcei(_source, AL_LOOPING, loop);
    _loop = loop;
  }
  void Pause() { alSourcePause(_source), _paused = true; }
  void Resume() { alSourcePlay(_source), _paused = false; }
  void LetEnd() { _ending = true; }

  // False once a sound that was let end has ended.
  bool Update() {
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

  ALuint _source = 0;
  std::shared_ptr<const AudioClip> _clip;
  std::optional<Decoder> _decoder;  // of a long clip
  std::vector<ALuint> _pieces, _free;
  float _gain = 1, _pitch = 1;
  bool _loop = false, _paused = false, _ending = false, _is_at_end = false;
};

}  // namespace

// Opened by the first sound and shared by all outputs: the library knows only one current context.
struct AudioOutput::Card {
  static std::shared_ptr<Card> Open() {
    static std::weak_ptr<Card> shared;
    std::shared_ptr<Card> card = shared.lock();
    if (card) return card;
    shared = card = std::make_shared<Card>();
    card->device = alcOpenDevice(nullptr);
    if (card->device) card->context = alcCreateContext(card->device, nullptr);
    if (!card->context || !alcMakeContextCurrent(card->context)) {
      LogWarning("audio", "no sound card: the game is silent");
      return nullptr;
    }
    return card;
  }

  ~Card() {
    voices.clear();
    for (auto& [clip, whole] : wholes) alDeleteBuffers(1, &whole.buffer);
    alcMakeContextCurrent(nullptr);
    if (context) alcDestroyContext(context);
    if (device) alcCloseDevice(device);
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

  // Every voice but 0 comes from here, so it is asked for only when there is a card.
  static Playing* Find(const std::shared_ptr<Card>& card, Voice voice) {
    if (voice == 0) return nullptr;
    const auto found = card->voices.find(voice);
    return found == card->voices.end() ? nullptr : &found->second;
  }

  struct Whole {
    std::weak_ptr<const AudioClip> clip;
    ALuint buffer = 0;
  };
  ALCdevice* device = nullptr;
  ALCcontext* context = nullptr;
  std::map<Voice, Playing> voices;
  std::unordered_map<const AudioClip*, Whole> wholes;
  Voice last = 0;
};

AudioOutput::AudioOutput() = default;
AudioOutput::~AudioOutput() = default;

AudioOutput::Voice AudioOutput::Start(const std::shared_ptr<const AudioClip>& clip, float gain, float pitch,
                                      bool loop) {
  if (!_opened) _card = Card::Open(), _opened = true;
  if (!_card || _card->voices.size() >= kVoices) return 0;
  Playing& playing = _card->voices[++_card->last];
  playing.Start(clip, _card->WholeOf(clip), gain, pitch, loop);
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
  for (auto voice = _card->voices.begin(); voice != _card->voices.end();)
    voice = voice->second.Update() ? std::next(voice) : _card->voices.erase(voice);
}

}  // namespace engine
