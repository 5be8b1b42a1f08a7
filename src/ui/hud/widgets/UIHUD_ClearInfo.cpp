/*
 * Shows the goal of a stage, follows its progress and announces its completion. Refresh sets
 * everything back and starts CoUpdateClearInfo, which reads the score twice a second and passes it
 * to ShowCounter. In a stage that ends by its goal, the first success sets _isClear and starts
 * CoAnnounce, which plays the sounds, tells the HUD and the listeners, and then swaps the counter
 * for the clear effect. OnBtnClear asks for the end of the stage.
 */
#include "ui/hud/widgets/UIHUD_ClearInfo.h"

#include "app/sound/GameSoundManager.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "data/tables/TableManager.h"
#include "game/dungeon/DungeonClearManager.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/hero/Player.h"
#include "records/Player.h"
#include "ui/framework/UISound.h"
#include "ui/hud/UIPanel_HUD.h"

using ObserverSystem::Handler;

REGISTER_COMPONENT(UIHUD_ClearInfo);
OPERATIONS(UIHUD_ClearInfo, OnBtnClear);

// The text that names a goal; 0 for those that have none.
static int32_t GoalTitle(EDungeonClearCondition condition) {
  switch (condition) {
    case EDungeonClearCondition::MonsterKillRate:
    case EDungeonClearCondition::MonsterKillCount: return 672;  // Defeat monsters
    case EDungeonClearCondition::EliteKillRate:
    case EDungeonClearCondition::EliteKillCount: return 673;  // Defeat elites
    case EDungeonClearCondition::BossKill: return 674;        // Defeat the boss
    case EDungeonClearCondition::ExploringRate: return 675;   // Explore rooms
    default: return 0;
  }
}

// Writes a number, which pops if it is another than before.
static void PopText(Text& label, std::string text) {
  // The counter is written twice a second; without this check each write would start the pop
  // again.
  if (label.GetText() == text) return;
  label.SetText(std::move(text));
  ScaleTo(label.object(), 1.0f, 0.25f).From(2).With(Ease::OutBack).RealTime();
}

const DungeonClearManager* UIHUD_ClearInfo::Tracker() {
  // A tower yields no score, so the callers treat it like a stage without a goal.
  return DungeonInfo::Instance().IsTower() ? nullptr : DungeonClearManager::Instance();
}

void UIHUD_ClearInfo::Refresh() {
  const DungeonClearManager* score = Tracker();
  const int32_t title = score ? GoalTitle(score->pCondition()) : 0;
  // Clearing _isClear also stops an announcement still under way, since CoShowClearEffect checks
  // it after its first tween.
  _isClear = _isPerfect = false;
  RestartUpdates();
  UpdateClearRoundInfo();
  KillTweens(*_clear_condition_container);
  _clear_effect_container->SetActive(false);
  // CoShowClearEffect squeezes this container to no height, so the scale has to be restored for
  // the next goal.
  _clear_condition_container->SetLocalScale({1, 1, 1});
  _clear_condition_container->SetActive(title != 0);
  if (title == 0) return;
  _clearCondition->SetText(TableManager::GetString(title));
  // The routine waits half a second before it first writes, so the counter is filled here at once.
  ShowCounter(*score);
}

void UIHUD_ClearInfo::UpdateClearRoundInfo() {
  const DungeonInfo& run = DungeonInfo::Instance();
  auto* hero = HeroOrNull();
  if (!hero || !Tracker() || run._dungeonEndType != EDungeonEndType::Endress) return;
  const float ratio = hero->GetStageClearedRatio(run._dungeonID, run._stage_no);
  // The bar stops at full while the text goes on: a ratio of 1.5 fills the bar and reads 150%.
  _stage_clear_ratio_progress->fill = std::min(ratio, 1.0f);
  _stage_clear_ratio_text->SetText(engine::Format("{0}%", engine::ToInt32(ratio * 100)));
}

void UIHUD_ClearInfo::RestartUpdates() {
  // Both Refresh and OnEnabled come here; stopping first keeps a second loop from running beside
  // the old one.
  StopRoutines();
  if (IsRunning()) StartRoutine(CoUpdateClearInfo());
}

Task<> UIHUD_ClearInfo::CoUpdateClearInfo() {
  for (;;) {
    co_await engine::Seconds(0.5);
    const DungeonClearManager* score = Tracker();
    // Ends the loop for good; only RestartUpdates begins another.
    if (!score) co_return _clear_condition_container->SetActive(false);
    ShowCounter(*score);
    const bool ends_by_goal = DungeonInfo::Instance()._dungeonEndType == EDungeonEndType::Instance;
    // The exchange is reached only on success and gives false just the first time, so there is one
    // announcement until Refresh clears the flag. It is not awaited, and the counter goes on
    // meanwhile.
    if (ends_by_goal && score->GetIsSuccess() && !std::exchange(_isClear, true)) Detach(CoAnnounce());
  }
}

void UIHUD_ClearInfo::ShowCounter(const DungeonClearManager& score) {
  const DungeonInfo& run = DungeonInfo::Instance();
  const auto count = [this](int32_t now, int32_t target) {
    // ShowRate may have coloured the number for an earlier goal; plain counts take the target's
    // colour again.
    _cur->color = _target->color;
    PopText(*_cur, std::to_string(now));
    PopText(*_target, std::to_string(target));
  };
  switch (score.pCondition()) {
    case EDungeonClearCondition::MonsterKillRate:
      return ShowRate(score.pKill_Cur(), run._monsters.size(), score.pMonster_kill_rate());
    case EDungeonClearCondition::EliteKillRate:
      return ShowRate(score.pKill_Cur_Elite(), run._monsters_elite.size(), score.pMonster_kill_rate());
    case EDungeonClearCondition::BossKill: return count(score.pKill_Cur_Boss(), score.pKill_target());
    case EDungeonClearCondition::MonsterKillCount: return count(score.pKill_Cur(), score.pKill_target());
    case EDungeonClearCondition::EliteKillCount: return count(score.pKill_Cur_Elite(), score.pKill_target());
    case EDungeonClearCondition::ExploringRate: return count(score.pRoom_Cur(), score.pRoom_Target());
    default: return;
  }
}

void UIHUD_ClearInfo::ShowRate(int32_t kills, size_t monsters, float wanted) {
  constexpr Color kEnough = Color::Hex(0x3FCB19), kHalfWay = Color::Hex(0xD8B514), kFar = Color::Hex(0xF32424);
  const auto all = static_cast<int32_t>(monsters);
  // The comparison also covers a stage with no monsters, which counts as 100 and avoids a division
  // by zero. The division rounds down: 7 kills of 9 give 77.
  const int32_t percent = kills >= all ? 100 : kills * 100 / all;
  const auto reached = static_cast<float>(percent);
  PopText(*_cur, engine::Format("{0}%", percent));
  // With 80 wanted, 80 and more is kEnough, 40 to 79 is kHalfWay, and less is kFar.
  _cur->color = reached >= wanted ? kEnough : reached >= wanted / 2 ? kHalfWay : kFar;
  _target->SetText(engine::Format("{0}%", wanted));
}

Task<> UIHUD_ClearInfo::CoAnnounce() {
  GameSoundManager& sounds = GameSoundManager::Instance();
  _isPerfect = Tracker()->GetIsPerfect();
  Ref<engine::AudioSource> fanfare;
  if (_isPerfect) fanfare = co_await sounds.PlaySFXWithTable(sound::InGame_Clear_KillMonster, {});

  const EDungeonClearCondition goal = DungeonInfo::Instance()._clearCondition._type;
  if (goal == EDungeonClearCondition::BossKill) {
    sounds.PlaySFXWithTableNoTask(sound::InGame_Clear_KillBoss);
    // The boss has a sound of its own, so a perfect kill does not play both to the end. For other
    // goals a perfect clear keeps the fanfare and skips the plain sound below.
    if (fanfare) fanfare->Stop();
  } else if (!_isPerfect && GoalTitle(goal) != 0) {
    sounds.PlaySFXWithTableNoTask(goal == EDungeonClearCondition::ExploringRate ? sound::InGame_Clear_Explore
                                                                                : sound::Field_Stage_Clear);
  }
  if (UIPanel_HUD* hud = UIPanel_HUD::_Instance()) hud->ShowStageClear();
  Handler::Broadcast(ObserverSystem::Msg::OnAchieveGoal());
  co_await CoShowClearEffect();
}

Task<> UIHUD_ClearInfo::CoShowClearEffect() {
  co_await ScaleYTo(*_clear_condition_container, 0, 0.5f);
  if (!_isClear) co_return;  // it has begun anew meanwhile
  _clear_condition_container->SetActive(false);
  _clear_effect_container->SetActive(true);
  _perfectIcon->SetActive(_isPerfect);
  ScaleYTo(*_clear_effect_container, 1, 0.5f).From(0.01f);
}

void UIHUD_ClearInfo::OnBtnClear() {
  const Player* hero = Player::Instance();
  // The score is asked again at the tap, so an early tap or one by a dead hero does nothing.
  if (!Tracker() || !Tracker()->GetIsSuccess() || !hero || hero->IsDied_EnterPortal()) return;
  PlayButtonSound();
  Handler::Broadcast(ObserverSystem::Msg::OnClearDungeon());
}
