#include "engine/graphics/Drawings.h"

#include "engine/assets/Assets.h"
#include "engine/assets/Rehearsal.h"
#include "engine/core/Log.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/SolidPart.h"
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
  wide.pixels.reserve(static_cast<size_t>(wide.width) * static_cast<size_t>(wide.height) * 4);
  for (int y = 0; y < wide.height; ++y) {
    const auto row = picture.pixels.begin() + std::clamp(y - 1, 0, picture.height - 1) * row_size;
    wide.pixels.insert(wide.pixels.end(), row, row + 4);
    wide.pixels.insert(wide.pixels.end(), row, row + row_size);
    wide.pixels.insert(wide.pixels.end(), row + row_size - 4, row + row_size);
  }
  return wide;
}

// A sprite on its way to a texture, which takes the picture.
struct Drawing {
  Sprite sprite;
  Picture picture;
  SpritePointer made;  // for all who wait for the same file
};

template <>
struct AssetTraits<Drawing> {
  static std::shared_ptr<Drawing> Decode(const AssetFile& file) {
    auto drawing = std::make_shared<Drawing>();
    Sprite& sprite = drawing->sprite;
    sprite.name = file.id.substr(file.id.rfind('/') + 1);
    float unit = 100, density = 1;
    Sides borders;
    if (file.path.ends_with(".svg")) {
      const std::string_view svg = AsText(file.bytes);
      ReadAttribute(svg, "border", borders);
      ReadAttribute(svg, "unit", unit);
      ReadAttribute(svg, "pivot", sprite.pivot);
      // Icons come by the hundred, and are shown small.
      const bool is_icon = file.path.find("atlases/") != file.path.npos;
      if (!is_icon) density = std::max(1.0f, kPixels / std::max(unit, 1.0f));
    }
    const Picture picture = DecodePicture(file.bytes, file.path, density);
    if (picture.Empty()) return nullptr;
    sprite.width = picture.width;
    sprite.height = picture.height;
    sprite.solid = SolidPart(picture);
    sprite.pixels_per_unit = unit * density;
    const auto pixels = [density](float length) { return static_cast<int>(std::round(length * density)); };
    sprite.left = pixels(borders.left);
    sprite.right = pixels(borders.right);
    sprite.top = pixels(borders.top);
    sprite.bottom = pixels(borders.bottom);
    drawing->picture = WithRim(picture);
    return drawing;
  }
};

// By their paths without the ending. Each is read once, however many engines there are.
static std::map<std::string, std::weak_ptr<const Sprite>> g_read;

// Walls, houses and skies each belong to one place, and would fill the shared pages for good.
static bool IsScenery(const std::string& path, const Picture& picture) {
  return path.find("/world/") != path.npos && picture.width * picture.height > 200'000;
}

// Puts a drawing on a texture, unless somebody else has been quicker.
static SpritePointer Pack(const std::string& path, const std::shared_ptr<Drawing>& drawing) {
  static TexturePacker packer(2048);
  static std::vector<SpritePointer> lasting;
  if (SpritePointer known = g_read[path].lock(); known || !drawing) return known;
  const bool is_scenery = IsScenery(path, drawing->picture);
  const TexturePacker::Place place = is_scenery ? TexturePacker::Place() : packer.Add(std::move(drawing->picture));
  auto sprite = std::make_shared<Sprite>(std::move(drawing->sprite));
  sprite->x = place.x + 1;
  sprite->y = place.y + 1;
  sprite->texture = place.page ? place.page : std::make_shared<Texture>(std::move(drawing->picture));
  if (!is_scenery) lasting.push_back(sprite);
  g_read[path] = drawing->made = sprite;
  return sprite;
}

static SpritePointer ReadNow(const std::string& path) {
  for (const char* ending : {".svg", ".png"}) {
    const auto bytes = ReadFile(path + ending);
    if (!bytes) continue;
    Log(LogLevel::Debug, "timing", "the game waits for " + path);
    return Pack(path, AssetTraits<Drawing>::Decode({path, path + ending, *bytes, FolderSource("")}));
  }
  return nullptr;
}

std::string Drawings::PathOf(std::string_view name) {
  if (_paths.empty()) _paths = FilesByName(_folder, {".svg", ".png"});
  const auto file = _paths.find(name);
  return file == _paths.end() ? _folder + "/" + std::string(name) : file->second.substr(0, file->second.rfind('.'));
}

SpritePointer Drawings::Find(std::string_view name) {
  const std::string path = PathOf(name);
  if (SpritePointer known = g_read[path].lock(); known || _missing.contains(name)) return known;
  SpritePointer sprite = ReadNow(path);
  if (sprite) return sprite;
  LogError("drawings", "no drawing \"" + std::string(name) + "\"");
  _missing.emplace(name);
  return nullptr;
}

Task<> Drawings::Load(std::string folder) { co_await Load(Engine::Current().Get<Assets>().IdsBelow(folder + "/")); }

Task<std::vector<SpritePointer>> Drawings::Load(std::vector<std::string> names) {
  auto& assets = Engine::Current().Get<Assets>();
  std::vector<SpritePointer> sprites;
  std::map<std::string, AssetLoad<Drawing>> loads;
  for (const std::string& name : names) {
    const std::string path = PathOf(name), id = path.substr(_folder.size() + 1);
    if (SpritePointer known = g_read[path].lock())
      sprites.push_back(std::move(known));
    else if (assets.Has(id))
      loads[path] = assets.Load<Drawing>(id);
  }
  for (const auto& [path, load] : loads) {
    const auto drawing = co_await load;
    sprites.push_back(Pack(path, drawing));
  }
  for (const SpritePointer& sprite : sprites)
    if (sprite) Engine::Current().Get<Screen>().Prepare(*sprite->texture);
  co_return sprites;
}

static SpritePointer Placeholder() {
  const std::shared_ptr<Texture> texture = PlaceholderTexture();
  return std::make_shared<Sprite>(
      Sprite{.name = "placeholder", .texture = texture, .width = texture->Width(), .height = texture->Height()});
}

bool ParseField(SpritePointer& field, std::string_view name) {
  if (Rehearsal* rehearsal = Rehearsal::Current()) {
    if (!name.empty()) rehearsal->drawings.emplace_back(name);
    return true;
  }
  field = name.empty() ? nullptr : Engine::Current().Get<Drawings>().Find(name);
  const bool is_wrong = !name.empty() && !field;
  if (is_wrong) field = Placeholder();
  return !is_wrong;
}

}  // namespace engine
