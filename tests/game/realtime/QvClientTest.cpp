#include "data/GlobalData.h"
#include "engine/core/Log.h"
#include "engine/storage/Preferences.h"
#include "engine/value/MessagePack.h"
#include "game/realtime/QvClient.h"
#include "net/messages/Messages.h"
#include "net/messages/player_event.proto.txt.pb.h"

using namespace engine;

namespace {

// The server's end of the line: what the client sent, and a way to answer.
struct Line {
  std::string url;
  WebSocketEvents events;
  WebSocketState state = WebSocketState::Closed;
  std::vector<ValueMap> sent;
  int openings = 0, heartbeats = 0;

  void Accept() {
    state = WebSocketState::Open;
    events.opened();
  }
  void Break() {
    state = WebSocketState::Closed;
    events.closed();
  }
  void Answer(ValueMap frame) { events.binary(WriteMessagePack(std::move(frame))); }
};

struct FakeSocket final : WebSocket {
  explicit FakeSocket(Line& line) : line(line) {}
  void Open() override {
    line.state = WebSocketState::Connecting;
    ++line.openings;
  }
  void Close() override { line.Break(); }
  WebSocketState State() const override { return line.state; }
  void SendText(std::string) override { ++line.heartbeats; }
  void SendBinary(Bytes bytes) override { line.sent.push_back(*ReadMessagePack(bytes)->Map()); }
  Line& line;
};

class QvClientTest : public testing::Test {
 protected:
  QvClientTest() {
    engine.Provide(std::make_unique<WebSocketMaker>([this](const std::string& url, WebSocketEvents events) {
      line.url = url;
      line.events = std::move(events);
      return std::make_unique<FakeSocket>(line);
    }));
    QvClient::Around().enter_village = [this] { ++entered; };
    QvClient::SetServer("10.0.0.7", "12113");
    client = &engine.Create("Client").AddComponent<QvClient>();
  }
  ~QvClientTest() override { QvClient::Around() = {}; }

  static Value Packet(int32_t cmd) {
    PlayerEvent::EventPacket packet;
    packet.set_cmd(cmd);
    const std::string bytes = packet.SerializeAsString();
    return Bytes(bytes.begin(), bytes.end());
  }
  void Handshake() {
    client->Connect();
    line.Accept();
    line.Answer({{"rid", 1}, {"data", ValueMap{{"id", "s1"}, {"isAuthenticated", false}}}});
  }

  Engine engine;
  Line line;
  int entered = 0;
  QvClient* client;
};

TEST_F(QvClientTest, LogsInWithATokenThatItKeeps) {
  Handshake();
  EXPECT_EQ(line.url, "ws://10.0.0.7:12113/socketcluster/");
  EXPECT_EQ(line.sent.at(0), (ValueMap{{"event", "#handshake"}, {"data", ValueMap{{"authToken", {}}}}, {"cid", 1}}));
  EXPECT_EQ(client->GetClientId(), "s1");

  client->PlayerEvent_Login();
  EXPECT_EQ(*line.sent.at(1).Find("event")->Text(), "pe");
  EXPECT_FALSE(line.sent.at(1).Contains("cid"));
  EXPECT_FALSE(client->AuthStatus());
  line.Answer({{"event", "#setAuthToken"}, {"data", ValueMap{{"token", ""}}}});
  EXPECT_FALSE(client->AuthStatus());
  line.Answer({{"event", "#setAuthToken"}, {"data", ValueMap{{"token", "secret"}}}});
  EXPECT_TRUE(client->AuthStatus());
  EXPECT_EQ(entered, 1);

  // The line breaks, and opens again by itself after three seconds.
  line.Break();
  engine.Advance(2.9);
  EXPECT_EQ(line.openings, 1);
  engine.Advance(0.2);
  ASSERT_EQ(line.openings, 2);
  line.Accept();
  EXPECT_EQ(*line.sent.back().FindMap("data")->Find("authToken")->Text(), "secret");
  EXPECT_EQ(entered, 2);

  client->Disconnect();
  engine.Advance(10);
  EXPECT_EQ(line.openings, 2);
}

TEST_F(QvClientTest, HandsOutOnePacketOfEachQueueAFrame) {
  std::vector<int32_t> seen;
  QvClient::Around().ParseData = [&](const auto& packet) { seen.push_back(packet.cmd()); };
  QvClient::Around().ParseGuildData = [&](const auto& packet) { seen.push_back(-packet.cmd()); };
  Handshake();
  for (const int32_t cmd : {3002, 3021}) line.Answer({{"event", "pe"}, {"data", Packet(cmd)}});
  client->Enqueue(QvClient::Queue::Guild, Packet(1005));
  engine.Advance(0.1);
  EXPECT_EQ(seen, (std::vector{3002, -1005}));
  engine.Advance(0.1);
  EXPECT_EQ(seen, (std::vector{3002, -1005, 3021}));
}

TEST_F(QvClientTest, ChannelsAreSubscribedAgainUntilLeft) {
  Handshake();
  ScClient::Socket& socket = *client->socket();
  const auto channel = socket.CreateChannel("world.7");
  std::string told, error;
  channel->OnMessage([&](const std::string& name, const Value& data) { told = name + " " + data.ToText(); });
  channel->Subscribe([&](auto&, const Value& why, auto&) { error = why.ToText(); });
  line.Answer({{"event", "#publish"}, {"data", ValueMap{{"channel", "world.7"}, {"data", "hello"}}}});
  EXPECT_EQ(told, "world.7 hello");
  line.Answer({{"rid", 2}, {"error", "full"}});
  EXPECT_EQ(error, "full");

  line.sent.clear();
  line.Answer({{"rid", 1}, {"data", ValueMap{{"id", "s2"}}}});
  ASSERT_EQ(line.sent.size(), 1u);
  EXPECT_EQ(*line.sent[0].Find("event")->Text(), "#subscribe");
  channel->Unsubscribe();
  EXPECT_EQ(*line.sent[1].Find("data")->Text(), "world.7");
  line.Answer({{"rid", 1}, {"data", ValueMap{{"id", "s3"}}}});
  EXPECT_EQ(line.sent.size(), 2u);
}

TEST_F(QvClientTest, ASafeServerGetsASafeLine) {
  QvClient::SetServer("https://play.example", "443");
  client->Connect();
  EXPECT_EQ(line.url, "wss://play.example:443/socketcluster/");
}

TEST_F(QvClientTest, RubbishCostsOnlyItself) {
  const LogCapture log;
  Handshake();
  line.events.binary({0xC1, 0xFF});
  line.events.text("{");
  line.Answer({{"event", "#publish"}, {"data", "no map"}});
  line.Answer({{"event", "pe"}, {"data", 5}});
  line.Answer({{"rid", 77}, {"data", "for nobody"}});
  line.events.text("");
  EXPECT_EQ(line.heartbeats, 1);
  EXPECT_TRUE(client->IsConnected());
  EXPECT_TRUE(log.Contains("Deserialize Exception"));
}

}  // namespace
