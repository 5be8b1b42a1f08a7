#pragma once

// Other players whose data has to be asked for. A player is asked for once; after six passes it may be queued
// again.
class RetrieveQueue {
 public:
  // Nothing happens while the player is queued already.
  void Insert(int32_t player_id) {
    if (std::none_of(_players.begin(), _players.end(), [&](const auto& each) { return each.player_id == player_id; }))
      _players.push_back({player_id, 0});
  }

  // Once a second. `ask` may queue others: they are asked for at the next pass.
  void Pass(const std::function<void(int32_t player_id)>& ask) {
    std::erase_if(_players, [](const RetrieveData& player) { return player.wait > 5; });
    std::vector<int32_t> to_ask;
    for (RetrieveData& player : _players) {
      if (player.wait++ == 0) to_ask.push_back(player.player_id);
    }
    for (const int32_t player_id : to_ask) ask(player_id);
  }

 private:
  struct RetrieveData {
    int32_t player_id;
    int32_t wait;  // passes since it was queued
  };
  std::vector<RetrieveData> _players;
};
