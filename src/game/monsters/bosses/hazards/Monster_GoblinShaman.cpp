#include "core/AtStart.h"
#include "game/combat/areas/ColliderEntity_Obstacle_Totem.h"
#include "game/monsters/MonsterManager.h"
#include "game/monsters/bosses/BossStates.h"
#include "game/monsters/states/MonsterState_Skill.h"

namespace {

// Gives each totem of a skill a key and a place.
class MonsterState_GoblinShaman_Skill final : public StateOfBoss<BossMonster, MonsterState_Skill> {
  void AddSkillSelfBuff(Character& caster, EBufType type, const BuffParameters& parameters) override {
    if (type == EBufType::Summon_Totem) return AddSkillSelfBuff_Totem(parameters);
    MonsterState_Skill::AddSkillSelfBuff(caster, type, parameters);
  }

  void AddSkillSelfBuff_Totem(BuffParameters parameters) {
    constexpr int32_t kExactInFloat = 1 << 24;
    parameters[6] = static_cast<float>(engine().random.Range(0, kExactInFloat));
    parameters[7] = boss().DrawX(0.3f);
    MonsterState_Skill::AddSkillSelfBuff(boss(), EBufType::Summon_Totem, parameters);
  }
};

class MonsterState_GoblinShaman_Die final : public MonsterState_Boss_Die {
  void ClearHazards() override {
    for (const auto& totem : All<ColliderEntity_Obstacle_Totem>()) totem->Kill();
  }
};

// A plain boss whose skills raise totems, which shoot until they are broken or she is dead.
class Monster_GoblinShaman final : public BossMonster {
  void InitStates() override {
    BossMonster::InitStates();
    SetState<MonsterState_GoblinShaman_Skill>(EMonsterState::Skill);
    SetState<MonsterState_GoblinShaman_Die>(EMonsterState::Die);
  }
};

}  // namespace

AT_START { MonsterManager::RegisterClass<Monster_GoblinShaman>(89993); }
