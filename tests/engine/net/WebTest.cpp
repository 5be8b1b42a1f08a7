#include "engine/core/Log.h"
#include "engine/net/Inbox.h"
#include "engine/net/WebServer.h"
#include "engine/net/WebSocket.h"

namespace engine {
namespace {

using namespace std::chrono_literals;

std::string Address(const WebServer& server) { return "127.0.0.1:" + std::to_string(server.Port()); }

void DeliverUntil(Inbox& inbox, const std::function<bool()>& done) {
  while (!done())
    if (inbox.Wait(30s))
      inbox.Deliver();
    else
      FAIL() << "nothing arrived";
}

// Answers with what was asked, under a few special paths with trouble.
WebReply Echo(const WebRequest& request) {
  WebReply reply;
  if (request.path == "/silent") reply.manner = WebReply::Manner::Silence;
  if (request.path == "/broken") reply.manner = WebReply::Manner::HangUp;
  if (request.path == "/missing") reply.status = 404;
  if (request.path == "/long") reply.body.assign(5000, 'x');
  if (request.path == "/port") reply.body = std::to_string(request.port);
  if (request.path != "/echo") return reply;
  reply.body = request.method;
  for (const auto& [name, value] : request.Form()) reply.body += " " + name + "=" + value;
  if (const std::string* cookie = request.Header("cookie")) reply.body += " cookie " + *cookie;
  reply.headers = {{"Set-Cookie", "session=1; Path=/"}, {"set-cookie", "second=2"}};
  return reply;
}

TEST(Households, HaveOneAddressOrOneBeginning) {
  EXPECT_EQ(HouseholdOf("203.0.113.7"), "203.0.113.7");
  EXPECT_EQ(HouseholdOf("::ffff:203.0.113.7"), "203.0.113.7");
  EXPECT_EQ(HouseholdOf("2001:db8:1:2:3:4:5:6"), HouseholdOf("2001:db8:1:2::1%lo"));
  EXPECT_NE(HouseholdOf("2001:db8:1:2::1"), HouseholdOf("2001:db8:1:3::1"));
}

struct Http : testing::Test {
  HttpResponse Ask(const HttpRequest& request) {
    std::optional<HttpResponse> answer;
    client->Send(request, [&](const HttpResponse& response) {
      EXPECT_FALSE(answer);
      answer = response;
    });
    DeliverUntil(inbox, [&] { return answer.has_value(); });
    return answer.value_or(HttpResponse());
  }

  LogCapture log;
  Inbox inbox;
  WebServer server{{.request = Echo}};
  std::string url = "http://" + Address(server);
  std::unique_ptr<HttpClient> client = MakeHttpClient(inbox, {.timeout = 200ms, .max_body = 4096});
};

TEST_F(Http, AsksAndPostsFormsAsOftenAsWanted) {
  HttpRequest request{.url = url + "/echo", .headers = {{"Cookie", "a=b; Path=/"}}};
  HttpResponse response = Ask(request);
  EXPECT_TRUE(response.Succeeded());
  EXPECT_EQ(response.body, "GET cookie a=b; Path=/");
  EXPECT_EQ(response.set_cookie, "session=1; Path=/");

  request.form = {{"data", "a+b/c== &ü"}, {"empty", ""}};
  EXPECT_EQ(Ask(request).body, "POST data=a+b/c== &ü empty= cookie a=b; Path=/");
  EXPECT_EQ(Ask(request).body, "POST data=a+b/c== &ü empty= cookie a=b; Path=/");
}

TEST_F(Http, OneServerAnswersAtSeveralPorts) {
  const uint16_t second = server.ListenToo();
  EXPECT_NE(second, server.Port());
  EXPECT_EQ(Ask({"http://127.0.0.1:" + std::to_string(second) + "/port"}).body, std::to_string(second));
  EXPECT_EQ(Ask({url + "/port"}).body, std::to_string(server.Port()));
}

TEST_F(Http, OneAddressGetsOnlySoManyLines) {
  WebServer small{{.most_lines = 2, .request = Echo}};
  const std::string address = "http://" + Address(small);
  for (int i = 0; i < 2; ++i) client->Send({address + "/silent"}, [](const HttpResponse&) {});
  EXPECT_FALSE(Ask({address + "/port"}).Succeeded());
  EXPECT_TRUE(Ask({url + "/port"}).Succeeded());
}

TEST_F(Http, TellsHowARequestFailed) {
  struct Case {
    std::string url;
    HttpState state;
    int status;
  };
  for (const Case& c : std::initializer_list<Case>{
           {url + "/missing", HttpState::Finished, 404},
           {url + "/silent", HttpState::TimedOut, 0},
           {url + "/broken", HttpState::Error, 0},
           {url + "/long", HttpState::Error, 0},
           {"http://127.0.0.1:1/", HttpState::Error, 0},
           {"file:///etc/hostname", HttpState::Error, 0},
       }) {
    const HttpResponse response = Ask({c.url});
    EXPECT_EQ(response.state, c.state) << c.url;
    EXPECT_EQ(response.status, c.status) << c.url;
    EXPECT_EQ(response.body, "") << c.url;
  }
  EXPECT_EQ(Ask({.url = url + "/echo", .headers = {{"Cookie", "a\r\nX: y"}}}).state, HttpState::Error);
}

TEST_F(Http, AnAbortedRequestCallsBackOnce) {
  int calls = 0;
  const auto ticket = client->Send({url + "/silent"}, [&](const HttpResponse& response) {
    ++calls;
    EXPECT_EQ(response.state, HttpState::Aborted);
  });
  client->Abort(ticket);
  client->Abort(ticket);
  EXPECT_EQ(calls, 0);
  Ask({url + "/echo"});
  EXPECT_EQ(calls, 1);
}

TEST_F(Http, KeepsSecretsOutOfTheLog) {
  Ask({.url = "http://name:password@127.0.0.1:1/path?key=secret",
       .headers = {{"Authorization", "token"}},
       .form = {{"data", "private"}}});
  EXPECT_TRUE(log.Contains("http://127.0.0.1:1/path: "));
  for (const char* secret : {"password", "secret", "token", "private"}) EXPECT_FALSE(log.Contains(secret));
}

struct Sockets : testing::Test {
  std::unique_ptr<WebSocket> Make(const std::string& url) {
    return RealWebSockets(inbox)(
        url, {.opened = [this] { events += "opened "; },
              .failed = [this](const std::string&) { events += "failed "; },
              .closed = [this] { events += "closed "; },
              .text = [this](std::string text) { events += "text:" + text + " "; },
              .binary = [this](Bytes bytes) { events += "bytes:" + std::string(AsText(bytes)) + " "; }});
  }
  void Expect(const std::string& wanted) {
    DeliverUntil(inbox, [&] { return events.size() >= wanted.size(); });
    EXPECT_EQ(events, wanted);
    events.clear();
  }

  LogCapture log;
  std::string events;
  Inbox inbox;
  WebServer server{{
      .request = Echo,
      .accept = [](const WebRequest& request) { return request.path == "/talk/"; },
      .text =
          [](const std::shared_ptr<WebPeer>& peer, std::string text) {
            if (text == "hang up") return peer->HangUp();
            if (text == "bye") return peer->Close();
            peer->SendText(text);
          },
      .binary = [](const std::shared_ptr<WebPeer>& peer, Bytes bytes) { peer->SendBinary(std::move(bytes)); },
  }};
  std::string url = "ws://" + Address(server) + "/talk/";
};

TEST_F(Sockets, TalkAndOpenAgain) {
  const auto socket = Make(url);
  socket->SendText("lost");
  for (int i = 0; i < 2; ++i) {
    socket->Open();
    EXPECT_EQ(socket->State(), WebSocketState::Connecting);
    Expect("opened ");
    EXPECT_EQ(socket->State(), WebSocketState::Open);
    socket->SendText("");
    socket->SendBinary({'a', 'b'});
    socket->SendText("ü");
    Expect("text: bytes:ab text:ü ");
    socket->Close();
    Expect("closed ");
    EXPECT_EQ(socket->State(), WebSocketState::Closed);
  }
}

TEST_F(Sockets, EveryOpeningEndsInClosed) {
  const auto socket = Make(url);
  socket->Open();
  Expect("opened ");
  socket->SendText("hang up");
  Expect("failed closed ");
  socket->Open();
  Expect("opened ");
  socket->SendText("bye");
  Expect("closed ");
  socket->Open();
  socket->Close();
  Expect("closed ");

  for (const char* nowhere : {"ws://127.0.0.1:1/", "http://127.0.0.1/", "ws://", "ws://[::1:x/"}) {
    const auto lost = Make(nowhere);
    lost->Open();
    Expect("failed closed ");
  }
  const auto refused = Make("ws://" + Address(server) + "/elsewhere");
  refused->Open();
  Expect("failed closed ");
}

TEST_F(Sockets, AreDestroyedInTheMiddleOfATalk) {
  auto socket = Make(url);
  socket->Open();
  Expect("opened ");
  socket->SendText("never heard");
  socket.reset();
  inbox.Deliver();
  EXPECT_EQ(events, "");
}

}  // namespace
}  // namespace engine
