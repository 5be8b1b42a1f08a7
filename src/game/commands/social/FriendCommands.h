#pragma once
#include "data/records/Record.h"
#include "game/commands/Callbacks.h"

struct DBGame_tb_player_friend;

// Friends, the coupons that friends give each other, and invitations.
namespace WebClientController {

// Adds the friends that are new to the hero's `friends`, which the callback gets in every case.
void Friend_GetList(Callback<const RecordMap<DBGame_tb_player_friend>&> callback = {});
// Enters a new friend, of whom the server's list will tell the rest, and gives his record.
std::shared_ptr<DBGame_tb_player_friend> Friend_Add(int32_t friend_id, const std::string& friend_name);
// The open requests, those of the hero and those to the hero.
void Friend_GetRequestList(Callback<std::optional<Records<DBGame_tb_player_friend>>> callback = {});
// Whether somebody waits for the hero's answer; false also when that can't be found out.
void Friend_IsAsked(Callback<bool> callback);
void Friend_Request(const std::string& friend_name);
void Friend_Request_Cancel(int32_t uid, Callback<bool> callback = {});
void Friend_Accept(int32_t friend_id, const std::string& friend_name, Callback<bool> callback = {});
void Friend_Reject(int32_t friend_id, Callback<bool> callback = {});
void Friend_RejectAll(const std::vector<int32_t>& friend_ids, Callback<bool> callback = {});
void Friend_Remove(int32_t friend_id, Callback<bool> callback = {});

// A coupon is a map of its code, "coupon", and of "use_account_id", which is 0 until somebody has used it. The lists
// are good during the callback, and none when they did not come.
void FriendsCoupon_Get(Callback<const engine::ValueList* /*own*/, const engine::ValueList* /*used*/> callback = {});
void FriendsCoupon_Generate(Callback<const engine::ValueList*> callback = {});
void FriendsCoupon_Use(const std::string& coupon, Callback<bool> callback = {});

// Report an invitation that was sent through a social network or as a link, and one that brought the player here.
void FacebookInvate(const std::string& request_id, const std::string& fb_id);
void FirebaseInvate(const std::string& code);
void FirebaseInvateReceived(const std::string& code);

}  // namespace WebClientController
