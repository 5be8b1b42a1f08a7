#pragma once

// What other players have found or reinforced waits in two queues, until a scene has the HUD announce it.
namespace Boasts {

// Both announce the oldest of their kind; false when none waits.
bool ShowNextFind();
bool ShowNextReinforcement();

}  // namespace Boasts
