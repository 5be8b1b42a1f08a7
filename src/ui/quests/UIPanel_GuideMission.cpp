/*
 * Shows the chain of guide missions and claims its rewards. Missions are done in order of their
 * keys, so `clear_mission` alone tells cleared, current and locked ones apart; `section` and
 * `get_section` do the same for the chests. Show draws what is known, asks the server and draws
 * again. A claim goes out from a row or a chest, and its answer comes back through AfterClaim into
 * the panel's Refresh. OnCreated has to run before Show, as it finds the maxima by which tabs,
 * chests and bar are laid out.
 */
#include "ui/quests/UIPanel_GuideMission.h"

#include "core/Messages.h"
#include "data/PlayedHero.h"
#include "data/lookups/ItemCount.h"
#include "data/lookups/Production.h"
#include "data/tables/TableManager.h"
#include "game/commands/Command.h"
#include "game/commands/account/GrowthCommands.h"
#include "game/items/inventory/Inventory.h"
#include "records/Quest.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UISound.h"
#include "ui/hud/UIPanel_HUD.h"
#include "ui/items/cells/UIBaseItemSlot.h"
#include "ui/tutorial/UIPanel_SmartTutorial.h"

namespace {

// All 0 for a hero that the server has sent none for.
const DBGame_tb_player_guide_mission& ChainOfHero() {
  // One shared record of zeros lets callers compare numbers without asking whether the hero has a
  // record: `clear_mission` 0 makes mission 1 the current one.
  static const DBGame_tb_player_guide_mission kNotBegun;
  const auto& chain = TheHero().guide_mission;
  return chain ? *chain : kNotBegun;
}

template <class Row>
std::array<ItemCount, 3> RewardsOf(const Row& row) {
  // Missions and sections name their reward columns alike, so one template serves both. An item id
  // of 0 marks an empty place.
  return {{{row._reward1, row._reward1_count}, {row._reward2, row._reward2_count}, {row._reward3, row._reward3_count}}};
}

void TellOfMission(int32_t text) { Tell(text); }

// What both kinds of claim do with the server's answer.
std::function<void(int32_t)> AfterClaim(const Component& claimant, bool reorder) {
  // Found when the claim is made. The answer then works on the panel and doesn't need the row that
  // claimed, which Refresh may replace.
  auto* panel = claimant.object().GetComponentInParent<UIPanel_GuideMission>();
  return Bind(panel, [panel, reorder](int32_t result) {
    TellOfMission(result == 1 ? 189 /* A letter has arrived. */ : 420 /* That didn't work */);
    // Runs after a failure too, as it gives back the button that the claim had hidden or disabled.
    // A mission's claim rebuilds the list, whose order depends on `clear_mission`; a chest's claim
    // redraws only the bar and the chests.
    panel->Refresh(reorder);
  });
}

Task<> GuideToStage(Ref<UIManager> panels, int32_t stage_key, bool is_pvp) {
  const auto guide = co_await panels->GetPanel<UIPanel_SmartTutorial>(EUIPanelType::Panel_SmartTutorial);
  if (guide) guide->GuideStage(Table_Stage_Stage::GetItem(stage_key), is_pvp);
}

// A mission in the list. Only the current one can be claimed or gone to.
class UIGuideMissionItem final : public Component {
 public:
  void Init(const GuideMission& mission) {
    // Keeps a pointer to the table row, which therefore has to outlive this cell. It must be set
    // before Refresh, which reads it.
    guideMissionItem = &mission;
    for (size_t i = 0; const ItemCount reward : RewardsOf(mission)) {
      // The index moves on for empty rewards too, so a reward keeps the slot of its column. The
      // cell needs three slots.
      UIBaseItemSlot& slot = *_rewards[i++];
      slot.object().SetActive(reward.item_id != 0);
      if (reward.item_id != 0) slot.SetItem(reward.item_id, reward.count);
    }
    Refresh();
  }

  void Refresh() {
    const GuideMissionGoal goal = GoalOf(*guideMissionItem, TheHero(), GuideMissionView::List);
    // Kept unclamped, as the buttons and the click go by it. At 1.5 the bar stops at 1, the text
    // reads 100% and the mission can be claimed.
    processingValue = goal.progress;
    _text_title->SetText(engine::Format("[{0} {1}] ", TableManager::GetString(3315 /* Mission */), pMissionKey()) +
                         goal.text);
    _text_progress->SetText(goal.progress_text);
    _slider->fill = std::clamp(processingValue, 0.0f, 1.0f);
    _text_percent->SetText(engine::Format("{0:0}%", _slider->fill * 100));

    // With `clear_mission` 4, missions 1 to 4 are cleared, 5 is current and 6 is locked. This
    // needs keys without gaps.
    const bool is_current = pMissionKey() == ChainOfHero().clear_mission + 1;
    _dim->SetActive(IsCleared());
    _btn_claim->SetActive(is_current && processingValue >= 1);
    _btn_go->SetActive(is_current && processingValue < 1);
    // Cleared missions carry the lock button too; its label and the notice on a tap tell them from
    // those still to come.
    _btn_lock->SetActive(!is_current);
    _btn_lock->GetComponentInChildren<Text>(true)->SetText(
        TableManager::GetString(IsCleared() ? 3324 /* Done */ : 3320 /* Locked */));
  }

  void OnClick_Button() {
    PlayButtonSound();
    // Goes by the progress of the last Refresh, the same that chose between the claim and go
    // buttons.
    if (processingValue >= 1) {
      _btn_claim->SetActive(false);  // until the answer redraws it
      return WebClientController::GetGuideMissionReward(pMissionKey(), AfterClaim(*this, true));
    }
    UIPanel_GuideMission::GoToPlaceOf(*guideMissionItem);
    object().GetComponentInParent<UIPanel_GuideMission>()->Hide();
  }

  void OnClick_LockButton() {
    PlayButtonSound();
    TellOfMission(IsCleared() ? 3326 /* You've done that one already. */ : 3327 /* One after the other, please. */);
  }

  int32_t pMissionKey() const { return guideMissionItem->_key; }

  FIELDS(Component, _text_title, _text_progress, _slider, _text_percent, _dim, _btn_claim, _btn_go, _btn_lock, _rewards)

 private:
  bool IsCleared() const { return pMissionKey() <= ChainOfHero().clear_mission; }

  Ref<Text> _text_title, _text_progress, _text_percent;
  Ref<Image> _slider;
  Ref<SceneObject> _dim, _btn_claim, _btn_go, _btn_lock;
  std::vector<Ref<UIBaseItemSlot>> _rewards;
  const GuideMission* guideMissionItem = nullptr;
  float processingValue = 0;
};
REGISTER_COMPONENT(UIGuideMissionItem);
OPERATIONS(UIGuideMissionItem, OnClick_Button, OnClick_LockButton);

}  // namespace

// The chest at the end of a section. Until it can be opened, a tap tells what is in it.
class UIGuideMissionButton final : public Component {
 public:
  // Stores the number without drawing; the panel's Refresh draws the chest afterwards.
  void Init(int32_t section) { sectionItem = section; }

  void Refresh() {
    const bool is_taken = ChainOfHero().get_section >= sectionItem;
    _closed->object().SetActive(!is_taken);
    _closed->effects.grey = ChainOfHero().section < sectionItem ? 1 : 0;
    _opened->SetActive(is_taken);
    _badge->SetActive(IsClaimable());
    // Undoes the lock that OnClick_SectionReward sets while a claim is under way.
    GetComponent<Button>()->interactable = true;
  }

  void OnClick_SectionReward() {
    if (IsClaimable()) {
      GetComponent<Button>()->interactable = false;  // until the answer redraws it
      return WebClientController::GetGuideMissionSectionReward(sectionItem, AfterClaim(*this, false));
    }
    if (ChainOfHero().get_section >= sectionItem) return TellInBox(248014 /* You have opened this chest already */);
    const auto* section = Table_Guide_Mission_Section::GetItem(sectionItem);
    if (!section) return;
    std::string text = TableManager::GetString(3325 /* Finish part {0} to receive: */, sectionItem) + "\n";
    for (const ItemCount reward : RewardsOf(*section)) {
      // Ends at the first empty place, so the rewards of a section have to fill its columns from
      // the first on.
      if (reward.item_id == 0) break;
      text += engine::Format("{0} x {1}\n", TableManager::GetItemName(reward.item_id), reward.count);
    }
    TellInBox(text);
  }

  FIELDS(Component, _closed, _opened, _badge)

 private:
  bool IsClaimable() const {
    // Chests open one after another. With `section` 3 and `get_section` 1, chest 2 can be claimed,
    // while chest 3 waits until 2 is taken.
    return ChainOfHero().section >= sectionItem && ChainOfHero().get_section == sectionItem - 1;
  }

  Ref<Image> _closed;
  Ref<SceneObject> _opened, _badge;
  int32_t sectionItem = 0;
};
REGISTER_COMPONENT(UIGuideMissionButton);
OPERATIONS(UIGuideMissionButton, OnClick_SectionReward);

REGISTER_COMPONENT(UIPanel_GuideMission);
OPERATIONS(UIPanel_GuideMission, OnBtnClose, OnBtnSection);

void UIPanel_GuideMission::GoToPlaceOf(const GuideMission& mission) {
  UIManager& panels = *UIManager::Instance();
  // Missions tied to a stage go through the guide, whose panel is awaited; Detach lets that go on
  // after this method has returned. A type without a case leads nowhere.
  switch (TypeOf(mission)) {
    case GuideMissionType::Field:
    case GuideMissionType::Dungeon:
    case GuideMissionType::Boss:
    case GuideMissionType::Raid:
    case GuideMissionType::Mine:
    case GuideMissionType::Duel:
      return Detach(
          GuideToStage(&panels, StageOfMission(mission, TheHero()), TypeOf(mission) == GuideMissionType::Duel));
    case GuideMissionType::Reinforce:
    case GuideMissionType::GradeUp:
    case GuideMissionType::Produce: return void(panels.ShowPanel(EUIPanelType::Panel_Smith));
    case GuideMissionType::Perk: return void(panels.ShowPanel(EUIPanelType::Panel_SkillManage));
    case GuideMissionType::Upgrade: return UIPanel_HUD::ShowHeroInformation();
    case GuideMissionType::LearnSkill: return void(panels.ShowPanel(EUIPanelType::Panel_Witchcraft));
    default: return;
  }
}

bool UIPanel_GuideMission::CheckAvailableProduct(const Table_Item_Production::Values& recipe) {
  return MostProductions(recipe, [](int32_t item) { return Inventory::Instance().GetItemCountInInventory(item); }) > 0;
}

void UIPanel_GuideMission::OnCreated() {
  UIPanel_Base::OnCreated();
  for (const GuideMission* mission : Table_Guide_Mission_Main::_list) {
    // Each row overwrites the one before, so the final row gives both maxima. The table has to
    // list keys and sections in rising order.
    maxMission = mission->_key;
    maxSection = mission->_section;
  }
}

void UIPanel_GuideMission::AddSection(int32_t section) {
  SceneObject& chest = Instantiate(*_chest, _chest->Parent());
  chest.SetActive(true);
  // Puts the chest where the bar ends once the section's last mission is cleared: mission 10 of 40
  // gives 0.25, the same fraction that Refresh fills.
  RectTransform::Of(chest)->SetAnchor(
      {static_cast<float>(LastMissionOfSection(section)) / static_cast<float>(maxMission), 0.5f});
  _chests.emplace_back(chest.GetComponent<UIGuideMissionButton>())->Init(section);

  SceneObject& tab = Instantiate(*_tab, _tab->Parent());
  tab.SetActive(true);
  for (Text* label : tab.GetComponentsInChildren<Text>(true))
    label->SetText(TableManager::GetString(3323 /* # */) + std::to_string(section));
  // The toggle's new state is ignored: if a tap switches the selected tab off, its section is
  // selected again and SelectSectionRefresh turns the tab back on.
  _tabs.emplace_back(tab.GetComponent<Toggle>())->changed.Add(Bind(this, [this, section](bool) {
    OnBtnSection(section);
  }));
}

// Tabs and chests are made at the first showing; later ones find enough tabs and add none.
void UIPanel_GuideMission::Show() {
  UIPanel_Base::Show();
  while (std::ssize(_tabs) < maxSection) AddSection(static_cast<int32_t>(_tabs.size()) + 1);
  SelectCurrentSection();
  // The answer selects the section anew, because the hero's record may have moved on since the
  // first drawing.
  WebClientController::GetGuideMission(Bind(this, [this](int32_t) { SelectCurrentSection(); }));
}

void UIPanel_GuideMission::SelectCurrentSection() {
  const GuideMission* current = CurrentGuideMission(TheHero());
  // When the last section is finished, or there is no current mission, the first section is shown.
  OnBtnSection(current && ChainOfHero().section < maxSection ? current->_section : 1);
}

void UIPanel_GuideMission::OnBtnSection(int32_t section) {
  selectedSection = section;
  SelectSectionRefresh();
}

void UIPanel_GuideMission::SelectSectionRefresh() {
  // Silently, because a reported change would lead back into OnBtnSection.
  for (int32_t section = 1; const auto& tab : _tabs) tab->SetOnSilently(section++ == selectedSection);
  Refresh(true);
}

void UIPanel_GuideMission::Refresh(bool reorder) {
  const int32_t clearMission = ChainOfHero().clear_mission;
  // The lower limit of 1 keeps an empty table from dividing by 0. With 15 of 40 cleared, the fill
  // is 0.375 and the text 37.5 %.
  _slider_progress->fill = static_cast<float>(clearMission) / static_cast<float>(std::max(maxMission, 1));
  _text_progress->SetText(engine::Format("{0:0.#} %", _slider_progress->fill * 100));
  for (const auto& chest : _chests) chest->Refresh();
  if (!reorder) return;

  _missions.clear();
  for (const GuideMission* mission : Table_Guide_Mission_Main::_list)
    if (mission->_section == selectedSection) _missions.push_back(mission);
  // Moves cleared missions behind the others and keeps the table's order within both groups: with
  // 12 cleared, 11 to 15 become 13, 14, 15, 11, 12.
  std::ranges::stable_partition(_missions, [&](const GuideMission* mission) { return mission->_key > clearMission; });
  // Rows are made by index into `_missions`, so a change to that vector needs another Init of the
  // list.
  _list->Init(static_cast<int32_t>(_missions.size()), [this](ListView& list, int32_t index) {
    SceneObject* row = list.NewRow();
    row->GetComponent<UIGuideMissionItem>()->Init(*_missions[static_cast<size_t>(index)]);
    return row;
  });
}

void UIPanel_GuideMission::OnBtnClose(bool with_sound) {
  using ObserverSystem::Msg::OnHUDNotice;
  if (with_sound) PlayButtonSound();
  // The notice stays on while the two counters differ, that is, while a finished section still has
  // a chest to open.
  ObserverSystem::Handler::Broadcast(
      OnHUDNotice(OnHUDNotice::GuideMission, ChainOfHero().section != ChainOfHero().get_section));
  Hide();
}

Task<bool> UIPanel_GuideMission::HideByBackButton() {
  // Takes the same way out as the button, so that the HUD gets its notice here too.
  OnBtnClose(false);
  co_return true;
}
