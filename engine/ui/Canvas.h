#pragma once
#include "engine/graphics/Renderer.h"

namespace engine {

// The root of widgets that lie over the game. Its units are those of a reference screen, enlarged to the real
// one.
class Canvas final : public Overlay {
 public:
  // Higher ones cover lower ones; among equals the later one.
  int32_t Order() const { return _order; }
  void SetOrder(int32_t order);

  Vec2 Reference() const { return _reference; }
  void SetReference(Vec2 size);
  // 0: the reference's width fits the screen's; 1: its height does; between them a mixture.
  float Match() const { return _match; }
  void SetMatch(float match);
  // Pixels for a unit. A factor set by hand holds until it is set to 0.
  float ScaleFactor() const;
  void SetScaleFactor(float factor);

  // Follows the screen; the UI calls it when that changes.
  void Fit();

  // What of the world stands in the place of an object, oldest first; none if nothing does.
  const std::vector<Ref<Renderer>>* RenderersAt(const SceneObject& object) const;
  void Add(Renderer& renderer) override;
  void Remove(Renderer& renderer) override;
  void OnEnabled() override;
  void OnDisabled() override;
  void ListFields(FieldList& fields) override;

 private:
  int32_t _order = 0;
  Vec2 _reference{720, 1280};
  float _match = 0;
  float _fixed_factor = 0;
  std::unordered_map<uint64_t, std::vector<Ref<Renderer>>> _renderers;  // by the object in whose place they show
};

}  // namespace engine
