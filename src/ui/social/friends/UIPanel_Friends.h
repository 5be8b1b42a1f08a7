#pragma once
#include "ui/framework/UIPanel_Base.h"

class UIFriendItem;

// The hero's friends, and the requests that wait for an answer. Its type is Panel_PlayerFriend.
class UIPanel_Friends final : public UIPanel_Base {
 public:
  void Show() override;
  Task<bool> HideByBackButton() override;
  // Loads the list of the chosen tab; without `force`, only if it is not on show already. A list that is on its way is
  // loaded once more when it has come, however often it was asked for.
  void Refresh(bool force);

  void OnChangeToggles();
  void OnClick_ReqeustFriend();
  void OnChangeInputField();
  void OnClick_SendRequest();
  void OnClick_CancelRequestFriend();
  void OnClick_RejectAll();
  void OnBtnClose();

  std::function<void()> eventListUpFinished;  // runs whenever a list has come, before its rows are made

  void OnLateFrame() override;
  FIELDS(UIPanel_Base, _scrollrect_my_friends, _scrollrect_friend_request, _friend_item, _toggles, _friend_add_wrapper,
         _friend_name, _no_friends, _no_requests, _reject_all)

 private:
  void ShowMyFriendList(bool force);
  void ShowRequestList(bool force);
  bool BeginLoading(ScrollView& list, bool force);
  void FinishLoading(ScrollView& list);
  void LoadAgainIfAsked(const ScrollView& list);
  UIFriendItem& AddRow(ScrollView& list);

  Ref<ScrollView> _scrollrect_my_friends, _scrollrect_friend_request;
  Ref<SceneObject> _friend_item;      // a template
  std::vector<Ref<Toggle>> _toggles;  // friends, requests
  Ref<SceneObject> _friend_add_wrapper, _no_friends, _no_requests, _reject_all;
  Ref<TextInput> _friend_name;
  std::vector<int32_t> _askers;  // who wait for the hero's answer, in the list of requests
  bool _is_loading = false;
  bool _has_turned_page = false;                    // to the requests, for who had no friends: only for that time
  std::map<const ScrollView*, bool> _on_their_way;  // the lists; true for one that is to be loaded once more
};
