/*
 * Claims the rewards of the calendar, the prayers, the season pass, the lantern and the like, and
 * checks that each is paid when it is due and not twice. Most tests ask for the same thing again
 * at once, then move the clock and ask once more. Hear turns a callback into a returned value.
 * Where a command pays on the server without booking it in the client, the test adds the amount to
 * hero() itself, so that both sides agree at the end.
 */
#include "data/lookups/CashShop.h"
#include "game/commands/account/GrowthCommands.h"
#include "game/commands/account/ServiceCommands.h"
#include "game/commands/account/SkillCommands.h"
#include "game/commands/account/TutorialCommands.h"
#include "game/commands/rewards/AdCommands.h"
#include "game/commands/rewards/AttendanceCommands.h"
#include "game/commands/social/FriendCommands.h"
#include "server/rules/Bags.h"
#include "tables/Character.h"
#include "tests/game/OnServer.h"

using namespace WebClientController;

namespace {

using Rewards = OnServer;

TEST_F(Rewards, EachIsGivenOnceUntilItsTimeComesAgain) {
  const struct {
    const char* name;
    std::function<void(Callback<bool>)> claim;
    // Tells the rewards that come back each day from those given once for good, and is what the
    // third claim is compared with.
    bool returns_next_day;
  } kRewards[] = {
      {"attendance", GetAttendanceReward, true},
      {"its loop", GetAttendanceLoopReward, true},
      {"its event", GetAttendanceEvent, true},
      {"a prayer", [](auto done) { WritePray("Let there be light", done); }, true},
      {"a free item", [](auto done) { FreeItemWithAd_Claim(0, [=](bool is_claimed, int32_t) { done(is_claimed); }); },
       true},
      {"the tutorial's choice", [](auto done) { TutorialGetReward(1, 2, done); }, false},
      {"a coupon",
       [](auto done) { CheckCoupon("GOOD-EVEN-ING2-YALL", [=](auto taken) { done(taken.value_or(false)); }); }, false},
  };
  // Everything is claimed twice before the clock moves, so a single skipped day serves the whole
  // table.
  for (const auto& reward : kRewards) {
    EXPECT_TRUE(Hear<bool>(reward.claim)) << reward.name;
    EXPECT_FALSE(Hear<bool>(reward.claim)) << reward.name;
  }
  SkipTime(server::kDay);
  for (const auto& reward : kRewards) EXPECT_EQ(Hear<bool>(reward.claim), reward.returns_next_day) << reward.name;
}

TEST_F(Rewards, WhatNobodyHasTappedForOnlyCoversTheScreenOnceItIsOverdue) {
  const auto is_covered = [] { return UIManager::Instance()->IsShowingPanel(EUIPanelType::Panel_Wait); };
  // Waits until the panel from loading is gone, since it would be mistaken for the one under test.
  Until([&] { return !is_covered(); });
  // A reference into the client for requests, so setting it slows the answers, and setting it to 0
  // at the end restores them for whatever follows.
  int32_t& lag = static_cast<Requests&>(engine.Get<engine::HttpClient>()).longest_lag = 1000;
  bool is_answered = false;
  PassStageClear_Get([&](const auto&...) { is_answered = true; }, /*is_tapped_for=*/false);
  // Twenty frames of 0.01 seconds: for the first 0.2 seconds nothing may cover the screen.
  for (int frame = 0; frame < 20; ++frame) {
    engine.Advance(0.01);
    EXPECT_FALSE(is_covered());
  }
  // Stops at whichever comes first, and the next line insists that it was the panel. An answer
  // that came sooner would prove nothing.
  Until([&] { return is_covered() || is_answered; });
  EXPECT_FALSE(is_answered);
  // Must be waited for, because the callback writes to a local variable of this test.
  Until([&] { return is_answered && !is_covered(); });
  lag = 0;
}

TEST_F(Rewards, ACalendarWaitsForWhoMissesADayAndTheEveningsBeginAnew) {
  std::vector<int32_t> days;
  const auto next_day = [&](bool is_claimed) {
    // With false the claim isn't even sent, as the || stops before it.
    EXPECT_TRUE(!is_claimed || Hear<bool>(GetAttendanceLoopReward));
    SkipTime(server::kDay);
    Settle();
    OnTheServer(
        [&](server::World&, server::HeroRecord& hero) { days.push_back(hero.attendance_reward_loop->logincount); });
  };
  for (const bool is_claimed : {true, false, false}) next_day(is_claimed);
  // The first day was claimed, so the calendar moved from 1 to 2. The two missed days leave it
  // there.
  EXPECT_EQ(days, (std::vector{2, 2, 2}));
  // Six claims lead over 3, 4, 5, 6 and 7 back to 1.
  for (int32_t left = 6; left > 0; --left) next_day(true);
  EXPECT_EQ(days.back(), 1);
}

TEST_F(Rewards, ThePassPaysReachedTiersAndItsThirdRewardOnlyToBuyers) {
  const auto claim = [&](int32_t tier, int32_t kind) {
    return Hear<bool>([&](auto done) { PassStageClear_Claim(tier, kind, done); });
  };
  EXPECT_TRUE(claim(1, 0));
  EXPECT_FALSE(claim(1, 0));
  // Tier 1 is reached, as the claim before shows, so it's the kind of reward that is refused. The
  // claim after it fails for the opposite reason: the tier is too high.
  EXPECT_FALSE(claim(1, 2));
  EXPECT_FALSE(claim(30, 0));
  SkipTime(31 * server::kDay);
  EXPECT_FALSE(claim(2, 0)) << "a new season begins with nothing";
}

TEST_F(Rewards, TheGoldBoxTakesOnlyAnEncipheredClaim) {
  const auto claim = [](auto done) { RewardVideo("GoldBox", 1, done); };
  // The same type sent as plain JSON earns 0, and must not use up the claim that follows.
  EXPECT_EQ(Ask("/admob/reward_v2", {{"data", R"({"type": "GoldBox"})"}}), engine::ValueMap({{"result", 0}}));
  EXPECT_TRUE(Hear<bool>(claim));
  EXPECT_FALSE(Hear<bool>(claim));
  hero().AddGold(GoldOfChest(hero()));
}

TEST_F(Rewards, TheFifthPrayerEarnsOneGiftWhichWaits) {
  const auto pray = [](auto done) { WritePray("Let there be light", done); };
  for (int32_t days = 0; days < 5; ++days) {
    // Asked before each prayer, that is after 0, 1, 2, 3 and 4 of them, which is never enough.
    EXPECT_FALSE(Hear<bool>(Request_PrayGift));
    EXPECT_TRUE(Hear<bool>(pray));
    SkipTime(server::kDay);
  }
  // A sixth prayer before the gift is fetched neither loses it nor adds a second.
  EXPECT_TRUE(Hear<bool>(pray));
  EXPECT_TRUE(Hear<bool>(Request_PrayGift));
  EXPECT_FALSE(Hear<bool>(Request_PrayGift));
}

TEST_F(Rewards, CouponsForFriendsAreMadeOnceAndAreNotForTheirMaker) {
  const auto make = [&] {
    engine::ValueList made;
    // Copies the list, as the pointer is only looked at within the callback. With null it stays
    // empty, and the size check fails.
    FriendsCoupon_Generate([&](const engine::ValueList* coupons) { made = coupons ? *coupons : made; });
    Settle();
    return made;
  };
  const engine::ValueList coupons = make();
  ASSERT_EQ(coupons.size(), 3u);
  EXPECT_TRUE(make() == coupons);
  EXPECT_FALSE(Hear<bool>([&](auto done) { FriendsCoupon_Use(coupons[0].Map()->Find("coupon")->ToText(), done); }));
}

TEST_F(Rewards, AMutedNotificationStaysMuted) {
  SetNotification("guild", false);
  GetNotification({});
  Settle();
  // Loaded from the server after the change. The setting for mail shows that muting one leaves
  // another alone.
  EXPECT_FALSE(account().noti_guild);
  EXPECT_TRUE(account().noti_mail);
}

TEST_F(Rewards, TheLanternIsEmptiedOnce) {
  using Gains = std::optional<Records<DBGame_tb_player_offline_reward>>;
  const auto gains = Hear<Gains>([](auto done) { GetOfflineRewards(done); }).value();
  ASSERT_EQ(gains.size(), 2u);
  // The first gain is gold and the second experience. Both are booked by hand to keep the client
  // level with the server.
  hero().AddGold(gains[0]->item_count);
  hero().AddExp(gains[1]->item_count);
  EXPECT_TRUE(Hear<engine::Value>([](auto done) { GetOfflineInfo(done); }).IsNothing());
  EXPECT_TRUE(Hear<Gains>([](auto done) { GetOfflineRewards(done); }).value().empty());

  SkipTime(3 * server::kDay);
  const auto most = Hear<Gains>([](auto done) { GetOfflineRewards(done); }).value();
  hero().AddGold(most.at(0)->item_count);
  hero().AddExp(most.at(1)->item_count);
  // Three days count as eight hours, so 3,000 at first would now be 8,000. Multiplying before
  // dividing keeps the fraction, and 10 allows for rounding.
  EXPECT_NEAR(most.at(0)->item_count, gains[0]->item_count * 8 / 3, 10) << "of three hours first, and now of eight";
}

TEST_F(Rewards, ResetsGivePointsBackAndAnUpgradeRaisesOneEffect) {
  // A copy and not a reference, because the resets change the record itself.
  const DBGame_tb_player_stat before = *hero().stat;
  std::array<int32_t, 6> shown{};
  Roll_PlayerStat(0, 0, 0, 0, 0, [&](auto... stats) { shown = {stats...}; });
  EXPECT_TRUE(Hear<bool>([](auto done) { Reset_PlayerStat(true, 0, 0, 0, 0, 0, done); }));
  const DBGame_tb_player_stat& now = *hero().stat;
  // What the preview promised is what the reset gave.
  EXPECT_EQ(shown, (std::array{now.strength, now.intelligence, now.constitution, now.wisdom, now.dexterity, now.luck}));
  EXPECT_TRUE(Hear<bool>([](auto done) { Reset_PlayerPerk(true, done); }));
  EXPECT_EQ(hero().stat->remain_stat, before.remain_stat + before.total_stat);
  EXPECT_GT(hero().stat->remain_skill_point, before.remain_skill_point);
  EXPECT_FALSE(Hear<bool>([](auto done) { Reset_PlayerPerk(true, done); })) << "there is nothing to forget";
  // Spends a point so that there is something to forget again, as the second reset has to be a
  // real one to cost its 120,000.
  EXPECT_TRUE(Hear<bool>([](auto done) { UsePerkPoint(101, done); }));
  EXPECT_TRUE(Hear<bool>([](auto done) { Reset_PlayerPerk(true, done); }));
  hero().AddGold(-60 * 2000);  // only the first is free

  EXPECT_EQ(Hear<int32_t>([](auto done) { UpgradePlayerBuy(0, 1, done); }), 1);
  EXPECT_EQ(hero().upgrade->GetTotalLevel(), 1);
  hero().AddGold(-Table_PlayerUpgrade_cost::GetItem(1)->_need_gold);
}

TEST_F(Rewards, SoulStonesFreeAnItemAndUpgradeASkin) {
  int32_t row_id = 0;
  Arrange([&](server::World& world, server::HeroRecord& hero) {
    server::Item sword = server::MakeItem(world.random, 11700);
    sword.vested = true;
    row_id = server::PutIntoBags(hero, sword).at(0)->id;
    server::Give(world, hero, server::MakePlainItem(2004 /* a skin that can be upgraded */));
  });
  const auto free_it = [&](auto done) { Item_ChangeVested(row_id, done); };
  EXPECT_TRUE(Hear<bool>(free_it));
  // The flag is read from the client's bags, so it shows that the change has arrived there, too.
  EXPECT_FALSE(bags().GetInvenSlot(row_id)->_vested);
  EXPECT_FALSE(Hear<bool>(free_it));

  const int32_t cash = account().Cash();
  EXPECT_TRUE(Hear<bool>([](auto done) { UpgradeSkin(4004, done); }));
  EXPECT_LT(account().Cash(), cash);
  EXPECT_TRUE(Hear<bool>([](auto done) { RefundSkin(4004, done); }));
  EXPECT_FALSE(Hear<bool>([](auto done) { RefundSkin(4004, done); }));
  // The refund gives back exactly what the upgrade took, and the refused second one adds nothing.
  EXPECT_EQ(account().Cash(), cash);
}

TEST_F(Rewards, ThePiecesOfABoxAreWholeAndNoTwoAlike) {
  constexpr int32_t kKnightsBag = 20403, kAsForged = 7;
  OnTheServer([&](server::World& world, server::HeroRecord&) {
    // The pieces are drawn at random, so one box proves little. A set takes an id only once, so a
    // double shows at insertion.
    for (int32_t i = 0; i < 50; ++i) {
      std::set<int32_t> pieces;
      for (const server::Item& item : server::OpenBox(world.random, kKnightsBag)) {
        EXPECT_LE(item.options->status, kAsForged);
        EXPECT_TRUE(pieces.insert(item.id).second);
      }
      EXPECT_EQ(pieces.size(), 3u);
    }
  });
}

}  // namespace
