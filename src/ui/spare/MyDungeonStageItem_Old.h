#pragma once
#include "tables/Monster.h"
#include "ui/stages/StageWidgets.h"

// A stage of the older list: what clears it, what it gives, who lives there, and how far it is mastered. It has three
// pages, of which one shows.
class MyDungeonStageItem_Old final : public Component {
 public:
  // `onSelect` runs at every tap but that on the enter button.
  void Init(int32_t stageKey, bool isCleared, std::function<void()> onEnter, std::function<void()> onSelect);
  const StageRules::Stage* StageInfo() const { return _stageInfo; }
  void SetQuest(bool has_quest);
  void SetHighlight(bool highlight) { _highlight->SetActive(highlight); }

  void OnBtnEnter();
  void OnBtnShowMonster() { TurnTo(*_monsterInfo); }
  void OnBtnShowItem() { TurnTo(*_itemInfo); }
  void OnBtnHideMonster() { TurnTo(*_baseInfo); }
  void OnBtnHideItem() { TurnTo(*_baseInfo); }
  void OnClick_Back();
  // A tap on the picture of a monster.
  void OnBtnMonster();

  FIELDS(Component, _stageName, _stageLevel, _condition, _rewardTitle, _exp_ratio, _remain_seconds,
         _conditionIcon_KillMonsters, _conditionIcon_ExploringRate, _conditionIcon_Boss, _rewardIcons, _monsterIcons,
         _baseInfo, _monsterInfo, _itemInfo, _highlight, _exp_bar, _outline_boss, _particle_boss_enabled, _btnEnter,
         _btnWaitTime)

 private:
  void TurnTo(SceneObject& page);
  void ShowCondition(EDungeonClearCondition condition, const Table_Boss::Values* boss);
  void ShowMonsters(const std::vector<int32_t>& ids);
  void ShowProgress(const DBGame_tb_player_stage_clear* clear);
  void ShowBossWait(bool waits);
  Task<> CoUpdateRemainSeconds(double deadline);

  Ref<Text> _stageName, _stageLevel, _condition, _rewardTitle, _exp_ratio, _remain_seconds;
  Ref<SceneObject> _conditionIcon_KillMonsters, _conditionIcon_ExploringRate, _baseInfo, _monsterInfo, _itemInfo;
  Ref<SceneObject> _highlight, _outline_boss, _particle_boss_enabled, _btnEnter, _btnWaitTime;
  Ref<Image> _conditionIcon_Boss, _exp_bar;
  Ref<UIRewardCells> _rewardIcons;
  std::vector<Ref<Image>> _monsterIcons;
  const StageRules::Stage* _stageInfo = nullptr;
  std::function<void()> _onEnter, _onSelect;
};
