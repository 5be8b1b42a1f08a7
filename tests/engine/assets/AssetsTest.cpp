/*
 * Tests the Assets service on files that exist only in memory. Make hands a source filled by the
 * test to the service, and the engine then owns both. A load ends either when the engine takes it
 * from its inbox during Advance, or, after Hold, when the test itself calls Release or Fail.
 */
#include "engine/assets/Assets.h"
#include "engine/core/Log.h"

using namespace engine;

namespace {

struct MadeUpSource : AssetSource {
  std::map<std::string, Bytes> files;
  std::vector<std::string> List() const override {
    std::vector<std::string> paths;
    for (const auto& [path, bytes] : files) paths.push_back(path);
    return paths;
  }
  std::optional<Bytes> Read(const std::string& path) const override {
    const auto found = files.find(path);
    return found == files.end() ? std::nullopt : std::optional(found->second);
  }
  uint64_t SizeOf(const std::string& path) const override { return files.at(path).size(); }
};

struct AssetsTest : testing::Test {
  Engine engine;
  // The files must be in the source before it is moved into Assets, since the test keeps no handle
  // to it afterwards.
  Assets& Make(std::map<std::string, Bytes> files) {
    auto source = std::make_unique<MadeUpSource>();
    source->files = std::move(files);
    return engine.Provide(std::make_unique<Assets>(std::move(source)));
  }
};

TEST_F(AssetsTest, OneLoadIsSharedAndReadyAtOnceAfterwards) {
  Assets& assets = Make({{"tables/a.bytes", {1, 2}}});
  auto first = assets.Load<Bytes>("tables/a"), second = assets.Load<Bytes>("tables/a");
  // Advance(0) takes in what has arrived without moving the clock.
  while (!first.Done()) {
    engine.inbox.Wait(std::chrono::seconds(10));
    engine.Advance(0);
  }
  EXPECT_EQ(*first.Result(), (Bytes{1, 2}));
  // Compares the pointers, not the bytes: both handles must show one and the same result.
  EXPECT_EQ(first.Result(), second.Result());
  EXPECT_TRUE(assets.Load<Bytes>("tables/a").Done());
  EXPECT_TRUE(assets.Load<Bytes>("").Done());
}

TEST_F(AssetsTest, AFailedLoadEndsWithNoneAndMayBeTriedAgain) {
  Assets& assets = Make({{"a.bytes", {1}}});
  LogCapture log;
  EXPECT_TRUE(assets.Load<Bytes>("nowhere").Done());
  EXPECT_TRUE(log.Contains("nowhere"));
  assets.Hold();
  auto load = assets.Load<Bytes>("a");
  EXPECT_FALSE(load.Done());
  assets.Fail("a");
  EXPECT_TRUE(load.Done());
  EXPECT_EQ(load.Result(), nullptr);
  // A failure is not remembered, so the same id starts afresh and can succeed.
  auto again = assets.Load<Bytes>("a");
  assets.Release("a");
  EXPECT_EQ(*again.Result(), Bytes{1});
}

TEST_F(AssetsTest, WhoAwaitsALoadGoesOnInTheSameCallWhenItIsThere) {
  Assets& assets = Make({{"a.bytes", {7}}, {"b.bytes", {8}}});
  struct Reader : TaskOwner {
    std::vector<int> read;
    Task<> Read(std::string id) {
      auto load = Engine::Current().Get<Assets>().Load<Bytes>(id);
      const auto bytes = co_await load;
      read.push_back(bytes ? bytes->front() : -1);
    }
  } reader;
  // Keeps "a" loaded, so the reader finds it ready and finishes within Start, before any frame.
  const auto held = assets.LoadNow<Bytes>("a");
  Start(reader.Read("a"));
  EXPECT_EQ(reader.read, std::vector{7});
  assets.Hold();
  Start(reader.Read("b"));
  assets.Fail("b");
  engine.Advance(0);
  EXPECT_EQ(reader.read, (std::vector{7, -1}));
}

TEST_F(AssetsTest, ALabelLoadsAllThatCarryIt) {
  Assets& assets = Make({{"tables/a.bytes", {1}}, {"tables/b.bytes", {1, 2, 3}}, {"tablet.bytes", {4}}});
  assets.DefineLabel("Table", "tables/");
  assets.Hold();
  auto group = assets.LoadLabel<Bytes>("Table");
  // The label matches by the prefix "tables/", which "tablet.bytes" lacks: 1 + 3 bytes.
  EXPECT_EQ(group.TotalBytes(), 4u);
  assets.Release("tables/a");
  // Progress counts files, not bytes: one of two is there, though only 1 byte of 4.
  EXPECT_FLOAT_EQ(group.Progress(), 0.5f);
  assets.Fail("tables/b");
  EXPECT_TRUE(group.Done());
}

}  // namespace
