/*
 * Moves scroll views, lists and page views by finger and by call, and checks where they come to
 * rest. The list tests share a provider that writes each row's index into its text, so the visible
 * rows can be read back as a string. Vertical positions run from 1 at the top to 0 at the bottom.
 */
#include "engine/ui/ListView.h"
#include "engine/ui/PageView.h"
#include "tests/engine/ui/UiTest.h"

namespace {

struct ScrollTest : UiTest {
  // The texts of the rows that show, from the first on.
  std::string Shown(const ListView& list) {
    std::string shown;
    for (int32_t i = 0; i < list.Count(); ++i) {
      if (const SceneObject* row = list.ShownRow(i)) shown += row->GetComponentInChildren<Text>()->GetText() + " ";
    }
    return shown;
  }
  ListView& ShowList(const std::string& attributes, int32_t count) {
    Show("<ListView name=\"List\" size=\"200, 300\" content=\"Rows\" " + attributes +
         "><Node name=\"Rows\">"
         "<Node name=\"Low\" size=\"0, 100\"><Text/></Node><Node name=\"High\" size=\"0, 150\"><Text/></Node>"
         "</Node></ListView>");
    ListView& list = Get<ListView>("List");
    // Reads rows_there anew at each call, so a test can shorten the supply later; null says that
    // there is no such row. Every fifth row, 4, 9 and so on, is 150 high instead of 100. The text
    // is set each time because rows are used again.
    list.Init(count, [this](ListView& view, int32_t index) -> SceneObject* {
      if (index >= rows_there) return nullptr;
      SceneObject* row = view.NewRow(index % 5 == 4 ? "High" : "Low");
      row->GetComponentInChildren<Text>()->SetText(std::to_string(index));
      ++filled;
      return row;
    });
    return list;
  }
  int32_t rows_there = 1000, filled = 0;
};

TEST_F(ScrollTest, TheContentFollowsTheFingerAndComesBackFromItsEnds) {
  Show(
      R"(<ScrollView name="View" size="200, 300" content="All"><Node name="All" anchor="fill-top" size="0, 600"/></ScrollView>)");
  ScrollView& view = Get<ScrollView>("View");
  EXPECT_EQ(view.Position(), (Vec2{0, 1}));
  player.Press({360, 640});
  player.MoveTo({360, 660});
  player.MoveTo({360, 760});
  // The content is 300 higher than the view. The finger went up 120, and 1 - 120 / 300 = 0.6.
  EXPECT_NEAR(view.Position().y, 0.6, 0.01);
  player.Release();
  EXPECT_GT(view.velocity.y, 100) << "it runs on";
  player.Wait(2);
  EXPECT_NEAR(view.Position().y, 0, 0.01) << "and ends at its end";

  // Far more than there is to scroll, so the content is pulled past its upper end and has to come
  // back.
  player.Drag("View", {0, -700});
  EXPECT_GT(view.Position().y, 1);
  player.Wait(2);
  EXPECT_FLOAT_EQ(view.Position().y, 1);
  view.locked = true;
  player.Drag("View", {0, 200});
  EXPECT_FLOAT_EQ(view.Position().y, 1);
}

TEST_F(ScrollTest, AListMakesOnlyTheRowsInView) {
  ListView& list = ShowList("", 100);
  EXPECT_EQ(Shown(list), "0 1 2 3 ");
  list.MoveTo(50);
  EXPECT_EQ(Shown(list), "50 51 52 53 ");
  EXPECT_LE(Rect("Rows").object().ChildCount(), 8u) << "rows are used again";
  // Row 99 is a high one: 150 + 100 leaves 50 of the 300, where a part of 97 shows.
  list.MoveTo(99);
  EXPECT_EQ(Shown(list), "97 98 99 ") << "the last one at the lower end";
  EXPECT_FLOAT_EQ(list.Position().y, 0);

  filled = 0;
  list.Refresh();
  EXPECT_EQ(filled, 3);
  list.SetCount(98, false);
  EXPECT_EQ(Shown(list), "95 96 97 ");
  list.SetCount(2);
  EXPECT_EQ(Shown(list), "0 1 ");
}

TEST_F(ScrollTest, AnOpenListEndsWithItsProvider) {
  // Must be set before the list is made, as Init already asks the provider for rows.
  rows_there = 5;
  ListView& list = ShowList("", ListView::kOpen);
  EXPECT_EQ(Shown(list), "0 1 2 3 ");
  // Rows 3 and 4 fill only 250, so 2 shows as well. The null for row 5 has turned the open count
  // into 5.
  list.MoveTo(3);
  EXPECT_EQ(Shown(list), "2 3 4 ");
  EXPECT_EQ(list.Count(), 5);
  rows_there = 2;
  list.Refresh();
  EXPECT_EQ(Shown(list), "0 1 ");
}

TEST_F(ScrollTest, AProviderMayChangeTheCount) {
  ListView& list = ShowList("", 2);
  const auto provide = [&](int32_t most) {
    return [most](ListView& view, int32_t index) {
      // Changes the count from within the call that asks for the last row. With 2 growing to 10
      // the list must go on filling; with 3 shrinking to 1 it must drop rows it has already been
      // given, including the one returned here.
      if (index + 1 == view.Count() && view.Count() != most) view.SetCount(most, false);
      SceneObject* row = view.NewRow("Low");
      row->GetComponentInChildren<Text>()->SetText(std::to_string(index));
      return row;
    };
  };
  list.Init(2, provide(10));
  EXPECT_EQ(Shown(list), "0 1 2 3 ");
  list.Init(3, provide(1));
  EXPECT_EQ(Shown(list), "0 ");
}

TEST_F(ScrollTest, AListMayGrowUpwards) {
  ListView& list = ShowList(R"(direction="up")", 20);
  EXPECT_FLOAT_EQ(list.Position().y, 0) << "the first row stands below";
  EXPECT_LT(RectTransform::Of(*list.ShownRow(0))->ScreenRect().y, RectTransform::Of(*list.ShownRow(1))->ScreenRect().y);
}

TEST_F(ScrollTest, AListSnapsToARow) {
  ListView& list = ShowList(R"(snaps="true")", 20);
  player.Press({360, 640});
  // 135 in all, or 1.35 rows, so row 1 is the nearest. The finger rests before it lifts, so that
  // the place counts and not the speed.
  player.MoveTo({360, 655});
  player.MoveTo({360, 775});
  player.Wait(0.3);
  player.Release();
  player.Wait(1.5);
  EXPECT_EQ(list.FirstShown(), 1);
  EXPECT_NEAR(RectTransform::Of(*list.ShownRow(1))->ScreenRect().Top(), Box("List").Top(), 0.01);
}

TEST_F(ScrollTest, ASwipeTurnsThePage) {
  Show(
      R"(<PageView name="View" size="300, 200" content="Pages"><Node name="Pages" anchor="fill-left" pivot="0, 0.5" with="HorizontalLayout ContentFitter"
            ContentFitter.horizontal="true" ContentFitter.vertical="false"><Node repeat="3" name="Page{index}" size="300, 0"/></Node></PageView>)");
  PageView& view = Get<PageView>("View");
  std::vector<int32_t> turned;
  view.changed.Add([&](int32_t page) { turned.push_back(page); });
  // A fifth of the page's width is enough to turn it. {index} counts from 0, so Page1 is the
  // second page.
  player.Drag("View", {-60, 0}, 3);
  player.Wait(1);
  EXPECT_EQ(Box("Page1"), Box("View"));
  view.GoTo(2, true);
  EXPECT_EQ(Box("Page2"), Box("View"));
  // Already on the last page, so nothing turns and no handler is called.
  view.Next();
  EXPECT_EQ(turned, (std::vector<int32_t>{1, 2}));
}

}  // namespace
