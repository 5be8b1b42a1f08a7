/*
 * Fills the tab of skills and switches it between list and grid. Skills not learned yet are
 * wrapped in stand-alone slots at level 0, so that the views can treat them like learned ones.
 * Both views are given the same collection at each Show, and one flag decides which of them is
 * visible and receives outside calls.
 */
#include "ui/hero/skills/UISkillManage_Skills.h"

#include "data/PlayedHero.h"
#include "data/lookups/Skills.h"
#include "game/combat/skills/SkillManager.h"
#include "records/Player.h"
#include "ui/hero/HeroScreens.h"

REGISTER_COMPONENT(UISkillManage_Skills);
OPERATIONS(UISkillManage_Skills, OnBtnGridView, OnBtnDefaultView);

namespace {

// A skill at level 0, by which the screens know that it is not learned.
struct UnlearnedSkill : SkillInfo {
  explicit UnlearnedSkill(const Table_Skill_Base::Values& first_level) {
    row._key = first_level._key;
    row._name = first_level._name;
    row._base = first_level._base;
    row._icon = first_level._icon;
    row._skillType = first_level._skillType;
    // `_baseInfo` points into this very object. A copy would still point at the row of the
    // original, which is why copying is deleted.
    _baseInfo = &row;
    _activeInfo = Table_Skill_Active::GetItem(row._key);
  }
  UnlearnedSkill(const UnlearnedSkill&) = delete;

  Table_Skill_Base::Values row{};
};

}  // namespace

void UISkillManage_Skills::Show() {
  object().SetActive(true);
  // Refresh creates the collection, so it has to come before the two Init calls that dereference
  // it.
  Refresh();
  verticalScrollView->Init(*_playerSkillBaseList);
  gridView->Init(*_playerSkillBaseList);
  _setSkillGridView = false;
  verticalScrollView->Show();
  gridView->Hide();
}

void UISkillManage_Skills::Hide() {
  object().SetActive(false);
  verticalScrollView->Hide();
  gridView->Hide();
}

void UISkillManage_Skills::Refresh() {
  // Built once, then only shortened: a skill removed below does not come back while this component
  // lives.
  if (!_playerSkillBaseList) {
    _playerSkillBaseList.emplace();
    for (const auto* row : LearnableSkills(static_cast<EClass>(TheHero().player_class)))
      _playerSkillBaseList->push_back(std::make_shared<SkillSlot>(0, std::make_shared<UnlearnedSkill>(*row)));
  }
  for (const SkillSlotPointer& learned : LearnedSkills()) {
    const Table_Skill_Base::Values* row = RowOfSkill(learned);
    // Compared by `_base`, so a skill learned at any level removes its level 0 entry. A learned
    // slot without a row removes nothing.
    std::erase_if(*_playerSkillBaseList,
                  [row](const auto& slot) { return row && RowOfSkill(slot)->_base == row->_base; });
  }
}

UISkillView& UISkillManage_Skills::ShownView() const {
  return _setSkillGridView ? static_cast<UISkillView&>(*gridView) : *verticalScrollView;
}

void UISkillManage_Skills::ChooseView(bool is_grid) {
  PlayButtonSound();
  // ShownView depends on the flag, so the old view must be hidden before the flag changes.
  ShownView().Hide();
  _setSkillGridView = is_grid;
  ShownView().Show();
  engine().Get<engine::Preferences>().SetInt("_setSkillView", is_grid);
}

void UISkillManage_Skills::OnBtnGridView() { ChooseView(true); }
void UISkillManage_Skills::OnBtnDefaultView() { ChooseView(false); }
