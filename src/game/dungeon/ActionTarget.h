#pragma once

class Door;
class MapObject;

// Whether the door lets the hero pass. That by which the hero came in doesn't, and of the locked ones only that to a
// tower's next floor does, for who has the key.
bool LetsPass(const Door& door);

// Whether the action button is for the thing at which the hero stands, and not for a blow: a door that lets the hero
// pass, or something that still holds or says something, while nobody in its room is left to fight.
bool CallsForAction(const MapObject* thing);
