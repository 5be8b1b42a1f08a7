#include "ui/stages/map/StageLists.h"

#include "app/assets/ResourceManager.h"
#include "core/EditorDebug.h"
#include "core/Messages.h"
#include "data/lookups/Stages.h"
#include "data/tables/TableManager.h"
#include "engine/storage/Preferences.h"
#include "game/dungeon/DungeonInfo.h"
#include "records/Player.h"
#include "ui/framework/UISound.h"
#include "ui/stages/entry/UIPanel_AskEnterStage.h"

using namespace StageRules;
using engine::Format;

OPERATIONS(UIStageList, OnToggle_DungeonType, OnBtnClose);
OPERATIONS(UIStageListEntry, OnBtnStage);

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
  const auto tab = static_cast<size_t>((dungeon_id - _first_dungeon) / kStep);
  if (tab < _toggles_dungeon_type.size()) _toggles_dungeon_type[tab]->SetOnSilently(true);
  _text_title->SetText(DungeonName(dungeon_id));
  Fill();
}

void UIStageList::OnToggle_DungeonType() {
  const auto tab = std::ranges::find_if(_toggles_dungeon_type, [](const auto& toggle) { return toggle->IsOn(); });
  const int32_t dungeon_id = _first_dungeon + kStep * static_cast<int32_t>(tab - _toggles_dungeon_type.begin());
  if (tab == _toggles_dungeon_type.end() || dungeon_id == _dungeonKey) return;
  PlayUISound(sound::UI_Npc_Btn_Touch);
  ShowDungeon(dungeon_id);
}

void UIStageList::OnBtnClose() {
  PlayButtonSound();
  Close();
}

void UIStageList::Close() {
  object().SetActive(false);
  if (const auto closed = std::exchange(_onClose, nullptr)) closed();
}

void UIStageList::Offer(int32_t stage_no) {
  const Stage* stage = FindStage(_dungeonKey, stage_no);
  UIPanel_AskEnterStage::Ask(stage, Bind(this, [this, stage](bool confirmed) {
                               OnAnswered();
                               if (!confirmed) return;
                               _onEnter ? _onEnter(stage->_dungeon_id, *stage, {}) : EditorDebug::LogError("onEnter is null");
                             }));
}

void UIStageListEntry::Show(const Stage& stage, int32_t unlockLevel) {
  _stage = &stage;
  _lastClearedStageNum = unlockLevel;
  object().SetActive(true);
  Refresh();
  ObserverSystem::Handler::RemoveListner(this);
  ObserverSystem::Handler::RegListner(this, EType::OnStageRefresh);
}

void UIStageListEntry::Refresh() {
  const std::string lock = Draw();
  _button->interactable = lock.empty();
  _gbjClose->SetActive(!lock.empty());
  _textLock->SetText(lock);
}

void UIStageListEntry::OnEvent(const ObserverSystem::Msg::Base& msg) {
  const auto& changed = msg.As<ObserverSystem::Msg::OnStageRefresh>();
  if (changed.dungeon_id == _stage->_dungeon_id && changed.stage_no == _stage->_stage_no) Refresh();
}

void UIStageListEntry::OnBtnStage() {
  PlayButtonSound();
  object().GetComponentInParent<UIStageList>()->Offer(_stage->_stage_no);
}

namespace {

// Remembers for each hero which dungeon a list has shown last.
struct LastTab {
  const char* format;

  int32_t Get() const { return Preferences().GetInt(Key()); }
  void Set(int32_t dungeon_id) const {
    Preferences().SetInt(Key(), dungeon_id);
    Preferences().Save();
  }
  std::string Key() const { return Format(format, SelectedHero().id); }
  static engine::Preferences& Preferences() { return engine::Engine::Current().Get<engine::Preferences>(); }
};

void DestroyChildren(SceneObject& parent) {
  while (SceneObject* old = parent.Child(0)) old->Destroy();
}

// ---- Doors ----

// The last stage of the dungeon before.
int32_t StageBefore(int32_t dungeon_id) { return dungeon_id == kFirstDungeon + kStep ? 16 : 20; }

// A door into a stage. Its lamps are the entries that are left today.
class UIDungeonStageItem final : public UIStageListEntry {
 public:
  FIELDS(UIStageListEntry, _lamps, _gbjExtraTicketBox, _textExtraTicket)

 private:
  std::string Draw() override {
    const Stage& stage = *_stage;
    _textName->SetText(Format("{0} - {1}", Chapter(stage._dungeon_id), DoorNumber(stage._stage_no)));
    _textLevel->SetText(Format("Level {0}", stage._cover_level));
    _textExtraTicket->SetText(Format("-{0}", stage._add_enter_cost));
    const auto* limit = EnterLimit(stage);
    for (int32_t lamp = 0; const auto& flame : _lamps) flame->SetActive(!limit || lamp++ < limit->stage_remain_limit);
    _gbjExtraTicketBox->SetActive(limit && limit->stage_remain_limit == 0);
    return stage._stage_no > _lastClearedStageNum + 1 ? LockText() : "";
  }

  std::string LockText() const {
    const bool is_first = _stage->_stage_no == 1;
    const int32_t dungeon = _stage->_dungeon_id - (is_first ? kStep : 0);
    const int32_t before = is_first ? StageBefore(_stage->_dungeon_id) : _stage->_stage_no - 1;
    if (IsBossStage(before)) return TableManager::GetString(3084 /* Defeat boss {0}-{1} */, Chapter(dungeon), before / 4);
    return TableManager::GetString(530 /* Clear {0}, stage {1} first */, DungeonName(dungeon), DoorNumber(before));
  }

  std::vector<Ref<SceneObject>> _lamps;
  Ref<SceneObject> _gbjExtraTicketBox;
  Ref<Text> _textExtraTicket;
};
REGISTER_COMPONENT(UIDungeonStageItem);

// The doors of a dungeon, in three groups that grow harder. Its bosses have a list of their own.
class UIDungeonStageList final : public UIStageList {
 public:
  FIELDS(UIStageList, _stagesParentArray, uiDungeonStageItem)

 private:
  static constexpr LastTab kLastTab{"LAST_OPENED_STAGENO_{0}"};
  int32_t LastOpened() const override { return kLastTab.Get(); }

  // Nothing is open until the dungeon before is cleared to its end.
  int32_t OpenUpTo() const {
    const int32_t level = UnlockLevel(_dungeonKey);
    return level != 0 || SelectedHero().IsStageCleared(_dungeonKey - kStep, StageBefore(_dungeonKey)) ? level : -1;
  }

  void Fill() override {
    kLastTab.Set(_dungeonKey);
    for (const auto& group : _stagesParentArray) DestroyChildren(*group);
    const size_t in_a_group = _dungeonKey == kFirstDungeon ? 4 : 5;
    for (size_t placed = 0; const Stage* stage : StagesOfDungeon(_dungeonKey)) {
      if (IsBossStage(stage->_stage_no)) continue;
      SceneObject& group = *_stagesParentArray[std::min(placed++ / in_a_group, _stagesParentArray.size() - 1)];
      Instantiate(*uiDungeonStageItem, &group).GetComponent<UIDungeonStageItem>()->Show(*stage, OpenUpTo());
    }
  }

  std::vector<Ref<SceneObject>> _stagesParentArray;
  Ref<SceneObject> uiDungeonStageItem;
};
REGISTER_COMPONENT(UIDungeonStageList);

// ---- Bosses ----

// The page of a boss: who it is, the entries that are left, and what it gives.
class UIDungeonStageBoss final : public UIStageListEntry {
 public:
  FIELDS(UIStageListEntry, _textBossStageLevel, _imgBossIcon, remainEnterBossStage, _rewardTitle, _rewardItems)

 private:
  std::string Draw() override {
    const Stage& stage = *_stage;
    const int32_t chapter = Chapter(stage._dungeon_id);
    const auto* bosses = Table_Stage_Monster_Boss::GetItem(stage._key);
    if (const auto* boss = bosses ? Table_Character_Monster::GetItem(bosses->_id[0]) : nullptr) {
      _imgBossIcon->SetSprite(ResourceManager::Instance().LoadSprite(boss->_icon));
      _textName->SetText(TableManager::GetString(boss->_name));
    }
    _textBossStageLevel->SetText(TableManager::GetString(3099 /* Boss {0}-{1} */, chapter, stage._stage_no / 4));
    _textLevel->SetText(Format("Lv. {0}", stage._cover_level));
    remainEnterBossStage->SetText(EntriesText());
    ShowReward();
    if (_lastClearedStageNum >= stage._stage_no - 1) return "";
    return TableManager::GetString(3082 /* Clear stage {0}-{1} first */, chapter, DoorNumber(stage._stage_no));
  }

  std::string EntriesText() const {
    const auto* limit = EnterLimit(*_stage);
    if (!limit) return "";
    const int32_t left = limit->stage_remain_limit, tickets = ExtraTickets(), cost = _stage->_add_enter_cost;
    if (left != 0 || tickets == 0) return TableManager::GetString(3100 /* Entries: {0} */, left);
    return TableManager::GetString(cost < tickets ? 3054 /* Extra tickets */ : 3106 /* the same in red */, tickets, cost);
  }

  void ShowReward() {
    const bool is_first = _lastClearedStageNum < _stage->_stage_no;
    const auto* condition = Table_Stage_Clear_Condition::GetItem(_stage->_key);
    _rewardItems->Clear();
    if (condition && (is_first || condition->_repeat_reward[0] != 0))
      for (const StageReward& reward : StageRewards(*condition, is_first)) _rewardItems->Add(reward.item_id, reward.count);
    _rewardTitle->object().SetActive(!_rewardItems->IsEmpty());
    _rewardTitle->SetText(TableManager::GetString(is_first ? 516 /* First reward */ : 517 /* Reward */));
  }

  Ref<Text> _textBossStageLevel, remainEnterBossStage, _rewardTitle;
  Ref<Image> _imgBossIcon;
  Ref<UIRewardCells> _rewardItems;
};
REGISTER_COMPONENT(UIDungeonStageBoss);

// The bosses of a dungeon, a page each. It opens where the hero has come farthest.
class UIDungeonStageBossList final : public UIStageList {
 public:
  void OnDungeonItemPageChanged() {
    PlayButtonSound();
    ShowDots();
  }

  FIELDS(UIStageList, _pages, _page_template, swipeCount)

 private:
  // The dungeon and the stage of the farthest clear; zeros for none.
  static std::pair<int32_t, int32_t> FarthestClear() {
    std::pair<int32_t, int32_t> farthest;
    for (const auto& clear : SelectedHero().stage_clears)
      if (clear->stage_clear_round > 0 && clear->dungeon_id >= kFirstDungeon && clear->dungeon_id <= kLastDungeon)
        farthest = std::max(farthest, {clear->dungeon_id, clear->stage_no});
    return farthest;
  }
  int32_t LastOpened() const override { return FarthestClear().first; }

  void Fill() override {
    SceneObject& row = _pages->content->object();
    DestroyChildren(row);
    for (const Stage* stage : StagesOfDungeon(_dungeonKey))
      if (IsBossStage(stage->_stage_no))
        Instantiate(*_page_template, &row).GetComponent<UIDungeonStageBoss>()->Show(*stage, UnlockLevel(_dungeonKey));
    _pages->content->LayoutNow();
    const auto [dungeon, stage_no] = FarthestClear();
    _pages->GoToSilently(dungeon == _dungeonKey ? (stage_no + 1) / 4 - 1 : dungeon < _dungeonKey ? 0 : _pages->PageCount());
    ShowDots();
  }

  void ShowDots() {
    for (int32_t page = 0; const auto& dot : swipeCount) {
      dot->SetActive(page < _pages->PageCount());
      dot->Child(0)->SetActive(page++ == _pages->Page());
    }
  }

  Ref<PageView> _pages;
  Ref<SceneObject> _page_template;
  std::vector<Ref<SceneObject>> swipeCount;
};
REGISTER_COMPONENT(UIDungeonStageBossList);
OPERATIONS(UIDungeonStageBossList, OnDungeonItemPageChanged);

// ---- Fields ----

// A stage of a field, which some stage of a dungeon opens.
class UIDungeonStage_Field final : public UIStageListEntry {
 public:
  FIELDS(UIStageListEntry, _icon)

 private:
  std::string Draw() override {
    const Stage& stage = *_stage;
    _textName->SetText(
        TableManager::GetString(531 /* {0}. {1} */, stage._stage_no, TableManager::GetString(stage._stage_name)));
    _textLevel->SetText(Format("{0}LEVEL {1}</color>", LevelColorTag(stage._cover_level), stage._cover_level));
    _icon->SetSprite(ResourceManager::Instance().LoadSprite(stage._Icon));
    if (_lastClearedStageNum >= stage._open_condition_stage_no) return "";
    return TableManager::GetString(530 /* Clear {0}, stage {1} first */, DungeonName(stage._open_condition_dungeon_id),
                                   DoorNumber(stage._open_condition_stage_no));
  }

  Ref<Image> _icon;
};
REGISTER_COMPONENT(UIDungeonStage_Field);

// The stages of a field.
class UIDungeonStageList_Field final : public UIStageList {
 public:
  FIELDS(UIStageList, _stages)

 private:
  static constexpr LastTab kLastTab{"LAST_OPENED_STAGENO_FIELD_{0}"};
  int32_t LastOpened() const override { return kLastTab.Get(); }
  void OnAnswered() override { DungeonInfo::Instance().InitFieldRound(DungeonInfo::FieldRoundMax); }

  void Fill() override {
    kLastTab.Set(_dungeonKey);
    for (int32_t no = 1; const auto& view : _stages) {
      const Stage* stage = FindStage(_dungeonKey, no++);
      stage ? view->Show(*stage, GetClearedLastStageNo(stage->_open_condition_dungeon_id)) : view->object().SetActive(false);
    }
  }

  std::vector<Ref<UIDungeonStage_Field>> _stages;
};
REGISTER_COMPONENT(UIDungeonStageList_Field);

}  // namespace
