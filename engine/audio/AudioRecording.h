#pragma once

namespace engine {

// What would be heard, written down: a WAV file, and beside it the same name with ".txt", which tells of each sound from
// when to when it played, its name, and its highest gain. Sound editors show that list as labels.
class AudioRecording {
 public:
  static constexpr int kRate = 44100;

  // From now on what the program plays goes there, by the engine's clock, and not to a sound card.
  static void Start(const std::string& path);
  static void Stop() { Running() = nullptr; }
  static std::shared_ptr<AudioRecording>& Running();

  explicit AudioRecording(const std::string& path);
  ~AudioRecording();
  AudioRecording(const AudioRecording&) = delete;

  double Seconds() const { return static_cast<double>(_frames) / kRate; }
  // How many frames are still to come for so much more time.
  size_t FramesUntil(double more_seconds);
  void Write(std::span<const float> left_and_right);
  void Note(double from, const std::string& name, float gain);

 private:
  struct Files;
  std::unique_ptr<Files> _files;
  int64_t _frames = 0;
  double _time = 0;
};

}  // namespace engine
