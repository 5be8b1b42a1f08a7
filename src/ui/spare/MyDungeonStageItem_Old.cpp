/*
 * Fills one entry of a stage list from the stage's table rows and the hero's clear record, and
 * passes taps on to two callbacks. Init looks up the rows first and then sets texts, rewards,
 * monster pictures and progress; for a boss stage it also starts a countdown. That countdown is a
 * routine which trades the enter button for the waiting time until its deadline has passed.
 * SetQuest works on the _stageInfo that Init has stored, so it has to come after it.
 */
#include "ui/spare/MyDungeonStageItem_Old.h"

#include "app/assets/ResourceManager.h"
#include "core/time/SecondsSinceStart.h"
#include "core/time/TimeUtils.h"
#include "data/lookups/Rows.h"
#include "data/lookups/Stages.h"
#include "data/tables/TableManager.h"
#include "records/Player.h"
#include "ui/framework/UISound.h"

using engine::Format;

REGISTER_COMPONENT(MyDungeonStageItem_Old);
OPERATIONS(MyDungeonStageItem_Old, OnBtnEnter, OnBtnShowMonster, OnBtnShowItem, OnBtnHideMonster, OnBtnHideItem,
           OnClick_Back, OnBtnMonster);

void MyDungeonStageItem_Old::Init(int32_t stageKey, bool isCleared, std::function<void()> onEnter,
                                  std::function<void()> onSelect) {
  // The item may be filled again while the countdown of its former stage still runs. Left running,
  // it would go on switching the enter button of the new one.
  StopRoutines();
  ShowBossWait(false);
  // ShowBossWait(false) has just turned this on, so it must go off after that call. A stage
  // without a boss starts no routine and keeps it off.
  _particle_boss_enabled->SetActive(false);
  _onEnter = std::move(onEnter);
  _onSelect = std::move(onSelect);
  _stageInfo = RowOf<Table_Stage_Stage>(stageKey);
  // Each lookup depends on the one before, so a non-null `elite` proves that all four rows exist.
  // If one is missing, Init ends with the callbacks set while the texts and pictures keep what
  // they showed.
  const auto* condition = _stageInfo ? RowOf<Table_Stage_Clear_Condition>(stageKey) : nullptr;
  const auto* normal = condition ? RowOf<Table_Stage_Monster_Normal>(stageKey) : nullptr;
  const auto* elite = normal ? RowOf<Table_Stage_Monster_Elite>(stageKey) : nullptr;
  if (!elite) return;
  const bool has_boss = condition->_clear_condition == EDungeonClearCondition::BossKill;
  const auto* boss = has_boss ? FindBoss(condition->_boss_type) : nullptr;
  if (has_boss && !boss) return;

  SetQuest(false);
  const int32_t level = _stageInfo->_stage_level;
  // With a reach of 2 and a hero of level 10, stages below 10 are green, 10 to 12 yellow, and 13
  // and up red.
  _stageLevel->SetText(Format("{0}STAGE LEVEL {1}</color>", StageRules::LevelColorTag(level, 2), level));
  ShowCondition(condition->_clear_condition, boss);
  _rewardIcons->Clear();
  _rewardIcons->AddRewards(*condition, !isCleared);
  _rewardTitle->object().SetActive(!_rewardIcons->IsEmpty());
  _rewardTitle->SetText(TableManager::GetString(isCleared ? 517 /* Reward */ : 516 /* First reward */));

  std::vector<int32_t> monsters;
  // A row whose _count_max is 0 adds no pictures, whatever ids it holds.
  if (normal->_count_max > 0) std::ranges::copy(normal->_id, std::back_inserter(monsters));
  if (elite->_count_max > 0) std::ranges::copy(elite->_id, std::back_inserter(monsters));
  ShowMonsters(monsters);
  for (const auto& page : {_baseInfo, _monsterInfo, _itemInfo}) page->SetActive(page == _baseInfo);

  const auto* clear = StageRules::FindClear(_stageInfo->_dungeon_id, _stageInfo->_stage_no);
  ShowProgress(clear);
  // Passes a point in time, not a duration. Without a clear record the deadline is now, so the
  // routine skips its loop and simply shows the enter button.
  if (boss) StartRoutine(CoUpdateRemainSeconds(SecondsSinceStart() + (clear ? clear->remain_seconds : 0)));
}

void MyDungeonStageItem_Old::SetQuest(bool has_quest) {
  // Without a stage row there is no number or name to write, so the old text stays.
  if (!_stageInfo) return;
  const std::string mark = Format("<color=#ff6600><{0}></color> ", TableManager::GetString(521 /* Quest */));
  _stageName->SetText(Format("{0}<color=#999999>No.{1}</color>  {2}", has_quest ? mark : "", _stageInfo->_stage_no,
                             TableManager::GetString(_stageInfo->_stage_name)));
}

void MyDungeonStageItem_Old::ShowCondition(EDungeonClearCondition condition, const Table_Boss::Values* boss) {
  using enum EDungeonClearCondition;
  const bool is_hunt = condition == MonsterKillRate || condition == MonsterKillCount;
  _conditionIcon_KillMonsters->SetActive(is_hunt);
  _conditionIcon_ExploringRate->SetActive(condition == ExploringRate);
  // Init passes a boss only for BossKill, so the pointer stands for that condition here. A
  // condition that matches none of the cases hides all three icons and leaves the text alone.
  _conditionIcon_Boss->object().SetActive(boss != nullptr);
  if (is_hunt) _condition->SetText(TableManager::GetString(513 /* Defeat the monsters */));
  if (condition == ExploringRate) _condition->SetText(TableManager::GetString(514 /* Explore the rooms */));
  if (!boss) return;
  _condition->SetText(TableManager::GetString(515 /* Defeat the boss */));
  _conditionIcon_Boss->SetSprite(ResourceManager::Instance().LoadSprite(boss->_icon));
}

void MyDungeonStageItem_Old::ShowMonsters(const std::vector<int32_t>& ids) {
  // Counts the icons filled so far, which is also the index of the next one. Ids of 0, unknown
  // monsters and missing pictures use up no icon: from 0, 11, 12 the first two icons show 11 and
  // 12. Once the icons run out, further ids are passed over.
  size_t shown = 0;
  for (const int32_t id : ids) {
    const auto* monster = id != 0 && shown < _monsterIcons.size() ? RowOf<Table_Character_Monster>(id) : nullptr;
    if (!monster) continue;
    if (const engine::SpritePointer icon = ResourceManager::Instance().LoadSprite(monster->_icon))
      _monsterIcons[shown++]->SetSprite(icon);
    else
      EditorDebug::LogError(Format("Monster icon not found (key = {0})", static_cast<int32_t>(monster->_icon)));
  }
  for (size_t i = 0; i < _monsterIcons.size(); ++i) _monsterIcons[i]->object().SetActive(i < shown);
}

void MyDungeonStageItem_Old::ShowProgress(const DBGame_tb_player_stage_clear* clear) {
  _exp_bar->fill = 0;
  if (!clear) return _exp_ratio->SetText(TableManager::GetString(520 /* {0}% */, 0));
  // The lower bound of 1 avoids a division by zero. A count of 3 in a round of 4 fills the bar to
  // 0.75 and reads 75; 5 of 4 gives 1.25, which the bar caps at 1 and the text calls mastered.
  const float ratio =
      static_cast<float>(clear->clear_count) / static_cast<float>(std::max(clear->stage_clear_round, 1));
  _exp_bar->fill = std::clamp(ratio, 0.0f, 1.0f);
  if (ratio < 1) return _exp_ratio->SetText(TableManager::GetString(519 /* {0}% */, engine::ToInt32(ratio * 100)));
  _exp_bar->color = {0, 1, 0};
  _exp_ratio->color = {};
  _exp_ratio->SetText(TableManager::GetString(518 /* Mastered */));
}

void MyDungeonStageItem_Old::ShowBossWait(bool waits) {
  _outline_boss->SetActive(waits);
  _btnWaitTime->SetActive(waits);
  _btnEnter->SetActive(!waits);
  _particle_boss_enabled->SetActive(!waits);
}

// Keeps the enter button away until the boss is back.
Task<> MyDungeonStageItem_Old::CoUpdateRemainSeconds(double deadline) {
  while (SecondsSinceStart() < deadline) {
    ShowBossWait(true);
    // The rest is taken from the clock at each pass, so waits that last a little over a second do
    // not add up to an error.
    _remain_seconds->SetText(Utils::GetRemainTimeString_3(engine::ToInt32(std::round(deadline - SecondsSinceStart()))));
    co_await engine::RealSeconds(1);
  }
  ShowBossWait(false);
}

// ---- Taps ----

void MyDungeonStageItem_Old::OnBtnEnter() {
  PlayButtonSound();
  // Calls a copy, which stays valid even if the callback fills this item anew and so replaces
  // _onEnter.
  if (const auto enter = _onEnter) enter();
}

void MyDungeonStageItem_Old::OnBtnMonster() {
  if (_onSelect) _onSelect();
}

void MyDungeonStageItem_Old::OnClick_Back() {
  PlayButtonSound();
  if (_onSelect) _onSelect();
}

// Goes through OnClick_Back for the sound and _onSelect, so turning a page also counts as choosing
// the item. After that just the given page is on.
void MyDungeonStageItem_Old::TurnTo(SceneObject& page) {
  OnClick_Back();
  for (const auto& each : {_baseInfo, _monsterInfo, _itemInfo}) each->SetActive(each == &page);
}
