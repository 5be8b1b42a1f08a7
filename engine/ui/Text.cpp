/*
 * Holds a string with its style and passes both to one cached TextLayout whenever a size, a
 * placing or meshes are asked for. The setters mark the rectangle for layout only on a real
 * change. Draw places the text first, then builds its meshes as fine as the screen needs.
 */
#include "engine/ui/Text.h"

namespace engine {

REGISTER_COMPONENT(Text);

void Text::ListFields(FieldList& fields) {
  Graphic::ListFields(fields);
  fields.Add("text", _text);
  fields.Add("font", _style.font);
  fields.Add("font_size", _style.size);
  fields.Add("bold", _style.bold);
  fields.Add("markup", _style.markup);
  fields.Add("line_spacing", _style.line_spacing);
  fields.Add("align", align);
  fields.Add("wrap", wrap);
  fields.Add("smallest", smallest);
  fields.Add("outline", outline);
  fields.Add("outline_color", outline_color);
  fields.Add("shadow", shadow);
  fields.Add("shadow_color", shadow_color);
}

void Text::SetText(std::string text) {
  if (text == _text) return;
  _text = std::move(text);
  rect().MarkLayout();
}

void Text::SetStyle(TextStyle style) {
  if (style == _style) return;
  _style = std::move(style);
  rect().MarkLayout();
}

// Hands over text and style on each call, so the setters need not touch the cached layout; it is
// mutable because the const measuring methods come through here.
TextLayout& Text::Laid() const {
  _layout.Set(_text, _style);
  return _layout;
}

const TextLayout& Text::Placed() const {
  Laid().Place({rect().Size(), align, wrap, smallest});
  return _layout;
}

void Text::Draw(const Brush& brush) {
  const Affine& place = brush.to_screen;
  const float scale = Vec2{place.a, place.b}.Length();
  if (_text.empty() || scale <= 0) return;
  // Drawn as finely as the screen shows it. While it grows or shrinks it is stretched from a few sizes, so
  // that not every step needs letters of its own.
  const float growth = scale / brush.pixels_per_unit;
  const bool is_steady = std::abs(growth - 1) < 0.01f;
  // Rounds up to the next half power of two: a growth of 1.2 gives about 1.41, so letters are
  // never built coarser than they show.
  const float finer = is_steady ? 1 : std::exp2(std::ceil(std::log2(growth) * 2) / 2);

  Placed();
  Brush own = brush;
  // Moves the origin from the pivot to the lower left corner, from which the layout counts.
  const Vec2 corner = place.Apply(rect().LocalRect().Min());
  own.to_screen.tx = corner.x;
  own.to_screen.ty = corner.y;
  if (is_steady && place.b == 0) {  // whole pixels keep it sharp
    own.to_screen.tx = std::round(corner.x);
    own.to_screen.ty = std::round(corner.y);
  }
  const TextPaint paint{color, outline, outline_color, shadow, shadow_color};
  // A negative count would become a huge one in the cast.
  const auto visible = static_cast<size_t>(std::max(visible_letters, 0));
  for (const TextMesh& part : _layout.Build(paint, brush.pixels_per_unit * finer, visible)) {
    own.Draw(part.mesh, part.page.get(), UsedEffects());
  }
}

}  // namespace engine
