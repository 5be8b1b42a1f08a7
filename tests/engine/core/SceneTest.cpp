/*
 * Tests the life of scene objects and their components, frame by frame. Witness components write
 * each hook they receive into one shared story, and Told takes the story and empties it, so that
 * each expectation covers only what happened since the last one. Nothing moves until a test calls
 * Advance, which runs starts, frames and fixed steps and then carries out what was put off to the
 * end of the frame, such as destruction and scene loads. Templates, placement, services and the
 * parsing of fields are tested here, too.
 */
#include "engine/core/Engine.h"
#include "engine/core/Log.h"

using namespace engine;

namespace {

// Shared by the whole file; the fixture clears it so that no test sees what an earlier one left.
std::vector<std::string> story;
void Tell(const Component& who, const char* what) { story.push_back(who.object().name + " " + what); }

class Witness : public Component {
 public:
  void OnCreated() override { Tell(*this, "created"); }
  void OnEnabled() override { Tell(*this, "enabled"); }
  void OnStarted() override { Tell(*this, "started"); }
  void OnFrame() override { Tell(*this, "frame"); }
  void OnDisabled() override { Tell(*this, "disabled"); }
  void OnDestroyed() override { Tell(*this, "destroyed"); }
};

class EarlyWitness : public Witness {
 public:
  // Lower orders have their frames first, so this one comes before a plain Witness even when
  // created after it.
  static constexpr int16_t kOrder = -10;
};

class Link : public Component {
 public:
  Ref<Witness> target;
  std::vector<Ref<SceneObject>> objects;
  int32_t count = 0;
  // Names the fields whose values CopiesOfATemplatePointIntoThemselves expects to find in the
  // copy.
  void ListFields(FieldList& fields) override {
    fields.Add("target", target);
    fields.Add("objects", objects);
    fields.Add("count", count);
  }
};
REGISTER_COMPONENT(Link);

class Killer : public Component {
 public:
  // Runs before the victim's Witness, which therefore has started but gets no frame.
  static constexpr int16_t kOrder = -1;
  void OnFrame() override {
    if (SceneObject* victim = engine().Find("victim")) victim->Destroy();
    object().AddChild("heir").AddComponent<Witness>();
    // Removes itself from within its own hook, so it acts once; a second frame would otherwise add
    // a second heir.
    SceneObject::DestroyComponent(*this);
  }
};

struct SceneTest : testing::Test {
  SceneTest() { story.clear(); }
  Engine engine;
  using Story = std::vector<std::string>;
  Story Told() { return std::exchange(story, {}); }
};

TEST_F(SceneTest, HooksRunInTheirOrder) {
  engine.Create("late").AddComponent<Witness>();
  engine.Create("early").AddComponent<EarlyWitness>();
  EXPECT_EQ(Told(), (Story{"late created", "late enabled", "early created", "early enabled"}));
  engine.Advance(0.01);
  // Starts follow the order of creation, frames follow kOrder.
  EXPECT_EQ(Told(), (Story{"late started", "early started", "early frame", "late frame"}));
  engine.Find("late")->SetActive(false);
  engine.Advance(0.01);
  EXPECT_EQ(Told(), (Story{"late disabled", "early frame"}));
}

TEST_F(SceneTest, WhoSwitchesItselfOffAndOnAtItsStartHasOneFrameAFrame) {
  struct Restless : Witness {
    void OnStarted() override {
      // Leaves and rejoins the engine's frame calls while the start is still running. Being
      // entered twice would show as two frames in one.
      SetEnabled(false);
      SetEnabled(true);
    }
  };
  engine.Create("restless").AddComponent<Restless>();
  engine.Advance(0.01);
  // Throws away the story of the first frame, in which the switching itself is told.
  Told();
  engine.Advance(0.01);
  EXPECT_EQ(Told(), (Story{"restless frame"}));
}

TEST_F(SceneTest, TheDestroyedAreOutAtOnceAndEndWithTheFrame) {
  SceneObject& parent = engine.Create("parent");
  SceneObject& child = parent.AddChild("child");
  Ref<Witness> witness = &child.AddComponent<Witness>();
  engine.Advance(0.01);
  Told();
  child.Destroy();
  EXPECT_EQ(parent.ChildCount(), 0u);
  EXPECT_EQ(engine.FindFirst<Witness>(), nullptr);
  // Destroy takes the child out of its parent and out of searches at once, but its hooks wait for
  // the end of the frame and references hold until then.
  EXPECT_TRUE(Told().empty());
  EXPECT_TRUE(witness);
  engine.Advance(0.01);
  EXPECT_EQ(Told(), (Story{"child disabled", "child destroyed"}));
  EXPECT_FALSE(witness);
  // An emptied reference throws when used instead of reaching into freed memory.
  EXPECT_THROW(witness->OnFrame(), std::logic_error);
}

TEST_F(SceneTest, AComponentMayDestroyOthersAndAddSomeDuringAPass) {
  engine.Create("killer").AddComponent<Killer>();
  engine.Create("victim").AddComponent<Witness>();
  engine.Advance(0.01);
  // The heir is created and enabled in the middle of the pass, but its start and first frame wait
  // for the next Advance.
  EXPECT_EQ(Told(), (Story{"victim created", "victim enabled", "victim started", "heir created", "heir enabled",
                           "victim disabled", "victim destroyed"}));
  engine.Advance(0.01);
  EXPECT_EQ(Told(), (Story{"heir started", "heir frame"}));
}

TEST_F(SceneTest, AComponentThatRemovesItselfHidesNoOther) {
  class Passing : public Component {
   public:
    // Removes itself while the copy's components are being told of their creation. The Witness
    // behind it must not be skipped.
    void OnCreated() override { SceneObject::DestroyComponent(*this); }
  };
  Template panel("panel");
  panel.root().AddComponent<Passing>();
  panel.root().AddComponent<Witness>();
  Instantiate(panel.root());
  EXPECT_EQ(Told(), (Story{"panel created", "panel enabled"}));
}

TEST_F(SceneTest, AHookThatThrowsIsLoggedAndTheOthersGoOn) {
  class Thrower : public Component {
   public:
    // Uses an empty reference, which throws. The engine has to catch that for each hook, or the
    // other object would lose its frame.
    void OnFrame() override { Ref<Witness>()->OnFrame(); }
  };
  engine.Create("thrower").AddComponent<Thrower>();
  engine.Create("other").AddComponent<Witness>();
  LogCapture log;
  engine.Advance(0.01);
  EXPECT_TRUE(log.Contains("an empty reference to"));
  EXPECT_EQ(Told().back(), "other frame");
}

TEST_F(SceneTest, CopiesOfATemplatePointIntoThemselves) {
  Template panel("panel");
  SceneObject& inner = panel.root().AddChild("inner");
  Link& link = panel.root().AddComponent<Link>();
  link.target = &inner.AddComponent<Witness>();
  SceneObject& outside = engine.Create("outside");
  // One reference into the template and one out of it. In the copy the first must lead to the
  // copy's own child, the second still to the same outside object.
  link.objects = {&inner, &outside};
  link.count = 3;
  inner.SetLocalPosition({1, 2, 3});
  engine.Advance(0.01);
  // A template is no part of the scene: neither adding a Witness to it nor a frame calls any hook.
  EXPECT_TRUE(Told().empty());

  SceneObject& copy = Instantiate(panel.root());
  EXPECT_EQ(Told(), (Story{"inner created", "inner enabled"}));
  Link& copied = *copy.GetComponent<Link>();
  EXPECT_EQ(copied.target, copy.Find("inner")->GetComponent<Witness>());
  EXPECT_EQ(copied.objects[0], copy.Child(0));
  EXPECT_EQ(copied.objects[1], &outside);
  EXPECT_EQ(copied.count, 3);
  EXPECT_EQ(copy.Child(0)->LocalPosition(), Vec3(1, 2, 3));
}

TEST_F(SceneTest, AnInactiveCopyIsCreatedWhenItFirstBecomesActive) {
  Template hidden("hidden");
  hidden.root().AddComponent<Witness>();
  hidden.root().SetActive(false);
  SceneObject& copy = Instantiate(hidden.root());
  // An inactive copy is not even told of its creation until it is switched on.
  EXPECT_TRUE(Told().empty());
  copy.SetActive(true);
  EXPECT_EQ(Told(), (Story{"hidden created", "hidden enabled"}));
}

TEST_F(SceneTest, TheOldSceneEndsBeforeTheNewOneBegins) {
  engine.DefineScene("village", [&] { engine.Create("house").AddComponent<Witness>(); });
  engine.Create("lasting").SurviveSceneLoads();
  EXPECT_TRUE(engine.LoadScene("village"));
  // LoadScene only notes the wish; the scene is built in the next Advance.
  EXPECT_EQ(engine.Find("house"), nullptr);
  engine.Advance(0.01);
  Told();
  engine.LoadScene("village");
  engine.Advance(0.01);
  // The old house still has its whole frame before it ends, and the new one is created only after
  // that. The new one's start belongs to the frame after.
  EXPECT_EQ(Told(), (Story{"house started", "house frame", "house disabled", "house destroyed", "house created",
                           "house enabled"}));
  EXPECT_NE(engine.Find("lasting"), nullptr);

  int calls = 0;
  // First due after 0.1 s and then every 0.1 s. It belongs to the scene's root, so it must end
  // with the scene, and the 0.2 s after the load bring no second call.
  engine.scheduler.CallLater(
      &engine.SceneRoot(), 0.1, [&] { ++calls; }, 0.1);
  engine.Advance(0.2);
  engine.LoadScene("village");
  engine.Advance(0.01);
  engine.Advance(0.2);
  EXPECT_EQ(calls, 1);
  LogCapture log;
  EXPECT_FALSE(engine.LoadScene("nowhere"));
}

TEST_F(SceneTest, PlacesConvertBetweenLocalAndWorld) {
  SceneObject& parent = engine.Create("parent");
  parent.SetLocalPosition({10, 0, 1});
  parent.SetLocalRotation(90);
  parent.SetLocalScale({2, 2, 1});
  SceneObject& child = parent.AddChild("child");
  child.SetLocalPosition({1, 0, 2});
  auto near = [](Vec3 a, Vec3 b) { return (a - b).Length() < 1e-4f; };
  // Scaled by 2, (1, 0) becomes (2, 0); turned by 90 degrees, (0, 2); moved by the parent, (10,
  // 2). The depth is 1 + 1 * 2 = 3.
  EXPECT_TRUE(near(child.Position(), {10, 2, 3}));
  // Without a second argument, SetParent keeps the place in the world and changes the local one.
  child.SetParent(nullptr);
  EXPECT_TRUE(near(child.Position(), {10, 2, 3}));
  EXPECT_NEAR(child.Rotation(), 90, 1e-4);
  child.SetParent(&parent, Keep::LocalPlacement);
  child.SetPosition({10, 4, 0});
  // The way back: (10, 4, 0) less the parent's (10, 0, 1) is (0, 4, -1), turned back (4, 0, -1),
  // and halved in x and y (2, 0, -1).
  EXPECT_TRUE(near(child.LocalPosition(), {2, 0, -1}));
  LogCapture log;
  // This would close a circle of parents, so it is refused and the parent stays at the top.
  parent.SetParent(&child);
  EXPECT_EQ(parent.Parent(), nullptr);
}

TEST_F(SceneTest, OnlyChangesOfTheWindowAreTold) {
  class Watcher : public Component {
   public:
    void OnWindowShown(bool shown) override { story.push_back(shown ? "shown" : "hidden"); }
  };
  engine.Create("watcher").AddComponent<Watcher>();
  for (const bool shown : {true, true, false, false, true}) engine.ShowWindow(shown);
  // The window counts as shown from the beginning, so the first two calls tell nothing, nor does
  // the repeated false.
  EXPECT_EQ(Told(), (Story{"hidden", "shown"}));
}

TEST_F(SceneTest, FixedStepsFollowGameTime) {
  class Stepper : public Component {
   public:
    int steps = 0;
    void OnFixedStep() override { ++steps; }
  };
  Stepper& stepper = engine.Create("stepper").AddComponent<Stepper>();
  // A power of two, exact in binary, so 0.125 s makes exactly 4 steps without rounding.
  engine.clock.fixed_step = 0.03125f;
  engine.Advance(0);
  engine.Advance(0.125);
  EXPECT_EQ(stepper.steps, 4);
  engine.clock.time_scale = 0;
  engine.Advance(1);
  EXPECT_EQ(stepper.steps, 4);
}

TEST_F(SceneTest, ServicesEndInReverseOrder) {
  struct Named {
    std::string name;
    // The order in which the names arrive in the story is the order of destruction.
    ~Named() { story.push_back(name); }
  };
  struct First : Named {};
  struct Second : Named {};
  {
    Engine inner;
    inner.Get<First>().name = "first";
    inner.Get<Second>().name = "second";
    EXPECT_EQ(&inner.Get<First>(), inner.Peek<First>());
  }
  EXPECT_EQ(Told(), (Story{"second", "first"}));
  // Once the inner engine is gone, the outer one must be the current one again.
  EXPECT_EQ(&Engine::Current(), &engine);
}

TEST(Fields, ReadAuthoredText) {
  struct NoNodes : FieldSource {
    SceneObject* Node(std::string_view) const override { return nullptr; }
  } none;
  // Strips reference and const from the field's type, since the traits are looked up by the plain
  // type.
  auto parse = [&](auto& field, std::string_view text) {
    return FieldTraits<std::remove_cvref_t<decltype(field)>>::Parse(field, text, none);
  };
  int8_t small = 0;
  EXPECT_TRUE(parse(small, "-12"));
  // An int8_t ends at 127; too large a number is refused rather than wrapped round.
  EXPECT_FALSE(parse(small, "300"));
  float number = 0;
  EXPECT_FALSE(parse(number, "nan"));
  Vec3 v;
  // The third number may be left out and stays 0.
  EXPECT_TRUE(parse(v, "1, 2.5"));
  EXPECT_EQ(v, Vec3(1, 2.5f));
  Color c;
  EXPECT_TRUE(parse(c, "#FF000080"));
  EXPECT_FALSE(parse(c, "red"));
  std::vector<int32_t> list;
  EXPECT_TRUE(parse(list, "1|2|3"));
  EXPECT_EQ(list, (std::vector{1, 2, 3}));
}

}  // namespace
