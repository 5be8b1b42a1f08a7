/*
 * Lets a boss drift between walls, warp when her fighting time is up, and drain heroes she
 * overlaps. Alone, her Move state starts the warp; in a party her guide draws the direction and
 * place, tells the room, and the order comes in through Warp. Either way the warp state fades her
 * out and in, draws the next fighting time and returns to Move. The drain is a routine beside the
 * states, and it pauses while the warp's Bf_Disappear is on her.
 */
#include "game/monsters/bosses/hazards/Monster_GhostLady.h"

#include "core/AtStart.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/HeroStatus.h"
#include "game/map/MapRoom.h"
#include "game/monsters/MonsterManager.h"
#include "game/monsters/bosses/BossGuideStates.h"
#include "game/monsters/states/MonsterMoves.h"

using namespace engine;

namespace {

constexpr float kWarpMargin = 0.45f;

int32_t FacingOf(const Monster& lady) { return lady.GetDirection() > 0 ? 1 : -1; }

using MonsterState_GhostLady_Idle = MonsterState_Restless_Idle;

// Only walls turn her.
class MonsterState_GhostLady_Move final : public StateOfBoss<Monster_GhostLady, MonsterState_Restless_Move> {
  int32_t FirstDirection() const override { return FacingOf(boss()); }

  void Tick() override {
    // In a party she does not warp from here even when the time is up, as that is for the guide to
    // order.
    if (Together::IsOn() || !boss().IsMoveDue()) return void(Step(false));
    const int32_t direction = MonsterMoves::DrawDirection();
    ChangeTo(EMonsterState::GhostLady_Warp, direction, boss().DrawX(kWarpMargin));
  }
};

// Entered with (int32_t direction, float x).
class MonsterState_GhostLady_Warp final : public StateOfBoss<Monster_GhostLady, MonsterState_Untouchable> {
  void Begin(const StateParameters& parameters) override {
    StartRoutine(CoDisappear(parameters.Get<int32_t>(0), parameters.Get<float>(1)));
  }

  Task<> CoDisappear(int32_t direction, float targetX) {
    // One second to fade, two unseen, one to come back: about four in all, with the move to the
    // new place made while she is invisible.
    co_await CoFade(1, 0);
    co_await Seconds(2);
    co_await CoAppear(direction, targetX);
  }

  Task<> CoAppear(int32_t direction, float targetX) {
    boss().Face(direction);
    boss().SetX(targetX);
    co_await CoFade(0, 1);
    // The clock ran on during the warp and is past due. Without a new time before the change to
    // Move, she would warp again at once.
    boss().DrawFightingTime();
    ChangeTo(EMonsterState::Move, direction);
  }

  // Takes a second.
  Task<> CoFade(float from, float to) {
    for (float elapsed = 0; elapsed < 1; elapsed += MonsterMoves::FrameTime()) {
      // A quarter of a second into a fade from 1 to 0, alpha is 0.75.
      boss().SetAlpha(std::lerp(from, to, elapsed));
      co_await NextFrame();
    }
    // The loop ends before it has shown the last value, so it is set exactly here.
    boss().SetAlpha(to);
  }
};

// ---- Her guide ----

using MonsterGuideState_GhostLady_Waiting = MonsterGuideState_Restless_Waiting;
using MonsterGuideState_GhostLady_WaitingMainState = MonsterGuideState_Restless_WaitingMainState;
using MonsterGuideState_GhostLady_Idle = MonsterGuideState_Restless_Idle;

class MonsterGuideState_GhostLady_Move final : public StateOfBoss<Monster_GhostLady, MonsterGuideState_Restless_Move> {
  int32_t FirstDirection() const override { return FacingOf(boss()); }

  void Tick() override {
    if (WaitsInstead()) return;
    if (boss().IsMoveDue()) return ChangeTo(EMonsterGuideState::GhostLady_Warp);
    // TellStep does not turn her, so the guide reverses the heading itself when she is stopped.
    if (!TellStep(_heading, false)) Head(-_heading);
  }
};

class MonsterGuideState_GhostLady_Warp final : public StateOfBoss<Monster_GhostLady, MonsterGuideState_OrderingMove> {
  void Order(const StateParameters&) override {
    // Drawn once, and the same values go to the room and to TellPlace, so the order and her told
    // place agree.
    const int32_t direction = MonsterMoves::DrawDirection();
    const float x = boss().DrawX(kWarpMargin);
    Together::Tell(&RoomSender::Add_RP_GhostLadyWarp, ClientID(), RoomID(), direction, x);
    TellPlace(x);
  }

  EMonsterGuideState Next() const override { return EMonsterGuideState::Move; }
};

}  // namespace

void Monster_GhostLady::InitStates() {
  TimedBoss::InitStates();
  _fsm.RemoveState(EMonsterState::Chase);
  SetState<MonsterState_GhostLady_Idle>(EMonsterState::Idle);
  SetState<MonsterState_GhostLady_Move>(EMonsterState::Move);
  SetState<MonsterState_GhostLady_Warp>(EMonsterState::GhostLady_Warp);
}

void Monster_GhostLady::SetGuideStates() {
  SetState<MonsterGuideState_GhostLady_Waiting>(EMonsterGuideState::Waiting);
  SetState<MonsterGuideState_GhostLady_WaitingMainState>(EMonsterGuideState::WaitingMainState);
  SetState<MonsterGuideState_GhostLady_Idle>(EMonsterGuideState::Idle);
  SetState<MonsterGuideState_GhostLady_Move>(EMonsterGuideState::Move);
  SetState<MonsterGuideState_GhostLady_Warp>(EMonsterGuideState::GhostLady_Warp);
}

void Monster_GhostLady::BeginFight() {
  // The base's BeginFight is not called, so the time is drawn here. Left at the zero from Arrive,
  // it would make her warp almost at once.
  DrawFightingTime();
  _fsm.ChangeState(EMonsterState::Move, true, -1);
  StartRoutine(CODamageToEnemy(), "CODamageToEnemy");
}

Task<> Monster_GhostLady::CODamageToEnemy() {
  while (!IsDied_EnterPortal()) {
    // Looks again every frame instead of every second, so the drain resumes as soon as she can be
    // touched.
    if (_buffs->HasBuff(EBufType::Bf_Disappear)) {
      co_await NextFrame();
      continue;
    }
    // A copy held by references: draining may change the room's list, and a character gone
    // meanwhile shows as null and is passed over.
    const std::vector<Ref<Character>> others(Room()->pCharacters().rbegin(), Room()->pCharacters().rend());
    for (const auto& other : others)
      if (other && other->IsHero() && other->pTeam() != _team && pBoxWorld_Body().Overlaps(other->pBoxWorld_Def()))
        Drain(*other);
    // Limits the drain to once a second, however long a hero stays inside her.
    co_await Seconds(1);
  }
}

// Takes hit points past all defence, and a hundredth of the mana.
void Monster_GhostLady::Drain(Character& hero) {
  if (hero.IsDied_EnterPortal()) return;
  // At least 1, even if her magic attack is zero.
  const int32_t damage =
      std::max(engine().random.RangeInclusive(_status->pAttMinMag_Calculated(), _status->pAttMaxMag_Calculated()), 1);
  hero.ShowText(ECharacTextType::MonsterDamage, std::to_string(damage));
  hero.Damage(damage);
  hero.Shake();

  HeroStatus& status = *hero.pHeroStatus();
  // Of 250 mana a hero loses 2; of 40 the share rounds down to 0 and is raised to 1.
  const int32_t mana = std::max(FloorToInt(0.01f * static_cast<float>(status.pMpMax_Calculated())), 1);
  status.AddMp(-mana);
  hero.ShowText(ECharacTextType::Mp, std::to_string(mana));
}

AT_START { MonsterManager::RegisterClass<Monster_GhostLady>(109992); }
