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
  void OnClick_ShowDungeonMapList();

  FIELDS(Component, type, afterUpdate)

 private:
  // The key of the title of what is to be explained, which its text follows; 0 for nothing.
  int32_t TakeFirstVisitText() const;
  Task<> CoClick();

  EDungeonType type{};
  bool _isOpen = false;
  bool afterUpdate = false;  // it is announced for later
};

// A village on the map.
class UIDungeonEnterancePoint_Village final : public Component {
 public:
  std::function<void(UIDungeonEnterancePoint_Village&)> eventClick;
  int32_t _region_id = 0;

  void OnClick();

  FIELDS(Component, _region_id)
};

// Zooms its object with two fingers. Its parent is the content of a ScrollView, and grows with it.
class Panel_MyDungeonMapPinchScaler final : public Component {
 public:
  // Keeps what is in the middle of the screen there.
  void ZoomTo(float scale);

  void OnStarted() override { ZoomTo(object().LocalScale().x); }
  void OnFrame() override;
};
