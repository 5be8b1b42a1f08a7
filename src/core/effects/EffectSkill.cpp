/*
 * Mirrors an effect by giving each listed child the same scale; ResetFlip sets 1, 1, 1, not the
 * scale a child had before.
 */
#include "core/effects/EffectSkill.h"

REGISTER_COMPONENT(EffectSkill);

void EffectSkill::ListFields(engine::FieldList& fields) {
  fields.Add("flipped_children", _trans_childs_for_flipX);
  fields.Add("flipped_scale", flippedVector);
}
void EffectSkill::SetScales(engine::Vec3 scale) {
  for (const auto& child : _trans_childs_for_flipX)
    if (child) child->SetLocalScale(scale);
}
