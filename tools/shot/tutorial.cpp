#include "Sample.h"
#include "ui/tutorial/panels/UIPanel_TutorialComplete.h"

static Sample completion("Panel_TutorialComplete", "do village", [](UIManager& ui) {
  auto& panel = Get<UIPanel_TutorialComplete>(ui, EUIPanelType::Panel_TutorialComplete);
  panel.SetItems("", {{1 /* Gold */, 5000}, {1151 /* Lucky Acorn */, 10}, {1001 /* Small Red Potion */, 3}});
  panel.Show();
});

static Sample first_step("Panel_SmartTutorial", "do new-knight\nsee Put your thumb here\nwait 2.5");
