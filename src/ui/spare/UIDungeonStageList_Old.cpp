/*
 * Builds the tabs and entries for the stages of one dungeon and remembers which stage was entered
 * last. Init sorts the open stages by difficulty into _stages, picks a tab and lets RefreshSlots
 * build the entries; a change of tab runs RefreshSlots alone. The entries call back into the list,
 * which moves the highlight or stores the choice and tells _eventClickStage.
 */
#include "ui/spare/UIDungeonStageList_Old.h"

#include "data/PlayedHero.h"
#include "data/lookups/Stages.h"
#include "records/Player.h"
#include "tables/NpcQuest.h"
#include "ui/framework/Rows.h"
#include "ui/framework/UISound.h"
#include "ui/stages/lobby/Lobby.h"

using namespace StageRules;

REGISTER_COMPONENT(UIDungeonStageList_Old);
OPERATIONS(UIDungeonStageList_Old, OnTabBtn, OnClick_Close);

// The key of the stage that the hero chose last in the first field.
static constexpr HeroPreference kLastChosenStage{"STAGENO_DUNGEON_1000_{0}"};

void UIDungeonStageList_Old::Init(int32_t lastClearedStage) {
  ShowDungeonPicture(*_title, _dungeon_id);
  _lastClearedStage = lastClearedStage;
  CollectStages();
  const Stage* last = Table_Stage_Stage::GetItem(kLastChosenStage.Get());
  // The map is sorted by difficulty, so its last key is the highest one reached. The stage chosen
  // last overrides it if its difficulty has stages in the list.
  _selectedDifficulty = _stages.empty() ? EDungeonDifficulty::None : _stages.rbegin()->first;
  if (last && _stages.contains(last->_difficulty)) _selectedDifficulty = last->_difficulty;
  for (int32_t number = 1; const auto& tab : _tabBtns) {
    const auto difficulty = static_cast<EDungeonDifficulty>(number++);
    tab->SetOnSilently(difficulty == _selectedDifficulty);
    tab->interactable = _stages.contains(difficulty);
    tab->GetComponent<CanvasGroup>()->alpha = tab->interactable ? 1 : 0.5f;
  }
  RefreshSlots();
}

// Takes all stages up to the first that is not yet mastered.
void UIDungeonStageList_Old::CollectStages() {
  _stages.clear();
  for (const Stage* stage : StagesOfDungeon(_dungeon_id)) {
    if (stage->_difficulty == EDungeonDifficulty::None) continue;
    // Added before the check, so the first stage not yet mastered is still listed: with 1 and 2
    // mastered and 3 not, the list holds 1 to 3. Stages skipped above do not end the search.
    _stages[stage->_difficulty].push_back(stage);
    const auto* clear = FindClear(_dungeon_id, stage->_stage_no);
    if (!clear || clear->clear_count < clear->stage_clear_round) return;
  }
}

void UIDungeonStageList_Old::OnTabBtn(EDungeonDifficulty difficulty) {
  // Tabs are indexed from 0 and difficulties from 1. A tab that is off is ignored, and the
  // exchange keeps a tap on the current tab from rebuilding the entries.
  const bool is_on = _tabBtns.at(static_cast<size_t>(difficulty) - 1)->IsOn();
  if (is_on && std::exchange(_selectedDifficulty, difficulty) != difficulty) RefreshSlots();
}

void UIDungeonStageList_Old::RefreshSlots() {
  ClearRows(_entry->object());
  _entries.clear();
  if (!_stages.contains(_selectedDifficulty)) return;
  const Stages& stages = _stages.at(_selectedDifficulty);
  const int32_t last_key = kLastChosenStage.Get();
  float position = 1;
  for (const Stage* stage : stages) {
    // Must run before the entry is added, while the size still equals this stage's index. The
    // third of four stages gives 1 - 2/4 = 0.5; the first gives 1, the same as when no stage
    // matches.
    if (stage->_key == last_key) position = 1 - static_cast<float>(_entries.size()) / static_cast<float>(stages.size());
    MyDungeonStageItem_Old* entry = _entries.emplace_back(&AddRow(*_entry)).get();
    entry->SetHighlight(stage->_key == last_key);
    entry->Init(
        stage->_key, _lastClearedStage >= stage->_stage_no, [this, entry] { EnterStage(*entry); },
        [this, entry] { Highlight(*entry); });
  }
  // Reads the StageInfo of the entries, so it has to follow their Init.
  DisplayProgressingQuest();
  Lobby::ScrollTo(*_scrollrect, position);
}

void UIDungeonStageList_Old::DisplayProgressingQuest() {
  std::set<int32_t> hunting_grounds;
  const auto add = [&](const auto* target) {
    // A stage's key is taken to be its dungeon id plus its number, so 1000 and 12 mark stage 1012.
    if (target) hunting_grounds.insert(target->_gen_dungeon_id + target->_gen_stage_no);
  };
  for (const auto* quest : TheHero().GetBeganNpcQuestAll()) {
    for (const int32_t key : quest->_params) {
      // A parameter is tried as a key in both tables; where neither has a row, it adds nothing.
      add(Table_NpcQuest_Monster::GetItem(key));
      add(Table_NpcQuest_NamedMonster::GetItem(key));
    }
  }
  for (const auto& entry : _entries) entry->SetQuest(hunting_grounds.contains(entry->StageInfo()->_key));
}

void UIDungeonStageList_Old::Highlight(const MyDungeonStageItem_Old& chosen) {
  for (const auto& entry : _entries) entry->SetHighlight(entry == &chosen);
}

void UIDungeonStageList_Old::EnterStage(MyDungeonStageItem_Old& entry) {
  Highlight(entry);
  if (!_eventClickStage) return;
  // Stored only when someone listens, and before the listener runs, so the next Init finds it.
  kLastChosenStage.Set(entry.StageInfo()->_key);
  _eventClickStage(_dungeon_id, *entry.StageInfo());
}

void UIDungeonStageList_Old::OnClick_Close(bool isSound) {
  if (isSound) PlayButtonSound();
  object().SetActive(false);
  if (const auto closed = _eventClose) closed();
}
