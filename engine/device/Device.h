#pragma once

namespace engine {

// What the game asks of the phone or computer that it runs on. This is a Linux desktop; others derive from
// it.
class Device {
 public:
  enum class Platform { Android, Ios, Other };

  virtual ~Device() = default;

  // What the game's servers are told: the setting "platform".
  virtual Platform PlatformId() const;
  virtual std::string AppVersion() const;

  // Shows a web page, the game's page in the platform's store, or a letter to write. False, and nothing is opened,
  // for any other address: it may come from outside.
  bool OpenUrl(const std::string& url);

  // The platform's own screens for players; false where it has none, as here.
  virtual bool HasPlayerScreens() const { return false; }
  virtual bool ShowAchievements() { return false; }
  virtual bool ShowLeaderboard() { return false; }
  // Lets the player invite friends of a social network. `sent` hears the request's id and who was invited; false,
  // and it hears nothing, where there is no such network.
  using Invited = std::function<void(const std::string& request_id, const std::vector<std::string>& friends)>;
  virtual bool CanInviteFriends() const { return false; }
  virtual bool InviteFriends(const std::string& /*title*/, const std::string& /*message*/, Invited /*sent*/) {
    return false;
  }

  // A window of the system's own, which needs nothing of the game. `answered` receives the number of the
  // button, in a later frame; without a screen that is the last button.
  void Alert(const std::string& title, const std::string& message, std::vector<std::string> buttons,
             std::function<void(size_t button)> answered = {});
  // Asks for a rating in the store; whoever wants to give one finds its page open.
  void AskForRating(const std::string& title, const std::string& message, std::vector<std::string> buttons,
                    const std::string& store_url);

  // Whether a message to the host could leave the device. This device itself is always reached.
  virtual bool CanReach(std::string_view host) const;

  virtual void SetClipboard(const std::string& text);

 protected:
  virtual bool Open(const std::string& url);
  virtual size_t Ask(const std::string& title, const std::string& message, const std::vector<std::string>& buttons);
};

}  // namespace engine
