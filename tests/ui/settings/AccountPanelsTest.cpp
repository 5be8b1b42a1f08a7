#include "app/AppInitializer.h"
#include "core/GameOption.h"
#include "engine/device/SignIn.h"
#include "engine/graphics/Screen.h"
#include "engine/ui/UiDriver.h"
#include "tests/game/OnServer.h"
#include "ui/settings/UIPanel_Agreement.h"
#include "ui/settings/console/UIPanel_Cheater.h"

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

TEST_F(AccountPanels, NotificationsAreTheServers) {
  UIPanel_Base& panel = Open(EUIPanelType::Panel_SettingNotification);
  Settle();
  const bool had_mail = account().noti_mail;
  player.Wait(0.3);
  player.Tap("_toggle_noti_mail");
  Settle();
  panel.Hide();
  account().noti_mail = had_mail;
  panel.Show();
  Settle();
  EXPECT_NE(player.Find("_toggle_noti_mail")->GetComponent<Toggle>()->IsOn(), had_mail);
}

TEST_F(AccountPanels, PlainLettersReachTheTitles) {
  GameOption::Instance()._font_kr = 1;
  const SceneObject& panel = Open(EUIPanelType::Panel_Quality).object();
  EXPECT_EQ(panel.FindDeep("Title")->GetComponent<Text>()->Style().font, "");
}

TEST_F(AccountPanels, TheUsualBrightnessIsTheLightOfTheScene) {
  Color& ambient = engine.Get<engine::Screen>().ambient = {0.5f, 0.25f, 1, 1};
  GameOption::Instance()._ambientLight = 0.15f;
  Open(EUIPanelType::Panel_AmbientColor);
  EXPECT_NEAR(ambient.r, 0.25f, 0.001f);
  player.Tap("Btn_Default");
  EXPECT_NEAR(ambient.r, 0.5f, 0.001f);
}

TEST_F(AccountPanels, TheLongCalendarsPayTodaysGift) {
  for (const auto type : {EUIPanelType::Panel_AttendanceReward, EUIPanelType::Panel_AttendanceEvent}) {
    UIPanel_Base& board = Open(type);
    Settle();
    player.Wait(0.5);
    player.Tap("Day1");
    Settle();
    EXPECT_TRUE(player.Find("_check"));
    board.Hide();
    player.Wait(0.3);
  }
  EXPECT_EQ(hero().attendance_reward->getcount, 1);
  EXPECT_EQ(hero().attendance_event->getcount, 1);
}

TEST_F(AccountPanels, TheConsoleOpensAndClosesTheGuild) {
  auto& console = static_cast<UIPanel_Cheater&>(Open(EUIPanelType::Panel_Cheater));
  console.Parse("g list");
  Until([] { return UIManager::Instance()->IsShowingPanel(EUIPanelType::Panel_Guild); });
  console.Parse("guild list");
  Until([] { return !UIManager::Instance()->IsShowingPanel(EUIPanelType::Panel_Guild); });
}

}  // namespace
