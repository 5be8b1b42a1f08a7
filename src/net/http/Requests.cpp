#include "net/http/Requests.h"

#include "engine/core/Engine.h"

using namespace engine;

static constexpr std::chrono::seconds kStall{8};  // no reply of a server on this machine takes so long

Requests::Requests(bool is_in_step)
    : _is_in_step(is_in_step), _http(MakeHttpClient(is_in_step ? _arrivals : Engine::Current().inbox)) {
  if (!is_in_step) return;
  Engine::Current().On(Phase::Deliver, [this] {
    if (Engine::Current().Peek<HttpClient>() == this) HandOverWhatIsDue();  // unless a test has replaced it
  });
}

HttpClient::Ticket Requests::Send(const HttpRequest& request, Done done) {
  ++_on_their_way;
  const auto finish = [this, done = std::move(done)](const HttpResponse& response) {
    --_on_their_way;
    done(response);
  };
  if (!_is_in_step) return _http->Send(request, finish);

  const uint64_t due = Engine::Current().clock.frame + 1 + static_cast<uint64_t>(_dice.RangeInclusive(0, longest_lag));
  const Ticket ticket = _http->Send(request, [this, due, finish](const HttpResponse& response) {
    _held.emplace(due, std::bind_front(finish, response));
  });
  _arrivals.Wait(kStall);
  _arrivals.Deliver();
  return ticket;
}

void Requests::HandOverWhatIsDue() {
  _arrivals.Deliver();
  while (!_held.empty() && _held.begin()->first <= Engine::Current().clock.frame)
    _held.extract(_held.begin()).mapped()();
}
