#pragma once

namespace engine {

// Pixels in main memory: rows from the top, four bytes each (red, green, blue, opacity, not premultiplied).
struct Picture {
  int width = 0, height = 0;
  std::vector<uint8_t> pixels;

  bool Empty() const { return pixels.empty(); }
};

// Reads PNG, JPEG or SVG. Anything else, damaged data, or a side longer than `longest_side`: an empty picture
// and a log line that begins with `name`. An SVG is drawn `scale` times its own size.
Picture DecodePicture(std::span<const uint8_t> bytes, std::string_view name, float scale = 1, int longest_side = 4096);
// The same for what others have made: no SVG, as its reader trusts what it reads.
Picture DecodeForeignPicture(std::span<const uint8_t> bytes, std::string_view name);
std::vector<uint8_t> EncodePng(const Picture& picture);

}  // namespace engine
