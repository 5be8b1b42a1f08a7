/*
 * Runs a WebSocket client on a thread of its own. State is split in two: `_owner` belongs to the
 * game thread, while `_send`, `_hang_up` and `_closing` belong to the socket's thread. Calls cross
 * over by asio::post, and events come back through Tell and the inbox. One Connect coroutine
 * covers a whole connection: it looks up the host, lets Converse shake hands and read, and last of
 * all tells Closed. Only that message sets the state back to Closed, and Open acts in no other
 * state, so two Connects never overlap.
 */
#include "engine/net/WebSocket.h"

#include <boost/asio/ssl.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <future>
#include <thread>

#include "engine/core/Log.h"
#include "engine/net/Inbox.h"
#include "engine/net/WebSocketLine.h"

namespace engine {
namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace websocket = beast::websocket;
using Tcp = asio::ip::tcp;
using PlainStream = websocket::stream<beast::tcp_stream, false>;
using SecureStream = websocket::stream<beast::ssl_stream<beast::tcp_stream>, false>;

struct Address {
  bool secure = false;
  std::string host, port, target;  // target: path and query

  // After the scheme, "[::1]:8443/chat?x=1#top" gives host "::1", port "8443" and target
  // "/chat?x=1". The last colon marks a port only if no "]" follows, so "[::1]" alone gets the
  // default port. Connect does the parsing, so a bad address shows up as the `failed` event and
  // not as an exception from the constructor.
  explicit Address(std::string_view url) {
    secure = url.starts_with("wss://");
    if (!secure && !url.starts_with("ws://")) throw std::invalid_argument("not a WebSocket address");
    url.remove_prefix(secure ? 6 : 5);
    const size_t end = std::min(url.find_first_of("/?#"), url.size());
    // Without a "#" the length comes out huge, and substr cuts it to what is there.
    target = url.substr(end, url.find('#') - end);
    if (!target.starts_with('/')) target.insert(0, "/");
    std::string_view authority = url.substr(0, end);
    const size_t colon = authority.rfind(':');
    const bool has_port = colon != std::string_view::npos && authority.find(']', colon) == std::string_view::npos;
    port = has_port ? authority.substr(colon + 1) : secure ? "443" : "80";
    if (has_port) authority = authority.substr(0, colon);
    if (authority.starts_with('[') && authority.ends_with(']')) authority = authority.substr(1, authority.size() - 2);
    host = authority;
  }
};

class BeastWebSocket : public WebSocket {
 public:
  BeastWebSocket(Inbox& inbox, const WebSocketSettings& settings, std::string url, WebSocketEvents events)
      : _inbox(inbox), _settings(settings), _url(std::move(url)), _owner(std::make_shared<Owner>()) {
    _owner->events = std::move(events);
    _thread = std::thread([this] { _io.run(); });
  }

  ~BeastWebSocket() override {
    _io.stop();
    _thread.join();
  }

  void Open() override {
    if (_owner->state != WebSocketState::Closed) return;
    _owner->state = WebSocketState::Connecting;
    asio::post(_io, [this] {
      _closing = false;
      asio::co_spawn(_io, Connect(), asio::detached);
    });
  }

  void Close() override {
    if (_owner->state == WebSocketState::Closed || _owner->state == WebSocketState::Closing) return;
    _owner->state = WebSocketState::Closing;
    asio::post(_io, [this] {
      // The flag serves the time of the lookup, when there is no line to hang up yet. The state
      // stays Closing until Connect has ended and its Closed is delivered.
      _closing = true;
      if (_hang_up) _hang_up();
    });
  }

  WebSocketState State() const override { return _owner->state; }

  void SendText(std::string text) override { Send(true, std::move(text)); }
  void SendBinary(Bytes bytes) override { Send(false, std::string(AsText(bytes))); }

 private:
  // What the game thread sees. Work left in the inbox finds it gone once the socket is destroyed.
  struct Owner {
    WebSocketEvents events;
    WebSocketState state = WebSocketState::Closed;
  };

  void Send(bool is_text, std::string payload) {
    // Whether the socket is open is decided on its own thread, where `_send` is set only while a
    // line stands. Posting keeps the order of the calls.
    asio::post(_io, [this, is_text, payload = std::move(payload)]() mutable {
      if (_send) _send(is_text, std::move(payload));
    });
  }

  // Calls one of the owner's events on the game thread, after the change of state that belongs to it.
  template <class Event, class... Args>
  void Tell(std::optional<WebSocketState> state, Event WebSocketEvents::*event, Args... args) {
    _inbox.Post([owner = std::weak_ptr(_owner), state, event, ... args = std::move(args)]() mutable {
      // Holding the owner during the call lets an event destroy the socket without freeing the
      // function that is running.
      auto alive = owner.lock();
      if (!alive) return;
      if (state == WebSocketState::Open && alive->state == WebSocketState::Closing) return;  // too late
      if (state) alive->state = *state;
      if (alive->events.*event) (alive->events.*event)(std::move(args)...);
    });
  }

  // From here on everything runs on the socket's own thread.
  asio::awaitable<void> Connect() {
    std::string reason;
    try {
      const Address address(_url);
      const auto endpoints = co_await LookUp(address);
      if (address.secure) {
        asio::ssl::context tls(asio::ssl::context::tls_client);
        tls.set_default_verify_paths();
        tls.set_verify_mode(asio::ssl::verify_peer);
        // verify_peer checks only the certificate's chain; this also ties the certificate to the
        // host that was asked for.
        tls.set_verify_callback(asio::ssl::host_name_verification(address.host));
        co_await Converse(std::make_shared<WebSocketLine<SecureStream>>(_io, tls), address, endpoints);
      } else {
        co_await Converse(std::make_shared<WebSocketLine<PlainStream>>(_io), address, endpoints);
      }
    } catch (const beast::system_error& error) {
      // A regular goodbye leaves `reason` empty, so that `closed` comes without `failed`.
      if (error.code() != websocket::error::closed) reason = error.code().message();
    } catch (const std::exception& error) {
      reason = error.what();
    }
    // Both may hold the line, and the early `_hang_up` refers to a stream that is gone by now.
    // Later sends find `_send` empty and are dropped.
    _send = nullptr;
    _hang_up = nullptr;
    // Once Close was called, errors are its expected result and go unreported.
    if (!reason.empty() && !_closing) {
      LogWarning("websocket", reason);
      Tell({}, &WebSocketEvents::failed, reason);
    }
    Tell(WebSocketState::Closed, &WebSocketEvents::closed);
  }

  // On a thread that nobody waits for: a name server that does not answer must not hold up the end.
  asio::awaitable<std::vector<Tcp::endpoint>> LookUp(const Address& address) {
    std::promise<std::vector<Tcp::endpoint>> promise;
    std::future<std::vector<Tcp::endpoint>> found = promise.get_future();
    // The thread has its own io_context and copies of host and port, since it may outlive the
    // coroutine and the socket.
    std::thread([promise = std::move(promise), host = address.host, port = address.port]() mutable {
      try {
        asio::io_context io;
        std::vector<Tcp::endpoint> endpoints;
        for (const auto& entry : Tcp::resolver(io).resolve(host, port)) endpoints.push_back(entry.endpoint());
        promise.set_value(std::move(endpoints));
      } catch (...) {
        promise.set_exception(std::current_exception());
      }
    }).detach();
    const auto deadline = std::chrono::steady_clock::now() + _settings.connect;
    asio::steady_timer pause(_io);
    // Polls without blocking, so that a posted Close gets its turn between the pauses. Giving up
    // is quick, as a future from a promise doesn't wait when destroyed.
    while (found.wait_for(std::chrono::seconds(0)) != std::future_status::ready) {
      if (_closing || std::chrono::steady_clock::now() > deadline) throw beast::system_error(beast::error::timeout);
      pause.expires_after(std::chrono::milliseconds(2));
      co_await pause.async_wait(asio::use_awaitable);
    }
    // Throws here what the lookup threw there, such as an unknown host.
    co_return found.get();
  }

  template <class Stream>
  asio::awaitable<void> Converse(std::shared_ptr<WebSocketLine<Stream>> line, const Address& address,
                                 const std::vector<Tcp::endpoint>& endpoints) {
    Stream& stream = line->stream;
    beast::tcp_stream& tcp = beast::get_lowest_layer(stream);
    _hang_up = [&tcp] { tcp.close(); };
    // Close may have come during the lookup, before there was a `_hang_up` to call.
    if (_closing) co_return;
    // One deadline for both the TCP connection and the TLS handshake; the lookup before and the
    // WebSocket handshake after have their own.
    tcp.expires_after(_settings.connect);
    co_await tcp.async_connect(endpoints, asio::use_awaitable);
    tcp.socket().set_option(Tcp::no_delay(true));
    if constexpr (std::is_same_v<Stream, SecureStream>) {
      // Names the host in the TLS greeting, so that a server with several certificates can pick
      // the right one.
      SSL_set_tlsext_host_name(stream.next_layer().native_handle(), address.host.c_str());
      co_await stream.next_layer().async_handshake(asio::ssl::stream_base::client, asio::use_awaitable);
    }
    // From here the WebSocket's own timeouts take over; this deadline would cut the open line.
    tcp.expires_never();
    stream.set_option(websocket::stream_base::timeout{_settings.connect, _settings.silence, true});
    stream.read_message_max(_settings.max_message);
    // Address took the brackets off for the lookup, but the Host header needs them: "::1" and
    // "8443" become "[::1]:8443".
    const bool brackets = address.host.find(':') != std::string::npos;
    const std::string host = (brackets ? '[' + address.host + ']' : address.host) + ':' + address.port;
    co_await stream.async_handshake(host, address.target, asio::use_awaitable);

    // Nothing suspends between here and Read, so a posted Close finds either the old `_hang_up`,
    // which breaks the line, or the new one, which says goodbye.
    _send = [line](bool is_text, std::string payload) { line->Send(is_text, std::move(payload)); };
    _hang_up = [this, line] { line->Close(_settings.farewell); };
    Tell(WebSocketState::Open, &WebSocketEvents::opened);
    co_await line->Read([this](std::string text) { Tell({}, &WebSocketEvents::text, std::move(text)); },
                        [this](Bytes bytes) { Tell({}, &WebSocketEvents::binary, std::move(bytes)); });
  }

  Inbox& _inbox;
  const WebSocketSettings _settings;
  const std::string _url;
  const std::shared_ptr<Owner> _owner;

  asio::io_context _io{1};
  // Keeps run() going while there is no connection; otherwise the thread would end before the
  // first Open or between two.
  const asio::executor_work_guard<asio::io_context::executor_type> _stay = asio::make_work_guard(_io);
  // Declared after `_io` so that it is destroyed first: it holds a line whose stream needs the
  // io_context.
  std::function<void(bool, std::string)> _send;  // while open
  std::function<void()> _hang_up;                // while there is a line
  bool _closing = false;
  std::thread _thread;
};

}  // namespace

WebSocketMaker RealWebSockets(Inbox& inbox, const WebSocketSettings& settings) {
  return [&inbox, settings](const std::string& url, WebSocketEvents events) {
    return std::make_unique<BeastWebSocket>(inbox, settings, url, std::move(events));
  };
}

}  // namespace engine
