/*
 * Plays the start of the game with a WebClient and a LocalServer that talk over HTTP, from loading
 * the server list to choosing a hero. Begin runs the fixed order that most tests need: find the
 * servers, get a token, sign in, register, log in. Calls with callbacks become plain return values
 * through Await, which runs frames until the answer is there. The hooks note errors and returns to
 * the logo in events, so an empty events means that the player saw no trouble. Tests change the
 * server through Misbehave and Visit.
 */
#include "core/ScriptExtensions.h"
#include "core/UtilsCipher.h"
#include "data/GlobalData.h"
#include "data/records/NewRecords.h"
#include "data/tables/TableFolder.h"
#include "engine/core/Engine.h"
#include "engine/core/Log.h"
#include "engine/device/SignIn.h"
#include "engine/storage/Settings.h"
#include "engine/value/Json.h"
#include "engine/value/MessagePack.h"
#include "enums/Combat.h"
#include "net/http/WebClient.h"
#include "records/Account.h"
#include "records/Channel.h"
#include "records/Database.h"
#include "records/Player.h"
#include "server/LocalServer.h"
#include "server/rules/NewHero.h"

using namespace engine;
using server::LocalServer;

namespace {

using Reply = std::optional<ValueMap>;

// The real client against the real server.
struct LocalServerTest : testing::Test {
  LocalServerTest() {
    static const bool has_tables = (TableFolder::ReadAll(), true);
    EXPECT_TRUE(has_tables);
    // The pretended time is not part of the fixture, so the destructor sets it back to 0 for the
    // tests that follow.
    server::PretendTime(server::kWednesdayNoon);
    auto settings = std::make_unique<Settings>("content/settings.conf", testing::TempDir() + "server_settings");
    // The server has to exist before its address can be entered as channel_host.
    local = std::make_unique<LocalServer>(LocalServer::From(*settings));
    settings->Set("channel_host", local->Address());
    engine.Provide(std::move(settings));
    // Answers arrive through the inbox of the engine, which is why Await waits on it and then
    // advances a frame.
    engine.Provide(MakeHttpClient(engine.inbox));
    WebClient::Around() = {.show_error =
                               [this](const std::string& text, const std::string&, std::function<void()> closed) {
                                 events += "error ";
                                 EXPECT_NE(text, "");
                                 error = text;
                                 // Closes the window by itself, but through the inbox, so that the
                                 // callback runs later and not inside the call that reports the
                                 // error.
                                 engine.inbox.Post(std::move(closed));
                               },
                           .back_to_logo = [this](bool log_out) { events += log_out ? "logout " : "logo "; }};
  }
  ~LocalServerTest() override {
    WebClient::Around() = {};
    server::PretendTime(0);
  }

  // Frames until something has been answered.
  template <class T>
  T Await(const std::function<void(std::function<void(T)>)>& ask) {
    std::optional<T> answer;
    ask([&](T value) { answer = std::move(value); });
    // Each round waits for a millisecond and moves the game by 0.02 seconds, so the client's
    // pauses between tries pass faster than in real time. The limit keeps a missing answer from
    // hanging the test: the expectation below fails and T() is returned.
    for (int i = 0; !answer && i < 100'000; ++i) {
      engine.inbox.Wait(std::chrono::milliseconds(1));
      engine.Advance(0.02);
    }
    EXPECT_TRUE(answer);
    return answer.value_or(T());
  }
  static WebClient::Reply Copied(std::function<void(Reply)> done) {
    // Copies the map, so the result doesn't depend on the pointer once the callback has returned.
    // Null becomes nullopt, which keeps a failed request apart from an empty map.
    return [done = std::move(done)](const ValueMap* data) { done(data ? Reply(*data) : std::nullopt); };
  }
  Reply Ask(const std::string& method, const ValueMap& data = {}) {
    // Await holds an optional of a Reply here, so a failed request still counts as an answer and
    // ends the waiting.
    return Await<Reply>([&](auto done) { client().Post(method, data, Copied(done)); });
  }
  WebClient& client() { return WebClient::Instance(); }
  DBCMS& service() { return *GlobalData::Instance()._database->cmsDB; }

  void SignIn() {
    // Fills api_servers, which the next lines read. A failed ASSERT leaves this function only, not
    // the test that called it.
    ASSERT_EQ(Await<WebClient::Loaded>([&](auto done) { client().LoadServers(done); }), WebClient::Loaded::All);
    const DBCMS_server& api = *service().servers->api_servers[0];
    WebClient::SetApiServerAddress(api.ipaddress, std::to_string(api.port));
    const auto token = Await<std::string>([&](auto done) { client().GetTokenByDeviceId(done); });
    Await<bool>([&](auto done) {
      engine.Get<engine::SignIn>().SignInWithToken(
          token, [done](auto outcome) { done(outcome == engine::SignIn::Outcome::Done); });
    });
  }
  bool Login() {
    const Reply reply = Await<Reply>([&](auto done) { client().Login(Copied(done)); });
    const Value* token = reply ? reply->Find("token") : nullptr;
    // A failed login also removes the old token, so later requests don't go on using it.
    client()._jwt_token = token ? std::optional(token->ToText()) : std::nullopt;
    return token != nullptr;
  }
  // Ends with an account and a valid token but no hero.
  void Begin() {
    SignIn();
    EXPECT_FALSE(Login()) << "a new device has no account";
    EXPECT_TRUE(Await<Reply>([&](auto done) { client().Register(Copied(done)); }));
    EXPECT_TRUE(Login());
  }
  int32_t CreateHero(const std::string& name) {
    const Reply reply = Ask("/player/create_v3", {{"player_name", name}, {"gender", 1}, {"choiceclass", "2"}});
    const Value* id = reply ? reply->Find("result") : nullptr;
    // The server answers with the id of the hero or, for a name that is taken, 0. The -1000 marks
    // a reply that is missing or has no "result", so it can't be mistaken for either.
    return id ? ScriptExtensions::AsInt(id->ToText()) : -1000;
  }
  Reply SelectHero(int32_t id) {
    // The choice travels as JSON encrypted with _encrypt_key2, so the server needs the same key to
    // read it.
    const std::string choice = WriteJson(ValueMap{{"player_id", std::to_string(id)}});
    const auto cipher = Utils::Encrypt(choice, GlobalData::Instance()._encrypt_key2);
    return Ask("/player/select_v2", {{"player_id", cipher.value_or("")}});
  }

  // Members are destroyed in reverse order: first the engine with its client, then the server,
  // then the strings the hooks write to, and the log last.
  LogCapture log;
  std::string events, error;
  std::unique_ptr<LocalServer> local;
  Engine engine;
};

TEST_F(LocalServerTest, ANewPlayerComesToTheVillage) {
  ASSERT_EQ(Await<WebClient::Loaded>([&](auto done) { client().LoadConfig(done); }), WebClient::Loaded::All);
  EXPECT_EQ(service().Config("maintenance"), "false");
  Begin();
  const Reply account = Ask("/account");
  ASSERT_TRUE(account);
  EXPECT_EQ(DBGame_tb_account(&*account).player_slot, 3);
  EXPECT_TRUE(Ask("/players")->FindList("players")->empty());

  EXPECT_FALSE(Ask("/table/tb_data_cash")->FindList("package_items")->empty());

  const int32_t id = CreateHero("Anna");
  EXPECT_GT(id, 0);
  EXPECT_EQ(CreateHero("Anna"), 0) << "two heroes of one name";
  // Copied now because choosing a hero replaces the token. It is needed to see that the new one
  // differs and that the old one stayed out of the log.
  const std::string old_token = *client()._jwt_token;
  const Reply selected = SelectHero(id);
  ASSERT_TRUE(selected);
  EXPECT_EQ(*selected->Find("id"), id);
  client()._jwt_token = selected->Find("token")->ToText();
  EXPECT_NE(client()._jwt_token, old_token);

  const Reply reply = Ask("/player/get", {{"player_id", std::to_string(id)}});
  ASSERT_TRUE(reply && reply->FindMap("player"));
  const auto hero = std::make_shared<DBGame_tb_player>(reply->FindMap("player"), true);
  EXPECT_EQ(hero->name, "Anna");
  EXPECT_EQ(hero->stat->remain_stat, 3);
  EXPECT_GE(hero->stat->strength + hero->stat->constitution, 11) << "the interview adds to 5 each";
  GlobalData::Instance()._selected_player = hero;
  for (const char* command : {"/player/update_attendance_reward_loop", "/remainday", "/player/get_tickets", "/store"})
    EXPECT_TRUE(Ask(command, {{"category", "consumable_items"}})->Contains("result")) << command;

  // Deleting needs the hero's unique_id besides the id: a wrong one gives 0 and leaves the hero
  // for the next line, the right one gives 1.
  EXPECT_EQ(Ask("/player/delete", {{"player_id", id}, {"unique_id", "x"}})->Find("result")->ToText(), "0");
  EXPECT_EQ(Ask("/player/delete", {{"player_id", id}, {"unique_id", hero->unique_id}})->Find("result")->ToText(), "1");
  EXPECT_EQ(events, "");
  for (const std::string& secret : {old_token, GlobalData::Instance()._encrypt_key2})
    EXPECT_FALSE(log.Contains(secret));
}

TEST_F(LocalServerTest, AHeroIsBornStrongInWhatHisClassFightsWith) {
  // Both start from the same default values, so what differs afterwards comes from the answers of
  // the class.
  DBGame_tb_player_stat knight, wizard;
  server::AddAnswersOfClass(knight, EClass::Knight);
  server::AddAnswersOfClass(wizard, EClass::Wizard);
  EXPECT_GT(knight.strength, knight.intelligence);
  EXPECT_GT(wizard.intelligence, wizard.strength);
}

TEST_F(LocalServerTest, WhatWasLostIsAnsweredAgainAndNotDoneAgain) {
  // The server does the work but its answer gets lost, so the client repeats the request. If the
  // repeat created a hero again, the name would be taken and the id would be 0.
  local->Misbehave("lose");
  Begin();
  const int32_t id = CreateHero("Anna");
  EXPECT_GT(id, 0) << "she was made by the first try";
  local->Misbehave("lose, drop:/player/select_v2*2");
  const Reply selected = SelectHero(id);
  ASSERT_TRUE(selected);
  // The token comes from a repeated answer, and the next request shows that it is valid.
  client()._jwt_token = selected->Find("token")->ToText();
  EXPECT_EQ(Ask("/players")->FindList("players")->size(), 1u);
  EXPECT_EQ(events, "");
}

TEST_F(LocalServerTest, NobodyPlaysForAnother) {
  Begin();
  const int32_t id = CreateHero("Anna");
  // Gives another account a hero under the number 7, so that the refusals below are about the
  // owner and not about an unknown id.
  local->Visit([&](server::World& world) { world.Register("somebody").heroes.Set(7, world.FindHero(id)); });
  EXPECT_FALSE(SelectHero(7)->Contains("id"));
  EXPECT_FALSE(Ask("/player/get", {{"player_id", "7"}})->Contains("player"));

  client()._jwt_token = "made up";
  // An unknown token fails the whole request and logs the player out, whereas asking for a foreign
  // hero gets a reply without the hero.
  EXPECT_FALSE(Ask("/account"));
  EXPECT_EQ(events, "error logout ");
}

TEST_F(LocalServerTest, TheLogTellsWhyAGameWithAnotherKeyCannotPlay) {
  Begin();
  const int32_t id = CreateHero("Anna");
  // Changes the key on the server's side alone, after the account exists, so only the encrypted
  // choice of the hero is affected.
  local->Visit([](server::World& world) { world.payload_key = "SomebodyElsesKey"; });
  EXPECT_FALSE(SelectHero(id)->Contains("id"));
  EXPECT_TRUE(log.Contains("payload_key"));
}

TEST_F(LocalServerTest, AnotherDeviceIsNamedOnlyIfThereWasOne) {
  Begin();
  const auto old_token = client()._jwt_token;
  for (const bool came_in_again : {true, false}) {
    // A new login replaces old_token, so using it afterwards looks like a second device that came
    // in. The other token was never given out, and the message must not speak of another device.
    EXPECT_TRUE(Login());
    client()._jwt_token = came_in_again ? old_token : "from before a restart";
    EXPECT_FALSE(Ask("/account"));
    EXPECT_EQ(error.find("another device") != std::string::npos, came_in_again) << error;
  }
}

TEST_F(LocalServerTest, LetsInOnlyGamesOfItsOwnVersion) {
  ASSERT_EQ(Await<WebClient::Loaded>([&](auto done) { client().LoadConfig(done); }), WebClient::Loaded::All);
  EXPECT_EQ(service().Config("version_android"), std::to_string(GlobalData::Instance()._version)) << "LocalServer.h";
  Begin();
  // Raised after Begin, so the account already exists and the version is the reason for both
  // refusals.
  ++GlobalData::Instance()._version;
  EXPECT_FALSE(Login());
  EXPECT_TRUE(*Await<Reply>([&](auto done) { client().Register(Copied(done)); })->Find("error") == -2);
}

TEST_F(LocalServerTest, TheTwoWorldsKnowNothingOfEachOther) {
  Begin();
  EXPECT_GT(CreateHero("Anna"), 0);
  ASSERT_EQ(service().server_groups.size(), 2u);
  const DBCMS_server& other = *service().servers->api_servers[1];
  EXPECT_EQ(other.server_group, service().server_groups[1]->server_group);
  // The sign-in stays the same and only the address changes. The login fails because the account
  // was registered in the first world.
  WebClient::SetApiServerAddress(other.ipaddress, std::to_string(other.port));
  EXPECT_FALSE(Login());
}

TEST_F(LocalServerTest, FailsWhenTold) {
  Begin();
  engine.Provide(MakeHttpClient(engine.inbox, {.timeout = std::chrono::seconds(2)}));  // to get over the stall soon
  // A trouble is a name, optionally with ":path" for one command and "*count" for how often it
  // happens, and commas separate several. The first two cases stay within the client's repeats.
  // "401:/account" doesn't touch "/players", and the unknown word next to it is just logged.
  const struct {
    const char* trouble;
    bool answered;
    const char* events;
  } cases[] = {{"drop:/players*2, 408*3", true, ""},
               {"stall:/players*1", true, ""},
               {"rubbish", false, ""},
               {"403", false, "error logout "},
               {"503:/players", false, "error logout "},
               {"401:/account, nonsense", true, ""}};
  for (const auto& c : cases) {
    events.clear();
    local->Misbehave(c.trouble);
    EXPECT_EQ(Ask("/players").has_value(), c.answered) << c.trouble;
    EXPECT_EQ(events, c.events) << c.trouble;
    // Cleared before the login, since a trouble without a path, such as "403", would hit the login
    // too. The login then replaces a token lost by a logout.
    local->Misbehave("");
    EXPECT_TRUE(Login());
  }
  EXPECT_TRUE(log.Contains("nonsense"));

  // These two don't break requests but change what the configuration says.
  local->Misbehave("maintenance, version");
  EXPECT_EQ(Await<WebClient::Loaded>([&](auto done) { client().LoadConfig(done); }), WebClient::Loaded::All);
  EXPECT_EQ(service().Config("maintenance"), "true");
  EXPECT_EQ(service().Config("version_android"), "9999");
}

}  // namespace
