/*
 * Asks the lookups about the rows of the loaded tables and fails if an expected answer is missing
 * or if a call writes to the log. The tables are read first; then a log capture is opened, and the
 * last line compares what it holds with an empty list. Results are therefore often dropped: such
 * calls are judged by what they log.
 */
#include "core/EditorDebug.h"
#include "data/lookups/Buffs.h"
#include "data/lookups/CashShop.h"
#include "data/lookups/Collection.h"
#include "data/lookups/Constants.h"
#include "data/lookups/Drops.h"
#include "data/lookups/Equipment.h"
#include "data/lookups/Heroes.h"
#include "data/lookups/Looks.h"
#include "data/lookups/MapObjects.h"
#include "data/lookups/Mine.h"
#include "data/lookups/Missions.h"
#include "data/lookups/Production.h"
#include "data/lookups/Quests.h"
#include "data/lookups/Reinforce.h"
#include "data/lookups/Skills.h"
#include "data/lookups/Stages.h"
#include "data/tables/TableFolder.h"
#include "engine/core/Random.h"
#include "records/Quest.h"

namespace {

// Asks for everything that the tables of the game can tell; none of it may be missing.
TEST(World, KnowsAllAnswers) {
  TableFolder::ReadAll();
  // Opened after the tables are read, so only what is logged from here on counts.
  engine::LogCapture log;
  engine::Random random;
  const DBGame_tb_player player;

  for (const auto* item : Table_Item_Base::_list) {
    StagesThatDrop(item->_key);
    EquipmentImages(item->_key);
    // Items that are no equipment give null and skip these checks.
    if (const auto* equipment = FindEquipment(item->_key)) {
      EXPECT_FALSE(MainStatTexts(item->_key).empty()) << item->_key;
      EXPECT_TRUE(ReinforceScroll(*item)) << item->_key;
      DestructionCompensation(item->_key, 5);
      // Pairs each reinforcement step with each piece of equipment, so a price missing for a
      // single pair fails.
      for (const auto* step : Table_ItemReinforceRatio::_list) EXPECT_TRUE(ReinforceGold(*step, *item)) << item->_key;
      const bool is_legend = item->_rarity == EEquipRarity::Legend;
      // Reads as "if it is a legend, it has a text"; for other rarities LegendText is not even
      // called.
      EXPECT_TRUE(!is_legend || !LegendText(equipment->_key, 0).empty()) << item->_key;
      // Leans on the order of EItemType: Necklace and whatever follows it count as jewellery, so a
      // new type that can be repaired has to stand before it.
      const bool is_jewellery = item->_item_type >= EItemType::Necklace;
      EXPECT_EQ(FindRepair(*item, 12).has_value(), !is_jewellery) << item->_key;
    }
  }
  for (const auto* skill : Table_Skill_Base::_list) FindSkill(skill->_key);
  for (const auto* skill : Table_Skill_Active::_list) FindSkillHit(*skill);
  EXPECT_GT(LearnableSkills(EClass::Knight).size(), 10u);
  EXPECT_GT(LearnableSkills(EClass::Wizard).size(), 10u);
  for (const auto* stage : Table_Stage_Stage::_list) {
    // Dungeon id and stage number must lead back to the very same row, so two stages that shared
    // them would fail.
    EXPECT_EQ(FindStage(stage->_dungeon_id, stage->_stage_no), stage);
    BootyOfStage(*stage);
  }
  for (const auto* monster : Table_Character_Monster::_list) StageOfMonster(monster->_key);
  for (const auto* boss : Table_Boss::_list) FindBoss(boss->_boss_type);
  for (const auto* region : Table_World::_list) RegionRooms(region->_key);
  for (int32_t chest = 120; chest <= 124; ++chest) EXPECT_FALSE(MineChestItems(chest).empty()) << chest;
  EXPECT_FALSE(RecipesOfLevel(1).empty());
  for (const auto* quest : Table_NpcQuest::_list) {
    ItemsOfQuest(*quest);
    PlaceOfQuest(*quest);
    RewardLines(*quest);
    if (quest->_quest_type == EQuestType::QuestionAnswer) DrawQuestion(quest->_key, random);
  }
  // A player without any records must already have a main quest to follow.
  EXPECT_NE(CurrentMainQuest(player), nullptr);
  for (const auto* mission : Table_Guide_Mission_Main::_list) {
    EXPECT_FALSE(GoalOf(*mission, player, GuideMissionView::List).text.empty()) << mission->_key;
  }
  for (int32_t counter = 0; counter < 14; ++counter) EXPECT_NE(NextAchievementStep(counter, 0), nullptr) << counter;
  for (const char* product : {"equipment_1", "equipment_4", "resources_1", "soul_7", "pass_1"}) {
    EXPECT_TRUE(FindProduct(product)) << product;
  }
  EXPECT_GT(CountUpgradeSteps(), 0);
  // Get must give more than 0, so a constant that may rightly be 0 cannot join this list.
  for (const GlobalConstant& constant : {Constants::MineLevel,
                                         Constants::RaidLevel,
                                         Constants::HardQuestLevel,
                                         Constants::PvpLevel,
                                         Constants::LeastCriticalOfMonsters,
                                         Constants::LeastCritical,
                                         Constants::PvpHpRate,
                                         Constants::PvpRivalHpRate,
                                         Constants::PvpDamage,
                                         Constants::PvpCoolTime,
                                         Constants::PvpCrowdControlReduction,
                                         Constants::PetFor6Hours,
                                         Constants::PetFor30Days,
                                         Constants::RaidStoreRefresh,
                                         Constants::PvpStoreRefresh,
                                         Constants::PvpChallengersRefresh,
                                         Constants::PvpMoreTries,
                                         Constants::HonorMedal,
                                         Constants::RaidStone,
                                         Constants::RaidDamagePerStone,
                                         Constants::PassLastDays}) {
    EXPECT_GT(constant.Get(), 0) << constant.key << " param " << constant.param;
  }
  // A single draw could miss an empty name by luck, so many are tried.
  for (int i = 0; i < 100; ++i) EXPECT_FALSE(RandomHeroName(random).empty());
  // Comparing whole lists makes a failure print the logged lines.
  EXPECT_EQ(log.Lines(), std::vector<std::string>());
}

}  // namespace
