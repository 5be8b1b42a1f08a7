#pragma once
#include "game/dungeon/states/DungeonState.h"

class UIPanel_InfiniteDungeonClear;

// Takes the hero from one floor of a tower to the next, within the scene and while the game stands still: the floor is
// reported, the next one entered, and all but the hero and its pet is built anew.
class DungeonState_NextLevel final : public DungeonState {
 public:
  void OnInited() override;
  void Enter(const StateParameters& parameters) override;
  void Exit() override;

 private:
  static bool IsWeekly();
  engine::Task<> CoClearStage();
  // False when the server has refused, and the player has been told.
  engine::Task<bool> CoAskForNextLevel();
  engine::Task<> CoShowScore();
  engine::Task<> CoEnterStage();
  void TearDown();
  void PlanLevel();
  void PlaceAtFirstDoor();
  void BeginLevel();

  std::shared_ptr<DBGame_DungeonClear_Result> _clearResult;
  engine::Ref<UIPanel_InfiniteDungeonClear> _panelInfiniteDungeonClear;
};
