#include "core/AtStart.h"
#include "game/monsters/MonsterManager.h"
#include "game/monsters/bosses/BossStates.h"

using namespace engine;

namespace {

// Always looks for its target itself.
class MonsterState_119991_Chase final : public MonsterState_Chase {
  void Enter(const StateParameters&) override { MonsterState_Chase::Enter(StateParameters()); }
};

using MonsterState_119991_Die = MonsterState_Die;

// The raid's colossus, when somebody has summoned it: it fights at once, calls nobody, and dies like any monster.
class Monster_119991 final : public BossMonster {
  void TakePlace(const MonsterSpawn& spawn) override { PutAt(spawn.x); }

  void InitStates() override {
    BossMonster::InitStates();
    SetState<MonsterState_119991_Chase>(EMonsterState::Chase);
    SetState<MonsterState_119991_Die>(EMonsterState::Die);
  }

  void Arrive(const MonsterSpawn& spawn) override {
    _fsm.ChangeState(EMonsterState::Enter, true, spawn);
    Face(-1);
  }

  void BeginFight() override { _fsm.ChangeState(EMonsterState::Idle); }
  Task<> CoSummon() override { co_return; }
};

}  // namespace

AT_START { MonsterManager::RegisterClass<Monster_119991>(MonsterManager::kRaidBossKey); }
