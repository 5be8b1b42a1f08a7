/*
 * Plays out the end of a dungeon run and offers the ways on from it. Show reads the ended run from
 * DungeonInfo and the server's answer from `_result`, fills most labels at once and starts
 * COShowClearInformation, which uncovers five groups in turn and starts the two experience
 * routines beside them. The pauses between the groups share one flag with OnClick_ResultBack, so a
 * click shortens the pause that is running. Leaving for the village fades out and then broadcasts,
 * while the other ways go through StageEntry and leave the panel usable if the hero has to stay.
 */
#include "ui/stages/results/UIPanel_DungeonClear.h"

#include "app/sound/GameSoundManager.h"
#include "core/GameOption.h"
#include "core/Messages.h"
#include "core/time/TimeUtils.h"
#include "data/PlayedHero.h"
#include "data/lookups/Items.h"
#include "data/lookups/Stages.h"
#include "data/tables/TableManager.h"
#include "game/dungeon/DungeonClearManager.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/hero/Player.h"
#include "game/items/ItemInfo.h"
#include "game/items/inventory/Inventory.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UISound.h"
#include "ui/hero/portraits/UIPortrait.h"
#include "ui/items/ItemScreens.h"
#include "ui/settings/BattleSettings.h"
#include "ui/stages/entry/StageEntry.h"
#include "ui/stages/entry/UIPanel_AskEnterStage.h"
#include "ui/stages/map/UIPanel_MyDungeonList.h"
#include "ui/stages/results/Results.h"

using namespace StageRules;

REGISTER_COMPONENT(UIPanel_DungeonClear);
OPERATIONS(UIPanel_DungeonClear, OnClick_ResultBack, OnBtnConfirm, OnBtnRetry, OnBtnNext, OnClick_ShowMyDungeonList,
           OnToggleAutoBattleEnable);

static DungeonInfo& EndedRun() { return DungeonInfo::Instance(); }
// The dungeon and stage number of the run must name a stage that FindStage knows, because the
// result is dereferenced at once.
static const Stage& EndedStage() { return *FindStage(EndedRun()._dungeonID, EndedRun()._stage_no); }

bool UIPanel_DungeonClear::IsSuccess() const {
  return !_is_given_up && DungeonClearManager::Instance()->GetIsSuccess();
}

void UIPanel_DungeonClear::Show() {
  UIPanel_Base::Show();
  // An empty result stands in when none was set, since the code below and the routines read it
  // without a test for null.
  if (!_result) _result = std::make_shared<DBGame_DungeonClear_Result>();
  UseMenuStep(true);
  CancelTween();
  FadeTo(pCanvasGroup(), 1, 0.7f).From(0).RealTime();
  ScaleTo(*_content, 1.0f, 0.7f).From(0.9f).With(Ease::OutBack).RealTime();
  GameSoundManager::Instance().StopAllMusic(0.5f);

  const DungeonClearManager& score = *DungeonClearManager::Instance();
  const bool is_success = IsSuccess();
  _top_name->SetText(EndedRun()._dungeonName);
  _time->SetText(Utils::GetRemainTimeString_2(static_cast<int32_t>(engine().clock.real_time - score._time_began)));
  _top_title_Success->SetActive(is_success);
  _successEffect->SetActive(is_success);
  _top_title_Fail->SetActive(!is_success);
  _uiPortrait->Refresh(Player::Instance(), true, true);
  Results::TellHudOfNewLevel();
  // What a run that was won pays comes on top of what was picked up; of another the server tells the latter again.
  int64_t paid = _is_given_up ? 0 : _result->gold;
  if (is_success)  // then the stage's reward is a part of it, and has cells of its own
    for (auto& reward : EndedRun()._rewardItems) {
      // The corrected count is written into the run's own reward list, which ShowItems reads
      // afterwards, so this loop has to come first.
      if (reward._itemInfo->Key() != ItemId::kGold) continue;
      for (const auto& given : _result->rewards)
        if (given->id == ItemId::kGold) reward._count = given->count;  // with the hero's bonuses
      // Keeps gold from being shown twice. With 300 picked up, 1,000 paid and 400 of that as the
      // stage's reward, 600 is left here, the label counts to 900, and the 400 stands in a reward
      // cell.
      paid -= reward._count;
    }
  Results::CountUp(*_gold_amount, Inventory::Instance().getGoldInDungeon + paid);
  ShowItems(is_success);
  SetUpButtons(is_success);
  ShowTicket();
  StartRoutine(COShowClearInformation());
  // From here until Hide, OnEvent answers a stage refresh by drawing the tickets again.
  ObserverSystem::Handler::RegListner(this, EType::OnStageRefresh);
}

void UIPanel_DungeonClear::Hide() {
  UIPanel_Base::Hide();
  _uiPortrait->Release();
  UseMenuStep(false);
  // ShowItems only adds booty cells and never clears them, so they have to go here or the next
  // Show would append to the old ones.
  _booty_wrapper->Clear();
  ObserverSystem::Handler::RemoveListner(this);
}

void UIPanel_DungeonClear::ShowItems(bool is_success) {
  constexpr int32_t kGuildPoint = 5;
  for (const Booty& booty : Inventory::Instance().pBooties()) _booty_wrapper->Add(booty._itemInfo, booty._count);
  const bool has_rewards = is_success && !EndedRun()._rewardItems.empty();
  _rewards_box->SetActive(has_rewards);
  if (!has_rewards) return;
  _rewards_wrapper->Clear();
  if (_result->guild_point > 0) {
    _rewards_wrapper->Add(kGuildPoint, _result->guild_point);
    // The count is raised on the hero's record itself, so each pass through here with guild points
    // adds one.
    ++TheHero().mail_new;
  }
  for (const auto& reward : EndedRun()._rewardItems) _rewards_wrapper->Add(reward._itemInfo, reward._count);
}

void UIPanel_DungeonClear::ShowTicket() {
  const int32_t dungeon = EndedRun()._dungeonID;
  // For the raid and the mine the row is hidden and EndedStage isn't called at all.
  dungeon == kRaidId || dungeon == kMineId ? _ticket_wrapper->object().SetActive(false)
                                           : _ticket_wrapper->RefreshTicket(EndedStage());
}

// ---- Piece by piece ----

Task<> UIPanel_DungeonClear::COShowClearInformation() {
  // Grows a group from nothing to full size. It must be active first, as the groups after the
  // first were switched off.
  const auto pop_in = [](SceneObject& group, float seconds = 0.3f) {
    group.SetActive(true);
    ScaleTo(group, 1.0f, seconds).From(0).With(Ease::OutBack);
  };
  for (const auto& group : {_rt_step2, _rt_step3, _rt_step4, _rt_step5}) group->SetActive(false);
  pop_in(*_rt_step1, 0.4f);
  RectTransform::Need(*_rt_step1).SetAnchoredPosition({0, -500});
  // The goal is worked out after the jump to -500, so the group rests at its lowered place for 0.7
  // seconds and then rises by 500 to an anchored height of 0.
  LocalMoveYTo(*_rt_step1, _rt_step1->LocalPosition().y + 500, 1).With(Ease::InOutQuad).Delay(0.7f);
  co_await CoPause(0.5f);
  pop_in(*_rt_step2);
  // Both routines run beside the pauses below and wait by their own clock, so a click that ends a
  // pause doesn't hurry the counting or the bar.
  StartRoutine(CoUpdateExp());
  StartRoutine(CoUpdatePlayerStat());
  co_await CoPause(1.5f);
  pop_in(*_rt_step3);
  co_await CoPause(0.7f);
  // A run without stage rewards skips this group together with its pause, and the last group
  // follows sooner.
  if (!EndedRun()._rewardItems.empty()) {
    pop_in(*_rt_step4);
    co_await CoPause(0.7f);
  }
  pop_in(*_rt_step5);
}

Task<> UIPanel_DungeonClear::CoPause(float seconds) {
  // The flag is cleared on entry, so a click made before this pause doesn't count and one click
  // ends one pause at most. At 0.02 seconds a frame, a pause of 0.7 takes about 35 frames.
  for (_on_clicked_result_back = false; seconds > 0 && !_on_clicked_result_back; seconds -= engine().clock.frame_time)
    co_await engine::NextFrame();
}

void UIPanel_DungeonClear::OnClick_ResultBack() {
  PlayButtonSound();
  _on_clicked_result_back = true;
}

Task<> UIPanel_DungeonClear::CoUpdateExp() {
  const std::array<std::pair<Ref<Text>, int64_t>, 4> rows{{{_exp_monster_amount, _result->exp_monster},
                                                           {_exp_exporer_amount, _result->exp_explorer},
                                                           {_exp_difficult_amount, _result->exp_bonus},
                                                           {_exp_total_amount, _result->exp}}};
  for (const auto& [label, amount] : rows) label->SetText("0");
  // Switches off the label's parent, so that the whole row goes and not just its number.
  _exp_exporer_amount->object().Parent()->SetActive(_result->exp_explorer > 0);  // few servers pay for that
  // A run that wasn't won keeps its zeros.
  if (!IsSuccess()) co_return;
  co_await engine::RealSeconds(1);
  const auto tick = [] { PlayUISound(Results::kUI_StageResult_ExpCounting); };
  tick();
  // The rows count at the same time, each for one second, and each step sounds a tick. Rows
  // without an amount stay at 0.
  for (const auto& [label, amount] : rows)
    if (amount > 0) Results::CountUp(*label, amount).OnStep(tick);
}

Task<> UIPanel_DungeonClear::CoUpdatePlayerStat() {
  const Results::Growth growth = Results::GrowthOfHero();
  const auto show = [this](const Results::Standing& standing) { standing.Show(*_character_level, *_character_exp); };
  show(growth.before);
  co_await engine::RealSeconds(1);
  if (growth.before.level <= growth.after.level) {
    // Within one level the old experience is measured against the present maximum. From 200 to 600
    // of 1,000 the bar starts at 0.2 and ends at 0.6. The level of 0 is a filler, which Share
    // doesn't read.
    float from = Results::Standing{0, growth.before.exp, growth.after.exp_max}.Share();
    if (growth.before.level < growth.after.level) {
      PlayUISound(sound::UI_StageResult_LevelUp);
      UIManager::Instance()->ShowPanel(EUIPanelType::Panel_PlayerLevelUp);
      _uiPortrait->ShowLevelEffect();
      // The old experience belonged to a lower level, so the bar starts empty. However many levels
      // were gained, it fills just once, up to the share of the present one.
      from = 0;
    }
    // The fuller the bar is at the start, the shorter the move: from 0.2 it takes 0.8 seconds,
    // from empty a whole one.
    co_await TweenTo(*_character_exp, &Image::fill, growth.after.Share(), 1 - from).From(from).RealTime();
  }
  // The tween moves only the bar, so the level label shows the old level until this line. It also
  // settles the case where the level before was the higher one and nothing was animated.
  show(growth.after);
}

// ---- The ways on ----

void UIPanel_DungeonClear::SetUpButtons(bool is_success) {
  constexpr int32_t kQuestThatEndsTheLessons = 4390;
  const int32_t dungeon = EndedRun()._dungeonID;
  // The way on is either the next stage of this dungeon or the first stage of the dungeon one step
  // further.
  const bool has_next = FindStage(dungeon, EndedRun()._stage_no + 1) || FindStage(dungeon + kDungeonIdStep, 1);
  _btnRetry->interactable = dungeon >= kFirstFieldId;
  // Greyed out only in a field dungeon that was won and has nothing after it. In other cases
  // OnBtnNext checks the next stage itself and tells why it can't be entered.
  _btnNext->interactable = dungeon < kFirstFieldId || !is_success || has_next;
  _btnGotoVill->interactable = true;
  autoBattleToggle->SetOnSilently(GameOption::Instance()._isAutoBattle);

  const auto quest = TheHero().GetNpcQuest(kQuestThatEndsTheLessons);
  // Until the reward of that quest has been taken, and in the tutorial, raid and mine, the village
  // is the only way on. The quest may be null, so it is tested before it is read.
  const bool leads_on = dungeon != DungeonInfo::kTutorialDungeon && dungeon != kRaidId && dungeon != kMineId && quest &&
                        quest->is_taken_reward;
  for (const auto& button : {_btnNext, _btnRetry, _btnWorldMap}) button->object().SetActive(leads_on);
}

// Keeps a second press from starting another way out while one is under way. SetUpButtons gives
// the buttons back.
void UIPanel_DungeonClear::LockButtons() {
  for (const auto& button : {_btnNext, _btnRetry, _btnGotoVill}) button->interactable = false;
}

void UIPanel_DungeonClear::OnBtnConfirm() {
  LockButtons();
  StartRoutine(CoGoToVillage());
}

Task<> UIPanel_DungeonClear::CoGoToVillage() {
  co_await Results::CoFadeAway(UIManager::Instance());
  // The panel goes away only after the fade has ended, and the broadcast comes last, so its
  // listeners find the panel already hidden.
  Hide();
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnConfirmResult());
}

void UIPanel_DungeonClear::OnBtnRetry() {
  // Checked before the lock, so a refusal leaves the buttons as they were.
  if (!CanAffordEntry(EndedStage())) return Tell(3058 /* You can't go in there any more today */);
  LockButtons();
  // If the hero has to stay, the buttons are worked out anew, which also undoes the lock.
  Results::Retry(EndedStage(), Bind(this, [this] { SetUpButtons(IsSuccess()); }));
}

void UIPanel_DungeonClear::OnBtnNext() {
  PlayButtonSound();
  const Stage* next = FindStage(EndedRun()._dungeonID, NextInSeries(EndedRun()._stage_no));
  // The null test must stay in front, as this and the checks below dereference the stage.
  if (!next || !EnterLimit(*next)) return Tell(3171 /* There is no stage after this one */);
  if (!StageRules::IsOpen(*next)) return Tell(WhatOpens(*next));
  if (!CanAffordEntry(*next)) return;
  // The pointer is kept until the question is answered, so the stage must live that long. Any
  // answer but yes changes nothing here.
  UIPanel_AskEnterStage::Ask(next, Bind(this, [this, next](bool confirmed) {
                               if (confirmed) OnStageChosen(*next, GameOption::Instance().last_dungeon_boost);
                             }));
}

void UIPanel_DungeonClear::OnClick_ShowMyDungeonList() {
  PlayButtonSound();
  StartRoutine(CoShowMap());
}

Task<> UIPanel_DungeonClear::CoShowMap() {
  const auto map = co_await UIManager::Instance()->GetPanel<UIPanel_MyDungeonList>(EUIPanelType::Panel_MyDungeonList);
  if (!map) co_return;
  // Set before the map is shown, so that a choice there comes back to this panel. It brings the
  // boosts chosen on the map, where OnBtnNext takes those of the last entry.
  map->_eventClickStage = Bind(
      this, [this](int32_t, const Stage& stage, WebClientController::Boosts boosts) { OnStageChosen(stage, boosts); });
  map->Show();
}

void UIPanel_DungeonClear::OnStageChosen(const Stage& stage, WebClientController::Boosts boosts) {
  // The first choice sets the flag and later ones are dropped while it stands. The callback clears
  // it when the entry fails, so that another stage can be chosen.
  if (std::exchange(_is_entering, true)) return;
  StageEntry::Enter(stage, boosts, Bind(this, [this] { _is_entering = false; }));
}

void UIPanel_DungeonClear::OnToggleAutoBattleEnable() { ChooseAutoBattle(autoBattleToggle->IsOn()); }
