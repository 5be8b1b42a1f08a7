/*
 * This boss vanishes, lets bolts fall while it is away, and comes back somewhere else. Alone, the
 * disappearing state times the absence and calls Appear beside the hero; in a party it waits, and
 * the guide orders both the vanishing and the return. Steadfastness spans the two states: it
 * begins with the vanishing and ends when the appearing animation is complete. Bolts come from the
 * disappearing state and from a timer that starts with the fight, and both go through
 * DoLightning_1, which draws kind and place, and DoLightning_2, which shows and strikes.
 */
#include "game/monsters/bosses/movers/Monster_Nagaraja.h"

#include "app/assets/ResourceManager.h"
#include "core/AtStart.h"
#include "core/EditorDebug.h"
#include "engine/value/TextFormat.h"
#include "game/combat/Effects.h"
#include "game/combat/skills/SkillInfo.h"
#include "game/map/MapRoom.h"
#include "game/monsters/MonsterManager.h"
#include "game/monsters/bosses/BossGuideStates.h"

using namespace engine;

namespace {

class MonsterState_Nagaraja_Chase final : public MonsterState_TimedChase {
  void BeginMove() override { ChangeTo(EMonsterState::Nagaraja_Disappear); }
};

// Entered with (float x).
class MonsterState_Nagaraja_Appear final : public StateOfBoss<Monster_Nagaraja> {
  static constexpr sound Monster_Nagaraja_Appear{881};

  void Enter(const StateParameters& parameters) override {
    // Put in place first, so the animation plays where the boss returns and not where it was kept
    // out of reach.
    boss().PutAt(parameters.Get<float>(0));
    CallLater("OnComplete", boss().Perform(ECharacterAnimType::Nagaraja_Appear), [this] { OnComplete(); });
    FaceMostHeroes();
    BossMoves::Play(Monster_Nagaraja_Appear);
  }

  void FaceMostHeroes() {
    // Each hero votes with a direction: two on the right and one on the left add up to 1, so it
    // faces right. On a tie, or without heroes, it keeps its facing.
    int32_t votes = 0;
    for (const Character* hero : BossMoves::Heroes()) votes += boss().DirectionTo(hero->GetPosV2().x);
    if (votes != 0) boss().Face(votes);
  }

  // Only a finished appearance ends the steadfastness and begins the new fighting time.
  void OnComplete() {
    boss().DrawFightingTime();
    BossMoves::EndSteadfastness(boss());
    ChangeTo(BossMoves::FightingState());
  }
};

class MonsterState_Nagaraja_Disappear final : public StateOfBoss<Monster_Nagaraja> {
  static constexpr sound Monster_Nagaraja_Disappear{882};

  void Enter(const StateParameters&) override {
    // The boss is moved out of reach only after the animation, at the same x. It still exists
    // there, so its routines go on and can bring it back.
    CallLater("OnComplete", boss().Perform(ECharacterAnimType::Nagaraja_Disappear),
              [this] { boss().PutAt(X(), BossMoves::kOutOfReach); });
    // Not undone in this state; the appearing state lifts it at its end.
    BossMoves::MakeSteadfast(boss());
    BossMoves::Play(Monster_Nagaraja_Disappear);
    StartRoutine(CoLightning());
    StartRoutine(CoUpdate());
  }

  Task<> CoLightning() {
    co_await Seconds(0.5f);
    // The number of bolts is read once, but the pause is asked for again before each one. The
    // first falls half a second plus one pause after the vanishing.
    for (int32_t left = boss().BoltsWhileAway(); left > 0; --left) {
      co_await Seconds(boss().TimeBeforeBolt());
      boss().DoLightning_1();
    }
  }

  Task<> CoUpdate() {
    // In a party the loop below holds the boss away until an order to appear changes the state.
    // Should the party end meanwhile, the loop ends too and it returns by itself.
    co_await Seconds(boss().TimeAway());
    while (Together::IsOn()) co_await NextFrame();
    boss().Appear(boss().HeroX() + 0.5f * SideOfHero());
  }

  // Chooses the side that has room, or any.
  float SideOfHero() const {
    // In a room from 0 to 10, a hero below 1.3 has it appear on his right, one above 8.7 on his
    // left, and in between a coin decides.
    constexpr float kNearWall = 1.3f;
    const Rect room = boss().Room()->pRect();
    if (boss().HeroX() < room.x + kNearWall) return 1;
    return boss().HeroX() > room.Right() - kNearWall || boss().TossCoin() ? -1 : 1;
  }
};

// ---- Its guide ----

class MonsterGuideState_Nagaraja_Chase final
    : public MonsterGuideState_ChaseUntil<EMonsterGuideState::Nagaraja_Disappear> {};

class MonsterGuideState_Nagaraja_Disappear final : public StateOfBoss<Monster_Nagaraja, MonsterGuideState_Ordering> {
  void Order(const StateParameters&) override {
    Together::Tell(&RoomSender::Add_RP_NagarajaDisappear, ClientID(), RoomID());
    // Moves on without a place, so the appearing state draws one.
    StartRoutine(CoChangeAfter(boss().TimeAway(), EMonsterGuideState::Nagaraja_Appear));
  }
};

// Entered with nothing, or with (float x).
class MonsterGuideState_Nagaraja_Appear final : public StateOfBoss<Monster_Nagaraja, MonsterGuideState_Ordering> {
  void Order(const StateParameters& parameters) override {
    const float x = parameters.size() > 0 ? parameters.Get<float>(0) : boss().DrawX(0.5f);
    Together::Tell(&RoomSender::Add_RP_NagarajaAppear, ClientID(), RoomID(), x);
    TellPlace(x);
    // The guide's time is refilled as soon as the return is ordered, without waiting for the
    // animation.
    boss().pRemainFightingTime(boss().pFightingTime());
    ChangeTo(EMonsterGuideState::Chase);
  }
};

// ---- A bolt ----

void ShowBolt(const Table_Skill_Active::Values& bolt, Vec3 place) {
  // A bolt may have no effect of its own, which is no error. One that cannot be spawned is logged,
  // and in both cases sound and blow still follow.
  if (bolt._eff_world == prefab::None) return;
  SceneObject* effect = ResourceManager::Instance().SpawnNow(bolt._eff_world);
  if (!effect)
    return EditorDebug::Log(Format("Table_Skill_Active _ani_eff not found(Table_Skill_Active key = {0})", bolt._key));
  effect->SetPosition(place);
  PlayEffect(*effect);
}

void SoundBolt(Monster& boss, const Table_Skill_Active::Values& bolt) {
  // Sounds and delays are matched by index, so each sound that is set needs its delay at the same
  // position. Empty entries are skipped.
  for (size_t i = 0; i < bolt._snd.size(); ++i) {
    const sound key = bolt._snd[i];
    if (key == sound{}) continue;
    if (bolt._snd_delay[i] == 0)
      BossMoves::Play(key);
    else
      boss.CallLater("Thunder", bolt._snd_delay[i], [key] { BossMoves::Play(key); });
  }
}

}  // namespace

void Monster_Nagaraja::InitStates() {
  TimedBoss::InitStates();
  SetState<MonsterState_Nagaraja_Chase>(EMonsterState::Chase);
  SetState<MonsterState_Nagaraja_Appear>(EMonsterState::Nagaraja_Appear);
  SetState<MonsterState_Nagaraja_Disappear>(EMonsterState::Nagaraja_Disappear);
}

void Monster_Nagaraja::SetGuideStates() {
  TimedBoss::SetGuideStates();
  SetState<MonsterGuideState_Nagaraja_Chase>(EMonsterGuideState::Chase);
  SetState<MonsterGuideState_Nagaraja_Appear>(EMonsterGuideState::Nagaraja_Appear);
  SetState<MonsterGuideState_Nagaraja_Disappear>(EMonsterGuideState::Nagaraja_Disappear);
}

void Monster_Nagaraja::Wait() {
  TimedBoss::Wait();
  Perform(ECharacterAnimType::Nagaraja_Disappear);
}

void Monster_Nagaraja::BeginFight() {
  DrawFightingTime();
  _fsm.ChangeState(EMonsterState::Nagaraja_Appear, true, HeroX() + 0.5f);
  // Started on the boss and not on a state, so these bolts do not depend on whether it is present
  // or away.
  StartRoutine(CoEvery(Interval(6), 1, [this] { DoLightning_1(); }), "CoLightning");
}

// An order that arrives after its death is ignored, so it cannot pull the boss out of dying.
void Monster_Nagaraja::Appear(float x) {
  if (!IsDied_EnterPortal()) _fsm.ChangeState(EMonsterState::Nagaraja_Appear, false, x);
}

void Monster_Nagaraja::Disappear() {
  if (!IsDied_EnterPortal()) _fsm.ChangeState(EMonsterState::Nagaraja_Disappear, false);
}

// One in five is the great bolt.
void Monster_Nagaraja::DoLightning_1() {
  constexpr size_t kGreatBolt = 1, kSmallBolt = 2;
  // Both kinds must exist before either is drawn; with fewer than three skills no bolt falls.
  if (_skills.size() <= kSmallBolt) return;
  // 0, 1 and 2 give the great bolt, 3 out of 15.
  const size_t bolt = engine().random.Range(0, 15) < 3 ? kGreatBolt : kSmallBolt;
  DoLightning_2(bolt, DrawX(0.1f), Room()->GetPos_CenterBottom().y);
}

void Monster_Nagaraja::DoLightning_2(size_t skillIndex, float x, float y) {
  constexpr float kHeight = 5;
  const SkillPointer bolt = SkillAt(skillIndex);
  // Checked before anything is shown, so a bolt without a hit range leaves neither effect nor
  // sound.
  if (!bolt || !Table_Skill_HitRange::GetItem(bolt->_activeInfo->_hit_id)) return;
  ShowBolt(*bolt->_activeInfo, {x, y, object().Position().z});
  SoundBolt(*this, *bolt->_activeInfo);
  // Strikes around the bolt's place, not the boss's, since the boss may be out of reach at that
  // moment.
  BossMoves::StrikeAround(*this, *bolt, {x, y}, kHeight);
}

AT_START { MonsterManager::RegisterClass<Monster_Nagaraja>(79995); }
