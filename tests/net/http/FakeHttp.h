#pragma once
#include "engine/net/Http.h"

// Keeps what is sent until the test answers it.
struct FakeHttp : engine::HttpClient {
  Ticket Send(const engine::HttpRequest& request, Done done) override {
    sent.push_back(request);
    waiting.push_back(std::move(done));
    return sent.size();
  }
  void Abort(Ticket) override {}

  // Of the oldest that waits.
  void Answer(const engine::HttpResponse& response) {
    ASSERT_FALSE(waiting.empty());
    const Done done = std::move(waiting.front());
    waiting.pop_front();
    done(response);
  }

  std::vector<engine::HttpRequest> sent;
  std::deque<Done> waiting;
};
