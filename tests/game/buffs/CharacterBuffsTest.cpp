/*
 * Tests a fighter's list of buffs as a whole: its order, expiry, keys and removals, and the checks
 * that let a hostile effect land or not. Many of the tests give buffs, move the clock with Pass
 * and read the list back with TypesOn. The resistance tests instead ask
 * Buff_Creator::CheckCreatable, which answers without the effect being given, and where luck
 * matters they script the rolls in the order in which they are drawn.
 */
#include "app/assets/ResourceManager.h"
#include "core/time/SecondsSinceStart.h"
#include "engine/core/Log.h"
#include "game/buffs/legends/LegendBuffs.h"
#include "records/Player.h"
#include "tests/game/buffs/BuffTest.h"

namespace {

using Types = std::vector<EBufType>;

struct CharacterBuffsTest : BuffTest {
  // Initialised after the base fixture's constructor, so the hero already stands in the arena when
  // the distance to it is measured.
  Monster& monster = MonsterAhead(1);
  CharacterBuffs& buffs = hero().pBuffs();
};

TEST_F(CharacterBuffsTest, StandInTheOrderOfTheirRowsAndThenOfTheirComing) {
  // Of these seven, four stay in the list: None, Knockback and Set_StrRate leave no entry.
  // Legend_Stun comes after Silence and Shield but ends up before both.
  for (const EBufType type : {Silence, Shield, Legend_Stun, ManaShield, None, Knockback, Set_StrRate})
    Give(hero(), type, {1, 1});
  buffs.Add({{Ps_Cruel, {}}});
  EXPECT_EQ(TypesOn(hero()), (Types{Legend_Stun, Shield, ManaShield, Silence, Ps_Cruel}));

  // Legend_Stun goes along with Ps_Cruel although it came through Give like those that stay, so
  // the type counts here as well as the way of giving.
  buffs.Remove_ItemBuffs();
  EXPECT_EQ(TypesOn(hero()), (Types{Shield, ManaShield, Silence}));
}

TEST_F(CharacterBuffsTest, ExpireOnlyBelowZeroAndNotWhileTimeStands) {
  Give(monster, Silence, {1, 0.5f});
  // A duration of zero means no end, which is why this one is still there after Silence has run
  // out.
  Give(monster, Restraint, {1, 0});
  // Uses up exactly the 0.5 seconds of Silence. A remaining time of zero still counts as running,
  // and the single frame at the end takes it below.
  Pass(0.5f);
  engine.clock.time_scale = 0;
  Pass(1);
  EXPECT_EQ(TypesOn(monster), (Types{Silence, Restraint}));
  engine.clock.time_scale = 1;
  Pass(kFrame);
  EXPECT_EQ(TypesOn(monster), Types{Restraint});
}

TEST_F(CharacterBuffsTest, ASavedBoostReplacesItsLikeAndRunsOutWhileTheGameStandsOrTheDeviceSleeps) {
  engine.clock.SetWallClock(1'000'000'000'000, 0);
  DBGame_tb_player_buff saved;
  saved.buff_id = Buff::GetBuff(Bf_GoldBoost_10Percents)->_key;
  // The end is a point in time on the clock of SecondsSinceStart, not a duration.
  saved.endTime = static_cast<float>(SecondsSinceStart()) + 1;
  buffs.Add(&hero(), saved);
  buffs.Add(&hero(), saved);
  ASSERT_EQ(TypesOn(hero()), Types{Bf_GoldBoost_10Percents});
  EXPECT_NEAR(buffs.pBuffs()[0]->pRemainTime(), 1, 1e-3);

  engine.clock.time_scale = 0;
  // Game time stands, yet the boost runs on: 1.25 seconds exceed its one second. Adding the same
  // expired record again must not bring it back.
  Pass(1.25f);
  buffs.Add(&hero(), saved);
  EXPECT_FALSE(buffs.HasBuff(Bf_GoldBoost_10Percents));

  saved.endTime += 3600;
  buffs.Add(&hero(), saved);
  EXPECT_TRUE(buffs.HasBuff(Bf_GoldBoost_10Percents));
  // After the 3600 seconds added above, about 3599.75 are left. The wall clock leaps by 3600,
  // which puts the end some 0.25 seconds into the past, and the next frame notices.
  engine.clock.SetWallClock(engine.clock.UtcMilliseconds() + 3'600'000, 0);
  Pass(kFrame);
  EXPECT_FALSE(buffs.HasBuff(Bf_GoldBoost_10Percents));
}

TEST_F(CharacterBuffsTest, KeysFromOutsideAreCheckedAndNeverIssuedAgain) {
  const engine::LogCapture log;
  EXPECT_FALSE(buffs.Add("12x", Silence, {1, 1}, nullptr));
  EXPECT_TRUE(log.Contains("no number"));

  buffs.Add("250", Restraint, {1, 1}, nullptr);
  buffs.Add("", Restraint, {1, 1}, nullptr);
  // The key 250 pushes the counter beyond itself, so the next number issued cannot collide with
  // it.
  EXPECT_EQ(Buff::pNewBuffID(), 251);
  buffs.Remove_WithUniqueKey("");
  EXPECT_EQ(buffs.Remove_WithType(Restraint), (std::vector<std::string>{"", "250"}));
}

TEST_F(CharacterBuffsTest, DeathAndCleansingTakeWhatTheyMay) {
  for (const EBufType type : {Bf_Immune_Stun, Bf_Str_Potion, Poison, Df_PhyAttRate, Df_ReduceMoveSpeed})
    Give(hero(), type, {9, 9});
  buffs.Add({{Silence, {1, 9}}});  // from an item
  Give(hero(), RemoveDebuff, {0, 3});
  EXPECT_EQ(TypesOn(hero()), (Types{RemoveDebuff, Bf_Immune_Stun, Bf_Str_Potion, Df_ReduceMoveSpeed, Silence}));
  // The slowness and the item's Silence that are still listed do not count here.
  EXPECT_FALSE(buffs.HasDebuff());

  buffs.OnOwnerDied();
  EXPECT_EQ(TypesOn(hero()), (Types{Bf_Immune_Stun, Bf_Str_Potion}));
}

TEST_F(CharacterBuffsTest, ABuffMayKillItsOwnerAndOutliveItsCaster) {
  const auto poison = hero().pBuffs().Add("", Poison, {1, 9, 0.1f}, &monster);
  for (int i = 0; i < 3; ++i) Give(monster, Burn, {1, 0.25f, 2});
  Pass(0.5f);
  EXPECT_TRUE(monster.IsDied_EnterPortal());
  monster.Despawn();
  MonsterAhead(1);  // the same object, as somebody else
  // A bare pointer would still lead to a living monster, the newcomer. The poison has to notice
  // that its caster is gone although the object is in use again.
  EXPECT_FALSE(poison->pCaster());
}

TEST_F(CharacterBuffsTest, ALegendsCoolDownOutlastsARefreshButNotAPause) {
  // Looks the buff up at every call, because removing and giving again may leave a different
  // object in the list.
  const auto remaining = [&] { return buffs.GetBuff<Buff_Legend_FixAttMax>()->_remainTime; };
  Give(hero(), Legend_FixAttMax, {0.1f, 10});
  Pass(1);
  buffs.Remove_ItemBuffs();
  Give(hero(), Legend_FixAttMax, {0.1f, 10});
  Give(hero(), Legend_FixAttMax, {0.15f, 10});
  // One of the 10 seconds has passed, and the removal and return within the same frame keep the
  // other 9. The two chances given afterwards add up: 0.1 + 0.15 = 0.25.
  EXPECT_FLOAT_EQ(remaining(), 9);
  EXPECT_FLOAT_EQ(buffs.GetBuff<Buff_Legend_FixAttMax>()->_chance, 0.25f);

  buffs.Remove_ItemBuffs();
  // One frame without the buff is enough to forget the cool-down, so it starts again at 10.
  Pass(kFrame);
  Give(hero(), Legend_FixAttMax, {0.1f, 10});
  EXPECT_FLOAT_EQ(remaining(), 10);
}

TEST_F(CharacterBuffsTest, HostileEffectsMeetImmunityAndResistance) {
  // What is `held` is really given, while `effect` is merely asked about. In the pair with
  // Perk_11_Justics_2_1, a fourth parameter of 2 keeps Blood out beside one Burn, while 3 lets it
  // in, as one damaging effect is left of the two given.
  const struct {
    std::vector<std::pair<EBufType, BuffParameters>> held;
    float resistance;
    EBufType effect;
    bool lands;
  } cases[] = {
      {{}, 0, Stun, true},
      {{}, 1, Stun, false},
      {{}, 1, Burn, false},
      {{}, 1, Df_ReduceAttSpeed, false},
      {{}, 1, Df_ThrowingDagger, true},
      {{{Bf_Immune_Burn, {}}}, 0, Burn, false},
      {{{Bf_Immune_Burn, {}}}, 0, Poison, true},
      {{{GetUpAndGo, {}}}, 0, Fascination, false},
      {{{Ps_Tough, {1}}}, 0, Stun, false},
      {{{Legend_ResistantCC, {1}}}, 0, Stun, false},
      {{{Legend_ResistantCC, {1}}}, 0, Burn, true},
      {{{Ps_Resist_Blood, {1}}}, 0, Blood, false},
      {{{Ps_Resist_Blood, {1}}}, 0, Burn, true},
      {{{Perk_11_Justics_2_1, {0, 0, 0, 2}}, {Burn, {}}}, 0, Blood, false},
      {{{Perk_11_Justics_2_1, {0, 0, 0, 3}}, {Burn, {}}, {Poison, {}}},
       0,
       Blood,
       true},  // the poison has replaced the burn
      {{{Ps_Chimera, {}}}, 0, Knockback, false},
      {{{Ps_Chimera, {}}}, 0, Stun, true},
  };
  for (const auto& one : cases) {
    buffs.Clear();
    for (const auto& [type, parameters] : one.held) Give(hero(), type, parameters);
    stats()._debuff_resist = one.resistance;
    // The effect's own chance is 1, so the outcome rests on immunity and resistance alone.
    EXPECT_EQ(Buff_Creator::CheckCreatable(buffs, one.effect, {1, 1}), one.lands) << "case " << &one - cases;
  }
}

TEST_F(CharacterBuffsTest, ToughnessAndResistanceShrinkAChance) {
  Give(hero(), Ps_Tough, {0.25f});
  stats()._debuff_resist = 0.5f;
  // Toughness scales the chance of crowd control: 0.8 * (1 - 0.25) = 0.6, so Stun lands at 0.59
  // and not at 0.61. A second roll must then exceed the resistance of 0.5. Burn ignores toughness
  // and keeps 0.8. Df_PhyAttRate takes a single roll, with the resistance folded into its chance:
  // 0.8 * 0.5 = 0.4.
  const std::tuple<EBufType, std::vector<double>, bool> cases[] = {
      // what comes with a chance of 0.8, the rolls, whether it lands
      {Stun, {0.59, 0.51}, true},    {Stun, {0.61, 0.51}, false},    {Stun, {0.59, 0.49}, false},
      {Burn, {0.79, 0.51}, true},    {Burn, {0.81, 0.51}, false},    {Burn, {0.79, 0.49}, false},
      {Df_PhyAttRate, {0.39}, true}, {Df_PhyAttRate, {0.41}, false},
  };
  for (const auto& [effect, rolls, lands] : cases) {
    engine.random.Script(rolls);
    EXPECT_EQ(Buff_Creator::CheckCreatable(buffs, effect, {0.8f, 1}), lands) << testing::PrintToString(rolls);
  }
}

TEST_F(CharacterBuffsTest, ATypeWithoutARowChangesNothing) {
  const engine::LogCapture log;
  std::vector<Table_Buff::Values> rows;
  // Copies the rows themselves rather than the pointers. The table is static and shared with the
  // other tests of the process, so it has to be filled again below.
  for (const auto* row : Table_Buff::_list) rows.push_back(*row);
  Table_Buff::Clear();
  EXPECT_FALSE(Give(monster, Slow, {1, 9, 0.5f}));
  for (const auto& row : rows) Table_Buff::Add(row);
  EXPECT_TRUE(log.Contains("Table_Buff not found(buff_type = Slow)"));
  EXPECT_EQ(monster.pStatus()._move_speed_rate, 0);
}

TEST_F(CharacterBuffsTest, ASpentPotionLeavesItsEffectToTheNextUser) {
  const prefab sparkle = Buff::GetBuff(Bf_HP_Potion)->_eff_local[0];
  Give(hero(), Bf_HP_Potion, {0, 1});
  // The potion lasts one second, so after three its sparkle is back in the pool and is among the
  // eight lent out next. If the owner's death still switched off the effect it once had, one of
  // those would go dark.
  Pass(3);
  std::vector<engine::SceneObject*> lent;
  for (int i = 0; i < 8; ++i) lent.push_back(ResourceManager::Instance().SpawnNow(sparkle));  // all of its pool
  buffs.OnOwnerDied();
  EXPECT_TRUE(std::ranges::all_of(lent, &engine::SceneObject::IsActive));
}

TEST_F(CharacterBuffsTest, CrowdControlIsShortened) {
  const std::tuple<EBufType, float, float, float> cases[] = {
      // type, the owner's reduction, the mark "unreduced", seconds of 2
      {Stun, 0.25f, 0, 1.5f},
      {Stun, 0.25f, 1, 2},
      {StringTrap, 0.25f, 1, 1.5f},
      {Freeze, 1, 0, 0},
  };
  for (const auto& [type, reduction, mark, seconds] : cases) {
    monster.pStatus()._reduce_CC = reduction;
    // The reduction takes its share of the 2 seconds: 2 * (1 - 0.25) = 1.5. The mark is the
    // seventh parameter; it spares Stun the cut but not StringTrap. With a reduction of 1, Give
    // still returns a buff, with no time left.
    EXPECT_EQ(Give(monster, type, {1, 2, 0, 0, 0, 0, mark})->pRemainTime(), seconds);
  }
}

}  // namespace
