#pragma once

class AvailableInterativeMapObject;
class Character;
class MapObject;
class MapRoom;

// Whether a heap or the like stands so near on that side, at most `way` off, that a blow reaches it.
bool IsBarred(const Character& hero, float way);

// Whether the action button is for the thing at which the hero stands, and not for a blow: a door that lets the hero
// pass, or something that still holds or says something, while nobody in its room is left to fight. Doors, and what only
// has something to say, wait while the hero faces a heap: it could not be struck otherwise.
bool CallsForAction(const MapObject* thing);

// Finds what automatic play has still to search in the room; none if there is nothing.
AvailableInterativeMapObject* FindThingToSearch(const MapRoom* room);
// Whether anything in the room is what a quest sends the hero for.
bool HoldsQuestFind(const MapRoom& room);
