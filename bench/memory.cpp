#include <sys/resource.h>

#include "bench/Figure.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"
#include "journey/Journey.h"
#include "journey/Journeys.h"

namespace {

// Frames are made as for a window, and a stand-in takes the pictures from their textures as a graphics card does.
void DrawWithoutCard(engine::Engine& engine) {
  auto& screen = engine.Get<engine::Screen>();
  screen.stand_in = [](engine::DrawList& list) {
    for (const engine::Texture* texture : list.Plan(8).textures)
      if (texture) texture->waiting.clear();
  };
  engine.On(engine::Phase::Deliver, [&screen] { screen.draws_frames = true; });
}

double MegabytesOfFirstChapter() {
  setenv("SDL_VIDEODRIVER", "dummy", 1);  // it has no driver for graphics
  const journey::FreshFolders folders;
  journey::Journey journey("memory", {.headless = true, .settings = {"log_level=error"}, .in_step = true});
  DrawWithoutCard(journey.engine());
  journey.Play("journeys/tutorial/first-chapter.journey");
  rusage usage{};
  getrusage(RUSAGE_SELF, &usage);
  return static_cast<double>(usage.ru_maxrss) / 1024;
}

}  // namespace

FIGURE("chapter-memory: what the game takes at most through the first chapter, without the graphics driver, in MB",
       350) {
  return bench::Afresh("chapter-memory", MegabytesOfFirstChapter, 1);
}
