/*
 * Brings the app up in steps and takes the signed-in state down again. Init, InitGame and the push
 * part of InitIAP each keep a flag, set before their work begins, so that repeated calls do not
 * repeat it. The push service feeds its ids and tokens into GlobalData, while OnFrame copies into
 * a field whether sign-in is ready. LogoutProcess goes through AppDestroy, which removes the
 * dungeon, cameras and panels before it clears the data behind them.
 */
#include "app/AppInitializer.h"

#include "app/Connections.h"
#include "app/camera/CameraManager.h"
#include "app/camera/SpriteOrderLayer.h"
#include "app/sound/GameSoundManager.h"
#include "core/GameOption.h"
#include "data/GlobalData.h"
#include "data/tables/TableManager.h"
#include "engine/core/Engine.h"
#include "engine/core/Finisher.h"
#include "engine/core/Log.h"
#include "engine/device/Attribution.h"
#include "engine/device/Device.h"
#include "engine/device/Push.h"
#include "engine/device/SignIn.h"
#include "engine/storage/Preferences.h"
#include "engine/storage/Settings.h"
#include "engine/window/Window.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/hero/PlayerAutoOption.h"
#include "game/hero/looks/HeroPartsChanger.h"
#include "game/party/NetPlayerClient.h"
#include "game/realtime/QvClient.h"
#include "game/shop/ADManagerWrapper.h"
#include "game/shop/InAppManager.h"
#include "ui/framework/UIManager.h"

using namespace engine;

static constexpr std::array SignInLinkProviders{"google", "facebook", "twitter", "apple"};

// An empty id or token leaves the earlier one in place, so a partial report wipes nothing. The
// subscribed flag has no such empty state and is taken over each time.
static void PushSubscriptionObserver(const Push::Subscription& subscription) {
  GlobalData& data = GlobalData::Instance();
  if (!subscription.user_id.empty()) data._push_user_id = subscription.user_id;
  if (!subscription.token.empty()) data._push_token = subscription.token;
  data._push_subscribed = subscription.subscribed;
}

AppInitializer& AppInitializer::Instance() { return LastingInstance<AppInitializer>("AppInitializer"); }

void AppInitializer::Init() {
  if (isInitialized) return;
  isInitialized = true;
  ConnectFoundation();
  engine().Get<Attribution>().Start(engine().Get<Settings>().Text("attribution_app"));
  engine().scheduler.Run(Segment::Slow, this, CoCheckInternet());
  GameOption::Instance().Init();
  PlayerAutoOption::Instance().Init();
  PetOption::Instance().Init();
  // Reads the option that GameOption's Init has just prepared, so it must stay below that call.
  engine().Get<FrameTimer>().SetTarget(GameOption::Instance()._targetFrameRate);
  GlobalData::Instance()._fixedDeltaTime_1 = engine().clock.fixed_step;
}

void AppInitializer::OnStarted() {
  engine().clock.time_scale = 1;
  GameSoundManager::Instance();
  SpriteOrderLayer::NameLayers();
  object().AddComponent<QvClient>();
  NetPlayerClient::Instance();
}

void AppInitializer::OnFrame() { _signin_init = engine().Get<SignIn>().IsReady(); }

// Has no end of its own. The pause sits in the loop's step, so `continue` passes through it as
// well and a reachable host is asked again after three seconds.
Task<> AppInitializer::CoCheckInternet() {
  co_await Until([] { return TableManager::pIsLoad_StringTable_Success(); });
  for (;; co_await Seconds(3)) {
    if (engine().Get<Device>().CanReach(engine().Get<Settings>().Text("channel_host"))) continue;
    LogError("app", "NO Response! Check Internet");
    // Waiting for the answer keeps a second alert from opening over the first.
    Job<> answered;
    engine().Get<Device>().Alert("Network Error", "Please Check Your Internet.", {"Ok"}, Finisher(answered));
    co_await answered;
  }
}

void AppInitializer::InitIAP() {
  // Later logins skip this block, but still reach the purchasing call below it.
  if (!std::exchange(_init_push_notification, true)) {
    Push& push = engine().Get<Push>();
    push.Start(engine().Get<Settings>().Text("push_app"), Bind(this, [this](const Push::Subscription& changed) {
                 PushSubscriptionObserver(changed);
                 engine().Get<Push>().ClearShown();
               }));
    // The callback hears of changes; what the service knows already is taken over here.
    PushSubscriptionObserver(push.Current());
  }
  InAppManager::Instance().InitializePurchasing();
}

void AppInitializer::InitAdManager() {
  // Logins repeat, so the check keeps a second component from being added.
  if (!ADManagerWrapper::Instance()) object().AddComponent<ADManagerWrapper>();
}

// A repeated call starts no routine: it reports 1 with an empty text within the call. A null
// callback is accepted on both paths.
void AppInitializer::InitGame(std::function<void(float, const std::string&)> onComplete) {
  if (!std::exchange(isInitialized_game, true)) {
    StartRoutine(CoInitGame(std::move(onComplete)));
  } else if (onComplete) {
    onComplete(1, "");
  }
}

Task<> AppInitializer::CoInitGame(std::function<void(float, const std::string&)> onComplete) {
  // Calling an empty std::function throws, so one that does nothing takes its place.
  if (!onComplete) onComplete = [](float, auto&) {};
  // The same words in Korean, since no text may have been read yet.
  onComplete(0, TableManager::pLanguageType() == ELanguage::Korean ? "데이터 불러오는 중..." : "Loading...");
  // Gives up a frame, so that the text can be drawn before the hero's parts are prepared.
  co_await NextFrame();
  co_await HeroPartsChanger::Init();
  co_await NextFrame();
  onComplete(1, "");
}

// Searches for the known names inside the provider's name: "Google.com" becomes "google.com" and
// matches "google", while "password" matches none. Nobody signed in counts as not linked.
bool AppInitializer::IsLinkedFirebaseUser() const {
  const SignIn::User* user = engine().Get<SignIn>().CurrentUser();
  if (!user) return false;
  // The provider is taken by value, since lower-casing must not alter the user's own list. The
  // letter is an unsigned char because std::tolower is undefined for negative values other than
  // EOF.
  return std::ranges::any_of(user->providers, [](std::string provider) {
    std::ranges::transform(provider, provider.begin(), [](unsigned char letter) { return std::tolower(letter); });
    return std::ranges::any_of(SignInLinkProviders,
                               [&](const char* known) { return provider.find(known) != std::string::npos; });
  });
}

// BackToLogo has already called ClearPlayer when it comes here, and AppDestroy calls it again, so
// ClearPlayer must bear being run twice in a row.
void AppInitializer::LogoutProcess() {
  engine().Get<SignIn>().SignOut();
  AppDestroy(true, true);
}

void AppInitializer::AppDestroy(bool clear_all_data, bool disconnect_to_gameserver) {
  DungeonInfo::Destroy();
  if (CameraManager* camera = CameraManager::Instance()) camera->DestroyAll();
  if (UIManager* panels = UIManager::Instance()) panels->DestroyAll();
  GlobalData::Instance().ClearPlayer();
  if (clear_all_data) GlobalData::Instance().Clear();
  // Stands above the early return, so that disconnecting depends on its own flag and not on
  // clear_all_data.
  if (QvClient* client = QvClient::Instance(); client && disconnect_to_gameserver) client->Disconnect();
  if (!clear_all_data) return;  // only another hero is to be chosen: the player stays signed in, and in this village
  Preferences& preferences = engine().Get<Preferences>();
  preferences.SetInt("SHOWLOGINWINDOW", 1);
  preferences.DeleteKey("SERVER_GROUP_ID");
  preferences.Save();
}

void AppInitializer::OnDestroyed() {
  if (QvClient* client = QvClient::Instance()) client->Disconnect();
  TableManager::Destroy();
  GameOption::Instance().Save();
}
