/*
 * Checks how skeletons behave as parts of a scene: finding a look by name, posing and moving a
 * figure with the engine's clock, hanging objects on a bone, and sharing the drawing among several
 * renderers. The fixture provides assets from memory before a test asks for a look. Every skeleton
 * file has the same two-bone content there, so the expected places can be worked out by hand from
 * kFigure.
 */
#include "engine/core/Log.h"
#include "engine/graphics/DrawList.h"
#include "engine/graphics/Picture.h"
#include "engine/skeleton/BoneFollower.h"
#include "engine/skeleton/SkeletonRenderer.h"

using namespace engine;

namespace {

// At 100 pixels to a unit the hand rests at (1, 0.5), and "idle" carries it one more unit to the
// right in one second. Change these numbers and the places expected below change with them.
constexpr std::string_view kFigure = R"({
  "sheet": "figure.png", "size": [100, 100], "pixels_per_unit": 100,
  "bones": [{"name": "root"}, {"name": "hand", "parent": "root", "at": [100, 50]}],
  "slots": [{"name": "body", "bone": "root", "wears": "plain"}, {"name": "hand", "bone": "hand", "wears": "plain"}],
  "attachments": {"body": {"plain": {"rect": [0, 0, 100, 100], "pivot": [50, 100]}},
                  "hand": {"plain": {"rect": [0, 0, 20, 20]}}},
  "skins": {"gloom": {}},
  "animations": {"idle": {"bones": {"hand": {"move": [[0, 0, 0], [1, 100, 0]]}}}}
})";

struct Skeletons : AssetSource {
  std::vector<std::string> List() const override {
    return {"skeletons/MO/Npc_Guest.json", "skeletons/MONSTER_BAT.json", "skeletons/MONSTER_GOBLIN.json",
            "skeletons/Pet_Cat.json", "skeletons/Pet_Cat.sheet.svg"};
  }
  // The path decides only the kind of content: any .json is the figure above, anything else a PNG
  // of one white pixel.
  std::optional<Bytes> Read(const std::string& path) const override {
    const ByteView bytes = AsBytes(kFigure);
    if (path.ends_with(".json")) return Bytes(bytes.begin(), bytes.end());
    return EncodePng({1, 1, {255, 255, 255, 255}});
  }
  uint64_t SizeOf(const std::string&) const override { return 1; }
};

struct SkeletonScene : testing::Test {
  SkeletonScene() { engine.Provide(std::make_unique<Assets>(std::make_unique<Skeletons>())); }
  SkeletonRenderer& MakeFigure(const std::string& name) {
    auto& figure = engine.Create("figure").AddComponent<SkeletonRenderer>();
    figure.SetLook(SkeletonLook::Find(name));
    return figure;
  }
  Engine engine;
};

void ExpectPlace(Vec2 got, Vec2 want) {
  EXPECT_NEAR(got.x, want.x, 1e-4f);
  EXPECT_NEAR(got.y, want.y, 1e-4f);
}

TEST_F(SkeletonScene, LooksAreFoundByNameOrFamily) {
  // A name reads file/skin/size, the last two optional. "plain" is not among the file's skins and
  // gives "default". MONSTER_Goat shares MONSTER_ with both monsters, but only GOBLIN goes on with
  // the same two letters, case aside, so it wins over BAT, which is listed first.
  struct {
    std::string name, file, skin;
    float size;
  } const cases[] = {
      {"MONSTER_GOBLIN/gloom/1.5", "MONSTER_GOBLIN", "gloom", 1.5f},
      {"MONSTER_GOBLIN/plain", "MONSTER_GOBLIN", "default", 1},
      {"Pet_Cat", "Pet_Cat", "default", 1},
      {"MO/Npc_Guest", "MO/Npc_Guest", "default", 1},
      {"MO/Npc_Guest3", "MO/Npc_Guest", "default", 1},
      {"MONSTER_Goat/gloom/2", "MONSTER_GOBLIN", "gloom", 2},
      {"Pet_Owl", "Pet_Cat", "default", 1},
  };
  for (const auto& [name, file, skin, size] : cases) {
    const SkeletonLook look = SkeletonLook::Find(name);
    EXPECT_EQ(look.data->name, "skeletons/" + file + ".json") << name;
    EXPECT_EQ(look.skin, skin) << name;
    EXPECT_EQ(look.size, size) << name;
  }
  LogCapture log;
  EXPECT_EQ(SkeletonLook::Find("Dragon").data->slots.size(), 1u);  // a chequered box
  EXPECT_TRUE(log.Contains("Dragon"));
}

TEST_F(SkeletonScene, AFigureIsPosedAtOnceAndMovesWithTheGame) {
  SkeletonRenderer& figure = MakeFigure("MONSTER_GOBLIN/plain/2");
  figure.object().SetLocalPosition({10, 0});
  // No Advance has run yet, so this shows the resting pose: 10 + 2 * 1 = 12 across and 2 * 0.5 = 1
  // up.
  ExpectPlace(figure.BoneInWorld("hand"), {12, 1});
  engine.Advance(0.5);
  // Half a second of "idle" adds 0.5 units, doubled by the look's size. Nobody called Play: the
  // figure starts it by itself.
  ExpectPlace(figure.BoneInWorld("hand"), {13, 1});
  engine.clock.time_scale = 0;
  engine.Advance(0.1);
  ExpectPlace(figure.BoneInWorld("hand"), {13, 1});
  // With the game's time stopped, real time still moves the hand by 0.1 * 2 = 0.2.
  figure.real_time = true;
  engine.Advance(0.1);
  ExpectPlace(figure.BoneInWorld("hand"), {13.2f, 1});
}

TEST_F(SkeletonScene, FollowersKeepToTheirBone) {
  SkeletonRenderer& figure = MakeFigure("Pet_Cat");
  // The mirrored hand is at -(1 + 0.5) = -1.5. As the lamp takes over the scale too, a point one
  // unit to its right lands one unit to its left.
  figure.skeleton().scale.x = -1;
  auto& follower = figure.object().AddChild("lamp").AddComponent<BoneFollower>();
  follower.bone = "hand";
  follower.follows_scale = true;
  engine.Advance(0.5);
  ExpectPlace(follower.object().Position().xy(), {-1.5f, 0.5f});
  ExpectPlace(follower.object().ToWorld({1, 1}), {-2.5f, 1.5f});  // mirrored
}

TEST_F(SkeletonScene, PartsAreDrawnByRenderersOfTheirOwn) {
  SkeletonRenderer& figure = MakeFigure("Pet_Cat");
  figure.sorting_order = 7;
  figure.SplitAt({"hand"});
  // Splitting again at the same slot must not add a second child.
  figure.SplitAt({"hand"});
  ASSERT_EQ(figure.object().ChildCount(), 1u);
  auto* part = figure.object().Find("hand")->GetComponent<SkeletonPart>();
  EXPECT_EQ(part->sorting_order, 12);
  ExpectPlace(part->Bounds().Center(), {1, 0.5f});
  // The hand reaches to 1.1, the body only to 0.5, so the figure's bounds still include what its
  // part draws.
  EXPECT_EQ(figure.Bounds().Right(), part->Bounds().Right());

  DrawList list;
  list.Clear();
  part->Draw(list);
  EXPECT_EQ(list.Plan(8).vertices.size(), 4u);
  // The part drew the hand's four corners; the figure adds only the body's four, so nothing is
  // drawn twice.
  figure.Draw(list);
  EXPECT_EQ(list.Plan(8).vertices.size(), 8u);
}

}  // namespace
