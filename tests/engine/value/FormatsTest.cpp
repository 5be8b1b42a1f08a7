/*
 * Checks the MessagePack and JSON writers and readers against exact bytes and texts, against each
 * other, and against input that must be refused. FromHex turns the hex digits in the tables into
 * bytes, Nested builds deep lists, and kSample goes through a round trip in both formats. A reader
 * answers refused input with nullopt, and the limits on its work come in as a second argument.
 */
#include "engine/value/Json.h"
#include "engine/value/MessagePack.h"

using namespace engine;

namespace {

// Takes two digits at a time. The bound i + 1 drops a lone last digit, an empty text gives no
// bytes, and std::stoi throws on a pair that does not start with a hex digit.
Bytes FromHex(std::string_view digits) {
  Bytes bytes;
  for (size_t i = 0; i + 1 < digits.size(); i += 2)
    bytes.push_back(static_cast<uint8_t>(std::stoi(std::string(digits.substr(i, 2)), nullptr, 16)));
  return bytes;
}

// What a text of `depth` lists within each other looks like.
std::string Nested(int depth) { return std::string(depth, '[') + std::string(depth, ']'); }

// Many of the integers sit on either side of a change of form in MessagePack: -32 fits into one
// byte and -33 does not, nor does 128 after 127. The texts of 40 and 300 bytes pass the 31 bytes
// of the shortest string form and the 255 of an 8-bit length.
const ValueMap kSample{{"z", Value()},
                       {"a", ValueList{true, 0, -1, -32, -33, 127, 128, 255, 65536, -129, -32769, INT64_MIN, INT64_MAX,
                                       UINT64_MAX, 0.1, "", std::string(40, 'x'), std::string(300, 'y'), ValueMap()}},
                       {"text", "\"한글\"\n\x01"}};

}  // namespace

TEST(MessagePack, ShortestForms) {
  // The bytes depend on the kind of a value as well as its size: 0.5f stays a 32-bit float (ca)
  // while the double 0.5 takes 64 bits (cb). -129 no longer fits into a signed byte, so it becomes
  // d1 with the 16 bits ff7f.
  const std::pair<Value, const char*> cases[] = {{Value(), "c0"},
                                                 {true, "c3"},
                                                 {5, "05"},
                                                 {-1, "ff"},
                                                 {-33, "d0df"},
                                                 {200, "ccc8"},
                                                 {-129, "d1ff7f"},
                                                 {70000, "ce00011170"},
                                                 {-70000, "d2fffeee90"},
                                                 {0.5f, "ca3f000000"},
                                                 {0.5, "cb3fe0000000000000"},
                                                 {"12", "a23132"},
                                                 {Bytes{1, 2}, "c4020102"},
                                                 {ValueList{1, 2}, "920102"},
                                                 {ValueMap{{"a", 1}}, "81a16101"}};
  for (const auto& [value, hex] : cases) {
    EXPECT_EQ(WriteMessagePack(value), FromHex(hex)) << hex;
    EXPECT_EQ(ReadMessagePack(FromHex(hex)), value) << hex;
  }
  EXPECT_EQ(ReadMessagePack(WriteMessagePack(kSample)), Value(kSample));
}

TEST(MessagePack, RefusesBrokenAndHostileInput) {
  // Some of these end too early, "0505" has a byte left over after a whole value, and "8105c0" has
  // a number as a key. "ddffffffff" announces 4294967295 elements and brings none, so a reader
  // must not reserve memory on the word of a count.
  for (const char* hex : {"", "c1", "0505", "a2", "cc", "81", "8101", "8105c0", "ddffffffff", "dfffffffff",
                          "dbffffffff01", "c6ffffffff", "c9ffffffff01", "92dc0001"})
    EXPECT_EQ(ReadMessagePack(FromHex(hex)), std::nullopt) << hex;
  // 0x91 opens a list of one element, so this is 100000 lists within each other; a reader that
  // recursed without a bound could run out of stack.
  EXPECT_EQ(ReadMessagePack(Bytes(100000, 0x91)), std::nullopt);
  // The list counts along with its three numbers, which makes four values against a limit of
  // three.
  EXPECT_EQ(ReadMessagePack(FromHex("93010203"), {.values = 3}), std::nullopt);
  EXPECT_EQ(ReadMessagePack(FromHex("93010203"), {.bytes = 3}), std::nullopt);
}

TEST(MessagePack, LaterOfTwoEqualKeysCounts) {
  EXPECT_EQ(ReadMessagePack(FromHex("82a16101a16102")), Value(ValueMap{{"a", 2}}));
}

TEST(Json, ReadsWhatItWrites) {
  EXPECT_EQ(ReadJson(WriteJson(kSample)), Value(kSample));
  // 0.1f must be written as 0.1 and not as the longer digits of the double it widens to, and 3.0
  // keeps its fraction. The control character is escaped, and the byte ff, which is not valid
  // UTF-8, becomes a replacement character.
  EXPECT_EQ(WriteJson(ValueMap{{"b", 3.0}, {"a", ValueList{0.1f, Value(), "\"\x02\xff"}}, {"c", ValueMap()}}),
            R"({"b":3.0,"a":[0.1,null,"\"\u0002�"],"c":{}})");
  EXPECT_EQ(ReadJson(R"( {"a":1, "a":2} )"), Value(ValueMap{{"a", 2}}));
}

TEST(Json, RefusesBrokenAndHostileInput) {
  std::string error;
  for (const char* text : {"", "{", "{\"a\":}", "[1,]", "1 2", "\"\xff\"", "1e999", "nul"}) {
    EXPECT_EQ(ReadJson(text, {}, &error), std::nullopt) << text;
    EXPECT_NE(error, "");
  }
  // 64 levels are the deepest that is read; one more is refused even though the brackets match.
  EXPECT_TRUE(ReadJson(Nested(64)));
  EXPECT_EQ(ReadJson(Nested(65)), std::nullopt);
  EXPECT_EQ(ReadJson(std::string(1000000, '[')), std::nullopt);
  EXPECT_EQ(ReadJson("[1,2,3]", {.values = 3}), std::nullopt);
}
