/*
 * Runs a boss that swings between two states, below and out of reach, while waves of minions come
 * on routines of their own. Alone, each of the two states waits a drawn time and then changes to
 * the other. In a party those routines change nothing: the guide draws times and landing places,
 * tells the room, and Appear and Disappear put the spider into the state that was ordered.
 * BeginFight starts the cycle, wakes the guide and sends the opening waves.
 */
#include "game/monsters/bosses/movers/Monster_Spider.h"

#include "core/AtStart.h"
#include "enums/Resource.h"
#include "game/monsters/MonsterManager.h"
#include "game/monsters/bosses/BossGuideStates.h"
#include "game/monsters/states/MonsterState_Arrival.h"

using namespace engine;

namespace {

class MonsterState_Spider_Enter final : public MonsterState_Enter {
  void Enter(const StateParameters& parameters) override {
    // Must be set before the base Enter runs, because that may already change to _nextState or
    // hand it to another state.
    _nextState = EMonsterState::Spider_Waiting;
    MonsterState_Enter::Enter(parameters);
  }
};

class MonsterState_Spider_Waiting final : public StateOfBoss<Monster_Spider> {
  void Enter(const StateParameters&) override { boss().Perform(ECharacterAnimType::Spider_Disappear); }
};

// Comes down, and stays for a while. Entered with (bool isRePosition, float x); what is left out is left to chance.
class MonsterState_Spider_Appear final : public StateOfBoss<Monster_Spider> {
  void Enter(const StateParameters& parameters) override {
    // BeginFight passes false, so the first descent happens where the spider already is. The state
    // above passes only true and a place is drawn here; a party's order passes true with the x
    // drawn by the guide, so that clients agree on the spot.
    if (parameters.Get<bool>(0, true))
      boss().PutAt(parameters.size() >= 2 ? parameters.Get<float>(1) : boss().DrawLandingX());
    StartRoutine(CoUpdate(boss().DrawTimeBelow()));
    CallLater("OnAnimComplete", boss().Perform(ECharacterAnimType::Spider_Appear),
              [this] { boss().Perform(ECharacterAnimType::Idle); });
    BossMoves::Play(sound::Monster_Spider_Appear);
  }

  Task<> CoUpdate(float waitingTime) {
    co_await Seconds(waitingTime);
    // Asked after the wait, not before, so a party that began or ended meanwhile counts. In a
    // party the spider stays below until Disappear is called.
    if (!Together::IsOn()) ChangeTo(EMonsterState::Spider_Disappear);
  }
};

// Climbs out of reach, and stays for a while.
class MonsterState_Spider_Disappear final : public StateOfBoss<Monster_Spider> {
  static constexpr sound Monster_Spider_Disappear{877};

  void Enter(const StateParameters&) override {
    StartRoutine(CoUpdate(boss().DrawTimeAbove()));
    // The jump out of reach waits for the end of the climb; made earlier, it would cut the
    // animation off from view. X stays the same.
    CallLater("OnAnimComplete", boss().Perform(ECharacterAnimType::Spider_Disappear),
              [this] { boss().PutAt(X(), BossMoves::kOutOfReach); });
    BossMoves::Play(Monster_Spider_Disappear);
  }

  Task<> CoUpdate(float waitingTime) {
    co_await Seconds(waitingTime);
    if (!Together::IsOn()) ChangeTo(EMonsterState::Spider_Appear, true);
  }
};

using MonsterState_Spider_Die = MonsterState_Boss_Die;

// ---- Its guide ----

// Takes over from wherever the spider is.
class MonsterGuideState_Spider_Waiting final : public MonsterGuideState_Waiting {
  // The guide enters the state that matches the spider's and orders that move anew. In any other
  // state nothing changes and the waiting routine ends, which is why BeginFight enters Waiting
  // again. The inherited version would go to Move or Idle, which SetGuideStates does not set.
  void HandOver() override {
    const EMonsterState state = _monster->GetCurrentStateId();
    if (state == EMonsterState::Spider_Appear) ChangeTo(EMonsterGuideState::Spider_Appear);
    if (state == EMonsterState::Spider_Disappear) ChangeTo(EMonsterGuideState::Spider_Disappear);
  }
};

// Entered with nothing, or with (bool isRePosition).
class MonsterGuideState_Spider_Appear final : public StateOfBoss<Monster_Spider, MonsterGuideState_Ordering> {
  void Order(const StateParameters& parameters) override {
    // The landing place goes out with the order, but the time stays with the guide, which orders
    // the climb itself when it is over.
    const float waitingTime = boss().DrawTimeBelow(), x = boss().DrawLandingX();
    Together::Tell(&RoomSender::Add_RP_SpiderAppear, ClientID(), RoomID(), parameters.Get<bool>(0, true), x);
    TellPlace(x);
    StartRoutine(CoChangeAfter(waitingTime, EMonsterGuideState::Spider_Disappear));
  }
};

class MonsterGuideState_Spider_Disappear final : public StateOfBoss<Monster_Spider, MonsterGuideState_Ordering> {
  void Order(const StateParameters&) override {
    Together::Tell(&RoomSender::Add_RP_SpiderDisappear, ClientID(), RoomID());
    StartRoutine(CoChangeAfter(boss().DrawTimeAbove(), EMonsterGuideState::Spider_Appear));
  }
};

}  // namespace

void Monster_Spider::InitStates() {
  _fsm.RemoveAllState();
  SetState<MonsterState_Waiting>(EMonsterState::Waiting);
  SetState<MonsterState_Spider_Enter>(EMonsterState::Spider_Enter);
  SetState<MonsterState_Spider_Die>(EMonsterState::Die);
  SetState<MonsterState_Spider_Waiting>(EMonsterState::Spider_Waiting);
  SetState<MonsterState_Spider_Appear>(EMonsterState::Spider_Appear);
  SetState<MonsterState_Spider_Disappear>(EMonsterState::Spider_Disappear);
}

void Monster_Spider::SetGuideStates() {
  SetState<MonsterGuideState_Spider_Waiting>(EMonsterGuideState::Waiting);
  SetState<MonsterGuideState_Spider_Appear>(EMonsterGuideState::Spider_Appear);
  SetState<MonsterGuideState_Spider_Disappear>(EMonsterGuideState::Spider_Disappear);
}

void Monster_Spider::Arrive(const MonsterSpawn& spawn) { _fsm.ChangeState(EMonsterState::Spider_Enter, true, spawn); }

void Monster_Spider::Wait() { _fsm.ChangeState(EMonsterState::Spider_Waiting); }

void Monster_Spider::BeginFight() {
  // The last false is isRePosition. This change comes before the guide's, since HandOver looks at
  // the spider's current state.
  _fsm.ChangeState(EMonsterState::Spider_Appear, false, false);
  if (_fsm_guide.GetCurrentState()) _fsm_guide.ChangeState(EMonsterGuideState::Waiting);  // now there is a lead to take
  StartRoutine(CoOpeningWaves());
}

void Monster_Spider::Appear(bool isRePosition, float x) {
  // An order can arrive after the spider's end; carrying it out would pull it from its last state
  // back into the fight.
  if (!IsDied_EnterPortal()) _fsm.ChangeState(EMonsterState::Spider_Appear, false, isRePosition, x);
}

void Monster_Spider::Disappear() {
  if (!IsDied_EnterPortal()) _fsm.ChangeState(EMonsterState::Spider_Disappear, false);
}

Task<> Monster_Spider::CoOpeningWaves() {
  co_await Summon();
  co_await Summon();
}

Task<> Monster_Spider::CoSummon() {
  // The spider can die during the wait as well, so Summon asks again before it sends a wave.
  while (!IsDied_EnterPortal()) {
    co_await SecondsOfFight(DrawInterval(0));
    co_await Summon();
  }
}

Task<> Monster_Spider::Summon() {
  // The bounds are parameter 7 and one more: a 3 there gives a wave of 3 or 4. The minions get the
  // boss's own level.
  if (!IsDied_EnterPortal()) co_await SummonWave(WholeParam(6), WholeParam(7), WholeParam(7) + 1, pStatus()._level);
}

AT_START { MonsterManager::RegisterClass<Monster_Spider>(69991); }
