#pragma once

namespace engine {

class Inbox;

// Names with their values, in the order in which they are sent.
using HttpFields = std::vector<std::pair<std::string, std::string>>;
// As a urlencoded form: "a=1&b=two%20words".
std::string EncodeForm(const HttpFields& form);

// What to ask of a web server. The same request can be sent as often as needed.
struct HttpRequest {
  std::string url;     // http or https
  HttpFields headers;  // sent exactly as set; cookies of earlier replies are never added
  HttpFields form;     // any field makes it a POST of a urlencoded form, none a GET
};

enum class HttpState { Finished, Error, Aborted, ConnectionTimedOut, TimedOut };

// How a request ended. Unless it finished, no (whole) reply arrived and the other fields are empty.
struct HttpResponse {
  HttpState state = HttpState::Error;
  int status = 0;                         // 200, 404, ...
  std::string message;                    // the status in the server's words
  std::string body;                       // as received: text, or bytes through `AsBytes`
  std::optional<std::string> set_cookie;  // the whole value of the first Set-Cookie header

  bool Succeeded() const { return state == HttpState::Finished && status >= 200 && status < 300; }
};

struct HttpSettings {
  std::chrono::milliseconds connect_timeout{30'000};  // until the connection stands
  std::chrono::milliseconds timeout{10'000};          // from then on until the whole reply is here
  std::chrono::seconds keep_alive{30};                // an unused connection is not used again after this
  size_t max_body = 32 << 20;                         // bytes; a longer reply ends the request with an error
};

// Sends requests, several at once. Used from the game thread only.
class HttpClient {
 public:
  using Done = std::function<void(const HttpResponse&)>;
  using Ticket = uint64_t;

  virtual ~HttpClient() = default;
  // `done` is called exactly once, on the game thread and never within this call; not at all only when the
  // client itself is destroyed first.
  virtual Ticket Send(const HttpRequest& request, Done done) = 0;
  // The request ends as Aborted, unless it has ended already.
  virtual void Abort(Ticket ticket) = 0;
};

// The real one. It works on a thread of its own and answers through the inbox, which must outlive it.
std::unique_ptr<HttpClient> MakeHttpClient(Inbox& inbox, const HttpSettings& settings = {});

}  // namespace engine
