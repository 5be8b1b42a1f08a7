#pragma once
#include "game/monsters/Monster.h"

// The small moves and choices of which the states of monsters, and of their guides, are made. A direction is 1 or -1.
namespace MonsterMoves {

float FrameTime();
// 1 when `x` is left of the target, else -1.
int32_t Towards(float x, const Entity& target);
int32_t DrawDirection();

// Moves `x` back to where an obstacle or the end of the room stops the monster; true if it did.
bool Correct(const Monster& monster, float& x, int32_t direction, bool obstacles = true, bool room_area = true);
// Faces that way and moves its legs as fast as `speed` asks, but no slower than `slowest` times their own pace.
void ShowWalk(Monster& monster, int32_t direction, float speed, float slowest = 0.1f);
// Takes one frame's step at its own speed. False, and it stands at what is in the way, when it is stopped.
bool Walk(Monster& monster, int32_t direction);

// Turns to whoever is nearest in sight, or else keeps the target while that lives and is in the room. False when there
// is nobody left to chase.
bool Retarget(const Monster& monster, engine::Spawned<Entity>& target);

enum class CoolDowns { Count, Ignore };
// Draws one of its skills by their weights; none if none can be used.
Monster::SkillPointer GetSkillWithWeight(const Monster& monster, CoolDowns cool_downs = CoolDowns::Count);
// The first that is in use, ready or not.
Monster::SkillPointer GetFirstSkill(const Monster& monster);
// Chooses a skill if it is time to, and tells whether the chosen one can be cast now, over that gap.
bool HasSkillInReach(Monster& monster, float gap, CoolDowns cool_downs = CoolDowns::Count);

// Whether a monster that has just noticed a target shows it. Bosses are never surprised, nor is who cannot walk.
bool ShowsAlert(const Monster& monster);

}  // namespace MonsterMoves
