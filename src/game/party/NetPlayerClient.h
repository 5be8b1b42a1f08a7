#pragma once
#include <queue>

#include "engine/core/Component.h"
#include "engine/value/Value.h"
#include "game/party/RoomSender.h"

class ItemInfo;

// Where the game of a room stands.
enum class ENetGameState : int32_t {
  NETGAMESTATE_NONE,
  NETGAMESTATE_MATCH_WAIT,
  NETGAMESTATE_READY_WAIT,
  NETGAMESTATE_READY_TO_PLAY,
  NETGAMESTATE_PLAYING,
  NETGAMESTATE_FINISH,
  NETGAMESTATE_CLOSED,
};

namespace NetRooms {

enum class EChannelType : int32_t { None, Arena_1vs1, Party, Arena_NvsN };
enum class EArenaType : int32_t { None, Normal, Character };
// What has gone wrong with a room, for the player to be told.
enum class NetPlayerClientQueueMessage : int32_t { ServerClosed, ShowMaintainMessage, ShowErrorMessage };

// The client of the rooms in which several play together: party dungeons and arenas. It keeps who is in the room and
// where its game stands, and the game reports to the room through it (RoomSender.h).
//
// The transport that would connect, join, receive and send is not part of the client. Without one no room is ever
// joined, and everybody who asks `pIsNetPlaying` plays alone. The public fields are what a transport keeps up to date.
class NetPlayerClient final : public engine::Component, public RoomSender {
 public:
  struct Member;  // see RoomMember.h
  using Members = std::vector<std::shared_ptr<Member>>;
  static constexpr int32_t MemberMax = 3;  // of a party

  // Made when first wanted; it outlives scenes.
  static NetPlayerClient& Instance();

  // ---- What the game asks ----

  // Whether a game with others is running.
  static bool pIsNetPlaying();
  // Whether this client runs the party's monsters and spawns. False for who plays alone: ask `pIsNetPlaying` first.
  bool VerifyPartyGameMarster() const;
  // Whether the player leads the party.
  bool VerifyPartyMarster() const;
  bool IsPartyMember() const { return !_members.empty(); }
  bool IsValid() const { return true; }

  bool pConnected() const { return _connected; }
  bool pJoinedRoom() const { return _joined_room; }
  EChannelType pChannelType() const { return _channelType; }
  ENetGameState pGameState() const { return _game_state; }
  int32_t pCountDown() const { return _countDown; }
  int32_t pRemainTime() const { return _remainTime; }
  int32_t pPartyMasterId() const { return _partyMasterId; }
  int32_t pPartyGameMasterId() const { return _partyGameMasterId; }
  const Members& pMembers() const { return _members; }
  // Finds a member by the id of its connection; none if there is none.
  Member* GetMember(std::string_view client_id) const;

  // ---- Connecting ----

  static void SetServer(std::string host, std::string port);
  void Connect(EChannelType channelType, EArenaType arenaType = EArenaType::None);
  void ReConnect();

  // ---- What only a transport can do: these have no effect, and give nothing. ----

  void JoinArena1vs1Room(const std::string& /*room_id*/ = {}) {}
  void JoinArenaNvsNRoom(const std::string& /*room_id*/ = {}) {}
  void CreateNewPartyRoom(const std::string& /*title*/ = {}, const std::string& /*password*/ = {},
                          bool /*receive_joinrequest*/ = true, int32_t /*max_player*/ = MemberMax) {}
  void JoinPartyRoom(const std::string& /*room_id*/ = {}, const std::string& /*password*/ = {}) {}
  void JoinRoom() {}
  void Close(bool /*async*/ = true) {}
  std::string GetRoomId() const { return {}; }
  Member* GetMyMemberInfo() const { return nullptr; }
  // The local hero, as a room wants it described.
  std::optional<engine::ValueMap> GetMe() const { return {}; }
  std::optional<engine::ValueMap> GetMe_Normal() const { return {}; }
  std::optional<engine::ValueMap> GetMe_Arena_Character() const { return {}; }
  // `dic` and `dicPlayer` are the room's maps of a player and of its hero.
  void AddPlayer(const std::string& /*client_id*/, const engine::ValueMap& /*dic*/,
                 const engine::ValueMap& /*dicPlayer*/) {}
  void AddPlayer_Normal(const std::string& /*client_id*/, const engine::ValueMap& /*dic*/,
                        const engine::ValueMap& /*dicPlayer*/) {}
  void AddPlayer_Arena_Character(const std::string& /*client_id*/, const engine::ValueMap& /*dic*/,
                                 const engine::ValueMap& /*dicPlayer*/) {}
  void AddPartyChat(const engine::ValueMap& /*data*/) {}
  void AddPartyLog(const engine::ValueMap& /*data*/) {}
  void AddPartyMember(const engine::ValueMap& /*data*/) {}
  void OnOpenHandler() {}
  void OnServerClose() {}

  // ---- What a transport calls ----

  void OnRoomJoined();
  void OnRoomLeaved();
  // Each is for one kind of room, and is called when `_game_state` has taken its new value.
  void OnGameStateChaned_Party(ENetGameState prev_state);
  void OnGameStateChaned_Arena1vs1(ENetGameState prev_state);
  void OnGameStateChaned_ArenaNvsN(ENetGameState prev_state);
  // Replays a message of the room.
  void ParseMessage(const engine::ValueMap& data);
  // Takes a member who has left the party out of the game, with its avatar and its shots.
  void RemoveMember(int32_t member_id);
  // Takes the avatar of somebody who has left the many-against-many arena out of the game.
  void RemovePlayer(const std::string& client_id);
  // Describes a piece of equipment to a room; none for other items.
  static std::optional<engine::ValueMap> GetJson_ByEquipItem(const ItemInfo* itemInfo);

  void OnCreated() override;
  void OnFrame() override;

  // The room to join or to create. The party screens show and set these.
  std::string _channel = "arena_1vs1";
  bool _create_new_room = false;
  std::string _custom_room_id, _custom_room_title, _custom_room_password;
  bool _custom_room_receive_joinrequest = true;
  int32_t _custom_room_max_player = MemberMax;
  std::string _host, _port;

  bool _connected = false;
  bool _joined_room = false;
  bool _matching_confirm = false;  // the player has accepted an arena match
  EChannelType _channelType = EChannelType::None;
  EArenaType _arenaType = EArenaType::None;
  ENetGameState _game_state = ENetGameState::NETGAMESTATE_NONE;
  int32_t _countDown = 10;                                // seconds until a match begins
  int32_t _remainTime = 10;                               // seconds until it ends
  int32_t _partyMasterId = 0;                             // the player who leads
  int32_t _partyGameMasterId = 0;                         // the player whose client runs the shared game
  Members _members;                                       // in the room's order
  std::queue<NetPlayerClientQueueMessage> _queueMessage;  // one is shown each frame

 private:
  engine::Task<> CoConnect();
  engine::Task<> CoReConnect();
  void StopConnecting();
  void TellServerClosed();
  void ShrinkMonstersToParty();
};

}  // namespace NetRooms

using NetRooms::EArenaType;
using NetRooms::EChannelType;
using NetRooms::NetPlayerClient;
