#include "app/AppInitializer.h"
#include "engine/device/SignIn.h"
#include "engine/ui/UiDriver.h"
#include "tests/game/OnServer.h"
#include "ui/settings/UIPanel_Agreement.h"

namespace {

// A phone on which the player has an account at every provider.
struct WillingSignIn final : engine::SignIn {
  WillingSignIn() { _user = User{"someone", {}}; }
  void Ask(Provider provider, const Question&, Answer answer) override { answer(Outcome::Done, {provider, "token"}); }
  void Link(const Credential&, Done done) override {
    _user->providers.push_back("google.com");
    done(Outcome::Done);
  }
};

struct AccountPanels : OnServer {
  UIPanel_Base& Open(EUIPanelType type) {
    UIManager::Instance()->ShowPanel(type);
    Until([type] { return UIManager::Instance()->IsShowingPanel(type); });
    return *UIManager::Instance()->GetShowingPanel(type);
  }
  engine::UiDriver player{engine};
};

TEST_F(AccountPanels, TheLastTickAcceptsTheTerms) {
  const auto& terms = static_cast<UIPanel_Agreement&>(Open(EUIPanelType::Panel_AgreementBox));
  player.Tap("Agree1");
  player.Tap("_btn_term_agree");
  player.Wait(0.3);
  EXPECT_FALSE(terms.pAgree());
  player.Tap("Agree2");
  player.Wait(0.3);
  EXPECT_TRUE(terms.pAgree());
  EXPECT_FALSE(terms.IsShow());
}

TEST_F(AccountPanels, ALinkedAccountLosesItsLinkButton) {
  must_agree = false;
  engine.Provide<engine::SignIn>(std::make_unique<WillingSignIn>());
  Open(EUIPanelType::Panel_Option);
  player.Tap("_btn_login_link");
  player.Tap("LinkGoogle");
  Until([] { return UIManager::Instance()->IsShowingPanel(EUIPanelType::Panel_MessageBox); });
  EXPECT_FALSE(player.Find("_btn_login_link"));
  EXPECT_FALSE(player.Find("_popup_LoginLink"));
}

}  // namespace
