#pragma once
#include <atomic>
#include <mutex>

#include "engine/core/Component.h"
#include "engine/device/RewardedVideo.h"

// Hears what a film has earned: an empty text and 0 for nothing.
using RewardCallback = std::function<void(const std::string& reward, int32_t value)>;

// What a network has reported, on its way to the game thread.
struct GameReward {
  std::string reward;
  int32_t value = 0;
  RewardCallback callback;

  void SendGift() const;
};

class IRewardedVideo {
 public:
  virtual ~IRewardedVideo() = default;
  virtual void Initialize() = 0;
  virtual bool IsReady() = 0;
  virtual void Show(RewardCallback callback) = 0;
};

// One network of films. Its events may come on any thread, so what they report is queued, and handed to the receiver on
// the game thread, one report a frame.
class RewardVideoWrapper : public engine::Component, public IRewardedVideo {
 public:
  static constexpr char REWARD_TEXT[] = "reward", REWARD_VIDEO[] = "rewardedVideo";

  // Asks the network to load a film, if it needs asking.
  virtual void RequestAdForce() {}
  void Initialize() override {}
  bool IsReady() override { return false; }
  void Show(RewardCallback /*callback*/) override {}
  virtual void RequestBanner() {}
  virtual void ShowBanner(bool /*isShow*/) {}

  // Queues a report for the receiver of the present film, if it has one.
  void PushGift(std::string reward, int32_t value);
  void Reset();

  bool IsLoading() const { return _is_loading; }
  bool IsLoaded() const { return _loaded; }
  bool IsShowing() const { return _is_showing; }
  bool IsLoadedBanner() const { return _is_loaded_banner; }

  void OnStarted() override { Initialize(); }
  void OnFrame() override;
  void OnDestroyed() override { _network.reset(); }

 protected:
  static constexpr int32_t kRewardValue = 10;

  // Opens the network of that name, as the account that stands in the setting.
  void StartNetwork(std::string_view name, std::string_view key_setting, engine::RewardedVideo::Events events);
  // Has the network load a film, in the next frame.
  void LoadFilm();
  void OnLoaded(bool has_film);
  // Has the network show its film for `callback`; without one nothing is shown.
  void ShowFilm(RewardCallback callback);
  // Reports the reward, after which the receiver hears no more of this film.
  void Reward(std::string reward, int32_t value);
  // The film is over, was skipped or could not be shown; also called when the network has fallen silent.
  virtual void OnClosed();

  std::atomic<bool> _is_loading = false, _loaded = false, _is_showing = false, _is_loaded_banner = false;
  std::unique_ptr<engine::RewardedVideo> _network;

 private:
  void SetReceiver(RewardCallback callback);

  std::mutex _mutex;  // over the next two
  RewardCallback _eventCallback;
  std::deque<GameReward> _queueReward;
  std::atomic<bool> _wants_film = false;
  double _shown_for = 0;  // real seconds
};
