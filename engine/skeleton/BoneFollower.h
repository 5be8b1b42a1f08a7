#pragma once
#include "engine/core/Component.h"

namespace engine {

class SkeletonRenderer;

// Keeps its object on a bone: lights, flames and labels that a figure carries. On a figure that faces left the
// object is mirrored too, if it follows the scale.
class BoneFollower final : public Component {
 public:
  static constexpr int16_t kOrder = 1;  // after the skeletons

  Ref<SkeletonRenderer> skeleton;  // none: the nearest one above
  std::string bone;                // the figure's origin if there is no such bone
  bool follows_rotation = true;
  bool follows_scale = false;

  void Follow();  // at once

  void OnPose() override { Follow(); }
  void OnStarted() override { Follow(); }
  void ListFields(FieldList& fields) override;
};

}  // namespace engine
