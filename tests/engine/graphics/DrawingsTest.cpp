#include "engine/assets/Assets.h"
#include "engine/graphics/Drawings.h"
#include "engine/graphics/Texture.h"

namespace engine {
namespace {

TEST(DrawingsTest, SceneryIsThereForAllWhoWaitForIt) {
  using Names = std::vector<std::string>;
  Engine engine;
  auto& assets = engine.Get<Assets>();
  auto& drawings = engine.Get<Drawings>();
  assets.Hold();
  std::optional first = Start(drawings.Load(Names{"Arena-box"}));
  const auto second = Start(drawings.Load(Names{"Arena-awning", "Arena-box"}));
  assets.Release("world/arena/Arena-box");
  engine.Advance(0.1);
  ASSERT_TRUE(first->Done());
  first.reset();  // and with it the only one who holds the box
  assets.Release("world/arena/Arena-awning");
  engine.Advance(0.1);
  ASSERT_TRUE(second.Done() && second.Result()->size() == 2);
  for (const SpritePointer& sprite : *second.Result()) EXPECT_FALSE(sprite->texture->WaitingPixels().Empty());
}

}  // namespace
}  // namespace engine
