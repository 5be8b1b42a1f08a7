#pragma once
#include "game/party/messages/PacketType.h"
#include "game/party/messages/RoomEntry.h"

class Character;

namespace NetRooms {

// Does to this client's game what an entry says that another member's client has done.
using PacketHandler = void (*)(const RoomEntry& entry);
// None for the types that have no effect.
PacketHandler HandlerOf(PacketType type);

// Shows the blow of a `Damage_skill` entry: its words, number, effect and sounds. It takes no hit points.
void ShowSkillDamage(const RoomEntry& entry, Character* caster, Character* target);

}  // namespace NetRooms
