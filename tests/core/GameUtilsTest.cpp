/*
 * Pins the clock to check time conversion and the making and keeping of the device's id.
 */
#include "core/GameUtils.h"
#include "engine/core/Engine.h"
#include "engine/storage/Preferences.h"
#include "engine/storage/Settings.h"

namespace {

TEST(GameUtilsTest, TimestampsAreRoundedAndInWorldTime) {
  engine::Engine engine;
  // 10.5 seconds give 10 and 11.5 below give 12: halves go to the even number. The offset of nine
  // hours does not count.
  engine.clock.SetWallClock(10'500, 32400);
  EXPECT_EQ(GameUtils::GetCurrentTimestamp(), 10);
  const engine::DateTime start(1970, 1, 1);
  EXPECT_EQ(GameUtils::ToTimestamp(start.AddSeconds(11.5)), 12);
  EXPECT_EQ(GameUtils::ToTimestamp(start.AddDays(1)), 86400);
  EXPECT_EQ(GameUtils::ToDateTime(0), start.ToLocal());
}

TEST(GameUtilsTest, TheDeviceKeepsItsIdUntilItIsAskedForANewOne) {
  engine::Engine engine;
  engine.Provide(std::make_unique<engine::Settings>("content/settings.conf", testing::TempDir() + "settings.conf"));
  engine.clock.SetWallClock((3600 + 0xABC) * 1000, 0);
  // 3600 seconds are 3,600,000,000 microseconds, D693A400 in hex, as expected in the id.
  engine.clock.time = 3600;  // its microseconds pass 32 bits
  const std::string id = GameUtils::GetUniqueID();
  EXPECT_NE(id.find("-Android-ABC-D693A400-"), std::string::npos) << id;
  EXPECT_EQ(GameUtils::GetUniqueID(), id);
  EXPECT_EQ(engine.Get<engine::Preferences>().GetString("UUID"), id);
  EXPECT_NE(GameUtils::GetUniqueID(true), id);
}

}  // namespace
