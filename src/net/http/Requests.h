#pragma once
#include "engine/core/Random.h"
#include "engine/net/Http.h"
#include "engine/net/Inbox.h"

// The game's HTTP client: the real one, which also knows whether a request is on its way.
//
// In step, it waits for each reply within the call, and hands it over some frames later. Only a server that stalls
// still answers when it likes.
class Requests final : public engine::HttpClient {
 public:
  explicit Requests(bool is_in_step);

  Ticket Send(const engine::HttpRequest& request, Done done) override;
  void Abort(Ticket ticket) override { _http->Abort(ticket); }
  bool IsAnyOnItsWay() const { return _on_their_way > 0; }

  int32_t longest_lag = 0;  // in step, each reply is held back for up to so many frames

 private:
  void HandOverWhatIsDue();

  const bool _is_in_step;
  int32_t _on_their_way = 0;
  engine::Random _dice;
  std::multimap<uint64_t, std::function<void()>> _held;  // by the frame in which they are due
  engine::Inbox _arrivals;                               // in step, the real client answers here
  std::unique_ptr<engine::HttpClient> _http;
};
