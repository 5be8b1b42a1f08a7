/*
 * Keeps slowly drawn pictures as raw pixels in files named by the SVG's SHA-256 and the width, and
 * draws the others each time.
 */
#include "engine/graphics/KeptPictures.h"

#include <chrono>

#include "engine/crypto/Digest.h"
#include "engine/storage/Files.h"

namespace engine {

static constexpr std::chrono::milliseconds kLong{4};

Picture KeptPictures::Get(std::span<const uint8_t> svg, int width, int height, const std::function<Picture()>& draw) {
  const std::string path = ProgramFolder() + "/drawn/" + HexText(Sha256(svg)) + "-" + std::to_string(width);
  const size_t size = static_cast<size_t>(width) * static_cast<size_t>(height) * 4;
  // The height is not in the name; a file of the wrong size counts as none.
  if (auto pixels = ReadFile(path); pixels && pixels->size() == size) return {width, height, std::move(*pixels)};

  const auto start = std::chrono::steady_clock::now();
  Picture picture = draw();
  const bool took_long = std::chrono::steady_clock::now() - start > kLong;
  if (took_long && picture.pixels.size() == size) WriteFile(path, picture.pixels);
  return picture;
}

}  // namespace engine
