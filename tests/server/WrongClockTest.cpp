/*
 * Moves the server's clock far ahead or back, lets the player do things at the wrong time, and
 * sets it right again. What was done under the wrong clock must neither lock him out, nor take
 * what he had, nor pay him twice. Most tests read a value, skip away and back by the same span and
 * read it again, so the skips have to cancel out. Requests go straight to the server, and state no
 * request can set is written into the world directly.
 */
#include "core/ScriptExtensions.h"
#include "server/guilds/Guild.h"
#include "server/rewards/SeasonPass.h"
#include "server/rules/Buffs.h"
#include "tests/game/OnServer.h"

using engine::ValueMap;

namespace {

struct WrongClock : OnServer {
  WrongClock() { must_agree = false; }  // the commands are sent past the mirror

  ValueMap League() { return Ask("/pvp/normal/get_info"); }
  int32_t Points() { return ScriptExtensions::AsInt(League().FindMap("info")->Find("scores")->ToText()); }
  // Beats every challenger of the lobby it is given, beginning each fight before finishing it. It
  // asks for no new lobby itself, so the caller decides whose it is.
  void Win(const ValueMap& lobby) {
    for (const engine::Value& challenger : *lobby.FindList("challenger_infos")) {
      const engine::Value id = *challenger.Map()->Find("challenger_id");
      Ask("/pvp/normal/begin_challenge", {{"challenger_id", id}});
      Ask("/pvp/normal/finish_challenge", {{"challenger_id", id}, {"is_win", 1}});
    }
  }
};

TEST_F(WrongClock, LocksNobodyOutOnceItIsRight) {
  const std::pair<const char*, ValueMap> deeds[] = {{"/item/roulette_claim_gift", {}},
                                                    {"/pray/write", {{"pray", "Soup"}}},
                                                    {"/inn/sleep", {}},
                                                    {"/item/get_player_shop_weapons", {}},
                                                    {"/offline_info", {}}};
  const auto do_all = [&] {
    for (const auto& [path, parameters] : deeds) {
      const ValueMap reply = Ask(path, parameters);
      // Some replies tell their outcome under "status" and others under "result". Either a 1 or a
      // map there counts as done.
      const engine::Value* code = reply.Find(reply.Contains("status") ? "status" : "result");
      EXPECT_TRUE(code && (code->Map() || *code == 1)) << path;
    }
    Ask("/offline_rewards");
  };
  // Leaves every deed with a time 400 days ahead. Once the clock is right, they must be possible
  // again two hours later and not only after those 400 days.
  SkipTime(400 * server::kDay);
  do_all();
  SkipTime(-400 * server::kDay);
  Ask("/offline_info");
  SkipTime(2 * server::kHour);
  do_all();
}

TEST_F(WrongClock, LeavesWhoJoinedAGuildMeanwhileHisShare) {
  OnTheServer([](server::World& world, server::HeroRecord& hero) {
    // By the right clock he has now been a member for minus 400 days, which must not cost him his
    // share.
    server::GuildOf(world, hero)->Find(hero.id)->joined = world.clock.Now() + 400 * server::kDay;
  });
  Ask("/guild/exploit_to_supply_depot", {{"supply_id", 121}, {"points", 200}});
  const ValueMap share = Ask("/guild/get_supplydepot_item", {{"supply_id", 121}});
  ASSERT_TRUE(share.FindMap("result"));
  EXPECT_TRUE(*share.FindMap("result")->Find("result") == 1);
}

TEST_F(WrongClock, TakesNothingOfTheWeek) {
  const auto prizes = [&] {
    int32_t medals = 0;
    // Each request hands out one prize, so it asks until a reply brings none and adds up what
    // came.
    for (ValueMap reply; (reply = Ask("/pvp/normal/get_prevweek_reward")).FindMap("reward");)
      medals += ScriptExtensions::AsInt(reply.FindMap("reward")->Find("reward_item_count")->ToText());
    return medals;
  };
  Win(League());
  OnTheServer([](server::World&, server::HeroRecord& hero) { hero.weekly_quest->quest[0] = 5; });
  const int32_t before = Points();
  EXPECT_GT(before, 0);

  SkipTime(server::kWeek);
  EXPECT_EQ(Points(), 0);
  EXPECT_GT(prizes(), 0) << "of a week that has ended too soon";
  SkipTime(-server::kWeek);
  EXPECT_EQ(Points(), before);
  OnTheServer([](server::World&, server::HeroRecord& hero) { EXPECT_EQ(hero.weekly_quest->quest[0], 5); });

  // Three more days with two lobbies each raise his rank in the week that has already paid once.
  // The second payout is only what the better rank adds.
  for (int32_t day = 0; day < 3; ++day) {
    SkipTime(server::kDay);
    Win(League());
    Win(Ask("/pvp/normal/refresh_challengers"));
  }
  SkipTime(server::kWeek);
  EXPECT_GT(prizes(), 0) << "the rest, for a better rank";
  SkipTime(-server::kWeek);
  // Asked just so that the server sees the right time once more before the week ends again. A
  // third payout must then come to nothing.
  Points();
  SkipTime(server::kWeek);
  EXPECT_EQ(prizes(), 0);
}

TEST_F(WrongClock, TakesNothingWhenItIsBehind) {
  const auto done = [&] {
    std::pair<int32_t, int32_t> quests;
    OnTheServer([&](server::World&, server::HeroRecord& hero) {
      quests = {hero.today_quest->quest[0], hero.weekly_quest->quest[0]};
    });
    return quests;
  };
  const auto play = [&] {
    Win(League());
    OnTheServer(
        [](server::World&, server::HeroRecord& hero) { hero.today_quest->quest[0] = hero.weekly_quest->quest[0] = 5; });
  };
  // Plays in four weeks running and then goes back five, to a week before the first. There he has
  // neither points nor quests done, and playing there must not touch the fourth week, which he
  // finds as he left it.
  for (int32_t week = 0; week < 4; ++week) {
    SkipTime(server::kWeek);
    play();
  }
  const int32_t before = Points();
  EXPECT_GT(before, 0);
  SkipTime(-5 * server::kWeek);
  EXPECT_EQ(Points(), 0);
  EXPECT_EQ(done(), std::pair(0, 0));
  play();
  SkipTime(5 * server::kWeek);
  EXPECT_EQ(Points(), before);
  EXPECT_EQ(done(), std::pair(5, 5));
}

TEST_F(WrongClock, PaysNoTournamentTwice) {
  const auto claims = [&] { return *Ask("/arena/pvp_nvsn_get_reward").Find("result") == 1; };
  const auto wins = [&] {
    Ask("/arena/pvp_nvsn_reg");
    SkipTime(server::kDay);
    return claims();
  };
  // Counts the tournaments he did not win, since one may be lost. A win at the third leaves it at
  // 2, and 30 losses end the loop and fail the check.
  int32_t tries = 0;
  while (!wins() && ++tries < 30) continue;
  EXPECT_LT(tries, 30);
  SkipTime(-10 * server::kDay);
  // Enters again at a time before the prize was paid. Neither at once nor ten days later may that
  // bring another.
  Ask("/arena/pvp_nvsn_reg");
  EXPECT_FALSE(claims());
  SkipTime(10 * server::kDay);
  EXPECT_FALSE(claims());
}

TEST_F(WrongClock, LeavesTheSnowOfTheMonth) {
  const auto give = [&] {
    return ScriptExtensions::AsInt(
        Ask("/event/give_snow", {{"item_count", 5}}).FindMap("result")->Find("item_count")->ToText());
  };
  // Just enough for the three gifts of five.
  Give(server::kSnowflake, 15);
  EXPECT_EQ(give(), 5);
  // No month has more than 31 days, so 60 always lead into another one, where the count begins at
  // 5. Back in the first month its own 5 must still be there, which makes 10.
  SkipTime(60 * server::kDay);
  EXPECT_EQ(give(), 5);
  SkipTime(-60 * server::kDay);
  EXPECT_EQ(give(), 10);
}

TEST_F(WrongClock, LeavesABoostItsHours) {
  const int32_t boost = Table_Item_Buffs::_list.front()->_buff_id;
  const auto use = [&](int32_t hours) {
    OnTheServer([&](server::World& world, server::HeroRecord& hero) {
      server::ProlongBuff(world, hero, boost, hours * server::kHour);
    });
  };
  const auto hours_left = [&] {
    const ValueMap reply = Ask("/buff");
    int32_t seconds = 0;
    for (const engine::Value& buff : *reply.FindList("result"))
      seconds += ScriptExtensions::AsInt(buff.Map()->Find("remain_seconds")->ToText());
    // Drops a begun hour, so a single second less than 24 hours would read 23.
    return seconds / server::kHour;
  };
  // The 24 hours are granted while the clock is ahead and must still be 24 when it is right, not
  // 26 or 2,424. One more makes 25, and skipping those leaves nothing over for the next round.
  for (const int32_t ahead : {2 * server::kHour, 100 * server::kDay}) {
    SkipTime(ahead);
    use(24);
    SkipTime(-ahead);
    EXPECT_EQ(hours_left(), 24) << ahead;
    use(1);
    EXPECT_EQ(hours_left(), 25) << ahead;
    SkipTime(25 * server::kHour);
    EXPECT_EQ(hours_left(), 0) << ahead;
  }
}

TEST_F(WrongClock, TakesNoSeasonPassAway) {
  const auto seconds_left = [&] {
    return ScriptExtensions::AsInt(
        Ask("/player/pass_stageclear_get").FindMap("pass_right")->Find("paid_pass_stageclear_remains")->ToText());
  };
  OnTheServer([](server::World& world, server::HeroRecord& hero) { server::GrantPaidPass(world, hero); });
  EXPECT_GT(seconds_left(), 0);
  // Once into the past and once into the future. The pass is worth nothing in either, but must be
  // there again each time the clock returns.
  for (const int32_t error : {-60 * server::kDay, 400 * server::kDay}) {
    SkipTime(error);
    EXPECT_EQ(seconds_left(), 0) << "another season";
    SkipTime(-error);
    EXPECT_GT(seconds_left(), 0);
  }
}

}  // namespace
