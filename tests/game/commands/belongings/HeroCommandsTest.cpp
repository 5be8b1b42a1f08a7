/*
 * Puts the commands that make, change and equip a hero through a client that talks to a server
 * world, and checks both their answers and the mirror that the client keeps. Hear waits for a
 * command's callback and gives its value, while commands sent without a callback need a Settle
 * before their effect can be read. A test sets the scene with Arrange or OnTheServer, sends its
 * commands and then looks at hero(). Where something has to last, the hero is played again or the
 * list is fetched first, so that the server's records are what is compared.
 */
#include "data/lookups/Skills.h"
#include "game/commands/account/SkillCommands.h"
#include "game/commands/account/StatCommands.h"
#include "game/commands/rewards/CashCommands.h"
#include "game/commands/social/MailCommands.h"
#include "records/Mail.h"
#include "records/Shop.h"
#include "server/people/Inhabitants.h"
#include "tables/Buff.h"
#include "tests/game/commands/belongings/Belongings.h"

using namespace WebClientController;
using engine::ValueMap;

namespace {

struct HeroCommands : BelongingsTest {
  // An answer without a value becomes -1000, so that a test can tell it from the 0 for an unfit
  // name and from the positive id of a new hero.
  int32_t Create(const std::string& name) {
    const ValueMap choices{{"player_name", name}, {"gender", 1}, {"choiceclass", "2"}};
    return Hear<std::optional<int32_t>>([&](auto done) { CreatePlayer(choices, done); }).value_or(-1000);
  }
};

TEST_F(HeroCommands, AHeroIsMadeChosenAndDeleted) {
  // The fourth name is broken UTF-8, as 0xC3 opens a sequence of two bytes and 0x28 can't continue
  // it. "Seventeen letters" is 17 characters long with its space.
  for (const char* unfit : {"", "<b>Bold</b>", "One,Two", "\xC3\x28", "Seventeen letters", "Game Master", "GM Bob"})
    EXPECT_EQ(Create(unfit), 0) << unfit;
  for (const char* taken : {"ALDRIC", "АIdric" /* a Cyrillic letter, and an I for the l */})
    EXPECT_EQ(Create(taken), -1000) << "the command itself says so of " << taken;
  // This takes the last free slot, as the next attempt shows. Had one of the refused names above
  // made a hero after all, there would be no room for this one.
  const int32_t id = Create("Anna");
  ASSERT_GT(id, 0);
  EXPECT_EQ(Create("Fourth"), -1000) << "the command itself says that all slots are taken";

  ASSERT_EQ(Hear<int32_t>([&](auto done) { SelectAndLoadPlayer(id, done); }), 1);
  EXPECT_TRUE(hero().store_items->consumable_items.empty()) << "the stores answer after the callback";
  Settle();
  EXPECT_FALSE(hero().store_items->consumable_items.empty());
  EXPECT_GT(GlobalData::Instance().pRemainTimeOfToday(), 0);
  EXPECT_EQ(Count(1001 /* Small Red Potion */), 3);
  EXPECT_GT(hero().perks.size(), 50u) << "the perk screen has a slot for each record";

  // The id is copied before the switch, because hero() gives Maren's record afterwards.
  const std::string unique_id = hero().unique_id;
  Play("Maren");
  // Deleting takes the hero's unique id as well as the number. A wrong one gives 0 and leaves the
  // hero there for the next call to delete.
  EXPECT_EQ(Hear<int32_t>([&](auto done) { DeletePlayer(id, "wrong", done); }), 0);
  EXPECT_EQ(Hear<int32_t>([&](auto done) { DeletePlayer(id, unique_id, done); }), 1);
  EXPECT_EQ(Hear<int32_t>([&](auto done) { SelectAndLoadPlayer(id, done); }), 0);
}

TEST_F(HeroCommands, TheTutorialsPartingGiftComesByMailWhenTheBagsAreFull) {
  FillBags();
  // The tutorial must count as unfinished, or there would be nothing to complete.
  OnTheServer([](server::World&, server::HeroRecord& hero) { hero.tutorial_complete = false; });
  EXPECT_TRUE(Hear<bool>([](auto done) { TutorialComplete(done); }));
  Reload();
  // The letter is written on the server, so the mails are fetched before back() can show it.
  Hear<bool>([](auto done) { GetPlayerMail(done); });
  EXPECT_EQ(hero().mails.back()->item_id, 1151 /* Lucky Acorn */);
}

TEST_F(HeroCommands, StrangersSeeOnlyWhatIsPublic) {
  EXPECT_TRUE(Hear<bool>([](auto done) { Player_WriteSelfIntroduction("<size=99>" + std::string(9000, 'a'), done); }));
  const auto seen = Hear<std::shared_ptr<DBGame_tb_player>>([](auto done) { SelectViewPlayer(hero().id, done); });
  ASSERT_TRUE(seen);
  EXPECT_EQ(seen->stat->level, 60);
  EXPECT_EQ(seen->equipment.size(), 9u);
  // For another reader the private parts come empty: letters, bags, unique id and gold.
  EXPECT_TRUE(seen->mails.empty() && seen->inventory.empty() && seen->unique_id.empty() && seen->gold == 0);
  // The text is cut at 500 characters and the tag counts towards them: 9 for "<size=99>" and 491
  // of the 9000 letters.
  EXPECT_EQ(seen->introduction, "<size=99>" + std::string(491, 'a'));

  int32_t stranger = 0;
  // Viewing a hero is open to others, but GetPlayer gives nothing for an id that belongs to
  // somebody else.
  local->Visit([&](server::World& world) { stranger = server::Inhabitants(world).front()->id; });
  EXPECT_FALSE(Hear<std::shared_ptr<DBGame_tb_player>>([&](auto done) { GetPlayer(stranger, done); }));
}

TEST_F(HeroCommands, ANewNameTakesAScrollAndANewLookGold) {
  const int64_t gold = hero().gold;
  // Maren is a name in use. The refusal must leave the scroll in the bags, as the next call needs
  // it.
  EXPECT_FALSE(Hear<bool>([](auto done) { ChangePlayerName("Maren", done); }));
  EXPECT_TRUE(Hear<bool>([](auto done) { ChangePlayerName("Osric", done); }));
  // This name fails for want of a scroll, since the last one went on "Osric".
  EXPECT_FALSE(Hear<bool>([](auto done) { ChangePlayerName("Cedric", done); }));
  EXPECT_TRUE(Hear<bool>([](auto done) { CustomizePlayer({{"gender", 2}}, done); }));
  OnTheServer([](server::World&, server::HeroRecord& hero) { EXPECT_EQ(hero.gender, 2); });
  // OnTheServer has only looked at the server's record, so the mirror's copy is set here by hand
  // to agree with it.
  hero().gender = 2;
  Reload();
  EXPECT_EQ(Count(1322), 0);
  // The new look is all that costs gold. Neither the new name nor the refused ones add to the
  // 1000.
  EXPECT_EQ(hero().gold, gold - 1000);
}

TEST_F(HeroCommands, PointsAreSpentOnce) {
  const int32_t strength = hero().stat->strength;
  // The hero has five points to spend. Asking for 3 + 3 is refused as a whole, so that 3 + 2 still
  // fits and leaves 0.
  EXPECT_FALSE(Hear<bool>([](auto done) { AddPlayerStat(3, 3, 0, 0, 0, 0, done); }));
  EXPECT_TRUE(Hear<bool>([](auto done) { AddPlayerStat(3, 2, 0, 0, 0, 0, done); }));
  EXPECT_TRUE(Hear<bool>([](auto done) { GetPlayerStat(done); }));
  EXPECT_EQ(hero().stat->strength, strength + 3);
  EXPECT_EQ(hero().stat->remain_stat, 0);

  // Six points are just enough for what follows: four master perk 101 and two go to 102. The
  // refused attempts must cost nothing, or the last successful one would fail.
  Arrange([](server::World&, server::HeroRecord& hero) { hero.perks.Clear(), hero.stat->remain_skill_point = 6; });
  const auto learns = [&](int32_t perk) { return Hear<bool>([&](auto done) { UsePerkPoint(perk, done); }); };
  EXPECT_FALSE(learns(102)) << "its parent comes first";
  for (int32_t point = 0; point < 4; ++point) EXPECT_TRUE(learns(101));
  EXPECT_FALSE(learns(101)) << "mastered";
  EXPECT_TRUE(learns(102));
  EXPECT_FALSE(learns(103)) << "its rival is chosen";
  EXPECT_TRUE(learns(102));
  EXPECT_FALSE(learns(102)) << "no points are left";
  EXPECT_EQ(hero().perks.Find(101)->point, 4);
  EXPECT_EQ(hero().stat->remain_skill_point, 0);
}

TEST_F(HeroCommands, ABookTeachesTheNextLevelAlsoOnTheBar) {
  // The slot is looked up anew for each reading, since a book is used up by it. SlotOf throws if
  // none is left.
  const auto read = [&] { return Hear<int32_t>([&](auto done) { ReadSkillBook(SlotOf(8014)->_id, -1, done); }); };
  // A skill can't go on the bar before it is learnt.
  EXPECT_FALSE(Hear<bool>([](auto done) { SetSkillToQuickslot(3001, 0, done); }));
  const auto at_level = [&](int32_t level) {
    OnTheServer([=](server::World&, server::HeroRecord& hero) { hero.stat->level = level; });
    return read();
  };
  const int32_t level = Table_Item_SkillBook::GetItem(8014)->_need_level;
  const int64_t gold = hero().gold;
  // One level short of what the book's table row asks for gives a negative answer, and the level
  // itself is enough.
  EXPECT_LT(at_level(level - 1), 0);
  const int32_t row = at_level(level);
  ASSERT_GT(row, 0);
  OnTheServer([](server::World&, server::HeroRecord& hero) { hero.stat->level = 60; });
  EXPECT_TRUE(Hear<bool>([](auto done) { SetSkillToQuickslot(3001, 0, done); }));
  EXPECT_TRUE(Hear<bool>([](auto done) { SwapSkillToQuickslot(0, 4, done); }));
  // The second book gives the same row again: the skill is raised where it stands, from 3001 to
  // 3002, and no second one is added.
  EXPECT_EQ(read(), row);
  Play("Aldric");
  const auto price = [](int32_t skill) { return Table_Skill_Active::GetItem(skill)->_need_cost; };
  EXPECT_EQ(hero().gold, gold - price(3001) - price(3002));
  // The bar held 3001 when it was moved from place 0 to 4. The second reading has to change that
  // entry too, or the bar would point at a level the hero has left behind.
  EXPECT_EQ(hero().skill_quickslot[0]->slots[4], 3002);
  EXPECT_EQ(Count(8014), 0);
}

TEST_F(HeroCommands, AnAchievementIsPaidOnceByMail) {
  const size_t letters = hero().mails.size();
  // Twenty claims are more than the hero can earn, so the later ones find nothing to pay. The
  // empty callback shows that nobody has to listen.
  for (int32_t claims = 0; claims < 20; ++claims) PlayingStatReward_Claim(0, {});
  PlayingStat_Get({});
  Settle();
  const int32_t steps = hero().playing_stat_reward->reward_get_level;
  EXPECT_GT(steps, 0);
  EXPECT_LT(steps, 11) << "the last ones are above level 60";
  // There is one letter for each step paid, so the surplus claims have sent none.
  OnTheServer([&](server::World&, server::HeroRecord& hero) { EXPECT_EQ(hero.mails.size(), letters + steps); });
}

constexpr int32_t kOwl = 9103;

TEST_F(HeroCommands, PetsAndBoostsRunOut) {
  constexpr int32_t kCap = 1323, kCapsBuff = 18;
  EXPECT_FALSE(Hear<bool>([](auto done) { SetPlayerPet(kOwl, done); }));
  EXPECT_TRUE(Hear<bool>([](auto done) { BuySoulPaidItem(kOwl, 6, done); }));
  EXPECT_TRUE(Hear<bool>([](auto done) { SetPlayerPet(kOwl, done); }));
  EXPECT_FALSE(Hear<bool>([](auto done) { SetPlayerSkin(2002, done); }));
  EXPECT_TRUE(Hear<bool>([](auto done) { SetPlayerSkin(2001, done); }));
  bags().RequestPacket_UseItem(kCap, 1);
  Settle();
  ASSERT_TRUE(hero().buffs.Find(kCapsBuff));
  // The buff lasts an hour, and a minute either way allows for the time the test itself takes.
  EXPECT_NEAR(hero().buffs.Find(kCapsBuff)->remain_seconds, server::kHour, 60);

  // The pet was rented for 6 hours and the buff lasts one, so a day is past the end of both. The
  // skin has no such end and stays on.
  SkipTime(server::kDay + 1);
  Play("Aldric");
  account().user_cash_bonus -= 10;
  EXPECT_EQ(hero().skin_id, 2001);
  EXPECT_TRUE(hero().buffs.empty());
  EXPECT_FALSE(Hear<bool>([](auto done) { SetPlayerPet(kOwl, done); }));
}

TEST_F(HeroCommands, ARentedPetStaysForTheSumOfItsHours) {
  const auto rent = [&] { return Hear<bool>([](auto done) { BuySoulPaidItem(kOwl, 6, done); }); };
  const auto hours_left = [&] {
    Hear<bool>([](auto done) { GetPlayerPets(done); });
    // The result of find is used unchecked, so a pet must have been rented before this is called.
    return (*std::ranges::find(hero().pets, kOwl, &DBGame_tb_player_pet::pet_id))->remainsec / server::kHour;
  };
  EXPECT_TRUE(rent());
  SkipTime(2 * server::kHour);
  EXPECT_TRUE(rent());
  // Six hours less the two that passed leave 4, and six more make 10.
  EXPECT_NEAR(hours_left(), 10, 1) << "what was left, and six more";
  SkipTime(server::kDay);
  EXPECT_TRUE(rent());
  // The 10 hours ended during the skipped day, so the new rent counts from now. Added to the old
  // end it would give 10 - 24 + 6, which is already over.
  EXPECT_NEAR(hours_left(), 6, 1) << "the day without it costs nothing";
  Reload();
}

TEST_F(HeroCommands, ABuffThatIsReportedOutlastsTheSession) {
  const auto report = [&](EBuffOverwriteMode mode) {
    return Hear<bool>([&](auto done) { SetPlayerBuff(mode, 1 /* Acrobatics */, 0.5f, 0, 0, 0, 0, 600, done); });
  };
  EXPECT_TRUE(report(EBuffOverwriteMode::None));
  // The same buff is reported twice in different modes, and the second report must join the first.
  // That is why one buff is expected below, not two.
  EXPECT_TRUE(report(EBuffOverwriteMode::Overwrite_TimeAdd));
  Play("Aldric");
  EXPECT_TRUE(Hear<bool>([](auto done) { GetPlayerBuffs(done); }));
  EXPECT_EQ(hero().buffs.size(), 1u);
}

}  // namespace
