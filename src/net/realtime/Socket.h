#pragma once
#include "engine/core/Ref.h"
#include "engine/net/WebSocket.h"
#include "net/realtime/Emitter.h"

namespace ScClient {

class Socket;

// Who is told of the connection.
class IBasicListener {
 public:
  virtual ~IBasicListener() = default;
  virtual void OnConnected(Socket& socket) = 0;
  virtual void OnDisconnected(Socket& socket) = 0;
  virtual void OnConnectError(Socket& socket, const std::string& error) = 0;
  virtual void OnAuthentication(Socket& socket, bool status) = 0;
  virtual void OnSetAuthToken(const std::string& token, Socket& socket) = 0;
};

// Says how often a closed connection is opened again, and after how many milliseconds.
class ReconnectStrategy {
 public:
  ReconnectStrategy() = default;
  ReconnectStrategy(int reconnectInterval, int maxReconnectInterval, std::optional<int> maxAttempts)
      : _reconnectInterval(std::min(reconnectInterval, maxReconnectInterval)), _maxAttempts(maxAttempts) {}

  bool AreAttemptsComplete() const { return _maxAttempts && _attmptsMade == *_maxAttempts; }
  int GetReconnectInterval() const { return _reconnectInterval; }
  void ProcessValues() { ++_attmptsMade; }
  void Reset() {
    _reconnectInterval = kUsualInterval;
    _maxAttempts.reset();
    _attmptsMade = 0;
  }
  void SetAttemptsMade(int count) { _attmptsMade = count; }
  ReconnectStrategy& SetMaxAttempts(int attempts) { return _maxAttempts = attempts, *this; }

 private:
  static constexpr int kUsualInterval = 3000;

  int _reconnectInterval = kUsualInterval;
  std::optional<int> _maxAttempts;
  int _attmptsMade = 0;
};

// The client's end of the realtime server's publish and subscribe protocol: named events with or without an answer,
// and channels, in MessagePack over one WebSocket that is opened again by itself. Everything happens on the game
// thread.
class Socket : public engine::TaskOwner, public Emitter {
 public:
  // A topic of the server. It may be published on without being subscribed.
  class Channel {
   public:
    Channel(Socket& socket, std::string name) : _channelname(std::move(name)), _socket(&socket) {}
    const std::string& GetChannelName() const { return _channelname; }
    // All do nothing once the socket is gone.
    void Subscribe(Ackcall ack = {});
    void OnMessage(Listener listener);
    void Publish(engine::Value data, Ackcall ack = {});
    // It is no longer subscribed after a reconnection, either; its listener stays.
    void Unsubscribe(Ackcall ack = {});

   private:
    std::string _channelname;
    engine::Ref<Socket> _socket;
  };

  Socket(const engine::WebSocketMaker& make, const std::string& url);
  ~Socket() override;

  void Connect() { _socket->Open(); }
  void Disconnect() { _socket->Close(); }
  engine::WebSocketState State() const { return _socket->State(); }
  const std::string& Id() const { return id; }  // from the server's answer to the handshake

  void SetListerner(IBasicListener* listener) { _listener = listener; }
  void SetReconnectStrategy(std::optional<ReconnectStrategy> strategy) { _strategy = strategy; }
  void SetAuthToken(std::string token) { _authToken = std::move(token); }

  // With `ack` the server answers, or the connection's end does, with an error.
  void Emit(const std::string& event, engine::Value data, Ackcall ack = {});
  void Subscribe(const std::string& channel, Ackcall ack = {});
  void Unsubscribe(const std::string& channel, Ackcall ack = {});
  void Publish(const std::string& channel, engine::Value data, Ackcall ack = {});

  std::shared_ptr<Channel> CreateChannel(const std::string& name);
  std::shared_ptr<Channel> GetChannelByName(std::string_view name) const;  // none if it is not in the list
  const std::vector<std::shared_ptr<Channel>>& GetChannels() const { return _channels; }
  // Subscribes all channels of the list again.
  void SubscribeChannels();

 private:
  void Send(engine::ValueMap frame);
  void Call(const std::string& event, const std::string& name, engine::Value data, Ackcall ack);
  // Makes the function that answers the server's call of that id.
  Ackcall Ack(engine::Value cid);

  void GiveUpCalls();
  void OnWebsocketConnected();
  void OnWebsocketClosed();
  void OnWebsocketMessageReceived(const std::string& text);
  void OnWebsocketDataReceived(const engine::Bytes& bytes);
  // Acts on a frame of the server. One that has no call id is answered with `no_cid`.
  void OnFrame(const engine::Value& frame, const engine::Value& no_cid);
  void OnHandshakeAnswered(const engine::Value& answer);

  std::unique_ptr<engine::WebSocket> _socket;
  std::string id;
  int64_t _counter = 0;
  std::string _authToken;
  std::optional<ReconnectStrategy> _strategy;  // none: stays closed
  IBasicListener* _listener = nullptr;
  std::vector<std::shared_ptr<Channel>> _channels;          // subscribed again after each handshake
  std::map<int64_t, std::pair<std::string, Ackcall>> acks;  // calls that wait for an answer
};

}  // namespace ScClient
