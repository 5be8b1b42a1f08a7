/*
 * Checks what stands between a player and the login: LoginNotice gives the text to show, if there
 * is one, and FindLoginGate tells whether maintenance or an old version bars the way. Both read
 * string settings from the DBCMS record passed to them. The fixture fixes the clock, the offset
 * and the language, so the dates below compare the same on any machine.
 */
#include "app/logo/LoginState.h"
#include "data/GlobalData.h"
#include "data/tables/TableManager.h"
#include "engine/storage/DeviceId.h"
#include "engine/storage/Files.h"
#include "engine/storage/Preferences.h"
#include "engine/storage/Settings.h"
#include "records/Channel.h"

using namespace engine;

namespace {

struct LoginGatesTest : testing::Test {
  LoginGatesTest() {
    engine.Provide(std::make_unique<Settings>("content/settings.conf", testing::TempDir() + "gates_settings"));
    engine.clock.SetWallClock(1'700'000'000'000, 3600);  // 2023-11-14 23:13:20 here
    TableManager::SetLanguage(ELanguage::English);
  }
  Engine engine;
  DBCMS channel;
};

TEST_F(LoginGatesTest, TheNoticeShowsInItsTimeUntilItIsPutAway) {
  channel.configs = {{"notice", "true"}, {"noti_en", "Soup 😀"}};
  const auto shows = [&](const char* from, const char* to) {
    channel.configs["noti_en_from"] = from;
    channel.configs["noti_en_to"] = to;
    return LoginNotice(channel).has_value();
  };
  EXPECT_TRUE(shows("2023-11-14 23:13:20", "2023-11-14T23:13:20")) << "the bounds belong to it, in the player's time";
  EXPECT_FALSE(shows("2023-11-14 23:13:21", "2024-01-01 00:00:00"));
  EXPECT_FALSE(shows("2023-01-01 00:00:00", "2023-11-14 23:13:19"));
  // A start that is no date hides the notice, although the end still lies ahead.
  EXPECT_FALSE(shows("soon", "2024-01-01 00:00:00"));

  ASSERT_TRUE(shows("2023-01-01 00:00:00", "2024-01-01 00:00:00"));
  // The stored number is compared with the length of the text: "Soup 😀" has 5 + 2 = 7 units and
  // counts as put away, while "Soup again" has 10 and shows once more.
  engine.Get<Preferences>().SetInt("NOTICE_LENGTH", 7);  // the face counts as two
  EXPECT_EQ(LoginNotice(channel), std::nullopt);
  channel.configs["notice_stays"] = "true";
  EXPECT_EQ(LoginNotice(channel), "Soup 😀") << "a warning";
  channel.configs.erase("notice_stays");
  channel.configs["noti_en"] = "Soup again";
  EXPECT_EQ(LoginNotice(channel), "Soup again");
  channel.configs["notice"] = "false";
  EXPECT_EQ(LoginNotice(channel), std::nullopt);
}

TEST_F(LoginGatesTest, MaintenanceComesBeforeTheVersion) {
  const std::string version = std::to_string(GlobalData::Instance()._version);
  const std::string newer = std::to_string(GlobalData::Instance()._version + 1);
  channel.configs = {{"maintenance", "true"}, {"version_android", newer}, {"version_ios", version}};
  EXPECT_EQ(FindLoginGate(channel), LoginGate::Maintenance);
  // Newline, semicolon and comma all part the names, so this device's id is found in the middle of
  // the list.
  channel.configs["tester"] = "somebody\nelse;" + DeviceId(PersistentFolder()) + ",nobody";
  EXPECT_EQ(FindLoginGate(channel), LoginGate::Version) << "testers need the new version, too";
  channel.configs["version_android"] = version;
  EXPECT_EQ(FindLoginGate(channel), LoginGate::Open);
  // A platform without a version entry of its own ends at the version gate, not at the open one.
  engine.Get<Settings>().Set("platform", "toaster");
  EXPECT_EQ(FindLoginGate(channel), LoginGate::Version);
}

}  // namespace
