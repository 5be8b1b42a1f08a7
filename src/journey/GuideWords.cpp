// Doing as the guided play says.
#include "game/dungeon/DungeonManager.h"
#include "game/hero/Player.h"
#include "journey/Fingers.h"
#include "journey/Sight.h"
#include "ui/tutorial/TutorialButtonGuideWindow.h"

namespace journey {

// Asks with to_press false, since the finger is to be looked at and not pressed: something that
// covers it does not count against it.
static std::optional<engine::Vec2> Fingertip() {
  const Target tip = FindTarget("Fingertip", false);
  return tip.lack.empty() ? std::optional(tip.point) : std::nullopt;
}

// Scene and panel names must equal the goal, while a label need only contain it.
static bool HasReached(const std::string& goal) {
  const auto holds = [&](const std::string& label) { return label.find(goal) != label.npos; };
  return engine::Engine::Current().SceneName() == goal || std::ranges::count(OpenPanels(), goal) > 0 ||
         std::ranges::any_of(Labels(), holds);
}

static bool IsHeldByGuide() { return engine::Engine::Current().FindFirst<TutorialButtonGuideWindow>() != nullptr; }

static bool HasToFight() {
  return DungeonManager::Instance() && DungeonManager::Instance()->GetCurrentStateId() == EDungeonState::Game &&
         Player::Instance()->GetCurrentStatePlayer() != EPlayerState::CreatePortal;
}

// Patience is for each step, not for the whole way.
static void FollowFinger(Journey& journey, Arguments arguments) {
  const std::string goal = arguments.Rest();
  for (;;) {
    std::optional<engine::Vec2> tip;
    journey.Until("a finger that leads to " + goal, [&] {
      // The last look moves to `before` and a new one takes its place. Two looks less than 1 apart
      // mean that the finger rests; a missing one starts the comparison anew.
      const auto before = std::exchange(tip, Fingertip());
      if (HasReached(goal) || (tip && before && (*tip - *before).Length() < 1)) return true;
      HasToFight() && !tip && !IsHeldByGuide() ? PressOneKey(journey) : journey.Wait(0.1);
      return false;
    });
    if (HasReached(goal)) return;
    if (IsHeldByGuide()) journey.Shoot("step");
    // The tip is set here: the wait ends either with a tip or with the goal reached, and the
    // latter has returned above.
    Press(journey, *tip);
    journey.Wait(0.1);
  }
}

AT_START { AddWord("follow", FollowFinger); }

}  // namespace journey
