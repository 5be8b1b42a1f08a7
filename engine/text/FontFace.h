#pragma once
#include "engine/core/Geometry.h"

namespace engine {

// One letter of a shaped run, in parts of the font size.
struct ShapedGlyph {
  uint32_t glyph;
  uint32_t byte;  // where its letter begins in the text
  float advance;
  Vec2 offset;
};

// How dark each pixel of a drawn letter is, rows from the top.
struct GlyphCoverage {
  int width = 0, height = 0;
  int left = 0, top = 0;  // from the pen to the upper left corner, upwards positive
  std::vector<uint8_t> pixels;
};

// One font file. Sizes and places come from the file's own numbers, so that a text is as wide without a
// window as with one of any size.
class FontFace {
 public:
  // Nothing, and a log line, if the file can't be read.
  static std::unique_ptr<FontFace> Load(const std::string& path);
  ~FontFace();

  const uint32_t id;  // from 0, one for each file
  // Half the height of a capital letter: lines are centred on it.
  float MiddleHeight() const { return _middle; }
  bool Has(char32_t letter) const;
  // Appends the letters of `text` from `begin` to `end`.
  void Shape(std::string_view text, size_t begin, size_t end, std::vector<ShapedGlyph>& out) const;
  // `shift` moves the letter to the right by a part of a pixel; `outline` is the width of a border around it,
  // in pixels, which is filled together with the letter.
  GlyphCoverage Draw(uint32_t glyph, float pixels, float shift, float outline) const;

 private:
  struct Handles;
  FontFace(std::unique_ptr<Handles> handles, uint32_t id);
  std::unique_ptr<Handles> _handles;
  float _middle = 0.36f;
};

}  // namespace engine
