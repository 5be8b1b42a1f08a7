#include "records/Mail.h"
#include "server/Command.h"
#include "server/account/Newcomers.h"
#include "server/rules/NewHero.h"
#include "server/rules/Post.h"
#include "tests/game/OnServer.h"

using engine::ValueMap;
using server::HeroRecord;
using server::World;

namespace {

// What one stranger with many heroes can do to others.
struct Strangers : OnServer {
  Strangers() { must_agree = false; }  // the commands are sent past the mirror

  static HeroRecord& AddStranger(World& world, int32_t number) {
    const std::string name = "Stranger" + std::to_string(number);
    return server::AddNewHero(world, world.Register(name), name, EClass::Knight);
  }
  static std::string Do(World& world, HeroRecord& hero, const std::string& path, const ValueMap& data) {
    return server::RunCommand(world, world.AccountOf(hero), hero.id, path, data)->Find("result")->ToText();
  }
};

TEST_F(Strangers, PushNoLetterOfAFriendOutOfTheBox) {
  OnTheServer([](World& world, HeroRecord& hero) {
    const ValueMap letter{{"receivers", hero.name}, {"title", "Soup"}, {"message", "At eight"}};
    Do(world, *world.FindHero(world.PeekHero("Maren")->id), "/mail/send", letter);
    for (int32_t number = 0; number < 4; ++number) {
      HeroRecord& stranger = AddStranger(world, number);
      for (int32_t i = 0; i < 50; ++i) EXPECT_EQ(Do(world, stranger, "/mail/send", letter), "1");
      EXPECT_EQ(Do(world, stranger, "/mail/send", letter), "0");
    }
    for (int32_t number = 4; number < 110; ++number) Do(world, AddStranger(world, number), "/mail/send", letter);
    EXPECT_LE(hero.mails.size(), 100u);
    EXPECT_EQ(std::ranges::count(hero.mails, "Maren", &DBGame_tb_mail::sender_name), 1);

    int32_t sent = 0;
    while (sent < 50 && Do(world, hero, "/guild/mail", {{"text", "Supper!"}}) == "1") ++sent;
    EXPECT_LT(sent, 50);
  });
}

TEST_F(Strangers, TakeNoFriendsPlaceAmongTheRequests) {
  OnTheServer([](World& world, HeroRecord& hero) {
    const auto ask = [&](HeroRecord& asker) {
      return Do(world, asker, "/friend/request", {{"friend_name", hero.name}});
    };
    for (int32_t number = 0; number < 60; ++number) EXPECT_EQ(ask(AddStranger(world, number)), "1");
    HeroRecord& maren = *world.FindHero(world.PeekHero("Maren")->id);
    Do(world, maren, "/friend/remove", {{"friend_id", hero.id}});
    EXPECT_EQ(ask(maren), "1");
    EXPECT_EQ(Do(world, hero, "/friend/accept", {{"friend_id", maren.id}}), "1");
  });
}

// As older worlds have kept them: all on one page.
struct OldCoupon {
  int32_t account_id = 0, hero_id = 0, used_by = 0;
  KEEPS(account_id, hero_id, used_by)
};
struct OldCoupons {
  std::map<std::string, OldCoupon> coupons;
  BOOK("invitations", coupons)
};

TEST_F(Strangers, TakeTheirCouponsWithThem) {
  const auto use = [](World& world, HeroRecord& hero, const std::string& code) {
    return Do(world, hero, "/account/use_friends_coupon", {{"coupon", code}});
  };
  OnTheServer([](World& world, HeroRecord&) {
    const HeroRecord& stranger = AddStranger(world, 1);
    world.Book<OldCoupons>().coupons = {{"OLD", {stranger.account_id, stranger.id}}, {"LOST", {1, 1}}};
  });
  local->ReadAgain();
  OnTheServer([&](World& world, HeroRecord& hero) {
    EXPECT_EQ(use(world, hero, "LOST"), "-1");
    EXPECT_EQ(use(world, hero, "OLD"), "1");
    HeroRecord& other = AddStranger(world, 2);
    EXPECT_EQ(use(world, other, "OLD"), "-2");
    const std::string path = "/account/make_friends_coupon";
    const ValueMap made = *server::RunCommand(world, world.AccountOf(other), other.id, path, {});
    world.RemoveAccount(other.account_id);
    EXPECT_EQ(use(world, AddStranger(world, 3), made.FindList("my_coupons")->front().Map()->Find("coupon")->ToText()),
              "-1");
  });
}

TEST_F(Strangers, FillNoWorldWithAccounts) {
  OnTheServer([](World& world, HeroRecord&) {
    server::Newcomers newcomers(100);
    HeroRecord& played =
        server::AddNewHero(world, *newcomers.Register(world, "anna", "10.0.0.1"), "Anna", EClass::Knight);
    played.stat->exp = 1;
    const size_t before = world.CountAccounts();
    int32_t taken = 0;
    for (int32_t i = 0; i < 15'000; ++i)
      if (newcomers.Register(world, "x" + std::to_string(i), "10.0.0." + std::to_string(2 + i / 1000))) ++taken;
    EXPECT_EQ(taken, 1500);
    EXPECT_LE(world.CountAccounts(), before + 1000);
    EXPECT_TRUE(world.Find("anna") && world.Find("x14099") && !world.Find("x0"));
  });
}

// The names, ranks and tournaments that are kept for the next question are those that the world holds.
TEST_F(Strangers, AreFoundByTheNamesAndRanksThatTheyHaveNow) {
  const auto rank = [](World& world, HeroRecord& hero) {
    return server::RunCommand(world, world.AccountOf(hero), hero.id, "/rank", {{"type", "level"}})
        ->Find("myrank")
        ->ToText();
  };
  engine::LogCapture log;
  OnTheServer([&](World& world, HeroRecord& hero) {
    hero.stat->level = 999;
    EXPECT_EQ(rank(world, hero), "1");
    hero.name = "Somebody";
    EXPECT_TRUE(world.IsNameTaken("somebody") && !world.IsNameTaken("Aldric"));
    throw std::runtime_error("never mind");
  });
  OnTheServer([&](World& world, HeroRecord& hero) {
    EXPECT_TRUE(!world.IsNameTaken("somebody") && world.PeekHero("aldric") == &hero);
    EXPECT_NE(rank(world, hero), "1");
    hero.stat->level = 998;
    hero.name = "Nobody";
  });
  OnTheServer([&](World& world, HeroRecord& hero) {
    EXPECT_TRUE(world.IsNameTaken("NOBODY") && !world.IsNameTaken("Aldric"));
    EXPECT_EQ(rank(world, hero), "1");
    world.RemoveHero(world.PeekHero("Maren")->id);
    hero.stat->level = 1;
    EXPECT_NE(rank(world, hero), "1");
    EXPECT_FALSE(world.IsNameTaken("Maren"));
  });
}

}  // namespace
