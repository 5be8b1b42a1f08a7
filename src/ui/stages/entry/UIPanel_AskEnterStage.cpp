/*
 * Shows one stage with its goal, monsters and rewards, and leads from there into it, to a sweep or
 * to a neighbouring stage. Ask opens the panel in a routine, Init stores the stage and the answer
 * callback, and Refresh redraws everything from them. Confirm and cancel report to the callback if
 * there is one; without it, confirm enters through StageEntry. Fields differ from dungeons in how
 * neighbours are numbered and in what the count button opens. The other methods use _stageInfo
 * unchecked, so Init must have received a stage.
 */
#include "ui/stages/entry/UIPanel_AskEnterStage.h"

#include "app/assets/ResourceManager.h"
#include "core/EditorDebug.h"
#include "core/GameOption.h"
#include "data/PlayedHero.h"
#include "data/lookups/Drops.h"
#include "data/lookups/Stages.h"
#include "data/tables/TableManager.h"
#include "engine/storage/Preferences.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"
#include "ui/items/ItemScreens.h"
#include "ui/settings/BattleSettings.h"
#include "ui/stages/entry/CountPanels.h"
#include "ui/stages/entry/StageEntry.h"
#include "ui/tutorial/Lesson.h"

using namespace StageRules;
using engine::Format;

REGISTER_COMPONENT(UIPanel_AskEnterStage);
OPERATIONS(UIPanel_AskEnterStage, OnBtnConfrim, OnBtnCancel, BtnPrevStage, BtnNextStage, OnBtnMopUp, OnBtnCount,
           OnToggleAutoBattleEnable, OnClick_Toggle_ShowDetailInfo);

static constexpr float kAboveTheScreen = 1280, kSlideSeconds = 0.3f;

// The stage travels as its key, 0 for none, and is looked up again once the panel is there. If
// nothing is found, Init gets null and hides the panel.
static Task<> CoAskToEnter(Ref<UIManager> manager, int32_t stage_key, UIPanel_AskEnterStage::Answer answer) {
  UIManager& ui = *manager;
  co_await ui.ShowPanel(EUIPanelType::Panel_AskEnterStage, true, true);
  if (const auto popup = co_await ui.GetPanel<UIPanel_AskEnterStage>(EUIPanelType::Panel_AskEnterStage))
    popup->Init(Table_Stage_Stage::GetItem(stage_key), std::move(answer));
}

void UIPanel_AskEnterStage::Ask(const Stage* stage, Answer answer) {
  UIManager::Instance()->StartRoutine(CoAskToEnter(UIManager::Instance(), stage ? stage->_key : 0, std::move(answer)));
}

void UIPanel_AskEnterStage::Init(const Stage* stage, Answer answer) {
  _stageInfo = stage;
  if (!stage) return Hide();
  btnMoppingupStage->object().SetActive(!IsField());
  _btn_count->SetActive(TheHero().tutorial_complete);
  _onBtn = std::move(answer);
  Refresh();
}

void UIPanel_AskEnterStage::Show() {
  UIPanel_Base::Show();
  // OnBtnConfrim locks the input, so a panel that is shown again has to be unlocked here.
  pCanvasGroup().interactable = true;
  autoBattleToggle->SetOnSilently(GameOption::Instance()._isAutoBattle);
  // The slide still running may be the one from Hide, whose end would close the panel that is just
  // being shown.
  _slide.Kill();
  _slide = LocalMoveYTo(*_wrapper, 0, kSlideSeconds).From(kAboveTheScreen).With(Ease::OutBack).RealTime();
}

void UIPanel_AskEnterStage::Hide() {
  _slide.Kill();
  _slide = LocalMoveYTo(*_wrapper, kAboveTheScreen, kSlideSeconds).With(Ease::InBack).RealTime();
  // The base class hides the panel only when the slide has ended, or the movement would not be
  // seen.
  _slide.OnEnd([this] { UIPanel_Base::Hide(); });
}

// ---- What it tells ----

void UIPanel_AskEnterStage::Refresh() {
  const Stage& stage = *_stageInfo;
  if (const auto* boss = BossOf(stage))
    _image_dungeon_mapicon->SetSprite(ResourceManager::Instance().LoadSprite(boss->_icon));
  else
    ShowDungeonPicture(*_image_dungeon_mapicon, stage._dungeon_id);
  _ticket_wrapper_field->RefreshTicket(stage);
  // Warns from 14 levels above the hero, and only before the first clear: at level 20 a stage of
  // 34 warns, one of 33 does not.
  _gbjLevelWarring->SetActive(stage._cover_level >= TheHero().stat->level + 14 &&
                              !TheHero().IsStageCleared(stage._dungeon_id, stage._stage_no));
  _textDesc->SetText(TableManager::GetString(575 /* {0} Lv. {2} */, TableManager::GetString(stage._stage_name),
                                             LevelColorTag(stage._cover_level), stage._cover_level));
  _textGoal->SetText(GoalText(stage));
  // If a monster row is missing the panel closes, and the rewards and neighbour buttons are not
  // updated.
  if (!UpdateMonsters()) return Hide();
  UpdateBooties();
  ShowNeighbourButtons();
}

bool UIPanel_AskEnterStage::UpdateMonsters() {
  DestroyChildren(*_monIconContainer);
  // False only if the stage has no row in the table. A row whose _count_max is below 1 counts as
  // found but adds no icons, and a key of 0 is an unused place.
  const auto add = [this](const auto* monsters, std::string_view table) {
    if (!monsters) EditorDebug::LogError(Format("{0} not found(key = {1})", table, _stageInfo->_key));
    if (monsters && monsters->_count_max >= 1)
      for (const int32_t key : monsters->_id)
        if (key != 0) AddMonsterIcon(key);
    return monsters != nullptr;
  };
  // The elite table is not read if the normal row is missing.
  return add(Table_Stage_Monster_Normal::GetItem(_stageInfo->_key), "Table_Stage_Monster_Normal") &&
         add(Table_Stage_Monster_Elite::GetItem(_stageInfo->_key), "Table_Stage_Monster_Elite");
}

void UIPanel_AskEnterStage::AddMonsterIcon(int32_t key) {
  const auto* monster = Table_Character_Monster::GetItem(key);
  // An unknown monster costs only its own icon; the rest of the popup is still drawn.
  if (!monster) return EditorDebug::LogError(Format("Table_Character_Monster not found(key = {0})", key));
  Image& icon = *AddCopy(*_monIconReference, *_monIconContainer).Find("Icon")->GetComponent<Image>();
  const engine::SpritePointer sprite = ResourceManager::Instance().LoadSprite(monster->_icon);
  icon.SetSprite(sprite);
  if (!sprite)
    EditorDebug::LogError(Format("Monster icon not found (key = {0})", static_cast<int32_t>(monster->_icon)));
}

void UIPanel_AskEnterStage::UpdateBooties() {
  const Stage& stage = *_stageInfo;
  _reward_scrollrect->Clear();
  const auto* condition = Table_Stage_Clear_Condition::GetItem(stage._key);
  // Once the stage is cleared this list stays empty, and the next step hides its whole section.
  if (condition && !TheHero().IsStageCleared(stage._dungeon_id, stage._stage_no))
    _reward_scrollrect->AddRewards(*condition, true);
  _reward_scrollrect->object().Parent()->SetActive(!_reward_scrollrect->IsEmpty());
  _booty_scrollrect->Clear();
  for (const int32_t item : BootyOfStage(stage)) _booty_scrollrect->Add(item, 1);
}

void UIPanel_AskEnterStage::ShowNeighbourButtons() {
  const int32_t no = _stageInfo->_stage_no;
  // In a dungeon both 1 and 4 count as a first stage; in a field only 1 does.
  const bool is_first = no == 1 || (!IsField() && no == 4);
  // From number 5 the stage looked for is 6 in a field or after a boss stage, otherwise 7.
  const int32_t ahead = IsField() || IsBossStage(no) ? 1 : 2;
  _btn_prev_btn->SetActive(!is_first);
  // A first stage shows the button without a lookup; BtnNextStage tells the player if nothing
  // follows.
  _btn_next_btn->SetActive(is_first || FindStage(_stageInfo->_dungeon_id, no + ahead));
}

void UIPanel_AskEnterStage::OnClick_Toggle_ShowDetailInfo() {
  PlayButtonSound();
  engine().Get<engine::Preferences>().Save();
  Refresh();
}

// ---- Going in, or not ----

void UIPanel_AskEnterStage::OnBtnConfrim() {
  PlayButtonSound();
  // With a callback the entry is the caller's: the panel stays open and its input is not locked.
  if (const Answer answer = _onBtn) return answer(true);
  // Locked so that a second tap does nothing while the request is out. Only an answer that keeps
  // the hero here unlocks it, since success leaves the scene.
  pCanvasGroup().interactable = false;
  StageEntry::Enter(*_stageInfo, {}, Bind(this, [this] { pCanvasGroup().interactable = true; }));
}

void UIPanel_AskEnterStage::OnBtnCancel() {
  PlayButtonSound();
  Cancel();
}

Task<bool> UIPanel_AskEnterStage::HideByBackButton() {
  Cancel();
  co_return true;
}

void UIPanel_AskEnterStage::Cancel() {
  // During a lesson neither the cancel button nor the back button closes the panel, and the
  // callback hears nothing.
  if (Lesson::IsLed()) return;
  if (const Answer answer = _onBtn) answer(false);
  Hide();
}

void UIPanel_AskEnterStage::OnToggleAutoBattleEnable() { ChooseAutoBattle(autoBattleToggle->IsOn()); }

// ---- Its neighbours ----

void UIPanel_AskEnterStage::BtnPrevStage() {
  const int32_t no = _stageInfo->_stage_no;
  // Fields step by one number, dungeons along their series.
  const Stage* previous = FindStage(_stageInfo->_dungeon_id, IsField() ? no - 1 : PreviousInSeries(no));
  previous ? StepTo(*previous) : Tell(3193 /* There is no stage before this one */);
}

void UIPanel_AskEnterStage::BtnNextStage() {
  const int32_t no = _stageInfo->_stage_no;
  const Stage* next = FindStage(_stageInfo->_dungeon_id, IsField() ? no + 1 : NextInSeries(no));
  if (!next) return Tell(3171 /* There is no stage after this one */);
  // A closed stage is not skipped, as it is in UIPanel_MopupDungeon::CheckNextStage; the player is
  // told what opens it.
  StageRules::IsOpen(*next) ? StepTo(*next) : Tell(WhatOpens(*next));
}

void UIPanel_AskEnterStage::StepTo(const Stage& stage) {
  // Init comes first so that the new stage is in place before Show unlocks the input and slides
  // the panel in again.
  Init(&stage);
  Show();
}

// ---- Mopping up ----

bool UIPanel_AskEnterStage::AvailableStageMopup() const {
  // The scarcer of the two decides: 3 entries and 0 tickets give 0, so no sweep.
  return HasClear(_stageInfo->_dungeon_id, _stageInfo->_stage_no) &&
         std::min(EntriesForMopup(*_stageInfo), MopupTickets()) > 0;
}

void UIPanel_AskEnterStage::TellWhyNoMopup() const {
  // Meant for when AvailableStageMopup is false. A missing clear is named first, then missing
  // tickets; what remains is a lack of entries, answered with the time until new ones.
  if (!HasClear(_stageInfo->_dungeon_id, _stageInfo->_stage_no)) return Tell(3177 /* Clear this stage first */);
  MopupTickets() < 1 ? Tell(3192 /* You have no sweeping tickets */) : Tell(TimeToNewEntries());
}

void UIPanel_AskEnterStage::OnBtnMopUp() {
  if (!AvailableStageMopup()) return TellWhyNoMopup();
  // The result can be ignored, because nothing was locked here that a refusal would have to
  // unlock.
  StageEntry::MopUp(*_stageInfo, 1, Bind(this, &UIPanel_AskEnterStage::Refresh));
}

void UIPanel_AskEnterStage::OnBtnCount() {
  PlayButtonSound();
  if (!IsField() && !AvailableStageMopup()) return TellWhyNoMopup();
  // Copied, so that the count panel gets the stage of this tap even if _stageInfo changes before
  // it opens.
  const int32_t dungeon = _stageInfo->_dungeon_id, no = _stageInfo->_stage_no;
  // The rounds panel enters by calling this popup's OnBtnConfrim; the sweep panel calls Refresh
  // here whenever it redraws its texts.
  if (IsField())
    OpenPanel<UIPanel_FieldCount>(EUIPanelType::Panel_FieldCount,
                                  [=, enter = Bind(this, &UIPanel_AskEnterStage::OnBtnConfrim)](
                                      UIPanel_FieldCount& rounds) { rounds.Init(dungeon, no, enter); });
  else
    OpenPanel<UIPanel_MopupDungeon>(EUIPanelType::Panel_MopupDungeon,
                                    [=, refresh = Bind(this, &UIPanel_AskEnterStage::Refresh)](
                                        UIPanel_MopupDungeon& sweeps) { sweeps.Init(dungeon, no, refresh); });
}

void UIPanel_AskEnterStage::TutorialShow(bool show) {
  // Neither Init nor Refresh unlocks this button again, so each call with true needs a later one
  // with false.
  btnMoppingupStage->interactable = !show;
  _gbjTutorialCursor->SetActive(show);
}
