/*
 * Checks how ResourceManager pools spawned objects, falls back to shared files, follows the
 * graphics quality and loads tables. The fixture puts an in-memory file source and its own table
 * rows in place before it first asks for the manager. Loading goes on in the background, so the
 * tests alternate between waiting on the engine's inbox and advancing it. The last test does
 * without the fixture and works on a copy of the real table folder that lacks one file.
 */
#include <filesystem>

#include "app/assets/ResourceManager.h"
#include "core/GameOption.h"
#include "data/tables/TableManager.h"
#include "engine/core/BoxCollider.h"
#include "engine/core/Log.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/graphics/SpriteRenderer.h"
#include "engine/storage/Settings.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiDriver.h"
#include "tables/Resource.h"
#include "ui/framework/UIManager.h"

using namespace engine;

namespace {

// kSlime gets a table row in the fixture, while kNobody has none, so asking for it must fail.
constexpr prefab kSlime = static_cast<prefab>(900001), kNobody = static_cast<prefab>(900002);
// Both have rows, but neither has a drawing under its full name; only kSoup has a family to fall
// back on.
constexpr texture kSoup = static_cast<texture>(900001), kNothing = static_cast<texture>(900002);

struct MadeUpSource : AssetSource {
  // The row "MONSTER_Slime/Pond/1.5" has no file of its own and takes this one. {own} becomes Pond
  // and {size} becomes 1.5, so the first child is called "Pond 1.5".
  std::map<std::string, std::string> files{
      {"objects/MONSTER.xml", R"(<Object scale="2" with="SpriteRenderer ParticleSystem Light">
                                   <Object name="{own} {size}"/><Object name="Body" with="BoxCollider"/></Object>)"},
      {"atlases/Icons/Icon_Item.svg", ""}};  // drawings come from the real folder
  std::vector<std::string> List() const override {
    std::vector<std::string> paths;
    for (const auto& [path, text] : files) paths.push_back(path);
    return paths;
  }
  std::optional<Bytes> Read(const std::string& path) const override {
    // The lookup throws for a path that is not in the map, so a request for an unlisted file shows
    // up as an error.
    const std::string& text = files.at(path);
    return Bytes(text.begin(), text.end());
  }
  uint64_t SizeOf(const std::string& path) const override { return files.at(path).size(); }
};

struct ResourceManagerTest : testing::Test {
  Engine engine;
  ResourceManager* resources = nullptr;
  ResourceManagerTest() {
    engine.Provide(std::make_unique<Assets>(std::make_unique<MadeUpSource>()));
    // The tables are static and outlive a test, so old rows go before new ones are added.
    Table_Resource_Prefab::Clear();
    Table_Resource_Prefab::Add({kSlime, "MONSTER_Slime/Pond/1.5"});
    Table_Resource_Texture::Clear();
    Table_Resource_Texture::Add({kSoup, "Icons", "Icon_Item/ASoupThatNobodyDrew"});
    Table_Resource_Texture::Add({kNothing, "Icons", "Nothing"});
    resources = &ResourceManager::Instance();
  }
  // The result is dereferenced at once: the spawn has to be finished without the engine advancing.
  SceneObject& Spawn(int32_t capacity = 3) { return **resources->SpawnAddressable(kSlime, {}, capacity).Result(); }
  size_t PoolSize() { return resources->pTransPool().ChildCount(); }
  template <class F>
  void WaitUntil(F done) {
    while (!done()) {
      engine.inbox.Wait(std::chrono::milliseconds(10));
      engine.Advance(0.01);
    }
  }
};

TEST_F(ResourceManagerTest, PooledObjectsComeRoundAgain) {
  SceneObject& first = Spawn();
  // The first spawn fills the pool to its capacity of 3. Two more use up the spare ones, and the
  // fourth makes the pool grow to 4.
  EXPECT_EQ(PoolSize(), 3u);
  SceneObject& second = Spawn();
  EXPECT_NE(&first, &second);
  EXPECT_NE(&Spawn(), &second);
  EXPECT_TRUE(Spawn().IsActive());
  EXPECT_EQ(PoolSize(), 4u);

  int called = 0;
  SceneObject& parent = engine.Create("Room");
  second.SetParent(&parent);
  // The callback is bound to the object's present use, so despawning must silence it although the
  // object itself lives on in the pool.
  auto callback = Bind(&second, [&] { ++called; });
  second.GetComponent<SpriteRenderer>()->material.grey = 1;
  resources->DespawnGbj(&second);
  callback();
  EXPECT_EQ(called, 0);
  EXPECT_FALSE(second.IsActive());
  // The other three are still in use, so the next spawn has to hand out this one, with its grey
  // material reset.
  EXPECT_EQ(&Spawn(), &second);
  EXPECT_EQ(second.GetComponent<SpriteRenderer>()->material, Material()) << "as new";
  // Passing null must do no harm; getting past this line is the check.
  resources->DespawnGbj(nullptr);

  resources->DespawnAllGbj();
  EXPECT_FALSE(first.IsActive());
  Ref<SceneObject> held = &first;
  resources->Clear();
  EXPECT_FALSE(held);
  // A missing answer counts as true here and so fails the test too.
  EXPECT_FALSE(resources->IsPool(kSlime).Result().value_or(true));
}

TEST_F(ResourceManagerTest, AnObjectBelowAHiddenParentIsStillInUse) {
  SceneObject& used = Spawn();
  SceneObject& hidden = engine.Create("Room");
  used.SetParent(&hidden);
  hidden.SetActive(false);
  // Five more spawns exceed the capacity of 3, so the pool runs out of spare objects. If it judged
  // use by visibility, it would hand out the hidden one.
  for (int i = 0; i < 5; ++i) EXPECT_NE(&Spawn(), &used);
}

TEST_F(ResourceManagerTest, SpawnedObjectsStandWhereTheirParentDoes) {
  SceneObject& parent = engine.Create("Room");
  parent.SetPosition({3, 4});
  parent.SetRotation(90);
  parent.SetLocalScale({2, 2, 1});
  const SceneObject& object = **resources->SpawnAddressable(kSlime, &parent).Result();
  EXPECT_EQ(object.Position(), Vec3(3, 4));
  // Only the parent's position carries over, not its turn of 90 degrees. The scale of 2 written in
  // the file is reported by GetScale instead of showing up in the object's local scale.
  EXPECT_EQ(object.Rotation(), 0);
  EXPECT_EQ(object.LocalScale(), Vec3(1, 1, 1));
  EXPECT_EQ(resources->GetScale(kSlime).Result(), Vec2(2, 2));
  EXPECT_TRUE(resources->GetCollider(kSlime, "Body").Result().value_or(nullptr));
  // Names of children are matched by case.
  EXPECT_FALSE(resources->GetCollider(kSlime, "body").Result().value_or(nullptr));
}

TEST_F(ResourceManagerTest, WhatHasNothingOfItsOwnTakesItsFamilys) {
  EXPECT_TRUE(Spawn().Find("Pond 1.5"));
  // The file lists a Light, yet the spawned object must come without one.
  EXPECT_FALSE(Spawn().GetComponent<Light>());
  LogCapture log;
  EXPECT_FALSE(*resources->SpawnAddressable(kNobody).Result());
  EXPECT_TRUE(log.Contains("900002"));

  ASSERT_TRUE(resources->LoadSprite(kSoup));
  // "Icon_Item/ASoupThatNobodyDrew" has no drawing, so the part before the slash supplies it.
  EXPECT_EQ(resources->LoadSprite(kSoup)->name, "Icon_Item");
  EXPECT_FALSE(resources->LoadSprite(kNothing));
  EXPECT_FALSE(resources->LoadSprite(texture::None));
  EXPECT_TRUE(log.Contains("WRONG textureKey = None"));
}

TEST_F(ResourceManagerTest, InGameEffectsFollowTheQuality) {
  const auto effect = resources->SpawnInGameEffect(kSlime, {5, 6}).Result();
  EXPECT_EQ((*effect)->Position(), Vec3(5, 6));
  EXPECT_EQ((*effect)->GetComponent<SpriteRenderer>()->sorting_layer, 30);
  GameOption::Instance()._quality = GameOption::GraphicQuality::Simple;
  SceneObject& simple = resources->InstantiatePrefab(**resources->LoadAddressable(kSlime).Result());
  auto& particles = *simple.GetComponent<ParticleSystem>();
  particles.limit = 5;
  // At this rate half a second asks for about 500 particles, so the limit decides. With Simple
  // quality 2 are expected instead of 5, which is half the limit, rounded down.
  particles.rate = 1000;
  particles.Advance(0.5f);
  EXPECT_EQ(particles.Count(), 2u);
  GameOption::Instance()._quality = GameOption::GraphicQuality::Fastest;
  EXPECT_FALSE(*resources->SpawnInGameEffect(kSlime, {}).Result());
}

TEST_F(ResourceManagerTest, AllTablesLoadAtStartUp) {
  engine.Provide(std::make_unique<Settings>("content/settings.conf", testing::TempDir() + "settings.conf"));
  resources->LoadTables();
  resources->LoadAssetRefContainer();
  // No frame has passed since the call, so the loading cannot have been reported as finished yet.
  EXPECT_TRUE(resources->AssetRefContainer().IsDownloading());
  WaitUntil([] { return TableManager::pIsLoad_AllTable_Success(); });
  EXPECT_EQ(resources->AssetRefContainer().GetDownloadSize(), 1);
  EXPECT_EQ(resources->AssetRefContainer().GetDownloadedBytes(), resources->AssetRefContainer().GetTotalBytes());
  EXPECT_TRUE(Table_Resource_Texture::GetItem(texture::Icon_Item_1));
}

TEST(TableFiles, APlayerWhoLacksOneHearsItsNameAndMayTryAgain) {
  const std::string folder = testing::TempDir() + "tables", lost = "/Table_Item_Base.bytes";
  // The temporary folder may still hold files of an earlier run, and a leftover copy of the lost
  // table would spoil the test.
  std::filesystem::remove_all(folder);
  std::filesystem::copy(TableFolder::BuildFolder(), folder);
  std::filesystem::remove(folder + lost);

  Engine engine;
  engine.Provide(std::make_unique<Settings>("content/settings.conf", testing::TempDir() + "table_settings"));
  engine.Create("UI").AddComponent<UIManager>();
  ResourceManager& resources = ResourceManager::Instance();
  // The folder has to be replaced before loading begins, or the complete tables would be read.
  resources.AssetRefContainer().Table = std::make_shared<AssetRefContainer_Table>(folder);
  const auto frames_until = [&](auto done) {
    // The limit of 2000 rounds, 40 seconds of game time, turns a wait that never ends into a
    // failed check.
    for (int i = 0; i < 2000 && !done(); ++i) {
      engine.inbox.Wait(std::chrono::milliseconds(5));
      engine.Advance(0.02);
    }
    return done();
  };
  resources.LoadAssetRefContainer();
  ASSERT_TRUE(frames_until([&] { return !resources.AssetRefContainer().IsDownloading(); }));
  resources.LoadTables();
  const auto asks = [] { return UIManager::Instance()->IsShowingPanel(EUIPanelType::Panel_MessageBox); };
  ASSERT_TRUE(frames_until(asks));
  EXPECT_TRUE(std::ranges::any_of(engine.FindAll<Text>(), [](const Text* text) {
    return text->GetText().find("Table_Item_Base.bytes") != std::string::npos;
  }));

  // The file is back before the button is tapped, so the second try can succeed.
  std::filesystem::copy(TableFolder::BuildFolder() + lost, folder + lost);
  ASSERT_TRUE(UiDriver(engine).Tap("_btnConfirm"));
  EXPECT_TRUE(frames_until([&] { return !asks() && TableManager::pIsLoad_AllTable_Success(); }));
}

}  // namespace
