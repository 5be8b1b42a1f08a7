/*
 * Turns the bytes of PNG, JPEG and SVG pictures into RGBA pixels, and such pixels into a PNG. Kind
 * and size are read from the bytes first, so that bad data and sizes over the limit are refused
 * before SDL_image decodes anything. What passes goes through Load, which makes an SDL surface,
 * and Read, which copies it into rows without gaps. Failures end in an empty result and a log
 * line.
 */
#include "engine/graphics/Picture.h"

#include <SDL_image.h>
#include <charconv>

#include "engine/core/Log.h"
#include "engine/graphics/KeptPictures.h"

namespace engine {

namespace {

struct Size {
  double width = 0, height = 0;
};

using Bytes = std::span<const uint8_t>;

// Stops at the end of the data instead of filling up with zeros: two bytes asked for where only
// 0x12 is left give 0x12, not 0x1200. More than four would push the first ones out of the value.
uint32_t BigEndian(Bytes bytes, size_t at, size_t count) {
  uint32_t value = 0;
  for (size_t i = at; i < at + count && i < bytes.size(); ++i) value = value << 8 | bytes[i];
  return value;
}

// The signature (8 bytes) and the header chunk (25) make 33, so the width at 16 and the height at
// 20 can be read once this holds.
bool IsPng(Bytes bytes) { return bytes.size() > 33 && BigEndian(bytes, 0, 4) == 0x89504E47; }
bool IsJpeg(Bytes bytes) { return bytes.size() > 4 && BigEndian(bytes, 0, 3) == 0xFFD8FF; }

// The size stands in the frame header, and whole data has an end mark after it: the library would show the
// missing rest of a cut picture as grey.
Size JpegSize(Bytes bytes) {
  // Begins behind the two bytes of the start mark. The last byte needed of a frame header is at +
  // 8, which the condition keeps inside the data.
  for (size_t at = 2; at + 9 < bytes.size() && bytes[at] == 0xFF;) {
    const uint8_t mark = bytes[at + 1];
    // The three left out lie in the same range but are no frames: Huffman tables, a reserved mark
    // and arithmetic coding settings.
    const bool is_frame = mark >= 0xC0 && mark <= 0xCF && mark != 0xC4 && mark != 0xC8 && mark != 0xCC;
    if (is_frame) {
      constexpr uint8_t kEnd[] = {0xFF, 0xD9};
      // Searched from the frame on, as the end mark of a small preview in an earlier segment would
      // prove nothing.
      if (std::ranges::search(bytes.subspan(at), kEnd).empty()) return {};
      // The header holds the height before the width.
      return {static_cast<double>(BigEndian(bytes, at + 7, 2)), static_cast<double>(BigEndian(bytes, at + 5, 2))};
    }
    // A second 0xFF is only filling. A segment's length counts its own two bytes but not the mark:
    // 16 moves on by 18.
    at += mark == 0xFF ? 1 : 2 + BigEndian(bytes, at + 2, 2);
  }
  return {};
}

// The numbers of an attribute of a tag; a percentage is none.
std::vector<double> Numbers(std::string_view tag, std::string_view attribute) {
  std::vector<double> numbers;
  size_t at = tag.find(attribute);
  if (at == tag.npos) return numbers;
  at += attribute.size();
  while (at < tag.size() && tag[at] != '"' && tag[at] != '\'') {
    double number = 0;
    const auto [end, error] = std::from_chars(&tag[at], tag.data() + tag.size(), number);
    // Blanks, commas and units are stepped over one character at a time: "0 0 24 32" gives four
    // numbers, "24px" gives 24.
    if (error != std::errc()) {
      ++at;
      continue;
    }
    at = static_cast<size_t>(end - tag.data());
    if (at < tag.size() && tag[at] != '%') numbers.push_back(number);
  }
  return numbers;
}

Size SvgSize(Bytes bytes) {
  const std::string_view text(reinterpret_cast<const char*>(bytes.data()), bytes.size());
  const size_t start = text.find("<svg");
  if (start == text.npos) return {};
  const std::string_view tag = text.substr(start, text.find('>', start) - start);
  // The blank in front keeps " width" from matching within "stroke-width". A width of "100%" gives
  // no number, so the view box decides: "0 0 24 32" means 24 by 32.
  const std::vector<double> width = Numbers(tag, " width=\""), height = Numbers(tag, " height=\"");
  if (!width.empty() && !height.empty()) return {width[0], height[0]};
  const std::vector<double> box = Numbers(tag, " viewBox=\"");
  return box.size() == 4 ? Size{box[2], box[3]} : Size{};
}

// Absurd numbers lead the library that draws SVG out of its memory.
bool HasSaneNumbers(Bytes bytes) {
  const char *at = reinterpret_cast<const char*>(bytes.data()), *end = at + bytes.size();
  const auto is_letter = [](char c) { return std::isalnum(static_cast<unsigned char>(c)); };
  while (at < end) {
    double number = 0;
    const auto read = std::from_chars(at, end, number);
    const bool is_number = *at == '-' || *at == '.' || std::isdigit(static_cast<unsigned char>(*at));
    // A number that does not fit a double leaves `number` at 0, so the error has to be asked for
    // as well.
    if (is_number && (read.ec == std::errc::result_out_of_range || std::abs(number) > 1e6)) return false;
    // A colour such as #1e9999 would otherwise read as a huge number. After a lone "-" read.ptr
    // still points at it, and the larger of both pointers keeps the loop moving.
    if (*at++ == '#')
      at = std::find_if_not(at, end, is_letter);  // a colour
    else if (is_number)
      at = std::max(at, read.ptr);
  }
  return true;
}

struct FreeSurface {
  void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using SdlSurface = std::unique_ptr<SDL_Surface, FreeSurface>;

SdlSurface Load(Bytes bytes, Size size, bool is_svg) {
  static std::once_flag once;  // pictures are decoded on workers too
  std::call_once(once, [] { IMG_Init(IMG_INIT_PNG | IMG_INIT_JPG); });
  SDL_RWops* source = SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size()));
  // The 1 lets the library close the source; the SVG call below does not, so that one is closed by
  // hand.
  if (!is_svg) return SdlSurface(IMG_Load_RW(source, 1));
  SdlSurface drawn(IMG_LoadSizedSVG_RW(source, static_cast<int>(size.width), static_cast<int>(size.height)));
  SDL_RWclose(source);
  return drawn;
}

Picture Refuse(std::string_view name, std::string_view why) {
  LogError("picture", std::string(name) + ": " + std::string(why));
  return {};
}

Picture Read(SdlSurface surface, std::string_view name) {
  // The new surface is made before reset frees the old one. A failed load and a failed conversion
  // both end in the check below.
  if (surface) surface.reset(SDL_ConvertSurfaceFormat(surface.get(), SDL_PIXELFORMAT_RGBA32, 0));
  if (!surface) return Refuse(name, SDL_GetError());
  Picture picture{surface->w, surface->h, {}};
  const auto row = static_cast<size_t>(surface->w) * 4;
  picture.pixels.resize(row * static_cast<size_t>(surface->h));
  // Rows of a surface may be padded, so reading goes by pitch and writing by the bare row length.
  const auto* from = static_cast<const uint8_t*>(surface->pixels);
  for (size_t y = 0; y < static_cast<size_t>(surface->h); ++y)
    std::copy_n(from + y * static_cast<size_t>(surface->pitch), row, &picture.pixels[y * row]);
  return picture;
}

}  // namespace

Picture DecodePicture(std::span<const uint8_t> bytes, std::string_view name, float scale, int longest_side) {
  const bool is_png = IsPng(bytes), is_jpeg = !is_png && IsJpeg(bytes), is_svg = !is_png && !is_jpeg;
  Size size = is_png ? Size{static_cast<double>(BigEndian(bytes, 16, 4)), static_cast<double>(BigEndian(bytes, 20, 4))}
              : is_jpeg ? JpegSize(bytes)
                        : SvgSize(bytes);
  // Rounded up, so that no edge is cut off: 10.2 at scale 1 becomes 11.
  if (is_svg) size = {std::ceil(size.width * scale), std::ceil(size.height * scale)};
  // Asked this way round, the comparison also refuses a size that is not a number.
  if (!(size.width >= 1 && size.height >= 1) || (is_svg && !HasSaneNumbers(bytes)))
    return Refuse(name, "not a PNG, JPEG or SVG picture, or a damaged one");
  if (std::max(size.width, size.height) > longest_side)
    return Refuse(name, "larger than " + std::to_string(longest_side) + " pixels");

  const auto decode = [&] { return Read(Load(bytes, size, is_svg), name); };
  return is_svg ? KeptPictures::Get(bytes, static_cast<int>(size.width), static_cast<int>(size.height), decode)
                : decode();
}

Picture DecodeForeignPicture(std::span<const uint8_t> bytes, std::string_view name) {
  // DecodePicture takes whatever is neither PNG nor JPEG for an SVG, so both are checked before it
  // is called.
  return IsPng(bytes) || IsJpeg(bytes) ? DecodePicture(bytes, name) : Refuse(name, "neither PNG nor JPEG");
}

std::vector<uint8_t> EncodePng(const Picture& picture) {
  if (picture.Empty()) return {};
  // The surface borrows the picture's pixels and does not own them; the picture has to outlive it.
  const SdlSurface surface(SDL_CreateRGBSurfaceWithFormatFrom(const_cast<uint8_t*>(picture.pixels.data()),
                                                              picture.width, picture.height, 32, picture.width * 4,
                                                              SDL_PIXELFORMAT_RGBA32));
  // What cannot be packed grows by less than a hundredth.
  std::vector<uint8_t> bytes(picture.pixels.size() + picture.pixels.size() / 100 + static_cast<size_t>(picture.height) +
                             4096);
  SDL_RWops* target = SDL_RWFromMem(bytes.data(), static_cast<int>(bytes.size()));
  const bool saved = surface && IMG_SavePNG_RW(surface.get(), target, 0) == 0;
  // The position is the length written, and has to be read before the target is closed.
  bytes.resize(saved ? static_cast<size_t>(SDL_RWtell(target)) : 0);
  SDL_RWclose(target);
  if (!saved) LogError("picture", std::string("cannot write a PNG: ") + SDL_GetError());
  return bytes;
}

}  // namespace engine
