/*
 * Fills the item, reinforcement, repair, legend, looks and recipe tables with small rows and
 * checks the numbers and texts that the lookup functions derive from them. The tables are static
 * and outlive a test, so a test clears each table it fills before it adds rows. Row pointers that
 * come back are compared by key through Keys, so a failure prints numbers. Lookups that should
 * complain about a missing row run while a LogCapture is alive, which makes the logged message
 * checkable.
 */
#include "core/EditorDebug.h"
#include "data/lookups/Equipment.h"
#include "data/lookups/Looks.h"
#include "data/lookups/Production.h"
#include "data/lookups/Reinforce.h"
#include "tests/data/lookups/Keys.h"

namespace {

// Fifteen levels, of which the sixth and the eleventh are reached by grade-up.
void AddReinforceSteps() {
  Table_ItemReinforceRatio::Clear();
  for (int32_t level = 1; level <= 15; ++level) {
    // The values depend on the level so that a wrong row shows up in the result: level 7 has
    // _effect_reinforce 70 and _effect_ring 7. _merge is true where level % 5 is 1, and the second
    // condition keeps level 1 out, which leaves 6 and 11.
    Table_ItemReinforceRatio::Add({._key = level,
                                   ._success_ratio = 1'000'000 - 50'000 * level,
                                   ._gold = 1'000'000'000,
                                   ._effect_reinforce = 10 * level,
                                   ._effect_stats = 3,
                                   ._effect_ring = level,
                                   ._merge = level % 5 == 1 && level > 1});
  }
}

TEST(Reinforce, RaisesBaseValuesAndOptions) {
  AddReinforceSteps();
  const auto status = ItemTool::CalculateReinforceStatus;
  // A weapon grows by _effect_reinforce percent, here 100 + 70. A ring takes _effect_ring instead
  // and gets 107, while pants keep their base value. Level 0 has no row and means an unchanged
  // value.
  EXPECT_EQ(status(EItemType::Weapon, 100, 7), 170);
  EXPECT_EQ(status(EItemType::Ring, 100, 7), 107);
  EXPECT_EQ(status(EItemType::Pants, 100, 7), 100);
  EXPECT_EQ(status(EItemType::Weapon, 0, 7), 0);
  EXPECT_EQ(status(EItemType::Weapon, 100, 0), 100);
  EXPECT_EQ(ItemTool::Hardened(EItemType::Weapon, 2000), 2060);
  EXPECT_EQ(ItemTool::Hardened(EItemType::Helm, 20), 20);

  const auto option = ItemTool::CalculateReinforceOption;
  EXPECT_EQ(option(EEquipOption::Str, 2000, 7), 5000);
  // _effect_stats is 3 in every row. At level 7 the level is the larger of the two, so 50 becomes
  // 57; at level 2 the 3 wins and gives 53. Accuracy takes the plain 3 even at level 7, and Hp
  // stays as it is.
  EXPECT_EQ(option(EEquipOption::GoldRate, 50, 7), 57) << "rates grow at least with the level";
  EXPECT_EQ(option(EEquipOption::GoldRate, 50, 2), 53);
  EXPECT_EQ(option(EEquipOption::Accuracy, 50, 7), 53);
  EXPECT_EQ(option(EEquipOption::Hp, 50, 7), 50);

  // The capture has to exist before the lookup that logs. Level 16 is past the last row, so the
  // base value comes back unchanged and the missing key is reported.
  engine::LogCapture log;
  EXPECT_EQ(status(EItemType::Weapon, 100, 16), 100);
  EXPECT_TRUE(log.Contains("Table_ItemReinforceRatio not found(key = 16)"));
}

TEST(Reinforce, LevelsAreGradesAndSteps) {
  AddReinforceSteps();
  // Five steps make a grade, and steps count from 1: level 10 is step 5 of grade 1, and level 11
  // opens grade 2 at step 1. Level 0 is the exception with step 0.
  for (const auto& [level, grade, step] :
       {std::tuple{0, 0, 0}, {5, 0, 5}, {6, 1, 1}, {10, 1, 5}, {11, 2, 1}, {15, 2, 5}}) {
    EXPECT_EQ(GradeOfLevel(level).grade, grade) << level;
    EXPECT_EQ(GradeOfLevel(level).step, step) << level;
  }
  EXPECT_EQ(NextReinforceStep(14)->_key, 15);
  // Level 15 is the last row, so a null pointer tells callers that nothing follows.
  EXPECT_EQ(NextReinforceStep(15), nullptr);
}

TEST(Reinforce, TellsChanceAndPrice) {
  // The ratio is in millionths and the bonus multiplies it rather than being added: 500,000 is
  // 50%, and 50 * 1.05 gives 52.5%. The next case would reach 103.95% and is cut to 100%. The
  // third shows that tiny chances keep their decimals.
  EXPECT_EQ(ChanceText(ReinforceChance({._success_ratio = 500'000}, 0.05f)), "52.5%");
  EXPECT_EQ(ChanceText(ReinforceChance({._success_ratio = 990'000}, 0.05f)), "100%");
  EXPECT_EQ(ChanceText(ReinforceChance({._success_ratio = 12}, 0)), "0.0012%");

  Table_ItemReinforceRatio_Reinforce_Grade::Clear();
  Table_ItemReinforceRatio_Reinforce_Range::Clear();
  Table_ItemReinforceRatio_Reinforce_Grade::Add({._key = 3, ._value = 5});
  Table_ItemReinforceRatio_Reinforce_Range::Add(
      {._key = 1, ._range1_need_item = 81, ._range1_need_count = 1, ._range5_need_item = 85, ._range5_need_count = 5});
  const ReinforceStep step{._gold = 1'000'000'000};
  Table_Item_Base::Values sword{._item_type = EItemType::Weapon, ._equip_level = 3};
  // The grade row is found by _equip_level 3 and multiplies the step's gold by 5. The product does
  // not fit into 32 bits, so the price has to be worked out in a wider type.
  EXPECT_EQ(ReinforceGold(step, sword), 5'000'000'000);
  // The scroll depends on the item level in bands of twenty: 20 still belongs to the first, 81 to
  // 100 to the fifth. Level 0 falls into the first band. Level 101 is past the last one and gives
  // an answer with item 0, unlike the helm below, which gives no answer at all.
  for (const auto& [level, scroll] : {std::pair{0, 81}, {20, 81}, {81, 85}, {100, 85}, {101, 0}}) {
    sword._item_level = level;
    EXPECT_EQ(ReinforceScroll(sword)->item_id, scroll) << level;
  }
  sword._equip_level = 4;
  EXPECT_EQ(ReinforceGold(step, sword), std::nullopt) << "an unknown price is never free";
  EXPECT_FALSE(ReinforceScroll({._item_type = EItemType::Helm}));
}

TEST(Reinforce, RepairsWhatIsWorn) {
  Table_ItemFixRatio::Clear();
  Table_ItemFixRatio_Weapon::Clear();
  Table_ItemFixRatio_Defense::Clear();
  for (int32_t item = 1; item <= 3; ++item) {
    Table_ItemFixRatio::Add({._key = item, ._need_item_1 = 90, ._need_item_1_count = 2});
  }
  // Gold equals the key for weapons and ten times the key for defense, so the expected prices
  // reveal both the table and the row that were used.
  for (int32_t key = 6; key <= 11; ++key) {
    Table_ItemFixRatio_Weapon::Add({._key = key, ._success_ratio = 455'000, ._gold = key});
    Table_ItemFixRatio_Defense::Add({._key = key, ._success_ratio = 5'000, ._gold = 10 * key});
  }
  const Table_Item_Base::Values sword{._key = 1, ._item_type = EItemType::Weapon, ._item_level = 100};
  const Table_Item_Base::Values helm{._key = 2, ._item_type = EItemType::Helm, ._item_level = 100};
  EXPECT_FALSE(FindRepair(sword, 6));
  // Row 6 of the defense table was added above, so this refusal does not come from a missing row.
  EXPECT_FALSE(FindRepair(helm, 7));
  EXPECT_FALSE(FindRepair({._key = 3, ._item_type = EItemType::Ring}, 12));
  EXPECT_FALSE(FindRepair({._key = 4, ._item_type = EItemType::Weapon}, 12)) << "has no materials";
  // The row used is one below the level asked for, and its gold is multiplied by the item level:
  // row 11 gives 11 * 100 = 1100. For the helm at 8, row 7 gives 70 * 100 = 7000.
  EXPECT_EQ(FindRepair(sword, 12)->gold, 1100);
  // 455,000 millionths are 45.5%, shown as a whole 45. A chance below one percent keeps its
  // fraction, as the helm's 0.5 shows.
  EXPECT_EQ(FindRepair(sword, 12)->percent, 45);
  EXPECT_EQ(FindRepair(helm, 8)->gold, 7000);
  EXPECT_EQ(FindRepair(helm, 8)->percent, 0.5f);
  EXPECT_EQ(FindRepair(helm, 8)->materials[0].count, 2);
}

TEST(Equipment, ConditionAndOptionsFollowTheirCurves) {
  Table_Item_Equipment_State::Clear();
  Table_Item_Equipment_State::Add({._key = 3, ._enchant = 1.5f});
  EXPECT_EQ(ConditionFactor(0), 1);
  EXPECT_EQ(ConditionFactor(3), 1.5f);
  EXPECT_EQ(ConditionFactor(4), 1) << "no such row";

  Table_Item_Equipment_RandOption::Clear();
  Table_Item_Equipment_RandOption::Add(
      {._key = 1, ._max_p1 = 10, ._max_p2 = 0.5f, ._max_p3 = 2, ._max_p4 = 0.9f, ._max_p5 = 1});
  EXPECT_EQ(HighestOptionValue(1, 10), 100);
  // An option without a row yields no value instead of 0, so callers can tell the two apart.
  EXPECT_EQ(HighestOptionValue(0, 10), std::nullopt);
  EXPECT_EQ(HighestOptionValue(2, 10), std::nullopt);
}

TEST(Equipment, LegendsGrowAndFormSets) {
  Table_Item_LegendOption::Clear();
  Table_Item_LegendOption_Set::Clear();
  const auto add = [](int32_t key, int32_t set, EBufType buff) {
    Table_Item_LegendOption::Add({._key = key,
                                  ._set_id = set,
                                  ._desc_param = 100,
                                  ._buff = buff,
                                  ._buff_p_0 = {0.05f},
                                  ._buff_p_5 = {0.1f},
                                  ._buff_p_10 = {0.15f},
                                  ._buff_p_15 = {0.2f},
                                  ._desc_english = "{0} % more"});
  };
  add(16001, 1, EBufType::Legend_Burn);
  add(16002, 0, EBufType::Legend_Burn);
  add(16003, 1, EBufType::Legend_DefWhenLowHP);
  Table_Item_LegendOption_Set::Add(
      {._key = 1, ._desc_param = 1, ._buff = EBufType::Legend_Burn, ._buff_p = {7}, ._desc_english = "{0} lamps"});

  // The numbered parameter fields take over at levels 5, 10 and 15, and the last one stays in
  // force above 15. The text shows the parameter times _desc_param: 0.15 * 100 gives 15 at level
  // 14.
  for (const auto& [level, text] : {std::pair{0, "5 % more"},
                                    {4, "5 % more"},
                                    {5, "10 % more"},
                                    {14, "15 % more"},
                                    {15, "20 % more"},
                                    {20, "20 % more"}}) {
    EXPECT_EQ(LegendText(16001, level), text);
  }
  EXPECT_EQ(LegendText(16003, 0), "5 % more");
  EXPECT_EQ(LegendText(1, 0), "");
  // The extra parentheses keep the comma inside the braces from splitting the macro's arguments.
  EXPECT_EQ(Keys(LegendsOfSet(1)), (std::vector{16001, 16003}));
  // Set 0 means "belongs to no set", so 16002 is not found through it although its _set_id is 0.
  EXPECT_TRUE(LegendsOfSet(0).empty());
  EXPECT_EQ(LegendSetText(1), "7 lamps");
}

TEST(Looks, NamedImagesGoIntoTheirSlots) {
  // A name of one blank counts as no image, just like the fields left unset. Only the face and the
  // back of the shoes remain, in that order.
  const Table_Character_Skin::Values fox{._hair_front = " ", ._face = "fox", ._shoes_back = "paws"};
  const auto images = SkinImages(fox);
  ASSERT_EQ(images.size(), 2u);
  EXPECT_EQ(images[0].slot, ECharSlotType::Face);
  EXPECT_EQ(images[1].image, "paws");
}

TEST(Looks, HairKeepsItsStyleInAnotherColor) {
  Table_Character_Customizing::Clear();
  const auto add = [](int32_t key, int32_t color, int32_t style, ECharPartsType place) {
    Table_Character_Customizing::Add({._key = key, ._Color = color, ._Group = style, ._parts = place});
  };
  add(1, 2, 1, ECharPartsType::Hair_Front);
  add(2, 1, 1, ECharPartsType::Hair_Front);
  add(3, 2, 2, ECharPartsType::Hair_Back);
  add(4, 9, 1, ECharPartsType::Eye);
  // Colors come in the order in which they first appear, without repeats. Color 9 is missing
  // because it belongs to an eye, not to hair.
  EXPECT_EQ(HairColors(), (std::vector{2, 1}));
  EXPECT_EQ(FindHeroPart(ECharPartsType::Hair_Front, 1, 1)->_key, 2);
  // A color of -1 matches any color, and the first fitting row wins.
  EXPECT_EQ(FindHeroPart(ECharPartsType::Hair_Front, -1, 1)->_key, 1);
  EXPECT_EQ(FindHeroPart(ECharPartsType::Hair_Back, 1, 2), nullptr);
}

TEST(Production, CountsWhatTheMaterialsGive) {
  const Recipe soup{._mat = {5, 0, 6}, ._count = {2, 0, 1}};
  const auto count_of = [](int32_t item) { return item == 5 ? 7 : 100; };
  // The scarcest material decides: 7 / 2 leaves 3 whole productions, although the other material
  // would be enough for 100. The blank slot in the middle is skipped.
  EXPECT_EQ(MostProductions(soup, count_of), 3);
  // A named material with a count of 0 gives no productions, which also avoids a division by zero.
  EXPECT_EQ(MostProductions({._mat = {5, 6}, ._count = {2, 0}}, count_of), 0);

  Table_Item_Base::Clear();
  Table_Item_Production::Clear();
  Table_Item_Production_Production_Level_Exp::Clear();
  Table_Item_Production_Production_Level_Exp::Add({._key = 1});
  for (int32_t key = 1; key <= 3; ++key) Table_Item_Base::Add({._key = key});
  Table_Item_Production::Add({._key = 1, ._success_ratio = 60, ._level = 1, ._product_count = 1});
  Table_Item_Production::Add({._key = 2, ._success_ratio = 0, ._level = 1, ._product_count = 1});
  Table_Item_Production::Add({._key = 3, ._success_ratio = 60, ._level = 2, ._product_count = 1});
  Table_Item_Production::Add({._key = 4, ._success_ratio = 60, ._level = 1, ._product_count = 1});
  // Recipe 2 drops out because it cannot succeed, 3 because of its level, and 4 because no item
  // row has its key.
  EXPECT_EQ(Keys(RecipesOfLevel(1)), std::vector{1});
  EXPECT_TRUE(RecipesOfLevel(2).empty()) << "there is no such production level";
}

}  // namespace
