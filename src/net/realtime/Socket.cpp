#include "net/realtime/Socket.h"

#include "engine/core/Engine.h"
#include "engine/core/Log.h"
#include "engine/value/Json.h"

using namespace engine;

namespace ScClient {

// ---- Channel ----

void Socket::Channel::Subscribe(Ackcall ack) {
  if (_socket) _socket->Subscribe(_channelname, std::move(ack));
}
void Socket::Channel::OnMessage(Listener listener) {
  if (_socket) _socket->OnSubscribe(_channelname, std::move(listener));
}
void Socket::Channel::Publish(Value data, Ackcall ack) {
  if (_socket) _socket->Publish(_channelname, std::move(data), std::move(ack));
}
void Socket::Channel::Unsubscribe(Ackcall ack) {
  if (!_socket) return;
  _socket->Unsubscribe(_channelname, std::move(ack));
  std::erase_if(_socket->_channels, [this](const auto& channel) { return channel.get() == this; });
}

// ---- Socket ----

Socket::Socket(const WebSocketMaker& make, const std::string& url)
    : _socket(make(url, {.opened = [this] { OnOpened(); },
                         .failed = [this](const std::string& why) { _listener->OnConnectError(*this, why); },
                         .closed = [this] { OnClosed(); },
                         .text = [this](const std::string& text) { OnText(text); },
                         .binary =
                             [this](const Bytes& bytes) {
                               if (const auto frame = ReadMessagePack(bytes)) return OnFrame(*frame, 0);
                               LogError("realtime", "Deserialize Exception: a frame that is no MessagePack");
                             }})) {}

Socket::~Socket() = default;

void Socket::Send(ValueMap frame) { _socket->SendBinary(WriteMessagePack(std::move(frame))); }

void Socket::Call(const std::string& event, const std::string& name, Value data, Ackcall ack) {
  const int64_t cid = ++_counter;
  if (ack) acks[cid] = {name, std::move(ack)};
  Send({{"event", event}, {"data", std::move(data)}, {"cid", cid}});
}

void Socket::Emit(const std::string& event, Value data, Ackcall ack) {
  if (ack) return Call(event, event, std::move(data), std::move(ack));
  Send({{"event", event}, {"data", std::move(data)}});
}
void Socket::Subscribe(const std::string& channel, Ackcall ack) {
  Call("#subscribe", channel, ValueMap{{"channel", channel}}, std::move(ack));
}
void Socket::Unsubscribe(const std::string& channel, Ackcall ack) {
  Call("#unsubscribe", channel, channel, std::move(ack));
}
void Socket::Publish(const std::string& channel, Value data, Ackcall ack) {
  Call("#publish", channel, ValueMap{{"channel", channel}, {"data", std::move(data)}}, std::move(ack));
}

std::shared_ptr<Socket::Channel> Socket::CreateChannel(const std::string& name) {
  return _channels.emplace_back(std::make_shared<Channel>(*this, name));
}

std::shared_ptr<Socket::Channel> Socket::GetChannelByName(std::string_view name) const {
  const auto found =
      std::ranges::find_if(_channels, [&](const auto& channel) { return channel->GetChannelName() == name; });
  return found == _channels.end() ? nullptr : *found;
}

void Socket::OnOpened() {
  _counter = 0;
  if (_strategy) _strategy->SetAttemptsMade(0);
  Call("#handshake", "", ValueMap{{"authToken", _authToken.empty() ? Value() : Value(_authToken)}}, {});
  _listener->OnConnected(*this);
}

void Socket::OnClosed() {
  // Ids start anew with the next connection: nobody would answer these any more.
  for (auto& [cid, call] : std::exchange(acks, {})) call.second(call.first, "the connection was closed", {});
  _listener->OnDisconnected(*this);
  if (!_strategy || _strategy->AreAttemptsComplete()) return;
  _strategy->ProcessValues();
  const double seconds = _strategy->GetReconnectInterval() / 1000.0;
  Engine::Current().scheduler.CallLater(
      this, seconds, [this] { return _strategy ? _socket->Open() : void(); }, 0, true);
}

void Socket::OnText(const std::string& text) {
  if (text.empty()) return _socket->SendText("");  // the server's heartbeat
  if (const auto frame = ReadJson(text)) return OnFrame(*frame, {});
  LogError("realtime", "Deserialize Exception: a frame that is no JSON");
}

void Socket::OnFrame(const Value& frame, const Value& no_cid) {
  const ValueMap* fields = frame.Map();
  if (!fields) return LogError("realtime", "Deserialize Exception: a frame that is no map");
  static const Value nothing;
  const auto field = [&](std::string_view name) -> const Value& {
    const Value* value = fields->Find(name);
    return value ? *value : nothing;
  };
  if (const std::string* event = field("event").Text()) {
    const Value& cid = field("cid");
    return OnEvent(*event, field("data"), cid.IsNothing() ? no_cid : cid);
  }
  const int64_t rid = field("rid").Int() ? *field("rid").Int() : 0;
  if (rid == 1) return OnAuthenticated(field("data"));  // the handshake is always the first call
  if (const auto call = acks.extract(rid)) call.mapped().second(call.mapped().first, field("error"), field("data"));
}

void Socket::OnAuthenticated(const Value& data) {
  const ValueMap* answer = data.Map();
  if (!answer) return LogError("realtime", "Deserialize Exception: a handshake without an answer");
  if (const Value* own = answer->Find("id")) id = own->ToText();
  const Value* status = answer->Find("isAuthenticated");
  _listener->OnAuthentication(*this, status && status->Bool() && *status->Bool());
  for (const auto& channel : std::vector(_channels)) channel->Subscribe();
}

void Socket::OnEvent(const std::string& event, const Value& data, const Value& cid) {
  const auto text_of = [&](std::string_view key) {
    const Value* value = data.Map() ? data.Map()->Find(key) : nullptr;
    return value ? value->ToText() : std::string();
  };
  const auto tell = [](const std::map<std::string, Listener>& listeners, const std::string& name, const Value& told) {
    const auto found = listeners.find(name);
    if (found != listeners.end()) Listener(found->second)(name, told);
  };
  if (event == "#removeAuthToken") return _authToken.clear();
  if (event == "#publish" || event == "#setAuthToken") {
    if (!data.Map()) return LogError("realtime", "Deserialize Exception: " + event + " without its data");
    if (event == "#setAuthToken") return _listener->OnSetAuthToken(text_of("token"), *this);
    const Value* published = data.Map()->Find("data");
    return tell(_publishcallbacks, text_of("channel"), published ? *published : Value());
  }
  const auto answering = _singleackcallbacks.find(event);
  if (answering == _singleackcallbacks.end()) return tell(_singlecallbacks, event, data);
  AckListener(answering->second)(event, data, [self = Ref<Socket>(this), rid = cid](auto&, auto& error, auto& reply) {
    if (self) self->Send({{"error", error}, {"data", reply}, {"rid", rid}});
  });
}

}  // namespace ScClient
