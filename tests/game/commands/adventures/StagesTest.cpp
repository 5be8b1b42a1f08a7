/*
 * Sends heroes through stages, towers, the mine and their quests, and checks what entering costs
 * and what a clear, a death or a sweep pays. A run starts with an entry that fills current_stage;
 * its monsters and loot are then reported by uid, and a clear or a death ends it. The backup
 * records hold what the hero had before, so gains are measured against them. InStages wraps the
 * entry and the full clear, and AmongDrops adds loot lying on a map. Where a test changes the
 * server alone it clears must_agree, and elsewhere it keeps the client in step by hand.
 */
#include "data/lookups/Constants.h"
#include "data/lookups/Stages.h"
#include "data/records/GuildSupplies.h"
#include "data/records/ItemOptions.h"
#include "data/records/RecordReader.h"
#include "game/commands/account/GrowthCommands.h"
#include "game/commands/adventures/MineCommands.h"
#include "game/commands/adventures/QuestCommands.h"
#include "game/commands/adventures/TowerCommands.h"
#include "game/commands/items/ItemCommands.h"
#include "game/commands/rewards/AdCommands.h"
#include "game/commands/social/MailCommands.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/items/ItemTool.h"
#include "game/map/drops/DropItemManager.h"
#include "records/Item.h"
#include "records/Mail.h"
#include "records/Mine.h"
#include "records/Pvp.h"
#include "records/Quest.h"
#include "records/Stage.h"
#include "server/rewards/SeasonPass.h"
#include "server/rules/Bags.h"
#include "server/rules/Buffs.h"
#include "server/rules/Post.h"
#include "server/stages/Mine.h"
#include "server/stages/Run.h"
#include "tests/game/OnServer.h"

using namespace WebClientController;

namespace {

using ClearResult = std::shared_ptr<DBGame_DungeonClear_Result>;

// Adds the steps that most runs share. Clear works on current_stage, so Enter has to have
// succeeded before it.
struct InStages : OnServer {
  WebClientRespose Enter(int32_t dungeon_id, int32_t stage_no, Boosts boosts = {}) {
    return Hear<WebClientRespose>([&](auto done) { EnterStage(dungeon_id, stage_no, boosts, done); });
  }
  static MonsterUids UidsOf(const Records<DBGame_tb_player_stage_monster>& monsters) {
    MonsterUids uids;
    for (const auto& monster : monsters) uids.push_back(monster->uid);
    return uids;
  }
  // Reports everybody as killed, and reloads the bags as the village would.
  ClearResult Clear() {
    // The uids are gathered as the command is sent, while the run is still the current one.
    const DBGame_tb_player_stage& run = *hero().current_stage;
    const auto result = Hear<ClearResult>([&](auto done) {
      ClearStage(UidsOf(run.monster_normal), UidsOf(run.monster_elite), UidsOf(run.monster_boss), done);
    });
    Hear<bool>([](auto done) { Item_GetPlayerInventory(done); });
    return result;
  }
  // Counts on the server, because the client's list of mails is only as new as its last loading.
  size_t CountLetters() {
    size_t letters = 0;
    OnTheServer([&](server::World&, server::HeroRecord& hero) { letters = hero.mails.size(); });
    return letters;
  }
};

TEST_F(InStages, AClearPaysOnceForWhatWasDrawnAndKilled) {
  const int32_t cash = account().Cash();
  ASSERT_EQ(Enter(6000, 4, {true, false, false, false, true}), WebClientRespose::Success);
  // The two boosts that are switched on cost 20 together.
  EXPECT_EQ(account().Cash(), cash - 20);
  // Held apart from hero(), so the boss can still be looked up after the run has ended.
  const auto run = hero().current_stage;
  ASSERT_EQ(run->monster_boss.size(), 1u);

  const std::string boss = run->monster_boss[0]->uid;
  // Names somebody who isn't in the stage and the boss twice. Only one boss may be paid for, so
  // the experience must equal his alone.
  const auto report = [&](auto done) { ClearStage({"nobody"}, {}, {boss, boss}, done); };
  const auto result = Hear<ClearResult>(report);
  ASSERT_TRUE(result);
  EXPECT_EQ(result->exp_monster, run->monster_boss[0]->exp);
  EXPECT_GT(result->exp_bonus, 0) << "the guild's blessing";
  // The backup was made before the run, so gold and experience must differ from it by exactly what
  // the result says.
  EXPECT_EQ(hero().gold, hero().backupdata_gold + result->gold);
  EXPECT_EQ(hero().stat->exp, hero().backupdata_stat->exp + result->exp);
  EXPECT_EQ(hero().today_quest->quest[2], 1);
  EXPECT_FALSE(Hear<ClearResult>(report));
  Hear<bool>([](auto done) { Item_GetPlayerInventory(done); });
}

TEST_F(InStages, TheMarksOfAllClearsWaitInOneLetter) {
  // Lists the counts of the letters with marks that haven't been taken; a date of 0 means that
  // nobody has.
  const auto marks = [&] {
    std::vector<int32_t> letters;
    for (const auto& mail : hero().mails)
      if (mail->item_id == kGuildMark && mail->date_get_item == 0) letters.push_back(mail->item_count);
    return letters;
  };
  const auto take = [&](int32_t letter) { return Hear<bool>([=](auto done) { GetItem_InPlayerMail(letter, done); }); };
  const auto clear = [&] {
    ASSERT_EQ(Enter(6000, 1), WebClientRespose::Success);
    ASSERT_TRUE(Clear());
    Settle();
  };
  clear();
  EXPECT_EQ(marks(), std::vector{2});
  const int32_t first = hero().mails.back()->id;
  clear();
  // The second clear adds its 2 to the 2 that are waiting, and there is still one letter. It has
  // another id than the first, so the old id fails below.
  EXPECT_EQ(marks(), std::vector{4});
  EXPECT_FALSE(take(first)) << "as somebody who has had it open since";
  EXPECT_TRUE(take(hero().mails.back()->id));
  clear();
  // After the letter was taken, the count starts from 2 again and not from 6.
  EXPECT_EQ(marks(), std::vector{2});
}

TEST_F(InStages, TheRewardsOfAFirstClearComeWithItAndNeverAgain) {
  const auto is_fourth = [](const auto& clear) { return clear->dungeon_id == 6000 && clear->stage_no == 4; };
  // Makes the hero forget this clear on the server, so that the next one is the first again.
  OnTheServer([&](server::World&, server::HeroRecord& hero) { std::erase_if(hero.stage_clears, is_fourth); });
  const auto& goal = *Table_Stage_Clear_Condition::GetItem(FindStage(6000, 4)->_key);
  const auto rewards_of = [&](bool is_first) {
    std::vector<std::pair<int32_t, int32_t>> rewards;
    for (const StageReward& reward : StageRewards(goal, is_first)) rewards.emplace_back(reward.item_id, reward.count);
    return rewards;
  };
  // If both lists were alike, the comparison below couldn't tell a first clear from a later one.
  ASSERT_NE(rewards_of(true), rewards_of(false));
  // The third round shows that the first reward stays away for good, and not just once.
  for (const bool is_first : {true, false, false}) {
    ASSERT_EQ(Enter(6000, 4), WebClientRespose::Success);
    std::vector<std::pair<int32_t, int32_t>> paid;
    for (const auto& reward : Clear()->rewards) paid.emplace_back(reward->id, reward->count);
    EXPECT_EQ(paid, rewards_of(is_first));
  }
}

TEST_F(InStages, WhatIsWornMayRaiseThePay) {
  constexpr int32_t kGoldRateOfRings = 1137, kExpRateOfRings = 1138;
  // What the hero gets for each point of experience, and each piece of gold, that its kills are worth.
  const auto pay = [&] {
    EXPECT_EQ(Enter(6000, 4), WebClientRespose::Success);
    const DBGame_tb_player_stage& run = *hero().current_stage;
    // Gold comes from two sources. What the monsters carry is raised by equipment, while what the
    // stage adds as a reward is subtracted before the ratio is taken.
    int32_t carried = 0, rewarded = 0;
    for (const auto* monsters : {&run.monster_normal, &run.monster_elite, &run.monster_boss})
      for (const auto& monster : *monsters) carried += monster->gold;
    const ClearResult result = Clear();
    for (const auto& reward : result->rewards) rewarded += reward->id == server::kGold ? reward->count : 0;
    // Ratios and not amounts, because each run draws other monsters. The stage must hold some gold
    // and experience, as both sums are divided by.
    return std::pair(static_cast<float>(result->exp) / static_cast<float>(result->exp_monster),
                     static_cast<float>(result->gold - rewarded) / static_cast<float>(carried));
  };
  const auto before = pay();
  Arrange([=](server::World&, server::HeroRecord& hero) {
    auto& options = hero.equipment.begin()->second->item_options->options;
    // A new list with nothing but the two rates takes the place of whatever the first worn piece
    // had.
    options = std::make_shared<ItemRandomOptionList>();
    // In thousandths: 800 adds 0.8 to the gold ratio and 500 adds 0.5 to that of experience, so
    // 1.2 would become 2.0 and 1.7.
    for (const auto& [kind, thousandths] : {std::pair(kGoldRateOfRings, 800), std::pair(kExpRateOfRings, 500)}) {
      auto option = options->options.emplace_back(std::make_shared<ItemRandomOption>());
      option->_tableInfo = Table_Item_Equipment_RandOption::GetItem(kind);
      option->_value = thousandths;
    }
  });
  const auto after = pay();
  // Whole coins and points are paid, so the ratios are off by a little, which the 0.02 allows for.
  EXPECT_NEAR(after.first - before.first, 0.5f, 0.02f);
  EXPECT_NEAR(after.second - before.second, 0.8f, 0.02f);
}

TEST_F(InStages, LootIsPickedUpOnceAndStaysAfterADeath) {
  ASSERT_EQ(Enter(6000, 4), WebClientRespose::Success);
  // Gathers the pieces of the boss and of the ordinary monsters before any is picked up, since the
  // loop below reports each of them twice.
  Records<DBGame_tb_player_stage_item> loot = hero().current_stage->monster_boss[0]->items;
  for (const auto& monster : hero().current_stage->monster_normal)
    loot.insert(loot.end(), monster->items.begin(), monster->items.end());
  int32_t gold = 0;
  for (const auto& item : loot) {
    const auto pick_up = [&](auto done) {
      // Gold has a command of its own, which needs the stage as well as the uid.
      if (item->item_id == server::kGold) return PickUpGoldInStage(6000, 4, item->item_uid, false, done);
      PickUpItemInStage(item->item_uid, item->item_count, done);
    };
    EXPECT_TRUE(Hear<bool>(pick_up));
    EXPECT_FALSE(Hear<bool>(pick_up));
    if (item->item_id == server::kGold) gold += item->item_count;
  }
  hero().AddGold(gold);
  const auto result = Hear<ClearResult>([](auto done) { DeadInStage(done); });
  ASSERT_TRUE(result);
  // Death keeps the gold that was picked up but pays no experience.
  EXPECT_EQ(result->gold, gold);
  EXPECT_EQ(result->exp, 0);
  Hear<bool>([](auto done) { Item_GetPlayerInventory(done); });

  ASSERT_EQ(Enter(6000, 4), WebClientRespose::Success);
  EXPECT_EQ(Hear<ClearResult>([](auto done) { DeadInStage(done); })->gold, 0) << "each run counts its own";
}

// Puts a real piece of loot into the scene, so that picking up goes through the bags as in the
// game and not straight to the command.
struct AmongDrops : InStages {
  // Enters a stage, and gives a piece that its boss leaves.
  DropItem* FindLoot() {
    EXPECT_EQ(Enter(6000, 4), WebClientRespose::Success);
    // Has to come before the monsters are read, because they are built here from the current
    // stage.
    EXPECT_TRUE(DungeonInfo::Instance().Init(*hero().current_stage, false, false));
    const auto& items = DungeonInfo::Instance()._monsters_bosse[0]->_items;
    // Skips gold, which doesn't go into the bags as a piece. The boss must leave at least one
    // other thing for this to work.
    const auto loot = std::ranges::find_if(items, [](const auto& item) { return item._key != server::kGold; });
    auto& drops = engine.Create("Drops").AddComponent<DropItemManager>();
    return drops.Spawn({.uid = loot->_uid,
                        .item = ItemTool::CreateItem(loot->_key, loot->_options),
                        .count = loot->_count,
                        .vested = loot->_vested});
  }
};

// Starts a pick-up while the belongings are on their way, so that the answer to the loading could
// overwrite the new piece. There is no expectation here: the comparison of both sides at the end
// has to find the piece.
TEST_F(AmongDrops, WhatIsPickedUpWhileTheBagsAreBeingLoadedStaysInThem) {
  DropItem* drop = FindLoot();
  ReloadBelongings();
  bags().RequestPacket_PickUpItemInStage(drop, {});
  // Two seconds give both answers time to arrive, in whichever order.
  Until([this, end = engine.clock.real_time + 2] { return engine.clock.real_time > end; });
}

TEST_F(AmongDrops, WhatIsPickedUpTooLateIsNoBootyAndDelaysNoResult) {
  DropItem* drop = FindLoot();
  // Marks the dungeon as finished before anything is picked up, which is what makes the pick-ups
  // late.
  DungeonInfo::Instance()._finish_dungeon = true;
  // Twenty of them, so that if each were sent, the wait for the line to clear would show in the
  // time measured below.
  for (int32_t i = 0; i < 20; ++i) bags().RequestPacket_PickUpItemInStage(drop, {});
  const double begun = engine.clock.real_time;
  Until([] { return WebClient::Instance().IsIdle(); });
  EXPECT_LT(engine.clock.real_time - begun, 0.2);
  EXPECT_TRUE(bags().pBooties().empty());
}

TEST_F(InStages, AStackOfLootMayBeTakenInPartsUntilNoneIsLeft) {
  constexpr int32_t kPotion = 1001;
  ASSERT_EQ(Enter(6000, 4), WebClientRespose::Success);
  OnTheServer([](server::World& world, server::HeroRecord& hero) {
    // Put into the run's loot by hand, because a stack of exactly five can't be counted on in a
    // draw.
    world.Book<server::Run>(hero).loot["potions"] = server::MakeItem(world.random, kPotion, 5);
  });
  // Two calls take four of the five. The third asks for two when one is left, and is refused.
  for (const bool are_there : {true, true, false})
    EXPECT_EQ(Hear<bool>([](auto done) { PickUpItemInStage("potions", 2, done); }), are_there);
  Hear<bool>([](auto done) { Item_GetPlayerInventory(done); });
}

TEST_F(InStages, EntriesRunOutThenCostTicketsAndComeBackNextDay) {
  // With a single ticket, eleven entries split into ten free ones and one that is paid for.
  OnTheServer([](server::World&, server::HeroRecord& hero) { hero.stages_extra_enter_ticket->stage_limit_ticket = 1; });
  for (int32_t entry = 0; entry < 11; ++entry) ASSERT_EQ(Enter(6000, 1), WebClientRespose::Success);
  EXPECT_EQ(hero().stages_extra_enter_ticket->stage_limit_ticket, 0);
  EXPECT_EQ(Enter(6000, 1), WebClientRespose::NotAvailable);
  for (int32_t round = 0; round < 12; ++round)
    ASSERT_EQ(Enter(1000, 1), WebClientRespose::Success) << "fields have no limit";
  // Refused for another reason than the one above, hence the other answer.
  EXPECT_EQ(Enter(10000, 20), WebClientRespose::NoDungeonData) << "the way there is not open";
  SkipTime(server::kDay);
  EXPECT_EQ(Enter(6000, 1), WebClientRespose::Success);
}

TEST_F(InStages, ASweepTakesTicketsAndListsWhatItGave) {
  const int32_t tickets = hero().stages_mopping_ticket->stage_mopping_ticket;
  // Holds a copy of the answer. A missing one becomes an empty map, so that the wait below still
  // ends and the checks fail instead.
  std::optional<engine::ValueMap> sweep;
  MopupStage(6000, 2, 2,
             [&](WebClientRespose, const engine::ValueMap* said) { sweep = said ? *said : engine::ValueMap(); });
  Until([&] { return sweep.has_value(); });
  const engine::Value items = ReadJsonOf(*sweep, "items");
  ASSERT_TRUE(items.List());
  // The items come as JSON within the answer. Entry 1 is gold and is booked in the client by hand;
  // the others are left to the server.
  for (const engine::Value& item : *items.List())
    if (TextOf(*item.Map(), "id") == "1") hero().AddGold(AsInt32(*item.Map()->Find("count")));
  EXPECT_EQ(TextOf(*sweep, "exp"), std::to_string(hero().stat->exp - hero().backupdata_stat->exp));
  EXPECT_EQ(hero().stages_mopping_ticket->stage_mopping_ticket, tickets - 2);
  // Eleven sweeps are more than the tickets that are left, so none may be made.
  const auto sweep_many = [](auto done) { MopupStage(6000, 2, 11, done); };
  EXPECT_EQ(Hear<WebClientRespose>(sweep_many), WebClientRespose::NoMopupTicket);
  // Takes away the proof that the stage was ever cleared. Tickets are no longer what is in the
  // way, as a single sweep is asked for.
  OnTheServer([](server::World&, server::HeroRecord& hero) { hero.stage_clears.clear(); });
  EXPECT_NE(Hear<WebClientRespose>([](auto done) { MopupStage(6000, 2, 1, done); }), WebClientRespose::Success)
      << "only what was cleared by hand";
}

TEST_F(InStages, ABoostRaisesAllGoldThatASweepGives) {
  constexpr int32_t kTwiceTheGold = 26;
  const auto sweep = [this] {
    int64_t before = 0, after = 0;
    OnTheServer([&](server::World& world, server::HeroRecord& hero) {
      // The same seed before each sweep makes both draw the same loot, so that exactly twice the
      // gold can be expected.
      world.random = engine::Random(7);
      before = hero.gold;
    });
    EXPECT_EQ(Hear<WebClientRespose>([](auto done) { MopupStage(6000, 2, 5, done); }), WebClientRespose::Success);
    OnTheServer([&](server::World&, server::HeroRecord& hero) { after = hero.gold; });
    return after - before;
  };
  const int64_t plain = sweep();
  OnTheServer([](server::World& world, server::HeroRecord& hero) {
    server::ProlongBuff(world, hero, kTwiceTheGold, server::kHour);
  });
  EXPECT_EQ(sweep(), 2 * plain);
  must_agree = false;
}

TEST_F(InStages, TheBossRushTakesTicketsThatComeBackWithTime) {
  const auto enter = [](auto done) { EnterBossRushStage(done); };
  // Three tickets to begin with, leaving 2, 1 and 0.
  for (int32_t left = 2; left >= 0; --left) {
    ASSERT_EQ(Hear<WebClientRespose>(enter), WebClientRespose::Success);
    EXPECT_EQ(hero().tickets->bossrush_remains, left);
  }
  EXPECT_EQ(hero().current_stage->monster_boss.size(), 1u);
  EXPECT_TRUE(Hear<ClearResult>([](auto done) { ClearBossRushStage(done); }));
  // None is left, but they come back, so the answer is to wait and not that it's impossible. Two
  // hours later one entry works again.
  EXPECT_EQ(Hear<WebClientRespose>(enter), WebClientRespose::Postponed);
  SkipTime(2 * server::kHour);
  EXPECT_EQ(Hear<WebClientRespose>(enter), WebClientRespose::Success);
  SkipTime(server::kWeek);
  Play("Aldric");
  // A week would bring far more tickets than fit, so the number stops at the capacity.
  EXPECT_EQ(hero().tickets->bossrush_remains, hero().tickets->bossrush_capacity) << "however long the hero was away";
  OnTheServer([](server::World&, server::HeroRecord& hero) { hero.stat->level = 19; });
  EXPECT_EQ(Hear<WebClientRespose>(enter), WebClientRespose::NoDungeonData) << "it is for level 20";
  must_agree = false;
}

TEST_F(InStages, ATowerIsClimbedFloorByFloorAndRanked) {
  const auto enter = [&](int32_t floor) {
    return Hear<WebClientRespose>([&](auto done) { Infinite_EnterStage(floor, done); });
  };
  // A floor that the hero hasn't climbed up to can't be entered.
  EXPECT_EQ(enter(11), WebClientRespose::NoDungeonData);
  ASSERT_EQ(enter(1), WebClientRespose::Success);
  // Claims 999 kills, but only the 15 monsters of the floor count. The 250 fit 10 for each and 100
  // for the floor, as do the 130 for 3 kills in the weekly tower below.
  ASSERT_TRUE(Hear<ClearResult>([](auto done) { Infinite_ClearStage(999, done); }));
  EXPECT_EQ(hero().tomb_dungeon->current_total - hero().tomb_dungeon_backup->current_total, 250)
      << "15 monsters and a floor";
  ASSERT_EQ(enter(hero().tomb_dungeon->current_level), WebClientRespose::Success);

  const auto climb = Hear<std::shared_ptr<DBGame_tb_player_tomb_raider>>([](auto done) { Infinite_Fail(3, 1, done); });
  ASSERT_TRUE(climb);
  // The very same record and not an equal one: what the climb came to is written into the backup
  // that the screens already hold.
  EXPECT_EQ(climb, hero().tomb_dungeon_backup);
  EXPECT_EQ(climb->finish_level, 2);
  EXPECT_TRUE(climb->is_new_record);
  // Ranks count from 1 and places from 0, so this asks for the one row where the hero must be.
  const auto page = Hear<std::optional<Records<DBGame_tb_player_tomb_raider>>>(
      [&](auto done) { GetTombRader(climb->rank_total - 1, 1, done); });
  EXPECT_EQ(page.value().at(0)->player_name, "Aldric");
  EXPECT_EQ(page.value().at(0)->max_score, climb->finish_total) << "the ranking shows what it goes by";
  EXPECT_EQ(climb->max_score, climb->finish_total);

  ASSERT_EQ(enter(1), WebClientRespose::Success);
  ASSERT_TRUE(Hear<ClearResult>([](auto done) { Infinite_ClearStage(999, done); }));
  EXPECT_EQ(hero().tomb_dungeon->current_total - hero().tomb_dungeon_backup->current_total, 250)
      << "the next climb counts from nothing";
}

TEST_F(InStages, TheTowerNeverPaysLikeAStageAboveTheHerosLevel) {
  constexpr int32_t kHighFloor = 2001;
  // Sets how high the hero has been before, enters the high floor, and gives the experience of its
  // first ordinary monster.
  const auto worth_of = [&](int32_t highest) {
    OnTheServer([&](server::World&, server::HeroRecord& hero) { hero.tomb_dungeon->max_level = highest; });
    const auto enter = [](auto done) { Infinite_EnterStage(kHighFloor, done); };
    EXPECT_EQ(Hear<WebClientRespose>(enter), WebClientRespose::Success);
    return hero().current_stage->monster_normal.at(0)->exp;
  };
  // The row of the stage that suits the hero's level gives the upper limit, however high the floor
  // is.
  const auto* row = Table_Stage_Monster_Normal::GetItem(StageForLevel(hero().stat->level)->_key);
  EXPECT_LE(worth_of(kHighFloor), row->_exp_max);
  // With a record ten floors above, the same floor is worth less than 70 percent of that limit.
  EXPECT_LT(worth_of(kHighFloor + 10), row->_exp_max * 7 / 10) << "he has been there before";
  must_agree = false;
}

TEST_F(InStages, TheWeeklyTowerAllowsFiveClimbsAndForgetsThem) {
  const auto begin = [&] { return Hear<WebClientRespose>([](auto done) { Infinite_EnterStage_Weekly(1, done); }); };
  ASSERT_EQ(begin(), WebClientRespose::Success);
  ASSERT_TRUE(Hear<ClearResult>([](auto done) { Infinite_ClearStage_Weekly(3, done); }));
  // The floor that comes next, and not the one just cleared, while the backup still stands at 1.
  EXPECT_EQ(hero().tomb_dungeon_weekly->max_level, 2);
  EXPECT_EQ(hero().tomb_dungeon_backup_weekly->current_level, 1);
  EXPECT_EQ(Hear<int32_t>(Infinite_GetClimbsLeft_Weekly), 4);
  // Starts at 1 because the climb above was the first. Four more make five, and the sixth is
  // refused.
  for (int32_t climbs = 1; climbs < 5; ++climbs) ASSERT_EQ(begin(), WebClientRespose::Success);
  const auto climb =
      Hear<std::shared_ptr<DBGame_tb_player_tomb_raider>>([](auto done) { Infinite_Fail_Weekly(0, 0, done); });
  EXPECT_TRUE(climb && climb == hero().tomb_dungeon_backup_weekly);
  EXPECT_EQ(begin(), WebClientRespose::NotAvailable);
  // After the refused sixth the answer is -1 and not 0.
  EXPECT_EQ(Hear<int32_t>(Infinite_GetClimbsLeft_Weekly), -1);

  SkipTime(server::kWeek);
  Play("Aldric");
  EXPECT_EQ(hero().tomb_dungeon_weekly->max_level, 0);
  EXPECT_EQ(begin(), WebClientRespose::Success);
}

TEST_F(InStages, EachRewardOfTheWeeksTowerComesOnceAWeek) {
  // The lowest floor that has a reward, so that each climb passes just this one.
  const int32_t floor = Table_Infinite_Dungeon_WeeklyReward::GetItem(1)->_stage_level;
  const size_t letters = CountLetters();
  // The expected number is the same in both rounds: the second climb reaches the floor again and
  // brings no further letter.
  for (int32_t climb = 0; climb < 2; ++climb) {
    for (int32_t reached = 1; reached <= floor; ++reached) {
      const auto enter = [=](auto done) { Infinite_EnterStage_Weekly(reached, done); };
      ASSERT_EQ(Hear<WebClientRespose>(enter), WebClientRespose::Success);
      ASSERT_TRUE(Hear<ClearResult>([](auto done) { Infinite_ClearStage_Weekly(3, done); }));
    }
    EXPECT_EQ(CountLetters(), letters + 1);
  }
}

TEST_F(InStages, AClimbOfSundayGoesOnAfterMidnight) {
  const int32_t floor = Table_Infinite_Dungeon_WeeklyReward::GetItem(1)->_stage_level;
  const size_t letters = CountLetters();
  // Enters a floor and clears it. On the second floor a whole week passes in between, as if
  // midnight on Sunday had struck during the fight.
  const auto climb = [&](int32_t reached) {
    const auto enter = [=](auto done) { Infinite_EnterStage_Weekly(reached, done); };
    ASSERT_EQ(Hear<WebClientRespose>(enter), WebClientRespose::Success);
    if (reached == 2) SkipTime(server::kWeek);
    ASSERT_TRUE(Hear<ClearResult>([](auto done) { Infinite_ClearStage_Weekly(3, done); }));
    EXPECT_EQ(hero().tomb_dungeon_weekly->current_level, reached + 1);
    // 130 on each floor, also on the one where the week changed: the points made before are
    // neither lost nor counted anew.
    EXPECT_EQ(hero().tomb_dungeon_weekly->current_total - hero().tomb_dungeon_backup_weekly->current_total, 130);
  };
  for (int32_t reached = 1; reached <= floor; ++reached) climb(reached);
  EXPECT_EQ(CountLetters(), letters + 1);
  // The climb still belongs to the week it began in, so its record goes on growing until the hero
  // is loaded again.
  EXPECT_EQ(hero().tomb_dungeon_weekly->max_level, floor + 1);

  Play("Aldric");
  EXPECT_EQ(hero().tomb_dungeon_weekly->max_level, 0) << "the new week's climbs are still to come";
  EXPECT_EQ(Hear<int32_t>(Infinite_GetClimbsLeft_Weekly), 5);
  // Floor 1 skips no time, so this is a plain first climb of the new week, and its record starts
  // from there.
  climb(1);
  EXPECT_EQ(hero().tomb_dungeon_weekly->max_level, 2);
}

TEST_F(InStages, APartyStagePaysLikeAnyOther) {
  // Entered by the key of the stage's row, and not by dungeon and number like the others.
  ASSERT_EQ(Hear<WebClientRespose>([](auto done) { Party_EnterStage(FindStage(6000, 1)->_key, done); }),
            WebClientRespose::Success);
  // Taken before the clear, while the monsters are still those of the current run.
  const MonsterUids killed = UidsOf(hero().current_stage->monster_normal);
  const auto result = Hear<ClearResult>([&](auto done) { Party_ClearStage(killed, {}, {}, done); });
  ASSERT_TRUE(result);
  EXPECT_GT(result->exp, 0);
  EXPECT_EQ(hero().gold, hero().backupdata_gold + result->gold);
  EXPECT_FALSE(Hear<ClearResult>([](auto done) { Party_GiveUpStage(done); })) << "the run is over";
  Item_GetPlayerInventory();
}

TEST_F(InStages, TheMineGivesChestsThatOpenWithTimeOrPicks) {
  using Chest = std::shared_ptr<DBGame_tb_player_mine_chest>;
  ASSERT_EQ(Enter(40000, 1), WebClientRespose::Success);
  ASSERT_TRUE(Clear());
  const auto chests = Hear<std::vector<Chest>>([](auto done) { Mine_Get_Chests(done); });
  ASSERT_EQ(chests.size(), 3u);
  EXPECT_TRUE(Hear<Chest>([&](auto done) { Mine_Unlock_Chests(*chests[0], done); }));
  EXPECT_FALSE(Hear<Chest>([&](auto done) { Mine_Unlock_Chests(*chests[1], done); })) << "one at a time";

  // Waits exactly as long as the chest needs, so it opens by time and costs no picks.
  SkipTime(chests[0]->remains);
  const int64_t picks = server::CountInBags(hero(), 1305);
  EXPECT_TRUE(Hear<bool>([&](auto done) { Mine_Claim_Chests(*chests[0], done); }));
  // Not fewer than before; there may be more, as the chest can hold picks itself.
  EXPECT_GE(server::CountInBags(hero(), 1305), picks);
  // This one was never unlocked, so it opens at once for picks, which is why their number must
  // fall.
  EXPECT_TRUE(Hear<bool>([&](auto done) { Mine_Claim_Chests(*chests[1], done); }));
  EXPECT_LT(server::CountInBags(hero(), 1305), picks);

  const auto stage =
      Hear<Records<DBGame_tb_player_mine_upgrade>>([](auto done) { Mine_Get_Upgrade_State(done); }).at(0);
  EXPECT_TRUE(Hear<bool>([&](auto done) { Mine_Upgrade_Stage(stage, done); }));
  // The command raises the record it was given, so the local variable shows the new level.
  EXPECT_EQ(stage->dungeon_level, 2);
}

TEST_F(InStages, AChestBeyondTheFourPlacesWaitsForOne) {
  using Chests = std::vector<std::shared_ptr<DBGame_tb_player_mine_chest>>;
  const auto chests = [&] { return Hear<Chests>([](auto done) { Mine_Get_Chests(done); }); };
  Arrange([](server::World& world, server::HeroRecord& hero) {
    // Three chests on top of the two that are there make five, one more than the places.
    for (int32_t dug_up = 2; dug_up < 5; ++dug_up) server::AddMineChest(world, hero, 120);
    // Enough picks to open each chest at once, without waiting.
    server::Give(world, hero, server::MakeItem(world.random, ItemId::kStarPick, 900));
  });
  // Five chests show as four. Each claim takes one away, but after the first the fifth moves up,
  // hence 4 twice before 3 and 2.
  for (const size_t left : {4u, 4u, 3u, 2u}) {
    const Chests shown = chests();
    ASSERT_EQ(shown.size(), left);
    EXPECT_TRUE(Hear<bool>([&](auto done) { Mine_Claim_Chests(*shown[0], done); }));
  }
}

// ---- Quests ----

TEST_F(InStages, AQuestPutsItsMonstersIntoTheStageAndPaysOnce) {
  constexpr int32_t kHunt = 4050;
  // Removed on both sides, so that the quest can begin as if it were new. With only one of them
  // cleared, client and server would disagree about it.
  OnTheServer([](server::World&, server::HeroRecord& hero) { hero.npcquests.Remove(kHunt); });
  hero().npcquests.Remove(kHunt);
  const auto begin = [](auto done) { NpcQuest_Begin(kHunt, done); };
  const auto complete = [](auto done) { NpcQuest_Complete(kHunt, done); };
  const auto reward = [](auto done) { NpcQuest_GetReward(kHunt, done); };
  const auto kill = [](auto done) { NpcQuest_KillMonster(kHunt, 60001, done); };
  ASSERT_TRUE(Hear<bool>(begin));
  EXPECT_FALSE(Hear<bool>(begin));
  EXPECT_FALSE(Hear<bool>(complete));
  // The quest is running, but its monsters only come with the next stage entered.
  EXPECT_EQ(Hear<float>(kill), 0) << "there is nobody to kill yet";

  ASSERT_EQ(Enter(6000, 3), WebClientRespose::Success);
  ASSERT_EQ(hero().current_stage->monster_quest.size(), 15u);
  // The quest's monsters are added to the usual ones and don't replace them.
  EXPECT_FALSE(hero().current_stage->monster_normal.empty());
  for (int32_t left = 15; left > 0; --left) Hear<float>(kill);
  // Fifteen kills make a single step, so progress counts finished hunts and not monsters.
  EXPECT_EQ(hero().GetNpcQuest(kHunt)->progress, 1);

  const size_t letters = CountLetters();
  EXPECT_TRUE(Hear<bool>(complete));
  EXPECT_TRUE(Hear<bool>(reward));
  EXPECT_FALSE(Hear<bool>(reward));
  // One letter for the two attempts at the reward. The experience isn't in it and is booked in the
  // client by hand below.
  EXPECT_EQ(CountLetters(), letters + 1);
  hero().AddExp(Table_NpcQuest::GetItem(kHunt)->_reward_exp);
}

TEST_F(InStages, QuestsOfTheDayAndGuideMissionsPayForWhatWasDone) {
  constexpr int32_t kOneField = 6;
  const auto claim = [](auto done) { RequestReward_TodayQuest(kOneField, done); };
  EXPECT_FALSE(Hear<bool>(claim));
  ASSERT_EQ(Enter(1000, 1), WebClientRespose::Success);
  ASSERT_TRUE(Clear());
  // The client's counts are copied into the lambda, because the name hero means the server's
  // record inside it.
  OnTheServer([&, counted = hero().today_quest->quest](server::World&, server::HeroRecord& hero) {
    EXPECT_EQ(hero.today_quest->quest, counted);
  });
  EXPECT_TRUE(Hear<bool>(claim));
  EXPECT_FALSE(Hear<bool>(claim));
  SkipTime(server::kDay);
  Play("Aldric");
  // Quests are numbered from 1 and the array from 0. A 0 means that the reward can be earned
  // again.
  EXPECT_EQ(hero().today_quest->reward[kOneField - 1], 0);

  // Mission 2 is refused before mission 1 has been paid, although it is done, as the loop below
  // shows.
  EXPECT_EQ(Hear<int32_t>([](auto done) { GetGuideMissionReward(2, done); }), 0) << "one after the other";
  for (const int32_t mission : {1, 2, 3})
    EXPECT_EQ(Hear<int32_t>([&](auto done) { GetGuideMissionReward(mission, done); }), 1);
  EXPECT_EQ(Hear<int32_t>([](auto done) { GetGuideMissionReward(4, done); }), 0) << "nothing was reinforced";
  // The section isn't complete while mission 4 is open, so its own reward is refused, and the
  // count stays at 3.
  EXPECT_EQ(Hear<int32_t>([](auto done) { GetGuideMissionSectionReward(1, done); }), 0);
  EXPECT_EQ(hero().guide_mission->clear_mission, 3);
}

TEST_F(InStages, HardQuestsPayHeroesOfTheirLevelForTheDeedsOfTheWeek) {
  constexpr int32_t kKills = 1;
  const auto claim = [](auto done) { RequestReward_WeeklyHardQuest(kKills, done); };
  // Sets the hero's level and the week's kills on the server, loads the quests, and gives what the
  // hard quest makes of them.
  const auto counted = [&](int32_t level, int32_t kills) {
    OnTheServer([&](server::World&, server::HeroRecord& hero) {
      hero.stat->level = level;
      hero.weekly_quest->quest[kKills - 1] = kills;
    });
    // This callback has no arguments, so it is wrapped to give Hear the bool that it waits for.
    Hear<bool>([](auto done) { Player_GetDailyQuest(EDailyQuestType::All, [done] { done(true); }); });
    return hero().weekly_hard_quest->quest[kKills - 1];
  };
  const int32_t target = Table_TodayQuest_WeeklyHardQuest::GetItem(kKills)->_check_count;
  const int32_t level = Constants::HardQuestLevel.Whole();
  // One level below the limit nothing is counted, even with enough kills.
  EXPECT_EQ(counted(level - 1, target), 0);
  // From the limit on, the kills of the ordinary weekly quest count here as well. One short of the
  // target is shown but not paid.
  EXPECT_EQ(counted(level, target - 1), target - 1);
  EXPECT_FALSE(Hear<bool>(claim));
  EXPECT_EQ(counted(level, target), target);
  const size_t letters = CountLetters();
  EXPECT_TRUE(Hear<bool>(claim));
  EXPECT_FALSE(Hear<bool>(claim));
  EXPECT_EQ(CountLetters(), letters + 1);
  must_agree = false;
}

TEST_F(InStages, WhatADayOrAWeekHasEarnedComesByLetterOnceItIsOver) {
  const auto letters = [&](server::Letter kind) {
    int64_t count = 0;
    OnTheServer([&](server::World&, server::HeroRecord& hero) {
      // The closing quote is part of the search, so that a kind of 4 isn't taken for 41.
      const std::string title = engine::Format("\"title\":\"{0}\"", static_cast<int32_t>(kind));
      count = std::ranges::count_if(hero.mails,
                                    [&](const auto& mail) { return mail->title.find(title) != std::string::npos; });
    });
    return count;
  };
  OnTheServer([&](server::World&, server::HeroRecord& hero) {
    for (auto* quests : {&hero.today_quest, &hero.weekly_quest, &hero.weekly_hard_quest}) {
      (*quests)->quest.fill(1'000'000);
      (*quests)->reward.fill(1);
      // Everything is done, but only the fifth and sixth rewards are open, the others having been
      // taken. There is thus something to send, and it must come in one letter for each set.
      std::fill_n((*quests)->reward.begin() + 4, 2, 0);
    }
  });
  const int64_t of_day = letters(server::Letter::DailyQuest), of_week = letters(server::Letter::WeeklyQuest);
  // The first absence brings the letters. The second brings none, because the counts have begun at
  // 0 again and nothing was earned since.
  for (int32_t absences = 0; absences < 2; ++absences) {
    SkipTime(3 * server::kWeek);
    Play("Aldric");
    EXPECT_EQ(letters(server::Letter::DailyQuest), of_day + 1);
    EXPECT_EQ(letters(server::Letter::WeeklyQuest), of_week + 2) << "one for the hard quests";
    EXPECT_EQ(hero().weekly_quest->quest[0], 0);
  }
}

TEST_F(InStages, WhatASeasonHasEarnedComesByLetterOnceItIsOver) {
  using Counts = std::map<int32_t, int32_t>;
  // Adds up what lies untaken in a hero's letters of this kind. It looks the hero up by name, so
  // it works for both, whoever is playing.
  const auto came = [&](const char* name) {
    Counts items;
    local->Visit([&](server::World& world) {
      for (const auto& mail : world.PeekHero(name)->mails)
        if (mail->title.find("\"41\"") != std::string::npos)
          for (const server::Item& item : server::UntakenItemsOf(*mail)) items[item.id] += item.count;
    });
    return items;
  };
  const auto claim = [&](int32_t tier, int32_t kind) {
    return Hear<bool>([&](auto done) { PassStageClear_Claim(tier, kind, done); });
  };
  // Both have cleared 12 stages, which reaches the fifth tier.
  OnTheServer([](server::World& world, server::HeroRecord& hero) { server::GrantPaidPass(world, hero); });
  // Claimed by hand before the season ends, so these two rewards must be missing from Aldric's
  // letter.
  EXPECT_TRUE(claim(1, 0));
  EXPECT_TRUE(claim(1, 2));
  // What the free rewards come to for Maren, who has claimed nothing herself. The map below is
  // Aldric's, with the paid rewards added and his two claims left out.
  const Counts free{{1, 1000}, {1001, 5}, {1301, 5}, {1341, 1}, {1382, 3}};
  const Counts all{{1, 1000}, {99, 60}, {1001, 5}, {1301, 5}, {1321, 2}, {1341, 4}, {1377, 1}, {1382, 3}};
  // The clock also runs backwards: the days lead to 100, 0, -40, 0, 100 and 140 from the start.
  // Coming back to a season that was already paid must not pay it again.
  for (const int32_t days : {100, -100, -40, 40, 100, 40}) {
    SkipTime(days * server::kDay);
    // Aldric comes last, because the claim at the end of the round is made by whoever is playing.
    for (const char* name : {"Maren", "Aldric"}) Play(name);
    EXPECT_EQ(came("Aldric"), all) << days;
    EXPECT_EQ(came("Maren"), free) << days;
    // Tier 2 was reached, but the letter has paid it. It can't be claimed any more, not even when
    // the clock is back in the old season.
    EXPECT_FALSE(claim(2, 0)) << days;
  }
}

}  // namespace
