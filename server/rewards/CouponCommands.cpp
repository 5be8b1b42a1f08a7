// Coupons and invitations.
#include "core/AtStart.h"
#include "engine/crypto/SecureRandom.h"
#include "records/Player.h"
#include "server/Command.h"
#include "server/rules/Post.h"

using engine::ValueList;
using engine::ValueMap;

namespace server {
namespace {

constexpr size_t kLongestCode = 64;

// ---- The coupon that stands on every poster: once an account ----

constexpr char kPosterCoupon[] = "GOOD-EVEN-ING2-YALL";  // typed without its dashes

struct CouponsUsed {
  bool poster = false, invitation = false;
  std::string friends_coupon;
  BOOK("coupons used", poster, invitation, friends_coupon)
};

Answer RedeemCoupon(const Call& call) {
  constexpr int32_t kUsed = -1, kUnknown = -2;
  if (call.Text("coupon") != kPosterCoupon) return Result(kUnknown);
  if (std::exchange(call.world.Book<CouponsUsed>(call.account).poster, true)) return Result(kUsed);
  SendLetter(call.world, call.hero->id, Letter::Coupon,
             MakeItems(call.world, {{kSoulStone, 50}, {1301 /* Lantern Oil */, 10}}));
  return Result(1);
}

// ---- What friends give each other. Both are rewarded. ----

struct Invitation {
  int32_t account_id = 0, hero_id = 0;  // who gave it out
  int32_t used_by = 0;                  // an account
  KEEPS(account_id, hero_id, used_by)
};

struct Invitations {
  std::map<std::string, Invitation> coupons, links;  // by their codes
  BOOK("invitations", coupons, links)
};

void RewardFriends(const Call& call, const Invitation& invitation) {
  for (const int32_t hero_id : {call.hero->id, invitation.hero_id})
    if (call.world.PeekHero(hero_id))
      SendLetter(call.world, hero_id, Letter::Friend, MakeItems(call.world, {{kSoulStone, 30}}));
}

Answer GetFriendsCoupons(const Call& call) {
  ValueList own, used;
  for (const auto& [code, coupon] : call.world.Book<Invitations>().coupons) {
    const ValueMap row{{"coupon", code}, {"use_account_id", coupon.used_by}};
    if (coupon.account_id == call.account.id) own.push_back(row);
    if (coupon.used_by == call.account.id) used.push_back(row);
  }
  return ValueMap{{"result", 1}, {"my_coupons", std::move(own)}, {"used_coupons", std::move(used)}};
}

Answer MakeFriendsCoupons(const Call& call) {
  constexpr int32_t kCoupons = 3;
  auto& coupons = call.world.Book<Invitations>().coupons;
  const auto made =
      std::ranges::count_if(coupons, [&](const auto& coupon) { return coupon.second.account_id == call.account.id; });
  const auto group = [] { return engine::SecureRandomText(4, "ABCDEFGHJKLMNPQRSTUVWXYZ23456789"); };
  for (auto left = kCoupons - made; left > 0; --left)
    coupons[group() + "-" + group() + "-" + group() + "-" + group()] = {call.account.id, call.hero->id};
  return GetFriendsCoupons(call);
}

Answer UseFriendsCoupon(const Call& call) {
  constexpr int32_t kUnknown = -1, kUsed = -2, kOwn = -3, kHadOne = -4;
  auto& coupons = call.world.Book<Invitations>().coupons;
  std::string& used = call.world.Book<CouponsUsed>(call.account).friends_coupon;
  const auto coupon = coupons.find(call.Text("coupon"));
  if (coupon == coupons.end()) return Result(kUnknown);
  if (coupon->second.used_by != 0) return Result(kUsed);
  if (coupon->second.account_id == call.account.id) return Result(kOwn);
  if (!used.empty()) return Result(kHadOne);
  used = coupon->first;
  coupon->second.used_by = call.account.id;
  RewardFriends(call, coupon->second);
  return Result(1);
}

// An account has one link at a time, which any number may follow.
Answer NoteLink(const Call& call, std::string_view key) {
  auto& links = call.world.Book<Invitations>().links;
  const std::string code = call.Words(key, kLongestCode);
  if (code.empty() || links.contains(code)) return Result(0);
  std::erase_if(links, [&](const auto& link) { return link.second.account_id == call.account.id; });
  links[code] = {call.account.id, call.hero->id};
  return Result(1);
}

Answer FollowLink(const Call& call) {
  const auto& links = call.world.Book<Invitations>().links;
  const auto link = links.find(call.Text("code"));
  if (link == links.end() || link->second.account_id == call.account.id) return Result(0);
  if (std::exchange(call.world.Book<CouponsUsed>(call.account).invitation, true)) return Result(0);
  RewardFriends(call, link->second);
  return Result(1);
}

AT_START {
  AddCommands({
      {"/coupon/check/duskmere", ForHero(RedeemCoupon)},
      {"/account/get_friends_coupon", GetFriendsCoupons},
      {"/account/make_friends_coupon", ForHero(MakeFriendsCoupons)},
      {"/account/use_friends_coupon", ForHero(UseFriendsCoupon)},
      {"/facebook/invate", ForHero([](const Call& call) { return NoteLink(call, "request_id"); })},
      {"/firebase/invate", ForHero([](const Call& call) { return NoteLink(call, "code"); })},
      {"/firebase/invate_receive", ForHero(FollowLink)},
  });
}

}  // namespace
}  // namespace server
