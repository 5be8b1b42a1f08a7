/*
 * Holds the states that come before the login, each a routine that ends by changing to the next.
 * Loading brings in assets, sprites and tables behind a progress bar. Init readies the language,
 * drops an old realtime connection and asks the channel server for a sign of life; only a good
 * answer leads on, any other loads the Logo scene anew. The sign-in state then waits for the
 * service and raises the flag that CoLogin waits for.
 */
#include "app/logo/LogoStates.h"

#include "app/AppInitializer.h"
#include "app/assets/ResourceManager.h"
#include "app/scenes/SceneController.h"
#include "core/Analytics.h"
#include "core/time/ProcessTimeChecker.h"
#include "data/GlobalData.h"
#include "data/tables/TableManager.h"
#include "engine/core/Engine.h"
#include "engine/device/Attribution.h"
#include "engine/device/Device.h"
#include "engine/graphics/Drawings.h"
#include "engine/net/Http.h"
#include "engine/storage/Settings.h"
#include "game/realtime/QvClient.h"
#include "net/http/ServerUrl.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/panels/UIPanel_LoadAsset.h"

using namespace engine;

// ---- Loading ----

Task<> Scene_LogoState_Loading::CoLoading() {
  // Reports one step in three places. Each step number needs its own setting: step 3 reads
  // "attribution_loading_3" and logs "loading_3".
  const auto track = [this](int step) {
    engine().Get<Attribution>().Track(engine().Get<Settings>().Text("attribution_loading_" + std::to_string(step)));
    Analytics::LogEvent("loading_" + std::to_string(step));
    ProcessTimeChecker::Check(step, true);
  };
  EditorDebug::Log("Scene_LogoState_Loading Enter");
  // Must come before the first track, which already takes a time.
  ProcessTimeChecker::Reset();
  track(1);
  co_await Until([] { return UIManager::Instance() != nullptr; });
  UIManager& panels = *UIManager::Instance();
  panels.ShowLoadAssetProgress(0, 0, 0, "Initializing");
  // Lets a frame end with the new text before the next piece of work begins.
  co_await EndOfFrame();

  ResourceManager& resources = ResourceManager::Instance();
  resources.LoadAssetRefContainer();
  track(2);
  const AssetRefContainer& assets = resources.AssetRefContainer();
  // The size is a share from 0 to 1 despite its name, and 1 means done. If it is there already,
  // the whole wait is skipped.
  if (assets.GetDownloadSize() < 1) {
    panels.ShowLoadAssetProgress(0, 0, 0, "Checking");
    co_await EndOfFrame();
    while (assets.GetDownloadSize() < 1) {
      const uint64_t loaded = assets.GetDownloadedBytes(), total = assets.GetTotalBytes();
      // The bytes can be complete while the share is still below 1; the text then changes from
      // "Downloading" to "Checking".
      panels.ShowLoadAssetProgress(assets.GetDownloadSize(), static_cast<int64_t>(loaded), static_cast<int64_t>(total),
                                   loaded < total ? "Downloading" : "Checking");
      co_await EndOfFrame();
    }
    // Gives the bar time to glide to its end before it is set back for the next phase.
    co_await Seconds(UIPanel_LoadAsset::DELAY_TWEEING);
    co_await EndOfFrame();
  }

  panels.ShowLoadAssetProgress(0, 0, 0, "Loading");
  co_await EndOfFrame();
  panels.ShowLoadAssetProgress(0.5f);  // a tenth for each of the five containers
  track(3);
  co_await engine().Get<Drawings>().Load("ui/sprites");  // what all screens are made of
  panels.ShowLoadAssetProgress(0.6f);
  co_await panels.GetPanel(EUIPanelType::Panel_Logo);
  panels.ShowLoadAssetProgress(0.7f);
  track(4);
  panels.ShowLetterBox();
  resources.LoadTables();
  panels.ShowLoadAssetProgress(1);
  co_await Seconds(UIPanel_LoadAsset::DELAY_TWEEING);
  co_await EndOfFrame();
  track(5);
  panels.HideLoadAssetProgress();
  pFsm().ChangeState(ESceneLogoState::Init);
}

// ---- Init ----

Task<> Scene_LogoState_Init::CoInit() {
  co_await EndOfFrame();
  // Reads the flag and clears it in one step, so one change of language is handled once, however
  // often this state is entered.
  if (std::exchange(GlobalData::Instance()._isChangedLanguage, false)) UIManager::Instance()->OnChangedLanguage();
  co_await EndOfFrame();
  TableManager::Load_Language();
  co_await Until([] { return TableManager::pIsLoad_ResourceTable_Success(); });
  co_await EndOfFrame();
  // Only asks for the end of the connection; COChangeScene later waits for it before it connects
  // again.
  if (QvClient* client = QvClient::Instance()) client->Disconnect();
  UIManager::Instance()->ShowWaitGlobal(false);
  HttpRequest request;
  request.url = ServerUrl(engine().Get<Settings>().Text("channel_host"), "12210", "/health-check");
  engine().Get<HttpClient>().Send(request, Bind(this, &Scene_LogoState_Init::OnHealthChecked));
}

// Tells three cases apart. Success goes on. A request that did not finish has no status to show,
// so the device's own alert speaks of the network. One that finished with an error shows its
// status code, as in "CODE : 503". Both failures start over once the player has answered.
void Scene_LogoState_Init::OnHealthChecked(const HttpResponse& response) {
  if (response.Succeeded()) return pFsm().ChangeState(ESceneLogoState::SignIn);
  const auto restart = [] { SceneController::LoadScene("Logo"); };
  if (response.state != HttpState::Finished) {
    LogError("app", "NO Response! Check Internet");
    engine().Get<Device>().Alert("Network Error", "Please Check Your Internet.", {"Ok"},
                                 [restart](size_t) { restart(); });
    return;
  }
  LogError("app", "채널서버를 점검하세요.");  // look after the channel server
  UIManager::Instance()->ShowMessageBox(
      TableManager::GetString(335 /* The line was cut */) + "\nCODE : " + std::to_string(response.status),
      EMessageBoxType::OK, [restart](bool) { restart(); });
}

// ---- Sign-in service ----

Task<> Scene_LogoState_InitSignIn::CoSignIn() {
  AppInitializer& app = AppInitializer::Instance();
  co_await Until([&app] { return app._signin_init; });
  Analytics::LogEvent("app_open");
  Analytics::SetCurrentScreen("Logo", "Start");
  // Has to be set before the login can get past its wait in CoLogin.
  app._signin_auth = true;
  pFsm().ChangeState(ESceneLogoState::Login);
}
