#pragma once
#include "engine/core/Random.h"
#include "engine/net/Http.h"
#include "engine/net/Inbox.h"

// The game's HTTP client: the real one, which also knows whether a request is on its way.
//
// In step, it waits for each reply within the call, however long a busy machine takes, and hands it over some frames
// later. Only a server that hasn't answered at the end of all patience counts as stalled: that request times out by the
// game's time.
class Requests final : public engine::HttpClient {
 public:
  explicit Requests(bool is_in_step, std::chrono::seconds patience = std::chrono::seconds(60));

  Ticket Send(const engine::HttpRequest& request, Done done) override;
  void Abort(Ticket ticket) override { _http->Abort(ticket); }
  bool IsAnyOnItsWay() const { return _on_their_way > 0; }

  int32_t longest_lag = 0;  // in step, each reply is held back for up to so many frames

 private:
  void HandOverWhatIsDue();

  const bool _is_in_step;
  int32_t _on_their_way = 0;
  engine::Random _dice;
  std::multimap<uint64_t, std::function<void()>> _held;   // by the frame in which they are due
  std::multimap<double, std::function<void()>> _stalled;  // by the game's time at which they have timed out
  engine::Inbox _arrivals;                                // in step, the real client answers here
  std::unique_ptr<engine::HttpClient> _http;
};
