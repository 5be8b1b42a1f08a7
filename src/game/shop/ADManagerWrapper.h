#pragma once
#include "core/Singleton.h"
#include "game/shop/RewardVideoWrapper.h"

// The films that players watch for a reward, from whichever network has one ready. The channel server says in which
// order the networks are asked. Before the first login there are none.
class ADManagerWrapper final : public Singleton<ADManagerWrapper> {
 public:
  // Where none is ready, it asks all networks to load one.
  static bool IsReady();
  // Calls back with what the film has earned: an empty text and 0 for nothing, at once when none can be shown. One film
  // may answer twice, first with nothing and then with its reward: take each answer by itself.
  static void Show(RewardCallback onEnded = {});
  static bool IsShowing();
  static void RequestBanner();
  static void ShowBanner(bool isShow);

  // The devices that the networks are not to pay for.
  static std::vector<std::string> _TEST_DEVICES();
  std::optional<std::string> GetConfigValue(std::string_view key) const;

  // Only the last is filled here; a platform that has the others fills them before the first frame.
  engine::Ref<RewardVideoWrapper> _ad_fb, _ad_admob, _ad_uads, _ad_iron;

  void OnCreated() override;
  void OnStarted() override;

 private:
  static std::vector<engine::Ref<RewardVideoWrapper>> Networks();
  static RewardVideoWrapper* FirstReady();
  void InitAdsList();

  std::vector<engine::Ref<RewardVideoWrapper>> _listAds;
  std::map<std::string, std::string, std::less<>> _channel_configs;
  engine::Ref<RewardVideoWrapper> _current_showing_ad;
};
