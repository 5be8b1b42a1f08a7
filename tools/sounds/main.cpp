// Makes the sounds of the made-up game, and measures them: `sounds content/sounds` writes all, with names behind it some.
// `sounds --measure` tells how loud a folder's files are in the game, or what was heard in a recording of it.
#include <cstdio>

#include "tools/sounds/Sounds.h"
#include "tools/sounds/Synth.h"

std::vector<Sound> AllSounds(std::span<const std::string> names) {
  std::vector<Sound> all;
  for (std::vector<Sound>& some : std::array{FightSounds(), ThingSounds(), ScreenSounds(), Music()})
    for (Sound& sound : some)
      if (names.empty() || std::ranges::find(names, sound.name) != names.end()) all.push_back(std::move(sound));
  return all;
}

int main(int count, char** words) {
  const std::vector<std::string> said(words + 1, words + count);
  const bool measures = !said.empty() && said[0] == "--measure";
  if (said.size() <= measures)
    return std::fputs("sounds FOLDER [NAME...]\nsounds --measure FOLDER [NAME...]\nsounds --measure FILE.wav\n",
                      stderr),
           1;
  const auto names = std::span(said).subspan(measures + 1);
  if (measures) return Report(said[1], names) ? 0 : 1;
  for (const Sound& sound : AllSounds(names)) {
    BeginNoise();
    sound.make(said[0] + "/" + sound.name + ".ogg");
  }
}
