/*
 * Plays scripted runs of the game without a window and tells which of them failed. PlayAll goes
 * through the table of legs; Play builds a folder and a game for one and calls its function. The
 * leg loads the first scene, then waits, which is what moves the game on frame by frame, and taps.
 * A step that fails throws, and Play turns the exception into the text that PlayAll prints. A
 * preference or address that the start depends on has to be set before it.
 */
#include "Journey.h"

#include <filesystem>
#include <iostream>

#include "core/EnumName.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Log.h"
#include "engine/storage/Preferences.h"
#include "engine/ui/UiDriver.h"
#include "engine/window/Input.h"
#include "game/realtime/QvClient.h"
#include "net/http/WebClient.h"
#include "server/LocalServer.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/panels/UIPanel_LoadAsset.h"

using namespace engine;

namespace {

// Measured on the machine's clock, whereas Wait goes by the game's, so a game that runs fast can
// play more than 60 of its own seconds.
constexpr auto kPatience = std::chrono::seconds(60);

// Keeps what the game writes apart from the player's own files, and away from the next leg.
struct OwnFolder {
  // The process id keeps two runs at the same time apart; the legs of one run share the path, one
  // after the other.
  const std::string path = std::filesystem::temp_directory_path() / ("journey-" + std::to_string(getpid()));
  OwnFolder() {
    setenv("XDG_DATA_HOME", path.c_str(), 1);
    setenv("XDG_CONFIG_HOME", path.c_str(), 1);
  }
  ~OwnFolder() { std::filesystem::remove_all(path); }
};

Options AsNewPlayer(const Options& options, const Journey::Leg& leg) {
  Options fresh = options;
  fresh.headless = true;
  fresh.channel_host.clear();  // it needs a server that can be told to fail
  // Comes after the player's own --set values, which ReadSettings applies in order, and is added
  // even when a leg has no troubles.
  fresh.settings.push_back("server_troubles=" + leg.troubles);
  return fresh;
}

// ---- The legs ----

void ArriveInVillage(Journey& journey) {
  journey.UntilScene("WorldRegion");
  journey.Wait(2);
  journey.Shoot("village");
}

// Whether a source of this kind, which is its object's tag, is to be heard now.
bool Sounds(std::string_view tag) {
  return std::ranges::any_of(Engine::Current().FindAll<AudioSource>(), [&](const AudioSource* source) {
    return source->object().tag == tag && source->IsPlaying() && source->volume > 0 && !source->mute;
  });
}

// Returns once the button is heard, which shows that the tap arrived. What follows differs between
// legs, so the caller waits for that itself.
void ChooseServer(Journey& journey) {
  journey.UntilPanel(EUIPanelType::Panel_SelectServer);
  journey.Shoot("servers");
  journey.Tap("Enter");
  journey.Until("the button's sound", [] { return Sounds("SoundEffect"); });
}

void FirstLaunch(Journey& journey) {
  journey.Start();
  journey.Wait(2.5);
  journey.Shoot("story");
  journey.UntilScene("Logo");
  journey.Wait(0.9);
  journey.Shoot("title");
  journey.Until("the progress bar", [&] { return journey.game.engine().FindFirst<UIPanel_LoadAsset>() != nullptr; });
  journey.Wait(0.3);
  journey.Shoot("loading");
  ChooseServer(journey);
  ArriveInVillage(journey);
  journey.Until("the realtime connection", [] { return QvClient::Instance()->IsConnected(); });
  journey.Until("music", [] { return Sounds("MusicEffect"); });

  journey.PressBack();
  journey.UntilPanel(EUIPanelType::Panel_AskEscape);
  journey.Shoot("leave");
  journey.Tap("Stay");
  // Without this wait, the next UntilPanel could be satisfied by the first question, still on its
  // way out.
  journey.Until("the question to go",
                [] { return !UIManager::Instance()->IsShowingPanel(EUIPanelType::Panel_AskEscape); });
  journey.Wait(0.3);
  journey.PressBack();
  journey.UntilPanel(EUIPanelType::Panel_AskEscape);
  journey.Tap("Leave");
  // Until would take the end of the game for a failure, so the leg plays this last frame itself
  // and expects false.
  if (journey.game.Frame()) throw std::runtime_error("the player cannot leave");
}

void AfterLogout(Journey& journey) {
  journey.game.engine().Get<Preferences>().SetInt("SHOWLOGINWINDOW", 1);
  journey.Start();
  journey.UntilPanel(EUIPanelType::Panel_Login);
  journey.Shoot("login");
  journey.Tap("_btn_facebook");  // nobody on this device can tell who the player is there
  ChooseServer(journey);
  journey.UntilPanel(EUIPanelType::Panel_MessageBox);
  journey.Shoot("refused");
  journey.Tap("_btnOK");
  journey.UntilPanel(EUIPanelType::Panel_Login);
  journey.Tap("_btn_guest");
  ArriveInVillage(journey);
}

void NoServer(Journey& journey) {
  journey.game.engine().Get<Settings>().Set("channel_host", "127.0.0.1:1");
  journey.Start();
  journey.UntilScene("Logo");
  // The system's own window says so, and the start begins anew.
  const LogCapture log;
  journey.Until("the word that the network is gone", [&] { return log.Contains("NO Response! Check Internet"); });
  // The true address has to be back before the new start needs it, or that would fail in the same
  // way.
  journey.game.engine().Get<Settings>().Set("channel_host", journey.game.localServer()->Address());
  ChooseServer(journey);
  ArriveInVillage(journey);
}

// Expects two refusals, one before a server can be chosen and one after. The second leads to the
// login, and the guest has to choose a server again.
void Refused(Journey& journey) {
  journey.Start();
  journey.UntilPanel(EUIPanelType::Panel_MessageBox);
  journey.Shoot("sick");
  journey.Tap("_btnOK");
  ChooseServer(journey);
  journey.UntilPanel(EUIPanelType::Panel_MessageBox);
  journey.Shoot("token");
  journey.Tap("_btnOK");
  journey.UntilPanel(EUIPanelType::Panel_Login);
  journey.Tap("_btn_guest");
  ChooseServer(journey);
  ArriveInVillage(journey);
}

void Maintenance(Journey& journey) {
  journey.Start();
  ChooseServer(journey);
  journey.UntilScene("Maintenance");
  journey.UntilPanel(EUIPanelType::Panel_Maintenance);
  journey.Shoot("maintenance");
}

void OldVersion(Journey& journey) {
  journey.Start();
  ChooseServer(journey);
  journey.UntilPanel(EUIPanelType::Panel_MessageBox);
  journey.Shoot("version");
}

void SignedOut(Journey& journey) {
  journey.Start();
  ChooseServer(journey);
  ArriveInVillage(journey);
  // Told only now, so that the way to the village is not hit by it, but before the request that is
  // to meet it.
  journey.game.localServer()->Misbehave("401:/account/get");
  bool answered = false;
  WebClient::Instance().Post("/account/get", ValueMap(), [&](const ValueMap*) { answered = true; });
  journey.Until("the answer to the request", [&] { return answered; });
  journey.UntilPanel(EUIPanelType::Panel_Login);
  journey.Shoot("login");
}

// Checks nothing but the arrival: the troubles in its table entry are what the game has to get
// over on the way.
void LostReplies(Journey& journey) {
  journey.Start();
  ChooseServer(journey);
  ArriveInVillage(journey);
}

}  // namespace

const std::vector<Journey::Leg>& Journey::Legs() {
  static const std::vector<Leg> legs{
      {"first-launch", "", FirstLaunch},
      {"after-logout", "", AfterLogout},
      {"no-server", "", NoServer},
      {"refused", "503:/health-check*1, 401:/custom_token*1", Refused},
      {"maintenance", "maintenance", Maintenance},
      {"old-version", "version", OldVersion},
      {"signed-out", "", SignedOut},
      {"lost-replies", "drop:/servers*2, rubbish:/config*1", LostReplies},
  };
  return legs;
}

// ---- Journey ----

Journey::Journey(const Leg& leg, const Options& options) : game(AsNewPlayer(options, leg)), _name(leg.name) {}

std::string Journey::Play(const Leg& leg, const Options& options) {
  // Declared first and so destroyed last, when the game that writes into it is gone. The inner try
  // still has a game to take a picture of; the outer one catches what the constructor throws, or
  // the taking of that picture.
  const OwnFolder folder;
  try {
    Journey journey(leg, options);
    try {
      leg.play(journey);
      return {};
    } catch (const std::exception& failure) {
      journey.Shoot("failed");
      return failure.what();
    }
  } catch (const std::exception& failure) {
    return failure.what();
  }
}

bool Journey::PlayAll(const Options& options) {
  bool is_well = true;
  for (const Leg& leg : Legs()) {
    // Called on its own line and not behind the &&, so that a failed leg does not keep the later
    // ones from being played.
    const std::string failure = Play(leg, options);
    std::cout << leg.name << ": " << (failure.empty() ? "ok" : failure) << std::endl;
    is_well = is_well && failure.empty();
  }
  return is_well;
}

void Journey::Until(const std::string& what, const std::function<bool()>& condition) {
  const auto end = std::chrono::steady_clock::now() + kPatience;
  // The condition is tried before the first frame, so what already holds costs no time. A frame
  // that ends past the deadline fails even if the condition came true in it.
  while (!condition()) {
    if (!game.Frame()) throw std::runtime_error("the game ended while waiting for " + what);
    if (std::chrono::steady_clock::now() > end) throw std::runtime_error("waited in vain for " + what);
  }
}

void Journey::UntilScene(const std::string& name) {
  Until("the scene " + name, [&] { return game.engine().SceneName() == name; });
}

void Journey::UntilPanel(EUIPanelType panel) {
  Until("the panel " + EnumName(panel), [&] {
    const UIManager* panels = UIManager::Instance();
    return panels && panels->IsShowingPanel(panel);
  });
  Wait(0.3);  // it fades in
}

void Journey::Tap(const std::string& widget) {
  // Tries once and does not wait, so a leg has to wait for the panel before it taps.
  if (!UiDriver(game.engine()).Tap(widget)) throw std::runtime_error("there is no " + widget + " to tap");
}

void Journey::PressBack() {
  game.engine().Get<Input>().Press(Key::Back);
  // The frame between press and release lets the game see the key held down.
  game.Frame();
  game.engine().Get<Input>().Release(Key::Back);
}

void Journey::Wait(double seconds) {
  for (const double end = game.engine().clock.real_time + seconds; game.engine().clock.real_time < end;) game.Frame();
}

void Journey::Shoot(const std::string& name) {
  game.Frame();
  // The leg "refused" shows the server list twice, as refused-2-servers and refused-4-servers;
  // without the number both pictures would have the same name.
  game.Shoot(_name + "-" + std::to_string(++_shots) + "-" + name);
}
