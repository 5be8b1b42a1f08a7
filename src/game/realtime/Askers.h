#pragma once

// Other players who have asked something of the hero, and are yet to be answered. Each is answered once in a while, and
// only so many a second: the first few at once. Who asks again too early is not forgotten, he waits.
class Askers {
 public:
  // Nothing happens while the player waits already.
  void Insert(int32_t player_id);
  // Answers those whose turn has come at `now`, in seconds.
  void Pass(double now, const std::function<void(int32_t player_id)>& answer);
  void Clear() { _waiting.clear(); }

 private:
  std::vector<int32_t> _waiting;        // in the order in which they came
  std::map<int32_t, double> _answered;  // when each was, of late
  double _spent = 0, _spent_at = 0;     // of the answers that may go out at once; it falls with the time
};
