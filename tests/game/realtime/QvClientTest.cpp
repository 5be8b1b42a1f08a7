/*
 * Drives the realtime client against a scripted server. The socket that the client is given writes
 * all it does into a Line, and the tests answer through the events kept there. Outgoing frames
 * gather in the line until Sent takes them and turns them into one string of events, channels and
 * command codes to compare. Incoming frames are written as MessagePack, and packets inside them
 * take effect as frames of the engine pass, so tests call Pass before they look. Arrive goes
 * through the order that a session needs: connect, log in, greeting, token, channel.
 */
#include "core/Messages.h"
#include "engine/core/Log.h"
#include "engine/storage/Preferences.h"
#include "engine/text/Markup.h"
#include "engine/value/MessagePack.h"
#include "game/hero/pets/PetManager.h"
#include "game/items/inventory/Inventory.h"
#include "game/realtime/ChannelMove.h"
#include "game/realtime/Payloads.h"
#include "game/realtime/QvClient.h"
#include "game/village/RegionManager.h"
#include "game/village/SCNetPlayerManager.h"
#include "net/http/WebClient.h"
#include "net/messages/Messages.h"
#include "records/Guild.h"
#include "records/Item.h"
#include "tests/game/Arena.h"
#include "tests/net/http/FakeHttp.h"

using namespace engine;
using namespace ObserverSystem;

namespace {

// The server's end of the line: what the client sent, and a way to answer.
struct Line {
  std::string url;
  WebSocketEvents events;
  WebSocketState state = WebSocketState::Closed;
  std::vector<ValueMap> sent;
  int openings = 0, heartbeats = 0;

  void Accept() {
    // The state changes before the event is raised, so a client that asks for it while handling
    // the event sees the new one.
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
  // Closing reports back at once, inside the call, just as a line broken by the server does.
  void Close() override { line.Break(); }
  WebSocketState State() const override { return line.state; }
  // Any text counts as a heartbeat, since the client's real frames are binary.
  void SendText(std::string) override { ++line.heartbeats; }
  void SendBinary(Bytes bytes) override { line.sent.push_back(*ReadMessagePack(bytes)->Map()); }
  // Borrowed from the fixture, so what was sent can still be read when the socket is gone.
  Line& line;
};

// The hero, whose id is 1, on server 7. The village's manager is there, but is never started.
struct QvClientTest : Arena, Listener {
  QvClientTest() {
    setenv("XDG_DATA_HOME", testing::TempDir().c_str(), 1);  // where the device's id is kept
    // Has to be provided before the client connects. The events are kept in the line, which is how
    // a test can speak as the server.
    engine.Provide(std::make_unique<WebSocketMaker>([this](const std::string& url, WebSocketEvents events) {
      line->url = url;
      line->events = std::move(events);
      return std::make_unique<FakeSocket>(*line);
    }));
    engine.Get<Preferences>().SetInt("SERVER_GROUP_ID", 7);
    record().region = 10000;
    if (!PetManager::Instance()) engine.Create("Pets").AddComponent<PetManager>();
    engine.Create("RegionManager").AddComponent<RegionManager>().SetEnabled(false);
    QvClient::SetServer("10.0.0.7", "12113");
    // The client comes into being while frames pass, so it cannot be fetched right away.
    PassUntil([] { return QvClient::Instance() != nullptr; });
    client = QvClient::Instance();
  }
  // Closing the line calls back into the client, so this is done while the client and the line
  // both still exist.
  ~QvClientTest() override { client->Disconnect(); }

  static Value Packet(PacketEventEnum cmd, const google::protobuf::Message& payload) {
    // The bytes are copied out of the string so that the value is binary and not text: Sent tells
    // the two apart.
    const std::string bytes = ToBytes(MakePacket(cmd, payload));
    return Bytes(bytes.begin(), bytes.end());
  }
  void Greet(bool knows_token) {
    line->Accept();
    // The rid of 1 answers the handshake, which is the client's first call and has 1 for its cid.
    // The flag says whether the server accepts the token that came with it.
    line->Answer({{"rid", 1}, {"data", ValueMap{{"id", "s1"}, {"isAuthenticated", knows_token}}}});
  }
  void GiveToken(const char* token) {
    line->Answer({{"event", "#setAuthToken"}, {"data", ValueMap{{"token", token}}}});
  }
  void AssignChannel(int32_t id) {
    PlayerEvent::MapChannel channel;
    // The server's id is the group id set in the constructor. Together with the channel and the
    // hero's region it makes names such as region.7.2.10000.
    channel.set_serverid(7);
    channel.set_id(id);
    line->Answer({{"event", "pe"}, {"data", Packet(PacketEventEnum::ChannelJoin, channel)}});
    Pass(0.1f);
  }
  void Arrive() {
    client->Connect();
    client->PlayerEvent_Login();
    Greet(false);
    GiveToken("secret");
    Pass(0.1f);
    AssignChannel(2);
    // What was sent on the way is dropped, so a test sees only what follows its own steps.
    line->sent.clear();
  }
  void Publish(const char* channel, PacketEventEnum cmd, const google::protobuf::Message& payload) {
    line->Answer({{"event", "#publish"}, {"data", ValueMap{{"channel", channel}, {"data", Packet(cmd, payload)}}}});
  }

  // Takes what the client has sent, each frame as its event, its channel and its command code.
  std::string Sent() {
    std::string all;
    // Taking the frames also clears them, so each call reports only what is new since the last.
    for (const ValueMap& frame : std::exchange(line->sent, {})) {
      all += (all.empty() ? "" : ", ") + frame.Find("event")->ToText();
      const Value* data = frame.Find("data");
      if (data->Map() && data->Map()->Contains("channel")) all += " " + data->Map()->Find("channel")->ToText();
      // A published packet lies one map deeper than one sent straight to the server. So a frame
      // with a channel reads "#publish region.7.2.10000 3008" and a direct one "pe 3001". The
      // inner data may be missing, as in a subscription to a channel, hence the checks below.
      if (data->Map()) data = data->Map()->Find("data");
      if (data && data->Text()) all += " " + *data->Text();
      if (data && data->Bytes())
        all += Format(" {0}", FromBytes<PlayerEvent::EventPacket>(AsText(*data->Bytes()))->cmd());
    }
    return all;
  }

  // Anything that is not a field record is read as a raid record, so a test may register for these
  // two kinds only.
  void OnEvent(const Msg::Base& msg) override {
    heard.push_back(msg._type == EType::OnNetwork_FieldRecord ? "field"
                                                              : msg.As<Msg::OnNetwork_WorldRaidRecord>().name);
  }

  Line* line = &engine.Get<Line>();  // outlives the client
  QvClient* client;
  std::vector<std::string> heard;
};

TEST_F(QvClientTest, LogsInOnceGreetedAndArrivesOnTheChannelThatIsAssigned) {
  client->Connect();
  client->PlayerEvent_Login();
  Greet(false);
  EXPECT_EQ(line->url, "ws://10.0.0.7:12113/socketcluster/");
  EXPECT_EQ(line->sent.at(0), (ValueMap{{"event", "#handshake"}, {"data", ValueMap{{"authToken", {}}}}, {"cid", 1}}));
  // The login carries no cid, so no answer will be matched to it.
  EXPECT_FALSE(line->sent.at(1).Contains("cid"));
  EXPECT_EQ(Sent(), "#handshake, pe 3001");
  EXPECT_EQ(client->GetClientId(), "s1");

  // An empty token logs nobody in. The subscriptions expected below appear once, after the real
  // token.
  GiveToken("");
  EXPECT_FALSE(client->AuthStatus());
  GiveToken("secret");
  Pass(0.1f);
  EXPECT_EQ(Sent(), "#subscribe player_7_1, #subscribe world.7, pe 4002");
  AssignChannel(2);
  EXPECT_EQ(Sent(),
            "#subscribe region.7.2.10000, #publish region.7.2.10000 3008, #publish region.7.2.10000 2001, pe 3005");

  // Nothing is said in the next village before the server has named its channel. The last word on the old one is a leave.
  record().region = 20000;
  client->PlayerEvent_Login();
  Pass(1);
  EXPECT_EQ(Sent().find("3008"), std::string::npos);
  AssignChannel(1);
  EXPECT_TRUE(
      Sent().starts_with("#publish region.7.2.10000 3009, #unsubscribe region.7.2.10000, "
                         "#subscribe region.7.1.20000, #publish region.7.1.20000 3008"));
}

TEST_F(QvClientTest, ABrokenLineComesBackAndLogsInOnlyIfItsTokenIsRefused) {
  Arrive();
  // The client waits about three seconds: it has not reopened after 2.9 and has after 3.1. The
  // token is kept over both rounds and offered in each handshake. If it is accepted, the client
  // asks for its channel at once without a login; if not, it logs in and waits with that request.
  for (const bool knows_token : {true, false}) {
    const int openings = line->openings;
    line->Break();
    Pass(2.9f);
    EXPECT_EQ(line->openings, openings);
    Pass(0.2f);
    ASSERT_EQ(line->openings, openings + 1);
    Greet(knows_token);
    Pass(0.1f);
    EXPECT_EQ(*line->sent.front().FindMap("data")->Find("authToken"), Value("secret"));
    const std::string sent = Sent();
    EXPECT_NE(sent.find("#subscribe region.7.2.10000"), sent.npos);
    EXPECT_EQ(sent.find("pe 3001") == sent.npos, knows_token) << sent;
    EXPECT_EQ(sent.find("pe 4002") != sent.npos, knows_token) << sent;
  }
  const int openings = line->openings;
  client->Disconnect();
  // Longer than the wait for a reopening, so a line closed on purpose is seen to stay closed.
  Pass(4);
  EXPECT_EQ(line->openings, openings);
}

TEST_F(QvClientTest, WhatWasAskedWithoutALineIsNotAnsweredByTheNextOne) {
  client->Connect();
  // Two joins are asked while the line is still connecting. If they were remembered, the answer
  // with rid 3 could be taken for theirs, and the client would act on it.
  for (int call = 1; call <= 3; call += 2) client->FieldChannel_Join(1000, 1);
  Greet(false);
  Sent();
  line->Answer({{"rid", 3}, {"data", {}}});  // this line's third call was another
  EXPECT_EQ(Sent(), "");
}

TEST_F(QvClientTest, HandsOutOnePacketOfEachQueueAFrameAndShowsNamesAsWritten) {
  Arrive();
  Handler::RegListner(this, EType::OnNetwork_FieldRecord);
  Handler::RegListner(this, EType::OnNetwork_WorldRaidRecord);
  PlayerEvent::RaidRecord raid;
  // The name is cut to 32 characters: 11 for the tag, 3 for Pip, 1 for the line break, which
  // becomes a space, and 17 of the thousand letters. It is escaped after that, so the tag is shown
  // as text.
  raid.set_name("<color=red>Pip\n" + std::string(1000, 'p'));
  for (const int32_t id : {5, 6}) Publish("region.7.2.10000", PacketEventEnum::PlayerFieldLeave, Numbers({id}));
  Publish("world.7", PacketEventEnum::WorldRecordRaid, raid);
  Publish("world.7", PacketEventEnum::PlayerFieldLeave, Numbers({5}));  // which is not the world's to tell
  Pass(kFrame);
  // The region's queue gives up the first of its two packets and the world's its raid. The second
  // leave follows in a later frame, and the one sent on the world's channel is dropped, which
  // makes three in all.
  ASSERT_EQ(heard.size(), 2u);
  EXPECT_EQ(heard[1], EscapeMarkup("<color=red>Pip " + std::string(17, 'p')));
  Pass(0.1f);
  EXPECT_EQ(heard.size(), 3u);
}

// A thousand steps of one player, and an emoji, came before the answer for which the client waits.
TEST_F(QvClientTest, OldStepsKeepNobodyWaiting) {
  Arrive();
  PlayerEvent::PlayerMove step;
  step.set_player_id(5);
  for (int i = 0; i < 1000; ++i) Publish("region.7.2.10000", PacketEventEnum::PlayerMove, step);
  Publish("region.7.2.10000", PacketEventEnum::PlayerEmoji, Numbers({5, 1}));
  Publish("region.7.2.10000", PacketEventEnum::PlayerFieldLeave, Numbers({5}));
  PlayerEvent::MapChannels channels;
  channels.add_channels()->set_id(1);
  line->Answer({{"event", "pe"}, {"data", Packet(PacketEventEnum::ChannelGetAllVillage, channels)}});
  Pass(kFrame);
  // The server's direct answer is there after one frame, however many steps came before it.
  EXPECT_TRUE(client->_map_channels);
  // The listener comes after the first frame and still hears the leave within three more. That
  // works only if the thousand steps count as one, since a later step of the same player replaces
  // the earlier.
  Handler::RegListner(this, EType::OnNetwork_FieldRecord);
  Pass(3 * kFrame);
  EXPECT_EQ(heard.size(), 1u);
}

// Nine seconds' worth of news that does not replace earlier news came before somebody's word.
TEST_F(QvClientTest, AFloodKeepsNoWordWaiting) {
  Arrive();
  PlayerEvent::PlayerPerkChangedOne change;
  for (int i = 1; i <= 540; ++i) {
    change.set_player_id(5);
    // Every change has another key, so none replaces another. One a frame, at 60 frames a second,
    // the 540 would take nine seconds, yet the leave has to be heard within one.
    change.set_key(i);
    Publish("region.7.2.10000", PacketEventEnum::PlayerPerkChangedOne, change);
  }
  Publish("region.7.2.10000", PacketEventEnum::PlayerFieldLeave, Numbers({5}));
  Handler::RegListner(this, EType::OnNetwork_FieldRecord);
  Pass(1);
  EXPECT_EQ(heard.size(), 1u);
}

TEST_F(QvClientTest, AnswersEachAskerOnceInAWhileAndOnlySoManyASecond) {
  Arrive();
  // Everybody asks fifty times in one burst. Then time passes, and the frames sent meanwhile are
  // counted and removed.
  const auto count_answers = [&](int32_t askers, float seconds) {
    for (int32_t time = 0; time < 50; ++time)
      for (int32_t id = 101; id <= 100 + askers; ++id)
        Publish("player_7_1", PacketEventEnum::RetrievePlayerInVillage, Numbers({id}));
    Pass(seconds);
    return std::exchange(line->sent, {}).size();
  };
  EXPECT_EQ(count_answers(1, 1), 1u);
  // The same asker is too early for a second answer, but the question is kept: the next count,
  // with no new questions, finds it answered.
  EXPECT_EQ(count_answers(1, 1), 0u);
  EXPECT_EQ(count_answers(0, 2), 1u) << "it was only too early";
  EXPECT_LT(count_answers(200, 2), 70u);
  // Of 200 askers fewer than 70 are answered in the first two seconds, which leaves at least 131
  // for the following thirty. Holding back must not mean losing them.
  EXPECT_GT(count_answers(0, 30), 130u);
}

struct QvClientAmongOthers : QvClientTest {
  static constexpr int32_t kGuest = 8;
  static constexpr char kHere[] = "region.7.2.10000", kOwn[] = "player_7_1";

  // The avatars below are initialised before this body runs, so their manager is already there
  // when the hero arrives.
  QvClientAmongOthers() { Arrive(); }
  static PlayerEvent::PlayerInfo GuestOn(const char* channel) {
    PlayerEvent::PlayerInfo guest;
    guest.set_id(kGuest);
    guest.set_channel(channel);
    return guest;
  }
  bool IsGuestSeen() {
    // Long enough for several queued packets, as each queue gives one a frame.
    Pass(0.3f);
    return avatars.Exist(kGuest);
  }

  SCNetPlayerManager& avatars = engine.Create("NetPlayers").AddComponent<SCNetPlayerManager>();
};

TEST_F(QvClientAmongOthers, WhoAnswersFromAnotherVillageGetsNoAvatar) {
  Publish(kHere, PacketEventEnum::PlayerEnterVillage, GuestOn(kHere));
  EXPECT_TRUE(IsGuestSeen());
  Publish(kHere, PacketEventEnum::PlayerLeaveVillage, Numbers({kGuest}));
  Publish(kOwn, PacketEventEnum::PlayerEnterVillage, GuestOn("region.7.1.20000"));  // asked for an old line of chat
  EXPECT_FALSE(IsGuestSeen());
}

TEST_F(QvClientAmongOthers, ALogoutThatOvertakesTheDescriptionStillTakesTheAvatarAway) {
  Publish(kHere, PacketEventEnum::PlayerEmoji, Numbers({5, 1}));  // which keeps the description waiting for a frame
  Publish(kHere, PacketEventEnum::PlayerEnterVillage, GuestOn(kHere));
  // The logout comes by the world's queue and is handled while the description still waits behind
  // the emoji. It must cancel that description, or the avatar would appear afterwards and stay.
  Publish("world.7", PacketEventEnum::PlayerLogout, Numbers({kGuest}));
  EXPECT_FALSE(IsGuestSeen());
}

TEST_F(QvClientAmongOthers, OthersHearOnceWhatTheSmithHasChanged) {
  const std::string news = Format("#publish {0} 3012", kHere);
  const auto reinforce = [&](int32_t level) {
    DBGame_tb_player_equipment& hand = *record().equipment.begin()->second;
    hand.item_id = 11000;
    hand.item_options = std::make_shared<DBGame_tb_item_option>();
    hand.item_options->reinforce_level = level;
    Inventory::Instance().Init();
    // Two broadcasts for the same equipment must give one message. Level 2 and then level 3 are
    // news, while the second 3 changes nothing and is not told.
    for (int32_t i = 0; i < 2; ++i) Handler::Broadcast(Msg::OnChangedInven());
    return Sent();
  };
  EXPECT_EQ(reinforce(2), news);
  EXPECT_EQ(reinforce(3), news);
  EXPECT_EQ(reinforce(3), "");
}

TEST_F(QvClientAmongOthers, WhoComesToTheOldChannelDuringAMoveStaysBehind) {
  client->PlayerEvent_EnterVillage();
  // No frame passes before the new channel is assigned, so the guest's description is still queued
  // when the hero moves on and has to be dropped with the old channel.
  Publish(kHere, PacketEventEnum::PlayerEnterVillage, GuestOn(kHere));
  AssignChannel(3);
  EXPECT_FALSE(IsGuestSeen());
}

TEST_F(QvClientTest, FriendsAreToldWhoHasAcceptedOrLeftThem) {
  Arrive();
  client->PlayerEvent_RemoveFriend(9);
  // The packet names the hero, 1, and not the friend, 9, who is already named by the channel it
  // goes to.
  EXPECT_EQ(*line->sent.at(0).FindMap("data")->Find("data"), Packet(PacketEventEnum::PlayerRemoveFriend, Numbers({1})));
  client->PlayerEvent_AcceptFriend(9);
  // The hero's own id as the asker gets no answer; of the two questions only that of 8 does.
  Publish("player_7_1", PacketEventEnum::RetrievePlayerInVillage, Numbers({1}));  // its own question
  Publish("player_7_1", PacketEventEnum::RetrievePlayerInVillage, Numbers({8}));
  Pass(0.1f);
  EXPECT_EQ(Sent(), "#publish player_7_9 3026, #publish player_7_9 3025, #publish player_7_8 3008");
}

TEST_F(QvClientTest, WhoIsInAStageIsSeenInNoStreetButFriendsHearWhereHeIs) {
  record().friends.Set(9, std::make_shared<DBGame_tb_player_friend>());
  record().friends.Find(9)->friend_id = 9;
  Arrive();
  // Without a region manager the client takes the hero to be outside the village. What it sends
  // because of that is thrown away by the next two lines.
  RegionManager::Instance()->object().Destroy();
  Pass(0.1f);
  Sent();
  for (const auto question : {PacketEventEnum::RetrievePlayerInVillage, PacketEventEnum::RetrieveFriendPlayerLocation})
    Publish("player_7_1", question, Numbers({9}));
  Pass(0.1f);
  // Of the two questions only the one about a friend's whereabouts is answered.
  EXPECT_EQ(Sent(), "#publish player_7_9 3028");
  client->PlayerEvent_EnterVillage();  // as on a new line
  AssignChannel(2);
  const std::string sent = Sent();
  EXPECT_EQ(sent.find("#publish region"), sent.npos) << sent;
  EXPECT_NE(sent.find("#publish player_7_9 3028, #publish player_7_9 2003"), sent.npos) << sent;
}

TEST_F(QvClientTest, OthersNewsQueueNoRequests) {
  // Replaces the http client so that requests are counted and stay unanswered.
  auto& http = static_cast<FakeHttp&>(engine.Provide<HttpClient>(std::make_unique<FakeHttp>()));
  record().guild_info = std::make_shared<DBGame_GuildInfo>();
  record().guild_info->guild = std::make_shared<DBGame_tb_guild>();
  record().guild_info->guild->id = 3;
  Arrive();
  for (int i = 0; i < 50; ++i) {
    Publish("player_7_1", PacketEventEnum::PlayerRemoveFriend, Numbers({8}));
    Publish("guild.7.3", PacketEventEnum::WorldGuildJoin, Numbers({3, 8}));
  }
  Pass(2);
  EXPECT_EQ(http.sent.size(), 1u) << "about the guild, and the next only once that is answered";
  // The guild request is still open, yet it does not count as a task that others would wait for.
  EXPECT_TRUE(WebClient::Instance().IsAllTaskDone());
}

TEST_F(QvClientTest, OnlyItsOwnGuildCanSendTheHeroAway) {
  record().guild_info = std::make_shared<DBGame_GuildInfo>();
  record().guild_info->guild = std::make_shared<DBGame_tb_guild>();
  record().guild_info->guild->id = 3;
  Arrive();
  // The first number is the guild. The hero's is 3, so news about 2 must leave his membership
  // alone, even though it names him.
  Publish("player_7_1", PacketEventEnum::WorldGuildLeave, Numbers({2, 1, 1}));  // late news of an earlier guild
  Pass(0.1f);
  EXPECT_TRUE(record().guild_info);
  Publish("guild.7.3", PacketEventEnum::WorldGuildLeave, Numbers({3, 1, 1}));
  Pass(0.1f);
  EXPECT_FALSE(record().guild_info);
}

TEST_F(QvClientTest, AMoveThatIsNotAnsweredEndsOnTheOldChannel) {
  Arrive();
  MoveToChannel(3);
  // The second move comes while the first is unanswered and asks for nothing. After nine seconds
  // there is still just one request for a channel, which is why find and rfind must agree.
  MoveToChannel(4);
  Pass(9);
  const std::string asked = Sent();
  EXPECT_TRUE(asked.ends_with("pe 4003, pe 4002")) << asked;
  EXPECT_EQ(asked.find("pe 4002"), asked.rfind("pe 4002")) << asked;
  Pass(1.5f);
  // The wait runs out between 9 and 10.5 seconds. The client then asks once more and takes up the
  // old channel when it is assigned.
  EXPECT_EQ(Sent(), "pe 4002");
  AssignChannel(2);
  EXPECT_NE(Sent().find("#publish region.7.2.10000"), std::string::npos);
}

TEST_F(QvClientTest, WhoComesBackAsksForTheChannelThatHeLeft) {
  Arrive();
  client->PlayerEvent_EnterVillage();
  Pass(0.1f);
  const auto packet = FromBytes<PlayerEvent::EventPacket>(AsText(*line->sent.back().Find("data")->Bytes()));
  EXPECT_EQ(packet->cmd(), static_cast<int32_t>(PacketEventEnum::ChannelJoin));
  // The 2 is the channel assigned in Arrive, so the request names it instead of leaving the choice
  // open.
  EXPECT_EQ(FromBytes<PlayerEvent::MapChannel>(packet->data())->id(), 2);
}

TEST_F(QvClientTest, OthersHearOfTheHerosOwnStatsWithoutWhatItWears) {
  Arrive();
  HeroStatus& status = *Player::Instance()->pHeroStatus();
  // Ten points above the stored value stand in for equipment. Others must be told the stored
  // value.
  status._str = status._dbStat->_str + 10;
  PlayerEvent::PlayerInfo info;
  ASSERT_TRUE(client->GetPlayerInfo(info));
  EXPECT_EQ(info.status().strength(), status._dbStat->_str);
}

TEST_F(QvClientTest, AnotherPortIsAnotherServerAndASafeOneGetsASafeLine) {
  // The constructor has already set this address, so nothing changes and the answer is false.
  // Below, the port alone differs, and that is enough for true.
  EXPECT_FALSE(QvClient::SetServer("10.0.0.7", "12113"));
  EXPECT_TRUE(QvClient::SetServer("10.0.0.7", "12114"));
  QvClient::SetServer("https://play.example", "443");
  client->Connect();
  EXPECT_EQ(line->url, "wss://play.example:443/socketcluster/");
}

TEST_F(QvClientTest, RubbishCostsOnlyItself) {
  const LogCapture log;
  Arrive();
  // MessagePack leaves the byte 0xC1 unused, so this cannot be read. The frames after it can be,
  // but hold the wrong kind of data or answer a call that was not made.
  line->events.binary({0xC1, 0xFF});
  line->events.text("{");
  line->Answer({{"event", "#publish"}, {"data", "no map"}});
  line->Answer({{"event", "pe"}, {"data", 5}});
  line->Answer({{"rid", 77}, {"data", "for nobody"}});
  // An empty text is the server's heartbeat. The one sent back shows that the client still works
  // after all the rubbish.
  line->events.text("");
  EXPECT_EQ(line->heartbeats, 1);
  EXPECT_TRUE(client->IsConnected());
  EXPECT_TRUE(log.Contains("Deserialize Exception"));
}

}  // namespace
