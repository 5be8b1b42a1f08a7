#pragma once

namespace engine {

// How a movement is spread over its time: slow at its beginning (In), at its end (Out) or at both (InOut).
// Data names eases by these numbers; any other number stands for OutQuad.
// clang-format off
enum class Ease : int32_t {
  Linear = 1,
  InSine, OutSine, InOutSine,
  InQuad, OutQuad, InOutQuad,
  InCubic, OutCubic, InOutCubic,
  InQuart, OutQuart, InOutQuart,
  InQuint, OutQuint, InOutQuint,
  InExpo, OutExpo, InOutExpo,
  InCirc, OutCirc, InOutCirc,
  InElastic, OutElastic, InOutElastic,  // swings like a spring
  InBack, OutBack, InOutBack,           // goes a little too far
  InBounce, OutBounce, InOutBounce,     // falls and jumps up again
  InFlash, OutFlash, InOutFlash,        // flickers between both ends
};
// clang-format on
static_assert(static_cast<int32_t>(Ease::InCubic) == 8);

// How far a movement is, 0 to 1 and sometimes beyond, after a part of its time, 0 to 1.
float EaseAt(Ease ease, float part);

bool FromText(std::string_view text, Ease& ease);

}  // namespace engine
