#pragma once
#include "engine/core/SceneObject.h"

class Character;
class ColliderEntity;
class ColliderEntity_Obstacle;
class Door;
class DropItem;
class Entity;
class Hero;
class MapObject;
class Monster;
class PortalObject;
class Projectile;
struct Box;
enum class EEntityType : int32_t;
namespace Duskmere {
class RoomInfo;
}

// One room of the map: a strip of cells between two margins. It knows where one can walk, and who is in it.
//
// Its lists are the live ones, in the order of arrival; an entity is out of them once it has despawned, left or been
// destroyed. Walk a copy when the loop may spawn or despawn.
class MapRoom final : public engine::Component {
 public:
  static constexpr float CELL_WIDTH = 0.36f, CELL_HALF_WIDTH = 0.18f;

  // Takes its measures from the template below it and goes to `pos`. False if there is no RoomInfo.
  bool Init(int32_t region_id, int32_t id, int32_t depth, int32_t level, int32_t floor, int32_t cellCount, bool isBoss,
            bool isExtra, bool isLastRoom, engine::Vec2 pos);
  // Stretches wall, floor and ceiling to the cells.
  void RefreshWidth();

  int32_t pID() const { return _id; }
  int32_t pDepth() const { return _depth; }
  int32_t pLevel() const { return _level; }  // steps from the first room
  int32_t pFloor() const { return _floor; }
  int32_t pRegion() const { return _region; }
  int32_t pCellCount() const { return _cellCount; }
  bool pIsBoss() const { return _isBoss; }
  bool pIsExtra() const { return _isExtra; }  // a side room
  bool pIsLastRoom() const { return _isLastRoom; }

  // ---- Places, in the world ----

  float pWidth() const { return _width; }
  float pHeight() const { return _height; }
  engine::Rect pRect() const;
  // The ends of where one can walk.
  float pLeft() const { return pRect().x + _padding_width; }
  float pRight() const { return pRect().Right() - _padding_width; }
  void GetMinMaxXPos(float& _xMin, float& _xMax) const { _xMin = pLeft(), _xMax = pRight(); }
  float pBottom() const { return pRect().y; }
  float pUp() const { return pRect().Top(); }
  // The height of the floor.
  float GetPos_Bottom() const { return pBottom() + _padding_height; }
  // The middle of a cell, on the floor. With the check, a cell outside the room gives (0, 0).
  engine::Vec2 GetCellPos(int32_t cellID, bool isOverCheck = true) const;
  engine::Vec2 GetPos_CenterBottom() const;
  // The left edge of the first cell; the right edge of the last, less `offset` cells.
  engine::Vec2 GetPos_AtFirstCell() const { return {pLeft(), GetPos_Bottom()}; }
  engine::Vec2 GetPos_AtLastCell(int32_t offset = 0) const;
  // Clamps to 0 and the count of cells, which is one beyond the last.
  int32_t AdjustCellInBoundary(int32_t cell_id) const { return std::max(0, std::min(cell_id, _cellCount)); }
  // Whether the point lies in the room, where that was first put.
  bool Contains(float x, float y) const;

  // ---- Who is here ----

  void AddEntity(Entity* entity);
  void RemoveEntity(Entity* entity);

  const std::vector<Entity*>& pEntities() const { return _entities; }
  const std::vector<Character*>& pCharacters() const { return _characters; }
  const std::vector<Hero*>& pPlayers() const { return _players; }  // the hero and the avatars of others
  const std::vector<Hero*>& pAIPlayers() const { return _aiplayers; }
  const std::vector<Hero*>& pNetPlayers() const { return _netPlayers; }
  const std::vector<Monster*>& pMonsters() const { return _monsters; }
  const std::vector<Entity*>& pAttackableEntities() const { return _attackableEntities; }
  const std::vector<MapObject*>& pMapObjects() const { return _mapObjects; }
  const std::vector<Door*>& pDoors() const { return _doors; }
  const std::vector<DropItem*>& pDropItems() const { return _dropItems; }
  const std::vector<Projectile*>& pProjectiles() const { return _projectiles; }
  const std::vector<ColliderEntity*>& pColliderEntities() const { return _colliderEntities; }
  const std::vector<ColliderEntity_Obstacle*>& pObstacles() const { return _obstacles; }

  // ---- What is in the way ----

  // What the hero stands at: an open portal before all others.
  MapObject* GetCollisionMapObj_WithPlayer() const;
  std::vector<MapObject*> GetCollisionMapObjs_WithPlayer(float range) const;

  // These ask for the obstacles that a body at `x` touches and cannot pass. Of those to its left the first gives the
  // leftmost, of those to its right the second the rightmost.
  ColliderEntity_Obstacle* GetCollisionLeftObstacle(EEntityType entityType, int32_t team, float x,
                                                    const Box& boxLocalBody) const;
  ColliderEntity_Obstacle* GetCollisionRightObstacle(EEntityType entityType, int32_t team, float x,
                                                     const Box& boxLocalBody) const;
  std::vector<ColliderEntity_Obstacle*> GetCollisionObstacles(EEntityType entityType, int32_t team, float x,
                                                              const Box& boxLocalBody) const;
  bool IsCollisionObstacle(EEntityType entityType, int32_t team, float x, const Box& boxLocalBody) const;
  bool HasObstacle() const { return !_obstacles.empty(); }

  // Puts open doors in the place of the closed boss doors and golden doors.
  engine::Job<> UnLockDoor();

  // ---- View ----

  bool IsRendererEnabled() const { return _rendererEnabled; }
  // Shows or hides the room and all in it but heroes.
  void EnableRenderer(bool enable);
  void EnableEntityRenderer(Entity* entity);
  void SetAlpha(float a);

  void OnCreated() override;

 private:
  class Lodger;

  engine::Task<> CoUnLockDoor();
  void File(Entity& entity);
  // Only compares addresses, so that it serves for an entity that is being destroyed.
  void Unfile(const Entity* entity);
  void SortFigures(EEntityType kind);

  engine::Ref<engine::SceneObject> _tranEntities;
  engine::Ref<Duskmere::RoomInfo> _roomInfo;
  int32_t _id = 0, _depth = 0, _level = 0, _floor = 0, _region = 0, _cellCount = 0;
  bool _isBoss = false, _isExtra = false, _isLastRoom = false;
  float _width = 0, _height = 0, _padding_width = 0, _padding_height = 0;
  engine::Rect _fixedRect;
  bool _rendererEnabled = true;
  std::unordered_map<uint64_t, float> _opaque;  // during a fade: what sprites and lights had before, by their ids

  std::vector<Entity*> _entities, _attackableEntities;
  std::vector<Character*> _characters;
  std::vector<Hero*> _players, _aiplayers, _netPlayers;
  std::vector<Monster*> _monsters;
  std::vector<MapObject*> _mapObjects;
  std::vector<Door*> _doors;
  PortalObject* _portal = nullptr;
  std::vector<DropItem*> _dropItems;
  std::vector<Projectile*> _projectiles;
  std::vector<ColliderEntity*> _colliderEntities;
  std::vector<ColliderEntity_Obstacle*> _obstacles;
};
