#pragma once
#include "engine/core/Geometry.h"
#include "engine/graphics/TexturePacker.h"

namespace engine {

class FontFace;

// Where a drawn letter lies on its page of the atlas.
struct AtlasGlyph {
  std::shared_ptr<Texture> page;  // none for a letter without a picture, such as a space
  Rect uv;                        // 0..1 from the page's upper left corner
  Vec2 offset;                    // from the pen to the lower left corner, in pixels
  Vec2 size;                      // in pixels
};

// The letters drawn so far, shared by all texts. When it is full it starts anew: texts built before keep
// their pages until they see that the generation has changed.
class GlyphAtlas {
 public:
  static GlyphAtlas& Shared();
  GlyphAtlas();

  // `shift` and `outline` as in FontFace::Draw; kept in quarters and eighths of a pixel.
  const AtlasGlyph& Get(const FontFace& face, uint32_t glyph, float pixels, float shift, float outline);
  uint32_t Generation() const { return _generation; }
  // The next letters may need it at any time.
  const Texture& NextPage() { return _packer.NextPage(); }

 private:
  struct Key {
    uint32_t face, glyph;
    uint16_t pixels;  // 8 a pixel
    uint8_t shift, outline;
    friend bool operator==(const Key&, const Key&) = default;
  };
  struct Hash {
    size_t operator()(const Key& key) const;
  };
  AtlasGlyph Place(const struct GlyphCoverage& drawn);

  std::unordered_map<Key, AtlasGlyph, Hash> _glyphs;
  TexturePacker _packer;
  uint32_t _generation = 1;
};

}  // namespace engine
