#pragma once
#include "ui/framework/UIPanel_Base.h"

// Counts up what the hero has earned while the player was away, and adds it when it is closed.
class UIPanel_OfflineReward final : public UIPanel_Base {
 public:
  // Call it before Show. The bonuses are part of the amounts.
  void SetItems(int64_t exp, int64_t gold, int64_t exp_bonus, int64_t gold_bonus);
  void Show() override;
  Task<bool> HideByBackButton() override;
  void OnClick_Close();

  FIELDS(UIPanel_Base, _text_exp, _text_gold, _go_dim, _wrapper)

 private:
  Task<> CoPresent();

  Ref<Text> _text_exp, _text_gold;
  Ref<SceneObject> _go_dim, _wrapper;
  int64_t _exp = 0, _gold = 0, _total_exp_bonus = 0, _total_gold_bonus = 0;
};
