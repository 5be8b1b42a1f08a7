#include <filesystem>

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
  EXPECT_FALSE(shop.buy);
  ASSERT_EQ(shop.shelves.size(), 3u);
  EXPECT_EQ(shop.shelves[2]->object().name, "Shelf3");
  EXPECT_EQ(shop.prices, (std::vector<int32_t>{5, 70}));
  EXPECT_TRUE(shop.row.Make(&shop.object())->GetComponent<Button>());
}

class Shelf : public Component {
 public:
  Ref<Text> _label, _other, _none;
  std::vector<Ref<Image>> _goods;
  int32_t sold = 0;
  FIELDS(Component, _label, _other, _none, _goods, sold)
};
REGISTER_COMPONENT(Shelf);

TEST_F(UiTest, ReferencesFindTheNodesThatAreCalledLikeThem) {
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
  Show(
      R"(<Window name="Inn" title="The Inn"><PushButton name="Sleep" text="Sleep" interactable="false"/></Window>)");
  EXPECT_EQ(Get<Text>("Title").GetText(), "The Inn");
  EXPECT_EQ(Rect("Sleep").object().Parent()->name, "Content");
  EXPECT_FALSE(Get<Button>("Sleep").interactable);
  EXPECT_FALSE(root->FindDeep("Close")) << "left out by its condition";
  ASSERT_TRUE(Get<Image>("Sleep").GetSprite());
  EXPECT_EQ(Get<Image>("Sleep").NativeSize(), (Vec2{64, 72}));
}

TEST_F(UiTest, MistakesAreReportedWithTheirLine) {
  const std::vector<std::pair<std::string, std::string>> cases{
      {"<Node>\n<Buton/></Node>", "test:2: neither a widget nor a component class is called \"Buton\""},
      {"<Node>\n\n<Text colour='#FFFFFF'/></Node>", "test:3: \"Text\" has no field colour"},
      {"<Text color='blau'/>", "test:1: \"blau\" does not fit color"},
      {"<Text color='$sunset'/>", "test:1: the theme has no value \"sunset\""},
      {"<Node size='wide'/>", "test:1: \"wide\" is no size"},
      {"<Image Button.click='OnNothing'/>", "test:1: \"OnNothing\" does not fit Button.click"},
      {"<Shelf _none='' _other='' _goods=''/>", "test:1: nothing in \"Shelf\" is called _label"},
      {"<Shop title='Nowhere'/>", "test:1: \"Nowhere\" does not fit title"},
      {"<Node>\n<Text</Node>", "test:2: "},
  };
  for (const auto& [xml, expected] : cases) {
    LogCapture log;
    const Template made = engine.Get<LayoutFiles>().Read(xml, "test");
    EXPECT_TRUE(log.Contains(expected)) << xml << "\n" << (log.Lines().empty() ? "" : log.Lines()[0]);
    EXPECT_FALSE(made.root().Components().empty()) << "the rest is there, or a sign in its place";
  }
  LogCapture log;
  EXPECT_EQ(engine.Get<LayoutFiles>().Make("Panel_Nowhere"), nullptr);
  EXPECT_TRUE(log.Contains("there is no layout \"Panel_Nowhere\""));
}

// Every layout and drawing that comes with the game can be read.
TEST_F(UiTest, TheThemeHasNoMistakes) {
  LogCapture log;
  const auto folder = std::filesystem::path(engine.Get<Theme>().Folder());
  for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
    const std::string name = file.path().stem();
    if (file.path().extension() == ".svg") engine.Get<Theme>().FindSprite(name);
    if (file.path().parent_path().filename() == "showroom") engine.Get<LayoutFiles>().Find(name);
  }
  for (const std::string& line : log.Lines()) ADD_FAILURE() << line;
}

}  // namespace
