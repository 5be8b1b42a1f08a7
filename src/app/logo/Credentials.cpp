/*
 * Turns the callback of the sign-in service into a task that ends with a credential or nothing. It
 * waits until the provider has started, then asks once, or for Apple up to twice.
 */
#include "app/logo/Credentials.h"

#include "core/UtilsCipher.h"
#include "engine/core/Engine.h"

using namespace engine;

Task<std::optional<SignIn::Credential>> AskForCredential(Ref<Component> asker, SignIn::Provider provider,
                                                         bool quietly) {
  SignIn& service = asker->engine().Get<SignIn>();
  co_await Until([&] { return !service.IsStarting(provider); });
  using Answer = std::optional<SignIn::Credential>;
  const bool is_apple = provider == SignIn::Provider::Apple;
  // The provider gets only the hash of the nonce; the raw one goes back as the credential's
  // secret, so both must come from this one string.
  const std::string raw_nonce = is_apple ? Utils::GenerateRandomString(32) : "";
  SignIn::Question question{.quietly = quietly};
  if (is_apple) question = {Utils::GenerateSHA256NonceFromRawNonce(raw_nonce), true};
  // Apple is first asked quietly, for an account that was chosen before.
  for (;; question.quietly = false) {
    Job<Answer> answer;
    service.Ask(provider, question, [answer](SignIn::Outcome outcome, const auto& credential) mutable {
      answer.Finish(outcome == SignIn::Outcome::Done ? Answer(credential) : std::nullopt);
    });
    Answer credential = co_await answer;
    if (credential && is_apple) credential->secret = raw_nonce;
    // Only Apple with `quietly` false gets a second turn: its first question was quiet, so an
    // empty answer leads to an open one, whose answer is final.
    if (credential || quietly || !question.quietly) co_return credential;
  }
}
