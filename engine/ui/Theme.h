#pragma once
#include "engine/core/Fields.h"
#include "engine/graphics/Sprite.h"

namespace engine {

using SpritePointer = std::shared_ptr<const Sprite>;

// What all layouts share by name: sprites, colours, spacing, text styles and fonts, and widgets made of
// others. `theme.xml` and the folder `sprites` beside it define them. A service: engine.Get<Theme>().
class Theme {
 public:
  // `folder` is that of theme.xml; what is wrong in there is logged and left out.
  explicit Theme(std::string folder = "content/ui");
  ~Theme();

  // The drawing `sprites/NAME.svg` or `.png`, read when first asked for. It may say of itself how wide its
  // borders are, in its own units: data-border="12" or "left, top, right, bottom". None, and a log line, if
  // there is none.
  SpritePointer FindSprite(std::string_view name);
  void AddSprite(std::string name, SpritePointer sprite);

  // A colour, number or text by its name; none if there is none.
  const std::string* Value(std::string_view name) const;
  Color GetColor(std::string_view name) const;

  // The XML behind styles and widgets, for the reader of layouts.
  struct Definitions;
  const Definitions& definitions() const { return *_definitions; }
  const std::string& Folder() const { return _folder; }

 private:
  std::string _folder;
  std::unique_ptr<Definitions> _definitions;
  std::map<std::string, SpritePointer, std::less<>> _sprites;
};

template <>
struct FieldTraits<SpritePointer> {
  static bool Parse(SpritePointer& field, std::string_view text, const FieldSource& source);
};

}  // namespace engine
