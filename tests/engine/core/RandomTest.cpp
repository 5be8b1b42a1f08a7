/*
 * Checks the bounds of the random numbers and that equal seeds repeat.
 */
#include "engine/core/Random.h"

using engine::Random;

TEST(Random, KeepsItsBounds) {
  Random random(7);
  std::set<int32_t> seen, inclusive;
  for (int i = 0; i < 200; ++i) {
    seen.insert(random.Range(2, 5));
    // The ends may come in either order, and both can be drawn.
    inclusive.insert(random.RangeInclusive(5, 2));
  }
  EXPECT_EQ(seen, (std::set<int32_t>{2, 3, 4}));
  EXPECT_EQ(inclusive, (std::set<int32_t>{2, 3, 4, 5}));
  EXPECT_EQ(random.Range(9, 9), 9);
  // The width of this range does not fit into an int32_t.
  EXPECT_GE(random.Range(INT32_MIN, INT32_MAX), INT32_MIN);
}

TEST(Random, SameSeedSameNumbers) {
  Random a(3), b(3);
  for (int i = 0; i < 10; ++i) EXPECT_EQ(a.Range(0, 1000), b.Range(0, 1000));
}
