/*
 * One row of the friends screen: a friend, a request received or a request sent. An Init method
 * stores the record and shows the parts for its kind; while the row is enabled, a loop compares
 * the record with what is shown. The buttons send a command, and its answer ends in Settle, which
 * removes the row and calls the event for that outcome. Answers may come after the row is gone, so
 * what they need for telling others is captured apart from it.
 */
#include "ui/social/friends/UIFriendItem.h"

#include "core/ScriptExtensions.h"
#include "core/time/TimeUtils.h"
#include "data/PlayedHero.h"
#include "game/commands/social/FriendCommands.h"
#include "game/realtime/ChannelMove.h"
#include "game/realtime/QvClient.h"
#include "game/village/SCNetPlayer.h"
#include "game/village/SCNetPlayerManager.h"
#include "ui/framework/Screens.h"
#include "ui/social/SocialScreens.h"
#include "ui/social/mail/UIPanel_PlayerMailbox.h"

using namespace Social;

REGISTER_COMPONENT(UIFriendItem);
OPERATIONS(UIFriendItem, OnClick_Ok, OnClick_Cancel, OnClick_Remove, OnClick_SendMail, OnClick_MoveChannel);

static constexpr int32_t kOffline = 541;

// ---- Looks ----

void UIFriendItem::Init(FriendItemType type, Record record) {
  using enum FriendItemType;
  _friend_item_type = type;
  _friend = std::move(record);
  // A friend has a name, mail and a visit; a received request has yes and no. Remove serves both
  // the friend and the request sent, and the line of text serves both requests.
  for (const auto& part : {_gbjFriendName, _btn_move_channel, _btn_send_mail}) part->SetActive(type == MyFriend);
  for (const auto& part : {_btn_OK, _btn_Cancel}) part->SetActive(type == Requested);
  _btn_Remove->SetActive(type != Requested);
  ShowPart(_textFriendRequest, type != MyFriend);
}

void UIFriendItem::InitMyFriend(Record record) {
  Init(FriendItemType::MyFriend, std::move(record));
  std::string last_seen = TableManager::GetString(kOffline);
  // Without a time since the last visit, the text is just the word for offline.
  if (_friend->past_sec > 0)
    last_seen += ' ' + Utils::GetRemainTimeString(int64_t{_friend->past_sec}, TableManager::GetString(540 /* ago */));
  _friend_name->SetText(Shown(_friend->friend_name));
  _friend_location->SetText(std::move(last_seen));
  // For a friend who is online, this replaces the text just set with the region.
  UpdateState();
}

void UIFriendItem::InitFriendRequest(Record record) {
  Init(FriendItemType::Requested, std::move(record));
  _textFriendRequest->SetText(TableManager::GetString(542 /* {0} would like to be … */, Shown(_friend->friend_name)));
  _textFriendRequest->color = kPlain;
}

void UIFriendItem::InitMyRequest(Record record) {
  Init(FriendItemType::MyRequest, std::move(record));
  // In a request of the player's own, the other one's name is read from player_name, not
  // friend_name as in the other two kinds.
  _textFriendRequest->SetText(TableManager::GetString(543 /* Waiting for {0} */, Shown(_friend->player_name)));
  _textFriendRequest->color = kFaded;
}

void UIFriendItem::OnEnabled() { StartRoutine(CoUpdateState()); }

// The row is not told of changes, so it looks at its record every 3 s. Before an Init method has
// set one, UpdateState does nothing.
Task<> UIFriendItem::CoUpdateState() {
  for (;;) {
    UpdateState();
    co_await engine::RealSeconds(3);
  }
}

void UIFriendItem::UpdateState() {
  if (!_friend) return;
  // Comes before the early return, because a friend who stays online may still move to another
  // region.
  if (_friend->is_online) _friend_location->SetText(_friend->GetRegionName());
  // The rest is done only when the state changes. For a friend who stays offline this also keeps
  // the text from InitMyFriend that says how long ago he was there.
  if (_friend->is_online == _is_online) return;
  _is_online = _friend->is_online;
  _friend_name->color = _is_online ? kGreen : kFaded;
  _friend_location->color = _is_online ? kPlain : kFaded;
  if (!_is_online) _friend_location->SetText(TableManager::GetString(kOffline));
  _lantern->effects.grey = _is_online ? 0 : 1;
}

// ---- Answers. The others are told also when the list has been made anew in the meantime. ----

void UIFriendItem::Settle(const std::function<void(UIFriendItem&)>& event) {
  object().Destroy();
  if (event) event(*this);
}

void UIFriendItem::OnClick_Ok() {
  PlayButtonSound();
  auto settle = Bind(this, [this] { Settle(eventRequestAccept); });
  // Taken as a value, so that the answer below does not have to reach into the row.
  const int32_t id = _friend->friend_id;
  WebClientController::Friend_Accept(id, _friend->friend_name, [id, settle](bool is_accepted) mutable {
    // If accepting fails, the row stays and the player can try again.
    if (!is_accepted) return;
    if (QvClient* realtime = QvClient::Instance()) {
      realtime->PlayerEvent_AcceptFriend(id);
      // Asks for the places of friends anew, now that there is one more.
      realtime->RetrieveFriendPlayerLocation();
    }
    settle();
  });
}

void UIFriendItem::OnClick_Cancel() {
  PlayButtonSound();
  // The row goes whatever the answer is, unlike in OnClick_Ok.
  WebClientController::Friend_Reject(_friend->friend_id, Bind(this, [this](bool) { Settle(eventRequestReject); }));
}

static void AnnounceParting(const DBGame_tb_player_friend& former) {
  // Two things end here: the colour of the former friend's name, if his avatar is in this village,
  // and the friendship as the other side sees it, if there is a connection.
  const SCNetPlayerManager* avatars = SCNetPlayerManager::Instance();
  if (SCNetPlayer* avatar = avatars ? avatars->GetPlayer(former.friend_name) : nullptr)
    avatar->ChangeNameColorToNothing();
  if (QvClient* realtime = QvClient::Instance()) realtime->PlayerEvent_RemoveFriend(former.friend_id);
}

void UIFriendItem::OnClick_Remove() {
  PlayButtonSound();
  if (_friend_item_type != FriendItemType::MyRequest) return RemoveFriend();
  const auto settle = Bind(this, [this](bool) { Settle(eventRemoveRequest); });
  AskThen(TableManager::GetString(545 /* Take back your request to {0}? */, Shown(_friend->player_name)),
          [id = _friend->id, settle] { WebClientController::Friend_Request_Cancel(id, settle); });
}

void UIFriendItem::RemoveFriend() {
  auto settle = Bind(this, [this] { Settle(eventRemoveFriend); });
  // Holds the record itself, since the parting is announced even if the row is gone by then. It is
  // announced only after a real removal, but the row is settled either way.
  const auto part = [former = _friend, settle](bool is_removed) mutable {
    if (is_removed) AnnounceParting(*former);
    settle();
  };
  AskThen(TableManager::GetString(546 /* Say goodbye to {0}? */, Shown(_friend->friend_name)),
          [id = _friend->friend_id, part] { WebClientController::Friend_Remove(id, part); });
}

// ---- Writing and visiting ----

void UIFriendItem::OnClick_SendMail() {
  PlayButtonSound();
  UIPanel_PlayerMailbox::WriteTo(_friend->friend_name);
}

void UIFriendItem::OnClick_MoveChannel() {
  PlayButtonSound();
  const std::string name = Shown(_friend->friend_name), region = _friend->GetRegionName();
  if (!_friend->is_online) return Tell(547 /* {0} is offline */, name);
  // The region is mentioned only if it is known and differs from the hero's; otherwise both
  // messages below end without that addition.
  const bool is_near = region.empty() || _friend->region_id == TheHero().region;
  const std::string where = is_near ? "" : TableManager::GetString(245908 /* where he is to be found */, name, region);
  const auto own = QvClient::Instance() ? QvClient::Instance()->_current_region_channel : nullptr;
  // Being on the same channel leaves nothing to change, but a friend in another region still gets
  // his whereabouts told. Without a connection or a channel of one's own, the question below is
  // asked.
  if (own && own->id() == ScriptExtensions::AsInt(_friend->channel))
    return Tell(245907 /* {0} is on your channel already.{1} */, name, where);
  AskThen(TableManager::GetString(548 /* Change to the channel that {0} is on?{1} */, name, where),
          [visited = _friend] { MoveToChannel(ScriptExtensions::AsInt(visited->channel)); });
}
