#pragma once
#include "engine/assets/Assets.h"
#include "engine/graphics/Sprite.h"

namespace engine {

// Many drawings on a few textures, by name. `tools/atlas` packs one from each folder of content/atlases.
class SpriteAtlas {
 public:
  std::string name;

  void Add(Sprite sprite);
  // None if there is no such drawing.
  std::shared_ptr<const Sprite> Find(std::string_view sprite_name) const;
  // In the order of their names.
  const std::map<std::string, std::shared_ptr<const Sprite>, std::less<>>& All() const { return _sprites; }

 private:
  std::map<std::string, std::shared_ptr<const Sprite>, std::less<>> _sprites;
};

// A picture of its own: PNG, JPEG or SVG.
template <>
struct AssetTraits<Sprite> {
  static std::shared_ptr<Sprite> Decode(const AssetFile& file);
};

template <>
struct AssetTraits<SpriteAtlas> {
  static std::shared_ptr<SpriteAtlas> Decode(const AssetFile& file);
};

}  // namespace engine
