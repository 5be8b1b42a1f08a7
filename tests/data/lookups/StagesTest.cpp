/*
 * Checks how stages, their drops, map objects, regions and the mine are looked up. The tests clear
 * the static tables, add rows and compare keys, and several add more rows halfway to see an answer
 * change. Weighted draws use a random source of their own and are judged by their frequency.
 */
#include "core/EditorDebug.h"
#include "data/lookups/Drops.h"
#include "data/lookups/MapObjects.h"
#include "data/lookups/Mine.h"
#include "data/lookups/Stages.h"
#include "engine/core/Random.h"
#include "records/Mine.h"
#include "tables/Drop.h"
#include "tables/Item.h"
#include "tests/data/lookups/Keys.h"

namespace {

TEST(Stages, AreFoundByDungeonAndNumber) {
  Table_Stage_Stage::Clear();
  for (const auto& [dungeon, number] : {std::pair{1000, 1}, {1000, 2}, {1500, 1}}) {
    Table_Stage_Stage::Add({._key = dungeon + number, ._dungeon_id = dungeon, ._stage_no = number});
  }
  EXPECT_EQ(FindStage(1000, 2)->_key, 1002);
  EXPECT_EQ(FindStage(1000, 3), nullptr);
  // The key is dungeon plus number, and 1000 + 501 is 1501, which exists as stage 1 of dungeon
  // 1500. The lookup must therefore check the dungeon and not trust the sum.
  EXPECT_EQ(FindStage(1000, 501), nullptr) << "that is another dungeon's";
  EXPECT_EQ(Keys(StagesOfDungeon(1000)), (std::vector{1001, 1002}));
  EXPECT_TRUE(StagesOfDungeon(7000).empty());
}

TEST(Stages, ALevelHasItsStage) {
  Table_Stage_Stage::Clear();
  for (const auto& [key, level] : {std::pair{1001, 5}, {6001, 10}, {6002, 20}, {7001, 30}, {15001, 25}, {40001, 1}})
    Table_Stage_Stage::Add({._key = key, ._stage_level = level});
  // Stage 1001 has exactly this level but does not count, and the stage of level 10 is not offered
  // either.
  EXPECT_EQ(StageForLevel(5), nullptr);
  // Level 25 goes to 7001, which has level 30, and not to 15001, whose level fits exactly. Past
  // the highest level the answer stays at 7001.
  for (const auto& [level, stage] : {std::pair{10, 6001}, {20, 6002}, {25, 7001}, {35, 7001}}) {
    EXPECT_EQ(StageForLevel(level)->_key, stage) << level;
  }
}

TEST(Stages, EmptySlotsGiveNothing) {
  const Table_Stage_Clear_Condition::Values stage{._reward = {0, 5, 6},
                                                  ._count = {9, 1, 2},
                                                  ._option = {"", "", "{}"},
                                                  ._repeat_reward = {1, 0, 0},
                                                  ._repeat_count = {100, 0, 0}};
  // An item of 0 marks an empty slot even if it has a count. Item, count and options must be read
  // from the same slot: item 6 is second in the result but takes its options from the third slot.
  const auto first = StageRewards(stage, true), repeated = StageRewards(stage, false);
  ASSERT_EQ(first.size(), 2u);
  EXPECT_EQ(first[1].item_id, 6);
  EXPECT_EQ(first[1].count, 2);
  EXPECT_EQ(first[1].options, "{}");
  ASSERT_EQ(repeated.size(), 1u);
  EXPECT_EQ(repeated[0].count, 100);

  // Both an id and a weight are needed: 11 has no weight and the 0 has no object, so 10 and 12
  // remain.
  const auto objects = CommonMapObjects({._id = {10, 11, 0, 12}, ._w = {5, 0, 5, 6}});
  ASSERT_EQ(objects.size(), 2u);
  EXPECT_EQ(objects[1].map_object, 12);
}

TEST(Stages, ADrawFollowsTheWeights) {
  Table_BossRush_Dungeon_MapObject::Clear();
  engine::Random random;
  // An empty table gives 0, so the draw must cope with a total weight of nothing.
  EXPECT_EQ(DrawBossRushObject(random), 0);
  Table_BossRush_Dungeon_MapObject::Add({._key = 7, ._weight = 0});
  Table_BossRush_Dungeon_MapObject::Add({._key = 8, ._weight = 30});
  Table_BossRush_Dungeon_MapObject::Add({._key = 9, ._weight = 10});
  std::map<int32_t, int32_t> drawn;
  for (int i = 0; i < 4000; ++i) ++drawn[DrawBossRushObject(random)];
  // The size is checked before drawn[8] is read, because reading a missing key of a map would
  // insert it. Object 7 has no weight and must not appear.
  EXPECT_EQ(drawn.size(), 2u);
  // The weights 30 and 10 give object 8 three quarters of 4000 draws. The standard deviation is
  // about 27, so a margin of 150 makes a chance failure very unlikely.
  EXPECT_NEAR(drawn[8], 3000, 150);
}

TEST(Drops, AStageShowsWhatItCanDrop) {
  Table_ItemDropRatio_Field::Clear();
  Table_ItemDropRatio_Dungeon::Clear();
  Table_Stage_DropItem_Potion::Clear();
  Table_Stage_DropItem_Skillbook::Clear();
  Table_Stage_DropItem_Reinforce::Clear();
  Table_Stage_Monster_Normal::Clear();
  Table_Character_Monster::Clear();
  Table_ItemDropRatio_Field::Add({._key = 1, ._potion = 1, ._Reinforce = 1});
  Table_ItemDropRatio_Dungeon::Add({._key = 6010, ._Reinforce = 3});
  Table_ItemDropRatio_Dungeon::Add({._key = 6012, ._skillbook = 1});
  for (const int32_t stage : {1001, 6002, 6004}) {
    // Item 51 has no weight and the last slot no item, so only 50 can drop.
    Table_Stage_DropItem_Potion::Add({._key = stage, ._id = {50, 51, 0}, ._weight = {1, 0, 1}});
    Table_Stage_DropItem_Reinforce::Add({._key = stage, ._id = {60}, ._weight = {1}});
    Table_Stage_DropItem_Skillbook::Add({._key = stage, ._id = {70}, ._weight = {1}});
  }
  Table_Character_Monster::Add({._key = 10001, ._booty_id = 50});
  Table_Character_Monster::Add({._key = 10002, ._booty_id = 80});
  // The second pair of braces is needed because the key and the ids sit in an inner part of the
  // row type.
  Table_Stage_Monster_Normal::Add({{._key = 1001, ._id = {10001, 10002}}});

  using Items = std::vector<int32_t>;
  // The potion 50 is also the booty of monster 10001 and is listed once. Item 60 has a ratio here
  // but is left out.
  EXPECT_EQ(BootyOfStage({._key = 1001, ._dungeon_id = 1000}), (Items{50, 80})) << "fields show no scrolls";
  // In the dungeon no ratio row gives potions, so 50 is missing although the stage has a potion
  // row. Stage 2 shows only what row 6010 allows; stage 4 adds the skill book of row 6012 and
  // keeps the former.
  EXPECT_EQ(BootyOfStage({._key = 6002, ._dungeon_id = 6000}), (Items{60}));
  EXPECT_EQ(BootyOfStage({._key = 6004, ._dungeon_id = 6000}), (Items{70, 60}));
  EXPECT_EQ(BootyOfStage({._key = 9001, ._dungeon_id = 9000}), Items()) << "no ratios, no booty";
}

TEST(Drops, AnItemNamesItsStagesAndTheRaid) {
  Table_Item_Base::Clear();
  Table_Stage_Stage::Clear();
  Table_Stage_DropItem_Reinforce::Clear();
  Table_Stage_DropItem_Etc::Clear();
  Table_Stage_DropItem_Ore::Clear();
  Table_Stage_Monster_Normal::Clear();
  Table_Character_Monster::Clear();
  for (const int32_t stage : {1001, 1002, 15001}) Table_Stage_Stage::Add({._key = stage});
  Table_Item_Base::Add({._key = 60, ._item_type = EItemType::Material});
  Table_Item_Base::Add({._key = 61, ._item_type = EItemType::Material});
  Table_Stage_DropItem_Etc::Add({._key = 1001, ._id = {60}});
  Table_Stage_DropItem_Reinforce::Add({._key = 1002, ._id = {0, 60}});
  // The order follows the drop tables searched, not the stage keys, so 1002 precedes 1001. The
  // raid 15001 comes last, and only for an item that drops somewhere else: 61 has no stage and so
  // no raid either.
  EXPECT_EQ(Keys(StagesThatDrop(60)), (std::vector{1002, 1001, 15001}));
  EXPECT_TRUE(StagesThatDrop(61).empty());

  Table_Item_Base::Add({._key = 62, ._item_type = EItemType::Ore});
  Table_Item_Base::Add({._key = 63, ._item_type = EItemType::Booty});
  Table_Stage_DropItem_Ore::Add({._key = 1002, ._id = {62}});
  Table_Character_Monster::Add({._key = 10001, ._booty_id = 63});
  Table_Stage_Monster_Normal::Add({{._key = 1001, ._id = {10001}}});
  EXPECT_EQ(Keys(StagesThatDrop(62)), (std::vector{1002, 15001}));
  // Booty is found by way of the monsters: item 63 belongs to monster 10001, and that monster
  // stands in stage 1001.
  EXPECT_EQ(Keys(StagesThatDrop(63)), (std::vector{1001, 15001}));
}

TEST(MapObjects, ComeAndGoWithQuests) {
  const auto is_shown = [](const char* need, const char* deny) {
    const Table_MapObject::Values object{._need_quest_complete = need, ._deny_quest_complete = deny};
    return IsMapObjectShown(object, [](int32_t quest) { return quest == 5; });
  };
  constexpr char kDone[] = R"([{"quest_id": 5}])", kOpen[] = R"([{"quest_id": 6}])";
  EXPECT_TRUE(is_shown("", ""));
  EXPECT_TRUE(is_shown(kDone, ""));
  EXPECT_FALSE(is_shown(kOpen, ""));
  // Entries without a quest_id are passed over, and a number written as a string is read as well.
  // The blank deny text counts as empty.
  EXPECT_TRUE(is_shown(R"([{"quest_id": 6}, {"other": 1}, {"quest_id": "5"}])", " ")) << "the last one decides";
  EXPECT_FALSE(is_shown(kDone, kDone));
  // The deny list has the last word when it names a quest: done hides the object, not done shows
  // it, here even though the needed quest is open too.
  EXPECT_TRUE(is_shown(kOpen, kOpen));
  // Text that cannot be read as a list of quests sets no condition.
  EXPECT_TRUE(is_shown("no JSON", "{}"));
}

TEST(MapObjects, ARegionHasItsRoomsAndTheirMusic) {
  Table_World::Clear();
  Table_World_Rooms::Clear();
  Table_World::Add({._key = 1, ._res = static_cast<prefab>(20), ._bgm = static_cast<sound>(30)});
  Table_World_Rooms::Add({._key = 1, ._res = {static_cast<prefab>(21)}, ._bgm = {static_cast<sound>(31)}});
  // The region's own prefab is room 0, and those of the rooms row follow. Music uses the same
  // numbering, so room 1 reads the first entry of the rooms row, and a room without an entry gets
  // None.
  EXPECT_EQ(RegionRooms(1).size(), 2u);
  EXPECT_EQ(RegionMusic(1, 0), static_cast<sound>(30));
  EXPECT_EQ(RegionMusic(1, 1), static_cast<sound>(31));
  EXPECT_EQ(RegionMusic(1, 4), sound::None);
  engine::LogCapture log;
  EXPECT_TRUE(RegionRooms(2).empty());
  EXPECT_TRUE(log.Contains("Table_World not found(key = 2)"));
}

TEST(Mine, UpgradesBelongToAStage) {
  Table_MineUpgrade::Clear();
  for (int32_t level = 1; level <= 5; ++level) {
    Table_MineUpgrade::Add({._key = level, ._dungeon_id = 40000, ._stage_no = 1, ._level = level});
  }
  // The highest level counts only rows of the same dungeon and stage, so stage 2 gives 0.
  EXPECT_EQ(HighestMineLevel(40000, 1), 5);
  EXPECT_EQ(HighestMineLevel(40000, 2), 0);
  EXPECT_EQ(FindMineUpgrade(40000, 1, 3)->_key, 3);
  EXPECT_EQ(FindMineUpgrade(40000, 1, 6), nullptr);
}

TEST(Mine, AChestCostsNoMoreOnceItsClockRuns) {
  constexpr int32_t kChest = 122;
  Table_MineChest::Clear();
  Table_MineChest::Add({._key = kChest, ._need_item_count = 3});
  DBGame_tb_player_mine_chest chest;
  chest.chest_id = kChest;
  chest.remains = 540;
  // While the chest is locked, the full price applies.
  EXPECT_EQ(PicksToOpen(chest), 3);
  chest.unlocked = true;
  // A running clock costs one pick for each started minute plus one at the full minute, at most
  // the 3 of the table: 119 / 60 + 1 is 2, 120 / 60 + 1 is 3, and 540 would give 10 but is held at
  // 3. At 0 seconds the chest is free, which the formula alone would not give.
  for (const auto& [seconds, picks] : {std::pair{540, 3}, {120, 3}, {119, 2}, {60, 2}, {59, 1}, {1, 1}, {0, 0}}) {
    chest.remains = seconds;
    EXPECT_EQ(PicksToOpen(chest), picks) << seconds;
  }
}

}  // namespace
