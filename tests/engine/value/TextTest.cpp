/*
 * Checks formatting with placeholders, the handling of UTF-8 text by UTF-16 units, patterns, and
 * dates. Bad input is not an exception here: a placeholder that cannot be filled stays as it was
 * written, a broken pattern replaces nothing and leaves a message in the log, and a date that
 * cannot be read gives nullopt.
 */
#include "engine/core/Log.h"
#include "engine/value/DateTime.h"
#include "engine/value/TextFormat.h"
#include "engine/value/Unicode.h"
#include "engine/value/Value.h"

using namespace engine;

TEST(TextFormat, NumberFormats) {
  // Halves go away from zero, so 0.25 gives 0.3, and a result that rounds to zero drops its minus.
  // A float is first reduced to 7 digits, which makes 16777216 into 16,777,220. A # leaves out a
  // zero that a 0 would print, so "#.##" turns 0 into nothing. Text and booleans ignore a number
  // format.
  const std::tuple<const char*, TextArgument, const char*> cases[] = {
      {"{0}", 62.5f, "62.5"},
      {"{0}", 0.1f, "0.1"},
      {"{0:N0}", 1234567, "1,234,567"},
      {"{0:N0}", -999, "-999"},
      {"{0:n0}", 1234.5f, "1,235"},
      {"{0:F1}", 0.25f, "0.3"},
      {"{0:F1}", 9.96, "10.0"},
      {"{0:F2}", 3, "3.00"},
      {"{0:F1}", -0.04, "0.0"},
      {"{0:00}", 7, "07"},
      {"{0:00}", 123, "123"},
      {"{0:0.0}", 5, "5.0"},
      {"{0:#.##}", 0.5, ".5"},
      {"{0:#.##}", 12.345, "12.35"},
      {"{0:#.##}", 0, ""},
      {"{0:#,###}", 1234567, "1,234,567"},
      {"{0:#,##0}", 0, "0"},
      {"{0:G}", 1.5f, "1.5"},
      {"{0:0.##}%", 12.0f, "12%"},
      {"{0:F3}", 0.0004, "0.000"},
      {"{0:F3}", 0.0012, "0.001"},
      {"{0:N0}", INT64_MIN, "-9,223,372,036,854,775,808"},
      {"{0:N0}", 16777216.0f, "16,777,220"},
      {"{0:N0}", "1234", "1234"},
      {"{0:N0}", true, "True"},
      {"{0:?}", 5, "5"}};
  for (const auto& [text, argument, expected] : cases) EXPECT_EQ(FormatText(text, {{argument}}), expected) << text;
}

TEST(TextFormat, PlaceholdersAndBraces) {
  EXPECT_EQ(Format("{1} {0} {1}", "a", std::string("b")), "b a b");
  // The width counts characters and not bytes: the one letter gets four spaces although it takes
  // three bytes. A negative width puts the spaces behind it.
  EXPECT_EQ(Format("[{0,5}|{0,-5}]", "한"), "[    한|한    ]");
  // Text that was filled in is not searched for placeholders again, so the argument "{1}"
  // survives.
  EXPECT_EQ(Format("{{0}} }} {0}", "{1}"), "{0} } {1}");
  EXPECT_EQ(Format("{0} {1:N0} {2}", 1), "1 {1:N0} {2}");
  EXPECT_EQ(Format("{", 1), "{");
  EXPECT_EQ(Format("} {x} {-1} {0", 1), "} {x} {-1} {0");
  EXPECT_EQ(Format("{0,9999999}", 1), "{0,9999999}");
  EXPECT_EQ(Format("{0}{1}", Value(2.5f), Value()), "2.5");
}

TEST(Unicode, CountsAndCutsInUtf16Units) {
  // The emoji takes two UTF-16 units and each other character one, so 1 + 1 + 2 + 1 = 5.
  const std::string text = "a한😀b";
  EXPECT_EQ(TextLength(text), 5u);
  // The third unit is the first half of the emoji. A cut through a pair drops the whole character,
  // here at the end and in the cut from 3 at the start.
  EXPECT_EQ(CutText(text, 0, 3), "a한");
  EXPECT_EQ(CutText(text, 0, 4), "a한😀");
  EXPECT_EQ(CutText(text, 1), "한😀b");
  EXPECT_EQ(CutText(text, 3), "b");
  EXPECT_EQ(CutText(text, 9, 5), "");
  // The stray ff becomes one replacement character, and the two bytes of the unfinished sequence
  // e3 81 become one together.
  EXPECT_EQ(RepairText("a\xff\xe3\x81z"), "a��z");
  EXPECT_EQ(FromCodePoints(ToCodePoints(text)), text);
}

TEST(Unicode, TextHelpers) {
  EXPECT_EQ(Trim(" \t　a b\n"), "a b");
  EXPECT_EQ(Trim(" 　"), "");
  EXPECT_EQ(LowerCase("ÀB_1"), "àb_1");
  // The search goes on behind what was put in: the first two letters become "a", and the third
  // stays. An empty search text would match everywhere, so it changes nothing.
  EXPECT_EQ(ReplaceAll("aaa", "aa", "a"), "aa");
  EXPECT_EQ(ReplaceAll("aaa", "", "a"), "aaa");
}

TEST(Unicode, Patterns) {
  // Matches wants the whole text, so a second digit spoils it, while Occurs is content with a
  // part.
  const TextPattern pattern("[가-힣]+(\\d)");
  EXPECT_TRUE(pattern.Matches("한글1"));
  EXPECT_FALSE(pattern.Matches("한글12"));
  EXPECT_TRUE(pattern.Occurs("x한12"));
  EXPECT_EQ(pattern.Replace("a한1b글2", "<$1>"), "a<1>b<2>");
  // The capture has to exist before the broken pattern is made, or it could miss the message.
  LogCapture log;
  EXPECT_EQ(TextPattern("(").Replace("(", "x"), "(");
  EXPECT_TRUE(log.Contains("regular expression"));
}

TEST(DateTime, FormatsAndParses) {
  const DateTime time(2024, 2, 29, 13, 5, 9);
  EXPECT_EQ(time.Format(), "2024-02-29 13:05:09");
  EXPECT_EQ(time.Format("M/d/yyyy h:mm:ss tt"), "2/29/2024 1:05:09 PM");
  EXPECT_EQ(time.Format("yyyy-MM-dd\nHH:mm"), "2024-02-29\n13:05");
  EXPECT_EQ(DateTime::Parse("2/29/2024 1:05:09 PM", "M/d/yyyy h:mm:ss tt"), time);
  for (const char* text : {"2024-02-29 13:05:09", "2024-02-29T13:05:09.000Z", " 2024/2/29 13:05:09 "})
    EXPECT_EQ(DateTime::Parse(text), time) << text;
  EXPECT_EQ(DateTime::Parse("2024-02-29"), time.Date());
  // 2023 has no 29 February, and nothing but a known ending may follow the time.
  for (const char* text : {"", "2023-02-29", "2024-02-29 25:00:00", "abc", "2024-02-29 13:05:09 x", "2024-02-29 1.x"})
    EXPECT_EQ(DateTime::Parse(text), std::nullopt) << text;
}

TEST(DateTime, Arithmetic) {
  EXPECT_EQ(DateTime().Format(), "0001-01-01 00:00:00");
  EXPECT_EQ(DateTime::FromSeconds(86400), DateTime(1970, 1, 2));
  EXPECT_EQ(DateTime(1970, 1, 2).Seconds(), 86400);
  // The difference is in seconds and crosses the leap day: from the 28th over the 29th to 1 March
  // is two days.
  EXPECT_EQ(DateTime(2024, 3, 1) - DateTime(2024, 2, 28), 2 * 86400);
  EXPECT_EQ(DateTime(2024, 1, 31).AddDays(1.5), DateTime(2024, 2, 1, 12));
  // A Thursday, with Sunday counted as 0.
  EXPECT_EQ(DateTime(2024, 2, 29).DayOfWeek(), 4);
  EXPECT_EQ(DateTime(2024, 7, 1, 12).ToLocal().ToUtc(), DateTime(2024, 7, 1, 12));
  // Seconds far beyond the calendar stop at its last year instead of overflowing.
  EXPECT_EQ(DateTime::FromSeconds(1e300).Year(), 9999);
}
