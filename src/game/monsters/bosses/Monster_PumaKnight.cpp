#include "core/AtStart.h"
#include "game/monsters/MonsterManager.h"
#include "game/monsters/bosses/BossMonster.h"
#include "game/monsters/states/MonsterState_Skill.h"

namespace {

// Counts the blows of the first skill, through the whole fight.
class MonsterState_PumaKnight_Skill final : public MonsterState_Skill {
  static constexpr int32_t kEvery = 5;

  void OnAddedHitRangeInfo(HitManager::HitRangeInfo& hit) override {
    if (_skillInfo != _monster->_skills.front() || --_remainCriCount > 0) return;
    hit._criType = ECriType::Critical;
    _remainCriCount = kEvery;
  }

  int32_t _remainCriCount = kEvery;
};

// A plain boss whose every fifth blow is critical.
class Monster_PumaKnight final : public BossMonster {
  void InitStates() override {
    BossMonster::InitStates();
    SetState<MonsterState_PumaKnight_Skill>(EMonsterState::Skill);
  }
};

}  // namespace

AT_START { MonsterManager::RegisterClass<Monster_PumaKnight>(109993); }
