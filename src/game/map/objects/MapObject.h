#pragma once
#include "core/Handler.h"
#include "engine/graphics/Sprite.h"
#include "game/combat/Entity.h"
#include "tables/World.h"

class ItemInfo;
class MapObject_Name;
class MapObject_QuestIcon;
class Slot;
namespace engine {
class SkeletonRenderer;
}

// Rows of Table_MapObject that the code knows.
enum class EMapObjectKey : int32_t {
  Door_Clear = 200,
  Door_Up = 208,
  Door_Down = 209,
  Door_Inside = 210,
  Door_Outside = 211,
  Door_Boss_Lock = 230,
  Door_Boss_Open = 231,
  DevilStatue = 232,
  GoblinShop = 300,
  Door_Golded_Opened = 1041,
  Door_Golded_Closed = 1042,
  Stair_Up = 11001,
  Stair_Down = 11002,
  Door_RewardGoldBox = 99998,
  Door_Boss_Prtal = 99999,
};

// An item that a map object holds.
struct MapObjItemInfo {
  std::string _itemUID;  // the server's; empty for what only this client knows
  std::shared_ptr<ItemInfo> _itemInfo;
  int32_t _count = 1;
  bool _vasted = true;  // bound to the hero
};

// A blessing or a curse that a map object may give.
struct MapObjBuffInfo {
  EBufType _buffType{};
  std::vector<float> _params;
};

// Whatever stands in a room and does not fight: doors, chests, houses, villagers. A row of Table_MapObject says what it
// is. It is either spawned by MapObjectManager, or static: written into a village's template, with which it stays.
class MapObject : public Entity, public ObserverSystem::Listener {
 public:
  // Makes it the thing of that row and loads its look. A `cellSize` below 1 is drawn from the row's range.
  engine::Task<> Init_WithTable(int32_t key, int32_t cellSize);
  // Finishes a static one around the figure that it has.
  engine::Task<> InitMapObjectWithoutSpawn(engine::Ref<engine::SkeletonRenderer> skeleton);
  void InitStaticObject();
  bool IsStaticObject() const { return _static_object_type != EMapObjectType::None; }

  const Table_MapObject::Values* pTableInfo() const { return _tableInfo; }
  // Its kind; None without a row.
  EMapObjectType pType() const { return _tableInfo ? _tableInfo->_type : EMapObjectType::None; }
  engine::SceneObject* pGbjResource() const { return _gbjResource.get(); }
  const std::vector<MapObjBuffInfo>& pBuffs() const { return _buffs; }
  // The first picture of its look; none if it has none.
  engine::SpritePointer GetResourceSprite() const;
  std::shared_ptr<engine::Texture> GetResourceTexture() const;

  // ---- Place ----

  // Puts it on its cells, and shows or hides it if it comes or goes with a quest.
  virtual void SetMapRoomID_CellID(int32_t roomID, int32_t cellID);
  int32_t pCellID() const { return _cellID; }
  int32_t pCellSize() const { return _cellSize; }
  // Between these the hero stands at it.
  float pLeft() const { return _left; }
  float pRight() const { return _right; }
  Box GetBody() const;

  // ---- Contents ----

  void SetItems(std::vector<MapObjItemInfo> items);
  void SetItems(const std::vector<std::shared_ptr<Slot>>& slots);
  void SetItem(const Slot& slot);
  void AddItem(MapObjItemInfo item);
  // Drops all that it holds into the room, one after the other.
  void SpawnItems();
  // The row of Table_NpcQuest_Probe that searching it fulfils; 0 for none.
  virtual void SetQuestProbeKey(int32_t questProbeKey) { _questProbeKey = questProbeKey; }
  int32_t GetQuestProbeKey() const { return _questProbeKey; }
  // The hero uses it.
  virtual void Take() {}

  // ---- What is seen and heard around it ----

  void ShowHitEffect(engine::Vec3 position);
  void SetEnvSound();
  // Says something in a bubble, unless that is what it said last.
  engine::Job<> ShowChat(std::string message);
  void HideChat();
  // Gives it its name plate, which shows if it stands in that room; below 0: wherever it stands.
  engine::Job<> ShowMapObjectName(int32_t showRoomId);
  engine::Job<bool> SetQuestMark(bool mark, engine::Color color);
  float pSoundLeftTime() const { return _sound_left_time; }
  void pSoundLeftTime(float seconds) { _sound_left_time = seconds; }

  const Table_MapObject::Values* _tableInfo = nullptr;
  float _sound_left_time = 0;  // seconds until it may sound again; the running mode counts them down
  int32_t _region = 0;         // of a static one
  EMapObjectType _static_object_type{};
  int32_t _static_cell_id = 0;
  // For the door of a house: the building outside with which its room lines up.
  EMapObjectType _static_connected_parent_mapobject_type{};

  void Despawn() override;
  void SetAlpha(float a) override;
  void ResetSetSortingLayerAndOrder() override;
  void OnEvent(const ObserverSystem::Msg::Base& msg) override;
  void OnCreated() override;
  void ListFields(engine::FieldList& fields) override;

 protected:
  // Told when the look has been loaded, or found missing: the time to find its parts and forget the last life.
  virtual void OnLookLoaded() {}
  virtual void OnSettingItems() {}
  // A part of the look by its name; none if there is no such part, or no look.
  engine::SceneObject* Part(std::string_view name) const;
  void ShowPart(std::string_view name, bool show) const;
  // Plays the sound of being done, a burst at one part, and the white flash of the part "SpriteWhite".
  void PlayOpening(std::string_view burst_part);
  void StopFlash();
  // Puts it at any place of a room, and lets it reach a little farther than its cells.
  void PlaceFreely(int32_t roomID, engine::Vec3 position);

  engine::Ref<engine::SceneObject> _gbjResource;
  std::optional<std::vector<MapObjItemInfo>> _items;  // none: nothing was put in, or it has been dropped

 private:
  engine::Task<> CoDecorate();
  engine::Task<> CoShowChat(std::string message);
  engine::Task<> CoShowName(int32_t showRoomId);
  void SetSpan(float margin);

  std::vector<MapObjBuffInfo> _buffs;
  int32_t _questProbeKey = 0;
  int32_t _cellID = 0, _cellSize = 1;
  float _left = 0, _right = 0;
  std::string _message;
  engine::Ref<MapObject_Name> _name;
  engine::Ref<MapObject_QuestIcon> _questIcon;
  engine::Spawned<engine::SceneObject> _chat_panel;
};

// Scenery, which keeps the drawing order of its template.
class MapObjBackground final : public MapObject {
 public:
  void ResetSetSortingLayerAndOrder() override;
};
