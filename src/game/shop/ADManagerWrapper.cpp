/*
 * Ranks the ad networks once at the start and serves later requests from that ranking. OnCreated
 * adds the one adapter made here; OnStarted copies the channel's settings and builds the list, so
 * adapters from elsewhere must be in place before it. The static calls walk the list in order,
 * take the first adapter that fits, and find nothing while there is no instance. The film being
 * shown is remembered until it answers, which keeps Show from starting a second one.
 */
#include "game/shop/ADManagerWrapper.h"

#include "data/GlobalData.h"
#include "engine/storage/Settings.h"
#include "engine/value/TextFormat.h"
#include "engine/value/Unicode.h"
#include "game/shop/RewardVideoAdapters.h"
#include "records/Channel.h"
#include "records/Database.h"
#include "ui/framework/Screens.h"

void ADManagerWrapper::OnCreated() {
  Singleton::OnCreated();
  _ad_iron = &object().AddComponent<RewardVideo_IronSource>();
}

void ADManagerWrapper::OnStarted() {
  if (const auto& channel = GlobalData::Instance()._database->cmsDB) _channel_configs = channel->configs;
  InitAdsList();
}

// Earlier places win, and a place that is unset, unknown or names an absent adapter is passed
// over. With aos_ad_1 = admob, aos_ad_2 = iron and aos_ad_3 = iron, but no AdMob adapter, the list
// holds iron once.
void ADManagerWrapper::InitAdsList() {
  const std::pair<std::string_view, engine::Ref<RewardVideoWrapper>> networks[] = {
      {"facebook", _ad_fb}, {"admob", _ad_admob}, {"engine", _ad_uads}, {"iron", _ad_iron}};
  _listAds.clear();
  for (int32_t place = 1; place <= 9; ++place)
    for (const auto& [word, adapter] : networks)
      if (adapter && GetConfigValue(engine::Format("aos_ad_{0}", place)) == word &&
          !std::ranges::count(_listAds, adapter))
        _listAds.push_back(adapter);
}

std::optional<std::string> ADManagerWrapper::GetConfigValue(std::string_view key) const {
  const auto found = _channel_configs.find(key);
  return found == _channel_configs.end() ? std::nullopt : std::optional(found->second);
}

std::vector<std::string> ADManagerWrapper::_TEST_DEVICES() {
  std::vector<std::string> devices;
  std::istringstream list(engine::Engine::Current().Get<engine::Settings>().Text("ad_test_devices"));
  for (std::string id; std::getline(list, id, ',');) devices.emplace_back(engine::Trim(id));
  return devices;
}

std::vector<engine::Ref<RewardVideoWrapper>> ADManagerWrapper::Networks() {
  if (!Instance()) return {};
  return Instance()->_listAds;
}

RewardVideoWrapper* ADManagerWrapper::FirstReady() {
  for (const auto& adapter : Networks())
    if (adapter->IsReady()) return adapter.get();
  return nullptr;
}

bool ADManagerWrapper::IsReady() {
  if (FirstReady()) return true;
  for (const auto& adapter : Networks()) adapter->RequestAdForce();
  return false;
}

bool ADManagerWrapper::IsShowing() { return Instance() && Instance()->_current_showing_ad; }

void ADManagerWrapper::Show(RewardCallback onEnded) {
  if (!onEnded) onEnded = [](const std::string&, int32_t) {};
  if (IsShowing()) return onEnded("", 0);
  // IsReady also sets the networks loading when there is nothing to show. Once it is true, the
  // FirstReady below finds an adapter, so its result is not tested for null.
  if (!IsReady()) {
    Tell(312 /* Nothing to see right now. */);
    return onEnded("", 0);
  }
  RewardVideoWrapper* adapter = FirstReady();
  Instance()->_current_showing_ad = adapter;
  adapter->Show([onEnded = std::move(onEnded)](const std::string& reward, int32_t value) {
    // The mark goes before the caller is told, so that the caller can start another film from its
    // callback.
    if (Instance()) Instance()->_current_showing_ad = nullptr;
    onEnded(reward, value);
  });
}

void ADManagerWrapper::RequestBanner() {
  for (const auto& adapter : Networks())
    if (dynamic_cast<RewardVideo_AdMob*>(adapter.get())) return adapter->RequestBanner();
}

void ADManagerWrapper::ShowBanner(bool isShow) {
  for (const auto& adapter : Networks())
    if (adapter->IsLoadedBanner()) return adapter->ShowBanner(isShow);
}
