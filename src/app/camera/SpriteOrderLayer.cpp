/*
 * Names run up to Lantern, the highest layer, so a higher one must take its place.
 */
#include "app/camera/SpriteOrderLayer.h"

#include "engine/graphics/DrawList.h"

void SpriteOrderLayer::NameLayers() {
  std::vector<std::string> names;
  for (int32_t depth = 1; depth <= Lantern; ++depth) names.push_back("Depth" + std::to_string(depth));
  engine::SortingLayers::Set(std::move(names));
}
