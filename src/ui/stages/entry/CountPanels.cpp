/*
 * Two popups that let the player choose a number for one stage, on a shared base that holds the
 * stage and the amount chooser. The mop-up popup limits the number by tickets and entries, sends
 * it through StageEntry and redraws itself after the answer. The field popup leaves the entry to a
 * callback and then stores the number of rounds. Init has to find the stage first, because the
 * later methods use selectStageInfo unchecked.
 */
#include "ui/stages/entry/CountPanels.h"

#include "data/lookups/Stages.h"
#include "data/tables/TableManager.h"
#include "game/dungeon/DungeonInfo.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UISound.h"
#include "ui/items/ItemScreens.h"
#include "ui/stages/entry/StageEntry.h"
#include "ui/stages/entry/UIPanel_AskEnterStage.h"

using namespace StageRules;

OPERATIONS(UIPanel_StageCount, OnBtnClose);
REGISTER_COMPONENT(UIPanel_MopupDungeon);
OPERATIONS(UIPanel_MopupDungeon, OnBtnMopUp, OnPrevStage, OnNextStage);
REGISTER_COMPONENT(UIPanel_FieldCount);
OPERATIONS(UIPanel_FieldCount, OnEnterField);

// An unknown stage leaves the earlier selection and title as they were, and both Init methods then
// return without showing the panel.
bool UIPanel_StageCount::SetStage(int32_t dungeonId, int32_t stageNum) {
  const Stage* stage = FindStage(dungeonId, stageNum);
  if (!stage) return false;
  selectStageInfo = stage;
  _text_stage->SetText(TableManager::GetString(stage->_stage_name));
  return true;
}

void UIPanel_StageCount::SetMost(int32_t most) {
  // Read before Begin and put back after it, so that a new limit does not lose the player's
  // choice.
  const int32_t chosen = _count->Amount();
  _count->Begin(most);
  _count->Set(chosen);
}

void UIPanel_StageCount::OnBtnClose() {
  PlayButtonSound();
  Hide();
}

// ---- Mopping up ----

void UIPanel_MopupDungeon::Init(int32_t dungeonId, int32_t stageNum, std::function<void()> onRefresh) {
  if (!SetStage(dungeonId, stageNum)) return;
  actionRefresh = std::move(onRefresh);
  // RefreshText is reached only through this callback, so it is set before Refresh touches the
  // chooser.
  _count->changed = [this] { RefreshText(); };
  Show();
  Refresh();
}

void UIPanel_MopupDungeon::Refresh() {
  const int32_t entries = EntriesForMopup(*selectStageInfo);
  // The smallest limit wins: 25 tickets and 7 entries allow 7, while 25 tickets and 40 entries
  // allow 10.
  SetMost(std::min({MopupTickets(), entries, MaxMopupCount}));
  btnMopup->interactable = _count->Most() > 0;
  showNeedGoods->SetActive(entries > 0);
  textDisableMopup->SetText(entries > 0 ? "" : TimeToNewEntries());
}

void UIPanel_MopupDungeon::RefreshText() {
  const auto* limit = EnterLimit(*selectStageInfo);
  const int32_t count = _count->Amount(), left = limit ? limit->stage_remain_limit : 0;
  // Only the clears beyond the remaining entries cost extra: 5 clears with 3 left at a cost of 2
  // take 4, and 2 clears take none.
  const int32_t extra = selectStageInfo->_add_enter_cost * std::max(count - left, 0);
  stage_ticket->SetText(engine::Format("<color=#4BEC6D>{0}</color>/{1}", MopupTickets(), count));
  textRemainEnterStage->object().SetActive(left != 0);
  textRemainEnterStage->SetText(
      TableManager::GetString(3053 /* Entries: {0} left, takes {1} */, left, std::min(count, left)));
  textExtraTicket->SetText(TableManager::GetString(3054 /* Gate tokens: {0} / {1} */, ExtraTickets(), extra));
  if (actionRefresh) actionRefresh();
}

void UIPanel_MopupDungeon::OnBtnMopUp() {
  if (MopupTickets() < 1) return Tell(3192 /* You have no sweeping tickets */);
  if (_count->Most() < 1) return;
  // Locked while the request is out. Refresh unlocks it if the limit is still above zero, and is
  // called here when MopUp has sent nothing, as no answer will come then.
  btnMopup->interactable = false;
  if (!StageEntry::MopUp(*selectStageInfo, _count->Amount(), Bind(this, &UIPanel_MopupDungeon::Refresh))) Refresh();
}

void UIPanel_MopupDungeon::OnPrevStage() {
  const Stage* previous = FindStage(selectStageInfo->_dungeon_id, selectStageInfo->_stage_no - 1);
  previous ? StepTo(*previous) : Tell(3193 /* There is no stage before this one */);
}

void UIPanel_MopupDungeon::OnNextStage() {
  const Stage* next = CheckNextStage();
  next ? StepTo(*next) : TellWhyNoNextStage();
}

const Stage* UIPanel_MopupDungeon::CheckNextStage() const {
  const int32_t dungeon = selectStageInfo->_dungeon_id;
  // Closed stages are stepped over. The walk ends at an open stage, or with null at the first
  // number that is missing or has no entry limit.
  for (int32_t no = NextInSeries(selectStageInfo->_stage_no);; no = NextInSeries(no)) {
    const Stage* stage = FindStage(dungeon, no);
    if (!stage || !EnterLimit(*stage)) return nullptr;
    if (StageRules::IsOpen(*stage)) return stage;
  }
}

void UIPanel_MopupDungeon::TellWhyNoNextStage() const {
  const Stage* next = FindStage(selectStageInfo->_dungeon_id, NextInSeries(selectStageInfo->_stage_no));
  next ? Tell(WhatOpens(*next)) : Tell(3171 /* There is no stage after this one */);
}

void UIPanel_MopupDungeon::StepTo(const Stage& stage) {
  UIPanel_AskEnterStage::Ask(&stage);
  Hide();
}

// ---- Rounds of a field ----

void UIPanel_FieldCount::Init(int32_t dungeonId, int32_t stageNum, std::function<void()> onEnter) {
  if (!SetStage(dungeonId, stageNum)) return;
  actionEnter = std::move(onEnter);
  Show();
  SetMost(MaxStageCount);
}

void UIPanel_FieldCount::OnEnterField() {
  // Unless the entry popup has an answer of its own, this leads through its OnBtnConfrim to
  // StageEntry::Request, which resets the rounds before it sends anything. The count can therefore
  // be written as soon as the call returns.
  if (const auto enter = actionEnter) enter();
  DungeonInfo::Instance()._field_round_max = _count->Amount();  // entering has just set it back
}
