#pragma once
#include "engine/core/SceneObject.h"
#include "tables/Skill.h"

class Character;

// The effects with which a cast begins: one stays where it was cast, one goes along with the caster. They are kept, so
// that a cast that is cut short can take them back.
class StartEffects : public engine::TaskOwner {
 public:
  // Lets go of those before and shows the skill's. The Job is done when both are there.
  engine::Job<> Show(Character& caster, const Table_Skill_Active::Values& skill, int32_t capacity = 3);
  // The same, and then the skill's sounds, each after its delay.
  void PlayStartEffectAndSound(Character& caster, const Table_Skill_Active::Values& skill, int32_t capacity = 3);

  // Takes them away, also those that are still on their way.
  void Despawn();
  // Leaves them to burn out.
  void Clear() { _effects.clear(); }

 private:
  using SkillRow = std::reference_wrapper<const Table_Skill_Active::Values>;
  engine::Task<> CoShow(engine::Spawned<Character> caster, SkillRow row, int32_t capacity, bool with_sounds);

  std::vector<engine::Spawned<engine::SceneObject>> _effects;
  uint32_t _despawns = 0;
};
