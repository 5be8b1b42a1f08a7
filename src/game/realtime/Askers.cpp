/*
 * Queues each asking player once and answers them in order of arrival, held back by a pause per
 * player and a shared allowance that refills with time.
 */
#include "game/realtime/Askers.h"

static constexpr size_t kMostWaiting = 1000;
static constexpr double kPause = 3;                   // seconds between two answers to one player
static constexpr double kAtOnce = 40, kASecond = 10;  // a full village may ask together

void Askers::Insert(int32_t player_id) {
  if (_waiting.size() < kMostWaiting && std::ranges::count(_waiting, player_id) == 0) _waiting.push_back(player_id);
}

void Askers::Pass(double now, const std::function<void(int32_t player_id)>& answer) {
  if (_waiting.empty()) return;
  std::erase_if(_answered, [now](const auto& player) { return now - player.second >= kPause; });
  // The allowance recovers by 10 a second, down to 0 spent. After 40 answers at one moment, half a
  // second later 35 count as spent, and five more may go out.
  _spent = std::max(_spent - (now - std::exchange(_spent_at, now)) * kASecond, 0.0);
  std::erase_if(_waiting, [&](int32_t player_id) {
    if (_spent + 1 > kAtOnce || _answered.contains(player_id)) return false;
    ++_spent;
    _answered[player_id] = now;
    answer(player_id);
    return true;
  });
}
