#pragma once

namespace engine {
class Random;
}

// The lines of a scene of the tutorial dungeon, one after the other.
std::vector<std::string> TutorialTalk(int32_t scene);
// A tip for the loading screen; empty when there is none.
std::string DrawTip(engine::Random& random);
