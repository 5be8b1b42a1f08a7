/*
 * Follows requests of the web client from the form it sends to the callbacks it makes, with a fake
 * HTTP client in place of the network. Events and callbacks all write into one string, so each
 * case checks their order as well as their content. The settings and the fake have to be provided
 * before the client is used.
 */
#include "engine/core/Log.h"
#include "engine/storage/Settings.h"
#include "engine/value/Json.h"
#include "net/http/PelmUtilities.h"
#include "tests/net/http/FakeHttp.h"

using namespace engine;

TEST(PelmUtilities, SendsAFormAndHandsBackTheResult) {
  LogCapture log;
  Engine engine;
  auto settings = std::make_unique<Settings>("content/settings.conf", testing::TempDir() + "pelm_settings");
  settings->Set("utility_webagent_url", "http://agent");
  settings->Set("utility_key", "AAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAA=");
  settings->Set("utility_vector", "AAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAA=");
  engine.Provide(std::move(settings));
  auto& http = static_cast<FakeHttp&>(engine.Provide<HttpClient>(std::make_unique<FakeHttp>()));

  std::string events;
  PelmUtilities::WebClient::Events() = {
      .eventWebRequestShowLoading = [&](bool show) { events += show ? "wait " : "done "; },
      .eventWebRequestSuccess = [&](const Value& result) { events += WriteJson(result) + " "; },
      .eventWebRequestFailed =
          [&](const std::string& id, ByteView form) {
            // Only the first nine characters are kept, just enough for "clientid=", so the
            // expected text doesn't depend on the value that follows.
            events += id + " " + std::string(AsText(form)).substr(0, 9) + " ";
          }};
  const auto success = [&](const PelmUtilities::IResult& result) {
    events += dynamic_cast<const PelmUtilities::ResultBase&>(result).RawResult + " ";
  };
  const auto failed = [&](const PelmUtilities::ResultError& error) { events += error.WebErrorMessage + " "; };

  PelmUtilities::WebClient& client = PelmUtilities::WebClient::Instance();
  // Of three values for one name the first that isn't empty wins: the form below carries "a".
  client.AddFieldData("name", "");
  client.AddFieldData("name", "a");
  client.AddFieldData("name", "b");
  // With zero as the second argument nothing is sent.
  client.RequestData("x", 0, success, failed);
  EXPECT_TRUE(http.sent.empty());

  const auto reply = [](int status, const char* body) {
    return HttpResponse{.state = HttpState::Finished, .status = status, .message = "", .body = body, .set_cookie = {}};
  };
  // A good reply is told first to the event, with the bare result, then to the caller, with the
  // raw text. An error code in the reply calls neither success nor failure. Other failures report
  // the id and the form first, then the message; for status 500 that is "500 " with nothing after
  // it, hence the two spaces.
  const struct {
    HttpResponse reply;
    const char* events;
  } cases[] = {
      {reply(200, R"({"result":{"a":1}})"), R"(wait {"a":1} {"result":{"a":1}} done )"},
      {reply(200, R"({"error":3,"result":1})"), "wait done "},
      {reply(200, "<html>"), "wait x clientid= the reply is no JSON done "},
      {reply(500, ""), "wait x clientid= 500  done "},
      {{}, "wait x clientid= no reply done "},
  };
  for (const auto& c : cases) {
    events.clear();
    client.RequestData("x", 7, success, failed);
    EXPECT_EQ(http.sent.back().url, "http://agent");
    ASSERT_EQ(http.sent.back().form.size(), 3u);
    EXPECT_EQ(http.sent.back().form[0].second.size(), 44u) << "one block";
    // The fields were added only once, before the loop, so every request must send them again.
    EXPECT_EQ(http.sent.back().form[2], std::pair(std::string("name"), std::string("a")));
    http.Answer(c.reply);
    EXPECT_EQ(events, c.events);
  }
}
