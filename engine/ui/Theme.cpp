/*
 * Loads the theme in its constructor: theme.xml first, then the XML files of the widgets folder.
 * Take sorts each element into the tables of values, styles and widgets, or passes it on to the
 * fonts and tones, which are defined outside this object. A later value, style or widget replaces
 * an earlier one of the same name. Afterwards the lookups only read the tables.
 */
#include "engine/ui/Theme.h"

#include <filesystem>

#include "engine/text/Font.h"
#include "engine/text/Markup.h"
#include "engine/text/Tones.h"
#include "engine/ui/LayoutReader.h"

namespace engine {

namespace files = std::filesystem;

static std::vector<std::string> SplitNames(std::string_view list) {
  std::vector<std::string> names;
  while (!list.empty()) {
    std::string_view name = list.substr(0, list.find(','));
    // The extra one skips the comma; the last name has none, so the step is limited to what is
    // left.
    list.remove_prefix(std::min(name.size() + 1, list.size()));
    // Only leading spaces go. A name of nothing but spaces becomes empty, as find_first_not_of
    // then gives npos.
    name.remove_prefix(std::min(name.find_first_not_of(' '), name.size()));
    names.emplace_back(name);
  }
  return names;
}

// gold="#FFAA00, #FFCC00": texts that ask for one of these are shown in the theme's gold.
static void TakeTones(const XmlElement& element, const Theme::Definitions& definitions) {
  for (const pugi::xml_attribute tone : element.node.attributes()) {
    const auto value = definitions.values.find(tone.name());
    // Looks only at values read so far, so <values> has to come before the <tones> that use it.
    const auto shown = value == definitions.values.end() ? std::nullopt : ParseColor(value->second);
    for (const std::string& name : SplitNames(tone.value())) {
      const auto asked = ParseColor(name);
      if (shown && asked) {
        tones::Define(*asked, *shown);
      } else {
        // Reported for each name, while the others in the list are still defined.
        element.Report("no such colour: " + std::string(tone.name()) + "=\"" + name + "\"");
      }
    }
  }
}

static void Take(const XmlElement& element, Theme::Definitions& definitions, const std::string& folder) {
  const std::string_view tag = element.node.name();
  const std::string name = element.node.attribute("name").value();
  if (tag == "values") {
    for (const pugi::xml_attribute value : element.node.attributes()) definitions.values[value.name()] = value.value();
  } else if (tag == "tones") {
    TakeTones(element, definitions);
  } else if (tag == "font") {
    Font::Define(name, SplitNames(element.node.attribute("regular").value()),
                 SplitNames(element.node.attribute("bold").value()), folder + "/fonts");
  } else if (tag == "style" && !name.empty()) {
    XmlElement style = element;
    definitions.styles[name] = style;
  } else if (tag == "widget" && !name.empty()) {
    definitions.widgets[name] = element;
  } else {
    element.Report("a theme has <values>, <tones>, <font name>, <style name> and <widget name>");
  }
}

Theme::Theme(std::string folder) : _folder(std::move(folder)), _definitions(std::make_unique<Definitions>()) {
  std::vector<std::string> paths{_folder + "/theme.xml"};
  std::error_code failure;
  // Given an error code, a missing folder yields an empty range instead of an exception.
  for (const auto& file : files::directory_iterator(_folder + "/widgets", failure)) {
    if (file.path().extension() == ".xml") paths.push_back(file.path());
  }
  // Directory order is unspecified; sorting settles which file replaces another's entries. The
  // first path stays in front, so widget files can build on the values of theme.xml.
  std::sort(paths.begin() + 1, paths.end());
  for (const std::string& path : paths) {
    const auto file = XmlFile::Load(path);
    if (!file) continue;
    for (const XmlElement& element : XmlElement{file, file->document.document_element()}.Children()) {
      Take(element, *_definitions, _folder);
    }
  }
}

// Defined here because the header only declares Definitions, and unique_ptr needs the complete
// type to delete it.
Theme::~Theme() = default;

// The pointer leads into the theme's own table, so it must not outlive the theme.
const std::string* Theme::Value(std::string_view name) const {
  const auto value = _definitions->values.find(name);
  return value == _definitions->values.end() ? nullptr : &value->second;
}

Color Theme::GetColor(std::string_view name) const {
  const std::string* value = Value(name);
  // An unknown name and a value that is no colour both give the default colour.
  return value ? ParseColor(*value).value_or(Color()) : Color();
}

}  // namespace engine
