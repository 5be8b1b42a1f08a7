#pragma once
#include "engine/assets/Assets.h"
#include "engine/skeleton/SkeletonData.h"

namespace engine {

// Who a figure is: a skeleton of content/skeletons, its skin and its size, written "MONSTER_GOBLIN/gloom/1.5" or
// only "Pet_Cat". What has no drawing of its own shows as the one of its family whose name is most like it.
struct SkeletonLook {
  std::string name;  // as written
  std::shared_ptr<const SkeletonData> data;
  std::string skin;  // "default" if the skeleton has no such skin
  float size = 1;

  // Reads the skeleton within the call, if nobody has it yet.
  static SkeletonLook Find(std::string name);
  static Task<SkeletonLook> Load(Unowned, std::string name);
};

template <>
struct FieldTraits<SkeletonLook> {
  static bool Parse(SkeletonLook& field, std::string_view text, const FieldSource& source);
};

template <>
struct AssetTraits<SkeletonData> {
  static std::shared_ptr<SkeletonData> Decode(const AssetFile& file);
};

}  // namespace engine
