/*
 * Turns a string and its style into placed lines of glyphs, and those into textured quads. Set
 * parses the markup and shapes the letters at full size, Place breaks them into lines and finds
 * where the lines stand, and Build makes the meshes. Lines hold indices into the letters, so a Set
 * that changed something needs a Place before Build, CursorAt or ByteAt. Set makes the next Place
 * work again, and Place in turn makes the next Build work again. Lengths stay in units until
 * AddLayer, which turns them into pixels to align the glyphs.
 */
#include "engine/text/TextLayout.h"

#include <unicode/brkiter.h>
#include <unicode/utext.h>

#include "engine/text/Font.h"
#include "engine/text/FontFace.h"
#include "engine/text/GlyphAtlas.h"
#include "engine/text/Tones.h"
#include "engine/value/Unicode.h"

namespace engine {

static constexpr float kLineHeight = 1.3f;     // times the font size
static constexpr float kTolerance = 0.01f;     // a text fits into the very width that it asked for
// Four corners for each letter make 64000 vertices, which stays below the 65536 that such indices
// can tell apart.
static constexpr size_t kMostLetters = 16000;  // of one mesh, whose indices have 16 bits

// The letter at `at`, which moves behind it.
static char32_t NextLetter(std::string_view text, size_t& at) {
  std::string_view rest = text.substr(at);
  const char32_t letter = NextCodePoint(rest);
  at = text.size() - rest.size();
  return letter;
}

static bool IsHangul(char32_t letter) {
  return (letter >= 0xAC00 && letter <= 0xD7A3) || (letter >= 0x1100 && letter <= 0x11FF) ||
         (letter >= 0x3130 && letter <= 0x318F);
}
static bool IsWordLetter(char32_t letter) {
  return IsHangul(letter) || (letter < 128 && std::isalnum(static_cast<int>(letter)));
}
static bool IsBlank(char32_t letter) { return letter == ' ' || letter == '\t' || letter == 0x3000; }
// Shown as nothing, and never the reason for another font.
static bool IsInvisible(char32_t letter) {
  return letter < ' ' || (letter >= 0x200B && letter <= 0x200F) || letter == 0x2060;
}

bool FromText(std::string_view text, TextAnchor& anchor) {
  // The order has to be that of TextAnchor, as the index becomes the value: "lower-left" is 6,
  // which Place splits into column 0 and row 2. An unknown name leaves `anchor` as it was.
  static constexpr std::array<std::string_view, 9> names{"upper-left",  "upper-center", "upper-right",
                                                         "middle-left", "center",       "middle-right",
                                                         "lower-left",  "lower-center", "lower-right"};
  const auto found = std::find(names.begin(), names.end(), text);
  if (found == names.end()) return false;
  anchor = static_cast<TextAnchor>(found - names.begin());
  return true;
}

void TextLayout::Set(std::string_view text, const TextStyle& style) {
  // An empty text in the default style equals the members' first values, so without `_is_set` it
  // would never be shaped.
  if (_is_set && text == _source && style == _style) return;
  _source = text;
  _style = style;
  _is_set = true;
  _is_placed = false;
  Shape();
}

void TextLayout::Shape() {
  // Without markup one span covers the whole text, because ShapeRun looks up a span for whatever
  // it shapes.
  _text = _style.markup ? ParseMarkup(_source) : MarkedText{_source, {TextSpan{}}};
  _letters.clear();
  const std::vector<FontFace*>& faces = Font::Named(_style.font).Faces(_style.bold);
  const std::string& text = _text.plain;
  // With no face there are no letters, and Break still gives one empty line of the style's size.
  if (!faces.empty()) {
    // A run is what one font can shape at once: letters of one file, one script and one span.
    size_t run = 0, at = 0;
    uint32_t span = 0;
    const FontFace* face = nullptr;
    bool hangul = false;
    while (at < text.size()) {
      const size_t begin = at;
      const char32_t letter = NextLetter(text, at);
      const bool new_span = span + 1 < _text.spans.size() && begin >= _text.spans[span + 1].begin;
      const FontFace* wanted = face;
      bool is_hangul = hangul;
      // Blanks and invisible letters stay in the run that they follow, so a space between two
      // Korean words doesn't split it. The first letter picks a face in any case, as there is none
      // to keep.
      if (!face || !(IsBlank(letter) || IsInvisible(letter))) {
        const auto found = std::find_if(faces.begin(), faces.end(), [&](FontFace* f) { return f->Has(letter); });
        // A letter that no face has goes to the first one.
        wanted = found != faces.end() ? *found : faces.front();
        is_hangul = IsHangul(letter);
      }
      // The run ends before this letter and still belongs to the old span, which is why `span`
      // goes up only after the call.
      if (face && (new_span || wanted != face || is_hangul != hangul)) {
        ShapeRun(run, begin, span, *face);
        run = begin;
      }
      face = wanted;
      hangul = is_hangul;
      if (new_span) ++span;
    }
    if (face) ShapeRun(run, text.size(), span, *face);
  }
  MarkBreaks();
  // A width of 0 means endless room, so only the text's own line breaks count here.
  _preferred_width = Widest(Break(0, 1));
}

// Adds one entry for each glyph the face returns, so LetterCount and `visible` count glyphs rather
// than characters. The face measures in parts of the font size; the factor of best fit is left out
// here and applied wherever advances are read.
void TextLayout::ShapeRun(size_t begin, size_t end, uint32_t span, const FontFace& face) {
  const float size = _text.spans[span].size.value_or(_style.size);
  static std::vector<ShapedGlyph> shaped;
  shaped.clear();
  face.Shape(_text.plain, begin, end, shaped);
  for (const ShapedGlyph& glyph : shaped) {
    const auto first = static_cast<uint8_t>(_text.plain[glyph.byte]);
    const bool control = first < ' ';
    _letters.push_back({&face, glyph.glyph, glyph.byte, span, size, control ? 0 : glyph.advance * size,
                        glyph.offset * size, control || first == ' ', first == '\n', false});
    // Control letters have no width, but a tab gets one font size: 24 units at size 24.
    if (first == '\t') _letters.back().advance = size;
  }
}

// Sets `may_begin` on letters before which a line may be broken. It walks letters and boundaries
// side by side, which relies on both going up by byte.
void TextLayout::MarkBreaks() {
  static const std::unique_ptr<icu::BreakIterator> breaks = [] {
    UErrorCode failure = U_ZERO_ERROR;
    return std::unique_ptr<icu::BreakIterator>(icu::BreakIterator::createLineInstance(icu::Locale::getRoot(), failure));
  }();
  // Without an iterator no letter is marked, and Break then splits lines at the letter that no
  // longer fits.
  if (!breaks || _letters.empty()) return;
  const std::string& text = _text.plain;
  UErrorCode failure = U_ZERO_ERROR;
  // Read as UTF-8, the text gives boundaries in bytes, which compare directly with Letter::byte.
  UText* source = utext_openUTF8(nullptr, text.data(), static_cast<int64_t>(text.size()), &failure);
  breaks->setText(source, failure);
  size_t letter = 0;
  for (int32_t place = breaks->next(); place != icu::BreakIterator::DONE; place = breaks->next()) {
    const auto byte = static_cast<size_t>(place);
    while (letter < _letters.size() && _letters[letter].byte < byte) ++letter;
    // The end of the text is a boundary too, but no letter follows it.
    if (letter == 0 || letter == _letters.size()) continue;
    // Korean words stay whole, unlike Chinese and Japanese ones.
    size_t before = _letters[letter - 1].byte, after = byte;
    const char32_t left = NextLetter(text, before), right = NextLetter(text, after);
    // Between a Hangul syllable and a Latin letter or digit the boundary is dropped as well, so a
    // particle stays with the name before it. After a space it holds, as a space is no word
    // letter.
    const bool in_word = (IsHangul(left) || IsHangul(right)) && IsWordLetter(left) && IsWordLetter(right);
    _letters[letter].may_begin = !in_word;
  }
  utext_close(source);
}

// Blanks at the end add nothing to the width, so they don't push centered or right-aligned lines
// aside.
TextLayout::Line TextLayout::MeasureLine(size_t begin, size_t end, float scale) const {
  Line line{begin, end, 0, 0, 0, {}};
  size_t seen = end;
  while (seen > begin && _letters[seen - 1].blank) --seen;
  for (size_t i = begin; i < seen; ++i) line.width += _letters[i].advance * scale;
  float largest = 0;
  const FontFace* face = nullptr;
  // Looks at the first letter even if the line is all blank: an empty line inside a larger span
  // keeps that span's height. Only a line without letters falls back to the style's size.
  for (size_t i = begin; i < std::max(seen, std::min(begin + 1, end)); ++i) {
    if (_letters[i].size > largest) largest = _letters[i].size, face = _letters[i].face;
  }
  if (!face) largest = _style.size;
  line.height = largest * scale * kLineHeight;
  line.rise = largest * scale * (face ? face->MiddleHeight() : 0.36f);
  return line;
}

// Fills each line as far as it goes. With letters 10 wide and a width of 50, "aaa bbb" reaches 50
// at the first b; the second b would make 60, so the line ends behind the space and the next one
// starts with 10 already used.
std::vector<TextLayout::Line> TextLayout::Break(float width, float scale) const {
  std::vector<Line> lines;
  const float room = width > 0 ? width + kTolerance : std::numeric_limits<float>::infinity();
  size_t begin = 0, last_chance = 0;
  float used = 0;
  for (size_t i = 0; i < _letters.size(); ++i) {
    const Letter& letter = _letters[i];
    if (letter.may_begin && i > begin) last_chance = i;
    // Blanks may hang over the edge. `i > begin` leaves at least one letter on a line, so a letter
    // wider than the room can't loop forever. The test repeats because what moved down may still
    // be too wide with this letter.
    while (!letter.blank && i > begin && used + letter.advance * scale > room) {
      // A chance at or before `begin` belongs to an earlier line; without a newer one the word
      // itself is split here.
      const size_t next = last_chance > begin ? last_chance : i;
      lines.push_back(MeasureLine(begin, next, scale));
      begin = next;
      used = 0;
      for (size_t k = begin; k < i; ++k) used += _letters[k].advance * scale;
    }
    used += letter.advance * scale;
    if (letter.ends_line) {
      lines.push_back(MeasureLine(begin, i + 1, scale));
      begin = i + 1;
      used = 0;
    }
  }
  // Added even when empty, so there is at least one line, and a text that ends in a line break has
  // a last line for the cursor.
  lines.push_back(MeasureLine(begin, _letters.size(), scale));
  return lines;
}

float TextLayout::Height(const std::vector<Line>& lines) const {
  float height = lines.front().height;
  for (size_t i = 1; i < lines.size(); ++i) height += lines[i].height * _style.line_spacing;
  return height;
}

float TextLayout::Widest(const std::vector<Line>& lines) const {
  float width = 0;
  for (const Line& line : lines) width = std::max(width, line.width);
  return width;
}

float TextLayout::PreferredHeight(float width) const { return Height(Break(width, 1)); }

void TextLayout::Place(const TextFrame& frame) {
  if (_is_placed && frame == _frame) return;
  _frame = frame;
  _is_placed = true;
  // Built knows neither the text nor the lines, so this reset is what tells Build that they
  // changed.
  _built = {};
  const float width = frame.wrap ? frame.size.x : 0;
  _scale = 1;
  _lines = Break(width, 1);
  if (frame.smallest > 0) {
    const auto fits = [&] {
      return Height(_lines) <= frame.size.y + kTolerance && Widest(_lines) <= frame.size.x + kTolerance;
    };
    // Goes down by one unit and breaks the lines anew each time, since smaller letters may need
    // fewer lines. From 24 with a smallest size of 20 it tries 23, 22, 21 and 20, and stays at 20
    // even if that is still too large.
    for (float size = _style.size - 1; !fits() && size >= frame.smallest; --size) {
      // As a factor it also shrinks spans that have a size of their own, in proportion.
      _scale = size / _style.size;
      _lines = Break(width, _scale);
    }
  }
  _size = {Widest(_lines), Height(_lines)};

  const int column = static_cast<int>(frame.anchor) % 3, row = static_cast<int>(frame.anchor) / 3;
  // A text 40 high in the middle row of a box of 100 starts at 100 - 60 / 2 = 70 and ends at 30.
  // If it is larger than the box, the difference is negative and it reaches out on both sides.
  float top = frame.size.y - (frame.size.y - _size.y) * static_cast<float>(row) / 2;
  for (Line& line : _lines) {
    const float pitch = &line == &_lines.front() ? line.height : line.height * _style.line_spacing;
    // `top - pitch` is the line's lower edge; half the height leads to its middle, and `rise` back
    // down to the foot of the letters. Extra spacing thus lies above the line.
    line.foot = {(frame.size.x - line.width) * static_cast<float>(column) / 2,
                 top - pitch + line.height / 2 - line.rise};
    top -= pitch;
  }
}

const TextLayout::Line& TextLayout::LineOf(size_t letter) const {
  for (const Line& line : _lines) {
    if (letter < line.end) return line;
  }
  // The place behind the last letter, where the cursor stands at the end of the text.
  return _lines.back();
}

float TextLayout::CursorHeight() const { return FontSize() * kLineHeight; }

// A byte within a letter counts as the next letter. At a wrap the cursor goes to the start of the
// lower line, because LineOf takes `end` as already outside.
Vec2 TextLayout::CursorAt(size_t byte) const {
  size_t letter = 0;
  while (letter < _letters.size() && _letters[letter].byte < byte) ++letter;
  const Line& line = LineOf(letter);
  float x = line.foot.x;
  for (size_t i = line.begin; i < letter; ++i) x += _letters[i].advance * _scale;
  return {x, line.foot.y + line.rise - line.height / 2};
}

size_t TextLayout::ByteAt(Vec2 point) const {
  const Line* line = &_lines.front();
  for (const Line& other : _lines) {
    // Lines run downwards, so the last one whose upper edge is above the point wins; points above
    // the text get the first line, points below it the last.
    if (point.y < other.foot.y + other.rise + other.height / 2) line = &other;
  }
  float x = line->foot.x;
  for (size_t i = line->begin; i < line->end; ++i) {
    const float advance = _letters[i].advance * _scale;
    // The left half of a letter means before it, the right half behind it. A line break ends the
    // search, or a point far to the right would land on the next line.
    if (point.x < x + advance / 2 || _letters[i].ends_line) return _letters[i].byte;
    x += advance;
  }
  return line->end < _letters.size() ? _letters[line->end].byte : _text.plain.size();
}

// A text that fades or counts is built in every frame: it gets back the memory that it has just given up.
static thread_local std::vector<Mesh> g_spare_meshes;

static Mesh TakeSpareMesh() {
  if (g_spare_meshes.empty()) return {};
  Mesh mesh = std::move(g_spare_meshes.back());
  g_spare_meshes.pop_back();
  mesh.Clear();
  return mesh;
}

const std::vector<TextMesh>& TextLayout::Build(const TextPaint& paint, float pixels_per_unit, size_t visible) {
  // The meshes hold pages and places of the atlas, so a new generation of it makes them outdated.
  const Built wanted{paint, pixels_per_unit, visible, GlyphAtlas::Shared().Generation()};
  if (_built == wanted) return _meshes;
  for (TextMesh& old : _meshes) g_spare_meshes.push_back(std::move(old.mesh));
  _meshes.clear();
  // What lies below comes first: one mesh keeps its order.
  if (paint.shadow != Vec2{}) {
    // The outline's width goes in too, so the shadow is that of the outlined letters.
    AddLayer(paint, pixels_per_unit, visible, paint.shadow, paint.outline, &paint.shadow_color);
  }
  if (paint.outline > 0) AddLayer(paint, pixels_per_unit, visible, {}, paint.outline, &paint.outline_color);
  AddLayer(paint, pixels_per_unit, visible, {}, 0, nullptr);
  // Holds the generation from before the layers were added: if the atlas changed meanwhile, the
  // next call builds again.
  _built = wanted;
  return _meshes;
}

void TextLayout::AddLayer(const TextPaint& paint, float pixels_per_unit, size_t visible, Vec2 shift, float outline,
                          const Color* color) {
  const auto corner = [pixels_per_unit](float x, float y, float u, float v, uint32_t packed) {
    return Vertex{Vec2{x, y} / pixels_per_unit, {u, v}, packed};
  };
  for (const Line& line : _lines) {
    float pen = line.foot.x + shift.x;
    // Whole pixels for the foot keep the rows of a line's letters even.
    const float foot = std::round((line.foot.y + shift.y) * pixels_per_unit);
    for (size_t i = line.begin; i < std::min(line.end, visible); ++i) {
      const Letter& letter = _letters[i];
      const float x = (pen + letter.offset.x * _scale) * pixels_per_unit;
      // Moves on before blanks are skipped, so that they keep their room.
      pen += letter.advance * _scale;
      if (letter.blank) continue;
      // Snaps to quarters of a pixel, so a glyph needs at most four pictures across: 10.3 becomes
      // 10.25, which is pixel 10 and a shift of 0.25; 10.9 becomes 11 and no shift.
      const float column = std::floor(x * 4 + 0.5f) / 4, whole = std::floor(column);
      const AtlasGlyph& glyph =
          GlyphAtlas::Shared().Get(*letter.face, letter.glyph, letter.size * _scale * pixels_per_unit, column - whole,
                                   outline * pixels_per_unit);
      if (!glyph.page) continue;
      // Only the last mesh is continued. Going back to an earlier one with the same page would
      // change which letters lie on top.
      if (_meshes.empty() || _meshes.back().page != glyph.page ||
          _meshes.back().mesh.vertices.size() >= kMostLetters * 4) {
        _meshes.push_back({glyph.page, TakeSpareMesh()});
      }
      const TextSpan& span = _text.spans[letter.span];
      Color shown = color ? *color : tones::Shown(span.color.value_or(paint.color));
      // A colour taken from the paint already has its alpha; multiplying again would turn 0.5 into
      // 0.25.
      if (color || span.color) shown.a *= paint.color.a;
      const uint32_t packed = shown.Packed();
      const float left = whole + glyph.offset.x, right = left + glyph.size.x;
      const float low = foot + std::round(letter.offset.y * _scale * pixels_per_unit) + glyph.offset.y;
      const float high = low + glyph.size.y;
      const Rect& uv = glyph.uv;
      _meshes.back().mesh.AddQuad(
          {corner(left, low, uv.x, uv.Top(), packed), corner(right, low, uv.Right(), uv.Top(), packed),
           corner(right, high, uv.Right(), uv.y, packed), corner(left, high, uv.x, uv.y, packed)});
    }
  }
}

}  // namespace engine
