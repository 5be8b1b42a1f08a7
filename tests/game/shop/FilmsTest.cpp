/*
 * Plays rewarded videos through the mediator with endings chosen by the test, and collects the
 * numbers that the callback receives: 10 for a film watched, 0 for one that failed, was skipped,
 * stayed silent or was refused. Start builds a new mediator for one network, and Pass moves the
 * engine on so that loading and events can take place. The last two tests put their own networks
 * into the engine to control which events come and in what order.
 */
#include <thread>

#include "data/GlobalData.h"
#include "engine/storage/Settings.h"
#include "game/shop/ADManagerWrapper.h"
#include "game/shop/RewardVideoAdapters.h"
#include "records/Channel.h"
#include "records/Database.h"

namespace {

using Ending = engine::RewardedVideo::Outcome;
using Values = std::vector<int32_t>;

struct Films : testing::Test {
  Films() { engine.Provide(std::make_unique<engine::Settings>("content/settings.conf", testing::TempDir() + "films")); }

  void Start(const std::string& network) {
    // The mediator is reached through one shared instance, so the earlier one is destroyed before
    // the next is made.
    if (ADManagerWrapper::Instance()) ADManagerWrapper::Instance()->object().Destroy(true);
    // The first entry names a network that does not exist, so the mediator has to go on to a later
    // one.
    GlobalData::Instance()._database->cmsDB->configs = {{"aos_ad_1", "unknown"}, {"aos_ad_4", network}};
    engine::SceneObject& object = engine.Create("Films");
    auto& mediator = object.AddComponent<ADManagerWrapper>();
    mediator._ad_admob = &object.AddComponent<RewardVideo_AdMob>();
    mediator._ad_fb = &object.AddComponent<RewardVideo_FacebookAudience>();
    mediator._ad_uads = &object.AddComponent<RewardVideo_EngineAds>();
    Pass(6);
  }
  void Pass(double seconds) {
    // Rounding can add a step: ten times 0.1 taken from 1 leaves a tiny rest, so an eleventh
    // follows.
    for (; seconds > 0; seconds -= 0.1) engine.Advance(0.1);
  }
  void Show() {
    ADManagerWrapper::Show([this](const std::string&, int32_t value) { heard.push_back(value); });
  }

  engine::Engine engine;
  Values heard;
};

TEST_F(Films, EveryFilmAnswersOnceAndMakesRoomForTheNext) {
  for (const char* network : {"iron", "admob", "facebook", "engine"}) {
    Start(network);
    for (const Ending ending : {Ending::Failed, Ending::Silent, Ending::Skipped, Ending::Watched, Ending::Watched}) {
      engine.Get<engine::VideoNetworks>().outcome = ending;
      ASSERT_TRUE(ADManagerWrapper::IsReady()) << network;
      Show();
      // A silent film sends no event, so its 0 comes only when the mediator stops waiting, which
      // the 62 seconds cover.
      Pass(ending == Ending::Silent ? 62 : 1);
    }
    EXPECT_EQ(std::exchange(heard, {}), (Values{0, 0, 0, 10, 10})) << network;
  }
}

TEST_F(Films, WhatCannotBeShownIsRefusedAtOnce) {
  Start("nobody");
  EXPECT_FALSE(ADManagerWrapper::IsReady());
  Show();
  EXPECT_EQ(heard, Values{0});

  Start("iron");
  Show();
  Show();
  // The first 0 is left from the network above. The second is for the second film, refused at once
  // while the first is still playing; that one brings its 10 later.
  EXPECT_EQ(heard, (Values{0, 0}));
  Pass(1);
  EXPECT_EQ(heard, (Values{0, 0, 10}));
}

TEST_F(Films, ARewardAfterTheClosingStillArrives) {
  struct Backwards : engine::RewardedVideo {
    void Start(const Account& account, Events events) override { RewardedVideo::Start(account, told = events); }
    void Show() override {
      // The temporary thread is joined at the end of the statement. Both events thus come from
      // another thread, in this order, and are over before Show returns.
      std::jthread([this] { told.closed(), told.rewarded({}); });
    }
    Events told;
  };
  struct Networks : engine::VideoNetworks {
    std::unique_ptr<engine::RewardedVideo> Open(std::string_view) override { return std::make_unique<Backwards>(); }
  };
  engine.Provide<engine::VideoNetworks>(std::make_unique<Networks>());
  Start("iron");
  Show();
  engine.Advance(0.1);
  // The closing is answered with 0 in the first frame, and the reward still brings its 10 in the
  // next.
  EXPECT_EQ(heard, Values{0});
  engine.Advance(0.1);
  EXPECT_EQ(heard, (Values{0, 10}));
}

TEST_F(Films, OnlyALoadedBannerIsShown) {
  // Static, because the local struct below could not use an ordinary local variable.
  static std::vector<bool> shown;
  struct WithBanners : engine::RewardedVideo {
    void Start(const Account& account, Events events) override { RewardedVideo::Start(account, told = events); }
    void LoadBanner() override { told.banner_loaded(true); }
    void ShowBanner(bool show) override { shown.push_back(show); }
    Events told;
  };
  struct Networks : engine::VideoNetworks {
    std::unique_ptr<engine::RewardedVideo> Open(std::string_view) override { return std::make_unique<WithBanners>(); }
  };
  engine.Provide<engine::VideoNetworks>(std::make_unique<Networks>());
  Start("admob");
  // No banner is loaded yet, so nothing is shown, but the wish is kept: the true arrives when the
  // request loads one.
  ADManagerWrapper::ShowBanner(true);
  ADManagerWrapper::RequestBanner();
  ADManagerWrapper::ShowBanner(false);
  EXPECT_EQ(std::exchange(shown, {}), (std::vector{true, false}));
}

}  // namespace
