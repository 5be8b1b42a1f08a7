/*
 * Gathers what belongs to a skill from several tables: its rows by kind, its levels, its book and
 * its hit. A type in one row decides which other table is asked, so RowOf logs only rows that
 * ought to exist. Levels and books are found through row groups, which sort themselves again after
 * their table has changed.
 */
#include "data/lookups/Skills.h"

#include "data/lookups/Rows.h"

namespace {

RowGroups<Table_Skill_Base, &Table_Skill_Base::Values::_base> g_groups;
RowGroups<Table_Item_SkillBook, &Table_Item_SkillBook::Values::_skill_key> g_books;

}  // namespace

SkillRows FindSkill(int32_t key) {
  SkillRows rows;
  rows.base = RowOf<Table_Skill_Base>(key);
  if (!rows.base) return rows;
  if (rows.base->_skillType == ESkillType::Active) rows.active = RowOf<Table_Skill_Active>(key);
  if (rows.base->_skillType == ESkillType::Passive) rows.passive = RowOf<Table_Skill_Passive>(key);
  return rows;
}

const Table_Skill_Base::Values* FindSkillLevel(int32_t group, int32_t level) {
  for (const auto* row : g_groups[group]) {
    if (row->_level == level) return row;
  }
  return nullptr;
}

bool IsDefaultAttack(int32_t key) { return (key >= 1 && key <= 100) || (key >= 10000 && key <= 10999); }

std::vector<const Table_Skill_Base::Values*> LearnableSkills(EClass hero_class) {
  std::vector<const Table_Skill_Base::Values*> skills;
  for (const auto* row : Table_Skill_Base::_list) {
    // First levels end in 1: 1011 passes, 1012 doesn't. The range also keeps out the default
    // attacks and the inborn skills.
    if (row->_key < 1001 || row->_key > 8999 || row->_key % 10 != 1) continue;
    const auto* active = Table_Skill_Active::GetItem(row->_key);
    if (!active) continue;
    const auto learner = static_cast<EClass>(active->_class);
    if (learner == EClass::All || learner == hero_class) skills.push_back(row);
  }
  return skills;
}

std::vector<int32_t> InbornSkills(EClass hero_class) {
  if (hero_class == EClass::Knight) return {21100, 21200, 21300, 21400, 21500};
  if (hero_class == EClass::Wizard) return {22100, 22200, 22300, 22400, 22500};
  return {};
}

// If several books teach the skill, the first in file order counts.
const Table_Item_SkillBook::Values* BookOfSkill(int32_t group) { return g_books.First(group); }

// `_hit_id` is a key only within the table that `_hit_type` names. With another type all three
// stay null.
SkillHit FindSkillHit(const Table_Skill_Active::Values& skill) {
  SkillHit hit;
  if (skill._hit_type == EHitType::Range) hit.range = RowOf<Table_Skill_HitRange>(skill._hit_id);
  if (skill._hit_type == EHitType::Projectile) hit.projectile = RowOf<Table_Skill_HitProjectile>(skill._hit_id);
  if (skill._hit_type == EHitType::Body) hit.body = RowOf<Table_Skill_HitBody>(skill._hit_id);
  return hit;
}
