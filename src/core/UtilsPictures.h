#pragma once

namespace engine {
class Texture;
}

// Downloaded pictures, kept on the device under their addresses. Nothing of them is ever deleted.
namespace Utils {

// With pixels of its own, also when the source was drawn on the graphics card.
std::shared_ptr<engine::Texture> DuplicateTexture(const engine::Texture& source);

void SaveTexture(std::string_view uri, const engine::Texture& dataAsTexture2D);
// None when it was never saved, or the file is damaged: then it has to be downloaded again.
std::shared_ptr<engine::Texture> LoadTexture(std::string_view uri);

}  // namespace Utils
