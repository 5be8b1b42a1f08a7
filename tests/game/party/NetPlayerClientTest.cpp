/*
 * Checks how NetPlayerClient decides who leads a party game and whether a game counts as played
 * over the net, and what it announces when members or the game state change. No connection is
 * made: the tests fill the client's fields and call its room callbacks themselves. The client is a
 * single shared instance, so each test sets up the members and states that it depends on.
 */
#include "core/Handler.h"
#include "core/Messages.h"
#include "data/GlobalData.h"
#include "engine/core/Engine.h"
#include "game/party/NetPlayerClient.h"
#include "game/party/RoomMember.h"
#include "records/Player.h"

namespace {

using enum ENetGameState;

struct Ear : ObserverSystem::Listener {
  std::vector<EType> heard;
  void OnEvent(const ObserverSystem::Msg::Base& msg) override { heard.push_back(msg._type); }
};

struct RoomClientTest : testing::Test {
  // Declared first, so that it is built before the other members and destroyed after them.
  engine::Engine engine;
  NetPlayerClient& client = NetPlayerClient::Instance();
  Ear ear;

  // Replaces all members by ids 1 to `members`, named "client1" and so on; 0 leaves the room
  // empty.
  void Seat(int32_t members) {
    client._members.clear();
    for (int32_t id = 1; id <= members; ++id) {
      auto& member = *client._members.emplace_back(std::make_shared<NetPlayerClient::Member>());
      member._id = id;
      member._clientID = "client" + std::to_string(id);
    }
  }
};

TEST_F(RoomClientTest, WhoPlaysAloneIsNoGameMaster) {
  GlobalData::Instance()._selected_player = std::make_shared<DBGame_tb_player>();
  GlobalData::Instance()._selected_player->id = 7;
  client.CreateNewPartyRoom("Supper");
  EXPECT_FALSE(client.pIsNetPlaying());
  EXPECT_FALSE(client.VerifyPartyGameMarster());

  // The game master is whoever's player id, here 7, is stored in this field. Being party master is
  // a separate matter.
  client._partyGameMasterId = 7;
  EXPECT_TRUE(client.VerifyPartyGameMarster());
  EXPECT_FALSE(client.VerifyPartyMarster());
}

TEST_F(RoomClientTest, NetPlayNeedsARunningGameWithOthers) {
  // A party needs both a running game and a second member. A 1vs1 arena needs only the running
  // game, and an NvsN arena not even that.
  const std::tuple<EChannelType, ENetGameState, int32_t, bool> rooms[] = {
      {EChannelType::Party, NETGAMESTATE_PLAYING, 1, false},
      {EChannelType::Party, NETGAMESTATE_NONE, 2, false},
      {EChannelType::Party, NETGAMESTATE_PLAYING, 2, true},
      {EChannelType::Arena_1vs1, NETGAMESTATE_NONE, 2, false},
      {EChannelType::Arena_1vs1, NETGAMESTATE_PLAYING, 0, true},
      {EChannelType::Arena_NvsN, NETGAMESTATE_NONE, 0, true},
  };
  for (const auto& [channel, state, members, is_net_play] : rooms) {
    client.Connect(channel);
    client.OnRoomJoined();
    client._game_state = state;
    Seat(members);
    EXPECT_EQ(client.pIsNetPlaying(), is_net_play) << client._channel << " with " << members;
    client.OnRoomLeaved();
    EXPECT_FALSE(client.pIsNetPlaying() || client.IsPartyMember());
  }
}

TEST_F(RoomClientTest, ThePartyHearsOfLeavingMembersAndOfItsEnd) {
  ObserverSystem::Handler::RegListner(&ear, EType::OnPartyUpdate);
  ObserverSystem::Handler::RegListner(&ear, EType::OnAllPlayerDied);
  Seat(3);
  client.RemoveMember(2);
  // An unknown id removes nobody, so two of the three remain.
  client.RemoveMember(99);
  EXPECT_EQ(client.pMembers().size(), 2u);
  EXPECT_FALSE(client.GetMember("client2"));
  EXPECT_EQ(client.GetMember("client3")->_id, 3);

  client._game_state = NETGAMESTATE_FINISH;
  client.OnGameStateChaned_Party(NETGAMESTATE_MATCH_WAIT);
  client.OnGameStateChaned_Party(NETGAMESTATE_PLAYING);
  EXPECT_EQ(ear.heard, (std::vector{EType::OnPartyUpdate, EType::OnPartyUpdate, EType::OnAllPlayerDied}));
}

TEST_F(RoomClientTest, TellsOfOneFailureAFrame) {
  client._queueMessage.push(NetRooms::NetPlayerClientQueueMessage::ShowErrorMessage);
  client._queueMessage.push(NetRooms::NetPlayerClientQueueMessage::ServerClosed);
  // One message is taken from the queue per frame, so two failures need two frames.
  engine.Advance(0.02);
  EXPECT_EQ(client._queueMessage.size(), 1u);
  engine.Advance(0.02);
  EXPECT_TRUE(client._queueMessage.empty());
}

}  // namespace
