/*
 * Shows the hero's skills as single entries, as a list and as a grid. A view gathers the learned
 * skills and those it was given as unlearned, lets Choose pick from them, and builds rows from the
 * result on the list's demand. A change of the learned skills makes the view gather again, while a
 * change of the quick buttons makes the entries redraw themselves. Tapping an entry opens the
 * detail window for its slot.
 */
#include "ui/hero/skills/SkillViews.h"

#include "data/PlayedHero.h"
#include "game/combat/skills/SkillManager.h"
#include "game/hero/Player.h"
#include "records/Player.h"
#include "ui/hero/HeroScreens.h"
#include "ui/hero/skills/UIPanel_SkillManage_Skill_Detail.h"

using namespace HeroScreens;

REGISTER_COMPONENT(UISkillManage_SkillSlot);
OPERATIONS(UISkillManage_SkillSlot, OnBtnDetail);
REGISTER_COMPONENT(UISkillManager_SkillSlotGrid);
OPERATIONS(UISkillManager_SkillSlotGrid, OnBtnDetail);
REGISTER_COMPONENT(UISkillManager_GridItems);
REGISTER_COMPONENT(UISkillManager_ListView);
REGISTER_COMPONENT(UISkillManager_GridView);

SkillManager* PlayedSkills() { return Player::Instance() ? Player::Instance()->_skillmanager.get() : nullptr; }
SkillSlots LearnedSkills() { return PlayedSkills() ? PlayedSkills()->pSlots() : SkillSlots(); }

const Table_Skill_Base::Values* RowOfSkill(const SkillSlotPointer& slot) {
  return slot && slot->_skillInfo ? slot->_skillInfo->_baseInfo : nullptr;
}

void ShowSkillFace(const Table_Skill_Base::Values& skill, Image& icon, Text& name) {
  const bool is_learned = skill._level != 0;
  SetIcon(icon, skill._icon);
  icon.effects.grey = is_learned ? 0 : 1;
  const std::string& title = TableManager::GetString(skill._name);
  // The name in the table speaks of level 1 even in a row of level 0, so "Slash (Lv.1)" is shown
  // as "Slash (Lv.0)" until it is learned.
  name.SetText(is_learned ? title : engine::ReplaceAll(title, "(Lv.1)", "(Lv.0)"));
}

// ---- One skill ----

void UISkillEntry::Init(SkillSlotPointer slot) {
  _slot = std::move(slot);
  Refresh();
}

void UISkillEntry::Refresh() {
  const auto* skill = RowOfSkill(_slot);
  // An entry without a skill row keeps the look it had.
  if (!skill) return;
  ShowSkillFace(*skill, *_icon, *_name);
  _equip->SetActive(PlayedSkills() && PlayedSkills()->GetQuick(_slot));
}

void UISkillEntry::OpenDetail() {
  // The window gets its own shared pointer, so it keeps its skill even if the list gives this
  // entry another slot.
  OpenPanel<UIPanel_SkillManage_Skill_Detail>(EUIPanelType::Panel_SkillManage_Skill_Detail,
                                              [slot = _slot](auto& detail) { detail.Init(slot); });
}

static std::string ShortDescription(const SkillInfo& skill) {
  // Any type other than Active is looked up as a passive; a skill that lacks the matching info
  // gets an empty text.
  if (skill._baseInfo->_skillType == ESkillType::Active)
    return skill._activeInfo ? TableManager::GetString(skill._activeInfo->_desc_short) : "";
  return skill._passiveInfo ? TableManager::GetPassiveDescShort(skill._passiveInfo->_key) : "";
}

void UISkillManage_SkillSlot::Refresh() {
  const auto* skill = RowOfSkill(_slot);
  if (!skill) return;
  UISkillEntry::Refresh();
  _desc_short->SetText(ShortDescription(*_slot->_skillInfo));
  NeedSkillBookText->SetActive(skill->_level == 0);
  // The lock depends on the hero's level alone, the book notice on the skill's: a level 15 hero
  // sees both on an unlearned skill that requires 20.
  _lock->SetActive(PlayedLevel() < skill->_require_level);
  lockText->SetText(engine::Format("Lv {0}", skill->_require_level));
}

void UISkillManage_SkillSlot::OnBtnDetail() {
  PlayButtonSound();
  if (_slot) OpenDetail();
}

void UISkillManager_SkillSlotGrid::OnBtnDetail() {
  const auto* skill = RowOfSkill(_slot);
  if (skill) skill->_level != 0 ? OpenDetail() : Tell(3104 /* You haven't learned this skill yet */);
}

void UISkillManager_GridItems::AllHide() {
  for (const auto& cell : _items) ShowPart(cell, false);
}

void UISkillManager_GridItems::Show(size_t index, SkillSlotPointer slot) {
  if (index >= _items.size()) return;
  ShowPart(_items[index], true);
  _items[index]->Init(std::move(slot));
}

// ---- All of them ----

void UISkillView::Show() {
  object().SetActive(true);
  ObserverSystem::Handler::RegListner(this, EType::OnChangedSkillSlot);
  _listView->Init(Gather(), Bind(this, &UISkillView::OnGetItemByIndex));
}

void UISkillView::Hide() {
  object().SetActive(false);
  ObserverSystem::Handler::RemoveListner(this);
}

SceneObject* UISkillView::OnGetItemByIndex(ListView& list, int32_t index) {
  // The list has CountRows() + 2 entries, the first and the last being spacers, so MakeRow counts
  // its rows from 0.
  return index == 0 || index > CountRows() ? list.NewRow("Empty") : MakeRow(list, index - 1);
}

int32_t UISkillView::Gather() {
  // This is a copy, so adding the unlearned skills leaves the hero's own slots as they are.
  SkillSlots all = LearnedSkills();
  all.insert(all.end(), _playerSkillBaseList.begin(), _playerSkillBaseList.end());
  // Has to be set before CountRows, which measures it.
  _shown = Choose(std::move(all));
  return CountRows() + 2;
}

engine::Vec3 UISkillView::GetSlotPosition(int32_t skillKey) const {
  // Looks only at entries that are under the list's content at this moment, so a skill that has no
  // entry there gives zero.
  for (const UISkillEntry* entry : _listView->content->object().GetComponentsInChildren<UISkillEntry>()) {
    const auto* skill = RowOfSkill(entry->pSlot());
    if (skill && skill->_key == skillKey) return entry->object().Position();
  }
  return {};
}

// The groups of a class's skills: each is the key of a first level without its last digit.
static std::span<const int32_t> SkillGroupsOf(EClass hero_class) {
  static constexpr int32_t kKnight[] = {2110, 2120, 2130, 2140, 2150, 100, 102, 110, 106, 104};
  static constexpr int32_t kWizard[] = {2210, 2220, 2230, 2240, 2250, 200, 203, 204, 207, 202};
  if (hero_class == EClass::Knight) return kKnight;
  if (hero_class == EClass::Wizard) return kWizard;
  // Any other class has no fixed order, and its skills are listed as they come.
  return {};
}

// Takes one slot for each group, first the fixed groups of the class, then whatever remains. As
// the learned skills come first in the input, a learned slot wins over an unlearned one of its
// group.
SkillSlots UISkillManager_ListView::Choose(SkillSlots all) const {
  SkillSlots listed;
  const auto list_group = [&](int32_t group) {
    const auto is_of_group = [group](const auto& slot) {
      // A base of 21101 belongs to group 2110.
      return RowOfSkill(slot) && RowOfSkill(slot)->_base / 10 == group;
    };
    const auto found = std::ranges::find_if(all, is_of_group);
    if (found == all.end()) return false;
    listed.push_back(*found);
    // Erasing makes found invalid, so the slot is copied out first. It also shortens the list at
    // each success, which is what ends the loop over the remaining groups.
    std::erase_if(all, is_of_group);
    return true;
  };
  for (const int32_t group : SkillGroupsOf(static_cast<EClass>(TheHero().player_class)))
    if (!list_group(group)) EditorDebug::LogError(engine::Format("The hero has no skill of group {0}", group));
  // Slots without a row belong to no group; left in, they would give the loop below a null row to
  // read from.
  std::erase_if(all, [](const auto& slot) { return !RowOfSkill(slot); });
  while (!all.empty()) list_group(RowOfSkill(all.front())->_base / 10);
  return listed;
}

SceneObject* UISkillManager_ListView::MakeRow(ListView& list, int32_t row) {
  SceneObject* entry = list.NewRow("UISkillManage_SkillSlot");
  entry->GetComponent<UISkillManage_SkillSlot>()->Init(_shown.at(row));
  return entry;
}

// There is always room for one more skill.
int32_t UISkillManager_GridView::CountRows() const { return static_cast<int32_t>(_shown.size()) / _gridCellCount + 1; }

SceneObject* UISkillManager_GridView::MakeRow(ListView& list, int32_t row) {
  SceneObject* made = list.NewRow("UISkinGridItems");
  auto& cells = *made->GetComponent<UISkillManager_GridItems>();
  cells.AllHide();
  // With 8 skills and 4 cells, CountRows gives 3 rows; row 2 begins at place 8, past the end, and
  // stays blank.
  const int32_t first = row * _gridCellCount;
  for (int32_t cell = 0; cell < _gridCellCount && first + cell < std::ssize(_shown); ++cell)
    cells.Show(cell, _shown[first + cell]);
  return made;
}
