/*
 * Checks two containers that keep several values under a key, and a number cast that gives nothing
 * for a value out of range. The multimap is read through a cursor, so the order of the reading
 * calls matters.
 */
#include "core/spare/Collections.h"
#include "core/spare/EnumDictionary.h"

namespace {

TEST(CollectionsTest, ADictionaryOfListsIsSortedAndKeepsNoMissingKeys) {
  MultiDictionary<int, std::string> names;
  for (const int key : {3, 1, 2}) names.Add(key, "a");
  names.Add(1, "b");
  // A missing key gives a list that is not stored, so this push is lost.
  names[7].push_back("lost");
  EXPECT_EQ(names.Keys(), (std::vector{1, 2, 3}));
  EXPECT_EQ(names[1], (std::vector<std::string>{"a", "b"}));
  EXPECT_TRUE(names[7].empty());
}

TEST(CollectionsTest, AMultiMapIsReadValueByValue) {
  MultiMap<std::string, int> map;
  for (const int value : {1, 2, 3}) map.Add("a", value);
  map.Add("b", 9);
  EXPECT_EQ(map.GetFirstItem("a"), 1);
  EXPECT_EQ(map.GetNextItem("a"), 2);
  EXPECT_EQ(map.Iterate("a"), 3);
  // Past the last value comes the type's default, 0 for int.
  EXPECT_EQ(map.GetNextItem("a"), 0);
  EXPECT_EQ(map.GetNextItem("b"), 9);

  MultiMap<std::string, int> copy(map);
  // The value is removed, as the reads below show; false tells that the key still has others,
  // while emptying b gives true.
  EXPECT_FALSE(copy.Delete("a", 2));
  EXPECT_EQ(copy.GetFirstItem("a"), 1);
  EXPECT_EQ(copy.GetNextItem("a"), 3);
  EXPECT_TRUE(copy.Delete("b", 9));
  EXPECT_TRUE(copy.DeleteAll("a"));
  EXPECT_FALSE(copy.DeleteAll("a"));
  EXPECT_EQ(map.GetFirstItem("b"), 9);
}

TEST(CollectionsTest, NumbersAreCastOnlyWhereTheyFit) {
  EXPECT_EQ(Brask::ValueCastTo<int8_t>::From(127), int8_t{127});
  EXPECT_EQ(Brask::ValueCastTo<int8_t>::From(128), std::nullopt);
  EXPECT_EQ(Brask::ValueCastTo<uint32_t>::From(-1), std::nullopt);
}

struct Handle {
  // A pointer, so that the copies held by the map count in the same place.
  int* disposals = nullptr;
  void Dispose() { ++*disposals; }
};

TEST(CollectionsTest, AMultiMapDisposesItsValuesOnce) {
  int disposals = 0;
  {
    MultiMap<int, Handle> map;
    map.Add(1, {&disposals});
    map.Add(1, {&disposals});
    map.Dispose();
    map.Dispose();
    EXPECT_FALSE(map.DeleteAll(1));
  }
  // Checked after the block, so that a further disposal by the destructor would be counted too.
  EXPECT_EQ(disposals, 2);
}

}  // namespace
