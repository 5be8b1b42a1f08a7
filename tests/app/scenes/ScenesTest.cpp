#include "app/AppInitializer.h"
#include "app/scenes/SceneController.h"
#include "app/scenes/Scenes.h"
#include "app/sound/GameSoundManager.h"
#include "data/GlobalData.h"
#include "data/tables/TableFolder.h"
#include "engine/assets/Assets.h"
#include "engine/audio/AudioSource.h"
#include "engine/device/SignIn.h"
#include "engine/net/WebSocket.h"
#include "engine/storage/Preferences.h"
#include "engine/storage/Settings.h"
#include "engine/tween/Moves.h"
#include "engine/ui/Ui.h"
#include "engine/window/Input.h"
#include "game/dungeon/DungeonInfo.h"
#include "records/Player.h"
#include "ui/framework/UIManager.h"

using namespace engine;

namespace {

// Ignores what it hears; the test asks only whether it is still registered.
struct Ear final : ObserverSystem::Listener {
  void OnEvent(const ObserverSystem::Msg::Base&) override {}
};

// Logo is an empty scene and serves as a place to arrive at. WorldRegion needs its UIManager,
// which the back key test asks for the panel.
struct ScenesTest : testing::Test {
  ScenesTest() {
    engine.Provide(std::make_unique<Settings>("content/settings.conf", testing::TempDir() + "scenes_settings"));
    engine.Provide(std::make_unique<WebSocketMaker>());
    engine.Get<Ui>();
    engine.DefineScene("Start", [this] { engine.Create("Start").AddComponent<Scene_Start>(); });
    engine.DefineScene("Logo", [] {});
    engine.DefineScene("FieldStage", [this] { engine.Create("Field").AddComponent<Scene_FieldStage>(); });
    engine.DefineScene("WorldRegion", [this] {
      engine.Create("UI").AddComponent<UIManager>();
      engine.Create("Village").AddComponent<Scene_WorldRegion>();
    });
  }
  void Frames(int count, double seconds = 0.02) {
    while (count-- > 0) engine.Advance(seconds);
  }
  // Asks for the scene as the game does, then gives the load three short frames, 0.06 seconds, to
  // take place.
  void GoTo(const char* scene) {
    SceneController::LoadScene(scene);
    Frames(3);
  }
  Engine engine;
};

TEST_F(ScenesTest, OnlyTheFirstLaunchTellsTheStory) {
  engine.LoadScene("Start");
  // 49 frames of 0.1 make 4.9 seconds, in which the story still runs; five more make 5.4 and it
  // has given way to Logo.
  Frames(49, 0.1);
  EXPECT_EQ(engine.SceneName(), "Start");
  Frames(5, 0.1);
  EXPECT_EQ(engine.SceneName(), "Logo");

  // The first run has left its mark in the preferences, so this time Start moves on within 0.06
  // seconds.
  engine.LoadScene("Start");
  Frames(3);
  EXPECT_EQ(engine.SceneName(), "Logo");

  engine.Get<Preferences>().DeleteKey("IsFirstOpen");
  engine.LoadScene("Start");
  Frames(3);
  EXPECT_EQ(engine.SceneName(), "Start");
  // Without the key the story is back, and far less than its five seconds have passed: it is the
  // touch that ends it.
  engine.Get<Input>().Press(0, {5, 5});
  Frames(3);
  EXPECT_EQ(engine.SceneName(), "Logo");
}

TEST_F(ScenesTest, ASceneLeavesNothingBehind) {
  GoTo("WorldRegion");
  ASSERT_TRUE(IsInVillage());
  DungeonInfo::Instance()._dungeonType = EDungeonType::Field;
  SceneObject& lasting = engine.Create("Lasting");
  // The tween's object outlives the load, so the tween must be stopped by the change of scene
  // itself and not by the end of its target.
  lasting.SurviveSceneLoads();
  const Tween tween = MoveXTo(lasting, 5, 100);
  Ear ear;
  ObserverSystem::Handler::RegListner(&ear, EType::OnHUDNotice);
  // Both values differ from the expected 1 and 0.02, so the checks below prove that the load sets
  // them back.
  engine.clock.time_scale = 0;
  engine.clock.fixed_step = 0.5f;

  // Loading the same scene again is the hard case: the old village script goes while a new one
  // comes, and the end of the old must not undo what the new one has set.
  GoTo("WorldRegion");
  EXPECT_TRUE(IsInVillage()) << "the new scene's script";
  EXPECT_FALSE(tween.IsRunning());
  EXPECT_EQ(DungeonInfo::Instance()._dungeonType, EDungeonType::None) << "a run ends with its scene";
  EXPECT_FALSE(ObserverSystem::Handler::HasListner(&ear));
  EXPECT_EQ(engine.clock.time_scale, 1);
  EXPECT_EQ(engine.clock.fixed_step, 0.02f);
}

TEST_F(ScenesTest, TheVillagesMusicEndsWithIt) {
  TableFolder::ReadAll();
  const auto is_heard = [&] {
    return std::ranges::any_of(engine.FindAll<AudioSource>(),
                               [](const AudioSource* source) { return source->IsPlaying() && source->volume > 0; });
  };
  GoTo("WorldRegion");
  // The clip may load in the background. The loop below waits for the inbox and advances a frame
  // until no asset is loading; without it nothing might sound yet.
  GameSoundManager::Instance().PlayMusic(sound::BGM_Login, 0.5f, true, 0);
  while (engine.Get<Assets>().IsLoading()) engine.inbox.Wait(std::chrono::seconds(1)), Frames(1);
  Frames(10);
  ASSERT_TRUE(is_heard());
  GoTo("Logo");
  Frames(60);
  EXPECT_FALSE(is_heard());
}

TEST_F(ScenesTest, TheLoginsMusicGoesOnIntoTheChoiceOfHeroes) {
  TableFolder::ReadAll();
  GoTo("Logo");
  // With a fade of 5 the music is still rising when the scene changes. Ten frames of 0.5 seconds
  // then let it reach the requested 0.5, which fails if the change leaves it stuck halfway.
  GameSoundManager::Instance().PlayMusic(sound::BGM_Login, 0.5f, true, 5);
  while (engine.Get<Assets>().IsLoading()) engine.inbox.Wait(std::chrono::seconds(1)), Frames(1);
  Frames(10);
  GoTo("WorldRegion");
  for (int i = 0; i < 10; ++i) engine.Advance(0.5);
  EXPECT_EQ(GameSoundManager::Instance().CurrentMusicSource()->volume, 0.5f);
}

TEST_F(ScenesTest, TheBackKeyAsksWhetherToLeave) {
  GoTo("WorldRegion");
  engine.Get<Input>().Press(Key::Back);
  Frames(30);
  EXPECT_TRUE(UIManager::Instance()->IsShowingPanel(EUIPanelType::Panel_AskEscape));
}

TEST_F(ScenesTest, NobodyEntersTheFieldWithoutAHeroAndALine) {
  GoTo("FieldStage");
  // GoTo covers the load of FieldStage; these frames are for the second load, with which the scene
  // sends the player back.
  Frames(3);
  EXPECT_EQ(engine.SceneName(), "WorldRegion");
}

TEST_F(ScenesTest, LoggingOutForgetsThePlayerAndAsksAgain) {
  GoTo("WorldRegion");
  Preferences& preferences = engine.Get<Preferences>();
  preferences.SetInt("SERVER_GROUP_ID", 2);
  GlobalData::Instance()._selected_player = std::make_shared<DBGame_tb_player>();
  engine.Get<SignIn>().SignInWithToken("token", {});
  Frames(1);
  ASSERT_NE(engine.Get<SignIn>().CurrentUser(), nullptr);
  EXPECT_FALSE(AppInitializer::Instance().IsLinkedFirebaseUser()) << "a guest";

  // Leaves the server group alone and asks for no login window, unlike LogoutProcess below, which
  // also drops the user and the chosen hero.
  AppInitializer::Instance().AppDestroy(false, true);
  EXPECT_EQ(preferences.GetInt("SERVER_GROUP_ID"), 2) << "to choose another hero is no sign-out";
  EXPECT_FALSE(preferences.HasKey("SHOWLOGINWINDOW"));
  AppInitializer::Instance().LogoutProcess();
  EXPECT_EQ(engine.Get<SignIn>().CurrentUser(), nullptr);
  EXPECT_EQ(GlobalData::Instance()._selected_player, nullptr);
  EXPECT_EQ(preferences.GetInt("SHOWLOGINWINDOW"), 1);
  EXPECT_FALSE(preferences.HasKey("SERVER_GROUP_ID"));
}

}  // namespace
