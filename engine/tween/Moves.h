#pragma once
#include "engine/core/SceneObject.h"
#include "engine/tween/Tween.h"

// The tweens that are used most. Seconds come last; all take the options of `Tween`.
namespace engine {

// ---- Places. The axes are independent: x and y may go their own ways at the same time. ----
ValueTween<Vec3> MoveTo(SceneObject& object, Vec3 to, float seconds);  // in the world
ValueTween<float> MoveXTo(SceneObject& object, float x, float seconds);
ValueTween<float> MoveYTo(SceneObject& object, float y, float seconds);
ValueTween<Vec3> LocalMoveTo(SceneObject& object, Vec3 to, float seconds);
ValueTween<float> LocalMoveXTo(SceneObject& object, float x, float seconds);
ValueTween<float> LocalMoveYTo(SceneObject& object, float y, float seconds);
// `height` above the straight way, so many times; x, y and z in the parent's units.
Tween JumpTo(SceneObject& object, Vec3 to, float height, int32_t jumps, float seconds);

// In degrees, as far round as you like: 720 turns it twice.
ValueTween<float> RotateTo(SceneObject& object, float degrees, float seconds);
ValueTween<Vec3> TurnTo(SceneObject& object, Vec3 angles, float seconds);  // about all three axes

ValueTween<Vec3> ScaleTo(SceneObject& object, Vec3 scale, float seconds);
ValueTween<float> ScaleTo(SceneObject& object, float scale, float seconds);  // on all axes
ValueTween<float> ScaleYTo(SceneObject& object, float scale, float seconds);

// ---- Blows: out and back, ending exactly where they began. ----
// `vibrato`: swings a second, at least one. `elasticity` 0 to 1: how far it swings to the other side.
Tween PunchRotation(SceneObject& object, Vec3 angles, float seconds, float vibrato = 10, float elasticity = 1);
Tween PunchScale(SceneObject& object, Vec3 more, float seconds, float vibrato = 10, float elasticity = 1);
// `strength` on each axis; `randomness` 0 to 180 degrees: how much each throw turns from the way back;
// `fades`: calmer towards the end.
Tween ShakePosition(SceneObject& object, Vec3 strength, float seconds, float vibrato = 10, float randomness = 90,
                    bool fades = true);

// ---- Colours: of everything that has an `alpha` or a `color`. ----
template <std::derived_from<TaskOwner> T>
ValueTween<float> FadeTo(T& target, float alpha, float seconds) {
  if constexpr (requires { target.alpha; })
    return TweenTo(target, &T::alpha, alpha, seconds);
  else
    return TweenTo(
        target, [](T& t) { return t.color.a; }, [](T& t, float a) { t.color.a = a; }, alpha, seconds);
}
template <std::derived_from<TaskOwner> T>
ValueTween<Color> ColorTo(T& target, Color color, float seconds) {
  return TweenTo(target, &T::color, color, seconds);
}

}  // namespace engine
