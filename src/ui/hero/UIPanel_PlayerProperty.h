#pragma once
#include "ui/framework/UIPanel_Base.h"

// The resource bar: level, experience, soul stones and gold. It stays out of sight until one of them changes, then
// comes up over all panels, counts to the new values and goes again.
class UIPanel_PlayerProperty final : public UIPanel_Base {
 public:
  // Counts from the given balances by the signed amounts. The experience bar runs from the hero record's
  // `backupdata_stat` to its `stat`; `eventFinish` follows that run, and so never comes when `exp_amount` is 0.
  static void ShowAllChangeAmount(int64_t exp, int64_t exp_amount, int64_t soul, int64_t soul_amount, int64_t gold,
                                  int64_t gold_amount, bool show_slide_effect = false,
                                  std::function<void()> eventFinish = {});

  // Lets icons burst from a place of the UI and fly into the bar, the more the greater the amount. The zero
  // position is the middle of the screen.
  static void ShowCollectingEffect(int64_t exp, int64_t soul, int64_t gold);
  static void ShowCollectingEffectExp(int64_t value, engine::Vec3 position = {});
  static void ShowCollectingEffectSoul(int64_t value, engine::Vec3 position = {});
  static void ShowCollectingEffectGold(int64_t value, engine::Vec3 position = {});
};
