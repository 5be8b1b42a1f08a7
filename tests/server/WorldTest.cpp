/*
 * Opens worlds on SQLite files in a folder of each test's own and checks what is there when they
 * are opened again. A killed server is played by copying the file and its write-ahead log while
 * the world is still open, a full disk by a limit on file sizes, and damage by changing bytes
 * between two openings. Scopes matter throughout: a world writes its last and lets go of its file
 * when it is destroyed, so blocks and lambdas decide what the next one finds. The later tests do
 * the same with a whole server and a client that talks to it.
 */
#include <csignal>
#include <filesystem>
#include <sqlite3.h>
#include <sys/resource.h>

#include "core/UtilsCipher.h"
#include "engine/storage/Files.h"
#include "enums/Combat.h"
#include "game/commands/items/MarketCommands.h"
#include "game/commands/social/MailCommands.h"
#include "records/Channel.h"
#include "records/Mail.h"
#include "server/rules/NewHero.h"
#include "server/shops/Market.h"
#include "tests/game/OnServer.h"

namespace {

using server::World;

// Named after the running test, so that tests share no files. What an earlier run left is removed,
// but the folder is not made here: whoever needs it before a world is opened has to make it
// himself.
std::string FreshFolder() {
  const std::string folder =
      testing::TempDir() + "worlds/" + testing::UnitTest::GetInstance()->current_test_info()->name();
  std::filesystem::remove_all(folder);
  return folder;
}

// A page for these tests only, with a number and a nested map of items, so that both plain and
// deep contents go through the file. BOOK gives its name there and the fields that are saved.
struct Wishes {
  int64_t coins = 0;
  std::map<std::string, std::vector<server::Item>> granted;
  BOOK("wishes", coins, granted)
};
struct MoreWishes : Wishes {
  int32_t today = 0;
};
// Two fields come from the base and one is its own, which makes three.
static_assert(server::CountFields<MoreWishes>() == 3, "or what a page has from a base could be left unnamed");

// While it lives no file grows beyond so many bytes, as on a disk without a free one.
struct FullDisk {
  // Only the soft limit is lowered. The hard one stays as it was, since a process without
  // privileges could not raise it again afterwards. The limit holds for the whole process, not
  // just for the world's file.
  explicit FullDisk(rlim_t room = 0) {
    getrlimit(RLIMIT_FSIZE, &usual);
    const rlimit little{room, usual.rlim_max};
    setrlimit(RLIMIT_FSIZE, &little);
  }
  // The limit goes first. With the signal's usual handling back before it, a write in between
  // could end the process.
  ~FullDisk() {
    setrlimit(RLIMIT_FSIZE, &usual);
    std::signal(SIGXFSZ, previous);
  }
  // Members are set up before the constructor's body, so the signal is already ignored when the
  // limit comes into force. Otherwise the first write beyond it would kill the tests instead of
  // failing with an error.
  void (*previous)(int) = std::signal(SIGXFSZ, SIG_IGN);
  rlimit usual{};
};

struct WorldFile : testing::Test {
  WorldFile() { TableFolder::ReadAll(); }
  const std::string path = FreshFolder() + "/world.sqlite";
};

TEST_F(WorldFile, HasAllThatWasAnsweredAlsoWhenItsServerWasKilled) {
  const std::string copy = path + ".as-if-killed";
  {
    World world(path);
    ASSERT_TRUE(world.Transact([&] {
      auto& hero = server::AddNewHero(world, world.Register("anna"), "Anna", EClass::Knight);
      // More than 32 bits can hold, so a number cut short on its way through the file would show.
      world.Book<Wishes>(hero) = {5'000'000'000, {{"sword", {server::MakeItem(world.random, 16210)}}}};
      world.Book<Wishes>(7).coins = 7;
      world.Book<Wishes>(8).coins = 8;
    }));
    // In a transaction of its own, so that page 7 has been written before it is torn out, and its
    // removal has to be written too.
    ASSERT_TRUE(world.Transact([&] { world.TearOut<Wishes>(7); }));
    // Copied while the world is open, before its destructor can tidy up. What was committed may
    // still be only in the log, so the copy needs both files.
    std::filesystem::copy(path, copy);
    std::filesystem::copy(path + "-wal", copy + "-wal");
  }
  World world(copy);
  EXPECT_EQ(world.Mishap(), "");
  world.Transact([&] {
    ASSERT_TRUE(world.Find("anna"));
    const auto& hero = *world.Find("anna")->heroes.begin()->second;
    EXPECT_EQ(world.Peek<Wishes>(hero)->coins, 5'000'000'000);
    EXPECT_TRUE(world.Peek<Wishes>(hero)->granted.at("sword").at(0).options->is_sealed);
    // Of the pages 7 and 8 only 8 is left. The hero's own page is not counted among these.
    ASSERT_EQ(world.Pages<Wishes>().size(), 1u);
    // A world that began to count anew after loading would give the hero's id to something else.
    EXPECT_GT(world.NextId(), hero.id);
  });
}

TEST_F(WorldFile, KnowsWhoWasLoggedInAtItsLastEndAndHoldsNoSecret) {
  const std::string killed = path + ".as-if-killed", copy = path + ".copy";
  World::Secrets anna;
  std::string former_token;
  {
    World world(path);
    world.KeepLogins("key");
    world.Transact([&] {
      server::Account& account = world.Register("anna");
      anna = world.Login(account);
      // The token of the login goes to former_token and the renewed one takes its place, so that
      // both can be looked for in the file.
      former_token = std::exchange(anna.token, world.RenewToken(account));
    });
    // The line is still found by the token it had before. Its last answer now holds the new token,
    // which is one more way for a secret to get into the file.
    World::Session& session = *world.FindLine(former_token, anna.cookie);
    session.last_answer = anna.token;
    session.tells_token = true;
  }
  // Read only after the world is closed, when the logins have been written. That "account/login"
  // is found shows that there is something of them in the file, so the secrets are not missing
  // merely because nothing was kept.
  const std::string file(engine::AsText(*engine::ReadFile(path)));
  EXPECT_NE(file.find("account/login"), std::string::npos);
  for (const std::string& secret : {anna.token, former_token, anna.cookie})
    EXPECT_EQ(file.find(secret), std::string::npos);
  EXPECT_EQ(std::filesystem::status(path).permissions() & std::filesystem::perms(077), std::filesystem::perms::none)
      << "others read there by which device's id Anna is known";
  EXPECT_TRUE(server::Storage::BackUp(path, copy));

  // Starts a world on the file, asks whether the login is known, and ends it in the usual way,
  // which keeps the login for the next start. On the main file it also takes a copy just after the
  // start, as a server killed from then on would leave it. So the first call with path has to come
  // before the one with killed.
  const auto is_in = [&](const std::string& file, const std::string& token, const std::string& cookie,
                         const char* key = "key") {
    World world(file);
    world.KeepLogins(key);
    if (file == path)
      for (const char* part : {"", "-wal"})
        std::filesystem::copy(path + part, killed + part, std::filesystem::copy_options::overwrite_existing);
    bool found = false;
    EXPECT_TRUE(world.Transact([&] { found = world.FindSession(token, cookie) != nullptr; }));
    return found;
  };
  EXPECT_TRUE(is_in(path, anna.token, anna.cookie));
  EXPECT_FALSE(is_in(killed, anna.token, anna.cookie)) << "a login is good for one start";
  EXPECT_FALSE(is_in(copy, anna.token, anna.cookie)) << "the game must load what a backup holds";
  EXPECT_FALSE(is_in(path, former_token, anna.cookie));
  EXPECT_FALSE(is_in(path, anna.token, "session=made up"));
  EXPECT_TRUE(is_in(path, anna.token, anna.cookie)) << "also if he has asked for nothing in between";
  EXPECT_FALSE(is_in(path, anna.token, anna.cookie, "another key")) << "that keeps people out";
}

TEST_F(WorldFile, ATransactionThatFailsLeavesNothingAndOneThatReadsWritesNothing) {
  engine::LogCapture log;
  World world(path);
  int32_t id = 0;
  world.Transact([&] { id = server::AddNewHero(world, world.Register("anna"), "Anna", EClass::Knight).id; });
  // Changes a hero, adds a page and an account and removes the hero before it throws, so that each
  // kind of change has to be taken back.
  EXPECT_FALSE(world.Transact([&] {
    world.FindHero(id)->gold = 100;
    world.Book<Wishes>().coins = 1;
    world.Register("bert");
    world.RemoveHero(id);
    throw std::runtime_error("a command went wrong");
  }));
  // Measured after the failed transaction. The reading one and the refused one below must not add
  // a byte to it.
  const auto written = std::filesystem::file_size(path + "-wal");
  world.Transact([&] {
    EXPECT_EQ(world.FindHero(id)->gold, 0);
    // The account's list and the world's own search must lead to the same hero again, not to two
    // copies of him.
    EXPECT_EQ(world.Find("anna")->heroes.Find(id), world.FindHero(id));
    EXPECT_FALSE(world.Find("bert") || world.Peek<Wishes>());
  });
  EXPECT_FALSE(world.Transact([&] { world.FindHero(id)->gold = 100; }, false)) << "it may only ask";
  EXPECT_EQ(world.PeekHero(id)->gold, 0);
  EXPECT_EQ(std::filesystem::file_size(path + "-wal"), written);
}

TEST_F(WorldFile, KeepsNothingOfADeletedHero) {
  World world(path);
  world.Transact([&] {
    auto& hero = server::AddNewHero(world, world.Register("anna"), "Anna", EClass::Knight);
    // A copy, because the reference is of no use once the hero is removed, while his id and record
    // are still needed to ask for him.
    const server::HeroRecord copy = hero;
    world.Book<Wishes>(hero).coins = 1;
    world.RemoveHero(copy.id);
    EXPECT_FALSE(world.PeekHero(copy.id) || world.Peek<Wishes>(copy));
  });
}

TEST_F(WorldFile, IsLeftAloneBySecondGame) {
  engine::LogCapture log;
  // Opened in this order, so the second is the one that finds the file taken. It can still be
  // played in, but must not mistake a file in use for a damaged one and set it aside.
  World first(path), second(path);
  EXPECT_EQ(first.Mishap(), "");
  EXPECT_NE(second.Mishap().find("in use"), std::string::npos);
  EXPECT_TRUE(second.Transact([&] { second.Register("anna"); }));
  EXPECT_FALSE(std::filesystem::exists(path + ".damaged"));
}

TEST_F(WorldFile, IsReadAlsoWithAColumnOfALaterVersion) {
  // Each call opens the file, adds one and closes it again, so the result tells whether the last
  // call's page was read. After the column is added, 2 shows that the old page was read and 3 that
  // it could also be written.
  const auto count = [&] {
    World world(path);
    EXPECT_EQ(world.Mishap(), "");
    world.Transact([&] { ++world.Book<Wishes>(7).coins; });
    return world.Peek<Wishes>(7)->coins;
  };
  count();
  sqlite3* file = nullptr;
  sqlite3_open(path.c_str(), &file);
  EXPECT_EQ(sqlite3_exec(file, "ALTER TABLE pages ADD COLUMN mood TEXT", nullptr, nullptr, nullptr), SQLITE_OK);
  sqlite3_close(file);
  EXPECT_EQ(count(), 2);
  EXPECT_EQ(count(), 3);
}

TEST_F(WorldFile, IsBackedUpWhileItIsPlayedIn) {
  const std::string copy = path + ".copy";
  World world(path);
  const auto wish = [&] { return world.Transact([&] { ++world.Book<Wishes>(7).coins; }); };
  // The second round backs up over the copy of the first, which must then hold 2 and not 1. The
  // backup's world ends with each round and so lets go of the copy.
  for (const int64_t coins : {1, 2}) {
    EXPECT_TRUE(wish());
    EXPECT_TRUE(server::Storage::BackUp(path, copy));
    World backup(copy);
    EXPECT_EQ(backup.Mishap(), "");
    ASSERT_TRUE(backup.Peek<Wishes>(7));
    EXPECT_EQ(backup.Peek<Wishes>(7)->coins, coins);
  }
  EXPECT_TRUE(wish());
}

TEST_F(WorldFile, IsNotBegunAnewWhereItIsALinkToADiskThatIsNotThere) {
  const engine::LogCapture log;
  engine::MakeFolderOf(path);
  // The link's target does not exist, nor does its folder, like a disk that is not mounted. A
  // world begun anew in place of the link would hide the real one once the disk is back.
  std::filesystem::create_symlink(path + ".disk/world.sqlite", path);
  EXPECT_NE(World(path).Mishap(), "");
  EXPECT_TRUE(std::filesystem::is_symlink(path));
}

TEST_F(WorldFile, TellsOfDamageThatOnlyItsChecksumsShow) {
  const engine::LogCapture log;
  // Turns "sword" into "rword", which is text as good as before, so nothing but a checksum can
  // tell. If the word were not in the file, at() would throw and the test would not pass by
  // chance.
  const auto flip_a_bit = [](std::string& file) { file.at(file.find("sword")) ^= 1; };
  // SQLite takes a file of no length for a new, empty database, so this damage has to be noticed
  // by the world itself.
  const auto cut_off = [](std::string& file) { file.clear(); };
  for (const std::function<void(std::string&)>& damage : {std::function<void(std::string&)>(flip_a_bit), {cut_off}}) {
    {
      World world(path);
      world.Transact([&] { world.Book<Wishes>(7).granted["sword"] = {}; });
    }
    std::string file(engine::AsText(*engine::ReadFile(path)));
    damage(file);
    engine::WriteFile(path, engine::AsBytes(file));
    World world(path);
    EXPECT_NE(world.Mishap().find("damaged"), std::string::npos);
    EXPECT_FALSE(world.Peek<Wishes>(7));
  }
}

TEST_F(WorldFile, TellsThatNothingCanBeSavedUntilItCan) {
  const engine::LogCapture log;
  // With no room at all the first byte fails. With 200,000 bytes the file can be begun, but the
  // text of 400,000 cannot be finished, so the failure comes halfway.
  constexpr rlim_t kNothing = 0, kTooLittle = 200'000;
  for (const rlim_t room : {kNothing, kTooLittle}) {
    World world(path + std::to_string(room));
    const auto write = [&] {
      return world.Transact([&] {
        ++world.Book<Wishes>(7).coins;
        world.Book<Wishes>(7).granted[std::string(2 * kTooLittle, 'x')] = {};
      });
    };
    std::optional<FullDisk> full(std::in_place, room);
    // The outcome is only kept here and checked once the limit is lifted, because the test's own
    // output may go to a file as well.
    const bool was_written = write();
    // Looking while the disk is still full must not take the message back.
    world.LookForRoom();
    full.reset();
    EXPECT_FALSE(was_written);
    EXPECT_NE(world.Mishap(), "");
    world.LookForRoom();
    EXPECT_EQ(world.Mishap(), "") << "nobody has to write for that";
    EXPECT_TRUE(write());
    // Had the failed write left its addition in memory, this would be 2.
    EXPECT_EQ(world.Peek<Wishes>(7)->coins, 1);
  }
}

TEST_F(WorldFile, IsShownOnAFullDiskAndWrittenAgainOnceThereIsRoom) {
  const engine::LogCapture log;
  const std::string killed = path + ".as-if-killed";
  {
    World world(path);
    world.Transact([&] { world.Book<Wishes>(7).coins = 7; });
    std::filesystem::copy(path, killed);
    std::filesystem::copy(path + "-wal", killed + "-wal");
  }
  // A file closed in the usual way, one with its log still beside it, and one that does not exist
  // yet. The first two must show their page though nothing can be written, the third has none to
  // show.
  for (const std::string& file : {path, killed, path + ".new"}) {
    std::optional<FullDisk> full(std::in_place);
    World world(file);
    const auto write = [&] { return world.Transact([&] { ++world.Book<Wishes>(7).coins; }); };
    const bool was_written = write();
    full.reset();
    EXPECT_FALSE(was_written);
    EXPECT_NE(world.Mishap().find("disk is full"), std::string::npos) << world.Mishap();
    const bool is_new = file.ends_with("new");
    ASSERT_EQ(world.Peek<Wishes>(7) != nullptr, !is_new) << file;
    EXPECT_FALSE(is_new && std::filesystem::exists(file)) << "the next start would take it for damaged";
    EXPECT_TRUE(write());
    EXPECT_EQ(world.Mishap(), "");
    EXPECT_TRUE(server::Storage::BackUp(file, path + ".copy"));
    // The old files held 7 and the new one nothing, and only the second write counts, which makes
    // 8 and 1. A failed write that was kept would make it 9 and 2.
    EXPECT_EQ(World(path + ".copy").Peek<Wishes>(7)->coins, is_new ? 1 : 8);
  }
}

TEST_F(WorldFile, IsNotWrittenOverByOneThatBeganOnAFullDiskBeforeItCame) {
  const engine::LogCapture log;
  const std::string mounted = path + ".mounted";
  const auto wish = [](World& world) { return world.Transact([&] { ++world.Book<Wishes>(7).coins; }); };
  {
    World world(mounted);
    wish(world);
    wish(world);
  }
  {
    std::optional<FullDisk> full(std::in_place);
    World world(path);
    full.reset();
    // There is room again, but now a file lies where there was none when this world began. Writing
    // would replace the 2 coins in it with a world that never read them, so the write is refused
    // and the mishap stays.
    std::filesystem::rename(mounted, path);
    EXPECT_FALSE(wish(world));
    world.LookForRoom();
    EXPECT_NE(world.Mishap(), "");
  }
  // Opened after the other world has ended, so this also covers what that one does when it closes.
  const World world(path);
  ASSERT_TRUE(world.Peek<Wishes>(7));
  EXPECT_EQ(world.Peek<Wishes>(7)->coins, 2);
}

// Hands the server a folder, so that StartServer finds the same world again within a test.
struct KeptWorld : OnServer {
  KeptWorld() : OnServer(FreshFolder()) {}
};

TEST_F(KeptWorld, SurvivesARestart) {
  Give(16210, 1, R"({"reinforce_level": 3})");
  Hear<bool>([](auto done) { WebClientController::ClearMailBox(true, true, false, done); });
  Play("Aldric");
  // The client's hero from before the restart. Play fills in a new one from the server's answer,
  // and the two are compared key by key.
  const auto before = GlobalData::Instance()._selected_player;
  const int32_t cash = account().Cash();

  StartServer();
  EXPECT_EQ(GlobalData::Instance()._database->players.size(), 2u);
  Play("Aldric");
  EXPECT_EQ(account().Cash(), cash);
  const engine::ValueMap was = before->ToMap(), is = hero().ToMap();
  for (const char* key :
       {"gold", "stat", "inventory", "equipment", "mails", "skills", "perks", "stages", "collection_item"})
    EXPECT_TRUE(*was.Find(key) == *is.Find(key)) << key;
}

TEST_F(KeptWorld, ShowsTheHeroesOfADayAgoOnAFullDiskAndDoesNothingByHalves) {
  const engine::LogCapture log;
  const auto knows_player = [this] { return Ask("/account").Contains("player_id"); };
  const auto count_heroes = [this] {
    const engine::ValueMap reply = Ask("/players");
    return reply.FindList("players") ? reply.FindList("players")->size() : 0;
  };
  // The next day, so that choosing a hero is his first visit of the day and has something to
  // write, which the full disk prevents.
  server::PretendTime(server::kWednesdayNoon + server::kDay);
  must_agree = false;
  std::optional<FullDisk> full(std::in_place);
  const bool is_in = Hear<bool>([](auto done) { WebClientController::Login(done); });
  const size_t heroes = count_heroes();
  const int32_t maren = GlobalData::Instance()._database->players.begin()->first;
  const engine::ValueMap choice{{"player_id", Utils::Encrypt(engine::Format(R"({"player_id": "{0}"})", maren),
                                                             GlobalData::Instance()._encrypt_key2)
                                                  .value_or("")}};
  // A choice brings a new token. Since it fails as a whole, the token in use must go on being
  // good, which the next request shows.
  const bool is_chosen = Ask("/player/select_v2", choice).Contains("token");
  const bool is_known = knows_player();
  full.reset();
  EXPECT_TRUE(is_in);
  EXPECT_EQ(heroes, 2u);
  EXPECT_FALSE(is_chosen) << "that would have been the first time today";
  EXPECT_TRUE(is_known) << "nothing has come of the choice, the new token neither";
  EXPECT_TRUE(Ask("/player/select_v2", choice).Contains("token"));
}

TEST_F(KeptWorld, PaysForAllThatWasSoldBeforeARestart) {
  constexpr int32_t kSales = 120;  // more than the list of what is to be collected holds
  for (int32_t sale = 0; sale < kSales; ++sale)
    OnTheServer([](server::World& world, server::HeroRecord& hero) {
      server::AddListing(world, hero, server::MakePlainItem(1001), 1000, world.clock.Now());
      // The listing just added is the last of its pages, so back() is the one that Maren buys.
      server::Sell(world, world.Pages<server::Listing>().back()->id, *world.PeekHero("Maren"), 1);
    });
  StartServer();
  Play("Aldric");
  using Gold = std::optional<int64_t>;
  // No answer counts as 0 and fails the check below. The 120 sales at 1000 come to 120,000, of
  // which more than 90,000 must arrive.
  const int64_t proceeds = Hear<Gold>([](auto done) { WebClientController::Market_GetAllPayments(done); }).value_or(0);
  EXPECT_GT(proceeds, 750 * kSales) << "all, less the fee";
  hero().gold += proceeds;
}

TEST_F(KeptWorld, ADamagedFileIsSetAsideWithAWordToThePlayer) {
  engine::LogCapture log;
  // Spells out the folder that FreshFolder makes from the test's name, so the two have to be
  // renamed together.
  const std::string path = testing::TempDir() + "worlds/ADamagedFileIsSetAsideWithAWordToThePlayer/wickhollow.sqlite";
  // An odd sum, by which the old world can be told from a new one, whose gold is a round thousand.
  Give(1, 123);
  // Ends the server first, so that the file is complete and nobody writes to it while it is being
  // damaged.
  local.reset();
  engine::Bytes damaged = *engine::ReadFile(path);
  // The first 4096 bytes stay as they are, SQLite's header among them, so the file still looks
  // like a database and the damage lies further in.
  std::fill(damaged.begin() + 4096, damaged.begin() + 20'000, 0x5A);
  engine::WriteFile(path, damaged);

  StartServer();
  Play("Aldric");
  EXPECT_EQ(hero().gold % 1000, 0) << "a new world";
  EXPECT_EQ(engine::ReadFile(path + ".damaged"), damaged);
  Hear<WebClient::Loaded>([](auto done) { WebClient::Instance().LoadConfig(done); });
  EXPECT_NE(GlobalData::Instance()._database->cmsDB->Config("noti_en").find("damaged"), std::string::npos);
}

}  // namespace
