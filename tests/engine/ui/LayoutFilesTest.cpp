/*
 * Reads small XML layouts and checks the objects, fields and log messages that come of them. Most
 * tests go through Show, which reads, instantiates and lets a frame pass; the test of mistakes
 * stops after reading, since they are reported there. Two components serve as targets for
 * attributes: one lists its fields by hand, the other through a macro.
 */
#include "engine/graphics/DrawList.h"
#include "engine/graphics/Drawings.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/SpriteRenderer.h"
#include "engine/storage/Files.h"
#include "engine/ui/Control.h"
#include "engine/ui/Image.h"
#include "engine/ui/Theme.h"
#include "tests/engine/ui/UiTest.h"

namespace {

class Shop : public Component {
 public:
  Ref<Text> title;
  Ref<Button> buy;  // optional
  std::vector<Ref<Image>> shelves;
  std::vector<int32_t> prices;
  LayoutRef row;
  // The string is the attribute's name in a layout, so changing it breaks the layouts that use it,
  // whatever the member is called.
  void ListFields(FieldList& fields) override {
    fields.Add("title", title);
    fields.Add("buy", buy);
    fields.Add("shelves", shelves);
    fields.Add("prices", prices);
    fields.Add("row", row);
  }
};
REGISTER_COMPONENT(Shop);

TEST_F(UiTest, LayoutsFillTheFieldsOfComponents) {
  Show(R"(<Shop name="Shop" title="Sign/Name" shelves="Shelves/*" prices="5|70" row="PushButton">
            <Node name="Sign"><Text name="Name" text="{0} coins" color="$gold"/></Node>
            <Node name="Shelves"><Image repeat="3" name="Shelf{number}"/></Node>
          </Shop>)");
  Shop& shop = Get<Shop>("Shop");
  EXPECT_EQ(shop.title, &Get<Text>("Name")) << "of the copy, not of the template";
  EXPECT_EQ(shop.title->GetText(), "{0} coins");
  EXPECT_EQ(shop.title->color, Color::Hex(0xFFC857));
  // The layout does not mention it, and an unset reference simply tests as false.
  EXPECT_FALSE(shop.buy);
  ASSERT_EQ(shop.shelves.size(), 3u);
  EXPECT_EQ(shop.shelves[2]->object().name, "Shelf3");
  EXPECT_EQ(shop.prices, (std::vector<int32_t>{5, 70}));
  // The field holds a layout by name; each Make builds an object from it under the given parent.
  EXPECT_TRUE(shop.row.Make(&shop.object())->GetComponent<Button>());
}

// Its references are named like nodes, so that a layout can leave the attribute out and have the
// node found by the field's name.
class Shelf : public Component {
 public:
  Ref<Text> _label, _other, _none;
  std::vector<Ref<Image>> _goods;
  int32_t sold = 0;
  FIELDS(Component, _label, _other, _none, _goods, sold)
};
REGISTER_COMPONENT(Shelf);

TEST_F(UiTest, ReferencesFindTheNodesThatAreCalledLikeThem) {
  // There are three nodes called _label: one outside and one in each copy. Shelf2 must take its
  // own, with the text "2". An outer _none exists as well, but the empty attribute keeps that
  // field unset. The list _goods takes the children of the node with its name.
  Show(R"(<Node><Text name="_label"/><Text name="_none"/>
            <Shelf repeat="2" name="Shelf{number}" sold="3" _other="_label" _none="">
              <Node><Text name="_label" text="{number}"/><Node name="_goods"><Image/><Image/></Node></Node>
            </Shelf></Node>)");
  Shelf& shelf = Get<Shelf>("Shelf2");
  EXPECT_EQ(shelf._label->GetText(), "2") << "the nearest one";
  EXPECT_EQ(shelf._other, shelf._label);
  EXPECT_FALSE(shelf._none) << "the layout says so";
  EXPECT_EQ(shelf._goods.size(), 2u);
  EXPECT_EQ(shelf.sold, 3);
}

TEST_F(UiTest, WidgetsAreMadeOfOthers) {
  // Title, Content and the button's sprite come from the widgets' own layouts. What is written
  // inside the Window tag ends up under Content.
  Show(R"(<Window name="Inn" title="The Inn"><PushButton name="Sleep" text="Sleep" interactable="false"/></Window>)");
  EXPECT_EQ(Get<Text>("Title").GetText(), "The Inn");
  EXPECT_EQ(Rect("Sleep").object().Parent()->name, "Content");
  EXPECT_FALSE(Get<Button>("Sleep").interactable);
  EXPECT_FALSE(root->FindDeep("Close")) << "left out by its condition";
  ASSERT_TRUE(Get<Image>("Sleep").GetSprite());
  EXPECT_EQ(Get<Image>("Sleep").NativeSize(), (Vec2{64, 72}));
}

TEST_F(UiTest, ALayoutMayDefineWidgetsOfItsOwn) {
  // The widget is defined after its first use and leaves no object behind, so the root has one
  // child. The empty "what" in its head is the default that a tag overrides.
  Show(R"(<Node><Line what="Gold"/><Line name="Souls" what="Souls"/></Node>
          <widget name="Line" what=""><Text text="{what}: 0"/></widget>)");
  EXPECT_EQ(Get<Text>("Souls").GetText(), "Souls: 0");
  EXPECT_EQ(root->ChildCount(), 1u);
}

// What the world is made of may also stand among widgets: a figure in a shop, sparks on a button.
TEST_F(UiTest, RenderersInTheUiAreDrawnInTheirPlace) {
  Show(R"(<CanvasGroup name="Group" alpha="0.5">
            <Image color="#0A0000" size="10, 10"/>
            <Object scale="100"><SpriteRenderer sprite="card" color="#140000" sorting_order="9"/></Object>
            <Image color="#1E0000" size="10, 10"/>
          </CanvasGroup>)");
  const auto drawn = [&] {
    DrawList list;
    list.Clear();
    engine.Get<Ui>().Draw(list);
    const DrawPlan plan = list.Plan(8);
    // One quad has several vertices of the same color, so repeats in a row are dropped. What
    // remains is the order of drawing.
    std::vector<uint32_t> colors;
    for (const uint32_t index : plan.indices)
      if (const uint32_t color = plan.vertices[index].color; colors.empty() || colors.back() != color)
        colors.push_back(color);
    return colors;
  };
  // The alpha of 0.5 stands in the highest byte as 0x80 and red in the lowest: #0A0000 becomes
  // 0x8000000A. The sprite stays between the images despite its sorting order of 9, and the
  // group's alpha holds for it too.
  EXPECT_EQ(drawn(), (std::vector<uint32_t>{0x8000000A, 0x80000014, 0x8000001E}));
  Rect("Group").object().Child(1)->SetParent(nullptr);
  EXPECT_EQ(drawn(), (std::vector<uint32_t>{0x8000000A, 0x8000001E})) << "it is back in the world";
}

TEST_F(UiTest, MistakesAreReportedWithTheirLine) {
  // Each pair is a layout and a part of the message it must cause. "test" is the name given to
  // Read, and the number is the line within the XML. For broken XML only the place is compared,
  // not the wording. The Shelf sets its other references to nothing, so that _label is the one
  // left to be missed.
  const std::vector<std::pair<std::string, std::string>> cases{
      {"<Node>\n<Buton/></Node>", "test:2: neither a widget nor a component class is called \"Buton\""},
      {"<Node>\n\n<Text colour='#FFFFFF'/></Node>", "test:3: \"Text\" has no field colour"},
      {"<Text color='blau'/>", "test:1: \"blau\" does not fit color"},
      {"<Image sprite='no-such'/>", "test:1: \"no-such\" does not fit sprite"},
      {"<Text color='$sunset'/>", "test:1: the theme has no value \"sunset\""},
      {"<Node size='wide'/>", "test:1: \"wide\" is no size"},
      {"<Image Button.click='OnNothing'/>", "test:1: \"OnNothing\" does not fit Button.click"},
      {"<Shelf _none='' _other='' _goods=''/>", "test:1: nothing in \"Shelf\" is called _label"},
      {"<Shop title='Nowhere'/>", "test:1: \"Nowhere\" does not fit title"},
      {"<Node>\n<Text</Node>", "test:2: "},
      {"<Image><widget name='Twins'><Node><Twins/><Twins/></Node></widget><Twins/></Image>", "is made of itself"},
  };
  for (const auto& [xml, expected] : cases) {
    // A fresh capture for each case, so that the message of an earlier one cannot satisfy it.
    LogCapture log;
    const Template made = engine.Get<LayoutFiles>().Read(xml, "test");
    EXPECT_TRUE(log.Contains(expected)) << xml << "\n" << (log.Lines().empty() ? "" : log.Lines()[0]);
    EXPECT_FALSE(made.root().Components().empty()) << "the rest is there, or a sign in its place";
  }
  LogCapture log;
  // A layout that does not exist gives null, unlike a faulty one, which still gives a template.
  EXPECT_EQ(engine.Get<LayoutFiles>().Make("Panel_Nowhere"), nullptr);
  EXPECT_TRUE(log.Contains("there is no layout \"Panel_Nowhere\""));
}

TEST_F(UiTest, OneFormatHoldsTheWorldAndTheUi) {
  Show(R"(<Object name="Room">
            <SpriteRenderer name="Wall" pos="1, 2, 3" sprite="card" mode="tiled" size="4, 2"/>
            <Object name="Lamp" pos="0, 3" Light.range="5"><SpriteRenderer name="Flame" sprite="icon-star"/></Object>
            <Canvas name="Signs" order="3"><Text name="Sign" text="Inn"/></Canvas>
          </Object>)");
  // A tiled sprite takes its extent from the size in the layout.
  EXPECT_EQ(Get<SpriteRenderer>("Wall").Bounds().Size(), (Vec2{4, 2}));
  EXPECT_EQ(root->FindDeep("Wall")->LocalPosition(), (Vec3{1, 2, 3}));
  EXPECT_EQ(Get<Light>("Lamp").range, 5);
  // Nodes of the world have no RectTransform even though the test's canvas is above them. The
  // inner Canvas starts a tree of rectangles again, so Sign hangs on Signs.
  EXPECT_EQ(RectTransform::Of(*root->FindDeep("Flame")), nullptr);
  EXPECT_EQ(Rect("Sign").ParentRect(), &Rect("Signs"));
}

TEST_F(UiTest, EveryDrawingOfTheThemeCanBeRead) {
  LogCapture log;
  const std::string folder = engine.Get<Theme>().Folder();
  // The drawings themselves are not kept: one that cannot be read shows itself by a line in the
  // log, and each line becomes a failure of its own.
  for (const auto& [name, path] : FilesByName(folder, {".svg"})) engine.Get<Drawings>().Find(name);
  for (const std::string& line : log.Lines()) ADD_FAILURE() << line;
}

}  // namespace
