/*
 * Tests that the list of listeners may change while a message is being sent. Each Ear adds its
 * letter to a shared string and may then run an action once, such as removing, registering,
 * broadcasting or destroying; the order of letters shows who was called. Registration is global,
 * so the fixture's engine and the cleared string give each test a fresh start.
 */
#include "core/Handler.h"
#include "core/Messages.h"
#include "engine/core/Engine.h"
#include "engine/core/Log.h"

using namespace ObserverSystem;

namespace {

std::string heard;

struct Ear : Listener {
  char name;
  std::function<void()> then;
  explicit Ear(char name, std::function<void()> then = {}) : name(name), then(std::move(then)) {}
  void OnEvent(const Msg::Base&) override {
    heard += name;
    // A copy: the listener may be destroyed in it.
    if (const auto once = std::exchange(then, nullptr)) once();
  }
};

struct HandlerTest : testing::Test {
  engine::Engine engine;
  HandlerTest() { heard.clear(); }
  void Register(std::initializer_list<Ear*> ears) {
    for (Ear* ear : ears) Handler::RegListner(ear, EType::OnLogin);
  }
  static void Login() { Handler::Broadcast(Msg::OnLogin()); }
};

TEST_F(HandlerTest, ListenersMayChangeTheListDuringABroadcast) {
  auto dying = std::make_unique<Ear>('d');
  Ear late('l'), c('c'), b('b'), a('a', [&] {
    Handler::RemoveListner(&a);  // the next one is not skipped
    Handler::RemoveListner(&c);  // not called any more
    dying.reset();               // neither is a dead one
    Register({&late});           // still hears of it, last
  });
  // First round: a removes itself and c, destroys d and adds late, so b and l follow. The second
  // round adds just "bl".
  Register({&a, &b, &c, dying.get()});
  Login();
  EXPECT_EQ(heard, "abl");
  Login();
  EXPECT_EQ(heard, "ablbl");
  EXPECT_FALSE(Handler::HasListner(&a));
}

TEST_F(HandlerTest, RemovingOneThatWasCalledSkipsNobody) {
  Ear a('a'), b('b', [&] { Handler::RemoveListner(&a, EType::OnLogin); }), c('c');
  // a is passed twice, but once b has removed it, it is not heard a second time.
  Register({&a, &b, &c, &a});
  Login();
  EXPECT_EQ(heard, "abc");
}

TEST_F(HandlerTest, NestedBroadcastsEndBeforeTheOuterOneGoesOn) {
  int depth = 0;
  Ear b('b'), a('a');
  std::function<void()> again = [&] {
    // Eight broadcasts nest, each from inside a. The b of each one waits until the inner ones are
    // done, which gives eight a and then eight b.
    if (++depth < 8) {
      // Set again each time, since an Ear clears its action before running it.
      a.then = again;
      Login();
    }
  };
  a.then = again;
  Register({&a, &b});
  Login();
  EXPECT_EQ(heard, "aaaaaaaa" + std::string(8, 'b'));
}

TEST_F(HandlerTest, ClearingDuringABroadcastIsSafeForNestedOnesAndTheDead) {
  auto dying = std::make_unique<Ear>('d');
  Ear c('c'), a('a', [&] {
    Handler::ClearListener();
    Register({&c});
    Login();
    dying.reset();
  });
  Ear b('b');
  Register({&a, dying.get(), &b});
  // Clearing does not take b from the broadcast under way: a is heard, c in the inner one, then b
  // and c in the outer one, with the dead one left out.
  Login();
  EXPECT_EQ(heard, "acbc");  // c joined during both broadcasts
}

TEST_F(HandlerTest, AnEventThatTheSchemaGainsIsHeardLikeAllOthers) {
  // A number cast into the enum, to show that the handler needs no prepared list of events.
  constexpr auto kNewest = static_cast<EType>(999);
  Ear a('a');
  Handler::RegListner(&a, kNewest);
  Handler::Broadcast(Msg::Base(kNewest));
  EXPECT_EQ(heard, "a");
  Handler::RemoveListner(&a);
  EXPECT_FALSE(Handler::HasListner(&a));
}

TEST_F(HandlerTest, AFailingListenerIsLoggedAndTheOthersGoOn) {
  Ear a('a', [] { throw std::runtime_error("broken ear"); }), b('b');
  Register({&a, &b});
  engine::LogCapture log;
  Login();
  EXPECT_EQ(heard, "ab");
  EXPECT_TRUE(log.Contains("broken ear"));
}

}  // namespace
