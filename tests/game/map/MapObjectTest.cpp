/*
 * Follows objects of the map through their lives in one room: spawning, use, blocking the way, and
 * removal. The tests act on the object itself and then read what the room has on file, since the
 * room answers which object the hero touches, whether a spot is blocked and what was dropped.
 * Removal may take time or hand the object back for reuse, so several tests let time pass or spawn
 * a second time.
 */
#include "game/combat/areas/ColliderEntity_Obstacle.h"
#include "game/combat/skills/SkillManager.h"
#include "game/items/ItemInfo.h"
#include "game/map/objects/Door.h"
#include "game/map/objects/Obstacle.h"
#include "tables/World.h"
#include "tests/game/map/Cellar.h"

namespace {

using MapObjectTest = Cellar;

TEST_F(MapObjectTest, EveryRowCanBeSpawnedAndDespawned) {
  for (const auto* row : Table_MapObject::_list) {
    const auto thing = Await(objects.Spawn(row->_key));
    ASSERT_TRUE(thing) << row->_key;
    // A row without a prefab may lack a resource; for the others a missing one is an error.
    EXPECT_TRUE(thing->pGbjResource() || row->_resource == prefab::None) << row->_key;
    thing->SetMapRoomID_CellID(0, 1);
    objects.DespawnAll();
  }
  EXPECT_TRUE(room().pMapObjects().empty());
  // No row has the key -5, and the answer is then an empty result.
  EXPECT_FALSE(Await(objects.Spawn(-5)));
}

TEST_F(MapObjectTest, AChestGivesItsContentsOnce) {
  auto& chest = Put<TreasureBox>(kChest, 15);
  EXPECT_TRUE(chest.pIsOpen() && chest.pIsUsed());
  chest.AddItem({"", std::make_shared<ItemInfo>(kDoorKey)});
  EXPECT_FALSE(chest.pIsOpen() || chest.pIsUsed());

  // The second Take finds the chest already open, so the number of drops stays at one.
  for (int time = 0; time < 2; ++time) {
    chest.Take();
    Pass(1);
    EXPECT_TRUE(chest.pIsOpen() && chest.pIsUsed());
    EXPECT_EQ(room().pDropItems().size(), 1u);
  }
}

TEST_F(MapObjectTest, APooledObjectForgetsItsLastLife) {
  auto& chest = Put<TreasureBox>(kChest, 15);
  chest.AddItem({"", std::make_shared<ItemInfo>(kDoorKey)});
  chest.SetQuestProbeKey(3);
  chest.Despawn();

  auto& again = Put<TreasureBox>(kChest, 15);
  // The same address shows that the chest was reused; without that, the checks below would pass on
  // any new object.
  ASSERT_EQ(&again, &chest);
  EXPECT_TRUE(again.pIsUsed());
  EXPECT_EQ(again.GetQuestProbeKey(), 0);
  again.SpawnItems();
  Pass(1);
  EXPECT_TRUE(room().pDropItems().empty());
}

TEST_F(MapObjectTest, ThePortalComesFirstUntilItCloses) {
  MapObject& chest = Put(kChest, 15);
  EXPECT_EQ(room().GetCollisionMapObj_WithPlayer(), nullptr);
  StepTo(chest.GetPosV2().x);
  EXPECT_EQ(room().GetCollisionMapObj_WithPlayer(), &chest);

  Await(objects.SpawnPortal(0, chest.object().Position()));
  // After 9 seconds the portal still hides the chest that stands in the same spot; after 11 it is
  // closed and the chest is found again.
  Pass(9);
  EXPECT_EQ(room().GetCollisionMapObj_WithPlayer()->pType(), EMapObjectType::Portal);
  Pass(2);
  EXPECT_EQ(room().GetCollisionMapObj_WithPlayer(), &chest);
}

TEST_F(MapObjectTest, AnUnlockedBossDoorLeadsWhereTheLockedOneDid) {
  Await(objects.SpawnDoor(EMapObjectType::Door_Boss_Lock, 0, 4, 1, 7, true));
  // Unlocking leaves one door of another type, which must keep cell 4 and the link to cell 7 of
  // room 1.
  Await(room().UnLockDoor());
  ASSERT_EQ(room().pDoors().size(), 1u);
  const Door& door = *room().pDoors()[0];
  EXPECT_EQ(door.pType(), EMapObjectType::Door_Boss_Boss);
  EXPECT_EQ(std::tuple(door.pCellID(), door.pLinkedRoomID(), door.pLinkedCellID()), std::tuple(4, 1, 7));
  EXPECT_FALSE(door.pIsLock());
}

TEST_F(MapObjectTest, APileBlocksTheHeroWhileItStands) {
  auto& pile = dynamic_cast<Obstacle&>(*Await(objects.Spawn(kStoneHeap)));
  pile.CreateColliderEntity(8);
  pile.SetMapRoomID_CellID(0, 10);
  const auto blocks = [&](float x) { return room().IsCollisionObstacle(EEntityType::Player, hero().pTeam(), x, {}); };
  const float x = pile.GetPosV2().x;
  EXPECT_TRUE(blocks(x));
  EXPECT_FALSE(blocks(x + 2));
  pile.Despawn();
  EXPECT_FALSE(blocks(x));
}

TEST_F(MapObjectTest, PlainBlowsDigThroughAPile) {
  auto& pile = dynamic_cast<Obstacle&>(*Await(objects.Spawn(kStoneHeap)));
  pile.CreateColliderEntity(2);
  pile.SetMapRoomID_CellID(0, 10);
  // The hero stands just left of the pile and faces right, so that plain blows can reach it.
  StepTo(pile.pLeft() - 0.15f);
  hero().SetDirection(1);
  // One blow need not be enough, so the default skill is started again whenever the hero has left
  // the Skill state.
  EXPECT_TRUE(PassUntil([&] {
    if (hero().pFsm().GetCurrentStateID() != EPlayerState::Skill)
      hero().pFsm().ChangeState(EPlayerState::Skill, true, hero()._skillmanager->GetDefaultSkill());
    return !room().HasObstacle();
  }));
}

TEST_F(MapObjectTest, ATrapFadesBeforeItGoes) {
  Put(kBladeTrap, 8).Despawn();
  Pass(0.5f);
  // Half a second after Despawn the trap is still filed in the room; after a second and a half it
  // must be gone.
  EXPECT_EQ(room().pMapObjects().size(), 1u);
  Pass(1);
  EXPECT_TRUE(room().pMapObjects().empty());
}

}  // namespace
