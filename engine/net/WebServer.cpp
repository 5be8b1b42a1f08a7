/*
 * Serves HTTP and WebSocket connections as coroutines on one io_context, which a single thread
 * drives. Listen accepts sockets and spawns a Serve for each, which counts the connection against
 * its household and then reads requests in a loop. A plain request goes through Answer to the
 * request handler. An upgrade request ends the loop and hands the stream to Converse, which stays
 * until the WebSocket is over. Other threads reach what the handlers keep through Run, which posts
 * work and waits for it.
 */
#include "engine/net/WebServer.h"

#include <boost/asio/redirect_error.hpp>
#include <boost/beast/http.hpp>
#include <future>
#include <thread>

#include "engine/core/Log.h"
#include "engine/net/WebSocketLine.h"

namespace engine {
namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
namespace websocket = beast::websocket;
using Tcp = asio::ip::tcp;

constexpr std::chrono::milliseconds kPauseAfterFailedAccept{100};
// kIdle bounds a plain request, from the wait for it to the end of its reply, and also silence on
// a WebSocket. kFarewell bounds the WebSocket handshakes.
constexpr std::chrono::seconds kIdle{60}, kFarewell{3};

// A malformed escape is copied as it stands: "%zz" stays "%zz". For "%2F", 'F' | 32 is 'f' or 102,
// less 87 is 15, and 2 << 4 | 15 is 47, a slash.
std::string Urldecoded(std::string_view text) {
  auto digit = [](char c) {
    return c >= '0' && c <= '9' ? c - '0' : (c | 32) >= 'a' && (c | 32) <= 'f' ? (c | 32) - 87 : -1;
  };
  std::string result;
  for (size_t i = 0; i < text.size(); ++i) {
    const bool escaped = text[i] == '%' && i + 2 < text.size() && digit(text[i + 1]) >= 0 && digit(text[i + 2]) >= 0;
    if (escaped) {
      result += static_cast<char>(digit(text[i + 1]) << 4 | digit(text[i + 2]));
      i += 2;
    } else {
      result += text[i] == '+' ? ' ' : text[i];
    }
  }
  return result;
}

// Moves the body out of `message` but leaves its headers, version and keep-alive flag, which the
// callers still need afterwards. The path stays percent-encoded.
WebRequest FromBeast(http::request<http::string_body>& message, uint16_t port, const std::string& address) {
  WebRequest request;
  request.port = port;
  request.address = address;
  request.method = std::string(message.method_string());
  const std::string target(message.target());
  request.path = target.substr(0, target.find('?'));
  for (const auto& field : message) request.headers.emplace_back(field.name_string(), field.value());
  request.body = std::move(message.body());
  return request;
}

class Peer : public WebPeer {
 public:
  Peer(beast::tcp_stream tcp, uint16_t port) : line(std::make_shared<Line>(std::move(tcp))), _port(port) {}
  uint16_t Port() const override { return _port; }
  void SendText(std::string text) override { line->Send(true, std::move(text)); }
  void SendBinary(Bytes bytes) override { line->Send(false, std::string(AsText(bytes))); }
  void SetMostWaiting(size_t bytes) override { line->most_waiting = bytes; }
  void Close() override { line->Close(kFarewell); }
  void HangUp() override { beast::get_lowest_layer(line->stream).close(); }

  using Line = WebSocketLine<websocket::stream<beast::tcp_stream, false>>;
  const std::shared_ptr<Line> line;

 private:
  const uint16_t _port;
};

// Counts a connection among those from its household for as long as it lasts.
struct CountedLine {
  using Lines = std::map<std::string, int32_t>;

  CountedLine(Lines& lines, const std::string& caller) : count(++lines[caller]), _lines(lines), _caller(caller) {}
  CountedLine(const CountedLine&) = delete;
  ~CountedLine() {
    // Erasing at zero keeps the map down to households that have a connection open.
    if (--_lines[_caller] == 0) _lines.erase(_caller);
  }

  // Includes this connection and stays as it was on arrival, whatever comes or goes later.
  const int32_t count;

 private:
  Lines& _lines;
  const std::string _caller;
};

}  // namespace

// An IPv4 address that arrives mapped into IPv6 is turned back, so that both spellings count as
// one household. Of other IPv6 addresses bytes 8 to 15 are zeroed, so two that differ only there
// give the same text. Text that is no address throws.
std::string HouseholdOf(const std::string& address) {
  const asio::ip::address whole = asio::ip::make_address(address);
  if (whole.is_v4()) return address;
  if (whole.to_v6().is_v4_mapped()) return asio::ip::make_address_v4(asio::ip::v4_mapped, whole.to_v6()).to_string();
  auto bytes = whole.to_v6().to_bytes();
  std::fill(bytes.begin() + 8, bytes.end(), 0);
  return asio::ip::make_address_v6(bytes).to_string() + "/64";
}

// Of repeated headers the first wins. The pointer leads into `headers` and holds only while they
// are unchanged.
const std::string* WebRequest::Header(std::string_view name) const {
  for (const auto& [key, value] : headers)
    if (beast::iequals(key, {name.data(), name.size()})) return &value;
  return nullptr;
}

// The std::min calls keep each cut within the text when "&" or "=" is missing: "a=1&b" gives a
// with "1" and b with an empty value. Only the first "=" divides, so "a=b=c" has the value "b=c".
// An empty field between two "&" is kept, with an empty name.
HttpFields WebRequest::Form() const {
  HttpFields fields;
  for (std::string_view rest = body; !rest.empty();) {
    const std::string_view field = rest.substr(0, rest.find('&'));
    rest.remove_prefix(std::min(field.size() + 1, rest.size()));
    const size_t equals = std::min(field.find('='), field.size());
    fields.emplace_back(Urldecoded(field.substr(0, equals)),
                        Urldecoded(field.substr(std::min(equals + 1, field.size()))));
  }
  return fields;
}

class WebServer::Impl {
 public:
  // Open comes before the thread starts, so a port that can't be had throws with no thread left to
  // join. It also gives run() its first work, without which run() would return at once.
  Impl(WebHandlers handlers, uint16_t port, const std::string& address)
      : _handlers(std::move(handlers)), _address(asio::ip::make_address(address)), _port(Open(port)) {
    _thread = std::thread([this] { _io.run(); });
  }

  ~Impl() {
    _io.stop();
    _thread.join();
  }

  uint16_t Port() const { return _port; }

  uint16_t Open(uint16_t port) {
    Tcp::acceptor acceptor(_io, Tcp::endpoint(_address, port));
    // For port 0 this is the number the system chose. It must be read before the acceptor is moved
    // into Listen.
    const uint16_t opened = acceptor.local_endpoint().port();
    asio::co_spawn(_io, Listen(std::move(acceptor)), asio::detached);
    return opened;
  }

  void Run(const std::function<void()>& work) {
    // On the server's own thread, waiting for posted work would wait for ever, since that thread
    // is the one to run it.
    if (std::this_thread::get_id() == _thread.get_id()) return work();
    std::promise<void> done;
    asio::post(_io, [&] {
      work();
      done.set_value();
    });
    done.get_future().wait();
  }

 private:
  asio::awaitable<void> Listen(Tcp::acceptor acceptor) {
    for (;;) {
      beast::error_code error;
      // The error comes back as a value; as an exception it would leave the loop and end listening
      // at this port.
      Tcp::socket socket = co_await acceptor.async_accept(asio::redirect_error(asio::use_awaitable, error));
      if (!error) {
        asio::co_spawn(_io, Serve(std::move(socket)), asio::detached);
        continue;
      }
      // Such as for want of file descriptors, which the next try would lack as well.
      LogError("web server", error.message());
      asio::steady_timer pause(_io, kPauseAfterFailedAccept);
      co_await pause.async_wait(asio::use_awaitable);
    }
  }

  // One connection, for as many requests as the client sends on it.
  asio::awaitable<void> Serve(Tcp::socket socket) {
    try {
      const std::string address = HouseholdOf(socket.remote_endpoint().address().to_string());
      // Counted before the check, and uncounted when the coroutine ends, a conversation over
      // WebSocket included. With most_lines at 256 the 257th connection gets 257, is dropped here
      // and brings the count back to 256.
      const CountedLine line(_lines, address);
      if (line.count > _handlers.most_lines) co_return;
      socket.set_option(Tcp::no_delay(true));
      const uint16_t port = socket.local_endpoint().port();
      beast::tcp_stream stream(std::move(socket));
      // Outlives the single request, because a read may already take in the start of the next one.
      beast::flat_buffer buffer;
      for (bool again = true; again;) {
        http::request_parser<http::string_body> parser;
        parser.body_limit(_handlers.longest_request);
        // Set anew for each request. Answer sets no deadline of its own before it writes, so the
        // reply shares these 60 seconds.
        stream.expires_after(kIdle);
        co_await http::async_read(stream, buffer, parser, asio::use_awaitable);
        // Converse takes the stream over, so the loop can't go on after it.
        if (websocket::is_upgrade(parser.get())) {
          co_await Converse(std::move(stream), port, address, parser.release());
          co_return;
        }
        again = co_await Answer(stream, port, address, parser.release());
      }
    } catch (const beast::system_error&) {  // the client has gone
    }
  }

  // Whether the connection can take a further request.
  asio::awaitable<bool> Answer(beast::tcp_stream& stream, uint16_t port, const std::string& address,
                               http::request<http::string_body> message) {
    const WebReply reply = Handle(FromBeast(message, port, address));
    if (reply.manner == WebReply::Manner::HangUp) co_return false;
    if (reply.manner == WebReply::Manner::Silence) {
      // The deadline set for reading the request would otherwise end the silence. The read is
      // there to notice the client leaving, which throws into Serve; a byte from the client ends
      // the connection too.
      stream.expires_never();
      char ignored = 0;
      co_await stream.async_read_some(asio::buffer(&ignored, 1), asio::use_awaitable);
      co_return false;
    }
    http::response<http::string_body> response(static_cast<http::status>(reply.status), message.version(), reply.body);
    // Inserting rather than setting lets a name occur twice, as Set-Cookie may.
    for (const auto& [name, value] : reply.headers) response.insert(name, value);
    response.keep_alive(message.keep_alive());
    // Derives Content-Length from the body, so it has to follow once the body is in place.
    response.prepare_payload();
    co_await http::async_write(stream, response, asio::use_awaitable);
    co_return message.keep_alive();
  }

  // Turns a handler's exception into a 500, so that it costs neither the connection nor the
  // thread. An unset `request` handler throws std::bad_function_call and ends the same way.
  WebReply Handle(const WebRequest& request) {
    try {
      return _handlers.request(request);
    } catch (const std::exception& error) {
      LogError("web server", error.what());
      WebReply failed;
      failed.status = 500;
      return failed;
    }
  }

  asio::awaitable<void> Converse(beast::tcp_stream tcp, uint16_t port, const std::string& address,
                                 http::request<http::string_body> message) {
    // A refused client gets no reply: the stream is destroyed on return, which closes the
    // connection.
    if (!_handlers.accept || !_handlers.accept(FromBeast(message, port, address))) co_return;
    const auto peer = std::make_shared<Peer>(std::move(tcp), port);
    auto& stream = peer->line->stream;
    // The WebSocket layer has timeouts of its own, set next; the deadline left from reading the
    // request would cut a healthy line.
    beast::get_lowest_layer(stream).expires_never();
    stream.set_option(websocket::stream_base::timeout{kFarewell, kIdle, true});
    stream.read_message_max(_handlers.longest_request);
    // Stands outside the try block: when the handshake fails, Serve catches it and neither
    // `opened` nor `closed` is called.
    co_await stream.async_accept(message, asio::use_awaitable);
    if (_handlers.opened) _handlers.opened(peer);
    try {
      co_await peer->line->Read(
          [&](std::string text) {
            if (_handlers.text) _handlers.text(peer, std::move(text));
          },
          [&](Bytes bytes) {
            if (_handlers.binary) _handlers.binary(peer, std::move(bytes));
          });
    } catch (const beast::system_error&) {  // closed or broken
    } catch (const std::exception& error) {
      LogError("web server", error.what());
    }
    // Reached after a goodbye, a broken line or a std::exception from a message handler, but not
    // when the server is destroyed meanwhile.
    if (_handlers.closed) _handlers.closed(peer);
  }

  const WebHandlers _handlers;
  // Declared before `_io`, whose destruction frees the suspended coroutines, and their
  // CountedLines still write here. `_port` comes after `_io` and `_address` because Open uses
  // both.
  CountedLine::Lines _lines;
  asio::io_context _io{1};
  const asio::ip::address _address;
  const uint16_t _port;
  std::thread _thread;
};

WebServer::WebServer(WebHandlers handlers, uint16_t port, const std::string& address)
    : _impl(std::make_unique<Impl>(std::move(handlers), port, address)) {}
WebServer::~WebServer() = default;
uint16_t WebServer::Port() const { return _impl->Port(); }
uint16_t WebServer::ListenToo(uint16_t port) { return _impl->Open(port); }
void WebServer::Run(const std::function<void()>& work) { _impl->Run(work); }

}  // namespace engine
