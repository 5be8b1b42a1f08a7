/*
 * Covers the text, cipher, chance, box and device helpers of Utils, each test feeding chosen input
 * to free functions and comparing the results. The word filters come from the shared Wording
 * object, which the fixture's destructor resets so that no filter leaks into a later test. The
 * list of testers is read from the Settings object that the fixture hands to the engine.
 */
#include "core/UtilsChance.h"
#include "core/UtilsCipher.h"
#include "core/text/UtilsText.h"
#include "core/text/Wording.h"
#include "engine/core/BoxCollider.h"
#include "engine/core/Log.h"
#include "engine/storage/DeviceId.h"
#include "engine/storage/Files.h"
#include "engine/storage/Settings.h"

namespace {

struct UtilsTest : testing::Test {
  ~UtilsTest() override { Wording::Instance() = {}; }
  engine::Engine engine;
  engine::Settings& settings =
      engine.Provide(std::make_unique<engine::Settings>("content/settings.conf", testing::TempDir() + "settings.conf"));
};

TEST_F(UtilsTest, TypedTextsAreCleaned) {
  EXPECT_EQ(Utils::ReplaceSpecialCharacter("a,b.c"), "a，b．c");
  EXPECT_EQ(Utils::ReplaceSpecialCharacter("a,b'\\\"", true), "a,b＇￦〃");
  EXPECT_EQ(Utils::ClearEmoji("a😀b👍❤🤔\xFF"), "ab❤🤔");
  EXPECT_EQ(Utils::ReplaceWrongCharacter("  my selection SELECT "), "my ion SELECT");
  // These flags remove the spaces inside the text but not the tab. Words are cut in a single pass:
  // taking drop out of drdropop joins dr and op into a new drop, which stays.
  EXPECT_EQ(Utils::ReplaceWrongCharacter(" a b\tdrdropop", false, true), "ab\tdrop");
}

TEST_F(UtilsTest, WhatPlayersWriteToEachOtherIsReadAsItWasTyped) {
  const std::string typed = "I <3 soup! A table for two (or \"three\"), please: 1=1, it's $5 @ #7.";
  const std::string sent = Utils::CleanWords(" " + typed + "\n");
  EXPECT_EQ(sent.find_first_of("'\"\\"), std::string::npos);
  EXPECT_EQ(Utils::PlainSigns(sent), typed);
  // Full-width signs that the players typed themselves must not come back as ASCII, so the way
  // back has to tell them from the ones CleanWords put in.
  for (const char* text : {"你好，世界！（真的）", "こんにちは！", "안녕, 친구! ￦500", "剑，10,000金！"})
    EXPECT_EQ(Utils::PlainSigns(Utils::CleanWords(text)), text);
}

TEST_F(UtilsTest, EachRowOfAFilterSeesWhatTheRowsBeforeItWrote) {
  Wording::Instance().CursedText = [](const Wording::Replace& replace) {
    // Rows run in order on the same text: bad becomes ugly, which the last row turns into ***. The
    // row with an empty search text is passed over.
    replace("bad", "ugly"), replace("", "never"), replace("ugly", "***");
  };
  Wording::Instance().CursedName = [](const Wording::Replace& replace) { replace("bad", ""); };
  EXPECT_EQ(Utils::ReplaceCursedText("bad, bad"), "***, ***");
  EXPECT_EQ(Utils::ReplaceCursedName("badWolfbad"), "Wolf");
}

TEST_F(UtilsTest, OnlyObjectsAndListsAreValidJson) {
  for (const char* good : {" {} ", "[1]", "{\"a\":[true]}"}) EXPECT_TRUE(Utils::IsValidJson(good)) << good;
  for (const char* bad : {"", "5", "\"{}\"", "{\"a\":}", "{", "[1]}"}) EXPECT_FALSE(Utils::IsValidJson(bad)) << bad;
}

TEST_F(UtilsTest, EncipheredTextsComeBackUnderTheSameKeyOnly) {
  const std::string key = "0123456789abcdef";
  EXPECT_EQ(Utils::Encrypt("", key)->size(), 12u);
  const auto cipher = Utils::Encrypt("{\"영웅\":1}", key);
  ASSERT_TRUE(cipher);
  EXPECT_EQ(Utils::Decrypt(*cipher, key), "{\"영웅\":1}");
  EXPECT_NE(Utils::Decrypt(*cipher, "0123456789abcdeX"), "{\"영웅\":1}");
  engine::LogCapture log;
  EXPECT_FALSE(Utils::Encrypt("text", "short secret"));
  EXPECT_FALSE(Utils::Decrypt("no base64!", key));
  // Neither the short key nor the good one may reach the log when a call fails.
  EXPECT_FALSE(log.Contains("secret") || log.Contains(key));
  EXPECT_EQ(Utils::Decrypt(Utils::Encrypt("äbc")), "äbc");
}

TEST_F(UtilsTest, NumbersAreMaskedAndTurned) {
  EXPECT_EQ(Utils::Decrypt(Utils::Encrypt(int64_t{-5})), -5);
  EXPECT_EQ(Utils::Decrypt(Utils::Encrypt(uint8_t{200})), 200);
  const int32_t ends = static_cast<int32_t>(0x80000001);
  // A turn by 33 counts as 33 - 32 = 1: the top bit of 0x80000001 comes round to the bottom, which
  // gives binary 11.
  EXPECT_EQ(Utils::CircularShiftToLeft(ends, 33), 3);
  EXPECT_EQ(Utils::CircularShiftToRight(3, 1), ends);
}

TEST_F(UtilsTest, DigestsAndRandomTexts) {
  EXPECT_EQ(Utils::MD5HashFunc("abc"), "900150983CD24FB0D6963F7D28E17F72");
  // Before hashing, each UTF-16 unit outside ASCII counts as a question mark: é is one unit and
  // the emoji two, so three in all.
  EXPECT_EQ(Utils::MD5HashFunc("aé😀"), Utils::MD5HashFunc("a???"));
  EXPECT_EQ(Utils::GenerateSHA256NonceFromRawNonce("abc").substr(0, 8), "ba7816bf");
  const std::string nonce = Utils::GenerateRandomString(1000);
  EXPECT_EQ(nonce.size(), 1000u);
  EXPECT_EQ(nonce.find('W'), std::string::npos);
  EXPECT_EQ(Utils::GenerateRandomString(0), "");
  EXPECT_EQ(Utils::GetRandomString(5).size(), 5u);
}

TEST_F(UtilsTest, ChancesAreKept) {
  const auto share = [](auto roll) {
    int good = 0;
    for (int i = 0; i < 10000; ++i) good += roll();
    return good / 10000.0;
  };
  // For 10000 rolls at 0.25 the standard deviation is about 0.0043, so a margin of 0.02 is hardly
  // ever missed by chance.
  EXPECT_NEAR(share([] { return Utils::IsSuccessInChance(0.25f); }), 0.25, 0.02);
  EXPECT_NEAR(share([] { return Utils::IsSuccessInChance(3000, 10000); }), 0.3, 0.02);
  EXPECT_EQ(share([] { return Utils::IsSuccessInChance(1); }), 1);
  EXPECT_EQ(share([] { return Utils::IsSuccessInChance(-0.5f) || Utils::IsSuccessInChance(-1, 0); }), 0);
}

TEST_F(UtilsTest, BoxesFollowScaleAndPlace) {
  engine::SceneObject& object = engine.Create("monster");
  auto& collider = object.AddComponent<engine::BoxCollider>();
  collider.offset = {1, 2};
  collider.size = {4, 2};
  const engine::Rect box = Utils::GetBox(&collider, {2, 1});
  // The scaled centre is (1 * 2, 2 * 1) = (2, 2) and the size (8, 2), so the corner lies at (2 -
  // 4, 2 - 1) = (-2, 1).
  EXPECT_EQ(box, (engine::Rect{-2, 1, 8, 2}));
  object.SetPosition({10, -1, 5});
  EXPECT_EQ(Utils::GetWorldBox(object, box), (engine::Rect{8, 0, 8, 2}));
  EXPECT_EQ(Utils::GetBox(nullptr, {2, 1}), engine::Rect());
}

TEST_F(UtilsTest, TestersAreKnownByTheirDevices) {
  setenv("XDG_DATA_HOME", (testing::TempDir() + "testers").c_str(), 1);
  EXPECT_FALSE(Utils::IsInternalTester());
  settings.Set("tester_devices", "somebody, " + engine::DeviceId(engine::PersistentFolder()));
  EXPECT_TRUE(Utils::IsInternalTester());
  unsetenv("XDG_DATA_HOME");
}

}  // namespace
