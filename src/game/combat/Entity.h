#pragma once
#include "engine/core/SceneObject.h"
#include "game/combat/Box.h"

class Character;
class Map;
class MapRoom;

enum class EEntityType : int32_t {
  None,
  Player,
  VillagePlayer,
  NetPlayer,
  Monster,
  DropItem,
  MapObject,
  Projectile,
  ColliderEntity,
  Pet,
  NetMonster,
  AIPlayer
};

// Something whose renderers are put on one layer together.
class IRendererSortingLayer {
 public:
  virtual void SetSortingLayerAndOrder(int32_t layer, int32_t order) = 0;
  virtual void ResetSetSortingLayerAndOrder() = 0;

 protected:
  ~IRendererSortingLayer() = default;
};

// Whatever is placed in a room of the map: fighters, shots, areas, drops, map objects, pets. It has a key, a room and
// named boxes. Most come from the pool of an EntityManager and live many spawns: keep one across frames as an
// engine::Spawned.
class Entity : public engine::Component, public IRendererSortingLayer {
 public:
  // ---- Life ----

  // Gives it its key and kind, and the present map. Its pool calls this once, after making it.
  virtual void Init(int32_t uniqueKey, EEntityType entityType);
  // Runs each time its pool hands it out.
  virtual void OnSpawn() { _isSpawned = true; }
  // Releases its parts, then calls DespawnEntity.
  virtual void Despawn() { DespawnEntity(); }
  // Leaves the room and tells OnDespawnEntiy, on which its pool takes it back.
  void DespawnEntity();

  bool pIsSpawned() const { return _isSpawned; }
  bool IsActive() const { return _isActive; }
  EEntityType pEntityType() const { return _entityType; }
  // Unique among the entities of one manager, and the same in all its spawns.
  int32_t pUniqueKey() const { return _uniqueKey; }
  void pUniqueKey(int32_t key) { _uniqueKey = key; }
  // Gives itself if it is a fighter, else none.
  virtual Character* AsCharacter() { return nullptr; }

  // ---- Place ----

  int32_t pRegionID() const { return _regionID; }
  void pRegionID(int32_t region_id) { _regionID = region_id; }
  void SetRegion(int32_t region_id) { _regionID = region_id; }
  int32_t pRoomID() const { return _roomID; }
  // Only stores the number; SetMapRoom also moves it to that room's lists.
  void pRoomID(int32_t roomID) { _roomID = roomID; }
  virtual void SetMapRoom(int32_t roomID);
  // Finds its room on the map; none while there is no such room.
  MapRoom* FindRoom() const;
  void AddToMap();
  void RemoveFromMap();

  engine::SceneObject& pGbj() const { return object(); }
  engine::SceneObject& pTrans() const { return object(); }
  engine::Vec2 GetPosV2() const { return object().Position().xy(); }
  void SetPos(float x, float y);
  void SetPos(engine::Vec2 position) { SetPos(position.x, position.y); }
  void SetZOrder(float zorder);
  // 1 when it faces right, -1 when left.
  virtual float GetDirection() const { return 1; }
  // Measures the free room between the two bodies: below 0 when they overlap, the largest float for none.
  float Gap(const Entity* other) const;

  // ---- Boxes. "Body" touches, "Att" strikes, "Def" is struck. A missing one is all zeros. ----

  // Takes its boxes from the BoxColliders below it, by the names of their objects, which it switches off.
  void RefreshBoxes(float scale_x, float scale_y);
  void RefreshBoxes(engine::Vec2 scale) { RefreshBoxes(scale.x, scale.y); }
  void SetBox(BoxName key, const Box& box);
  virtual Box GetBox(BoxName key) const;
  virtual Box GetBoxWorld(BoxName key) const;

  Box pBox_Body() const { return GetBox("Body"); }
  Box pBox_Att() const { return GetBox("Att"); }
  Box pBox_Def() const { return GetBox("Def"); }
  Box pBoxWorld_Body() const { return GetBoxWorld("Body"); }
  Box pBoxWorld_Att() const { return GetBoxWorld("Att"); }
  Box pBoxWorld_Def() const { return GetBoxWorld("Def"); }

  // ---- Looks ----

  int32_t sortingLayerID() const { return _sorting_layer; }
  int32_t sortingOrder() const { return _sorting_order; }
  void SetSortingLayerAndOrder(int32_t layer, int32_t order) override;
  // Puts its renderers on the stored layer and order again.
  void ResetSetSortingLayerAndOrder() override {}
  virtual void SetAlpha(float /*a*/) {}

 protected:
  // The map that was there at Init; if that is gone, the present one.
  Map* pMap() const;
  void ClearBoxes() { _boxes.clear(); }
  // Puts every renderer from `root` down on the entity's layer, at its order plus the renderer's authored one.
  void SortRenderers(const engine::SceneObject& root) const;

  bool _isSpawned = false;
  int32_t _uniqueKey = 0;
  EEntityType _entityType = EEntityType::None;
  bool _isActive = false;
  int32_t _regionID = 0;
  int32_t _roomID = 0;
  engine::Ref<Map> _map;
  int32_t _sorting_layer = 0;  // one of SpriteOrderLayer
  int32_t _sorting_order = 0;
  float _zorder = 0;  // its depth within the room

 private:
  struct NamedBox {
    BoxName name;
    Box box;
  };
  const Box* FindBox(BoxName key) const;

  std::vector<NamedBox> _boxes;
};
