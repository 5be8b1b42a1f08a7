/*
 * Brings a monster to its target and hands over to the Skill state once a skill reaches. Enter
 * takes the target it was given or looks for one; Tick then decides anew each time, testing party,
 * target, reach and distance in that order, and the first that applies wins. Tick and WalkOn both
 * end in Cast, which takes the skill from `_monster->_skillSelected`.
 */
#include "game/monsters/states/MonsterState_Chase.h"

#include "game/monsters/states/MonsterMoves.h"
#include "game/motion/Motion.h"
#include "game/party/Together.h"

using namespace engine;

void MonsterState_Chase::Enter(const StateParameters& parameters) {
  // Index 1 is read only when two parameters came. A null target is treated like a missing one.
  _target = parameters.size() >= 2 ? parameters.Get<Entity*>(1) : nullptr;
  if (!_target) _target = _monster->FindNearestEnemy_InSight();
  if (!_target) return ChangeToMoveOrIdle();
  // One that cannot walk keeps its target but gives no alert; Tick still turns it.
  if (_status->_move_speed <= 0) return;
  if (parameters.Has<bool>(0) && parameters.Get<bool>(0) && MonsterMoves::ShowsAlert(*_monster))
    _monster->ShowEffectWithoutReturn(prefab::Effect_Chase, ECharBoneType::Head_Top, true);
  _monster->SetDirection(static_cast<float>(MonsterMoves::Towards(X(), *_target)));
}

void MonsterState_Chase::Exit() {
  Motion::SetAnimSpeed(*_monster, 1);
  MonsterState::Exit();
}

void MonsterState_Chase::Tick() {
  if (Together::IsOn()) return ChangeTo(EMonsterState::Idle);
  if (!MonsterMoves::Retarget(*_monster, _target)) return ChangeToMoveOrIdle();
  const int32_t direction = MonsterMoves::Towards(X(), *_target);
  _monster->SetDirection(static_cast<float>(direction));
  const float gap = _monster->Gap(_target.get());
  if (MonsterMoves::HasSkillInReach(*_monster, gap)) return Cast(direction);
  // Within `_chaseDistance`, without speed or restrained, it stands idle even though no skill
  // reaches.
  if (gap > _status->_chaseDistance && _status->_move_speed > 0 && !_monster->IsRestrained()) return WalkOn(direction);
  _monster->PlayAnim(ECharacterAnimType::Idle);
}

// It strikes at whatever stands in its way.
void MonsterState_Chase::WalkOn(int32_t direction) {
  const float speed = _status->pMoveSpeed_Calculated();
  MonsterMoves::ShowWalk(*_monster, direction, speed);
  Vec2 place = _monster->GetPosV2();
  place.x += speed * MonsterMoves::FrameTime() * static_cast<float>(direction);
  MonsterMoves::Correct(*_monster, place.x, direction, false, true);
  // Only this second correction decides whether the way is blocked; the answer of the first is
  // dropped.
  const bool is_blocked = MonsterMoves::Correct(*_monster, place.x, direction, true, false);
  _monster->SetPos(place);
  if (!is_blocked) return;
  _monster->_skillSelected = MonsterMoves::GetFirstSkill(*_monster);
  Cast(direction);
}

void MonsterState_Chase::Cast(int32_t direction) {
  // The exchange leaves null behind, so a chosen skill serves one cast only.
  ChangeTo(EMonsterState::Skill, std::exchange(_monster->_skillSelected, nullptr), direction);
}
