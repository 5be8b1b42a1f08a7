// Makes the sounds of the made-up game: `sounds content/sounds` writes all of them, `sounds FOLDER NAME...`
// some. Music.cpp and Effects.cpp say what each one is.
#include <cstdio>

#include "tools/sounds/Sounds.h"

int main(int count, char** words) {
  if (count < 2) return std::fputs("sounds FOLDER [NAME...]\n", stderr), 1;
  const std::vector<std::string> wanted(words + 2, words + count);
  for (const std::vector<Sound>& sounds : {Effects(), WorldSounds(), Music()})
    for (const Sound& sound : sounds) {
      if (!wanted.empty() && std::find(wanted.begin(), wanted.end(), sound.name) == wanted.end()) continue;
      sound.make(std::string(words[1]) + "/" + sound.name + ".ogg");
    }
}
