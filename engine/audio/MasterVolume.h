#pragma once

namespace engine {

// A service: how loud all sound is together. It may be above 1.
struct MasterVolume {
  float value = 1;
};

}  // namespace engine
