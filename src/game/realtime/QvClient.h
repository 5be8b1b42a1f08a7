#pragma once
#include "core/Singleton.h"
#include "engine/core/Geometry.h"
#include "game/realtime/Askers.h"
#include "game/realtime/PacketQueue.h"
#include "net/messages/PacketEventEnum.h"
#include "net/realtime/Socket.h"

class HeroStatus;
namespace google::protobuf {
class Message;
}
namespace PlayerEvent {
class HitResult;
class MapChannel;
class MapChannels;
class PlayerInfo;
}  // namespace PlayerEvent

// The realtime client: events from other players, the world and the guild, and those that the player sends. One for
// the whole process. What arrives waits in three queues (see PacketQueue.h), of which each gives one packet a frame, and
// as many as there is time for when more come than that; Events.h says who takes it from there.
//
// Senders wait for no answer, and do nothing while their channel or the hero is missing.
class QvClient final : public Singleton<QvClient>, private ScClient::IBasicListener {
 public:
  // None before the app has started.
  using Singleton<QvClient>::Instance;

  // ---- The connection ----

  // Names the server for the next Connect. False, and nothing changes, when it is the one that is named already.
  static bool SetServer(const std::string& address, const std::string& port);
  // Opens the connection, which then opens itself again whenever it breaks.
  void Connect();
  void Disconnect();
  bool IsConnected() const { return _socket && _socket->State() == engine::WebSocketState::Open; }
  // Whether the server has accepted the login.
  bool AuthStatus() const { return _authStatus; }
  // Whether there is a hero to speak for, and a line to speak on.
  bool IsValid() const;
  std::string GetClientId() const { return _socket ? _socket->Id() : std::string(); }
  float Latency() const { return _latency; }  // seconds

  void SendPlayerEvent(PacketEventEnum cmd, const google::protobuf::Message& payload);
  void PublishPlayerEvent(const std::string& channel_name, PacketEventEnum cmd,
                          const google::protobuf::Message& payload);
  void PublishPlayerEventToFriends(PacketEventEnum cmd, const google::protobuf::Message& payload);

  // ---- Login and channels ----

  // Logs in and enters the village. On a line that is not open yet, it does so as soon as it is.
  void PlayerEvent_Login();
  // Joins the hero's channels and tells who is there of its arrival.
  void PlayerEvent_EnterVillage();
  // Shows the hero to those in its channel and to its friends, and asks them to show themselves; from a stage only to
  // and of its friends.
  void GreetVillage();
  void JoinPrivateChannel();
  void WorldChannel_Join();
  void WorldRaidChannel_Join(bool join);
  void FieldChannel_Join(int32_t dungeon_id, int32_t stage_no);
  void FieldChannel_Leave();
  // Joins the region's channel of the map channel that the server has assigned, and takes leave of the one before.
  void RegionChannel_Join(const PlayerEvent::MapChannel& assigned);
  // Leaves the old guild's channel, and joins that of the hero's guild if it has one.
  void JoinGuildChannel();
  std::string GetPlayerPrivateChannel(int32_t player_id) const;
  // Tells whether that is the name of the region's channel that the hero is on.
  bool IsOwnRegionChannel(const std::string& name) const;

  // A village is split into numbered map channels. The list is none from the question until its answer.
  void PlayerEvent_GetAllMapChannels();
  void PlayerEvent_JoinDefaultMapChannels() { PlayerEvent_JoinMapCustomChannel(""); }
  void PlayerEvent_JoinMapCustomChannel(const std::string& custom);
  void PlayerEvent_JoinMapChannelByChannel(const PlayerEvent::MapChannel& channel);
  void PlayerEvent_JoinMapChannelsById(int32_t channel_id);
  void PlayerEvent_LeaveMapChannels();
  std::shared_ptr<const PlayerEvent::MapChannels> _map_channels;
  std::shared_ptr<const PlayerEvent::MapChannel> _current_region_channel;

  // ---- The hero, for those in the same village ----

  // Describes the hero whole. False without a hero or a region's channel.
  bool GetPlayerInfo(PlayerEvent::PlayerInfo& info) const;
  void PublishPlayerInfo(const std::string& channel_name);
  // Answer another player who asks who the hero is, or where: soon, but none of them too often. Who the hero is, it
  // tells only where others can meet it.
  void DescribeTo(int32_t asker) { _ask_who.Insert(asker); }
  void LocateFor(int32_t asker) { _ask_where.Insert(asker); }
  // Asks that player to describe itself.
  void RetrievePlayerForVillageManager(int32_t player_id);
  void PlayerEvent_Move(int32_t move_type);
  void PlayerEvent_LeaveVillage();
  void PlayerEvent_Emoji(int32_t emoticon_id);
  void PlayerEvent_ChangeSkin(int32_t skin_key);
  // Tells the room in which the hero stands now.
  void PlayerEvent_ChangeRoom();
  void PlayerEvent_ChangePet(int32_t pet_id);
  void PlayerEvent_ChangeGuildName(int32_t player_id, const std::string& guild_name);
  void PlayerEvent_ChangeStatus(const HeroStatus& status);
  void PlayerEvent_SetPerks();
  void PlayerEvent_ChangePerk(int32_t perk_key, int32_t points);
  void PlayerEvent_ChangeSkills();
  void PlayerEvent_ChangeCustomizing();
  // Tells what the hero wears, unless it is what was told last.
  void PlayerEvent_ChangeEquipment();
  void PlayerEvent_ChangeSkinAndHelmOption();

  // ---- Chat and notices to the whole world. True: it was sent. ----

  void PlayerEvent_GetOldChat(const std::string& channel_name);
  void PlayerEvent_GetOldChat_ForVillage();
  // The line shows when the server hands it back. `group` is a ChatMessageGroup.
  bool PlayerEvent_Chat(const std::string& message, const std::string& channel_name, int32_t group);
  bool PlayerEvent_Chat(int32_t group, const std::string& message);
  bool PlayerEvent_Chat_ForRegion(const std::string& message);
  // Only an operator's is sent.
  void GMNotice(const std::string& text);
  bool WorldEvent_MegaPhone(const std::string& name, const std::string& message);
  bool WorldEvent_GetItemNotice(int32_t item_key, const std::string& type, const std::string& data);
  bool WorldEvent_GetItemReinforceNotice(int32_t item_key, int32_t reinforce_level, const std::string& type,
                                         const std::string& data);

  // ---- Friends and guild: the game's server has decided, these only tell the others at once ----

  void RetrieveFriendPlayerLocation();
  void PlayerEvent_UpdateLocationForFriend();
  void PublishLocation(PacketEventEnum cmd, int32_t to_player_id);
  void PlayerEvent_EnteredDungeon(int32_t dungeon_id, int32_t stage_no);
  void PlayerEvent_RequestFriend(const std::string& own_name, int32_t friend_id, const std::string& friend_name);
  void PlayerEvent_AcceptFriend(int32_t friend_id);
  void PlayerEvent_RemoveFriend(int32_t friend_id);
  bool PlayerEvent_GuildJoinApply(int32_t guild_id, int32_t player_id);
  bool PlayerEvent_GuildLeaveOrKick(int32_t guild_id, int32_t player_id, bool kick);
  bool PlayerEvent_GuildCmd(const std::string& cmd, int32_t player_id, int32_t grade);

  // ---- Fields and the raid ----

  void PlayerEvent_RequestAllMonster();
  void PlayerEvent_Damaged(const PlayerEvent::HitResult& hit);
  void PlayerEvent_RecordRaid(int32_t damage);
  void PlayerEvent_FieldJoin();
  void PlayerEvent_FieldLeave();
  void PlayerEvent_FieldRecord(int32_t round);

  void OnLateFrame() override;
  void OnDestroyed() override;
  QvClient();
  ~QvClient() override;

 private:
  using Channel = std::shared_ptr<ScClient::Socket::Channel>;

  void OnConnected(ScClient::Socket& socket) override;
  void OnDisconnected(ScClient::Socket& socket) override;
  void OnConnectError(ScClient::Socket& socket, const std::string& error) override;
  void OnAuthentication(ScClient::Socket& socket, bool status) override;
  void OnSetAuthToken(const std::string& token, ScClient::Socket& socket) override;
  void OnResponse(const engine::Value& data);
  void OnPingPong() { CalculateLatency(); }
  void CalculateLatency();
  // Puts what another player or the server tells in line.
  void Enqueue(PacketQueue& queue, const engine::Value& data);
  void AnswerAskers();
  void PingPongDisable();
  void SendLogin();
  engine::Task<> COPlayerEvent_EnterVillage();
  // `answered` hears whether the hero may listen there.
  void Join(Channel& channel, const std::string& name, PacketQueue& queue, std::function<void(bool)> answered = {});
  // Publishes on a channel if the client has it. True: it has.
  bool PublishOn(const Channel& channel, PacketEventEnum cmd, const google::protobuf::Message& payload);

  std::unique_ptr<ScClient::Socket> _socket;
  // One that was left stays here, and can still be published on.
  Channel _channel_private, _channel_world, _channel_world_raid, _channel_field, _channel_region, _channel_guild;
  int32_t _selected_server_id = -1;
  bool _disconnected = false;  // since the last opening
  bool _missed_news = false;   // of the guild, which was not heard meanwhile
  bool _is_greeted = false;    // the server has answered this connection's handshake
  bool _wants_login = false;   // as soon as it has
  bool _authStatus = false;
  int32_t _logged_in_hero = 0;  // for whom the server's token speaks
  PacketQueue _response_queue_player, _response_queue_world, _response_queue_guild;
  Askers _ask_who, _ask_where;
  std::string _told_equipment;  // the last change of it, as sent; none since the hero was described whole
  double _ping_begin_time = 0;
  float _latency = 0;
};
