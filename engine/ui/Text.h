#pragma once
#include "engine/text/TextLayout.h"
#include "engine/ui/Widget.h"

namespace engine {

// A text in its rectangle. Unlike pictures it lets the pointer through unless told otherwise.
class Text final : public Graphic {
 public:
  Text() { takes_pointer = false; }

  const std::string& GetText() const { return _text; }
  void SetText(std::string text);
  const TextStyle& Style() const { return _style; }
  void SetStyle(TextStyle style);

  TextAnchor align = TextAnchor::UpperLeft;
  bool wrap = true;
  float smallest = 0;  // best fit: the font may shrink to this size; 0: it does not
  float outline = 0;
  Color outline_color = TextPaint().outline_color;
  Vec2 shadow;
  Color shadow_color = TextPaint().shadow_color;
  // For typewriters: only so many letters show, while all keep their places.
  int32_t visible_letters = std::numeric_limits<int32_t>::max();
  int32_t LetterCount() const { return static_cast<int32_t>(Laid().LetterCount()); }

  // The text as it is broken and placed, counted from the lower left corner of the rectangle.
  const TextLayout& Placed() const;

  void Draw(const Brush& brush) override;
  float PreferredWidth() const override { return Laid().PreferredWidth(); }
  float PreferredHeight(float width) const override { return Laid().PreferredHeight(wrap ? width : 0); }
  void ListFields(FieldList& fields) override;

 private:
  TextLayout& Laid() const;

  std::string _text;
  TextStyle _style;
  mutable TextLayout _layout;
};

}  // namespace engine
