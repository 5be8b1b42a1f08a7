/*
 * Holds the one client of the rooms, starts and stops its connecting routines, and tells the
 * player what happens in a room. The OnGameStateChaned methods compare the state before with
 * `_game_state`, which must already hold the new one. Trouble goes through `_queueMessage`, which
 * OnFrame empties one message at a time.
 */
#include "game/party/NetPlayerClient.h"

#include "app/scenes/SceneController.h"
#include "app/scenes/Scenes.h"
#include "core/EditorDebug.h"
#include "core/Messages.h"
#include "core/Singleton.h"
#include "data/PlayedHero.h"
#include "data/tables/TableManager.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/hud/UIPanel_Log.h"

using namespace engine;
using namespace ObserverSystem;

namespace {

// Holds the client, so that asking whether a game is running never makes one.
struct TheRoomClient : GenericSingleton<TheRoomClient> {
  Ref<NetPlayerClient> client;
};

// What the room server calls the kinds of room.
constexpr char _channel_arena_nvsn[] = "arena_nvsn", _channel_arena_1vs1[] = "arena_1vs1",
               _channel_party[] = "partyroom";

bool IsSelectedPlayer(int32_t player_id) {
  auto* player = HeroOrNull();
  return player && player->id == player_id;
}

}  // namespace

NetPlayerClient& NetPlayerClient::Instance() {
  // Null until a client has entered itself in OnCreated; from then on that one is given.
  NetPlayerClient* client = TheRoomClient::Instance().client.get();
  return client ? *client : LastingInstance<NetPlayerClient>("NetPlayerClient");
}

void NetPlayerClient::OnCreated() {
  Ref<NetPlayerClient>& client = TheRoomClient::Instance().client;
  // The first client keeps the place; a later one gets it only if the reference has become empty.
  if (!client) client = this;
}

bool NetPlayerClient::pIsNetPlaying() {
  const NetPlayerClient* client = TheRoomClient::Instance().client.get();
  if (!client || !client->_joined_room) return false;
  // True in every state but NONE, so waiting for a match counts too. A party also needs a second
  // member: alone in a running party room, the player counts as playing alone.
  const bool has_begun = client->_game_state != ENetGameState::NETGAMESTATE_NONE;
  switch (client->_channelType) {
    case EChannelType::Arena_NvsN: return true;
    case EChannelType::Arena_1vs1: return has_begun;
    case EChannelType::Party: return has_begun && client->_members.size() > 1;
    default: return false;
  }
}

bool NetPlayerClient::VerifyPartyGameMarster() const { return IsSelectedPlayer(_partyGameMasterId); }
bool NetPlayerClient::VerifyPartyMarster() const { return IsSelectedPlayer(_partyMasterId); }

// ---- Connecting ----

void NetPlayerClient::SetServer(std::string host, std::string port) {
  // Makes the client if there is none yet. The values are just stored; no connection is started.
  Instance()._host = std::move(host);
  Instance()._port = std::move(port);
}

void NetPlayerClient::Connect(EChannelType channelType, EArenaType arenaType) {
  _channelType = channelType;
  _arenaType = arenaType;
  switch (channelType) {
    case EChannelType::Arena_NvsN: _channel = _channel_arena_nvsn; break;
    case EChannelType::Party: _channel = _channel_party; break;
    case EChannelType::Arena_1vs1: _channel = _channel_arena_1vs1; break;
    default: LogError("rooms", "channelType error = None");
  }
  StopConnecting();
  StartRoutine(CoConnect(), "CoConnect");
}

void NetPlayerClient::ReConnect() {
  StopConnecting();
  // Keeps the channel and the kinds of room and arena from the last Connect.
  StartRoutine(CoReConnect(), "CoReConnect");
}

void NetPlayerClient::StopConnecting() {
  _connected = false;
  // Routines are stopped by name, so these must match the names given to StartRoutine. Connect and
  // ReConnect both come through here first, so that two attempts do not run side by side.
  StopRoutine("CoConnect");
  StopRoutine("CoReConnect");
}

// Where a transport would open its connection.
Task<> NetPlayerClient::CoConnect() { co_await NextFrame(); }

Task<> NetPlayerClient::CoReConnect() {
  while (_connected) co_await NextFrame();
  // Runs as a routine of its own under the usual name, so that StopConnecting can find it.
  StartRoutine(CoConnect(), "CoConnect");
}

void NetPlayerClient::OnRoomJoined() {
  _joined_room = true;
  if (_channelType == EChannelType::Party && _create_new_room) Tell(129 /* Your party is ready */);
  EditorDebug::Log("Joined room successfully.");
}

void NetPlayerClient::OnRoomLeaved() {
  _members.clear();
  EditorDebug::Log("OnRoomLeaved");
  // The game state and the kind of channel stay as they were; it is this flag that makes
  // `pIsNetPlaying` false.
  _joined_room = false;
}

// ---- What has gone wrong ----

void NetPlayerClient::OnFrame() {
  if (_queueMessage.empty()) return;
  const NetRooms::NetPlayerClientQueueMessage message = _queueMessage.front();
  // Taken out before it is shown, so that it is told once.
  _queueMessage.pop();
  switch (message) {
    using enum NetRooms::NetPlayerClientQueueMessage;
    case ShowErrorMessage: return Tell(113 /* Something went wrong */);
    case ShowMaintainMessage: return TellInBox(117 /* Closed for repairs */);
    case ServerClosed: return TellServerClosed();
  }
}

void NetPlayerClient::TellServerClosed() {
  // Outside the village the player has to leave the scene, and does so whatever the box answers,
  // as its argument is ignored. In the village a message is enough, and without a channel there is
  // none.
  if (!IsInVillage()) {
    UIManager::PopupMessageBox(TableManager::GetString(114 /* The room has closed */), EMessageBoxType::OK,
                               [](bool) { SceneController::LoadScene("WorldRegion"); });
  } else if (_channelType == EChannelType::Party) {
    TellInBox(115 /* The party room has closed */);
  } else if (_channelType != EChannelType::None) {
    TellInBox(116 /* The arena has closed */);
  }
}

// ---- The game of a room moves on ----

void NetPlayerClient::OnGameStateChaned_Party(ENetGameState prev_state) {
  using enum ENetGameState;
  const bool was_waiting = prev_state == NETGAMESTATE_MATCH_WAIT || prev_state == NETGAMESTATE_READY_WAIT;
  if (_game_state == NETGAMESTATE_NONE && was_waiting) {
    // Said only when the search itself ends. Falling back from READY_WAIT just takes the waiting
    // display away.
    if (prev_state == NETGAMESTATE_MATCH_WAIT) Tell(131 /* No party could be found */);
    if (UIManager* panels = UIManager::Instance()) panels->ShowWait(false);
  }
  if (_game_state == NETGAMESTATE_FINISH &&
      (prev_state == NETGAMESTATE_READY_WAIT || prev_state == NETGAMESTATE_PLAYING))
    Handler::Broadcast(Msg::OnAllPlayerDied());
}

void NetPlayerClient::OnGameStateChaned_Arena1vs1(ENetGameState prev_state) {
  using enum ENetGameState;
  const bool was_matching = prev_state == NETGAMESTATE_MATCH_WAIT;
  if (was_matching && _game_state == NETGAMESTATE_READY_WAIT) SceneController::LoadScene("FriendlyPVP");
  // From here on the room has closed. The confirm panel goes in any case, but the message is for
  // those who were still being matched, and only a player who had accepted is connected again.
  if (_game_state != NETGAMESTATE_CLOSED) return;

  if (UIManager* panels = UIManager::Instance()) panels->HidePanel(EUIPanelType::Panel_MatchingConfrim);
  if (!was_matching) return;
  Tell(135 /* The match fell through */);
  if (_matching_confirm) ReConnect();
}

void NetPlayerClient::OnGameStateChaned_ArenaNvsN(ENetGameState prev_state) {
  using enum ENetGameState;
  struct Announcement {
    ENetGameState from, to;
    int32_t first_line, last_line;  // keys of texts
  };
  constexpr Announcement kAnnouncements[] = {
      {NETGAMESTATE_NONE, NETGAMESTATE_NONE, 2419, 2420},                 // over for today
      {NETGAMESTATE_NONE, NETGAMESTATE_READY_WAIT, 2416, 2418},           // opens soon
      {NETGAMESTATE_READY_WAIT, NETGAMESTATE_READY_TO_PLAY, 2421, 2423},  // the gates are open
      {NETGAMESTATE_READY_TO_PLAY, NETGAMESTATE_PLAYING, 2424, 2424},     // has begun
      {NETGAMESTATE_PLAYING, NETGAMESTATE_FINISH, 2425, 2425},            // the judges are counting
      {NETGAMESTATE_PLAYING, NETGAMESTATE_NONE, 2426, 2426},              // is over
      {NETGAMESTATE_FINISH, NETGAMESTATE_NONE, 2426, 2426},
  };
  for (const auto& [from, to, first_line, last_line] : kAnnouncements) {
    // No two rows share the same pair of states, so at most one is announced, and an unlisted
    // change writes nothing. NONE to NONE is a row too: a call without a change writes 2419 and
    // 2420.
    if (from != prev_state || to != _game_state) continue;
    // Both ends are included: 2421 to 2423 writes three lines, 2424 to 2424 one.
    for (int32_t line = first_line; line <= last_line; ++line)
      UIPanel_Log::WriteLogStatic(TableManager::GetString(line));
    if (to == NETGAMESTATE_PLAYING) Handler::Broadcast(Msg::OnHUDNotice(Msg::OnHUDNotice::BeginPvpNvsn));
  }
}
