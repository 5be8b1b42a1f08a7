/*
 * Checks the value that can hold one of several kinds, and the map from text to such values.
 * Accessors for another kind answer with nullopt or null and do not convert, and the map keeps its
 * keys in the order of their first insertion through replacing, copying and removing.
 */
#include "engine/value/Value.h"

using namespace engine;

TEST(Value, KindAndText) {
  EXPECT_EQ(Value().Kind(), ValueKind::Nothing);
  EXPECT_EQ(Value(true).ToText(), "True");
  EXPECT_EQ(Value(5).ToText(), "5");
  // An unsigned 5 equals a signed 5; UINT64_MAX fits no signed 64-bit number and so has the kind
  // UInt.
  EXPECT_EQ(Value(size_t{5}), Value(5));
  EXPECT_EQ(Value(UINT64_MAX).Kind(), ValueKind::UInt);
  EXPECT_EQ(Value(UINT64_MAX).ToText(), "18446744073709551615");
  EXPECT_EQ(Value(62.5f).ToText(), "62.5");
  EXPECT_EQ(Value("text").ToText(), "text");
  EXPECT_EQ(Value(2.0f).Number(), 2.0);
  EXPECT_EQ(Value("2").Number(), std::nullopt);
  EXPECT_EQ(Value(2).Text(), nullptr);
}

TEST(ValueMap, KeepsOrderAndReplacesInPlace) {
  // The second "b" overwrites the value at the first one's place, so the map has two entries and
  // still starts with "b", now 3.
  ValueMap map{{"b", 1}, {"a", 2}, {"b", 3}};
  ASSERT_EQ(map.size(), 2u);
  EXPECT_EQ(map.begin()->key, "b");
  EXPECT_EQ(*map.Find("b"), Value(3));
  EXPECT_EQ(map.Find("c"), nullptr);
  map["list"] = ValueList{1, "two", ValueMap{{"three", 3}}};
  EXPECT_EQ(map.FindList("list")->size(), 3u);
  // A key of another kind looks the same as a missing one.
  EXPECT_EQ(map.FindMap("list"), nullptr);
}

TEST(ValueMap, ManyKeys) {
  ValueMap map;
  for (int i = 0; i < 1000; ++i) map["key" + std::to_string(i)] = i;
  ValueMap copy = map;
  EXPECT_EQ(copy, map);
  // Taking out every second key shifts the entries that stay, and each odd key must still be found
  // at its new place. The original keeps its 1000, which shows that the copy shares nothing with
  // it.
  for (int i = 0; i < 1000; i += 2) EXPECT_TRUE(copy.Remove("key" + std::to_string(i)));
  EXPECT_FALSE(copy.Remove("key0"));
  for (int i = 0; i < 1000; ++i) {
    const Value* found = copy.Find("key" + std::to_string(i));
    if (i % 2)
      EXPECT_EQ(*found, Value(i));
    else
      EXPECT_EQ(found, nullptr);
  }
  EXPECT_EQ(copy.begin()->key, "key1");
  EXPECT_EQ(map.size(), 1000u);
  map = std::move(copy);
  EXPECT_EQ(map.size(), 500u);
}
