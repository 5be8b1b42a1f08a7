#pragma once
#include "enums/Resource.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/Widgets.h"
#include "ui/stages/StageRules.h"

// What the panels that end a run have in common.
namespace Results {

inline constexpr sound kUI_StageResult_ExpCounting{284};

// A level, and the experience within it.
struct Standing {
  int32_t level;
  int64_t exp, exp_max;

  float Share() const;  // 0 to 1
  void Show(Text& level_label, Image& bar) const;
};

// The hero before the result was credited, and now.
struct Growth {
  Standing before, after;
};
Growth GrowthOfHero();
// Lights the HUD's badges for points to spend, if the hero has risen.
void TellHudOfNewLevel();

// Counts from 0 in a second of real time.
engine::Tween CountUp(Text& label, int64_t amount);
// Sounds a button, and ends when the screen is black.
Task<> CoFadeAway(Ref<UIManager> ui);
// Enters a stage with the blessings of the last entry, behind the spinner. `stayed` runs when the hero may not.
void Retry(const StageRules::Stage& stage, std::function<void()> stayed);

}  // namespace Results
