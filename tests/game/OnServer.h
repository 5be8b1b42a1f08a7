#pragma once
#include "app/Agreement.h"
#include "data/GlobalData.h"
#include "data/tables/TableFolder.h"
#include "engine/core/Engine.h"
#include "engine/core/Log.h"
#include "engine/storage/Settings.h"
#include "game/commands/account/AccountCommands.h"
#include "game/commands/account/CharacterCommands.h"
#include "game/items/inventory/Inventory.h"
#include "net/http/Requests.h"
#include "net/http/WebClient.h"
#include "records/Account.h"
#include "records/Database.h"
#include "server/LocalServer.h"
#include "server/rules/Wealth.h"
#include "ui/framework/UIManager.h"

// The real client, logged in on a real local server, and playing the seasoned knight Aldric of level 60 (see
// server/people/Seasoned.h). When a test ends, the two must agree on what the hero has.
//
// Like a journey it runs in step, so a test goes the same way on a busy machine and on any day: replies and loads come
// with the next frame, and the server's clock stands on a Wednesday at noon until SkipTime moves it.
//
//   TEST_F(OnServer, ACoinBuysAWish) {
//     Give(kCoin, 1);
//     EXPECT_TRUE(Hear<bool>([](auto done) { WebClientController::ThrowCoin(done); }));
//   }
struct OnServer : testing::Test {
  // With a folder the world outlasts the server.
  explicit OnServer(std::string world_folder = {}) : _world_folder(std::move(world_folder)) {
    [[maybe_unused]] static const bool has_tables = (TableFolder::ReadAll(), true);
    engine.Provide(std::make_unique<engine::Settings>("content/settings.conf", testing::TempDir() + "server_settings"));
    engine.Provide<engine::HttpClient>(std::make_unique<Requests>(true));
    engine.Get<engine::Assets>().DoWithoutWorkers();
    engine.clock.SetWallClock(server::kWednesdayNoon * 1000, 0);
    server::PretendTime(server::kWednesdayNoon);
    engine.Create("UI").AddComponent<UIManager>();
    StartServer();
    Play("Aldric");
  }

  ~OnServer() override { server::PretendTime(0); }

  void TearDown() override {
    if (!must_agree) return;
    Settle();
    EXPECT_EQ(DifferencesFromServer(*local), "");
  }

  static DBGame_tb_player& hero() { return *GlobalData::Instance()._selected_player; }
  static DBGame_tb_account& account() { return *GlobalData::Instance()._database->account; }
  static Inventory& bags() { return Inventory::Instance(); }

  // Ends the server if there is one, starts another, and logs in.
  void StartServer() {
    server::LocalServer::Options options = server::LocalServer::From(engine.Get<engine::Settings>());
    options.folder = _world_folder;
    options.seasons_heroes = true;
    options.seed = 1;
    local.reset();
    local = std::make_unique<server::LocalServer>(options);
    const std::string address = local->Address();
    engine.Get<engine::Settings>().Set("channel_host", address);
    WebClient::SetApiServerAddress(options.address, address.substr(address.find(':') + 1));
    GlobalData::Instance().Clear();
    Hear<bool>([](auto done) { WebClient::Instance().Register(done); });
    EXPECT_TRUE(Hear<bool>([](auto done) { WebClientController::Login(done); }));
    WebClientController::GetAccount({});
    WebClientController::GetPlayers({});
    Settle();
  }

  // Chooses and loads one of the account's heroes, such as the wizard "Maren"; also the same one again. The one that is
  // left must agree, too.
  void Play(const std::string& name) {
    if (const auto left = GlobalData::Instance()._selected_player; must_agree && left && left->name != name) {
      Settle();
      EXPECT_EQ(DifferencesFromServer(*local), "") << left->name;
    }
    int32_t id = 0;
    for (const auto& [each, listed] : GlobalData::Instance()._database->players)
      if (listed->name == name) id = each;
    EXPECT_EQ(Hear<int32_t>([&](auto done) { WebClientController::SelectAndLoadPlayer(id, done); }), 1);
    Settle();
  }

  // Runs frames until the condition holds.
  void Until(const std::function<bool()>& condition) {
    constexpr double kPatience = 600;  // seconds of the game
    const double end = engine.clock.real_time + kPatience;
    while (!condition()) {
      if (engine.clock.real_time > end) throw std::runtime_error("waited in vain");
      engine.Advance(0.01);
    }
  }

  // Hands `ask` a callback that fits every command, and gives the first thing that it is called with. A map that the
  // callback gets by its pointer can be heard as a ValueMap.
  template <class T>
  T Hear(const auto& ask) {
    std::optional<T> heard;
    ask([&heard](const auto& first, const auto&...) {
      if constexpr (std::is_same_v<T, engine::ValueMap>)
        heard = first ? *first : T();
      else
        heard.emplace(first);
    });
    Until([&] { return heard.has_value(); });
    return std::move(*heard);
  }

  // Runs frames until every request, and all that its reply leads to, has been answered.
  void Settle() {
    for (int32_t quiet_rounds = 0; quiet_rounds < 2;) {
      Ask("/remainday");
      quiet_rounds = WebClient::Instance().IsAllTaskDone() ? quiet_rounds + 1 : 0;
    }
  }

  // Sends a request past the commands; the reply's data, or an empty map.
  engine::ValueMap Ask(const std::string& path, const engine::ValueMap& parameters = {}) {
    return Hear<engine::ValueMap>([&](auto done) { WebClient::Instance().Post(path, parameters, done, false); });
  }

  // Looks at, or changes, the hero as the server has it; the client is not told.
  void OnTheServer(const std::function<void(server::World&, server::HeroRecord&)>& visit) {
    local->Visit([&, id = hero().id](server::World& world) { visit(world, *world.FindHero(id)); });
  }
  // The same, and the client reloads its belongings.
  void Arrange(const std::function<void(server::World&, server::HeroRecord&)>& change) {
    OnTheServer(change);
    WebClientController::ReloadBelongings();
    Settle();
  }
  // Gives the hero anything that has an item id; `options` as a JSON object.
  void Give(int32_t item_id, int32_t count = 1, std::string_view options = {}) {
    Arrange([&](server::World& world, server::HeroRecord& hero) {
      server::Give(world, hero, server::MakeItem(world.random, item_id, count, options));
    });
  }
  void SkipTime(int32_t seconds) {
    local->Visit([&](server::World& world) { world.SkipTime(seconds); });
  }

  std::unique_ptr<server::LocalServer> local;
  engine::Engine engine;
  bool must_agree = true;  // false for a test that leaves out what a command's caller would do

 private:
  std::string _world_folder;
};
