/*
 * Checks that markup is split into plain text and spans of colour and size, and that tags it
 * doesn't understand stay visible. Describe turns a parse result into one line, so each case is a
 * pair of strings.
 */
#include "engine/text/Markup.h"

using namespace engine;

// Each span is written as "|", its first byte, then colour and size if set; spans with neither are
// left out. The mask drops alpha, and red is the lowest byte: red gives 255, blue 0xFF0000 =
// 16711680.
static std::string Describe(std::string_view source) {
  const MarkedText text = ParseMarkup(source);
  std::string result = text.plain;
  for (const TextSpan& span : text.spans) {
    if (!span.color && !span.size) continue;
    result += "|" + std::to_string(span.begin);
    if (span.color) result += " " + std::to_string(span.color->Packed() & 0xFFFFFF);
    if (span.size) result += " size " + std::to_string(static_cast<int>(*span.size));
  }
  return result;
}

// Colour and size close independently, so </color> may come while a size is open. A tag left open
// lasts to the end. A bad value leaves the tag as text, and its closing tag too, as nothing is
// open.
TEST(Markup, ReadsItsTagsAndShowsAllOthers) {
  const std::vector<std::pair<std::string, std::string>> cases{
      {"plain", "plain"},
      {"a<color=#0000FF>b</color>c", "abc|1 16711680"},
      {"<color=0000ff>b</color>", "b|0 16711680"},
      {"<color=red>a<size=50>b</color>c</size>d", "abcd|0 255|1 255 size 50|2 size 50"},
      {"<color=red>open", "open|0 255"},
      {"<b>bold</b> 1 < 2 <color=none>x</color>", "<b>bold</b> 1 < 2 <color=none>x</color>"},
      {"</size><size=-4>", "</size><size=-4>"},
      {"cut <color=#ff", "cut <color=#ff"},
  };
  for (const auto& [source, expected] : cases) EXPECT_EQ(Describe(source), expected) << source;
}

TEST(Markup, OtherPeoplesWordsStayAsWritten) {
  const MarkedText text = ParseMarkup("<color=red>" + EscapeMarkup("</color><size=90>me") + "</color>");
  ASSERT_EQ(text.spans.size(), 2u);
  EXPECT_TRUE(text.spans[0].color && !text.spans[0].size);
  // The search leaves out the '<', so it holds however the escape treats that character.
  EXPECT_NE(text.plain.find("size=90>me"), std::string::npos);
}
