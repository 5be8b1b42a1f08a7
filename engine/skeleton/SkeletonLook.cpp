/*
 * Turns a look's name into skeleton data, a skin and a size. Resolve picks the asset and fills in
 * skin and size, the asset is loaded, and Finish makes sure that there is data and that its skin
 * exists. Find and Load take this same path, but Load waits for the asset as a coroutine. Decoding
 * reads the pictures from the folder of the skeleton's file.
 */
#include "engine/skeleton/SkeletonLook.h"

#include "engine/assets/Rehearsal.h"
#include "engine/core/Log.h"
#include "engine/graphics/Texture.h"

namespace engine {

std::shared_ptr<SkeletonData> AssetTraits<SkeletonData>::Decode(const AssetFile& file) {
  // Without a slash, npos + 1 wraps round to 0 and the folder is empty.
  const std::string folder = file.path.substr(0, file.path.rfind('/') + 1);
  const auto sheet = [&](const std::string& name) -> std::shared_ptr<Texture> {
    const auto bytes = file.source.Read(folder + name);
    Picture picture = bytes ? DecodePicture(*bytes, folder + name) : Picture();
    return picture.Empty() ? nullptr : std::make_shared<Texture>(std::move(picture));
  };
  return ReadSkeleton(AsText(file.bytes), file.path, sheet);
}

namespace {

constexpr std::string_view kFolder = "skeletons/";

// Takes what stands behind the last slash off the text; nothing when there is no slash.
std::string TakeLast(std::string& text) {
  const size_t slash = text.rfind('/');
  if (slash == text.npos) return {};
  std::string last = text.substr(slash + 1);
  text.resize(slash);
  return last;
}

size_t SameLetters(std::string_view a, std::string_view b) {
  const auto same = [](char x, char y) { return std::tolower(x) == std::tolower(y); };
  return static_cast<size_t>(std::mismatch(a.begin(), a.end(), b.begin(), b.end(), same).first - a.begin());
}

// The id of the skeleton whose name begins most like this one and is of its family, which is the word before the
// first "_" or "/".
std::string Nearest(const Assets& assets, std::string_view name) {
  // Starting from the family's length demands a match beyond it: for "cat_big", "cat_small" shares
  // 4 letters and counts, "cat" shares 3 and does not. Among equals the first id stays.
  size_t most = std::min(name.find_first_of("_/"), name.size());
  std::string nearest;
  for (const std::string& id : assets.IdsBelow(kFolder)) {
    const size_t same = SameLetters(name, std::string_view(id).substr(kFolder.size()));
    if (same <= most || id.ends_with(".sheet")) continue;
    most = same;
    nearest = id;
  }
  return nearest;
}

// Fills in all but the data, and answers the id of the asset that has them.
std::string Resolve(const Assets& assets, SkeletonLook& look) {
  std::string name = look.name;
  // "cat/red/1.5" gives size 1.5 and leaves "cat/red". If that is no asset itself, "red" becomes
  // the skin and "cat" is looked for.
  if (const size_t slash = name.rfind('/'); slash != name.npos && ParseField(look.size, name.substr(slash + 1)))
    TakeLast(name);
  const std::string id = std::string(kFolder) + name;
  if (assets.Has(id)) return id;
  std::string without_skin = id;
  look.skin = TakeLast(without_skin);
  return assets.Has(without_skin) ? without_skin : Nearest(assets, name);
}

// Callers get data even when nothing was found. A skin that Resolve only guessed from the name
// falls back to "default" here.
void Finish(SkeletonLook& look, std::shared_ptr<const SkeletonData> data) {
  if (!data) {
    LogError("skeleton", "nothing looks like \"" + look.name + "\"");
    data = ReadSkeleton("{}", look.name, {});
  }
  look.data = std::move(data);
  if (!look.data->skins.contains(look.skin)) look.skin = "default";
}

}  // namespace

SkeletonLook SkeletonLook::Find(std::string name) {
  auto& assets = Engine::Current().Get<Assets>();
  SkeletonLook look{.name = std::move(name)};
  Finish(look, assets.LoadNow<SkeletonData>(Resolve(assets, look)));
  return look;
}

// The name is taken by value, so it does not depend on the caller's string while the coroutine
// waits.
Task<SkeletonLook> SkeletonLook::Load(Unowned, std::string name) {
  auto& assets = Engine::Current().Get<Assets>();
  SkeletonLook look{.name = std::move(name)};
  const auto load = assets.Load<SkeletonData>(Resolve(assets, look));
  Finish(look, co_await load);
  co_return look;
}

bool FieldTraits<SkeletonLook>::Parse(SkeletonLook& field, std::string_view text, const FieldSource&) {
  // During a rehearsal the name is only noted; nothing is loaded and the field keeps its value.
  if (Rehearsal* rehearsal = Rehearsal::Current(); rehearsal && !text.empty())
    rehearsal->looks.emplace_back(text);
  else
    field = text.empty() ? SkeletonLook() : SkeletonLook::Find(std::string(text));
  return true;
}

}  // namespace engine
