#pragma once

class MapObject;

// If a quest has sent the hero to this object: shows what was found there and tells the server, once.
void CompleteQuestProbe(MapObject& searched);
