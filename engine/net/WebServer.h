#pragma once

#include "engine/core/Bytes.h"
#include "engine/net/Http.h"

namespace engine {

// A request as it arrived.
struct WebRequest {
  uint16_t port = 0;         // at which it arrived
  std::string address;       // from which household it came; empty when it took no network
  std::string method, path;  // the path begins with "/" and has no query
  HttpFields headers;
  std::string body;

  // Names are compared without regard to case; none when missing.
  const std::string* Header(std::string_view name) const;
  // The fields of a urlencoded form.
  HttpFields Form() const;
};

// What the server does with a request: answer it, leave it waiting for ever, or hang up.
struct WebReply {
  enum class Manner { Answer, Silence, HangUp };

  int status = 200;
  std::string body;
  HttpFields headers;
  Manner manner = Manner::Answer;
};

// One client's open WebSocket, seen from the server. Sending to one that has gone does nothing.
class WebPeer {
 public:
  virtual ~WebPeer() = default;
  virtual uint16_t Port() const = 0;  // at which it came
  virtual void SendText(std::string text) = 0;
  virtual void SendBinary(Bytes bytes) = 0;
  // Limits the bytes that wait for a client which doesn't read. Beyond them the line is cut.
  virtual void SetMostWaiting(size_t bytes) = 0;
  virtual void Close() = 0;   // says goodbye
  virtual void HangUp() = 0;  // breaks the line
};

struct WebHandlers {
  size_t longest_request = 16 << 20;  // bytes of a body; who sends more loses the line
  int32_t most_lines = 256;           // open at once from one household; there are no more for it
  std::function<WebReply(const WebRequest&)> request;
  // Whether a WebSocket may be opened at the request's path; without it none may.
  std::function<bool(const WebRequest&)> accept;
  std::function<void(const std::shared_ptr<WebPeer>&)> opened, closed;
  std::function<void(const std::shared_ptr<WebPeer>&, std::string text)> text;
  std::function<void(const std::shared_ptr<WebPeer>&, Bytes bytes)> binary;
};

// What stands for the household that has this address. One with IPv6 has as many addresses as it likes, which begin with
// the same 64 bits.
std::string HouseholdOf(const std::string& address);

// A small web server for HTTP and WebSockets. It has a thread of its own, on which all handlers
// run, so that what they keep needs no locks.
class WebServer {
 public:
  // Port 0 lets the system choose one. Throws when it cannot listen there.
  explicit WebServer(WebHandlers handlers, uint16_t port = 0, const std::string& address = "127.0.0.1");
  ~WebServer();
  uint16_t Port() const;
  // Takes clients at another port as well, and gives its number.
  uint16_t ListenToo(uint16_t port = 0);
  // Runs `work` on the server's thread and waits for its end: how others look at or change what handlers
  // keep.
  void Run(const std::function<void()>& work);

 private:
  class Impl;
  std::unique_ptr<Impl> _impl;
};

}  // namespace engine
