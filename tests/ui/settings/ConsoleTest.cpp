/*
 * Runs typed console commands in an arena and looks at the monsters, drops, doors and hero that
 * result. Each run creates a console, parses one line and lets half a second pass. Whatever may
 * take longer, such as spawning, is awaited with PassUntil before it is checked.
 */
#include "game/dungeon/DungeonInfo.h"
#include "game/map/drops/DropItemManager.h"
#include "game/map/objects/Door.h"
#include "game/map/objects/MapObjectManager.h"
#include "game/monsters/Monster.h"
#include "tests/game/Arena.h"
#include "ui/settings/console/UIPanel_Cheater.h"

namespace {

struct Console : Arena {
  void Run(const std::string& line) {
    // Each line gets a console of its own, so nothing that the panel keeps can carry over from one
    // command to the next.
    engine.Create("Console").AddComponent<UIPanel_Cheater>().Parse(line);
    Pass(0.5f);
  }
  static const auto& monsters() { return MonsterManager::Instance()->pMonsters(); }
};

TEST_F(Console, SpawnsAndKillsMonsters) {
  Run("mon 10001 c3 lv7");
  ASSERT_TRUE(PassUntil([] { return monsters().size() == 3; }));
  EXPECT_EQ(monsters().begin()->second->pStatus()._level, 7);
  Run("allkill");
  EXPECT_TRUE(PassUntil([] { return monsters().empty(); }));
}

TEST_F(Console, DropsItemsAndPutsUpThings) {
  engine.Create("Things").AddComponent<MapObjectManager>();
  auto& drops = engine.Create("Things").AddComponent<DropItemManager>();
  // Parsed without Run, so that the drop is counted before any time passes in which it could
  // change.
  engine.Create("Console").AddComponent<UIPanel_Cheater>().Parse("drop 1002");
  EXPECT_EQ(drops.pDropItems().size(), 1u);
  drops.DespawnAll();
  Run("mo 210 cell4");
  ASSERT_TRUE(PassUntil([&] { return engine.FindFirst<Door>() != nullptr; }));
  EXPECT_EQ(engine.FindFirst<Door>()->pCellID(), 4);
}

TEST_F(Console, WarpsToTheLastRoomAndBeforeTheBoss) {
  constexpr int32_t kPlainDoor = 210, kGrannyGnaw = 19991;
  // ASSERT_TRUE leaves only this lambda, so a job that does not finish fails the test but does not
  // end it.
  const auto await = [&](const auto& job) { ASSERT_TRUE(PassUntil([&] { return job.Done(); })); };
  auto& things = engine.Create("Things").AddComponent<MapObjectManager>();
  await(Map::Instance()->AddRoom(0, prefab::Dungeon_Tomb1, 20, 0, 1, 0, false, false, true, {0, 2}));
  await(things.SpawnDoor(kPlainDoor, 1, 3, 0, 12, false));
  await(things.SpawnDoor(kPlainDoor, 1, 9, 0, 15, false));
  Run("lll");
  EXPECT_EQ(hero().GetPosV2(), Map::Instance()->GetPos(1, 9));
  EXPECT_TRUE(DungeonInfo::Instance()._haveDoorKey);

  const DungeonInfo::MonsterInfo boss{._tableInfo = Table_Character_Monster::GetItem(kGrannyGnaw), ._level = 1};
  await(MonsterManager::Instance()->Spawn(boss, 1, -1, 6, 0, false));
  // The boss stands in room 1, and the first door was put up with 1, 3 and 0, 12. The hero has to
  // land on the far side of that door, at 0, 12.
  Run("bb");
  EXPECT_EQ(hero().GetPosV2(), Map::Instance()->GetPos(0, 12));
}

TEST_F(Console, TakesTheFirstWordThatFitsAndSurvivesNonsense) {
  // Nothing is checked after these lines, as it is enough that each one returns. They include
  // missing and unreadable arguments and a number above 2147483647, the most an int32_t holds.
  for (const char* line :
       {"", "stage", "bb", "lll", "get_item x y", "reinforce_item 1 2", "mon", "mo 99999999999", "god"})
    Run(line);
  // Checked as less than 10 instead of exactly 5, since half a second passes before the health is
  // read.
  Run("hp 5");
  EXPECT_LT(hero().pHeroStatus()->_hp, 10);
  Run("hp");
  EXPECT_EQ(hero().pHeroStatus()->_hp, hero().pHeroStatus()->pHpMax_Calculated());
}

}  // namespace
