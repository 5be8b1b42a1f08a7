/*
 * Builds the tweens that move, turn, scale, punch and shake scene objects. Plain movements go
 * through WholeTo or AxisTo, which take getter and setter as template arguments and hand them to
 * TweenTo. Punches and shakes go through About, which adds an offset to the value found at the
 * beginning and ends on that value again. JumpTo and the even ScaleTo have actions of their own.
 */
#include "engine/tween/Moves.h"

#include <numbers>

#include "engine/core/Engine.h"

namespace engine {
namespace {

using Read = Vec3 (SceneObject::*)() const;
using Write = void (SceneObject::*)(Vec3);

template <Read kRead, Write kWrite>
ValueTween<Vec3> WholeTo(SceneObject& object, Vec3 to, float seconds) {
  return TweenTo(
      object, [](SceneObject& o) { return (o.*kRead)(); }, [](SceneObject& o, Vec3 v) { (o.*kWrite)(v); }, to, seconds);
}

// One axis, which leaves the others alone.
template <Read kRead, Write kWrite, float Vec3::*kAxis>
ValueTween<float> AxisTo(SceneObject& object, float to, float seconds) {
  return TweenTo(
      object, [](SceneObject& o) { return (o.*kRead)().*kAxis; },
      [](SceneObject& o, float value) {
        // Read anew at each step, so that tweens on other axes of the same object can run at the
        // same time.
        Vec3 whole = (o.*kRead)();
        whole.*kAxis = value;
        (o.*kWrite)(whole);
      },
      to, seconds);
}

constexpr Read kPosition = &SceneObject::Position, kLocalPosition = &SceneObject::LocalPosition,
               kAngles = &SceneObject::LocalAngles, kScale = &SceneObject::LocalScale;
constexpr Write kSetPosition = &SceneObject::SetPosition, kSetLocalPosition = &SceneObject::SetLocalPosition,
                kSetAngles = &SceneObject::SetLocalAngles, kSetScale = &SceneObject::SetLocalScale;

// Moves something about the value that it has at first; `Offset` gives how far at a part of the time.
template <Read kRead, Write kWrite, class Offset>
Tween About(SceneObject& object, float seconds, Offset offset) {
  struct Swing final : TweenAction {
    Swing(SceneObject& object, Offset offset) : object(object), offset(std::move(offset)) {}
    // Taken when the movement begins, not when it is made, so an earlier tween in between may
    // still change it.
    void Begin() override { rest = (object.*kRead)(); }
    // Both ends give exactly the resting value, whatever rounding leaves in the offset.
    void Apply(float part) override { (object.*kWrite)(part <= 0 || part >= 1 ? rest : rest + offset(part)); }
    SceneObject& object;
    Offset offset;
    Vec3 rest;
  };
  // Linear, because the offset shapes the time itself; another ease would bend the rhythm of the
  // swings.
  return Tween(&object, std::make_unique<Swing>(object, std::move(offset)), seconds).With(Ease::Linear);
}

// A vibrato of 10 over 0.5 seconds makes 5 swings. At least one is left, as Punch and
// ShakePosition divide by numbers that come from it.
float Swings(float vibrato, float seconds) { return std::max(std::round(vibrato * seconds), 1.0f); }

template <Read kRead, Write kWrite>
Tween Punch(SceneObject& object, Vec3 way, float seconds, float vibrato, float elasticity) {
  const float swings = Swings(vibrato, seconds);
  return About<kRead, kWrite>(object, seconds, [=](float part) {
    // With 5 swings, part 0.3 is the middle of swing number 1: the sine is 1, the size 1 - 1/5 =
    // 0.8. Odd swings go the other way, so the result is -0.8 times the elasticity.
    const float at = part * swings, number = std::floor(at);
    const float size = std::sin((at - number) * std::numbers::pi_v<float>) * (1 - number / swings);
    return way * (std::fmod(number, 2) == 0 ? size : -size * elasticity);
  });
}

}  // namespace

ValueTween<Vec3> MoveTo(SceneObject& object, Vec3 to, float seconds) {
  return WholeTo<kPosition, kSetPosition>(object, to, seconds);
}
ValueTween<float> MoveXTo(SceneObject& object, float x, float seconds) {
  return AxisTo<kPosition, kSetPosition, &Vec3::x>(object, x, seconds);
}
ValueTween<float> MoveYTo(SceneObject& object, float y, float seconds) {
  return AxisTo<kPosition, kSetPosition, &Vec3::y>(object, y, seconds);
}
ValueTween<Vec3> LocalMoveTo(SceneObject& object, Vec3 to, float seconds) {
  return WholeTo<kLocalPosition, kSetLocalPosition>(object, to, seconds);
}
ValueTween<float> LocalMoveXTo(SceneObject& object, float x, float seconds) {
  return AxisTo<kLocalPosition, kSetLocalPosition, &Vec3::x>(object, x, seconds);
}
ValueTween<float> LocalMoveYTo(SceneObject& object, float y, float seconds) {
  return AxisTo<kLocalPosition, kSetLocalPosition, &Vec3::y>(object, y, seconds);
}

Tween JumpTo(SceneObject& object, Vec3 to, float height, int32_t jumps, float seconds) {
  struct Jump final : TweenAction {
    Jump(SceneObject& object, Vec3 to, float height, float jumps)
        : object(object), to(to), height(height), jumps(jumps) {}
    void Begin() override { from = object.LocalPosition(); }
    void Apply(float part) override {
      // Lands on the very target, free of rounding.
      if (part >= 1) return object.SetLocalPosition(to);
      const float at = std::fmod(part * jumps, 1.0f);
      // `4 * at * (1 - at)` is 0 at both ends of a jump and 1 in its middle. With 2 jumps of
      // height 3, part 0.25 lies 3 above the straight line from start to target.
      object.SetLocalPosition(Mix(from, to, part) + Vec3(0, height * 4 * at * (1 - at)));
    }
    SceneObject& object;
    Vec3 from, to;
    float height, jumps;
  };
  // Less than one jump counts as one, or there would be no arc.
  auto jump = std::make_unique<Jump>(object, to, height, static_cast<float>(std::max(jumps, 1)));
  return Tween(&object, std::move(jump), seconds).With(Ease::Linear);
}

ValueTween<float> RotateTo(SceneObject& object, float degrees, float seconds) {
  return AxisTo<kAngles, kSetAngles, &Vec3::z>(object, degrees, seconds);
}
ValueTween<Vec3> TurnTo(SceneObject& object, Vec3 angles, float seconds) {
  return WholeTo<kAngles, kSetAngles>(object, angles, seconds);
}

ValueTween<Vec3> ScaleTo(SceneObject& object, Vec3 scale, float seconds) {
  return WholeTo<kScale, kSetScale>(object, scale, seconds);
}
ValueTween<float> ScaleTo(SceneObject& object, float scale, float seconds) {
  // Its axes may differ at first.
  struct Even final : ValueAction<float> {
    Even(SceneObject& object, float to) : ValueAction(to), object(object), to(to, to, to) {}
    void Begin() override { from = object.LocalScale(); }
    // All three axes start from their own values and meet at the same one.
    void Apply(float part) override { object.SetLocalScale(part == 1 ? to : Mix(from, to, part)); }
    // One number has to stand for three axes here, so x is taken.
    float Read() override { return from.x; }
    void Write(const float& value) override { object.SetLocalScale({value, value, value}); }
    SceneObject& object;
    Vec3 from, to;
  };
  return {&object, std::make_unique<Even>(object, scale), seconds};
}
ValueTween<float> ScaleYTo(SceneObject& object, float scale, float seconds) {
  return AxisTo<kScale, kSetScale, &Vec3::y>(object, scale, seconds);
}

Tween PunchRotation(SceneObject& object, Vec3 angles, float seconds, float vibrato, float elasticity) {
  return Punch<kAngles, kSetAngles>(object, angles, seconds, vibrato, elasticity);
}
Tween PunchScale(SceneObject& object, Vec3 more, float seconds, float vibrato, float elasticity) {
  return Punch<kScale, kSetScale>(object, more, seconds, vibrato, elasticity);
}

Tween ShakePosition(SceneObject& object, Vec3 strength, float seconds, float vibrato, float randomness, bool fades) {
  // The throws, each a direction; the first and the last stay at rest.
  const size_t count = static_cast<size_t>(std::min(Swings(vibrato, seconds), 1000.0f)) + 1;
  std::vector<Vec3> throws(count + 1);
  Random& random = object.engine().effect_random;
  // If one axis has no strength, the first throw points along the other; a random angle could
  // start with next to no movement.
  float angle = strength.y == 0   ? 0
                : strength.x == 0 ? std::numbers::pi_v<float> / 2
                                  : random.Range(0.0f, 2 * std::numbers::pi_v<float>);
  for (size_t i = 1; i < count; ++i) {
    // Fades evenly: the first of ten throws has full strength, the last 0.1.
    const float calm = fades ? 1 - static_cast<float>(i - 1) / static_cast<float>(count - 1) : 1;
    throws[i] = Vec3(std::cos(angle) * strength.x, std::sin(angle) * strength.y, 0) * calm;
    // Half a turn sends the next throw to the opposite side, off by up to `randomness` degrees
    // either way.
    angle += std::numbers::pi_v<float> + random.Range(-randomness, randomness) * std::numbers::pi_v<float> / 180;
  }
  return About<kLocalPosition, kSetLocalPosition>(object, seconds, [throws = std::move(throws)](float part) {
    const float at = part * static_cast<float>(throws.size() - 1);
    // A part just below 1 may round up to the last index, which has no entry behind it to mix
    // with.
    const size_t before = std::min(static_cast<size_t>(at), throws.size() - 2);
    return Mix(throws[before], throws[before + 1], at - static_cast<float>(before));
  });
}

}  // namespace engine
