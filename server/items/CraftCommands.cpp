// Items into other items: taking apart, producing, fusing, red soulstones.
#include "core/AtStart.h"
#include "data/lookups/Production.h"
#include "data/lookups/Quests.h"
#include "data/lookups/Rows.h"
#include "data/records/ClearCounters.h"
#include "data/records/ItemOptions.h"
#include "engine/value/Numbers.h"
#include "records/Quest.h"
#include "server/Command.h"
#include "server/items/Piece.h"
#include "server/rules/Wealth.h"

using engine::ValueMap;

namespace server {
namespace {

// The rows that "inven_uid1" and so on name, each once. Ids below 1 stand for none.
std::vector<int32_t> NamedRows(const Call& call, int32_t most) {
  std::vector<int32_t> rows;
  // With `most` at 5 this reads "inven_uid1" to "inven_uid5". Gaps don't end the search, and the
  // order is kept, which matters to Fuse: its product goes into the row named first.
  for (int32_t place = 1; place <= most; ++place) {
    const int32_t row_id = call.Int("inven_uid" + std::to_string(place));
    // Dropping repeats keeps one piece from being counted, or destroyed, twice.
    if (row_id > 0 && std::ranges::count(rows, row_id) == 0) rows.push_back(row_id);
  }
  return rows;
}

// ---- Taking apart ----

using Remains = DBGame_tb_player_disassembled_item;

void AddRemains(World& world, HeroRecord& hero, int32_t item_id, int32_t count) {
  // Lets callers pass an amount that may be 0, such as the reinforce level of a piece never
  // reinforced.
  if (count < 1) return;
  auto& remains = hero.disassembled_items;
  auto heap = std::ranges::find(remains, item_id, &Remains::item_id);
  if (heap == remains.end()) {
    // There is one heap for each item id. The iterator is taken anew, because inserting may make
    // the old one invalid.
    heap = remains.insert(heap, std::make_shared<Remains>());
    (*heap)->id = world.NextId();
    (*heap)->player_id = hero.id;
    (*heap)->item_id = item_id;
  }
  (*heap)->item_count += count;
}

Answer Disassemble(const Call& call) {
  constexpr int32_t kNotFound = -1, kNoEquipment = -2, kNothingNamed = -3;
  constexpr int32_t kLevelsForMoreDust = 10;
  HeroRecord& hero = *call.hero;
  const std::vector<int32_t> rows = NamedRows(call, 5);
  if (rows.empty()) return Result(kNothingNamed);
  // Every row is checked before the first piece is destroyed, so one bad id leaves all of them
  // whole. A filled row without a piece gives kNoEquipment, anything else kNotFound.
  for (const int32_t row_id : rows)
    if (!Piece::InBags(hero, row_id)) return Result(FindFilled(hero, row_id) ? kNoEquipment : kNotFound);

  for (const int32_t row_id : rows) {
    // Found for certain: the loop above has checked each row, and no row is named twice, so none
    // has been destroyed before its turn.
    const Piece piece = *Piece::InBags(hero, row_id);
    // The division drops the remainder: a piece of level 35 gives 1 to 2 + 3 = 5 dust.
    const int32_t dust = call.world.random.RangeInclusive(1, 2 + piece.item._item_level / kLevelsForMoreDust);
    AddRemains(call.world, hero, DustOf(piece.item), dust);
    // One splinter for each reinforce level.
    AddRemains(call.world, hero, kSteelSplinters, piece.options.reinforce_level);
    // Destroyed last, after its item and options have been read.
    piece.destroy();
  }
  NoteService(hero, EQuestType::Item_Disassemble);
  return ValueMap{{"result", 1}, {"items", ToList(hero.disassembled_items)}};
}

Answer TakeRemains(const Call& call) {
  auto& remains = call.hero->disassembled_items;
  const auto heap = std::ranges::find(remains, call.Int("uid"), &Remains::id);
  if (heap == remains.end()) return Result(-1);
  // A heap is taken whole or not at all.
  if (!HasRoom(*call.hero, ItemIn(**heap))) return Result(-2);
  Give(call.world, *call.hero, ItemIn(**heap));
  // Erased only after the giving, which still reads from the heap.
  remains.erase(heap);
  return Result(1);
}

Answer ClearRemains(const Call& call) {
  call.hero->disassembled_items.clear();
  return Result(1);
}

// ---- Producing ----

constexpr int32_t kSpoiled = -4;

// Takes gold and materials; or nothing, and gives the refusal.
std::optional<int32_t> PayForProduction(const Call& call, const Recipe* recipe, int32_t times) {
  constexpr int32_t kLevelTooLow = -1, kLacksMaterials = -2, kUnknown = -3, kBagsFull = -5, kTooDear = -6;
  constexpr int32_t kMostAtOnce = 9999;
  HeroRecord& hero = *call.hero;
  // Catches an unknown recipe, so callers may dereference it once there is no refusal.
  if (!recipe || times < 1 || times > kMostAtOnce) return kUnknown;
  if (hero.stat->produce_level < recipe->_level) return kLevelTooLow;
  const std::vector<ItemCount> materials = MaterialsOf(*recipe, times);
  if (!HasInBags(hero, materials)) return kLacksMaterials;
  // Judged while the materials are still in the bags, so room that they would free doesn't count.
  if (!HasRoom(hero, Item{recipe->_key, recipe->_product_count * times})) return kBagsFull;
  // The last check, because it already takes the gold. The cost is reckoned in 64 bits: 9999 times
  // 1,000,000 gold is 9,999,000,000, too much for 32.
  if (!SpendGold(call.world, hero, int64_t{recipe->_need_gold} * times)) return kTooDear;
  // Can't fall short, as HasInBags has found the materials for all the attempts together.
  for (const ItemCount& material : materials) TakeFromBags(hero, material.item_id, material.count);
  // One deed for each call, however many items it asks for.
  CountDeed(hero, Deed::Producing);
  return std::nullopt;
}

// One learns by spoiling things, too.
void Practise(DBGame_tb_player_stat& stat, const Recipe& recipe) {
  using Levels = Table_Item_Production_Production_Level_Exp;
  if (const auto* lesson = Table_Item_Production_Material_Exp::GetItem(recipe._level)) stat.produce_exp += lesson->_exp;
  // One lesson may raise several levels. At level 4 with 250 exp, if level 5 needs 100 and level 6
  // needs 200, the hero reaches level 5 with 150 left and stops there.
  while (const auto* next = Levels::GetItem(stat.produce_level + 1)) {
    stat.produce_exp_max = next->_exp;
    if (stat.produce_exp < next->_exp) return;
    stat.produce_exp -= next->_exp;
    ++stat.produce_level;
  }
  // Reached only when the table has no further level; the exp then stops at the last maximum
  // instead of growing on.
  stat.produce_exp = std::min(stat.produce_exp, stat.produce_exp_max);
}

// Gives the rows into which the product went: none when it was spoiled.
std::vector<BagRow*> TryProduction(const Call& call, const Recipe& recipe) {
  HeroRecord& hero = *call.hero;
  engine::Random& random = call.world.random;
  // Comes before the draw, so that a spoiled attempt teaches as much as a good one. The count of
  // productions below includes both as well.
  Practise(*hero.stat, recipe);
  ++call.world.Book<Lifetime>(hero).done.stat_produce;
  // With a ratio of 70, a draw of 69 succeeds and one of 70 spoils the product. The materials are
  // gone either way.
  if (random.Range(0, 100) >= recipe._success_ratio) return {};
  Item product = MakeItem(random, recipe._key, recipe._product_count);
  product.vested = recipe._vested != 0;
  // Only products with options carry the maker's name, and a drawn option where DrawOption gives
  // one.
  if (product.options) {
    product.options->maker = hero.name;
    if (auto option = DrawOption(random, product.id))
      product.options->produce_options->produceOptions.push_back(option);
  }
  Collect(hero, product.id, product.count);
  return PutIntoBags(hero, product);
}

// An attempt counts for the guide mission and the quest even when the product is spoiled;
// ProduceMany wants at least one success.
Answer ProduceOne(const Call& call) {
  const Recipe* recipe = Table_Item_Production::GetItem(call.Int("item_id"));
  if (const auto refusal = PayForProduction(call, recipe, 1)) return Result(*refusal);
  const std::vector<BagRow*> rows = TryProduction(call, *recipe);
  ++call.hero->guide_mission->mission_produce;
  NoteService(*call.hero, EQuestType::Item_Make);
  return ValueMap{{"result", rows.empty() ? kSpoiled : 1}, {"items", ToList(rows)}, {"stat", call.hero->stat->ToMap()}};
}

Answer ProduceMany(const Call& call) {
  HeroRecord& hero = *call.hero;
  const Recipe* recipe = Table_Item_Production::GetItem(call.Int("item_id"));
  const int32_t times = call.Int("produce_count");
  if (const auto refusal = PayForProduction(call, recipe, times)) return Result(*refusal);
  bool made_any = false;
  // `|=` always evaluates its right side, so every paid attempt is made. With `||` they would stop
  // at the first success.
  for (int32_t left = times; left > 0; --left) made_any |= !TryProduction(call, *recipe).empty();
  if (made_any) {
    // One success is enough to count all the attempts, spoiled ones included.
    hero.guide_mission->mission_produce += times;
    NoteService(hero, EQuestType::Item_Make);
  }
  // Lists the whole bags, whereas ProduceOne lists only the rows that the product went into.
  return ValueMap{{"result", made_any ? 1 : kSpoiled}, {"items", ToList(hero.inventory)}, {"stat", hero.stat->ToMap()}};
}

// ---- Fusing ----

// Draws a piece for the hero's class whose level is up to ten above `level`, or else as near to that as there is. It is
// none of those that were melted for it.
int32_t DrawFused(const Call& call, EEquipRarity rarity, int32_t level, const std::vector<Piece>& melted) {
  const auto is_new = [&](int32_t key) {
    return std::ranges::none_of(melted, [key](const Piece& piece) { return piece.item._key == key; });
  };
  // The map is ordered, so its first entry holds the nearest pieces. For level 40, levels 40 to 50
  // have distance 0, 52 has 2 and 37 has 3.
  std::map<int32_t, std::vector<int32_t>> by_distance;
  for (const auto* item : Table_Item_Base::_list)
    if (item->_rarity == rarity && IsEquipment(item->_key) && IsForClass(item->_key, call.hero->player_class) &&
        is_new(item->_key))
      by_distance[std::abs(item->_item_level - std::clamp(item->_item_level, level, level + 10))].push_back(item->_key);
  // 0 means that no piece qualifies, which Fuse answers with kFailed.
  return by_distance.empty() ? 0 : DrawOne(by_distance.begin()->second, call.world.random);
}

// Turns `count` pieces of one rarity, which `fits`, into one that is a grade rarer, up to a legend. It costs a red
// soulstone for each of their levels.
ValueMap Fuse(const Call& call, int32_t count, bool (*fits)(const Table_Item_Base::Values&)) {
  constexpr int32_t kNotFound = -1, kUnlike = -2, kUnfit = -3, kLacksRedSoulStones = -4, kFailed = -5;
  HeroRecord& hero = *call.hero;
  const std::vector<int32_t> rows = NamedRows(call, count);
  std::vector<Piece> pieces;
  for (const int32_t row_id : rows)
    if (const auto piece = Piece::InBags(hero, row_id)) pieces.push_back(*piece);
  // Too few names, a repeated one, or a row without a piece all end here.
  if (std::ssize(pieces) != count) return CodedResult(kNotFound);

  const EEquipRarity rarity = pieces.front().item._rarity;
  int32_t levels = 0;
  for (const Piece& piece : pieces) {
    if (!fits(piece.item)) return CodedResult(kUnfit);
    if (piece.item._rarity != rarity) return CodedResult(kUnlike);
    // The sum serves twice: as the price in red soulstones and for the average level of the
    // product.
    levels += piece.item._item_level;
  }
  // Legends stay legends, as the next grade is capped. The average is rounded: five pieces with
  // 162 levels in all give 32.4, so 32.
  const int32_t fused =
      DrawFused(call, std::min(static_cast<EEquipRarity>(static_cast<int32_t>(rarity) + 1), EEquipRarity::Legend),
                engine::ToInt32(engine::RoundToEven(static_cast<double>(levels) / count)), pieces);
  // The draw comes before the payment, so a fusion without a possible product costs nothing.
  if (fused == 0) return CodedResult(kFailed);
  // The last refusal; the pieces are destroyed only after the stones are paid.
  if (!TakeFromBags(hero, kRedSoulStone, levels)) return CodedResult(kLacksRedSoulStones);

  for (const Piece& piece : pieces) piece.destroy();
  // The first piece's row has just been emptied and takes the product, so no check for room is
  // needed.
  BagRow& row = *hero.inventory.Find(rows.front());
  PutInto(row, MakeItem(call.world.random, fused));
  Collect(hero, fused, 1);
  ValueMap reply = CodedResult(1, {{"redsoulstone", levels}});
  reply["item"] = row.ToMap();
  return reply;
}

Answer UpgradeRarity(const Call& call) {
  return Fuse(call, 5, [](const Table_Item_Base::Values& item) {
    // Tested for each piece; that all five share one rarity is checked by Fuse.
    return item._item_level >= 30 && (item._rarity == EEquipRarity::Rare || item._rarity == EEquipRarity::Epic);
  });
}

Answer MakeLegend(const Call& call) {
  // Three legends give another one, never one of the same three kinds, since DrawFused leaves
  // those out.
  return Fuse(call, 3, [](const Table_Item_Base::Values& item) { return item._rarity == EEquipRarity::Legend; });
}

// ---- Red soulstones ----

Answer TurnBootyRed(const Call& call) {
  BagRow* row = FindFilled(*call.hero, call.Int("inven_uid"));
  if (!row) return CodedResult(-1);
  // The whole row is turned at once; the call can't name a part of it.
  const Item stones{kRedSoulStone, RedSoulstonesOf(row->item_id) * row->item_count};
  // Booty that is worth no red soulstones is refused before anything changes.
  if (stones.count < 1) return CodedResult(-2);
  // The stones come first, as in the client's mirror, unless they need the booty's place.
  const bool had_room = !PutIntoBags(*call.hero, stones).empty();
  row->Discard();
  // By now the booty's row is free, so the stones that found no place before are given a second
  // time.
  if (!had_room) Give(call.world, *call.hero, stones);
  NoteService(*call.hero, EQuestType::Soulstone_Buy);
  return CodedResult(1, {{"redsoulstone", stones.count}});
}

Answer BuyRedSoulStones(const Call& call) {
  constexpr int32_t kHighestPrice = 10'000;
  const int32_t price = call.Int("soulstone");
  // The range is checked before the price is multiplied below.
  if (price < 1 || price > kHighestPrice) return CodedResult(-1);
  const Item stones{kRedSoulStone, price * kRedSoulStonesForOne};
  // Room is checked before the soul stones are spent, so nobody pays for stones that don't fit.
  // That is also why the result of PutIntoBags isn't looked at.
  if (!HasRoom(*call.hero, stones)) return CodedResult(-2);
  if (!SpendSoulStones(call.account, price)) return CodedResult(-3);
  PutIntoBags(*call.hero, stones);
  NoteService(*call.hero, EQuestType::Soulstone_Buy);
  return CodedResult(1, {{"redstonecount", stones.count}});
}

AT_START {
  AddCommands({
      {"/item/disassemble_many", ForHero(Disassemble)},
      {"/item/take_disassembled_item", ForHero(TakeRemains)},
      {"/item/clear_disassembled_items", ForHero(ClearRemains)},
      {"/item/produce", ForHero(ProduceOne)},
      {"/item/produce_v2", ForHero(ProduceMany)},
      {"/item/item_upgrade_rarity", ForHero(UpgradeRarity)},
      {"/item/item_make_new_legend", ForHero(MakeLegend)},
      {"/item/item_change_to_redsoulstone", ForHero(TurnBootyRed)},
      {"/item/soulstone_to_redsoulstone", ForHero(BuyRedSoulStones)},
  });
}

}  // namespace
}  // namespace server
