/*
 * Reads a font file with two libraries: HarfBuzz turns text into glyph numbers and places in parts
 * of an em, and FreeType draws a glyph by its number. Both open the first face in the file, so the
 * numbers agree. Shape reuses one buffer and Draw one sized face, although both methods are const,
 * so two threads must not use the same FontFace at once.
 */
#include "engine/text/FontFace.h"

#include <ft2build.h>
#include <hb-ot.h>
#include <hb.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include "engine/core/Log.h"

namespace engine {

static FT_Library Library() {
  static const FT_Library library = [] {
    FT_Library made = nullptr;
    FT_Init_FreeType(&made);
    return made;
  }();
  return library;
}

struct FontFace::Handles {
  FT_Face face = nullptr;
  hb_font_t* font = nullptr;
  hb_buffer_t* buffer = nullptr;
  float units = 1000;  // an em in the file's own units
  float pixels = 0;    // the size that `face` is set to

  ~Handles() {
    hb_buffer_destroy(buffer);
    hb_font_destroy(font);
    if (face) FT_Done_Face(face);
  }
};

std::unique_ptr<FontFace> FontFace::Load(const std::string& path) {
  auto handles = std::make_unique<Handles>();
  if (FT_New_Face(Library(), path.c_str(), 0, &handles->face) != 0 || !FT_IS_SCALABLE(handles->face)) {
    LogError("text", "not a font that can be read: " + path);
    return nullptr;
  }
  hb_blob_t* blob = hb_blob_create_from_file(path.c_str());
  hb_face_t* face = hb_face_create(blob, 0);
  handles->font = hb_font_create(face);
  handles->buffer = hb_buffer_create();
  handles->units = static_cast<float>(hb_face_get_upem(face));
  hb_face_destroy(face);
  hb_blob_destroy(blob);
  static uint32_t count = 0;
  return std::unique_ptr<FontFace>(new FontFace(std::move(handles), count++));
}

FontFace::FontFace(std::unique_ptr<Handles> handles, uint32_t id) : id(id), _handles(std::move(handles)) {
  hb_position_t capital = 0;
  // A capital height of 700 in an em of 1000 gives 0.35; if the file names no usable height, the
  // preset stays.
  if (hb_ot_metrics_get_position(_handles->font, HB_OT_METRICS_TAG_CAP_HEIGHT, &capital) && capital > 0) {
    _middle = static_cast<float>(capital) / _handles->units / 2;
  }
}

FontFace::~FontFace() = default;

bool FontFace::Has(char32_t letter) const {
  hb_codepoint_t glyph = 0;
  return hb_font_get_nominal_glyph(_handles->font, letter, &glyph);
}

void FontFace::Shape(std::string_view text, size_t begin, size_t end, std::vector<ShapedGlyph>& out) const {
  // A letter stays a letter of its own: typewriters and cursors count them.
  static const std::array<hb_feature_t, 2> features{
      hb_feature_t{HB_TAG('l', 'i', 'g', 'a'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END},
      hb_feature_t{HB_TAG('c', 'l', 'i', 'g'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END}};
  hb_buffer_t* buffer = _handles->buffer;
  hb_buffer_reset(buffer);
  // The whole text goes in as context, though only the part is shaped. Clusters therefore count
  // bytes from the start of `text`, not from `begin`.
  hb_buffer_add_utf8(buffer, text.data(), static_cast<int>(text.size()), static_cast<unsigned>(begin),
                     static_cast<int>(end - begin));
  hb_buffer_guess_segment_properties(buffer);
  hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
  hb_shape(_handles->font, buffer, features.data(), features.size());

  unsigned count = 0;
  const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
  const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
  // The font was given no scale, so HarfBuzz counts in the file's own units: an advance of 600 in
  // an em of 1000 becomes 0.6.
  const auto em = [this](hb_position_t value) { return static_cast<float>(value) / _handles->units; };
  for (unsigned i = 0; i < count; ++i) {
    out.push_back({infos[i].codepoint,
                   infos[i].cluster,
                   em(places[i].x_advance),
                   {em(places[i].x_offset), em(places[i].y_offset)}});
  }
}

static GlyphCoverage Rasterize(FT_GlyphSlot glyph) {
  if (FT_Render_Glyph(glyph, FT_RENDER_MODE_NORMAL) != 0) return {};
  const FT_Bitmap& drawn = glyph->bitmap;
  GlyphCoverage result{static_cast<int>(drawn.width), static_cast<int>(drawn.rows), glyph->bitmap_left,
                       glyph->bitmap_top};
  result.pixels.reserve(drawn.width * drawn.rows);
  for (int row = 0; row < result.height; ++row) {
    // `pitch` is the step from row to row and can be more than the width, so the rows are copied
    // one by one.
    const uint8_t* line = drawn.buffer + row * drawn.pitch;
    result.pixels.insert(result.pixels.end(), line, line + result.width);
  }
  return result;
}

// Eight pixels side by side, which the processor takes at once.
using Eight = int16_t __attribute__((vector_size(16), aligned(2), may_alias));

// A round pen in rows of `width` pixels, its middle `reach` from their beginning: how far each pixel lies within the
// radius, in 255ths of a pixel.
static std::vector<int16_t> RoundPen(float radius, int reach, int width) {
  // With a radius of 2 the middle holds 510, a pixel two to the side 0 and the corner at (2, 2)
  // -211: what lies outside is negative.
  std::vector<int16_t> pen;
  for (int y = -reach; y <= reach; ++y)
    for (int x = -reach; x < width - reach; ++x)
      pen.push_back(static_cast<int16_t>((radius - std::sqrt(static_cast<float>(x * x + y * y))) * 255));
  return pen;
}

// Gives the letter grown by `radius` pixels on all sides, by setting a pen on every pixel of its edge. How much of such a
// pixel is covered says where in it the edge lies. That is many times quicker than stroking the letter's curves.
static GlyphCoverage Thickened(const GlyphCoverage& letter, float radius) {
  // Pen rows are filled up to a multiple of eight for `set_pen`: a radius of 2 gives a pen 5 high
  // and 8 wide.
  const int reach = static_cast<int>(std::ceil(radius)), pen_height = 2 * reach + 1,
            pen_width = (pen_height + 7) / 8 * 8;
  const std::vector<int16_t> pen = RoundPen(radius, reach, pen_width);
  GlyphCoverage thick{letter.width + 2 * reach, letter.height + 2 * reach, letter.left - reach, letter.top + reach};
  // The extra places take the filled-up end of the pen's last row. In other rows that end can run
  // into the next row of pixels, but its columns lie at least a pixel outside the radius, at -255
  // or less, so even a coverage of 255 lifts them to no more than 0.
  std::vector<int16_t> depths(static_cast<size_t>(thick.width * thick.height + pen_width));
  const auto cover = [&](int x, int y) -> int16_t {
    return x < 0 || y < 0 || x >= letter.width || y >= letter.height ? 0 : letter.pixels[y * letter.width + x];
  };
  const auto set_pen = [&](int x, int y, int16_t covered) {
    for (int row = 0; row < pen_height; ++row) {
      for (int column = 0; column < pen_width; column += 8) {
        Eight& known = reinterpret_cast<Eight&>(depths[(y + row) * thick.width + x + column]);
        // With a radius of 2 and an edge pixel covered by 128, a pixel at distance 2 gets 0 + 128
        // and one at distance 1 gets 255 + 128, which is cut to 255 at the end. Where pens
        // overlap, the greatest depth stays.
        const Eight depth = reinterpret_cast<const Eight&>(pen[row * pen_width + column]) + covered;
        known = depth > known ? depth : known;
      }
    }
  };
  for (int y = 0; y < letter.height; ++y) {
    for (int x = 0; x < letter.width; ++x) {
      const int16_t own = cover(x, y);
      // The & gives 255 only if all four neighbours are full. Such a pixel lies inside the letter
      // and needs no pen, as those on the edge do the growing.
      if (own == 255 && (cover(x - 1, y) & cover(x + 1, y) & cover(x, y - 1) & cover(x, y + 1)) == 255)
        depths[(y + reach) * thick.width + x + reach] = 255;
      else if (own > 0)
        set_pen(x, y, own);
    }
  }
  thick.pixels.resize(depths.size() - static_cast<size_t>(pen_width));
  for (size_t i = 0; i < thick.pixels.size(); ++i)
    thick.pixels[i] = static_cast<uint8_t>(std::min<int>(depths[i], 255));
  return thick;
}

GlyphCoverage FontFace::Draw(uint32_t glyph, float pixels, float shift, float outline) const {
  const FT_Face face = _handles->face;
  // The size is set only when it changes, so nothing else may size `face`, or `pixels` would no
  // longer match it. At 72 dots an inch a point is a pixel, counted in 64ths: 20.5 gives 1312.
  if (std::exchange(_handles->pixels, pixels) != pixels) FT_Set_Char_Size(face, 0, std::lround(pixels * 64), 72, 72);
  if (FT_Load_Glyph(face, glyph, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) != 0) return {};
  // This has to come after loading, which fills the outline, and before drawing. It moves curves,
  // which is why embedded bitmaps are refused above.
  FT_Outline_Translate(&face->glyph->outline, std::lround(shift * 64), 0);
  const GlyphCoverage letter = Rasterize(face->glyph);
  return outline <= 0 || letter.pixels.empty() ? letter : Thickened(letter, outline);
}

}  // namespace engine
