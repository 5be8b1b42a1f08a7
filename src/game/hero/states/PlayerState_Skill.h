#pragma once
#include "game/hero/skills/HeroState_Skill.h"
#include "game/hero/skills/MovementSkillStates.h"

// Casts a skill of the local player, if it may be cast now, and pays for it. A default attack also opens what the hero
// stands at, and gives way to a skill that is asked for meanwhile.
//
// Entered with (std::shared_ptr<SkillInfo>), or (the skill, any bool, bool: it also strikes what has to be dug away).
class PlayerState_Skill final : public HeroState_Skill {
 public:
  enum class ECanSkillResult : int32_t { Can, DontCan, NoMana, MaxHp, MaxShield, HasNotDebuff };

  void Enter(const StateParameters& parameters) override;
  ECanSkillResult IsCanSkill(const Table_Skill_Active::Values* activeInfo, int32_t mana_cost) const;

 private:
  // Says why not, if it cannot be cast.
  bool Allows(const SkillInfo& skill, int32_t mana_cost) const;
  void PayMana(int32_t cost);
  engine::Task<> CoCancelCheck();
  bool ShouldWalkInstead() const;

  void Aim() override;
  float AttackSeconds() const override;
  void OnDefaultAttackLands() override;
};

// Its bars vanish with it.
class PlayerState_Acrobatics : public HeroState_Acrobatics {
 public:
  void Enter(const StateParameters& parameters) override;
};

// The player steers it.
class PlayerState_ShadowMove final : public HeroState_ShadowMove {
  float Direction() const override;
};
