/*
 * Holds a monster in a helpless pose or makes it run from whoever frightened it, until no
 * controlling buff is left, and then returns it to Idle. CoUpdate tests the buffs each frame
 * before Suffer picks what to show. `_direction` remembers the last flight direction sent to the
 * party, so that Exit knows whether there is one to take back.
 */
#include "game/monsters/states/MonsterState_CrowdControl.h"

#include "game/buffs/CharacterBuffs.h"
#include "game/monsters/states/MonsterMoves.h"

using namespace engine;

void MonsterState_ControlCC::Enter(const StateParameters&) {
  _direction = 0;
  if (_monster->pBuffs().HasControlCC()) _monster->ClearSkillSounds();
  StartRoutine(CoUpdate());
}

void MonsterState_ControlCC::Exit() {
  MonsterState::Exit();
  Motion::SetAnimSpeed(*_monster, 1);
  // Zero means standing. It is sent only if a flight was announced before.
  if (_direction != 0 && Together::IsGameMaster())
    Together::Tell(&RoomSender::AddPacket_Monster_SetDirection, _monster->pClientID(), 0);
}

Task<> MonsterState_ControlCC::CoUpdate() {
  while (_monster->pBuffs().HasControlCC()) {
    Suffer();
    co_await NextFrame();
  }
  ChangeTo(EMonsterState::Idle);
}

// Of several ailments the most crippling one shows.
void MonsterState_ControlCC::Suffer() {
  const auto has = [this](EBufType type) { return _monster->pBuffs().HasBuff(type); };
  const bool is_rigid = has(EBufType::Stun) || has(EBufType::Freeze) || has(EBufType::Electric);
  const auto pose = is_rigid ? ECharacterAnimType::Freeze : ECharacterAnimType::Idle;
  // Polymorph is tested first because it needs its own call; a stunned one still gets the Freeze
  // pose there.
  if (has(EBufType::Polymorph))
    _monster->PlayAnimPolymorph(pose);
  else if (is_rigid || has(EBufType::Fascination))
    _monster->PlayAnim(pose);
  else
    UpdateHorror();
}

void MonsterState_ControlCC::UpdateHorror() {
  constexpr float kFlightSpeed = 0.1f;
  const Character* feared = _monster->pBuffs().GetBuff(EBufType::Horror)->pCaster();
  if (!feared || feared->IsDied_EnterPortal()) {
    _monster->PlayAnim(ECharacterAnimType::Idle);
    return;
  }
  // Negated to run away: with the caster on the right, Towards gives 1 and the monster flees at
  // -1.
  const int32_t direction = -MonsterMoves::Towards(X(), *feared);
  MonsterMoves::ShowWalk(*_monster, direction, kFlightSpeed);
  const float dx = Motion::Step(*_monster, static_cast<float>(direction), kFlightSpeed * MonsterMoves::FrameTime());
  if (!Together::IsGameMaster()) return;
  const std::string& id = _monster->pClientID();
  // The direction is sent only when it changes, the speed and the step every time.
  if (std::exchange(_direction, direction) != direction)
    Together::Tell(&RoomSender::AddPacket_Monster_SetDirection, id, direction);
  Together::Tell(&RoomSender::AddPacket_Monster_SetMoveSpeed, id, kFlightSpeed);
  Together::TellStep(*_monster, dx);
}
