/*
 * Computes where a bone lies in the world, carries that into the parent's space and writes it to
 * the object as position, rotation and scale. It runs at the start and after poses, so the bone's
 * matrix must be up to date by then.
 */
#include "engine/skeleton/BoneFollower.h"

#include "engine/core/SceneObject.h"
#include "engine/skeleton/SkeletonRenderer.h"

namespace engine {

REGISTER_COMPONENT(BoneFollower);

void BoneFollower::ListFields(FieldList& fields) {
  fields.Add("skeleton", skeleton);
  fields.Add("bone", bone);
  fields.Add("follows_rotation", follows_rotation);
  fields.Add("follows_scale", follows_scale);
}

void BoneFollower::Follow() {
  const SkeletonRenderer* figure = skeleton ? skeleton.get() : object().GetComponentInParent<SkeletonRenderer>();
  if (!figure) return;
  const int index = figure->skeleton().Data().FindBone(bone);
  Affine place = figure->object().ToWorldMatrix();
  if (index >= 0) place = place * figure->skeleton().BoneTransform(index);
  if (const SceneObject* parent = object().Parent()) place = parent->ToWorldMatrix().Inverse() * place;

  object().SetLocalPosition({place.tx, place.ty, object().LocalPosition().z});
  if (follows_rotation) object().SetLocalRotation(std::atan2(place.b, place.a) * 57.29578f);
  if (!follows_scale) return;
  // A mirrored figure shows as a negative `up`: for a = -1, d = 1 the rotation is 180 degrees,
  // `across` 1 and `up` -1, together a flip in x.
  const float across = Vec2{place.a, place.b}.Length();
  const float up = across > 0 ? (place.a * place.d - place.b * place.c) / across : 0;
  object().SetLocalScale({across, up, object().LocalScale().z});
}

}  // namespace engine
