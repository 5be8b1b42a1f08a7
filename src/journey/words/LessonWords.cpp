// The scripted first cellar, to which no way of the game leads.
#include "game/village/RegionManager.h"
#include "game/village/states/RegionStates.h"
#include "journey/Fingers.h"
#include "journey/Sight.h"

namespace journey {

static void GoToCellar(Journey& journey, Arguments) {
  engine::Detach(RegionManager::Instance()->object().GetComponentInChildren<RegionState_Enter>()->CoEnterTutorial());
  journey.Do("scene Tutorial");
  journey.Do("panel Panel_Tutorial");
}

// Taps through all lines of a talk in the cellar.
static void ListenToTalk(Journey& journey, Arguments arguments) {
  const auto is_talking = [] { return FindTarget("_gbjTalk", false).lack.empty(); };
  journey.Do("see " + arguments.Rest());
  journey.Wait(0.6);
  journey.Shoot("talk");
  journey.Until("the talk to end", [&] {
    Press(journey, Reach(journey, "_gbjTalk", false));
    return !is_talking();
  });
}

AT_START {
  AddShortcut("cellar", GoToCellar);
  AddWord("listen", ListenToTalk);
}

}  // namespace journey
