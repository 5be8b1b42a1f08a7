/*
 * Turns a player's gestures into input for the running game and plays the frames that take it in.
 * Reach looks for a thing by name, drags scroll views until it is in sight and returns a point for
 * Press or Drag. Press, Drag and Hold run at least one frame between down and up, so that the game
 * gets to see both states.
 */
#include "journey/Fingers.h"

#include "engine/ui/ScrollView.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/Ui.h"
#include "journey/Sight.h"

using namespace engine;

namespace journey {

static void ScrollTowards(Journey& journey, const Target& target) {
  const Rect view = target.hidden_in->rect().ScreenRect();
  // The limit keeps both ends of the drag inside the view: 0.9 * 0.45 is about 0.4 of its size on
  // either side of the middle. A target 30 away from the middle gives a step of 30 and a finger
  // that travels 54.
  const Vec2 way = view.Center() - target.point, most = view.Size() * 0.45f;
  const Vec2 step{target.hidden_in->horizontal ? std::clamp(way.x, -most.x, most.x) : 0,
                  target.hidden_in->vertical ? std::clamp(way.y, -most.y, most.y) : 0};
  Drag(journey, view.Center() - step * 0.9f, view.Center() + step * 0.9f);
}

Vec2 Reach(Journey& journey, const std::string& name, bool to_press) {
  std::optional<Vec2> last;
  journey.Until([&]() -> std::string {
    const Target target = FindTarget(name, to_press);
    // Two looks in a row must agree, so the first one cannot succeed and at least one frame
    // passes.
    const bool is_still = last && (*last - target.point).Length() < 4;
    last = target.point;
    if (target.hidden_in && is_still) ScrollTowards(journey, target);
    return !target.lack.empty() ? target.lack : is_still ? "" : name + " does not stand still";
  });
  return *last;
}

void Press(Journey& journey, Vec2 point, double seconds) {
  Input& input = journey.engine().Get<Input>();
  journey.engine().Get<Ui>().ForgetLastPress();  // it is meant, though the script doesn't pause before
  input.Press(0, point);
  journey.Frame();
  journey.Wait(seconds);
  input.Release(0, point);
  journey.TryFrame();  // it may have been the way out
}

// The finger rests before it lets go, so that nothing is flung.
void Drag(Journey& journey, Vec2 from, Vec2 to) {
  constexpr int kSteps = 12;
  Input& input = journey.engine().Get<Input>();
  input.Press(0, from);
  journey.Frame();
  for (int step = 1; step <= kSteps; ++step) {
    input.Move(0, from + (to - from) * (static_cast<float>(step) / kSteps));
    journey.Frame();
  }
  journey.Wait(0.2);
  input.Release(0, to);
  journey.Frame();
}

void Hold(Journey& journey, Key key, double seconds) {
  {
    // The block ends before the last frame, which therefore already runs with the key released.
    const HeldKey held(journey, key);
    journey.Frame();
    journey.Wait(seconds);
  }
  journey.Frame();
}

void Write(Journey& journey, const std::string& text) {
  Input& input = journey.engine().Get<Input>();
  if (!input.text_line.IsOpen()) throw Failure("no keyboard is open");
  const Ref<TextInput> field = journey.engine().Get<Ui>().focused;
  Hold(journey, Key::End);
  for (size_t left = field ? field->GetText().size() : 0; left > 0; --left) Hold(journey, Key::Backspace);
  input.Type(text);
  journey.Frame();
}

}  // namespace journey
