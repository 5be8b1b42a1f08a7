#pragma once
#include "ui/framework/UIPanel_Base.h"
#include "ui/stages/StageWidgets.h"

// Tells who lives in a stage and what it gives, and asks whether to go in. It also leads to the stage's neighbours, and
// has a stage mopped up.
class UIPanel_AskEnterStage final : public UIPanel_Base {
 public:
  using Stage = StageRules::Stage;
  using Answer = std::function<void(bool confirmed)>;

  // What a guide points at.
  Ref<SceneObject> _go_wrapper_info, _go_ticket, _go_btn_enter;
  Ref<UIRewardCells> _reward_scrollrect;  // the rewards of a first clear; its parent has their heading

  // Shows it in front of all others. Without an `answer`, confirming enters the stage by itself.
  static void Ask(const Stage* stage, Answer answer = {});

  // Confirming leaves it on screen: the stage's scene takes it away.
  void Init(const Stage* stage, Answer answer = {});
  bool IsAbout(const Stage* stage) const { return _stageInfo == stage; }
  void Show() override;
  void Hide() override;
  bool IsShow() const override { return UIPanel_Base::IsShow() && !_slide.IsRunning(); }
  Task<bool> HideByBackButton() override;

  void OnBtnConfrim();
  void OnBtnCancel();
  void BtnPrevStage();
  void BtnNextStage();
  void OnBtnMopUp();
  // Asks how many times: sweeps of a dungeon's stage, rounds of a field.
  void OnBtnCount();
  void OnToggleAutoBattleEnable();
  void OnClick_Toggle_ShowDetailInfo();
  // Only a stage that was cleared can be swept, for a ticket and an entry.
  bool AvailableStageMopup() const;
  // Points at the mop-up button, which can't be pressed meanwhile.
  void TutorialShow(bool show);

  FIELDS(UIPanel_Base, _wrapper, _textDesc, _textGoal, _gbjLevelWarring, _monIconContainer, _monIconReference,
         _ticket_wrapper_field, autoBattleToggle, btnMoppingupStage, _btn_count, _reward_scrollrect, _booty_scrollrect,
         _image_dungeon_mapicon, _btn_prev_btn, _btn_next_btn, _gbjTutorialCursor, _go_wrapper_info, _go_ticket,
         _go_btn_enter)

 private:
  void Refresh();
  void UpdateBooties();
  bool UpdateMonsters();
  void AddMonsterIcon(int32_t key);
  void ShowNeighbourButtons();
  void Cancel();
  void StepTo(const Stage& stage);
  void TellWhyNoMopup() const;
  bool IsField() const { return _stageInfo->_dungeon_id < kFirstDungeonId; }

  Ref<SceneObject> _wrapper;  // slides in from above
  Ref<Text> _textDesc, _textGoal;
  Ref<SceneObject> _gbjLevelWarring, _monIconContainer, _monIconReference;
  Ref<UIStageEntries> _ticket_wrapper_field;
  Ref<Toggle> autoBattleToggle;
  Ref<Button> btnMoppingupStage;
  Ref<UIRewardCells> _booty_scrollrect;
  Ref<Image> _image_dungeon_mapicon;
  Ref<SceneObject> _btn_count, _btn_prev_btn, _btn_next_btn, _gbjTutorialCursor;
  const Stage* _stageInfo = nullptr;
  Answer _onBtn;
  engine::Tween _slide;
};
