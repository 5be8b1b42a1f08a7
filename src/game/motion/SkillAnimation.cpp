/*
 * Runs the animations of a skill for whoever casts it. Start gives the track, or null, which ends
 * the caller's loop; Play then counts the frames and calls back for movement and events, and Move
 * can serve as the movement.
 */
#include "game/motion/SkillAnimation.h"

#include "engine/core/Engine.h"
#include "engine/core/Log.h"
#include "engine/skeleton/Skeleton.h"
#include "engine/value/Unicode.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/buffs/legends/LegendBuffs.h"
#include "game/combat/Character.h"
#include "game/motion/Motion.h"

using namespace engine;

namespace SkillAnimation {

bool Has(const Active& skill, size_t index) { return index < skill._ani.size() && !Trim(skill._ani[index]).empty(); }

std::shared_ptr<SkeletonTrack> Start(Character& who, const Active& skill, size_t index) {
  if (!Has(skill, index)) return nullptr;
  const std::string_view name = Trim(skill._ani[index]);
  auto track = who.PlayAnim(ECharacterAnimType::Skill, true, name);
  if (!track) LogWarning("skill", "skill anim not found(name = " + std::string(name) + ")");
  return track;
}

// The colossus has an event that only marks a sound; as a blow it counts from the start.
static float TimeOf(const SkeletonEvent& event) { return event.name == "golemboss_sound" ? 0 : event.time; }

Task<> Play(Ref<Character> who, std::shared_ptr<SkeletonTrack> track, std::function<void()> move,
            std::function<void()> on_event) {
  // The speed is read once, so it must be set before Play and be above 0. At speed 1.5 a track of
  // 1.2 s lasts 0.8 s, and an event at 0.6 s falls at 0.4 s.
  const float speed = track->speed, seconds = track->EndTime() / speed;
  std::span<const SkeletonEvent> events;
  if (on_event) events = track->animation->events;

  for (float elapsed = 0; elapsed < seconds; elapsed += who->engine().clock.frame_time) {
    move();
    // Looks at the front event alone, so the others wait behind it. `move` has run by now, so a
    // blow falls from the new place.
    if (!events.empty() && TimeOf(events.front()) / speed <= elapsed) {
      events = events.subspan(1);
      on_event();
    }
    co_await NextFrame();
  }
  for (size_t left = events.size(); left > 0; --left) on_event();
  move();
}

float Move(Character& who, const Active& skill, size_t index) {
  const float forwards = index < skill._ani_move.size() ? skill._ani_move[index] : 0;
  if (forwards == 0) return 0;
  float speed = std::abs(forwards);
  const auto* legend = IsMovementSkill(skill) ? who.pBuffs().GetBuff<Buff_Legend_MoveSkillDistance>() : nullptr;
  if (legend) speed *= 1 + legend->_distanceRate;
  // The signs multiply: a negative move takes a caster who faces left to the right, which is
  // backwards.
  return Motion::Step(who, forwards * who.GetDirection(), speed * who.engine().clock.frame_time);
}

bool IsMovementSkill(const Active& skill) {
  constexpr int32_t kGroups[] = {1091, 1101, 2101, 11091, 11101, 12101};
  return std::ranges::find(kGroups, skill._base_id) != std::end(kGroups);
}

}  // namespace SkillAnimation
