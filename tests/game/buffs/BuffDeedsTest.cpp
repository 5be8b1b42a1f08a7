/*
 * Checks what buffs do to the hero and to monsters, from wounds and healing over time to ailments,
 * shields and summons. A test gives a buff with a bare list of numbers, whose meaning depends on
 * the type of the buff, and then lets time pass or reports an event through Tell. What counts is
 * the outcome: hit points, calculated stats, or the buffs that are left.
 */
#include "game/combat/areas/ColliderEntityManager.h"
#include "game/party/NetPlayerClient.h"
#include "tests/game/buffs/BuffTest.h"

namespace {

using Amounts = std::vector<int32_t>;

// The monster is made by a member initializer, which runs after the constructor of BuffTest, so
// whatever that one sets up is already there.
struct BuffDeedsTest : BuffTest {
  Monster& monster = MonsterAhead(0.5f);

  int32_t DamageOf(const Character& fighter) { return fighter.pStatus().pHpMax_Calculated() - fighter.pStatus()._hp; }
  // Each change of a fighter's hit points in the next seconds.
  Amounts ChangesOf(const Character& fighter, float seconds) {
    // Compares the hit points around each single frame. Two changes within the same frame
    // therefore show up as their sum, and a wound and a healing of equal size as nothing.
    Amounts changes;
    for (float passed = 0; passed < seconds; passed += kFrame) {
      const int32_t before = fighter.pStatus()._hp;
      Pass(kFrame);
      if (fighter.pStatus()._hp != before) changes.push_back(fighter.pStatus()._hp - before);
    }
    return changes;
  }
};

TEST_F(BuffDeedsTest, DamageOverTimeAddsUpToItsWhole) {
  monster.pStatus()._hp_max = monster.pStatus()._hp = 1000;
  // A tenth of 1000 is 100 over three seconds. Rounding the running total to 33, 67 and 100 gives
  // steps of 33, 34 and 33, so nothing is lost; three equal steps of 33 would leave one point
  // over.
  Give(monster, Burn, {1, 3, 0.1f});
  Give(monster, Poison, {1, 0, 0.1f});  // for ever, so never
  EXPECT_EQ(ChangesOf(monster, 4), (Amounts{-33, -34, -33}));

  // Half of 1000 would be 500, but with Ps_BigRat on the monster it loses only 50.
  Give(monster, Ps_BigRat, {});
  Give(monster, Blood, {1, 0.5f, 0.5f});
  EXPECT_EQ(ChangesOf(monster, 1), Amounts{-50});
}

TEST_F(BuffDeedsTest, InAPartyOnlyTheGameMasterHurtsMonstersOverTime) {
  NetPlayerClient::Instance().Connect(EChannelType::Arena_NvsN);
  NetPlayerClient::Instance().OnRoomJoined();
  // With this id the own hero is not the game master, so Burn takes nothing here, but it must
  // still run out in its time.
  NetPlayerClient::Instance()._partyGameMasterId = -1;
  Give(monster, Burn, {1, 0.5f, 0.1f});
  EXPECT_EQ(ChangesOf(monster, 1), Amounts{});
  EXPECT_FALSE(monster.pBuffs().HasBuff(Burn));
}

TEST_F(BuffDeedsTest, HealsAndPotionsRestore) {
  // The extra maximum leaves room, so that no healing below is cut off at full health.
  stats()._add_hp = 1000;
  stats().SetHp(1);
  Give(hero(), Heal_PerSecond, {0, 100, 0, 3});
  // 100 points in three portions: two of 33, and the last brings the remaining 34.
  EXPECT_EQ(ChangesOf(hero(), 4.25f), (Amounts{33, 33, 34}));
  EXPECT_FALSE(hero().pBuffs().HasBuff(Heal_PerSecond));

  stats()._hp_potion_rate = 0.15f;
  Give(hero(), Bf_HP_Potion, {0, 200});
  Give(hero(), Bf_HP_Food, {0, 200});
  // The healing before has left 1 + 100 = 101. The rate of 0.15 raises the potion from 200 to 230
  // but does nothing for the food.
  EXPECT_EQ(stats()._hp, 101 + 230 + 200);
}

TEST_F(BuffDeedsTest, APotionOfConstitutionBringsItsHitPointsAndTakesThemAlong) {
  const int32_t usual = stats().pHpMax_Calculated();
  Give(hero(), Bf_Con_Potion, {0.5f, 10});
  EXPECT_GT(stats()._hp, usual);
  EXPECT_TRUE(stats().pIsHpMax());
  Pass(1);
  EXPECT_EQ(stats()._hp, usual);
}

TEST_F(BuffDeedsTest, ANewShieldReplacesTheOld) {
  // Brings the maximum to exactly 500, whatever the hero's own is. The first shield is then worth
  // 250 and the second 0.2 * 500 = 100, so the new one wins although it is smaller. Once its half
  // second is over, the longer time of the first must not bring that one back.
  stats()._add_hp += 500 - stats().pHpMax_Calculated();
  Give(hero(), Shield, {0.5f, 9});
  Give(hero(), Shield, {0.2f, 0.5f});
  EXPECT_EQ(stats().pShieldTot(), 100);
  Pass(1);
  EXPECT_EQ(stats().pShieldMax(), 0);
}

TEST_F(BuffDeedsTest, OnlyItsOwnersWoundBreaksAStun) {
  Give(monster, Stun, {1, 9, 1});
  // OnDamaged names the one who strikes first and the one who is struck second. Here the stunned
  // monster wounds the hero, which leaves the stun alone; the next event wounds the monster
  // itself.
  Tell(Msg::OnDamaged(&monster, &hero(), 1));
  EXPECT_TRUE(monster.pBuffs().HasControlCC());
  Tell(Msg::OnDamaged(&hero(), &monster, 1));
  EXPECT_FALSE(monster.pBuffs().HasControlCC());
}

TEST_F(BuffDeedsTest, WoundsAreReturned) {
  // Without this the monster might dodge what is returned, and the amounts would depend on luck.
  monster.pStatus()._dod_chance = 0;
  // A tenth of 5 would be 0.5, yet 1 comes back. The last buff goes by the hero's maximum and not
  // by the wound: a wound of 1 returns half of all the hit points.
  const std::tuple<EBufType, BuffParameters, int32_t, int32_t> cases[] = {
      // the hero's buff, its wound, what the monster gets back
      {Ps_ReflexDmg, {0.1f}, 250, 25},
      {Ps_ReflexDmg, {0.1f}, 5, 1},
      {Perk_16_Tower_2_0, {1}, 120, 120},
      {Bf_ReflexDmg, {9, 0.5f}, 1, stats().pHpMax_Calculated() / 2},
  };
  for (const auto& [type, parameters, wound, returned] : cases) {
    hero().pBuffs().Clear();
    monster.pStatus().MaxHp();
    Give(hero(), type, parameters);
    // A wound that the hero deals to itself must return nothing. Tell only reports the wound and
    // takes no hit points, so the hero has to be unhurt at the end.
    Tell(Msg::OnDamaged(&hero(), &hero(), wound));
    Tell(Msg::OnDamaged(&monster, &hero(), wound));
    EXPECT_EQ(DamageOf(monster), returned);
    EXPECT_EQ(DamageOf(hero()), 0);
  }
}

TEST_F(BuffDeedsTest, LegendsHandAilmentsOnAtTheirOwnMoment) {
  const int32_t blow_key = blow._baseInfo->_key, spell_key = spell._baseInfo->_key;
  // The two hits with the spell differ only in the third argument, so Legend_Stun must answer to 0
  // and not to 1.
  const Msg::OnSkillHit first(&hero(), &monster, 0, spell_key), second(&hero(), &monster, 1, spell_key),
      second_blow(&hero(), &monster, 1, blow_key);
  const Msg::OnDamaged wound(&monster, &hero(), 1);
  const std::tuple<EBufType, const Msg::Base*, std::vector<EBufType>> cases[] = {
      {Legend_Stun, &first, {Stun}},
      {Legend_Stun, &second, {}},
      {Legend_Stun, &wound, {}},
      {Legend_BloodAndDefaultAnimSpeed, &first, {}},
      {Legend_BloodAndDefaultAnimSpeed, &second_blow, {Blood}},
      {Legend_BurnWhenDamaged, &wound, {Blood}},
      {Legend_MoveSpeedAttSpeedWhenDamaged, &wound, {Slow, Df_ReduceAttSpeed}},
  };
  for (const auto& [legend, event, ailments] : cases) {
    // Both sides are cleared, or the legend and the ailments of the row before would still count
    // in this one.
    hero().pBuffs().Clear();
    monster.pBuffs().Clear();
    Give(hero(), legend, {1, 0.5f, 0.5f});
    Tell(*event);
    EXPECT_EQ(TypesOn(monster), ailments) << static_cast<int32_t>(legend);
  }
}

TEST_F(BuffDeedsTest, AFailedRollForInvincibilityCostsTheRestOnlyAfterAWound) {
  const Msg::OnDamaged wound(&monster, &hero(), 1);
  const Msg::OnPlayerSkill cast(&spell);
  const std::tuple<EBufType, const Msg::Base*, bool> cases[] = {{Legend_InvincibilityWhenDamaged, &wound, false},
                                                                {Legend_InvincibilityPerTime, &cast, true}};
  for (const auto& [legend, event, rolls_again] : cases) {
    hero().pBuffs().Clear();
    Give(hero(), legend, {0.3f, 0.5f, 9});
    Pass(0.75f);
    // The chance is 0.3, so the roll of 0.31 fails and 0.29 would succeed. After a wound the
    // failed roll already starts the rest, and the second event changes nothing; after a cast the
    // second roll is taken and succeeds.
    engine.random.Script({0.31, 0.29});
    Tell(*event);
    EXPECT_FALSE(hero().pBuffs().HasBuff(Bf_Invincibility));
    Tell(*event);
    EXPECT_EQ(hero().pBuffs().HasBuff(Bf_Invincibility), rolls_again);
  }
}

TEST_F(BuffDeedsTest, APotionStrikesThoseInReach) {
  // One monster stands at 0.5 and this one at 1.8, on either side of the reach of 0.6. The food
  // must not set the strike off; the potion does, with twice the hero's attack.
  const Monster& far = MonsterAhead(1.8f);
  Give(hero(), Legend_DamageWhenAddHpAndMp, {2, 0.6f});
  Give(hero(), Bf_HP_Food, {0, 1});
  EXPECT_EQ(DamageOf(monster), 0);
  Give(hero(), Bf_MP_Potion, {0, 1});
  EXPECT_GE(DamageOf(monster), 2 * stats().pAttMin_Calculated());
  EXPECT_LE(DamageOf(monster), 2 * stats().pAttMax_Calculated());
  EXPECT_EQ(DamageOf(far), 0);
}

TEST_F(BuffDeedsTest, TheInstantKillWaitsAndEachDungeonRestartsTheWait) {
  const Msg::OnSkillHit hit(&hero(), &monster, 0, blow._baseInfo->_key);
  Give(hero(), Legend_InstantKill, {1});
  Pass(1);
  // A second has passed, but the start of a dungeon begins the wait anew, so the hit right after
  // it does not kill.
  Tell(Msg::OnDungeonStarted());
  Tell(hit);
  EXPECT_FALSE(monster.IsDied_EnterPortal());
  Pass(1);
  Tell(hit);
  EXPECT_TRUE(monster.IsDied_EnterPortal());
}

TEST_F(BuffDeedsTest, RegenerationNeedsPeace) {
  stats()._add_hp += 500 - stats().pHpMax_Calculated();
  stats().SetHp(100);
  // 0.02 of the maximum of 500 gives the 10 points each time. Nothing is restored while the
  // monster is there; only its Despawn lets the healing begin.
  Give(hero(), Legend_RegenHpAndMp, {0.02f, 1, 1});
  EXPECT_EQ(ChangesOf(hero(), 2), Amounts{});
  monster.Despawn();
  EXPECT_EQ(ChangesOf(hero(), 2.5f), (Amounts{10, 10}));
}

TEST_F(BuffDeedsTest, EveryThirdSpellHeals) {
  stats().SetHp(1);
  Give(hero(), Perk_02_Priestess_2_0, {1, 0, 0, 3});
  // Two spells and a blow do not heal, so the blow is not counted. Entering a stage drops the two
  // that were, which is why two more spells leave the hero at 1 and only the third heals.
  for (SkillInfo* skill : {&spell, &spell, &blow}) Tell(Msg::OnPlayerSkill(skill));
  Tell(Msg::OnStageEnter());
  for (SkillInfo* skill : {&spell, &spell}) Tell(Msg::OnPlayerSkill(skill));
  EXPECT_EQ(stats()._hp, 1);
  Tell(Msg::OnPlayerSkill(&spell));
  EXPECT_TRUE(stats().pIsHpMax());
}

TEST_F(BuffDeedsTest, TemperanceEvensOutOnceForEachRebuild) {
  stats()._def_phy += 200 - stats().pDefPhy_Calculated();
  stats()._def_mag += 100 - stats().pDefMag_Calculated();
  Give(hero(), Perk_14_Temperance_1_0, {0.2f, 0.1f});
  EXPECT_EQ(stats().pDefPhy_Calculated(), 200);
  // Giving the buff moves nothing yet; Reapply moves 20 points from the higher defence to the
  // lower. The second call must start from 200 and 100 again, as moving on from 180 and 120 would
  // even them out further.
  for (int i = 0; i < 2; ++i) hero().pBuffs().Reapply(Perk_14_Temperance_1_0);
  EXPECT_EQ(stats().pDefPhy_Calculated(), 180);
  EXPECT_EQ(stats().pDefMag_Calculated(), 120);
}

TEST_F(BuffDeedsTest, PassivesFollowTheFight) {
  Give(hero(), Ps_Momentum, {1, 1});
  Give(hero(), Ps_Reflex, {1, 0.1f, 2});
  Give(hero(), Ps_Determination, {2, 0.3f});
  monster.pStatus()._att_min_phy = 100;
  Tell(Msg::OnPlayerSkill(&spell));
  // Three critical hits leave two entries, the most that the last parameter of Ps_Reflex allows.
  // Three wounds lower the monster's attack from 100 to 70, by 0.3 in total and not by 0.3 each.
  for (int i = 0; i < 3; ++i) Tell(Msg::OnPlayerSkillCri()), Tell(Msg::OnDamaged(&hero(), &monster, 1));
  EXPECT_TRUE(stats()._mana_zero);
  EXPECT_EQ(stats()._reflexInfos.size(), 2u);
  EXPECT_EQ(monster.pStatus()._att_min_phy, 70);

  Pass(1.25f);
  EXPECT_FALSE(stats()._mana_zero);
  EXPECT_TRUE(stats()._reflexInfos.empty());
}

TEST_F(BuffDeedsTest, MonstersHealWhenLowAndThePumaQuickens) {
  MonsterStatus& status = monster.pStatus();
  // 400 of 1000 is above the share of 0.3, so there is no healing for now. 290 is below it, and
  // the next frame brings a tenth of the maximum, 100.
  status._hp_max = 1000, status._hp = 400;
  const float speed = status._move_speed_rate;
  Give(monster, Ps_PumaKnight, {});
  Give(monster, Ps_Heal, {0.3f, 0.1f, 1});
  EXPECT_EQ(ChangesOf(monster, 2), Amounts{});
  EXPECT_NEAR(status._move_speed_rate - speed, 0.3, 1e-5);
  status._hp = 290;
  EXPECT_EQ(ChangesOf(monster, kFrame), Amounts{100});
}

TEST_F(BuffDeedsTest, SummonsAppearAndPullsDraw) {
  Give(monster, Summon, {2.7f, static_cast<float>(monster.pStatus()._tableInfo->_key)});
  Give(hero(), Summon_Wall, {9, 10});
  Give(hero(), Summon_Totem, {});  // only monsters have one
  const engine::Vec2 from = monster.GetPosV2();
  Give(monster, PulledByBlackHole, {static_cast<float>(monster.pRoomID()), from.x + 0.2f, from.y, 0.4f});
  Pass(0.25f);
  // At 0.4 a second, a quarter of a second covers 0.1, half of the way. After that the monster
  // must stop at the target and not be carried past it.
  EXPECT_NEAR(monster.GetPosV2().x, from.x + 0.1f, 1e-4);
  Pass(1);
  EXPECT_NEAR(monster.GetPosV2().x, from.x + 0.2f, 1e-4);

  // One monster was there before, so two have come with the buffs.
  EXPECT_EQ(hero().FindRoom()->pMonsters().size(), 3u);
  EXPECT_EQ(ColliderEntityManager::Instance()->pColliderEntities().size(), 1u);
}

}  // namespace
