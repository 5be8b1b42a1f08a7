/*
 * Opens the account and settings panels and works them mostly through a simulated player who taps
 * widgets by name. Panels take time to load, so each is awaited before it is touched. Sign-in goes
 * through a scripted service put into the engine, which lets a cancelled, a failed and a completed
 * link be called up in turn. What comes of the taps is read from the widgets, the scene's light or
 * the records of the hero.
 */
#include "app/AppInitializer.h"
#include "app/scenes/Brightness.h"
#include "core/GameOption.h"
#include "engine/device/SignIn.h"
#include "engine/graphics/Screen.h"
#include "engine/ui/UiDriver.h"
#include "tests/game/OnServer.h"
#include "ui/settings/UIPanel_Agreement.h"
#include "ui/settings/UIPanel_Option.h"
#include "ui/settings/console/UIPanel_Cheater.h"

namespace {

// A phone that has every provider, and lets the player sign in there or not, and link or not.
struct ScriptedSignIn final : engine::SignIn {
  // A user has to exist from the start, because Link adds to it without a check. It begins without
  // any provider.
  ScriptedSignIn(bool signs_in, bool links) : signs_in(signs_in), links(links) { _user = User{"someone", {}}; }
  bool IsReady(Provider) const override { return true; }
  // Answers within the call itself, so a panel must cope with an answer that arrives before Ask
  // has returned.
  void Ask(Provider provider, const Question&, Answer answer) override {
    answer(signs_in ? Outcome::Done : Outcome::Cancelled, {provider, "token"});
  }
  void Link(const Credential&, Done done) override {
    // The provider is added before the answer is given, so that whoever hears it finds the account
    // already linked.
    if (links) _user->providers.push_back("twitter.com");
    done(links ? Outcome::Done : Outcome::Failed);
  }
  bool signs_in, links;
};

struct AccountPanels : OnServer {
  // Waits until the manager counts the panel as showing, since only then can it be handed out.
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
  // Agree2 is still open, so this tap must not accept the terms.
  player.Tap("_btn_term_agree");
  player.Wait(0.3);
  EXPECT_FALSE(terms.pAgree());
  // No button is pressed after this: the last tick by itself accepts the terms and closes the
  // panel.
  player.Tap("Agree2");
  player.Wait(0.3);
  EXPECT_TRUE(terms.pAgree());
  EXPECT_FALSE(terms.IsShow());
}

TEST_F(AccountPanels, EachWayThatALinkEnds) {
  struct Case {
    void (UIPanel_Option::*link)();
    bool signs_in, links, tells, keeps_popup;
  };
  must_agree = false;
  auto& options = static_cast<UIPanel_Option&>(Open(EUIPanelType::Panel_Option));
  for (const Case& it : {Case{&UIPanel_Option::OnClick_LinkWithFacebook, false, true, true, true},
                         Case{&UIPanel_Option::OnClick_LinkWithApple, false, true, false, false},
                         Case{&UIPanel_Option::OnClick_LinkWithApple, true, false, true, true},
                         Case{&UIPanel_Option::OnClick_LinkWithTwitter, true, true, true, false}}) {
    engine.Provide<engine::SignIn>(std::make_unique<ScriptedSignIn>(it.signs_in, it.links));
    options.OnClick_LoginLink();
    (options.*it.link)();
    // The second case is cancelled without a message, so waiting for a box there would be in vain.
    if (it.tells) Until([] { return UIManager::Instance()->IsShowingPanel(EUIPanelType::Panel_MessageBox); });
    player.Wait(0.5);
    // Tap tells whether it found something to tap, so in the silent case this also shows that no
    // box came up.
    EXPECT_EQ(player.Tap("_btnOK"), it.tells);
    player.Wait(0.5);
    EXPECT_FALSE(UIManager::Instance()->IsShowingPanel(EUIPanelType::Panel_MessageBox));
    EXPECT_EQ(player.Find("_popup_LoginLink") != nullptr, it.keeps_popup);
    // Only the fourth case both signs in and links, so only there may the link button be gone.
    EXPECT_EQ(player.Find("_btn_login_link") == nullptr, it.signs_in && it.links);
  }
}

TEST_F(AccountPanels, NotificationsAreTheServers) {
  UIPanel_Base& panel = Open(EUIPanelType::Panel_SettingNotification);
  Settle();
  const bool had_mail = account().noti_mail;
  player.Wait(0.3);
  player.Tap("_toggle_noti_mail");
  Settle();
  panel.Hide();
  // Puts the client's copy back to the old value. The panel can then show the new one only if it
  // asks the server again.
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

TEST_F(AccountPanels, EachSceneBeginsInTheChosenBrightnessAndTheUsualIsItsOwnLight) {
  // Holds a reference to the screen's own colour, so the checks below see each change made to it.
  Color& ambient = engine.Get<engine::Screen>().ambient = {0.5f, 0.25f, 1, 1};
  GameOption::Instance()._ambientLight = 0.15f;
  Brightness::Begin();
  EXPECT_NEAR(ambient.r, 0.25f, 0.001f);
  Open(EUIPanelType::Panel_AmbientColor);
  // The panel must not dim the light a second time: halving 0.25 again would give 0.125.
  EXPECT_NEAR(ambient.r, 0.25f, 0.001f);
  player.Tap("Btn_Default");
  // The usual brightness is the red of 0.5 that the scene came with, and not a fixed colour.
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
    // Gives the first board time to go, so that Day1 and the tick are then looked for on the
    // second.
    player.Wait(0.3);
  }
  EXPECT_EQ(hero().attendance_reward->getcount, 1);
  EXPECT_EQ(hero().attendance_event->getcount, 1);
}

TEST_F(AccountPanels, TheConsoleOpensAndClosesTheGuild) {
  auto& console = static_cast<UIPanel_Cheater&>(Open(EUIPanelType::Panel_Cheater));
  console.Parse("g list");
  Until([] { return UIManager::Instance()->IsShowingPanel(EUIPanelType::Panel_Guild); });
  // The long form stands for the same command as the short one. It finds the guild open and
  // therefore closes it.
  console.Parse("guild list");
  Until([] { return !UIManager::Instance()->IsShowingPanel(EUIPanelType::Panel_Guild); });
}

}  // namespace
