#pragma once
#include "enums/World.h"
#include "ui/framework/UIPanel_Base.h"

// A talk with somebody of the village or a dungeon: picture, line, quests, and the commands of its trade.
class UIPanel_NpcMenu : public UIPanel_Base {
 public:
  bool IsNpcMenu() const override { return true; }
  EMapObjectType pMapObjectType() const { return _mapObjectType; }

 protected:
  EMapObjectType _mapObjectType = EMapObjectType::None;
};
