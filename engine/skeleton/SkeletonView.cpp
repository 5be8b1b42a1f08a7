/*
 * Keeps a look and the skeleton made from it for the components that show one. The skeleton comes
 * into being at the first call of skeleton(), and MoveOn advances it by the clock's real or game
 * time.
 */
#include "engine/skeleton/SkeletonView.h"

namespace engine {

static std::shared_ptr<const SkeletonData> Nobody() {
  static const auto data = [] {
    auto nobody = std::make_shared<SkeletonData>();
    nobody->skins["default"];
    return nobody;
  }();
  return data;
}

Skeleton& SkeletonView::skeleton() const {
  if (_skeleton) return *_skeleton;
  _skeleton = std::make_unique<Skeleton>(_look.data ? _look.data : Nobody());
  _skeleton->size = _look.size;
  if (_skeleton->SetSkin(_look.skin)) _skeleton->SetToSetupPose();
  // Applies the animation's beginning without letting time pass.
  if (_skeleton->Play(_plays, true)) _skeleton->Advance(0);
  return *_skeleton;
}

void SkeletonView::SetLook(SkeletonLook look) {
  _look = std::move(look);
  // Ends references got from skeleton() earlier; the next call builds anew.
  _skeleton.reset();
}

void SkeletonView::ListSkeletonFields(FieldList& fields) {
  fields.Add("look", _look);
  fields.Add("plays", _plays);
  fields.Add("real_time", real_time);
  fields.Add("by_hand", by_hand);
}

void SkeletonView::MoveOn(const Clock& clock) {
  if (!by_hand) skeleton().Advance(real_time ? clock.real_frame_time : clock.frame_time);
}

}  // namespace engine
