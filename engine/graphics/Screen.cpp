/*
 * Draws the frames and finds what a finger touches. DrawFrame fills the overlay list first,
 * because each camera asks it what the UI will hide, but paints it last, above them all. The
 * cameras share one list and one set of lights, which are filled and painted for one camera before
 * the next begins. Renderers, cameras and lights are held as plain pointers and have to be removed
 * before they die.
 */
#include "engine/graphics/Screen.h"

#include "engine/core/BoxCollider.h"
#include "engine/core/Engine.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/Renderer.h"
#include "engine/ui/PointerEvents.h"

namespace engine {

Screen::Screen() {
  Engine::Current().On(Phase::Draw, [this] {
    if (draws_frames) DrawFrame();
  });
}

void Screen::SetSize(Vec2 pixels) {
  _size = pixels;
  if (_painter) _painter->Resize(static_cast<int>(pixels.x), static_cast<int>(pixels.y));
}

// The size is kept without a painter too, and setting it again passes it on to the new one.
void Screen::SetPainter(Painter* painter) {
  _painter = painter;
  SetSize(_size);
}

void Screen::Prepare(const Texture& texture) {
  if (_painter && draws_frames && !stand_in) _painter->Take(texture);
}

static uint64_t AgeOf(const Renderer* renderer) { return renderer->Age(); }

// Keeps the list sorted by age. Remove searches by age as well, so it must not change in between.
void Screen::Add(Renderer& renderer) {
  _renderers.insert(std::ranges::upper_bound(_renderers, renderer.Age(), {}, AgeOf), &renderer);
}

void Screen::Remove(Renderer& renderer) {
  const auto found = std::ranges::lower_bound(_renderers, renderer.Age(), {}, AgeOf);
  if (found != _renderers.end() && *found == &renderer) _renderers.erase(found);
}

void Screen::DrawFrame() {
  if (!_painter && !stand_in) return;
  _overlay_list.Clear();
  if (overlay) overlay(_overlay_list);
  // Pictures that others may show come first.
  const auto turn = [](const Camera* camera) { return std::pair(!camera->target, camera->order); };
  // False sorts before true: a camera with a target and order 9 comes before one without and order
  // -5. Equal cameras keep their turn.
  if (!std::ranges::is_sorted(_cameras, {}, turn)) std::ranges::stable_sort(_cameras, {}, turn);
  for (const Camera* camera : _cameras) Draw(*camera);
  // Maps pixels to -1..1: at a width of 720, x = 0 becomes -1, 360 becomes 0 and 720 becomes 1.
  if (overlay) Paint(_overlay_list, {.to_clip = {2 / _size.x, 0, 0, 2 / _size.y, -1, -1}});
}

// Tells the list what the UI will hide of this camera's picture. False if that is all of it.
bool Screen::CoverWithOverlay(const Camera& camera) {
  // The UI does not lie over a camera's own target, a coarse square may take its colour from below
  // the UI, and boxes of a turned camera would not stay upright.
  if (camera.target || camera.block >= 2 || camera.object().Rotation() != 0) return true;
  const Rect& part = camera.viewport;
  const Rect pixels{part.x * _size.x, part.y * _size.y, part.width * _size.x, part.height * _size.y};
  for (const Rect& solid : _overlay_list.Solids()) {
    const Vec2 slack{0.1f, 0.1f};  // places are not exact to the last digit
    // The slack adds 0.05 on each side: a solid that begins at 0.04 still covers a viewport that
    // begins at 0.
    if (Rect::Around(solid.Center(), solid.Size() + slack).Within(pixels) == pixels) return false;
    const Vec2 low = camera.ScreenToWorld(solid.Min()), high = camera.ScreenToWorld(solid.Max());
    _list.Cover({low.x, low.y, high.x - low.x, high.y - low.y});
  }
  return true;
}

void Screen::Draw(const Camera& camera) {
  if (!_painter && !stand_in) return;
  const Rect seen = camera.Seen();
  _list.Clear();
  // Comes after the list is cleared, as it enters the covered parts there, and before the
  // renderers add to it.
  if (!CoverWithOverlay(camera)) return;
  for (Renderer* renderer : _renderers)
    if (camera.Shows(renderer->object()) && renderer->IsIn(seen)) renderer->Draw(_list);
  _spots.clear();
  for (const Light* light : _lights) {
    if (!camera.Shows(light->object())) continue;
    // The larger side counts, without its sign: range 3 at scale (-2, 1) reaches 6.
    const Vec2 scale = light->object().Scale();
    _spots.push_back({.position = light->object().Position().xy(),
                      .range = light->range * std::max(std::abs(scale.x), std::abs(scale.y)),
                      .intensity = light->intensity,
                      .color = light->color,
                      .direction = light->object().Rotation(),
                      .cone = light->cone,
                      .height = light->height});
  }
  Paint(_list, {.to_clip = camera.ToClip(),
                .viewport = camera.viewport,
                .target = camera.target.get(),
                .clear = camera.clears ? std::optional(camera.background) : std::nullopt,
                .ambient = ambient,
                .lights = _spots,
                .block = camera.block});
}

// What covers what: the place of the object's drawing, or of the one that it is a part of.
static std::tuple<int32_t, int32_t, uint64_t> FrontOf(const SceneObject& object) {
  const Renderer* drawn = object.GetComponentInChildren<Renderer>();
  if (!drawn) drawn = object.GetComponentInParent<Renderer>();
  // Compared from the left: layer, order, then age. Layer 1 with order 0 beats layer 0 with order
  // 50. What has no drawing gets the lowest layer and so loses to what is drawn.
  return drawn ? std::tuple(drawn->sorting_layer.place, drawn->sorting_order, drawn->Age())
               : std::tuple(std::numeric_limits<int32_t>::min(), 0, uint64_t{0});
}

// The boxes below such an object say how big its body is and how far its blows reach, and are no place to touch it.
static bool HearsFingers(const SceneObject& object) {
  return std::ranges::any_of(object.Components(), [](const auto& component) {
    return dynamic_cast<const PressListener*>(component.get()) || dynamic_cast<const DragListener*>(component.get());
  });
}

SceneObject* Screen::Touched(Vec2 pixel) const {
  SceneObject* front = nullptr;
  const Camera* front_camera = nullptr;
  for (const Camera* camera : _cameras) {
    const Vec2 place = camera->ScreenToWorld(pixel);
    // A camera with a target is not on the screen, and one with a smaller viewport only counts for
    // points within it.
    if (camera->target || !Rect{0, 0, 1, 1}.Contains(camera->WorldToViewport(place))) continue;
    // Needed because the cameras are sorted only in DrawFrame, so a later one may have a lower
    // order here.
    if (front && camera->order < front_camera->order) continue;
    camera->engine().Visit<BoxCollider>(false, [&](const BoxCollider& box) {
      SceneObject& object = box.object();
      if (!box.IsRunning() || !camera->Shows(object)) return true;
      // The point is brought into the object's own units, where the box is upright even if the
      // object is turned.
      if (!Rect::Around(box.offset, box.size).Contains(object.ToLocal(place)) || !HearsFingers(object)) return true;
      // A higher camera wins whatever the layers are; FrontOf decides only between boxes seen at
      // the same camera order.
      const bool is_before = !front || camera->order > front_camera->order || FrontOf(object) > FrontOf(*front);
      if (is_before) front = &object, front_camera = camera;
      return true;
    });
  }
  return front;
}

Picture Screen::Shot() const { return _painter ? _painter->Read() : Picture(); }

}  // namespace engine
