/*
 * Checks which quests, dialogs, rumors, missions and achievements a hero gets from the tables and
 * from the player's own progress. The quest tests share a fixture that empties the quest and chat
 * tables and holds a player of level 10; they move that player on step by step and ask again after
 * each change, so the order of the lines within a test matters. The mission tests need no fixture
 * and build their records directly.
 */
#include "core/EditorDebug.h"
#include "data/lookups/Missions.h"
#include "data/lookups/NpcChat.h"
#include "data/lookups/Quests.h"
#include "engine/core/Random.h"
#include "records/Quest.h"
#include "tables/Character.h"
#include "tables/Text.h"
#include "tests/data/lookups/Keys.h"

namespace {

// Two different numbers are all the tests need to tell the characters apart, so they are cast to
// the enum type.
constexpr EMapObjectType kWitch = static_cast<EMapObjectType>(30), kSmith = static_cast<EMapObjectType>(31);

// Gives each test emptied tables and a fresh player and random source. Strings 1 to 9 read as
// their own key, so a displayed "4" shows at once which text was chosen. Has and Knows write the
// player's progress that the lookups read.
class QuestsTest : public testing::Test {
 protected:
  QuestsTest() {
    Table_NpcQuest::Clear();
    Table_NpcQuest_QuestItem::Clear();
    Table_NpcChat_Quest::Clear();
    Table_NpcChat_Dialog::Clear();
    Table_NpcChat_Conversation::Clear();
    Table_String::Clear();
    for (int32_t key = 1; key <= 9; ++key) Table_String::Add({._key = key, ._english = std::to_string(key)});
    player.stat->level = 10;
  }

  // The order matters: Has compares with >=, so a paid quest also counts as complete.
  enum Progress { Begun, Complete, Paid };
  // Tests call this again with the same quest to move it to a later state.
  void Has(int32_t quest_id, Progress progress) {
    auto quest = std::make_shared<DBGame_tb_player_npcquest>();
    quest->quest_id = quest_id;
    quest->is_begin = true;
    quest->is_complete = progress >= Complete;
    quest->is_taken_reward = progress == Paid;
    player.npcquests.Set(quest_id, quest);
  }
  void Knows(EMapObjectType npc, int32_t dialogs, int32_t conversations) {
    auto known = std::make_shared<DBGame_tb_player_relationship_with_objects>();
    known->object_id = static_cast<int32_t>(npc);
    known->open_dialog_count = dialogs;
    known->conversation_count = conversations;
    // The whole list is replaced, so the player knows just one character at a time.
    player.relationship_with_objects = {known};
  }

  DBGame_tb_player player;
  engine::Random random;
};

TEST_F(QuestsTest, OffersOpenOneAfterAnother) {
  const auto offer = [](int32_t key, int32_t quest, EMapObjectType npc) {
    return QuestOffer{._key = key, ._mapobject_id = npc, ._start_quest_id = quest};
  };
  QuestOffer later = offer(30, 103, kWitch), friendly = offer(40, 104, kWitch), hard = offer(5, 105, kWitch);
  // Zeros are unused slots; the one real condition stands in the middle on purpose, so a lookup
  // that stops at the first zero would miss it.
  later._need_quest_complete = {0, 101, 0};
  friendly._conversation_count = 3;
  hard._need_level = 11;
  for (const QuestOffer& each : {offer(20, 101, kWitch), offer(10, 102, kSmith), later, friendly, hard}) {
    Table_NpcChat_Quest::Add(each);
  }
  for (int32_t quest = 101; quest <= 105; ++quest) Table_NpcQuest::Add({._key = quest, ._quest_npc = kWitch});

  using Offers = std::vector<int32_t>;
  // None asks for the offers of all characters. The result is ordered by key, although 20 was
  // added before 10. The other three offers wait for a quest, for talks or for a level.
  EXPECT_EQ(Keys(QuestOffers(player, EMapObjectType::None)), (Offers{10, 20}));
  EXPECT_EQ(Keys(QuestOffers(player, kWitch)), Offers{20});
  EXPECT_TRUE(HasNewQuest(player, kWitch));
  Has(101, Complete);
  // Quest 101 is already under way and no longer offered, yet it does not open 103 until its
  // reward is taken. Hence the list is empty between the two states.
  EXPECT_EQ(Keys(QuestOffers(player, kWitch)), Offers()) << "the reward is not taken";
  Has(101, Paid);
  EXPECT_EQ(Keys(QuestOffers(player, kWitch)), Offers{30});
  Knows(kWitch, 0, 3);
  EXPECT_EQ(Keys(QuestOffers(player, kWitch)), (Offers{30, 40}));
  player.stat->level = 11;
  EXPECT_EQ(Keys(QuestOffers(player, kWitch)), (Offers{5, 30, 40}));
  EXPECT_TRUE(HasNewQuest(player, kWitch));
  Has(103, Begun);
  // The offers 5 and 40 have their conditions met, but the running quest 103 holds back the mark
  // for a new quest.
  EXPECT_FALSE(HasNewQuest(player, kWitch)) << "one request at a time";
  EXPECT_EQ(OfferOfQuest(103)->_key, 30);
}

// Quest 102 alone has _is_multiple_quest 0. The lasting quests 103 and 104 run beside others
// without blocking 101, but once 102 has begun, 101 is held back and only the main tale is still
// announced.
TEST_F(QuestsTest, TheMainTaleIsAnnouncedWhateverElseRuns) {
  constexpr int32_t kFirstOfTale = 4010;
  for (const int32_t quest : {101, kFirstOfTale})
    Table_NpcChat_Quest::Add({._key = quest, ._mapobject_id = kWitch, ._start_quest_id = quest});
  for (const int32_t quest : {101, 102, 103, 104, kFirstOfTale})
    Table_NpcQuest::Add({._key = quest, ._quest_npc = kSmith, ._is_multiple_quest = quest == 102 ? 0 : 1});
  // The lookup may find nothing, so its result is tested before it is read; 0 stands for no offer.
  const auto announced = [&] { return OfferToAnnounce(player) ? OfferToAnnounce(player)->_key : 0; };
  for (const int32_t lasting : {103, 104}) Has(lasting, Begun);
  EXPECT_EQ(announced(), 101);
  Has(102, Begun);
  EXPECT_EQ(announced(), kFirstOfTale);
  EXPECT_TRUE(HasNewQuest(player, kWitch));
  Has(kFirstOfTale, Begun);
  EXPECT_EQ(announced(), 0);
}

TEST_F(QuestsTest, ItemsBelongToTheirQuest) {
  for (int32_t key = 1; key <= 3; ++key) Table_NpcQuest_QuestItem::Add({._key = key, ._item_id = 100 + key});
  Table_NpcQuest::Add({._key = 1, ._quest_type = EQuestType::Item_Collect, ._params = {1, 0, 3}});
  Table_NpcQuest::Add({._key = 2, ._quest_type = EQuestType::TakeItem_FromNpc, ._params = {2, 3, 0}});
  Table_NpcQuest::Add({._key = 3, ._quest_type = EQuestType::Stage_Clear, ._params = {1000, 5, 0}});
  // A collecting quest uses every parameter as the key of a quest item and skips zeros. The quest
  // that takes an item from a character uses only the first, so its 3 is not an item even though
  // such a row exists. For the stage quest the parameters are a dungeon and a stage.
  EXPECT_EQ(Keys(ItemsOfQuest(*Table_NpcQuest::GetItem(1))), (std::vector{1, 3}));
  EXPECT_EQ(Keys(ItemsOfQuest(*Table_NpcQuest::GetItem(2))), std::vector{2});
  EXPECT_TRUE(ItemsOfQuest(*Table_NpcQuest::GetItem(3)).empty());
  EXPECT_EQ(PlaceOfQuest(*Table_NpcQuest::GetItem(3)).stage_no, 5);

  // Item 103 belongs to row 3 and so to quest 1. It is needed from the moment that quest has begun
  // until its reward is taken. Item 102 belongs to quest 2, which the player does not have.
  EXPECT_FALSE(IsNeededByQuest(player, 103));
  Has(1, Begun);
  EXPECT_TRUE(IsNeededByQuest(player, 103));
  EXPECT_FALSE(IsNeededByQuest(player, 102));
  Has(1, Paid);
  EXPECT_FALSE(IsNeededByQuest(player, 103));
}

TEST_F(QuestsTest, TheMainChainGoesOnFromWhatIsPaid) {
  // The last quest points back to the first, so the walk along the chain has to notice that it has
  // come round; otherwise it would not end once all are paid.
  for (const auto& [key, next] : {std::pair{4010, 4020}, {4020, 4030}, {4030, 4010}}) {
    Table_NpcQuest::Add({._key = key, ._next_mainquest = next});
  }
  EXPECT_EQ(CurrentMainQuest(player)->_key, 4010);
  Has(4010, Paid);
  Has(4020, Complete);
  // Completing a quest is not enough to move on: 4020 stays current until its reward is taken.
  EXPECT_EQ(CurrentMainQuest(player)->_key, 4020);
  Has(4020, Paid);
  Has(4030, Paid);
  EXPECT_EQ(CurrentMainQuest(player), nullptr);
}

TEST_F(QuestsTest, ProbesStandOnlyForWhoeverLooks) {
  Table_NpcQuest_Probe::Clear();
  Table_NpcQuest_Probe::Add({._key = 1, ._dungeon_id = 6000, ._stage_no = 1, ._probe_success_ratio = 99});
  Table_NpcQuest_Probe::Add({._key = 2, ._dungeon_id = 6000, ._stage_no = 1, ._probe_success_ratio = 99});
  Table_NpcQuest_Probe::Add({._key = 3, ._dungeon_id = 6000, ._stage_no = 2, ._probe_success_ratio = 99});
  for (const int32_t quest : {1, 3}) Has(quest, Begun);
  // A probe's key is the quest it serves. Probe 2 is on the right stage, but its quest has not
  // begun; probe 3 has its quest but stands on another stage.
  EXPECT_EQ(Keys(DrawProbes(player, {6000, 1}, random)), std::vector{1});
}

TEST_F(QuestsTest, NpcsTalkByHowWellTheyKnowTheHero) {
  const auto line = [&] { return DialogLine(player, kWitch, DialogMoment::Open, random); };
  EXPECT_EQ(line(), "...");
  EXPECT_EQ(ConversationLine(player, kWitch, random), "(...)...");
  Table_NpcChat_Dialog::Add({._key = 1, ._mapobject_id = kWitch, ._dialog_open = 1, ._dialog_close = 2});
  Table_NpcChat_Dialog::Add({._key = 2, ._mapobject_id = kWitch, ._open_dialog_count = 5, ._dialog_open = 3});
  Table_NpcChat_Dialog::Add({._key = 3, ._mapobject_id = kWitch, ._interaction_count = -1, ._dialog_open = 4});
  Table_NpcChat_Dialog::Add({._key = 4, ._mapobject_id = kSmith, ._dialog_open = 9});
  Table_NpcChat_Conversation::Add({._key = 1, ._mapobject_id = kWitch, ._conversation = {7, 7, 7, 7, 7}});
  // The player has no record of the witch yet, so the row without a count answers. The smith's row
  // is passed over.
  EXPECT_EQ(line(), "1");
  EXPECT_EQ(DialogLine(player, kWitch, DialogMoment::Close, random), "2");
  Knows(kWitch, 4, 0);
  // Four dialogs are too few for the row that asks for 5, and the row with _interaction_count -1
  // steps in. Its text gets "..." appended.
  EXPECT_EQ(line(), "4...");
  // All five lines are the same text, so the random choice cannot change the result.
  EXPECT_EQ(ConversationLine(player, kWitch, random), "7");
  Knows(kWitch, 5, 0);
  EXPECT_EQ(line(), "3");
}

TEST_F(QuestsTest, RumorsNameSomebodyFamous) {
  Table_NpcChat_Rumor::Clear();
  int32_t key = 0;
  for (const char* kind :
       {"none", "cash", "fame", "gold", "level", "str", "dex", "int", "con", "wis", "luk", "produce_level"}) {
    // Initializers in braces are evaluated from left to right, so _message sees the key that was
    // just raised. Key and text number are therefore equal, and "gold", the fourth kind, tells
    // text 4.
    Table_NpcChat_Rumor::Add({._key = ++key, ._rumor_type = kind, ._message = key});
  }
  DBGame_tb_stats_famous famous;
  famous._gold = {std::make_shared<DBGame_tb_stats_famous_item>()};
  famous._gold[0]->player_name = "Midas";
  std::map<int32_t, std::string> told;
  // Only the gold list has a famous player, so the rumors about other ranks must not be told. Many
  // draws are needed to see both possible rumors and to give a wrong one the chance to appear.
  for (int i = 0; i < 500; ++i) {
    if (const auto rumor = DrawRumor(famous, random)) told[rumor->text] = rumor->player_name;
  }
  EXPECT_EQ(told, (std::map<int32_t, std::string>{{1, ""}, {4, "Midas"}}));
}

TEST(Missions, DailyQuestsCountInTheirSlots) {
  DBGame_tb_player_quest progress;
  progress.quest[4] = 3;
  progress.quest[19] = 9;
  progress.reward[19] = 1;
  // A quest counts in the slot one below its key: key 5 reads quest[4], which is 3. That is short
  // of 4 but reaches 3. Key 20 reads slot 19, whose reward is marked as taken.
  EXPECT_EQ(StateOf({._key = 5, ._check_count = 4}, progress), CounterQuestState::Running);
  EXPECT_EQ(StateOf({._key = 5, ._check_count = 3}, progress), CounterQuestState::Complete);
  EXPECT_EQ(StateOf({._key = 20, ._check_count = 3}, progress), CounterQuestState::Taken);
  EXPECT_TRUE(CanTakeReward({._key = 5, ._check_count = 3}, progress));
  // A target of 0 is met from the start but must not pay out. Key 21 would need slot 20, beyond
  // the last one used here, and is refused too.
  EXPECT_FALSE(CanTakeReward({._key = 1, ._check_count = 0}, progress));
  EXPECT_FALSE(CanTakeReward({._key = 21, ._check_count = 1}, progress));
}

TEST(Missions, GuideMissionsMeasureTheHero) {
  Table_String::Clear();
  Table_String::Add({._key = 3318, ._english = "{0} of {1}"});
  Table_String::Add({._key = 256031, ._english = "at {0} of {1}"});
  DBGame_tb_player player;
  player.stat->level = 15;
  player.guide_mission->mission_reinforce = 2;
  for (const auto& [dungeon, stage, clears] : {std::tuple{1000, 1, 1}, {3000, 2, 2}, {10000, 4, 3}, {10000, 5, 4}}) {
    auto record = std::make_shared<DBGame_tb_player_guide_mission_stage_clear>();
    record->dungeon_id = dungeon;
    record->stage_no = stage;
    record->clear_count = clears;
    player.guide_mission_stage_clear.push_back(record);
  }
  struct Case {
    int32_t type, param1, param2;
    const char* list;
    float card_progress;
  };
  // List and card can measure the same mission differently: for type 200 with 3000 the list says 3
  // of 4 and the card shows 2 of 4. In type 200, 3002 names stage 2 of dungeon 3000. A target of
  // 0, as in type 700, counts as reached instead of dividing by zero. Type 701 shows level 15 of
  // 30 but no card progress, while 801 shows half. An unknown type gives no text and no progress.
  for (const Case& test : {Case{100, 20, 0, "15 of 20", 0.75f},
                           {200, 3002, 4, "2 of 4", 0.5f},
                           {200, 3000, 4, "3 of 4", 0.5f},
                           {300, 3000, 4, "2 of 4", 0.5f},
                           {400, 10200, 6, "3 of 6", 0.5f},
                           {500, 4, 0, "2 of 4", 0.5f},
                           {700, 15001, 0, "0 of 0", 1},
                           {701, 30, 30, "at 15 of 30", 0},
                           {801, 30, 0, "at 15 of 30", 0.5f},
                           {9, 9, 9, "", 0}}) {
    const GuideMission mission{._type = test.type, ._param1 = test.param1, ._param2 = test.param2};
    EXPECT_EQ(GoalOf(mission, player, GuideMissionView::List).progress_text, test.list) << test.type;
    EXPECT_EQ(GoalOf(mission, player, GuideMissionView::Card).progress, test.card_progress) << test.type;
  }
}

TEST(Missions, AHeroWithoutGuideMissionsBeginsWithTheFirst) {
  Table_Guide_Mission_Main::Clear();
  Table_Guide_Mission_Main::Add({._key = 1, ._type = 500, ._param1 = 4});
  const engine::ValueMap reply{{"id", 1}};
  // The reply holds nothing but an id, so the player has no guide mission record. The lookup must
  // fall back to the first mission, and the goal must count 0 without that record.
  const DBGame_tb_player player(&reply);
  ASSERT_TRUE(CurrentGuideMission(player));
  EXPECT_EQ(GoalOf(*CurrentGuideMission(player), player, GuideMissionView::Card).progress, 0);
}

TEST(Missions, AchievementsEndAfterTheirLastStep) {
  Table_Character_LevelExp::Clear();
  Table_PlayerAchievementReward_Level::Clear();
  Table_PlayerAchievementReward_GoldGet::Clear();
  for (int32_t level = 1; level <= 3; ++level) {
    Table_Character_LevelExp::Add({._key = level});
    Table_PlayerAchievementReward_Level::Add({._key = level, ._target_value = level});
    Table_PlayerAchievementReward_GoldGet::Add({._key = level, ._target_value = 1000});
  }
  // The second argument is the step already reached: 0 leads to the first row, and 3 of 3 leaves
  // nothing. An unknown kind such as 14 gives null as well.
  EXPECT_EQ(NextAchievementStep(1, 0)->_key, 1);
  EXPECT_EQ(NextAchievementStep(1, 3), nullptr);
  EXPECT_EQ(NextAchievementStep(14, 0), nullptr);
  // Three billion is more than 32 bits hold, so the value has to travel in a wider type.
  EXPECT_TRUE(CanClaim(*NextAchievementStep(1, 1), 3'000'000'000, 1));
  // Kind 0 counts differently: at 3 it still returns the last row instead of null. CanClaim then
  // has to refuse it, or the final reward could be taken again.
  EXPECT_EQ(NextAchievementStep(0, 3)->_key, 3);
  EXPECT_FALSE(CanClaim(*NextAchievementStep(0, 3), 3, 3));
}

TEST(Missions, ADayOfAttendanceIsClaimedOnce) {
  // The arguments are the day asked about, the day reached and the last day claimed. Up to the
  // claimed day all is done, from there to the reached day it can be claimed, and anything beyond
  // comes later.
  EXPECT_EQ(StateOfDay(2, 3, 2), AttendanceState::Done);
  EXPECT_EQ(StateOfDay(3, 3, 2), AttendanceState::Claimable);
  EXPECT_EQ(StateOfDay(3, 3, 3), AttendanceState::Done);
  EXPECT_EQ(StateOfDay(4, 3, 2), AttendanceState::Later);
}

}  // namespace
