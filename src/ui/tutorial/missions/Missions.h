#pragma once
#include "app/scenes/Scenes.h"
#include "data/PlayedHero.h"
#include "records/Player.h"
#include "ui/hud/UIPanel_HUD.h"
#include "ui/tutorial/Lesson.h"
#include "ui/tutorial/UIPanel_SmartTutorial.h"

// The short names in which missions are written; only the sources of this folder include this.
using namespace Lesson;
using enum ETutorialMission;
using enum EUIPanelType;
using enum TutorialButtonGuideWindow::EHelperPosition;
using enum TutorialButtonGuideWindow::Tap;
using engine::NextFrame;
using engine::Until;
using Guide = UIPanel_SmartTutorial;
using MenuItem = UIPanel_HUD::EHudMenuItem;

// Whether a mission of the village has its turn.
inline bool IsDue(ETutorialMission mission, ETutorialMission after) {
  return IsInVillage() && IsDone(after) && !IsDone(mission);
}

inline bool IsKnight() { return TheHero().player_class == static_cast<int32_t>(EClass::Knight); }
