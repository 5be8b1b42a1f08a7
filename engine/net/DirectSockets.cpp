/*
 * Joins a WebSocket to a server's handlers within one process. What the socket does runs on the
 * server's thread by way of `_server.Run`; what the server answers is posted to the inbox and
 * becomes an event of the socket there. A Line stands for one connection and is shared by both
 * sides. It may outlive the socket, so its pointer back is cleared when the connection ends, and
 * answers that come later are dropped.
 */
#include "engine/net/DirectSockets.h"

#include "engine/net/Inbox.h"

namespace engine {
namespace {

// What is asked for by opening "ws://host:port/path".
WebRequest OpeningOf(const std::string& url) {
  const size_t path = std::min(url.find('/', url.find("//") + 2), url.size());
  return {.port = static_cast<uint16_t>(std::atoi(url.c_str() + url.rfind(':', path) + 1)),
          .method = "GET",
          .path = url.substr(path)};
}

class DirectSocket final : public WebSocket {
 public:
  DirectSocket(WebServer& server, WebHandlers handlers, Inbox& inbox, const std::string& url, WebSocketEvents events)
      : _server(server),
        _handlers(std::move(handlers)),
        _inbox(inbox),
        _opening(OpeningOf(url)),
        _events(std::make_shared<WebSocketEvents>(std::move(events))) {}
  ~DirectSocket() override { LeaveServer(); }

  void Open() override {
    if (_state != WebSocketState::Closed) return;
    _state = WebSocketState::Connecting;
    // Each opening gets a new line, so that answers still queued for an earlier connection can't
    // reach this one.
    _line = std::make_shared<Line>(*this);
    _server.Run([&] {
      _is_accepted = _handlers.accept && _handlers.accept(_opening);
      if (!_is_accepted) return _line->HangUp();
      // Posted before the handler runs, and so ahead of anything that it sends at once.
      _line->Tell(&DirectSocket::OnOpened);
      if (_handlers.opened) _handlers.opened(_line);
    });
  }

  void Close() override {
    if (_state == WebSocketState::Closed || _state == WebSocketState::Closing) return;
    _state = WebSocketState::Closing;
    // Only posts the end: the closed event comes from the inbox, not from within this call. Texts
    // delivered before it still reach their event.
    _line->Close();
  }

  WebSocketState State() const override { return _state; }
  void SendText(std::string text) override { Send(_handlers.text, std::move(text)); }
  void SendBinary(Bytes bytes) override { Send(_handlers.binary, std::move(bytes)); }

 private:
  // One connection, as the server holds it.
  class Line final : public WebPeer, public std::enable_shared_from_this<Line> {
   public:
    explicit Line(DirectSocket& owner) : socket(&owner), _inbox(owner._inbox), _port(owner._opening.port) {}

    uint16_t Port() const override { return _port; }
    void SendText(std::string text) override { Tell(&DirectSocket::OnText, std::move(text)); }
    void SendBinary(Bytes bytes) override { Tell(&DirectSocket::OnBinary, std::move(bytes)); }
    void SetMostWaiting(size_t) override {}
    void Close() override { Tell(&DirectSocket::OnEnded, false); }
    void HangUp() override { Tell(&DirectSocket::OnEnded, true); }

    template <class... Args>
    void Tell(void (DirectSocket::*event)(Args...), Args... args) {
      // The shared pointer keeps the line alive until delivery, even if the socket has let go of
      // it by then.
      _inbox.Post([line = shared_from_this(), event, ... args = std::move(args)]() mutable {
        if (!line->socket) return;
        const auto events = line->socket->_events;  // an event may destroy the socket
        (line->socket->*event)(std::move(args)...);
      });
    }

    DirectSocket* socket;  // of the game thread; none once the connection has ended

   private:
    Inbox& _inbox;
    const uint16_t _port;
  };

  void Send(const auto& handler, auto payload) {
    // Whatever is sent while the socket is not open is dropped without an error.
    if (_state == WebSocketState::Open && handler) _server.Run([&] { handler(_line, std::move(payload)); });
  }

  void LeaveServer() {
    if (!_line) return;
    // Cleared first, so that nothing the closed handler sends is delivered. `_line` is emptied
    // last, since the handler still gets it; after that a second call, as from the destructor,
    // does nothing.
    _line->socket = nullptr;
    if (_is_accepted && _handlers.closed) _server.Run([&] { _handlers.closed(_line); });
    _line = nullptr;
  }

  void OnOpened() {
    if (_state != WebSocketState::Connecting) return;
    _state = WebSocketState::Open;
    if (_events->opened) _events->opened();
  }
  void OnText(std::string text) {
    if (_events->text) _events->text(std::move(text));
  }
  void OnBinary(Bytes bytes) {
    if (_events->binary) _events->binary(std::move(bytes));
  }
  void OnEnded(bool is_broken) {
    LeaveServer();
    // Taken before the callbacks, as `failed` may destroy the socket. Tell holds the events until
    // this returns, and no member is read after the first callback.
    const WebSocketEvents& events = *_events;
    // The state is Closed before any callback sees it. A hang-up after Close was wanted and is no
    // failure.
    const bool was_wanted = std::exchange(_state, WebSocketState::Closed) == WebSocketState::Closing;
    if (is_broken && !was_wanted && events.failed) events.failed("the server has hung up");
    if (events.closed) events.closed();
  }

  WebServer& _server;
  const WebHandlers _handlers;
  Inbox& _inbox;
  const WebRequest _opening;
  const std::shared_ptr<const WebSocketEvents> _events;
  WebSocketState _state = WebSocketState::Closed;
  std::shared_ptr<Line> _line;
  bool _is_accepted = false;
};

}  // namespace

WebSocketMaker DirectSockets(WebServer& server, WebHandlers handlers, Inbox& inbox) {
  return [&server, handlers = std::move(handlers), &inbox](const std::string& url, WebSocketEvents events) {
    return std::make_unique<DirectSocket>(server, handlers, inbox, url, std::move(events));
  };
}

}  // namespace engine
