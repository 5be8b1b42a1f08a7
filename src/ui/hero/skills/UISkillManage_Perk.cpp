/*
 * Lists the perk trees with the points in each, and opens the detail popup for the one tapped. The
 * tab listens for changed and cleared perks while it is shown, and each such event repaints the
 * total and the rows. Rows are made on demand by index, and each reads its points from the hero's
 * perk manager when it is painted.
 */
#include "ui/hero/skills/UISkillManage_Perk.h"

#include "data/lookups/Buffs.h"
#include "game/combat/skills/PerkManager.h"
#include "game/hero/Player.h"
#include "ui/hero/HeroScreens.h"
#include "ui/hero/skills/UIPanel_SkillManage_Perk_Detail.h"

using namespace HeroScreens;

REGISTER_COMPONENT(UISkillManage_PerkGroupSlot);
OPERATIONS(UISkillManage_PerkGroupSlot, OnBtnDetail);
REGISTER_COMPONENT(UISkillManage_Perk);

// The manager belongs to the player, so look it up each time instead of keeping the pointer.
PerkManager* PlayedPerks() { return Player::Instance() ? Player::Instance()->_perkmanager.get() : nullptr; }

std::string RemainingPerkPointsText() {
  return TableManager::GetString(979 /* Perk points: {0} */, PlayedPerks() ? PlayedPerks()->pRemainPoint() : 0);
}

// ---- A tree ----

void UISkillManage_PerkGroupSlot::Init(const Table_Perk_Group::Values* group) {
  _perkGroupInfo = group;
  Refresh();
}

void UISkillManage_PerkGroupSlot::Refresh() {
  constexpr int32_t kPointsOfTree = 10;
  SetIcon(*_icon, _perkGroupInfo->_icon);
  _name->SetText(TableManager::GetString(_perkGroupInfo->_name));
  _desc->SetText(TableManager::GetString(_perkGroupInfo->_description));
  const int32_t points = PlayedPerks() ? PlayedPerks()->GetAllPoint(_perkGroupInfo->_key) : 0;
  // Ten points read as mastered, 1 to 9 show the count, and 0 reads as not yet begun, which is
  // also the result without a hero.
  const int32_t text = points == kPointsOfTree ? 990 /* Mastered */
                       : points >= 1           ? 991 /* {0} / 10 */
                                               : 992 /* Not yet */;
  _perkPoint->SetText(TableManager::GetString(text, points));
}

void UISkillManage_PerkGroupSlot::OnBtnDetail() {
  // The group is copied into the callback, which therefore does not depend on this row still
  // showing the same tree.
  OpenPanel<UIPanel_SkillManage_Perk_Detail>(EUIPanelType::Panel_SkillManage_Perk_Detail,
                                             [group = _perkGroupInfo](auto& detail) { detail.Init(group, true); });
}

// ---- The tab ----

void UISkillManage_Perk::Show() {
  object().SetActive(true);
  ObserverSystem::Handler::RegListner(this, EType::OnChangedPerkSlot);
  ObserverSystem::Handler::RegListner(this, EType::OnClearedPerkSlot);
  // Undoes a scroll lock left from an earlier opening.
  LockScroll(false);
  Refresh();
}

void UISkillManage_Perk::Hide() {
  ObserverSystem::Handler::RemoveListner(this);
  object().SetActive(false);
}

void UISkillManage_Perk::OnBtnClose() {
  PlayButtonSound();
  Hide();
}

void UISkillManage_Perk::Refresh() {
  _remainPoint->SetText(RemainingPerkPointsText());
  // The trees are gathered only once, on the first call; later calls just repaint the rows.
  if (_listView->IsInitialized()) return _listView->Refresh();
  _perkGroups = PerkTrees();
  // The two extra rows are blank spacers at the top and bottom. With 4 trees there are 6 rows: 0
  // and 5 are blank, and rows 1 to 4 show trees 0 to 3.
  _listView->Init(static_cast<int32_t>(_perkGroups.size()) + 2, Bind(this, &UISkillManage_Perk::OnGetItemByIndex));
}

SceneObject* UISkillManage_Perk::OnGetItemByIndex(ListView& list, int32_t index) {
  if (index == 0) return list.NewRow("Empty2");
  if (index > std::ssize(_perkGroups)) return list.NewRow("Empty");
  SceneObject* entry = list.NewRow("UISkillManage_PerkGroupSlot");
  entry->GetComponent<UISkillManage_PerkGroupSlot>()->Init(_perkGroups[index - 1]);
  return entry;
}
