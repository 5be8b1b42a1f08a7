#pragma once
#include "engine/core/SceneObject.h"

// A skill's effect that can be mirrored: whoever casts it may face left.
class EffectSkill final : public engine::Component {
 public:
  std::vector<engine::Ref<engine::SceneObject>> _trans_childs_for_flipX;
  engine::Vec3 flippedVector{-1, 1, 1};

  void FlipX() { SetScales(flippedVector); }
  void ResetFlip() { SetScales({1, 1, 1}); }
  void ListFields(engine::FieldList& fields) override;

 private:
  void SetScales(engine::Vec3 scale);
};
