/*
 * The boss fades out, moves beside its target and fades in again, drifting slightly all the while.
 * BlinkDestination picks the side, both for the lone chase, which tosses a coin, and for the
 * guide, which prefers the side the boss is already on. The blink state then runs fade-out, move
 * and fade-in in turn, draws a new fighting time and returns to the fighting state. In a party the
 * guide sends place and direction to the room.
 */
#include "game/monsters/bosses/movers/Monster_Fascinator.h"

#include "core/AtStart.h"
#include "game/combat/skills/SkillInfo.h"
#include "game/map/MapRoom.h"
#include "game/monsters/MonsterManager.h"
#include "game/monsters/bosses/BossGuideStates.h"
#include "game/monsters/states/MonsterMoves.h"

using namespace engine;

namespace {

// Finds the place beside `target_x`: on the side that is at least `margin` from the walls, or else on the one it likes.
float BlinkDestination(const BossMonster& boss, float target_x, float margin, bool likes_right) {
  const Monster::SkillPointer spell = boss.SkillAt(1);
  // With a range of 1.5 the distance is 2, so a target at 10 gives 8 on the left and 12 on the
  // right. Without the skill only 0.5 is left.
  const float distance = (spell ? spell->_activeInfo->_range : 0) + 0.5f;
  const float left = target_x - distance, right = target_x + distance;
  // The left wall is checked first, so where neither side has room the right one is taken. A
  // negative margin lets the place lie that far beyond the wall.
  if (left < boss.Room()->pLeft() + margin) return right;
  if (right > boss.Room()->pRight() - margin) return left;
  return likes_right ? right : left;
}

class MonsterState_Fascinator_Chase final : public MonsterState_TimedChase {
  void BeginMove() override {
    const float x = BlinkDestination(boss(), boss().HeroX(), 0.1f, boss().TossCoin());
    ChangeTo(EMonsterState::Fascinator_Blink, x, boss().DirectionTo(x));
  }
};

// Entered with (float x, int32_t direction).
class MonsterState_Fascinator_Blink final : public StateOfBoss<Monster_Fascinator, MonsterState_Untouchable> {
  void Begin(const StateParameters& parameters) override {
    // Kept for the whole blink, as both fades drift along it.
    _direction = parameters.Get<int32_t>(1);
    boss().Face(_direction);
    StartRoutine(CoBlink(parameters.Get<float>(0)));
  }

  Task<> CoBlink(float targetX) {
    co_await CoFadeOut();
    boss().SetX(targetX);
    co_await CoFadeIn();
    boss().DrawFightingTime();
    ChangeTo(BossMoves::FightingState());
  }

  Task<> CoFadeOut() {
    // The animation's length is counted down frame by frame, so the drift lasts exactly as long as
    // the fade.
    for (float left = boss().Perform(ECharacterAnimType::Fascinator_Blink_1); left > 0;
         left -= MonsterMoves::FrameTime()) {
      boss().SetX(DriftedX());
      co_await NextFrame();
    }
  }

  Task<> CoFadeIn() {
    for (float left = boss().Perform(ECharacterAnimType::Fascinator_Blink_2); left > 0;
         left -= MonsterMoves::FrameTime()) {
      // Here the drift is corrected before it is applied, and told to the party as a step. The
      // step is measured before SetX, or it would be zero.
      float x = DriftedX();
      MonsterMoves::Correct(boss(), x, _direction);
      Together::TellStep(boss(), x - X());
      boss().SetX(x);
      co_await NextFrame();
    }
  }

  // Drifts 0.1 per second: a frame of 0.02 seconds moves it by 0.002.
  float DriftedX() const { return X() + MonsterMoves::FrameTime() * 0.1f * static_cast<float>(_direction); }

  int32_t _direction = 1;
};

// ---- Its guide ----

class MonsterGuideState_Fascinator_Chase final : public MonsterGuideState_TimedChase {
  // The enemy is not passed on; the blink state looks for it again when it gives the order.
  bool BeginMove() override {
    if (!boss().FindNearestEnemy_InSight()) return false;
    ChangeTo(EMonsterGuideState::Fascinator_Blink);
    return true;
  }
};

// It keeps to its own side of the enemy.
class MonsterGuideState_Fascinator_Blink final
    : public StateOfBoss<Monster_Fascinator, MonsterGuideState_OrderingMove> {
  void Order(const StateParameters&) override {
    const Entity* enemy = boss().FindNearestEnemy_InSight();
    // The enemy may be out of sight by now. The boss then blinks to one side of its own place, and
    // a coin decides which.
    const float middle = enemy ? enemy->GetPosV2().x : X();
    // The margin of -0.1 turns a side down only when it lies more than 0.1 beyond the wall, while
    // the lone boss wants 0.1 of room inside it.
    const float x = BlinkDestination(boss(), middle, -0.1f, enemy ? X() >= middle : boss().TossCoin());
    Together::Tell(&RoomSender::Add_RP_FascinatorBlink, ClientID(), RoomID(), x, boss().DirectionTo(x));
    TellPlace(x);
  }
};

}  // namespace

void Monster_Fascinator::InitStates() {
  TimedBoss::InitStates();
  SetState<MonsterState_Fascinator_Chase>(EMonsterState::Chase);
  SetState<MonsterState_Fascinator_Blink>(EMonsterState::Fascinator_Blink);
}

void Monster_Fascinator::SetGuideStates() {
  TimedBoss::SetGuideStates();
  SetState<MonsterGuideState_Fascinator_Chase>(EMonsterGuideState::Chase);
  SetState<MonsterGuideState_Fascinator_Blink>(EMonsterGuideState::Fascinator_Blink);
}

AT_START { MonsterManager::RegisterClass<Monster_Fascinator>(69994); }
