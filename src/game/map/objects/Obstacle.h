#pragma once
#include "game/map/objects/MapObject.h"

class ColliderEntity_Obstacle_Shovel;

// A pile that blocks the room until the hero has dug through it.
class Obstacle : public MapObject {
 public:
  // Makes what blocks and takes the blows; that takes over the look. Call it before the pile is placed.
  void CreateColliderEntity(int32_t hp);
  void SetMapRoomID_CellID(int32_t roomID, int32_t cellID) override;
  void Despawn() override;

 private:
  engine::Spawned<ColliderEntity_Obstacle_Shovel> _obstacle;
};

class StoneHeap final : public Obstacle {};
class Garbages final : public Obstacle {};

// A strip of drawings, one for each cell, that looks dangerous and hurts nobody.
class FloorTrap : public MapObject {
 public:
  // Fades for a second before it goes.
  void Despawn() override;
  void DespawnAtOnce() { MapObject::Despawn(); }

 private:
  void OnLookLoaded() override;
};

class BladeTrap final : public FloorTrap {};
class PollutedFloor final : public FloorTrap {};
