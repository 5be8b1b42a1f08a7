// For the two sources that speak WebSocket, client and server; nobody else should carry these headers.
#pragma once
#include <boost/asio/awaitable.hpp>
#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/websocket.hpp>

#include "engine/core/Bytes.h"

namespace engine {

// One end of a WebSocket connection with what waits to be written to it. All of it runs on one thread.
template <class Stream>
class WebSocketLine : public std::enable_shared_from_this<WebSocketLine<Stream>> {
 public:
  template <class... Args>
  explicit WebSocketLine(Args&&... args) : stream(std::forward<Args>(args)...) {}

  // Cuts the line when the other end has stopped reading.
  void Send(bool is_text, std::string payload) {
    if (_waiting > most_waiting) return boost::beast::get_lowest_layer(stream).close();
    _waiting += payload.size();
    _outgoing.push_back({is_text, std::move(payload)});
    if (_outgoing.size() == 1) WriteNext();
  }

  // Says goodbye; the line ends at the latest after `farewell`.
  void Close(std::chrono::milliseconds farewell) {
    using boost::beast::websocket::stream_base;
    stream.set_option(stream_base::timeout{farewell, farewell, false});
    stream.async_close(boost::beast::websocket::close_code::normal,
                       [self = this->shared_from_this()](boost::beast::error_code) {});
  }

  // Hands over what arrives until the line ends, which it tells by an exception.
  template <class OnText, class OnBinary>
  boost::asio::awaitable<void> Read(OnText on_text, OnBinary on_binary) {
    for (;;) {
      boost::beast::flat_buffer buffer;
      co_await stream.async_read(buffer, boost::asio::use_awaitable);
      const auto* data = static_cast<const char*>(buffer.data().data());
      if (stream.got_text())
        on_text(std::string(data, buffer.size()));
      else
        on_binary(Bytes(data, data + buffer.size()));
    }
  }

  Stream stream;
  size_t most_waiting = 32 << 20;  // bytes

 private:
  struct Message {
    bool is_text;
    std::string payload;
  };

  void WriteNext() {
    stream.text(_outgoing.front().is_text);
    stream.async_write(boost::asio::buffer(_outgoing.front().payload),
                       [self = this->shared_from_this()](boost::beast::error_code error, size_t) {
                         if (error) return;  // whoever reads reports it
                         self->_waiting -= self->_outgoing.front().payload.size();
                         self->_outgoing.pop_front();
                         if (!self->_outgoing.empty()) self->WriteNext();
                       });
  }

  std::deque<Message> _outgoing;
  size_t _waiting = 0;  // bytes
};

}  // namespace engine
