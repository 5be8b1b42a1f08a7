/*
 * Lets a journey wait for a state of a league match and bring the rival down to one hit point.
 */
#include "core/EnumName.h"
#include "game/field_pvp/PVPSystemManager.h"
#include "game/field_pvp/copy/AIPlayer.h"
#include "game/field_pvp/normal/PVPNormalManager.h"
#include "journey/Journey.h"

// A match of the league.
namespace journey {

static void WaitForDuelState(Journey& journey, Arguments arguments) {
  const std::string state = arguments.Word();
  journey.Until("the match to be in " + state, [&] {
    const PVPNormalManager* match = PVPNormalManager::Instance();
    // The state's ID is asked for only once there is a current state; until then the wait goes on.
    return match && match->_fsm.GetCurrentState() && EnumName(match->_fsm.GetCurrentStateID()) == state;
  });
}

static void WeakenRival(Journey&, Arguments) {
  const engine::Ref<AIPlayer> rival = PVPSystemManager::Instance()._aiplayer_for_pvp_normal;
  // A fallen rival is refused, so that none gets a hit point after its death.
  if (!rival || rival->IsDied_EnterPortal()) throw Failure("there is no rival on its feet");
  // One and not zero: the rival still stands, and the match has yet to be won by a hit.
  rival->pStatus().SetHp(1);
}

AT_START {
  AddWord("duel", WaitForDuelState);
  AddWord("weaken", WeakenRival);
}

}  // namespace journey
