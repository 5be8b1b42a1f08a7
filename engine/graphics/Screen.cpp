#include "engine/graphics/Screen.h"

#include "engine/core/Engine.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/Renderer.h"

namespace engine {

Screen::Screen() {
  Engine::Current().On(Phase::Draw, [this] { DrawFrame(); });
}

void Screen::SetSize(Vec2 pixels) {
  _size = pixels;
  if (_painter) _painter->Resize(static_cast<int>(pixels.x), static_cast<int>(pixels.y));
}

void Screen::SetPainter(Painter* painter) {
  _painter = painter;
  SetSize(_size);
}

static uint64_t AgeOf(const Renderer* renderer) { return renderer->Age(); }

void Screen::Add(Renderer& renderer) {
  _renderers.insert(std::ranges::upper_bound(_renderers, renderer.Age(), {}, AgeOf), &renderer);
}

void Screen::Remove(Renderer& renderer) {
  const auto found = std::ranges::lower_bound(_renderers, renderer.Age(), {}, AgeOf);
  if (found != _renderers.end() && *found == &renderer) _renderers.erase(found);
}

void Screen::DrawFrame() {
  if (!_painter) return;
  std::vector<Camera*> cameras = _cameras;
  std::ranges::stable_sort(cameras, [](const Camera* a, const Camera* b) {
    // Pictures that others may show come first.
    return std::pair(!a->target, a->order) < std::pair(!b->target, b->order);
  });
  for (const Camera* camera : cameras) Draw(*camera);
  if (!overlay) return;
  _list.Clear();
  overlay(_list);
  _painter->Draw(_list, {.to_clip = {2 / _size.x, 0, 0, 2 / _size.y, -1, -1}});
}

void Screen::Draw(const Camera& camera) {
  if (!_painter) return;
  const Rect seen = camera.Seen();
  const float depth = camera.object().Position().z;
  _list.Clear();
  for (Renderer* renderer : _renderers) {
    const SceneObject& object = renderer->object();
    if (camera.subtree ? !object.IsBelow(*camera.subtree) : !(camera.layers >> (object.layer & 31) & 1))
      continue;
    const float away = object.Position().z - depth;
    if (away < camera.near_clip || away > camera.far_clip || !renderer->Bounds().Overlaps(seen)) continue;
    renderer->Draw(_list);
  }
  _spots.clear();
  for (const Light* light : _lights) {
    const Vec2 scale = light->object().Scale();
    _spots.push_back({.position = light->object().Position().xy(),
                      .range = light->range * std::max(std::abs(scale.x), std::abs(scale.y)),
                      .intensity = light->intensity,
                      .color = light->color,
                      .direction = light->object().Rotation(),
                      .cone = light->cone,
                      .height = light->height});
  }
  _painter->Draw(_list, {.to_clip = camera.ToClip(),
                         .viewport = camera.viewport,
                         .target = camera.target.get(),
                         .clear = camera.clears ? std::optional(camera.background) : std::nullopt,
                         .ambient = ambient,
                         .lights = _spots,
                         .block = camera.block});
}

Picture Screen::Shot() const { return _painter ? _painter->Read() : Picture(); }

}  // namespace engine
