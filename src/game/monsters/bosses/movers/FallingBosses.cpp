/*
 * Two bosses share one attack here: they leap away and come down with their second skill. When the
 * boss acts on its own, its chase state picks a landing place and a direction and passes both to
 * the leap state, which plays the animation, moves the boss and goes on to the skill. Under a
 * guide, the chase takes the nearest enemy's place and the ordering state sends it to the room as
 * a message. The templates hold the shared steps; the bosses differ in animation, message and
 * landing place.
 */
#include "game/monsters/bosses/movers/FallingBosses.h"

#include "core/AtStart.h"
#include "game/monsters/MonsterManager.h"
#include "game/monsters/bosses/BossGuideStates.h"

using namespace engine;

namespace {

// ---- What both do ----

// Entered with (float x, int32_t direction).
template <ECharacterAnimType kLeap>
class MonsterState_FallAtt : public StateOfBoss<FallingBoss, MonsterState_Untouchable> {
  void Begin(const StateParameters& parameters) override {
    StartRoutine(CoJump(parameters.Get<float>(0), parameters.Get<int32_t>(1)));
  }

  // Perform gives the length of the animation, so the boss changes place only when the leap has
  // run its course. The direction is set before that and handed on to the skill, so leap and blow
  // face the same way.
  Task<> CoJump(float targetX, int32_t direction) {
    boss().Face(direction);
    co_await Seconds(boss().Perform(kLeap));
    boss().SetX(targetX);
    boss().DrawFightingTime();
    // The skill is both stored on the boss and passed to the state, so the two name the same one.
    boss()._skillSelected = GetSecondSkill();
    ChangeTo(EMonsterState::Skill, boss()._skillSelected, direction);
  }

  Monster::SkillPointer GetSecondSkill() const { return boss().SkillAt(1); }
};

// Goes to `kMove` with (float x): the place of the nearest enemy.
template <EMonsterGuideState kMove>
class MonsterGuideState_ChaseUntilFall : public MonsterGuideState_TimedChase {
  // With nobody in sight the state stays as it is, and the caller learns from false that no move
  // has begun.
  bool BeginMove() override {
    const Entity* enemy = boss().FindNearestEnemy_InSight();
    if (enemy) ChangeTo(kMove, enemy->GetPosV2().x);
    return enemy != nullptr;
  }
};

// `kSend` is the room's message for it.
template <auto kSend>
class MonsterGuideState_FallAtt : public StateOfBoss<FallingBoss, MonsterGuideState_OrderingMove> {
  // The direction is worked out once, from where the boss stands now, and travels with the place,
  // so those who play the order need not work it out from a position of their own.
  void Order(const StateParameters& parameters) override {
    const auto x = parameters.Get<float>(0);
    Together::Tell(kSend, ClientID(), RoomID(), x, boss().DirectionTo(x));
    TellPlace(x);
  }
};

// ---- The assassin ----

class MonsterState_Assassin_Chase final : public MonsterState_TimedChase {
  // Stops 0.2 short of the hero, on the side it comes from: with the hero at 4, direction 1 gives
  // 3.8 and direction -1 gives 4.2.
  void BeginMove() override {
    const int32_t direction = boss().DirectionTo(boss().HeroX());
    ChangeTo(EMonsterState::Assassin_FallAtt, boss().HeroX() - 0.2f * static_cast<float>(direction), direction);
  }
};
using MonsterState_Assassin_FallAtt = MonsterState_FallAtt<ECharacterAnimType::Assassin_FallAtt_1>;
using MonsterGuideState_Assassin_Chase = MonsterGuideState_ChaseUntilFall<EMonsterGuideState::Assassin_FallAtt>;
using MonsterGuideState_Assassin_FallAtt = MonsterGuideState_FallAtt<&NetPlayerClient::Add_RP_AssassinFallAtt>;

// ---- The observer ----

class MonsterState_Observer_Chase final : public MonsterState_TimedChase {
  void BeginMove() override {
    ChangeTo(EMonsterState::Observer_FallAtt, boss().HeroX(), boss().DirectionTo(boss().HeroX()));
  }
};
using MonsterState_Observer_FallAtt = MonsterState_FallAtt<ECharacterAnimType::Observer_FallAtt_1>;
using MonsterGuideState_Observer_Chase = MonsterGuideState_ChaseUntilFall<EMonsterGuideState::Observer_FallAtt>;
using MonsterGuideState_Observer_FallAtt = MonsterGuideState_FallAtt<&NetPlayerClient::Add_RP_ObserverFallAtt>;

}  // namespace

// The base goes first, so the states set here have the last word on their keys.
void Monster_Assassin::InitStates() {
  FallingBoss::InitStates();
  SetState<MonsterState_Assassin_Chase>(EMonsterState::Chase);
  SetState<MonsterState_Assassin_FallAtt>(EMonsterState::Assassin_FallAtt);
}

void Monster_Assassin::SetGuideStates() {
  FallingBoss::SetGuideStates();
  SetState<MonsterGuideState_Assassin_Chase>(EMonsterGuideState::Chase);
  SetState<MonsterGuideState_Assassin_FallAtt>(EMonsterGuideState::Assassin_FallAtt);
}

void Monster_Observer::InitStates() {
  FallingBoss::InitStates();
  SetState<MonsterState_Observer_Chase>(EMonsterState::Chase);
  SetState<MonsterState_Observer_FallAtt>(EMonsterState::Observer_FallAtt);
}

void Monster_Observer::SetGuideStates() {
  FallingBoss::SetGuideStates();
  SetState<MonsterGuideState_Observer_Chase>(EMonsterGuideState::Chase);
  SetState<MonsterGuideState_Observer_FallAtt>(EMonsterGuideState::Observer_FallAtt);
}

// It waits out of sight, and its entrance is a fall.
void Monster_Observer::Wait() {
  FallingBoss::Wait();
  PlayAnim(ECharacterAnimType::Skill, true, "skill11");
}

AT_START {
  MonsterManager::RegisterClass<Monster_Observer>(79993);
  MonsterManager::RegisterClass<Monster_Assassin>(79994);
}
