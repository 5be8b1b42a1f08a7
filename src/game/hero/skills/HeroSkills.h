#pragma once
#include "game/buffs/BuffParameters.h"
#include "tables/Skill.h"

class Character;
class Hero;
class SkillInfo;

// The rules of a hero's cast that do not depend on who steers it.
namespace HeroSkills {

using Active = Table_Skill_Active::Values;

// The skills that automatic play keeps for when they are needed, however near the enemy is.
inline bool IsHeal(const Active& skill) { return skill._base_id == 3001 || skill._base_id == 3011; }
inline bool IsCleanse(const Active& skill) { return skill._base_id == 3021; }
inline bool IsSupport(const Active& skill) { return IsHeal(skill) || IsCleanse(skill); }

// Whether the selected hero's level is too low for it.
bool IsAboveLevel(const SkillInfo& skill);
// The MP that its next cast takes.
int32_t ManaCost(const Hero& hero, const SkillInfo& skill);
// Whether the skill gives a shield, and the hero has one at least as strong.
bool IsShieldWhole(const Hero& hero, const Active& skill);
// Whether automatic play casts it when an enemy is near: no heal or cleanse, nor a shield that would be refused.
bool IsWorthCastingAtEnemy(const Hero& hero, const Active& skill);
// Begins its cool-down, and counts the cast for the perk that shortens one now and then.
void StartCoolTime(Hero& hero, SkillInfo& skill);
// How much faster than drawn this cast plays; a legend rolls for it.
float RollAnimSpeed(const Hero& hero, const Active& skill);

// The parameters of the skill's self buff with that index.
BuffParameters SelfParameters(const Active& skill, size_t index);
// Gives the hero what the skill does to its caster, with heals and walls as strong as the hero is.
void AddSkillSelfBuffs(Hero& hero, const Active& skill);
// A number that tells a summon apart from all others.
float NewSummonKey();
// Puts the hero out of reach and shows it with that opacity, until it reappears.
void Vanish(Hero& hero, float alpha);
void Reappear(Hero& hero);

// Finds the most wounded of the hero's team nearer than `range`; none if nobody is. In the village it is the hero.
Character* FindHpLower(Hero& hero, float range);
// Whether anybody of any team who is nearer than `range` suffers from something. In the village only the hero counts.
bool IsNearPlayerInDebuff(const Hero& hero, float range);

}  // namespace HeroSkills
