/*
 * A bat flies up in one state and falls on a hero in another, which is a skill state. Alone, the
 * jump state draws the target itself when its animation ends and calls FaillingAtt. In a party it
 * stays up after the animation, and the guide takes over: it orders the jump, watches the local
 * jump state until its flag is set, then draws the target and orders the fall. Each fall that goes
 * through FaillingAtt, the opening one included, also draws the next fighting time.
 */
#include "game/monsters/bosses/movers/Monster_BigBat.h"

#include "core/AtStart.h"
#include "data/lookups/Rows.h"
#include "game/map/MapRoom.h"
#include "game/monsters/MonsterManager.h"
#include "game/monsters/bosses/BossGuideStates.h"
#include "game/monsters/states/MonsterState_Skill.h"

using namespace engine;

namespace {

class MonsterState_BigBat_Chase final : public MonsterState_TimedChase {
  void BeginMove() override { ChangeTo(EMonsterState::BigBat_Jump); }
};

class MonsterState_BigBat_Jump final : public StateOfBoss<Monster_BigBat, MonsterState_Untouchable> {
 public:
  // The guide reads this from outside to learn when the fall may be ordered.
  bool pIsAnimEnd() const { return _isAnimEnd; }

 private:
  static constexpr sound Monster_BigBat_Jump{878};

  void Begin(const StateParameters&) override {
    // Cleared on entry, as a true left from an earlier flight would let the guide order the fall
    // at once.
    _isAnimEnd = false;
    BossMoves::Play(Monster_BigBat_Jump);
    StartRoutine(CoUpdate(boss().Perform(ECharacterAnimType::BigBat_Jump)));
  }

  Task<> CoUpdate(float animTime) {
    co_await Seconds(animTime);
    // Set before the party check, because in a party the routine ends right there and the guide
    // waits for this flag.
    _isAnimEnd = true;
    if (Together::IsOn()) co_return;
    const float x = boss().DrawTargetX();
    boss().FaillingAtt(x, boss().DirectionTo(x));
  }

  bool _isAnimEnd = false;
};

// Entered with (Monster::SkillPointer skill, int32_t direction, float x).
class MonsterState_BigBat_FallingAtt final : public StateOfBoss<Monster_BigBat, MonsterState_Skill> {
  // It is at its place before the skill begins, whose effect shows where it will come down.
  void Enter(const StateParameters& parameters) override {
    // The place is optional: with a skill and a direction alone, the bat strikes from where it is.
    if (parameters.size() >= 3) boss().PutAt(parameters.Get<float>(2));
    MonsterState_Skill::Enter(parameters);
  }

  // Steadfastness ends in Exit and not after the blow, so it is also lifted when the skill is cut
  // short.
  void Exit() override {
    MonsterState_Skill::Exit();
    BossMoves::EndSteadfastness(boss());
  }
};

// ---- Its guide ----

class MonsterGuideState_BigBat_Chase final : public MonsterGuideState_ChaseUntil<EMonsterGuideState::BigBat_Jump> {};

class MonsterGuideState_BigBat_Jump final : public MonsterGuideState_Ordering {
  void Order(const StateParameters&) override {
    Together::Tell(&RoomSender::Add_RP_BigBatJump, ClientID(), RoomID());
    ChangeTo(EMonsterGuideState::BigBat_FaillingAtt);
  }
};

// Orders the fall once the bat is up.
class MonsterGuideState_BigBat_FallingAtt final : public StateOfBoss<Monster_BigBat, MonsterGuideState_Ordering> {
  void Order(const StateParameters&) override { StartRoutine(CoUpdate()); }

  Task<> CoUpdate() {
    // The lead may pass to somebody else during the wait, so it is checked after every frame;
    // whoever has lost it gives no order.
    while (!IsUp()) {
      co_await NextFrame();
      if (HasLostTheLead()) co_return;
    }
    // Drawn only now, so the bat aims at where the hero is after the flight, not where he was
    // before it.
    const float x = boss().DrawTargetX();
    Together::Tell(&RoomSender::Add_RP_BigBatFallingAtt, ClientID(), RoomID(), x, boss().DirectionTo(x));
    TellPlace(x);
    ChangeTo(EMonsterGuideState::Chase);
  }

  // In any other state the cast gives null and the bat counts as not up, for instance before the
  // ordered jump has started here.
  bool IsUp() const {
    const auto* jump = dynamic_cast<MonsterState_BigBat_Jump*>(boss().GetCurrentState());
    return jump && jump->pIsAnimEnd();
  }
};

}  // namespace

void Monster_BigBat::InitStates() {
  TimedBoss::InitStates();
  SetState<MonsterState_BigBat_Chase>(EMonsterState::Chase);
  SetState<MonsterState_BigBat_Jump>(EMonsterState::BigBat_Jump);
  SetState<MonsterState_BigBat_FallingAtt>(EMonsterState::BigBat_FallingAtt);
}

void Monster_BigBat::SetGuideStates() {
  TimedBoss::SetGuideStates();
  SetState<MonsterGuideState_BigBat_Chase>(EMonsterGuideState::Chase);
  SetState<MonsterGuideState_BigBat_Jump>(EMonsterGuideState::BigBat_Jump);
  SetState<MonsterGuideState_BigBat_FallingAtt>(EMonsterGuideState::BigBat_FaillingAtt);
}

void Monster_BigBat::Wait() {
  TimedBoss::Wait();
  // Only the animation is played, without the jump state, so no fall follows from it.
  Perform(ECharacterAnimType::BigBat_Jump);
}

// Opens with a fall 1.5 from the left edge, facing left: in a room that begins at 10, it lands at
// 11.5.
void Monster_BigBat::BeginFight() { FaillingAtt(Room()->pLeft() + 1.5f, -1); }

void Monster_BigBat::Jump() {
  if (!IsDied_EnterPortal()) _fsm.ChangeState(EMonsterState::BigBat_Jump, false);
}

// The order of the arguments matters: the falling state reads the place as its third parameter. A
// dead bat returns before anything is drawn or changed.
void Monster_BigBat::FaillingAtt(float x, int32_t direction) {
  if (IsDied_EnterPortal()) return;
  DrawFightingTime();
  _fsm.ChangeState(EMonsterState::BigBat_FallingAtt, false, SkillAt(2), direction, x);
}

// If there is no hero to draw, the bat's own place is given, and it falls where it is.
float Monster_BigBat::DrawTargetX() const {
  const Character* target = DrawOne(BossMoves::Heroes(), engine().random);
  return target ? target->GetPosV2().x : X();
}

AT_START { MonsterManager::RegisterClass<Monster_BigBat>(69992); }
