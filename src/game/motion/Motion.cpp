/*
 * Moves characters along x, at once or frame by frame, and reports by how much x has changed.
 * Step, and with it Walk and Drift, has its goal corrected for room and obstacles on every call.
 * Slide and Dash instead glide to an end worked out beforehand, by CalculateTargetX and PlanDash,
 * and do not look for obstacles on the way.
 */
#include "game/motion/Motion.h"

#include "app/sound/GameSoundManager.h"
#include "data/GlobalDefines.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "engine/tween/Mix.h"
#include "enums/Resource.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/Character.h"
#include "game/combat/CollisionManager.h"
#include "game/combat/areas/ColliderEntity_Obstacle.h"
#include "game/map/MapRoom.h"
#include "game/party/Together.h"

using namespace engine;

namespace Motion {

// Obstacles tell only monsters and heroes apart.
static EEntityType MoverType(const Character& who) {
  return who.IsMonster() ? EEntityType::Monster : EEntityType::Player;
}

static float PutAtX(Character& who, float x) {
  const Vec2 from = who.GetPosV2();
  who.SetPos(x, from.y);
  return x - from.x;
}

// Goes from one x to another in `seconds`, and ends exactly there.
static Task<> Glide(Ref<Character> who, float from, float to, float seconds, Ease ease, Moved moved) {
  // Sets x from the two fixed ends and does not add to where the character stands, so any other
  // change of x during the glide is overwritten. With `seconds` at 0 the character is put at `to`
  // at once.
  for (float elapsed = 0; elapsed < seconds; elapsed += who->engine().clock.frame_time) {
    moved(PutAtX(*who, Mix(from, to, EaseAt(ease, elapsed / seconds))));
    co_await NextFrame();
  }
  moved(PutAtX(*who, to));
}

float Step(Character& who, float direction, float distance) {
  float x = who.GetPosV2().x + distance * Side(direction);
  // Changes `x` in place, so the step can turn out shorter: from 3, a step of 0.5 to the right
  // aims at 3.5; corrected to 3.2, it gives 0.2.
  CollisionManager::CorrectPosition(x, who.pTeam(), direction, who.FindRoom(), who.pBox_Body(), true, true,
                                    MoverType(who));
  return PutAtX(who, x);
}

float Walk(Character& who, float direction, float speed, float slowest_pace) {
  who.PlayAnim(ECharacterAnimType::Walk);
  who.SetDirection(Side(direction));
  MatchPace(who, speed, slowest_pace);
  return Step(who, direction, speed * who.engine().clock.frame_time);
}

void MatchPace(Character& who, float speed, float slowest_pace) {
  const float as_drawn = who.pStatus()._move_anim_default;
  // With a drawn pace of 2, a speed of 3 plays at 1.5, and a speed of 0.5 at 0.25 or at
  // `slowest_pace`, if that is more. Without a drawn pace there is nothing to divide by.
  SetAnimSpeed(who, as_drawn > 0 ? std::max(std::abs(speed) / as_drawn, slowest_pace) : 1);
}

void SetAnimSpeed(Character& who, float speed) {
  if (SkeletonRenderer* animator = who.pAnimator()) animator->skeleton().speed = speed;
}

// ---- Blows ----

bool IsHeld(const Character& who) { return who.pBuffs().HasControlCC(); }

// Finds the nearest obstacle on that side which the character cannot pass.
static const ColliderEntity_Obstacle* NextObstacle(const Character& who, const MapRoom& room, float side) {
  const ColliderEntity_Obstacle* nearest = nullptr;
  float least = std::numeric_limits<float>::max();
  for (const ColliderEntity_Obstacle* obstacle : room.pObstacles()) {
    // Measured between positions, not edges: an obstacle whose position lies behind is passed
    // over, even if it reaches further forward.
    const float ahead = (obstacle->GetPosV2().x - who.GetPosV2().x) * side;
    if (ahead < 0 || ahead >= least || obstacle->CanPass(MoverType(who), who.pTeam())) continue;
    nearest = obstacle;
    least = ahead;
  }
  return nearest;
}

float CalculateTargetX(Character& who, float direction, float distance) {
  const float target = who.GetPosV2().x + distance * Side(direction);
  const MapRoom* room = who.FindRoom();
  if (!room) return target;
  const Box body = who.pBox_Body();
  const ColliderEntity_Obstacle* obstacle = NextObstacle(who, *room, Side(direction));
  if (direction > 0) {
    const float wall = obstacle ? std::min(room->pRight(), obstacle->pLeft()) : room->pRight();
    // The body box is relative to the position. From x 2, a push of 5 towards a wall at 6 with
    // max_x 0.5 gives min(7, 5.5) = 5.5, where the body touches the wall.
    return std::min(target, wall - body.max_x);
  }
  const float wall = obstacle ? std::max(room->pLeft(), obstacle->pRight()) : room->pLeft();
  return std::max(target, wall - body.min_x);
}

Task<> Slide(Ref<Character> who, float direction, float distance, Moved moved) {
  // Counts the distance asked for, not the way that is left: a slide cut short by a wall takes
  // just as long and is slower. At 0 it ends without calling `moved`.
  const float seconds = distance / MapRoom::CELL_WIDTH * GlobalDefines::_knockbackTime;
  if (seconds == 0) co_return;
  co_await Glide(who, who->GetPosV2().x, CalculateTargetX(*who, direction, distance), seconds, Ease::OutCubic, moved);
}

Task<> Drift(Ref<Character> who, float speed_x, Moved moved) {
  while (who->pIsAirborne()) {
    // Reports 0 when there is no sideways speed, so that the listener still hears of each frame in
    // the air.
    moved(speed_x == 0 ? 0 : Step(*who, speed_x, std::abs(speed_x) * who->engine().clock.frame_time));
    co_await NextFrame();
  }
  moved(0);
}

void ShowLanding(Character& who) {
  GameSoundManager::Instance().PlaySFXWithTableNoTask(sound::Buff_Airbone_Landing);
  who.ShowEffectWithoutReturn(prefab::EffectBuff_Airbone, ECharBoneType::None, false);
}

void TakeFallDamage(Character& who, int32_t damage, float direction) {
  if (who.pBuffs().HasBuff(EBufType::Bf_Invincibility)) return who.ShowText_Type1(ECharacTextType::Immune);
  if (who.pBuffs().HasBuff(EBufType::Bf_Disappear)) return;
  const ECharacTextType text = who.IsMonster() ? ECharacTextType::MonsterDamage : ECharacTextType::PlayerDamage;
  if (Together::Hurt(who, damage, {text, Character::kDamageTextSeconds, -direction, true})) who.Shake();
}

// ---- Dashes ----

// Finds the x at which a dash that would sweep the local box `reach` meets a wall or an obstacle.
static std::optional<float> DashWall(const Character& who, const MapRoom& room, bool to_right, const Box& reach) {
  const float x = who.GetPosV2().x;
  if (to_right) {
    if (const auto* obstacle = room.GetCollisionRightObstacle(MoverType(who), who.pTeam(), x, reach))
      return std::min(obstacle->pLeft(), room.pRight());
    return x + reach.max_x > room.pRight() ? std::optional(room.pRight()) : std::nullopt;
  }
  if (const auto* obstacle = room.GetCollisionLeftObstacle(MoverType(who), who.pTeam(), x, reach))
    return std::max(obstacle->pRight(), room.pLeft());
  return x + reach.min_x < room.pLeft() ? std::optional(room.pLeft()) : std::nullopt;
}

DashPath PlanDash(Character& who, float distance) {
  constexpr float kHeight = 0.4f;
  const Vec2 start = who.GetPosV2();
  const bool to_right = who.GetDirection() > 0;
  const Box body = who.pBox_Body();
  // Here x is relative to the character, but y is in the world. From x 4, a dash of 3 to the right
  // with a body from -0.5 to 0.5 reaches from -0.5 to 3.5. A wall at 6 is met, as 4 + 3.5 is more,
  // so the target becomes 5.5 and the swept box runs from 3.5 to 6.
  const Box reach{body.min_x - (to_right ? 0 : distance), start.y, body.max_x + (to_right ? distance : 0),
                  start.y + kHeight};

  float target_x = start.x + (to_right ? distance : -distance);
  const MapRoom* room = who.FindRoom();
  if (const auto wall = room ? DashWall(who, *room, to_right, reach) : std::nullopt)
    target_x = *wall - (to_right ? body.max_x : body.min_x);

  const auto [left, right] = std::minmax(start.x, target_x);
  return {start.x, target_x, {left + body.min_x, start.y, right + body.max_x, start.y + kHeight}};
}

Task<> Dash(Ref<Character> who, DashPath path, Moved moved) {
  constexpr float kWindUp = 0.2f, kOneWay = 0.5f;
  co_await Seconds(kWindUp);
  co_await Glide(who, path.start_x, path.target_x, kOneWay, Ease::OutQuart, moved);
  co_await NextFrame();
  // Returns to the planned start, wherever the character was pushed meanwhile.
  co_await Glide(who, path.target_x, path.start_x, kOneWay, Ease::OutQuart, moved);
}

}  // namespace Motion
