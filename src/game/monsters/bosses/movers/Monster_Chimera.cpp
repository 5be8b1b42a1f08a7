/*
 * The chimera crouches, flies an arc in two halves, lands with a blow and returns to the chase.
 * AimLeap chooses direction and place for both the lone chase and the party's guide, which draws
 * its target among the living heroes. The jump state remembers whether the chimera is off the
 * ground and which effects it still holds, and Exit relies on both to tidy up when the leap is cut
 * short at any point.
 */
#include "game/monsters/bosses/movers/Monster_Chimera.h"

#include "app/assets/ResourceManager.h"
#include "core/AtStart.h"
#include "data/lookups/Rows.h"
#include "enums/Combat.h"
#include "game/monsters/MonsterManager.h"
#include "game/monsters/bosses/BossGuideStates.h"
#include "game/monsters/states/MonsterMoves.h"

using namespace engine;

namespace {

struct Leap {
  int32_t direction;
  float x;
};

// Aims near a hero, but never backwards.
Leap AimLeap(const BossMonster& chimera, float hero_x) {
  const int32_t direction = chimera.DirectionTo(hero_x);
  const float x = chimera.Around(hero_x, 0.3f);
  // A drawn place behind the chimera is replaced by its own: at 4.9 with direction 1, a draw of
  // 4.8 becomes 4.9, and it leaps straight up.
  return {direction, direction > 0 ? std::max(x, chimera.X()) : std::min(x, chimera.X())};
}

class MonsterState_Chimera_Chase final : public MonsterState_TimedChase {
  void BeginMove() override {
    const Leap leap = AimLeap(boss(), boss().HeroX());
    ChangeTo(EMonsterState::Chimera_Jump, leap.direction, leap.x);
  }
};

// Entered with (int32_t direction, float x).
class MonsterState_Chimera_Jump final : public StateOfBoss<Monster_Chimera> {
  static constexpr prefab Effect_Boss_Chimera_Jump_Begin{3513}, Effect_Boss_Chimera_Jump_Landing{3514};
  static constexpr sound Monster_Chimera_Jump_Begin{884}, Monster_Chimera_Jump_Landing{885};

  void Enter(const StateParameters& parameters) override {
    _direction = parameters.Get<int32_t>(0);
    _targetX = parameters.Get<float>(1);
    // The crouch still counts as standing, so leaving the state during it starts no fall.
    _isBottom = true;
    boss().Face(_direction);
    _effect_start = boss().ShowEffectNow(Effect_Boss_Chimera_Jump_Begin, ECharBoneType::None, false);
    StartRoutine(CoLeap());
  }

  void Exit() override {
    // The exchange empties each field as it is read, so no handle to a despawned effect stays
    // behind for the next leap.
    for (auto* effect : {&_effect_start, &_effect_landing})
      ResourceManager::Instance().DespawnGbj(std::exchange(*effect, nullptr).get());
    // Drawn in Exit, so a leap that was broken off also begins a new fighting time.
    boss().DrawFightingTime();
    // Cut off in mid-air, the chimera would otherwise hang where the arc stopped.
    if (!_isBottom) boss().StartAirborne(0);
    MonsterState::Exit();
  }

  Task<> CoLeap() {
    co_await Seconds(boss().Perform(ECharacterAnimType::Chimera_Jump_Begin));
    _effect_start = nullptr;  // it is left to burn out
    co_await CoJumping();
    Land();
    co_await Seconds(0.3f);
    ChangeTo(EMonsterState::Chase);
  }

  Task<> CoJumping() {
    constexpr float kHeight = 1.2f;
    // This must come before the arc is laid out, since both its top and its end are taken from
    // _targetX.
    MonsterMoves::Correct(boss(), _targetX, _direction, false);
    const Vec2 start = boss().GetPosV2();
    // The top lies halfway across and 1.2 up: from (2, 0) to a target at 4, it is (3, 1.2).
    const Vec2 top{std::lerp(start.x, _targetX, 0.5f), start.y + kHeight};
    _isBottom = false;
    boss().Perform(ECharacterAnimType::Chimera_Jump_Ing);
    BossMoves::Play(Monster_Chimera_Jump_Begin);
    co_await CoFly(start, top, Ease::OutCubic);
    boss().Perform(ECharacterAnimType::Chimera_Jump_Landing);
    co_await NextFrame();
    // Comes down to the height it left from, whatever the sideways distance.
    co_await CoFly(top, {_targetX, start.y}, Ease::InCubic);
    _isBottom = true;
  }

  // Flies half of the arc: evenly sideways, and up or down as the ease has it.
  Task<> CoFly(Vec2 from, Vec2 to, Ease ease) {
    constexpr float kSeconds = 0.3333f;
    // Each half takes a third of a second and covers half of the way sideways at an even pace, so
    // the chimera does not change speed sideways at the top. Only the height follows the ease.
    for (float elapsed = 0; elapsed < kSeconds; elapsed += MonsterMoves::FrameTime()) {
      const float part = elapsed / kSeconds;
      FlyTo({std::lerp(from.x, to.x, part), std::lerp(from.y, to.y, EaseAt(ease, part))});
      co_await NextFrame();
    }
    // The loop ends before the part reaches 1, so the last step sets the exact end; without it the
    // chimera would stop a little short.
    FlyTo(to);
  }

  void FlyTo(Vec2 place) {
    // The step is told before the move, because afterwards the difference to X() would be zero.
    Together::TellStep(boss(), place.x - X());
    boss().SetPos(place);
  }

  void Land() {
    _effect_landing = boss().ShowEffectNow(Effect_Boss_Chimera_Jump_Landing, ECharBoneType::None, false);
    BossMoves::Play(Monster_Chimera_Jump_Landing);
    const Monster::SkillPointer blow = boss().SkillAt(3);
    // Effect and sound come with every landing, but the blow is struck only where the party's hits
    // are decided, so that it does not count several times.
    if (blow && Together::DecidesHere()) BossMoves::StrikeAround(boss(), *blow, boss().GetPosV2());
  }

  int32_t _direction = 1;
  float _targetX = 0;
  // False from take-off to touchdown.
  bool _isBottom = true;
  Spawned<SceneObject> _effect_start, _effect_landing;  // they end with the state
};

// ---- Its guide ----

class MonsterGuideState_Chimera_Chase final : public MonsterGuideState_ChaseUntil<EMonsterGuideState::Chimera_Jump> {};

// Leaps at any hero who lives.
class MonsterGuideState_Chimera_Jump final : public StateOfBoss<Monster_Chimera, MonsterGuideState_OrderingMove> {
  void Order(const StateParameters&) override {
    std::vector<const Character*> heroes = BossMoves::Heroes();
    std::erase_if(heroes, std::mem_fn(&Character::IsDied_EnterPortal));
    // Refilled before the check for heroes, so with nobody alive the guide goes back to a full
    // wait instead of trying again straight away.
    boss().pRemainFightingTime(boss().pFightingTime());
    if (heroes.empty()) return ChangeTo(EMonsterGuideState::Chase);
    const Leap leap = AimLeap(boss(), DrawOne(heroes, engine().random)->GetPosV2().x);
    Together::Tell(&RoomSender::Add_RP_ChimeraJump, ClientID(), RoomID(), leap.direction, leap.x);
  }
};

}  // namespace

void Monster_Chimera::InitStates() {
  TimedBoss::InitStates();
  SetState<MonsterState_Chimera_Chase>(EMonsterState::Chase);
  SetState<MonsterState_Chimera_Jump>(EMonsterState::Chimera_Jump);
}

void Monster_Chimera::SetGuideStates() {
  TimedBoss::SetGuideStates();
  SetState<MonsterGuideState_Chimera_Chase>(EMonsterGuideState::Chase);
  SetState<MonsterGuideState_Chimera_Jump>(EMonsterGuideState::Chimera_Jump);
}

// It waits far out of sight; its entrance fetches it.
void Monster_Chimera::TakePlace(const MonsterSpawn& spawn) { PutAt(spawn.x + 50); }

void Monster_Chimera::BeginFight() {
  _fsm.ChangeState(EMonsterState::Idle);
  DrawFightingTime();
}

AT_START { MonsterManager::RegisterClass<Monster_Chimera>(89994); }
