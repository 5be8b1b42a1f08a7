/*
 * Keeps the HUD's list of quests in step with the hero's records, one line object for each quest
 * id. UpdateQuestList sorts the records into those to add, to complete and to remove; AddQuest
 * makes a missing line or refreshes the one in _running_questList, and CompleteQuest builds on it.
 * A line formats its own title by the progress and slides its wrapper in and out.
 */
#include "ui/hud/widgets/UIHUD_Quest.h"

#include "app/scenes/Scenes.h"
#include "data/GlobalColors.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "data/lookups/Quests.h"
#include "data/tables/TableManager.h"
#include "game/quests/NpcQuestChecker.h"
#include "records/Quest.h"
#include "records/Stage.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UISound.h"
#include "ui/hud/widgets/UIHUD_Status.h"
#include "ui/tutorial/UIPanel_SmartTutorial.h"

REGISTER_COMPONENT(UIItem_QuestTitle);
OPERATIONS(UIItem_QuestTitle, OnClick_QuestWindow, OnClick_QuestTracking);
REGISTER_COMPONENT(UIHUD_Quest);
OPERATIONS(UIHUD_Quest, OnClick_Collapsed);

// ---- One line ----

static constexpr float kQuestLineAway = 340;  // so far to the right it is off the screen

// Ends a running slide first, so that two of them don't pull at the same wrapper. The caller adds
// ease, delay or an end to the tween it gets back.
engine::Tween UIItem_QuestTitle::Slide(float x) {
  KillTweens(*_wrapper);
  return TweenTo(*_wrapper, &RectTransform::AnchoredPosition, &RectTransform::SetAnchoredPosition, {x, 0}, 0.5f)
      .RealTime();
}

void UIItem_QuestTitle::Write(float progress) {
  const std::string& title = TableManager::GetString(quest->_quest_title);
  // At 0 the title stands alone; 0.42 adds 42%, and from 1 on the done mark takes the place of the
  // number.
  if (progress <= 0) return _text_title->SetText(title);
  if (progress >= 1)
    return _text_title->SetText(
        engine::Format("<color=#00ee00>{0} ({1})</color>", title, TableManager::GetString(569 /* Done */)));
  _text_title->SetText(engine::Format("{0} <color=#00ee00>{1}%</color>", title, engine::RoundToEven(progress * 100)));
}

void UIItem_QuestTitle::SetQuest(const Table_NpcQuest::Values* row, float progress, bool playAnim) {
  if (!row) return;
  quest = row;
  _text_title->color = GlobalColors::Quest_InComplete;
  Write(progress);
  if (!playAnim) return;
  // Put aside before the delayed slide starts, or the line would stand in its place for a second
  // and then jump.
  _wrapper->SetAnchoredPosition({kQuestLineAway, 0});
  Slide(0).With(Ease::OutBack).Delay(1);
}

void UIItem_QuestTitle::SetComplete(float progress) {
  // 0 counts as done here, since UpdateQuestList passes 0 for a completed record; Write would show
  // the bare title for it.
  const bool is_done = progress == 0 || progress >= 1;
  if (is_done) _text_title->color = GlobalColors::Quest_Complete;
  Write(is_done ? 1 : progress);
}

void UIItem_QuestTitle::HideQuest(std::function<void()> onCompleteCallback) {
  Slide(kQuestLineAway).With(Ease::InBack).OnEnd(std::move(onCompleteCallback));
}

void UIItem_QuestTitle::OnClick_QuestWindow() {
  PlayButtonSound();
  if (Scene_Base::Is<Scene_Tutorial>()) return TellInBox(691 /* a quest log after the lesson */);
  OpenPanel(EUIPanelType::Panel_QuestLog);
}

void UIItem_QuestTitle::OnClick_QuestTracking() {
  PlayButtonSound();
  if (quest) UIPanel_SmartTutorial::ShowTheWay(*quest);
}

// ---- The list ----

void UIHUD_Quest::UpdateQuestList() {
  auto* hero = HeroOrNull();
  if (!hero) return;
  object().SetActive(true);
  for (const auto& [id, record] : hero->npcquests) {
    if (!record->is_begin || (record->is_complete && record->is_taken_reward)) {
      RemoveQuest(record->quest_id);
    } else if (record->is_complete) {
      CompleteQuest(record.get(), 0);
    } else if (record->progress <= 1) {
      AddQuest(record.get());
    }
  }
}

void UIHUD_Quest::AddQuest(const DBGame_tb_player_npcquest* record) {
  const NpcQuest* quest = record ? Table_NpcQuest::GetItem(record->quest_id) : nullptr;
  if (!quest) return;
  if (const auto known = _running_questList.find(quest->_key); known != _running_questList.end())
    return known->second->SetQuest(quest, NpcQuestChecker::Progress(*quest), false);
  SceneObject& object = Instantiate(*_prefab_uiitem_questtitle, _parent.get());
  object.SetActive(true);
  const Ref<UIItem_QuestTitle> line = _running_questList[quest->_key] = object.GetComponent<UIItem_QuestTitle>();
  line->SetQuest(quest, NpcQuestChecker::Progress(*quest), true);
}

void UIHUD_Quest::CompleteQuest(const DBGame_tb_player_npcquest* record, float progress) {
  // Has to come before SetComplete: it makes the line if there is none, and gives a known one the
  // colour of an incomplete quest again.
  AddQuest(record);
  if (record && _running_questList.contains(record->quest_id))
    _running_questList[record->quest_id]->SetComplete(progress);
}

void UIHUD_Quest::RemoveQuest(int32_t quest_id) {
  // Leaves the map before it slides out, so that a quest added again meanwhile gets a new line.
  // The callback holds the old one until it destroys it.
  const auto gone = _running_questList.extract(quest_id);
  if (gone) gone.mapped()->HideQuest([line = gone.mapped()] { line->object().Destroy(); });
}

void UIHUD_Quest::UpdateItemCollect() {
  auto* hero = HeroOrNull();
  for (const auto& [id, line] : _running_questList) {
    const auto record = hero ? hero->GetNpcQuest(id) : nullptr;
    // Completed quests are passed over, as SetQuest would take their colour and done mark away.
    if (record && !record->is_complete) line->SetQuest(line->quest, NpcQuestChecker::Progress(*line->quest), false);
  }
}

void UIHUD_Quest::OnClick_Collapsed() {
  PlayButtonSound();
  _parent->SetActive(!_parent->IsActive());
}
