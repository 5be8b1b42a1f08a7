/*
 * Turns the bytes of a sound file into 16-bit samples with libsndfile, which reads them from
 * memory through callbacks. Load checks the header, then decodes a short sound whole or keeps a
 * copy of the encoded bytes of a long one. An AudioReader opens that copy later and decodes it in
 * portions; both ways go through File::Read, so mixing and scaling are the same.
 */
#include "engine/audio/AudioClip.h"

#include <sndfile.h>

#include "engine/core/Log.h"

namespace engine {
namespace {

constexpr double kLongFrom = 10;      // seconds
constexpr double kLongest = 60 * 60;  // seconds
constexpr int kMostChannels = 8;
constexpr int kHighestRate = 192000;

}  // namespace

// A sound file in memory, opened for decoding.
struct AudioReader::File {
  explicit File(ByteView bytes) : bytes(bytes) {
    // One table serves every File: the lambdas capture nothing and get their File through the user
    // pointer. The library keeps that pointer, so a File must stay where it is.
    static SF_VIRTUAL_IO memory = {
        [](void* user) { return static_cast<sf_count_t>(static_cast<File*>(user)->bytes.size()); },
        [](sf_count_t offset, int whence, void* user) {
          File& file = *static_cast<File*>(user);
          const sf_count_t size = static_cast<sf_count_t>(file.bytes.size());
          const sf_count_t from = whence == SEEK_CUR ? file.place : whence == SEEK_END ? size : 0;
          // Kept within the file, so that the upper bound in the read callback, size less place,
          // cannot be negative.
          return file.place = std::clamp<sf_count_t>(from + offset, 0, size);
        },
        [](void* to, sf_count_t count, void* user) {
          File& file = *static_cast<File*>(user);
          count = std::clamp<sf_count_t>(count, 0, static_cast<sf_count_t>(file.bytes.size()) - file.place);
          if (count > 0) std::memcpy(to, file.bytes.data() + file.place, static_cast<size_t>(count));
          file.place += count;
          return count;
        },
        [](const void*, sf_count_t, void*) { return sf_count_t{0}; },
        [](void* user) { return static_cast<File*>(user)->place; }};
    sound = sf_open_virtual(&memory, SFM_READ, &info, this);
  }
  ~File() { sf_close(sound); }
  File(const File&) = delete;

  // Channels as they are played: more than two are mixed into one.
  int Channels() const { return info.channels > 2 ? 1 : info.channels; }

  size_t Read(std::span<int16_t> samples) {
    // With six channels `mixed` is 6: 100 wanted samples take 600 raw ones. With two it is 1, and
    // 100 frames give 200 samples, still interleaved.
    const size_t channels = static_cast<size_t>(info.channels), mixed = channels > 2 ? channels : 1;
    raw.resize(samples.size() * mixed);
    const sf_count_t frames = sf_readf_float(sound, raw.data(), static_cast<sf_count_t>(raw.size() / channels));
    const size_t count = static_cast<size_t>(std::max<sf_count_t>(frames, 0)) * channels / mixed;
    for (size_t i = 0; i < count; ++i) {
      float sum = 0;
      for (size_t c = 0; c < mixed; ++c) sum += raw[i * mixed + c];
      const float value = sum / static_cast<float>(mixed);
      // A NaN fails the comparison and becomes -32767, so lrint gets a number in range; louder
      // values are cut at full scale.
      samples[i] = static_cast<int16_t>(std::lrint(value > -1 ? std::min(value, 1.0f) * 32767 : -32767.0f));
    }
    return count;
  }

  ByteView bytes;
  sf_count_t place = 0;
  SF_INFO info = {};
  SNDFILE* sound = nullptr;
  std::vector<float> raw;
};

std::shared_ptr<AudioClip> AudioClip::Load(std::string name, ByteView bytes) {
  AudioReader::File file(bytes);
  const SF_INFO& info = file.info;
  const auto refuse = [&](std::string_view why) {
    LogWarning("audio", name + ": " + std::string(why));
    return nullptr;
  };
  if (!file.sound) return refuse(sf_strerror(nullptr));
  if (info.channels < 1 || info.channels > kMostChannels || info.samplerate < 1 || info.samplerate > kHighestRate)
    return refuse("unknown kind of sound");
  const double seconds = static_cast<double>(info.frames) / info.samplerate;
  if (info.frames < 1 || seconds > kLongest) return refuse("no sound of a usable length");

  auto clip = std::make_shared<AudioClip>();
  clip->_name = std::move(name);
  clip->_channels = file.Channels();
  clip->_rate = info.samplerate;
  clip->_frames = info.frames;
  // `_samples` stays empty here, which is what IsLong tests. The bytes are copied because they are
  // decoded after this call.
  if (seconds >= kLongFrom) {
    clip->_file.assign(bytes.begin(), bytes.end());
    return clip;
  }
  clip->_samples.resize(static_cast<size_t>(info.frames * clip->_channels));
  // What a broken file lacks at its end stays silent.
  file.Read(clip->_samples);
  return clip;
}

// `_clip` is declared before `_open`, so it is set first and destroyed last: File merely views the
// clip's bytes.
AudioReader::AudioReader(std::shared_ptr<const AudioClip> clip)
    : _clip(std::move(clip)), _open(std::make_unique<File>(_clip->_file)) {}

AudioReader::~AudioReader() = default;

size_t AudioReader::Read(std::span<int16_t> samples) { return _open->sound ? _open->Read(samples) : 0; }

void AudioReader::Rewind() { sf_seek(_open->sound, 0, SEEK_SET); }

}  // namespace engine
