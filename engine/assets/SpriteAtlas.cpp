/*
 * Makes sprites from single pictures, and atlases from a JSON index with its page pictures. An
 * atlas first reads all its pages as textures, then checks each entry and adds a sprite that
 * shares its page's texture. A missing list or an unreadable page fails the whole atlas, while a
 * bad entry is logged and left out.
 */
#include "engine/assets/SpriteAtlas.h"

#include "engine/core/Log.h"
#include "engine/value/Json.h"

namespace engine {

void SpriteAtlas::Add(Sprite sprite) {
  // Copied beforehand: an assignment evaluates its right side first, and the move there would
  // empty the name before it served as key. A later sprite of the same name replaces the earlier
  // one.
  std::string key = sprite.name;
  _sprites[std::move(key)] = std::make_shared<Sprite>(std::move(sprite));
}

std::shared_ptr<const Sprite> SpriteAtlas::Find(std::string_view sprite_name) const {
  const auto found = _sprites.find(sprite_name);
  return found == _sprites.end() ? nullptr : found->second;
}

// "icons/coin" gives "coin". Without a slash, rfind gives npos, which + 1 is 0, so the whole id
// stays.
static std::string NameOf(const std::string& id) { return id.substr(id.rfind('/') + 1); }

std::shared_ptr<Sprite> AssetTraits<Sprite>::Decode(const AssetFile& file) {
  Picture picture = DecodePicture(file.bytes, file.path);
  if (picture.Empty()) return nullptr;
  // The size is taken before the next line moves the picture into the texture.
  Sprite sprite{.name = NameOf(file.id), .width = picture.width, .height = picture.height};
  sprite.texture = std::make_shared<Texture>(std::move(picture));
  return std::make_shared<Sprite>(std::move(sprite));
}

// {"pages": ["icons-0.png"], "sprites": [["coin", page, x, y, width, height], ...]}
std::shared_ptr<SpriteAtlas> AssetTraits<SpriteAtlas>::Decode(const AssetFile& file) {
  auto wrong = [&](const std::string& why) {
    LogError("atlas", file.path + ": " + why);
    return nullptr;
  };
  std::string error;
  const auto root = ReadJson(AsText(file.bytes), {}, &error);
  const ValueMap* map = root ? root->Map() : nullptr;
  const ValueList* pages = map ? map->FindList("pages") : nullptr;
  const ValueList* sprites = map ? map->FindList("sprites") : nullptr;
  if (!pages || !sprites) return wrong(error.empty() ? "pages or sprites are missing" : error);

  std::vector<std::shared_ptr<Texture>> textures;
  // Page names are relative to the index file: "atlas/icons.json" looks for its pages in "atlas/".
  const std::string folder = file.path.substr(0, file.path.rfind('/') + 1);
  for (const Value& page : *pages) {
    const auto bytes = page.Text() ? file.source.Read(folder + *page.Text()) : std::nullopt;
    Picture picture = bytes ? DecodePicture(*bytes, file.path) : Picture();
    if (picture.Empty()) return wrong("the page " + page.ToText() + " cannot be read");
    textures.push_back(std::make_shared<Texture>(std::move(picture)));
  }

  auto atlas = std::make_shared<SpriteAtlas>();
  atlas->name = NameOf(file.id);
  for (const Value& entry : *sprites) {
    const ValueList* parts = entry.List();
    // Page, x, y, width and height, in the order in which AtlasPacker::Index writes them after the
    // name.
    std::array<int64_t, 5> n{};
    bool good = parts && parts->size() == 6 && (*parts)[0].Text();
    for (size_t i = 0; good && i < n.size(); ++i) {
      const int64_t* number = (*parts)[i + 1].Int();
      // Checked before the numbers are narrowed to int. The limit also keeps the sums below small,
      // at most 32768.
      good = number && *number >= 0 && *number <= 16384;
      if (good) n[i] = *number;
    }
    good = good && n[0] < static_cast<int64_t>(textures.size());
    const auto texture = good ? textures[static_cast<size_t>(n[0])] : nullptr;
    // A sprite may touch the edge: on a page 2048 wide, x 2000 with width 48 passes and width 49
    // does not. An entry that failed earlier has no texture and ends here too.
    if (!texture || n[1] + n[3] > texture->Width() || n[2] + n[4] > texture->Height()) {
      wrong("a sprite lies outside its page");
      continue;
    }
    atlas->Add({.name = *(*parts)[0].Text(),
                .texture = texture,
                .x = static_cast<int>(n[1]),
                .y = static_cast<int>(n[2]),
                .width = static_cast<int>(n[3]),
                .height = static_cast<int>(n[4])});
  }
  return atlas;
}

}  // namespace engine
