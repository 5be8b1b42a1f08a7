/*
 * Feeds touches, keys and typed text into an Input and checks what each NextFrame makes of them.
 * Events wait for the next frame, and those of one touch may be spread over several so that none
 * is missed. While the text line is open, it takes the keys away from the game. The last test
 * drives a TextLine directly, without frames.
 */
#include "engine/window/Input.h"

namespace engine {
namespace {

TEST(InputTest, ATapWithinOneFrameIsSeenPressedThenReleased) {
  Input input;
  // All three events arrive before the first frame, yet the press, the release and the second
  // press each get a frame of their own. The release moved the touch from x = 10 to 12, hence the
  // 2 below.
  input.Press(0, {10, 20});
  input.Release(0, {12, 20});
  input.Press(0, {50, 50});
  input.NextFrame();
  ASSERT_EQ(input.TouchCount(), 1);
  EXPECT_TRUE(input.AnyPressed());
  EXPECT_FALSE(input.Find(0)->released);
  input.NextFrame();
  ASSERT_EQ(input.TouchCount(), 1);
  EXPECT_FALSE(input.AnyPressed());
  EXPECT_TRUE(input.Find(0)->released);
  EXPECT_EQ(input.Find(0)->moved, (Vec2{2, 0}));
  input.NextFrame();  // the second tap begins
  EXPECT_TRUE(input.AnyPressed());
  EXPECT_EQ(input.PointerPosition(), (Vec2{50, 50}));
}

TEST(InputTest, PinchIsTheChangeOfDistance) {
  Input input;
  input.Press(1, {0, 0});
  input.NextFrame();
  input.Press(2, {100, 0});
  input.NextFrame();
  // The second finger has only just landed, so there is no earlier distance to compare with.
  EXPECT_EQ(input.Pinch(), 0);
  input.Move(1, {-10, 0});
  input.Move(2, {120, 0});
  input.NextFrame();
  // The distance grew from 100 to 120 - (-10) = 130. It is the change of one frame, so it is 0
  // again in the next.
  EXPECT_EQ(input.Pinch(), 30);
  input.NextFrame();
  EXPECT_EQ(input.Pinch(), 0);
  input.ReleaseAll();
  input.NextFrame();
  input.NextFrame();
  EXPECT_EQ(input.TouchCount(), 0);
}

TEST(InputTest, KeysWriteWhileTheTextLineIsOpen) {
  Input input;
  input.Press(Key::Left);
  input.NextFrame();
  EXPECT_TRUE(input.IsPressed(Key::Left));
  input.NextFrame();
  EXPECT_FALSE(input.IsPressed(Key::Left));
  EXPECT_TRUE(input.IsHeld(Key::Left));

  // Two characters are there and four are allowed, so only the first two typed ones get in. Left
  // then steps back over the last, and Backspace removes the one before it.
  input.text_line.Open("가a", {.limit = 4});
  input.Type("나다라\n");
  input.Press(Key::Left);
  input.Press(Key::Backspace);
  input.NextFrame();
  EXPECT_FALSE(input.IsHeld(Key::Left));
  EXPECT_EQ(input.text_line.Text(), "가a다");
  // The caret counts bytes: three for the first letter and one for the "a".
  EXPECT_EQ(input.text_line.Caret(), 4u);
  input.Press(Key::Back);
  input.NextFrame();
  EXPECT_EQ(input.text_line.GetState(), TextLine::State::Cancelled);
  EXPECT_FALSE(input.IsPressed(Key::Back));  // it closed the line, and must not close the panel too
}

TEST(InputTest, TextLineKeepsToItsRules) {
  TextLine line;
  line.Open("1", {.digits_only = true});
  line.Insert("a2-3");
  EXPECT_EQ(line.Text(), "123");
  line.Compose("하");
  line.Press(Key::Enter);  // confirms what is being put together, not the line
  EXPECT_TRUE(line.IsOpen());
  line.Compose("");
  line.Press(Key::Enter);
  EXPECT_EQ(line.GetState(), TextLine::State::Submitted);
  // Opening the line again drops the old text and rules; with several lines allowed, Enter writes
  // a line break and does not submit.
  line.Open("", {.multi_line = true});
  line.Insert("one");
  line.Press(Key::Enter);
  EXPECT_EQ(line.Text(), "one\n");
}

}  // namespace
}  // namespace engine
