#include "engine/assets/AtlasPacker.h"
#include "engine/assets/SpriteAtlas.h"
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
  Assets& Make(std::map<std::string, Bytes> files) {
    auto source = std::make_unique<MadeUpSource>();
    source->files = std::move(files);
    return engine.Provide(std::make_unique<Assets>(std::move(source)));
  }
};

TEST_F(AssetsTest, OneLoadIsSharedAndReadyAtOnceAfterwards) {
  Assets& assets = Make({{"tables/a.bytes", {1, 2}}});
  auto first = assets.Load<Bytes>("tables/a"), second = assets.Load<Bytes>("tables/a");
  while (!first.Done()) {
    engine.inbox.Wait(std::chrono::seconds(10));
    engine.Advance(0);
  }
  EXPECT_EQ(*first.Result(), (Bytes{1, 2}));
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
  EXPECT_EQ(group.TotalBytes(), 4u);
  assets.Release("tables/a");
  EXPECT_FLOAT_EQ(group.Progress(), 0.5f);
  assets.Fail("tables/b");
  EXPECT_TRUE(group.Done());
}

TEST_F(AssetsTest, AnAtlasComesBackAsPacked) {
  AtlasPacker packer(32);
  auto plain = [](int width, int height, uint8_t grey) {
    return Picture{width, height, std::vector<uint8_t>(static_cast<size_t>(width * height) * 4, grey)};
  };
  EXPECT_FALSE(packer.Add("huge", plain(32, 4, 1)));
  for (int i = 0; i < 6; ++i) EXPECT_TRUE(packer.Add("p" + std::to_string(i), plain(10, 10 + i, static_cast<uint8_t>(200 + i))));
  packer.Pack();
  ASSERT_EQ(packer.Pages().size(), 2u);
  std::map<std::string, Bytes> files;
  const std::string index = packer.Index("icons");
  files["atlases/icons.json"] = Bytes(index.begin(), index.end());
  for (size_t i = 0; i < 2; ++i) files["atlases/icons-" + std::to_string(i) + ".png"] = EncodePng(packer.Pages()[i]);
  const auto atlas = Make(files).LoadNow<SpriteAtlas>("atlases/icons");
  ASSERT_TRUE(atlas);
  EXPECT_EQ(atlas->All().size(), 6u);
  const auto sprite = atlas->Find("p3");
  ASSERT_TRUE(sprite);
  EXPECT_EQ(sprite->height, 13);
  const auto& page = sprite->texture->Pixels();
  EXPECT_EQ(page.pixels[static_cast<size_t>((sprite->y + 12) * page.width + sprite->x + 9) * 4], 203);
}

}  // namespace
