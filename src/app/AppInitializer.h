#pragma once
#include "engine/core/Component.h"

// Sets the process up once, carries what outlives all scenes, and takes down the signed-in state when the player logs
// out. Its object survives scene loads.
class AppInitializer final : public engine::Component {
 public:
  // Made when first wanted.
  static AppInitializer& Instance();

  // Every scene calls it; only the first call does anything.
  void Init();
  // Before the village, at each login: the shop for real money and the rewarded films.
  void InitIAP();
  void InitAdManager();
  // Prepares what play needs, once a process. `onComplete` hears how far it is, 0 to 1, and what to tell the player.
  void InitGame(std::function<void(float progress, const std::string& text)> onComplete);

  // Whether the player has an account elsewhere, or is a guest of this device.
  bool IsLinkedFirebaseUser() const;
  // The caller loads the scene "Logo" afterwards.
  void LogoutProcess();
  // Without `clear_all_data` the account stays, to choose another hero.
  void AppDestroy(bool clear_all_data, bool disconnect_to_gameserver);

  bool _signin_init = false;  // players can be signed in
  bool _signin_auth = false;  // the start-up has come as far as to sign one in

  void OnStarted() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  engine::Task<> CoCheckInternet();
  engine::Task<> CoInitGame(std::function<void(float, const std::string&)> onComplete);

  bool isInitialized = false;
  bool isInitialized_game = false;
  bool _init_push_notification = false;
};
