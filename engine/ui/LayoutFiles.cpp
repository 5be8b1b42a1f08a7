/*
 * Finds layouts by name, builds each into a template once and hands out copies of it. A file goes
 * before a theme widget of the same name. Both end in Build, as do texts given to Read, whose
 * result is not kept here. Without a file Build still returns a template, with a text that points
 * to the log.
 */
#include "engine/ui/LayoutFiles.h"

#include "engine/core/Engine.h"
#include "engine/core/Log.h"
#include "engine/storage/Files.h"
#include "engine/ui/LayoutReader.h"
#include "engine/ui/Text.h"

namespace engine {

const std::string* LayoutFiles::PathOf(std::string_view name) {
  if (_paths.empty()) {
    _paths = FilesByName(_folder, {".xml"});
    const std::string theme = Engine::Current().Get<Theme>().Folder();
    // The theme's own files do not count as layouts; its widgets are found through its
    // definitions.
    std::erase_if(_paths, [&](const auto& file) {
      return file.second == theme + "/theme.xml" || file.second.starts_with(theme + "/widgets/");
    });
  }
  const auto path = _paths.find(name);
  return path == _paths.end() ? nullptr : &path->second;
}

bool LayoutFiles::Has(std::string_view name) {
  return PathOf(name) || Engine::Current().Get<Theme>().definitions().widgets.contains(name);
}

const SceneObject* LayoutFiles::Find(std::string_view name) {
  // Pointers to a root stay valid while more layouts are read, since a std::map does not move its
  // entries.
  if (const auto known = _templates.find(name); known != _templates.end()) return &known->second.root();
  const std::string key(name);
  if (const std::string* path = PathOf(name)) {
    return &_templates.emplace(key, Build(XmlFile::Load(*path), key)).first->second.root();
  }
  if (Has(name)) {  // a widget of the theme
    return &_templates.emplace(key, Read("<" + key + "/>", key)).first->second.root();
  }
  LogError("layout", "there is no layout \"" + key + "\"");
  return nullptr;
}

SceneObject* LayoutFiles::Make(std::string_view name, SceneObject* parent) {
  const SceneObject* original = Find(name);
  return original ? &Instantiate(*original, parent) : nullptr;
}

Template LayoutFiles::Read(std::string_view xml, const std::string& file, const Variables& variables) {
  return Build(XmlFile::Parse(file, std::string(xml)), file, variables);
}

Template LayoutFiles::Build(std::shared_ptr<const XmlFile> file, const std::string& name,
                            const Variables& variables) const {
  Template made(name);
  if (file) {
    LayoutReader reader(Engine::Current().Get<Theme>());
    reader.Read({file, file->document.document_element()}, made.root(), variables);
  } else {
    RectTransform::Need(made.root()).SetSize({400, 80});
    made.root().AddComponent<Text>().SetText(name + " is broken: see the log");
  }
  // Runs once for each template, broken ones included, so all copies carry its changes.
  finish(made.root());
  return made;
}

// ---- LayoutRef ----

SceneObject* LayoutRef::Make(SceneObject* parent) const {
  return name.empty() ? nullptr : Engine::Current().Get<LayoutFiles>().Make(name, parent);
}

bool FieldTraits<LayoutRef>::Parse(LayoutRef& field, std::string_view text, const FieldSource&) {
  // For blanks alone `begin` is the size and the count below wraps round, which substr cuts to
  // nothing.
  const size_t begin = std::min(text.find_first_not_of(" \n"), text.size());
  field.name = text.substr(begin, text.find_last_not_of(" \n") + 1 - begin);
  // An empty name passes; an unknown one is refused here, before anything is made from it.
  return field.name.empty() || Engine::Current().Get<LayoutFiles>().Has(field.name);
}

}  // namespace engine
