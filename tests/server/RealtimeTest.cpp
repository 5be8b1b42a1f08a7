/*
 * Tests the realtime server over real web sockets. Each Talker is one client that sends binary
 * MessagePack frames and queues what comes back; the fixture starts a LocalServer, logs in two
 * clients and subscribes both to one village. A test lets one of them publish and reads what the
 * other hears, while local.Visit looks at or changes the world behind them. Frames are read
 * strictly in the order in which they come, so an emoji sent after claims that must be dropped
 * shows that nothing was passed on before it. Callbacks run while the shared inbox delivers, which
 * is why each wait delivers in a loop.
 */
#include "data/lookups/Constants.h"
#include "data/records/NewRecords.h"
#include "data/tables/TableFolder.h"
#include "engine/core/Log.h"
#include "engine/net/WebSocket.h"
#include "engine/value/MessagePack.h"
#include "enums/Combat.h"
#include "net/messages/Messages.h"
#include "net/messages/login_proof.pb.h"
#include "net/messages/player_event.proto.txt.pb.h"
#include "records/Account.h"
#include "records/Player.h"
#include "server/Command.h"
#include "server/LocalServer.h"
#include "server/guilds/Guild.h"
#include "server/realtime/Allowance.h"
#include "server/rules/Bags.h"
#include "server/rules/Wealth.h"
#include "server/social/Friends.h"
#include "server/social/Shouts.h"

using namespace engine;

namespace {

// A player's end of the line, frame by frame.
struct Talker {
  // The callbacks hold `this`, so a Talker has to stay at its address once it is made; a growing
  // vector of them must therefore keep pointers.
  Talker(Inbox& inbox, const std::string& address) : _inbox(inbox) {
    _socket =
        RealWebSockets(inbox)("ws://" + address + "/socketcluster/",
                              {.opened =
                                   [this] {
                                     // Sent as soon as the line is open. Its answer is the first
                                     // frame in the queue, and Login takes it off.
                                     Send("#handshake", ValueMap{{"authToken", Value()}}, 1);
                                   },
                               .failed = {},
                               .closed = [this] { closed = true; },
                               .text = {},
                               .binary = [this](Bytes bytes) { frames.push_back(*ReadMessagePack(bytes)->Map()); }});
    // Only now, as the opened callback sends through `_socket`, which must be set by then.
    _socket->Open();
  }

  // Without a `cid` the field is left out of the frame altogether. Here only the handshake and
  // subscriptions carry one, as their answers are read.
  void Send(const char* event, Value data, Value cid = {}) {
    ValueMap frame{{"event", event}, {"data", std::move(data)}};
    if (!cid.IsNothing()) frame["cid"] = std::move(cid);
    _socket->SendBinary(WriteMessagePack(frame));
  }
  // The payload goes into a packet with its command, and the packet's protobuf bytes become one
  // binary value inside the MessagePack frame. NextPacket undoes this.
  static Bytes Packed(PacketEventEnum cmd, const google::protobuf::Message& payload) {
    const std::string bytes = ToBytes(MakePacket(cmd, payload));
    return {bytes.begin(), bytes.end()};
  }
  // Speaks to the server itself, without a channel; Publish is for what others shall hear.
  void Ask(PacketEventEnum cmd, const google::protobuf::Message& payload) { Send("pe", Packed(cmd, payload)); }

  // The inbox is shared, so a delivery may be for another Talker; the loop goes on until this one
  // has a frame. The 30 seconds count for each wait and not for the whole. If one passes in
  // silence, the exception ends the test instead of letting it hang.
  ValueMap Next() {
    while (frames.empty() && _inbox.Wait(std::chrono::seconds(30))) _inbox.Deliver();
    if (frames.empty()) throw std::runtime_error("no frame came");
    ValueMap frame = std::move(frames.front());
    frames.pop_front();
    return frame;
  }
  // What comes by way of a channel is wrapped once more: its data is a map with the packed bytes
  // in its own "data". A direct answer has the bytes at once. The answer to a subscription has no
  // such bytes, so Subscribe must have read it before.
  PlayerEvent::EventPacket NextPacket() {
    const ValueMap frame = Next();
    const Value* data = frame.Find("data");
    if (frame.Find("event")->ToText() == "#publish") data = data->Map()->Find("data");
    return *FromBytes<PlayerEvent::EventPacket>(AsText(*data->Bytes()));
  }
  // The strict way to listen: the very next packet must have this command. Another one fails the
  // test, but is still parsed as T, and value() throws if that can't be done.
  template <class T>
  T NextEvent(PacketEventEnum cmd) {
    const auto packet = NextPacket();
    EXPECT_EQ(packet.cmd(), static_cast<int>(cmd));
    return FromBytes<T>(packet.data()).value();
  }
  // Passes over the events before it.
  template <class T>
  T Await(PacketEventEnum cmd) {
    // Counts the skipped events and not the one that is found. The count is never set back, so it
    // adds up over all calls. If the event doesn't come, Next throws in the end.
    for (;; ++passed_over)
      if (const auto packet = NextPacket(); packet.cmd() == static_cast<int>(cmd))
        return FromBytes<T>(packet.data()).value();
  }
  // No answer is read for it; what became of it shows in what the listeners receive.
  void Publish(const std::string& channel, PacketEventEnum cmd, const google::protobuf::Message& payload) {
    Send("#publish", ValueMap{{"channel", channel}, {"data", Packed(cmd, payload)}});
  }
  // Must be the first thing that is read on a new line, since it throws away one frame as the
  // answer to the handshake.
  bool Login(const std::string& user, const std::string& session) {
    Next();  // the handshake's answer
    PlayerEvent::Login login;
    login.set_gameservice_playerid(user);
    PlayerEvent::LoginProof proof;
    proof.set_session(session);
    // Protobuf merges serialized messages by field number, and keeps fields that it doesn't know.
    // So the session travels inside the Login message without being set through one of its own
    // setters.
    login.MergeFromString(ToBytes(proof));
    login.set_server_id(1);
    Ask(PacketEventEnum::PlayerLogin, login);
    // Only a token as the next frame counts as a login; anything else that comes is a refusal.
    return Next().Find("event")->ToText() == "#setAuthToken";
  }
  // Takes the next frame for its answer, so events that are already waiting must be read first.
  // The answer has an "error" in either case, which is nothing when the client is let in.
  bool Subscribe(const std::string& channel) {
    Send("#subscribe", ValueMap{{"channel", channel}}, 2);
    return Next().Find("error")->IsNothing();
  }

  void HangUp() { _socket->Close(); }
  // The closing arrives through the inbox like everything else, so `closed` changes only while
  // something is delivered. Frames that came before it stay in the queue.
  void WaitUntilClosed() {
    while (!closed && _inbox.Wait(std::chrono::seconds(30))) _inbox.Deliver();
    EXPECT_TRUE(closed);
  }

  // Filled by the binary callback, also while another Talker waits on the same inbox, and emptied
  // from the front by Next.
  std::deque<ValueMap> frames;
  bool closed = false;
  int passed_over = 0;  // events

 private:
  Inbox& _inbox;
  std::unique_ptr<WebSocket> _socket;
};

// Anna and Bert stand in one village. Carl has a hero, but has not logged in to the game.
struct RealtimeServer : testing::Test {
  static constexpr char kVillage[] = "region.1.1.10000";

  explicit RealtimeServer(const server::LocalServer::Options& options = {}) : local(options) {
    for (const char* name : {"anna", "bert", "carl"}) AddHero(name);
    // Carl keeps his hero and his account, but no test finds a token for him here.
    sessions.erase("carl");
    EXPECT_TRUE(anna.Login("anna", sessions["anna"]) && anna.Subscribe(kVillage));
    EXPECT_TRUE(bert.Login("bert", sessions["bert"]) && bert.Subscribe(kVillage));
  }

  // Registers somebody with a hero, and logs him in to the game.
  void AddHero(const std::string& name) {
    // The hero's id is noted in the account's record as well as in `ids`, from which the tests
    // build channel names and expected senders. The token of this login is what a Talker later
    // shows as its session.
    local.Visit([&](server::World& world) {
      server::Account& account = world.Register(name);
      const auto hero = MakeNewHero(world.NextId(), name, EClass::Knight);
      ids[name] = account.record->player_id = hero->id;
      world.AddHero(account, hero);
      sessions[name] = world.Login(account).token;
    });
  }
  // A payload of a single number. Where it should name the sender, the server puts in the right
  // id, so tests often send just 0.
  static PlayerEvent::IntValues List(int32_t number) {
    PlayerEvent::IntValues list;
    list.add_values(number);
    return list;
  }

  // Members are made in the order in which they are declared: the comma expression reads the
  // tables before `local` starts a server that needs them.
  const bool has_tables = (TableFolder::ReadAll(), true);
  server::LocalServer local;
  std::map<std::string, int32_t> ids;
  std::map<std::string, std::string> sessions;
  Inbox inbox;
  // Declared last, so they are made once the server has an address, and are gone before the inbox
  // to which they refer.
  Talker anna{inbox, local.Address()}, bert{inbox, local.Address()};
};

TEST_F(RealtimeServer, NobodySpeaksForAnother) {
  // She signs with Bert's id, and he hears hers.
  anna.Publish(kVillage, PacketEventEnum::PlayerEmoji, List(ids["bert"]));
  EXPECT_EQ(bert.NextEvent<PlayerEvent::IntValues>(PacketEventEnum::PlayerEmoji).values(0), ids["anna"]);

  PlayerEvent::Chat line;
  line.set_channel(kVillage);
  line.set_player_name("bert");
  // Of 500 letters 128 are passed on, and the false name is replaced by that of the line's own
  // hero.
  line.set_message(std::string(500, 'x'));
  anna.Ask(PacketEventEnum::PlayerChat, line);
  const auto heard = bert.NextEvent<PlayerEvent::Chat>(PacketEventEnum::PlayerChat);
  EXPECT_EQ(heard.player_name(), "anna");
  EXPECT_EQ(heard.message(), std::string(128, 'x'));
}

// Of four messages only the last may be heard. NextEvent accepts no other before it, so a notice,
// a logout or a dead monster that got through would fail the test.
TEST_F(RealtimeServer, PassesOnOnlyWhatAPlayerMaySay) {
  ASSERT_TRUE(bert.Subscribe("world.1"));
  PlayerEvent::StringValues notice;
  notice.add_values("free gold");
  anna.Publish("world.1", PacketEventEnum::WorldGMNotice, notice);
  anna.Publish("world.1", PacketEventEnum::PlayerLogout, List(ids["bert"]));
  anna.Publish(kVillage, PacketEventEnum::MonsterDead, List(1));
  anna.Publish(kVillage, PacketEventEnum::PlayerLeaveVillage, List(0));
  bert.NextEvent<PlayerEvent::IntValues>(PacketEventEnum::PlayerLeaveVillage);
}

TEST_F(RealtimeServer, KeepsStrangersOut) {
  // In turn: another hero's own channel, a guild to which he doesn't belong, another world, and a
  // region where he doesn't stand.
  for (const std::string& channel : {"player_1_" + std::to_string(ids["anna"]), std::string("guild.1.7"),
                                     std::string("world.2"), std::string("region.1.1.5")})
    EXPECT_FALSE(bert.Subscribe(channel)) << channel;
  Talker carl(inbox, local.Address());
  EXPECT_FALSE(carl.Login("carl", ""));
  EXPECT_FALSE(carl.Subscribe(kVillage));
  // Carl's handshake was answered long ago, but Login throws away one frame all the same. This
  // empty one takes its place, so that the real answer is the one that is judged.
  carl.frames.push_back({});
  EXPECT_FALSE(carl.Login("anna", sessions["bert"])) << "it takes the token of her login";
}

// What Anna claims, and what Bert hears of it; the last thing that she says is always heard.
TEST_F(RealtimeServer, WhatIsClaimedIsWhatTheWorldKnows) {
  const std::string to_bert = "player_1_" + std::to_string(ids["bert"]);
  for (const std::string& channel : {to_bert, std::string("world.1"), std::string("worldraid.1")})
    ASSERT_TRUE(bert.Subscribe(channel));
  PlayerEvent::PlayerInfo info;
  info.mutable_status()->set_level(99);
  info.set_guild_name("Kings");
  info.set_channel("region.1.2.10000");
  anna.Publish(to_bert, PacketEventEnum::PlayerEnterVillage, info);  // from where she isn't
  anna.Publish(kVillage, PacketEventEnum::PlayerEnterVillage, info);
  // Level 99, a guild and another region were claimed; what arrives has the new hero's level 1, no
  // guild, and the channel on which it was published. Had the message to his own channel come
  // through too, a second one would stand before the emoji below.
  info = bert.NextEvent<PlayerEvent::PlayerInfo>(PacketEventEnum::PlayerEnterVillage);
  EXPECT_EQ(info.status().level(), 1);
  EXPECT_EQ(info.guild_name(), "");
  EXPECT_EQ(info.channel(), kVillage);

  // One set of words serves for both the request and the shout, and both are dropped, as is the
  // blow after them.
  PlayerEvent::StringValues words;
  for (const char* word : {"anna", "1", "Hear me!"}) words.add_values(word);
  anna.Publish(to_bert, PacketEventEnum::PlayerRequestFriend, words);  // whom she has never asked
  anna.Publish("world.1", PacketEventEnum::WorldMegaPhone, words);     // without a megaphone
  PlayerEvent::RaidRecord blow;
  blow.set_damage(50'000'000);
  anna.Publish("worldraid.1", PacketEventEnum::WorldRecordRaid, blow);  // without a fight
  anna.Publish(kVillage, PacketEventEnum::PlayerEmoji, List(0));
  bert.NextEvent<PlayerEvent::IntValues>(PacketEventEnum::PlayerEmoji);

  local.Visit([&](server::World& world) {
    server::Give(world, *world.FindHero(ids["anna"]), server::MakeItem(world.random, server::kMegaphone));
  });
  // One megaphone pays for one shout: of two, Bert hears the first, and then the emoji at once.
  // The item stays in the bag until it is used by a command.
  for (int i = 0; i < 2; ++i) anna.Publish("world.1", PacketEventEnum::WorldMegaPhone, words);
  anna.Publish(kVillage, PacketEventEnum::PlayerEmoji, List(0));
  bert.NextEvent<PlayerEvent::StringValues>(PacketEventEnum::WorldMegaPhone);
  bert.NextEvent<PlayerEvent::IntValues>(PacketEventEnum::PlayerEmoji);

  local.Visit([&](server::World& world) {  // it is used up, and has paid for that shout alone
    const auto hero = world.FindHero(ids["anna"]);
    const auto is_megaphone = [](const auto& row) { return row.second->item_id == server::kMegaphone; };
    // Dereferenced without a check, so the shout must not have taken the megaphone. The key of the
    // row is needed, because the command asks for the row as well as for the item.
    const int32_t row = std::ranges::find_if(hero->inventory, is_megaphone)->first;
    server::RunCommand(world, world.AccountOf(*hero), hero->id, "/item/use",
                       {{"id", row}, {"item_id", server::kMegaphone}, {"item_count", 1}});
    EXPECT_TRUE(std::ranges::none_of(hero->inventory, is_megaphone));
  });
  anna.Publish("world.1", PacketEventEnum::WorldMegaPhone, words);
  anna.Publish(kVillage, PacketEventEnum::PlayerEmoji, List(0));
  bert.NextEvent<PlayerEvent::IntValues>(PacketEventEnum::PlayerEmoji);
}

// Anna is only an applicant. She may tell the guild that she has joined its list, and of three
// such messages one is passed on; a command from her is not.
TEST_F(RealtimeServer, AGuildHearsItsNewsOnce) {
  int32_t guild_id = 0;
  local.Visit([&](server::World& world) {
    server::Guild& guild = server::FoundGuild(world, *world.FindHero(ids["bert"]), "Quiet");
    server::Enrol(world, guild, *world.FindHero(ids["anna"]), server::kApplicant);
    guild_id = guild.id;
  });
  const std::string channel = "guild.1." + std::to_string(guild_id);
  ASSERT_TRUE(bert.Subscribe(channel));
  PlayerEvent::IntValues joined = List(guild_id);
  joined.add_values(ids["anna"]);
  PlayerEvent::GuildCmd command;
  command.set_cmd("change_grade");
  command.set_guild_id(guild_id);
  command.set_player_id(ids["bert"]);
  command.set_grade(9);
  for (int i = 0; i < 3; ++i) anna.Publish(channel, PacketEventEnum::WorldGuildJoin, joined);
  anna.Publish(channel, PacketEventEnum::WorldGuildCommand, command);  // which is for members
  anna.Publish(kVillage, PacketEventEnum::PlayerEmoji, List(0));
  bert.NextEvent<PlayerEvent::IntValues>(PacketEventEnum::WorldGuildJoin);
  bert.NextEvent<PlayerEvent::IntValues>(PacketEventEnum::PlayerEmoji);
  for (const auto& [news, grade] :
       {std::pair{"change_grade", server::kMaster}, std::pair{"refresh_skill", 9}, std::pair{"refresh_skill", 9}}) {
    // Each round first changes the guild's page, and then one of three equal commands is heard.
    // The second "refresh_skill" is the same as the first, and is still passed on, as the guild
    // has changed in between.
    local.Visit([&](server::World& world) { world.Book<server::Guild>(guild_id).notice += "Supper! "; });
    command.set_cmd(news);
    command.set_grade(9);
    for (int i = 0; i < 3; ++i) bert.Publish(channel, PacketEventEnum::WorldGuildCommand, command);
    const auto heard = bert.NextEvent<PlayerEvent::GuildCmd>(PacketEventEnum::WorldGuildCommand);
    // For a change of grade the claimed 9 gives way to the grade that Bert really has, that of the
    // master. For the other news the number is passed on as it was sent.
    EXPECT_EQ(std::pair(heard.cmd(), heard.grade()), std::pair(std::string(news), int32_t{grade}));
    bert.Publish(kVillage, PacketEventEnum::PlayerEmoji, List(0));
    bert.NextEvent<PlayerEvent::IntValues>(PacketEventEnum::PlayerEmoji);
  }
}

TEST_F(RealtimeServer, OnlyMembersReadWhatAGuildHasSaid) {
  // Puts Anna in the guild or out of it, then gives all old lines that she is shown, joined in
  // their order. The first call also founds the guild, so that it is there before Bert speaks to
  // it.
  const auto in_guild = [&](bool is_member) {
    local.Visit([&](server::World& world) {
      const server::HeroRecord &master = *world.FindHero(ids["bert"]), &hero = *world.FindHero(ids["anna"]);
      if (!server::GuildOf(world, master)) server::FoundGuild(world, master, "Quiet");
      is_member ? server::Enrol(world, *server::GuildOf(world, master), hero, server::kNewcomer)
                : server::StrikeOff(world, hero);
    });
    PlayerEvent::Channel channel;
    channel.set_channel(kVillage);
    anna.Ask(PacketEventEnum::PlayerOldChat, channel);
    // Anna has heard the new lines herself by then, so the answer is not always the next packet.
    const auto old = anna.Await<PlayerEvent::OldChat>(PacketEventEnum::PlayerOldChat);
    std::string all;
    for (const PlayerEvent::Chat& line : old.chat()) all += line.message();
    return all;
  };
  EXPECT_EQ(in_guild(false), "");
  // Lines of group 1 are for everyone in the village, those of group 2 for the guild. An outsider
  // gets "Who " and "there?", a member "is " between them.
  for (const auto& [group, words] : {std::pair{1, "Who "}, std::pair{2, "is "}, std::pair{1, "there?"}}) {
    PlayerEvent::Chat line;
    line.set_channel(kVillage);
    line.set_group(group);
    line.set_message(words);
    bert.Ask(PacketEventEnum::PlayerChat, line);
    // Bert waits for his own line before he sends the next.
    bert.Await<PlayerEvent::Chat>(PacketEventEnum::PlayerChat);
  }
  EXPECT_EQ(in_guild(false), "Who there?");
  EXPECT_EQ(in_guild(true), "Who is there?");
  EXPECT_EQ(in_guild(false), "Who there?");
}

TEST_F(RealtimeServer, AGuildHearsThatAMemberIsDeleted) {
  int32_t guild_id = 0;
  local.Visit([&](server::World& world) {
    server::Guild& guild = server::FoundGuild(world, *world.FindHero(ids["carl"]), "Quiet");
    server::Enrol(world, guild, *world.FindHero(ids["bert"]), server::kNewcomer);
    guild_id = guild.id;
  });
  // Only after he is enrolled, since the channel of a guild is closed to those outside it.
  ASSERT_TRUE(bert.Subscribe("guild.1." + std::to_string(guild_id)));
  local.Visit([&](server::World& world) {
    const auto carl = world.FindHero(ids["carl"]);
    // Deleting is asked for with the account alone, with 0 as the hero who asks. Carl has no line
    // of his own, so the news has to come from the command and not from a client.
    server::RunCommand(world, world.AccountOf(*carl), 0, "/player/delete",
                       {{"player_id", carl->id}, {"unique_id", carl->unique_id}});
  });
  const auto left = bert.NextEvent<PlayerEvent::IntValues>(PacketEventEnum::WorldGuildLeave);
  EXPECT_EQ(std::vector(left.values().begin(), left.values().end()), std::vector({guild_id, ids["carl"], 0}));
}

TEST_F(RealtimeServer, ADeadLineDoesNotLogOutWhoIsBack) {
  ASSERT_TRUE(bert.Subscribe("world.1"));
  Talker back(inbox, local.Address());
  // The same token serves for a second line while the first is still open.
  EXPECT_TRUE(back.Login("anna", sessions["anna"]));
  bert.NextEvent<PlayerEvent::Login>(PacketEventEnum::PlayerLogin);
  anna.HangUp();
  // Her first line is gone, but the second keeps her in the game: Bert hears that she left the
  // village, which `back` never entered, and no logout. That comes only when `back` hangs up as
  // well.
  anna.WaitUntilClosed();
  EXPECT_EQ(bert.NextEvent<PlayerEvent::IntValues>(PacketEventEnum::PlayerLeaveVillage).values(0), ids["anna"])
      << "she has not come back to this village";
  back.HangUp();
  EXPECT_EQ(bert.NextEvent<PlayerEvent::IntValues>(PacketEventEnum::PlayerLogout).values(0), ids["anna"]);
  EXPECT_TRUE(bert.frames.empty());
}

TEST_F(RealtimeServer, WhoLeavesWasSeenUntilThen) {
  constexpr int32_t kEvening = 4 * 3600;
  ASSERT_TRUE(bert.Subscribe("world.1"));
  local.Visit([&](server::World& world) {
    // Notes her as seen now, then moves the clock on by four hours. If hanging up did not note her
    // again, she would have been seen at least 14400 seconds ago.
    server::NoteSeen(world, *world.PeekHero(ids["anna"]));
    world.SkipTime(kEvening);
  });
  anna.HangUp();
  // Hearing of the logout shows that the server has dealt with the closed line, so the clock is
  // not read too early.
  bert.NextEvent<PlayerEvent::IntValues>(PacketEventEnum::PlayerLogout);
  local.Visit([&](server::World& world) {
    EXPECT_LT(world.clock.Now() - server::LastSeen(world, *world.PeekHero(ids["anna"])), kEvening);
  });
}

// She takes steps without end. Bert hears of some of them, of his own answers at once, and then her line is cut.
TEST_F(RealtimeServer, WhoSendsWithoutEndLosesTheLine) {
  const LogCapture log;
  for (int i = 0; i < 2000; ++i) anna.Publish(kVillage, PacketEventEnum::PlayerMove, PlayerEvent::PlayerMove());
  anna.WaitUntilClosed();
  // Bert's question is answered although Anna has sent 2000 steps; fewer than 500 events may come
  // to him before that answer.
  bert.Ask(PacketEventEnum::ChannelJoin, PlayerEvent::MapChannel());
  bert.Await<PlayerEvent::MapChannel>(PacketEventEnum::ChannelJoin);
  EXPECT_LT(bert.passed_over, 500);
  EXPECT_TRUE(log.Contains("without end"));
}

// Each asks as often as he may. Anna answers them all, and may still say what she likes.
TEST_F(RealtimeServer, WhoIsAskedWithoutEndKeepsTheLine) {
  const std::string to_anna = "player_1_" + std::to_string(ids["anna"]);
  ASSERT_TRUE(anna.Subscribe(to_anna));
  std::vector<std::unique_ptr<Talker>> askers;
  // 16 askers with 80 questions each make 1280 answers from Anna, all on one line. Each asker is a
  // new hero, so that none of them goes beyond his own allowance.
  for (int i = 0; i < 16; ++i) {
    const std::string name = "asker" + std::to_string(i);
    AddHero(name);
    askers.push_back(std::make_unique<Talker>(inbox, local.Address()));
    ASSERT_TRUE(askers.back()->Login(name, sessions[name]));
    for (int question = 0; question < 80; ++question)
      askers.back()->Publish(to_anna, PacketEventEnum::RetrievePlayerInVillage, List(0));
    PlayerEvent::PlayerInfo info;
    info.set_channel(kVillage);
    for (int question = 0; question < 80; ++question) {
      // The question was sent with 0, and arrives with the asker's id, which tells Anna where to
      // answer.
      const int32_t asker = anna.Await<PlayerEvent::IntValues>(PacketEventEnum::RetrievePlayerInVillage).values(0);
      anna.Publish("player_1_" + std::to_string(asker), PacketEventEnum::PlayerEnterVillage, info);
    }
  }
  // After all those answers she can still be heard in the village.
  anna.Publish(kVillage, PacketEventEnum::PlayerEnterVillage, PlayerEvent::PlayerInfo());
  bert.Await<PlayerEvent::PlayerInfo>(PacketEventEnum::PlayerEnterVillage);
  EXPECT_FALSE(anna.closed);
}

TEST_F(RealtimeServer, NobodyStrikesWhereThereIsNothingToStrike) {
  PlayerEvent::HitResult blow;
  // 1 goes with a hero's id, here her own, and 10 with a monster's, as in the test of the field
  // below. Neither blow may reach Bert before the emoji.
  for (const int32_t target_type : {1, 10}) {
    blow.set_target_type(target_type);
    blow.set_target_id(target_type == 1 ? ids["anna"] : 1);
    anna.Publish(kVillage, PacketEventEnum::EntityDamaged, blow);
  }
  anna.Publish(kVillage, PacketEventEnum::PlayerEmoji, List(0));
  bert.NextEvent<PlayerEvent::IntValues>(PacketEventEnum::PlayerEmoji);
}

TEST_F(RealtimeServer, NobodyBoastsOfWhatHeHasNot) {
  ASSERT_TRUE(bert.Subscribe("world.1"));
  constexpr int32_t kSword = 11000, kLevel = 15;
  // Without this, silence could also mean that nobody may boast of such a level.
  ASSERT_TRUE(IsBoastLevel(kLevel));
  // Two claims and then the emoji that ends them. What Bert hears before it is what the server
  // believed.
  const auto boast = [&] {
    PlayerEvent::BoastItemReinforce claim;
    claim.set_item_id(kSword);
    claim.set_item_reinforce(kLevel);
    anna.Publish("world.1", PacketEventEnum::WorldBoastItemReinforce, claim);
    PlayerEvent::BoastItem find;
    find.set_item_id(kSword);  // which is no legend
    anna.Publish("world.1", PacketEventEnum::WorldBoastItem, find);
    anna.Publish(kVillage, PacketEventEnum::PlayerEmoji, List(0));
  };
  boast();
  bert.NextEvent<PlayerEvent::IntValues>(PacketEventEnum::PlayerEmoji);
  // The second comes when the first has been sold.
  for (const char* piece :
       {R"({"reinforce_level": 15, "maker": "Bert"})", R"({"reinforce_level": 15, "maker": "Carl"})"}) {
    local.Visit([&](server::World& world) {
      server::HeroRecord& hero = *world.FindHero(ids["anna"]);
      // Takes all swords, which are none in the first round, so that she has just the one piece
      // that is given next.
      server::TakeFromBags(hero, kSword, server::CountInBags(hero, kSword));
      server::Give(world, hero, server::MakeItem(world.random, kSword, 1, piece));
    });
    boast();
    bert.NextEvent<PlayerEvent::BoastItemReinforce>(PacketEventEnum::WorldBoastItemReinforce);
    bert.NextEvent<PlayerEvent::IntValues>(PacketEventEnum::PlayerEmoji);
    // The same piece a second time: only the emoji comes.
    boast();
    bert.NextEvent<PlayerEvent::IntValues>(PacketEventEnum::PlayerEmoji);
  }
}

TEST_F(RealtimeServer, FindsAMapChannelAndCanBeMadeToHangUp) {
  bert.Ask(PacketEventEnum::ChannelJoin, PlayerEvent::MapChannel());
  EXPECT_EQ(bert.NextEvent<PlayerEvent::MapChannel>(PacketEventEnum::ChannelJoin).id(), 1);
  // Makes the server drop its lines on this path; Anna has done nothing to lose hers.
  local.Misbehave("drop:/socketcluster/");
  while (!anna.closed && inbox.Wait(std::chrono::seconds(30))) inbox.Deliver();
  EXPECT_TRUE(anna.closed);
}

TEST(Allowance, FillsUpWithTheTimeAndEndsForWhoGoesOn) {
  using enum server::Allowance::Verdict;
  using enum PacketEventEnum;
  server::Allowance allowance;
  // Asks 400 times in the same second and counts how often the answer is Fine, so each call uses
  // up whatever the allowance has.
  const auto count_fine = [&](PacketEventEnum kind, int32_t now, int32_t weight = 1) {
    int32_t fine = 0;
    for (int32_t i = 0; i < 400; ++i) fine += allowance.Take(kind, 100, now, weight) == Fine;
    return fine;
  };
  EXPECT_EQ(count_fine(PlayerMove, 1000), 100);
  // 40 more after two seconds: steps come back at 20 a second.
  EXPECT_EQ(count_fine(PlayerMove, 1002), 40);
  EXPECT_EQ(count_fine(PlayerMove, 500), 0) << "a clock that is set back gives nothing";
  // Each kind has an allowance of its own, so this one is still full. At a weight of 8, ten
  // questions use 80 of it.
  EXPECT_EQ(count_fine(RetrievePlayerInVillage, 500, 8), 10);
  // By now 1450 requests have been refused: 300, 360, 400 and 390. Going on costs the line, where
  // a few too many are only dropped.
  EXPECT_EQ(allowance.Take(PlayerMove, 100, 500), HangUp);
  // The time counts on from the clock that was set back, so one second later there is room again.
  EXPECT_EQ(allowance.Take(PlayerMove, 100, 501), Fine);
  // Far too large for what an emoji is allowed, though none has been sent yet; it is dropped, and
  // the line stays.
  EXPECT_EQ(allowance.Take(PlayerEmoji, 1 << 20, 501), Drop);
}

// The same village and players, on a server whose options put a monster in the field.
struct RealtimeField : RealtimeServer {
  RealtimeField() : RealtimeServer({.field_monsters = {10001}}) {}
};

TEST_F(RealtimeField, MonstersWanderAndFall) {
  anna.Publish(std::string("AI.") + kVillage, PacketEventEnum::MonsterRequestGetAll, List(0));
  // Moves may reach Anna before the list does, so she passes over them.
  const int32_t id = anna.Await<PlayerEvent::Monsters>(PacketEventEnum::MonsterRequestGetAll).monsters(0).id();
  // The first that Bert sees moving must be the one from Anna's list.
  EXPECT_EQ(bert.Await<PlayerEvent::MonsterMove>(PacketEventEnum::MonsterMove).id(), id);
  PlayerEvent::HitResult blow;
  blow.set_target_type(10);
  blow.set_target_id(id);
  // Enough to fell it with one blow, after which Bert is told of its death by the same id.
  blow.set_damage(1000);
  anna.Publish(kVillage, PacketEventEnum::EntityDamaged, blow);
  EXPECT_EQ(bert.Await<PlayerEvent::IntValues>(PacketEventEnum::MonsterDead).values(0), id);
}

}  // namespace
