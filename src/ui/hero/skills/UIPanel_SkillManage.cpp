/*
 * Switches a window between a page of skills and a page of perks. Show decides from the hero's
 * level whether the tabs can be used, then opens the remembered page or falls back to the skills.
 * ShowTab does the switching for both Show and the tab buttons, hiding one page as it shows the
 * other.
 */
#include "ui/hero/skills/UIPanel_SkillManage.h"

#include "ui/framework/Screens.h"
#include "ui/hero/HeroScreens.h"

using namespace HeroScreens;

REGISTER_COMPONENT(UIPanel_SkillManage);
OPERATIONS(UIPanel_SkillManage, OnBtnClose, OnTabBtn_Skill, OnTabBtn_Perk, OnBtn_PerkLock);

void UIPanel_SkillManage::Show() {
  UIPanel_Base::Show();
  const bool has_perks = PlayedLevel() >= kPerkLevel;
  for (const auto& tab : _tabBtns) tab->interactable = has_perks;
  _gbjPerkLock->SetActive(!has_perks);
  ShowTab(has_perks && _tabType == ETabType::Perk ? ETabType::Perk : ETabType::Skill);
  if (_tabType == ETabType::Skill) _tabBtns[0]->SetOnSilently(true);
  // Each showing allows the back button again, so a tutorial that forbids it has to do so after
  // Show.
  _isBackButton = true;
}

Task<bool> UIPanel_SkillManage::HideByBackButton() {
  if (_isBackButton) Hide();
  co_return _isBackButton;
}

void UIPanel_SkillManage::OnBtnClose(bool isSound) {
  if (isSound) PlayButtonSound();
  Hide();
}

void UIPanel_SkillManage::OnTabBtn(ETabType type) {
  if (type == _tabType || type == ETabType::None) return;
  PlayButtonSound();
  // A toggle that has just gone off must not turn the page.
  if (_tabBtns[type == ETabType::Perk ? 1 : 0]->IsOn()) ShowTab(type);
}

void UIPanel_SkillManage::ShowTab(ETabType type) {
  _tabType = type;
  type == ETabType::Skill ? _skills->Show() : _skills->Hide();
  type == ETabType::Perk ? _perk->Show() : _perk->Hide();
}

void UIPanel_SkillManage::OnBtn_PerkLock() {
  PlayButtonSound();
  TellInBox(978 /* Perks open at level 10 */);
}

void UIPanel_SkillManage::LockScroll(bool isLock) {
  _skills->LockScroll(isLock);
  _perk->LockScroll(isLock);
}
