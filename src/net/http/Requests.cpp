/*
 * Passes requests on to a real HTTP client and counts those under way. Out of step, replies come
 * back directly. In step, Send blocks until the reply is in and files it by frame, or by game time
 * if it timed out; the Deliver phase then hands over what is due.
 */
#include "net/http/Requests.h"

#include "engine/core/Engine.h"

using namespace engine;

static constexpr double kTimeout = 10;  // seconds of the game, in step

Requests::Requests(bool is_in_step, std::chrono::seconds patience)
    : _is_in_step(is_in_step),
      _http(is_in_step ? MakeHttpClient(_arrivals, {.connect_timeout = patience, .timeout = patience})
                       : MakeHttpClient(Engine::Current().inbox)) {
  if (!is_in_step) return;
  Engine::Current().On(Phase::Deliver, [this] {
    if (Engine::Current().Peek<HttpClient>() == this) HandOverWhatIsDue();  // unless a test has replaced it
  });
}

HttpClient::Ticket Requests::Send(const HttpRequest& request, Done done) {
  ++_on_their_way;
  const auto finish = [this, done = std::move(done)](const HttpResponse& response) {
    // Counted down first, so `done` no longer finds its own request on the way.
    --_on_their_way;
    done(response);
  };
  if (!_is_in_step) return _http->Send(request, finish);

  const Clock& clock = Engine::Current().clock;
  // Sent in frame 100 with a longest lag of 3, a reply is due in frame 101 to 104, so not in the
  // frame of the call.
  const uint64_t due = clock.frame + 1 + static_cast<uint64_t>(_dice.RangeInclusive(0, longest_lag));
  bool has_ended = false;
  // Capturing locals by reference works because the loop below keeps Send from returning until
  // this has run.
  const Ticket ticket = _http->Send(request, [&, this, finish](const HttpResponse& response) {
    has_ended = true;
    if (response.state == HttpState::TimedOut)
      _stalled.emplace(clock.real_time + kTimeout, std::bind_front(finish, response));
    else
      _held.emplace(due, std::bind_front(finish, response));
  });
  while (!has_ended) {
    _arrivals.Wait(std::chrono::seconds(1));
    _arrivals.Deliver();
  }
  return ticket;
}

void Requests::HandOverWhatIsDue() {
  // Each reply leaves the map before it is called, since it may send a new request that adds to
  // the same map.
  const auto hand_over = [](auto& replies, auto now) {
    while (!replies.empty() && replies.begin()->first <= now) replies.extract(replies.begin()).mapped()();
  };
  hand_over(_held, Engine::Current().clock.frame);
  hand_over(_stalled, Engine::Current().clock.real_time);
}
