/*
 * Runs one film network between its events, which may come on any thread, and the game, which
 * hears of them in OnFrame. Events set atomic flags or queue a gift under the mutex; OnFrame then
 * passes on the wish for a film, watches for one that never ends, and delivers one gift. The
 * receiver is set by ShowFilm and copied into each gift, so replacing or clearing it does not
 * affect gifts already queued.
 */
#include "game/shop/RewardVideoWrapper.h"

#include "engine/core/Engine.h"
#include "engine/storage/Settings.h"
#include "game/shop/ADManagerWrapper.h"

void GameReward::SendGift() const {
  if (callback) callback(reward, value);
}

void RewardVideoWrapper::StartNetwork(std::string_view name, std::string_view key_setting,
                                      engine::RewardedVideo::Events events) {
  events.show_failed = [this] { OnClosed(); };
  // Stored before Start, because handlers such as AdMob's started event look at _network.
  _network = engine().Get<engine::VideoNetworks>().Open(name);
  _network->Start({engine().Get<engine::Settings>().Text(key_setting), ADManagerWrapper::_TEST_DEVICES()},
                  std::move(events));
}

// OnFrame calls the network without a test, so a film may be wished for only once a network is
// open.
void RewardVideoWrapper::LoadFilm() { _is_loading = _wants_film = true; }

void RewardVideoWrapper::OnLoaded(bool has_film) {
  _is_loading = false;
  _loaded = has_film;
}

void RewardVideoWrapper::ShowFilm(RewardCallback callback) {
  Reset();
  if (!callback || !_network) return;
  // Receiver, flag and timer are set before Show, so that an event that comes at once finds them
  // in place.
  SetReceiver(std::move(callback));
  _is_showing = true;
  _shown_for = 0;
  _network->Show();
}

void RewardVideoWrapper::Reward(std::string reward, int32_t value) {
  // The gift must be queued first, as PushGift drops a report that has no receiver.
  PushGift(std::move(reward), value);
  SetReceiver(nullptr);
}

void RewardVideoWrapper::OnClosed() {
  _is_showing = false;
  PushGift("", 0);
}

void RewardVideoWrapper::Reset() {
  _loaded = _is_showing = false;
  SetReceiver(nullptr);
}

void RewardVideoWrapper::SetReceiver(RewardCallback callback) {
  const std::lock_guard lock(_mutex);
  _eventCallback = std::move(callback);
}

void RewardVideoWrapper::PushGift(std::string reward, int32_t value) {
  const std::lock_guard lock(_mutex);
  if (_eventCallback) _queueReward.push_back({std::move(reward), value, _eventCallback});
}

void RewardVideoWrapper::OnFrame() {
  constexpr double kLongestFilm = 60;
  if (_wants_film.exchange(false)) _network->Load();
  // Time counts only while a film shows. Past 60 real seconds OnClosed clears the flag, so this
  // happens once a film.
  if (_is_showing && (_shown_for += engine().clock.real_frame_time) > kLongestFilm) OnClosed();

  std::unique_lock lock(_mutex);
  if (_queueReward.empty()) return;
  const GameReward gift = std::move(_queueReward.front());
  _queueReward.pop_front();
  // The receiver may show another film, which locks the same mutex; still holding it here would
  // deadlock.
  lock.unlock();
  gift.SendGift();
}
