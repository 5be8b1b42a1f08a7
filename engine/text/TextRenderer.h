#pragma once
#include "engine/graphics/Renderer.h"
#include "engine/text/TextLayout.h"

namespace engine {

// A text in the world: names, numbers and signs that stand among the figures.
class TextRenderer final : public Renderer {
 public:
  std::string text;
  std::string font;         // a name as in Font::Named
  float font_size = 0.12f;  // in units of the object, as all lengths here
  bool bold = false;
  bool markup = true;                           // whether tags are read or shown
  TextAnchor align = TextAnchor::MiddleCenter;  // which point of the text lies at the object's place
  float width = 0;                              // at which lines are broken; 0: they are not
  float outline = 0;
  Color outline_color = TextPaint().outline_color;

  Rect Bounds() const override;
  void Draw(DrawList& list) override;
  void ListFields(FieldList& fields) override;

 private:
  const std::vector<TextMesh>& Build() const;
  mutable TextLayout _layout;
};

}  // namespace engine
