/*
 * Checks what a blow does from the roll to the lost hit points, the texts shown and the buffs
 * passed on. The examples and several tests call Strike directly, to see one blow by itself. The
 * others add a range or body record to the hit manager and let time pass, which tests delays,
 * repeats, pauses and the end of a record. Both ways use the fixture's skill, whose plain damage
 * is 80.
 */
#include "data/lookups/Constants.h"
#include "tests/game/combat/CombatTest.h"

namespace {

struct StrikeTest : CombatTest {
  Monster& monster = DummyAt(2.3f);
  Table_Skill_HitRange::Values range{._multi_target = true, ._hit_collider = "Hit_Far", ._hit_cnt = 1};

  // ASSERT_TRUE needs a function that returns void, and on failure it leaves only this helper, not
  // the test that called it. The fighter is also passed as the source of its own buff.
  static void Give(Character& fighter, EBufType type, BuffParameters parameters) {
    ASSERT_TRUE(fighter.pBuffs().Add("", type, parameters, &fighter));
  }
};

// What happens to the 80 of a hero's skill on a monster, or of a monster's on the hero. All rolls fall at one half.
struct Example {
  const char* name;
  bool on_hero;
  int32_t damage;
  void (*prepare)(StrikeTest& test, Character& caster, Character& target);
};
// The lambda captures nothing, so that it converts to the plain function pointer in Example.
// Whatever a row needs must come through the three parameters, which is also why test.skill is
// written out.
#define PREPARE \
  []([[maybe_unused]] StrikeTest & test, [[maybe_unused]] Character & caster, [[maybe_unused]] Character & target)
// clang-format off
const Example kExamples[] = {
    {"Plain", false, 80, PREPARE {}},
    {"RollsBetweenTheEndsOfTheAttack", false, 80 + 31, PREPARE {
       caster.pStatus()._att_min_phy = 10, caster.pStatus()._att_max_phy = 20, test.skill._att_phy = 2; }},
    {"PierceIgnoresAShareOfDefence", false, 20, PREPARE {
       target.pStatus()._def_phy = 100, caster.pStatus().pPieRatePhy(0.5f), target.pStatus()._pie_rate_reduce_phy = 0.25f; }},
    {"AtLeastOne", false, 1, PREPARE { target.pStatus()._def_phy = 500; }},
    {"MagicMeetsItsOwnDefence", false, 50, PREPARE {
       target.pStatus()._def_phy = 500, target.pStatus()._def_mag = 30, test.skill._att_type = EAttType::Magic; }},
    {"CriticalWhenItOutweighsAvoidance", false, 240, PREPARE {
       caster.pStatus()._cri_chance = 1.1f, caster.pStatus()._cri_dmg_rate = 2.5f, target.pStatus()._cri_dmg_reduce_rate = 0.5f; }},
    {"NotCriticalWhenItDoesNot", false, 80, PREPARE { caster.pStatus()._cri_chance = 0.9f; }},
    {"Dodged", false, 0, PREPARE { target.pStatus()._dod_chance = 1.1f; }},
    {"BlindMisses", false, 0, PREPARE { caster.pStatus()._blindMissChance = 0.6f; }},
    {"TheStunnedNeverDodge", false, 80, PREPARE { target.pStatus()._dod_chance = 9, test.Give(target, EBufType::Stun, {1, 5}); }},
    {"Invincible", false, 0, PREPARE { test.Give(target, EBufType::Bf_Invincibility, {5}); }},
    {"SkillRatesCountForThePlayer", false, 120, PREPARE { caster.pHeroStatus()->_skill_dmg_rate_phy = 0.5f; }},
    {"ButNotForDefaultAttacks", false, 80, PREPARE { caster.pHeroStatus()->_skill_dmg_rate_phy = 0.5f, test.skill._key = 1; }},
    {"BonusesMultiply", false, 180, PREPARE {
       target.pStatus()._electricDmgRate = 0.5f, test.Give(caster, EBufType::Legend_DamageWhenMaxHP, {0.5f}); }},
    {"TheStarKillsOutright", false, CombatTest::kHp, PREPARE { test.Give(caster, EBufType::Perk_17_Star_2_0, {0.6f}), test.skill._key = 1; }},
    {"Blocked", true, 4, PREPARE { target.pHeroStatus()->_defence_chance = 0.6f, target.pHeroStatus()->_reduce_dmg_rate = 0.5f; }},
    {"Withstood", true, 40, PREPARE { target.pHeroStatus()->_withstand_chance = 0.6f, test.skill._att_type = EAttType::Magic; }},
    {"LuckilyDodged", true, 0, PREPARE { target.pHeroStatus()->_lukAddDodChance = 1.1f; }},
    {"TemperanceSoftensAHeavyBlow", true, 20, PREPARE { test.Give(target, EBufType::Perk_14_Temperance_2_1, {0.05f, 0.75f, 0.6f}); }},
};
// clang-format on

struct StrikeExample : StrikeTest, testing::WithParamInterface<Example> {};

TEST_P(StrikeExample, Does) {
  // The cast gives both branches the type Character&, without which the conditional could not
  // choose between a monster and the hero.
  Character& caster = GetParam().on_hero ? static_cast<Character&>(monster) : hero();
  Character& target = GetParam().on_hero ? static_cast<Character&>(hero()) : monster;
  GetParam().prepare(*this, caster, target);
  EXPECT_EQ(Strike(caster, target), GetParam().damage > 0);
  // A killed target counts as having lost all of kHp, which is what the row that kills outright
  // expects.
  EXPECT_EQ(target.IsDied_EnterPortal() ? kHp : Lost(target), GetParam().damage);
}
// The row's name becomes part of the test's name, so it must be unique and made of letters, digits
// or underscores.
INSTANTIATE_TEST_SUITE_P(, StrikeExample, testing::ValuesIn(kExamples), [](const auto& row) { return row.param.name; });

TEST_F(StrikeTest, ACriticalHitHasAFloorAndIsShownAsOne) {
  // A reduction of 5 would take away far more than the critical bonus, so the result rests on the
  // floor alone.
  monster.pStatus()._cri_dmg_reduce_rate = 5;
  Strike(hero(), monster, ECriType::Critical);
  const int32_t least = FloorToInt(80 * Constants::LeastCritical.Get());
  EXPECT_EQ(Lost(monster), least);
  EXPECT_EQ(ShownTexts(), (std::vector<std::string>{"Critical!", std::to_string(least)}));
}

TEST_F(StrikeTest, ACrowdIsToldWithOneNumberEachAndOneWordForAll) {
  Monster& other = DummyAt(2.5f);
  // Two blows on one monster add up to a single 160, while the other monster has its own 80. The
  // word appears once though both monsters show it.
  for (Monster* one : {&monster, &monster, &other}) Strike(hero(), *one);
  for (Monster* one : {&monster, &other}) one->ShowText(ECharacTextType::Horror);
  EXPECT_EQ(ShownTexts(), (std::vector<std::string>{"160", "80", "Terrified"}));
  Pass(1);
  Strike(hero(), monster);
  EXPECT_EQ(std::ranges::count(ShownTexts(), "80"), 2) << "a later blow begins a new number, in place of the old one";
}

TEST_F(StrikeTest, ASpellThatHarmsNobodyStrikesNobody) {
  skill._att_type = EAttType::None;
  // With this chance a blow would be dodged and say so, so the absence of texts shows that no blow
  // was tried.
  monster.pStatus()._dod_chance = 9;
  hits().AddHitRange(hero(), skill, range);
  Pass(0.1f);
  EXPECT_TRUE(ShownTexts().empty());
  EXPECT_EQ(hits().CountRecords(), 0u);
}

TEST_F(StrikeTest, TheCasterDrawsAtLeastOneHitPoint) {
  skill._hit_buf = {EBufType::AbsorbHp};
  // A thousandth of 80 is less than one hit point, so the gain of 1 comes from the minimum. The
  // hero starts at 1 to leave room for it.
  skill._hit0_p = {0.001f};
  hero().pStatus()._hp = 1;
  Strike(hero(), monster);
  EXPECT_EQ(hero().pStatus()._hp, 2);
}

TEST_F(StrikeTest, CrowdControlComesBackOnceAndThreeTimesAsLong) {
  skill._hit_buf = {EBufType::Silence};
  // The silence is certain and lasts 2 seconds. The hero keeps it and sends back 3 * 2 = 6
  // seconds; if the monster's own reflection answered in turn, the hero's 2 would not stand.
  skill._hit0_p = {1, 2};
  Give(hero(), EBufType::Legend_ReflexCC, {1});
  Give(monster, EBufType::Legend_ReflexCC, {1});
  Strike(monster, hero());
  EXPECT_EQ(hero().pBuffs().GetBuff(EBufType::Silence)->pRemainTime(), 2);
  EXPECT_EQ(monster.pBuffs().GetBuff(EBufType::Silence)->pRemainTime(), 6);
}

TEST_F(StrikeTest, ARangeHitWaitsRepeatsAndStaysWhereItWasCast) {
  range._delay_hit_start = 2 * kFrame;
  range._delay_hit_gap = 0.25f;
  range._hit_cnt = 3;
  Monster& behind = DummyAt(1.5f);
  hits().AddHitRange(hero(), skill, range);
  // Turning after the cast would bring `behind` into reach if the range followed the hero. It
  // loses nothing, so the direction is the one held at the cast.
  hero().SetDirection(-1);
  // Two frames use up the delay and the third lands the first blow. The other two follow 0.25
  // seconds apart, making 3 * 80 = 240, and then the record is gone.
  Pass(2 * kFrame);
  EXPECT_EQ(Lost(monster), 0);
  Pass(kFrame);
  EXPECT_EQ(Lost(monster), 80);
  Pass(1);
  EXPECT_EQ(Lost(monster), 240);
  EXPECT_EQ(Lost(behind), 0);
  EXPECT_EQ(hits().CountRecords(), 0u);
}

TEST_F(StrikeTest, ARecordStopsTheGameOnceForAllItsTargets) {
  range._stiffen = {0.25f, 0.125f};
  range._hit_cnt = 2;
  Monster& second = DummyAt(2.6f);
  // This reference is read before the second pass, because a record is removed once its last hit
  // is done.
  const HitManager::HitInfo& info = hits().AddHitRange(hero(), skill, range);
  Pass(0.125f);
  EXPECT_EQ(engine.clock.time_scale, 0);
  EXPECT_EQ(info._stiffenTime, 0.125f);
  EXPECT_EQ(Lost(monster) + Lost(second), 160);
  Pass(1);
  EXPECT_EQ(Lost(monster) + Lost(second), 320);
}

TEST_F(StrikeTest, ABodyStrikesEachOnceAndItsNextSkillOutlivesAPause) {
  const Table_Skill_HitBody::Values body{._hit_collider = "Hit_Front"};
  hits().AddHitBody(hero(), skill, body);
  Pass(0.5f);
  EXPECT_EQ(Lost(monster), 80);

  engine.clock.time_scale = 0;
  Pass(kFrame);
  // The old body is removed and the new one added while the clock stands still. The removal must
  // take only the old record: the second 80 shows that the new one strikes afresh, and the count
  // of 1 that it alone remains.
  hits().RemoveHitBody(hero());
  hits().AddHitBody(hero(), skill, body);
  engine.clock.time_scale = 1;
  Pass(0.5f);
  EXPECT_EQ(Lost(monster), 160);
  EXPECT_EQ(hits().CountRecords(), 1u);
}

TEST_F(StrikeTest, ARecordEndsWithItsCastersSpawn) {
  range._delay_hit_start = 0.25f;
  hits().AddHitRange(monster, skill, range);
  monster.Despawn();
  // The test depends on the same object being used again for the new monster. The old record then
  // still points at a living monster, and only the change of spawn can end it.
  ASSERT_EQ(&DummyAt(2.3f), &monster);
  Pass(0.5f);
  EXPECT_EQ(Lost(hero()), 0);
}

}  // namespace
