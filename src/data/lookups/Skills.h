#pragma once
#include "tables/Item.h"
#include "tables/Skill.h"

// Skills. All levels of one skill form a group, which has the key of its first level.

inline constexpr int32_t kSkillLevels = 10;

// The rows of one skill: the first, and that of its kind. None for what is missing, with a line in the log.
struct SkillRows {
  const Table_Skill_Base::Values* base = nullptr;
  const Table_Skill_Active::Values* active = nullptr;
  const Table_Skill_Passive::Values* passive = nullptr;
};
SkillRows FindSkill(int32_t key);

const Table_Skill_Base::Values* FindSkillLevel(int32_t group, int32_t level);
// The blows that need no learning.
bool IsDefaultAttack(int32_t key);
// The first level of every skill that heroes of this class can learn.
std::vector<const Table_Skill_Base::Values*> LearnableSkills(EClass hero_class);
// The first levels of the five skills that heroes of this class know from the start.
std::vector<int32_t> InbornSkills(EClass hero_class);
// The book that teaches a skill; none when no book does.
const Table_Item_SkillBook::Values* BookOfSkill(int32_t group);

// How the hit of an active skill reaches its targets: one of these, or none.
struct SkillHit {
  const Table_Skill_HitRange::Values* range = nullptr;
  const Table_Skill_HitProjectile::Values* projectile = nullptr;
  const Table_Skill_HitBody::Values* body = nullptr;
};
SkillHit FindSkillHit(const Table_Skill_Active::Values& skill);
