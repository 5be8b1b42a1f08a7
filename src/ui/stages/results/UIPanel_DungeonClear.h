#pragma once
#include "core/Handler.h"
#include "game/commands/adventures/StageCommands.h"
#include "ui/framework/UIPanel_Base.h"
#include "ui/hero/portraits/UIPortrait.h"
#include "ui/stages/StageWidgets.h"

struct DBGame_DungeonClear_Result;

// Tells piece by piece how a stage has ended and what it gave, and leads on: to the village by OnConfirmResult, into the
// same stage again, into the next one, or to the map.
class UIPanel_DungeonClear final : public UIPanel_Base, public ObserverSystem::Listener {
 public:
  // Set both before Show.
  std::shared_ptr<DBGame_DungeonClear_Result> _result;
  bool _is_given_up = false;  // by a fallen hero, too: nothing was won then, even if the goal had been reached

  void Show() override;
  void Hide() override;

  // Ends the wait before the next piece.
  void OnClick_ResultBack();
  void OnBtnConfirm();
  void OnBtnRetry();
  void OnBtnNext();
  void OnClick_ShowMyDungeonList();
  void OnToggleAutoBattleEnable();

  void OnEvent(const ObserverSystem::Msg::Base&) override { ShowTicket(); }
  FIELDS(UIPanel_Base, _content, _top_title_Success, _top_title_Fail, _successEffect, _rewards_box, _rt_step1,
         _rt_step2, _rt_step3, _rt_step4, _rt_step5, _top_name, _time, _character_level, _gold_amount,
         _exp_monster_amount, _exp_exporer_amount, _exp_difficult_amount, _exp_total_amount, _uiPortrait,
         _character_exp, _booty_wrapper, _rewards_wrapper, _ticket_wrapper, _btnNext, _btnRetry, _btnGotoVill,
         _btnWorldMap, autoBattleToggle)

 private:
  bool IsSuccess() const;
  void ShowItems(bool is_success);
  void ShowTicket();
  Task<> COShowClearInformation();
  Task<> CoPause(float seconds);
  Task<> CoUpdateExp();
  Task<> CoUpdatePlayerStat();

  void SetUpButtons(bool is_success);
  void LockButtons();
  Task<> CoGoToVillage();
  Task<> CoShowMap();
  void OnStageChosen(const StageRules::Stage& stage, WebClientController::Boosts boosts);

  Ref<SceneObject> _content, _top_title_Success, _top_title_Fail, _successEffect, _rewards_box;
  Ref<SceneObject> _rt_step1, _rt_step2, _rt_step3, _rt_step4, _rt_step5;
  Ref<Text> _top_name, _time, _character_level, _gold_amount;
  Ref<Text> _exp_monster_amount, _exp_exporer_amount, _exp_difficult_amount, _exp_total_amount;
  Ref<UIPortrait> _uiPortrait;
  Ref<Image> _character_exp;
  Ref<UIRewardCells> _booty_wrapper, _rewards_wrapper;
  Ref<UIStageEntries> _ticket_wrapper;
  Ref<Button> _btnNext, _btnRetry, _btnGotoVill, _btnWorldMap;
  Ref<Toggle> autoBattleToggle;
  bool _on_clicked_result_back = false;
  bool _is_entering = false;  // a stage has been asked for
};
