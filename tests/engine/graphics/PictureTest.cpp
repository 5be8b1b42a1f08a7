#include "engine/core/Log.h"
#include "engine/graphics/Picture.h"
#include "engine/graphics/SolidPart.h"

namespace engine {
namespace {

std::span<const uint8_t> Bytes(std::string_view text) {
  return {reinterpret_cast<const uint8_t*>(text.data()), text.size()};
}

Picture Sample() {
  Picture picture{3, 2, {}};
  for (uint8_t i = 0; i < 24; ++i) picture.pixels.push_back(i % 4 == 3 ? uint8_t{200} : static_cast<uint8_t>(i * 10));
  return picture;
}

TEST(PictureTest, PngKeepsEveryPixel) {
  const Picture sample = Sample(), read = DecodePicture(EncodePng(sample), "sample");
  EXPECT_EQ(read.width, 3);
  EXPECT_EQ(read.height, 2);
  EXPECT_EQ(read.pixels, sample.pixels);
}

TEST(PictureTest, SvgIsDrawnAtAnyScale) {
  constexpr std::string_view kSvg =
      R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 10 20"><rect width="5" height="20" fill="#ff0000"/></svg>)";
  const Picture picture = DecodePicture(Bytes(kSvg), "half", 2);
  ASSERT_EQ(picture.width, 20);
  ASSERT_EQ(picture.height, 40);
  EXPECT_EQ(std::vector(picture.pixels.begin(), picture.pixels.begin() + 4), (std::vector<uint8_t>{255, 0, 0, 255}));
  EXPECT_EQ(picture.pixels[4 * 19 + 3], 0);
}

TEST(PictureTest, TheSolidPartIsTheLargestWithoutAHole) {
  Picture picture{10, 6, std::vector<uint8_t>(10 * 6 * 4, 255)};
  EXPECT_EQ(SolidPart(picture), (Rect{0, 0, 10, 6}));
  picture.pixels[(2 * 10 + 3) * 4 + 3] = 254;  // in the third row from above; what is beside it mixes with it
  EXPECT_EQ(SolidPart(picture), (Rect{5, 0, 5, 6}));
  for (size_t i = 3; i < picture.pixels.size(); i += 8) picture.pixels[i] = 0;
  EXPECT_EQ(SolidPart(picture), Rect());
}

TEST(PictureTest, NoSvgIsTakenFromOthers) {
  LogCapture log;
  EXPECT_FALSE(DecodeForeignPicture(EncodePng(Sample()), "banner").Empty());
  EXPECT_TRUE(DecodeForeignPicture(Bytes(R"(<svg width="2" height="2"></svg>)"), "drawing").Empty());
  EXPECT_TRUE(log.Contains("drawing"));
}

TEST(PictureTest, BadDataIsRefusedWithALine) {
  const std::vector<uint8_t> png = EncodePng(Sample());
  std::vector<uint8_t> huge = png;
  huge[16] = 0x7F;  // announces two thousand million columns
  // A JPEG's start and frame header, 4 x 4, cut off before any picture data.
  const std::vector<uint8_t> cut_jpeg{0xFF, 0xD8, 0xFF, 0xC0, 0, 11, 8, 0, 4, 0, 4, 1, 1, 0x11, 0};
  const struct {
    const char* name;
    std::span<const uint8_t> bytes;
  } cases[] = {
      {"empty", {}},
      {"cut png", std::span(png).first(png.size() / 2)},
      {"huge png", huge},
      {"cut jpeg", cut_jpeg},
      {"text", Bytes("this is no picture")},
      {"huge svg", Bytes(R"(<svg width="1e9" height="2"></svg>)")},
      {"absurd svg", Bytes(R"(<svg width="9" height="9"><radialGradient id="g" cx="-1e99"/></svg>)")},
      {"odd svg", Bytes(R"(<svg width="nan" height="inf"></svg>)")},
  };
  for (const auto& [name, bytes] : cases) {
    LogCapture log;
    EXPECT_TRUE(DecodePicture(bytes, name).Empty()) << name;
    EXPECT_TRUE(log.Contains(name)) << name;
  }
}

}  // namespace
}  // namespace engine
