#pragma once
#include "ui/framework/UIPanel_Base.h"
#include "ui/stages/map/Panel_MyDungeonMapPinchScaler.h"
#include "ui/stages/map/StageLists.h"
#include "ui/stages/map/UIDungeonEnterancePoint.h"
#include "ui/stages/mine/UIDungeonStageMine.h"

// The map of the world, on which the player picks a stage or another village.
class UIPanel_MyDungeonList final : public UIPanel_Base {
 public:
  StageChosen _eventClickStage;      // whoever opens the map sets it
  std::function<void()> eventClose;  // the player has closed it

  std::vector<Ref<UIDungeonEnterancePoint_Stage>> _dungeon_enterance_points_stage;  // fields, dungeons, bosses, others
  Ref<UIDungeonStageBossList> _stages_boss;
  Ref<UIDungeonStageList> _stages_dungeon;
  Ref<UIDungeonStageList_Field> _stages_field;
  Ref<UIDungeonStageMine> _stages_mine;
  bool _isShowTutorial = false;  // the list of bosses points the way; Show switches it off

  void Show() override;
  void Hide() override;
  Task<bool> HideByBackButton() override;

  void OnClick_Close();
  void OnClick_EnterancePoint_Stage(UIDungeonEnterancePoint_Stage& enterPoint);
  void OnClick_EnterancePoint_Village(UIDungeonEnterancePoint_Village& enterPoint);
  void ZoomIn();
  void ZoomOut();

  FIELDS(UIPanel_Base, _worldMap, _dungeon_enterance_points_stage, _villages, _stages_boss, _stages_dungeon,
         _stages_field, _stages_mine, _gbjTutorialCursor)

 private:
  Task<> CoPrepare();
  void Open(UIStageList& list);
  void OpenMine();
  void AskToJoinParade();
  StageChosen ForwardChoice();
  void Close();
  void TravelTo(int32_t region);
  static void ChangeVillage(int32_t region);

  Ref<Panel_MyDungeonMapPinchScaler> _worldMap;
  std::vector<Ref<UIDungeonEnterancePoint_Village>> _villages;
  Ref<SceneObject> _gbjTutorialCursor;
};
