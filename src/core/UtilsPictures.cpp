/*
 * Keeps textures as PNG files in the persistent folder. The file name is the MD5 text of the
 * address, so loading needs exactly the address used for saving, and saving again writes to the
 * same path. Failures only leave a warning or a null result.
 */
#include "core/UtilsPictures.h"

#include "core/EditorDebug.h"
#include "core/UtilsCipher.h"
#include "engine/core/Engine.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"
#include "engine/storage/Files.h"

using engine::Texture;

namespace Utils {

static std::string PathOf(std::string_view uri) { return engine::PersistentFolder() + "/" + MD5HashFunc(uri); }

std::shared_ptr<Texture> DuplicateTexture(const Texture& source) {
  engine::Painter* painter = engine::Engine::Current().Get<engine::Screen>().painter();
  // Without a painter nothing can be read back, so the copy takes the pixels that still wait in
  // the source.
  return std::make_shared<Texture>(painter ? painter->Read(&source) : source.WaitingPixels());
}

void SaveTexture(std::string_view uri, const Texture& dataAsTexture2D) {
  // Goes through a copy because that one has just been given its pixels, while the source may no
  // longer hold any.
  const std::vector<uint8_t> png = engine::EncodePng(DuplicateTexture(dataAsTexture2D)->WaitingPixels());
  if (png.empty() || !engine::WriteFile(PathOf(uri), png))
    EditorDebug::LogWarning("SaveTexture failed (path = " + PathOf(uri) + ")");
}

std::shared_ptr<Texture> LoadTexture(std::string_view uri) {
  const std::string path = PathOf(uri);
  EditorDebug::Log("Texture Saved Path = " + path);
  const auto file = engine::ReadFile(path);
  if (!file) {
    EditorDebug::LogWarning("Can not find Texture file (url = " + path + ")");
    return nullptr;
  }
  engine::Picture picture = engine::DecodePicture(*file, path);
  return picture.Empty() ? nullptr : std::make_shared<Texture>(std::move(picture));
}

}  // namespace Utils
