/*
 * Keeps friendships and friend requests between heroes, and answers the game's commands about
 * them. A friendship or a request is stored twice, in the books of both heroes, so each change has
 * to reach both. KnownTo opens a book after dropping the deleted from it, and the handlers rely on
 * that when they look up an id without a check. A request goes from RequestFriend through
 * AskFriend into the other's list, and ends in Befriend or DropRequest. The lookups at the end
 * serve the rest of the server, and read the books without tidying them.
 */
#include "server/social/Friends.h"

#include "core/AtStart.h"
#include "records/Player.h"
#include "server/Command.h"
#include "server/people/Inhabitants.h"
#include "server/rules/Places.h"
#include "server/rules/Ranking.h"

using engine::ValueList;
using engine::ValueMap;

namespace server {
namespace {

constexpr size_t kMostFriends = 50, kMostRequests = 100;  // of either kind: made, and waiting for an answer

// Whom a hero knows, by their ids. Those who have been deleted since are passed over.
struct Acquaintances {
  std::set<int32_t> friends, asked;
  std::vector<int32_t> asked_by;  // the one who has waited longest first
  int32_t last_seen = 0;
  BOOK("friends", friends, asked, asked_by, last_seen)
};

// Drops the deleted on each call, so that PeekHero finds a hero for every id in the lists right
// afterwards; ListFriends, GetRequests, AskFriend and AcceptFriend dereference it on that ground.
// The result refers into the book itself, so changes through it last.
Acquaintances& KnownTo(World& world, const HeroRecord& hero) {
  Acquaintances& known = world.Book<Acquaintances>(hero);
  const auto is_gone = [&](int32_t id) { return !world.PeekHero(id); };
  std::erase_if(known.friends, is_gone);
  std::erase_if(known.asked, is_gone);
  std::erase_if(known.asked_by, is_gone);
  return known;
}

// A friendship or a request as `owner` sees it. Its id is that of the owner, by which the other takes a request back.
ValueMap DescribeFriend(const World& world, const HeroRecord& owner, const HeroRecord& other) {
  // A time noted ahead of the clock gives 0 for past_sec, not a negative number.
  const int32_t seen = LastSeen(world, other);
  return {{"id", owner.id},
          {"player_id", owner.id},
          {"player_name", owner.name},
          {"friend_id", other.id},
          {"friend_name", other.name},
          {"friend_last_access", seen},
          {"past_sec", std::max(world.clock.Now() - seen, 0)}};
}

ValueList ListFriends(World& world, const HeroRecord& hero) {
  ValueList friends;
  for (const int32_t id : KnownTo(world, hero).friends)
    friends.push_back(DescribeFriend(world, hero, *world.PeekHero(id)));
  return friends;
}

// False when there was no such request. That of a deleted hero is gone, though a game may still show it.
bool DropRequest(World& world, const HeroRecord* asker, const HeroRecord* other) {
  // Both books are cleared before the counts are compared: the sum evaluates both sides, where a
  // logical "or" would stop after the first. A null hero counts as success.
  return !asker || !other ||
         KnownTo(world, *asker).asked.erase(other->id) + std::erase(KnownTo(world, *other).asked_by, asker->id) > 0;
}

// A request waits until it is answered, but in a full list the many heroes of one player make way. False: they don't.
bool AskFriend(World& world, const HeroRecord& asker, const HeroRecord& other) {
  // An earlier request of the same pair goes first, so that an id stands in asked_by only once,
  // and asking again means waiting at the end.
  DropRequest(world, &asker, &other);
  auto& asked_by = KnownTo(world, other).asked_by;
  if (asked_by.size() >= kMostRequests) {
    // The places are in the order of asked_by, so the index found among them also fits that list.
    // With 100 waiting, one is dropped to make 99, and the newcomer fills it up to 100 again.
    std::vector<Place> places;
    for (const int32_t id : asked_by) places.push_back({world.PeekHero(id)->account_id});
    const auto found = FindWhoMakesWay(places, asker.account_id);
    if (!found) return false;
    DropRequest(world, world.PeekHero(asked_by[*found]), &other);
  }
  asked_by.push_back(asker.id);
  KnownTo(world, asker).asked.insert(other.id);
  return true;
}

// Inhabitants have time for everybody.
bool HasFullList(World& world, const HeroRecord& hero) {
  return !world.IsInhabitant(hero) && KnownTo(world, hero).friends.size() >= kMostFriends;
}

Answer GetFriends(const Call& call) { return Result(ListFriends(call.world, *call.hero)); }

Answer GetRequests(const Call& call) {
  // The two loops tell the direction by who owns the row: for a request to this hero he is the
  // player and the asker is the friend, for one that he made it is the other way round.
  // DescribeFriend takes a const world, so the lists do not change under the loops.
  const Acquaintances& known = KnownTo(call.world, *call.hero);
  ValueList requests;
  for (const int32_t id : known.asked_by)
    requests.push_back(DescribeFriend(call.world, *call.hero, *call.world.PeekHero(id)));
  for (const int32_t id : known.asked)
    requests.push_back(DescribeFriend(call.world, *call.world.PeekHero(id), *call.hero));
  return Result(std::move(requests));
}

// Inhabitants say yes at once.
Answer RequestFriend(const Call& call) {
  constexpr int32_t kNobody = -1, kFriendsAlready = -2, kAskedAlready = -3, kListIsFull = -4;
  constexpr int32_t kAskedTooMany = -5, kTooManyAsk = -6;
  const HeroRecord* other = call.world.PeekHero(call.Text("friend_name"));
  const Acquaintances& known = KnownTo(call.world, *call.hero);
  if (!other || other->id == call.hero->id) return Result(kNobody);
  if (known.friends.contains(other->id)) return Result(kFriendsAlready);
  if (known.asked.contains(other->id)) return Result(kAskedAlready);
  if (HasFullList(call.world, *call.hero)) return Result(kListIsFull);
  if (call.world.IsInhabitant(*other)) {
    Befriend(call.world, *call.hero, *other);
  } else {
    // The limit concerns requests that wait. One to an inhabitant is settled at once, so it passes
    // even with 100 unanswered.
    if (known.asked.size() >= kMostRequests) return Result(kAskedTooMany);
    if (!AskFriend(call.world, *call.hero, *other)) return Result(kTooManyAsk);
  }
  return ValueMap{{"result", 1}, {"friend_id", other->id}};
}

Answer AcceptFriend(const Call& call) {
  constexpr int32_t kListIsFull = -2, kNobody = -3;
  const int32_t id = call.Int("friend_id");
  const Acquaintances& known = KnownTo(call.world, *call.hero);
  // Finding the id here also proves that the asker still exists, as KnownTo has just dropped the
  // deleted.
  if (std::ranges::count(known.asked_by, id) == 0) return Result(kNobody);
  const HeroRecord& asker = *call.world.PeekHero(id);
  // The asker's list may have filled up since he asked. The request stays in place, and can be
  // accepted once there is room.
  if (HasFullList(call.world, *call.hero) || HasFullList(call.world, asker)) return Result(kListIsFull);
  Befriend(call.world, *call.hero, asker);
  return Result(1);
}

Answer RejectFriend(const Call& call) {
  // Here friend_id is the one who asked and the hero is the one who was asked; in CancelRequest
  // the roles are swapped.
  return Result(DropRequest(call.world, call.world.PeekHero(call.Int("friend_id")), call.hero.get()) ? 1 : 0);
}

Answer CancelRequest(const Call& call) {
  return Result(DropRequest(call.world, call.hero.get(), call.world.PeekHero(call.Int("uid"))) ? 1 : 0);
}

Answer RemoveFriend(const Call& call) {
  const HeroRecord* other = call.world.PeekHero(call.Int("friend_id"));
  if (!other) return Result(1);  // has been deleted, though the game still shows him
  // The hero's own list decides the answer; the other's entry is then removed as well, or he would
  // go on seeing a friend who has left.
  if (!KnownTo(call.world, *call.hero).friends.erase(other->id)) return Result(0);
  KnownTo(call.world, *other).friends.erase(call.hero->id);
  return Result(1);
}

// Five friends, and one who would like to be.
void AddOldFriends(World& world, HeroRecord& hero) {
  // With fewer than six inhabitants there are fewer friends; a single one only asks, and with none
  // the loop does not run.
  auto neighbours = Inhabitants(world);
  world.random.Shuffle(neighbours);
  neighbours.resize(std::min<size_t>(neighbours.size(), 6));
  for (const HeroRecord* neighbour : neighbours)
    neighbour == neighbours.front() ? void(AskFriend(world, *neighbour, hero)) : Befriend(world, *neighbour, hero);
}

AT_START {
  AddCommands({
      {"/friend/get", ForHero(GetFriends)},
      {"/friend/get_request", ForHero(GetRequests)},
      {"/friend/request", ForHero(RequestFriend)},
      {"/friend/request_cancel", ForHero(CancelRequest)},
      {"/friend/accept", ForHero(AcceptFriend)},
      {"/friend/reject", ForHero(RejectFriend)},
      {"/friend/remove", ForHero(RemoveFriend)},
  });
  Whenever().seasoning.Add(AddOldFriends);
  Whenever().loading.Add([](World& world, HeroRecord& hero, ValueMap& map) {
    NoteSeen(world, hero);
    map["friends"] = ListFriends(world, hero);
  });
}

}  // namespace

// Drops requests in both directions, since each may have asked the other. No limit is checked
// here, so a caller that must respect it asks HasFullList first. Repeating it is harmless, because
// the lists are sets.
void Befriend(World& world, const HeroRecord& one, const HeroRecord& other) {
  DropRequest(world, &one, &other);
  DropRequest(world, &other, &one);
  KnownTo(world, one).friends.insert(other.id);
  KnownTo(world, other).friends.insert(one.id);
}

// Gives a copy, empty for a hero without a book. Deleted heroes may still be in it, as only
// KnownTo removes them.
std::set<int32_t> FriendsOf(const World& world, const HeroRecord& hero) {
  const auto* known = world.Peek<Acquaintances>(hero);
  return known ? known->friends : std::set<int32_t>();
}

bool HasAskedFriend(const World& world, const HeroRecord& hero, int32_t other_id) {
  const auto* known = world.Peek<Acquaintances>(hero);
  return known && known->asked.contains(other_id);
}

void NoteSeen(World& world, const HeroRecord& hero) { KnownTo(world, hero).last_seen = world.clock.Now(); }

int32_t LastSeen(const World& world, const HeroRecord& hero) {
  // Nothing is stored for inhabitants: their time is worked out from the hero and the day, between
  // an hour and two days back.
  if (world.IsInhabitant(hero)) return world.clock.Now() - FateOf(hero, world.clock.Day()).Range(kHour, 2 * kDay);
  const Acquaintances* known = world.Peek<Acquaintances>(hero);
  // A hero whose time was never noted counts as seen just now, so that past_sec is 0 and not the
  // time since 1970.
  return known && known->last_seen != 0 ? known->last_seen : world.clock.Now();
}

}  // namespace server
