// A hero's attributes, achievements, skins and lasting buffs.
#include "core/AtStart.h"
#include "core/ScriptExtensions.h"
#include "data/lookups/Missions.h"
#include "server/Command.h"
#include "server/rules/Buffs.h"
#include "server/rules/Post.h"
#include "server/rules/Wealth.h"
#include "tables/Buff.h"
#include "tables/Item.h"

using engine::ValueMap;

namespace server {
namespace {

// ---- Attributes ----

Answer SpendStatPoints(const Call& call) {
  using Stat = DBGame_tb_player_stat;
  constexpr std::pair<const char*, int32_t Stat::*> kAttributes[] = {
      {"str", &Stat::strength}, {"dex", &Stat::dexterity},    {"int", &Stat::intelligence},
      {"wis", &Stat::wisdom},   {"con", &Stat::constitution}, {"luk", &Stat::luck}};
  // The points are dealt out on a copy, which goes back to the hero only after all six keys have
  // passed. A refusal at a later key thus leaves nothing half spent.
  Stat stat = *call.hero->stat;
  for (const auto& [key, attribute] : kAttributes) {
    const int32_t points = call.Int(key);
    // What remains shrinks with each key, so the six are judged together: with 5 points left,
    // "str" 3 leaves 2, and "dex" 3 is then refused. Negative counts are refused because they
    // would take points out of an attribute and raise what remains.
    if (points < 0 || points > stat.remain_stat) return Result(-1);
    stat.remain_stat -= points;
    stat.total_stat += points;
    stat.*attribute += points;
  }
  *call.hero->stat = stat;
  return Result(1);
}

Answer GetStat(const Call& call) { return Result(call.hero->stat->ToMap()); }

Answer GetStatByName(const Call& call) {
  const HeroRecord* hero = call.world.PeekHero(call.Words("player_name", 32));
  return hero ? Result(hero->stat->ToMap()) : Error("no such hero");
}

// ---- Achievements ----

Lifetime& CurrentLifetime(const Call& call) {
  Lifetime& lifetime = call.world.Book<Lifetime>(*call.hero);
  // The level belongs to the hero's stat, so it is copied in anew on each call. An achievement
  // judged by it would otherwise lag behind until something else wrote it.
  lifetime.done.stat_level = call.hero->stat->level;
  return lifetime;
}

Answer GetLifetime(const Call& call) {
  const Lifetime& lifetime = CurrentLifetime(call);
  return ValueMap{{"playing_stat", lifetime.done.ToMap()}, {"playing_stat_reward", lifetime.claimed.ToMap()}};
}

Answer ClaimAchievement(const Call& call) {
  auto& [done, claimed] = CurrentLifetime(call);
  const int32_t type = call.Int("type");
  const std::optional<Achievement> achievement = AchievementOf(type, done, claimed);
  // A type without an achievement answers 0; one with no further step, or with a step that can't
  // be claimed yet, answers -1.
  if (!achievement) return Result(0);
  const auto& [value, steps] = *achievement;
  const AchievementStepRow* step = NextAchievementStep(type, steps);
  if (!step || !CanClaim(*step, value, steps)) return Result(-1);
  // The count is a reference within the achievement, which is why it can be raised through a const
  // binding and outlives this call. Each call claims one step, and the next call looks for a step
  // from the raised count.
  ++steps;
  SendLetter(call.world, call.hero->id, Letter::Achievement,
             {MakeItem(call.world.random, step->_reward_item_id, step->_reward_item_count)});
  return Result(1);
}

// ---- Skins ----

Answer GetSkins(const Call& call) { return Result(ToList(call.hero->skins)); }

Answer WearSkin(const Call& call) {
  const int32_t skin_id = call.Int("skin_id");
  // Skin 0 needs no owning; any other number must be among the hero's skins.
  if (skin_id != 0 && std::ranges::count(call.hero->skins, skin_id, &DBGame_tb_player_skin::skin_id) == 0)
    return Error("not owned");  // the client would wear it after any "result"
  call.hero->skin_id = skin_id;
  return Result(1);
}

// ---- Buffs ----

ValueMap DescribeBuff(const World& world, const HeroRecord& hero, int32_t buff_id, const LastingBuffs::Buff& buff) {
  // A hero has at most one buff of each kind, so the buff's number also serves as the number of
  // the entry.
  ValueMap map{{"id", buff_id}, {"player_id", hero.id}, {"buff_id", buff_id}};
  // The keys count from 1: the first value is "buff_value1". KeepBuff reads its values by the same
  // keys.
  for (size_t i = 0; i < buff.values.size(); ++i) map["buff_value" + std::to_string(i + 1)] = buff.values[i];
  map["remain_seconds"] = buff.SecondsLeft(world.clock);
  return map;
}

// The others stay on their page: they run again when a clock that is ahead is put right.
auto RunningBuffs(const World& world, const HeroRecord& hero) {
  const LastingBuffs* known = world.Peek<LastingBuffs>(hero);
  // This is a copy, so the erasing below doesn't touch the hero's page. A hero without such a page
  // gets an empty map.
  auto buffs = known ? known->buffs : std::map<int32_t, LastingBuffs::Buff>();
  std::erase_if(buffs, [&](const auto& buff) { return buff.second.SecondsLeft(world.clock) == 0; });
  return buffs;
}

engine::ValueList ListBuffs(const World& world, const HeroRecord& hero) {
  engine::ValueList list;
  for (const auto& [buff_id, buff] : RunningBuffs(world, hero))
    list.push_back(DescribeBuff(world, hero, buff_id, buff));
  return list;
}

Answer GetBuffs(const Call& call) { return Result(ListBuffs(call.world, *call.hero)); }

Answer GetBuff(const Call& call) {
  // The map has to be kept in a local, since the iterator found in it is used until the reply is
  // made. A buff that has run out is missing here, just like one he never had.
  const auto buffs = RunningBuffs(call.world, *call.hero);
  const auto found = buffs.find(call.Int("buff_id"));
  if (found == buffs.end()) return Error("no such buff");
  return Result(DescribeBuff(call.world, *call.hero, found->first, found->second));
}

// Keeps a buff for the client, for a day at most. The boosts are only the server's to give.
Answer KeepBuff(const Call& call) {
  constexpr int32_t kOverwrite = 1, kAddTime = 2;
  const auto* row = Table_Buff::GetItem(call.Int("buff_id"));
  const int32_t mode = call.Int("mode"), seconds = call.Int("seconds");
  const EBufKind kind = row ? KindOf(row->_type) : EBufKind::None;
  const bool is_ours = kind == EBufKind::Boost || kind == EBufKind::Helper;
  // An unknown buff has no row and so gets the kind None above; it is refused here, before the row
  // is used.
  if (!row || is_ours || seconds < 1 || seconds > kDay) return CodedResult(-1);
  // Overwriting drops the old entry first, so nothing of its time is left to prolong. Adding time
  // keeps it. Any other mode starts the buff only if it isn't running.
  if (mode == kOverwrite)
    call.world.Book<LastingBuffs>(*call.hero).buffs.erase(row->_key);
  else if (mode != kAddTime && RunningBuffs(call.world, *call.hero).contains(row->_key))
    return CodedResult(-1);
  LastingBuffs::Buff& buff = ProlongBuff(call.world, *call.hero, row->_key, seconds);
  // The values are taken from the call in every mode, even if only time is added.
  for (size_t i = 0; i < buff.values.size(); ++i)
    buff.values[i] = ScriptExtensions::AsFloat(call.Text("buff_value" + std::to_string(i + 1)));
  return Result(DescribeBuff(call.world, *call.hero, row->_key, buff));
}

// Only the lookup by name does without ForHero, as it finds its hero itself; the other handlers
// all use the hero of the call.
AT_START {
  AddCommands({
      {"/player/stat/add", ForHero(SpendStatPoints)},
      {"/stat", ForHero(GetStat)},
      {"/stat_by_name", GetStatByName},
      {"/player/playing_stat", ForHero(GetLifetime)},
      {"/player/playing_stat_claim_reward", ForHero(ClaimAchievement)},
      {"/skins", ForHero(GetSkins)},
      {"/skin/set", ForHero(WearSkin)},
      {"/buff", ForHero(GetBuffs)},
      {"/buff/get", ForHero(GetBuff)},
      {"/buff/set", ForHero(KeepBuff)},
  });
  Whenever().loading.Add([](World& world, HeroRecord& hero, ValueMap& map) { map["buffs"] = ListBuffs(world, hero); });
}

}  // namespace
}  // namespace server
