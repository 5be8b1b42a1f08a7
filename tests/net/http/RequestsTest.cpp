/*
 * Checks that in-step requests time out by the engine's clock, against a server that never
 * answers.
 */
#include "engine/core/Engine.h"
#include "engine/core/Log.h"
#include "engine/net/WebServer.h"
#include "net/http/Requests.h"

using namespace engine;

namespace {

TEST(Requests, InStepTimeOutByTheTimeOfTheGame) {
  const LogCapture log;
  WebHandlers handlers;
  handlers.request = [](const WebRequest&) { return WebReply{.manner = WebReply::Manner::Silence}; };
  WebServer server(std::move(handlers));
  Engine engine;
  HttpClient& requests = engine.Provide<HttpClient>(std::make_unique<Requests>(true, std::chrono::seconds(1)));

  std::optional<HttpState> end;
  requests.Send({.url = "http://127.0.0.1:" + std::to_string(server.Port())},
                [&](const HttpResponse& response) { end = response.state; });
  // Nine advanced seconds must not end the request and eleven must, so the limit lies between
  // them, however little real time the loops take.
  for (int32_t second = 0; second < 9; ++second) engine.Advance(1);
  EXPECT_FALSE(end);
  for (int32_t second = 0; second < 2; ++second) engine.Advance(1);
  EXPECT_EQ(end, HttpState::TimedOut);
}

}  // namespace
