/*
 * Runs the client's friend, guild, raid, arena and tournament commands against a server inside the
 * test and checks what the two sides hold afterwards. Hear gives back what a command passes to its
 * callback, while commands whose answer isn't awaited are followed by Settle. Play changes the
 * hero, SkipTime moves the clock, and OnTheServer reaches into the world directly. Order matters
 * within a test, since later expectations build on what was spent, joined or won before. Changes
 * made past the client leave its copy behind, so some tests book amounts by hand, load the bags
 * again or clear must_agree.
 */
#include "data/records/GuildSupplies.h"
#include "game/commands/account/GrowthCommands.h"
#include "game/commands/account/ServiceCommands.h"
#include "game/commands/adventures/PvpCommands.h"
#include "game/commands/adventures/RaidCommands.h"
#include "game/commands/adventures/StageCommands.h"
#include "game/commands/items/ItemCommands.h"
#include "game/commands/rewards/EventCommands.h"
#include "game/commands/social/FriendCommands.h"
#include "game/commands/social/GuildCommands.h"
#include "game/commands/social/MailCommands.h"
#include "game/realtime/FriendEvents.h"
#include "records/Guild.h"
#include "records/Mail.h"
#include "records/Pvp.h"
#include "records/Stage.h"
#include "server/guilds/Guild.h"
#include "server/rules/Item.h"
#include "tests/game/OnServer.h"

using namespace WebClientController;

namespace {

using InCompany = OnServer;

// The request is sent as Aldric and answered as Maren, so both ids are kept in locals: hero()
// means somebody else after each Play.
TEST_F(InCompany, AFriendshipNeedsBothSides) {
  using Requests = std::optional<Records<DBGame_tb_player_friend>>;
  const int32_t aldric = hero().id;
  EXPECT_EQ(hero().friends.size(), 5u);
  Friend_Request("maren");
  Settle();
  Play("Maren");
  const int32_t maren = hero().id;
  EXPECT_EQ(Hear<Requests>([](auto done) { Friend_GetRequestList(done); }).value().size(), 2u);
  // Maren can't accept herself, although she has requests waiting. The id has to be that of
  // somebody who asked.
  EXPECT_FALSE(Hear<bool>([&](auto done) { Friend_Accept(maren, "Maren", done); }));
  EXPECT_TRUE(Hear<bool>([&](auto done) { Friend_Accept(aldric, "Aldric", done); }));

  Play("Aldric");
  EXPECT_TRUE(hero().friends.Find(maren));
  // Removing the friend on one side ends it on both. Maren's list is therefore looked at again
  // after she has been loaded anew.
  EXPECT_TRUE(Hear<bool>([&](auto done) { Friend_Remove(maren, done); }));
  EXPECT_FALSE(hero().friends.Find(maren));
  Play("Maren");
  EXPECT_FALSE(hero().friends.Find(aldric));
}

TEST_F(InCompany, ARequestCanBeTurnedDownAndTakenBack) {
  using Requests = std::optional<Records<DBGame_tb_player_friend>>;
  // Asks the server each time instead of keeping a list, so that the sizes below show what a
  // rejection or a cancellation has left there.
  const auto requests = [&] { return Hear<Requests>([](auto done) { Friend_GetRequestList(done); }).value(); };
  ASSERT_EQ(requests().size(), 1u);
  const int32_t asker = requests()[0]->friend_id;
  EXPECT_TRUE(Hear<bool>([&](auto done) { Friend_Reject(asker, done); }));
  EXPECT_TRUE(requests().empty());
  EXPECT_FALSE(hero().friends.Find(asker));
  Friend_Request("maren");
  ASSERT_EQ(requests().size(), 1u);
  // A request is cancelled by the id of its own row, while a rejection above goes by the id of the
  // hero who asked.
  EXPECT_TRUE(Hear<bool>([&](auto done) { Friend_Request_Cancel(requests()[0]->id, done); }));
  EXPECT_TRUE(requests().empty());
}

TEST_F(InCompany, AMasterRunsHisGuildAndAPlainMemberMayNot) {
  ASSERT_TRUE(hero().IsGuildMaster());
  // Both are held as records, not as places in the list, because the list is changed and loaded
  // anew below. The last one still has grade 0, which is an applicant's.
  const GuildMember applicant = hero().guild_info->members.back(), member = hero().guild_info->members[1];
  ASSERT_EQ(applicant->grade, 0);
  for (const int32_t code : {1, 0}) {  // the second time as an officer who doesn't know that he is in already
    EXPECT_EQ(Hear<int32_t>([&](auto done) { Guild_JoinApply(applicant, done); }), code);
    // Spoils the client's list on purpose. The applicant must be last again after Settle, whether
    // the server has just let him in (1) or answered that there was nothing to do (0).
    hero().guild_info->members.pop_back();
    Settle();
    EXPECT_EQ(hero().guild_info->members.back()->player_id, applicant->player_id);
  }
  Events::ReloadGuild();
  EXPECT_TRUE(Hear<bool>([&](auto done) { GuildInfo_ChangeMemberGrade(applicant, 2, done); }));
  // Read through guild_info, because after the reload the applicant held above is an old record
  // that the change of grade need not reach.
  EXPECT_EQ(hero().guild_info->members.back()->grade, 2) << "the records are others by now";
  EXPECT_TRUE(Hear<bool>([&](auto done) { Guild_Kick(member, done); }));
  EXPECT_TRUE(Hear<bool>([](auto done) { Guild_Set_Notice("Supper at <b>eight", done); }));
  Play("Aldric");
  EXPECT_EQ(hero().guild_info->guild->guild_notice, "Supper at <b>eight");
  EXPECT_EQ(hero().guild_info->members.size(), 5u);

  const auto guild = hero().guild_info->guild;
  EXPECT_TRUE(Hear<bool>([&](auto done) { Guild_Leave(guild, done); }));
  // Forgets the guilds loaded so far, so that Guild_Get can't answer with a copy from before the
  // master left.
  GlobalData::Instance()._dic_loaded_guilds.Clear();
  // The guild goes on without its founder: mastership passes to the applicant, who was raised to
  // grade 2 above.
  EXPECT_EQ(Hear<std::shared_ptr<DBGame_tb_guild>>([&](auto done) { Guild_Get(guild->id, done); })->guild_master_id,
            applicant->player_id);
  EXPECT_FALSE(Hear<bool>([&](auto done) { Guild_RequestJoin(guild, done); })) << "he has only just left";

  Play("Maren");
  ASSERT_TRUE(hero().HasMyGuild());
  EXPECT_FALSE(Hear<bool>([](auto done) { Guild_Set_Notice("Mine", done); }));
  EXPECT_NE(hero().guild_info->guild->guild_notice, "Mine");
  // Sends the command by its path, without Guild_Kick, to show that the server itself refuses a
  // plain member with -1.
  EXPECT_EQ(Ask("/guild/kick", {{"player_id", hero().guild_info->guild->guild_master_id}}),
            engine::ValueMap({{"result", -1}}));
}

TEST_F(InCompany, AGuildIsFoundJoinedAndFounded) {
  using Guilds = std::optional<Records<DBGame_tb_guild>>;
  // Gives the first guild found by that name. The at(0) throws if there is none, which ends the
  // test instead of letting it go on with nothing.
  const auto find = [&](const char* name) {
    return Hear<Guilds>([&](auto done) { Guild_GetAll(-1, name, "", SQLOrderDirection::TRUE, done); }).value().at(0);
  };
  // The day is skipped because a hero who has only just left a guild isn't let into another, as
  // the test before shows.
  const auto leave = [&] {
    EXPECT_TRUE(Hear<bool>([](auto done) { Guild_Leave(hero().guild_info->guild, done); }));
    SkipTime(server::kDay);
  };
  leave();
  const auto choosy = find("moth"), easy = find("pumpkin");
  // This guild leaves the request open, so there is something to cancel. The other one takes the
  // hero in at once, which IsMyGuild shows after Settle.
  EXPECT_TRUE(Hear<bool>([&](auto done) { Guild_RequestJoin(choosy, done); }));
  EXPECT_TRUE(Hear<bool>([&](auto done) { Guild_CancelJoin(choosy, done); }));
  EXPECT_TRUE(Hear<bool>([&](auto done) { Guild_RequestJoin(easy, done); }));
  Settle();
  ASSERT_TRUE(hero().IsMyGuild(easy->id));

  leave();
  // The two calls differ in nothing but the name, so it's the name that the first is refused for.
  EXPECT_FALSE(Hear<bool>([](auto done) { Guild_Register("second supper", "Hello", 1, 2, 3, true, false, done); }));
  EXPECT_TRUE(Hear<bool>([](auto done) { Guild_Register("Third Supper", "Hello", 1, 2, 3, true, false, done); }));
  EXPECT_TRUE(hero().IsGuildMaster());
}

TEST_F(InCompany, MarksFillCoffersAndBoxesAndBuyBlessings) {
  const auto info = [] { return hero().guild_info; };  // it is loaded anew after a gift
  // Noted before anything is given or bought, as the sum below is reckoned from it.
  const int32_t points = info()->guild->guild_point;
  // Thirty marks use up the day's allowance, so that even a single one more is refused.
  EXPECT_TRUE(Hear<bool>([](auto done) { Guild_Exploit(30, done); }));
  EXPECT_FALSE(Hear<bool>([](auto done) { Guild_Exploit(1, done); })) << "enough for today";
  const auto& skill = *Table_Guild_GuildSkill::GetItem(1);
  EXPECT_TRUE(Hear<bool>([&](auto done) { Guild_ActivateSkill(skill, done); }));
  EXPECT_TRUE(Hear<bool>([&](auto done) { Guild_LevelUpSkill(skill, done); }));
  // Thirty points came in, and two prices went out: one for activating the skill and one for
  // raising it from level 1 to 2.
  EXPECT_EQ(info()->guild->guild_point, points + 30 - skill._needpoint - skill._levelup_needpoint);
  EXPECT_EQ(info()->skills.back()->skill_level, 2);

  // Tried three times: before the box is filled, once it is full, and again after the hero has had
  // his share. Only the second may succeed.
  const auto take = [](auto done) { Guild_Supply_Depot_Get_Item(121, done); };
  EXPECT_FALSE(Hear<bool>(take));
  EXPECT_TRUE(Hear<bool>([](auto done) { Guild_Exploit_ToSupplyDepot(121, 200, done); }));
  EXPECT_GT(info()->supplydepot->remaintime2, 0);
  EXPECT_TRUE(Hear<bool>(take));
  EXPECT_FALSE(Hear<bool>(take));

  Guild_Write_Board_Contents("Evening");
  EXPECT_EQ(Hear<std::optional<Records<DBGame_tb_guild_board>>>([](auto done) { Guild_Get_Board_Contents(0, 1, done); })
                .value()
                .at(0)
                ->message,
            "Evening");
}

// A smaller grade stands higher. The hero has grade 3, so he may not send away a 2 or another 3,
// but he may send away a 4.
TEST_F(InCompany, WhoManagesMembersSendsAwayOnlyThoseBelow) {
  const int32_t master = hero().guild_info->members[1]->player_id, other = hero().guild_info->members[2]->player_id;
  // The case that succeeds comes last, because the same member serves in each round and is gone
  // after it.
  for (const auto& [grade, result] : {std::pair(2, -1), {3, -1}, {4, 1}}) {
    OnTheServer([&](server::World& world, server::HeroRecord& hero) {
      server::Guild& guild = *server::GuildOf(world, hero);
      // Mastership is handed to another member first; as master the hero would not be tested as an
      // officer.
      guild.Find(master)->grade = server::kMaster;
      guild.Find(hero.id)->grade = 3;
      guild.Find(other)->grade = grade;
    });
    EXPECT_EQ(Ask("/guild/kick", {{"player_id", other}}), engine::ValueMap({{"result", result}})) << grade;
  }
}

TEST_F(InCompany, AGuildsGoodsLastAsLongAndGoAsFarAsItsTablesSay) {
  const auto in_guild = [&](const std::function<void(server::World&, server::Guild&)>& visit) {
    OnTheServer([&](server::World& world, server::HeroRecord& hero) { visit(world, *server::GuildOf(world, hero)); });
  };
  // Enough points that a refusal below comes from the limit on the level and not from empty
  // coffers.
  in_guild([](server::World&, server::Guild& guild) { guild.points = 100'000; });
  const auto& skill = *Table_Guild_GuildSkill::GetItem(1);
  for (int32_t weeks = 0; weeks < 2; ++weeks)
    EXPECT_TRUE(Hear<bool>([&](auto done) { Guild_ActivateSkill(skill, done); }));
  // Raises the skill until the server refuses. The bound of 20 keeps the loop from running on if
  // it never does.
  int32_t raised = 0;
  while (raised < 20 && Hear<bool>([&](auto done) { Guild_LevelUpSkill(skill, done); })) ++raised;
  in_guild([](server::World& world, server::Guild& guild) {
    // Two activations in a row give two weeks from now, not one: the second adds to what is left.
    // The 60 allows for time that passes during the test.
    EXPECT_NEAR(guild.skills[1].ends, world.clock.Now() + 2 * server::kWeek, 60) << "what was left is added to";
    EXPECT_EQ(guild.skills[1].level, guild.level) << "no higher than the guild";
  });

  const auto give = [](auto done) { Guild_Exploit(30, done); };
  // Enough for two gifts of 30, so the refusal in between is due to the day's limit and not to a
  // lack of marks.
  Give(kGuildMark, 60);
  EXPECT_TRUE(Hear<bool>(give));
  EXPECT_FALSE(Hear<bool>(give));
  SkipTime(server::kDay);
  EXPECT_TRUE(Hear<bool>(give)) << "each day anew";
}

TEST_F(InCompany, ABoxIsSharedByThoseWhoWereThereWhenItWasFull) {
  const auto take = [](auto done) { Guild_Supply_Depot_Get_Item(120, done); };
  // One second late is too late, while joining at the very moment the box opened still counts. The
  // refusal is tried first, since a share that was taken couldn't be taken again.
  for (const int32_t seconds_late : {1, 0}) {
    OnTheServer([=](server::World& world, server::HeroRecord& hero) {
      server::Guild& guild = *server::GuildOf(world, hero);
      guild.Find(hero.id)->joined = guild.boxes[0].opened + seconds_late;
    });
    EXPECT_EQ(Hear<bool>(take), seconds_late == 0);
  }
}

TEST_F(InCompany, TheRaidCountsDamageAndRewardsLastWeeksRankOnce) {
  using Reward = std::shared_ptr<DBGame_tb_dungeon_reward>;
  using RankReward = std::shared_ptr<DBGame_tb_raid_rankreward>;
  const auto load = [](auto done) { Raid_GetInfo(15000, 1, done); };
  const auto report = [](auto done) { Raid_Clear(50'000, done); };
  ASSERT_TRUE(Hear<bool>(load));
  const int32_t hp = hero().raid->custom_hp;
  EXPECT_LT(hp, hero().raid->custom_hp_max) << "the inhabitants have been there";
  const auto enter = [](auto done) { EnterStage(15000, 1, {}, done); };
  ASSERT_EQ(Hear<WebClientRespose>(enter), WebClientRespose::Success);
  EXPECT_EQ(Hear<Reward>(report)->count, 13);
  // A report uses up the entry it belongs to, so the same one sent again earns nothing. That is
  // also why the hero enters once more below.
  EXPECT_FALSE(Hear<Reward>(report));
  ASSERT_TRUE(Hear<bool>(load));
  EXPECT_EQ(hero().raid->custom_hp, hp - 50'000);

  Hear<WebClientRespose>(enter);
  // Deals exactly what is left. With the first 50,000 the hero's damage comes to hp, the whole of
  // what he found.
  EXPECT_TRUE(Hear<Reward>([&](auto done) { Raid_Clear(hp - 50'000, done); })) << "nobody has done more";
  SkipTime(server::kWeek);
  const auto reward = Hear<RankReward>([](auto done) { RaidStore_GetPrevWeekReward(done); });
  // Asserted, because the next line reads through the pointer. The same question asked again gives
  // nothing.
  ASSERT_TRUE(reward);
  EXPECT_EQ(std::pair(reward->rank, reward->reward_item_count), std::pair(1, 200));
  EXPECT_FALSE(Hear<RankReward>([](auto done) { RaidStore_GetPrevWeekReward(done); }));
  // The rewards went into the bags on the server. Loading them brings the client's copy level with
  // it before the two are compared.
  Hear<bool>([](auto done) { Item_GetPlayerInventory(done); });
}

TEST_F(InCompany, WhoFightsTheColossusWhileAnotherFellsHimHasFoughtForSomething) {
  constexpr int32_t kAllThatIsLeft = 50'000'000;
  OnTheServer([&](server::World& world, server::HeroRecord& hero) {
    server::HeroRecord& other = *world.FindHero(world.PeekHero("Maren")->id);
    // Runs a command for either raider straight in the world, which lets two heroes be in the raid
    // at once without changing who plays.
    const auto call = [&](server::HeroRecord& raider, const char* path, int32_t damage = 0) {
      const engine::ValueMap raid{{"dungeon_id", 15000}, {"stage_no", 1}, {"damage", damage}};
      return *server::RunCommand(world, world.AccountOf(raider), raider.id, path, raid);
    };
    const auto damage_of = [&](server::HeroRecord& raider) {
      return *call(raider, "/stage/get_raidinfo").Find("myinfo")->Map()->Find("total_damage")->Int();
    };
    // Both enter before anybody reports. Otherwise the hero would come after the fall, which is
    // the other case, tried further down.
    for (server::HeroRecord* raider : {&hero, &other}) call(*raider, "/stage/enter_v2");
    call(other, "/stage/clear_raid1_v1", kAllThatIsLeft);
    // The Colossus has fallen by now, but the hero entered before that, so his 150,000 count
    // although they take nothing more from it: custom_hp stays at 0.
    call(hero, "/stage/clear_raid1_v1", 150'000);
    EXPECT_EQ(damage_of(hero), 150'000);
    EXPECT_EQ(*call(hero, "/stage/get_raidinfo").Find("raid")->Map()->Find("custom_hp")->Int(), 0);

    call(hero, "/stage/enter_v2");
    call(hero, "/stage/clear_raid1_v1", 150'000);
    // This entry came after the fall. If it counted too, the sum would be 300,000.
    EXPECT_EQ(damage_of(hero), 150'000) << "he had fallen by then";
  });
  must_agree = false;  // the commands are sent past the mirror
}

TEST_F(InCompany, WhoStaysAwayFindsTheWeeksPrizesInTheMailbox) {
  using RankReward = std::shared_ptr<DBGame_tb_raid_rankreward>;
  Hear<WebClientRespose>([](auto done) { EnterStage(15000, 1, {}, done); });
  Hear<std::shared_ptr<DBGame_tb_dungeon_reward>>([](auto done) { Raid_Clear(50'000, done); });
  PVPNormal_GetInfo([](auto, auto, auto, const Records<DBGame_tb_player>& rivals, auto, auto) {
    PVPNormal_BeginChallenge(rivals.at(0)->id);
    PVPNormal_FinishChallenge(rivals.at(0)->id, true, {});
  });
  Settle();
  const auto letters = [&] {
    Hear<bool>([](auto done) { GetPlayerMail(done); });
    // The quotes belong to the search, so that 82 isn't found within a longer number such as 182.
    return std::ranges::count_if(hero().mails, [](const auto& mail) {
      return mail->message.find("\"82\"") != std::string::npos || mail->message.find("\"92\"") != std::string::npos;
    });
  };
  EXPECT_EQ(letters(), 0);
  SkipTime(3 * server::kWeek);
  // Three weeks have passed, but only one was fought in, so there is one letter for each contest
  // and none for the empty weeks.
  EXPECT_EQ(letters(), 2) << "one from the arena, one from the Colossus";
  const auto show = [&] { return Hear<RankReward>([](auto done) { RaidStore_GetPrevWeekReward(done); }); };
  // The raid's reward is still shown once although the letter has brought it. Showing it must not
  // pay it again, which the count after another week confirms.
  EXPECT_TRUE(show());
  EXPECT_FALSE(show());
  SkipTime(server::kWeek);
  EXPECT_EQ(letters(), 2) << "paid once";
  Hear<bool>([](auto done) { Item_GetPlayerInventory(done); });
}

TEST_F(InCompany, AnExchangeSellsEachOfferOnceAndChargesForHaste) {
  ASSERT_TRUE(Hear<bool>([](auto done) { PVPNormal_Store_GetItems(done); }));
  const auto buy = [](auto done) { PVPNormal_Store_Buy(hero().pvpnormal_store.at(0)->id, done); };
  EXPECT_TRUE(Hear<bool>(buy));
  EXPECT_FALSE(Hear<bool>(buy));
  const int32_t cash = account().Cash();
  // Both prices are taken from the cash noted before the loop: the first refresh is free, and the
  // second leaves cash - 30.
  for (const int32_t price : {0, 30}) {
    EXPECT_TRUE(Hear<bool>([](auto done) { PVPNormal_Store_Refresh(done); }));
    EXPECT_EQ(account().Cash(), cash - price);
  }
  Hear<bool>([](auto done) { Item_GetPlayerInventory(done); });
}

TEST_F(InCompany, AnExchangeOffersNoSkinThatTheHeroHas) {
  constexpr int32_t kMedal = 6, kRaidCoin = 1343, kSkin = 2002;
  // Enough of both currencies that a refusal can't come from an empty purse.
  Give(kMedal, 600);
  Give(kRaidCoin, 600);
  // Has to be set before the shops are loaded, or it would have no say in what they offer.
  OnTheServer([](server::World& world, auto&) { world.random.Script({0.527}); });  // the skin is drawn first
  // Gives the id of the skin's offer, or 0 if it isn't offered or is sold out. The cases that mean
  // "not to be had" are thus one to the expectations below.
  const auto find = [=](const Records<DBGame_tb_raid_store>& offers) {
    const auto skin = std::ranges::find(offers, kSkin, &DBGame_tb_raid_store::reward_item_id);
    return skin == offers.end() || (*skin)->soldout ? 0 : (*skin)->id;
  };
  Hear<bool>([](auto done) { RaidStore_GetItems(done); });
  Hear<bool>([](auto done) { PVPNormal_Store_GetItems(done); });
  const int32_t in_arena = find(hero().pvpnormal_store), at_colossus = find(hero().raid_store);
  EXPECT_TRUE(Hear<bool>([=](auto done) { PVPNormal_Store_Buy(in_arena, done); }));
  EXPECT_FALSE(Hear<bool>([=](auto done) { RaidStore_Buy(at_colossus, done); }));
  EXPECT_EQ(find(hero().raid_store), 0) << "it is sold out there, too";
  Hear<bool>([](auto done) { Item_GetPlayerInventory(done); });
  Hear<bool>([](auto done) { PVPNormal_Store_Refresh(done); });
  EXPECT_EQ(find(hero().pvpnormal_store), 0);
  // The skin's place is filled with something else and not left empty.
  EXPECT_EQ(hero().pvpnormal_store.size(), 6u);
}

TEST_F(InCompany, AnExchangePaysInGoldWhatAHerosLevelEarns) {
  // Gives 0 while no gold is on offer. The loop below refreshes until some is, and the assertion
  // ends it if a refresh is refused.
  const auto find_gold = [] {
    const auto& offers = hero().pvpnormal_store;
    const auto offer = std::ranges::find(offers, server::kGold, &DBGame_tb_raid_store::reward_item_id);
    return offer == offers.end() ? 0 : (*offer)->reward_item_count;
  };
  ASSERT_TRUE(Hear<bool>([](auto done) { PVPNormal_Store_GetItems(done); }));
  while (find_gold() == 0) ASSERT_TRUE(Hear<bool>([](auto done) { PVPNormal_Store_Refresh(done); }));
  // That is 1.44 times the 20,000, which is the square of 60 / 50.
  EXPECT_EQ(find_gold(), 28'800) << "at level 60, of 20,000 at level 50";
}

TEST_F(InCompany, AFightInTheLeagueTakesATryAndEarnsARank) {
  Records<DBGame_tb_player> rivals;
  // The list is copied out of the callback, because the fights below need the rivals long after it
  // has returned.
  PVPNormal_GetInfo([&](auto, auto, auto, auto heroes, auto, auto) { rivals = heroes; });
  Settle();
  ASSERT_EQ(rivals.size(), 4u);
  PvpStanding standing;
  // Reports a victory over the first rival and gives the standing that came back, which is null if
  // there was no fight to finish.
  const auto finish = [&] {
    PVPNormal_FinishChallenge(rivals[0]->id, true, [&](bool, bool, PvpStanding now, auto...) { standing = now; });
    Settle();
    return standing;
  };
  EXPECT_FALSE(finish()) << "it has not begun";
  PVPNormal_BeginChallenge(rivals[0]->id);
  ASSERT_TRUE(finish());
  EXPECT_EQ(standing->try_count_remains, 9);
  const auto league = std::get<PvpRanking>(Hear<RankRows>([](auto done) { GetRanks("pvp_normal", done); }));
  // Ranks count from 1 and the list from 0, hence the subtraction.
  EXPECT_EQ(league.at(static_cast<size_t>(standing->rank_current - 1))->player_name, "Aldric");
  EXPECT_FALSE(finish());
  Hear<bool>([](auto done) { Item_GetPlayerInventory(done); });

  using Fights = std::optional<Records<DBGame_tb_log_pvp>>;
  const Fights fights = Hear<Fights>([](auto done) { LoadStatistics_Pvp(done); });
  ASSERT_EQ(fights.value().size(), 1u) << "of all that were fought, the hero's own";
  EXPECT_EQ(fights->at(0)->killed_name, rivals[0]->name);

  // The first victory made the streak 1. Running away sets it back to 0, so the next victory makes
  // it 1 again; without that it would be 2.
  PVPNormal_BeginChallenge(rivals[1]->id);  // from which the hero runs away
  PVPNormal_BeginChallenge(rivals[2]->id);
  PVPNormal_FinishChallenge(rivals[2]->id, true, [&](bool, bool, PvpStanding now, auto...) { standing = now; });
  Settle();
  EXPECT_EQ(standing->winning_streak, 1);
  Hear<bool>([](auto done) { Item_GetPlayerInventory(done); });
}

TEST_F(InCompany, TheLeagueNeverSetsAPlayersHeroesAgainstEachOther) {
  // One draw might miss the player's other heroes by luck, so it is repeated, an hour apart.
  for (int32_t draw = 0; draw < 10; ++draw) {
    PVPNormal_RefreshChallengers([](auto, auto, const Records<DBGame_tb_player>& rivals, auto) {
      EXPECT_EQ(rivals.size(), 4u);
      for (const auto& rival : rivals) EXPECT_FALSE(GlobalData::Instance()._database->players.Find(rival->id));
    });
    Settle();
    SkipTime(server::kHour);
  }
}

TEST_F(InCompany, TheTournamentTakesItsFeeOnceAndTheSnowmanHisFlakes) {
  const auto rules = Hear<Records<DBGame_tb_pvp_nvsn_rule>>([](auto done) { ArenaNvsNGetRules(0, done); });
  ASSERT_EQ(rules.size(), 3u);
  EXPECT_EQ(Hear<int32_t>([](auto done) { ArenaNvsNRegister(done); }), 1);
  EXPECT_EQ(Hear<int32_t>([](auto done) { ArenaNvsNRegister(done); }), -2);
  // The command leaves the client's gold as it was, so the test takes the fee off itself, and only
  // once for the two attempts.
  hero().AddGold(-rules.back()->need_gold);
  EXPECT_FALSE(Hear<Records<DBGame_tb_pvp_nvsn_player_history>>([](auto done) { ArenaNvsNGetHistory(done); }).empty());

  // After some days away the hero finds a letter for each that it had entered.
  const size_t letters = hero().mails.size();
  SkipTime(server::kDay);
  EXPECT_EQ(Hear<int32_t>([](auto done) { ArenaNvsNRegister(done); }), 1);
  hero().AddGold(-rules.back()->need_gold);
  SkipTime(3 * server::kDay);
  // Logging in repeatedly must not send the letters again: two tournaments were entered, so there
  // are two letters more.
  for (int32_t i = 0; i < 3; ++i) Play("Aldric");
  EXPECT_EQ(hero().mails.size(), letters + 2);

  // The second report, of 99, adds nothing to the 4 of the first.
  for (const int32_t flakes : {4, 99}) GiveEventSnow({}, flakes);
  Settle();
  EXPECT_EQ(hero().event_snow_collect->item_count, 4);
}

TEST_F(InCompany, ThePotsOfTheTournamentWaitForTheirWinner) {
  // The level and gold are changed on the server alone, so the client's copy can't agree with it
  // any more.
  must_agree = false;
  OnTheServer([](server::World&, server::HeroRecord& hero) {
    hero.stat->level = 900;  // so he mostly throws higher than anybody
    // Enough to pay the fee on each of the sixty days.
    hero.gold = 1'000'000'000;
  });
  const auto claim = [&] { return Hear<bool>([](auto done) { ArenaNvsNGetReward(done); }); };
  int32_t pots = 0;
  for (int32_t day = 1; day <= 60; ++day) {
    EXPECT_EQ(Hear<int32_t>([](auto done) { ArenaNvsNRegister(done); }), 1);
    SkipTime(server::kDay);
    // Read on days 30 and 60, so the two lists join without a gap and no prize is counted twice.
    if (day % 30 != 0) continue;  // as far back as the list goes
    using History = Records<DBGame_tb_pvp_nvsn_player_history>;
    for (const auto& held : Hear<History>([](auto done) { ArenaNvsNGetHistory(done); }))
      if (held->player_id == hero().id) pots += held->prize_gold;
  }
  // Longer than the list reaches back, so the prizes can only be paid if they are kept apart from
  // it.
  SkipTime(40 * server::kDay);
  EXPECT_TRUE(claim());
  EXPECT_FALSE(claim());
  // One letter brings the sum of the pots, and the second claim has added none after it.
  OnTheServer([&](server::World&, server::HeroRecord& hero) { EXPECT_EQ(hero.mails.back()->item_count, pots); });
}

}  // namespace
