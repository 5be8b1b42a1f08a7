/*
 * Moves the hero between village channels as one coroutine: darken the screen, leave the old
 * channel, ask for the new one and wait until the client's current channel shows it. If that
 * fails, the same join is tried for the channel left behind. Both public functions differ only in
 * how they ask the server, which Destination carries as a function.
 */
#include "game/realtime/ChannelMove.h"

#include "data/tables/TableManager.h"
#include "game/realtime/Payloads.h"
#include "game/realtime/QvClient.h"
#include "game/village/RegionManager.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"

using namespace engine;

namespace {

// Where to go, and how the server is asked for it.
struct Destination {
  int32_t channel_id;
  std::function<void(QvClient&)> ask;
};

Destination DestinationOf(const PlayerEvent::MapChannel& channel) {
  // The channel is captured as a copy, because it is asked for later, when the caller's reference
  // may be gone.
  return {channel.id(), [channel](QvClient& client) { client.PlayerEvent_JoinMapChannelByChannel(channel); }};
}

// False when the server has not agreed in time.
Task<bool> CoJoinChannel(Ref<QvClient> client, Destination destination) {
  constexpr double kPatience = 10;
  if (!client) co_return false;
  // Kept as a pointer, so that the old channel object does not pass for a successful join, even
  // when it has the id that is asked for.
  const auto left = client->_current_region_channel;
  destination.ask(*client);

  const Clock& clock = client->engine().clock;
  const double deadline = clock.real_time + kPatience;
  const auto has_joined = [&] {
    // The client is tested each time, as it may disappear during the wait; that counts as not
    // joined.
    const auto now = client ? client->_current_region_channel : nullptr;
    return now && now != left && now->id() == destination.channel_id;
  };
  co_await Until([&] { return has_joined() || clock.real_time > deadline; });
  // The wait also ends at the deadline, so the condition is asked once more to tell the two apart.
  co_return has_joined();
}

void LeaveChannel() {
  QvClient* client = QvClient::Instance();
  if (!client) return;
  if (RegionManager* village = RegionManager::Instance()) village->ClearVillagePlayers();
  client->PlayerEvent_LeaveVillage();
  client->PlayerEvent_LeaveMapChannels();
}

void GiveScreenBack(UIManager& ui) {
  ui.ShowWaitGlobal(false);
  ui.ShowWait(false);
  ui.FadeIn(1);
  if (ui.IsShowingPanel(EUIPanelType::Panel_ChangeLocation)) ui.HidePanel(EUIPanelType::Panel_ChangeLocation);
}

Task<> COChangeChannel(Ref<UIManager> ui, Destination destination) {
  // Read before LeaveChannel, as the place to go back to; null if the hero was in no channel.
  const auto home = QvClient::Instance() ? QvClient::Instance()->_current_region_channel : nullptr;
  ui->FadeOut(1);
  ui->ShowWait(true);
  LeaveChannel();
  bool has_channel = co_await CoJoinChannel(QvClient::Instance(), destination);
  if (has_channel) co_await RealSeconds(1);
  GiveScreenBack(*ui);
  if (!has_channel) {
    Tell(113 /* Something went wrong */);
    if (home) {
      const Destination way_back = DestinationOf(*home);
      has_channel = co_await CoJoinChannel(QvClient::Instance(), way_back);
    }
  }
  QvClient* client = QvClient::Instance();
  if (!client) co_return;
  // True for the new channel and for the way back alike.
  if (has_channel) co_return client->GreetVillage();
  client->_current_region_channel = nullptr;  // who is let into neither takes any that has room
  client->PlayerEvent_EnterVillage();
}

// The move belongs to the scene's panels as a whole, and so outlasts the one that asked for it.
void StartMove(Destination destination) {
  UIManager* ui = UIManager::Instance();
  if (!ui) return;
  // Both ways to ask share this tag, so a second request is dropped while the first is running.
  ui->engine().scheduler.Run(Segment::Frame, ui, COChangeChannel(ui, std::move(destination)),
                             {.tag = "MoveToChannel", .unless_running = true, .real_time = true});
}

}  // namespace

void MoveToChannel(const PlayerEvent::MapChannel& channel) { StartMove(DestinationOf(channel)); }

void MoveToChannel(int32_t channel_id) {
  StartMove({channel_id, [channel_id](QvClient& client) { client.PlayerEvent_JoinMapChannelsById(channel_id); }});
}
