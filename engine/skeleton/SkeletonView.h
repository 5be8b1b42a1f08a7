#pragma once
#include "engine/skeleton/Skeleton.h"
#include "engine/skeleton/SkeletonLook.h"

namespace engine {

struct Clock;

// What all components that show a skeleton have in common, in the world (SkeletonRenderer) and in the UI
// (SkeletonImage).
class SkeletonView {
 public:
  // Posed from the beginning. Without a look it has no bones and plays nothing.
  Skeleton& skeleton() const;
  // A new skeleton takes the place of the old one; listeners must be set again.
  void SetLook(SkeletonLook look);

  bool real_time = false;  // moves on also while the game's time stands still
  bool by_hand = false;    // moves on only when its owner calls skeleton().Advance

 protected:
  void ListSkeletonFields(FieldList& fields);
  void MoveOn(const Clock& clock);

 private:
  SkeletonLook _look;
  std::string _plays = "idle";  // at first, for ever
  mutable std::unique_ptr<Skeleton> _skeleton;
};

}  // namespace engine
