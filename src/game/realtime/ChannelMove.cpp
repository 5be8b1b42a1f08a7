#include "game/realtime/ChannelMove.h"

#include "data/tables/TableManager.h"
#include "game/realtime/Payloads.h"
#include "game/realtime/QvClient.h"
#include "game/village/RegionManager.h"
#include "ui/framework/UIManager.h"

using namespace engine;

static Task<bool> CoJoinChannel(Ref<QvClient> client, int32_t channel_id) {
  constexpr double kPatience = 10;
  if (!client) co_return false;
  if (RegionManager* village = RegionManager::Instance()) village->ClearVillagePlayers();
  const auto left = client->_current_region_channel;
  client->PlayerEvent_LeaveVillage();
  client->PlayerEvent_LeaveMapChannels();
  client->PlayerEvent_JoinMapChannelsById(channel_id);

  const Clock& clock = client->engine().clock;
  const double deadline = clock.real_time + kPatience;
  const auto has_joined = [&] {
    const auto& now = client->_current_region_channel;
    return now && now != left && now->id() == channel_id;
  };
  co_await Until([&] { return has_joined() || clock.real_time > deadline; });
  co_return has_joined();
}

// It belongs to the scene's panels as a whole, and so outlasts the one that asked for it.
static Task<> CoMoveToChannel(Ref<UIManager> ui, int32_t channel_id) {
  ui->FadeOut(1);
  ui->ShowWait(true);
  const bool has_joined = co_await CoJoinChannel(QvClient::Instance(), channel_id);
  if (has_joined) co_await RealSeconds(1);
  if (!ui) co_return;
  ui->ShowWaitGlobal(false);
  ui->ShowWait(false);
  ui->FadeIn(1);
  if (ui->IsShowingPanel(EUIPanelType::Panel_ChangeLocation)) ui->HidePanel(EUIPanelType::Panel_ChangeLocation);
  if (!has_joined) UIManager::ShowSimpleErrorMsg(TableManager::GetString(113 /* Something went wrong */));

  QvClient* client = QvClient::Instance();
  if (client) has_joined ? client->GreetVillage() : client->PlayerEvent_EnterVillage();
}

void MoveToChannel(int32_t channel_id) {
  if (UIManager* ui = UIManager::Instance()) Detach(CoMoveToChannel(ui, channel_id));
}
