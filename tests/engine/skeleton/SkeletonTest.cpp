/*
 * Checks the skeleton itself, without an engine or scene: reading its data, posing bones, playing
 * tracks with their events, and building meshes. The parsed arm is shared by the tests, while
 * pose, tracks, attachments and draw order belong to the Skeleton each test makes. Play chooses an
 * animation, Advance moves it on and tells its events, and BonePosition, Box and Meshes then show
 * the result. Vertices and texture coordinates are compared with values worked out from kArm.
 */
#include "engine/core/Log.h"
#include "engine/graphics/Texture.h"
#include "engine/skeleton/Skeleton.h"

using namespace engine;

namespace {

// Stands in for loading a sheet. A null result plays the part of a picture that can't be loaded;
// otherwise each call makes a new white texture of 100 * 100 * 4 bytes, so two skeletons read
// separately have different sheets.
std::shared_ptr<Texture> Sheet(const std::string& file) {
  if (file == "missing.svg") return nullptr;
  return std::make_shared<Texture>(Picture{100, 100, std::vector<uint8_t>(40000, 255)});
}

// 100 pixels are a unit. An arm of two bones, and a head that can be drawn behind it.
constexpr std::string_view kArm = R"({
  "sheet": "arm.svg", "size": [100, 100], "pixels_per_unit": 100,
  "bones": [
    {"name": "root", "at": [0, 100]},
    {"name": "arm", "parent": "root", "at": [0, 100]},
    {"name": "hand", "parent": "arm", "at": [100, 0]}
  ],
  "slots": [
    {"name": "head", "bone": "root", "wears": "plain"},
    {"name": "arm", "bone": "arm", "wears": "sleeve"},
    {"name": "hand", "bone": "hand", "wears": "empty"}
  ],
  "attachments": {
    "head": {"plain": {"rect": [0, 0, 20, 20]}, "angry": {"rect": [20, 0, 20, 20]}},
    "arm": {"sleeve": {"rect": [0, 50, 100, 20], "pivot": [0, 60], "grid": [2, 1], "bones": ["arm", "hand"]}},
    "hand": {"empty": {}, "sword": {"rect": [60, 0, 10, 40], "pivot": [65, 40]}}
  },
  "skins": {"red": {"head": {"plain": {"rect": [40, 0, 20, 20]}}}},
  "animations": {
    "swing": {
      "bones": {"arm": {"rotate": [[0, 0], [1, 90], [2, 0]]}},
      "events": [[0, "begin"], [0.5, "hit"], [2, "end"]]
    },
    "rage": {
      "duration": 1,
      "attachments": {"head": [[0, "angry"]]},
      "colors": {"arm": [[0, "#ff0000"], [1, "#ff000000"]]},
      "order": [[0.5, {"head": 5}]]
    }
  }
})";

// Parsed at the first call and kept for the whole run. The data is const, so one test can't change
// it for the next.
std::shared_ptr<const SkeletonData> Arm() {
  static const auto data = ReadSkeleton(kArm, "arm", Sheet);
  return data;
}

void ExpectAt(Vec2 got, Vec2 want) {
  EXPECT_NEAR(got.x, want.x, 1e-4f);
  EXPECT_NEAR(got.y, want.y, 1e-4f);
}

// The part number of each mesh in drawing order, which shows where separators cut the drawing.
std::vector<int> Parts(const Skeleton& skeleton) {
  std::vector<int> parts;
  for (const SkeletonMesh& mesh : skeleton.Meshes()) parts.push_back(mesh.part);
  return parts;
}

}  // namespace

TEST(Skeleton, PosesBones) {
  Skeleton skeleton(Arm());
  // The offsets add up along the parents: root (0, 1), arm (0, 2), hand (1, 2). An unknown bone
  // gives the origin.
  ExpectAt(skeleton.BonePosition("hand"), {1, 2});
  ExpectAt(skeleton.BonePosition("tail"), {0, 0});

  skeleton.Play("swing", false);
  skeleton.Advance(0.5f);
  const float half = std::sqrt(0.5f);
  // Half a second is half way to 90 degrees, so the hand is at 45 degrees on a circle of radius 1
  // around the arm's joint at (0, 2).
  ExpectAt(skeleton.BonePosition("hand"), {half, 2 + half});
  skeleton.Advance(0.5f);
  ExpectAt(skeleton.BonePosition("hand"), {0, 3});
  skeleton.scale = {-2, 1};
  // The setup pose drops the 90 degrees of the swing but keeps the scale, so the hand's (1, 2)
  // becomes (-2, 2).
  skeleton.SetToSetupPose();
  ExpectAt(skeleton.BonePosition("hand"), {-2, 2});
}

TEST(Skeleton, TellsEachEventOnceAcrossLoops) {
  Skeleton skeleton(Arm());
  std::string told;
  skeleton.on_start = [&](SkeletonTrack& track) { told += track.animation->name + ":"; };
  skeleton.on_event = [&](SkeletonTrack&, const SkeletonEvent& event) { told += event.name[0]; };
  const auto track = skeleton.Play("swing", true);
  // An event at time 0 must be told once, although both an Advance of nothing and the next one
  // touch that time.
  skeleton.Advance(0);
  skeleton.Advance(0.4f);
  EXPECT_EQ(told, "swing:b");
  skeleton.Advance(0.2f);
  EXPECT_EQ(told, "swing:bh");
  // The time goes from 0.6 to 2.1, so one step tells "end" at 2 and then "begin" of the next
  // round, in this order.
  skeleton.Advance(1.5f);  // over the end
  EXPECT_EQ(told, "swing:bheb");
  // At double speed 0.25 seconds count as 0.5, from 0.1 to 0.6 in the new round, which passes
  // "hit" again.
  track->speed = 2;
  skeleton.Advance(0.25f);
  EXPECT_EQ(told, "swing:bhebh");
  EXPECT_FALSE(track->Ended());
}

TEST(Skeleton, ATrackEndsWhenReplacedOrPlayedOut) {
  Skeleton skeleton(Arm());
  const auto first = skeleton.Play("swing", true);
  // "swing" gives no duration, so it lasts until its last key at 2.
  EXPECT_EQ(first->EndTime(), 2);
  // An unknown animation gives null and leaves the current track playing.
  EXPECT_EQ(skeleton.Play("dance", true), nullptr);
  EXPECT_FALSE(first->Ended());
  const auto second = skeleton.Play("rage", false);
  EXPECT_TRUE(first->Ended());
  skeleton.Advance(0.9f);
  EXPECT_FALSE(second->Ended());
  skeleton.Advance(0.2f);
  EXPECT_TRUE(second->Ended());

  // A listener that starts something else hears no more of the old animation.
  int heard = 0;
  // The first event, at time 0, replaces "swing" by "rage", which has no events. The five seconds
  // would also pass "hit" and "end", but these belong to a track that has been replaced.
  skeleton.on_event = [&](SkeletonTrack&, const SkeletonEvent&) { ++heard, skeleton.Play("rage", true); };
  skeleton.Play("swing", false);
  skeleton.Advance(5);
  EXPECT_EQ(heard, 1);
}

TEST(Skeleton, TheWideBoxHoldsTheFigureInEveryPose) {
  Skeleton skeleton(Arm());
  skeleton.scale = {-2, 1};
  skeleton.SetAttachment("hand", "sword");
  skeleton.Play("swing", true);
  // Twenty steps of 0.1 take the arm through one whole swing. The negative scale checks that the
  // box keeps its corners in order when the figure is mirrored.
  for (int step = 0; step < 20; ++step) {
    skeleton.Advance(0.1f);
    const Rect wide = skeleton.WideBox(), box = skeleton.Box();
    EXPECT_TRUE(wide.Contains(box.Min()) && wide.Contains(box.Max())) << step;
  }
  // Without a limit, a box of any huge size would pass the loop above.
  EXPECT_LT(skeleton.WideBox().width, 10);
}

TEST(Skeleton, AnimationsChangeTheDrawingOnlyWhileTheyPlay) {
  Skeleton skeleton(Arm());
  skeleton.Play("rage", false);
  skeleton.Advance(0.4f);
  ASSERT_EQ(skeleton.Meshes().size(), 1u);
  // The angry head begins at pixel 20 of 100, hence 0.2; the plain one would give 0.
  EXPECT_FLOAT_EQ(skeleton.Meshes()[0].mesh.vertices[0].uv.x, 0.2f);        // the angry head, first
  // After 0.4 of the fade, alpha is 0.6 * 255 = 153, or 0x99. Packed colours hold alpha in the
  // highest byte and red in the lowest.
  EXPECT_EQ(skeleton.Meshes()[0].mesh.vertices.back().color, 0x990000FFu);  // the arm fades
  skeleton.Advance(0.4f);
  // Past the key at 0.5 the head moves up five places, more than there are, and so ends last. The
  // first vertex is now the sleeve's, whose picture begins at pixel 50 of 100.
  EXPECT_FLOAT_EQ(skeleton.Meshes()[0].mesh.vertices[0].uv.y, 0.5f);  // the head has moved to the front
  skeleton.Play("swing", false);
  skeleton.Advance(0);
  EXPECT_FLOAT_EQ(skeleton.Meshes()[0].mesh.vertices[0].uv.x, 0);
}

TEST(Skeleton, BendsAPictureWithItsBones) {
  Skeleton skeleton(Arm());
  const auto& vertices = skeleton.Meshes()[0].mesh.vertices;
  // The head has four corners. The sleeve's grid of 2 by 1 cells needs 3 * 2 = 6 points, the upper
  // row first.
  ASSERT_EQ(vertices.size(), 4u + 6u);
  ExpectAt(vertices[4].position, {0, 2.1f});
  // The sleeve is 100 pixels long and reaches from the arm's joint to the hand; its pivot lies at
  // half its height of 20, so the upper edge is 0.1 above the bones.
  ExpectAt(vertices[6].position, {1, 2.1f});
}

TEST(Skeleton, WearsUntakenItemsOfOthersAndSkins) {
  Skeleton skeleton(Arm());
  // The pointer is declared outside the block because the sword has to outlive the skeleton it was
  // found in.
  std::shared_ptr<const SkeletonAttachment> sword;
  {
    const Skeleton armoury(ReadSkeleton(kArm, "armoury", Sheet));
    sword = armoury.FindAttachment("hand", "sword");
    EXPECT_TRUE(skeleton.PutAttachment("arm", armoury.FindAttachment("arm", "sleeve")));
  }
  EXPECT_TRUE(skeleton.PutAttachment("hand", sword));
  EXPECT_FALSE(skeleton.PutAttachment("foot", sword));
  // The head is on this skeleton's sheet, sleeve and sword on the armoury's. Neighbours on one
  // sheet share a mesh, so there are two, not three.
  EXPECT_EQ(skeleton.Meshes().size(), 2u);  // two sheets
  // The sword's pivot is the middle of its lower edge, so its lower right corner is 0.05 beside
  // the hand at (1, 2).
  ExpectAt(skeleton.Meshes()[1].mesh.vertices.back().position, {1.05f, 2});

  EXPECT_TRUE(skeleton.SetAttachment("hand", "empty"));
  // A refused attachment leaves the slot as it was, and so does a refused skin: the head below is
  // still the red one, from pixel 40.
  EXPECT_FALSE(skeleton.SetAttachment("hand", "fork"));
  EXPECT_EQ(skeleton.Attachment("hand")->name, "empty");
  EXPECT_TRUE(skeleton.SetSkin("red"));
  EXPECT_FALSE(skeleton.SetSkin("blue"));
  EXPECT_FLOAT_EQ(skeleton.Meshes()[0].mesh.vertices[0].uv.x, 0.4f);
}

TEST(Skeleton, SplitsTheDrawingAtSeparators) {
  Skeleton skeleton(Arm());
  skeleton.SetAttachment("hand", "sword");
  EXPECT_EQ(Parts(skeleton), (std::vector<int>{0}));
  // Separators may be named in any order: the parts are numbered by the drawing, with the head in
  // 0, the arm in 1 and the hand in 2.
  skeleton.SetSeparators({"hand", "arm"});
  EXPECT_EQ(Parts(skeleton), (std::vector<int>{0, 1, 2}));
  // A move beyond the end stops at the end. The arm now comes first and opens part 1 at once, so
  // part 0 has nothing to draw and no mesh, while the head joins the hand in part 2.
  skeleton.MoveInDrawOrder("head", 999);
  EXPECT_EQ(skeleton.DrawOrder(), (std::vector<int>{1, 2, 0}));
  EXPECT_EQ(Parts(skeleton), (std::vector<int>{1, 2}));
}

TEST(Skeleton, ReportsBrokenFilesAndGoesOn) {
  struct {
    std::string text, reported;
  } const cases[] = {
      {"{\"bones\": [\n{]", "line 2"},
      {"[]", "no object"},
      {R"({"bones": [{"name": "a"}, {"name": "b", "parent": "c"}]})", "bones/1: no bone 'c'"},
      {R"({"bones": [{"name": "a"}], "animations": {"go": {"bones": {"b": {}}}}})", "animations/go/bones/b: no bone"},
      {R"({"bones": [{"name": "a"}], "animations": {"go": {"bones": {"a": {"move": [[1, 0, 0], [0, 1, 1]]}}}}})",
       "not in order"},
      {R"({"sheet": "missing.svg", "size": [9, 9], "bones": [{"name": "a"}]})", "missing.svg"},
      {R"({"bones": [{"name": "a"}], "slots": [{"name": "s", "bone": "a", "color": "red"}]})", "slots/0: 'red'"},
  };
  for (const auto& [text, reported] : cases) {
    // A new capture for each case keeps the report of an earlier file from passing for this one.
    LogCapture log;
    Skeleton skeleton(ReadSkeleton(text, "broken.json", Sheet));
    EXPECT_TRUE(log.Contains("broken.json")) << text;
    EXPECT_TRUE(log.Contains(reported)) << text << "\n" << log.Lines().front();
    // Whatever could be read must still play and advance without failing, even where "go" doesn't
    // exist.
    skeleton.Play("go", true);
    skeleton.Advance(1);
  }
  LogCapture log;
  EXPECT_EQ(Skeleton(ReadSkeleton("", "empty.json", Sheet)).Meshes().size(), 1u);  // something is seen
}
