#pragma once
#include "game/map/objects/MapObject.h"

// Joins a cell of one room to a cell of another. It only shows whether it is barred or locked: the hero and the run
// decide who passes.
class Door final : public MapObject {
 public:
  // Both are -1 for a door that leads out of the dungeon.
  int32_t pLinkedRoomID() const { return _linkedRoomID; }
  void pLinkedRoomID(int32_t id) { _linkedRoomID = id; }
  int32_t pLinkedCellID() const { return _linkedCellID; }
  void pLinkedCellID(int32_t id) { _linkedCellID = id; }

  // Bars it.
  void Stop(bool isStop);
  bool pIsStop() const { return _isStop; }
  // Locks it; a door key opens that.
  void Lock(bool isLock);
  bool pIsLock() const { return _isLock; }

 private:
  void OnLookLoaded() override;

  int32_t _linkedRoomID = -1, _linkedCellID = -1;
  bool _isStop = false, _isLock = false;
};

// The gate by which the hero leaves a dungeon. Left alone it closes after ten seconds.
class PortalObject final : public MapObject {
 public:
  using Entity::Init;
  // Opens it at that place.
  void Init(int32_t roomID, engine::Vec3 position);
  bool pIsOpen() const { return _isOpen; }
  void Despawn() override;

 private:
  bool _isOpen = false;
};
