/*
 * A boss that stands still casts at a target within reach, and between times warps to a drawn
 * place in its room. Alone, the chase state casts and starts the warp; the warp state plays the
 * vanishing, moves the boss, plays the return and goes back to the fighting state. In a party the
 * guide sends the skills and the warp as messages instead. Both sides share the rules for choosing
 * a target and a place.
 */
#include "game/monsters/bosses/movers/Monster_BigEye.h"

#include "core/AtStart.h"
#include "game/monsters/MonsterManager.h"
#include "game/monsters/bosses/BossGuideStates.h"
#include "game/monsters/states/MonsterMoves.h"

using namespace engine;

namespace {

float DrawWarpX(const BossMonster& eye) { return eye.DrawX(0.3f); }

// Turns to whoever is nearest in sight. Without anybody it keeps staring at its last target, even at a dead one.
void Stare(const Monster& eye, Spawned<Entity>& target) {
  if (Entity* in_sight = eye.FindNearestEnemy_InSight()) target = in_sight;
}

class MonsterState_BigEye_Chase final : public MonsterState_TimedChase {
  void Enter(const StateParameters& parameters) override {
    // A target may come as the second parameter. If it is absent or null, the eye looks for one
    // itself, and Chase copes with finding nobody.
    _target = parameters.size() >= 2 ? parameters.Get<Entity*>(1) : nullptr;
    if (!_target) Stare(boss(), _target);
  }

  void BeginMove() override { ChangeTo(EMonsterState::BigEye_Warp, DrawWarpX(boss())); }

  // The target is refreshed first, so an enemy in sight replaces the one given on entry. Out of
  // reach, the eye just idles and takes no step towards it.
  void Chase() override {
    Stare(boss(), _target);
    if (!_target) return ChangeTo(EMonsterState::Idle);
    if (MonsterMoves::HasSkillInReach(boss(), boss().Gap(_target.get())))
      return Cast(MonsterMoves::Towards(X(), *_target));
    boss().PlayAnim(ECharacterAnimType::Idle);
  }
};

// Entered with (float x).
class MonsterState_BigEye_Warp final : public StateOfBoss<Monster_BigEye, MonsterState_Untouchable> {
  void Begin(const StateParameters& parameters) override { StartRoutine(CoDisappear(parameters.Get<float>(0))); }

  Task<> CoDisappear(float targetX) {
    co_await Seconds(boss().Perform(ECharacterAnimType::BigEye_Warp_1));
    co_await CoAppear(targetX);
  }

  // The place changes between the two animations, while the eye is gone. The fighting time is
  // drawn after the second, so the warp itself does not use any of it up.
  Task<> CoAppear(float targetX) {
    boss().SetX(targetX);
    co_await Seconds(boss().Perform(ECharacterAnimType::BigEye_Warp_2));
    boss().DrawFightingTime();
    ChangeTo(BossMoves::FightingState());
  }
};

// ---- Its guide ----

class MonsterGuideState_BigEye_Chase final : public MonsterGuideState_ChaseUntil<EMonsterGuideState::BigEye_Warp> {
  // Without a target, or with one out of reach, nothing is sent and the guide simply waits.
  void Chase() override {
    Stare(boss(), _target);
    if (_target && MonsterMoves::HasSkillInReach(boss(), boss().Gap(_target.get())))
      TellSkill(MonsterMoves::Towards(X(), *_target));
  }
};

class MonsterGuideState_BigEye_Warp final : public StateOfBoss<Monster_BigEye, MonsterGuideState_OrderingMove> {
  // The place is drawn once and sent along; if each player's game drew its own, the eye would turn
  // up in different places.
  void Order(const StateParameters&) override {
    const float x = DrawWarpX(boss());
    Together::Tell(&RoomSender::Add_RP_BigEyeWarp, ClientID(), RoomID(), x);
    TellPlace(x);
  }
};

}  // namespace

void Monster_BigEye::InitStates() {
  TimedBoss::InitStates();
  SetState<MonsterState_BigEye_Chase>(EMonsterState::Chase);
  SetState<MonsterState_BigEye_Warp>(EMonsterState::BigEye_Warp);
}

void Monster_BigEye::SetGuideStates() {
  TimedBoss::SetGuideStates();
  SetState<MonsterGuideState_BigEye_Chase>(EMonsterGuideState::Chase);
  SetState<MonsterGuideState_BigEye_Warp>(EMonsterGuideState::BigEye_Warp);
}

void Monster_BigEye::Wait() {
  TimedBoss::Wait();
  PlayAnim(ECharacterAnimType::Skill, true, "skill1");
}

AT_START { MonsterManager::RegisterClass<Monster_BigEye>(79991); }
