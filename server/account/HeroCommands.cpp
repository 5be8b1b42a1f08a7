/*
 * Takes a hero from its creation through its choice and its changes to its deletion. The commands
 * that create, choose and delete work on the account and look for the hero among its own, while
 * those wrapped in ForHero work on call.hero. Handlers make their checks and take the payment
 * before they change the hero, and answer a refusal with a code or an empty map. What the client
 * must know at loading is added through Whenever().
 */
#include "core/AtStart.h"
#include "core/ScriptExtensions.h"
#include "data/lookups/Prices.h"
#include "data/records/RecordReader.h"
#include "enums/Combat.h"
#include "records/Account.h"
#include "records/Quest.h"
#include "server/Command.h"
#include "server/rules/Bags.h"
#include "server/rules/Describe.h"
#include "server/rules/NewHero.h"
#include "server/rules/Post.h"
#include "server/rules/Wealth.h"
#include "tables/Character.h"
#include "tables/World.h"

using engine::ValueMap;

namespace server {
namespace {

constexpr size_t kLongestName = 16, kLongestIntroduction = 500;  // letters

Answer GetHeroes(const Call& call) { return ValueMap{{"players", ToList(call.account.heroes)}}; }

// ---- Creating ----

// Each place takes only a part that is made for it.
void Dress(HeroRecord& hero, const Call& call) {
  int32_t place = 0;
  for (int32_t* worn : hero.deco->Places()) {
    // The place is counted up before it is used, so the first one is read from "deco1" and takes
    // only a part whose _parts is 1. An unknown key, or a part for another place, leaves what is
    // worn there.
    const auto* part = Table_Character_Customizing::GetItem(call.Int("deco" + std::to_string(++place)));
    if (part && part->_parts == static_cast<ECharPartsType>(place)) *worn = part->_key;
  }
  if (const int32_t gender = call.Int("gender"); gender == 1 || gender == 2) hero.gender = gender;
}

// What the first missions take for granted: a weapon in the hand, a few potions, and the price of more.
void Outfit(World& world, HeroRecord& hero) {
  const bool is_knight = hero.player_class == static_cast<int32_t>(EClass::Knight);
  // This must come before the potions are put in, or they would be discarded as well.
  for (const auto& [id, row] : hero.inventory) row->Discard();
  // The first piece of equipment takes the weapon, so the hero must already have its equipment
  // when it gets here.
  PutInto(*hero.equipment.begin()->second, MakePlainItem(is_knight ? 11000 /* a sword */ : 11010 /* a staff */, 1));
  PutIntoBags(hero, MakePlainItem(1001 /* Small Red Potion */, 3));
  AddGold(world, hero, 300);
}

Answer CreateHero(const Call& call) {
  constexpr int32_t kNoSlot = -1, kNameTaken = -1;
  const std::string name = call.Text("player_name");
  const auto hero_class = static_cast<EClass>(call.Int("choiceclass"));
  // An account with a player_slot of 3 and three heroes is refused. Nothing is made until all four
  // checks have passed.
  if (std::ssize(call.account.heroes) >= call.account.record->player_slot) return Result(kNoSlot);
  if (hero_class != EClass::Knight && hero_class != EClass::Wizard) return Result(0);
  if (!IsFitName(name, kLongestName)) return Result(0);
  // Both codes are -1, so they are told apart by where they stand: a taken name is result 0 with
  // error -1, a lack of slots is result -1.
  if (call.world.IsNameTaken(name)) return ValueMap{{"result", 0}, {"error", kNameTaken}};

  HeroRecord& hero = AddNewHero(call.world, call.account, name, hero_class);
  Dress(hero, call);
  AddAnswersOfClass(*hero.stat, hero_class);
  AddInbornSkills(call.world, hero);
  Outfit(call.world, hero);
  SendLetter(call.world, hero.id, Letter::Welcome,
             {{kGold, 200}, {1001 /* Small Red Potion */, 10}, {1011 /* Small Blue Potion */, 5}, {1301 /* Oil */, 3}});
  return Result(hero.id);
}

Answer DeleteHero(const Call& call) {
  const auto hero = call.account.heroes.Find(call.Int("player_id"));
  // The id is looked up among the account's own heroes, and the unique_id must fit as well, so a
  // wrong id alone deletes nothing.
  if (!hero || hero->unique_id != call.Text("unique_id")) return Result(0);
  // Whoever listens for deletions is told while the hero and its pages are still in the world.
  Whenever().deletion.Happen(call.world, *hero);
  call.world.RemoveHero(hero->id);
  // No hero is chosen any more, or the account would go on naming one that is gone.
  if (call.account.record->player_id == hero->id) call.account.record->player_id = 0;
  return Result(1);
}

// ---- Choosing ----

// The choice comes enciphered, so that nobody on the way can change it.
int32_t ReadChoice(const Call& call) {
  return ScriptExtensions::AsInt(TextOf(call.Deciphered("player_id"), "player_id"));
}

Answer SelectHero(const Call& call) {
  const auto hero = call.account.heroes.Find(ReadChoice(call));
  if (!hero) return ValueMap();
  call.account.record->player_id = hero->id;
  // The first choice of a day adds one to stat_login; choosing the same hero again that day adds
  // nothing.
  if (call.world.IsFirstToday(hero->id, "login")) ++call.world.Book<Lifetime>(*hero).done.stat_login;
  // The new token must reach the client with this answer, since the old one then serves only to
  // hear the last answer again.
  return ValueMap{{"id", hero->id}, {"token", call.world.RenewToken(call.account)}};
}

Answer GetHero(const Call& call) {
  const int32_t id = call.Int("player_id");
  // FindHero would find anybody's hero, so the account's own list is asked first.
  if (!call.account.heroes.Find(id)) return ValueMap();
  return ValueMap{{"player", Describe(call.world, *call.world.FindHero(id))}};
}

Answer ViewHero(const Call& call) {
  // This may be anybody's hero. It is only looked at, and told by way of DescribeToOthers.
  const HeroRecord* hero = call.world.PeekHero(call.Int("player_id"));
  return hero ? ValueMap{{"player", DescribeToOthers(*hero)}} : ValueMap();
}

// ---- Changing ----

Answer CustomizeHero(const Call& call) {
  // A hero without all its looks cannot play until it has them, and so pays nothing.
  const bool is_complete = std::ranges::count(call.hero->GetDeco(), 0) == 0;
  if (is_complete && !SpendGold(call.world, *call.hero, Prices::kTailor)) return Result(-1);
  Dress(*call.hero, call);
  return Result(1);
}

// A hero can be renamed once for each scroll in its bags.
void TellRenamesLeft(World&, HeroRecord& hero, ValueMap& map) {
  int64_t scrolls = 0;
  // With two scrolls of one kind and one of another, the client is told 3.
  for (const int32_t scroll : Prices::kNewName) scrolls += CountInBags(hero, scroll);
  map["change_name_count"] = scrolls;
}

Answer RenameHero(const Call& call) {
  const std::string name = call.Text("new_name");
  if (!IsFitName(name, kLongestName)) return Result(0);
  if (call.world.IsNameTaken(name)) return Result(-1);
  // The search stops at the first kind of scroll that can be taken, so a new name costs one scroll
  // even if the bags hold several kinds. It comes after the checks of the name, so a refused name
  // costs none.
  if (std::ranges::none_of(Prices::kNewName, [&](int32_t scroll) { return TakeFromBags(*call.hero, scroll, 1); }))
    return Result(-2);
  call.hero->name = name;
  return Result(1);
}

Answer WriteIntroduction(const Call& call) {
  call.hero->introduction = call.Words("introduction", kLongestIntroduction);
  return Result(1);
}

Answer SetRegion(const Call& call) {
  if (!Table_World::GetItem(call.Int("region"))) return Result(0);
  call.hero->region = call.Int("region");
  return Result(1);
}

Answer CompleteTutorial(const Call& call) {
  // The exchange sets the flag and tells what it was before. The first call goes on to the gifts;
  // a later one gets the same answer but no second gift.
  if (std::exchange(call.hero->tutorial_complete, true)) return Result(1);
  AddGold(call.world, *call.hero, 5000);
  Give(call.world, *call.hero, MakePlainItem(1151 /* Lucky Acorn */, 10));
  return Result(1);
}

AT_START {
  AddCommands({
      {"/players", GetHeroes},
      {"/player/create_v3", CreateHero},
      {"/player/delete", DeleteHero},
      {"/player/select_v2", SelectHero},
      {"/player/get", GetHero},
      {"/player/select_view", ViewHero},
      {"/player/customize", ForHero(CustomizeHero)},
      {"/player/change_name", ForHero(RenameHero)},
      {"/player/write_introduction", ForHero(WriteIntroduction)},
      {"/player/region", ForHero(SetRegion)},
      {"/player/tutorial/complete", ForHero(CompleteTutorial)},
  });
  Whenever().loading.Add(TellRenamesLeft);
}

}  // namespace
}  // namespace server
