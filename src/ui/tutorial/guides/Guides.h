#pragma once
#include "data/PlayedHero.h"
#include "records/Player.h"
#include "records/Quest.h"
#include "ui/hud/UIPanel_HUD.h"
#include "ui/tutorial/Lesson.h"
#include "ui/tutorial/UIPanel_SmartTutorial.h"

// The short names in which guides are written; only the sources of this folder include this.
using namespace Lesson;
using engine::NextFrame;
using engine::Seconds;
using engine::Until;
using Guide = UIPanel_SmartTutorial;
using MenuItem = UIPanel_HUD::EHudMenuItem;
