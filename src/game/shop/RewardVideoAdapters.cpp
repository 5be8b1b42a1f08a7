/*
 * Ties each film network to the shared wrapper by giving StartNetwork a set of events that change
 * the wrapper's flags and queue reports. The adapters differ in how they learn that a film is
 * ready, when they ask for the next one, and whether a reward may still follow the closing. In the
 * usual order the reward comes first and removes the receiver, so the closing after it reports
 * nothing. LoadFilm only leaves a wish that the wrapper's OnFrame carries out, which lets these
 * events call it from any thread.
 */
#include "game/shop/RewardVideoAdapters.h"

#include "engine/value/Numbers.h"

using NetworkReward = engine::RewardedVideo::Reward;

// ---- The mediation network ----

void RewardVideo_IronSource::Initialize() {
  const auto rewarded = [this](const NetworkReward&) {
    _is_showing = false;
    Reward(REWARD_TEXT, kRewardValue);
  };
  StartNetwork("iron", "ad_iron_key",
               {.started = [this] { LoadFilm(); },
                .loaded = [this](bool has_film) { OnLoaded(has_film); },
                .rewarded = rewarded,
                .closed = [this] { OnClosed(); }});
}

// Asks the network itself rather than _loaded, which ShowFilm clears even though the network may
// hold another film.
bool RewardVideo_IronSource::IsReady() { return !_is_showing && _network && _network->IsReady(); }

// The base leaves the receiver in place, which is why a reward that comes after the closing still
// gets through.
void RewardVideo_IronSource::OnClosed() {
  RewardVideoWrapper::OnClosed();
  LoadFilm();
}

void RewardVideo_IronSource::OnWindowShown(bool shown) {
  if (_network) _network->SetAppPaused(!shown);
}

// ---- The mobile ad network ----

void RewardVideo_AdMob::Initialize() {
  // A second call would open the network anew and replace the one in use.
  if (_network) return;
  StartNetwork(
      "admob", "ad_admob_unit",
      {.started = [this] { RequestAdForce(); },
       .loaded = [this](bool has_film) { OnLoaded(has_film); },
       .rewarded = [this](const NetworkReward& earned) { Reward(earned.type, engine::ToInt32(earned.amount)); },
       .closed = [this] { OnClosed(); },
       .banner_loaded = [this](bool has_banner) { OnBannerLoaded(has_banner); }});
}

void RewardVideo_AdMob::RequestAdForce() {
  // IsReady is also false during a load. Asking again then does little harm, as requests made
  // before the next frame become one.
  if (_network && !IsReady()) LoadFilm();
}

// _loaded is tested first: it becomes true only through an event of the network, so _network is
// not touched before one is opened.
bool RewardVideo_AdMob::IsReady() { return _loaded && !_is_loading && !_is_showing && _network->IsReady(); }

void RewardVideo_AdMob::OnClosed() {
  // Must come before RequestAdForce, which asks for nothing while IsReady still holds.
  _loaded = false;
  RewardVideoWrapper::OnClosed();
  RequestAdForce();
}

void RewardVideo_AdMob::RequestBanner() {
  // The exchange lets one request through at a time; OnBannerLoaded opens the way again, whether
  // or not a banner came.
  if (_network && !_isRequestedBanner.exchange(true)) _network->LoadBanner();
}

void RewardVideo_AdMob::OnBannerLoaded(bool has_banner) {
  _isRequestedBanner = false;
  _is_loaded_banner = has_banner;
  if (has_banner) ShowBanner(true);
}

void RewardVideo_AdMob::ShowBanner(bool isShow) {
  if (_network) _network->ShowBanner(isShow);
}

// ---- The social ad network ----

void RewardVideo_FacebookAudience::Initialize() {
  constexpr double kTimeToStart = 5;
  // There is no started event here, so Initialize calls itself every 5 seconds until the network
  // says it has started. Only then is the first film asked for, and the calls end.
  if (_network && _network->IsStarted()) {
    if (!IsReady()) LoadFilm();
    return;
  }
  const auto loaded = [this](bool has_film) {
    OnLoaded(has_film);
    // Nothing here sets this back. It silences RequestAdForce, while the closing and the reward
    // still ask for a film.
    if (!has_film) _is_no_fill = true;
  };
  const auto rewarded = [this](const NetworkReward&) {
    _is_loading = _loaded = _is_showing = false;
    Reward(REWARD_TEXT, kRewardValue);
    LoadFilm();
  };
  if (!_network)
    StartNetwork("facebook", "ad_facebook_placement",
                 {.loaded = loaded, .rewarded = rewarded, .closed = [this] { OnClosed(); }});
  CallLater("Initialize", kTimeToStart, [this] { Initialize(); });
}

void RewardVideo_FacebookAudience::RequestAdForce() {
  if (_network && !_is_no_fill) LoadFilm();
}

void RewardVideo_FacebookAudience::OnClosed() {
  _loaded = _is_showing = false;
  // Reports nothing earned and also removes the receiver, unlike the base. A reward that comes
  // after the closing is therefore dropped.
  Reward("", 0);
  LoadFilm();
}

// ---- The engine maker's service ----

void RewardVideo_EngineAds::Initialize() {
  // Keeps a repeated call from replacing the network in use.
  if (_network) return;
  const auto finished = [this](const NetworkReward&) {
    _is_showing = false;
    Reward(REWARD_TEXT, kRewardValue);
  };
  StartNetwork("engine", "ad_engine_game",
               {.started = [this] { LoadFilm(); },
                .loaded = [this](bool has_film) { OnLoaded(has_film); },
                .rewarded = finished,
                .closed = [this] { OnClosed(); }});
}

void RewardVideo_EngineAds::OnClosed() {
  RewardVideoWrapper::OnClosed();
  LoadFilm();
}
