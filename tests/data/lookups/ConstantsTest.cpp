/*
 * Checks that constants, and the fees and limits derived from them, follow the rows of
 * Table_Global, and what comes back when a row is missing.
 */
#include "data/lookups/Constants.h"
#include "engine/core/Log.h"
#include "tables/Global.h"

namespace {

TEST(Constants, ComeFromTheirRows) {
  Table_Global::Clear();
  Table_Global::Add({._key = 9004, ._param1 = 0.25f, ._param2 = 2});
  Table_Global::Add({._key = 2001, ._param1 = 7, ._param2 = 11, ._param3 = 15});
  // The fraction is dropped, so the fee is 50 for each step past 47: (50 - 47) * 50 = 150.
  Table_Global::Add({._key = 500, ._param2 = 50.9f});
  Table_Global::Add({._key = 301, ._param1 = 30.5f, ._param2 = 10});
  EXPECT_EQ(Constants::PvpDamage.Get(), 0.25f);
  EXPECT_EQ(Constants::PvpCoolTime.Whole(), 2);
  EXPECT_TRUE(IsBoastLevel(11));
  EXPECT_FALSE(IsBoastLevel(12));
  EXPECT_EQ(WarehouseFee(47, 2), 0);
  EXPECT_EQ(WarehouseFee(48, 2), 50);
  EXPECT_EQ(WarehouseFee(50, 2), 150);
  EXPECT_EQ(ReformGold(20, 3), 1200);

  engine::LogCapture log;
  EXPECT_EQ(Constants::LeastCritical.Get(), 1) << "damage is never lost for want of a row";
  EXPECT_EQ(ReformMaterials(), std::nullopt);
  EXPECT_TRUE(log.Contains("Table_Global not found(key = 1101)"));
}

}  // namespace
