// The collection book. Only the items that a hero has found are stored; the client gets an entry for every one.
#include "core/AtStart.h"
#include "core/EnumName.h"
#include "data/lookups/Collection.h"
#include "server/Command.h"
#include "tables/Item.h"

using engine::ValueMap;

namespace server {
namespace {

using CollectedItem = DBGame_tb_player_collection_item;

// Joins what a hero has found with the full list of collectible items, so that the client sees
// gaps too. Claiming a step of an item adds its exp to the matching group, and raising a group to
// its next level is a command of its own. The same list answers the get command and goes out when
// a hero loads.
engine::ValueList ListCollection(const HeroRecord& hero) {
  engine::ValueList entries;
  for (const auto& group : hero.collection_stat) {
    for (const int32_t item_id : CollectibleItems(group->item_type)) {
      const auto found = std::ranges::find(hero.collection_item, item_id, &CollectedItem::item_id);
      // A copy, so filling a gap here adds nothing to the hero's record.
      CollectedItem entry = found == hero.collection_item.end() ? CollectedItem() : **found;
      entry.item_id = item_id;
      entries.push_back(entry.ToMap());
    }
  }
  return entries;
}

// Sets the result to 1, so it is for successes only; refusals answer -1 without the groups.
ValueMap WithGroups(const HeroRecord& hero, ValueMap reply) {
  reply["result"] = 1;
  reply["collection_stat"] = ToList(hero.collection_stat);
  return reply;
}

Answer GetCollection(const Call& call) {
  return WithGroups(*call.hero, {{"collection_item", ListCollection(*call.hero)}});
}

Answer ClaimCollectionStep(const Call& call) {
  HeroRecord& hero = *call.hero;
  const auto found = std::ranges::find(hero.collection_item, call.Int("item_id"), &CollectedItem::item_id);
  if (found == hero.collection_item.end() || !CurrentStep(**found).CanClaim()) return Result(-1);
  CollectedItem& item = **found;
  const EItemType type = Table_Item_Base::GetItem(item.item_id)->_item_type;
  // Booty has no group of its own here: its exp goes to the Material group.
  for (const auto& group : hero.collection_stat)
    if (group->item_type == (type == EItemType::Booty ? EItemType::Material : type))
      group->exp += CurrentStep(item).exp;
  // Raised last, since the exp added above must come from the step that was checked and not from
  // the one after it.
  ++item.level;
  return WithGroups(hero, {{"collection_item", item.ToMap()}});
}

Answer RaiseCollectionGroup(const Call& call) {
  for (const auto& group : call.hero->collection_stat) {
    if (EnumName(group->item_type) != call.Text("group") || !CanLevelUp(*group)) continue;
    const CollectionLevel* next = NextCollectionLevel(*group);
    // At the highest level there is no next one, and the answer is -1 as for an unknown group.
    if (!next) break;
    group->level = next->_level;
    return WithGroups(*call.hero, {});
  }
  return Result(-1);
}

AT_START {
  AddCommands({
      {"/item/get_collection", ForHero(GetCollection)},
      {"/item/collection_item_grade_up", ForHero(ClaimCollectionStep)},
      {"/item/collection_stat_level_up", ForHero(RaiseCollectionGroup)},
  });
  Whenever().loading.Add(
      [](World&, HeroRecord& hero, ValueMap& map) { map["collection_item"] = ListCollection(hero); });
}

}  // namespace
}  // namespace server
