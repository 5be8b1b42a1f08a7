/*
 * Tries the scene helpers on small object trees, the conversion between anchored and pixel
 * positions, and the store of pictures on disk. Each test builds its own objects in a fresh
 * engine. The picture test also points the persistent folder at a temporary one through
 * XDG_DATA_HOME, which must happen before the first save.
 */
#include "core/UtilsCipher.h"
#include "core/UtilsPictures.h"
#include "core/UtilsScene.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"
#include "engine/storage/Files.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/RectTransform.h"

namespace {

struct UtilsSceneTest : testing::Test {
  engine::Engine engine;
};

TEST_F(UtilsSceneTest, AnObjectMadeAgainTakesThePlaceOfTheOldOne) {
  engine::SceneObject& manager = Utils::CreateGameObj("Manager");
  // The old one sits a level deeper, under Group, so the search for a namesake has to go below the
  // direct children.
  engine::SceneObject& old = Utils::CreateGameObj("Monsters", &manager.AddChild("Group"));
  engine::SceneObject& fresh = Utils::CreateGameObj("Monsters", &manager);
  EXPECT_TRUE(old.IsDestroyed());
  EXPECT_EQ(fresh.Parent(), &manager);
  // The parent bears the name itself and must survive, or the new object would hang on a destroyed
  // one.
  EXPECT_FALSE(Utils::CreateGameObj("Manager", &manager).IsDestroyed());
  EXPECT_FALSE(manager.IsDestroyed());
  EXPECT_EQ(Utils::CreateGameObjWithComponent<engine::Canvas>("Canvas", &manager).object().Parent(), &manager);
}

TEST_F(UtilsSceneTest, ObjectsAreFoundInTheirOrder) {
  engine::SceneObject& a = engine.Create("A");
  engine::SceneObject& b = a.AddChild("B");
  engine::SceneObject& deep = b.AddChild("C");
  engine::SceneObject& near = a.AddChild("D").AddChild("C");
  // Made last but only one level down, so finding it first shows that depth counts before order.
  // Once it is destroyed, the other two are equally deep, and the one under B, made before D, is
  // found.
  engine::SceneObject& nearest = a.AddChild("C");
  EXPECT_EQ(Utils::FindChildByName(&a, "C"), &nearest);
  EXPECT_EQ(Utils::FindChildByName(&a, "A"), &a);
  EXPECT_EQ(Utils::FindChildByName(nullptr, "A"), nullptr);
  EXPECT_EQ(FindChildRecursion::Find(a, "C"), &nearest);
  nearest.Destroy();
  EXPECT_EQ(FindChildRecursion::Find(a, "C"), &deep);
  EXPECT_EQ(FindChildRecursion::Find(deep, "C"), nullptr);
  EXPECT_EQ(Utils::GetTransformPath(deep, &a), "B/C");
  // Without an end point the path still leaves out the topmost object, A.
  EXPECT_EQ(Utils::GetTransformPath(near), "D/C");
  Utils::SetLayerRecursive(&a, 5);
  EXPECT_EQ(deep.layer, 5);
}

TEST_F(UtilsSceneTest, RectanglesArePlacedInPixelsWhateverTheirAnchors) {
  engine.Get<engine::Screen>().SetSize({1440, 2560});
  auto& canvas = engine.Create("Canvas").AddComponent<engine::Canvas>();
  auto& rect = engine::RectTransform::Need(canvas.object().AddChild("Arrow"));
  rect.SetAnchor({1, 0});
  rect.SetAnchoredPosition({-20, 30});
  // The numbers fit a canvas scale of 2: the anchor is the right edge at 1440, so x is 1440 - 20 *
  // 2 = 1400 and y is 30 * 2 = 60.
  EXPECT_EQ(Utils::GetNotAnchoredPosition(&rect, &canvas), engine::Vec3(1400, 60));
  Utils::SetAnchoredPosition(&rect, &canvas, {100, 200, 3});
  EXPECT_EQ(Utils::GetNotAnchoredPosition(&rect, &canvas), engine::Vec3(100, 200, 3));
  EXPECT_EQ(Utils::GetNotAnchoredPosition(nullptr, &canvas), engine::Vec3());
}

TEST_F(UtilsSceneTest, PicturesAreKeptUnderTheirAddresses) {
  setenv("XDG_DATA_HOME", (testing::TempDir() + "pictures").c_str(), 1);
  const std::string uri = "http://shop/Banner.en";
  const engine::Texture texture({2, 1, {1, 2, 3, 255, 4, 5, 6, 255}});
  Utils::SaveTexture(uri, texture);
  const auto loaded = Utils::LoadTexture(uri);
  ASSERT_TRUE(loaded);
  EXPECT_EQ(loaded->WaitingPixels().pixels, texture.WaitingPixels().pixels);
  // The exact address is the key, so a change of case alone makes it another picture.
  EXPECT_FALSE(Utils::LoadTexture("http://shop/banner.en"));

  // A damaged file counts as none, and what is no picture is not saved.
  const std::string file = engine::PersistentFolder() + "/" + Utils::MD5HashFunc(uri);
  engine::WriteFile(file, engine::AsBytes("<html>"));
  EXPECT_FALSE(Utils::LoadTexture(uri));
  Utils::SaveTexture("http://shop/empty", engine::Texture({}));
  EXPECT_FALSE(engine::ReadFile(engine::PersistentFolder() + "/" + Utils::MD5HashFunc("http://shop/empty")));
  unsetenv("XDG_DATA_HOME");
}

}  // namespace
