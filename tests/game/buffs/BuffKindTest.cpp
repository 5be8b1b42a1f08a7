/*
 * Checks which buff types the classifying functions of Buff accept. Those filters a fixed span of
 * the enumeration through a predicate, Are turns a kind into such a predicate, and Ranges writes
 * the expected sets as runs of neighbouring enumerators. The expectations therefore lean on the
 * numeric order of EBufType: moving an enumerator changes what a run contains.
 */
#include "game/buffs/Buff.h"

using enum EBufType;

namespace {

using TypeSet = std::set<EBufType>;

// The types from each first one to its last one.
TypeSet Ranges(std::initializer_list<std::pair<EBufType, EBufType>> ranges) {
  // Both ends of a run belong to it, so {Restraint, Restraint} yields one type. The loop counts in
  // int32_t because an enumeration has no ++ of its own.
  TypeSet types;
  for (const auto& [first, last] : ranges)
    for (auto type = static_cast<int32_t>(first); type <= static_cast<int32_t>(last); ++type)
      types.insert(static_cast<EBufType>(type));
  return types;
}

// The oldest types, which players know. What comes later may be of any kind without changing this test.
TypeSet Those(const std::function<bool(EBufType)>& are_meant) {
  TypeSet types = Ranges({{None, Skin_ReduceCastMp}});
  std::erase_if(types, [&](EBufType type) { return !are_meant(type); });
  return types;
}
// The kind is captured by value, so the predicate stays valid after Are has returned.
auto Are(EBufKind kind) {
  return [kind](EBufType type) { return KindOf(type) == kind; };
}

TEST(BuffKindTest, RulesHoldForTheSameBuffsAsEver) {
  using enum EBufKind;
  const TypeSet dots = Ranges({{Blood, Poison}});
  const TypeSet crowd_control = Ranges({{Stun, Blind}, {Restraint, Restraint}, {Fascination, Fascination}});
  const TypeSet weaknesses = Ranges({{Df_ReduceDefRatePhy, Df_MagAttRate}});
  // Built as the union of the three sets above, so a type that joins one of them is expected to be
  // a debuff as well.
  TypeSet debuffs = dots;
  debuffs.insert(crowd_control.begin(), crowd_control.end());
  debuffs.insert(weaknesses.begin(), weaknesses.end());

  EXPECT_EQ(Those(Buff::IsDot), dots);
  EXPECT_EQ(Those(Buff::IsCC), crowd_control);
  EXPECT_EQ(Those(Buff::TakesControl), (TypeSet{Stun, Horror, Freeze, Electric, Polymorph, Fascination}));
  EXPECT_EQ(Those(Buff::IsDebuff), debuffs);
  EXPECT_EQ(Those(Are(Slowness)), (TypeSet{Df_ReduceMoveSpeed, Df_ReduceAttSpeed}));
  EXPECT_EQ(Those(Buff::IsHeroPassive), Ranges({{Ps_LockPick, Ps_Transcendence}}));
  EXPECT_EQ(Those(Are(Boost)), Ranges({{Bf_ExpBoost_3Percents, Bf_GoldBoost_100Percents}}));
  EXPECT_EQ(Those(Are(Helper)), Ranges({{Bf_AutoPotion, Bf_AutoFood}}));
  EXPECT_EQ(Those(Are(Withheld)),
            Ranges({{Perk_06_Lover_Base, Perk_07_Chariot_2_1}, {Perk_18_Moon_Base, Perk_21_World_2_1}}));
  TypeSet merging = Ranges({{Legend_FascinationWhenDamaged, Legend_RegenHpAndMp}});
  merging.insert({Perk_00_Fool_Base, Perk_01_Magician_Base, Perk_02_Priestess_Base, Perk_03_Empress_Base,
                  Perk_04_Emperor_Base, Perk_05_Hierophant_Base, Perk_08_Strength_Base, Perk_10_WOF_Base,
                  Perk_11_Justics_Base, Perk_14_Temperance_Base, Perk_15_Devil_Base, Perk_16_Tower_Base,
                  Perk_17_Star_Base});
  EXPECT_EQ(Those(Are(Merging)), merging);
}

}  // namespace
