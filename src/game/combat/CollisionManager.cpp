/*
 * Answers which fighters, obstacles and map objects a box touches, whether a fighter has somebody
 * in reach, and where a moving body has to stop. The queries that strike fighters share one test,
 * so the rule for who can be hit stands in one place. The reach queries turn a direction into a
 * side of 1 or -1 and then measure along x only, with heights compared separately. Nothing is
 * stored between calls, and a corrected position goes back through the caller's own x.
 */
#include "game/combat/CollisionManager.h"

#include "core/EditorDebug.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/areas/ColliderEntity_Obstacle_Shovel.h"
#include "game/map/MapRoom.h"
#include "game/map/objects/MapObject.h"
#include "game/monsters/Monster.h"

namespace {

// Stands for "no obstacle ahead": every finite distance is below it, so the comparison with the
// free way then lets everybody through.
constexpr float kNowhere = std::numeric_limits<float>::infinity();

// An empty `ignoreTeams` leaves nobody out, since the search in it ends at once. Fighters are
// struck on their "Def" box, obstacles below on their "Body" box.
bool IsTouched(const Character& character, const Box& box, CollisionManager::Teams ignoreTeams) {
  return std::ranges::find(ignoreTeams, character.pTeam()) == ignoreTeams.end() &&
         box.Overlaps(character.pBoxWorld_Def()) && !character.IsDied_EnterPortal();
}

// Heaps are dug away, never struck.
bool IsTouchedObstacle(const Entity& entity, const Box& box, EEntityType casterType, int32_t casterTeam) {
  // Anything that is neither a fighter nor a destructible obstacle may be passed in; the cast
  // yields null for it and it counts as untouched.
  if (!box.Overlaps(entity.pBoxWorld_Body())) return false;
  const auto* obstacle = dynamic_cast<const ColliderEntity_Obstacle_Damage*>(&entity);
  return obstacle && !dynamic_cast<const ColliderEntity_Obstacle_Shovel*>(obstacle) &&
         obstacle->CanDestroy(casterType, casterTeam);
}

// Measures how far ahead of the requester something stands; `side` is 1 to the right and -1 to the left.
float DistanceAhead(const Entity& requester, const Entity& other, float side) {
  // With the requester at x 5 and the other at x 2, side -1 gives (2 - 5) * -1 = 3, so positive
  // means ahead on either side.
  return (other.GetPosV2().x - requester.GetPosV2().x) * side;
}

// Reach runs from the requester's position, not from the edge of its body, to the near edge of the
// other's "Def" box. At x 10 with range 3 to the right it ends at 13: a box that begins at 12.9 is
// reached, one that begins at 13 is not.
bool IsInReach(const Character& requester, const Character& other, float range, float side) {
  // The strict comparison also drops the requester itself, whose distance is 0.
  if (DistanceAhead(requester, other, side) <= 0 || other.IsDied_EnterPortal()) return false;
  const float reach = requester.GetPosV2().x + range * side;
  const Box target = other.pBoxWorld_Def();
  if (side > 0 ? reach <= target.min_x : reach >= target.max_x) return false;
  const Box body = requester.pBoxWorld_Body(), other_body = other.pBoxWorld_Body();
  // Heights are compared inclusively, so bodies whose edges just meet in y still count as level.
  return body.max_y >= other_body.min_y && body.min_y <= other_body.max_y &&
         !other.pBuffs().HasBuff(EBufType::Bf_Disappear);
}

// Measures the way to the first obstacle ahead that the players of the requester's team cannot pass.
float FreeWayAhead(const Character& requester, const MapRoom& room, float side) {
  // Obstacles are measured by their position, not by their edges. One at the requester's own x
  // gives a way of 0, which hides everybody ahead.
  float way = kNowhere;
  for (const ColliderEntity_Obstacle* obstacle : room.pObstacles()) {
    if (obstacle->CanPass(EEntityType::Player, requester.pTeam()) ||
        obstacle->CanPass(EEntityType::NetPlayer, requester.pTeam()))
      continue;
    if (const float distance = DistanceAhead(requester, *obstacle, side); distance >= 0) way = std::min(way, distance);
  }
  return way;
}

// With the room's left end at 0 and a body that begins at -0.5, an x of 0.2 becomes 0.5. A body
// exactly at the wall is left alone and gives false.
bool KeepOffLeftWall(float& x, const MapRoom& room, const Box& body) {
  if (x + body.min_x >= room.pLeft()) return false;
  x = room.pLeft() - body.min_x;
  return true;
}

bool KeepOffRightWall(float& x, const MapRoom& room, const Box& body) {
  if (x + body.max_x <= room.pRight()) return false;
  x = room.pRight() - body.max_x;
  return true;
}

// A direction of 0 is handled as left. An obstacle whose left edge is at 10 stops a body with
// max_x 0.5 at x 9.5.
bool StopAtObstacle(float& x, int32_t team, float direction, const MapRoom& room, const Box& body, EEntityType mover) {
  if (direction > 0) {
    const ColliderEntity_Obstacle* obstacle = room.GetCollisionRightObstacle(mover, team, x, body);
    if (!obstacle) return false;
    x = obstacle->pLeft() - body.max_x;
    // Backing away from the obstacle can push the body out through the wall behind it, so the wall
    // has the last word, even when the caller asked for no room check.
    KeepOffLeftWall(x, room, body);
  } else {
    const ColliderEntity_Obstacle* obstacle = room.GetCollisionLeftObstacle(mover, team, x, body);
    if (!obstacle) return false;
    x = obstacle->pRight() - body.min_x;
    KeepOffRightWall(x, room, body);
  }
  return true;
}

}  // namespace

// The loop runs on after a hit because the last match in the list is wanted. Null entries are not
// allowed.
Monster* CollisionManager::Collision(const Box& attBox, std::span<Monster* const> monsters) {
  constexpr int32_t kImmortal = std::numeric_limits<int32_t>::max();
  Monster* last = nullptr;
  for (Monster* monster : monsters)
    if (monster->pStatus()._hp != kImmortal && IsTouched(*monster, attBox, {})) last = monster;
  return last;
}

// `suspects` must not be a view of `touched`, which is cleared before the first suspect is read.
// Teams in `ignoreTeams` spare fighters only; for obstacles the caster's kind and team decide.
void CollisionManager::CollisionMulti(const Box& attBox, EEntityType casterType, int32_t casterTeam,
                                      std::span<Entity* const> suspects, Teams ignoreTeams,
                                      std::vector<Entity*>& touched) {
  touched.clear();
  for (Entity* suspect : suspects) {
    const Character* character = suspect->AsCharacter();
    if (character ? IsTouched(*character, attBox, ignoreTeams)
                  : IsTouchedObstacle(*suspect, attBox, casterType, casterTeam))
      touched.push_back(suspect);
  }
}

std::vector<Entity*> CollisionManager::CollisionMulti(const Box& attBox, EEntityType casterType, int32_t casterTeam,
                                                      std::span<Entity* const> suspects, Teams ignoreTeams) {
  std::vector<Entity*> touched;
  CollisionMulti(attBox, casterType, casterTeam, suspects, ignoreTeams, touched);
  return touched;
}

std::vector<Character*> CollisionManager::CollisionMulti(const Box& attBox, std::span<Character* const> characters,
                                                         Teams ignoreTeams) {
  std::vector<Character*> touched;
  for (Character* character : characters)
    if (IsTouched(*character, attBox, ignoreTeams)) touched.push_back(character);
  return touched;
}

std::vector<MapObject*> CollisionManager::CollisionMapObjects(const Box& attBox,
                                                              std::span<MapObject* const> mapObjects) {
  std::vector<MapObject*> touched;
  for (MapObject* mapObject : mapObjects)
    if (attBox.Overlaps(mapObject->GetBody())) touched.push_back(mapObject);
  return touched;
}

// An enemy exactly as far away as the nearest obstacle still counts as seen.
bool CollisionManager::TestCollisionEnemy(const Character* requester, const MapRoom* room, float range, float direction,
                                          bool checkObstacle) {
  if (!requester || !room) return false;
  const float side = direction > 0 ? 1 : -1;
  // Worked out once before the search, since it is the same for every candidate.
  const float free_way = checkObstacle ? FreeWayAhead(*requester, *room, side) : kNowhere;
  return std::ranges::any_of(room->pCharacters(), [&](const Character* other) {
    return other->pTeam() != requester->pTeam() && DistanceAhead(*requester, *other, side) <= free_way &&
           IsInReach(*requester, *other, range, side);
  });
}

bool CollisionManager::TestCollisionTeam(const Character* requester, const MapRoom* room, float range,
                                         float direction) {
  if (!requester || !room) return false;
  return std::ranges::any_of(room->pCharacters(), [&](const Character* other) {
    return IsInReach(*requester, *other, range, direction > 0 ? 1 : -1);
  });
}

bool CollisionManager::CorrectPosition(float& x, int32_t team, float direction, const MapRoom* room, const Box& body,
                                       bool checkObstacle, bool checkRoomArea, EEntityType obstacleCheckType) {
  if (!room) {
    EditorDebug::LogError("Room is null");
    return false;
  }
  // The obstacle comes first, so that the walls then correct the x it produced. In a room narrower
  // than the body, the right wall wins because it is checked last.
  bool stopped = checkObstacle && StopAtObstacle(x, team, direction, *room, body, obstacleCheckType);
  if (!checkRoomArea) return stopped;
  stopped |= KeepOffLeftWall(x, *room, body);
  stopped |= KeepOffRightWall(x, *room, body);
  return stopped;
}
