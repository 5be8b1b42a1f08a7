#pragma once
#include "engine/core/SceneObject.h"

class MapObject;
class UIQuestMark;

// Keeps the name plate of the map object on which it stands.
class MapObject_Name final : public engine::Component {
 public:
  // Takes a plate from the pool unless it has one, and writes the owner's name on it.
  engine::Task<> Init(engine::Ref<MapObject> owner);
  void Show(bool show);
  // Gives the plate back.
  void OnOwnerDespawned();

 private:
  engine::Spawned<engine::SceneObject> _nameUI;
};

// Keeps the mark over a map object that has to do with a quest.
class MapObject_QuestIcon final : public engine::Component {
 public:
  // Takes a mark from the pool unless it has one, and colours it.
  void SetQuestMark(const MapObject& owner, engine::Color color);
  void Show(bool show);
  // Gives the mark back.
  void OnOwnerDespawned();

 private:
  engine::Spawned<UIQuestMark> _questUI;
};
