/*
 * Checks how text is measured, broken into lines, placed in a frame, searched by point and built
 * into meshes. A layout is used in a fixed order: Set gives text and style, Place gives the frame,
 * and only then do cursors, sizes and meshes have their meaning. Positions in the text are bytes
 * of UTF-8, and y grows upwards.
 */
#include "engine/text/TextLayout.h"
#include "engine/text/Tones.h"

using namespace engine;

static TextLayout Laid(std::string_view text, const TextStyle& style, const TextFrame& frame) {
  TextLayout layout;
  layout.Set(text, style);
  layout.Place(frame);
  return layout;
}

// The text of each line when it is broken at `width`.
static std::vector<std::string> Lines(std::string_view text, float width) {
  const TextLayout layout = Laid(text, {}, {{width, 1000}});
  std::vector<std::string> lines;
  float last = -1;
  for (size_t byte = 0; byte < text.size(); ++byte) {
    // Bytes of the form 10xxxxxx continue a letter, so they go to the current line without asking
    // for a cursor.
    if ((text[byte] & 0xC0) == 0x80) {
      lines.back() += text[byte];
      continue;
    }
    const float y = layout.CursorAt(byte).y;
    if (y != last) lines.emplace_back();
    last = y;
    lines.back() += text[byte];
  }
  return lines;
}

TEST(TextLayout, BreaksLinesWhereEachScriptAllows) {
  using Texts = std::vector<std::string>;
  EXPECT_EQ(Lines("Three small goblins", 150), (Texts{"Three small ", "goblins"}));
  EXPECT_EQ(Lines("one\ntwo", 500), (Texts{"one\n", "two"}));
  EXPECT_EQ(Lines("Incomprehensibilities", 150).size(), 2u) << "a word that is too long is broken anywhere";
  EXPECT_EQ(Lines("강철 검을 얻었다", 130), (Texts{"강철 검을 ", "얻었다"})) << "Korean breaks between words";
  EXPECT_EQ(Lines("暗い森に住む。", 146), (Texts{"暗い森に住", "む。"})) << "no full stop begins a line";
}

TEST(TextLayout, FitsIntoTheSizeItAskedFor) {
  for (const std::string_view text : {"The Lantern Village", "등불 마을", "a <size=40>b</size> c", "1,234 / 5,678"}) {
    TextLayout layout;
    layout.Set(text, {"", 23});
    const float width = layout.PreferredWidth(), height = layout.PreferredHeight(width);
    EXPECT_GT(width, 10);
    // A frame of exactly the preferred size is the hard case: the smallest rounding error would
    // push the last word onto a second line.
    layout.Place({{width, height}});
    EXPECT_EQ(layout.LineCount(), 1u) << text;
    EXPECT_FLOAT_EQ(layout.Size().x, width);
    EXPECT_FLOAT_EQ(layout.Size().y, height);
  }
  TextLayout empty;
  empty.Set("", {});
  EXPECT_EQ(empty.PreferredWidth(), 0);
  EXPECT_GT(empty.PreferredHeight(100), 20) << "an empty text keeps its line";
}

TEST(TextLayout, BestFitShrinksOnlyAsFarAsAllowed) {
  const std::string text = "Excellent Iron Sword of the Moon";
  // The wide frame has room, so the default size of 24 stays: best fit shrinks but is not needed
  // here.
  EXPECT_FLOAT_EQ(Laid(text, {}, {{1000, 40}, TextAnchor::UpperLeft, true, 10}).FontSize(), 24);
  const TextLayout shrunk = Laid(text, {}, {{200, 30}, TextAnchor::UpperLeft, true, 8});
  EXPECT_LT(shrunk.FontSize(), 16);
  EXPECT_LE(shrunk.Size().y, 30.1f);
  // The fourth value of the frame is the smallest size allowed. Shrinking stops there, however
  // small the frame is.
  EXPECT_FLOAT_EQ(Laid(text, {}, {{20, 20}, TextAnchor::UpperLeft, true, 10}).FontSize(), 10);
}

TEST(TextLayout, AnchorsPlaceTheTextInItsFrame) {
  const auto first = [](TextAnchor anchor) { return Laid("ab", {}, {{200, 100}, anchor}).CursorAt(0); };
  // Measured in the default frame, which must not break the text, as one line's size is needed
  // here.
  const float width = Laid("ab", {}, {}).Size().x, height = Laid("ab", {}, {}).Size().y;
  EXPECT_NEAR(first(TextAnchor::LowerLeft).Length(), 0, 0.01);
  EXPECT_NEAR(first(TextAnchor::UpperRight).x, 200 - width, 0.01);
  // A cursor stands at the bottom of its line, so the first line's is one line height below the
  // top of the frame.
  EXPECT_NEAR(first(TextAnchor::UpperRight).y, 100 - height, 0.01);
  EXPECT_NEAR(first(TextAnchor::MiddleCenter).x, 100 - width / 2, 0.01);
  EXPECT_NEAR(first(TextAnchor::MiddleCenter).y, 50 - height / 2, 0.01);
}

TEST(TextLayout, FindsTheLetterUnderAPoint) {
  const std::string text = "강철 검\nab";
  const TextLayout layout = Laid(text, {}, {{300, 100}});
  // The end of the text is included, as a cursor can stand behind the last letter too.
  for (size_t byte = 0; byte <= text.size(); ++byte) {
    if (byte < text.size() && (text[byte] & 0xC0) == 0x80) continue;
    // One to the right and five up lies inside the letter. At the line break it lies behind the
    // last letter, and must still give that line and not the next.
    EXPECT_EQ(layout.ByteAt(layout.CursorAt(byte) + Vec2{1, 5}), byte);
  }
}

TEST(TextLayout, BuildsLettersOnceAndOnlyTheVisibleOnes) {
  TextLayout layout = Laid("gold coins", {}, {{300, 100}});
  const auto quads = [&](size_t visible, const TextPaint& paint = {}) {
    size_t count = 0;
    for (const TextMesh& mesh : layout.Build(paint, 1, visible)) count += mesh.mesh.vertices.size() / 4;
    return count;
  };
  EXPECT_EQ(quads(100), 9u) << "a blank has no picture";
  EXPECT_EQ(quads(3), 3u);
  // Each of the three letters is drawn three times, with one quad for each layer.
  EXPECT_EQ(quads(3, {{}, 2, {}, {0, -2}}), 9u) << "shadow, outline and letter";
  Laid("gone", {"", 0}, {}).Build({{}, 2});  // shrunk to nothing it still can be built

  // Built once more with the plain paint, since the last build had a shadow and an outline.
  // Setting the same text, style and frame must then keep these vertices: the same address shows
  // that nothing was built again.
  const Vertex* before = layout.Build({}, 1).front().mesh.vertices.data();
  layout.Set("gold coins", {});
  layout.Place({{300, 100}});
  EXPECT_EQ(layout.Build({}, 1).front().mesh.vertices.data(), before);
}

TEST(TextLayout, DrawsLettersInTheToneOfTheirColour) {
  const Color asked = Color::Hex(0x00CC01), tone = Color::Hex(0x8AD672), other = Color::Hex(0x123456);
  // Define takes only the two colours and no layout, so the tone applies to the paint's colour as
  // well as to the one in a tag.
  tones::Define(asked, tone);
  TextLayout layout = Laid("a<color=#00CC01>b</color>", {}, {{300, 100}});
  const auto colors = [&layout](const Color& color) {
    const auto& letters = layout.Build({.color = color}).front().mesh.vertices;
    return std::pair(letters.front().color, letters.back().color);
  };
  EXPECT_EQ(colors(other), std::pair(other.Packed(), tone.Packed()));
  // The tone is found although the alpha differs, and the paint's alpha is kept and applies to the
  // tagged letter too.
  EXPECT_EQ(colors(asked.WithAlpha(0.5f)), std::pair(tone.WithAlpha(0.5f).Packed(), tone.WithAlpha(0.5f).Packed()));
}
