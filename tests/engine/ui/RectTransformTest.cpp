/*
 * Compares rectangles with numbers worked out by hand, first for anchors and margins, then for a
 * changing screen and for columns, rows and grids. Coordinates start at the lower left of a 720 x
 * 1280 screen, so whatever hangs at the top has its height taken from 1280. Some checks follow a
 * change directly, without a frame, and so demand that it takes effect within the call.
 */
#include "engine/graphics/Screen.h"
#include "tests/engine/ui/UiTest.h"

namespace {

TEST_F(UiTest, RectanglesHangOnTheirAnchors) {
  Show(R"(<Node name="Frame" anchor="top-left" size="100, 50" pos="10, -20">
            <Node name="Inside" anchor="fill" margin="5, 6, 7, 8"/>
            <Node name="Foot" anchor="fill-bottom" size="-20, 10" pos="0, 4"/>
            <Node name="Half" anchor="0, 0, 0.5, 1"/>
          </Node>)");
  // The top edge is 1280 - 20 = 1260, less 50 gives 1210. Margins run left, top, right, bottom:
  // Inside is 100 - 5 - 7 = 88 wide and starts 8 above the frame's lower edge. A size of -20 on a
  // filled axis means 20 less than the parent.
  EXPECT_EQ(Box("Frame"), (engine::Rect{10, 1210, 100, 50}));
  EXPECT_EQ(Box("Inside"), (engine::Rect{15, 1218, 88, 36}));
  EXPECT_EQ(Box("Foot"), (engine::Rect{20, 1214, 80, 10}));
  EXPECT_EQ(Box("Half"), (engine::Rect{10, 1210, 50, 50}));

  Rect("Frame").SetSize({200, 60});
  EXPECT_EQ(Box("Inside"), (engine::Rect{15, 1208, 188, 46})) << "within the call, without a frame";
}

TEST_F(UiTest, MovesAsASceneObjectCount) {
  Show(R"(<Node name="A" size="100, 100" pos="5, 0"/><Node name="B" anchor="bottom-left" size="300, 300"/>)");
  RectTransform& a = Rect("A");
  a.object().SetLocalPosition({50, 60});
  EXPECT_EQ(a.AnchoredPosition(), (Vec2{50, 60}));
  a.SetAnchoredPosition({1, 2});
  EXPECT_EQ(a.object().LocalPosition().xy(), (Vec2{1, 2}));

  const engine::Rect before = a.ScreenRect();
  // By default a new parent leaves the place on the screen alone; with Keep::LocalPlacement the
  // local values stay instead.
  a.object().SetParent(&Rect("B").object());
  EXPECT_EQ(a.ScreenRect(), before);
  a.object().SetParent(root, Keep::LocalPlacement);
  EXPECT_EQ(a.ParentRect(), root->GetComponent<RectTransform>());
}

TEST_F(UiTest, TheCanvasFollowsTheScreen) {
  Show(R"(<Node name="Corner" anchor="top-right" size="72, 10"/>)");
  engine.Get<Screen>().SetSize({1080, 2340});
  engine.Advance(0.01);
  // 1080 / 720 = 1.5, so 72 x 10 becomes 108 x 15 and the canvas is 2340 / 1.5 = 1560 high. With a
  // match of 1 the height decides and is 1280 again.
  EXPECT_EQ(Box("Corner"), (engine::Rect{972, 2325, 108, 15}));
  EXPECT_FLOAT_EQ(root->GetComponent<RectTransform>()->Height(), 1560);
  root->GetComponent<Canvas>()->SetMatch(1);
  EXPECT_FLOAT_EQ(root->GetComponent<RectTransform>()->Height(), 1280);
}

TEST_F(UiTest, ColumnsGiveTheirChildrenWhatTheyAskFor) {
  Show(
      R"(<Node name="List" anchor="top-left" size="200, 0" VerticalLayout.padding="10" VerticalLayout.spacing="0, 5"
                with="ContentFitter">
            <Node name="Own" size="50, 20"/>
            <Text name="Text" text="Three small goblins sit on a wall"/>
            <Node name="Asked" LayoutElement.height="30"/>
            <Node name="Aside" size="10, 10" LayoutElement.ignored="true" anchor="top-right"/>
          </Node>)");
  // Depends on the font, so it is measured and not written down as a number.
  const float text = Rect("Text").Height();
  EXPECT_GT(text, 60) << "several lines";
  EXPECT_EQ(Box("Own"), (engine::Rect{10, 1250, 50, 20}));
  EXPECT_EQ(Rect("Text").Width(), 180);
  // Padding, three children and the two gaps between them. Aside is ignored and follows its own
  // anchor.
  EXPECT_FLOAT_EQ(Rect("List").Height(), 10 + 20 + 5 + text + 5 + 30 + 10);
  EXPECT_EQ(Box("Aside"), (engine::Rect{190, 1270, 10, 10}));

  Get<Text>("Text").SetText("Short");
  Rect("Own").object().Destroy();
  EXPECT_EQ(Rect("List").object().ChildCount(), 3u);
  // Lays out at once, as no frame has passed since the changes.
  Rect("List").LayoutNow();
  EXPECT_FLOAT_EQ(Rect("List").Height(), 10 + Rect("Text").Height() + 5 + 30 + 10)
      << "the destroyed one no longer counts";
}

TEST_F(UiTest, RowsShareWhatIsLeftAndGridsWrap) {
  Show(R"(<Node name="Row" anchor="bottom-left" size="300, 40" HorizontalLayout.spacing="10">
            <Node name="A" size="50, 20"/><Node name="B" LayoutElement.flexible="1"/>
            <Node name="C" LayoutElement.flexible="3"/>
          </Node>
          <Node name="Grid" anchor="top-left" size="230, 0" GridLayout.cell="100, 50" GridLayout.spacing="10, 10"
                with="ContentFitter"><Node repeat="5" name="Cell{number}"/></Node>)");
  // 300 less two gaps of 10 and the 50 of A leaves 230, shared 1 to 3 as 57.5 and 172.5.
  EXPECT_EQ(Box("A"), (engine::Rect{0, 20, 50, 20}));
  EXPECT_EQ(Box("B"), (engine::Rect{60, 0, 57.5f, 40}));
  EXPECT_EQ(Box("C"), (engine::Rect{127.5f, 0, 172.5f, 40}));
  // Two cells and a gap need 210 of the 230, a third would need 320. Five cells thus make three
  // rows, 3 * 50 + 2 * 10 = 170 high, and the fourth cell is the second in the second row.
  EXPECT_EQ(Box("Cell4"), (engine::Rect{110, 1170, 100, 50}));
  EXPECT_EQ(Rect("Grid").Height(), 170);
}

}  // namespace
