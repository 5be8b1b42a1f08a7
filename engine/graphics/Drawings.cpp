#include "engine/graphics/Drawings.h"

#include "engine/assets/Assets.h"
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

// A sprite that is not on its texture yet.
struct Drawing {
  Sprite sprite;
  Picture picture;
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

static SpritePointer Pack(const std::shared_ptr<Drawing>& drawing) {
  if (!drawing) return nullptr;
  static TexturePacker packer(2048);
  const TexturePacker::Place place = packer.Add(drawing->picture);
  auto sprite = std::make_shared<Sprite>(std::move(drawing->sprite));
  sprite->x = place.x + 1;
  sprite->y = place.y + 1;
  sprite->texture = place.page ? place.page : std::make_shared<Texture>(std::move(drawing->picture));
  return sprite;
}

// By their paths without the ending. Each is read once, however many engines there are.
static std::map<std::string, SpritePointer> g_read;

static SpritePointer ReadNow(const std::string& path) {
  for (const char* ending : {".svg", ".png"}) {
    const auto bytes = ReadFile(path + ending);
    if (bytes) return Pack(AssetTraits<Drawing>::Decode({path, path + ending, *bytes, FolderSource("")}));
  }
  return nullptr;
}

SpritePointer Drawings::Find(std::string_view name) {
  if (const auto known = _sprites.find(name); known != _sprites.end()) return known->second;
  if (_paths.empty()) _paths = FilesByName(_folder, {".svg", ".png"});
  std::string path = _folder + "/" + std::string(name);
  if (const auto file = _paths.find(name); file != _paths.end()) path = file->second.substr(0, file->second.rfind('.'));
  const auto [read, is_new] = g_read.try_emplace(path);
  if (is_new) read->second = ReadNow(path);
  if (!read->second) LogError("drawings", "no drawing \"" + std::string(name) + "\"");
  return _sprites[std::string(name)] = read->second;
}

Task<> Drawings::Load(std::string folder) {
  auto& assets = Engine::Current().Get<Assets>();
  std::map<std::string, AssetLoad<Drawing>> loads;
  for (const std::string& id : assets.IdsBelow(folder + "/")) {
    const std::string path = _folder + "/" + id;
    if (!g_read.contains(path)) loads[path] = assets.Load<Drawing>(id);
  }
  for (const auto& [path, load] : loads) {
    const auto drawing = co_await load;
    const auto [read, is_new] = g_read.try_emplace(path);
    if (is_new) read->second = Pack(drawing);
  }
}

static SpritePointer Placeholder() {
  const std::shared_ptr<Texture> texture = PlaceholderTexture();
  return std::make_shared<Sprite>(
      Sprite{.name = "placeholder", .texture = texture, .width = texture->Width(), .height = texture->Height()});
}

bool ParseField(SpritePointer& field, std::string_view name) {
  field = name.empty() ? nullptr : Engine::Current().Get<Drawings>().Find(name);
  const bool is_wrong = !name.empty() && !field;
  if (is_wrong) field = Placeholder();
  return !is_wrong;
}

}  // namespace engine
