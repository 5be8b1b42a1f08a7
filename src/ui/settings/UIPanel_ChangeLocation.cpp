/*
 * Lists the map channels that the realtime client receives and lets the player move to one of
 * them. Showing the panel or refreshing it sends a request and starts CoRefreshRooms, which waits
 * for the client's _map_channels, sorts the channels and fills the list with UIChannelItem rows. A
 * tap on a row moves the hero unless the channel is full or is the current one. QvClient has to
 * exist while the panel is in use, as its instance is used without a check.
 */
#include "ui/settings/UIPanel_ChangeLocation.h"

#include "data/tables/TableManager.h"
#include "engine/text/Markup.h"
#include "engine/value/Unicode.h"
#include "game/party/NetPlayerClient.h"
#include "game/realtime/ChannelMove.h"
#include "game/realtime/QvClient.h"
#include "net/messages/player_event.proto.txt.pb.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UISound.h"

REGISTER_COMPONENT(UIPanel_ChangeLocation);
OPERATIONS(UIPanel_ChangeLocation, OnBtnClose, OnClick_RefreshRooms, OnClick_Change, OnClick_DefaultChannel,
           OnClick_PartyChannel);

namespace {

constexpr int32_t kPlayersOfFullChannel = 32;

bool IsCurrentChannel(const PlayerEvent::MapChannel& channel) {
  // Before the hero has a channel this pointer is null, and no channel counts as the current one.
  const auto& current = QvClient::Instance()->_current_region_channel;
  return current && current->id() == channel.id();
}

// What players call it, wherever it stands in the list.
std::string NameOf(const PlayerEvent::MapChannel& channel) {
  // A channel without a custom name goes by its id: language "en" and id 7 give "en - 7".
  const std::string own = channel.custom().empty() ? std::to_string(channel.id()) : channel.custom();
  return engine::Format("{0} - {1}", channel.language(), own);
}

// A channel in the list.
class UIChannelItem final : public Component {
 public:
  void Init(UIPanel_ChangeLocation::Channel channel) {
    _channel = std::move(channel);
    // The name comes from outside, so it is escaped; otherwise markup characters in it would be
    // read as formatting.
    _text_channel_name->SetText(engine::EscapeMarkup(NameOf(*_channel)));
    _text_clients->SetText(std::to_string(_channel->user_count()));
    _image_check->SetActive(IsCurrentChannel(*_channel));
  }

  void OnClick() {
    PlayButtonSound();
    // Fullness is tested first: at 31 players a move is still allowed, at 32 it is refused, and
    // that message also answers a tap on the current channel when it is full.
    if (_channel->user_count() >= kPlayersOfFullChannel) return Tell(2048 /* This channel is full. */);
    if (!IsCurrentChannel(*_channel)) MoveToChannel(*_channel);
  }

  FIELDS(Component, _text_channel_name, _text_clients, _image_check)

 private:
  Ref<Text> _text_channel_name, _text_clients;
  Ref<SceneObject> _image_check;
  UIPanel_ChangeLocation::Channel _channel;
};
REGISTER_COMPONENT(UIChannelItem);
OPERATIONS(UIChannelItem, OnClick);

}  // namespace

void UIPanel_ChangeLocation::Show() {
  UIPanel_Base::Show();
  const Channel& current = QvClient::Instance()->_current_region_channel;
  _input_channel_name->SetText(current ? NameOf(*current) : "");
  // The field outlives a closing of the panel, so closing and reopening doesn't cut the button's
  // rest short.
  _btn_refresh->interactable = _interactable_btn_refresh;
  AskForRooms();
}

Task<bool> UIPanel_ChangeLocation::HideByBackButton() {
  OnBtnClose();
  co_return true;
}

void UIPanel_ChangeLocation::OnBtnClose() {
  PlayButtonSound();
  Hide();
}

void UIPanel_ChangeLocation::OnClick_RefreshRooms() {
  PlayButtonSound();
  AllowRefresh(false);
  engine().scheduler.CallLater(
      this, 10, [this] { AllowRefresh(true); }, 0, true);
  AskForRooms();
}

void UIPanel_ChangeLocation::OnClick_Change() {
  constexpr size_t kLongestName = 16;
  PlayButtonSound();
  _input_channel_name->SetText(std::string(engine::CutText(_input_channel_name->GetText(), 0, kLongestName)));
}

void UIPanel_ChangeLocation::OnClick_DefaultChannel() {
  PlayButtonSound();
  OnClick_Change();
}

void UIPanel_ChangeLocation::OnClick_PartyChannel() {
  PlayButtonSound();
  const NetPlayerClient& party = NetPlayerClient::Instance();
  if (!party.IsPartyMember()) return Tell(582 /* You aren't in a party. */);
  _input_channel_name->SetText(party._channel);
  OnClick_Change();
}

void UIPanel_ChangeLocation::AllowRefresh(bool allowed) {
  _btn_refresh->interactable = _interactable_btn_refresh = allowed;
}

void UIPanel_ChangeLocation::AskForRooms() {
  QvClient::Instance()->PlayerEvent_GetAllMapChannels();
  // A refresh may come while an earlier wait still runs. Stopping that one leaves a single routine
  // to write the list.
  StopRoutines();
  StartRoutine(CoRefreshRooms());
}

Task<> UIPanel_ChangeLocation::CoRefreshRooms() {
  constexpr double kPatience = 4;
  _scrollrect_channels->SetCount(0);
  _no_channels->SetActive(false);
  const auto has_answered = [] { return QvClient::Instance()->_map_channels != nullptr; };
  // Waits at most four seconds, counted in real time so that a changed time scale doesn't stretch
  // them.
  for (const double end = engine().clock.real_time + kPatience; !has_answered() && engine().clock.real_time < end;)
    co_await engine::NextFrame();
  _no_channels->SetActive(!has_answered());
  // The wait goes on without a limit after the notice is up, so a late answer still fills the
  // list; the next line then sets the notice by what the answer holds.
  co_await engine::Until(has_answered);
  _no_channels->SetActive(QvClient::Instance()->_map_channels->channels().empty());
  const auto all = QvClient::Instance()->_map_channels;
  std::vector<Channel> channels;
  // Each pointer aims at one channel but shares ownership of the whole answer. The rows thus stay
  // valid when the client replaces _map_channels.
  for (const PlayerEvent::MapChannel& channel : all->channels()) channels.emplace_back(all, &channel);
  // Stable, so channels with equal counts keep the order of the answer: counts 5, 9, 5 become 9,
  // then the first 5, then the second.
  std::ranges::stable_sort(channels, std::greater(), &PlayerEvent::MapChannel::user_count);
  // The lambda holds its own copy of the list, because rows can be asked for after this routine
  // has ended.
  _scrollrect_channels->Init(static_cast<int32_t>(channels.size()), [channels](ListView& list, int32_t index) {
    SceneObject* row = list.NewRow();
    row->GetComponent<UIChannelItem>()->Init(channels[static_cast<size_t>(index)]);
    return row;
  });
}
