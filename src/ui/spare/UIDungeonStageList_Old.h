#pragma once
#include "ui/spare/MyDungeonStageItem_Old.h"

// The stages of the first field as they were once listed: a tab for each difficulty, as far as the hero has come, with
// marks on those where a quest's monsters live. Today's map does not use it.
class UIDungeonStageList_Old final : public Component {
 public:
  std::function<void(int32_t dungeon_id, const StageRules::Stage&)> _eventClickStage;
  std::function<void()> _eventClose;

  // Opens on the stage chosen last, or else on the hardest tab.
  void Init(int32_t lastClearedStage);
  // The difficulties count from 1, as their tabs do.
  void OnTabBtn(EDungeonDifficulty difficulty);
  void OnClick_Close(bool isSound = true);
  const std::vector<Ref<MyDungeonStageItem_Old>>& pEntries() const { return _entries; }

  FIELDS(Component, _title, _tabBtns, _scrollrect, _entry)

 private:
  using Stages = std::vector<const StageRules::Stage*>;
  static constexpr int32_t _dungeon_id = kFirstFieldId;

  void CollectStages();
  void RefreshSlots();
  void DisplayProgressingQuest();
  void Highlight(const MyDungeonStageItem_Old& chosen);
  void EnterStage(MyDungeonStageItem_Old& entry);

  Ref<Image> _title;
  std::vector<Ref<Toggle>> _tabBtns;
  Ref<ScrollView> _scrollrect;
  Ref<MyDungeonStageItem_Old> _entry;  // the hidden one that is copied
  std::vector<Ref<MyDungeonStageItem_Old>> _entries;
  std::map<EDungeonDifficulty, Stages> _stages;  // only difficulties that have some
  EDungeonDifficulty _selectedDifficulty{};
  int32_t _lastClearedStage = 0;
};
