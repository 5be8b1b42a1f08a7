/*
 * Runs the quest checks that a talk with an npc sets off, with a server beside the client, and
 * looks at how the two come to agree. The client and the server each keep their own quest records,
 * so a test can change one side alone to provoke a refusal. Begin puts a quest into a known state,
 * Complete and Reward wait for the check and reduce it to a quest key, and Settle gives the
 * server's late answers time to arrive.
 */
#include "game/commands/adventures/QuestCommands.h"
#include "game/quests/NpcQuestChecker.h"
#include "records/Quest.h"
#include "server/rules/Bags.h"
#include "tests/game/OnServer.h"

namespace {

using namespace NpcQuestChecker;
using enum EMapObjectType;

constexpr int32_t kSeeds = 3060, kTalk = 4010, kSearch = 4030, kRope = 4060, kFetchUrn = 4080, kDeliverLetter = 4090;
constexpr int32_t kUrn = 1432, kLetter = 1433;

// What the journeys do not come to: the order of the checks, and refusals.
struct QuestRules : OnServer {
  // Both sides must forget, or the record that is left would still count as a quest begun.
  void Forget(int32_t quest) {
    OnTheServer([&](server::World&, server::HeroRecord& hero) { hero.npcquests.Remove(quest); });
    hero().npcquests.Remove(quest);
  }
  void Begin(int32_t quest) {
    // Forgetting first lets a test begin a quest that the hero already has. Hear waits for the
    // server's answer, so the quest is there when this returns.
    Forget(quest);
    ASSERT_TRUE(Hear<bool>([&](auto done) { WebClientController::NpcQuest_Begin(quest, done); }));
  }
  // Both give the key of the quest that the check came to, or 0.
  int32_t Complete(EMapObjectType npc, int32_t selected = 0) {
    return KeyOf(CheckComplete_Converstation(npc, Table_NpcQuest::GetItem(selected)));
  }
  int32_t Reward(EMapObjectType npc) { return KeyOf(CheckReward_Converstation(npc)); }
  // Runs until the check is done. A check without a result and one that found no quest both give
  // 0.
  int32_t KeyOf(const engine::Job<const Quest*>& check) {
    Until([&] { return check.Done(); });
    const Quest* quest = check.Result().value_or(nullptr);
    return quest ? quest->_key : 0;
  }
  static DBGame_tb_player_npcquest& Record(int32_t quest) { return *hero().GetNpcQuest(quest); }
  static std::vector<int32_t> Offers(EMapObjectType npc) {
    std::vector<int32_t> quests;
    for (const auto* offer : GetNewTalk_in_NpcChatQuest(npc)) quests.push_back(offer->_start_quest_id);
    return quests;
  }
};

TEST_F(QuestRules, AfterARefusalTheNextQuestIsTriedUnlessOneWasChosen) {
  Begin(kDeliverLetter);
  Begin(kRope);
  Give(1806 /* rope */, 6);
  Arrange([](server::World&, server::HeroRecord& hero) { server::TakeFromBags(hero, kLetter, 1); });
  EXPECT_FALSE(HasQuestItem(*Table_NpcQuest::GetItem(kDeliverLetter)));
  EXPECT_TRUE(HasQuestItem(*Table_NpcQuest::GetItem(kRope)));

  // The smith would take the letter as well as the rope. Without the letter that quest is refused:
  // when it was chosen the check ends there, otherwise it goes on to the rope. The last call finds
  // nothing left to complete.
  EXPECT_EQ(Complete(Witchcraft), 0);
  EXPECT_EQ(Complete(BlackSmith, kDeliverLetter), 0);
  EXPECT_EQ(Complete(BlackSmith), kRope);
  EXPECT_EQ(Complete(BlackSmith), 0);
}

TEST_F(QuestRules, ARefusedRewardGoesOnWithACompletion) {
  Begin(kDeliverLetter);
  // Only the client's copy is changed, so it asks for a reward that the server refuses, and the
  // check moves on to the letter.
  Record(kRope).is_taken_reward = false;  // the server knows better
  EXPECT_EQ(Reward(BlackSmith), kDeliverLetter);
  EXPECT_TRUE(Record(kDeliverLetter).is_complete);
  EXPECT_FALSE(Record(kDeliverLetter).is_taken_reward);
  EXPECT_FALSE(Record(kRope).is_taken_reward);
}

TEST_F(QuestRules, ATalkIsCompleteAtOnceAndOpenAgainWhenRefused) {
  Begin(kTalk);
  OnTheServer([](server::World&, server::HeroRecord& hero) { hero.npcquests.Remove(kTalk); });
  // The result is not awaited: the record has to be complete before the server, which no longer
  // knows the quest, can refuse.
  CheckComplete_Converstation(Witchcraft);
  EXPECT_TRUE(Record(kTalk).is_complete);
  Settle();
  EXPECT_FALSE(Record(kTalk).is_complete);
}

TEST_F(QuestRules, WhatIsFetchedGoesWithTheRewardAndExperienceFollowsTwoSecondsLater) {
  Begin(kFetchUrn);
  EXPECT_EQ(Reward(Bard), 0);
  EXPECT_EQ(Complete(Alchemist), kFetchUrn);
  EXPECT_EQ(bags().GetItemCountInInventory(kUrn), 1);

  const int64_t experience = hero().stat->exp;
  EXPECT_EQ(Reward(Alchemist), 0);
  EXPECT_EQ(Reward(Bard), kFetchUrn);
  EXPECT_EQ(bags().GetItemCountInInventory(kUrn), 0);
  const auto pass = [&](int32_t tenths) {
    while (tenths-- > 0) engine.Advance(0.1);
  };
  // After 1.5 seconds the experience is not there yet, after 2.5 in all it is.
  pass(15);
  EXPECT_EQ(hero().stat->exp, experience);
  pass(10);
  EXPECT_EQ(hero().stat->exp, experience + Table_NpcQuest::GetItem(kFetchUrn)->_reward_exp);
}

// One brings its things when it begins, one when somebody hands them over; the smith's brings two for each class.
TEST_F(QuestRules, WhatAQuestGivesNeedsItsRoomExactly) {
  constexpr int32_t kFiller = 11020, kSmiths = 3080;
  const auto leave_room = [&](int32_t places) {
    // Empties the places that hold filler, then fills the empty ones beyond the first few. With
    // places at 1, the first empty row stays free and counts it down to 0, and the following ones
    // are filled. The lambda is mutable because it counts down its own copy.
    Arrange([=](server::World&, server::HeroRecord& hero) mutable {
      for (const auto& [id, row] : hero.inventory) {
        if (row->item_id == kFiller) row->Discard();
        if (row->item_id == 0 && places-- <= 0) server::PutInto(*row, server::MakePlainItem(kFiller));
      }
    });
  };
  const auto begins = [&](int32_t quest) {
    Forget(quest);
    return Hear<bool>([&](auto done) { WebClientController::NpcQuest_Begin(quest, done); });
  };
  Begin(kFetchUrn);
  leave_room(0);
  EXPECT_FALSE(begins(kDeliverLetter));
  EXPECT_EQ(Complete(Alchemist), 0);
  leave_room(1);
  EXPECT_EQ(Complete(Alchemist), kFetchUrn);
  EXPECT_FALSE(begins(kDeliverLetter)) << "the urn has taken the place";
  EXPECT_FALSE(HasRoomForGiftsOf(kSmiths));
  leave_room(1);
  EXPECT_TRUE(begins(kDeliverLetter));
  leave_room(1);
  EXPECT_FALSE(HasRoomForGiftsOf(kSmiths));
  EXPECT_FALSE(begins(kSmiths));
  leave_room(2);
  EXPECT_TRUE(HasRoomForGiftsOf(kSmiths));
  EXPECT_TRUE(begins(kSmiths));
}

TEST_F(QuestRules, ASearchIsNeverCompletedByTalkingAndOnlyAtItsPlace) {
  Begin(kSearch);
  EXPECT_EQ(Complete(Witchcraft), 0);
  // Each refused probe differs from the accepted one in a single argument: first the number, then
  // the object.
  EXPECT_FALSE(ProcessQuestProbe(6000, 1, BookShelf));
  EXPECT_FALSE(ProcessQuestProbe(6000, 2, Sack));
  EXPECT_TRUE(ProcessQuestProbe(6000, 2, BookShelf));
  Settle();
  EXPECT_FALSE(Record(kSearch).is_complete) << "the hero is not in that stage";
}

TEST_F(QuestRules, AnOfferWaitsForTheLevelAndTheRewardBeforeIt) {
  using Keys = std::vector<int32_t>;
  Forget(kSeeds);
  // None asks for the offers of no particular npc, so the list is longer than the Alchemist's.
  EXPECT_EQ(Offers(None), (Keys{kSeeds, 4150, 4410, 6210}));
  EXPECT_EQ(Offers(Alchemist), Keys{kSeeds});

  Record(3080 /* the quest before the seeds */).is_taken_reward = false;
  // Together the untaken reward and the level of 15 leave only 4150 of the four offers.
  const int32_t level = std::exchange(hero().stat->level, 15);
  EXPECT_EQ(Offers(None), Keys{4150});
  hero().stat->level = level;
}

}  // namespace
