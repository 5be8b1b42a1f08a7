#include "core/AtStart.h"
#include "engine/skeleton/Skeleton.h"
#include "game/map/MapRoom.h"
#include "game/monsters/MonsterManager.h"
#include "game/monsters/bosses/BossStates.h"

using namespace engine;

namespace {

// It drops what it has like any small monster, gets up again, and runs out of its room.
class MonsterState_BigRat_Die final : public StateOfBoss<BossMonster, MonsterState_Boss_Die> {
  void DoDie() override {
    if (pIsSendDieMsg()) return;
    StopRoutines();
    AllSummonedKill();
    StopTime();
    StartRoutine(CoDie2());
  }

  Task<> CoDie2() {
    constexpr float kSpeed = 2, kOutOfSight = 1.5f;
    Announce(false);
    co_await Seconds(_animTime);
    Hurry(ECharacterAnimType::Idle, -1);
    co_await Seconds(0.5f);

    Hurry(ECharacterAnimType::Walk, 1);
    const float end = boss().Room() ? boss().Room()->pRight() + kOutOfSight : X();
    for (float x = X(); x < end; x += kSpeed * engine().clock.frame_time) {
      boss().SetX(x);
      co_await NextFrame();
    }
    boss().Despawn();
  }

  void Hurry(ECharacterAnimType movement, int32_t direction) {
    if (const auto track = boss().PlayAnim(movement, true)) track->speed = 2;
    boss().Face(direction);
  }
};

// A plain boss that is never killed, only put to flight.
class Monster_BigRat final : public BossMonster {
  void TakePlace(const MonsterSpawn&) override { StandAtCell(10); }

  void InitStates() override {
    BossMonster::InitStates();
    SetState<MonsterState_BigRat_Die>(EMonsterState::Die);
  }
};

}  // namespace

AT_START { MonsterManager::RegisterClass<Monster_BigRat>(19991); }
