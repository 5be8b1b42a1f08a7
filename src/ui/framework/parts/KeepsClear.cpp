/*
 * Keeps a set of the enabled parts and works out how far a box must move to clear them. WayAround
 * tries upward first and then downward, against the places that the parts have on the screen at
 * the time of the call.
 */
#include "ui/framework/parts/KeepsClear.h"

#include "engine/ui/Ui.h"

REGISTER_COMPONENT(KeepsClear);

namespace {

struct Seen {
  std::set<const KeepsClear*> parts;
};

// Moves the box in one direction until it covers nothing.
engine::Rect Passing(engine::Rect box, bool goes_up, const std::set<const KeepsClear*>& parts) {
  // A move past one part can land the box on another that was already checked, so the sweep
  // repeats until one leaves it in place.
  for (size_t steps = 0; steps <= parts.size(); ++steps) {
    const float y = box.y;
    for (const KeepsClear* part : parts) {
      const engine::Rect kept = RectTransform::Of(part->object())->ScreenRect();
      if (box.Overlaps(kept)) box.y = goes_up ? kept.Top() : kept.y - box.height;
    }
    if (box.y == y) break;
  }
  return box;
}

}  // namespace

void KeepsClear::OnEnabled() { engine().Get<Seen>().parts.insert(this); }
void KeepsClear::OnDisabled() { engine().Get<Seen>().parts.erase(this); }

float KeepsClear::WayAround(engine::Rect box) {
  engine::Engine& engine = engine::Engine::Current();
  const auto& parts = engine.Get<Seen>().parts;
  const engine::Rect above = Passing(box, true, parts), below = Passing(box, false, parts);
  if (above.Top() <= engine.Get<engine::Ui>().ScreenSize().y) return above.y - box.y;
  return below.y >= 0 ? below.y - box.y : 0;
}
