#pragma once
#include "ui/framework/Widgets.h"

struct DBGame_tb_player_friend;

// A friend or a request in its list. It takes itself away once its matter is settled.
class UIFriendItem final : public Component {
 public:
  enum class FriendItemType { None, MyFriend, MyRequest, Requested };
  using Record = std::shared_ptr<DBGame_tb_player_friend>;

  void InitMyFriend(Record record);
  void InitFriendRequest(Record record);  // somebody asks the hero
  void InitMyRequest(Record record);      // the hero has asked
  // Follows a friend's coming and going, and where it leads him.
  void UpdateState();

  void OnClick_Ok();
  void OnClick_Cancel();
  void OnClick_Remove();
  void OnClick_SendMail();
  void OnClick_MoveChannel();

  std::function<void(UIFriendItem&)> eventRemoveFriend, eventRemoveRequest, eventRequestReject, eventRequestAccept;

  void OnEnabled() override;
  FIELDS(Component, _gbjFriendName, _friend_name, _friend_location, _lantern, _textFriendRequest, _btn_OK, _btn_Cancel,
         _btn_Remove, _btn_move_channel, _btn_send_mail)

 private:
  void Init(FriendItemType type, Record record);
  void RemoveFriend();
  void Settle(const std::function<void(UIFriendItem&)>& event);
  Task<> CoUpdateState();

  Ref<SceneObject> _gbjFriendName;
  Ref<Text> _friend_name, _friend_location, _textFriendRequest;
  Ref<Image> _lantern;  // burns while the friend is there
  Ref<SceneObject> _btn_OK, _btn_Cancel, _btn_Remove, _btn_move_channel, _btn_send_mail;
  FriendItemType _friend_item_type = FriendItemType::None;
  Record _friend;
  bool _is_online = false;  // as it is drawn
};
