/*
 * Runs the login as a chain of routines, each of which starts the next. CoPrepare loads the server
 * list and the configuration and may show a notice, then DecideLogin picks a remembered login
 * type, the login window or a guest. Once a server group is chosen, CoLogin signs in. Success
 * leads through FindLoginGate to the next scene, failure back to the login window. The class has
 * no fields: what the steps share lies in the preferences, the channel record and the login type
 * of UIPanel_Login.
 */
#include "app/logo/LoginState.h"

#include "app/AppInitializer.h"
#include "app/assets/ResourceManager.h"
#include "app/logo/Credentials.h"
#include "app/scenes/SceneController.h"
#include "app/sound/GameSoundManager.h"
#include "core/Analytics.h"
#include "data/GlobalData.h"
#include "data/tables/TableManager.h"
#include "engine/core/Finisher.h"
#include "engine/core/Log.h"
#include "engine/device/Attribution.h"
#include "engine/device/Device.h"
#include "engine/storage/Preferences.h"
#include "engine/storage/Settings.h"
#include "enums/Resource.h"
#include "game/realtime/QvClient.h"
#include "net/http/WebClient.h"
#include "records/Account.h"
#include "records/Channel.h"
#include "records/Database.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/panels/UIPanel_Login.h"
#include "ui/framework/panels/UIPanel_NoticeBox.h"

using namespace engine;
using LoginType = UIPanel_Login::LoginType;

static DBCMS& Channel() { return *GlobalData::Instance()._database->cmsDB; }
static UIManager& Panels() { return *UIManager::Instance(); }

void Scene_LogoState_Login::Enter(const StateParameters&) {
  static_cast<Scene_Logo*>(Scene_Base::Instance())->ShowTitleShinyEffect1();
  MusicLogin();
  ResourceManager::Instance().InitIconContainer();  // the village wants the icons: they come while the player chooses
  StartRoutine(CoPrepare());
}

void Scene_LogoState_Login::MusicLogin() {
  GameSoundManager& sounds = GameSoundManager::Instance();
  sounds.StopAllMusic(1);
  sounds.Init();
  sounds.PlayMusic(sound::BGM_Login, 0.5f, true, 5);
}

// ---- What the channel server has to say ----

static void TellAndLeave(int32_t text, const char* scene) {
  Panels().ShowWaitGlobal(false);
  Panels().ShowMessageBox(TableManager::GetString(text), EMessageBoxType::OK,
                          [scene](bool) { SceneController::LoadScene(scene); });
}

// The two loads run one after the other, and `loaded` holds the result of the latest. Part means
// repairs only for the server list; for the configuration it lets the login go on, just without a
// notice.
Task<> Scene_LogoState_Login::CoPrepare() {
  const Ref<UIPanel_NoticeBox> notice_box =
      co_await Panels().GetPanel<UIPanel_NoticeBox>(EUIPanelType::Panel_NoticeBox);
  using enum WebClient::Loaded;
  Job<WebClient::Loaded> servers, config;
  Panels().ShowWaitGlobal(true);
  WebClient::Instance().LoadServers(Finisher(servers));
  WebClient::Loaded loaded = co_await servers;
  if (loaded == Part) co_return TellAndLeave(453 /* Closed for repairs */, "Maintenance");
  if (loaded == All) {
    WebClient::Instance().LoadConfig(Finisher(config));
    loaded = co_await config;
  }
  // Without the settings nobody knows whether this version may play, or anybody at all.
  if (loaded == Nothing) co_return TellAndLeave(335 /* The line was cut */, "Logo");
  Panels().ShowWaitGlobal(false);
  const auto notice = loaded == All ? LoginNotice(Channel()) : std::nullopt;
  // A notice box that could not be had must not stop the login, so this goes straight on.
  if (!notice || !notice_box) co_return DecideLogin();
  notice_box->SetNotice(*notice, !MustNoticeStay(Channel()));
  notice_box->Show();
  // The login goes on only from here once a notice is shown; without this the scene would stay
  // where it is.
  notice_box->AfterClose(Bind(this, &Scene_LogoState_Login::DecideLogin));
}

// ---- Who plays, and where ----

void Scene_LogoState_Login::DecideLogin() {
  engine().Get<Attribution>().Track(engine().Get<Settings>().Text("attribution_login"));
  Preferences& preferences = engine().Get<Preferences>();
  // The request holds for one time only. It is deleted together with the saved type, so that the
  // next start does not ask again or fall back to the old account.
  if (preferences.GetInt("SHOWLOGINWINDOW") == 1) {
    preferences.DeleteKey("LoginType");
    preferences.DeleteKey("SHOWLOGINWINDOW");
    preferences.Save();
    return ShowLogin();
  }
  if (const auto saved = static_cast<LoginType>(preferences.GetInt("LoginType")); saved != LoginType::None) {
    UIPanel_Login::SetLoginType(saved);
    return ShowSelectServer();
  }
  if (const SignIn::User* user = engine().Get<SignIn>().CurrentUser(); user && user->id.empty()) {
    preferences.DeleteKey("LoginType");
    return ShowLogin();
  }
  if (Panels().IsShowingPanel(EUIPanelType::Panel_Login)) Panels().HidePanel(EUIPanelType::Panel_Login);
  UIPanel_Login::SetLoginType(LoginType::Guest);
  ShowSelectServer();
}

void Scene_LogoState_Login::ShowLogin() { StartRoutine(CoShowLogin()); }

// After the window closes the way always leads on to the server choice, which is skipped if a
// group is already selected.
Task<> Scene_LogoState_Login::CoShowLogin() {
  const Ref<UIPanel_Base> panel = co_await Panels().GetPanel(EUIPanelType::Panel_Login);
  if (!panel) co_return;
  panel->Show();
  panel->AfterClose(Bind(this, [this] {
    engine().Get<Attribution>().Track(engine().Get<Settings>().Text("attribution_login"));
    ShowSelectServer();
  }));
}

void Scene_LogoState_Login::ShowSelectServer() { StartRoutine(CoShowSelectServer()); }

Task<> Scene_LogoState_Login::CoShowSelectServer() {
  const auto login = [this] { engine().scheduler.Run(Segment::Frame, this, CoLogin()); };
  if (Channel()._selected_server_group) co_return login();
  const Ref<UIPanel_Base> panel = co_await Panels().GetPanel(EUIPanelType::Panel_SelectServer);
  if (!panel) co_return;
  // The routine has ended by the time the panel hides, so the handler holds copies of `login` and
  // `panel`. It clears itself after use; otherwise a later hide of the same panel would start
  // another login.
  panel->eventHide_End = Bind(this, [login, panel] {
    login();
    panel->eventHide_End = {};
  });
  panel->Show();
}

// ---- Signing in ----

Task<> Scene_LogoState_Login::CoLogin() {
  Panels().ShowWaitGlobal(true);
  engine().clock.time_scale = 1;
  // Scene_LogoState_InitSignIn sets this flag just before it changes to the login state.
  co_await Until([] { return AppInitializer::Instance()._signin_auth; });
  bool is_signed_in = false;
  // The address must be set for both clients before CoSignIn, since the guest login already asks
  // the game server's web client for a token.
  if (const auto& server = Channel()._selected_api_server) {
    const std::string port = std::to_string(server->port);
    WebClient::SetApiServerAddress(server->ipaddress, port);
    QvClient::SetServer(server->ipaddress, port);
    is_signed_in = co_await CoSignIn();
  } else {
    LogError("login", "the chosen group has no game server");
    // With the group and its saved id gone, the failure path comes round to CoShowSelectServer,
    // which now finds no selection and shows the panel instead of logging in with the same group
    // again.
    Channel()._selected_server_group = nullptr;  // the player may choose another
    engine().Get<Preferences>().DeleteKey("SERVER_GROUP_ID");
  }
  is_signed_in ? OnLoginSuccess() : OnLoginCanceled();
  Panels().ShowWaitGlobal(false);
}

// Types without a case of their own, Guest among them, sign in by the device.
Task<bool> Scene_LogoState_Login::CoSignIn() {
  switch (UIPanel_Login::_login_type) {
    case LoginType::Google: co_return co_await GetAuth_Google();
    case LoginType::Apple: co_return co_await GetAuth_Apple();
    case LoginType::Facebook: co_return co_await GetAuth_Facebook();
    case LoginType::Twitter: co_return co_await GetAuth_Twitter();
    default: co_return co_await GetAuth_Guest();
  }
}

// Two steps: the web client gives a token for this device, then the sign-in service takes that
// token. An empty token counts as a failure, and so does every outcome but Done. Each Job turns a
// callback into something to wait for.
Task<bool> Scene_LogoState_Login::GetAuth_Guest() {
  Analytics::LogEvent("login_guest");
  Job<std::string> token;
  WebClient::Instance().GetTokenByDeviceId(Finisher(token));
  const std::string custom_token = co_await token;
  if (custom_token.empty()) co_return false;
  Job<SignIn::Outcome> signed_in;
  engine().Get<SignIn>().SignInWithToken(custom_token, Finisher(signed_in));
  if (co_await signed_in != SignIn::Outcome::Done) co_return false;
  Analytics::LogEvent("login_guest_success");
  co_return true;
}

// The provider says who it is, and the sign-in service believes it.
Task<bool> Scene_LogoState_Login::GetAuth(SignIn::Provider provider, std::string name) {
  Analytics::LogEvent("login_" + name);
  SignIn& service = engine().Get<SignIn>();
  // Not asked quietly, so the player may choose an account. A cancelled choice and a failed one
  // both come back empty and end in OnLoginCanceled.
  const auto credential = co_await AskForCredential(this, provider);
  if (!credential) co_return false;
  Job<SignIn::Outcome> signed_in;
  service.SignInWith(*credential, Finisher(signed_in));
  if (co_await signed_in != SignIn::Outcome::Done) co_return false;
  Analytics::LogEvent("login_" + name + "_success");
  co_return true;
}

// Serves every failed sign-in, not just a cancelled one, and also a group without a game server.
void Scene_LogoState_Login::OnLoginCanceled() {
  TellInBox(804 /* That didn't work */);
  ShowLogin();
}

// ---- Into the village ----

void Scene_LogoState_Login::OnLoginSuccess() {
  // The gates come after the sign-in, so a player held back here is already signed in.
  switch (FindLoginGate(Channel())) {
    case LoginGate::Maintenance: return SceneController::LoadScene("Maintenance");
    case LoginGate::Open: StartRoutine(COChangeScene()); return;
    case LoginGate::Version: break;
  }
  // The answer to the box only opens the store; it does not go on to the next scene, so an old
  // version stays out.
  const auto open_store = [this](bool) {
    Device& device = engine().Get<Device>();
    if (device.PlatformId() == Device::Platform::Android) device.OpenUrl(Channel().Config("url_android"));
    if (device.PlatformId() == Device::Platform::Ios) device.OpenUrl(Channel().Config("url_ios"));
  };
  Panels().ShowMessageBox(TableManager::GetString(452 /* A newer version is needed */, GlobalData::Instance()._version,
                                                  RequiredVersion(Channel())),
                          EMessageBoxType::OK, Bind(this, open_store));
}

Task<> Scene_LogoState_Login::COChangeScene() {
  Panels().ShowWaitGlobal(true);
  if (QvClient* client = QvClient::Instance()) {
    // Scene_LogoState_Init has told the client to disconnect. The old connection must be down
    // before Connect starts a new one.
    co_await Until([&] { return !client->IsConnected(); });
    client->Connect();
  }
  // The tables may still be loading, and the next scene is not loaded before its strings are
  // there.
  co_await Until([] { return TableManager::pIsLoad_StringTable_Success(); });
  Panels().ShowWaitGlobal(false);
  AppInitializer::Instance().InitIAP();
  AppInitializer::Instance().InitAdManager();
  SceneController::LoadScene("WorldRegion");
}
