// Words about who plays.
#include "engine/core/Engine.h"
#include "engine/device/SignIn.h"
#include "journey/Journey.h"

namespace journey {
namespace {

// A phone on which the player has an account at every provider. Once one is linked, it signs in as the same user.
class WillingSignIn final : public engine::SignIn {
 public:
  explicit WillingSignIn(const User* user) {
    if (user) _user = *user;
  }

  bool IsReady(Provider) const override { return true; }
  void Ask(Provider provider, const Question&, Answer answer) override { answer(Outcome::Done, {provider, "token"}); }

  void Link(const Credential&, Done done) override {
    _user->providers.push_back("google.com");
    _linked = _user;
    done(Outcome::Done);
  }

  void SignInWith(const Credential&, Done done) override {
    _user = _linked;
    done(_user ? Outcome::Done : Outcome::Failed);
  }

 private:
  std::optional<User> _linked;
};

void KnowProviders(Journey& journey, Arguments) {
  engine::Engine& engine = journey.engine();
  engine.Provide<engine::SignIn>(std::make_unique<WillingSignIn>(engine.Get<engine::SignIn>().CurrentUser()));
}

}  // namespace

AT_START { AddWord("providers", KnowProviders); }

}  // namespace journey
