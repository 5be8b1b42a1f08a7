/*
 * Runs a table of buffs through one parameterized test. A row gives a buff with its parameters,
 * the number of the status to watch, the change expected, and optionally a function that plays out
 * events after the buff is given. The helpers that return lambdas build these functions. The test
 * reads the number first, then compares the difference after the events, after a needless
 * reapplication and after a rebuild, and expects it to be gone once the buffs are cleared.
 */
#include "game/map/Lantern.h"
#include "tests/game/buffs/BuffTest.h"

namespace {

// A buff on the hero, what happens then, and by how much a number of its status has changed.
struct StatExample {
  const char* name;
  EBufType type;
  BuffParameters parameters;
  // A pointer to a data member converts to this function, so a row can write &S::_str. Integers
  // and floats both come out as double.
  std::function<double(const HeroStatus&)> number;
  // This is a difference and not a factor: -0.3 means the number itself fell by 0.3.
  double change;
  // The default does nothing, so a row that needs no events ends with its change.
  std::function<void(BuffTest&)> happens = [](BuffTest&) {};
};

using S = HeroStatus;

// Captures by copy, since the table keeps the lambda long after the arguments are gone. With
// Ps_Brutal, monsters at 0.5 and 1.5 count as one within its distance of 1, which gives 0.05.
// Three within it would give 0.15, but the cap makes it 0.12.
auto MonstersAt(std::vector<float> distances) {
  return [=](BuffTest& t) {
    for (const float distance : distances) t.MonsterAhead(distance);
  };
}
// The part is taken of the maximum calculated after the buff was given. At 0.65 the hero lacks 35
// percent: Perk_10_WOF_2_0 counts three whole tenths at 0.02 each, hence 0.06.
auto HpAt(float part) {
  return [=](BuffTest& t) { t.LightLantern(300), t.stats().SetHp(std::lround(part * t.stats().pHpMax_Calculated())); };
}
// An oil of 0 still lights a lantern, which differs from the "no lantern" row, where nothing
// happens. For Perk_09_Hermit_1_0 an oil of 200 yields four times its 0.05, and 50 yields it once.
auto OilAt(float oil) {
  return [=](BuffTest& t) { t.LightLantern(oil); };
}
// The wait comes before each kill, so Kills(4, 1, 1.5f) kills at seconds 1, 2, 3 and 4 and checks
// at 5.5. By then the second and third kills are older than the buff's 2 seconds, yet the full 3 *
// 0.05 = 0.15 stands: a new kill renews them all.
auto Kills(int count, float seconds_apart, float seconds_after) {
  return [=](BuffTest& t) {
    for (int i = 0; i < count; ++i) t.Pass(seconds_apart), Tell(Msg::OnCharacterKill(&t.hero(), nullptr));
    t.Pass(seconds_after);
  };
}
auto SpellsEnd(float seconds_apart, float seconds_after) {
  return [=](BuffTest& t) {
    Tell(Msg::OnPlayerSkillEnded(&t.spell)), t.Pass(seconds_apart);
    Tell(Msg::OnPlayerSkillEnded(&t.spell)), t.Pass(seconds_after);
  };
}
// Every blow is followed by a spell that must not count: four rounds at 0.02 give 0.08, not 0.16.
auto Blows(int count, bool ends_in_critical) {
  return [=](BuffTest& t) {
    for (int i = 0; i < count; ++i) Tell(Msg::OnPlayerSkill(&t.blow)), Tell(Msg::OnPlayerSkill(&t.spell));
    if (ends_in_critical) Tell(Msg::OnPlayerSkillCri());
  };
}
auto WoundAndDodge(EDodgeType dodge) {
  return [=](BuffTest& t) { Tell(Msg::OnPlayerDamaged()), Tell(Msg::OnCharacterDodge(dodge, nullptr, &t.hero())); };
}
auto Another(EBufType type, BuffParameters parameters) {
  return [=](BuffTest& t) { t.Give(t.hero(), type, parameters); };
}

// The hero has 57 points of strength and 30 of dexterity.
const StatExample kStatExamples[] = {
    {"slow", Slow, {1, 9, 0.3f}, &S::_move_speed_rate, -0.3},
    {"a second slow replaces", Slow, {1, 9, 0.3f}, &S::_move_speed_rate, -0.1, Another(Slow, {1, 9, 0.1f})},
    {"a stun ends a slow", Slow, {1, 9, 0.3f}, &S::_move_speed_rate, 0, Another(Stun, {1, 9})},
    {"horror does not", Slow, {1, 9, 0.3f}, &S::_move_speed_rate, -0.3, Another(Horror, {1, 9})},
    {"a second blinding replaces", Blind, {1, 9, 0.5f}, &S::_blindMissChance, 0.2, Another(Blind, {1, 9, 0.2f})},
    {"weaknesses add up", Df_PhyAttRate, {1, 9, 0.1f}, &S::_att_rate_phy, -0.2, Another(Df_PhyAttRate, {1, 9, 0.1f})},
    {"a weakness runs out", Df_ReduceDefRatePhy, {1, 0.01f, 0.2f}, &S::_def_rate_phy, 0},
    {"get up and go", GetUpAndGo, {9, 0.5f}, &S::_move_speed_rate, -0.5},
    {"a pull", PulledByHolySpiral, {0, 0, 0, 0, 0.8f}, &S::_move_speed_rate, -0.8},
    {"village speed elsewhere", Bf_MoveSpeedRate_InTown, {0.2f}, &S::_move_speed_rate, 0},
    {"a stronger potion replaces", Bf_Str_Potion, {9, 5}, &S::_str, 8, Another(Bf_Str_Potion, {9, 8.9f})},
    {"a skin", Skin_StrRate, {0.1f}, &S::_str_add, 5},

    {"brutal, one near", Ps_Brutal, {1, 0.05f, 0.12f}, &S::_str_rate, 0.05, MonstersAt({0.5f, 1.5f})},
    {"brutal, capped", Ps_Brutal, {1, 0.05f, 0.12f}, &S::_str_rate, 0.12, MonstersAt({0.5f, 0.6f, 0.7f})},
    {"composure, alone", Ps_Composure, {1, 0.06f}, &S::_int_rate, 0.06, MonstersAt({1.5f})},
    {"composure, disturbed", Ps_Composure, {1, 0.06f}, &S::_int_rate, 0, MonstersAt({0.5f})},
    {"fury", Ps_Fury, {0.02f}, &S::_cri_chance_fury, 0.02, WoundAndDodge(EDodgeType::Dodge)},

    {"points merge before rounding", Perk_00_Fool_Base, {0.05f}, &S::_dex_add, 3, Another(Perk_00_Fool_Base, {0.05f})},
    {"points that do not merge add up",
     Perk_09_Hermit_Base,
     {0.1f},
     &S::_accuracy,
     0.3,
     Another(Perk_09_Hermit_Base, {0.2f})},
    {"a withheld perk", Perk_07_Chariot_Base, {0.1f}, &S::_move_speed_rate, 0},
    {"four blows", Perk_00_Fool_1_0, {0.02f}, &S::_cri_chance, 0.08, Blows(4, false)},
    {"four blows and a critical", Perk_00_Fool_1_0, {0.02f}, &S::_cri_chance, 0, Blows(4, true)},
    {"a lucky dodge spends nothing",
     Perk_00_Fool_1_1,
     {0.02f},
     &S::_dod_chance,
     0.02,
     WoundAndDodge(EDodgeType::LukDodge)},
    {"a plain dodge does", Perk_00_Fool_1_1, {0.02f}, &S::_dod_chance, 0, WoundAndDodge(EDodgeType::Dodge)},
    {"a second spell prolongs", Perk_00_Fool_2_0, {0.1f, 0, 0, 3}, &S::_move_speed_rate, 0.1, SpellsEnd(2, 2.5f)},
    {"but not for ever", Perk_05_Hierophant_2_0, {0.1f, 0, 0, 3}, &S::_reduce_dmg_rate, 0, SpellsEnd(2, 3.25f)},
    {"hermit in the light", Perk_09_Hermit_1_0, {0.05f}, &S::_move_speed_rate, 0.2, OilAt(200)},
    {"hermit in the dark", Perk_09_Hermit_1_0, {0.05f}, &S::_move_speed_rate, 0.05, OilAt(50)},
    {"the other hermit", Perk_09_Hermit_1_1, {0.05f}, &S::_move_speed_rate, 0.2, OilAt(0)},
    {"no lantern", Perk_09_Hermit_1_0, {0.05f}, &S::_move_speed_rate, 0},
    {"dodge by wounds", Perk_10_WOF_2_0, {0.1f, 0, 0, 0.02f}, &S::_dod_chance_rate, 0.06, HpAt(0.65f)},
    {"healing in danger", Perk_12_Hanged_1_0, {0.1f, 0, 0, 1}, &S::_heal_rate, 0.1, MonstersAt({0.5f})},
    {"healing in peace", Perk_12_Hanged_1_1, {0.1f, 0, 0, 1}, &S::_heal_rate, 0, MonstersAt({0.5f})},
    {"withstanding, capped",
     Perk_13_Death_1_0,
     {0.05f, 0.12f, 0, 1},
     &S::_withstand_chance,
     0.12,
     MonstersAt({0.2f, 0.4f, 0.6f, 0.8f})},
    {"kills, capped", Perk_15_Devil_2_0, {0.05f, 3, 0, 2}, &S::_att_rate_phy, 0.15, Kills(4, 1, 1.5f)},
    {"kills end together", Perk_15_Devil_2_1, {0.05f, 3, 0, 2}, &S::_att_rate_mag, 0, Kills(4, 1, 2.25f)},

    {"two options merge", Legend_MoveSpeed, {0.05f}, &S::_move_speed_rate, 0.15, Another(Legend_MoveSpeed, {0.1f})},
    {"own points", Legend_StatRate, {0.1f}, &S::_str_add, 5},
    {"quicker blows", Legend_BloodAndDefaultAnimSpeed, {0, 0, 0, 0.1f}, &S::_default_skill_speed, 0.1},
    {"hardly hurt", Legend_DefWhenLowHP, {0.05f}, &S::_def_rate_mag, 0, HpAt(0.82f)},
    {"half dead", Legend_DefWhenLowHP, {0.05f}, &S::_def_rate_phy, 0.1, HpAt(0.5f)},
    {"nearly dead", Legend_DodgeWhenLowHP, {0.05f}, &S::_cri_dod_chance_rate, 0.2, HpAt(0.18f)},
    {"oil enough", Legend_AccuracyWhenLowLantern, {0.1f}, &S::_accuracy_rate, 0, OilAt(200)},
    {"oil is low", Legend_AccuracyWhenLowLantern, {0.1f}, &S::_accuracy_rate, 0.1, OilAt(150)},
    {"no oil", Legend_AccuracyWhenLowLantern, {0.1f}, &S::_cri_chance_rate, 0.4, OilAt(0)},
};

// The parameter is an index into the table, not the row itself.
struct StatExamplesTest : BuffTest, testing::WithParamInterface<size_t> {};

TEST_P(StatExamplesTest, CountsOnceAndIsTakenBack) {
  const StatExample& example = kStatExamples[GetParam()];
  SCOPED_TRACE(example.name);
  // A tenth of 57 is 5.7, and the rows on strength expect 5, so this value shows that points are
  // cut off and not rounded up.
  stats()._dbStat->_str = 57;
  // Two perks of 0.05 merge into 30 * 0.1 = 3 points. Cut off one by one, they would be 1 + 1 = 2.
  stats()._dbStat->_dex = 30;
  // Has to come before the first reading; otherwise the rebuild further down would mix the new
  // points into the change.
  RebuildStats();
  const double before = example.number(stats());
  const auto change = [&] { return example.number(stats()) - before; };

  Give(hero(), example.type, example.parameters);
  example.happens(*this);
  // One frame lets short buffs end: the weakness that lasts 0.01 seconds must be gone by now.
  Pass(kFrame);
  // The tolerance covers parameters that are floats while the expected changes are doubles.
  EXPECT_NEAR(change(), example.change, 1e-5);

  // Nothing has changed since the last application, so a buff that merely added itself again would
  // show up here as double.
  hero().pBuffs().Reapply();
  EXPECT_NEAR(change(), example.change, 1e-5) << "reapplied without need";
  RebuildStats();
  EXPECT_NEAR(change(), example.change, 1e-5) << "after the status was rebuilt";

  hero().pBuffs().Clear();
  EXPECT_NEAR(change(), 0, 1e-5) << "after its end";
}

// The range ends before the size of the table, so a new row becomes a test without further changes
// here.
INSTANTIATE_TEST_SUITE_P(, StatExamplesTest, testing::Range<size_t>(0, std::size(kStatExamples)));

}  // namespace
