// The bags and what is worn: loading, moving, using up, sorting.
#include "core/AtStart.h"
#include "data/lookups/Quests.h"
#include "engine/value/Json.h"
#include "server/Command.h"
#include "server/rules/Bags.h"
#include "server/rules/Buffs.h"
#include "server/rules/Post.h"
#include "server/rules/Wealth.h"
#include "server/social/Shouts.h"
#include "tables/Item.h"

using engine::ValueList;
using engine::ValueMap;

namespace server {
namespace {

// Serves what a hero carries: it shows bags and equipment, uses items up, moves and heaps them,
// and points quick slots at them. A command finds its row by the id in the call, compares it with
// what the client believes is there where that matters, and then changes the hero's record in
// place. Moving and sorting change what rows hold, while the rows themselves stay in their
// containers. Refusals are mostly negative results, and CheckWearing guards what Wear puts on.
Answer GetBags(const Call& call) { return ValueMap{{"inventory", ToList(call.hero->inventory)}}; }
Answer GetEquipment(const Call& call) { return ValueMap{{"equipment", ToList(call.hero->equipment)}}; }

// The row that the call names, if it holds at least as many as the call counts.
BagRow* FindStack(const Call& call, std::string_view count_key) {
  BagRow* row = FindFilled(*call.hero, call.Int("id"));
  const int32_t count = call.Int(count_key);
  // A missing row, a count below 1 and a count above what is there all give null. Callers may
  // therefore Consume that same count without another check.
  return row && count > 0 && count <= row->item_count ? row : nullptr;
}

// ---- Using up ----

Answer Discard(const Call& call) {
  // Serves both "/item/discard" and "/item/remove_sold_item"; it only takes away and gives nothing
  // in return.
  BagRow* row = FindStack(call, "count");
  if (!row) return Result(-1);
  row->Consume(call.Int("count"));
  return Result(1);
}

Answer Use(const Call& call) {
  constexpr int32_t kNotNow = -1, kNotFound = -2;
  BagRow* row = FindStack(call, "item_count");
  if (!row || row->item_id != call.Int("item_id")) return Result(kNotFound);
  // Equipment is put on through Wear and never used up here.
  if (IsEquipment(row->item_id)) return Result(kNotNow);
  const int32_t count = call.Int("item_count");
  // Several items prolong the buff in one go: a value of 600 and a count of 3 give 1800. The value
  // is widened first, so the product is reckoned in 64 bits.
  if (const auto* boost = Table_Item_Buffs::GetItem(row->item_id))
    ProlongBuff(call.world, *call.hero, boost->_buff_id, int64_t{boost->_value[0]} * count);
  // Each megaphone used adds one paid shout to the hero's book.
  if (row->item_id == kMegaphone) call.world.Book<Shouts>(*call.hero).paid += count;
  NoteService(*call.hero, EQuestType::Item_Use, row->item_id);
  // Comes last, because the lines above still read the item id from the row.
  row->Consume(count);
  return Result(1);
}

// Only uses the scroll up; no effect of it is applied here.
Answer UseScroll(const Call& call) {
  BagRow* row = FindStack(call, "item_count");
  if (!row || !Table_Item_Scroll::GetItem(row->item_id)) return Result(-1);
  row->Consume(call.Int("item_count"));
  return Result(1);
}

// What finds no room comes by mail.
Answer OpenGiftBox(const Call& call) {
  constexpr int32_t kNoBox = -1, kBagsFull = -2;
  HeroRecord& hero = *call.hero;
  BagRow* box = FindFilled(hero, call.Int("id"));
  const std::vector<Item> items = box ? OpenBox(call.world.random, box->item_id, MeasureOf(hero)) : std::vector<Item>();
  // Also catches a missing row, for which the list is left empty, so `box` isn't null below.
  if (items.empty()) return CodedResult(kNoBox);
  // The last box of a row makes room by vanishing, but a heap of two or more keeps its row and
  // needs an empty one besides.
  if (box->item_count > 1 && !FirstEmptyRow(hero)) return CodedResult(kBagsFull);
  // Consumed before the giving, so that the row of a last box is free for what was in it.
  box->Consume(1);

  ValueList told;
  int32_t mailed = 0;
  for (const Item& item : items) {
    const bool is_given = Give(call.world, hero, item);
    if (!is_given) ++mailed;
    ValueMap entry = item.ToMap();
    entry["insert_inven"] = is_given ? 1 : 0;
    told.push_back(std::move(entry));
  }
  // The items go out as JSON text inside the reply, not as a list.
  return CodedResult(1, {{"items", engine::WriteJson(told)}, {"count_mail", mailed}});
}

// ---- Moving ----

// 1 if the hero may put the item on in that place; else the code of the refusal.
int32_t CheckWearing(const HeroRecord& hero, int32_t item_id, const DBGame_tb_player_equipment& place) {
  constexpr int32_t kLevel = -1, kAttributes = -2, kClass = -4, kWrongPlace = -5;
  const auto* item = Table_Item_Base::GetItem(item_id);
  // `item` is read only after IsEquipment has accepted the id; keep that order, as the lookup may
  // find nothing.
  if (!IsEquipment(item_id) || item->_item_type != KindWornAt(place.equip_id)) return kWrongPlace;
  if (!IsForClass(item_id, hero.player_class)) return kClass;
  if (hero.stat->level < item->_equip_level) return kLevel;
  // Attributes are tested last, so a hero who fails several tests hears of place, class or level
  // first.
  return MeetsNeeds(*item, StatsOf(*hero.stat)) ? 1 : kAttributes;
}

Answer Wear(const Call& call) {
  constexpr int32_t kNotFound = -3;
  const auto row = call.hero->inventory.Find(call.Int("from"));
  const auto place = call.hero->equipment.Find(call.Int("to"));
  // Both sides must hold what the client thinks they hold, 0 standing for an empty place.
  if (!row || !place || row->item_id != call.Int("from_item_id") || place->item_id != call.Int("to_item_id"))
    return Result(kNotFound);
  // An empty row passes unchecked: swapping it with a filled place is how a piece is taken off.
  if (const int32_t code = row->item_id == 0 ? 1 : CheckWearing(*call.hero, row->item_id, *place); code != 1)
    return Result(code);
  BagRow::Swap(row.get(), place.get());
  // Whatever is worn becomes vested, and a place left empty loses the mark.
  place->vested = place->item_id != 0;
  return Result(1);
}

Answer ChangePosition(const Call& call) {
  const auto& bags = call.hero->inventory;
  return Result(SwapAsTold(call, bags.Find(call.Int("from")).get(), bags.Find(call.Int("to")).get()) ? 1 : -1);
}

// Fills `to` up from `from`.
void Heap(BagRow& from, BagRow& to) {
  // Moves what fits, but no more than there is. If a stack holds 100, with 90 in `to` and 30 in
  // `from`, 10 move and 20 stay. A `to` that is over its size takes 0 instead of giving some back.
  const int32_t moved = std::clamp(StackSize(to.item_id) - to.item_count, 0, from.item_count);
  to.item_count += moved;
  from.Consume(moved);
}

Answer CombineStacks(const Call& call) {
  BagRow* from = FindFilled(*call.hero, call.Int("from"));
  BagRow* to = FindFilled(*call.hero, call.Int("to"));
  // A row can't be heaped onto itself, since Heap would add to it and then consume the same items.
  if (!from || !to || from == to) return Result(-1);
  if (from->item_id != to->item_id) return Result(-2);
  Heap(*from, *to);
  return Result(1);
}

// Heaps what is alike, and orders it by kind, the best first.
Answer SortBags(const Call& call) {
  // Stacks are gathered as copies while the rows are emptied, then sorted and written back from
  // the first row on.
  std::vector<BagRow> stacks;
  for (const auto& [id, row] : call.hero->inventory) {
    for (BagRow& stack : stacks)
      if (stack.item_id == row->item_id && stack.vested == row->vested) Heap(*row, stack);
    // Only what the earlier stacks couldn't take is kept as a stack of its own. Rows that are
    // empty, or were emptied by the heaping, add none.
    if (row->item_id != 0) stacks.push_back(*row);
    row->Discard();
  }
  // Level and rarity are negated so that higher ones come first within a kind. Being stable, the
  // sort leaves equal stacks in the order of the bags.
  std::ranges::stable_sort(stacks, {}, [](const BagRow& stack) {
    // An item missing from the table sorts by default values instead of stopping the sort. It is
    // static because `item` may refer to it.
    static const Table_Item_Base::Values kUnknown{};
    const auto* found = Table_Item_Base::GetItem(stack.item_id);
    const auto& item = found ? *found : kUnknown;
    return std::tuple(item._item_type, -item._item_level, -static_cast<int32_t>(item._rarity), stack.item_id);
  });
  auto row = call.hero->inventory.begin();
  // `row` can't run past the end, as each row has added at most one stack.
  for (const BagRow& stack : stacks) PutInto(*(row++)->second, ItemIn(stack));
  return Result(1);
}

Answer ToggleTransferable(const Call& call) {
  BagRow* row = FindFilled(*call.hero, call.Int("inven_id"));
  // Only rows with options have the mark to toggle; anything else is answered with an error.
  if (!row || !row->item_options) return Error("no equipment");
  row->item_options->transferable = !row->item_options->transferable;
  return Result(ValueList{row->ToMap()});
}

// ---- Quick slots ----

DBGame_tb_player_quickslot* FindQuickslot(const Call& call, std::string_view key) {
  // `key` is the name of the parameter that holds the slot's id, as the swap needs both "from" and
  // "to".
  const auto found = std::ranges::find(call.hero->quickslot, call.Int(key), &DBGame_tb_player_quickslot::id);
  return found == call.hero->quickslot.end() ? nullptr : found->get();
}

Answer SwapQuickslots(const Call& call) {
  return Result(DBGame_tb_player_quickslot::Swap(FindQuickslot(call, "from"), FindQuickslot(call, "to")) ? 1 : -1);
}

// A slot stores the id of a row, not of an item, and the two flags tell whether that row is in the
// bags or among the equipment. Resetting is the same step with 0 and neither flag.
ValueMap PointQuickslot(DBGame_tb_player_quickslot* slot, int32_t row_id, bool in_bags, bool is_worn) {
  if (!slot) return Result(-1);
  slot->item_id = row_id;
  slot->in_inventory = in_bags;
  slot->in_equipments = is_worn;
  return Result(1);
}

Answer ResetQuickslot(const Call& call) { return PointQuickslot(FindQuickslot(call, "from"), 0, false, false); }

Answer PointQuickslotAtBags(const Call& call) {
  const BagRow* row = FindFilled(*call.hero, call.Int("from"));
  return row ? PointQuickslot(FindQuickslot(call, "to"), row->id, true, false) : Result(-1);
}

Answer PointQuickslotAtEquipment(const Call& call) {
  const auto place = call.hero->equipment.Find(call.Int("from"));
  return place ? PointQuickslot(FindQuickslot(call, "to"), place->id, false, true) : Result(-1);
}

AT_START {
  AddCommands({
      {"/inventory/get", ForHero(GetBags)},
      {"/equipment/get", ForHero(GetEquipment)},
      {"/item/discard", ForHero(Discard)},
      {"/item/remove_sold_item", ForHero(Discard)},
      {"/item/use", ForHero(Use)},
      {"/item/use_scroll", ForHero(UseScroll)},
      {"/itembox/use", ForHero(OpenGiftBox)},
      {"/item/wear", ForHero(Wear)},
      {"/item/change_position", ForHero(ChangePosition)},
      {"/item/combine", ForHero(CombineStacks)},
      {"/item/ordering", ForHero(SortBags)},
      {"/itamstore/toggle_transferble", ForHero(ToggleTransferable)},
      {"/quickslot/swap", ForHero(SwapQuickslots)},
      {"/quickslot/reset", ForHero(ResetQuickslot)},
      {"/item/inven_set_to_quickslot", ForHero(PointQuickslotAtBags)},
      {"/item/equip_set_to_quickslot", ForHero(PointQuickslotAtEquipment)},
  });
}

}  // namespace
}  // namespace server
