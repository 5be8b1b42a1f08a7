#include "core/ScriptExtensions.h"
#include "server/guilds/Guild.h"
#include "server/rewards/SeasonPass.h"
#include "tests/game/OnServer.h"

using engine::ValueMap;

namespace {

struct WrongClock : OnServer {
  WrongClock() { must_agree = false; }  // the commands are sent past the mirror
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
      const engine::Value* code = reply.Find(reply.Contains("status") ? "status" : "result");
      EXPECT_TRUE(code && (code->Map() || *code == 1)) << path;
    }
    Ask("/offline_rewards");
  };
  SkipTime(400 * server::kDay);
  do_all();
  SkipTime(-400 * server::kDay);
  Ask("/offline_info");
  SkipTime(2 * server::kHour);
  do_all();
}

TEST_F(WrongClock, LeavesWhoJoinedAGuildMeanwhileHisShare) {
  OnTheServer([](server::World& world, server::HeroRecord& hero) {
    server::GuildOf(world, hero)->Find(hero.id)->joined = world.clock.Now() + 400 * server::kDay;
  });
  Ask("/guild/exploit_to_supply_depot", {{"supply_id", 121}, {"points", 200}});
  const ValueMap share = Ask("/guild/get_supplydepot_item", {{"supply_id", 121}});
  ASSERT_TRUE(share.FindMap("result"));
  EXPECT_TRUE(*share.FindMap("result")->Find("result") == 1);
}

TEST_F(WrongClock, TakesNoSeasonPassAway) {
  const auto seconds_left = [&] {
    return ScriptExtensions::AsInt(
        Ask("/player/pass_stageclear_get").FindMap("pass_right")->Find("paid_pass_stageclear_remains")->ToText());
  };
  OnTheServer([](server::World& world, server::HeroRecord& hero) { server::GrantPaidPass(world, hero); });
  EXPECT_GT(seconds_left(), 0);
  for (const int32_t error : {-60 * server::kDay, 400 * server::kDay}) {
    SkipTime(error);
    EXPECT_EQ(seconds_left(), 0) << "another season";
    SkipTime(-error);
    EXPECT_GT(seconds_left(), 0);
  }
}

}  // namespace
