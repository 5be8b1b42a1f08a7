/*
 * Measures sound files and prints how loud the player hears them in the game. Given a folder, it
 * reads each listed sound's file, adds the game's gain through Level and compares the result with
 * the loudness that Sound asks for; a miss makes Report return false. Given a recording, it
 * gathers the notes beside it by sound name, prints a line for each, then measures the recording
 * itself.
 */
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <sndfile.h>

#include "tools/sounds/Loudness.h"
#include "tools/sounds/Sounds.h"
#include "tools/sounds/Synth.h"

namespace {

// The samples lie interleaved, so sample i belongs to channel i % channels: in stereo 0, 2, 4 go
// left and 1, 3, 5 right. Throws if the file cannot be opened.
std::vector<Samples> Read(const std::string& path) {
  SF_INFO info = {};
  SNDFILE* file = sf_open(path.c_str(), SFM_READ, &info);
  if (!file) throw std::runtime_error(path + ": " + sf_strerror(nullptr));
  Samples frames(static_cast<size_t>(info.frames * info.channels));
  sf_read_float(file, frames.data(), static_cast<sf_count_t>(frames.size()));
  sf_close(file);
  std::vector<Samples> channels(static_cast<size_t>(info.channels));
  for (size_t i = 0; i < frames.size(); ++i) channels[i % channels.size()].push_back(frames[i]);
  return channels;
}

void PrintHead(const char* first) {
  std::printf("%-20s %6s %6s %6s %6s\n", first, "volume", "heard", "phone", "times");
}

// Only the gain of `level` is used here, so its wanted loudness can stay 0.
double PrintFile(const std::string& name, const std::string& path, double volume, int times) {
  const std::vector<Samples> sound = Read(path);
  const Level level{0, volume};
  const double heard = level.Heard(HowLoud(sound));
  std::printf("%-20s %6.2f %6.1f %6.1f %6d\n", name.c_str(), volume, heard, level.Heard(HowLoud(sound, kPhone)), times);
  return heard;
}

bool ReportFolder(const std::string& folder, std::span<const std::string> names) {
  PrintHead("file");
  bool are_right = true;
  for (const Sound& sound : AllSounds(names)) {
    const double heard = PrintFile(sound.name, folder + "/" + sound.name + ".ogg", sound.level.volume, 1);
    // With a goal of -28, a file heard at -27.4 passes and one at -29 fails.
    if (std::abs(heard - sound.level.heard) < 1) continue;
    std::printf("%20s is to be heard at %.1f: make it anew\n", "", sound.level.heard);
    are_right = false;
  }
  return are_right;
}

// What is heard in a recording, by the list beside it.
void ReportRecording(const std::string& path) {
  struct Heard {
    double volume = 0;
    int times = 0;
  };
  std::map<std::string, Heard> all;
  std::ifstream notes(path + ".txt");
  // Words are split at white space, so none of the four may hold a space; `from` and `to` are only
  // stepped over.
  for (std::string from, to, name, volume; notes >> from >> to >> name >> volume;) {
    Heard& heard = all[name];
    // The loudest playing counts: one at 0.2 and one at 0.5 give a volume of 0.5 and two times.
    heard.volume = std::max(heard.volume, std::stod(volume));
    ++heard.times;
  }
  PrintHead("sound");
  for (const auto& [name, heard] : all)
    PrintFile(std::filesystem::path(name).stem(), "content/" + name, heard.volume, heard.times);

  const std::vector<Samples> sound = Read(path);
  float peak = 0;
  for (const Samples& side : sound)
    for (const float value : side) peak = std::max(peak, std::abs(value));
  // No gain is added here: the recording is measured as it stands.
  const Loudness heard = Measure(sound), phone = Measure(sound, kPhone);
  std::printf(
      "\nall of it: %.1f LUFS, on a phone %.1f; its loudest moment %.1f; peaks at %.2f (a card bends what is above "
      "1)\n",
      heard.whole, phone.whole, heard.loudest, static_cast<double>(peak));
}

}  // namespace

bool Report(const std::string& path, std::span<const std::string> names) {
  if (std::filesystem::is_directory(path)) return ReportFolder(path, names);
  ReportRecording(path);
  return true;
}
