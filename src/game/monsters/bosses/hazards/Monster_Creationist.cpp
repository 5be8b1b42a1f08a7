/*
 * Runs a boss to and fro while separate routines lay traps and send poison clouds. Alone, his Run
 * state moves him and draws a new direction whenever his whim is over; in a party that state gives
 * way to Idle, and the guide's Run does the same work by telling steps. The routines start with
 * the fight and belong to the monster, not to a state, so they go on through changes of state. His
 * death state clears what they have left behind.
 */
#include "core/AtStart.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/areas/ColliderEntity_PoisonCloud.h"
#include "game/combat/areas/ColliderEntity_Trap.h"
#include "game/monsters/MonsterManager.h"
#include "game/monsters/bosses/BossGuideStates.h"
#include "game/monsters/states/MonsterMoves.h"

using namespace engine;

namespace {

using MonsterState_Creationist_Idle = MonsterState_Restless_Idle;

// The time until he changes his mind about where to run.
class Whim {
 public:
  void Renew() { _remainTime = Engine::Current().random.Range(0.5f, 2.0f); }
  // Lets a frame pass.
  bool IsOver() { return (_remainTime -= MonsterMoves::FrameTime()) < 0; }

 private:
  // Starts spent, so Renew has to come before the first IsOver. Each IsOver takes off a frame's
  // time, which allows one call a frame.
  float _remainTime = 0;
};

class MonsterState_Creationist_Run final : public MonsterState_Restless_Move {
  int32_t FirstDirection() const override { return MonsterMoves::DrawDirection(); }

  void Enter(const StateParameters& parameters) override {
    _whim.Renew();
    MonsterState_Restless_Move::Enter(parameters);
  }

  void Tick() override {
    // When something stops him, Step has already turned him round, so he keeps that direction and
    // only gets a fresh whim.
    if (Step(true)) {
      if (!_whim.IsOver()) return;
      _direction = MonsterMoves::DrawDirection();
    }
    _whim.Renew();
  }

  Whim _whim;
};

class MonsterState_Creationist_Die final : public MonsterState_Boss_Die {
  void ClearHazards() override {
    // All returns a list of its own, so despawning cannot disturb the loop. Its dynamic_cast also
    // finds classes derived from the trap.
    for (const auto& trap : All<ColliderEntity_Trap>()) trap->Despawn();
    for (const auto& cloud : All<ColliderEntity_PoisonCloud_2>()) cloud->Despawn();
  }
};

using MonsterGuideState_Creationist_Waiting = MonsterGuideState_Restless_Waiting;
using MonsterGuideState_Creationist_WaitingMainState = MonsterGuideState_Restless_WaitingMainState;
using MonsterGuideState_Creationist_Idle = MonsterGuideState_Restless_Idle;

class MonsterGuideState_Creationist_Run final : public MonsterGuideState_Restless_Move {
  int32_t FirstDirection() const override { return MonsterMoves::DrawDirection(); }

  void Enter(const StateParameters& parameters) override {
    _whim.Renew();
    MonsterGuideState_Restless_Move::Enter(parameters);
  }

  void Tick() override {
    // The whim only runs down in frames where he takes a step. Unlike in his own Run, a stop does
    // not turn him round here: the new heading is drawn by lot.
    if (WaitsInstead() || (TellStep(_heading) && !_whim.IsOver())) return;
    Head(MonsterMoves::DrawDirection());
    _whim.Renew();
  }

  Whim _whim;
};

// Chases nobody: he runs to and fro, drops traps where he is, and sends clouds of poison across the room. He goes on
// doing so while he falls.
//
// Parameters: 0 seconds between summons, 1 and 2 his two minions. Then the least and the most seconds between 3, 4
// electric traps, 5, 6 fire traps and 7, 8 clouds. 14 and 15 the traps' share of his attack, 16 the clouds' poison.
class Monster_Creationist final : public BossMonster {
  void InitStates() override {
    BossMonster::InitStates();
    // Must follow the base's InitStates, which would otherwise have the last word on the states.
    _fsm.RemoveState(EMonsterState::Chase);
    SetState<MonsterState_Creationist_Idle>(EMonsterState::Idle);
    SetState<MonsterState_Creationist_Run>(EMonsterState::Move);
    SetState<MonsterState_Creationist_Die>(EMonsterState::Die);
  }

  void SetGuideStates() override {
    SetState<MonsterGuideState_Creationist_Waiting>(EMonsterGuideState::Waiting);
    SetState<MonsterGuideState_Creationist_WaitingMainState>(EMonsterGuideState::WaitingMainState);
    SetState<MonsterGuideState_Creationist_Idle>(EMonsterGuideState::Idle);
    SetState<MonsterGuideState_Creationist_Run>(EMonsterGuideState::Move);
  }

  void BeginFight() override {
    // The 1 is his first direction, towards greater x. In a party Move passes straight on to Idle.
    _fsm.ChangeState(EMonsterState::Move, true, 1);
    // The intervals and shares below come from the row, so without one he only runs.
    if (!_row) return;
    Random& random = engine().random;
    StartRoutine(CoLayTraps<ColliderEntity_TrapElectric>(random.RangeInclusive(1, 2), 3, Param(14)),
                 "CoSummonTrapElectic");
    StartRoutine(CoLayTraps<ColliderEntity_TrapFire>(random.RangeInclusive(2, 4), 5, Param(15)), "CoSummonTrapBurn");
    StartRoutine(CoSummonPoison_2(), "CoSummonPoison_2");
  }

  Task<> Summon() override { return SummonEither(); }

  // He lays none while he is stunned or the like.
  template <class Trap>
  Task<> CoLayTraps(int32_t first_wait, size_t interval_parameter, float attack_rate) {
    // Rounds down: a rate of 0.5 turns an attack of 15 into 7.
    const auto share_of = [attack_rate](int32_t attack) {
      return FloorToInt(attack_rate * static_cast<float>(attack));
    };
    co_await SecondsOfFight(static_cast<float>(first_wait));
    for (;;) {
      // A trap that falls due while he is stunned is dropped, not put off; the next full interval
      // is drawn as usual.
      if (!_buffs->HasControlCC()) {
        Trap& trap = ColliderEntityManager::Instance()->Spawn<Trap>(EEntityType::Monster);
        // Place and attack are read at this moment, so each trap lies where he is now and has the
        // strength he has now.
        trap.Init(Buff::NewUniqueKey(), _roomID, X(), share_of(_status->pAttMin_Calculated()),
                  share_of(_status->pAttMax_Calculated()));
      }
      co_await SecondsOfFight(DrawInterval(interval_parameter));
    }
  }

  Task<> CoSummonPoison_2() {
    for (;;) {
      // Waits first, so no cloud comes right at the start. Being stunned does not hold clouds back
      // as it does traps.
      co_await SecondsOfFight(DrawInterval(7));
      auto& cloud = ColliderEntityManager::Instance()->Spawn<ColliderEntity_PoisonCloud_2>(EEntityType::Monster);
      cloud.Init(Buff::NewUniqueKey(), _roomID, MonsterMoves::DrawDirection(), Param(16));
    }
  }
};

}  // namespace

AT_START { MonsterManager::RegisterClass<Monster_Creationist>(89995); }
