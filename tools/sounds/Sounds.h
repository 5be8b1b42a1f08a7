#pragma once

// How loud the player hears a sound, in LUFS: its loudest 0.4 s, or the average of music, when the game plays it at `volume` (which its code
// asks for) and the player's own volume is full. Its file is made so loud that this comes true.
struct Level {
  double heard;
  double volume = 1;
  // What the file itself must have, and what a file that has so much is heard at.
  double OfFile() const { return heard - Gain(); }
  double Heard(double of_file) const { return of_file + Gain(); }
  double Gain() const;
};

// One file of content/sounds, and the function that makes it.
struct Sound {
  std::string name;
  Level level;
  std::function<void(const std::string& path)> make;
};

std::vector<Sound> FightSounds();
std::vector<Sound> ThingSounds();
std::vector<Sound> ScreenSounds();
std::vector<Sound> Music();

// Those of these names, or all.
std::vector<Sound> AllSounds(std::span<const std::string> names);

// Prints how loud the files of a folder are in the game, or how loud a recording of it is (the setting `sound_file`), and all that
// is heard in that. False when a file is not as loud as it should be.
bool Report(const std::string& path, std::span<const std::string> names);
