// The bosses who have no move of their own: they differ in where they wait and in how they summon.
#include "core/AtStart.h"
#include "game/monsters/MonsterManager.h"
#include "game/monsters/bosses/BossMonster.h"

using namespace engine;

namespace {

class Monster_BigGolem final : public BossMonster {};
class Monster_Vanguard final : public BossMonster {};
class Monster_MedianArmy final : public BossMonster {};
class Monster_RearTroop final : public BossMonster {};
class Monster_Librarian final : public BossMonster {};

class Monster_KoboldWarrior final : public BossMonster {
  void TakePlace(const MonsterSpawn&) override { StandAtCell(7); }
};

// Parameters: 0 seconds between summons; 1, 2 a weight and its minion; 3, 4 another.
class Monster_BigMouth final : public BossMonster {
  Task<> Summon() override { return SummonByWeight(); }
};

// Parameters: 0 seconds between waves, 1 the minion, 2 and 3 the fewest and the most of a wave.
class Monster_BigJelly final : public BossMonster {
  Task<> Summon() override { return SummonWave(WholeParam(1), WholeParam(2), WholeParam(3)); }
};

// The same parameters.
class Monster_GiantRat final : public BossMonster {
  Task<> CoSummon() override { return CoSummonEvery(1.5f); }
  Task<> Summon() override { return SummonWave(WholeParam(1), WholeParam(2), WholeParam(3)); }
};

// Calls its first minion at once. Parameters: 0 seconds between summons; 1, 2, 3 a minion, its level and its weight;
// 4, 5, 6 another.
class Monster_SkeletonKing final : public BossMonster {
  void TakePlace(const MonsterSpawn&) override { StandAtCell(7); }
  void BeginFight() override { _fsm.ChangeState(EMonsterState::Idle); }

  Task<> CoSummon() override {
    co_await Summon();
    co_await CoSummonEvery(1);
  }
  Task<> Summon() override {
    const int32_t lot = engine().random.Range(0, FloorToInt(Param(3) + Param(6)));
    const size_t minion = lot < WholeParam(3) ? 1 : 4;
    return SummonOne(WholeParam(minion), WholeParam(minion + 1));
  }
};

}  // namespace

AT_START {
  MonsterManager::RegisterClass<Monster_KoboldWarrior>(69993);
  MonsterManager::RegisterClass<Monster_BigMouth>(79992);
  MonsterManager::RegisterClass<Monster_BigJelly>(89991);
  MonsterManager::RegisterClass<Monster_GiantRat>(89992);
  MonsterManager::RegisterClass<Monster_BigGolem>(99991);
  MonsterManager::RegisterClass<Monster_Vanguard>(99992);
  MonsterManager::RegisterClass<Monster_MedianArmy>(99993);
  MonsterManager::RegisterClass<Monster_RearTroop>(99994);
  MonsterManager::RegisterClass<Monster_Librarian>(109991);
  MonsterManager::RegisterClass<Monster_SkeletonKing>(109994);
}
