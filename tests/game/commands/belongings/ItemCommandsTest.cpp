/*
 * Sends the requests that move, use, improve, make and break up items, and compares the answer
 * codes and counts with what should come of them. Slots are looked up by item through SlotOf,
 * often inside the lambda that sends the request, as items move or vanish between attempts. Where
 * chance decides, a test repeats an attempt up to a limit and collects the outcomes. Materials,
 * gold and experience are counted at the end, which also shows that refusals cost nothing.
 */
#include "data/lookups/Production.h"
#include "data/lookups/Reinforce.h"
#include "data/records/ItemOptions.h"
#include "game/commands/items/CollectionCommands.h"
#include "game/commands/items/CraftingCommands.h"
#include "game/commands/items/ImprovementCommands.h"
#include "game/commands/items/ItemCommands.h"
#include "tests/game/commands/belongings/Belongings.h"

using namespace WebClientController;
using engine::ValueMap;

namespace {

// That mirror and server agree after all this is checked by the fixture.
struct ItemCommands : BelongingsTest {
  // The kind and number of scrolls are looked up from the piece itself. A protection of -1 means
  // that none is laid down. In the answers 2 is a failure that spares the piece, 0 is a piece that
  // shatters, and a negative number is a refusal.
  int32_t Reinforce(const std::shared_ptr<Slot>& slot, int32_t protection = -1) {
    const ItemCount scrolls = *ReinforceScroll(*Table_Item_Base::GetItem(slot->ItemKey()));
    return Hear<int32_t>(
        [&](auto done) { bags().RequestPacket_ReinforceItem(slot, scrolls.item_id, scrolls.count, protection, done); });
  }
};

TEST_F(ItemCommands, MovesUsesAndBoxesKeepBothSidesAlike) {
  // Five requests go out with no wait between them, so the client has to apply each to its slots
  // at once for the next to find the right ones. Settle then brings in the server's answers.
  bags().RequestPacket_Swap(SlotOf(kPotion), bags().GetInvenEmptySlot());
  bags().RequestPacket_Equip(SlotOf(kCoat));
  bags().RequestPacket_Unequip(bags().GetEquipSlot(EItemType::Ring));
  bags().RequestPacket_UseItem(kPotion, 3);
  bags().RequestPacket_DiscardItem(SlotOf(1703));
  Settle();
  // Three of the 60 potions are used, and moving the stack loses none.
  EXPECT_EQ(Count(kPotion), 57);
  EXPECT_EQ(bags().GetEquipSlot(EItemType::Armor)->Equip()->_raw_options->status, 10);
  EXPECT_EQ(DifferencesFromServer(*local), "");

  const auto items = Ask("/itembox/use", {{"id", SlotOf(1602)->_id}});
  EXPECT_EQ(*items.FindMap("result")->Find("result"), 1);
  EXPECT_TRUE(Hear<bool>([](auto done) { InventoryOrdering_ASC(done); }));
  EXPECT_EQ(Count(1602), 4);
  // Sorting puts the weapons first.
  EXPECT_EQ(bags()._inven_slots.front()->_itemInfo->_baseInfo->_item_type, EItemType::Weapon);
}

TEST_F(ItemCommands, ARefusedMoveIsUndone) {
  const auto coat = SlotOf(kCoat);
  const int32_t place = coat->_id;
  // Only the server's record is lowered. The client still believes in level 60 and puts the coat
  // on, so the refusal arrives after the move has been made on this side.
  OnTheServer([](server::World&, server::HeroRecord& hero) { hero.stat->level = 59; });
  bags().RequestPacket_Equip(coat);
  Settle();
  // The slot is asked for by its old id, to show that the coat is back in its place with its
  // condition of 10.
  EXPECT_EQ(bags().GetInvenSlot(place)->Equip()->_raw_options->status, 10);
  Reload();
}

TEST_F(ItemCommands, ReinforcingSucceedsSparesOrShatters) {
  std::set<int32_t> outcomes;
  Give(1, 50'000'000);
  Give(1387, 700);
  Give(11740, 1, R"({"reinforce_level": 13})");
  const int32_t gloves = SlotOf(11740)->_id;
  // The slot is fetched again for each try. The loop ends early at 15, as the piece then needs no
  // further step.
  for (int32_t tries = 0; tries < 5 && bags().GetInvenSlot(gloves)->Equip()->_reinforce < 15; ++tries)
    outcomes.insert(Reinforce(bags().GetInvenSlot(gloves), SlotOf(1377)->_id));
  EXPECT_TRUE(outcomes.contains(2));
  EXPECT_FALSE(outcomes.contains(0)) << "it was protected";

  for (int32_t tries = 0; tries < 10 && !outcomes.contains(0); ++tries) {
    // A new piece is given for each try, since the one before has been raised, spared or
    // shattered. The new one is taken from the back of the list.
    Give(11750, 1, R"({"reinforce_level": 14})");
    outcomes.insert(Reinforce(bags().GetInvenItemSlotsAll(11750).back()));
  }
  EXPECT_TRUE(outcomes.contains(0));
  EXPECT_GT(Count(1156), 500) << "splinters console";

  Give(11750, 1, R"({"reinforce_level": 14, "runes": [{"rune": 7006}]})");
  const int32_t protection = Count(1377);
  // Rune 7006 keeps the piece from breaking, so a protection scroll on top is refused with -6.
  EXPECT_EQ(Reinforce(bags().GetInvenItemSlotsAll(11750).back(), SlotOf(1377)->_id), -6)
      << "the scroll would be wasted";
  for (int32_t tries = 0, outcome = 1; tries < 10 && outcome != 2; ++tries) {
    const auto unbreakable = bags().GetInvenItemSlotsAll(11750).back();
    // Reaching 15 means success and ends the loop as a spared failure does. Until then 0 must not
    // come up, though no protection is laid down.
    if (unbreakable->Equip()->_reinforce == 15) break;
    outcome = Reinforce(unbreakable);
    EXPECT_NE(outcome, 0);
  }
  EXPECT_EQ(Count(1377), protection) << "nobody laid one down";

  const auto twins = bags().GetInvenItemSlotsAll(bags().GetWeaponItem()->Key());
  EXPECT_LT(Reinforce(twins[0]), 0) << "this step takes a twin";
  const ItemCount scrolls = *ReinforceScroll(*Table_Item_Base::GetItem(twins[0]->ItemKey()));
  // The weapon can't be its own sacrifice, which gives -4. The second of the pair is accepted and
  // gives 1, raising the first to 6.
  for (const auto& [sacrifice, result] : {std::pair(twins[0], -4), std::pair(twins[1], 1)}) {
    const auto grade_up = [&](auto done) {
      bags().RequestPacket_ReinforceItemGradeUp(twins[0], sacrifice, scrolls.item_id, scrolls.count, done);
    };
    EXPECT_EQ(Hear<int32_t>(grade_up), result);
  }
  EXPECT_EQ(twins[0]->Equip()->_reinforce, 6);
}

TEST_F(ItemCommands, APieceIsRepairedReformedEngravedAndUnsealed) {
  const Repair repair = *FindRepair(*Table_Item_Base::GetItem(kCoat), 10);
  // A repair can fail and still use up materials, so there is enough for all 20 tries.
  for (const ItemCount& material : repair.materials) Give(material.item_id, 20 * material.count);
  const auto fix = [&](auto done) { bags().RequestPacket_FixItem(SlotOf(kCoat), repair, done); };
  // The loop ends at the first answer of 1. If luck fails twenty times, the condition checked
  // below shows it.
  for (int32_t tries = 0; tries < 20 && Hear<int32_t>(fix) != 1;) ++tries;
  const auto coat = SlotOf(kCoat);
  EXPECT_EQ(coat->Equip()->_raw_options->status, 6);
  EXPECT_EQ(DifferencesFromServer(*local), "");

  EXPECT_TRUE(Hear<bool>([&](auto done) { Item_Reform(coat->_id, 0, 0, done); }));
  // Option 0 exists and 9 does not, and the refusal must leave the first choice in place.
  EXPECT_FALSE(Hear<bool>([&](auto done) { Item_Reform(coat->_id, 0, 9, done); }));
  EXPECT_EQ(coat->Equip()->_reform, 1);
  const auto engrave = [&](int32_t rune) {
    return Hear<bool>([&](auto done) { Item_Engrave(coat->_id, 0, rune, done); });
  };
  EXPECT_TRUE(engrave(7003));
  EXPECT_TRUE(engrave(7014));
  EXPECT_FALSE(engrave(7014)) << "it is free already";
  EXPECT_FALSE(engrave(7017)) << "the hero has none";
  // Two runes have been engraved, and neither the repeated one nor the one that is lacking adds to
  // the cost.
  EXPECT_EQ(coat->Equip()->_rune_cost_used, 2);

  const auto unseal = [&](auto done) { Item_Unseal(0, SlotOf(16010)->_id, done); };
  EXPECT_TRUE(Hear<bool>(unseal));
  EXPECT_FALSE(SlotOf(16010)->Equip()->_raw_options->is_sealed);
  EXPECT_FALSE(Hear<bool>(unseal));
  Reload();
  // Of the 2000 stones only a single unsealing is paid for. The second attempt is refused because
  // the seal is already gone.
  EXPECT_EQ(Count(kRedStones), 2000 - UnsealCost(16010));
  EXPECT_EQ(Count(7003), 4);
}

constexpr int32_t kSword = 11100;

TEST_F(ItemCommands, ProducingUsesUpMaterialsAlsoWhenItFails) {
  const int64_t gold = hero().gold;
  int32_t made = 0;
  for (int32_t tries = 0; tries < 8; ++tries)
    made += Hear<int32_t>([](auto done) { Item_Produce_One(kSword, done); }) == 1;
  EXPECT_EQ(Count(kSword), made);
  // The eight tries must bring both successes and failures, or the test would say nothing about
  // one of them.
  EXPECT_TRUE(made > 0 && made < 8);
  EXPECT_EQ(SlotOf(kSword)->Equip()->_maker, "Aldric");
  // A failed try teaches as much as a successful one, so eight tries give 8.
  EXPECT_EQ(hero().stat->produce_exp, 8);
  // Eight tries leave material for two more. Three are refused with -2 and use nothing, so that
  // two can still be made and bring the count of 1801 to 0.
  EXPECT_EQ(Hear<int32_t>([](auto done) { Item_Produce(kSword, 3, done); }), -2);
  EXPECT_NE(Hear<int32_t>([](auto done) { Item_Produce(kSword, 2, done); }), 0);
  EXPECT_EQ(Count(1801), 0);
  EXPECT_EQ(Hear<int32_t>([](auto done) { Item_Produce_One(1129, done); }), -1) << "a recipe of level 6";
  // The expected price is written into the mirror: ten tries at 100 each, failures included. The
  // fixture's comparison with the server then shows whether the sum is right.
  hero().gold = gold - 10 * 100;
}

TEST_F(ItemCommands, PiecesAreFusedAndTakenApart) {
  const auto coats = bags().GetInvenItemSlotsAll(11530);
  // Four of the five pieces stay the same, so the fifth alone decides between refusal and success.
  const auto combine = [&](int32_t fifth) {
    return Hear<bool>([&](auto done) {
      Item_UpgradeRarity(coats[0]->_id, coats[1]->_id, SlotOf(11540)->_id, SlotOf(11550)->_id, fifth, done);
    });
  };
  EXPECT_FALSE(combine(coats[0]->_id)) << "one piece twice";
  EXPECT_FALSE(combine(SlotOf(kCoat)->_id)) << "another rarity";
  EXPECT_TRUE(combine(SlotOf(11520)->_id));
  EXPECT_EQ(coats[0]->_itemInfo->_baseInfo->_rarity, EEquipRarity::Epic);
  // One fusion costs 5 * 32 = 160 stones and leaves 1840, so the two refused ones were free.
  EXPECT_EQ(Count(kRedStones), 2000 - 5 * 32);
  const auto legend = SlotOf(16010);
  EXPECT_TRUE(
      Hear<bool>([&](auto done) { Item_Make_Legend(legend->_id, SlotOf(16020)->_id, SlotOf(16110)->_id, done); }));
  // The slot of the first piece now holds the result. It is neither empty nor one of the three
  // pieces that went in.
  EXPECT_FALSE(std::ranges::count(std::array{0, 16010, 16020, 16110}, legend->ItemKey())) << "a new one";
  EXPECT_TRUE(Hear<bool>([](auto done) { item_change_to_redsoulstone(*SlotOf(1801), done); }));
  EXPECT_TRUE(Hear<bool>([](auto done) { item_soulstone_to_redsoulstone(10, done); }));

  EXPECT_EQ(Hear<int32_t>([](auto done) { Item_Disassemble_Many(SlotOf(kPotion)->_id, -1, -1, -1, -1, done); }), -2);
  // The places that aren't used hold -1, and the piece may stand in any of them, here the second.
  // The potion above is no piece and gives -2.
  EXPECT_EQ(Hear<int32_t>([](auto done) { Item_Disassemble_Many(-1, SlotOf(kCoat)->_id, -1, -1, -1, done); }), 1);
  ASSERT_EQ(hero().disassembled_items.size(), 1u);
  EXPECT_TRUE(Hear<bool>([](auto done) { TakeDisassembleItem(hero().disassembled_items[0]->id, done); }));
  EXPECT_TRUE(hero().disassembled_items.empty()) << "or it would come back with the next rebuild";
  EXPECT_GT(Count(1115), 99);
}

TEST_F(ItemCommands, TheCollectionGrowsWithWhatIsFound) {
  const auto claim = [&](int32_t item_id) {
    return *Hear<ValueMap>([&](auto done) { CollectionItemGradeup(item_id, done); }).Find("result") == 1;
  };
  const size_t groups = hero().collection_stat.size();
  EXPECT_FALSE(claim(11000));
  // A refused claim must not add an empty group of bonuses to the mirror.
  EXPECT_EQ(hero().collection_stat.size(), groups) << "a refusal costs no bonus";
  // Nine of a weapon are enough for its three steps, and the six steps of both together allow the
  // first level of the weapons' bonus.
  for (const int32_t weapon : {11000, 11010}) {
    Give(weapon, 9);
    for (int32_t step = 0; step < 3; ++step) EXPECT_TRUE(claim(weapon));
  }
  EXPECT_EQ(hero().collection_item.back()->level, 3);
  CollectionStatLevelUp(EItemType::Weapon, {});
  Settle();
  EXPECT_EQ(hero().collection_stat.front()->level, 1);
}

TEST_F(ItemCommands, AScrollIsReadAndAPieceIsOfferedOutside) {
  constexpr int32_t kScroll = 1401;
  EXPECT_TRUE(Hear<bool>([](auto done) { Item_use_scroll(SlotOf(kScroll)->_id, 1, 0, done); }));
  EXPECT_FALSE(Hear<bool>([](auto done) { Item_use_scroll(SlotOf(kPotion)->_id, 1, 0, done); }));
  EXPECT_TRUE(Hear<bool>([](auto done) { Item_ToggleTransferableItamStore(*SlotOf(kCoat), done); }));
  EXPECT_TRUE(Inventory::IsUpgrade(SlotOf(kCoat).get()));
  Reload();
  // The mark is asked for again after the reload, to show that the server has kept it too.
  EXPECT_TRUE(Inventory::IsUpgrade(SlotOf(kCoat).get()));
  EXPECT_EQ(Count(kScroll), 2);
}

}  // namespace
