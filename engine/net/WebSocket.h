#pragma once

#include "engine/core/Bytes.h"

namespace engine {

class Inbox;

enum class WebSocketState { Closed, Connecting, Open, Closing };

// What a WebSocket tells its owner: on the game thread, in the order in which it happened.
struct WebSocketEvents {
  std::function<void()> opened;
  std::function<void(const std::string& reason)> failed;  // the line broke or never stood; `closed` follows
  std::function<void()> closed;                           // once for each `Open`, in every outcome
  std::function<void(std::string text)> text;             // may be empty
  std::function<void(Bytes bytes)> binary;
};

// A connection to one address that can be opened again after it has closed.
class WebSocket {
 public:
  virtual ~WebSocket() = default;  // hangs up without a further event
  // Game thread. Does nothing unless the socket is closed.
  virtual void Open() = 0;
  virtual void Close() = 0;
  virtual WebSocketState State() const = 0;
  // From any thread, in order. What is sent while the socket is not open is dropped.
  virtual void SendText(std::string text) = 0;
  virtual void SendBinary(Bytes bytes) = 0;
};

struct WebSocketSettings {
  size_t max_message = 16 << 20;              // bytes; a longer one breaks the connection
  std::chrono::milliseconds connect{30'000};  // longest way to an open connection
  std::chrono::milliseconds silence{60'000};  // a line on which not even a ping is answered counts as broken
  std::chrono::milliseconds farewell{3'000};  // longest wait for the other side to agree to close
};

// The engine is given one of these; tests give their own.
using WebSocketMaker = std::function<std::unique_ptr<WebSocket>(const std::string& url, WebSocketEvents events)>;

// Makes real ones, for ws:// and wss:// addresses. The inbox must outlive them.
WebSocketMaker RealWebSockets(Inbox& inbox, const WebSocketSettings& settings = {});

}  // namespace engine
