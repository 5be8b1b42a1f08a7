/*
 * Plays music, effects and voices through GameSoundManager and looks at the engine's audio sources
 * to see what really sounds and how loud. The fixture reads the tables and loads the clips
 * beforehand, so that a request can be answered within its own call. Tests then advance the clock
 * by hand to pass through fades, clip lengths and waiting times. Volumes are compared exactly, so
 * a leftover sound fails a test just as a missing one does.
 */
#include "app/assets/AssetRefContainer.h"
#include "app/sound/GameSoundManager.h"
#include "app/sound/MusicTrack.h"
#include "core/GameOption.h"
#include "data/GlobalData.h"
#include "engine/tween/Tween.h"
#include "enums/Resource.h"
#include "records/Player.h"
#include "ui/framework/panels/UIPanel_Loading.h"

using namespace engine;

namespace {

struct GameSoundTest : testing::Test {
  Engine engine;
  std::vector<std::shared_ptr<AudioClip>> loaded;  // so that everything sounds in the same call
  GameSoundManager* sounds = nullptr;

  GameSoundTest() {
    // A static, so the tables are read once for the whole run of tests and not again for each
    // fixture.
    static const bool read = (TableFolder::ReadAll(), true);
    EXPECT_TRUE(read);
    auto& assets = engine.Provide(std::make_unique<Assets>(std::make_unique<FolderSource>("content")));
    for (const std::string& id : assets.IdsBelow("sounds/"))
      if (!id.ends_with("names")) loaded.push_back(assets.LoadNow<AudioClip>(id));
    sounds = &GameSoundManager::Instance();
    engine.Advance(1);
  }
  // What sounds now, with its volume.
  std::map<std::string, float> Heard(const char* tag = "SoundEffect") {
    // Keyed by the clip's name: two sources with the same clip show up as one entry. A source at
    // volume 0 still counts as long as it plays, which is how a starting fade is seen.
    std::map<std::string, float> heard;
    for (const AudioSource* source : engine.FindAll<AudioSource>())
      if (source->object().tag == tag && source->IsPlaying() && !source->mute)
        heard[source->clip->Name()] = source->volume;
    return heard;
  }
  std::map<std::string, float> Music() { return Heard("MusicEffect"); }
  // Lets everything end.
  void Rest() {
    // Ten seconds in steps of a half, longer than the fades used here.
    for (int i = 0; i < 20; ++i) engine.Advance(0.5);
  }
};

using Volumes = std::map<std::string, float>;
const std::string kLogin = "sounds/music_login.ogg", kIndoors = "sounds/music_indoors.ogg";

TEST_F(GameSoundTest, OneTrackTakesThePlaceOfTheOther) {
  sounds->PlayMusic(sound::BGM_Login, 0.5f, true, 4);
  // A fade begins at silence: the track plays at once, but its volume is 0 until time passes.
  EXPECT_EQ(Music(), (Volumes{{kLogin, 0}}));
  Rest();
  EXPECT_EQ(Music(), (Volumes{{kLogin, 0.5f}}));
  // Asking for the track that already plays neither restarts it nor changes its volume, although
  // no volume is given here.
  sounds->PlayMusic(sound::BGM_Login);
  EXPECT_EQ(Music(), (Volumes{{kLogin, 0.5f}}));

  // Without a fade the new track is at 0.4 at once. The old one still sounds beside it and is gone
  // only after the rest.
  sounds->PlayMusic(sound::BGM_Smith, 0.4f, true, 0);
  EXPECT_EQ(Music(), (Volumes{{kLogin, 0.5f}, {kIndoors, 0.4f}}));
  Rest();
  EXPECT_EQ(Music(), (Volumes{{kIndoors, 0.4f}}));
}

TEST_F(GameSoundTest, AStoppedTrackBeginsAgainOnlyAfterInit) {
  sounds->PlayMusic(sound::BGM_Login, 0.5f, true, 0);
  sounds->StopAllMusic(1);
  Rest();
  // The same request is ignored after a stop, until Init makes the manager accept it again.
  sounds->PlayMusic(sound::BGM_Login, 0.5f, true, 0);
  EXPECT_FALSE(sounds->IsPlayingMusic());
  sounds->Init();
  sounds->PlayMusic(sound::BGM_Login, 0.5f, true, 0);
  EXPECT_TRUE(sounds->IsPlayingMusic());
  Rest();
  EXPECT_EQ(Music(), (Volumes{{kLogin, 0.5f}}));
}

TEST_F(GameSoundTest, HushedMusicComesBackAsItWas) {
  sounds->PlayMusic(sound::BGM_Smith, 0.5f, true, 0);
  Rest();
  // Half a second into a fade of 5 both tracks are on their way. Killing the tweens would leave
  // them there; RestoreAll has to bring the new one to 0.4 and let the old one end.
  sounds->PlayMusic(sound::BGM_Login, 0.4f, true, 5);
  engine.Advance(0.5);
  KillAllTweens(engine);  // as a change of scene does
  MusicTrack::RestoreAll(1);
  Rest();
  EXPECT_EQ(Music(), (Volumes{{kLogin, 0.4f}}));
  MusicTrack::RestoreAll(5);
  // Comes while the five-second fade of RestoreAll is running and has to win over it: half a
  // second later the music is silent, but still playing.
  sounds->SetMusicVolume(0);
  engine.Advance(0.5);
  EXPECT_EQ(Music(), (Volumes{{kLogin, 0}}));
  // The track still knows the 0.4 it was asked for; setting the volume to 0 has not replaced it.
  MusicTrack::RestoreAll(1);
  Rest();
  EXPECT_EQ(Music(), (Volumes{{kLogin, 0.4f}}));
}

TEST_F(GameSoundTest, TheNewestRequestWinsOverOneThatStillLoads) {
  // New assets in place of the preloaded ones, so that the clips must load again and can be held
  // back.
  auto& assets = engine.Provide(std::make_unique<Assets>(std::make_unique<FolderSource>("content")));
  assets.Hold();
  sounds->PlayMusic(sound::BGM_Login, 0.5f, true, 0);
  sounds->PlayMusic(sound::BGM_Smith, 0.5f, true, 0);
  // The newer request gets its clip first and the older one last. The late arrival must not push
  // the newer track out.
  assets.Release("sounds/music_indoors");
  assets.Release("sounds/music_login");
  engine.Advance(0.1);
  EXPECT_EQ(Music(), (Volumes{{kIndoors, 0.5f}}));
}

TEST_F(GameSoundTest, EffectsFollowTheirGuardsAndVolumes) {
  GameOption& option = GameOption::Instance();
  // Half of the full 100, so an effect with no ratio of its own sounds at 0.5 and one with the
  // ratio 0.5 at 0.25.
  option._sfxVolume = 50;
  const std::string click = "sounds/click.ogg", tick = "sounds/tick.ogg";
  auto& loading = *engine.Get<engine::LayoutFiles>().Make("Panel_Loading")->GetComponent<UIPanel_Loading>();
  const auto by_table = [&] {
    sounds->PlaySFXWithTableNoTask(sound::UI_Popup_Btn_Common, {.multi_volume_ratio = 0.5f});
  };
  const auto by_id = [&] { sounds->PlaySFX(GameSound::ui_btn_common); };
  const auto anyway = [&] { sounds->PlaySFX(sound::UI_Popup_Btn_Common); };

  // The loading panel silences the first two ways to play but not the third, while muting silences
  // the table's way and the third.
  const struct {
    std::function<void()> play;
    bool mute, loading;
    Volumes heard;
  } cases[] = {{by_table, false, false, {{click, 0.25f}}},
               {by_table, false, true, {}},
               {by_table, true, false, {}},
               {by_id, false, false, {{tick, 0.05f}}},
               {by_id, false, true, {}},
               {anyway, false, true, {{click, 0.5f}}},
               {anyway, true, false, {}}};
  for (const auto& one : cases) {
    // Lets the effect of the case before end, as it would otherwise be counted in this one.
    Rest();
    option._mute_sfx = one.mute;
    one.loading ? loading.Show() : loading.Hide();
    one.play();
    // The distance from the start of the array is the number of the case, shown when it fails.
    EXPECT_EQ(Heard(), one.heard) << &one - cases;
  }
}

TEST_F(GameSoundTest, TheSameClipBeginsAtMostTwiceInItsLength) {
  const auto source = sounds->PlaySFXWithTable(sound::Quest_Reward, {});
  ASSERT_TRUE(source.Done());
  AudioSource& played = **source.Result();
  const double length = played.clip->Seconds();
  // Stopped by hand so that IsPlaying tells below whether a later request has started this same
  // source again.
  played.Stop();
  // At 0.4 of the clip's length a repeat is dropped. Another 0.2 makes 0.6, past the half, and it
  // is let through.
  engine.Advance(length * 0.4);
  sounds->PlaySFXWithTableNoTask(sound::Quest_Reward);
  EXPECT_FALSE(played.IsPlaying());
  engine.Advance(length * 0.2);
  sounds->PlaySFXWithTableNoTask(sound::Quest_Reward);
  EXPECT_TRUE(played.IsPlaying());
}

TEST_F(GameSoundTest, ClipsStayWhileTheyAreUsed) {
  // Adds up the owners of the loaded clips. The first play may add references that are kept; a
  // second one must not add more, or clips would pile up users.
  const auto play = [&] {
    sounds->PlaySFX(GameSound::ui_btn_common);
    sounds->StopAllSfx();
    return std::accumulate(loaded.begin(), loaded.end(), 0l,
                           [](long sum, auto& clip) { return sum + clip.use_count(); });
  };
  const long uses = play();
  EXPECT_EQ(play(), uses);
}

TEST_F(GameSoundTest, VoicesWaitForEachOther) {
  const auto speak = [&] {
    // Clears the earlier voice first, so a result of true means a new one. The second call below
    // is still refused: stopping a voice does not shorten the wait.
    sounds->StopAllSfx();
    sounds->PlaySFX(GameSound::voice_stand);
    return !Heard().empty();
  };
  EXPECT_FALSE(speak());  // nobody is playing
  GlobalData::Instance()._selected_player = std::make_shared<DBGame_tb_player>();
  Rest();
  EXPECT_TRUE(speak());
  EXPECT_FALSE(speak());
  Rest();
  EXPECT_TRUE(speak());
}

TEST_F(GameSoundTest, ASoundStaysAtItsObject) {
  SceneObject& fire = engine.Create("Fire");
  EXPECT_TRUE(sounds->AttachSound(fire, sound::Quest_Reward, 6).Result().value_or(false));
  EXPECT_EQ(Heard().size(), 1u);
  sounds->MuteSfx(true);
  EXPECT_EQ(Heard().size(), 0u);
  // The fallback is the opposite of the expected answer here and above, so a task without a result
  // fails the test too.
  EXPECT_FALSE(sounds->AttachSound(fire, sound::None).Result().value_or(true));
}

}  // namespace
