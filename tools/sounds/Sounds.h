#pragma once

// One file of content/sounds, and the function that makes it.
struct Sound {
  std::string name;
  void (*make)(const std::string& path);
};

// In LUFS: music stays below the effects.
constexpr double kMusicLoudness = -19;

const std::vector<Sound>& Effects();
const std::vector<Sound>& Music();
