#pragma once
#include "ui/framework/UIPanel_Base.h"
#include "ui/framework/parts/AmountChooser.h"
#include "ui/stages/StageRules.h"

// A popup that asks how many times a stage is to be cleared. It keeps the count from one stage to the next.
class UIPanel_StageCount : public UIPanel_Base {
 public:
  void OnBtnClose();

  FIELDS(UIPanel_Base, _count, _text_stage)

 protected:
  // False if there is no such stage.
  bool SetStage(int32_t dungeonId, int32_t stageNum);
  void SetMost(int32_t most);

  Ref<AmountChooser> _count;
  const StageRules::Stage* selectStageInfo = nullptr;

 private:
  Ref<Text> _text_stage;
};

// Spends several mop-up tickets on a stage at once.
class UIPanel_MopupDungeon final : public UIPanel_StageCount {
 public:
  static constexpr int32_t MaxMopupCount = 10;

  // Shows it. `onRefresh` runs whenever it has redrawn itself.
  void Init(int32_t dungeonId, int32_t stageNum, std::function<void()> onRefresh);
  void OnBtnMopUp();
  // Both hand over to the entry popup of a neighbouring stage.
  void OnPrevStage();
  void OnNextStage();

  FIELDS(UIPanel_StageCount, stage_ticket, btnMopup, showNeedGoods, textRemainEnterStage, textExtraTicket,
         textDisableMopup)

 private:
  void Refresh();
  void RefreshText();
  // The next stage of its series that is open; none if there is none in this dungeon.
  const StageRules::Stage* CheckNextStage() const;
  void TellWhyNoNextStage() const;
  void StepTo(const StageRules::Stage& stage);

  Ref<Text> stage_ticket, textRemainEnterStage, textExtraTicket, textDisableMopup;
  Ref<Button> btnMopup;
  Ref<SceneObject> showNeedGoods;
  std::function<void()> actionRefresh;
};

// Asks how many rounds of a field to play.
class UIPanel_FieldCount final : public UIPanel_StageCount {
 public:
  static constexpr int32_t MaxStageCount = 100;

  // Shows it. `onEnter` runs once they are chosen, and the panel stays.
  void Init(int32_t dungeonId, int32_t stageNum, std::function<void()> onEnter);
  void OnEnterField();

 private:
  std::function<void()> actionEnter;
};
