#pragma once

// The lines of a scene of the tutorial dungeon, one after the other.
std::vector<std::string> TutorialTalk(int32_t scene);
