#pragma once

// One file of content/sounds, and the function that makes it.
struct Sound {
  std::string name;
  std::function<void(const std::string& path)> make;
};

// In LUFS: music stays below the effects.
constexpr double kMusicLoudness = -19;

const std::vector<Sound>& Effects();
std::vector<Sound> WorldSounds();
const std::vector<Sound>& Music();
