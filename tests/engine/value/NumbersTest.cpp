/*
 * Pins down how numbers turn into text, how doubles become integers, and how text is read as a
 * number. The conversions to integers give a result even for numbers out of range, whereas the
 * parsers answer nullopt unless the whole text, apart from white space around it, is a number in
 * range.
 */
#include "engine/value/Numbers.h"

using namespace engine;

TEST(Numbers, StandardTexts) {
  // Doubles show up to 15 significant digits, hence the fifteen threes of 1.0 / 3. Small numbers
  // change to an exponent between 0.0001 and 0.00001, and negative zero loses its sign.
  const std::pair<double, const char*> cases[] = {{0, "0"},
                                                  {5, "5"},
                                                  {-3, "-3"},
                                                  {62.5, "62.5"},
                                                  {0.0001, "0.0001"},
                                                  {1e20, "1E+20"},
                                                  {0.00001, "1E-05"},
                                                  {-2.5e-7, "-2.5E-07"},
                                                  {1200, "1200"},
                                                  {1.0 / 3, "0.333333333333333"},
                                                  {INFINITY, "Infinity"},
                                                  {-0.0, "0"}};
  for (const auto& [value, text] : cases) EXPECT_EQ(NumberText(value), text);
  // Floats get 7 significant digits: 1234567 just fits, while 12345678 is rounded to 1.234568E+07.
  // 9999999.5f has no exact float and is already 10000000 when it arrives.
  EXPECT_EQ(NumberText(0.1f), "0.1");
  EXPECT_EQ(NumberText(1234567.0f), "1234567");
  EXPECT_EQ(NumberText(12345678.0f), "1.234568E+07");
  EXPECT_EQ(NumberText(9999999.5f), "1E+07");
}

TEST(Numbers, RoundsAndSaturates) {
  EXPECT_EQ(RoundToEven(2.5), 2);
  EXPECT_EQ(RoundToEven(3.5), 4);
  EXPECT_EQ(ToInt32(-2.9), -2);
  EXPECT_EQ(ToInt32(1e10), INT32_MAX);
  EXPECT_EQ(ToInt32(-1e10), INT32_MIN);
  EXPECT_EQ(ToInt32(NAN), 0);
  // This is 2^63, one more than INT64_MAX, so a plain cast would be undefined.
  EXPECT_EQ(ToInt64(9223372036854775808.0), INT64_MAX);
  EXPECT_EQ(ToInt64(-1e30), INT64_MIN);
}

TEST(Numbers, Parses) {
  EXPECT_EQ(ParseInt32(" -7\t"), -7);
  EXPECT_EQ(ParseInt32("+5"), 5);
  // 2147483648 is one more than INT32_MAX; the same digits are fine for ParseInt64 below.
  for (const char* bad : {"", " ", "12.5", "1e3", "1,000", "2147483648", "abc", "+-5", "5 5", "+"})
    EXPECT_EQ(ParseInt32(bad), std::nullopt) << bad;
  EXPECT_EQ(ParseInt64("2147483648"), 2147483648);
  EXPECT_EQ(ParseInt64("9223372036854775808"), std::nullopt);
  EXPECT_EQ(ParseDouble(" 1e-3 "), 0.001);
  EXPECT_EQ(ParseDouble(".5"), 0.5);
  for (const char* bad : {"x", "nan", "inf", "1e999", "0x10"}) EXPECT_EQ(ParseDouble(bad), std::nullopt) << bad;
}
