#pragma once
#include "ui/framework/Widgets.h"

enum class EPlayerUpgradeType : int32_t {
  MovingSpeedUp,
  OfflineTimeUp,
  OfflineRewardUp,
  PotionUp,
  FoodUp,
  ReinforceSuccessRatioUp,
  ManaDown,
  CoolDown,
  AttackDelayDown
};

// One of the nine permanent upgrades; a tap tells what it gives.
class UIPlayerUpgradeItem final : public Component {
 public:
  void SetLevel(int32_t level, int32_t max_step);
  void ShowUpgradeEffect();
  void OnClick_Item();

  FIELDS(Component, _upgrade_type, _effect_shiny, _text_level)

 private:
  EPlayerUpgradeType _upgrade_type{};
  Ref<SceneObject> _effect_shiny;  // has a ShinyEffect
  Ref<Text> _text_level;
};

// The tab of permanent upgrades. The player buys a step and the server chooses which upgrade rises, while a frame hops
// over all of them like the ball of a roulette.
class UIPlayerInfo_Upgrade final : public Component {
 public:
  void RefreshUpgradeInfo();
  void OnClick_UpgradeBySoulstone() { Buy(Currency::Soul); }
  void OnClick_UpgradeByGold() { Buy(Currency::Gold); }

  void OnCreated() override;
  void OnDisabled() override;
  FIELDS(Component, _upgrades, _text_upgrade_need_soul, _text_upgrade_need_gold, _btn_upgrade_soul, _btn_upgrade_gold,
         _text_soul_levelup, _text_gold_levelup, _rect_highlight, _go_upgrade_complete)

 private:
  enum class Currency { Soul, Gold };
  static constexpr int32_t kUndecided = -1;

  void Buy(Currency currency);
  void Spend(Currency currency, int32_t price);
  void OnBought(int32_t result, int32_t upgrade_id);
  void UpgradeFailProcess(int32_t code);
  Task<> COUpgradeEffect();
  // Puts the frame on a random upgrade other than that one, and tells on which.
  int32_t JumpAwayFrom(int32_t index);
  void Highlight(int32_t index);
  void ShowResultAndEffect(int32_t upgrade_id);
  void UpdateButtons();
  void EndRoulette();

  std::vector<Ref<UIPlayerUpgradeItem>> _upgrades;  // by their id, less one
  Ref<Text> _text_upgrade_need_soul, _text_upgrade_need_gold, _text_soul_levelup, _text_gold_levelup;
  Ref<Button> _btn_upgrade_soul, _btn_upgrade_gold;
  Ref<SceneObject> _rect_highlight, _go_upgrade_complete;

  std::optional<int32_t> _need_soul, _need_gold;  // none beyond the last price
  int32_t _max_level = 0;                         // how many steps of each currency the hero's level allows
  int32_t _result_upgrade_id = 0;                 // `kUndecided` while the server is asked
  bool _is_spinning = false;
};
