/*
 * Checks that text in the scene has bounds in world units around its object's place, and that a
 * changed field shows in the next Bounds without an Advance.
 */
#include "engine/core/Engine.h"
#include "engine/text/TextRenderer.h"

using namespace engine;

TEST(TextRenderer, StandsAroundItsPlaceInUnitsOfTheWorld) {
  Engine engine;
  auto& name = engine.Create("name").AddComponent<TextRenderer>();
  name.object().SetLocalPosition({10, 5});
  name.font_size = 0.2f;
  EXPECT_EQ(name.Bounds(), Rect());
  name.text = "Madame Lullaby";
  const Rect line = name.Bounds();
  EXPECT_NEAR(line.Center().x, 10, 0.05f);
  EXPECT_NEAR(line.Center().y, 5, 0.05f);
  EXPECT_GT(line.width, 0.8f);
  EXPECT_LT(line.height, 0.3f);

  name.align = TextAnchor::LowerLeft;
  EXPECT_NEAR(name.Bounds().x, 10, 0.05f);
  // The anchor names the point of the text that stands at the object's place, so an upper right
  // text ends at x = 10 and hangs down from y = 5.
  name.align = TextAnchor::UpperRight;
  name.width = 0.9f;  // two lines
  EXPECT_NEAR(name.Bounds().Right(), 10, 0.05f);
  EXPECT_GT(name.Bounds().height, 1.5f * line.height);
  EXPECT_LT(name.Bounds().Top(), 5);
}
