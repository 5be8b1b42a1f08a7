/*
 * Checks how GameOption travels between its fields and the stored preferences. Init prepares the
 * option for use, Load reads and corrects stored values, and Save writes them back, but not before
 * something was loaded. Each test gets an engine of its own and shares that engine's option and
 * store.
 */
#include "core/GameOption.h"
#include "engine/storage/Preferences.h"

namespace {

struct GameOptionTest : testing::Test {
  engine::Engine engine;
  engine::Preferences& store = engine.Get<engine::Preferences>();
  GameOption& option = GameOption::Instance();
};

TEST_F(GameOptionTest, ANewDeviceHasTheDefaultsAndSavesOnlyAfterLoading) {
  // Saving first must write nothing, or untouched fields could replace a player's stored choices.
  option.Save();
  EXPECT_FALSE(store.HasKey("MUSIC_VOLUMN"));
  store.SetInt("no_ask_2130", 1);
  option.Init();
  EXPECT_EQ(store.GetInt("no_ask_2130"), 0);
  EXPECT_EQ(option._musicVolume, 100);
  EXPECT_EQ(option._quality, GameOption::GraphicQuality::Fantastic);
  EXPECT_TRUE(option._isWareHouse_Put_AskCount && option._shake_camera && option.IsLight());
  EXPECT_FALSE(option._hide_helm || option._isMoveAttack || option._mute_sfx);
  EXPECT_FLOAT_EQ(option._ambientLight, 0.3f);
}

TEST_F(GameOptionTest, WhatIsSavedIsReadAgain) {
  option.Init();
  option._sfxVolume = 37;
  option._hide_helm = true;
  option._isWareHouse_Get_AskCount = option._isAutoBattle = false;
  option._quality = GameOption::GraphicQuality::Simple;
  option.Save();
  // Switched off above and still stored as 1: fighting by hand does not last through this key.
  EXPECT_EQ(store.GetInt("AUTO_BATTLE"), 1);
  EXPECT_EQ(store.GetInt("TARGET_FRAME_RATE"), 60);
  // A second object, so the values must come from the store and not from memory.
  GameOption read;
  read.Load();
  EXPECT_EQ(read._sfxVolume, 37);
  EXPECT_TRUE(read._hide_helm && read._isAutoBattle);
  EXPECT_FALSE(read._isWareHouse_Get_AskCount || read.IsLight());
}

TEST_F(GameOptionTest, WhoFightsByHandStillDoesAtTheNextStart) {
  store.SetInt("FIGHT_BY_HAND", 1);
  option.Init();
  EXPECT_FALSE(option._isAutoBattle);
}

TEST_F(GameOptionTest, StoredNumbersAreBroughtIntoTheirRange) {
  // Volumes are clamped, 250 to 100 and -7 to 0, but -1 stands for "not set" and gives the default
  // 100.
  for (const auto& [stored, volume] : {std::pair(250, 100), {-7, 0}, {0, 0}, {-1, 100}}) {
    store.SetInt("MUSIC_VOLUMN", stored);
    option.Load();
    EXPECT_EQ(option._musicVolume, volume) << stored;
  }
  store.SetInt("GRAPHICS_QUALITY", 99);
  option.Load();
  EXPECT_EQ(option._quality, GameOption::GraphicQuality::Fantastic);
}

TEST_F(GameOptionTest, OnlyTheLastLoginTokenIsOurOwn) {
  const int32_t first = option.GetLoginToken(), second = option.GetLoginToken();
  EXPECT_TRUE(option.IsSameLoginToken(second));
  EXPECT_FALSE(option.IsSameLoginToken(first));
}

}  // namespace
