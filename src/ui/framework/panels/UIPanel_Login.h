#pragma once
#include "ui/framework/UIPanel_Base.h"

// Who the player wants to sign in as: a button for each kind of account. It hides once one is pressed.
class UIPanel_Login final : public UIPanel_Base {
 public:
  enum class LoginType : int32_t { None, Guest, Google, Apple, Facebook, Twitter };
  // The choice for the next sign-in.
  static LoginType _login_type;
  static void SetLoginType(LoginType type) { _login_type = type; }

  void Show() override;
  void OnClick_Guest() { Choose(LoginType::Guest); }
  void OnClick_Google() { Choose(LoginType::Google); }
  void OnClick_Apple() { Choose(LoginType::Apple); }
  void OnClick_Facebook() { Choose(LoginType::Facebook); }
  void OnClick_Twitter() { Choose(LoginType::Twitter); }

  FIELDS(UIPanel_Base, _btn_guest, _btn_google, _btn_apple, _btn_facebook, _btn_twitter)

 private:
  void Choose(LoginType type);
  Ref<SceneObject> _btn_guest, _btn_google, _btn_apple, _btn_facebook, _btn_twitter;
};
