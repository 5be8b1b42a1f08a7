#pragma once
#include "engine/core/Component.h"
#include "engine/core/Geometry.h"

namespace engine {

// The root of widgets that lie over the game. Its units are those of a reference screen, enlarged to the real
// one.
class Canvas final : public Component {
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

  void OnEnabled() override;
  void OnDisabled() override;
  void ListFields(FieldList& fields) override;

 private:
  int32_t _order = 0;
  Vec2 _reference{720, 1280};
  float _match = 0;
  float _fixed_factor = 0;
};

}  // namespace engine
