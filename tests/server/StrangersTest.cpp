/*
 * Plays out what other players' heroes can do to one hero and to his world: crowd his mailbox, his
 * requests and his guild, leave traces when they are deleted, or fill the world with accounts.
 * Commands are run by path inside OnTheServer, and the result in each reply is compared as text.
 * The limits are tried first with many heroes of one account and then with many accounts, as the
 * two are treated differently. Tests that need saved state use several visits in a row, some with
 * the world read again in between.
 */
#include "records/Mail.h"
#include "records/Pvp.h"
#include "server/Command.h"
#include "server/account/Newcomers.h"
#include "server/guilds/Guild.h"
#include "server/home/Warehouse.h"
#include "server/rules/NewHero.h"
#include "server/rules/Post.h"
#include "server/social/Friends.h"
#include "tests/game/OnServer.h"

using engine::ValueMap;
using server::HeroRecord;
using server::World;

namespace {

// What one stranger with many heroes can do to others.
struct Strangers : OnServer {
  Strangers() { must_agree = false; }  // the commands are sent past the mirror

  // Or gives the one that is there already.
  static HeroRecord& AddStranger(World& world, int32_t number) {
    const std::string name = "Stranger" + std::to_string(number);
    // PeekHero gives a hero only to look at, so he is fetched once more by his id to be changed.
    if (const HeroRecord* known = world.PeekHero(name)) return *world.FindHero(known->id);
    // Each stranger has an account of his own under the same name. Limits that count by account
    // therefore see as many senders as there are numbers.
    return server::AddNewHero(world, world.Register(name), name, EClass::Knight);
  }
  // The reply must hold a "result". As text, several codes can be joined and compared at once.
  static std::string Do(World& world, HeroRecord& hero, const std::string& path, const ValueMap& data) {
    return server::RunCommand(world, world.AccountOf(hero), hero.id, path, data)->Find("result")->ToText();
  }
  // The command wants both ids of the hero. References to him must not be used afterwards.
  static std::string Delete(World& world, HeroRecord& hero) {
    return Do(world, hero, "/player/delete", {{"player_id", hero.id}, {"unique_id", hero.unique_id}});
  }
};

TEST_F(Strangers, PushNoLetterOfAFriendOutOfTheBox) {
  OnTheServer([](World& world, HeroRecord& hero) {
    const ValueMap letter{{"receivers", hero.name}, {"title", "Soup"}, {"message", "At eight"}};
    // Counts by the sender's name, which a letter keeps when its sender is deleted.
    const auto count = [&](const std::string& sender) {
      return std::ranges::count(hero.mails, sender, &DBGame_tb_mail::sender_name);
    };
    HeroRecord& friendly = AddStranger(world, 0);
    server::Befriend(world, hero, friendly);
    for (int32_t i = 0; i < 5; ++i) EXPECT_EQ(Do(world, friendly, "/mail/send", letter), "1");

    // Until the box is full, in turn, and with a new hero for each letter.
    while (Do(world, AddStranger(world, 1), "/mail/send", letter) == "1") continue;
    while (Do(world, AddStranger(world, 2), "/mail/send", letter) == "1") continue;
    EXPECT_NEAR(count("Stranger1"), count("Stranger2"), 1);
    server::Account& many = world.Register("many heroes");
    // Each hero is deleted once he has written, so that his letters can't be counted by heroes who
    // still exist. All 150 are accepted, yet they must not cost the friend his place.
    for (int32_t i = 0; i < 150; ++i) {
      HeroRecord& used = server::AddNewHero(world, many, "Used" + std::to_string(i), EClass::Knight);
      EXPECT_EQ(Do(world, used, "/mail/send", letter), "1");
      world.RemoveHero(used.id);
    }
    for (int32_t number = 3; number < 110; ++number) Do(world, AddStranger(world, number), "/mail/send", letter);
    // The letters of the game's own post are taken off first; the others stay within 100, though
    // far more were sent.
    EXPECT_LE(hero.mails.size() - static_cast<size_t>(count("Duskmere Post")), 100u);
    EXPECT_EQ(count("Stranger0"), 5);
    EXPECT_EQ(Do(world, friendly, "/mail/send", letter), "1");
    EXPECT_EQ(count("Stranger0"), 6);

    // What the friend has written stays once it is read, too.
    for (const auto& mail : hero.mails) mail->read = mail->sender_name == "Stranger0";
    for (int32_t number = 3; number < 110; ++number) Do(world, AddStranger(world, number), "/mail/send", letter);
    EXPECT_EQ(count("Stranger0"), 6);

    // The hero's letters to his own guild come to an end as well. The bound of 50 keeps the loop
    // finite if they should not.
    int32_t sent = 0;
    while (sent < 50 && Do(world, hero, "/guild/mail", {{"text", "Supper!"}}) == "1") ++sent;
    EXPECT_LT(sent, 50);
  });
}

TEST_F(Strangers, LeaveRoomForWordsOfThanksInAFullBox) {
  OnTheServer([](World& world, HeroRecord& hero) {
    while (hero.mails.size() < 100) server::SendLetter(world, hero.id, server::Letter::Purchase, {{1002, 1}});
    EXPECT_EQ(Do(world, AddStranger(world, 1), "/mail/send", {{"receivers", hero.name}}), "1");
    // All 19 find room beyond the hundred.
    for (int32_t i = 0; i < 19; ++i) server::SendLetter(world, hero.id, server::Letter::DailyQuest, {}, 1, "Marta");
    EXPECT_EQ(std::ranges::count(hero.mails, "Marta", &DBGame_tb_mail::sender_name), 19);
    for (const auto& mail : hero.mails) mail->read = true;
    // Now that everything is read, one more letter takes the place of one of Marta's, which came
    // with an empty list, and 18 of hers are left.
    server::SendLetter(world, hero.id, server::Letter::DailyQuest, {}, 1, "Pim");
    EXPECT_EQ(std::ranges::count(hero.mails, "Marta", &DBGame_tb_mail::sender_name), 18);
  });
}

// A letter reaches all who are named, or nobody.
TEST_F(Strangers, WriteToAllTheirFriendsAtOnce) {
  OnTheServer([](World& world, HeroRecord& hero) {
    std::string fifty;
    // The list ends in a separator, which adds no receiver: the answer is the number of those
    // reached, 50.
    for (int32_t number = 0; number < 50; ++number) fifty += AddStranger(world, number).name + ", ";
    const auto write = [&](const std::string& receivers) {
      return Do(world, hero, "/mail/send", {{"receivers", receivers}, {"title", "Soup"}, {"message", "At eight"}});
    };
    const auto received = [&] { return world.PeekHero("Stranger49")->mails.size(); };
    EXPECT_EQ(write(fifty), "50");
    EXPECT_EQ(write(fifty + "Nobody"), "-1");
    // One unknown name stops the whole letter, so the last of the fifty still has just the first
    // one.
    EXPECT_EQ(received(), 1u);
    // With the first, six letters to fifty receivers, 300 in all. That uses up what the account
    // may send.
    for (int32_t times = 2; times <= 6; ++times) EXPECT_EQ(write(fifty), "50");
    // Neither deleting a receiver nor writing with another hero of the same account gives any of
    // it back.
    world.RemoveHero(world.PeekHero("Stranger0")->id);
    const int32_t other = world.PeekHero("Maren")->id;  // who writes for the same account
    EXPECT_EQ(Do(world, *world.FindHero(other), "/mail/send", {{"receivers", "Stranger1"}}), "-3");
    EXPECT_EQ(received(), 6u);
  });
}

// Requests to a hero and to his guild wait until they are answered, unless somebody has made many.
TEST_F(Strangers, TakeNoFriendsPlaceAmongTheRequests) {
  OnTheServer([](World& world, HeroRecord& hero) {
    server::Guild& guild = *server::GuildOf(world, hero);
    const auto ask_friend = [&](HeroRecord& asker) {
      return Do(world, asker, "/friend/request", {{"friend_name", hero.name}});
    };
    const auto ask_guild = [&](HeroRecord& asker) {
      return Do(world, asker, "/guild/request_join", {{"guild_id", guild.id}});
    };
    HeroRecord& first = AddStranger(world, 1000);
    // Both answers are "1", joined to "11".
    EXPECT_EQ(ask_friend(first) + ask_guild(first), "11");

    // The heroes of one account fill both lists, and make way for others.
    server::Account& many = world.Register("many heroes");
    // The answers are not looked at, as some may be refused; what counts is that the lists are
    // crowded by one account.
    for (int32_t i = 0; i < 120; ++i) {
      HeroRecord& another = server::AddNewHero(world, many, "Another" + std::to_string(i), EClass::Knight);
      ask_friend(another);
      ask_guild(another);
    }
    // 59 other accounts still get in, each in place of one of those many heroes, while the first
    // request has to stay.
    for (int32_t number = 0; number < 59; ++number) EXPECT_EQ(ask_friend(AddStranger(world, number)), "1");
    EXPECT_EQ(ask_guild(AddStranger(world, 0)), "1");

    // Those of many accounts don't, but who finds no room is told.
    std::string last;
    for (int32_t number = 59; number < 200; ++number) {
      HeroRecord& stranger = AddStranger(world, number);
      last = ask_friend(stranger) + ask_guild(stranger);
    }
    // "-6" from the hero's list and "-3" from the guild's: once many accounts fill them, newcomers
    // are turned away and nobody is pushed out.
    EXPECT_EQ(last, "-6-3");
    // The very first request has outlasted all of this in both lists, and can still be accepted.
    EXPECT_TRUE(guild.Find(first.id));
    EXPECT_EQ(Do(world, hero, "/friend/accept", {{"friend_id", first.id}}), "1");
  });
}

TEST_F(Strangers, HaveAFullListOnlyOnceTheyHaveFiftyFriends) {
  OnTheServer([](World& world, HeroRecord& hero) {
    // Counted before anything is asked, since the hero may have friends from the start.
    const size_t friends = server::FriendsOf(world, hero).size();
    const auto ask = [&](int32_t number) {
      return Do(world, hero, "/friend/request", {{"friend_name", AddStranger(world, number).name}});
    };
    for (int32_t number = 0; number < 100; ++number) EXPECT_EQ(ask(number), "1");
    // A hundred requests of his own may wait at the same time, more than he could have friends.
    EXPECT_EQ(ask(100), "-5");
    for (int32_t number = 0; number < 100; ++number) {
      HeroRecord& asked = AddStranger(world, number);
      // With 3 friends at the start, numbers 0 to 46 would be accepted and 47 would not, as 3 + 47
      // is 50.
      const bool has_room = friends + static_cast<size_t>(number) < 50;
      EXPECT_EQ(Do(world, asked, "/friend/accept", {{"friend_id", hero.id}}), has_room ? "1" : "-2");
    }
    // Another code than above: this time it is the friends that are at their limit, and no longer
    // the open requests.
    EXPECT_EQ(ask(101), "-4");
  });
}

TEST_F(Strangers, AreTakenOffAllListsOnceTheyAreDeleted) {
  OnTheServer([](World& world, HeroRecord& hero) {
    // Ids and not references, as these heroes are deleted before their ids are used again.
    const int32_t friendly = AddStranger(world, 1).id, asking = AddStranger(world, 2).id,
                  asked = AddStranger(world, 3).id;
    server::Befriend(world, hero, *world.PeekHero(friendly));
    Do(world, *world.FindHero(asking), "/friend/request", {{"friend_name", hero.name}});
    Do(world, hero, "/friend/request", {{"friend_name", "Stranger3"}});
    for (const int32_t id : {friendly, asking, asked}) EXPECT_EQ(Delete(world, *world.FindHero(id)), "1");
    // A client may still show the deleted heroes, so taking each of them off his list is answered
    // with success.
    EXPECT_EQ(Do(world, hero, "/friend/remove", {{"friend_id", friendly}}), "1");
    EXPECT_EQ(Do(world, hero, "/friend/reject", {{"friend_id", asking}}), "1");
    EXPECT_EQ(Do(world, hero, "/friend/request_cancel", {{"uid", asked}}), "1");
    // This one exists and was never a friend. The "0" shows that success is not the answer to just
    // any id.
    EXPECT_EQ(Do(world, hero, "/friend/remove", {{"friend_id", AddStranger(world, 4).id}}), "0");
  });
}

// However low a player's rank is, he follows a master ahead of the made-up members.
TEST_F(Strangers, LeadTheGuildInWhichTheyAreLeft) {
  OnTheServer([](World& world, HeroRecord& founder) {
    server::Guild& guild = *server::GuildOf(world, founder);
    // Gives a made-up member a grade of his own, so that grades alone would not choose the
    // newcomers.
    guild.members[1].grade = 2;
    const int32_t first = AddStranger(world, 1).id, second = AddStranger(world, 2).id,
                  asking = AddStranger(world, 3).id;
    server::Enrol(world, guild, *world.PeekHero(asking), server::kApplicant);
    // Enrolled in this order, in which they also follow as masters.
    for (const int32_t id : {first, second}) server::Enrol(world, guild, *world.PeekHero(id), server::kNewcomer);

    EXPECT_EQ(Do(world, founder, "/guild/leave", {{"guild_id", guild.id}}), "1");
    EXPECT_EQ(guild.MasterId(), first);
    EXPECT_EQ(Delete(world, *world.FindHero(first)), "1");
    EXPECT_EQ(guild.MasterId(), second);
    // The newest entry stands in front, and names the master who was deleted.
    EXPECT_EQ(guild.news.front().news, R"({"player_name":"Stranger1"})");
    // Noted while the second still leads: this is the member who stands first in the list.
    const int32_t inhabitant = guild.members.front().hero_id;
    server::Leave(world, *world.PeekHero(second));
    EXPECT_EQ(guild.MasterId(), inhabitant) << "there is nobody else";
    // Once a made-up member leads, a player who comes back doesn't take his place, nor does
    // striking off an applicant change anything.
    server::Enrol(world, guild, *world.PeekHero(second), server::kNewcomer);
    server::StrikeOff(world, *world.PeekHero(asking));
    EXPECT_EQ(guild.MasterId(), inhabitant);
  });
}

// As older worlds have kept them: all on one page.
struct OldFights {
  // Only here to write such a page; the book's name is what ties it to the world's file.
  std::vector<DBGame_tb_log_pvp> fights;
  BOOK("fights", fights)
};
struct OldCoupon {
  // The order matters, as the tests fill in account and hero by position. `used_by` stays 0 for a
  // coupon that nobody has used.
  int32_t account_id = 0, hero_id = 0, used_by = 0;
  KEEPS(account_id, hero_id, used_by)
};
struct OldCoupons {
  std::map<std::string, OldCoupon> coupons;
  BOOK("invitations", coupons)
};

TEST_F(Strangers, PushNoFightOutOfAnothersList) {
  OnTheServer([](World& world, HeroRecord& hero) {
    auto& old = world.Book<OldFights>().fights;
    // One fight against the hero and one that has nothing to do with him. Only the first may turn
    // up in his list.
    old.resize(2);
    old[0].killed_id = hero.id;
  });
  // Reads the world anew from what was saved, so that the old page is taken over as it would be at
  // a start.
  local->ReadAgain();
  OnTheServer([](World& world, HeroRecord& hero) {
    hero.stat->level = 999;  // so it is offered to whoever is as strong
    // Wins so many fights, all of them against the hero or none.
    const auto win = [&](HeroRecord& stranger, bool against_hero, int32_t fights) {
      stranger.stat->level = 999;
      // Offers are limited, so each round asks for new ones and then moves on by a day. After 100
      // days it gives up, and the check below reports what is left.
      for (int32_t day = 0; day < 100 && fights > 0; ++day, world.SkipTime(server::kDay)) {
        const ValueMap lobby =
            *server::RunCommand(world, world.AccountOf(stranger), stranger.id, "/pvp/normal/get_info", {});
        for (const engine::Value& offer : *lobby.FindList("challenger_infos")) {
          const ValueMap rival{{"challenger_id", *offer.Map()->Find("challenger_id")}, {"is_win", 1}};
          // Passes over the offer once enough is won, or if it is the hero where others are
          // wanted, or the other way round.
          if (fights < 1 || (rival.Find("challenger_id")->ToText() == std::to_string(hero.id)) != against_hero)
            continue;
          EXPECT_EQ(Do(world, stranger, "/pvp/normal/begin_challenge", rival), "1");
          EXPECT_EQ(Do(world, stranger, "/pvp/normal/finish_challenge", rival), "1");
          --fights;
        }
      }
      EXPECT_EQ(fights, 0) << "such a rival is not offered";
    };
    win(AddStranger(world, 1), true, 1);
    // 31 fights among others: in one list for all, these would push the hero's fights out.
    win(AddStranger(world, 2), false, 31);
    EXPECT_EQ(Delete(world, AddStranger(world, 1)), "1");
    const auto log = server::RunCommand(world, world.AccountOf(hero), hero.id, "/statistics/pvp", {});
    const engine::ValueList& fights = *log->FindList("result");
    // The old fight and the one of Stranger1, newest first. The name is still there although its
    // owner has been deleted.
    ASSERT_EQ(fights.size(), 2u);
    EXPECT_EQ(fights[0].Map()->Find("killer_name")->ToText(), "Stranger1");
  });
}

TEST_F(Strangers, TakeTheirCouponsWithThem) {
  const auto use = [](World& world, HeroRecord& hero, const std::string& code) {
    return Do(world, hero, "/account/use_friends_coupon", {{"coupon", code}});
  };
  OnTheServer([](World& world, HeroRecord&) {
    const HeroRecord& stranger = AddStranger(world, 1);
    // "OLD" belongs to a stranger who exists. "LOST" gets the same answer as a coupon whose
    // account is removed further below.
    world.Book<OldCoupons>().coupons = {{"OLD", {stranger.account_id, stranger.id}}, {"LOST", {1, 1}}};
  });
  local->ReadAgain();
  OnTheServer([&](World& world, HeroRecord& hero) {
    EXPECT_EQ(use(world, hero, "LOST"), "-1");
    EXPECT_EQ(use(world, hero, "OLD"), "1");
    HeroRecord& other = AddStranger(world, 2);
    // Used once by the hero, so it is refused to the next with a code of its own.
    EXPECT_EQ(use(world, other, "OLD"), "-2");
    const std::string path = "/account/make_friends_coupon";
    const ValueMap made = *server::RunCommand(world, world.AccountOf(other), other.id, path, {});
    // With the whole account its coupon goes too; deleting only the hero, as below, leaves it
    // valid.
    world.RemoveAccount(other.account_id);
    const auto code_in = [](const ValueMap& reply) {
      return reply.FindList("my_coupons")->front().Map()->Find("coupon")->ToText();
    };
    EXPECT_EQ(use(world, AddStranger(world, 3), code_in(made)), "-1");

    // Who has deleted the hero that gave it out gets his gift all the same.
    HeroRecord& deleted = AddStranger(world, 4);
    server::Account& account = world.AccountOf(deleted);
    const std::string code = code_in(*server::RunCommand(world, account, deleted.id, path, {}));
    world.RemoveHero(deleted.id);
    EXPECT_EQ(use(world, AddStranger(world, 3), code), "1");
    // The giver has no hero to write to, so the letter waits with his account.
    EXPECT_EQ(world.Book<server::AccountMail>(account).letters.size(), 1u);
  });
}

TEST_F(Strangers, FillNoWorldWithAccounts) {
  OnTheServer([](World& world, HeroRecord&) {
    // They make a hero, look around, and never come back.
    server::Newcomers many(0);
    for (int32_t i = 0; i < 1500; ++i) {
      const std::string name = "Once" + std::to_string(i);
      server::Account& account = *many.Register(world, name, "10.0.0.1");
      const ValueMap wishes{{"player_name", name}, {"choiceclass", 1}, {"gender", 1}};
      const auto made = server::RunCommand(world, account, 0, "/player/create_v3", wishes);
      server::RunCommand(world, account, 0, "/player/get", {{"player_id", made->Find("result")->ToText()}});
    }
    const size_t came = world.CountAccounts();
    world.SkipTime(4 * server::kDay);
    // Four days later one more comes, and there are fewer accounts than before, even with him
    // counted.
    EXPECT_TRUE(many.Register(world, "today", "10.0.0.1"));
    EXPECT_LT(world.CountAccounts(), came);
    EXPECT_TRUE(world.Find("today"));

    // At most 100 from one address, as the numbers below show.
    server::Newcomers newcomers(100);
    const auto add = [&](const std::string& name) -> HeroRecord& {
      return server::AddNewHero(world, *newcomers.Register(world, name, "10.0.0.1"), name, EClass::Knight);
    };
    // Four who must stay although they have done little: she has some experience, and Dora a
    // letter with a gift.
    add("anna").stat->exp = 1;
    server::SendLetter(world, add("dora").id, server::Letter::Friend, {{server::kSoulStone, 30}});
    Do(world, add("bert"), "/friend/get", {});  // is in his first minutes
    // Begins anew, and has left something at the inn.
    const int32_t carl = add("carl").id;
    server::Account& of_carl = world.AccountOf(*world.PeekHero(carl));
    world.Book<server::Warehouse>(of_carl).stacks.emplace_back();
    world.RemoveHero(carl);

    const size_t before = world.CountAccounts();
    int32_t taken = 0;
    for (int32_t i = 0; i < 15'000; ++i)
      if (newcomers.Register(world, "x" + std::to_string(i), "10.0.0." + std::to_string(2 + i / 1000))) ++taken;
    EXPECT_EQ(taken, 1500);
    // 1500 have come and at most 1000 more are there, so earlier ones with nothing to lose have
    // made way.
    EXPECT_LE(world.CountAccounts(), before + 1000);
    // x14099 is the last to be taken: the last address begins with x14000 and gets a hundred.
    for (const char* user : {"anna", "bert", "carl", "dora", "x14099"}) EXPECT_TRUE(world.Find(user)) << user;
    EXPECT_FALSE(world.Find("x0"));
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
    // He is found by the new name at once, though only the field was changed; case makes no
    // difference.
    EXPECT_TRUE(world.IsNameTaken("somebody") && !world.IsNameTaken("Aldric"));
    // A request that fails is undone as a whole. The next visit must find the old name and level,
    // and no rank or name remembered from this one.
    throw std::runtime_error("never mind");
  });
  OnTheServer([&](World& world, HeroRecord& hero) {
    EXPECT_TRUE(!world.IsNameTaken("somebody") && world.PeekHero("aldric") == &hero);
    EXPECT_NE(rank(world, hero), "1");
    // Changed last and not asked about here, so the next visit shows whether what was kept has
    // been renewed.
    hero.stat->level = 998;
    hero.name = "Nobody";
  });
  OnTheServer([&](World& world, HeroRecord& hero) {
    EXPECT_TRUE(world.IsNameTaken("NOBODY") && !world.IsNameTaken("Aldric"));
    EXPECT_EQ(rank(world, hero), "1");
    // Changes after the questions were asked in the same visit: neither the removed name nor the
    // first rank may be answered from memory.
    world.RemoveHero(world.PeekHero("Maren")->id);
    hero.stat->level = 1;
    EXPECT_NE(rank(world, hero), "1");
    EXPECT_FALSE(world.IsNameTaken("Maren"));
  });
}

}  // namespace
