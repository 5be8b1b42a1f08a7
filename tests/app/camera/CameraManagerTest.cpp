/*
 * Checks that CameraManager keeps to the map, fits its view to the screen, shakes, looks along
 * stairs and passes to black. Make comes first in each test, as it sizes the screen and fills the
 * manager that Y and the checks use. Time moves only through Advance, which Pass calls in ten
 * equal slices.
 */
#include "app/camera/CameraManager.h"
#include "core/Handler.h"
#include "data/tables/TableFolder.h"
#include "engine/core/Engine.h"
#include "engine/graphics/Screen.h"
#include "enums/Resource.h"
#include "game/hero/Player.h"
#include "game/map/Map.h"

using namespace engine;

namespace {

struct Counter : ObserverSystem::Listener {
  int moves = 0;
  void OnEvent(const ObserverSystem::Msg::Base&) override { ++moves; }
};

struct CameraManagerTest : testing::Test {
  Engine engine;
  Counter counter;
  CameraManager* manager = nullptr;

  CameraManager& Make(Vec2 screen = {720, 1280}) {
    engine.Get<Screen>().SetSize(screen);
    // The counter listens before the camera exists, so a move announced during its creation would
    // be counted too.
    ObserverSystem::Handler::RegListner(&counter, EType::OnCameraMoved);
    manager = &engine.Create("CameraManager").AddComponent<CameraManager>();
    engine.Advance(0);
    return *manager;
  }
  // A map from 0 to 0.36 for each cell and 0.04 more, with the hero in it.
  Player& MakeMap(int32_t cells) {
    TableFolder::ReadAll();
    Map& map = engine.Create("Map").AddComponent<Map>();
    map.AddRoom(0, prefab::Dungeon_Tomb1, cells);
    // A test may build several maps, but they share one hero.
    Player& hero = Player::Instance() ? *Player::Instance() : engine.Create("Hero").AddComponent<Player>();
    map.RefreshMapRect();
    return hero;
  }
  void Pass(double seconds) {
    for (int i = 0; i < 10; ++i) engine.Advance(seconds / 10);
  }
  float Y() { return manager->pMainCamera().object().LocalPosition().y; }
};

TEST_F(CameraManagerTest, StaysWithinTheMap) {
  CameraManager& camera = Make();
  camera.SetOrthographicSize(1.6f / 0.5625f);  // 1.6 to each side
  // 111 cells make a map 40 wide, so a view of 1.6 to each side keeps the centre between 1.6 and
  // 38.4. 6 cells make 2.2, less than the view's 3.2; there the right edge wins, and 2.2 - 1.6
  // gives 0.6.
  const struct {
    int32_t cells;
    float x, seen;
  } cases[] = {{111, 0.5f, 1.6f}, {111, 39, 38.4f}, {111, 10, 10}, {6, 1, 0.6f}};
  camera.FollowPlayer();  // nobody is there
  EXPECT_EQ(counter.moves, 0);
  for (const auto& one : cases) {
    MakeMap(one.cells);
    camera.Move({one.x, 40});
    EXPECT_NEAR(camera.object().Position().x, one.seen, 1e-5f);
    EXPECT_EQ(camera.object().Position().y, 40);
  }
  camera.pIsInMapArea(false);
  camera.Move({0.5f, 0});
  EXPECT_EQ(camera.object().Position().x, 0.5f);
  // The four cases and the free move make five; following nobody added none.
  EXPECT_EQ(counter.moves, 5);

  Player::Instance()->SetPos(12, 3);
  camera.pAddY(0.5f);
  camera.FollowPlayer();
  EXPECT_EQ(camera.object().Position(), Vec3(12, 3.5f));
}

TEST_F(CameraManagerTest, FitsTheScreen) {
  Make({1080, 2400}).SetOrthographicSize(2.13f);
  // 1080 by 2400 is an aspect of 0.45, narrower than 0.5625, so the size grows by 0.5625 / 0.45 =
  // 1.25 to keep the width: 2.13 becomes 2.6625, and the zoom to 2 below ends at 2.5.
  EXPECT_FLOAT_EQ(manager->pMainCamera().size, 2.6625f);
  manager->ZoomIn(2);
  Pass(1);
  EXPECT_FLOAT_EQ(manager->pMainCamera().size, 2.5f);
  manager->ZoomOut(1, 1, 1);
  EXPECT_EQ(manager->pMainCamera().size, 1);
  Pass(3);
  EXPECT_FLOAT_EQ(manager->pMainCamera().size, 2.6625f);
  engine.Get<Screen>().SetSize({1600, 900});
  Pass(0.1);
  EXPECT_FLOAT_EQ(manager->pMainCamera().size, 2.13f) << "it follows a window that is resized";

  // On a wide screen the map may end within the view.
  Make({1536, 2048}).SetOrthographicSize(2 / 0.75f);
  MakeMap(111);
  manager->Move({1.6f, 0});
  EXPECT_FLOAT_EQ(manager->object().Position().x, 1.6f);
  manager->Move({1, 0});
  // The view reaches 2 to each side, but the limit is the size times 0.5625, which is 1.5. Up to
  // 0.5 beyond the map's edge may therefore show.
  EXPECT_FLOAT_EQ(manager->object().Position().x, 1.5f);
}

TEST_F(CameraManagerTest, OneShakeAtATime) {
  Make();
  const SceneObject& container = *manager->object().Child(0);
  manager->Shake(0.5f, 0.05f);
  engine.Advance(0.1);
  const Vec3 shaken = container.LocalPosition();
  EXPECT_NE(shaken, Vec3());
  // This call comes while the first shake runs and must be ignored, so that the container is back
  // at rest a second later.
  manager->Shake(10, 1);
  Pass(1);
  EXPECT_EQ(container.LocalPosition(), Vec3());
}

TEST_F(CameraManagerTest, LooksDownTheStairsOnceTheHeroStandsStill) {
  Make();
  Player& hero = MakeMap(10);
  manager->ViewDownStairs();
  Pass(4);
  // The hero is not idle yet, so the request has to wait. It is carried out below without a second
  // call, once the state changes.
  EXPECT_EQ(Y(), 0);
  // A bare state replaces the hero's own, so entering Idle runs none of their logic.
  hero.pFsm().RemoveAllState();
  hero.pFsm().AddState<FSMState<EPlayerState>>(&hero.object(), EPlayerState::Idle);
  hero.pFsm().ChangeState(EPlayerState::Idle);
  Pass(4);
  EXPECT_FLOAT_EQ(Y(), -1.55f);
  manager->ViewDownStairs();
  // The later request wins over the one just made, and the view returns to 0.
  manager->ViewUpStairs();
  Pass(8);
  EXPECT_EQ(Y(), 0);
}

TEST_F(CameraManagerTest, PassesToBlackAndBack) {
  Make();
  // Black is recognised by the main camera's object being switched off.
  const auto is_black = [&] { return !manager->pMainCamera().object().IsActive(); };
  manager->StartCameraTransition_ToBlack();
  Pass(2);
  EXPECT_TRUE(is_black());
  manager->StartCameraTransition_ToMain();
  Pass(3);
  EXPECT_FALSE(is_black());
}

}  // namespace
