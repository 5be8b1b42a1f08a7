/*
 * Lets layouts name this component and author its offset and size.
 */
#include "engine/core/BoxCollider.h"

namespace engine {

REGISTER_COMPONENT(BoxCollider);

void BoxCollider::ListFields(FieldList& fields) {
  fields.Add("offset", offset);
  fields.Add("size", size);
}

}  // namespace engine
