/*
 * Plays the player's part against the popups of UIManager: questions, waiting covers, notices, the
 * fade curtain and the back key. Note makes callbacks that append a name with + or - to one
 * string, and Answers hands that string over and empties it, so a check sees only what came since
 * the last one. Wait moves time on for fades and delays, and engine.clock.time_scale tells whether
 * the game stands still.
 */
#include "core/Messages.h"
#include "core/time/TimeScaler.h"
#include "data/tables/TableFolder.h"
#include "tests/ui/framework/PanelTest.h"
#include "ui/framework/UIMessageBox.h"
#include "ui/framework/UIOneLineNotice.h"
#include "ui/framework/panels/UIPanel_MonsterInformation.h"

namespace {

using enum EMessageBoxType;

// The game's own panels, with its texts.
struct PopupsTest : PanelTest {
  static void SetUpTestSuite() { TableFolder::ReadAll(); }
  PopupsTest() { engine.Create("Time").AddComponent<TimeScaler>(); }

  std::string Answers() { return std::exchange(answers, {}); }
  std::function<void(bool)> Note(const std::string& name) {
    return [this, name](bool confirmed) { answers += name + (confirmed ? "+" : "-"); };
  }
  // True only for a press that is dealt with at once; a job still open after Start counts as not
  // taken.
  bool Back() {
    const Job<bool> taken = Start(ui.HideByBackButton());
    return taken.Done() && *taken.Result();
  }
  // Gives (none) for a missing widget as well as for one without a text, so a failed comparison
  // stays readable.
  std::string TextOf(std::string_view name) {
    const RectTransform* found = player.Find(name);
    const Text* text = found ? found->object().GetComponentInChildren<Text>() : nullptr;
    return text ? text->GetText() : "(none)";
  }
  std::string answers;
};

TEST_F(PopupsTest, QuestionsStackAndHoldTheGame) {
  ui.ShowMessageBox("first", ConfirmCancel, Note("1"));
  ui.ShowMessageBox("second", OK, Note("2"), "Fine", " ");
  Wait(0.2);
  EXPECT_EQ(engine.clock.time_scale, 0);
  EXPECT_EQ(TextOf("_label"), "second");
  EXPECT_EQ(TextOf("_btnOK"), "Fine");
  ASSERT_TRUE(player.Tap("_btnOK"));
  EXPECT_EQ(TextOf("_label"), "first") << "with buttons of its own";
  EXPECT_EQ(TextOf("_btnCancel"), "Cancel");
  // One question is still open, so the clock stays at 0; only the last answer lets it run again.
  EXPECT_EQ(engine.clock.time_scale, 0);
  ASSERT_TRUE(player.Tap("_btnCancel"));
  Wait(0.2);
  EXPECT_EQ(Answers(), "2+1-");
  EXPECT_EQ(engine.clock.time_scale, 1);
  EXPECT_FALSE(ui.IsShowingPanel(Panel_MessageBox));
}

TEST_F(PopupsTest, TheBackKeyAnswersTheTopQuestion) {
  ui.ShowMessageBox("ok", OK, Note("ok"));
  ui.ShowMessageBox("ask", ConfirmCancel, Note("ask"));
  // Back answers from the newest question to the oldest, with false where there is a Cancel and
  // true where there is only OK: ask-, then ok+.
  EXPECT_TRUE(Back());
  EXPECT_TRUE(Back());
  EXPECT_EQ(Answers(), "ask-ok+");
  EXPECT_FALSE(Back());
}

TEST_F(PopupsTest, ACheckBoxIsReportedAndStartsOff) {
  std::vector<std::pair<bool, bool>> heard;
  const auto note = [&](bool confirmed, bool checked) { heard.emplace_back(confirmed, checked); };
  // Two equal boxes are stacked. The mark set on the front one must not carry over to the next,
  // hence {true, true} and then {true, false}.
  for (int i = 0; i < 2; ++i) ui.ShowMessageBoxWithCheckbox("sell?", "always", ConfirmCancel, note);
  Wait(0.2);
  player.Tap("_toggle_check");
  player.Tap("_btnConfirm");
  player.Tap("_btnConfirm");
  EXPECT_EQ(heard, (std::vector<std::pair<bool, bool>>{{true, true}, {true, false}}));
}

TEST_F(PopupsTest, AQuestionCanBeTakenBack) {
  ui.ShowMessageBox("first", OK, Note("1"));  // number 2
  ui.ShowMessageBox("second", OK, Note("2"));
  Wait(0.2);
  // A number that belongs to no box changes nothing.
  ui.RemoveMessageBox(99);
  // Takes away the older box from behind the front one, so the visible text and the stopped clock
  // stay as they are.
  ui.RemoveMessageBox(2);
  EXPECT_EQ(TextOf("_label"), "second");
  EXPECT_EQ(engine.clock.time_scale, 0);
  // With the last box gone the clock runs again, yet no callback is told, since nobody has
  // answered.
  ui.RemoveMessageBox(3);
  EXPECT_EQ(engine.clock.time_scale, 1);
  EXPECT_EQ(Answers(), "");
}

// ---- Waiting ----

TEST_F(PopupsTest, AWaitEndsByItselfAndHidesWithADelay) {
  // The cover's delays must run on while the game's clock stands still.
  engine.clock.time_scale = 0;
  ui.ShowWait(true);
  EXPECT_TRUE(ui.IsShowingPanel(Panel_Wait));
  ui.ShowWait(false);
  Wait(0.1);
  // Comes 0.1 s after the hide and cancels it, so the cover is still there a second later.
  ui.ShowWait(true);
  Wait(1);
  EXPECT_TRUE(ui.IsShowingPanel(Panel_Wait)) << "a request that follows at once is covered to its end";
  ui.ShowWait(false);
  Wait(0.1);
  ui.ShowWait(false);
  EXPECT_TRUE(ui.IsShowingPanel(Panel_Wait));
  // Now 0.22 s have passed since the first hide but only 0.12 s since the second, which must not
  // start the delay anew.
  Wait(0.12);
  EXPECT_FALSE(ui.IsShowingPanel(Panel_Wait)) << "the first of both hides counts";

  ui.ShowWait(true);
  // Nobody hides this one: it is still there after 9.9 s and has gone by itself after 10.1 s.
  Wait(9.9);
  EXPECT_TRUE(ui.IsShowingPanel(Panel_Wait));
  Wait(0.2);
  EXPECT_FALSE(ui.IsShowingPanel(Panel_Wait));

  ui.ShowWaitGlobal(true);
  Wait(20);
  EXPECT_TRUE(ui.IsShowingPanel(Panel_WaitGlobal)) << "until somebody hides it";
}

TEST_F(PopupsTest, TheBackKeyWaitsForAShortRequestOnly) {
  ui.ShowMessageBox("ask", ConfirmCancel, Note("ask"));
  ui.ShowWait(true);
  const Job<bool> refused = Start(ui.HideByBackButton());
  // The request outlasts the press, which is then given up. The job still ends with true, so the
  // key counts as used although no question was answered.
  Wait(0.7);
  EXPECT_TRUE(refused.Done() && *refused.Result());
  EXPECT_EQ(Answers(), "") << "nothing closes while a request runs";
  const Job<bool> taken = Start(ui.HideByBackButton());
  ui.ShowWait(false);
  Wait(0.3);
  EXPECT_TRUE(taken.Done() && *taken.Result());
  EXPECT_EQ(Answers(), "ask-");

  ui.ShowWait(true);
  const Job<bool> late = Start(ui.HideByBackButton());
  // No question was open when the key was pressed, and this one must not receive the answer once
  // the request ends.
  ui.ShowMessageBox("what the request has brought", ConfirmCancel, Note("brought"));
  ui.ShowWait(false);
  Wait(0.3);
  EXPECT_TRUE(late.Done() && *late.Result());
  EXPECT_EQ(Answers(), "") << "the press was meant for what had been there before";
}

// ---- Notices ----

TEST_F(PopupsTest, NoticesFollowEachOther) {
  const auto shown = [this] {
    std::string texts;
    for (const UIOneLineNotice* notice : engine.FindAll<UIOneLineNotice>())
      if (notice->GetComponent<CanvasGroup>()->alpha > 0) texts += notice->pText();
    return texts;
  };
  engine.clock.time_scale = 0;
  for (const char* text : {"a", "b", "b", "a"}) ui.ShowSimpleErrorMsg(text);
  EXPECT_EQ(engine.FindAll<UIOneLineNotice>().size(), 2u) << "no text is repeated at once, or while it waits";
  // The notices overlap: a is alone after 1 s, both are visible after 2 s, and b is alone after 3
  // s.
  Wait(1);
  EXPECT_EQ(shown(), "a");
  Wait(1);
  EXPECT_EQ(shown(), "ab");
  const auto notices = engine.FindAll<UIOneLineNotice>();
  const auto place = [&](size_t i) {
    return notices.at(i)->object().GetComponentInChildren<Text>()->rect().ScreenRect();
  };
  // The lower edge of the older notice must not lie below the upper edge of the newer one.
  EXPECT_GE(place(0).y, place(1).Top()) << "both can be read";
  Wait(1);
  EXPECT_EQ(shown(), "b");

  // A lost notice does not hold up the next ones for ever.
  for (UIOneLineNotice* notice : engine.FindAll<UIOneLineNotice>()) notice->object().Destroy();
  Wait(0.1);
  ui.ShowSimpleErrorMsg("c");
  Wait(0.3);
  EXPECT_EQ(shown(), "c");
}

TEST_F(PopupsTest, NoticesKeepOffQuestions) {
  ui.ShowSimpleErrorMsg("news");
  Wait(0.5);
  // The notice is up before this tall box appears, and its lower edge must still end above the top
  // of the box.
  ui.ShowMessageBox("What is two and two?\n\nThree\nFour\nFive\nSix", OK);
  Wait(0.5);
  const UIOneLineNotice* notice = engine.FindAll<UIOneLineNotice>().at(0);
  const engine::Rect seen = notice->object().GetComponentInChildren<Text>()->rect().ScreenRect();
  EXPECT_GT(seen.y, player.Find("Box")->ScreenRect().Top());
}

TEST_F(PopupsTest, AMessageToAllIsNotCutShortByTheOneBefore) {
  using ObserverSystem::Msg::OnNetwork_GMNotce;
  Wait(0.02);  // the manager listens from its first frame on
  ObserverSystem::Handler::Broadcast(OnNetwork_GMNotce("first", 2));
  Wait(1);
  // Five seconds later this text must still be there, so the end of the first message may not
  // close the panel under the second.
  ObserverSystem::Handler::Broadcast(OnNetwork_GMNotce("second", 0));
  Wait(5);
  EXPECT_EQ(TextOf("_text_notice"), "second");
  // An empty text takes the message down.
  ObserverSystem::Handler::Broadcast(OnNetwork_GMNotce("", 0));
  Wait(0.2);
  EXPECT_FALSE(ui.IsShowingPanel(Panel_GMNotice));
}

TEST_F(PopupsTest, TheScreenFadesToBlackAndBack) {
  const auto darkness = [this] {
    // A curtain that is missing or switched off counts as 0, the same as a clear one.
    const SceneObject* screen = engine.Find("UI/FadePanel");
    return screen && screen->IsActive() ? screen->GetComponent<Image>()->color.a : 0;
  };
  const CanvasGroup& hud = *UIManager::HUDRoot()->GetComponent<CanvasGroup>();
  ui.FadeOut(1);
  Wait(1.1);
  EXPECT_EQ(darkness(), 1);
  EXPECT_EQ(hud.alpha, 0);
  ui.FadeIn(1);
  Wait(0.5);
  ui.FadeOut(1);  // the fade-in must not switch it off half way
  Wait(1.1);
  EXPECT_EQ(darkness(), 1);
  // Here the HUD comes back after the curtain: at 1.2 s the black is gone and the HUD still
  // hidden, and by 2.7 s it is fully there.
  ui.FadeIn_2(1);
  Wait(1.2);
  EXPECT_EQ(darkness(), 0);
  EXPECT_EQ(hud.alpha, 0) << "it comes later";
  Wait(1.5);
  EXPECT_EQ(hud.alpha, 1);

  ui.ShowMessageBox("The line is broken");
  Wait(0.2);
  ui.FadeOut(1);
  // A higher sibling index is drawn later, so the box lies in front of the curtain.
  EXPECT_GT(engine.FindFirst<UIMessageBox>()->object().SiblingIndex(), engine.Find("UI/FadePanel")->SiblingIndex())
      << "what waits behind the curtain may wait for the player";
}

// ---- The back key ----

TEST_F(PopupsTest, TheBackKeyGoesToTheFrontMostPanelThatWantsIt) {
  ui.ShowPanel(Panel_MonsterInformation, false);
  Wait(0.1);
  // The qualified name calls the base version directly and passes over any override of Show.
  engine.FindFirst<UIPanel_MonsterInformation>()->UIPanel_Base::Show();
  ui._ignore_back_button = true;
  EXPECT_FALSE(Back()) << "a lesson keeps its screens";
  ui.ShowPanel(Panel_AskEscape);
  EXPECT_EQ(engine.clock.time_scale, 0);
  EXPECT_TRUE(Back()) << "but no question";
  ui._ignore_back_button = false;
  EXPECT_TRUE(engine.FindFirst<UIPanel_MonsterInformation>()->IsOpen()) << "it was behind the question";
  // AskEscape was closed by the press before and is still fading; it must not swallow this one,
  // which belongs to the panel behind it.
  EXPECT_TRUE(Back()) << "the first, which still fades out, lets it pass";
  EXPECT_EQ(engine.clock.time_scale, 1);
  EXPECT_FALSE(Back());
}

}  // namespace
