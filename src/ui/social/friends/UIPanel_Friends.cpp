/*
 * Fills two tabs, the hero's friends and the open requests, with rows copied from a template.
 * Refresh picks the list whose toggle is on. A load then runs through BeginLoading, the server
 * call, FinishLoading, one AddRow per record and LoadAgainIfAsked, with _on_their_way holding the
 * list until its answer is in. Rows vanish without telling the panel, so OnLateFrame works out the
 * hints and the reject button anew from what is left.
 */
#include "ui/social/friends/UIPanel_Friends.h"

#include "data/PlayedHero.h"
#include "game/commands/social/FriendCommands.h"
#include "ui/framework/Screens.h"
#include "ui/social/SocialScreens.h"
#include "ui/social/friends/UIFriendItem.h"

using namespace Social;

REGISTER_COMPONENT(UIPanel_Friends);
OPERATIONS(UIPanel_Friends, OnChangeToggles, OnClick_ReqeustFriend, OnChangeInputField, OnClick_SendRequest,
           OnClick_CancelRequestFriend, OnClick_RejectAll, OnBtnClose);

// Both bounds are allowed lengths and are counted with TextLength: 2 and 16 pass, 1 and 17 do not.
static constexpr size_t kShortestFriendName = 2, kLongestFriendName = 16;

void UIPanel_Friends::Show() {
  UIPanel_Base::Show();
  _friend_add_wrapper->SetActive(false);
  // Both lists must be hidden before Refresh(false), because BeginLoading skips an unforced load
  // of a list that is still active.
  ShowPart(_scrollrect_my_friends, false);
  ShowPart(_scrollrect_friend_request, false);
  if (std::exchange(_has_turned_page, false)) _toggles[0]->SetOnSilently(true);
  if (!TheHero().friends.empty()) return Refresh(false);
  // Who has no friends yet sees first who would like to be one.
  WebClientController::Friend_IsAsked(Bind(this, [this](bool is_asked) {
    _has_turned_page = is_asked;
    if (is_asked) _toggles[1]->SetOnSilently(true);
    Refresh(false);
  }));
}

void UIPanel_Friends::OnBtnClose() {
  PlayButtonSound();
  Hide();
}

Task<bool> UIPanel_Friends::HideByBackButton() {
  // The first press closes only the name box if it is open; the next one closes the panel.
  _friend_add_wrapper->IsActive() ? OnClick_CancelRequestFriend() : OnBtnClose();
  co_return true;
}

// ---- The lists ----

void UIPanel_Friends::OnChangeToggles() {
  PlayButtonSound();
  Refresh(false);
}

void UIPanel_Friends::Refresh(bool force) { _toggles[0]->IsOn() ? ShowMyFriendList(force) : ShowRequestList(force); }

void UIPanel_Friends::ShowMyFriendList(bool force) {
  if (!BeginLoading(*_scrollrect_my_friends, force)) return;
  WebClientController::Friend_GetList(Bind(this, [this](const RecordMap<DBGame_tb_player_friend>& friends) {
    FinishLoading(*_scrollrect_my_friends);
    for (const auto& [id, record] : friends) AddRow(*_scrollrect_my_friends).InitMyFriend(record);
    LoadAgainIfAsked(*_scrollrect_my_friends);
  }));
}

void UIPanel_Friends::ShowRequestList(bool force) {
  if (!BeginLoading(*_scrollrect_friend_request, force)) return;
  WebClientController::Friend_GetRequestList(Bind(this, [this](const auto& requests) {
    // Without an answer no rows are touched and _is_loading stays set, so an unknown list is not
    // called empty. The entry in _on_their_way must still go, or the list could not be loaded
    // again.
    if (!requests) return LoadAgainIfAsked(*_scrollrect_friend_request);
    FinishLoading(*_scrollrect_friend_request);
    _askers.clear();
    for (const auto& request : *requests) {
      UIFriendItem& row = AddRow(*_scrollrect_friend_request);
      // A record whose player_id is the hero's was made to him, and friend_id is who asks. The
      // others are his own requests and do not count among _askers.
      if (request->player_id != TheHero().id) {
        row.InitMyRequest(request);
        continue;
      }
      row.InitFriendRequest(request);
      _askers.push_back(request->friend_id);
      // Either answer takes the asker out, which keeps the count in the question and the button
      // for rejecting all in step with the rows.
      row.eventRequestAccept =
          row.eventRequestReject = [this, id = request->friend_id](UIFriendItem&) { std::erase(_askers, id); };
    }
    LoadAgainIfAsked(*_scrollrect_friend_request);
  }));
}

// False when there is nothing to load.
bool UIPanel_Friends::BeginLoading(ScrollView& list, bool force) {
  if (!force && list.object().IsActive()) return false;
  // The tabs are switched before the check for a running load, so the chosen list shows at once
  // even if no new call is made.
  ShowPart(_scrollrect_my_friends, _toggles[0]->IsOn());
  ShowPart(_scrollrect_friend_request, _toggles[1]->IsOn());
  // The first call enters the list with false and loads. Calls two and three during that load find
  // the entry, set it to true and return false, so together they cause one further load.
  const auto [on_its_way, is_first] = _on_their_way.try_emplace(&list, false);
  if (!is_first) return on_its_way->second = true, false;
  DestroyChildren(list.content->object());
  _is_loading = true;
  return true;
}

void UIPanel_Friends::FinishLoading(ScrollView& list) {
  _is_loading = false;
  // The handler is copied before it runs, so it may replace or clear eventListUpFinished without
  // destroying itself.
  if (const auto event = eventListUpFinished) event();
  DestroyChildren(list.content->object());
}

void UIPanel_Friends::LoadAgainIfAsked(const ScrollView& list) {
  // The entry is taken out before Refresh, otherwise BeginLoading would believe the load still
  // runs. A hidden list is not reloaded here, since showing it again loads it anyway.
  const auto finished = _on_their_way.extract(&list);
  if (finished && finished.mapped() && list.object().IsActive()) Refresh(true);
}

UIFriendItem& UIPanel_Friends::AddRow(ScrollView& list) {
  return *AddCopy(*_friend_item, list.content->object()).GetComponent<UIFriendItem>();
}

// Rows take themselves away, so it is looked up whether any is left.
void UIPanel_Friends::OnLateFrame() {
  const auto looks_empty = [this](const ScrollView& list) {
    return !_is_loading && list.IsRunning() && list.content->object().ChildCount() == 0;
  };
  _no_friends->SetActive(looks_empty(*_scrollrect_my_friends));
  _no_requests->SetActive(looks_empty(*_scrollrect_friend_request));
  _reject_all->SetActive(_scrollrect_friend_request->IsRunning() && _askers.size() > 1);
}

void UIPanel_Friends::OnClick_RejectAll() {
  PlayButtonSound();
  const auto reject = [this] {
    // _askers is read when the player confirms, so whoever was settled while the question stood
    // open is left out.
    WebClientController::Friend_RejectAll(_askers, Bind(this, [this](bool) { Refresh(true); }));
  };
  AskThen(TableManager::GetString(245911 /* Decline all {0} requests? */, _askers.size()), Bind(this, reject));
}

// ---- Asking somebody ----

void UIPanel_Friends::OnClick_ReqeustFriend() {
  _friend_add_wrapper->SetActive(true);
  _friend_name->Focus();
}

void UIPanel_Friends::OnChangeInputField() {
  // A space at the end is one that is about to become an inner one.
  const std::string& typed = _friend_name->GetText();
  const std::string name = Cut(Utils::ReplaceWrongCharacter(typed), kLongestFriendName);
  // Typing "Ann " cleans to "Ann", which differs only by the last space, and the field is left
  // alone. Any other difference, such as a 17th character, is written back.
  if (name != typed && name + ' ' != typed) _friend_name->SetText(name);
}

void UIPanel_Friends::OnClick_SendRequest() {
  const std::string name = Utils::ReplaceWrongCharacter(_friend_name->GetText());
  if (name.empty()) return TellInBox(587 /* Please enter a name */);
  if (engine::TextLength(name) < kShortestFriendName) return TellInBox(588 /* That name is too short */);
  if (engine::TextLength(name) > kLongestFriendName) return TellInBox(589 /* That name is too long */);
  WebClientController::Friend_Request(name);
  _friend_add_wrapper->SetActive(false);
  Refresh(true);  // it is answered after the request
}

void UIPanel_Friends::OnClick_CancelRequestFriend() { _friend_add_wrapper->SetActive(false); }
