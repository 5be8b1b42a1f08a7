#pragma once
#include "core/Handler.h"
#include "enums/World.h"
#include "ui/framework/UIPanel_Base.h"

class MapObject;

// Arrows that lead the hero to somebody in the village. They go with the next news of a quest.
class UIPanel_QuestGuide final : public UIPanel_Base, public ObserverSystem::Listener {
 public:
  void Show() override;
  void Hide() override;
  // `None` hides the arrows.
  void SetTarget(EMapObjectType target);
  void ShowGoToNpc();
  // Finds the target in the hero's room, or else the door that leads towards it.
  MapObject* SearchNpc() const;
  float GetScreenWidth() const;

  void OnFrame() override;
  void OnEvent(const ObserverSystem::Msg::Base& msg) override;
  FIELDS(UIPanel_Base, _gbjGoToNpc, _gbjGoToNpc_Cursors, _gbjGoToNpc_Left, _gbjGoToNpc_Right, _gbjGoToNpc_Down)

 private:
  Task<> CoFollowNpc();
  void PointAt(const MapObject& npc);
  void ShowEdgeArrows(bool left, bool right);

  Ref<SceneObject> _gbjGoToNpc, _gbjGoToNpc_Left, _gbjGoToNpc_Right;
  Ref<RectTransform> _gbjGoToNpc_Cursors, _gbjGoToNpc_Down;
  EMapObjectType _targetNpc = EMapObjectType::None;
};
