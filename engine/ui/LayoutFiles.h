#pragma once
#include "engine/core/SceneObject.h"

namespace engine {

struct XmlFile;

// Layouts are trees of objects written down as XML: docs/layouts.md tells how. Mistakes are logged with file
// and line; a broken part shows as a red box, and the rest goes on. A service: engine.Get<LayoutFiles>().
class LayoutFiles {
 public:
  explicit LayoutFiles(std::string folder = "content") : _folder(std::move(folder)) {}

  // NAME.xml in any folder below `content`, or a widget of the theme. None, and a log line, if there is no such file.
  const SceneObject* Find(std::string_view name);
  // A living copy; none if there is no such file.
  SceneObject* Make(std::string_view name, SceneObject* parent = nullptr);
  bool Has(std::string_view name);

  // What {name} stands for in a layout.
  using Variables = std::map<std::string, std::string, std::less<>>;
  // From a text; `file` is what mistakes are reported for.
  Template Read(std::string_view xml, const std::string& file, const Variables& variables = {});

  // Has the last word on every layout that is read from now on.
  std::function<void(SceneObject& root)> finish = [](SceneObject&) {};

 private:
  Template Build(std::shared_ptr<const XmlFile> file, const std::string& name, const Variables& variables = {}) const;
  const std::string* PathOf(std::string_view name);
  std::string _folder;
  std::map<std::string, std::string, std::less<>> _paths;
  std::map<std::string, Template, std::less<>> _templates;
};

// A field that names another layout, for rows, cells and pop-ups that are made at run time.
struct LayoutRef {
  std::string name;
  // None if the field is empty.
  SceneObject* Make(SceneObject* parent) const;
};

template <>
struct FieldTraits<LayoutRef> {
  static bool Parse(LayoutRef& field, std::string_view text, const FieldSource& source);
};

}  // namespace engine
