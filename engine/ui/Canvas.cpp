/*
 * Fits a canvas to the screen and keeps track of which renderers show at which of its objects.
 * Scale and size are worked out together, so that it covers the screen while its children keep to
 * the canvas's own units; a new reference, match or factor fits it anew. It enters `Ui` when
 * enabled and leaves it when disabled.
 */
#include "engine/ui/Canvas.h"

#include "engine/core/Engine.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Ui.h"

namespace engine {

REGISTER_COMPONENT(Canvas);

void Canvas::ListFields(FieldList& fields) {
  fields.Add("order", _order);
  fields.Add("reference", _reference);
  fields.Add("match", _match);
}

void Canvas::SetOrder(int32_t order) {
  _order = order;
  if (IsRunning()) engine().Get<Ui>().Add(*this);
}

void Canvas::SetReference(Vec2 size) {
  _reference = size;
  Fit();
}

void Canvas::SetMatch(float match) {
  _match = match;
  Fit();
}

void Canvas::SetScaleFactor(float factor) {
  _fixed_factor = factor;
  Fit();
}

float Canvas::ScaleFactor() const {
  if (_fixed_factor > 0) return _fixed_factor;
  const Vec2 screen = engine().Get<Ui>().ScreenSize();
  const float across = std::log2(screen.x / _reference.x), up = std::log2(screen.y / _reference.y);
  // Mixes the ratios by doublings: 2 across and 0.5 up with a match of 0.5 give 1, where their
  // plain mean is 1.25.
  return std::exp2(across + (up - across) * _match);
}

void Canvas::Fit() {
  const Vec2 screen = engine().Get<Ui>().ScreenSize();
  const float factor = ScaleFactor();
  RectTransform& rect = RectTransform::Need(object());
  object().SetLocalScale({factor, factor, 1});
  rect.SetAnchoredPosition(screen * rect.Pivot());
  // In its own units: at a factor of 2, a screen 2000 wide makes it 1000 wide.
  rect.SetSize(screen / factor);
}

// Objects of the world show together in the place of the one that stands among widgets.
void Canvas::Add(Renderer& renderer) {
  const SceneObject* host = &renderer.object();
  // The renderer must be below this canvas, since the climb stops only there or at a widget.
  for (const SceneObject* at = host; at != &object() && !RectTransform::Of(*at); at = at->Parent()) host = at;
  auto& renderers = _renderers[host->Id()];
  renderers.push_back(&renderer);
  std::ranges::sort(renderers, {}, [](const Ref<Renderer>& one) { return one ? one->Age() : 0; });
}

void Canvas::Remove(Renderer& renderer) {
  // Looks through all places, as the object may have another parent by now and so another host.
  for (auto place = _renderers.begin(); place != _renderers.end();) {
    std::erase_if(place->second, [&](const Ref<Renderer>& one) { return !one || one == &renderer; });
    place = place->second.empty() ? _renderers.erase(place) : std::next(place);
  }
}

const std::vector<Ref<Renderer>>* Canvas::RenderersAt(const SceneObject& place) const {
  if (_renderers.empty()) return nullptr;
  const auto found = _renderers.find(place.Id());
  return found == _renderers.end() ? nullptr : &found->second;
}

void Canvas::OnEnabled() {
  engine().Get<Ui>().Add(*this);
  Fit();
}

void Canvas::OnDisabled() { engine().Get<Ui>().Remove(*this); }

}  // namespace engine
