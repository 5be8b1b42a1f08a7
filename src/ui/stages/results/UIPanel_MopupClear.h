#pragma once
#include "ui/framework/UIPanel_Base.h"
#include "ui/hero/portraits/UIPortrait.h"
#include "ui/stages/StageWidgets.h"

// What the server has credited for a mop-up.
struct MopupGains {
  std::vector<SlotPointer> slots;
  int64_t amount_exp = 0, amount_gold = 0;
};

// Tells what a mop-up gave, and offers to play the stage after all.
class UIPanel_MopupClear final : public UIPanel_Base {
 public:
  void Init(MopupGains gains, const StageRules::Stage& stage);
  void Show() override;
  void Hide() override;
  Task<bool> HideByBackButton() override;

  void OnBtnConfirm();
  void OnBtnRetry();

  FIELDS(UIPanel_Base, _top_name, _exp_monster_amount, _exp_total_amount, _gold_amount, _character_level, _uiPortrait,
         _character_exp, _booty_wrapper, _btnRetry)

 private:
  Task<> CoUpdateExp();
  void SoundCounting();
  Task<> CoUpdatePlayerStat();
  Task<> CoLevelUp(int32_t level);

  Ref<Text> _top_name, _exp_monster_amount, _exp_total_amount, _gold_amount, _character_level;
  Ref<UIPortrait> _uiPortrait;
  Ref<Image> _character_exp;
  Ref<UIRewardCells> _booty_wrapper;
  Ref<Button> _btnRetry;
  const StageRules::Stage* stageInfo = nullptr;
  MopupGains _gains;
  double _next_tick = 0;  // of the counting sound, in real time
};
