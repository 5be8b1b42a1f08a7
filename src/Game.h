#pragma once
#include "engine/core/Engine.h"
#include "engine/storage/Settings.h"
#include "engine/window/Window.h"

class Requests;
struct Options;
namespace server {
class LocalServer;
}

// The running client: the window, the engine with all its services, the scenes, and the local server unless it plays
// on another.
class Game {
 public:
  explicit Game(const Options& options);
  ~Game();

  static std::string SettingsFile();
  // The player's, with those of the command line over them.
  static engine::Settings ReadSettings(const Options& options);

  engine::Engine& engine() { return *_engine; }
  server::LocalServer* localServer() { return _server.get(); }  // none when it plays on another
  // One frame. Without a window it lasts `step` seconds however fast it runs; else as long as it took.
  // False once the player has left.
  bool Frame(double step = 1.0 / 60);
  // Frames until the player leaves, or the number that was asked for.
  void Run(int frames);
  // Saves what shows now in the folder for pictures, if there is one.
  void Shoot(const std::string& name);
  void SavePicture(const std::string& path);
  // Whether a request to a server is on its way.
  bool IsAsking() const;
  Requests& requests() { return *_requests; }

 private:
  void DefineScenes();
  void AskToLeave();
  void Rest(double step);

  std::string _shots;
  bool _headless, _is_in_step;
  std::weak_ptr<double> _question;  // when it was asked whether to leave the game, until that is answered
  Requests* _requests = nullptr;    // the engine's
  std::unique_ptr<server::LocalServer> _server;
  std::unique_ptr<engine::Window> _window;
  std::unique_ptr<engine::Engine> _engine;
};
