#pragma once
#include "engine/core/Task.h"
#include "game/combat/Box.h"

class Character;

// How fighters move along the floor: heroes, monsters and the copies of other players alike. A direction above 0 is
// to the right. The states that are made of these moves stand in ReactionStates.h.
namespace Motion {

// Hears of each frame's move, with the change of x.
using Moved = std::function<void(float dx)>;

// 1 for a direction above 0, else -1.
constexpr float Side(float direction) { return direction > 0 ? 1.0f : -1.0f; }

// Moves so far, but not through an obstacle or out of the room. Gives the change of x.
float Step(Character& who, float direction, float distance);
// Takes one frame's step at `speed`, facing that way, with the legs at a pace to match. Gives the change of x.
float Walk(Character& who, float direction, float speed, float slowest_pace = 0);
// Lets its legs go as fast as `speed` asks, but no slower than that share of their drawn pace.
void MatchPace(Character& who, float speed, float slowest_pace = 0);
// Sets how fast all its animations play; who changes it sets it back to 1.
void SetAnimSpeed(Character& who, float speed);

// ---- Blows ----

// Whether a stun or the like has taken control of it.
bool IsHeld(const Character& who);
// Where a push of that length ends: at the nearest obstacle or wall, if one is in the way.
float CalculateTargetX(Character& who, float direction, float distance);
// Slides there, fast at first, in 0.1 s for each cell of `distance`.
engine::Task<> Slide(engine::Ref<Character> who, float direction, float distance, Moved moved);
// Moves sideways at `speed_x` for as long as the character is in the air.
engine::Task<> Drift(engine::Ref<Character> who, float speed_x, Moved moved);
// Shows and plays the bump of a landing.
void ShowLanding(Character& who);
// Hurts one who has fallen, unless it is invincible or out of reach. In a party the room is told instead.
void TakeFallDamage(Character& who, int32_t damage, float direction);

// ---- Dashes ----

// The way of a dash in the direction in which the character faces, cut short by walls and obstacles.
struct DashPath {
  float start_x = 0, target_x = 0;
  Box swept;  // all that the body passes, in the world
};
DashPath PlanDash(Character& who, float distance);
// Waits 0.2 s, then dashes to the end of the path and back, in 0.5 s each way.
engine::Task<> Dash(engine::Ref<Character> who, DashPath path, Moved moved);

}  // namespace Motion
