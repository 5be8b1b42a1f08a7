/*
 * Decides for a party's monster and sends the decisions to the room, without moving the monster
 * here. Waiting holds until this client may decide, then Idle, Move and Chase follow one another,
 * each giving way when a hero comes in sight or the right to decide is lost. Chase orders a skill
 * and enters Skill; OnRecvSkill leads from there to WaitingMainState, which holds until the
 * monster is free. The walking states keep their own account of the position told so far and send
 * only differences.
 */
#include "game/monsters/guide/MonsterGuideStates.h"

#include "game/combat/skills/SkillInfo.h"
#include "game/map/MapRoom.h"
#include "game/monsters/states/MonsterMoves.h"
#include "game/party/Together.h"

using namespace engine;

bool MonsterGuideState_Deciding::MayDecide() const {
  return Together::IsGameMaster() && _monster->GetCurrentStateId() != EMonsterState::Lock &&
         !_monster->IsDied_EnterPortal();
}

// A list of what counts as free, so a state added later counts as busy until it is named here.
bool MonsterGuideState_Deciding::IsSettled() const {
  const EMonsterState state = _monster->GetCurrentStateId();
  return state == EMonsterState::Idle || state == EMonsterState::Move_Follow || state == EMonsterState::Chase;
}

// On true the state has already been left, so the caller must return at once. A game master whose
// monster is casting goes to WaitingMainState; a client that may not decide goes to Waiting.
bool MonsterGuideState_Deciding::WaitsInstead() {
  if (MayDecide() && IsSettled()) return false;
  ChangeTo(MayDecide() ? EMonsterGuideState::WaitingMainState : EMonsterGuideState::Waiting);
  return true;
}

// ---- Waiting ----

void MonsterGuideState_Waiting::Enter(const StateParameters&) { StartRoutine(CoUpdate()); }

Task<> MonsterGuideState_Waiting::CoUpdate() {
  // Lets a frame pass before the first test, so the state is not left again inside its own Enter.
  // When the party is off the routine ends, and the guide rests here until something enters a
  // state anew.
  do {
    co_await NextFrame();
    if (!Together::IsOn()) co_return;
  } while (!MayDecide());
  HandOver();
}

void MonsterGuideState_WaitingMainState::Enter(const StateParameters&) { StartRoutine(CoCheckMainState()); }

// Does not ask who may decide: Idle, Move and Chase test that themselves before they tell a step
// or a skill.
Task<> MonsterGuideState_WaitingMainState::CoCheckMainState() {
  while (!IsSettled()) co_await NextFrame();
  HandOver();
}

void MonsterGuideState_WaitingMainState::HandOver() {
  // False because the chase is being taken up again, so no alert is shown.
  if (!ChaseWhoIsInSight(false)) ChangeToMoveOrIdle();
}

void MonsterGuideState_Skill::OnRecvSkill() {
  ChangeTo(MayDecide() ? EMonsterGuideState::WaitingMainState : EMonsterGuideState::Waiting);
}

// ---- Idle ----

MonsterGuideState_Idle::Type MonsterGuideState_Idle::GetCurrentType() const {
  return _monster->Room() && !_monster->Room()->pPlayers().empty() ? Type::WithHero : Type::Alone;
}

void MonsterGuideState_Idle::Enter(const StateParameters&) {
  _type = GetCurrentType();
  _remainTime = _type == Type::WithHero ? engine().random.Range(1.0f, 2.5f) : engine().random.Range(10.0f, 15.0f);
}

void MonsterGuideState_Idle::Tick() {
  // Entering Idle anew draws a new rest when heroes come or go: of 12 seconds left, at most 2.5
  // remain once a hero walks in.
  if (GetCurrentType() != _type) return ChangeTo(EMonsterGuideState::Idle);
  // At a speed of 0 the countdown is skipped, so a monster that cannot walk is not sent to wander.
  if (WaitsInstead() || ChaseWhoIsInSight() || _status->_move_speed == 0) return;
  _remainTime -= MonsterMoves::FrameTime();
  if (_remainTime <= 0) ChangeTo(EMonsterGuideState::Move);
}

// ---- Walking ----

void MonsterGuideState_Walking::BeginWalk() {
  _x = X();
  _direction = 0;
}

// Tells the room to stop, however the walk ended; if the last direction told was 0, nothing is
// sent.
void MonsterGuideState_Walking::Exit() {
  TellDirection(0);
  MonsterGuideState::Exit();
}

void MonsterGuideState_Walking::TellDirection(int32_t direction) {
  if (std::exchange(_direction, direction) != direction)
    Together::Tell(&RoomSender::AddPacket_Monster_SetDirection, _monster->pClientID(), direction);
}

// With _x 10, speed 3, direction -1 and a frame of 0.02 seconds, x becomes 9.94 and -0.06 is sent.
// If something stops it at 9.97, -0.03 is sent and the result is false.
bool MonsterGuideState_Walking::TellStep(int32_t direction, bool obstacles) {
  const float speed = _status->pMoveSpeed_Calculated();
  float x = _x + speed * MonsterMoves::FrameTime() * static_cast<float>(direction);
  const bool is_stopped = MonsterMoves::Correct(*_monster, x, direction, obstacles);
  TellDirection(direction);
  Together::Tell(&RoomSender::AddPacket_Monster_SetMoveSpeed, _monster->pClientID(), speed);
  Together::Tell(&RoomSender::Addpacket_Monster_AdjustPositionX, _monster->pClientID(), x - std::exchange(_x, x));
  return !is_stopped;
}

void MonsterGuideState_Move::Enter(const StateParameters&) {
  BeginWalk();
  if (!MayDecide()) return ChangeTo(EMonsterGuideState::Waiting);
  StartRoutine(CoUpdate());
}

Task<> MonsterGuideState_Move::CoUpdate() {
  const int32_t direction = MonsterMoves::DrawDirection();
  TellDirection(direction);
  const float duration = engine().random.Range(1.0f, 2.0f);
  for (float elapsed = 0; elapsed < duration; elapsed += MonsterMoves::FrameTime()) {
    if (WaitsInstead() || ChaseWhoIsInSight()) co_return;
    // While restrained no step is told but the time still runs; being stopped ends the walk before
    // its time.
    if (!_monster->IsRestrained() && !TellStep(direction)) break;
    co_await NextFrame();
  }
  ChangeTo(EMonsterGuideState::Idle);
}

// ---- Chase ----

void MonsterGuideState_Chase::Enter(const StateParameters& parameters) {
  BeginWalk();
  _target = parameters.size() >= 2 ? parameters.Get<Entity*>(1) : _monster->FindNearestEnemy_InSight();
  if (!_target) return ChangeToMoveOrIdle();
  if (parameters.Has<bool>(0) && parameters.Get<bool>(0) && MonsterMoves::ShowsAlert(*_monster))
    Together::Tell(&RoomSender::Add_RP_MonsterChase, _monster->pClientID(), _monster->pRoomID(),
                   MonsterMoves::Towards(X(), *_target));
}

void MonsterGuideState_Chase::Tick() {
  if (WaitsInstead()) return;
  if (!MonsterMoves::Retarget(*_monster, _target)) return ChangeToMoveOrIdle();
  // Measured from the position told to the room, which the monster here may not have reached yet.
  const int32_t direction = MonsterMoves::Towards(_x, *_target);
  const float gap = _monster->Gap(_target.get());
  // Each skill's own cool-down is ignored here, but the pause shared by all skills still holds a
  // cast back.
  if (MonsterMoves::HasSkillInReach(*_monster, gap, MonsterMoves::CoolDowns::Ignore)) return TellSkill(direction);
  if (gap <= _status->_chaseDistance || _status->_move_speed == 0 || _monster->IsRestrained()) return;
  // When the way is blocked, the first skill in use is ordered instead, whatever its range or
  // cool-down.
  if (TellStep(direction)) return;
  _monster->_skillSelected = MonsterMoves::GetFirstSkill(*_monster);
  TellSkill(direction);
}

void MonsterGuideState_Chase::TellSkill(int32_t direction) {
  // Taking the choice out makes the next cast draw afresh. With no skill at all the chase simply
  // goes on.
  const Monster::SkillPointer skill = std::exchange(_monster->_skillSelected, nullptr);
  if (!skill) return;
  Together::Tell(&RoomSender::Add_RP_MonsterSkill, _monster->pClientID(), _monster->pRoomID(), skill->_baseInfo->_key,
                 direction);
  ChangeTo(EMonsterGuideState::Skill);
}
