#pragma once

class Door;

// Whether a door is open once nobody in its room is left to fight. The way on is, and so is the way back out of a side
// room; along the main way there is no going back. The door to a tower's next floor is as it was planned: it may want
// a key.
constexpr bool OpensInClearedRoom(int32_t room_id, bool is_side_room, int32_t linked_room_id, bool is_planned_locked) {
  return linked_room_id < 0 ? !is_planned_locked : linked_room_id >= room_id || is_side_room;
}

// Whether any room beyond the door, however far, still keeps the stage from being cleared, or holds what a quest wants
// searched. Such a door opens even if it leads back, so that a hero who has passed by a side room can still win.
bool LeadsToWorkLeft(const Door& door);
