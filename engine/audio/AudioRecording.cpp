/*
 * Writes rendered stereo sound to a WAV file and a tab-separated line per noted sound to a text
 * file. For each stretch of time the caller asks FramesUntil for a count, renders that many frames
 * and hands them to Write, whose total is also the clock for the notes.
 */
#include "engine/audio/AudioRecording.h"

#include <fstream>
#include <sndfile.h>

#include "engine/core/Log.h"

namespace engine {

struct AudioRecording::Files {
  SNDFILE* sound = nullptr;
  std::ofstream notes;
};

std::shared_ptr<AudioRecording>& AudioRecording::Running() {
  static std::shared_ptr<AudioRecording> running;
  return running;
}

void AudioRecording::Start(const std::string& path) {
  if (!Running()) Running() = std::make_shared<AudioRecording>(path);
}

AudioRecording::AudioRecording(const std::string& path) : _files(std::make_unique<Files>()) {
  SF_INFO info = {.samplerate = kRate, .channels = 2, .format = SF_FORMAT_WAV | SF_FORMAT_FLOAT};
  _files->sound = sf_open(path.c_str(), SFM_WRITE, &info);
  _files->notes.open(path + ".txt");
  if (!_files->sound || !_files->notes) LogError("audio", "cannot record to " + path);
}

AudioRecording::~AudioRecording() {
  if (_files->sound) sf_close(_files->sound);
}

size_t AudioRecording::FramesUntil(double more_seconds) {
  _time += more_seconds;
  // Counted from the whole time, so rounding does not add up: steps of 0.01001 seconds (441.441
  // frames) give 441, then 883 - 441 = 442. This needs each count to be written before the next is
  // asked for.
  return static_cast<size_t>(std::max<int64_t>(std::llround(_time * kRate) - _frames, 0));
}

void AudioRecording::Write(std::span<const float> left_and_right) {
  _frames += static_cast<int64_t>(left_and_right.size() / 2);
  if (_files->sound)
    sf_write_float(_files->sound, left_and_right.data(), static_cast<sf_count_t>(left_and_right.size()));
}

void AudioRecording::Note(double from, const std::string& name, float gain) {
  _files->notes << from << '\t' << Seconds() << '\t' << name << ' ' << gain << '\n';
}

}  // namespace engine
