/*
 * Covers the map around the objects: room geometry, the filing of entities, which rooms are drawn,
 * passages between depths, the minimap and the lantern. Most tests add rooms to the one the
 * fixture provides, cause a single change and read the result from the rooms or from the engine's
 * components. Passages and the lantern also need time to pass before their result can be seen.
 */
#include "engine/graphics/Light.h"
#include "engine/ui/LayoutFiles.h"
#include "game/map/Lantern.h"
#include "game/map/MiniMap.h"
#include "tests/game/map/Cellar.h"

namespace {

using MapTest = Cellar;

TEST_F(MapTest, ARoomIsAStripOfCellsBetweenItsMargins) {
  const MapRoom& second = AddRoom({10, 2});
  EXPECT_EQ(second.pID(), 1);
  // Cells are 0.36 wide and start at the left edge: the middle of cell 3 is 10.02 + 3.5 * 0.36 =
  // 11.28, and an object of two cells there is centred at 10.02 + 4 * 0.36 = 11.46.
  EXPECT_NEAR(second.pLeft(), 10.02, 1e-4);
  EXPECT_NEAR(second.pRight(), 13.62, 1e-4);
  EXPECT_NEAR(map.GetPos(1, 3).x, 11.28, 1e-4);
  EXPECT_NEAR(map.GetPos(1, 3, 2).x, 11.46, 1e-4);
  EXPECT_EQ(map.GetPos(1, 3).y, 2);
  // Cells count from 0 to 9 here, so cell 10 is outside and gives the zero vector.
  EXPECT_EQ(second.GetCellPos(10), engine::Vec2());
  EXPECT_TRUE(second.Contains(11, 2.5f));
  EXPECT_FALSE(second.Contains(9, 2.5f));

  EXPECT_EQ(map.GetRoom(2), nullptr);
  // Room 0 exists already; the repeated id yields no room and leaves the count as it was.
  EXPECT_FALSE(Await(map.AddRoom(0, prefab::Dungeon_Tomb1, 10, 0, 0, 0, false, false, false, {}, 7)));
  EXPECT_EQ(map.pRoomCount(), 2);
}

TEST_F(MapTest, AnEntityIsFiledInOneRoomWhileItLives) {
  const MapRoom& second = AddRoom({10, 0});
  Monster& monster = MonsterAt(4);
  EXPECT_EQ(room().pMonsters(), std::vector{&monster});
  EXPECT_EQ(room().pCharacters().size(), 2u);

  monster.SetMapRoom(1);
  EXPECT_TRUE(room().pMonsters().empty());
  EXPECT_EQ(second.pAttackableEntities().size(), 1u);

  // The object is destroyed directly, without Despawn, and the room must still drop it from its
  // lists.
  monster.object().Destroy();
  Pass(0.1f);
  EXPECT_TRUE(second.pEntities().empty());
  EXPECT_TRUE(second.pMonsters().empty());
}

TEST_F(MapTest, ShowsOnlyTheNearRoomsOfOneDepth) {
  // One room is close by, one is far along the same depth, and one is at the same x but a depth
  // behind.
  const MapRoom &near = AddRoom({8, 0}), &far = AddRoom({60, 0}), &behind = AddRoom({0, 0}, 1);
  const MapObject& far_chest = Put(kChest, 2, far.pID());
  map.Show(0, 5);
  EXPECT_TRUE(room().IsRendererEnabled() && near.IsRendererEnabled());
  EXPECT_FALSE(far.IsRendererEnabled() || behind.IsRendererEnabled());
  EXPECT_FALSE(far_chest.object().GetComponentInChildren<engine::Renderer>(true)->IsEnabled());
  EXPECT_FALSE(behind.object().GetComponentInChildren<engine::Light>(true)->IsEnabled());
}

TEST_F(MapTest, APassageWaitsForTheOneBefore) {
  AddRoom({0, 0}, 1);
  std::vector<int> ended;
  map.DepthAnimation(0, 1, [&] { ended.push_back(1); });
  // Asked for while the first passage is still running, this one has to queue; its callback may
  // not come before the other has ended.
  map.DepthAnimation(1, 0, [&] { ended.push_back(2); });
  ASSERT_TRUE(PassUntil([&] { return !ended.empty(); }));
  EXPECT_EQ(ended, std::vector{1});
  ASSERT_TRUE(PassUntil([&] { return ended.size() == 2; }));
  EXPECT_EQ(room().object().Position().x, 0);
}

TEST_F(MapTest, TheMiniMapMarksAGoldChestOnceTheHeroHasBeenInItsRoom) {
  AddRoom({8, 0});
  Put(kGoldChest, 2, 1);
  const MiniMap& minimap = engine.Create("MiniMap").AddComponent<MiniMap>();
  ASSERT_TRUE(minimap.pCamera() && minimap.pCamera()->target);
  const auto symbols = [&] { return minimap.object().GetComponentsInChildren<engine::SpriteRenderer>().size(); };
  const size_t before = symbols();
  // The message alone stands for the hero's change of room; the minimap has to react to it without
  // the hero moving.
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnChangeEndedPlayerMapRoom(0, 1));
  EXPECT_EQ(symbols(), before + 1);
}

TEST_F(MapTest, TheDarkClosesInAsTheOilIsSpent) {
  using enum Lantern::EDarknessLevel;
  const engine::Template scene = engine.Get<engine::LayoutFiles>().Read("<HeroLantern/>", "test");
  Lantern& lantern = *engine::Instantiate(scene.root(), nullptr).GetComponent<Lantern>();
  const engine::Light& light = *lantern.object().GetComponentInChildren<engine::Light>();
  Pass(5);
  EXPECT_EQ(lantern.pOil(), 290);
  EXPECT_EQ(lantern.object().Position().x, hero().GetPosV2().x);

  for (const auto& [oil, level] :
       {std::pair{171, Level_1}, {170, Level_2}, {120, Level_3}, {60, Level_4}, {-9, Level_5}}) {
    // The difference is subtracted so that the oil lands on the wanted value: from 290, taking 119
    // leaves 171. The pair 171 and 170 shows that a level begins at its limit, and -9 asks for
    // more than is left, which stops at 0.
    lantern.SubOil(lantern.pOil() - static_cast<float>(oil), false);
    EXPECT_EQ(lantern.pDarknessLevel(), level) << oil;
  }
  EXPECT_EQ(lantern.pOil(), 0);
  EXPECT_EQ(light.range, 3);

  // Six flasks are more than the lantern holds, so the oil ends at its limit of 300.
  for (int flasks = 0; flasks < 6; ++flasks) lantern.AddOil();
  EXPECT_EQ(lantern.pOil(), 300);
  EXPECT_EQ(lantern.pDarknessLevel(), Level_0);
  EXPECT_EQ(light.range, 10);
}

}  // namespace
