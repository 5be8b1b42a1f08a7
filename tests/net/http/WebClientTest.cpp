/*
 * Runs a WebClient against a FakeHttp that records what is sent and hands the client the answers a
 * test chooses. The fixture puts both into an Engine whose time moves in frames of 0.02 seconds. A
 * test calls the client, usually lets a few frames pass so that the queue can send, gives an
 * answer, then compares the requests with what callbacks and hooks noted in events, error and
 * wait. An error window stays open until the test calls close_error, since the hook just stores
 * it. The countdown tests also set the wall clock and read the timers in GlobalData afterwards.
 */
#include "core/Handler.h"
#include "core/Messages.h"
#include "data/GlobalData.h"
#include "data/tables/TableFolder.h"
#include "data/tables/TableManager.h"
#include "engine/core/Engine.h"
#include "engine/core/Log.h"
#include "engine/device/SignIn.h"
#include "engine/storage/Settings.h"
#include "engine/value/MessagePack.h"
#include "net/http/ServerUrl.h"
#include "net/http/WebClient.h"
#include "records/Account.h"
#include "records/Channel.h"
#include "records/Database.h"
#include "records/Guild.h"
#include "records/Player.h"
#include "records/Shop.h"
#include "records/Stage.h"
#include "tables/Stage.h"
#include "tests/net/http/FakeHttp.h"

using namespace engine;

namespace {

// The state is Finished even for a 401 or a 500: an answer came, whatever it says. A request that
// got no answer is kLost instead.
HttpResponse Status(int status, std::string body = {}) {
  return {.state = HttpState::Finished, .status = status, .message = "", .body = std::move(body), .set_cookie = {}};
}
HttpResponse Reply(const ValueMap& map) { return Status(200, std::string(AsText(WriteMessagePack(map)))); }
const HttpResponse kLost{.state = HttpState::TimedOut};

struct WebClientTest : testing::Test {
  WebClientTest() {
    // The static makes the tables load once per process, however many fixtures are built. The
    // comma expression discards the result of ReadAll and yields true.
    static const bool has_texts = (TableFolder::ReadAll(), true);
    EXPECT_TRUE(has_texts);
    const std::string user_file = testing::TempDir() + "web_client_settings";
    auto settings = std::make_unique<Settings>("content/settings.conf", user_file);
    settings->Set("channel_host", "channel");
    settings->Set("game_api_host", "api");
    engine.Provide(std::move(settings));
    // The engine takes ownership. The raw pointer is kept to reach the members of FakeHttp that
    // HttpClient lacks, and it is valid as long as the engine holds this client.
    http = static_cast<FakeHttp*>(&engine.Provide<HttpClient>(std::make_unique<FakeHttp>()));
    // The value of bar matters only while something is shown: (true, true) gives "bar", (true,
    // false) "shown", and show == false gives "hidden" either way.
    WebClient::Around() = {.show_wait = [this](bool show, bool bar) { wait = show ? bar ? "bar" : "shown" : "hidden"; },
                           .show_error =
                               [this](const std::string& text, const std::string&, std::function<void()> closed) {
                                 error = text;
                                 // Stored and not called, so the test decides when the player
                                 // closes the window, and can change in_dungeon before that.
                                 close_error = std::move(closed);
                               },
                           .in_dungeon = [this] { return in_dungeon; },
                           .back_to_logo = [this](bool log_out) { events += log_out ? "logout " : "logo "; }};
    client = &WebClient::Instance();
    engine.Advance(0.02);
  }
  // The hooks capture this but are reached through a static function, so they are cleared here,
  // before the strings they write to are destroyed.
  ~WebClientTest() override { WebClient::Around() = {}; }

  void Post(const std::string& method) {
    // A null pointer tells the callback that there is no usable data, so "/a+ " stands for success
    // and "/a- " for failure. Events append in the order in which they happen.
    client->Post(method, ValueMap(), [this, method](const ValueMap* data) { events += method + (data ? "+ " : "- "); });
  }
  void Answer(const HttpResponse& response) { http->Answer(response); }
  // Fifty frames make one second, which is how the waiting times in the tests are counted.
  void Frames(int count) {
    while (count--) engine.Advance(0.02);
  }
  std::string LastPath() const {
    const std::string& url = http->sent.back().url;
    return url.substr(std::min(url.find('/', 8), url.size()));
  }

  // Declared before the engine, so it is built first and destroyed last and still captures while
  // the engine shuts down.
  LogCapture log;
  Engine engine;
  FakeHttp* http = nullptr;
  WebClient* client = nullptr;
  std::string wait, error, events;
  std::function<void()> close_error;
  bool in_dungeon = false;
};

// ---- Game API ----

TEST_F(WebClientTest, WrapsACommandAsTheServerExpectsIt) {
  // Clock and player id are fixed so that the encoded form field can be compared with a constant.
  engine.clock.SetWallClock(1'000'000'000'000, 0);
  GlobalData::Instance()._selected_player = std::make_shared<DBGame_tb_player>();
  GlobalData::Instance()._selected_player->id = 12;
  client->Post("/player/get", ValueMap{{"player_id", "12"}}, {});
  Frames(1);
  const HttpFields form{{"data", "CICU69wDELQCGAwiCy9wbGF5ZXIvZ2V0Kg6BqXBsYXllcl9pZKIxMg=="}};
  EXPECT_EQ(http->sent.back().url, "http://api:12113/player/get");
  EXPECT_EQ(http->sent.back().form, form);
  // The first request carries just its number. The cookie comes from the reply below and the token
  // is set by hand, so both appear from the second request on.
  EXPECT_EQ(http->sent.back().headers, (HttpFields{{"Request-Number", "1"}}));

  HttpResponse reply = Reply({{"data", ValueMap()}});
  reply.set_cookie = "a=b; Path=/";
  Answer(reply);
  client->_jwt_token = "token";
  // This address takes the place of game_api_host from the settings, with its own scheme and port.
  WebClient::SetApiServerAddress("https://elsewhere", "99");
  client->Post("/account", std::nullopt, {});
  Frames(3);
  EXPECT_EQ(http->sent.back().url, "https://elsewhere:99");
  EXPECT_EQ(http->sent.back().headers,
            (HttpFields{{"Cookie", "a=b; Path=/"}, {"Authorization", "token"}, {"Request-Number", "2"}}));
}

TEST_F(WebClientTest, SendsOneAtATimeAndShowsThatItWaits) {
  Post("/a");
  Post("/b");
  // The last argument makes the request quiet. As the newest in the queue it decides what is
  // shown, so the bar of the two before it disappears although "/a" is still unanswered.
  client->Post("/c", std::nullopt, {}, false);
  EXPECT_EQ(wait, "bar");
  Frames(5);
  EXPECT_EQ(http->sent.size(), 1u);
  EXPECT_EQ(wait, "hidden") << "the newest one goes quietly";

  // The callback of "/a" runs inside Answer, but "/b" leaves the queue only in a later frame.
  Answer(Reply({{"data", ValueMap()}}));
  EXPECT_EQ(events, "/a+ ");
  Frames(3);
  EXPECT_EQ(http->sent.size(), 2u);
  EXPECT_FALSE(client->IsAllTaskDone());
  // A reply without "data" ends the request like any other, but its callback gets null. That
  // leaves "/c", which is sent in the next frames, and "done" comes although it has no answer yet.
  Answer(Reply({}));
  client->WaitForTaskAllDone([this] { events += "done "; });
  Frames(3);
  EXPECT_EQ(events, "/a+ /b- done ") << "the last reply is not waited for";
}

TEST_F(WebClientTest, ReadsReplies) {
  GlobalData::Instance()._database->account = std::make_shared<DBGame_tb_account>();
  // A reference, so every check below reads the value the latest reply left behind.
  const int32_t& time = GlobalData::Instance()._database->account->current_time;
  // The server time is taken from a reply even if "data" is missing, and may be a number or a text
  // of digits. Text that is no number, or a null value, gives 0. A 200 with an unreadable or empty
  // body ends the request with null and isn't sent again.
  const struct {
    HttpResponse reply;
    const char* event;
    int32_t time;
  } cases[] = {
      {Reply({{"current_time", 7}, {"data", ValueMap()}}), "/x+ ", 7},
      {Reply({{"current_time", "8"}}), "/x- ", 8},
      {Reply({{"current_time", "soon"}, {"data", 5}}), "/x- ", 0},
      {Reply({{"current_time", Value()}}), "/x- ", 0},
      {Status(200, "\xC1 rubbish"), "/x- ", 0},
      {Status(200), "/x- ", 0},
  };
  for (const auto& c : cases) {
    events.clear();
    Post("/x");
    Frames(3);
    Answer(c.reply);
    EXPECT_EQ(events, c.event);
    EXPECT_EQ(time, c.time);
  }
}

TEST_F(WebClientTest, SendsAgainTenTimesThenAsks) {
  Post("/x");
  Frames(1);
  // The first try and ten repeats make eleven losses. Repeats go out from within Answer, so no
  // frames are needed between them, and the eleventh loss opens the window instead of sending.
  for (int i = 0; i < 11; ++i) Answer(kLost);
  EXPECT_EQ(http->sent.size(), 11u);
  EXPECT_EQ(http->sent.front().form, http->sent.back().form);
  EXPECT_EQ(http->sent.front().headers, http->sent.back().headers) << "by its number the server knows it again";
  EXPECT_EQ(error, TableManager::GetString(335) + "\nCODE : 0");

  // In a dungeon, closing the window starts a new row of tries: the twelfth request goes out at
  // once, and ten repeats bring the count to 22. Outside a dungeon, closing ends the request with
  // null and leads back to the logo.
  in_dungeon = true;
  close_error();
  EXPECT_EQ(http->sent.size(), 12u);
  for (int i = 0; i < 11; ++i) Answer(kLost);
  in_dungeon = false;
  close_error();
  EXPECT_EQ(http->sent.size(), 22u);
  EXPECT_EQ(events, "/x- logo ");
}

TEST_F(WebClientTest, AQuestionThatIsLostWithItsSceneIsNoEnd) {
  Post("/x");
  Frames(1);
  for (int i = 0; i < 11; ++i) Answer(kLost);
  // Destroys the callback without calling it, as happens when the window goes away with its scene.
  // The request has to survive this: within the 60 frames it is sent again, so there is something
  // to answer.
  close_error = {};
  Frames(60);
  Answer(Reply({{"data", ValueMap()}}));
  EXPECT_EQ(events, "/x+ ");
}

TEST_F(WebClientTest, EachStatusHasItsWay) {
  // A health of 0 means that no health check is expected, -1 that the check itself is lost, and
  // another number is its status. A 403 with a healthy channel server is tried again, while a
  // failed check ends in text 334. A text of 0 means that no window opens.
  const struct {
    int status, health;
    const char* events;
    int32_t text;
  } cases[] = {
      {401, 0, "/x- logout ", 260010}, {404, 0, "/x- logout ", 343},   {500, 0, "/x- logout ", 343},
      {600, 0, "/x- logout ", 343},    {999, 0, "/x- logout ", 343},   {408, 0, "again", 0},
      {403, 200, "again", 0},          {601, 500, "/x- logout ", 334}, {403, -1, "/x- logout ", 334},
  };
  for (const auto& c : cases) {
    events.clear();
    error.clear();
    // Register sends at once instead of waiting in the queue, so the answer can follow without a
    // frame.
    client->Register([this](const ValueMap* data) { events += data ? "/x+ " : "/x- "; });
    // Counted after the first send. A 408 then adds one request, the repeat, and a 403 adds two,
    // the health check and the repeat.
    const size_t sent = http->sent.size();
    Answer(Status(c.status));
    if (c.health) {
      EXPECT_EQ(http->sent.back().url, "http://channel:12210/health-check");
      Answer(c.health < 0 ? kLost : Status(c.health));
    }
    EXPECT_EQ(error, c.text ? TableManager::GetString(c.text) + "\nCODE : " + std::to_string(c.status) : "");
    if (c.text) close_error();
    if (std::string_view(c.events) == "again") {
      EXPECT_EQ(http->sent.size(), sent + (c.health ? 2 : 1));
      Answer(Reply({{"data", ValueMap()}}));
      EXPECT_EQ(events, "/x+ ");
    } else {
      EXPECT_EQ(events, c.events) << c.status;
      // After a logout nothing may be left in flight, or the next case would answer the wrong
      // request.
      EXPECT_TRUE(http->waiting.empty());
    }
  }
}

TEST_F(WebClientTest, WhatWaitsOverALogoutIsSentForTheSameUserOnly) {
  // The frame lets the sign-in finish before anything is posted for that user.
  const auto sign_in = [&](const char* token) {
    engine.Get<SignIn>().SignInWithToken(token, {});
    Frames(1);
  };
  const auto login = [&] {
    // Login goes out at once although the queue is halted after a logout. The frames after its
    // reply let the queue go on.
    client->Login({});
    Answer(Reply({{"data", ValueMap()}}));
    Frames(4);
  };
  sign_in("anna");
  Post("/a");
  Post("/b");
  Post("/c");
  Frames(2);
  // The 401 ends "/a" alone. "/b" and "/c" stay queued and unsent, which the count of one request
  // after five more frames shows.
  Answer(Status(401));
  close_error();
  Frames(5);
  EXPECT_EQ(events, "/a- logout ");
  EXPECT_EQ(http->sent.size(), 1u);

  login();
  EXPECT_EQ(http->sent.size(), 3u);
  Answer(Status(401));
  close_error();
  // "/c" was posted by anna, so after bert's login it is ended with null and not sent under his
  // name. The four requests are "/a", a login, "/b" and a second login.
  sign_in("bert");
  login();
  EXPECT_EQ(events, "/a- logout /b- logout /c- ");
  EXPECT_EQ(http->sent.size(), 4u);
}

TEST_F(WebClientTest, AServerWithoutTimeIsAskedMoreSlowlyFromTheFourthTimeOn) {
  client->Register([](const ValueMap*) {});
  // The first three answers are each followed by a repeat at once, which makes four requests. The
  // fourth 408 starts a pause, and 51 frames, 1.02 seconds, are enough to get past it.
  for (int i = 0; i < 4; ++i) Answer(Status(408));
  EXPECT_EQ(http->sent.size(), 4u);
  Frames(51);
  EXPECT_EQ(http->sent.size(), 5u);
}

TEST_F(WebClientTest, ASuccessForgivesTheFailuresBeforeIt) {
  for (int round = 0; round < 2; ++round) {
    client->Register([](const ValueMap*) {});
    // Ten losses are the most that pass without a window. Were the count kept over the success,
    // the first loss of the second round would already open it.
    for (int i = 0; i < 10; ++i) Answer(kLost);
    Answer(Reply({{"data", ValueMap()}}));
  }
  EXPECT_EQ(error, "");
}

// ---- Channel server ----

TEST_F(WebClientTest, LoadsSettingsAndServers) {
  std::string loaded;
  const auto note = [&](WebClient::Loaded what) {
    // Indexes by the value of the enum, so the texts must stand in the order of WebClient::Loaded.
    loaded += std::array{"nothing ", "part ", "all "}[static_cast<size_t>(what)];
  };
  client->LoadConfig(note);
  EXPECT_EQ(http->sent.back().url, "http://channel:12210/config");
  EXPECT_TRUE(http->sent.back().form.empty());
  Answer(Reply({{"data", ValueMap{{"configs", ValueList{ValueMap{{"name", "a"}, {"value", "b"}}}}}}}));
  EXPECT_EQ(GlobalData::Instance()._database->cmsDB->Config("a"), "b");

  client->LoadServers(note);
  EXPECT_EQ(http->sent.back().form[0].first, "deviceid");
  // A reply without "data" is not reported to note. The client waits and asks again, whereas an
  // empty "data" map is accepted and counts as "part".
  Answer(Reply({}));
  EXPECT_EQ(loaded, "all ");
  Frames(60);
  EXPECT_EQ(http->sent.size(), 3u) << "asked again";
  Answer(Reply({{"data", ValueMap()}}));
  EXPECT_EQ(loaded, "all part ");

  // Answers without data until nothing is waiting any more. Three requests went before, so 13 in
  // total means that the client gives up after ten tries.
  for (client->LoadServers(note); !http->waiting.empty(); Frames(60)) Answer(Reply({}));
  EXPECT_EQ(loaded, "all part nothing ");
  EXPECT_EQ(http->sent.size(), 13u);
}

TEST_F(WebClientTest, TellsWhyThereIsNoChannelServer) {
  // After a 403 the next answer belongs to the health check. A body with just "duskmere" does not
  // pass, but one containing "duskmere2" does, and then the token is asked for again.
  const struct {
    std::vector<HttpResponse> answers;
    std::string text;
    const char* events;
  } cases[] = {
      {std::vector(11, kLost), TableManager::GetString(335) + "\nCODE : 4", "none logout "},
      {{Status(401)}, TableManager::GetString(335) + "\nCODE : 401", "none logout "},
      {{Status(403), kLost}, TableManager::GetString(334), "none logo "},
      {{Status(403), Status(200, "duskmere")}, TableManager::GetString(334) + "\nCODE : 403", "none logo "},
      {{Status(408), Status(403), Status(200, "is duskmere2 here"), Reply({{"data", ValueMap{{"token", "t"}}}})},
       "",
       "t "},
  };
  for (const auto& c : cases) {
    events.clear();
    error.clear();
    // The last case opens no window, so a callback left from the case before must not be called
    // again.
    close_error = {};
    client->GetTokenByDeviceId([this](const std::string& token) { events += token.empty() ? "none " : token + " "; });
    for (const HttpResponse& answer : c.answers) Answer(answer);
    EXPECT_EQ(error, c.text);
    if (close_error) close_error();
    EXPECT_EQ(events, c.events);
  }
}

// The scheme defaults to http, a port in the address wins over the given one, and a slash at the
// end is dropped. Colons inside the brackets of an IPv6 address don't count as the start of a
// port.
TEST(ServerUrl, FillsInWhatIsLeftOut) {
  EXPECT_EQ(ServerUrl("10.0.0.5", "12210", "/check"), "http://10.0.0.5:12210/check");
  EXPECT_EQ(ServerUrl("10.0.0.5:80", "12210", "/check"), "http://10.0.0.5:80/check");
  EXPECT_EQ(ServerUrl("https://play.example/", "443"), "https://play.example:443");
  EXPECT_EQ(ServerUrl("[::1]", "1"), "http://[::1]:1");
  EXPECT_EQ(ServerUrl("[::1]:2", "1"), "http://[::1]:2");
}

// ---- Countdowns ----

TEST_F(WebClientTest, CountsTimersDownEveryThreeSeconds) {
  engine.clock.SetWallClock(1'000'000'000'000, 0);
  Frames(1);
  GlobalData& global = GlobalData::Instance();
  global._selected_player = std::make_shared<DBGame_tb_player>();
  DBGame_tb_player& player = *global._selected_player;
  player.tickets->remainsec = 2;
  player.roulette->remain_nexttime = 2.5f;
  player.remain_seconds_to_store_refreshing = 1;
  player.pets.push_back(std::make_shared<DBGame_tb_player_pet>());
  // One buff runs out within the first step of three seconds and one does not.
  for (const int32_t seconds : {2, 60}) {
    DBGame_tb_player_buff buff;
    buff.remain_seconds = seconds;
    player.buffs.Set(seconds, buff.Renewed());
  }
  global._remainTimeOfToday = 100;
  global._database->account = std::make_shared<DBGame_tb_account>();
  global._database->account->current_time = 1000;

  struct Badge : ObserverSystem::Listener {
    void OnEvent(const ObserverSystem::Msg::Base&) override { ++count; }
    int count = 0;
  } badge;
  ObserverSystem::Handler::RegListner(&badge, EType::OnHUDNotice);

  // With the two frames before, this makes 147 frames or 2.94 seconds, just short of the first
  // step. Ten more reach 3.14 seconds.
  Frames(145);
  EXPECT_EQ(player.tickets->remainsec, 2);
  Frames(10);
  // 2 - 3 gives -1, and the next period of 7200 seconds is added, so the overshoot is kept. The
  // other timers simply go below zero.
  EXPECT_EQ(player.tickets->remainsec, 7199);
  EXPECT_EQ(player.remain_seconds_to_store_refreshing, -2);
  EXPECT_EQ(player.pets[0]->remainsec, -3);
  EXPECT_FALSE(player.buffs.Find(2)) << "the server has forgotten it, too";
  EXPECT_TRUE(player.buffs.Find(60));
  EXPECT_EQ(global._remainTimeOfToday, 97);
  EXPECT_EQ(global._database->account->current_time, 1003);
  EXPECT_EQ(badge.count, 1);
  EXPECT_EQ(LastPath(), "/player/get_tickets");
  EXPECT_NE(wait, "bar") << "only the clock has asked";
  // The reply replaces the estimated 7199 with 50, from which the next step makes 47.
  Answer(Reply({{"data", ValueMap{{"result", ValueMap{{"bossrush_remains", 2}, {"remainsec", 50}}}}}}));
  EXPECT_EQ(player.tickets->bossrush_remains, 2);

  Frames(150);
  EXPECT_EQ(player.tickets->remainsec, 47);
  // A timer that is already below zero is not counted down further.
  EXPECT_EQ(player.remain_seconds_to_store_refreshing, -2);
  EXPECT_EQ(badge.count, 2) << "nobody has seen it yet";
}

TEST_F(WebClientTest, TellsWhenASkillOfTheGuildFallsAsleep) {
  engine.clock.SetWallClock(1'000'000'000'000, 0);
  Frames(1);
  GlobalData::Instance()._selected_player = std::make_shared<DBGame_tb_player>();
  DBGame_tb_player& player = *GlobalData::Instance()._selected_player;
  player.guild_info = std::make_shared<DBGame_GuildInfo>();
  player.guild_info->guild->id = 1;
  player.guild_info->member_me = std::make_shared<DBGame_tb_guild_member>();
  player.guild_info->member_me->grade = 1;
  player.guild_info->skills = {std::make_shared<DBGame_tb_guild_skill>()};
  player.guild_info->skills[0]->skill_level = 1;
  player.guild_info->skills[0]->remain_sec = 5;

  struct Heard : ObserverSystem::Listener {
    void OnEvent(const ObserverSystem::Msg::Base&) override { ++count; }
    int count = 0;
  } heard;
  ObserverSystem::Handler::RegListner(&heard, EType::PlayerUpdateGuildBuff);
  Frames(155);
  EXPECT_EQ(heard.count, 0);
  // The skill goes from 5 to 2 in the first step, and to -1 in the second. These 300 frames also
  // contain a third step, so a count of 1 shows that the event comes once, when the time runs out.
  Frames(300);
  EXPECT_EQ(heard.count, 1);
}

TEST_F(WebClientTest, ADeviceThatSleepsOverMidnightWakesInTheNewDay) {
  constexpr int64_t kHour = 3'600'000;
  int64_t now = 1'000'000'000'000;
  engine.clock.SetWallClock(now, 0);
  Frames(2);
  GlobalData& global = GlobalData::Instance();
  global._selected_player = std::make_shared<DBGame_tb_player>();
  const auto* stage = Table_Stage_Stage::GetItem(6001);
  // Shares its key with the table row, whose _limit_enter is the value expected after the refill.
  const auto limit = std::make_shared<DBGame_tb_player_stage_limit>();
  limit->id = stage->_key;
  global._selected_player->stages_enter_limit.push_back(limit);
  global._remainTimeOfToday = 2 * 3600;
  for (const int32_t night : {1, 2}) {
    limit->stage_remain_limit = 0;
    // With 2 hours left, a jump of 8 hours ends 6 hours into the next day, which leaves 18. A
    // further 24 hours crosses one more midnight and leaves 18 again.
    engine.clock.SetWallClock(now += (night == 1 ? 8 : 24) * kHour, 0);
    Frames(2);
    EXPECT_EQ(limit->stage_remain_limit, stage->_limit_enter) << night;
    EXPECT_NEAR(global._remainTimeOfToday, 18 * 3600, 1) << night;
  }
  // Going back an hour must not change the time left. The following 10 seconds are counted from
  // the new, earlier time, hence 18 hours less 10 seconds.
  engine.clock.SetWallClock(now -= kHour, 0);
  Frames(2);
  engine.clock.SetWallClock(now + 10'000, 0);
  Frames(2);
  EXPECT_NEAR(global._remainTimeOfToday, 18 * 3600 - 10, 2) << "a clock that is set back takes no time away";
}

}  // namespace
