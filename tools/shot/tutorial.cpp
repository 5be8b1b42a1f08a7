/*
 * Declares samples of the tutorial's panels: one fills its panel with fixed items, the others
 * reach theirs by script.
 */
#include "Sample.h"
#include "ui/tutorial/panels/UIPanel_TutorialComplete.h"

static Sample completion("Panel_TutorialComplete", "do village", [](UIManager& ui) {
  auto& panel = Get<UIPanel_TutorialComplete>(ui, EUIPanelType::Panel_TutorialComplete);
  // Two billion still fits a signed 32-bit count, which ends at 2'147'483'647.
  panel.SetItems("", {{1 /* Gold */, 2'000'000'000}, {1151 /* Lucky Acorn */, 9999}, {1001 /* Small Red Potion */, 3}});
  panel.Show();
});

static Sample first_step("Panel_SmartTutorial", "do new-knight\nsee Put your thumb here\nwait 2.5");
static Sample first_blow("Panel_Tutorial_AttDesc", "do new-knight\npatience 90\nfollow Tap here to strike\nwait 1");
static Sample prologue("Panel_Prologue", "do make-knight\npanel Panel_Prologue\nwait 3.5");
