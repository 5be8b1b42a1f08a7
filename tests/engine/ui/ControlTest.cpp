/*
 * Plays a finger on buttons, toggles, sliders, dropdowns and text fields and compares what their
 * handlers report with the expected reports, in order. The handlers all append lines to one shared
 * list. The fixture empties it at the start of a test, and Told() hands the lines over and empties
 * it again, so an expectation covers just what happened since the one before. Layouts find the
 * handler classes by name, which is why those are registered along with their operations.
 */
#include "engine/core/BoxCollider.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Slider.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/Toggle.h"
#include "tests/engine/ui/UiTest.h"

namespace {

// Stands outside the fixture because the components made from a layout have no way to reach the
// running test.
std::vector<std::string> story;

// Tells what it hears.
class Listener : public Widget, public PressListener, public DragListener, public HoverListener {
 public:
  // Adds the finger's number unless it is 0: finger 0 gives "Front down", finger 3 gives "Front
  // down3".
  void Tell(const char* what, const PointerEvent& event) {
    story.push_back(object().name + " " + what + (event.id ? std::to_string(event.id) : ""));
  }
  void OnPointerEnter(const PointerEvent& event) override { Tell("enter", event); }
  void OnPointerExit(const PointerEvent& event) override { Tell("exit", event); }
  void OnPointerDown(const PointerEvent& event) override { Tell("down", event); }
  void OnPointerUp(const PointerEvent& event) override { Tell("up", event); }
  void OnPointerClick(const PointerEvent& event) override { Tell("click", event); }
  void OnBeginDrag(const PointerEvent& event) override { Tell("begin", event); }
  void OnEndDrag(const PointerEvent& event) override { Tell("end", event); }
};
REGISTER_COMPONENT(Listener);

// Stands in the world.
class Guard : public Component, public PressListener {
 public:
  // Added in code by its type, not by a layout, so it needs no registration.
  void OnPointerDown(const PointerEvent&) override { story.push_back(object().name + " down"); }
  void OnPointerUp(const PointerEvent&) override { story.push_back(object().name + " up"); }
  void OnPointerClick(const PointerEvent&) override { story.push_back(object().name + " click"); }
};

// The handlers of a panel, as layouts bind them.
class Panel : public Component {
 public:
  void OnClose() { story.push_back("close"); }
  void OnBag(int32_t bag) { story.push_back("bag " + std::to_string(bag)); }
  void OnTab(bool on) { story.push_back(on ? "on" : "off"); }
  void OnName(const std::string& name) { story.push_back("name " + name); }
  // Reports a frame after the click, so "later" shows that a button also runs operations that are
  // coroutines to their end.
  Task<> CoLater() {
    co_await NextFrame();
    story.push_back("later");
  }
};
REGISTER_COMPONENT(Panel);
OPERATION(Panel, OnClose);
OPERATION(Panel, OnBag);
OPERATION(Panel, OnTab);
OPERATION(Panel, OnName);
OPERATION(Panel, CoLater);

struct ControlTest : UiTest {
  ControlTest() { story.clear(); }
  using Story = std::vector<std::string>;
  Story Told() { return std::exchange(story, {}); }
};

// Icon listens to nothing, so down, up and click climb to Front and stop there. Enter and exit go
// to Back as well, the inner one first.
TEST_F(ControlTest, AFingerIsToldToTheNearestListener) {
  Show(R"(<Node name="Back" size="400, 400" with="Listener">
            <Image name="Front" size="200, 200" with="Listener"><Image name="Icon" size="50, 50"/></Image>
          </Node>)");
  player.Tap("Icon");
  EXPECT_EQ(Told(),
            (Story{"Front enter", "Back enter", "Front down", "Front up", "Front click", "Front exit", "Back exit"}));

  // 150 to the right lies beyond Front, which reaches 100 from its centre. Back is told "exit"
  // too, although its 400 would reach that far: it is a plain Node without an Image. Front was
  // pressed, so it still gets the up and the end of the drag, but no click.
  player.Drag("Icon", {150, 0}, 3);
  EXPECT_EQ(Told(), (Story{"Front enter", "Back enter", "Front down", "Front begin", "Front exit", "Back exit",
                           "Front up", "Front end"}));

  // Front dies while finger 3 holds it. The release must not reach the dead object, so only Back
  // hears its exit.
  player.Press({360, 640}, 3);
  Rect("Front").object().Destroy();
  player.Release(3);
  EXPECT_EQ(Told(), (Story{"Front enter3", "Back enter3", "Front down3", "Back exit3"}));
}

TEST_F(ControlTest, WhereNoUiIsTheWorldIsPressed) {
  Show(R"(<Image name="Window" size="100, 100" pos="200, 0"/>)");
  engine.Create("camera").AddComponent<Camera>().size = 1;
  const auto add = [&](const char* name, Vec2 size, int32_t order) {
    SceneObject& object = engine.Create(name);
    object.AddComponent<MeshRenderer>().sorting_order = order;
    object.AddComponent<BoxCollider>().size = size;
    object.AddComponent<Guard>();
  };
  add("front", {0.2f, 0.2f}, 2);
  add("back", {2, 2}, 1);
  SceneObject& reach = engine.Create("reach");  // of somebody's blows: it hears nothing
  reach.AddComponent<MeshRenderer>().sorting_order = 3;
  reach.AddComponent<BoxCollider>().size = {2, 2};
  // All three colliders cover the centre. "reach" is drawn on top with order 3 but has no
  // listener, so the press goes on to "front" with order 2, and "back" hears nothing.
  player.Press({360, 640});
  player.Release();
  EXPECT_EQ(Told(), (Story{"front down", "front up", "front click"}));
  // 160 pixels left of the centre misses the small "front" and meets "back". The finger then
  // travels to just below the upper edge of the screen, and its release there still makes a click.
  player.Press({200, 640});
  player.MoveTo({200, 1279});
  player.Release();
  EXPECT_EQ(Told(), (Story{"back down", "back up", "back click"}));
  // The window has no listener of its own, yet it keeps the press from "back", which lies behind
  // it.
  player.Tap("Window");
  EXPECT_EQ(Told(), Story());
}

TEST_F(ControlTest, WhatTakesThePointerHidesWhatIsBehind) {
  Show(R"(<Image name="Low" size="300, 300"/><Text name="Words" text="words" size="300, 300"/>
          <TouchArea name="Wall" size="100, 100"/>)");
  // HitAll lists from front to back, later siblings first. Words has the same size as Low but is
  // not in the list, so a text lets the pointer through while a TouchArea takes it. At x = 250,
  // 110 from the centre, Wall with its reach of 50 is missed and Low with 150 is hit.
  Ui& ui = engine.Get<Ui>();
  EXPECT_EQ(ui.HitAll({360, 640}), (std::vector<SceneObject*>{&Rect("Wall").object(), &Rect("Low").object()}));
  EXPECT_EQ(ui.Hit({250, 640}), &Rect("Low").object());
  EXPECT_FALSE(ui.IsOverUi({10, 10}));
}

TEST_F(ControlTest, ButtonsCallTheOperationsOfTheirPanel) {
  // A click may name several calls, parted by semicolons, may pass a number, and may call a method
  // on another node by that node's name. Plain operations are those of the Panel above the button.
  Show(R"xml(<Node name="Panel" anchor="fill" with="Panel CanvasGroup">
            <Image name="Close" size="50, 50" Button.click="OnClose; CoLater"/>
            <Image name="Bag" size="50, 50" pos="100, 0" Button.click="OnBag(3)"/>
            <Image name="Hide" size="50, 50" pos="200, 0" Button.click="Close.SetActive(false)"/>
          </Node>)xml");
  player.Tap("Close");
  player.Tap("Bag");
  EXPECT_EQ(Told(), (Story{"close", "later", "bag 3"}));
  player.Tap("Hide");
  EXPECT_FALSE(Rect("Close").object().IsActive());
  // The binding now points to a destroyed node. The tap must neither crash nor fall back on the
  // button's own object.
  Rect("Close").object().Destroy();
  player.Tap("Hide");
  EXPECT_TRUE(Rect("Hide").object().IsActive()) << "what was to be hidden is gone";

  // Two separate switches: one on the group above the buttons, one on the buttons themselves. The
  // group is switched on again first, so that the second tap tests the buttons alone.
  Get<CanvasGroup>("Panel").interactable = false;
  player.Tap("Bag");
  Get<CanvasGroup>("Panel").interactable = true;
  SetButtonsInteractable(*root, false);
  player.Tap("Bag");
  EXPECT_EQ(Told(), Story{});
}

// A press aimed at one thing must not trigger another that has just appeared under the finger.
// Things that were merely covered, and so were active before, do count at once.
TEST_F(ControlTest, AQuickSecondPressMeansWhatTheFirstOneHit) {
  Show(R"xml(<Node name="Panel" anchor="fill" with="Panel">
            <Node name="Shop" anchor="fill">
              <Image name="Buy" size="50, 50" Button.click="OnBag(1); Question.SetActive(true)"/>
              <Image name="More" size="50, 50" pos="60, 0" Button.click="OnBag(2); Spinner.SetActive(true)"/>
            </Node>
            <Node name="Page" anchor="fill" active="false">
              <Image name="Cover" anchor="fill" Button.click="OnBag(3)"/>
              <Image name="Again" size="50, 50" Button.click="OnBag(4)" active="false"/>
            </Node>
            <Node name="Prizes" anchor="fill" active="false">
              <Node repeat="3" name="Prize" anchor="fill"><Image name="Claim" size="50, 50" Button.click="OnBag({number})"/></Node>
            </Node>
            <TouchArea name="Question" anchor="fill" active="false"><Image name="Buy" size="90, 50" Button.click="OnBag(300)"/></TouchArea>
            <TouchArea name="Spinner" anchor="fill" active="false"/>
          </Node>)xml");
  // The game's clock stands still, so the waiting times below must be measured without its scale.
  engine.clock.time_scale = 0;
  // Waits first and presses then, so the pause is the time since the press before. x is counted
  // from the middle of the screen.
  const auto press = [this](float x, double pause) {
    player.Wait(pause);
    player.Press({360 + x, 640});
    player.Release();
  };
  // The first press gives "bag 1" and opens Question, whose own Buy lies at the same place. The
  // presses 0.3 and 0.6 seconds later are dropped, also the one at 30, where only the wider new
  // button reaches. The next one, at 0.9 seconds, counts.
  press(0, 0);
  for (const float x : {0, 30}) press(x, 0.3);
  EXPECT_EQ(Told(), Story{"bag 1"}) << "the question has only just come up there";
  press(0, 0.3);
  EXPECT_EQ(Told(), Story{"bag 300"}) << "by now it has been read";

  // More opens Spinner, which swallows the press at 0. Once the cover is gone, Buy and More answer
  // after only 0.1 seconds, as they were active beneath it.
  Rect("Question").object().SetActive(false);
  press(60, 0.8);
  press(0, 0.8);
  Rect("Spinner").object().SetActive(false);
  press(0, 0.1);
  Rect("Question").object().SetActive(false);
  press(60, 0.1);
  EXPECT_EQ(Told(), (Story{"bag 2", "bag 1", "bag 2"})) << "both have been there all the time";

  Rect("Spinner").object().SetActive(false);
  Rect("Page").object().SetActive(true);
  press(0, 0.8);
  // At the fifth press Again has been there for 2.5 seconds and is still not pressed, so its age
  // alone does not decide. It takes a longer pause, 0.8 seconds, before a press counts.
  Rect("Again").object().SetActive(true);
  for (int i = 0; i < 5; ++i) press(0, 0.5);
  EXPECT_EQ(Told(), Story{"bag 3"}) << "who taps on through a page doesn't press what its last piece brings";
  press(0, 0.8);
  EXPECT_EQ(Told(), Story{"bag 4"});

  // The three rows lie on one another with the last on top. Child() counts from 0, so hiding 2 and
  // then 1 uncovers the rows with number 2 and 1. Presses 0.35 seconds apart all count here.
  Rect("Prizes").object().SetActive(true);
  press(0, 0.8);
  for (const size_t claimed : {2, 1}) {
    Rect("Prizes").object().Child(claimed)->SetActive(false);
    press(0, 0.35);
  }
  EXPECT_EQ(Told(), (Story{"bag 3", "bag 2", "bag 1"})) << "the next row has come up, and its button means the same";
}

TEST_F(ControlTest, ATabTellsTheOneGoneOffFirst) {
  Show(R"(<Node name="Tabs" anchor="fill" with="ToggleGroup">
            <Image name="A" size="50, 50" Toggle.on="true" group="Tabs"/>
            <Image name="B" size="50, 50" pos="100, 0" with="Toggle" group="Tabs" tells_every_tap="true"/>
          </Node>)");
  Toggle &a = Get<Toggle>("A"), &b = Get<Toggle>("B");
  // The name is copied into the handler because the handler outlives this call. Its check runs
  // inside the notification: when A reports "off", B must already be on.
  const auto note = [&](const char* name) {
    return [&a, &b, name](bool on) {
      EXPECT_NE(a.IsOn(), b.IsOn()) << "the group has settled";
      story.push_back(std::string(name) + (on ? " on" : " off"));
    };
  };
  a.changed.Add(note("A"));
  b.changed.Add(note("B"));
  player.Tap("A");
  EXPECT_EQ(Told(), Story{}) << "one stays on";
  player.Tap("B");
  // B is on already; it reports again only because of tells_every_tap. A, without it, stayed
  // silent above.
  player.Tap("B");
  EXPECT_EQ(Told(), (Story{"A off", "B on", "B on"}));
  // The silent way still switches B off through the group, as Chosen() shows, but calls no
  // handler.
  a.SetOnSilently(true);
  EXPECT_EQ(Told(), Story{});
  EXPECT_EQ(Get<ToggleGroup>("Tabs").Chosen(), &a);
}

TEST_F(ControlTest, SlidersKeepTheirLimitsAndSteps) {
  Show(R"(<Node size="200, 20" name="Way" with="TouchArea Slider" max="10" whole="true"/>)");
  Slider& slider = Get<Slider>("Way");
  slider.changed.Add([](float value) { story.push_back(std::to_string(static_cast<int>(value))); });
  player.Tap("Way");
  EXPECT_EQ(slider.Value(), 5);
  // The slider spans x from 260 to 460, so 310 means 50 / 200 * 10 = 2.5, which whole numbers turn
  // into 2. 900 is far past the end and gives 10.
  player.Press({310, 640});
  player.MoveTo({900, 640});
  player.Release();
  // 99 is cut to 10, which is the value already, so no handler is called. The silent 2.4 becomes 2
  // and leaves no line either.
  slider.SetValue(99);
  slider.SetValueSilently(2.4f);
  EXPECT_EQ(slider.Value(), 2);
  EXPECT_EQ(Told(), (Story{"5", "2", "10"}));
}

TEST_F(ControlTest, DropdownsShowTheirListOverEverything) {
  Show(R"(<Node name="Panel" anchor="fill">
            <Image name="Grade" size="200, 50" with="Dropdown" options="Knight|Wizard|Bard" label="Chosen" list="List" item="Entry">
              <Text name="Chosen"/>
              <Image name="List" active="false" size="200, 0" pos="0, -200" with="VerticalLayout ContentFitter">
                <Image name="Entry" size="0, 40" with="Button"><Text name="Words"/></Image>
              </Image>
            </Image>
          </Node><Image name="Above" anchor="fill"/>)");
  // Above would take the tap meant for Grade. It is needed only as a later sibling that the open
  // list must come after.
  Rect("Above").object().SetActive(false);
  player.Tap("Grade");
  Dropdown& grade = Get<Dropdown>("Grade");
  ASSERT_TRUE(grade.IsOpen());
  // Panel and Above are children 0 and 1, so the opened list is child 2, the last and thus the
  // topmost.
  const auto buttons = root->Child(2)->GetComponentsInChildren<Button>();
  ASSERT_EQ(buttons.size(), 4u) << "the wall and three entries";
  // Button 0 is the wall, so button 2 is the second entry, whose value is 1 when counted from 0.
  const Vec2 wizard = RectTransform::Of(buttons[2]->object())->ScreenRect().Center();
  player.Press(wizard);
  player.Release();
  EXPECT_FALSE(grade.IsOpen());
  EXPECT_EQ(grade.Value(), 1);
  EXPECT_EQ(Get<Text>("Chosen").GetText(), "Wizard");

  player.Tap("Grade");
  // The corner hits the wall around the list, which closes it and leaves the choice alone.
  player.Press({5, 5});
  player.Release();
  EXPECT_FALSE(grade.IsOpen());
  EXPECT_EQ(grade.Value(), 1);
}

TEST_F(ControlTest, AListWithoutRoomBelowOpensUpwards) {
  Show(R"(<ChoiceField name="Sort" anchor="bottom" options="Rarity|Level|Price"/>)");
  player.Tap("Sort");
  // Opening adds the wall as the last child of the root, and the list is the wall's first child.
  const SceneObject& list = *root->Child(root->ChildCount() - 1)->Child(0);
  EXPECT_GE(RectTransform::Of(list)->ScreenRect().y, Box("Sort").Top());
}

TEST_F(ControlTest, TextFieldsAreWrittenInto) {
  Show(R"(<Node name="Panel" anchor="fill" with="Panel">
            <Image name="Field" size="300, 50" TextInput.submitted="OnName" label="Words" placeholder="Hint">
              <Text name="Hint" text="Your name"/><Text name="Words" anchor="fill"/>
            </Image>
          </Node>)");
  TextInput& field = Get<TextInput>("Field");
  field.ended.Add([](const std::string& text) { story.push_back("ended " + text); });
  EXPECT_TRUE(Rect("Hint").object().IsActive());
  player.Type("Field", "Mira 미라");
  EXPECT_EQ(Get<Text>("Words").GetText(), "Mira 미라");
  EXPECT_FALSE(Rect("Hint").object().IsActive());
  // Enter both submits and ends, in this order.
  player.PressEnter();
  EXPECT_EQ(Told(), (Story{"name Mira 미라", "ended Mira 미라"}));

  player.Tap("Field");
  EXPECT_TRUE(field.IsFocused());
  // A press elsewhere takes the focus away. That ends the writing without submitting it, so OnName
  // is not called.
  player.Press({10, 10});
  player.Release();
  EXPECT_FALSE(field.IsFocused());
  EXPECT_EQ(Told(), Story{"ended Mira 미라"});
}

}  // namespace
