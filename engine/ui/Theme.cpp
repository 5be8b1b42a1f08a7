#include "engine/ui/Theme.h"

#include <filesystem>
#include <fstream>

#include "engine/core/Engine.h"
#include "engine/core/Log.h"
#include "engine/graphics/TexturePacker.h"
#include "engine/text/Font.h"
#include "engine/text/Markup.h"
#include "engine/ui/LayoutReader.h"
#include "engine/ui/RectTransform.h"

namespace engine {

namespace files = std::filesystem;

// How finely drawings are made, in pixels for a unit: they stay sharp on screens of twice the reference's
// width.
static constexpr int kDensity = 2;

static std::vector<std::string> SplitNames(std::string_view list) {
  std::vector<std::string> names;
  while (!list.empty()) {
    std::string_view name = list.substr(0, list.find(','));
    list.remove_prefix(std::min(name.size() + 1, list.size()));
    name.remove_prefix(std::min(name.find_first_not_of(' '), name.size()));
    names.emplace_back(name);
  }
  return names;
}

static void Take(const XmlElement& element, Theme::Definitions& definitions, const std::string& folder) {
  const std::string_view tag = element.node.name();
  const std::string name = element.node.attribute("name").value();
  if (tag == "values") {
    for (const pugi::xml_attribute value : element.node.attributes())
      definitions.values[value.name()] = value.value();
  } else if (tag == "font") {
    Font::Define(name, SplitNames(element.node.attribute("regular").value()),
                 SplitNames(element.node.attribute("bold").value()), folder + "/fonts");
  } else if (tag == "style" && !name.empty()) {
    XmlElement style = element;
    definitions.styles[name] = style;
  } else if (tag == "widget" && !name.empty()) {
    definitions.widgets[name] = element;
  } else {
    element.Report("a theme has <values>, <font name>, <style name> and <widget name>");
  }
}

Theme::Theme(std::string folder) : _folder(std::move(folder)), _definitions(std::make_unique<Definitions>()) {
  std::vector<std::string> paths{_folder + "/theme.xml"};
  std::error_code failure;
  for (const auto& file : files::directory_iterator(_folder + "/widgets", failure)) {
    if (file.path().extension() == ".xml") paths.push_back(file.path());
  }
  std::sort(paths.begin() + 1, paths.end());
  for (const std::string& path : paths) {
    const auto file = XmlFile::Load(path);
    if (!file) continue;
    for (const XmlElement& element : XmlElement{file, file->document.document_element()}.Children()) {
      Take(element, *_definitions, _folder);
    }
  }
}

Theme::~Theme() = default;

const std::string* Theme::Value(std::string_view name) const {
  const auto value = _definitions->values.find(name);
  return value == _definitions->values.end() ? nullptr : &value->second;
}

Color Theme::GetColor(std::string_view name) const {
  const std::string* value = Value(name);
  return value ? ParseColor(*value).value_or(Color()) : Color();
}

// ---- Sprites ----

// The borders that an SVG says it has, in its own units.
static Sides BordersOf(std::string_view svg) {
  static constexpr std::string_view attribute = "data-border=\"";
  const size_t begin = svg.find(attribute);
  Sides borders;
  if (begin != svg.npos) {
    const std::string_view value = svg.substr(begin + attribute.size());
    ParseField(borders, value.substr(0, value.find('"')));
  }
  return borders;
}

static SpritePointer ReadSprite(const std::string& name, const files::path& path) {
  std::ifstream file(path, std::ios::binary);
  const std::vector<char> bytes{std::istreambuf_iterator<char>(file), {}};
  const bool is_svg = path.extension() == ".svg";
  const int density = is_svg ? kDensity : 1;
  const std::span data(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size());
  Picture picture = DecodePicture(data, path.string(), static_cast<float>(density));
  if (picture.Empty()) return nullptr;

  static TexturePacker packer(2048);
  auto sprite = std::make_shared<Sprite>();
  sprite->name = name;
  sprite->width = picture.width;
  sprite->height = picture.height;
  sprite->pixels_per_unit = 100.0f * static_cast<float>(density);
  const TexturePacker::Place place = packer.Add(picture);
  sprite->x = place.x;
  sprite->y = place.y;
  sprite->texture = place.page ? place.page : std::make_shared<Texture>(std::move(picture));
  const Sides borders = is_svg ? BordersOf({bytes.data(), bytes.size()}) : Sides();
  sprite->left = static_cast<int>(borders.left) * density;
  sprite->right = static_cast<int>(borders.right) * density;
  sprite->top = static_cast<int>(borders.top) * density;
  sprite->bottom = static_cast<int>(borders.bottom) * density;
  return sprite;
}

SpritePointer Theme::FindSprite(std::string_view name) {
  if (const auto known = _sprites.find(name); known != _sprites.end()) return known->second;
  // Each drawing is read once, however many engines there are.
  static std::map<std::string, SpritePointer> read;
  const std::string key(name);
  SpritePointer& sprite = _sprites[key];
  for (const char* ending : {".svg", ".png"}) {
    const files::path path = files::path(_folder) / "sprites" / (key + ending);
    std::error_code failure;
    if (!files::is_regular_file(path, failure)) continue;
    const auto [place, is_new] = read.try_emplace(path.string());
    if (is_new) place->second = ReadSprite(key, path);
    return sprite = place->second;
  }
  LogError("theme", "no drawing \"" + key + "\"");
  return nullptr;
}

void Theme::AddSprite(std::string name, SpritePointer sprite) {
  _sprites[std::move(name)] = std::move(sprite);
}

bool FieldTraits<SpritePointer>::Parse(SpritePointer& field, std::string_view text, const FieldSource&) {
  field = text.empty() ? nullptr : Engine::Current().Get<Theme>().FindSprite(text);
  return text.empty() || field;
}

}  // namespace engine
