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

// Rewards an account for the poster's coupon, for a friend's coupon and for following a friend's
// link. CouponsUsed notes on the account what it has taken, and Invitations what it has given out.
// As a code does not say whose it is, Givers maps codes to accounts: FindGivers fills it once from
// every account's page, and GiveOut adds to it afterwards. Whoever uses a code reaches it through
// FindInvitation, is marked as having used it, and only then do both sides get their letters.
constexpr size_t kLongestCode = 64;

// ---- The coupon that stands on every poster: once an account ----

constexpr char kPosterCoupon[] = "GOOD-EVEN-ING2-YALL";  // typed without its dashes

// Kept by account, so a second hero of the same account cannot take the same rewards again.
struct CouponsUsed {
  bool poster = false, invitation = false;
  std::string friends_coupon;
  BOOK("coupons used", poster, invitation, friends_coupon)
};

Answer RedeemCoupon(const Call& call) {
  constexpr int32_t kUsed = -1, kUnknown = -2;
  if (call.Text("coupon") != kPosterCoupon) return Result(kUnknown);
  // Tests and marks in one step. It follows the comparison of the code, so a mistyped coupon does
  // not use up the account's only chance.
  if (std::exchange(call.world.Book<CouponsUsed>(call.account).poster, true)) return Result(kUsed);
  SendLetter(call.world, call.hero->id, Letter::Coupon,
             MakeItems(call.world, {{kSoulStone, 50}, {1301 /* Lantern Oil */, 10}}));
  return Result(1);
}

// ---- What friends give each other. Both are rewarded. ----

struct Invitation {
  // Both are kept because the hero may be gone when the reward falls due; RewardFriends then
  // writes to the account.
  int32_t account_id = 0, hero_id = 0;  // who gave it out
  // 0 while the coupon is unused. Links leave it at 0, since many may follow one.
  int32_t used_by = 0;                  // an account
  KEEPS(account_id, hero_id, used_by)
};

// On the page of the account that gave them out. In older worlds all stood on one.
struct Invitations {
  using Codes = std::map<std::string, Invitation>;
  Codes coupons, links;
  BOOK("invitations", coupons, links)
};
using Kind = Invitations::Codes Invitations::*;
// Pointers to the two maps, so that moving, indexing and finding are written once for coupons and
// links.
constexpr Kind kKinds[] = {&Invitations::coupons, &Invitations::links};

// Who has given out each code.
struct Givers {
  // Set by the first FindGivers, so that the accounts are searched only once.
  bool are_known = false;
  std::map<std::string, int32_t> coupons, links;
  auto& Of(Kind kind) { return kind == &Invitations::coupons ? coupons : links; }
};

// Copies each invitation of the shared page to its giver's own page; those whose account is gone
// are dropped. The shared page is then torn out, so later calls have nothing to move.
void MoveToAccounts(World& world) {
  const Invitations* all = world.Peek<Invitations>();
  if (!all) return;
  for (const Kind kind : kKinds)
    for (const auto& [code, invitation] : all->*kind)
      if (const Account* giver = world.PeekAccount(invitation.account_id))
        (world.Book<Invitations>(*giver).*kind)[code] = invitation;
  world.TearOut<Invitations>(0);
}

Givers& FindGivers(World& world) {
  // Must come before the search below, or codes from the shared page would be missing from the
  // index.
  MoveToAccounts(world);
  Givers& givers = world.Findings<Givers>();
  if (std::exchange(givers.are_known, true)) return givers;
  for (const Account* account : world.Accounts())
    if (const Invitations* own = world.Peek<Invitations>(*account))
      for (const Kind kind : kKinds)
        for (const auto& [code, invitation] : own->*kind) givers.Of(kind)[code] = account->id;
  return givers;
}

// None when nobody has given out that code, or his account is gone.
Invitation* FindInvitation(World& world, Kind kind, const std::string& code) {
  const auto& givers = FindGivers(world).Of(kind);
  const auto giver = givers.find(code);
  const Account* account = giver == givers.end() ? nullptr : world.PeekAccount(giver->second);
  const Invitations* own = account ? world.Peek<Invitations>(*account) : nullptr;
  // The page has the last word, for the index can name codes that are no longer valid: NoteLink
  // clears an account's old link but leaves its entry there.
  return own && (own->*kind).contains(code) ? &(world.Book<Invitations>(*account).*kind)[code] : nullptr;
}

void GiveOut(const Call& call, Kind kind, const std::string& code) {
  // Index and page must be written together, as FindInvitation needs the code in both.
  FindGivers(call.world).Of(kind)[code] = call.account.id;
  (call.world.Book<Invitations>(call.account).*kind)[code] = {call.account.id, call.hero->id};
}

void RewardFriends(const Call& call, const Invitation& invitation) {
  const std::vector<Item> gift = MakeItems(call.world, {{kSoulStone, 30}});
  SendLetter(call.world, call.hero->id, Letter::Friend, gift);
  // The giving hero is preferred, then his account. If both are gone, only the caller is rewarded.
  if (call.world.PeekHero(invitation.hero_id))
    SendLetter(call.world, invitation.hero_id, Letter::Friend, gift);
  else if (const Account* giver = call.world.PeekAccount(invitation.account_id))
    SendLetter(call.world, *giver, Letter::Friend, gift);
}

// Needs no hero and is registered without ForHero, so it must work from the account alone.
Answer GetFriendsCoupons(const Call& call) {
  MoveToAccounts(call.world);
  ValueList own, used;
  if (const Invitations* given = call.world.Peek<Invitations>(call.account))
    for (const auto& [code, coupon] : given->coupons)
      own.push_back(ValueMap{{"coupon", code}, {"use_account_id", coupon.used_by}});
  if (const CouponsUsed* taken = call.world.Peek<CouponsUsed>(call.account); taken && !taken->friends_coupon.empty())
    used.push_back(ValueMap{{"coupon", taken->friends_coupon}, {"use_account_id", call.account.id}});
  return ValueMap{{"result", 1}, {"my_coupons", std::move(own)}, {"used_coupons", std::move(used)}};
}

Answer MakeFriendsCoupons(const Call& call) {
  constexpr size_t kCoupons = 3;
  MoveToAccounts(call.world);
  const auto group = [] { return engine::SecureRandomText(4, "ABCDEFGHJKLMNPQRSTUVWXYZ23456789"); };
  // Tops up to three. Used coupons stay on the page and still count, so asking again brings no
  // fresh ones. A code the account already had would leave the size as it was, and the loop would
  // go on.
  while (call.world.Book<Invitations>(call.account).coupons.size() < kCoupons)
    GiveOut(call, &Invitations::coupons, group() + "-" + group() + "-" + group() + "-" + group());
  return GetFriendsCoupons(call);
}

Answer UseFriendsCoupon(const Call& call) {
  constexpr int32_t kUnknown = -1, kUsed = -2, kOwn = -3, kHadOne = -4;
  const std::string code = call.Text("coupon");
  std::string& used = call.world.Book<CouponsUsed>(call.account).friends_coupon;
  Invitation* coupon = FindInvitation(call.world, &Invitations::coupons, code);
  if (!coupon) return Result(kUnknown);
  if (coupon->used_by != 0) return Result(kUsed);
  if (coupon->account_id == call.account.id) return Result(kOwn);
  if (!used.empty()) return Result(kHadOne);
  // Nothing is written until every test has passed. Then both sides are marked: the account can
  // use no second coupon, and the coupon serves no second account.
  used = code;
  coupon->used_by = call.account.id;
  RewardFriends(call, *coupon);
  return Result(1);
}

// An account has one link at a time, which any number may follow.
Answer NoteLink(const Call& call, std::string_view key) {
  const std::string code = call.Words(key, kLongestCode);
  // A code already given out is refused, even to its own giver, so nobody can take over another's
  // link.
  if (code.empty() || FindInvitation(call.world, &Invitations::links, code)) return Result(0);
  auto& links = call.world.Book<Invitations>(call.account).links;
  // Cleared before GiveOut, which would otherwise lose the new code too. The old link stops
  // working from here on.
  links.clear();
  GiveOut(call, &Invitations::links, code);
  return Result(1);
}

Answer FollowLink(const Call& call) {
  const Invitation* link = FindInvitation(call.world, &Invitations::links, call.Text("code"));
  if (!link || link->account_id == call.account.id) return Result(0);
  // An account is rewarded for one link only, whoever gave it. An unknown code or the account's
  // own link returns earlier and leaves that chance open.
  if (std::exchange(call.world.Book<CouponsUsed>(call.account).invitation, true)) return Result(0);
  RewardFriends(call, *link);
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
