/*
 * Draws letters on demand and remembers where each lies on shared square pages. Get rounds size,
 * shift and border into a key and looks it up; if it is new, the face draws the letter and Place
 * packs it. When the last page allowed has no room left, all known letters are dropped and the
 * generation rises, so that holders of old places can notice.
 */
#include "engine/text/GlyphAtlas.h"

#include "engine/text/FontFace.h"

namespace engine {

static constexpr int kPageSide = 1024;
static constexpr size_t kMostPages = 8;
static constexpr float kLargestLetter = 300;  // in pixels; a larger one is drawn so and stretched

GlyphAtlas::GlyphAtlas() : _packer(kPageSide) {}

GlyphAtlas& GlyphAtlas::Shared() {
  static GlyphAtlas atlas;
  return atlas;
}

size_t GlyphAtlas::Hash::operator()(const Key& key) const {
  const uint64_t look = uint64_t{key.pixels} << 16 | uint64_t{key.shift} << 8 | key.outline;
  uint64_t mixed = (uint64_t{key.face} << 32 | key.glyph) * 0x9E3779B97F4A7C15u ^ look;
  mixed *= 0xBF58476D1CE4E5B9u;
  return mixed ^ mixed >> 31;
}

const AtlasGlyph& GlyphAtlas::Get(const FontFace& face, uint32_t glyph, float pixels, float shift, float outline) {
  static const AtlasGlyph kNothing;
  // Written this way round, the test turns NaN away too.
  if (!(pixels > 0)) return kNothing;
  // In eighths, 8000 is 64000, which still fits the key's 16 bits.
  pixels = std::min(pixels, 8000.0f);
  const float drawn_pixels = std::clamp(pixels, 1.0f, kLargestLetter);
  // A letter of 600 pixels is drawn at 300 and stretched by 2, so its border of 4 is drawn as 2
  // and grows back with it.
  const float stretch = pixels / drawn_pixels;
  const Key key{face.id, glyph, static_cast<uint16_t>(std::lround(pixels * 8)),
                static_cast<uint8_t>(std::lround(shift * 4)),
                static_cast<uint8_t>(std::clamp(std::lround(outline * 8), 0l, 255l))};
  if (const auto known = _glyphs.find(key); known != _glyphs.end()) return known->second;

  AtlasGlyph made = Place(
      face.Draw(glyph, drawn_pixels, static_cast<float>(key.shift) / 4, static_cast<float>(key.outline) / 8 / stretch));
  made.offset = made.offset * stretch;
  made.size = made.size * stretch;
  // Stored only now, since Place may just have emptied the map. The reference holds until that
  // happens again.
  return _glyphs.emplace(key, std::move(made)).first->second;
}

AtlasGlyph GlyphAtlas::Place(const GlyphCoverage& drawn) {
  if (drawn.pixels.empty()) return {};
  // White, only the opacity is drawn: texts have their colour from their vertices.
  Picture picture{drawn.width, drawn.height, std::vector<uint8_t>(drawn.pixels.size() * 4, 255)};
  for (size_t i = 0; i < drawn.pixels.size(); ++i) picture.pixels[i * 4 + 3] = drawn.pixels[i];
  if (_packer.PageCount() == kMostPages && _packer.NeedsPage(drawn.width, drawn.height)) {
    _packer.Clear();
    _glyphs.clear();
    ++_generation;
  }
  const TexturePacker::Place place = _packer.Add(std::move(picture));
  const auto part = [](int pixels) { return static_cast<float>(pixels) / kPageSide; };
  // A top of 15 and a height of 20 give an offset of -5: the letter reaches five pixels below the
  // pen.
  return {.page = place.page,
          .uv = {part(place.x), part(place.y), part(drawn.width), part(drawn.height)},
          .offset = {static_cast<float>(drawn.left), static_cast<float>(drawn.top - drawn.height)},
          .size = {static_cast<float>(drawn.width), static_cast<float>(drawn.height)}};
}

}  // namespace engine
