/*
 * Draws the lists of doors, bosses and fields, and carries the choice of a stage from a tap to
 * whoever opened the list. Show stores two callbacks and picks a dungeon, ShowDungeon sets
 * _dungeonKey, and the Fill of the subclass builds or reuses the entries for it. A tapped entry
 * passes its stage number to the list above it, whose Offer asks the player and, on a yes, hands
 * the stage to _onEnter through Choose. Only the number travels up, so _dungeonKey must match the
 * entries on screen.
 */
#include "ui/stages/map/StageLists.h"

#include "app/assets/ResourceManager.h"
#include "core/EditorDebug.h"
#include "core/Messages.h"
#include "data/PlayedHero.h"
#include "data/lookups/Stages.h"
#include "data/tables/TableManager.h"
#include "game/dungeon/DungeonInfo.h"
#include "records/Player.h"
#include "ui/items/ItemScreens.h"
#include "ui/stages/entry/CountPanels.h"
#include "ui/stages/entry/UIPanel_AskEnterStage.h"

using namespace StageRules;
using engine::Format;

OPERATIONS(UIStageList, OnToggle_DungeonType, OnBtnClose);
OPERATIONS(UIStageListEntry, OnBtnStage);
REGISTER_COMPONENT(UIDungeonStageItem);
REGISTER_COMPONENT(UIDungeonStageList);
REGISTER_COMPONENT(UIDungeonStageBoss);
REGISTER_COMPONENT(UIDungeonStageBossList);
OPERATIONS(UIDungeonStageBossList, OnDungeonItemPageChanged);
REGISTER_COMPONENT(UIDungeonStage_Field);
REGISTER_COMPONENT(UIDungeonStageList_Field);

// Under these each hero remembers the tab that it has seen last.
static constexpr HeroPreference kLastDungeonTab{"LAST_OPENED_STAGENO_{0}"},
    kLastFieldTab{"LAST_OPENED_STAGENO_FIELD_{0}"};

// ---- What all lists do ----

void UIStageList::Show(std::function<void()> onClose, StageChosen onEnter) {
  _onClose = std::move(onClose);
  _onEnter = std::move(onEnter);
  object().SetActive(true);
  const int32_t last = LastOpened();
  ShowDungeon(last != 0 ? last : _first_dungeon);
}

void UIStageList::ShowDungeon(int32_t dungeon_id) {
  _dungeonKey = dungeon_id;
  // A dungeon a full step or more below the first gives a negative number, which turns into a huge
  // size_t and fails the range check, just like one past the last tab. The list is still filled
  // then, with no tab marked.
  const auto tab = static_cast<size_t>((dungeon_id - _first_dungeon) / kDungeonIdStep);
  if (tab < _toggles_dungeon_type.size()) _toggles_dungeon_type[tab]->SetOnSilently(true);
  _text_title->SetText(DungeonName(dungeon_id));
  Fill();
}

void UIStageList::OnToggle_DungeonType() {
  const auto tab = std::ranges::find_if(_toggles_dungeon_type, [](const auto& toggle) { return toggle->IsOn(); });
  const int32_t dungeon_id =
      _first_dungeon + kDungeonIdStep * static_cast<int32_t>(tab - _toggles_dungeon_type.begin());
  // With no tab on, the id computed above lies one step past the last tab, and is dropped here.
  // The tab already shown is dropped too, so it neither plays a sound nor draws the list again.
  if (tab == _toggles_dungeon_type.end() || dungeon_id == _dungeonKey) return;
  PlayUISound(sound::UI_Npc_Btn_Touch);
  ShowDungeon(dungeon_id);
}

void UIStageList::OnBtnClose(bool isSound) {
  if (isSound) PlayButtonSound();
  object().SetActive(false);
  // The callback is taken out before it runs, so it runs once per Show, and it may open this list
  // again without its new callback being lost.
  if (const auto closed = std::exchange(_onClose, nullptr)) closed();
}

void UIStageList::Offer(int32_t stage_no) {
  const Stage* stage = FindStage(_dungeonKey, stage_no);
  const auto answered = [this, stage](bool confirmed) {
    // Runs on a yes and on a no alike, and before Choose, so that what a subclass resets here is
    // in place when the stage is entered.
    OnAnswered();
    if (confirmed) Choose(*stage);
  };
  UIPanel_AskEnterStage::Ask(stage, Bind(this, answered));
}

void UIStageList::Choose(const Stage& stage) const {
  _onEnter ? _onEnter(stage._dungeon_id, stage, {}) : EditorDebug::LogError("onEnter is null");
}

void UIStageListEntry::Show(const Stage& stage) {
  // Keeps a pointer and not a copy, so the stage has to live until the next Show or as long as the
  // entry. Refresh draws from it whenever a message comes in.
  _stage = &stage;
  dungeonKey = stage._dungeon_id;
  stageNum = stage._stage_no;
  object().SetActive(true);
  Refresh();
  // An entry can be shown many times, as those of the fields are at each change of tab. Removing
  // it first keeps it from being registered twice.
  ObserverSystem::Handler::RemoveListner(this);
  ObserverSystem::Handler::RegListner(this, EType::OnStageRefresh);
}

void UIStageListEntry::Refresh() {
  Draw();
  const bool is_open = IsOpen(*_stage);
  _button->interactable = is_open;
  ItemScreens::ShowPart(_gbjOpen, is_open);
  _gbjClose->SetActive(!is_open);
  _cleared->SetActive(HasClear(dungeonKey, stageNum));
  // The text is left as it was when the stage is open, for it lies on the closed part of the entry
  // or has no field at all.
  if (!is_open && _textLock) _textLock->SetText(WhatOpens(*_stage));
}

void UIStageListEntry::OnEvent(const ObserverSystem::Msg::Base& msg) {
  const auto& changed = msg.As<ObserverSystem::Msg::OnStageRefresh>();
  // The message reaches the entries of other stages as well, so both numbers have to match.
  if (changed.dungeon_id == dungeonKey && changed.stage_no == stageNum) Refresh();
}

void UIStageListEntry::OnBtnStage() {
  PlayButtonSound();
  // The entry knows no list of its own and looks for one among its parents, so it must be placed
  // below a UIStageList.
  object().GetComponentInParent<UIStageList>()->Offer(stageNum);
}

// ---- Doors ----

void UIDungeonStageItem::Draw() {
  static constexpr std::array diffcultTypeImage{"001_Easy", "002_Normal", "003_Hard"};
  static constexpr std::array kAnimationByEntries{"007_Nothing_Charged", "005_One_Charge_Idle",
                                                  "003_Double_Charge_Idle", "001_Full_Charge_Idle"};
  _textName->SetText(Format("{0} - {1}", Chapter(dungeonKey), DoorNumber(stageNum)));
  _textLevel->SetText(Format("Level {0}", _stage->_cover_level));
  _textExtraTicket->SetText(Format("-{0}", _stage->_add_enter_cost));
  closeImage->SetSprite(spritesIcon.at(diffcult));
  aniObject->skeleton().SetSkin(diffcultTypeImage.at(diffcult));
  const auto* limit = EnterLimit(*_stage);
  // A stage without a limit counts as -1, which shows neither the ticket box nor a change of
  // lamps. With 2 entries left the door plays the third animation, the double charge; above 3 it
  // plays none.
  const int32_t entries = limit ? limit->stage_remain_limit : -1;
  _gbjExtraTicketBox->SetActive(entries == 0);
  if (entries >= 0 && entries < std::ssize(kAnimationByEntries))
    aniObject->skeleton().Play(kAnimationByEntries[entries], false);
}

int32_t UIDungeonStageList::LastOpened() const { return kLastDungeonTab.Get(); }

void UIDungeonStageList::Fill() {
  kLastDungeonTab.Set(_dungeonKey);
  _gbjTutorialCursor->SetActive(false);
  for (const auto& group : _stagesParentArray) DestroyChildren(*group);
  _stages.clear();
  _textLock->SetText("");
  // A group takes 4 doors in the first dungeon and 5 in the others. The doors made so far serve as
  // the index, so skipped boss stages leave no gap: in a later dungeon the sixth door has index 5,
  // and 5 / 5 puts it in group 1. What would run past the last group stays in it.
  const size_t in_a_group = _dungeonKey == kFirstDungeonId ? 4 : 5;
  for (const Stage* stage : StagesOfDungeon(_dungeonKey)) {
    if (IsBossStage(stage->_stage_no)) continue;
    const size_t group = std::min(_stages.size() / in_a_group, _stagesParentArray.size() - 1);
    auto& door = *Instantiate(*uiDungeonStageItem, _stagesParentArray[group].get()).GetComponent<UIDungeonStageItem>();
    // Show draws at once and picks the sprite and the skin by this number, so it cannot be set
    // afterwards.
    door.diffcult = group;
    door.Show(*stage);
    _stages.push_back(&door);
    // The empty text, cleared above, means that no closed door has been met yet. So the line names
    // the first closed one in the order of the stages.
    if (_textLock->GetText().empty() && !IsOpen(*stage))
      _textLock->SetText(
          Format("{0} - {1}:  {2}", Chapter(_dungeonKey), DoorNumber(stage->_stage_no), WhatOpens(*stage)));
  }
}

// ---- Bosses ----

void UIDungeonStageBoss::Draw() {
  if (const auto* boss = BossOf(*_stage)) {
    _imgBossIcon->SetSprite(ResourceManager::Instance().LoadSprite(boss->_icon));
    _textName->SetText(TableManager::GetString(boss->_name));
  }
  // Every fourth stage is a boss, so stage 8 is shown as boss 2 of its chapter.
  _textBossStageLevel->SetText(TableManager::GetString(3099 /* Boss {0}-{1} */, Chapter(dungeonKey), stageNum / 4));
  _textLevel->SetText(Format("Lv. {0}", _stage->_cover_level));
  ShowEntries();
  ShowReward();
}

void UIDungeonStageBoss::ShowEntries() {
  const auto* limit = EnterLimit(*_stage);
  const int32_t tickets = ExtraTickets(), cost = _stage->_add_enter_cost;
  // Tickets are offered only once the free entries are used up and the hero has some. With none of
  // either the box stays hidden, and the line below says that 0 entries are left.
  const bool needs_tickets = limit && limit->stage_remain_limit == 0 && tickets != 0;
  _gbjExtraTicketBox->SetActive(needs_tickets);
  remainExtraTicket->SetText(
      TableManager::GetString(cost < tickets ? 3054 /* Gate tokens */ : 3106 /* the same in red */, tickets, cost));
  remainEnterBossStage->SetText(
      limit && !needs_tickets ? TableManager::GetString(3100 /* Entries: {0} */, limit->stage_remain_limit) : "");
}

void UIDungeonStageBoss::ShowReward() {
  const bool is_first = !TheHero().IsStageCleared(dungeonKey, stageNum);
  const auto* condition = Table_Stage_Clear_Condition::GetItem(_stage->_key);
  _rewardItems->Clear();
  // A cleared stage that gives nothing for a repeat leaves the cells empty, and the title then
  // hides with them.
  if (condition && (is_first || condition->_repeat_reward[0] != 0)) _rewardItems->AddRewards(*condition, is_first);
  _rewardTitle->object().SetActive(!_rewardItems->IsEmpty());
  _rewardTitle->SetText(TableManager::GetString(is_first ? 516 /* First reward */ : 517 /* Reward */));
}

// The dungeon and the stage of the farthest clear; zeros for none.
static std::pair<int32_t, int32_t> FarthestClear() {
  // Pairs compare by dungeon first, so stage 1 of a later dungeon beats stage 16 of an earlier
  // one. Clears outside the range of dungeons, such as those of fields, would spoil that order and
  // are passed over.
  std::pair<int32_t, int32_t> farthest;
  for (const auto& clear : TheHero().stage_clears)
    if (clear->stage_clear_round > 0 && clear->dungeon_id >= kFirstDungeonId && clear->dungeon_id <= kLastDungeonId)
      farthest = std::max(farthest, {clear->dungeon_id, clear->stage_no});
  return farthest;
}

// Without a clear this is 0, and Show falls back to the first dungeon.
int32_t UIDungeonStageBossList::LastOpened() const { return FarthestClear().first; }

void UIDungeonStageBossList::Fill() {
  _isShowTutorial = false;
  SceneObject& row = _pages->content->object();
  DestroyChildren(row);
  _stage_items.clear();
  for (const Stage* stage : StagesOfDungeon(_dungeonKey))
    if (IsBossStage(stage->_stage_no))
      _stage_items.emplace_back(Instantiate(*_page_template, &row).GetComponent<UIDungeonStageBoss>())->Show(*stage);
  // The pages have just been made and need their places before the list can turn to one of them.
  _pages->content->LayoutNow();
  const auto [dungeon, stage_no] = FarthestClear();
  // Opens at the boss that the hero is heading for: after stage 7, (7 + 1) / 4 - 1 = 1 is the page
  // of stage 8, and after stage 8 it is still that page. A dungeon beyond the farthest clear opens
  // at its first boss.
  _pages->GoToSilently(dungeon == _dungeonKey  ? (stage_no + 1) / 4 - 1
                       : dungeon < _dungeonKey ? 0
                                               : _pages->PageCount());
  ShowPageMarks();
}

void UIDungeonStageBossList::OnDungeonItemPageChanged(int32_t page) {
  PlayButtonSound();
  if (page != pPage()) _pages->GoToSilently(page);
  ShowPageMarks();
}

void UIDungeonStageBossList::ShowTutorial() {
  _isShowTutorial = true;
  ShowPageMarks();
}

void UIDungeonStageBossList::ShowPageMarks() {
  // There may be more dots than pages, and those left over are hidden. The counter moves on in the
  // second line of the loop, so the order of the two matters.
  for (int32_t page = 0; const auto& dot : swipeCount) {
    dot->SetActive(page < _pages->PageCount());
    dot->Child(0)->SetActive(page++ == pPage());
  }
  leftButton->SetActive(pPage() > 0);
  rightButton->SetActive(pPage() + 1 < _pages->PageCount());
  // On the first page the cursor points down at the boss; on any other it points left, the way
  // back to the first.
  _gbjTutorialCursor_Down->SetActive(_isShowTutorial && pPage() == 0);
  _gbjTutorialCursor_Left->SetActive(_isShowTutorial && pPage() != 0);
}

// ---- Fields ----

void UIDungeonStage_Field::Draw() {
  _textName->SetText(
      TableManager::GetString(531 /* {0}. {1} */, stageNum, TableManager::GetString(_stage->_stage_name)));
  _textLevel->SetText(Format("{0}LEVEL {1}</color>", LevelColorTag(_stage->_cover_level), _stage->_cover_level));
  _icon->SetSprite(ResourceManager::Instance().LoadSprite(_stage->_Icon));
  // A closed field is greyed here as well, on top of what Refresh does with the lock.
  _icon->effects.grey = IsOpen(*_stage) ? 0 : 1;
}

int32_t UIDungeonStageList_Field::LastOpened() const { return kLastFieldTab.Get(); }
// Sets the rounds back to the maximum after each answer, so a number chosen for an earlier visit
// does not carry over.
void UIDungeonStageList_Field::OnAnswered() { DungeonInfo::Instance().InitFieldRound(DungeonInfo::FieldRoundMax); }

void UIDungeonStageList_Field::Fill() {
  kLastFieldTab.Set(_dungeonKey);
  // These entries are fixed and get their stage by position, the first one stage 1. One that was
  // hidden for a shorter field comes back through Show.
  for (int32_t no = 1; const auto& view : _stages) {
    const Stage* stage = FindStage(_dungeonKey, no++);
    stage ? view->Show(*stage) : view->object().SetActive(false);
  }
}

Task<> UIDungeonStageList_Field::ShowingFieldCountPanel(bool isConfirm, int32_t stage_no) {
  // Looked up before the waiting starts, so a change of tab in the meantime cannot swap the stage.
  const Stage* stage = FindStage(_dungeonKey, stage_no);
  UIManager& ui = *UIManager::Instance();
  while (!ui.IsShowingPanel(EUIPanelType::Panel_FieldCount)) co_await engine::NextFrame();
  // By now someone else has opened the panel; the loop above only watches for it, frame by frame.
  // The result may still be null, which is tested below.
  const auto rounds = co_await ui.GetPanel<UIPanel_FieldCount>(EUIPanelType::Panel_FieldCount);
  const auto enter = [this, stage, isConfirm] {
    // Without isConfirm the panel is set up all the same, but its answer enters nothing.
    if (isConfirm) Choose(*stage);
  };
  if (rounds && stage) rounds->Init(stage->_dungeon_id, stage_no, Bind(this, enter));
}
