#pragma once
#include "engine/core/Task.h"
#include "tables/Skill.h"

class Character;
namespace engine {
class SkeletonTrack;
}

// A skill is up to three animations, one after the other. Whoever casts it plays each like this:
//
//   for (size_t i = 0; const auto track = SkillAnimation::Start(who, skill, i); ++i) {
//     track->speed = SkillAnimation::Limit(speed);
//     co_await SkillAnimation::Play(&who, track, move, strike);
//   }
namespace SkillAnimation {

using Active = Table_Skill_Active::Values;

// Whether the skill has an animation with that index; a blank name ends them.
bool Has(const Active& skill, size_t index);
// Begins that animation. None past the last one, and with a warning when the skeleton lacks it.
std::shared_ptr<engine::SkeletonTrack> Start(Character& who, const Active& skill, size_t index);
// No skill plays at less than half or more than twice its own speed.
constexpr float Limit(float speed) { return std::clamp(speed, 0.5f, 2.0f); }

// Lasts as long as the track takes at its speed. `move` is called in each frame and at the end. `on_event`, if there is
// one, is called for each event of the animation: for at most one in a frame, and for all that are left at the end.
engine::Task<> Play(engine::Ref<Character> who, std::shared_ptr<engine::SkeletonTrack> track,
                    std::function<void()> move, std::function<void()> on_event);

// Takes one frame's step of what the skill moves its caster during that animation. Gives the change of x.
float Move(Character& who, const Active& skill, size_t index);
// The leaps and blinks of heroes: they always play at their own speed, and a legend lengthens them.
bool IsMovementSkill(const Active& skill);

}  // namespace SkillAnimation
