/*
 * Celebrates a gained level. Show silences the music, puts the hero into the portrait, writes
 * level and points, and starts a routine that brings in the effects one after the other. The music
 * returns at the end of that routine or in Hide, whichever comes first. Show and Hide also switch
 * the clock's fixed step there and back.
 */
#include "ui/hero/prompts/UIPanel_PlayerLevelUp.h"

#include "app/sound/GameSoundManager.h"
#include "app/sound/MusicTrack.h"
#include "core/Analytics.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "engine/device/Attribution.h"
#include "engine/storage/Settings.h"
#include "game/combat/HeroStatus.h"
#include "game/hero/Player.h"
#include "records/Player.h"
#include "ui/hero/HeroScreens.h"

using namespace HeroScreens;

REGISTER_COMPONENT(UIPanel_PlayerLevelUp);
OPERATIONS(UIPanel_PlayerLevelUp, OnClick_Close);

// Every tenth level from 10 to 500 is logged, and a few chosen ones are tracked for attribution as
// well. Level 40 does both, level 50 only logs, and level 45 does neither.
static void ReportMilestone(engine::Engine& engine, int32_t level) {
  static constexpr int32_t kAttributedLevels[] = {10, 30, 40, 60, 100, 300, 500};
  if (level >= 10 && level <= 500 && level % 10 == 0) Analytics::LogEvent("reach_lv" + std::to_string(level));
  if (std::ranges::count(kAttributedLevels, level) > 0)
    engine.Get<engine::Attribution>().Track(
        engine.Get<engine::Settings>().Text("attribution_level_" + std::to_string(level)));
}

// Each level gives a point.
static std::string GainedPointText(int32_t free_points) {
  const DBGame_tb_player& hero = TheHero();
  // The backup holds the stats from before: from level 11 to 14 makes 3 points. Without a backup,
  // or with no difference, it counts as 1.
  const int32_t gained = hero.backupdata_stat ? std::max(hero.stat->level - hero.backupdata_stat->level, 1) : 1;
  const std::string name = TableManager::GetString(gained == 1 ? 40142 /* stat point */ : 260024 /* stat points */);
  const std::string points = engine::Format("+{0} {1}", gained, name);
  return engine::Format("{0}\n{1} {2}", TableManager::GetString(358 /* You received {0}. */, points),
                        TableManager::GetString(1591 /* Free points: */), free_points);
}

void UIPanel_PlayerLevelUp::Show() {
  constexpr double kStaysSeconds = 4;
  UIPanel_Base::Show();
  _is_music_hushed = true;
  GameSoundManager::Instance().SetMusicVolume(0);
  PlayUISound(sound::UI_StageResult_LevelUp);
  _uiPortrait->Refresh(Player::Instance());
  ShowPart(_effect_1, false);
  ShowPart(_effect_2, false);
  // A routine from an earlier Show would bring in its effects and the music at the wrong moment.
  StopRoutines();
  StartRoutine(CoUpdate());
  engine().clock.fixed_step = GlobalData::Instance()._fixedDeltaTime_2;

  // The live status goes first; without one, level and points come from the record.
  const HeroStatus* hero = PlayedStatus();
  const int32_t level = hero ? hero->_level : PlayedLevel();
  _text_level->SetText(std::to_string(level));
  _text_stat->SetText(GainedPointText(hero ? hero->_dbStat->remain_stat : TheHero().stat->remain_stat));
  CompleteTweens(_rect_button_ok->object());
  PunchScale(_rect_button_ok->object(), {0, 0.1f, 0}, 2, 5, 1).Delay(1.5f).With(Ease::InBack);
  ReportMilestone(engine(), level);

  _auto_hide.Stop();
  // Before this part of the tutorial is completed no timer is set, and the panel waits to be
  // closed.
  if (TheHero().IsTutorialCompleted(ETutorialMission::Tutorial_Reward1))
    _auto_hide = engine().scheduler.CallLater(
        this, kStaysSeconds, [this] { Hide(); }, 0, true);
}

Task<> UIPanel_PlayerLevelUp::CoUpdate() {
  _dim->takes_pointer = true;
  ScaleTo(_imgPortrait->object(), 1, 0.5f).From(0.9f).With(Ease::OutBack).RealTime();
  FadeTo(*_imgPortrait, 1, 0.5f).From(0).RealTime();
  // Counted from the start, the first effect comes at 0.2 seconds, the second at 0.5, and the
  // music returns at 2.5.
  co_await engine::RealSeconds(0.2);
  ShowPart(_effect_1, true);
  _effect_1->skeleton().Play("levelup", false);
  co_await engine::RealSeconds(0.3);
  ShowPart(_effect_2, true);
  co_await engine::RealSeconds(2);
  RestoreMusic();
}

void UIPanel_PlayerLevelUp::RestoreMusic() {
  // The flag falls with the first call, so the routine and Hide cannot both restore the music.
  if (std::exchange(_is_music_hushed, false)) MusicTrack::RestoreAll(1);
}

void UIPanel_PlayerLevelUp::Hide() {
  _auto_hide.Stop();
  RestoreMusic();
  _uiPortrait->Release();
  engine().clock.fixed_step = GlobalData::Instance()._fixedDeltaTime_1;
  UIPanel_Base::Hide();  // last, for whoever waits for it may show it again
}

void UIPanel_PlayerLevelUp::OnClick_Close() {
  // A press may still arrive after the timer has hidden the panel.
  if (!IsShow()) return;
  PlayButtonSound();
  Hide();
}
