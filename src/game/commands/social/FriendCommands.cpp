#include "game/commands/social/FriendCommands.h"

#include "app/sound/GameSoundManager.h"
#include "core/EditorDebug.h"
#include "core/Handler.h"
#include "core/Messages.h"
#include "core/text/OthersWords.h"
#include "data/PlayedHero.h"
#include "data/tables/TableManager.h"
#include "enums/Resource.h"
#include "game/commands/Command.h"
#include "game/realtime/QvClient.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"

namespace WebClientController {

using Friend = DBGame_tb_player_friend;

// ---- Friends ----

static constexpr int32_t kFriendError = 113 /* Something went wrong */, kNobodyOfThatName = 2080;

// A friend who is known already keeps his record, and with it his place in the village.
static void AddFriend(const std::shared_ptr<Friend>& added) {
  if (const auto known = TheHero().friends.Find(added->friend_id))
    known->past_sec = added->past_sec;
  else
    TheHero().friends.Set(added->friend_id, added);
}

void Friend_GetList(Callback<const RecordMap<Friend>&> callback) {
  const auto take = [](const Reply& reply) { std::ranges::for_each(reply.ListOf<Friend>("result"), AddFriend); };
  Send({"/friend/get", Params(), kQuietWithBar}, take, [callback] {
    if (callback) callback(TheHero().friends);
  });
}

std::shared_ptr<Friend> Friend_Add(int32_t friend_id, const std::string& friend_name) {
  const auto added = std::make_shared<Friend>();
  added->player_id = TheHero().id;
  added->friend_id = friend_id;
  added->friend_name = friend_name;
  AddFriend(added);
  return TheHero().friends.Find(friend_id);
}

void Friend_GetRequestList(Callback<std::optional<Records<Friend>>> callback) {
  SendForList({"/friend/get_request", Params(), kQuietWithBar}, callback);
}

void Friend_IsAsked(Callback<bool> callback) {
  Friend_GetRequestList([callback](const std::optional<Records<Friend>>& requests) {
    callback(requests && std::ranges::count(*requests, TheHero().id, &Friend::player_id) > 0);
  });
}

void Friend_Request(const std::string& friend_name) {
  Send({"/friend/request", Params{{"friend_name", friend_name}}}, [friend_name](const Reply& reply) {
    constexpr int32_t kTooManyAsk = -6;
    if (!reply) return;
    if (reply.Code() == kTooManyAsk) return TellInBox(245919 /* So many ask {0} */, Shown(friend_name));
    if (!reply.IsSuccess())
      return TellRefusal(reply.Code(),
                         {{-1, kNobodyOfThatName},
                          {-2, 2081 /* You're friends already */},
                          {-3, 2082 /* You have already asked */},
                          {-4, 2083 /* Your list of friends is full */},
                          {-5, 245918 /* A hundred of your requests wait … */}},
                         kFriendError);
    Tell(2079 /* Your request has been sent */);
    if (auto* realtime = QvClient::Instance())
      realtime->PlayerEvent_RequestFriend(TheHero().name, reply.Int("friend_id"), friend_name);
  });
}

void Friend_Accept(int32_t friend_id, const std::string& friend_name, Callback<bool> callback) {
  Send({"/friend/accept", Params{{"friend_id", Dec(friend_id)}}}, Answer(callback, false),
       [=](const Reply& reply, auto& answer) {
         if (!reply) return;
         if (!reply.IsSuccess())
           return TellRefusal(reply.Code(), {{-3, kNobodyOfThatName}, {-2, 2087 /* That list of friends is full */}},
                              kFriendError);
         Friend_Add(friend_id, friend_name);
         Tell(2086 /* {0} is now your friend! */, Shown(friend_name));
         answer(true);
       });
}

// Ends a friendship, or what might have become one, and says so.
static void Unfriend(Request request, int32_t done, Callback<bool> callback) {
  Send(std::move(request), Answer(callback, false), [done](const Reply& reply, auto& answer) {
    if (reply) Tell(reply.IsSuccess() ? done : 256015 /* Something went wrong */);
    answer(reply.IsSuccess());
  });
}

void Friend_Request_Cancel(int32_t uid, Callback<bool> callback) {
  Unfriend({"/friend/request_cancel", Params{{"uid", Dec(uid)}}}, 256016 /* You have taken back your request */,
           callback);
}

void Friend_Reject(int32_t friend_id, Callback<bool> callback) {
  Unfriend({"/friend/reject", Params{{"friend_id", Dec(friend_id)}}}, 256017 /* You have declined the request */,
           callback);
}

// The last answer speaks for all.
void Friend_RejectAll(const std::vector<int32_t>& friend_ids, Callback<bool> callback) {
  for (const int32_t id : friend_ids) {
    const Request request{"/friend/reject", Params{{"friend_id", Dec(id)}}};
    id == friend_ids.back() ? Unfriend(request, 245912 /* You have declined them all */, callback) : Send(request);
  }
}

void Friend_Remove(int32_t friend_id, Callback<bool> callback) {
  Unfriend({"/friend/remove", Params{{"friend_id", Dec(friend_id)}}}, 256018 /* No longer friends */,
           [=](bool is_removed) {
             if (is_removed) TheHero().friends.Remove(friend_id);
             if (callback) callback(is_removed);
           });
}

// ---- Coupons and invitations ----

static void AnnounceRewardInMail() {
  using ObserverSystem::Msg::OnHUDNotice;
  GameSoundManager::Instance().PlaySFXWithTableNoTask(sound::Quest_Reward);
  ObserverSystem::Handler::Broadcast(OnHUDNotice(OnHUDNotice::Mail));
}

void FriendsCoupon_Get(Callback<const engine::ValueList*, const engine::ValueList*> callback) {
  Send({"/account/get_friends_coupon"}, Answer(callback, nullptr, nullptr), [](const Reply& reply, auto& answer) {
    if (reply.ExpectResult()) answer(reply.List("my_coupons"), reply.List("used_coupons"));
  });
}

void FriendsCoupon_Generate(Callback<const engine::ValueList*> callback) {
  Send({"/account/make_friends_coupon"}, Answer(callback, nullptr), [](const Reply& reply, auto& answer) {
    if (!reply.ExpectResult()) return;
    const engine::ValueList* coupons = reply.List("my_coupons");
    if (!coupons || coupons->empty()) return Tell(440 /* No invitation codes could be made */);
    answer(coupons);
  });
}

void FriendsCoupon_Use(const std::string& coupon, Callback<bool> callback) {
  Send({"/account/use_friends_coupon", Params{{"coupon", coupon}}}, Answer(callback, false),
       [](const Reply& reply, auto& answer) {
         if (!reply.ExpectResult()) return;
         if (!reply.IsSuccess())
           return TellRefusal(reply.Code(),
                              {{-1, 442 /* This code doesn't exist */},
                               {-2, 443 /* This code has been used already */},
                               {-3, 444 /* You can't use your own code */},
                               {-4, 445 /* You have already used a friend's code */},
                               {-5, 446 /* This code has expired */}},
                              408 /* That didn't work */);
         AnnounceRewardInMail();
         Tell(441 /* Your gift is in the mailbox */);
         answer(true);
       });
}

void FacebookInvate(const std::string& request_id, const std::string& fb_id) {
  Send({"/facebook/invate", Params{{"request_id", request_id}, {"fb_id", fb_id}}});
}

void FirebaseInvate(const std::string& code) { Send({"/firebase/invate", Params{{"code", code}}}); }

void FirebaseInvateReceived(const std::string& code) {
  Send({"/firebase/invate_receive", Params{{"code", code}}}, [](const Reply& reply) {
    if (!reply.Has("result")) return;
    if (!reply.IsSuccess())
      return EditorDebug::Log("이미 초대 보상을 받았거나 오류");  // the reward was taken already, or an error
    TellInBox(448 /* A friend followed your invitation */);
    AnnounceRewardInMail();
  });
}

}  // namespace WebClientController
