/*
 * Offers the kinds of account that suit the device and keeps the choice both in a static, for this
 * run, and in the preferences. Show reads the stored choice back.
 */
#include "ui/framework/panels/UIPanel_Login.h"

#include "engine/device/Device.h"
#include "engine/device/SignIn.h"
#include "engine/storage/Preferences.h"
#include "ui/framework/UISound.h"

REGISTER_COMPONENT(UIPanel_Login);
OPERATIONS(UIPanel_Login, OnClick_Guest, OnClick_Google, OnClick_Apple, OnClick_Facebook, OnClick_Twitter);

UIPanel_Login::LoginType UIPanel_Login::_login_type = LoginType::None;

void UIPanel_Login::Show() {
  UIPanel_Base::Show();
  // This replaces whatever SetLoginType had set before.
  _login_type = static_cast<LoginType>(engine().Get<engine::Preferences>().GetInt("LoginType"));
  const auto platform = engine().Get<engine::Device>().PlatformId();
  _btn_google->SetActive(platform != engine::Device::Platform::Ios);
  _btn_apple->SetActive(platform != engine::Device::Platform::Android &&
                        engine().Get<engine::SignIn>().IsReady(engine::SignIn::Provider::Apple));
  _btn_twitter->SetActive(false);
}

void UIPanel_Login::Choose(LoginType type) {
  PlayButtonSound();
  _login_type = type;
  // The enum's number is what gets stored, so reordering LoginType would change the meaning of
  // saved choices.
  engine().Get<engine::Preferences>().SetInt("LoginType", static_cast<int32_t>(type));
  Hide();
}
