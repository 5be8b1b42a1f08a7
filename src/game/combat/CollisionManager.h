#pragma once
#include "game/combat/Entity.h"

class MapObject;
class MapRoom;
class Monster;

// Who touches what in a room, and where a moving body must stop. Boxes to test are in the world; results keep the order
// of the list that was asked.
class CollisionManager {
 public:
  using Teams = std::initializer_list<int32_t>;

  // Finds the last living monster that the box touches; none if there is none. The immortal are passed over.
  static Monster* Collision(const Box& attBox, std::span<Monster* const> monsters);
  // Finds the living characters, and the obstacles that such a caster may destroy, which the box touches.
  static std::vector<Entity*> CollisionMulti(const Box& attBox, EEntityType casterType, int32_t casterTeam,
                                             std::span<Entity* const> suspects, Teams ignoreTeams);
  // The same into a list that is used again.
  static void CollisionMulti(const Box& attBox, EEntityType casterType, int32_t casterTeam,
                             std::span<Entity* const> suspects, Teams ignoreTeams, std::vector<Entity*>& touched);
  static std::vector<Character*> CollisionMulti(const Box& attBox, std::span<Character* const> characters,
                                                Teams ignoreTeams);
  static std::vector<MapObject*> CollisionMapObjects(const Box& attBox, std::span<MapObject* const> mapObjects);

  // Tells whether a visible enemy stands within `range` ahead; with `checkObstacle`, not behind what bars the way.
  static bool TestCollisionEnemy(const Character* requester, const MapRoom* room, float range, float direction,
                                 bool checkObstacle);
  // Tells whether anybody of any team stands within `range` ahead.
  static bool TestCollisionTeam(const Character* requester, const MapRoom* room, float range, float direction);

  // Moves `x` back to where a body with the local box meets an obstacle or the end of the room; true if it did.
  // `obstacleCheckType` is the kind of the mover.
  static bool CorrectPosition(float& x, int32_t team, float direction, const MapRoom* room, const Box& body,
                              bool checkObstacle, bool checkRoomArea, EEntityType obstacleCheckType);
};
