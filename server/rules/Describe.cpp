/*
 * Turns a hero into a map, either whole for its own player or cut down to a list of permitted keys
 * for others.
 */
#include "server/rules/Describe.h"

#include "records/Player.h"
#include "server/Command.h"
#include "server/rules/Post.h"

namespace server {

engine::ValueMap Describe(World& world, HeroRecord& hero) {
  TradeSecondSkins(hero);  // in letters that are older than this rule
  // The map is made after the trade, so it shows the result, and before the hooks, which add their
  // own keys to it.
  engine::ValueMap map = hero.ToMap();
  Whenever().loading.Happen(world, hero, map);
  return map;
}

engine::ValueMap DescribeToOthers(const HeroRecord& hero) {
  // A key that isn't listed here stays hidden, so a new field of the hero is private until it is
  // added.
  static constexpr const char* kPublic[] = {
      "id",    "name", "class", "gender", "region",          "introduction",    "deco",    "skin_id",      "pet_id",
      "skins", "stat", "perks", "skills", "skill_quickslot", "collection_stat", "upgrade", "guild_member", "equipment"};
  const engine::ValueMap all = hero.ToMap();
  engine::ValueMap shown;
  for (const char* key : kPublic)
    if (const engine::Value* value = all.Find(key)) shown[key] = *value;
  return shown;
}

}  // namespace server
