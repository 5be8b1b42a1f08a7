/*
 * Signs players in by token alone and refuses every other way. Results are posted to the inbox, so
 * a caller never hears one before its call returns.
 */
#include "engine/device/SignIn.h"

#include "engine/core/Engine.h"
#include "engine/core/Log.h"
#include "engine/crypto/Digest.h"

namespace engine {

static void Refuse(SignIn::Done done) {
  LogWarning("sign-in", "this device knows guests only");
  Engine::Current().inbox.Post([done = std::move(done)] {
    if (done) done(SignIn::Outcome::Failed);
  });
}

void SignIn::Ask(Provider, const Question&, Answer answer) {
  Refuse([answer = std::move(answer)](Outcome outcome) { answer(outcome, {}); });
}

// The same token is the same user; the id does not give the token away.
void SignIn::SignInWithToken(const std::string& token, Done done) {
  Engine::Current().inbox.Post([this, token, done = std::move(done)] {
    // The user is set before done hears of it. The id is the first 28 of 64 hexadecimal digits,
    // and an empty token leaves an earlier user in place.
    if (!token.empty()) _user = User{HexText(Sha256(AsBytes(token))).substr(0, 28), {}};
    if (done) done(token.empty() ? Outcome::Failed : Outcome::Done);
  });
}

void SignIn::SignInWith(const Credential&, Done done) { Refuse(std::move(done)); }
void SignIn::Link(const Credential&, Done done) { Refuse(std::move(done)); }
void SignIn::SignOut() { _user.reset(); }

}  // namespace engine
