#include "engine/text/FontFace.h"

#include <ft2build.h>
#include <hb-ot.h>
#include <hb.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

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
  FT_Stroker stroker = nullptr;
  hb_font_t* font = nullptr;
  hb_buffer_t* buffer = nullptr;
  float units = 1000;  // an em in the file's own units

  ~Handles() {
    hb_buffer_destroy(buffer);
    hb_font_destroy(font);
    if (stroker) FT_Stroker_Done(stroker);
    if (face) FT_Done_Face(face);
  }
};

std::unique_ptr<FontFace> FontFace::Load(const std::string& path) {
  auto handles = std::make_unique<Handles>();
  if (FT_New_Face(Library(), path.c_str(), 0, &handles->face) != 0 || !FT_IS_SCALABLE(handles->face)) {
    LogError("text", "not a font that can be read: " + path);
    return nullptr;
  }
  FT_Stroker_New(Library(), &handles->stroker);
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
  hb_buffer_add_utf8(buffer, text.data(), static_cast<int>(text.size()), static_cast<unsigned>(begin),
                     static_cast<int>(end - begin));
  hb_buffer_guess_segment_properties(buffer);
  hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
  hb_shape(_handles->font, buffer, features.data(), features.size());

  unsigned count = 0;
  const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
  const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
  const auto em = [this](hb_position_t value) { return static_cast<float>(value) / _handles->units; };
  for (unsigned i = 0; i < count; ++i) {
    out.push_back({infos[i].codepoint,
                   infos[i].cluster,
                   em(places[i].x_advance),
                   {em(places[i].x_offset), em(places[i].y_offset)}});
  }
}

static GlyphCoverage Rasterize(FT_Glyph glyph) {
  GlyphCoverage result;
  if (FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true) != 0) {
    FT_Done_Glyph(glyph);
    return result;
  }
  const auto* drawn = reinterpret_cast<FT_BitmapGlyph>(glyph);
  result.width = static_cast<int>(drawn->bitmap.width);
  result.height = static_cast<int>(drawn->bitmap.rows);
  result.left = drawn->left;
  result.top = drawn->top;
  for (int row = 0; row < result.height; ++row) {
    const uint8_t* line = drawn->bitmap.buffer + row * drawn->bitmap.pitch;
    result.pixels.insert(result.pixels.end(), line, line + result.width);
  }
  FT_Done_Glyph(glyph);
  return result;
}

// Lays `letter` into its own border, which reaches beyond it on all sides.
static void Fill(GlyphCoverage& border, const GlyphCoverage& letter) {
  for (int row = 0; row < letter.height; ++row) {
    for (int column = 0; column < letter.width; ++column) {
      const int x = letter.left - border.left + column, y = border.top - letter.top + row;
      if (x < 0 || y < 0 || x >= border.width || y >= border.height) continue;
      uint8_t& pixel = border.pixels[static_cast<size_t>(y * border.width + x)];
      pixel = std::max(pixel, letter.pixels[static_cast<size_t>(row * letter.width + column)]);
    }
  }
}

GlyphCoverage FontFace::Draw(uint32_t glyph, float pixels, float shift, float outline) const {
  const FT_Face face = _handles->face;
  FT_Set_Char_Size(face, 0, std::lround(pixels * 64), 72, 72);
  if (FT_Load_Glyph(face, glyph, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) != 0) return {};
  FT_Outline_Translate(&face->glyph->outline, std::lround(shift * 64), 0);
  FT_Glyph letter = nullptr;
  if (FT_Get_Glyph(face->glyph, &letter) != 0) return {};
  if (outline <= 0) return Rasterize(letter);

  FT_Glyph border = nullptr;
  FT_Glyph_Copy(letter, &border);
  FT_Stroker_Set(_handles->stroker, std::lround(outline * 64), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
  FT_Glyph_Stroke(&border, _handles->stroker, true);
  GlyphCoverage result = Rasterize(border);
  Fill(result, Rasterize(letter));
  return result;
}

}  // namespace engine
