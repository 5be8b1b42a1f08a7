#include "Game.h"

#include <filesystem>
#include <random>
#include <thread>

#include "Options.h"
#include "app/sound/MixGain.h"
#include "core/GameOption.h"
#include "core/time/TimeScaler.h"
#include "data/GlobalData.h"
#include "engine/assets/Assets.h"
#include "engine/audio/AudioDevice.h"
#include "engine/audio/AudioRecording.h"
#include "engine/audio/MasterVolume.h"
#include "engine/core/Log.h"
#include "engine/device/Device.h"
#include "engine/graphics/Picture.h"
#include "engine/graphics/Screen.h"
#include "engine/net/WebSocket.h"
#include "engine/storage/DeviceId.h"
#include "engine/storage/Files.h"
#include "engine/storage/Preferences.h"
#include "engine/ui/LayoutFiles.h"
#include "engine/ui/Ui.h"
#include "engine/window/Input.h"
#include "game/dungeon/LeavingEarly.h"
#include "net/http/Requests.h"
#include "server/LocalServer.h"
#include "ui/shop/StandIns.h"

using namespace engine;

std::string Game::SettingsFile() { return ConfigFolder() + "/settings.conf"; }

Settings Game::ReadSettings(const Options& options) {
  Settings settings("content/settings.conf", SettingsFile());
  for (const std::string& setting : options.settings) settings.Set(setting);
  if (!SetLogLevel(settings.Text("log_level"))) LogWarning("settings", "log_level is none of the known levels");
  return settings;
}

// The server knows a player by his device: with an id that can't be kept, the next start would find no hero there.
static void RequireDeviceId(Engine& engine) {
  const std::string folder = PersistentFolder();
  if (KeepsDeviceId(folder)) return;
  engine.Get<Device>().Alert(
      "Your Heroes", "The server would not know you again,\nas no device_id can be read or kept in\n" + folder,
      {"Try Again", "Quit"}, [&engine](size_t button) { button == 0 ? RequireDeviceId(engine) : engine.Quit(); });
}

static Picture Icon() {
  constexpr char kDrawing[] = "content/ui/sprites/waiting-moon.svg";
  const std::optional<Bytes> file = ReadFile(kDrawing);
  return file ? DecodePicture(*file, kDrawing) : Picture();
}

Game::Game(const Options& options) : _shots(options.shots), _headless(options.headless), _is_in_step(options.in_step) {
  // A game that nobody hears must not wait for a sound card.
  if (_headless) setenv("ALSOFT_DRIVERS", "null", 0);
  _window = std::make_unique<Window>(Window::Options{.title = GlobalData::AppName,
                                                     .icon = _headless ? Picture() : Icon(),
                                                     .width = options.width,
                                                     .height = options.height,
                                                     .visible = !_headless});
  _engine = std::make_unique<Engine>();

  auto settings = std::make_unique<Settings>(ReadSettings(options));
  if (const std::string file = settings->Text("sound_file"); !file.empty()) AudioRecording::Start(file);
  const uint64_t seed = settings->Int("seed") != 0 ? settings->Int("seed") : std::random_device()();
  _engine->random.Seed(seed);
  _engine->shuffle_random.Seed(~seed);
  std::string other_server = options.channel_host;
  if (const std::string& set = settings->Text("channel_host"); other_server.empty() && set != "127.0.0.1")
    other_server = set;  // that one means the local server, too, as it was once the default
  if (other_server.empty()) {
    server::LocalServer::Options serving = server::LocalServer::From(*settings);
    serving.folder = server::LocalServer::WorldFolder(*settings);
    _server = std::make_unique<server::LocalServer>(serving);
  }
  settings->Set("channel_host", _server ? _server->Address() : other_server);
  _engine->Provide(std::move(settings));
  _engine->Provide(std::make_unique<Preferences>(PersistentFolder() + "/preferences"));
  _requests = static_cast<Requests*>(&_engine->Provide<HttpClient>(std::make_unique<Requests>(_is_in_step)));
  _engine->Provide(std::make_unique<WebSocketMaker>(_is_in_step ? _server->DirectSockets(_engine->inbox)
                                                                : RealWebSockets(_engine->inbox)));
  if (_is_in_step) _engine->Get<Assets>().DoWithoutWorkers();
  PutStandInsOnScreen(*_engine);

  _engine->Get<Screen>().SetPainter(_window->painter());
  _engine->Get<Ui>();
  _engine->Get<AudioDevice>();
  DefineScenes();
  // Where no id can be written, worlds beside it can't either, and the title screen tells of it.
  const std::string& worlds = _engine->Get<Settings>().Text("server_folder");
  std::error_code none;
  const bool has_id = std::filesystem::exists(PersistentFolder() + "/device_id", none);
  const bool keeps_heroes = !_server || (worlds != "none" && (!worlds.empty() || has_id));
  if (keeps_heroes) RequireDeviceId(*_engine);
}

Game::~Game() {
  _engine->Get<Screen>().SetPainter(nullptr);
  _engine.reset();  // before the window, whose pictures it holds
}

// Each scene is a layout: Scene_Logo.xml is the scene "Logo".
void Game::DefineScenes() {
  for (const char* name : {"Start", "Logo", "WorldRegion", "Dungeon", "FieldStage", "PVPNormal", "FriendlyPVP",
                           "Tutorial", "Maintenance", "Restart", "LoadVillage"})
    _engine->DefineScene(name, [this, name] { _engine->Get<LayoutFiles>().Make("Scene_" + std::string(name)); });
}

// Who clicks on the window's X a second time, with the question still open, has answered it; but a double click is one.
void Game::AskToLeave() {
  constexpr double kDoubleClick = 0.75;
  const double now = _engine->clock.real_time;
  if (const auto asked_at = _question.lock()) return now > *asked_at + kDoubleClick ? _engine->Quit() : void();
  const auto question = std::make_shared<double>(now);  // ends with the box that asks
  _question = question;
  LeaveRunThen([this, question] { _engine->Quit(); });
}

// A stage stands still behind a window that is put away, as it does behind the bags; but whoever lets his hero fight by
// himself wants it to go on.
static void StopTime(bool is_away) {
  constexpr auto kOwner = TimeScaler::EPauseOwnerType::Disconnected;
  TimeScaler* time = TimeScaler::Instance();
  if (!time) return;
  if (is_away && !GameOption::Instance()._isAutoBattle)
    time->Pause(kOwner);  // in each frame: a scene that begins sets the time going
  else if (time->GetIsPause(kOwner))
    time->Resume(kOwner);
}

bool Game::Frame(double step) {
  if (!_window->Poll(_engine->Get<Input>())) _engine->Quit();
  if (_window->IsAskedToClose()) AskToLeave();
  if (_engine->IsQuitting()) return false;
  const Vec2 size{static_cast<float>(_window->Width()), static_cast<float>(_window->Height())};
  _engine->Get<Screen>().SetSize(size);
  _engine->ShowWindow(_headless || _window->IsShown());
  StopTime(!_headless && !_window->IsShown());
  _engine->Get<MasterVolume>().value = _headless || _window->IsShown() ? kMixGain : 0;
  const bool is_seen = !_headless && _window->IsShown();
  _engine->Get<Screen>().draws_frames = is_seen;
  if (!is_seen && !_is_in_step) Rest(step);
  _engine->Advance(_headless ? step : _engine->Get<FrameTimer>().Next());
  if (is_seen) _window->Swap();
  return !_engine->IsQuitting();
}

// A game without a window runs as fast as it can, but no faster than real time while it waits for the outside, or its
// patience would end before any answer can come. One whose window is put away needs few frames.
void Game::Rest(double step) {
  if (!_headless)
    std::this_thread::sleep_for(std::chrono::milliseconds(80));
  else if (IsAsking() || _engine->Get<Assets>().IsLoading())
    _engine->inbox.Wait(std::chrono::milliseconds(static_cast<int>(std::min(step, 0.1) * 1000)));
}

bool Game::IsAsking() const { return _requests->IsAnyOnItsWay(); }

void Game::Run(int frames) {
  for (int frame = 0; Frame() && ++frame != frames;) {
  }
  Shoot("last");
}

void Game::Shoot(const std::string& name) {
  if (!_shots.empty()) SavePicture(_shots + "/" + name + ".png");
}

void Game::SavePicture(const std::string& path) {
  _engine->Get<Screen>().DrawFrame();
  const Picture picture = _engine->Get<Screen>().Shot();
  if (picture.Empty()) return LogWarning("game", "there is no OpenGL here, so there is no picture " + path);
  WriteFile(path, EncodePng(picture));
}
