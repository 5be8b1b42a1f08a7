/*
 * Runs the settings panel: it mirrors GameOption into switches, opens smaller panels, and leads to
 * outside pages, mail and the device's own screens. Show lets in only a hero with a finished
 * tutorial, and then Init refreshes every switch, button row and popup. The switches write to
 * GameOption first and then save and spread the change. Steps that restart the game go through
 * AskBeforeRestart and do their work only after a yes.
 */
#include "ui/settings/UIPanel_Option.h"

#include "app/AppInitializer.h"
#include "app/scenes/SceneController.h"
#include "app/scenes/Scenes.h"
#include "app/sound/GameSoundManager.h"
#include "core/GameOption.h"
#include "core/Messages.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "data/tables/TableManager.h"
#include "engine/device/Device.h"
#include "engine/storage/Settings.h"
#include "engine/text/Markup.h"
#include "engine/value/Unicode.h"
#include "game/commands/social/FriendCommands.h"
#include "game/party/NetPlayerClient.h"
#include "game/realtime/QvClient.h"
#include "records/Account.h"
#include "records/Database.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UISound.h"
#include "ui/settings/Restart.h"
#include "ui/settings/UIPanel_ChangeLocation.h"

using engine::Device;
using ObserverSystem::Handler;
namespace Msg = ObserverSystem::Msg;

REGISTER_COMPONENT(UIPanel_Option);
OPERATIONS(UIPanel_Option, OnClick_Close, OnClick_Toggle_SFX, OnClick_Toggle_Music, OnClick_Toggle_Helm,
           OnClick_Toggle_Skin, OnClick_SelectCharacter, OnClick_ChangeChannel, OnClick_Friends, OnClick_Coupon,
           OnClick_FriendCoupon, OnClick_Quality, OnClick_SettingNoti, OnClick_AmbientColor, OnClick_BattleSetting,
           OnClick_Console, OnClick_UID, OnClick_LanguagePopup, OnClick_Language_Korean, OnClick_Language_English,
           OnClick_Language_Japanese, OnClick_Language_German, OnClick_Language_Chinese_Simplified,
           OnClick_Language_Chinese_Traditional, OnClick_PopupHide, OnClick_LoginLink, OnClick_LinkWithGoogle,
           OnClick_LinkWithApple, OnClick_LinkWithFacebook, OnClick_LinkWithTwitter, OnClick_Logout, OnClick_NaverCafe,
           OnClick_News, OnClick_Event, OnClick_Help, OnClick_Support, OnClick_Discode, OnClick_Achievement,
           OnClick_Rank, OnClick_InviteViaFacebook);

namespace {

std::string AccountId() {
  // Without an account the id is empty, which the masking and the clipboard both accept.
  const auto& account = GlobalData::Instance()._database->account;
  return account ? account->unique_id : "";
}

// An id that is too short for the mask is shown whole.
std::string MaskedAccountId() {
  constexpr size_t kShown = 8;
  const std::string id = AccountId();
  // Fewer than eight characters are shown as they are; from eight on, the first eight are followed
  // by XX. "abcdefghij" becomes "ID : abcdefghXX", and "abcde" becomes "ID : abcde".
  return engine::Format(engine::TextLength(id) < kShown ? "ID : {0}" : "ID : {0}XX", engine::CutText(id, 0, kShown));
}

// Tells the player when the answer is no.
bool RequireVillage() {
  if (IsInVillage()) return true;
  Tell(654 /* You can do this only in the village. */);
  return false;
}

void SayIfMissing(bool is_there) {
  if (!is_there) Tell(248100 /* This device doesn't have that. */);
}

// The option must be changed before this call: the message carries no value, and the calls to the
// realtime and party clients pass none either.
void TellOfNewLooks(const Msg::Base& change) {
  PlayButtonSound();
  GameOption::Instance().Save();
  Handler::Broadcast(change);
  if (QvClient* realtime = QvClient::Instance()) realtime->PlayerEvent_ChangeSkinAndHelmOption();
  NetPlayerClient::Instance().PlayerEvent_ChangeSkinAndHelmOption();
}

std::string EscapeURLFunction(std::string_view text) {
  std::string escaped;
  // Works byte by byte, so a space becomes "%20" and the two UTF-8 bytes of é become "%C3%A9". The
  // type is unsigned because std::isalnum is undefined for negative values and because the shift
  // must give an index from 0 to 15.
  for (const unsigned char letter : text) {
    if (std::isalnum(letter) || std::string_view("-_.~").find(static_cast<char>(letter)) != std::string_view::npos)
      escaped += static_cast<char>(letter);
    else
      escaped += {'%', "0123456789ABCDEF"[letter >> 4], "0123456789ABCDEF"[letter & 15]};
  }
  return escaped;
}

}  // namespace

void UIPanel_Option::OnCreated() {
  UIPanel_Base::OnCreated();
  Handler::RegListner(this, EType::OnHUDNotice);
  _text_build_version->SetText(engine::Format("Version {0}", engine().Get<Device>().AppVersion()));
}

void UIPanel_Option::OnStarted() {
  // Both coupon buttons are left out on iOS.
  const bool has_coupons = engine().Get<Device>().PlatformId() != Device::Platform::Ios;
  _friend_coupon->SetActive(has_coupons);
  _normal_coupon->SetActive(has_coupons);
  // The positions follow the order of the buttons in the layout, which must therefore hold at
  // least four.
  _login_buttons[1]->SetActive(false);
  _login_buttons[3]->SetActive(false);
  _btn_logout->SetActive(AppInitializer::Instance().IsLinkedFirebaseUser());
}

void UIPanel_Option::OnEvent(const Msg::Base& msg) {
  // The cast relies on OnCreated, which registers for OnHUDNotice alone. Registering for another
  // event means testing the type here first.
  if (msg.As<Msg::OnHUDNotice>()._notice_type == Msg::OnHUDNotice::Friends) ShowFriendNews();
}

void UIPanel_Option::Show() {
  // A missing hero is treated like an unfinished tutorial. The test stands before Init, which uses
  // TheHero() and so needs a hero.
  auto* hero = HeroOrNull();
  if (!hero || !hero->tutorial_complete) {
    TellInBox(715 /* After the lessons */);
    return Hide();
  }
  UIPanel_Base::Show();
  Init();
}

void UIPanel_Option::Init() {
  const GameOption& options = GameOption::Instance();
  // The switches are set silently, so that filling the panel isn't taken for a tap, which would
  // save the options and announce new looks.
  _toggle_music->SetOnSilently(options._mute_music);
  _toggle_sfx->SetOnSilently(options._mute_sfx);
  _toggle_helm->SetOnSilently(options._hide_helm);
  // The option stores "hidden" while this switch means "shown", so it is turned round here and
  // again in OnClick_Toggle_Skin. The helm switch means "hidden" and is passed straight through.
  _toggle_skin->SetOnSilently(!options._hide_skin);
  _text_account_uid->SetText(engine::EscapeMarkup(MaskedAccountId()));
  _btn_console->SetActive(TheHero().is_gm);
  OfferWhatIsThere();
  UpdateLoginLinkButton();
  _popup_Help->SetActive(false);
  _popup_Language->SetActive(false);
  _popup_LoginLink->SetActive(false);
}

// A row without a button takes no room.
void UIPanel_Option::OfferWhatIsThere() {
  // Pairs the flags with the buttons by position, so both must keep the same order; at() throws if
  // the layout has fewer buttons than flags. The parent of the first button is taken for the whole
  // row and is hidden when no flag is true.
  const auto offer = [](const std::vector<Ref<SceneObject>>& buttons, std::initializer_list<bool> is_there) {
    for (size_t i = 0; const bool shown : is_there) buttons.at(i++)->SetActive(shown);
    buttons.front()->Parent()->SetActive(std::ranges::count(is_there, true) > 0);
  };
  const auto has_page = [this](std::string_view setting) {
    // An empty setting means that this build has no such page.
    return !engine().Get<engine::Settings>().Text(setting).empty();
  };
  const Device& device = engine().Get<Device>();
  const bool has_screens = device.HasPlayerScreens();
  // The last flag is always true, so this row never disappears, whatever the settings say.
  offer(_links, {has_page("community_url"), false /* one way to the players is enough */,
                 has_page("community_chat_url"), true});
  // Without player screens and without invitations all three flags are false, and the whole row
  // goes.
  offer(_player_links, {has_screens, has_screens, device.CanInviteFriends()});
}

void UIPanel_Option::OnClick_Close() {
  PlayButtonSound();
  Hide();
}

// ---- Switches ----

void UIPanel_Option::OnClick_Toggle_SFX(bool muted) {
  // The click sounds only if the value differs from the stored one; muting and saving run either
  // way.
  if (std::exchange(GameOption::Instance()._mute_sfx, muted) != muted) PlayButtonSound();
  GameSoundManager::Instance().MuteSfx(muted);
  GameOption::Instance().Save();
}

void UIPanel_Option::OnClick_Toggle_Music(bool muted) {
  if (std::exchange(GameOption::Instance()._mute_music, muted) != muted) PlayButtonSound();
  GameSoundManager::Instance().MuteMusic(muted);
  GameOption::Instance().Save();
}

void UIPanel_Option::OnClick_Toggle_Helm(bool hidden) {
  GameOption::Instance()._hide_helm = hidden;
  TellOfNewLooks(Msg::OnChangedHelmOption());
}

void UIPanel_Option::OnClick_Toggle_Skin(bool shown) {
  GameOption::Instance()._hide_skin = !shown;
  TellOfNewLooks(Msg::OnChangedSkinOption());
}

// ---- Other panels ----

void UIPanel_Option::Open(EUIPanelType panel) {
  PlayButtonSound();
  OpenPanel(panel);
}

void UIPanel_Option::OnClick_Friends() {
  _friend_highlight->SetActive(false);
  Open(EUIPanelType::Panel_PlayerFriend);
}

// Makes way for a panel beside which something else has to be seen, and comes back after it.
void UIPanel_Option::MakeWayFor(EUIPanelType panel) {
  PlayButtonSound();
  Hide();
  // The closing handler is attached once the other panel has been opened. It captures nothing, so
  // the way back doesn't depend on this object.
  OpenPanel(panel, [](UIPanel_Base& opened) { opened.AfterClose([] { OpenPanel(EUIPanelType::Panel_Option); }); });
}

void UIPanel_Option::OnClick_Console() {
  // Unlike MakeWayFor, this sets up no return to the settings when the console closes.
  Hide();
  Open(EUIPanelType::Panel_Cheater);
}

void UIPanel_Option::OnClick_SelectCharacter() {
  PlayButtonSound();
  if (!RequireVillage()) return;
  // Nothing is torn down until the player says yes. Then the old hero's session is ended before
  // the new connection is asked for, and the scene change comes last.
  AskBeforeRestart(639 /* Go back and choose another hero? */, Bind(this, [this] {
                     Hide();
                     AppInitializer::Instance().AppDestroy(false, true);
                     QvClient::Instance()->Connect();  // the next hero comes on a line of its own, as this one goes
                     SceneController::LoadScene("WorldRegion");
                   }));
}

Task<> UIPanel_Option::OnClick_ChangeChannel() {
  PlayButtonSound();
  if (!RequireVillage()) co_return;
  const auto channels =
      co_await UIManager::Instance()->GetPanel<UIPanel_ChangeLocation>(EUIPanelType::Panel_ChangeLocation);
  // The panel is waited for and may not come; then the settings simply stay as they are.
  if (!channels) co_return;
  channels->Show();
  channels->eventchangeLocation = Bind(this, [this](const std::string& name) {
    Hide();
    Handler::Broadcast(Msg::OnChangeChannel(name, false));
  });
}

// ---- The account ----

void UIPanel_Option::OnClick_UID() {
  PlayButtonSound();
  // The clipboard gets the full id without the mask. Only the text in the box is escaped, since
  // there markup would be read as formatting.
  engine().Get<Device>().SetClipboard(AccountId());
  TellInBox(638 /* Copied: {0} */, engine::EscapeMarkup(AccountId()));
}

void UIPanel_Option::OnClick_LanguagePopup() {
  PlayButtonSound();
  _popup_Language->SetActive(true);
}

void UIPanel_Option::OnClick_Language(ELanguage language) {
  PlayButtonSound();
  AskBeforeRestart(1896 /* Change the language? */, Bind(this, [this, language] {
                     // Saved inside the callback, so a no leaves the language as it was.
                     TableManager::Save_Language(language);
                     Hide();
                     GlobalData::Instance()._isChangedLanguage = true;
                     RestartFromLogo();
                   }));
}

void UIPanel_Option::OnClick_PopupHide() {
  PlayButtonSound();
  // Closes all three popups without asking which one is open, so one handler serves them all.
  _popup_Help->SetActive(false);
  _popup_Language->SetActive(false);
  _popup_LoginLink->SetActive(false);
}

// ---- Outside the game ----

void UIPanel_Option::OpenPage(std::string_view setting) {
  PlayButtonSound();
  const std::string& address = engine().Get<engine::Settings>().Text(setting);
  // An empty address never reaches OpenUrl. A missing page and a page that the device fails to
  // open give the player the same message.
  SayIfMissing(!address.empty() && engine().Get<Device>().OpenUrl(address));
}

void UIPanel_Option::OnClick_Help() {
  // Returns before the sound below, because OpenPage plays its own; one tap thus clicks once.
  if (!engine().Get<engine::Settings>().Text("help_desk_url").empty()) return OpenPage("help_desk_url");
  PlayButtonSound();
  _popup_Help->SetActive(true);
}

void UIPanel_Option::OnClick_Achievement() {
  PlayButtonSound();
  SayIfMissing(engine().Get<Device>().ShowAchievements());
}

void UIPanel_Option::OnClick_Rank() {
  PlayButtonSound();
  SayIfMissing(engine().Get<Device>().ShowLeaderboard());
}

void UIPanel_Option::OnClick_InviteViaFacebook() {
  SayIfMissing(engine().Get<Device>().InviteFriends(
      TableManager::GetString(648 /* An invitation */), TableManager::GetString(647 /* Come and … */),
      [](const std::string& request_id, const std::vector<std::string>& friends) {
        // Reports each invited friend in a call of its own under the shared request id; an empty
        // list sends nothing.
        for (const std::string& id : friends) WebClientController::FacebookInvate(request_id, id);
      }));
}

void UIPanel_Option::sendEMailToSingleRecipient(const std::string& address, std::string_view subject,
                                                std::string_view body) {
  // Being static, it takes the engine from Engine::Current(). Subject and body are escaped so that
  // a character such as & in them doesn't begin another field of the mailto address: "Hi you" is
  // passed as "Hi%20you".
  engine::Engine::Current().Get<Device>().OpenUrl("mailto:" + address + "?subject=" + EscapeURLFunction(subject) +
                                                  "&body=" + EscapeURLFunction(body));
}
