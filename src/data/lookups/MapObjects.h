#pragma once
#include "tables/World.h"

// Map objects by their kind, and the rooms of the village world.

// The first row of a kind: what stands for it; none when there is none.
const Table_MapObject::Values* FindMapObject(EMapObjectType type);
// What quests call an NPC.
const std::string& NpcName(EMapObjectType npc);
// The buffs that objects of a kind give, in their order.
const std::vector<const Table_MapObject_Buff::Values*>& BuffsOfMapObject(EMapObjectType type);

// Some objects come or go with a quest; `is_complete` tells whether the player has completed one.
bool IsMapObjectShown(const Table_MapObject::Values& object, const std::function<bool(int32_t quest_id)>& is_complete);

// Room 0 is the outdoor map of a region; the others follow without a gap.
std::vector<prefab> RegionRooms(int32_t region);
// `None` where there is no music.
sound RegionMusic(int32_t region, int32_t room);
