#pragma once
#include "engine/graphics/Renderer.h"
#include "engine/skeleton/Skeleton.h"
#include "engine/skeleton/SkeletonLook.h"

namespace engine {

// Shows a skeleton, in the world or among widgets; its feet stand at the object's place.
class SkeletonRenderer final : public Renderer {
 public:
  bool real_time = false;  // moves on also while the game's time stands still
  bool by_hand = false;    // moves on only when somebody calls skeleton().Advance

  // Posed from the beginning. Without a look it has no bones and plays nothing.
  Skeleton& skeleton() const;
  // A new skeleton takes the place of the old one; listeners must be set again.
  void SetLook(SkeletonLook look);
  // Scales its object, so that the figure as it stands now just fits into so much room.
  void FitInto(Vec2 room);

  Vec2 BoneInWorld(std::string_view bone) const { return object().ToWorld(skeleton().BonePosition(bone)); }

  // From each of these slots on, the drawing is shown by a child object of the slot's name, with a SkeletonPart
  // that has a sorting of its own: at first `order_step` above the part below it. None: all in one again.
  void SplitAt(std::vector<std::string> slots, int32_t order_step = 5);

  Rect Bounds() const override;
  bool IsIn(const Rect& area) const override;
  void Draw(DrawList& list) override;
  void OnPose() override;
  void ListFields(FieldList& fields) override;

 private:
  friend class SkeletonPart;
  void DrawPart(DrawList& list, int part, const DrawItem& look) const;

  SkeletonLook _look;
  std::string _plays = "idle";  // at first, for ever
  mutable std::unique_ptr<Skeleton> _skeleton;
};

// Shows a part of the skeleton that its parent object has, in that one's colour and material.
class SkeletonPart final : public Renderer {
 public:
  int32_t part = 1;  // counts the slots at which the drawing is split

  // None if the parent has no skeleton.
  const SkeletonRenderer* Whole() const;

  Rect Bounds() const override;
  bool IsIn(const Rect& area) const override;
  void Draw(DrawList& list) override;
  void ListFields(FieldList& fields) override;
};

}  // namespace engine
