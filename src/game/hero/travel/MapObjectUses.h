#pragma once

class MapObject;
class Player;

// What happens when the hero lays hands on a thing that is neither a door nor the portal: it says a line of the thing's
// row, burns some oil, and takes what is inside. True if that counts as having searched it, for a quest.
bool UseMapObject(Player& player, MapObject& thing);
// Lets the hero say one of the lines in the thing's row, if it has any.
void RemarkOn(const MapObject& thing);
// Whether the player is asked before the hero uses it.
bool AsksBeforeUse(const MapObject& thing);
