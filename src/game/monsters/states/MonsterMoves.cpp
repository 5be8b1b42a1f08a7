/*
 * Holds the steps and choices shared by the monster's own states and its guide: drawing a
 * direction, walking one frame, keeping a target, choosing a skill. Apart from the choice, which
 * stays on the monster as _skillSelected with its remaining time, nothing is remembered between
 * calls. Time and chance come from the current engine.
 */
#include "game/monsters/states/MonsterMoves.h"

#include "engine/core/Engine.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/CollisionManager.h"
#include "game/combat/skills/SkillInfo.h"
#include "game/motion/Motion.h"

using namespace engine;

namespace MonsterMoves {

static bool IsInUse(const SkillInfo_Monster& skill) { return skill._baseInfo && skill._baseInfo->_use; }

float FrameTime() { return Engine::Current().clock.frame_time; }

int32_t Towards(float x, const Entity& target) { return x < target.GetPosV2().x ? 1 : -1; }

int32_t DrawDirection() { return Engine::Current().random.Range(0, 2) == 0 ? 1 : -1; }

bool Correct(const Monster& monster, float& x, int32_t direction, bool obstacles, bool room_area) {
  return CollisionManager::CorrectPosition(x, monster.pTeam(), static_cast<float>(direction), monster.Room(),
                                           monster.pBox_Body(), obstacles, room_area, monster.pEntityType());
}

void ShowWalk(Monster& monster, int32_t direction, float speed, float slowest) {
  const float own_speed = monster.pStatus()._move_speed;
  monster.SetDirection(static_cast<float>(direction));
  monster.PlayAnim(ECharacterAnimType::Walk);
  // With an own speed of 2, walking at 1 plays at half pace; walking at 0.1 would give 0.05 and is
  // raised to `slowest`, 0.1 by default. An own speed of 0 would divide by zero and gives the
  // normal pace.
  Motion::SetAnimSpeed(monster, own_speed > 0 ? std::max(speed / own_speed, slowest) : 1);
}

bool Walk(Monster& monster, int32_t direction) {
  const float speed = monster.pStatus().pMoveSpeed_Calculated();
  Vec2 place = monster.GetPosV2();
  place.x += speed * FrameTime() * static_cast<float>(direction);
  const bool is_stopped = Correct(monster, place.x, direction);
  // The place is set even when the monster is stopped, so it ends flush with the obstacle rather
  // than a step short of it.
  monster.SetPos(place);
  if (!is_stopped) ShowWalk(monster, direction, speed);
  return !is_stopped;
}

bool Retarget(const Monster& monster, Spawned<Entity>& target) {
  if (Entity* in_sight = monster.FindNearestEnemy_InSight()) {
    target = in_sight;
    return true;
  }
  // Being out of sight does not end a chase, but leaving the room does. A target that is no
  // character has no death to check and is kept.
  if (!target || target->pRoomID() != monster.pRoomID()) return false;
  return !target->AsCharacter() || !target->AsCharacter()->IsDied_EnterPortal();
}

Monster::SkillPointer GetSkillWithWeight(const Monster& monster, CoolDowns cool_downs) {
  const auto weight_of = [cool_downs](const SkillInfo_Monster& skill) {
    const bool is_ready = cool_downs == CoolDowns::Ignore || skill._curCoolTime >= skill._coolTime;
    // A negative weight counts as 0, and a skill of weight 0 cannot be drawn.
    return IsInUse(skill) && is_ready ? std::max(skill._weight, 0) : 0;
  };
  int32_t sum = 0;
  for (const auto& skill : monster._skills) sum += weight_of(*skill);
  if (sum == 0) return nullptr;
  int32_t left = Engine::Current().random.Range(0, sum);
  // Subtracts weights until the draw falls below zero. With weights 3 and 1, a draw of 0 to 2
  // takes the first skill and 3 takes the second.
  for (const auto& skill : monster._skills)
    if ((left -= weight_of(*skill)) < 0) return skill;
  return nullptr;
}

Monster::SkillPointer GetFirstSkill(const Monster& monster) {
  const auto first = std::ranges::find_if(monster._skills, [](const auto& skill) { return IsInUse(*skill); });
  return first == monster._skills.end() ? nullptr : *first;
}

bool HasSkillInReach(Monster& monster, float gap, CoolDowns cool_downs) {
  constexpr float kSecondsHeld = 3;
  if (monster.pStatus()._skillCoolTime > 0) return false;
  Monster::SkillPointer& chosen = monster._skillSelected;
  // A choice is held for three seconds even when out of reach, so the monster can close in on it
  // instead of changing its mind each frame. If nothing could be drawn the time is not set, and
  // the next call draws again.
  if (!chosen || monster._leftTimeSkillSelect <= 0) {
    chosen = GetSkillWithWeight(monster, cool_downs);
    if (chosen) monster._leftTimeSkillSelect = kSecondsHeld;
  }
  // Silence holds back the cast but leaves the choice standing.
  return chosen && gap <= chosen->_activeInfo->_range && !monster.pBuffs().HasBuff(EBufType::Silence);
}

bool ShowsAlert(const Monster& monster) {
  return monster.pStatus()._move_speed > 0 && monster.pStatus().MonsterType() != EMonsterType::Boss;
}

}  // namespace MonsterMoves
