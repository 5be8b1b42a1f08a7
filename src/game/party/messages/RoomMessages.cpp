// Sorts what a room sends: a list of packets, or the command of an arena.
#include "app/scenes/SceneController.h"
#include "app/sound/GameSoundManager.h"
#include "core/EditorDebug.h"
#include "core/Messages.h"
#include "core/ScriptExtensions.h"
#include "data/tables/TableManager.h"
#include "game/hero/Player.h"
#include "game/party/NetPlayerClient.h"
#include "game/party/avatars/NetPlayerManager.h"
#include "game/party/messages/PacketHandlers.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/panels/UIPanel_Loading.h"

using namespace engine;

namespace NetRooms {
namespace {

// Limits a failed reading to the work inside `parse`. The guards nest: one around the whole
// message, and one around each entry of a list, so that a bad entry does not cost the entries
// after it. Other exceptions pass through.
void SkipIfMalformed(const auto& parse) {
  try {
    parse();
  } catch (const RoomEntry::Malformed& fault) {
    LogWarning("rooms", std::string("skipped in a room's message: ") + fault.what());
  }
}

// ---- Packet lists ----

void ParseEntry(const Value& value) {
  if (!value.Map()) throw RoomEntry::Malformed("an entry is no map");
  const RoomEntry entry(*value.Map());
  const bool is_state = entry.Whole().Contains("ak");
  // An entry with neither key is passed over without a warning; with both, "ak" wins.
  if (!is_state && !entry.Whole().Contains("rk")) return;
  const auto type = entry.As<PacketType>(is_state ? "ak" : "rk");
  // The key must suit the type: "ak" goes with types below `SpawnInfo`, "rk" with that type and
  // those above it. A mismatch is dropped silently.
  if (is_state != (type < PacketType::SpawnInfo)) return;
  if (const PacketHandler handle = HandlerOf(type)) handle(entry);
}

void ParsePacket(const RoomEntry& data) {
  constexpr size_t kMostEntries = 1000;  // far more than a party does in the tenth of a second that a list covers
  const ValueList& entries = data.List("list");
  for (size_t i = 0; i < entries.size(); ++i) {
    // Thrown outside the guard of the single entry, so it ends the loop. Of 1001 entries, the
    // first 1000 have been handled by then.
    if (i == kMostEntries) throw RoomEntry::Malformed("the rest of a list that is too long");
    SkipIfMalformed([&] { ParseEntry(entries[i]); });
  }
}

// ---- Commands ----

int32_t IntOrZero(const RoomEntry& data, std::string_view key) {
  // A missing key yields 0 here, where `data.Int` would throw and drop the command.
  const Value* value = data.Whole().Find(key);
  return value ? ScriptExtensions::AsInt(value->ToText()) : 0;
}

void TellArenaError(int32_t code) {
  constexpr int32_t kOpponentLeft = 100;
  if (code != kOpponentLeft) return;
  // The scene changes once the box is answered, whatever the answer.
  UIManager::PopupMessageBox(TableManager::GetString(119 /* Your opponent has left. */), EMessageBoxType::OK,
                             [](bool) { SceneController::LoadScene("WorldRegion"); });
}

// Looks at the local player first, then among the avatars, and returns null if neither has the id.
// An empty id never matches the local player.
const Hero* FindDuelist(const std::string& client_id) {
  const Player* me = Player::Instance();
  if (me && !client_id.empty() && me->pClientID() == client_id) return me;
  return NetPlayerManager::Instance() ? NetPlayerManager::Instance()->GetNetPlayer(client_id) : nullptr;
}

void FinishDuel(const ValueList& winners) {
  int32_t winning_team = 0;
  for (const Value& winner : winners) {
    if (!winner.Text()) throw RoomEntry::Malformed("a winner is no text");
    // The last winner that is found decides the team; winners unknown to this client are passed
    // over, and with none found it stays 0.
    if (const Hero* hero = FindDuelist(*winner.Text())) winning_team = hero->pTeam();
  }
  // An empty list means that nobody won: no sound is played, but the end is still broadcast, with
  // true as its first argument.
  if (!winners.empty()) {
    const bool has_won = Player::Instance() && Player::Instance()->pTeam() == winning_team;
    GameSoundManager::Instance().PlaySFXWithTableNoTask(has_won ? sound::PVP_Win : sound::PVP_Lose);
  }
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnNetClientFinish(winners.empty(), winning_team));
}

void ParseMessage_For_Arena1vs1(std::string_view cmd, const RoomEntry& data) {
  if (cmd == "error") {
    TellArenaError(IntOrZero(data, "code"));
  } else if (cmd == "waiting_player") {
    UIPanel_Loading::waiting_player() = IntOrZero(data, "waiting_player");
  } else if (cmd == "player_added") {
    const RoomEntry options = data.Map("options");
    // All readings are done before `AddPlayer` runs, so a missing one throws with nobody added.
    NetPlayerClient::Instance().AddPlayer(data.Text("client_id"), options.Whole(), options.Map("player").Whole());
  } else if (cmd == "finish") {
    FinishDuel(data.List("winners"));
  }
}

void ParseMessage_For_ArenaNvsN(const std::string& cmd) { LogInfo("rooms", "ParseMessage_For_ArenaNvsN " + cmd); }

}  // namespace

void NetPlayerClient::ParseMessage(const ValueMap& data) {
  if (data.empty()) return;
  SkipIfMalformed([&] {
    // A message with a "list" is handled as packets on any channel, and its "cmd" is then ignored.
    if (data.Contains("list")) return ParsePacket(RoomEntry(data));
    const Value* cmd = data.Find("cmd");
    if (!cmd) return EditorDebug::Log("No Command");
    // Commands depend on the channel type; on channels other than these two they have no effect.
    if (_channelType == EChannelType::Arena_1vs1) ParseMessage_For_Arena1vs1(cmd->ToText(), RoomEntry(data));
    if (_channelType == EChannelType::Arena_NvsN) ParseMessage_For_ArenaNvsN(cmd->ToText());
  });
}

}  // namespace NetRooms
