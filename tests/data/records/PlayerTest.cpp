/*
 * Changes a player's records locally and checks what they then tell about levels, stages, quests,
 * guild rights, items and the tutorial. A player is built blank or from a reply, is changed
 * through its methods or directly in its fields, and is then asked again. Levels, stages and
 * quests are judged against global tables, so those tests add the few rows they need and clear
 * them at the end; rows left behind would be seen by later tests in the same process.
 */
#include "data/records/LocalHero.h"
#include "data/tables/TableManager.h"
#include "engine/core/Engine.h"
#include "records/Guild.h"
#include "records/Item.h"
#include "records/Player.h"
#include "records/Quest.h"
#include "records/Stage.h"
#include "tables/Character.h"
#include "tables/Stage.h"

namespace {

using engine::ValueList;
using engine::ValueMap;

TEST(Player, ExperienceCarriesOverLevels) {
  // The experience that each level needs. There is no row for level 12, so 11 is the highest level
  // within reach.
  for (const auto& [level, need] : {std::pair{9, 120}, {10, 100}, {11, 50}}) {
    Table_Character_LevelExp::Add({level, need});
  }
  struct Case {
    const char* what;
    int64_t before, add;
    int32_t level;
    int64_t exp, exp_max;
  };
  // From level 9, 230 pays 120 and 100 and leaves 10 on level 11. Of 5,000,000,000 the same 220
  // are paid, and the rest, too large for 32 bits, stays on level 11. Adding nothing still fills
  // exp_max with the 120 of level 9.
  for (const Case& c : {
           Case{"the surplus goes on", 50, 100, 10, 30, 100},
           Case{"an exact hit", 50, 70, 10, 0, 100},
           Case{"over two levels", 0, 230, 11, 10, 50},
           Case{"the last level keeps it all", 0, 5'000'000'000, 11, 4'999'999'780, 50},
           Case{"nothing", 50, 0, 9, 50, 120},
       }) {
    DBGame_tb_player player;
    player.stat->level = 9;
    player.stat->exp = c.before;
    player.AddExp(c.add);
    EXPECT_EQ(player.stat->level, c.level) << c.what;
    EXPECT_EQ(player.stat->exp, c.exp) << c.what;
    EXPECT_EQ(player.stat->exp_max, c.exp_max) << c.what;
    // A stat point comes with each level gained, but the skill point only with level 10: going on
    // to 11 adds no second one.
    EXPECT_EQ(player.stat->remain_stat, c.level - 9) << c.what;
    EXPECT_EQ(player.stat->remain_skill_point, c.level >= 10 ? 1 : 0) << c.what;
  }
  // Level 400 has no row, and the experience is simply added.
  DBGame_tb_player stranger;
  stranger.stat->level = 400;
  stranger.AddExp(10);
  EXPECT_EQ(stranger.stat->exp, 10);
  Table_Character_LevelExp::Clear();
}

TEST(Player, TellsTheHeroOnTheScene) {
  // The player is never handed the engine, yet its update reaches the LocalHero kept there, so the
  // engine must exist first.
  engine::Engine engine;
  DBGame_tb_player player;
  player.player_class = 3;
  player.stat->strength = 7;
  player.stat->remain_skill_point = 4;
  player.UpdatePlayerStat();  // nobody there

  std::shared_ptr<DBStat> seen;
  int32_t points = 0;
  engine.Get<LocalHero>().refresh = [&](std::shared_ptr<DBStat> stat, int32_t remain_perk_points) {
    seen = std::move(stat);
    points = remain_perk_points;
  };
  player.UpdatePlayerStat();
  ASSERT_TRUE(seen);
  EXPECT_EQ(seen->_str, 7);
  EXPECT_EQ(seen->_class, 3);
  EXPECT_EQ(points, 4);
}

TEST(Player, CountsClearsOfStages) {
  Table_Stage_Stage::Values row;
  row._key = 1002;
  row._dungeon_id = 1000;
  row._stage_no = 2;
  // Two clears complete this stage, so the first one gives a ratio of 1 / 2 = 0.5.
  row._stage_clear_round = 2;
  Table_Stage_Stage::Add(row);

  DBGame_tb_player player;
  player.id = 7;
  player.SetClearStage(1000, 2, 30);
  EXPECT_FALSE(player.IsStageCleared(1000, 2));
  EXPECT_EQ(player.GetStageClearedRatio(1000, 2), 0.5f);
  // The second clear goes into the same record, where its 20 seconds replace the 30.
  player.SetClearStage(1000, 2, 20);
  EXPECT_TRUE(player.IsStageCleared(1000, 2));
  ASSERT_EQ(player.stage_clears.size(), 1u);
  EXPECT_EQ(player.stage_clears[0]->remain_seconds, 20);
  EXPECT_EQ(player.stage_clears[0]->player_id, 7);

  player.SetClearStage(1000, 3, 10);
  EXPECT_EQ(player.GetStageClearCount(1000, 3), 0) << "there is no such stage";
  // No stage is being played yet. Once current_stage is set, the answer is the very record in
  // stage_clears, not a copy.
  EXPECT_EQ(player.GetCurrentStageClearedStageData(), nullptr);
  const ValueMap run{{"dungeon_id", 1000}, {"stage_no", 2}};
  player.current_stage = std::make_shared<DBGame_tb_player_stage>(&run);
  EXPECT_EQ(player.GetCurrentStageClearedStageData(), player.stage_clears[0]);
  Table_Stage_Stage::Clear();
}

TEST(Player, FindsQuestsByNpcAndState) {
  const auto smith = EMapObjectType{10}, witch = EMapObjectType{20};
  const auto add_row = [](int32_t key, EQuestType type, EMapObjectType gives, EMapObjectType ends) {
    Table_NpcQuest::Values row;
    row._key = key;
    row._quest_type = type;
    row._quest_npc = gives;
    row._complete_npc = row._reward_npc = ends;
    Table_NpcQuest::Add(row);
  };
  add_row(2, EQuestType::Monster_Kill, smith, witch);
  add_row(1, EQuestType::NamedMonster_Kill, witch, witch);
  add_row(3, EQuestType::Pray, smith, smith);

  // Quest 3 is complete, 2 and 1 are running, and 99 has no row and must drop out of the answers.
  const ValueMap reply{{"npcquests", ValueList{
                                         ValueMap{{"quest_id", 3}, {"is_complete", 1}},
                                         ValueMap{{"quest_id", 2}, {"is_begin", 1}},
                                         ValueMap{{"quest_id", 99}, {"is_begin", 1}},  // without a row
                                         ValueMap{{"quest_id", 1}, {"is_begin", 1}},
                                     }}};
  DBGame_tb_player player(&reply);
  const auto keys = [](const auto& rows) {
    std::vector<int32_t> keys;
    for (const auto* row : rows) keys.push_back(row->_key);
    return keys;
  };
  using Keys = std::vector<int32_t>;
  EXPECT_EQ(keys(player.GetBeganNpcQuestAll()), (Keys{2, 1})) << "in the order of the reply";
  EXPECT_EQ(keys(player.GetBeganNpcQuest(smith)), Keys{2});
  // Goes by the NPC that completes, not by the giver: quest 2 comes from the smith but is listed
  // for the witch.
  EXPECT_EQ(keys(player.GetCompletedNpcQuest(witch)), (Keys{2, 1}));
  // Nothing is complete at the witch yet, so she has nothing to pay until SetQuestComplete(2).
  EXPECT_EQ(keys(player.GetRewardNpcQuest(witch)), Keys{});
  EXPECT_EQ(keys(player.GetBeganAndCompleteNpcQuest(smith)), (Keys{3, 2}));

  player.SetQuestComplete(2);
  EXPECT_EQ(keys(player.GetRewardNpcQuest(witch)), Keys{2});
  // Once paid, the quest no longer counts as begun, but it stays related to the smith who gave it.
  player.SetQuestTakenReward(2);
  EXPECT_EQ(keys(player.GetBeganNpcQuestAll()), Keys{1});
  EXPECT_EQ(keys(player.GetRelatedNpcQuest(smith)), (Keys{3, 2}));

  // The type of the quest picks the list: both kills for quest 2 go into one record, and quest 1
  // goes to the named monsters. Quest 3 is no hunt, and 99 and 100 have no row, so they leave no
  // trace.
  for (const int32_t quest_id : {1, 2, 2, 3, 99, 100}) player.NpcQuest_KillMonster(quest_id);
  ASSERT_EQ(player.npcquest_monsters.size(), 1u);
  EXPECT_EQ(player.npcquest_monsters[0]->kill_count, 2);
  ASSERT_EQ(player.npcquest_named_monsters.size(), 1u);
  EXPECT_EQ(player.npcquest_named_monsters[0]->quest_id, 1);
  Table_NpcQuest::Clear();
}

TEST(Player, GuildRightsFollowGrades) {
  DBGame_tb_player player;
  player.id = 5;
  EXPECT_FALSE(player.HasMyGuild());
  EXPECT_FALSE(player.IsGuildAuth_ManageMember());

  player.guild_info->guild->id = 70;
  player.guild_info->guild->guild_master_id = 1;
  player.guild_info->config->grade_manage_member = 3;
  auto me = std::make_shared<DBGame_tb_guild_member>();
  me->player_id = 5;
  // The same object sits in member_me and in members, so each change of grade below reaches both.
  player.guild_info->member_me = me;
  player.guild_info->members = {me};
  // A lower grade has more rights: with the limit at 3, grade 3 may manage and 4 may not. Grade 0
  // means no member, so it must not pass merely by being below 3.
  for (const auto& [grade, may] : {std::pair{0, false}, {3, true}, {4, false}}) {
    me->grade = grade;
    EXPECT_EQ(player.IsGuildAuth_ManageMember(), may) << grade;
    EXPECT_EQ(player.IsMyGuild(70), grade > 0) << grade;
  }
  // This right follows the guild master: the player, id 5, gains it when guild_master_id becomes
  // 5, while the grade stays at 4.
  EXPECT_FALSE(player.IsGuildAuth_ManageCash());
  player.guild_info->guild->guild_master_id = 5;
  EXPECT_TRUE(player.IsGuildAuth_ManageCash());

  DBGame_tb_guild other;
  other.id = 71;
  player.SetRequestJoinAGuild(other);
  EXPECT_TRUE(player.IsWaitingApplyJoinGuild(71));
  // Holding a grade ends the waiting, although the request was never taken back.
  player.guild_member->grade = 4;
  EXPECT_FALSE(player.IsWaitingApplyJoinGuild(71));
}

TEST(Player, TakesOverItems) {
  const ValueMap reply{{"bookcase", ValueList{ValueMap{{"id", 1}, {"inven_id", 8}}}},
                       {"equipment", ValueList{ValueMap{{"id", 4}, {"item_id", 11000}}}}};
  DBGame_tb_player player(&reply);
  const ValueMap sent{{"id", 1}, {"inven_id", 9}, {"item_id", 20}, {"item_count", 5}, {"vested", 2}, {"locked", 1}};
  const auto item = std::make_shared<DBGame_tb_player_inventory>(&sent);
  // Finds the entry by id and takes over the contents, including the lock.
  player.UpdateBookcase(*item);
  EXPECT_EQ(player.bookcase[0]->item_count, 5);
  EXPECT_EQ(player.bookcase[0]->inven_id, 8) << "the slot stays where it is";
  // An item that the case does not hold is not added.
  player.UpdateDecocase(*item);
  EXPECT_TRUE(player.decocase.empty());
  // The inventory keeps the given record itself, so item and the entry are one object from here
  // on.
  player.UpdateInventory(item);
  EXPECT_EQ(player.inventory.Find(1), item);

  DBGame_tb_player_quickslot slot;
  slot.item_id = 4;
  // The flag says which store the slot points to; asking for the other kind gives null.
  slot.in_equipments = true;
  EXPECT_EQ(player.GetQuickSlotItem<DBGame_tb_player_equipment>(slot)->item_id, 11000);
  EXPECT_EQ(player.GetQuickSlotItem<DBGame_tb_player_inventory>(slot), nullptr);

  auto& bag = *player.bookcase[0];
  auto& worn = *player.equipment.Find(4);
  EXPECT_FALSE(DBGame_tb_player_inventory::Swap(&bag, &worn)) << "the slot is locked";
  bag.locked = false;
  EXPECT_TRUE(DBGame_tb_player_inventory::Swap(&bag, &worn));
  EXPECT_EQ(bag.item_id, 11000);
  EXPECT_EQ(worn.item_count, 5);
  // Takes all or nothing: 6 out of 5 changes nothing, while 5 empties the slot to item_id 0. The
  // lock belongs to the slot and outlasts the item.
  item->Consume(6);
  EXPECT_EQ(item->item_count, 5);
  item->Consume(5);
  EXPECT_EQ(item->item_id, 0);
  EXPECT_TRUE(item->locked);
}

TEST(Player, TutorialMissionsMayBeMissing) {
  // The steps come as a plain list in the order of the missions, and this one has just two
  // entries.
  const ValueMap reply{{"tutorial", ValueList{3, 0}}};
  DBGame_tb_player player(&reply);
  player.SetTutorialCompleted(ETutorialMission{1});
  EXPECT_TRUE(player.IsTutorialCompleted(ETutorialMission{1}));
  EXPECT_EQ(player.GetTutorialStep(ETutorialMission{0}), 3);
  player.SetTutorialCompleted(ETutorialMission::FreeCash);
  EXPECT_EQ(player.GetTutorialStep(ETutorialMission::FreeCash), -1);
  player.ResetTutorial();
  // The reset also brings the list to 46 entries, though the reply held only two.
  EXPECT_EQ(player.tutorial, std::vector<int32_t>(46, 0));
}

}  // namespace
