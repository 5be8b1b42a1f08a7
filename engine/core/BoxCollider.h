#pragma once
#include "engine/core/Component.h"

namespace engine {

// A named box of an object, in its own units: its body, the reach of a weapon, where it can be touched. The
// name is the object's. It is only data: whoever needs it compares boxes.
class BoxCollider final : public Component {
 public:
  Vec2 offset;  // of its middle
  Vec2 size{1, 1};

  void ListFields(FieldList& fields) override;
};

}  // namespace engine
