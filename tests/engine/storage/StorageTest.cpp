/*
 * Checks what is kept on disk: whole files, preferences, the device's id and the layered settings.
 * Each test works in a folder of its own, removed before and after, and captures the log, since
 * failures are reported there as well as by return values. A second object is often opened on the
 * same files, because only that shows what was really written.
 */
#include <filesystem>
#include <sys/stat.h>

#include "engine/core/Log.h"
#include "engine/storage/DeviceId.h"
#include "engine/storage/Files.h"
#include "engine/storage/Preferences.h"
#include "engine/storage/Settings.h"

using namespace engine;

namespace {

class Storage : public testing::Test {
 protected:
  // Removing the folder beforehand too clears what a run that broke off may have left. Tests
  // therefore begin without the folder, and the first write has to create it.
  void SetUp() override { std::filesystem::remove_all(folder); }
  void TearDown() override { std::filesystem::remove_all(folder); }

  // A missing file reads as empty text. The string is copied while the temporary bytes still
  // exist; returning the view would leave it pointing at freed memory.
  std::string Read(const std::string& name) { return std::string(AsText(ReadFile(folder + name).value_or(Bytes()))); }
  // ASSERT_TRUE leaves only this helper: the test is marked as failed but goes on.
  void Write(const std::string& name, std::string_view text) { ASSERT_TRUE(WriteFile(folder + name, AsBytes(text))); }
  // Only the permission bits are kept. If stat fails, the zeroed struct gives 0, which matches no
  // expected mode.
  mode_t Mode(const std::string& name) {
    struct stat state {};
    stat((folder + name).c_str(), &state);
    return state.st_mode & 0777;
  }

  // The process id keeps test runs at the same time apart. The slash at the end matters, as names
  // are simply appended.
  std::string folder = testing::TempDir() + "storage_test_" + std::to_string(getpid()) + "/";
  LogCapture log;
};

}  // namespace

TEST_F(Storage, FilesAreReplacedWhole) {
  Write("deep/file", "one");
  Write("deep/file", "two");
  EXPECT_EQ(Read("deep/file"), "two");
  // One entry means that replacing the file left no temporary file beside it.
  EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder + "deep"), {}), 1);
  EXPECT_EQ(ReadFile(folder + "deep"), std::nullopt);
  EXPECT_FALSE(WriteFile(folder + "deep", AsBytes("a folder is there")));
  EXPECT_TRUE(log.Contains("cannot write"));
}

TEST_F(Storage, PreferencesComeBack) {
  {
    Preferences preferences(folder + "preferences");
    EXPECT_EQ(preferences.GetInt("VOLUME", -1), -1);
    preferences.SetInt("VOLUME", 36);
    // A whole number set as a float must come back as a float: GetFloat on an integer, as with
    // VOLUME below, gives only the fallback.
    preferences.SetFloat("LIGHT", 3);
    preferences.SetString("NAME", "한 \"글\"\n");
    preferences.SetInt("GONE", 1);
    preferences.DeleteKey("GONE");
    preferences.Save();
    preferences.SetInt("VOLUME", 37);
    preferences.Save();
    // Set after the last Save and so lost: destroying the object doesn't write, and 37 comes back.
    preferences.SetInt("VOLUME", 38);
  }
  const Preferences preferences(folder + "preferences");
  EXPECT_EQ(preferences.GetInt("VOLUME"), 37);
  EXPECT_EQ(preferences.GetFloat("LIGHT"), 3);
  EXPECT_EQ(preferences.GetString("NAME"), "한 \"글\"\n");
  EXPECT_FALSE(preferences.HasKey("GONE"));
  // A value of another type counts as absent, so the caller's fallback is returned instead of a
  // conversion.
  EXPECT_EQ(preferences.GetFloat("VOLUME", 0.5f), 0.5f);
  EXPECT_EQ(preferences.GetString("VOLUME", "x"), "x");
}

TEST_F(Storage, DamagedPreferencesAreSetAside) {
  Write("preferences", "{\"VOLUME\": 3");
  const Preferences preferences(folder + "preferences");
  EXPECT_FALSE(preferences.HasKey("VOLUME"));
  EXPECT_TRUE(log.Contains("damaged"));
  // The unreadable text is kept byte for byte under another name, so it can still be looked into.
  EXPECT_EQ(Read("preferences.damaged"), "{\"VOLUME\": 3");
}

TEST_F(Storage, DeviceIdStaysAndIsPrivate) {
  EXPECT_TRUE(KeepsDeviceId(folder));
  const std::string id = DeviceId(folder);
  EXPECT_EQ(id.size(), 32u);
  EXPECT_EQ(DeviceId(folder), id);
  EXPECT_EQ(Mode("device_id"), 0600u);
  // An editor may add a line break when the id is copied by hand; that must not make it a
  // different device.
  Write("device_id", id + "\n");
  EXPECT_EQ(DeviceId(folder), id) << "taken along by hand";
  Write("device_id", "rubbish");
  EXPECT_EQ(DeviceId(folder).size(), 32u);

  // This path names a file, so no folder can be made there and the id can't be stored. Both calls
  // must still agree.
  const std::string no_folder = folder + "device_id";
  EXPECT_EQ(DeviceId(no_folder), DeviceId(no_folder)) << "it goes on with what has found no room yet";
  EXPECT_FALSE(KeepsDeviceId(no_folder));

  // create_symlink fails if the name is taken, so the old file goes first.
  std::filesystem::remove(folder + "device_id");
  std::filesystem::create_symlink("/dev/null", folder + "device_id");
  EXPECT_FALSE(KeepsDeviceId(folder)) << "what can't be read is not written over";
  EXPECT_TRUE(std::filesystem::is_symlink(folder + "device_id"));
}

TEST_F(Storage, SettingsGoOverEachOther) {
  // The list declares the settings. A comment directly above one is its meaning, and a blank line
  // parts the heading from it. "secret" marks a value to be hidden, "made" one to be generated
  // with the given length.
  Write("list",
        "# All settings.\n\n# Where the server\n# listens.\nhost = here\n\n# A number.\nport = 80\n"
        "# Not for everybody.\nsecret vector = ABC\n# Nor this.\nmade key = 16\nrubbish\n");
  Write("user", "# mine\nport = 81\nunknown = 1");
  Settings settings(folder + "list", folder + "user");
  // A line without '=' in the list and a setting in the user's file that the list doesn't declare
  // are reported with their line numbers; the rest is still read.
  EXPECT_TRUE(log.Contains("list:13"));
  EXPECT_TRUE(log.Contains("user:3"));
  EXPECT_EQ(settings.Text("host"), "here");
  EXPECT_EQ(settings.Int("port"), 81);
  // Set takes the text without checking its type. Int then finds no number and goes back to the
  // list's 80, not to the user's 81.
  EXPECT_TRUE(settings.Set("port=1,000"));
  EXPECT_EQ(settings.Int("port"), 80);
  EXPECT_TRUE(log.Contains("port is no number"));
  // Only the first '=' divides name and value.
  EXPECT_TRUE(settings.Set("host=there=1"));
  EXPECT_EQ(settings.Text("host"), "there=1");
  EXPECT_FALSE(settings.Set("nothing=1"));
  EXPECT_FALSE(settings.Set("nothing"));

  const std::string key = settings.Text("key");
  EXPECT_EQ(key.size(), 16u);
  EXPECT_EQ(Mode("user"), 0600u);
  // The made key goes into the user's file, whose earlier lines stay as they were, and the next
  // Settings reads the same key instead of making another.
  EXPECT_TRUE(Read("user").starts_with("# mine\nport = 81\n"));
  EXPECT_EQ(Settings(folder + "list", folder + "user").Text("key"), key);
  const std::string described = settings.Describe();
  EXPECT_NE(described.find("host = there=1\n    Where the server listens."), std::string::npos);
  // The description shows neither the made key nor the secret value.
  EXPECT_EQ(described.find(key), std::string::npos);
  EXPECT_EQ(described.find("ABC"), std::string::npos);
}

TEST_F(Storage, TheGamesOwnListIsSound) {
  // The path is relative, so the tests have to run from the folder that holds content. The user's
  // file lies in the test's folder, so a key made here disappears with it.
  const Settings settings("content/settings.conf", folder + "user");
  EXPECT_EQ(log.Lines(), std::vector<std::string>());
  EXPECT_EQ(settings.Text("payload_key").size(), 16u);
  EXPECT_EQ(settings.Describe().find("\n    \n"), std::string::npos) << "a setting without its meaning";
}
