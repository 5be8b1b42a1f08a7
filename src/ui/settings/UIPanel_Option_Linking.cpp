// Linking the account to a provider, and signing out of one.
#include "app/AppInitializer.h"
#include "app/logo/Credentials.h"
#include "app/scenes/SceneController.h"
#include "core/EditorDebug.h"
#include "engine/core/Finisher.h"
#include "game/dungeon/LeavingEarly.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UISound.h"
#include "ui/settings/UIPanel_Option.h"

using engine::SignIn;

// Called by Init at each showing and again after a successful link, so the link button vanishes
// without reopening the panel.
void UIPanel_Option::UpdateLoginLinkButton() {
  _btn_login_link->SetActive(!AppInitializer::Instance().IsLinkedFirebaseUser());
  _btn_Language->SetActive(false);  // the game has only English texts
}

void UIPanel_Option::OnClick_LoginLink() {
  PlayButtonSound();
  // The state is asked again at the tap, as the account may have been linked since the button was
  // drawn.
  if (!AppInitializer::Instance().IsLinkedFirebaseUser()) _popup_LoginLink->SetActive(true);
}

void UIPanel_Option::OnClick_Logout() {
  PlayButtonSound();
  if (!AppInitializer::Instance().IsLinkedFirebaseUser()) return;
  // Logging out and changing the scene wait in the callback, so that LeaveRunThen can deal with a
  // run in progress first.
  LeaveRunThen([] {
    AppInitializer::Instance().LogoutProcess();
    SceneController::LoadScene("Logo");
  });
}

// ---- The four providers. A link goes on when the panel is closed meanwhile. ----

bool UIPanel_Option::MayLinkWith(Provider provider) const {
  PlayButtonSound();
  const SignIn& service = engine().Get<SignIn>();
  // Only Apple is asked whether it is ready; the other providers need no more than a current user.
  // The click sounds even when the answer is false.
  return service.CurrentUser() && (provider != Provider::Apple || service.IsReady(provider));
}

void UIPanel_Option::OnClick_LinkWithGoogle() {
  if (MayLinkWith(Provider::Google)) Detach(COLinkWithGoogle());
}

void UIPanel_Option::OnClick_LinkWithApple() {
  if (MayLinkWith(Provider::Apple)) Detach(COLinkWithApple());
}

void UIPanel_Option::OnClick_LinkWithFacebook() {
  if (MayLinkWith(Provider::Facebook)) Detach(COLinkWithFacebook());
}

void UIPanel_Option::OnClick_LinkWithTwitter() {
  if (MayLinkWith(Provider::Twitter)) Detach(COLinkWithTwitter());
}

Task<> UIPanel_Option::COLinkWithGoogle() {
  const auto credential = co_await CoBeginLink(Provider::Google);
  co_await CoFinishLink(credential);
}

Task<> UIPanel_Option::COLinkWithFacebook() {
  const auto credential = co_await CoBeginLink(Provider::Facebook);
  co_await CoFinishLink(credential);
}

// Only an earlier sign-in will do: the player is not asked for one.
Task<> UIPanel_Option::COLinkWithTwitter() {
  const auto credential = co_await CoBeginLink(Provider::Twitter, true);
  co_await CoFinishLink(credential);
}

// Without a sign-in it ends with no word.
Task<> UIPanel_Option::COLinkWithApple() {
  const auto credential = co_await CoBeginLink(Provider::Apple);
  // With a credential, a refusal is told with text 166 instead of the default. Without one,
  // CoFinishLink is skipped, so the popup and the waiting screen have to be closed here.
  if (credential) co_return co_await CoFinishLink(credential, 166 /* The result got lost */);
  _popup_LoginLink->SetActive(false);
  UIManager::Instance()->ShowWaitGlobal(false);
}

Task<std::optional<SignIn::Credential>> UIPanel_Option::CoBeginLink(Provider provider, bool quietly) {
  // Game time stands still while this panel shows, so it is set running again before the wait for
  // the provider.
  engine().clock.time_scale = 1;
  // Whoever calls this must take the waiting screen down afterwards: CoFinishLink does so, and
  // COLinkWithApple when there is no credential.
  UIManager::Instance()->ShowWaitGlobal(true);
  co_return co_await AskForCredential(this, provider, quietly);
}

Task<> UIPanel_Option::CoFinishLink(std::optional<Credential> credential, int32_t refusal) {
  bool is_linked = false;
  if (credential) {
    // The Finisher completes this job with the outcome, which turns the callback of Link into
    // something to await. Without a credential no link is tried, and is_linked stays false.
    Job<SignIn::Outcome> link;
    engine().Get<SignIn>().Link(*credential, engine::Finisher(link));
    is_linked = co_await link == SignIn::Outcome::Done;
  }
  // Comes before both endings, so the waiting screen is gone when either message box appears.
  UIManager::Instance()->ShowWaitGlobal(false);
  if (!is_linked) {
    EditorDebug::Log(credential ? "The link was refused." : "No sign-in to link.");
    co_return TellInBox(refusal);
  }
  EditorDebug::Log("Linked the account of " + engine().Get<SignIn>().UserId());
  UpdateLoginLinkButton();
  _popup_LoginLink->SetActive(false);
  TellInBox(80003 /* Your account is linked. */);
}
