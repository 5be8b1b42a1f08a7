#pragma once
#include "engine/graphics/Renderer.h"
#include "engine/skeleton/SkeletonView.h"

namespace engine {

// Shows a skeleton in the world; its feet stand at the object's place.
class SkeletonRenderer final : public Renderer, public SkeletonView {
 public:
  // From each of these slots on, the drawing is shown by a child object of the slot's name, with a SkeletonPart
  // that has a sorting of its own: at first `order_step` above the part below it. None: all in one again.
  void SplitAt(std::vector<std::string> slots, int32_t order_step = 5);

  Vec2 BoneInWorld(std::string_view bone) const { return object().ToWorld(skeleton().BonePosition(bone)); }

  Rect Bounds() const override;
  void Draw(DrawList& list) override;
  void OnPose() override;
  void ListFields(FieldList& fields) override;
};

// Shows a part of the skeleton that its parent object has, in that one's colour and material.
class SkeletonPart final : public Renderer {
 public:
  int32_t part = 1;  // counts the slots at which the drawing is split

  // None if the parent has no skeleton.
  const SkeletonRenderer* Whole() const;

  Rect Bounds() const override;
  void Draw(DrawList& list) override;
  void ListFields(FieldList& fields) override;
};

}  // namespace engine
