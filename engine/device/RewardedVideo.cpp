/*
 * Plays the part of a video network without one: loading always succeeds, and showing ends as
 * VideoNetworks decides. Events travel through the inbox and hold their listener weakly, so those
 * still queued are dropped once the object is gone or started anew.
 */
#include "engine/device/RewardedVideo.h"

#include "engine/core/Engine.h"

namespace engine {

static void TellLater(std::weak_ptr<RewardedVideo::Events> listener, std::function<void(RewardedVideo::Events&)> tell) {
  Engine::Current().inbox.Post([listener = std::move(listener), tell = std::move(tell)] {
    // The lock keeps the events alive while they run, even if a handler destroys the video.
    if (const auto events = listener.lock()) tell(*events);
  });
}

void RewardedVideo::Start(const Account&, Events events) {
  _events = std::make_shared<Events>(std::move(events));
  TellLater(_events, [](Events& to) { to.started(); });
}

void RewardedVideo::Load() {
  _has_film = true;
  TellLater(_events, [](Events& to) { to.loaded(true); });
}

void RewardedVideo::Show() {
  const auto end = [listener = std::weak_ptr(_events)](Outcome how) {
    TellLater(listener, [how](Events& to) {
      // The reward comes before closed, in the same message; Silent matches none of these.
      if (how == Outcome::Watched) to.rewarded({"reward", 10});
      if (how == Outcome::Watched || how == Outcome::Skipped) to.closed();
      if (how == Outcome::Failed) to.show_failed();
    });
  };
  // The film is used up before it plays, so a second Show without a Load fails.
  if (!std::exchange(_has_film, false)) return end(Outcome::Failed);
  Engine::Current().Get<VideoNetworks>().Play(end);
}

void RewardedVideo::LoadBanner() {
  TellLater(_events, [](Events& to) { to.banner_loaded(false); });
}

}  // namespace engine
