#pragma once
#include "engine/core/Geometry.h"

namespace engine {

// What all layouts share by name: colours, spacing, text styles and fonts, and widgets made of others.
// `theme.xml` and the folder `widgets` beside it define them. A service: engine.Get<Theme>().
class Theme {
 public:
  // `folder` is that of theme.xml; what is wrong in there is logged and left out.
  explicit Theme(std::string folder = "content/ui");
  ~Theme();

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
};

}  // namespace engine
