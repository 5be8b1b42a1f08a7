/*
 * Tests what the game asks of the device: opening pages, ratings, sign-in and purchases. A quiet
 * device notes the address it is told to open instead of opening it. Answers do not come within
 * the call that asked but in a later frame, so the tests call Advance before they look at the
 * outcome.
 */
#include "engine/core/Engine.h"
#include "engine/core/Log.h"
#include "engine/device/Device.h"
#include "engine/device/SignIn.h"
#include "engine/device/Store.h"

namespace engine {
namespace {

struct QuietDevice : Device {
  bool Open(const std::string& url) override { return opened = url, true; }
  // Answers each question with its first button, which in the rating test is "Rate".
  size_t Ask(const std::string&, const std::string&, const std::vector<std::string>&) override { return 0; }
  std::string opened;
};

TEST(Device, OpensOnlyWebAndStorePages) {
  LogCapture log;
  QuietDevice device;
  for (const char* url : {"https://duskmere.example/help?a=1", "http://x", "market://details?id=game"}) {
    EXPECT_TRUE(device.OpenUrl(url));
    EXPECT_EQ(device.opened, url);
  }
  device.opened.clear();
  for (const char* url :
       {"", "file:///etc/passwd", "--help", "javascript:alert(1)", "https://x y", "http://x\n--new-window"})
    EXPECT_FALSE(device.OpenUrl(url)) << url;
  // Refused addresses must be stopped before Open, so the noted one stays empty.
  EXPECT_EQ(device.opened, "");
}

TEST(Device, AsksLaterAndOpensTheStoreForARating) {
  // Not handed to the device, yet it must exist: the question waits for its next frame.
  Engine engine;
  QuietDevice device;
  device.AskForRating("Hello", "Like it?", {"Rate", "Later"}, "https://store");
  EXPECT_EQ(device.opened, "");
  engine.Advance(0.1);
  EXPECT_EQ(device.opened, "https://store");
}

// Needs no network, and the host may come with a scheme or as an IPv6 address in brackets.
TEST(Device, IsAlwaysReachedByItself) {
  for (const char* host : {"127.0.0.1", "localhost", "http://127.0.0.1", "[::1]"})
    EXPECT_TRUE(Device().CanReach(host)) << host;
}

TEST(SignIn, KnowsAGuestByItsToken) {
  LogCapture log;
  Engine engine;
  SignIn& sign_in = engine.Get<SignIn>();
  std::vector<SignIn::Outcome> outcomes;
  const auto note = [&](SignIn::Outcome outcome) { outcomes.push_back(outcome); };

  sign_in.SignInWithToken("a secret token", note);
  // Not signed in until the next frame, even with a good token.
  EXPECT_EQ(sign_in.CurrentUser(), nullptr);
  engine.Advance(0.1);
  const std::string first = sign_in.UserId();
  EXPECT_NE(first, "");
  sign_in.SignOut();
  EXPECT_EQ(sign_in.UserId(), "");
  sign_in.SignInWithToken("a secret token", note);
  engine.Advance(0.1);
  // The id follows from the token, so the same guest is known again after signing out.
  EXPECT_EQ(sign_in.UserId(), first);

  sign_in.SignInWithToken("", note);
  sign_in.Ask(SignIn::Provider::Google, {}, [&](SignIn::Outcome outcome, auto&) { note(outcome); });
  engine.Advance(0.1);
  using enum SignIn::Outcome;
  // Each request reports exactly once, in the order of asking; the empty token and the provider
  // fail.
  EXPECT_EQ(outcomes, (std::vector{Done, Done, Failed, Failed}));
  // The capture began before the engine, so it covers the whole test: the token must not appear in
  // the log.
  EXPECT_FALSE(log.Contains("secret"));
}

TEST(Store, TellsOfAPurchaseUntilItIsConfirmed) {
  Engine engine;
  Store store;
  std::vector<std::string> bought;
  std::string failed;
  const Store::Events events{
      .started = {},
      .purchased = [&](const Store::Transaction& transaction) { bought.push_back(transaction.id); },
      .failed = [&](const std::string& product, const std::string&) { failed = product; }};
  store.Start({"gems_10"}, events);
  store.Buy("gems_10");
  // Not among the products given to Start, so it ends in the failed event.
  store.Buy("gems_11");
  engine.Advance(0.1);
  ASSERT_EQ(bought.size(), 1u);
  EXPECT_EQ(failed, "gems_11");

  // The purchase was not confirmed, so starting again tells of it once more under the same id.
  // Whoever grants the goods must expect to hear of one purchase twice.
  store.Start({"gems_10"}, events);
  engine.Advance(0.1);
  ASSERT_EQ(bought.size(), 2u);
  EXPECT_EQ(bought[0], bought[1]);
  store.Confirm(bought[0]);
  store.Start({"gems_10"}, events);
  engine.Advance(0.1);
  // After Confirm a new start stays silent about it.
  EXPECT_EQ(bought.size(), 2u);
}

}  // namespace
}  // namespace engine
