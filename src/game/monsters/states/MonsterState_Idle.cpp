/*
 * Moves a monster about while it has nobody to fight. Outside a party, Idle and Move hand over to
 * each other: Idle waits a random time, Move walks a random time, and both give way to a chase
 * when a target comes into sight. In a party Move sends itself back to Idle, and Move_Follow walks
 * by the values last given to Synchronize instead.
 */
#include "game/monsters/states/MonsterState_Idle.h"

#include "game/hero/Player.h"
#include "game/map/MapRoom.h"
#include "game/map/objects/Door.h"
#include "game/monsters/states/MonsterMoves.h"
#include "game/motion/Motion.h"
#include "game/party/Together.h"

using namespace engine;

// ---- Idle ----

void MonsterState_Idle::Enter(const StateParameters&) {
  _monster->PlayAnim(ECharacterAnimType::Idle);
  if (_monster->IsFarFromPlayer()) return ChangeTo(EMonsterState::Lock);
  StartRoutine(CoUpdate());
}

Task<> MonsterState_Idle::CoUpdate() {
  const float wait = engine().random.Range(1.0f, 2.5f);
  for (float elapsed = 0;; elapsed += MonsterMoves::FrameTime()) {
    co_await NextFrame();
    if (_monster->IsFarFromPlayer()) co_return ChangeTo(EMonsterState::Lock);
    // In a party neither chase nor walk can begin, but the distance test above still applies and
    // the time still counts.
    if (Together::IsOn()) continue;
    if (ChaseWhoIsInSight()) co_return;
    // Without speed it never gets past this, and goes on looking round for as long as it is idle.
    if (elapsed >= wait && _status->_move_speed > 0) co_return ChangeTo(EMonsterState::Move);
  }
}

// ---- Move ----

void MonsterState_Move::OnInited() {
  MonsterState::OnInited();
  // Taken once at initialisation and not on each walk, so that it stays the same however far the
  // monster strays.
  initPos = X();
}

void MonsterState_Move::Enter(const StateParameters&) {
  if (_status->_move_speed == 0 || Together::IsOn()) return ChangeTo(EMonsterState::Idle);
  _direction = MonsterMoves::DrawDirection();
  transformDirection = false;
  StartRoutine(CoUpdate());
}

void MonsterState_Move::Exit() {
  Motion::SetAnimSpeed(*_monster, 1);
  MonsterState::Exit();
}

Task<> MonsterState_Move::CoUpdate() {
  const float duration = engine().random.Range(1.0f, 2.0f);
  for (float elapsed = 0; elapsed < duration; elapsed += MonsterMoves::FrameTime()) {
    // The chase has already been started by then, so this must leave without the change to Idle at
    // the end.
    if (ChaseWhoIsInSight()) co_return;
    // A restrained monster stands, yet its walking time runs on.
    if (_monster->IsRestrained())
      _monster->PlayAnim(ECharacterAnimType::Idle);
    else if (!Step())
      break;
    co_await NextFrame();
  }
  ChangeTo(EMonsterState::Idle);
}

bool MonsterState_Move::Step() {
  constexpr float kAtHome = 0.2f;
  const Player* hero = Player::Instance();
  const bool is_hero_dead = hero && hero->GetCurrentStatePlayer() == EPlayerState::Die;
  // With the hero dead, a walk ends once it is within 0.2 of its starting place: from 5, at 5.1
  // for example.
  if (is_hero_dead && std::abs(X() - initPos) < kAtHome) return false;
  if (is_hero_dead && X() > initPos) _direction = -1;
  if (!MonsterMoves::Walk(*_monster, _direction)) return false;
  // Turns once per walk at most. After turning it is still within 0.4 of the door for a while, and
  // would otherwise flip back and forth.
  if (!is_hero_dead && !transformDirection && IsAtDoor()) TurnRound();
  return true;
}

bool MonsterState_Move::IsAtDoor() const {
  const MapRoom* room = _monster->Room();
  return room && std::ranges::any_of(room->pDoors(),
                                     [this](const Door* door) { return std::abs(door->GetPosV2().x - X()) < 0.4f; });
}

void MonsterState_Move::TurnRound() {
  _direction = -_direction;
  transformDirection = true;
}

// ---- Move_Follow ----

void MonsterState_Move_Follow::Synchronize(float x, int32_t direction, float moveSpeed) {
  _targetX = x;
  _direction = std::clamp(direction, -1, 1);
  _moveSpeed = moveSpeed;
}

void MonsterState_Move_Follow::Enter(const StateParameters&) { _monster->PlayAnim(ECharacterAnimType::Walk); }

void MonsterState_Move_Follow::Tick() {
  if (!Together::IsOn()) return ChangeTo(EMonsterState::Idle);
  if (_direction == 0) return;
  if (_monster->IsRestrained()) {
    _monster->PlayAnim(ECharacterAnimType::Idle);
    return;
  }
  const auto direction = static_cast<float>(_direction);
  // The gap counts along the walking direction. With a `_moveSpeed` of 1, being 0.5 behind gives
  // 1.5 and being 0.5 ahead gives 0.5. The lower limit keeps it moving forward even when far
  // ahead, the upper one stops it from darting.
  const float speed = std::clamp(_moveSpeed + (_targetX - X()) * direction, 0.1f, 2.0f);
  MonsterMoves::ShowWalk(*_monster, _direction, speed, 0.3f);
  Motion::Step(*_monster, direction, speed * MonsterMoves::FrameTime());
}

void MonsterState_Move_Follow::Exit() {
  MonsterState::Exit();
  Motion::SetAnimSpeed(*_monster, 1);
}
