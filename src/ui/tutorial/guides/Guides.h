#pragma once
#include "data/PlayedHero.h"
#include "records/Player.h"
#include "records/Quest.h"
#include "records/Stage.h"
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

// Whether the hero has cleared a stage after it has taken a quest.
inline bool WasClearedSince(const DBGame_tb_player_npcquest& quest, int32_t dungeon_id, int32_t stage_no) {
  return quest.begin_time != 0 && std::ranges::any_of(TheHero().stage_clears, [&](const auto& clear) {
           return clear->dungeon_id == dungeon_id && clear->stage_no == stage_no &&
                  clear->last_clear_date_unix > quest.begin_time;
         });
}
