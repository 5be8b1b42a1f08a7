/*
 * Matches the collected sprites to the rows of the texture table by file name, so that GetSprite
 * can answer by id, and lets AddressableImage show its sprite.
 */
#include "app/spare/IconsContainer.h"

#include "core/EditorDebug.h"
#include "engine/core/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/value/Unicode.h"
#include "tables/Resource.h"

using namespace engine;

REGISTER_COMPONENT(IconsContainer);
REGISTER_COMPONENT(AddressableImage);

// "ui/icons/sword" becomes "SWORD". Without a slash, rfind gives npos, and npos + 1 is 0, so the
// whole path is used.
static std::string NameOf(std::string_view path) { return UpperCase(path.substr(path.rfind('/') + 1)); }

Task<> IconsContainer::CoSort() {
  progress = 0;
  std::map<std::string, SpritePointer> by_name;
  // Empties items on the way. Of several sprites with the same name, the first is kept.
  for (SpritePointer& sprite : std::exchange(items, {}))
    if (sprite) by_name.try_emplace(NameOf(sprite->name), sprite);
  if (onComplete) onComplete(0.75f, "그림 정리중...");  // sorting the pictures; no text is read yet
  progress = 0.75f;
  co_await NextFrame();

  for (const auto* row : Table_Resource_Texture::_list) {
    const auto sprite = by_name.find(NameOf(row->_path));
    // A row without a sprite still gets an entry, so GetSprite returns null for it without logging
    // an error.
    dicItems[row->_key] = sprite == by_name.end() ? nullptr : sprite->second;
  }
  if (onComplete) onComplete(1, "완료.");  // done
  co_await NextFrame();
  co_await NextFrame();
  progress = 1;
}

SpritePointer IconsContainer::GetSprite(texture id) const {
  if (const auto found = dicItems.find(id); found != dicItems.end()) return found->second;
  EditorDebug::LogError(EnumName(id) + " not found");
  return nullptr;
}

Task<> AddressableImage::CoShow() {
  Image* image = GetComponent<Image>();
  if (!image) co_return EditorDebug::LogError("AddressableImage without an Image: " + object().name);
  image->SetSprite(_sprite);
  image->SetEnabled(true);
  co_await Seconds(3);
  _sprite = nullptr;
}
