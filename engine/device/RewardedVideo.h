#pragma once

namespace engine {

// Short films that pay the player for watching, from one network of advertisers. This one is a stand-in that has always
// one to load; phones derive from it, one class a network. No event is told once it is destroyed.
class RewardedVideo {
 public:
  struct Reward {
    std::string type;
    double amount = 0;
  };
  // What the network knows the game by, and the devices that it is not to pay for.
  struct Account {
    std::string key;
    std::vector<std::string> test_devices;
  };
  // They come in a later frame; from a real network on any thread, and `closed` before or after `rewarded`.
  struct Events {
    std::function<void()> started = [] {};
    std::function<void(bool has_film)> loaded = [](bool) {};
    std::function<void(const Reward&)> rewarded = [](const Reward&) {};
    std::function<void()> closed = [] {};
    std::function<void()> show_failed = [] {};
    std::function<void(bool has_banner)> banner_loaded = [](bool) {};
  };
  // How the stand-in lets a film end. Of a silent one nothing more is heard.
  enum class Outcome { Watched, Skipped, Failed, Silent };

  virtual ~RewardedVideo() = default;
  virtual void Start(const Account& account, Events events);
  virtual bool IsStarted() const { return _events != nullptr; }
  virtual void Load();
  virtual bool IsReady() const { return _has_film; }
  // Shows the loaded film, and uses it up.
  virtual void Show();
  virtual void SetAppPaused(bool /*paused*/) {}

  // A strip at the top of the screen. The stand-in has none.
  virtual void LoadBanner();
  virtual void ShowBanner(bool /*show*/) {}

 private:
  std::shared_ptr<Events> _events;
  bool _has_film = false;
};

// The networks of this device.
class VideoNetworks {
 public:
  virtual ~VideoNetworks() = default;
  virtual std::unique_ptr<RewardedVideo> Open(std::string_view /*name*/) { return std::make_unique<RewardedVideo>(); }
  // Plays a film of the stand-in. Without a screen it ends at once.
  virtual void Play(std::function<void(RewardedVideo::Outcome)> ended) { ended(outcome); }

  RewardedVideo::Outcome outcome = RewardedVideo::Outcome::Watched;
};

}  // namespace engine
