/*
 * Describes one skill with the hero's current reductions worked in, and lets the player put it on
 * a skill button or take another off. Show has to run before Init: it registers the listener and
 * resets the tutorial settings, and Init then stores the slot and fills the sheet. `_slot_set` is
 * the skill the popup was opened for, while `_slot_reset` is the one on a tapped button, shown in
 * the smaller window. The focus lights are also the mode: tapping a lit button equips, tapping an
 * unlit one opens that window.
 */
#include "ui/hero/skills/UIPanel_SkillManage_Skill_Detail.h"

#include "app/scenes/Scenes.h"
#include "data/lookups/Skills.h"
#include "game/combat/HeroStatus.h"
#include "game/combat/skills/SkillManager.h"
#include "ui/framework/Screens.h"
#include "ui/hero/HeroScreens.h"
#include "ui/stages/finder/UIPanel_ItemDropStage.h"

using namespace HeroScreens;

REGISTER_COMPONENT(UISkillSheet);
REGISTER_COMPONENT(UIPanel_SkillManage_Skill_Detail);
OPERATIONS(UIPanel_SkillManage_Skill_Detail, OnBtnClose, OnBtnEquip, OnBtnDisable, OnBtnDropStage, OnBtnUnEquip,
           OnBtn_CloseSkillResetWindow);

// ---- The sheet ----

namespace {

constexpr int32_t kNotLearnedText = 3104;

std::string RangeLine(ERangeType range) {
  switch (range) {
    case ERangeType::Close: return TableManager::GetString(983 /* Close range */);
    case ERangeType::Range: return TableManager::GetString(984 /* Wide range */);
    case ERangeType::Projectile: return TableManager::GetString(985 /* Projectile */);
    default: return "";
  }
}

// The saving is the reduced cost minus the full one, so it is negative. The reduced cost is
// rounded down: a need of 30 with a reduction of 0.25 gives 22.5, then 22, and the line reads 30
// with (-8) in green. When nothing is saved the bracket is left out.
std::string ManaLine(int32_t need, float reduction) {
  const int32_t saved = FloorToInt((1 - reduction) * static_cast<float>(need)) - need;
  return engine::Format(saved == 0 ? "{2}: {0}" : "{2}: {0} <color=#30bc1d>({1})</color>", need, saved,
                        TableManager::GetString(986 /* Mana */));
}

// Works like the mana line but without rounding to whole numbers: 8 seconds with a reduction of
// 0.25 show as 8.0 with (-2.0) beside it.
std::string CoolTimeLine(float seconds, float reduction) {
  return engine::Format(reduction == 0 ? "{2}: {0:F1}" : "{2}: {0:F1} <color=#30bc1d>({1:F1})</color>", seconds,
                        seconds * (1 - reduction) - seconds, TableManager::GetString(987 /* Cooldown */));
}

// The table texts hold placeholders, which are filled with values worked out for this hero. A text
// without one of them passes through unchanged, so all three are tried on every skill.
std::string Description(const Table_Skill_Active::Values& skill, const HeroStatus& hero) {
  int32_t min = 0, max = 0;
  SkillInfo::CalculateDamage(&hero, &skill, min, max);
  std::string text = TableManager::GetSkillDesc_1(skill._key) + TableManager::GetSkillDesc_2(skill._key);
  text = engine::ReplaceAll(text, "#TOTAL", engine::Format("{0}-{1}", min, max));
  text = engine::ReplaceAll(text, "#SHIELD", std::to_string(SkillInfo::CalculateShield(&hero, &skill)));
  return engine::ReplaceAll(text, "#REFLEX", std::to_string(SkillInfo::CalculateReflex(&hero, &skill)));
}

// What another book makes of a skill that the hero has learned; empty at its highest level.
std::string NextLevel(const Table_Skill_Base::Values& skill, const HeroStatus& hero) {
  // Levels of one skill lie on consecutive keys, so the next level is looked up at key + 1. After
  // the highest level that key may belong to another skill, which the comparison of `_base`
  // catches. A skill at level 0 has no next level to show.
  const auto* next = skill._level > 0 ? Table_Skill_Base::GetItem(skill._key + 1) : nullptr;
  if (!next || next->_base != skill._base) return {};
  const auto* active = Table_Skill_Active::GetItem(next->_key);
  const std::string effect = active ? Description(*active, hero) : TableManager::GetPassiveDesc(next->_key);
  return "\n" + TableManager::GetString(242950 /* Lv.{0}, from another book: {1} */, next->_level, effect);
}

// Tells whether it is the first level of a skill that heroes are born with, whose book need not be looked for.
bool IsInborn(const SkillInfo& skill) {
  const auto is_of = [&](EClass hero_class) {
    return std::ranges::count(InbornSkills(hero_class), skill._activeInfo->_key) > 0;
  };
  // The lambda reads `_activeInfo`, so the null check has to stay in front of it. A skill without
  // an active row is therefore not inborn.
  return skill._activeInfo && (is_of(EClass::Knight) || is_of(EClass::Wizard));
}

}  // namespace

void UISkillSheet::Show(const SkillInfo& skill, bool always_with_range) {
  ShowSkillFace(*skill._baseInfo, *_icon, *_name);
  const auto* active = skill._baseInfo->_skillType == ESkillType::Active ? skill._activeInfo : nullptr;
  const HeroStatus* hero = PlayedStatus();
  // Passive skills, and any skill while there is no hero, show zero costs and no range. The next
  // level is added only with a hero, because its description may need damage worked out from the
  // hero's status.
  if (!active || !hero) {
    ShowLabel(_rangeType, "");
    _mana->SetText(TableManager::GetString(986 /* Mana */) + ": 0");
    _coolTime->SetText(TableManager::GetString(987 /* Cooldown */) + ": 0");
    const std::string effect = skill._passiveInfo ? TableManager::GetPassiveDesc(skill._passiveInfo->_key) : "";
    return _desc->SetText(hero ? effect + NextLevel(*skill._baseInfo, *hero) : effect);
  }
  const bool strikes =
      active->_active_skill_type == EActiveSkillType::Physics || active->_active_skill_type == EActiveSkillType::Magic;
  ShowLabel(_rangeType, strikes || always_with_range ? RangeLine(active->_range_type) : "");
  _mana->SetText(ManaLine(active->_need_mana, hero->_reduce_skill_mp_rate));
  _coolTime->SetText(CoolTimeLine(skill._coolTime, hero->_reduce_skill_time_rate));
  _desc->SetText(Description(*active, *hero) + NextLevel(*skill._baseInfo, *hero));
}

// ---- The popup ----

void UIPanel_SkillManage_Skill_Detail::Show() {
  UIPanel_Base::Show();
  ObserverSystem::Handler::RegListner(this, EType::OnChangedSkillQuick);
  _detail_reset->SetActive(false);
  // A tutorial has to set these after Show, or its values are lost.
  _isBackButton = true;
  _onBtnEquip = nullptr;
}

void UIPanel_SkillManage_Skill_Detail::Hide() {
  UIPanel_Base::Hide();
  // Pairs with the registration in Show, so that a closed popup no longer repaints its buttons.
  ObserverSystem::Handler::RemoveListner(this);
}

// The result tells the caller whether the popup really closed; it stays open while a tutorial
// holds it.
Task<bool> UIPanel_SkillManage_Skill_Detail::HideByBackButton() {
  if (_isBackButton) Hide();
  co_return _isBackButton;
}

void UIPanel_SkillManage_Skill_Detail::OnBtnClose(bool isSound) {
  if (isSound) PlayButtonSound();
  Hide();
}

void UIPanel_SkillManage_Skill_Detail::Init(SkillSlotPointer slot) {
  _slot_set = std::move(slot);
  // The code below reads the skill's info and the skill manager without checking them again, so
  // the popup closes at once if either is missing.
  if (!RowOfSkill(_slot_set) || !PlayedSkills()) return Hide();
  BindQuickSlots();
  _btnGet->SetActive(!IsInborn(*_slot_set->_skillInfo));
  ShowDetail(*_slot_set->_skillInfo);
}

void UIPanel_SkillManage_Skill_Detail::BindQuickSlots() {
  const auto& quicks = PlayedSkills()->pQuicks();
  for (size_t i = 0; i < _uiSlots.size(); ++i) {
    // The layout may have more buttons than the hero has quick slots: with 4 buttons and 3 slots,
    // the button at index 3 is hidden and left unbound.
    ShowPart(_uiSlots[i], i < quicks.size());
    if (i >= quicks.size()) continue;
    _uiSlots[i]->Init(quicks[i], Bind(this, &UIPanel_SkillManage_Skill_Detail::OnBtnSlot),
                      Bind(this, &UIPanel_SkillManage_Skill_Detail::OnSlotStartDrag), _dragIconParent);
    _uiSlots[i]->pIsDragable(true);
  }
}

void UIPanel_SkillManage_Skill_Detail::OnEvent(const ObserverSystem::Msg::Base&) {
  // The message itself is not read, since the popup registers for one type of event only.
  for (const auto& button : _uiSlots) button->Refresh();
}

void UIPanel_SkillManage_Skill_Detail::PutOutFocus() {
  for (const auto& button : _uiSlots) button->SetFocus(false);
}

// A slot without a table row counts as not learned, so callers need no null check of their own.
bool UIPanel_SkillManage_Skill_Detail::IsUnlearned() const {
  return !RowOfSkill(_slot_set) || RowOfSkill(_slot_set)->_level == 0;
}

void UIPanel_SkillManage_Skill_Detail::ShowDetail(const SkillInfo& skill) {
  _detail->Show(skill, false);
  _btnDisable->SetActive(IsUnlearned());
  UpdateEquipButton();
}

void UIPanel_SkillManage_Skill_Detail::ShowDetailReset(const SkillInfo& skill) {
  _detail_reset_sheet->Show(skill, true);
  _detail_reset->SetActive(true);
  UpdateEquipButton();
}

void UIPanel_SkillManage_Skill_Detail::UpdateEquipButton() {
  // A skill that is already on a button cannot be equipped again. This has to be called after each
  // change made here to the buttons, or the state goes stale.
  _btnEquip->interactable = !PlayedSkills()->GetQuick(_slot_set);
}

// ---- Its buttons ----

void UIPanel_SkillManage_Skill_Detail::OnBtnEquip() {
  PlayButtonSound();
  if (IsUnlearned()) return Tell(kNotLearnedText);
  if (!IsInVillage()) return Tell(988 /* Only in the village */);
  // Each light is flipped, so a second press calls the choice off.
  for (const auto& button : _uiSlots) button->SetFocus(!button->pIsFocus());
  // The callback is copied first, so it may replace or clear `_onBtnEquip` while it runs.
  if (const auto onBtnEquip = _onBtnEquip) onBtnEquip();
}

void UIPanel_SkillManage_Skill_Detail::OnBtnDisable() { Tell(kNotLearnedText); }

void UIPanel_SkillManage_Skill_Detail::OnBtnSlot(UISkillManage_SkillQuickSlot& button) {
  if (button.pIsFocus()) {
    // A skill sits on one button at most, so a tap is ignored if it already has one.
    if (PlayedSkills()->GetQuick(_slot_set)) return;
    PlayButtonSound();
    PlayedSkills()->RegToQuick(_slot_set, button.pQuick());
    UpdateEquipButton();
    return PutOutFocus();
  }
  // An unlit button without a skill has nothing to show, so the tap does nothing.
  if (!button.pQuick()->_linkedSlot) return;
  _slot_reset = button.pQuick()->_linkedSlot;
  if (!RowOfSkill(_slot_reset)) return Hide();
  PutOutFocus();
  ShowDetailReset(*_slot_reset->_skillInfo);
}

void UIPanel_SkillManage_Skill_Detail::OnBtnUnEquip() {
  PlayButtonSound();
  _detail_reset->SetActive(false);
  // The button is looked up from the skill at this moment, so the right one is emptied even if the
  // skill was moved after the window opened.
  const SkillManager::QuickPtr quick = PlayedSkills()->GetQuick(_slot_reset);
  if (!quick) return;
  PlayButtonSound();
  if (!IsInVillage()) return Tell(989 /* Only in the village */);
  // Registering a null slot is what empties the button.
  PlayedSkills()->RegToQuick(nullptr, quick);
  UpdateEquipButton();
}

void UIPanel_SkillManage_Skill_Detail::OnBtn_CloseSkillResetWindow() {
  PlayButtonSound();
  _detail_reset->SetActive(false);
}

void UIPanel_SkillManage_Skill_Detail::OnBtnDropStage() {
  PlayButtonSound();
  // The book is found by `_base`, so every level of a skill leads to the same one. Without a row
  // or a book nothing opens.
  const auto* book = RowOfSkill(_slot_set) ? BookOfSkill(RowOfSkill(_slot_set)->_base) : nullptr;
  if (book)
    UIPanel_ItemDropStage::Open(std::make_shared<ItemInfo>(book->_key),
                                Bind(this, &UIPanel_SkillManage_Skill_Detail::Hide));
}
