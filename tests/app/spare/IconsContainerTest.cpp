/*
 * Covers four helpers that find or hold assets: an icon container that looks sprites up by file
 * name, an image loader, prefab lookup by path and a pool of objects. The components do their work
 * as frames pass, so tests advance the engine before they look. Misses give null, and some are
 * logged as well.
 */
#include "app/assets/PrefabLoader.h"
#include "app/spare/IconsContainer.h"
#include "app/spare/ResourcePool.h"
#include "engine/core/Engine.h"
#include "engine/core/Log.h"
#include "engine/ui/Image.h"
#include "tables/Resource.h"

using namespace engine;

// Made-up ids, cast into the enum to stay apart from real textures.
static constexpr texture kSoup = static_cast<texture>(900001), kNobodyDrew = static_cast<texture>(900002);

static SpritePointer Named(const std::string& name) {
  auto sprite = std::make_shared<Sprite>();
  sprite->name = name;
  return sprite;
}

TEST(IconsContainer, FindsSpritesByTheNamesOfTheirFiles) {
  Engine engine;
  Table_Resource_Texture::Clear();
  Table_Resource_Texture::Add({kSoup, "Icons", "Icon_Item/PumpkinSoup"});
  Table_Resource_Texture::Add({kNobodyDrew, "Icons", "Icon_Item/Nothing"});
  auto& icons = engine.Create("Icons").AddComponent<IconsContainer>();
  // Differs from the table's "Icon_Item/PumpkinSoup" in folder and case; just the last part of the
  // path has to match.
  const SpritePointer soup = Named("atlases/PUMPKINSOUP");
  // An empty slot and a sprite listed twice must not disturb the lookup.
  icons.items = {soup, nullptr, soup};
  std::vector<float> told;
  icons.onComplete = [&](float progress, auto&) { told.push_back(progress); };
  for (int frame = 0; frame < 5; ++frame) engine.Advance(0.1);

  EXPECT_EQ(icons.progress, 1);
  // Five frames pass but progress is told twice: nothing more comes after 1.
  EXPECT_EQ(told, (std::vector{0.75f, 1.0f}));
  EXPECT_EQ(icons.GetSprite(kSoup), soup);
  EXPECT_EQ(icons.GetSprite(kNobodyDrew), nullptr);
  const LogCapture log;
  // An id without a table row is logged, unlike the id above, whose row merely has no sprite.
  EXPECT_EQ(icons.GetSprite(static_cast<texture>(5)), nullptr);
  EXPECT_TRUE(log.Contains("not found"));
}

TEST(AddressableImage, ShowsItsSpriteAndLetsItGo) {
  Engine engine;
  SceneObject& object = engine.Create("Picture");
  Image& image = object.AddComponent<Image>();
  image.SetEnabled(false);
  auto& loader = object.AddComponent<AddressableImage>();
  loader._sprite = Named("soup");
  engine.Advance(0.1);
  EXPECT_TRUE(image.IsEnabled());
  EXPECT_EQ(image.GetSprite(), loader._sprite);
  engine.Advance(3);
  engine.Advance(0.1);
  // After some three seconds the loader lets go of its reference, while the image keeps its own
  // and goes on showing the sprite.
  EXPECT_EQ(loader._sprite, nullptr);
  EXPECT_NE(image.GetSprite(), nullptr);
}

TEST(PrefabLoader, FindsWhatIdsFind) {
  Engine engine;
  const LogCapture log;
  const SceneObject* sky = PrefabLoader::GetPrefab("Background/Tower");
  EXPECT_NE(sky, nullptr);
  EXPECT_EQ(PrefabLoader::GetPrefab("Background/Tower"), sky);
  EXPECT_TRUE(log.Lines().empty());
  EXPECT_EQ(PrefabLoader::GetUI("NoSuchThing"), nullptr);
  EXPECT_TRUE(log.Contains("GetUI ERROR : NoSuchThing"));
}

TEST(ResourcePool, EndsWithItsScene) {
  Engine engine;
  SceneObject& object = engine.Create("Pools");
  object.AddComponent<ResourcePool>();
  const Template source("Spark");
  const Ref<SceneObject> spark = &ResourcePool::Instance()->pSpawnPool().Take(source.root());
  EXPECT_TRUE(spark);
  // The spark was taken from the pool and not added to this object, yet it ends along with it, and
  // the Ref turns empty instead of dangling.
  object.Destroy(true);
  EXPECT_FALSE(spark);
  EXPECT_EQ(ResourcePool::Instance(), nullptr);
}
