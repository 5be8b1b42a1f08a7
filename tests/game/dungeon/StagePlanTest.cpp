/*
 * Turns made-up stage records into dungeon plans and checks those plans as data. A record goes
 * into DungeonInfo first; the map maker, monster manager and map object manager then fill the
 * shared DungeonSpawnInfo, which the tests read room by room. Both infos are singletons that
 * outlive a single test, so a test has to call Init or Plan before it relies on what they hold.
 * The remaining tests look at the strength figures Init works out, at a record it must refuse, and
 * at a plan sent through a message and back.
 */
#include "data/GlobalData.h"
#include "data/lookups/Stages.h"
#include "data/records/NewRecords.h"
#include "data/tables/TableFolder.h"
#include "engine/core/Log.h"
#include "engine/value/TextFormat.h"
#include "game/dungeon/DoorLocks.h"
#include "game/dungeon/DungeonMapMaker.h"
#include "game/map/objects/MapObjectManager.h"
#include "game/monsters/MonsterManager.h"
#include "records/Player.h"
#include "records/Stage.h"

namespace {

using Room = DungeonSpawnInfo::RoomInfo;

struct StagePlanTest : testing::Test {
  StagePlanTest() {
    // GoogleTest builds a new fixture for each test, but a static local is initialised once, so
    // the tables are read a single time per process.
    [[maybe_unused]] static const bool tables_read = (TableFolder::ReadAll(), true);
    GlobalData::Instance()._selected_player = MakeNewHero(1, "Tester", EClass::Knight);
  }

  // What a server might put into the stage.
  DBGame_tb_player_stage RecordOf(int32_t stage_key, int32_t level = 1) {
    const auto& row = *Table_Stage_Stage::GetItem(stage_key);
    DBGame_tb_player_stage stage;
    stage.dungeon_id = row._dungeon_id;
    stage.stage_no = row._stage_no;
    stage.stage_level = level;
    const bool is_field = Table_Stage_Dungeon::GetItem(row._dungeon_id)->_type == EDungeonType::Field;
    stage.room_count = is_field ? 1 : engine.random.RangeInclusive(row._room_min, row._room_max);
    stage.extra = engine.random.Range(0, 5);
    const auto add = [&](auto& list, const auto* monsters, int32_t count) {
      // A stage without a row for this kind of monster, or with 0 as its first id, adds nothing.
      // Otherwise the first id is repeated, so nine normal monsters are nine of the same sort with
      // different uids.
      for (int32_t i = 0; monsters && monsters->_id[0] != 0 && i < count; ++i) {
        list.push_back(std::make_shared<DBGame_tb_player_stage_monster>());
        list.back()->id = monsters->_id[0];
        list.back()->uid = std::to_string(++_uids);
      }
    };
    add(stage.monster_normal, Table_Stage_Monster_Normal::GetItem(stage_key), 9);
    add(stage.monster_elite, Table_Stage_Monster_Elite::GetItem(stage_key), 2);
    const bool has_boss = EndsWithBoss(Table_Stage_Clear_Condition::GetItem(stage_key)->_clear_condition);
    // The bool serves as the count: one boss if the clear condition ends with a boss, else none.
    add(stage.monster_boss, Table_Stage_Monster_Boss::GetItem(stage_key), has_boss);
    return stage;
  }

  void Plan(int32_t stage_key, uint64_t seed) {
    // Seeding has to come before RecordOf, which already draws the room count and the extra value.
    // That way a stage and seed named in a failure give the same record again.
    engine.random.Seed(seed);
    // The level stays within 1 to 20: seed 19 gives 20, seed 20 gives 1. A failed ASSERT leaves
    // just this helper, and the calling test runs on.
    ASSERT_TRUE(run.Init(RecordOf(stage_key, 1 + seed % 20), false, false));
    plan.Clear();
    DungeonMapMaker::SetSpawnInfos(run.IsTower() && seed % 2);
    monsters.SetSpawnInfos(true);
    MapObjectManager::SetSpawnInfos(run._dungeonEndType == EDungeonEndType::Instance);
  }

  // The rooms to which a hero can go from that one, clearing each.
  std::set<int32_t> ReachableFrom(int32_t start) const {
    std::set<int32_t> seen{start};
    for (std::vector<int32_t> open{start}; !open.empty();) {
      // Room ids double as indexes into _rooms, here and in FaultOf, so a plan must keep each room
      // at the position of its id.
      const Room& room = plan._rooms[open.back()];
      open.pop_back();
      for (const auto& door : room._doors) {
        const int32_t to = door->_linkedRoomID;
        // A negative link leads to no room. The insert comes last and succeeds once per room, so
        // doors that form a circle can't keep the search going.
        if (to >= 0 && OpensInClearedRoom(room._id, room._isExtra, to, false) && seen.insert(to).second)
          open.push_back(to);
      }
    }
    return seen;
  }

  // Gives what is wrong with the room, or the empty text.
  std::string FaultOf(const Room& room) const {
    for (const Room& other : plan._rooms)
      if (other._id != room._id && other._depth == room._depth && other._rect.Overlaps(room._rect)) return "overlaps";
    for (const auto& door : room._doors) {
      if (door->_linkedRoomID < 0) continue;
      const Room& beyond = plan._rooms[door->_linkedRoomID];
      if (room._isBossRoom && beyond._depth == room._depth) return "its boss would never wake";
      // Doors come in pairs that name each other. If cell 5 of room 2 leads to cell 1 of room 3,
      // then room 3 needs a door in cell 1 that leads to cell 5 of room 2.
      const auto leads_back = [&](const auto& back) {
        return back->_cellID == door->_linkedCellID && back->_linkedRoomID == room._id &&
               back->_linkedCellID == door->_cellID;
      };
      if (std::ranges::none_of(beyond._doors, leads_back)) return "a door has no other side";
      if (std::abs(room.GetCellPos(door->_cellID).x - beyond.GetCellPos(door->_linkedCellID).x) > 0.001f)
        return "a door is not in line with its other side";
    }
    std::vector<bool> taken(room._cellCount);
    for (const auto& object : room._mapObjs) {
      // An object takes _cellSize cells from its _cellID on: cell 4 with size 3 claims 4, 5 and 6.
      // HasCell is asked before taken is indexed, as that holds just _cellCount entries.
      for (int32_t cell = object->_cellID; cell < object->_cellID + object->_cellSize; ++cell) {
        if (!room.HasCell(cell)) return "map object " + std::to_string(object->_key) + " stands outside";
        if (taken[cell]) return "map object " + std::to_string(object->_key) + " stands in another";
        taken[cell] = true;
      }
    }
    for (const auto& monster : room._monsters)
      if (monster._x < room.pLeft() || monster._x > room.pRight()) return "a monster stands outside";
    // The start is part of the result, so a size of 1 means that a hero who entered this extra
    // room can't leave it.
    if (room._isExtra && ReachableFrom(room._id).size() < 2) return "is a trap";
    return "";
  }

  // Members are initialised in the order of declaration, and monsters is created from the engine,
  // so the engine must stay above it.
  engine::Engine engine;
  DungeonInfo& run = DungeonInfo::Instance();
  DungeonSpawnInfo& plan = DungeonSpawnInfo::Instance();
  MonsterManager& monsters = engine.Create("Monsters").AddComponent<MonsterManager>();

 private:
  int32_t _uids = 0;
};

TEST_F(StagePlanTest, EveryStageCanBeWalkedAndHoldsAllThatItShould) {
  for (const auto* stage : Table_Stage_Stage::_list) {
    if (Table_Stage_Dungeon::GetItem(stage->_dungeon_id)->_type == EDungeonType::BossRush) continue;
    for (uint64_t seed = 1; seed <= 40; ++seed) {
      const std::string which = engine::Format("stage {0}, seed {1}", stage->_key, seed);
      Plan(stage->_key, seed);
      // Room 0 is the start, and the counts agree only if no room is cut off from it.
      ASSERT_EQ(ReachableFrom(0).size(), plan._rooms.size()) << which;
      size_t planned = 0, exits = 0;
      for (const Room& room : plan._rooms) {
        ASSERT_EQ(FaultOf(room), "") << which << ", room " << room._id;
        planned += room._monsters.size();
        // Counts last rooms whose final door has the link -1. The comparison with IsTower below
        // reads the bool as a number: a tower needs exactly one such exit, another stage none.
        exits += room._isLastRoom && room._doors.back()->_linkedRoomID == -1;
      }
      ASSERT_EQ(planned, run._monsters.size()) << which;
      ASSERT_EQ(exits, run.IsTower()) << which;
    }
  }
}

TEST_F(StagePlanTest, TowersGrowByTheFloorAndSomeFloorsWantAKey) {
  constexpr int32_t kDaily = 901, kWeekly = 902;
  struct Floor {
    int32_t stage, level;
    float attack, defence, hp;
    bool wants_key;
  };
  // The two daily rows differ in level alone, so their different figures come from the floor. No
  // plan is made here, because Init by itself sets the rates and the monsters' items.
  for (const Floor floor : {Floor{kDaily, 1, 119.32f, 163, 1664.23f, false}, Floor{kDaily, 100, 151, 190, 2496, true},
                            Floor{kWeekly, 1, 358, 325, 10355, true}}) {
    ASSERT_TRUE(run.Init(RecordOf(floor.stage, floor.level), false, false));
    EXPECT_NEAR(run._monPowerRate, floor.attack, 0.01f);
    EXPECT_NEAR(run._monDefRate, floor.defence, 0.01f);
    EXPECT_NEAR(run._monStandRate, floor.hp, 0.01f);
    // The bool is compared with a count: the last monster carries one item on a floor that wants a
    // key and none elsewhere.
    EXPECT_EQ(run._monsters.back()->_items.size(), floor.wants_key);
  }
}

TEST_F(StagePlanTest, TheParadeHitsHardAndWithinReason) {
  // The power must lie between that of the stage for the hero's level and that for twelve levels
  // more, so for level 39 between the stages for 39 and 51. The level is set before Init, which
  // works out the rate.
  for (const int32_t level : {10, 39, 60, 81, 98}) {
    GlobalData::Instance()._selected_player->stat->level = level;
    ASSERT_TRUE(run.Init(RecordOf(501), false, false));
    EXPECT_GE(run._monPowerRate, StageForLevel(level)->_PowerRate) << level;
    EXPECT_LE(run._monPowerRate, StageForLevel(level + 12)->_PowerRate) << level;
  }
}

TEST_F(StagePlanTest, AnUnknownStageLeavesTheRunAsItWas) {
  Plan(6001, 1);
  DBGame_tb_player_stage unknown = RecordOf(7001);
  unknown.stage_no = 999;
  const engine::LogCapture log;
  // Passes true where Plan passed false, so that an Init which wrote its flags before refusing the
  // record would show in _isPartyEnterd.
  EXPECT_FALSE(run.Init(unknown, true, false));
  EXPECT_EQ(run._dungeonID, 6000);
  EXPECT_FALSE(run._isPartyEnterd);
}

TEST_F(StagePlanTest, APartyGetsTheMastersPlanWithoutWhatLeadsNowhere) {
  Plan(6004, 3);
  plan._positionOrder = {"a", "b"};
  const engine::ValueMap sound = plan.ToMessage();
  // Two strays are added after the sound message was taken: a monster of room 99 and a door to
  // cell 500. The trip through a message must drop both and keep the rest, or the comparison with
  // sound fails.
  plan._rooms[1]._monsters.push_back({._roomID = 99});
  // Copies the door, since changing the shared one would spoil a sound door of the plan.
  const auto stray = std::make_shared<DungeonSpawnInfo::DoorInfo>(*plan._rooms[0]._doors[0]);
  stray->_linkedCellID = 500;
  plan._rooms[0].Add(stray);

  plan.ReadMessage(plan.ToMessage());
  EXPECT_TRUE(plan._isFinished);
  EXPECT_TRUE(plan.ToMessage() == sound);
  plan.ReadMessage({});
  EXPECT_FALSE(plan._rooms.empty()) << "a finished plan waits to be built";
}

}  // namespace
