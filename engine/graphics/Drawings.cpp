#include "engine/graphics/Drawings.h"

#include "engine/core/Engine.h"
#include "engine/core/Log.h"
#include "engine/graphics/TexturePacker.h"
#include "engine/storage/Files.h"

namespace engine {

// How finely SVGs are at least drawn, in pixels for 100 units of the UI or one of the world: the UI stays sharp on
// screens of twice the reference's width, and the world is never coarser than drawn.
static constexpr float kPixels = 200;

// What an SVG says of itself; nothing changes if it does not.
template <class T>
static void ReadAttribute(std::string_view svg, std::string_view name, T& value) {
  const std::string attribute = " data-" + std::string(name) + "=\"";
  const size_t begin = svg.find(attribute);
  if (begin == svg.npos) return;
  const std::string_view text = svg.substr(begin + attribute.size());
  if (!ParseField(value, text.substr(0, text.find('"'))))
    LogError("drawings", "a drawing's" + attribute + " makes no sense");
}

// The same with one more pixel all round, like the one beside it: so nothing shines through where drawings meet.
static Picture WithRim(const Picture& picture) {
  Picture wide{picture.width + 2, picture.height + 2, {}};
  const auto row_size = static_cast<ptrdiff_t>(picture.width) * 4;
  for (int y = 0; y < wide.height; ++y) {
    const auto row = picture.pixels.begin() + std::clamp(y - 1, 0, picture.height - 1) * row_size;
    wide.pixels.insert(wide.pixels.end(), row, row + 4);
    wide.pixels.insert(wide.pixels.end(), row, row + row_size);
    wide.pixels.insert(wide.pixels.end(), row + row_size - 4, row + row_size);
  }
  return wide;
}

static SpritePointer ReadSprite(std::string name, const std::string& path) {
  const auto bytes = ReadFile(path);
  if (!bytes) return nullptr;
  auto sprite = std::make_shared<Sprite>();
  sprite->name = std::move(name);
  float unit = 100, density = 1;
  Sides borders;
  if (path.ends_with(".svg")) {
    const std::string_view svg(reinterpret_cast<const char*>(bytes->data()), bytes->size());
    ReadAttribute(svg, "border", borders);
    ReadAttribute(svg, "unit", unit);
    ReadAttribute(svg, "pivot", sprite->pivot);
    density = std::max(1.0f, kPixels / std::max(unit, 1.0f));
  }
  Picture picture = DecodePicture(*bytes, path, density);
  if (picture.Empty()) return nullptr;
  sprite->width = picture.width;
  sprite->height = picture.height;
  sprite->pixels_per_unit = unit * density;
  const auto pixels = [density](float length) { return static_cast<int>(std::round(length * density)); };
  sprite->left = pixels(borders.left);
  sprite->right = pixels(borders.right);
  sprite->top = pixels(borders.top);
  sprite->bottom = pixels(borders.bottom);

  picture = WithRim(picture);
  static TexturePacker packer(2048);
  const TexturePacker::Place place = packer.Add(picture);
  sprite->x = place.x + 1;
  sprite->y = place.y + 1;
  sprite->texture = place.page ? place.page : std::make_shared<Texture>(std::move(picture));
  return sprite;
}

SpritePointer Drawings::Find(std::string_view name) {
  if (const auto known = _sprites.find(name); known != _sprites.end()) return known->second;
  if (_paths.empty()) _paths = FilesByName(_folder, {".svg", ".png"});
  const std::string key(name);
  const auto path = _paths.find(name);
  if (path == _paths.end()) {
    LogError("drawings", "no drawing \"" + key + "\"");
    return _sprites[key] = nullptr;
  }
  // Each is read once, however many engines there are.
  static std::map<std::string, SpritePointer> read;
  const auto [place, is_new] = read.try_emplace(path->second);
  if (is_new) place->second = ReadSprite(key, path->second);
  return _sprites[key] = place->second;
}

bool ParseField(SpritePointer& field, std::string_view name) {
  field = name.empty() ? nullptr : Engine::Current().Get<Drawings>().Find(name);
  return name.empty() || field;
}

}  // namespace engine
