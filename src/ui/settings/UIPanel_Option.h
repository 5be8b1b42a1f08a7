#pragma once
#include "core/Handler.h"
#include "data/tables/TableManager.h"
#include "engine/device/SignIn.h"
#include "ui/framework/UIPanel_Base.h"

// The settings of a hero who has finished the first lessons, and the way to all their smaller panels. Time stands
// still while it shows.
class UIPanel_Option final : public UIPanel_Base, public ObserverSystem::Listener {
 public:
  // Opens a letter in the player's mail program.
  static void sendEMailToSingleRecipient(const std::string& address, std::string_view subject, std::string_view body);

  void Show() override;
  void OnClick_Close();

  void OnClick_Toggle_SFX(bool muted);
  void OnClick_Toggle_Music(bool muted);
  void OnClick_Toggle_Helm(bool hidden);
  void OnClick_Toggle_Skin(bool shown);

  void OnClick_SelectCharacter();
  Task<> OnClick_ChangeChannel();
  void OnClick_Friends();
  // Until the friends are looked at.
  void ShowFriendNews() { _friend_highlight->SetActive(true); }
  void OnClick_Coupon() { Open(EUIPanelType::Panel_Coupon); }
  void OnClick_FriendCoupon() { Open(EUIPanelType::Panel_InvateFriend); }
  void OnClick_Quality() { Open(EUIPanelType::Panel_Quality); }
  void OnClick_SettingNoti() { Open(EUIPanelType::Panel_SettingNotification); }
  void OnClick_AmbientColor() { MakeWayFor(EUIPanelType::Panel_AmbientColor); }
  // For game masters.
  void OnClick_Console();
  void OnClick_BattleSetting() { MakeWayFor(EUIPanelType::Panel_BattleSetting); }

  // ---- The account ----

  void OnClick_UID();
  void OnClick_LanguagePopup();
  void OnClick_Language(ELanguage language);
  void OnClick_Language_Korean() { OnClick_Language(ELanguage::Korean); }
  void OnClick_Language_English() { OnClick_Language(ELanguage::English); }
  void OnClick_Language_Japanese() { OnClick_Language(ELanguage::Japanese); }
  void OnClick_Language_German() { OnClick_Language(ELanguage::German); }
  void OnClick_Language_Chinese_Simplified() { OnClick_Language(ELanguage::Chinese_Simplified); }
  void OnClick_Language_Chinese_Traditional() { OnClick_Language(ELanguage::Chinese_Traditional); }
  void OnClick_PopupHide();
  void OnClick_LoginLink();
  void OnClick_LinkWithGoogle();
  void OnClick_LinkWithApple();
  void OnClick_LinkWithFacebook();
  void OnClick_LinkWithTwitter();
  void OnClick_Logout();

  // ---- Outside the game. What this build or this device lacks isn't offered. ----

  void OnClick_NaverCafe() { OpenPage("community_url"); }
  void OnClick_News() { OpenPage("community_url"); }
  void OnClick_Event() { OpenPage("community_url"); }
  // Without a help desk the game explains itself.
  void OnClick_Help();
  void OnClick_Support() { OpenPage("help_desk_url"); }
  void OnClick_Discode() { OpenPage("community_chat_url"); }
  void OnClick_Achievement();
  void OnClick_Rank();
  void OnClick_InviteViaFacebook();

  void OnCreated() override;
  void OnStarted() override;
  void OnEvent(const ObserverSystem::Msg::Base& msg) override;
  FIELDS(UIPanel_Base, _toggle_music, _toggle_sfx, _toggle_helm, _toggle_skin, _text_account_uid, _friend_highlight,
         _friend_coupon, _normal_coupon, _btn_Language, _btn_console, _btn_login_link, _btn_logout, _links,
         _player_links, _popup_Help, _popup_Language, _popup_LoginLink, _login_buttons, _text_build_version)

 private:
  using Provider = engine::SignIn::Provider;
  using Credential = engine::SignIn::Credential;

  void Init();
  void OfferWhatIsThere();
  void UpdateLoginLinkButton();
  void Open(EUIPanelType panel);
  void MakeWayFor(EUIPanelType panel);
  void OpenPage(std::string_view setting);
  // Answers a tap on a provider. False while there is nobody to link, or nothing to link with.
  bool MayLinkWith(Provider provider) const;
  Task<> COLinkWithGoogle();
  Task<> COLinkWithApple();
  Task<> COLinkWithFacebook();
  Task<> COLinkWithTwitter();
  Task<std::optional<Credential>> CoBeginLink(Provider provider, bool quietly = false);
  // Links the credential, if there is one, and tells the player how it went: of a failure by the text `refusal`.
  Task<> CoFinishLink(std::optional<Credential> credential, int32_t refusal = 80004 /* … couldn't be linked */);

  Ref<Toggle> _toggle_music, _toggle_sfx, _toggle_helm, _toggle_skin;
  Ref<Text> _text_account_uid, _text_build_version;
  Ref<SceneObject> _friend_highlight, _friend_coupon, _normal_coupon, _btn_Language, _btn_console, _btn_login_link,
      _btn_logout;
  std::vector<Ref<SceneObject>> _links, _player_links;
  Ref<SceneObject> _popup_Help, _popup_Language, _popup_LoginLink;
  std::vector<Ref<SceneObject>> _login_buttons;
};
