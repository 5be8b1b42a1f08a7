#pragma once
#include "enums/World.h"
#include "ui/framework/Widgets.h"

// A place of the map that leads to a list of stages, or to a lobby. At a first visit it explains what lies there.
class UIDungeonEnterancePoint_Stage final : public Component {
 public:
  std::function<void(UIDungeonEnterancePoint_Stage&)> eventClick;

  void Init() { _isOpen = true; }
  EDungeonType pType() const { return type; }
  bool pIsOpen() const { return _isOpen; }
  // Shows a lock until the hero may go there. The map knows when, and says so at a tap.
  void SetLock(bool open);
  void OnClick_ShowDungeonMapList();

  void OnCreated() override;
  FIELDS(Component, type, afterUpdate, _icon, _go_lock, _go_chest)

 private:
  // The key of the title of what is to be explained, which its text follows; 0 for nothing.
  int32_t TakeFirstVisitText() const;
  Task<> CoClick();

  Ref<Image> _icon;
  Ref<SceneObject> _go_lock, _go_chest;
  EDungeonType type{};
  bool _isOpen = false;
  bool afterUpdate = false;  // it is announced for later
};

// A village on the map.
class UIDungeonEnterancePoint_Village final : public Component {
 public:
  std::function<void(UIDungeonEnterancePoint_Village&)> eventClick;
  int32_t _region_id = 0;

  void Lock(bool isLock);
  void OnClick();

  void OnCreated() override;
  FIELDS(Component, _region_id, _btn, _gbjIcon, _gbjName)

 private:
  Ref<Button> _btn;
  Ref<SceneObject> _gbjIcon, _gbjName;  // where the map's picture lacks them; they show once it has been unlocked
};
