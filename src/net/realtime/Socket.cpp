/*
 * Speaks a publish and subscribe protocol over one WebSocket. Outgoing calls pass through Call,
 * which numbers them and files their ack in `acks`, and then through Send, which packs them as
 * MessagePack. Incoming frames, JSON text or MessagePack, meet in OnFrame, which hands them to the
 * Emitter, the listener or the waiting ack. Each new connection starts the ids anew and sends the
 * handshake first; its answer sets off the subscription of the channels in the list. A close gives
 * up the waiting calls and, if a strategy allows it, schedules another opening.
 */
#include "net/realtime/Socket.h"

#include "engine/core/Engine.h"
#include "engine/core/Log.h"
#include "engine/value/Json.h"

using namespace engine;

namespace ScClient {
namespace {

// Tells what kind of frame the server has sent.
struct Parser {
  enum class MessageType { Isauthenticated, Publish, Removetoken, Settoken, Event, Ackreceive };

  // A frame without an event name is an answer, and `rid` says to which call: 1 gives
  // Isauthenticated, 5 gives Ackreceive. Names without a meaning of their own here become Event.
  static MessageType Parse(int64_t rid, const std::string* event) {
    // Holds because OnWebsocketConnected sets _counter to 0 right before the handshake, and Call
    // increments it before use.
    constexpr int64_t kHandshake = 1;  // always the first call
    if (!event) return rid == kHandshake ? MessageType::Isauthenticated : MessageType::Ackreceive;
    if (*event == "#publish") return MessageType::Publish;
    if (*event == "#removeAuthToken") return MessageType::Removetoken;
    return *event == "#setAuthToken" ? MessageType::Settoken : MessageType::Event;
  }
};

// Gives a field of a map; nothing if there is no such field.
const Value& FieldOf(const Value& map, std::string_view name) {
  // Static, so that the returned reference outlives the call. Since a value that is no map gives
  // this too, lookups can be nested without checks.
  static const Value nothing;
  const Value* value = map.Map() ? map.Map()->Find(name) : nullptr;
  return value ? *value : nothing;
}

std::string TextField(const Value& map, std::string_view name) {
  const Value& value = FieldOf(map, name);
  return value.IsNothing() ? std::string() : value.ToText();
}

void LogUnreadable(const std::string& what) { LogError("realtime", "Deserialize Exception: " + what); }

}  // namespace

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
  // If the list holds the last pointer to this channel, this destroys it, so nothing after it may
  // touch a member. The predicate compares addresses and reads no member.
  std::erase_if(_socket->_channels, [this](const auto& channel) { return channel.get() == this; });
}

// ---- Socket ----

Socket::Socket(const WebSocketMaker& make, const std::string& url)
    : _socket(make(url, {.opened = [this] { OnWebsocketConnected(); },
                         .failed = [this](const std::string& why) { _listener->OnConnectError(*this, why); },
                         .closed = [this] { OnWebsocketClosed(); },
                         .text = [this](const std::string& text) { OnWebsocketMessageReceived(text); },
                         .binary = [this](const Bytes& bytes) { OnWebsocketDataReceived(bytes); }})) {}

Socket::~Socket() = default;

void Socket::Send(ValueMap frame) { _socket->SendBinary(WriteMessagePack(std::move(frame))); }

void Socket::Call(const std::string& event, const std::string& name, Value data, Ackcall ack) {
  const int64_t cid = ++_counter;
  // The name is kept because the ack gets it as its first argument: the channel for channel calls,
  // the event for Emit.
  if (ack) acks[cid] = {name, std::move(ack)};
  Send({{"event", event}, {"data", std::move(data)}, {"cid", cid}});
}

void Socket::Emit(const std::string& event, Value data, Ackcall ack) {
  // Without an ack the frame carries no cid and uses up no id.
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

Emitter::Ackcall Socket::Ack(Value cid) {
  // Holds a Ref, so an answer given after the socket is gone is dropped. The id is kept as the
  // Value that came and goes back unchanged as `rid`.
  return [self = Ref<Socket>(this), cid = std::move(cid)](const std::string&, const Value& error, const Value& data) {
    if (self) self->Send({{"error", error}, {"data", data}, {"rid", cid}});
  };
}

std::shared_ptr<Socket::Channel> Socket::CreateChannel(const std::string& name) {
  // A name that is already in the list gets a second entry; GetChannelByName then finds the older
  // one.
  return _channels.emplace_back(std::make_shared<Channel>(*this, name));
}

std::shared_ptr<Socket::Channel> Socket::GetChannelByName(std::string_view name) const {
  const auto found =
      std::ranges::find_if(_channels, [&](const auto& channel) { return channel->GetChannelName() == name; });
  return found == _channels.end() ? nullptr : *found;
}

void Socket::SubscribeChannels() {
  for (const auto& channel : _channels) channel->Subscribe();
}

// ---- What the line reports ----

// Ids start anew with each connection: nobody would answer these calls any more.
void Socket::GiveUpCalls() {
  // The map is emptied before the first ack runs, so an ack that makes a new call writes to the
  // fresh map and not to the one being walked.
  for (auto& [cid, call] : std::exchange(acks, {})) call.second(call.first, "the connection was closed", {});
}

void Socket::OnWebsocketConnected() {
  GiveUpCalls();  // those that were made while there was no line
  _counter = 0;
  if (_strategy) _strategy->SetAttemptsMade(0);
  // Goes out before the listener hears of the connection, as a call made there would otherwise
  // take id 1. It needs no ack: Parse knows its answer by that id.
  Call("#handshake", "", ValueMap{{"authToken", _authToken.empty() ? Value() : Value(_authToken)}}, {});
  _listener->OnConnected(*this);
}

void Socket::OnWebsocketClosed() {
  GiveUpCalls();
  _listener->OnDisconnected(*this);
  // With at most 2 attempts, the first and second close in a row each schedule an opening and the
  // third does not. A connection that succeeds sets the count back to 0.
  if (!_strategy || _strategy->AreAttemptsComplete()) return;
  _strategy->ProcessValues();
  // The interval is in milliseconds: 3000 becomes 3 seconds. The strategy is looked at again when
  // the time is up, because it may have been taken away meanwhile.
  const double seconds = _strategy->GetReconnectInterval() / 1000.0;
  Engine::Current().scheduler.CallLater(
      this, seconds, [this] { return _strategy ? _socket->Open() : void(); }, 0, true);
}

void Socket::OnWebsocketMessageReceived(const std::string& text) {
  if (text.empty()) return _socket->SendText("");  // the server's heartbeat
  const auto frame = ReadJson(text);
  frame ? OnFrame(*frame, {}) : LogUnreadable("a frame that is no JSON");
}

void Socket::OnWebsocketDataReceived(const Bytes& bytes) {
  const auto frame = ReadMessagePack(bytes);
  frame ? OnFrame(*frame, 0) : LogUnreadable("a frame that is no MessagePack");
}

void Socket::OnFrame(const Value& frame, const Value& no_cid) {
  using Type = Parser::MessageType;
  if (!frame.Map()) return LogUnreadable("a frame that is no map");
  const Value &data = FieldOf(frame, "data"), &cid = FieldOf(frame, "cid");
  const std::string* event = FieldOf(frame, "event").Text();
  // 0 stands for a missing id. It matches no waiting call, since ids begin at 1.
  const int64_t rid = FieldOf(frame, "rid").Int() ? *FieldOf(frame, "rid").Int() : 0;
  const Type type = Parser::Parse(rid, event);
  // Events, answers and token removals may come with any data or none.
  const bool needs_map = type == Type::Isauthenticated || type == Type::Publish || type == Type::Settoken;
  if (needs_map && !data.Map()) return LogUnreadable("a frame without its data");

  switch (type) {
    case Type::Isauthenticated: return OnHandshakeAnswered(data);
    case Type::Publish: return HandlePublish(TextField(data, "channel"), FieldOf(data, "data"));
    case Type::Removetoken: return _authToken.clear();
    // The token is not stored here; the next handshake carries it only if SetAuthToken is called
    // with it.
    case Type::Settoken: return _listener->OnSetAuthToken(TextField(data, "token"), *this);
    case Type::Event:
      if (!HasEventAck(*event)) return HandleEmit(*event, data);
      return HandleEmitAck(*event, data, Ack(cid.IsNothing() ? no_cid : cid));
    case Type::Ackreceive:
      // The entry leaves the map before its ack runs, so a second answer with the same id finds
      // nothing.
      if (const auto call = acks.extract(rid)) call.mapped().second(call.mapped().first, FieldOf(frame, "error"), data);
  }
}

void Socket::OnHandshakeAnswered(const Value& answer) {
  id = TextField(answer, "id");
  // A status that is missing or no boolean counts as not authenticated. The channels are
  // subscribed either way, after the listener has been told, so those it adds to the list are
  // included.
  const bool* status = FieldOf(answer, "isAuthenticated").Bool();
  _listener->OnAuthentication(*this, status && *status);
  SubscribeChannels();
}

}  // namespace ScClient
