#pragma once

namespace engine {

// Short films that pay the player for watching, from one network of advertisers. Here there is none to be
// seen and the reward comes at once; phones derive from it, one class a network.
class RewardedVideo {
 public:
  struct Reward {
    std::string type;
    int32_t amount = 0;
  };
  // None when it was closed early or could not be shown. Exactly once, in a later frame.
  using Watched = std::function<void(const std::optional<Reward>&)>;

  virtual ~RewardedVideo() = default;
  virtual void Load() {}
  virtual bool IsReady() const { return true; }
  virtual void Show(Watched watched);
};

}  // namespace engine
