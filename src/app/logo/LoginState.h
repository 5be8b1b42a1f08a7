#pragma once
#include "app/logo/Scene_Logo.h"
#include "engine/device/SignIn.h"

struct DBCMS;

// Signs the player in: asks the channel server what there is to know, lets the player choose who to be and where to
// play, passes the gates (maintenance, version) and leaves for the village.
class Scene_LogoState_Login final : public FSMState<ESceneLogoState> {
 public:
  void Enter(const StateParameters&) override;

 private:
  engine::Task<> CoPrepare();
  void MusicLogin();
  void DecideLogin();
  void ShowLogin();
  void ShowSelectServer();
  engine::Task<> CoShowLogin();
  engine::Task<> CoShowSelectServer();

  engine::Task<> CoLogin();
  engine::Task<bool> CoSignIn();
  engine::Task<bool> GetAuth_Guest();
  engine::Task<bool> GetAuth_Google() { return GetAuth(engine::SignIn::Provider::Google, "google"); }
  engine::Task<bool> GetAuth_Apple() { return GetAuth(engine::SignIn::Provider::Apple, "apple"); }
  engine::Task<bool> GetAuth_Facebook() { return GetAuth(engine::SignIn::Provider::Facebook, "fb"); }
  engine::Task<bool> GetAuth_Twitter() { return GetAuth(engine::SignIn::Provider::Twitter, "twitter"); }
  engine::Task<bool> GetAuth(engine::SignIn::Provider provider, std::string name);

  void OnLoginSuccess();
  void OnLoginCanceled();
  engine::Task<> COChangeScene();
};

// The channel server's notice for the player's language, if it is to be shown now and was not put away for good.
std::optional<std::string> LoginNotice(const DBCMS& channel);
// A warning, which is shown each time and cannot be put away for good.
bool MustNoticeStay(const DBCMS& channel);

// What the channel server's configuration says about this device and this version of the game.
enum class LoginGate { Open, Maintenance, Version };
LoginGate FindLoginGate(const DBCMS& channel);
int32_t RequiredVersion(const DBCMS& channel);
