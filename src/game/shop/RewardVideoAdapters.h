#pragma once
#include "game/shop/RewardVideoWrapper.h"

// The mediation network, which keeps a film in stock by itself. It may report the closing before the reward, and then
// the receiver hears both.
class RewardVideo_IronSource final : public RewardVideoWrapper {
 public:
  void Initialize() override;
  bool IsReady() override;
  void Show(RewardCallback callback) override { ShowFilm(std::move(callback)); }
  void OnWindowShown(bool shown) override;

 private:
  void OnClosed() override;
};

// The mobile ad network, which names its own reward and also has banners.
class RewardVideo_AdMob final : public RewardVideoWrapper {
 public:
  void Initialize() override;
  void RequestAdForce() override;
  bool IsReady() override;
  void Show(RewardCallback callback) override { ShowFilm(std::move(callback)); }
  void RequestBanner() override;
  void ShowBanner(bool isShow) override;

 private:
  void OnClosed() override;
  void OnBannerLoaded(bool has_banner);

  std::atomic<bool> _isRequestedBanner = false;
};

// The social ad network. Once it has had no film to give, it is not pressed for one any more.
class RewardVideo_FacebookAudience final : public RewardVideoWrapper {
 public:
  void Initialize() override;
  void RequestAdForce() override;
  bool IsReady() override { return _loaded && !_is_loading && !_is_showing; }
  void Show(RewardCallback callback) override { ShowFilm(std::move(callback)); }

 private:
  void OnClosed() override;

  std::atomic<bool> _is_no_fill = false;
};

// The ad service of the engine's maker, which keeps a film in stock by itself.
class RewardVideo_EngineAds final : public RewardVideoWrapper {
 public:
  void Initialize() override;
  bool IsReady() override { return _network && _network->IsReady() && !_is_showing; }
  void Show(RewardCallback callback) override { ShowFilm(std::move(callback)); }

 private:
  void OnClosed() override;
};

// A network that never has a film.
class RewardVideo_Adcolony final : public RewardVideoWrapper {};
