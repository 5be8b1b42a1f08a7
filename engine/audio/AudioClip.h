#pragma once
#include "engine/core/Bytes.h"

namespace engine {

// A sound that can be played, from a WAV, OGG or FLAC file, with one channel or two. Short ones are decoded
// at once; long ones (music) stay as small as their file and are decoded while they play.
class AudioClip {
 public:
  // From a file's bytes; none, with a line in the log, when they are no sound. May be called on any thread.
  static std::shared_ptr<AudioClip> Load(std::string name, ByteView file);

  const std::string& Name() const { return _name; }
  double Seconds() const { return static_cast<double>(_frames) / _rate; }
  int Channels() const { return _channels; }
  int Rate() const { return _rate; }
  // One sample a channel is a frame.
  int64_t Frames() const { return _frames; }

  // The decoded samples; empty when the clip is a long one.
  std::span<const int16_t> Samples() const { return _samples; }
  bool IsLong() const { return _samples.empty(); }

 private:
  friend class AudioReader;
  std::string _name;
  Bytes _file;
  std::vector<int16_t> _samples;
  int _channels = 1, _rate = 1;
  int64_t _frames = 0;
};

// As authored: the name of a file in the folder "sounds" of the assets, without its ending; or nothing.
bool ParseField(std::shared_ptr<const AudioClip>& field, std::string_view name);

// Decodes one clip from its beginning, as often as wanted.
class AudioReader {
 public:
  explicit AudioReader(std::shared_ptr<const AudioClip> clip);
  ~AudioReader();
  // Fills `samples` (whole frames) and gives how many samples there were: fewer only at the clip's end.
  size_t Read(std::span<int16_t> samples);
  void Rewind();

 private:
  friend class AudioClip;
  std::shared_ptr<const AudioClip> _clip;
  struct File;
  std::unique_ptr<File> _open;
};

}  // namespace engine
