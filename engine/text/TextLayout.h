#pragma once
#include "engine/core/Geometry.h"
#include "engine/graphics/Sprite.h"
#include "engine/text/Markup.h"

namespace engine {

class Font;
class FontFace;

enum class TextAnchor {
  UpperLeft,
  UpperCenter,
  UpperRight,
  MiddleLeft,
  MiddleCenter,
  MiddleRight,
  LowerLeft,
  LowerCenter,
  LowerRight,
};
// "upper-left", "upper-center" and so on; the very middle is "center".
bool FromText(std::string_view text, TextAnchor& anchor);

// What decides how large a text is.
struct TextStyle {
  std::string font;  // a name as in Font::Named
  float size = 24;   // in units
  bool bold = false;
  bool markup = true;      // whether tags are read or shown
  float line_spacing = 1;  // times the font's own distance of lines

  friend bool operator==(const TextStyle&, const TextStyle&) = default;
};

// Where a text goes.
struct TextFrame {
  Vec2 size;  // the box; the text may be larger and then reaches beyond it
  TextAnchor anchor = TextAnchor::UpperLeft;
  bool wrap = true;    // whether lines are broken at the box's width
  float smallest = 0;  // best fit: the size may go down to this one until the text fits; 0: it stays

  friend bool operator==(const TextFrame&, const TextFrame&) = default;
};

// What a text looks like beyond its letters.
struct TextPaint {
  Color color;
  float outline = 0;  // width in units
  Color outline_color = Color::Hex(0x1A1326);
  Vec2 shadow;  // how far it falls, in units; (0, 0) for none
  Color shadow_color{0, 0, 0, 0.5f};

  friend bool operator==(const TextPaint&, const TextPaint&) = default;
};

// Triangles over one page of letters.
struct TextMesh {
  std::shared_ptr<Texture> page;
  Mesh mesh;
};

// One text, broken into lines and ready to draw. Each step is done again only when what it depends on has
// changed, and none needs a window. Places count from the lower left corner of the frame.
class TextLayout {
 public:
  void Set(std::string_view text, const TextStyle& style);
  // The text without its tags.
  const std::string& Plain() const { return _text.plain; }

  // The width of the longest line when none is broken.
  float PreferredWidth() const { return _preferred_width; }
  // The height when lines are broken at `width`.
  float PreferredHeight(float width) const;

  void Place(const TextFrame& frame);
  // Of the text as placed. The size may exceed the frame.
  Vec2 Size() const { return _size; }
  size_t LineCount() const { return _lines.size(); }
  float FontSize() const { return _style.size * _scale; }
  // How many letters there are to show, blanks included.
  size_t LetterCount() const { return _letters.size(); }

  // The left end of the cursor's foot before the letter at a byte of the plain text, and the byte nearest to
  // a point.
  Vec2 CursorAt(size_t byte) const;
  size_t ByteAt(Vec2 point) const;
  float CursorHeight() const;

  // Only the first `visible` letters are built; the others keep their room. `pixels_per_unit` is how finely
  // the letters are drawn: the size on the screen of one unit.
  const std::vector<TextMesh>& Build(const TextPaint& paint, float pixels_per_unit = 1,
                                     size_t visible = std::numeric_limits<size_t>::max());

 private:
  struct Letter {
    const FontFace* face;
    uint32_t glyph;
    uint32_t byte;
    uint32_t span;
    float size;     // of the font, in units
    float advance;  // in units
    Vec2 offset;
    bool blank;
    bool ends_line;  // a line break of the text itself
    bool may_begin;  // whether a line may be broken before it
  };
  struct Line {
    size_t begin, end;  // letters
    float width;        // without blanks at the end
    float height;
    float rise;  // from the foot of its letters to the middle of the line
    Vec2 foot;   // where its first letter stands
  };
  void Shape();
  void ShapeRun(size_t begin, size_t end, uint32_t span, const FontFace& face);
  void MarkBreaks();
  std::vector<Line> Break(float width, float scale) const;
  Line MeasureLine(size_t begin, size_t end, float scale) const;
  float Height(const std::vector<Line>& lines) const;
  float Widest(const std::vector<Line>& lines) const;
  const Line& LineOf(size_t letter) const;
  void AddLayer(const TextPaint& paint, float pixels_per_unit, size_t visible, Vec2 shift, float outline,
                const Color* color);

  std::string _source;
  TextStyle _style;
  bool _is_set = false;
  MarkedText _text;
  std::vector<Letter> _letters;
  float _preferred_width = 0;

  TextFrame _frame;
  bool _is_placed = false;
  float _scale = 1;  // of the size, by best fit
  std::vector<Line> _lines;
  Vec2 _size;

  struct Built {
    TextPaint paint;
    float pixels_per_unit = 0;
    size_t visible = 0;
    uint32_t generation = 0;
    friend bool operator==(const Built&, const Built&) = default;
  } _built;
  std::vector<TextMesh> _meshes;
};

}  // namespace engine
