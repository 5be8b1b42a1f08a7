/*
 * Checks what appears above the hero: the bars, the bubbles with its thoughts, and the fields for
 * typing a chat line. Most of it depends on time, so the tests let a little less or a little more
 * than a limit pass and then look at transparency, at the number of bubbles or at whether the line
 * is open.
 */
#include "engine/window/Input.h"
#include "game/hero/overhead/PlayerInfo.h"
#include "game/hero/overhead/PlayerUIHelper.h"
#include "game/hero/overhead/UIChatMessage.h"
#include "tests/game/hero/HeroTest.h"
#include "ui/framework/parts/UIFollowTarget.h"

namespace {

struct Overhead : HeroTest {
  std::vector<UIChatMessage*> Bubbles() { return engine.FindAll<UIChatMessage>(); }
  PlayerUIHelper& helper = hero().pUIHelper();
};

TEST_F(Overhead, BarsShowForThreeSecondsAfterAChange) {
  const PlayerInfo& bars = *hero()._playerInfo;
  // The bars are visible at first, and their three seconds must run out before the change of
  // health can be seen to bring them back.
  Pass(3.1f);
  EXPECT_EQ(bars.Alpha(), 0);
  status().SetHp(status().pHpMax_Calculated() / 2);
  Pass(2.4f);
  EXPECT_EQ(bars.Alpha(), 1);
  EXPECT_NEAR(bars.object().FindDeep("_hpProgress")->GetComponent<engine::Renderer>()->material.clip_right, 0.5, 0.01);
  // 2.4 and 0.7 make 3.1 seconds since the change, just past the limit.
  Pass(0.7f);
  EXPECT_EQ(bars.Alpha(), 0);
}

TEST_F(Overhead, BarsThatWereHiddenAreSoInTheNextStage) {
  PlayerInfo& bars = *hero()._playerInfo;
  Pass(3.1f);
  // As they come out of the pool.
  bars.object().Visit<engine::Renderer>(true, [](engine::Renderer& part) { return part.color.a = 1, true; });
  // The parts were made opaque by hand, so it is Init that has to hide them.
  bars.Init(&hero());
  EXPECT_EQ(bars.Alpha(), 0);
}

TEST_F(Overhead, ThoughtsComeAtMostOnceASecondStackUpAndEnd) {
  helper.ShowMonolog("One");
  Pass(0.5f);
  helper.ShowMonolog("Too soon");
  ASSERT_EQ(Bubbles().size(), 1u);
  const float height = Bubbles()[0]->GetComponent<UIFollowTarget>()->offset.y;
  // 0.5 and 0.6 make 1.1 seconds since the first thought, so the next is let through. The one in
  // between was dropped, as only two bubbles are there afterwards.
  Pass(0.6f);
  helper.ShowMonolog("Two");
  Pass(0.3f);
  ASSERT_EQ(Bubbles().size(), 2u);
  // The older bubble has moved up by at least the height of the newer one.
  EXPECT_GE(Bubbles()[0]->GetComponent<UIFollowTarget>()->offset.y, height + Bubbles()[1]->RectSize().y);

  helper.InstantHideAllDialogs(3);
  EXPECT_EQ(Bubbles().size(), 2u) << "they are not free for the pool";
  Pass(3.2f);
  EXPECT_TRUE(Bubbles().empty()) << "and what has ended does not come back";
}

TEST_F(Overhead, HoweverTypingEndsTheHudHearsOfIt) {
  for (const engine::Key last : {engine::Key::Enter, engine::Key::Back}) {
    const Heard heard{EType::OnShowKeyboard};
    helper.ShowPartyChatKeyboard();
    Pass(0.1f);
    engine::TextLine& line = engine.Get<engine::Input>().text_line;
    ASSERT_TRUE(line.IsOpen());
    line.Insert("Hello");
    line.Press(last);
    Pass(0.1f);
    // One event for opening the keyboard and one for closing it, whether the line ends with Enter
    // or with Back.
    EXPECT_EQ(heard.size(), 2u);
    EXPECT_EQ(engine.FindFirst<engine::TextInput>(), nullptr);
  }
}

TEST_F(Overhead, ALineThatNobodyHearsStaysInTheField) {
  helper.ShowChatKeyboard();
  Pass(0.1f);
  engine::TextLine& line = engine.Get<engine::Input>().text_line;
  line.Insert("Hello");
  line.Press(engine::Key::Enter);
  Pass(0.1f);
  // Enter could not deliver the line, so it stays open and its text is kept.
  ASSERT_TRUE(line.IsOpen());
  EXPECT_EQ(line.Text(), "Hello");
}

}  // namespace
