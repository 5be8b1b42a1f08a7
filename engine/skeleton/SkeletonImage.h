#pragma once
#include "engine/skeleton/SkeletonView.h"
#include "engine/ui/Widget.h"

namespace engine {

// Shows a skeleton in the UI; its feet stand on the rectangle's pivot.
class SkeletonImage final : public Graphic, public SkeletonView {
 public:
  float unit = 200;  // how many units of the UI one of the skeleton's is
  // As large as fits into so much room, as it stands now.
  void FitInto(Vec2 room);

  void Draw(const Brush& brush) override;
  void OnPose() override;
  void ListFields(FieldList& fields) override;
};

}  // namespace engine
