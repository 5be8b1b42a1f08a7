#pragma once
#include "core/Handler.h"

class Player;
namespace engine {
class SceneObject;
}

// What the modes in which the hero fights have in common.
namespace Modes {

// Makes the map of a dungeon below `owner`, and the managers of all that may be in it. Gives the object below which
// those stand, far out of sight.
engine::SceneObject& MakeMapAndManagers(engine::SceneObject& owner);

// Registers for the presses and releases of both directions.
void ListenToSteering(ObserverSystem::Listener* listener);
// Hands such a message to the hero; false for any other. Letting go of one direction does not end the other.
bool Steer(Player& hero, const ObserverSystem::Msg::Base& msg);

// Shows the hero's room, and puts the camera on the hero. In a map of one room the view stays within it.
void ShowRoomOf(const Player& hero);

}  // namespace Modes
