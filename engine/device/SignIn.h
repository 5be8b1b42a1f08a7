#pragma once

namespace engine {

// Knows who plays: a guest with a token from the game's own server, or somebody with an account elsewhere.
// This one knows guests only, as there is nobody here to ask for the others; phones derive from it.
// All answers come in a later frame, each exactly once.
class SignIn {
 public:
  enum class Provider { Google, Apple, Facebook, Twitter };
  enum class Outcome { Done, Cancelled, Failed };

  struct User {
    std::string id;
    std::vector<std::string> providers;  // "google.com" and the like; none for a guest
  };
  // What a provider says of somebody. Secret: it never goes into the log.
  struct Credential {
    Provider provider{};
    std::string token;
    std::string secret;  // Twitter: the token's secret; Apple: the raw nonce
    std::string code;    // Apple: the authorization code
  };
  struct Question {
    std::string hashed_nonce;  // Apple only
    bool quietly = false;      // only if it takes no screen: an account that was chosen before
  };
  using Done = std::function<void(Outcome)>;
  using Answer = std::function<void(Outcome, const Credential&)>;

  virtual ~SignIn() = default;

  // Whether the service, or the provider's part of it, has started. A provider that the platform lacks never
  // has.
  virtual bool IsReady() const { return true; }
  virtual bool IsReady(Provider) const { return false; }
  // One that is neither ready nor starting refuses at once.
  virtual bool IsStarting(Provider) const { return false; }

  // None while nobody is signed in.
  const User* CurrentUser() const { return _user ? &*_user : nullptr; }
  std::string UserId() const { return _user ? _user->id : std::string(); }

  // Lets the player choose an account at the provider.
  virtual void Ask(Provider provider, const Question& question, Answer answer);
  virtual void SignInWithToken(const std::string& token, Done done);
  virtual void SignInWith(const Credential& credential, Done done);
  // Adds the provider's account to the current user.
  virtual void Link(const Credential& credential, Done done);
  virtual void SignOut();

 protected:
  std::optional<User> _user;
};

}  // namespace engine
