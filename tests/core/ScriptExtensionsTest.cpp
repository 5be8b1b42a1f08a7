/*
 * Covers helpers that turn text into values, plain objects into maps and back, and that find,
 * place and restyle scene objects. Conversions do not throw on bad text: numbers fall back to 0,
 * flags to false, and a bad date gives an empty result. The scene tests build small trees by hand
 * and compare positions in the world with those relative to a parent.
 */
#include "core/ScriptExtensions.h"
#include "engine/core/Engine.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"

using namespace ScriptExtensions;

namespace {

TEST(ScriptExtensionsTest, TextsThatAreNoNumbersAreZero) {
  // The whole text must be a plain integer, apart from spaces and a sign. 2147483648 is one more
  // than an int holds and gives 0 instead of wrapping or stopping at the limit.
  for (const auto& [text, number] : std::map<std::string, int>{{"42", 42},
                                                               {" -7 ", -7},
                                                               {"+5", 5},
                                                               {"12.5", 0},
                                                               {"1e3", 0},
                                                               {"1,000", 0},
                                                               {"2147483648", 0},
                                                               {"abc", 0},
                                                               {"", 0}})
    EXPECT_EQ(AsInt(text), number) << text;
  EXPECT_EQ(AsInt64("2147483648"), 2147483648);
  EXPECT_EQ(AsInt64("9223372036854775808"), 0);
  // Floats are more lenient: exponents and thousands separators are read, but 1e99 is too large
  // and gives 0.
  for (const auto& [text, number] : std::map<std::string, float>{
           {"0.25", 0.25f}, {"1e-3", 0.001f}, {" 1,000.5", 1000.5f}, {"x", 0}, {"", 0}, {"1e99", 0}})
    EXPECT_EQ(AsFloat(text), number) << text;
  EXPECT_TRUE(AsBoolean("True") && AsBoolean(" tRUE "));
  EXPECT_FALSE(AsBoolean("1") || AsBoolean("yes") || AsBoolean("False"));
  // An empty text is a date, the first of year 1, while an unreadable one has no value.
  EXPECT_EQ(AsDateTime(""), engine::DateTime(1, 1, 1));
  EXPECT_EQ(AsDateTime("2024-02-03 04:05:06"), engine::DateTime(2024, 2, 3, 4, 5, 6));
  EXPECT_FALSE(AsDateTime("soon"));
}

struct Pet {
  std::string name = "Mop";
  int32_t level = 3;
  bool tame = false;
  // Names each field once for both directions; the visitor gets the fields by reference, so
  // ToObject can write through it.
  void ListProperties(auto&& property) { property("name", name), property("level", level), property("tame", tame); }
};

TEST(ScriptExtensionsTest, PlainObjectsBecomeMapsAndBack) {
  EXPECT_EQ(AsDictionary(Pet()), (engine::ValueMap{{"name", "Mop"}, {"level", "3"}, {"tame", "False"}}));
  // Fields that the map leaves out keep their defaults, here the name.
  const auto pet = ToObject<Pet>({{"tame", true}, {"level", 9}});
  ASSERT_TRUE(pet);
  EXPECT_TRUE(pet->tame && pet->level == 9 && pet->name == "Mop");
  // An unknown name fails the whole conversion, and so does a value of the wrong type: "9" is not
  // turned into a number.
  EXPECT_FALSE(ToObject<Pet>({{"size", 9}}));
  EXPECT_FALSE(ToObject<Pet>({{"level", "9"}}));
}

struct SceneTest : testing::Test {
  engine::Engine engine;
};

TEST_F(SceneTest, ObjectsAreFoundAndPlaced) {
  engine::SceneObject& root = engine.Create("Root");
  engine::SceneObject& button = root.AddChild("Bar").AddChild("Btn_OK");
  button.SetActive(false);
  // The button is inactive and written in another case. With true it is found, without it the same
  // search gives null.
  EXPECT_EQ(FindObject(root, "btn_ok", true), &button);
  EXPECT_EQ(FindObject(root, "btn_ok"), nullptr);
  EXPECT_EQ(FindObject(root, "Root"), &root);
  // Counts direct children: Bar, but not the button below it.
  EXPECT_EQ(GetTopLevelChildren(root).size(), 1u);

  engine::SceneObject& other = engine.Create("Other");
  other.SetPosition({3, 4});
  other.SetRotation(90);
  // Takes over place and rotation in the world while the button stays under Bar.
  CopyTransform(button, other);
  EXPECT_EQ(button.Parent(), root.Child(0));
  EXPECT_EQ(button.Position(), engine::Vec3(3, 4));
  EXPECT_FLOAT_EQ(button.Rotation(), 90);
  // Moves the button under the other object with no offset, so its world position is the parent's
  // (3, 4).
  ResetTransformUnder(button, &other);
  EXPECT_EQ(button.Position(), engine::Vec3(3, 4));
  EXPECT_EQ(button.LocalPosition(), engine::Vec3());
}

TEST_F(SceneTest, RectanglesCoverTheirParentsWithTheirOwnAnchors) {
  engine::SceneObject& canvas = engine.Create("Canvas");
  canvas.AddComponent<engine::Canvas>();
  auto& frame = engine::RectTransform::Need(canvas.AddChild("Frame"));
  frame.SetSize({300, 200});
  auto& image = canvas.AddChild("Picture").AddComponent<engine::Image>();
  image.rect().SetAnchor({0, 1});
  image.rect().SetPivot({0.25f, 0.5f});
  // The frame is covered by adjusting offsets and size; the image keeps its own unusual anchor,
  // which the last check confirms.
  ResetRectTransformUnder(image.rect(), frame);
  EXPECT_EQ(image.rect().ScreenRect(), frame.ScreenRect());
  EXPECT_EQ(image.rect().AnchorMin(), engine::Vec2(0, 1));

  image.SetSprite(std::make_shared<engine::Sprite>(engine::Sprite{.width = 200, .height = 100}));
  // The sprite is 200 by 100, so a height of 50 gives a width of 100.
  FitHeight(image, 50);
  EXPECT_EQ(image.rect().Size(), engine::Vec2(100, 50));
  image.effects.grey = 1;
  // Called on the canvas, it reaches the image below and puts its effects back to the defaults.
  SetShader_UIFastDefault(canvas);
  EXPECT_EQ(image.effects, engine::Material());
}

}  // namespace
