#include "engine/text/GlyphAtlas.h"

#include "engine/text/FontFace.h"

namespace engine {

static constexpr int kPageSide = 1024;
static constexpr size_t kMostPages = 8;
static constexpr int kGap = 1;  // between letters, so that none bleeds into its neighbour when scaled
static constexpr float kLargestLetter = 300;  // in pixels; a larger one is drawn so and stretched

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

const AtlasGlyph& GlyphAtlas::Get(const FontFace& face, uint32_t glyph, float pixels, float shift,
                                  float outline) {
  pixels = std::min(pixels, 8000.0f);
  const float drawn_pixels = std::clamp(pixels, 1.0f, kLargestLetter);
  const float stretch = pixels / drawn_pixels;
  const Key key{face.id, glyph, static_cast<uint16_t>(std::lround(pixels * 8)),
                static_cast<uint8_t>(std::lround(shift * 4)),
                static_cast<uint8_t>(std::clamp(std::lround(outline * 8), 0l, 255l))};
  if (const auto known = _glyphs.find(key); known != _glyphs.end()) return known->second;

  AtlasGlyph made = Place(face.Draw(glyph, drawn_pixels, static_cast<float>(key.shift) / 4,
                                    static_cast<float>(key.outline) / 8 / stretch));
  made.offset = made.offset * stretch;
  made.size = made.size * stretch;
  return _glyphs.emplace(key, std::move(made)).first->second;
}

AtlasGlyph GlyphAtlas::Place(const GlyphCoverage& drawn) {
  AtlasGlyph result;
  if (drawn.pixels.empty() || drawn.width + kGap > kPageSide || drawn.height + kGap > kPageSide)
    return result;
  Shelf& shelf = FindShelf(drawn.width + kGap, drawn.height + kGap);
  Picture picture{drawn.width, drawn.height, std::vector<uint8_t>(drawn.pixels.size() * 4, 255)};
  for (size_t i = 0; i < drawn.pixels.size(); ++i) picture.pixels[i * 4 + 3] = drawn.pixels[i];

  result.page = _pages[static_cast<size_t>(shelf.page)];
  result.page->Write(shelf.used, shelf.y, picture);
  const auto part = [](int pixels) { return static_cast<float>(pixels) / kPageSide; };
  result.uv = {part(shelf.used), part(shelf.y), part(drawn.width), part(drawn.height)};
  result.offset = {static_cast<float>(drawn.left), static_cast<float>(drawn.top - drawn.height)};
  result.size = {static_cast<float>(drawn.width), static_cast<float>(drawn.height)};
  shelf.used += drawn.width + kGap;
  return result;
}

GlyphAtlas::Shelf& GlyphAtlas::FindShelf(int width, int height) {
  Shelf* best = nullptr;
  for (Shelf& shelf : _shelves) {
    const bool fits =
        shelf.used + width <= kPageSide && height <= shelf.height && shelf.height <= height * 5 / 4 + 2;
    if (fits && (!best || shelf.height < best->height)) best = &shelf;
  }
  if (best) return *best;
  const int shelf_height = std::min((height + 3) / 4 * 4, kPageSide);
  if (_pages.empty() || _next_y + shelf_height > kPageSide) AddPage();
  _shelves.push_back({static_cast<int>(_pages.size()) - 1, _next_y, shelf_height, kGap});
  _next_y += shelf_height;
  return _shelves.back();
}

void GlyphAtlas::AddPage() {
  if (_pages.size() == kMostPages) {
    _pages.clear();
    _shelves.clear();
    _glyphs.clear();
    ++_generation;
  }
  // White all over, only the opacity is drawn: no dark seams when a letter is scaled.
  Picture white{kPageSide, kPageSide, std::vector<uint8_t>(size_t{kPageSide} * kPageSide * 4, 255)};
  for (size_t i = 3; i < white.pixels.size(); i += 4) white.pixels[i] = 0;
  _pages.push_back(std::make_shared<Texture>(std::move(white)));
  _next_y = kGap;
}

}  // namespace engine
