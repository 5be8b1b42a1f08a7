/*
 * Tries out what reaches the hero from outside the bags, or is put away outside them: letters, the
 * warehouse and the furniture of a house. Most letters are written straight into the server's
 * world, fetched into the client's mirror and then opened or tidied away by a command. The calls
 * on bags() give no answer, so a Settle has to come before their result is read. Counts in the
 * mirror, and at times a full comparison with the server, show that nothing was paid twice or
 * lost.
 */
#include "core/GameOption.h"
#include "core/Handler.h"
#include "core/Messages.h"
#include "game/commands/items/HouseCommands.h"
#include "game/commands/social/MailCommands.h"
#include "game/spare/SupportCommands.h"
#include "records/Mail.h"
#include "records/Stage.h"
#include "server/rules/Post.h"
#include "tests/game/commands/belongings/Belongings.h"

using namespace WebClientController;

namespace {

struct HomeCommands : BelongingsTest {
  // Sends the hero a letter, and gives its id.
  int32_t Post(std::vector<server::Item> items, bool client_knows = true) {
    // The id is that of the last letter only. One call can put two letters in the box, as happens
    // when a skin is traded for medals.
    int32_t id = 0;
    OnTheServer([&](server::World& world, server::HeroRecord& hero) {
      server::SendLetter(world, hero.id, server::Letter::Apology, items);
      id = hero.mails.back()->id;
    });
    // Without this the letter exists on the server alone, as it does when mail arrives during
    // play.
    if (client_knows) Hear<bool>([](auto done) { GetPlayerMail(done); });
    return id;
  }
  bool Take(int32_t letter) {
    return Hear<bool>([&](auto done) { GetItem_InPlayerMail(letter, done); });
  }
};

TEST_F(HomeCommands, ALetterPaysOutOnce) {
  const int64_t gold = hero().gold;
  // Several entries of one kind are added up: item 1 is gold, so 500 and 300 make the 800 checked
  // below. The experience lifts the hero to level 61, and the two tickets bring the count to 52.
  const int32_t letter = Post({{1, 500}, {3, 200'000}, {1, 300}, {2002, 1}, {1341, 2}});
  EXPECT_TRUE(Take(letter));
  EXPECT_FALSE(Take(letter));
  EXPECT_EQ(hero().gold, gold + 800);
  EXPECT_EQ(hero().stat->level, 61);
  EXPECT_EQ(hero().skins.back()->skin_id, 2002);
  EXPECT_EQ(hero().stages_extra_enter_ticket->stage_limit_ticket, 52);

  EXPECT_TRUE(Take(Post({{99, 7}, {kPotion, 50}}, false))) << "what the client has no letter of, it reloads";
  Settle();
  EXPECT_EQ(Count(kPotion), 110);

  FillBags();
  // One thing without room holds back the whole letter, even the gold that needs no slot.
  EXPECT_FALSE(Take(Post({{1, 5}, {11000, 1}})));
}

TEST_F(HomeCommands, ASkinComesOnceAndThenAsMedals) {
  constexpr int32_t kSkin = 2016, kMedal = 6, kPriceOfSkin = 600;
  const int32_t had = Count(kMedal);
  const int32_t first = Post({{kSkin, 1}});
  // This one call makes two letters: the skin is already promised by the first, so it turns into
  // medals in a letter of its own, ahead of the one with the gold.
  const int32_t rest = Post({{1, 5}, {kSkin, 1}});
  // This refers into the mirror's list of mails, so the id is read from it before anything is
  // taken and the list can change.
  const auto& traded_in = hero().mails.at(hero().mails.size() - 2);
  EXPECT_EQ(traded_in->item_id, kMedal) << "while the first waits to be opened";
  EXPECT_NE(traded_in->message, hero().mails.back()->message) << "the rest keeps its words";
  EXPECT_TRUE(Take(traded_in->id));
  EXPECT_TRUE(Take(rest));
  EXPECT_TRUE(Take(first));
  EXPECT_EQ(Count(kMedal), had + kPriceOfSkin);
  EXPECT_EQ(std::ranges::count(hero().skins, kSkin, &DBGame_tb_player_skin::skin_id), 1);

  const int32_t old = Post({{1, 1}});
  // Changing the item on the server goes past SendLetter, which would have traded the skin for
  // medals at once. So the trade has to happen when the letter is opened, and 600 more medals make
  // 1200.
  OnTheServer([](server::World&, server::HeroRecord& hero) { hero.mails.back()->item_id = kSkin; });
  Play("Aldric");
  EXPECT_TRUE(Take(old));
  EXPECT_EQ(Count(kMedal), had + 2 * kPriceOfSkin) << "for one from before they were traded in";
}

TEST_F(HomeCommands, WhetstonesThatAreGivenAwaySuitWhatTheHeroWears) {
  constexpr int32_t kPlainWhetstone = 1380, kForLevel60 = 1382;
  const int32_t had = Count(kForLevel60);
  EXPECT_TRUE(Take(Post({{kPlainWhetstone, 3}})));
  // All three arrive as the kind for level 60, and none stays behind as the plain kind.
  EXPECT_EQ(Count(kForLevel60), had + 3);
  EXPECT_EQ(Count(kPlainWhetstone), 0);
}

TEST_F(HomeCommands, TidyingTakesAllAndKeepsWhatPeopleWrote) {
  // At level 100 experience still has to be added up. The sum is beyond 4,294,967,295, so a 32-bit
  // number anywhere on the way would spoil it.
  Arrange([](server::World&, server::HeroRecord& hero) { hero.stat->level = 100, hero.stat->exp = 5'000'000'000; });
  EXPECT_TRUE(Hear<bool>([](auto done) { ClearMailBox(true, true, true, done); }));
  // What stays is the unread welcome and the letter that a person wrote.
  ASSERT_EQ(hero().mails.size(), 2u);
  EXPECT_EQ(hero().mails[1]->title, "Supper?");
  EXPECT_EQ(hero().stat->exp, 5'000'000'500);
  // With nothing left to take the command answers false, though nothing went wrong.
  EXPECT_FALSE(Hear<bool>([](auto done) { ClearMailBox(true, true, true, done); }));
  const int32_t welcome = hero().mails[0]->id;
  EXPECT_TRUE(Hear<bool>([&](auto done) { ReadPlayerMail(welcome, done); }));
  EXPECT_TRUE(Hear<bool>([](auto done) { ClearMailBox(true, true, true, done); }));
  // Once read, the welcome is cleared away, while the personal letter outlives this too.
  EXPECT_EQ(hero().mails.size(), 1u);
}

TEST_F(HomeCommands, APetFromTheEndOfTheTaleStaysForAYearAndADay) {
  constexpr int32_t kOwl = 9103;
  EXPECT_TRUE(Take(Post({{kOwl, 1}})));
  Hear<bool>([](auto done) { GetPlayerPets(done); });
  const auto owl = std::ranges::find(hero().pets, kOwl, &DBGame_tb_player_pet::pet_id);
  ASSERT_NE(owl, hero().pets.end());
  // A year and a day is 365 + 1 days, give or take an hour.
  EXPECT_NEAR((*owl)->remainsec, 366 * server::kDay, server::kHour);
}

TEST_F(HomeCommands, TidyingLeavesNoticesUntilTheyAreRead) {
  // A letter without items is a notice: there is nothing to take out of it, so only reading
  // settles it.
  const int32_t notice = Post({});
  // This tidies first and then looks, so the first call is itself the attempt that must spare the
  // notice. The command's answer is left aside, as only the letter matters here.
  const auto is_there = [&] {
    Hear<bool>([](auto done) { ClearMailBox(true, true, true, done); });
    return std::ranges::count(hero().mails, notice, &DBGame_tb_mail::id) == 1;
  };
  EXPECT_TRUE(is_there());
  EXPECT_TRUE(Hear<bool>([&](auto done) { ReadPlayerMail(notice, done); }));
  EXPECT_FALSE(is_there());
}

TEST_F(HomeCommands, TidyingReachesTheWardrobeAndLeavesWhatHasNoRoom) {
  constexpr int32_t kCostume = 2004;
  const auto tidy = [&] { return Hear<bool>([](auto done) { ClearMailBox(true, true, true, done); }); };
  Post({{kCostume, 1}, {ItemId::kEntryTicket, 2}, {ItemId::kMopUpTicket, 3}});
  EXPECT_TRUE(tidy());
  // There is no Reload before this, so the tidying itself must have put the costume and the
  // tickets into the mirror.
  EXPECT_EQ(DifferencesFromServer(*local), "");
  EXPECT_EQ(std::ranges::count(hero().skins, kCostume, &DBGame_tb_player_skin::skin_id), 1);

  FillBags();
  const int32_t letter = Post({{11000, 1}});
  // The tidying is refused for want of room, and the letter must stay with its item for later.
  EXPECT_FALSE(tidy());
  EXPECT_EQ(std::ranges::count(hero().mails, letter, &DBGame_tb_mail::id), 1);
}

TEST_F(HomeCommands, AFullBoxKeepsWhatStillHoldsSomething) {
  const int32_t letter = Post({{1, 5}}, false);
  // With these there are more than 110 letters. The box is cut down below that number, and the
  // oldest of this batch must survive because it still holds gold.
  for (int32_t more = 0; more < 110; ++more) Post({}, false);
  Hear<bool>([](auto done) { GetPlayerMail(done); });
  EXPECT_LT(hero().mails.size(), 110u);
  EXPECT_TRUE(Take(letter));
}

TEST_F(HomeCommands, ANewLetterIsToldOfOnce) {
  struct Badge : ObserverSystem::Listener {
    void OnEvent(const ObserverSystem::Msg::Base&) override { ++lit; }
    int32_t lit = 0;
  } badge;
  ObserverSystem::Handler::RegListner(&badge, EType::OnHUDNotice);
  // Letters from before are fetched first, so that they don't count as new.
  Hear<bool>([](auto done) { GetPlayerMail(done); });
  Post({{1, 5}}, false);
  // The second round tells of the same letter again and must not light the badge a second time, so
  // the count stays at 1.
  for (int32_t times = 0; times < 2; ++times) {
    TellOfNewLetters();
    Settle();
    EXPECT_EQ(badge.lit, 1);
  }
}

TEST_F(HomeCommands, HeroesWriteToEachOther) {
  // One unknown name refuses the whole letter, so Maren gets none either. The single sent letter
  // below confirms it.
  EXPECT_FALSE(Hear<bool>([](auto done) { SendMail("maren, Nobody", "Hello", "Anyone?", done); }));
  // The address works in spite of the space, the small letter and the comma at the end. The title
  // imitates the form of the server's own and must not arrive that way, while the message stays as
  // written.
  EXPECT_TRUE(Hear<bool>([](auto done) { SendMail(" maren,", R"({"title":"51"})", "{0}: I <3 soup", done); }));
  EXPECT_TRUE(Hear<bool>([](auto done) { GetPlayerSendedMail(done); }));
  EXPECT_EQ(hero().sended_mails.size(), 1u);
  Play("Maren");
  const DBGame_tb_mail& letter = *hero().mails.back();
  EXPECT_EQ(letter.sender_name, "Aldric");
  EXPECT_NE(letter.title.front(), '{') << "nobody writes in the server's name";
  EXPECT_EQ(letter.message, "{0}: I <3 soup");
  // The id is copied while the letter exists, since it is still needed after the letter has been
  // deleted.
  const int32_t id = letter.id;
  ReadPlayerMail(id, {});
  Settle();
  EXPECT_TRUE(letter.read) << "whoever listens";
  DeletePlayerMail(id, {});
  Settle();
  EXPECT_FALSE(std::ranges::count(hero().mails, id, &DBGame_tb_mail::id));
  EXPECT_FALSE(Hear<bool>([&](auto done) { ReadPlayerMail(id, done); }));
}

TEST_F(HomeCommands, TheWarehouseIsSharedByTheAccountsHeroes) {
  bags().RequestPacket_PutWarehouse(SlotOf(kPotion), 10);
  Settle();
  bags().RequestPacket_PutWarehouse(SlotOf(kPotion), 5);
  Settle();
  EXPECT_EQ(DifferencesFromServer(*local), "");
  Play("Maren");
  // The 10 and the 5 lie in one slot as a single stack of 15, and another hero of the account
  // finds it there.
  ASSERT_EQ(bags()._warehouse_slots.size(), 1u);
  bags().RequestPacket_GetWarehouse(bags()._warehouse_slots[0], 15);
  Settle();
  // Maren's own 60 potions and the 15 from the warehouse.
  EXPECT_EQ(Count(kPotion), 75);
  EXPECT_TRUE(bags()._warehouse_slots.empty());
}

TEST_F(HomeCommands, AHouseHasCasesAndABed) {
  // There is no house yet, so the sleep is refused, and the client must not note a time for it.
  EXPECT_FALSE(Hear<bool>([](auto done) { House_Sleep(done); })) << "a refusal is no sleep";
  EXPECT_EQ(GameOption::Instance()._sleep_time, 0);
  EXPECT_TRUE(Hear<bool>([](auto done) { House_BuyHouse(1, done); }));
  // The house comes without a case, so there are no slots until one is bought.
  EXPECT_TRUE(bags()._house_decocase_slots.empty());
  EXPECT_TRUE(Hear<bool>([](auto done) { House_BuyDecocase(done); }));
  Reload();
  EXPECT_EQ(account().Cash(), 20'000 - 600);

  bags().RequestPacket_PutHouseDecocase(SlotOf(kCoat));
  Settle();
  // The coat is moved from place 0 to 7 and fetched from there without a pause, so the second
  // request relies on the first having been applied to the slots already.
  bags().RequestPacket_Swap(bags()._house_decocase_slots[0], bags()._house_decocase_slots[7]);
  bags().RequestPacket_GetHouseDecocase(bags()._house_decocase_slots[7]);
  Settle();
  EXPECT_EQ(Count(kCoat), 1);

  EXPECT_TRUE(Hear<bool>([](auto done) { House_Sleep(done); }));
  EXPECT_EQ(hero().buffs.size(), 1u);
  // Forgetting the time makes the client look freshly started, so the refusal has to come from the
  // server.
  GameOption::Instance()._sleep_time = 0;
  EXPECT_FALSE(Hear<bool>([](auto done) { Inn_Sleep(done); })) << "the server knows better than a restarted client";
  // After two hours sleep is allowed again, and the inn follows the same clock as the bed at home.
  SkipTime(2 * server::kHour);
  EXPECT_TRUE(Hear<bool>([](auto done) { Inn_Sleep(done); }));
}

TEST_F(HomeCommands, BooksAreShelvedMovedAndTakenBack) {
  constexpr int32_t kBook = 8019;
  House_BuyHouse(1, {});
  House_BuyBookcase({});
  Give(kBook, 1);
  // With the one just given there are two books. They go on the shelves one at a time, leaving 1
  // and then 0 in the bags.
  for (const int32_t left : {1, 0}) {
    bags().RequestPacket_PutHouseBookcase(SlotOf(kBook));
    Settle();
    EXPECT_EQ(Count(kBook), left);
  }
  const auto& shelves = bags().pHouseBookcaseSlots();
  bags().RequestPacket_Swap(shelves.at(0), shelves.at(5));
  bags().RequestPacket_GetHouseBookcase(shelves.at(5));
  Settle();
  // Only the book that was moved to place 5 comes back, and the other stays on its shelf.
  EXPECT_EQ(Count(kBook), 1);
}

TEST_F(HomeCommands, ALetterToTheAccountPaysTheHeroWhoOpensIt) {
  OnTheServer([](server::World& world, server::HeroRecord& hero) {
    // The letter goes to the account and not to a hero's id. It is sent while another hero is
    // played, and the potions land in the bags of Maren, who opens it.
    server::SendLetter(world, world.AccountOf(hero), server::Letter::Apology, {{kPotion, 5}});
  });
  Play("Maren");
  const int32_t potions = Count(kPotion);
  EXPECT_TRUE(Hear<bool>([](auto done) { GetAccountMail(done); }));
  const int32_t letter = account().mails.back()->id;
  EXPECT_TRUE(Hear<bool>([&](auto done) { GetItem_InAccountMail(letter, done); }));
  EXPECT_FALSE(Hear<bool>([&](auto done) { GetItem_InAccountMail(letter, done); }));
  EXPECT_EQ(Count(kPotion), potions + 5);
  EXPECT_TRUE(Hear<bool>([&](auto done) { DeleteAccountMail(letter, done); }));
}

TEST_F(HomeCommands, TheSupportsCheckFindsBagsAndWarehouseInOrder) {
  bags().RequestPacket_PutWarehouse(SlotOf(kPotion), 1);
  // The log is captured before the check starts. The check has no callback, so its lines in the
  // log are the only sign that it has finished.
  const engine::LogCapture log;
  Check_Inventory();
  Settle();
  EXPECT_TRUE(log.Contains("CHECK INVENTORY DONE") && log.Contains("CHECK WAREHOUSE DONE"));
}

}  // namespace
