/*
 * Picks a group of servers and makes it the session's. Show looks for a stored group, and opens
 * the panel only if none is saved and there are at least two to choose from; otherwise it applies
 * the group right away. The arrows only change the group on display; SetServer is what copies it,
 * with its servers, into the shared channel data and saves it.
 */
#include "ui/framework/panels/UIPanel_SelectServer.h"

#include "data/GlobalData.h"
#include "engine/storage/Preferences.h"
#include "records/Channel.h"
#include "records/Database.h"
#include "ui/framework/UISound.h"

REGISTER_COMPONENT(UIPanel_SelectServer);
OPERATIONS(UIPanel_SelectServer, OnClick_SelectServer, OnClick_NextServer, OnClick_PrevServer);

// The second stays after a sign-out, so that nobody is offered a village first that has none of his heroes.
static constexpr char kGroupKey[] = "SERVER_GROUP_ID", kLastPlayedKey[] = "LAST_PLAYED_SERVER_GROUP_ID";

static DBCMS& Channel() { return *GlobalData::Instance()._database->cmsDB; }

void UIPanel_SelectServer::Show() {
  const auto& groups = Channel().server_groups;
  const auto& preferences = engine().Get<engine::Preferences>();
  const int32_t saved = preferences.GetInt(kGroupKey, -1);
  // -1 stands for "nothing saved". The group played last only decides which one is offered first;
  // it does not skip the choice.
  const int32_t offered = saved == -1 ? preferences.GetInt(kLastPlayedKey, -1) : saved;
  const auto found =
      std::find_if(groups.begin(), groups.end(), [&](const auto& g) { return g->server_group == offered; });
  // A stored group that no longer exists falls back to the first one, and an empty list to null.
  _selected_server_group = found != groups.end() ? *found : groups.empty() ? nullptr : groups.front();
  if (saved == -1 && groups.size() > 1) {
    UIPanel_Base::Show();
    UpdateServerName();
    return;
  }
  SetServer();
  object().SetActive(false);
  // The base Hide is not run on this path, so the event is raised by hand. It is called through a
  // copy, so a handler may replace eventHide_End while it runs.
  if (const auto done = eventHide_End) done();
}

template <class Server>
static std::shared_ptr<Server> FirstOf(const std::vector<std::shared_ptr<Server>>& servers, int32_t group) {
  const auto first =
      std::find_if(servers.begin(), servers.end(), [&](const auto& s) { return s->server_group == group; });
  // A group without a server of this kind gets null, which replaces the server selected before.
  return first == servers.end() ? nullptr : *first;
}

void UIPanel_SelectServer::SetServer() {
  // Null when there are no groups; the earlier selection then stays and nothing is saved.
  if (!_selected_server_group) return;
  DBCMS& channel = Channel();
  const int32_t group = _selected_server_group->server_group;
  channel._selected_server_group = _selected_server_group;
  channel._selected_api_server = FirstOf(channel.servers->api_servers, group);
  channel._selected_game_server = FirstOf(channel.servers->game_servers, group);
  channel._selected_lobby_server = FirstOf(channel.servers->lobby_servers, group);
  channel._selected_pvp_server = FirstOf(channel.servers->pvp_servers, group);
  engine().Get<engine::Preferences>().SetInt(kGroupKey, group);
  engine().Get<engine::Preferences>().Save();
}

// Needs a group on display, which Show ensures before it calls this.
void UIPanel_SelectServer::UpdateServerName() { _text_server_name->SetText(_selected_server_group->group_name); }

void UIPanel_SelectServer::OnClick_SelectServer() {
  PlayButtonSound();
  SetServer();
  Hide();
}

void UIPanel_SelectServer::Turn(int step) {
  static constexpr float kWay = 1024, kSeconds = 0.15f;
  PlayButtonSound();
  // The group changes only once the name has slid out, so a press during a slide makes its sound
  // but does not turn.
  if (IsTweening(*_button_server)) return;
  const float out = step > 0 ? -kWay : kWay;
  LocalMoveXTo(*_button_server, out, kSeconds).With(Ease::InOutQuart).OnEnd(Bind(this, [this, step, out] {
    const auto& groups = Channel().server_groups;
    const auto at = std::find(groups.begin(), groups.end(), _selected_server_group);
    // Adding the size first lets a step back wrap round: with 3 groups, from place 0 by -1, the
    // unsigned sum is 0 + 3 - 1 = 2, the last group. From place 2 by 1 it is 6, and 6 % 3 = 0.
    const size_t place = static_cast<size_t>(at - groups.begin()) + groups.size() + static_cast<size_t>(step);
    _selected_server_group = groups[place % groups.size()];
    UpdateServerName();
    // Starts on the side opposite to the one it left by, so both halves move the same way.
    LocalMoveXTo(*_button_server, 0, kSeconds).From(-out).With(Ease::InOutQuart);
  }));
}
