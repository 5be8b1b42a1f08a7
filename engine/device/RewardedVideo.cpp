#include "engine/device/RewardedVideo.h"

#include "engine/core/Engine.h"

namespace engine {

void RewardedVideo::Show(Watched watched) {
  Engine::Current().inbox.Post([watched = std::move(watched)] {
    if (watched) watched(Reward{"reward", 10});
  });
}

}  // namespace engine
