/*
 * Checks the arithmetic behind a fighter's values: rates, bounds, shields, equipment, collections
 * and the amounts of a skill. Most tests set raw fields of the hero's status and compare the
 * calculated results, while the refresh test starts from equipment and the player record. Where a
 * result depends on table data, the expected value is worked out from the same table.
 */
#include "data/lookups/Collection.h"
#include "game/combat/skills/SkillInfo.h"
#include "game/items/ItemInfo.h"
#include "tests/game/combat/CombatTest.h"

namespace {

struct StatusTest : CombatTest {
  HeroStatus& status = *hero().pHeroStatus();

  static float Weight(ETotalStatus key) { return Table_Status_Hero::GetItem(key)->_parms[0]; }
};

TEST_F(StatusTest, PlainValuesAreFlooredAndKeptWithinTheirBounds) {
  CharacterStatus plain;
  EXPECT_EQ(plain.pHpPercent(), 0);
  // Attack is 3 * (1 + 0.5) = 4.5, floored to 4. The rates of -1 and 3 lie outside their bounds,
  // so the speeds stop at 0.1 and 2.
  plain._att_min_phy = 3;
  plain._att_rate_phy = 0.5f;
  plain._move_speed_rate = -1;
  plain._skill_anim_speed_rate = 3;
  plain._hp_max = 10;
  EXPECT_EQ(plain.pAttMinPhy_Calculated(), 4);
  EXPECT_EQ(plain.pMoveSpeed_Calculated(), 0.1f);
  EXPECT_EQ(plain.pSkillAnimSpeed_Calculated(), 2);
  plain.SetHp(5);
  // The largest integer on top of 5 must end at the maximum of 10 and not wrap round to a negative
  // number.
  plain.AddHp(std::numeric_limits<int32_t>::max());
  EXPECT_EQ(plain._hp, 10);
  plain.Damage(11);
  EXPECT_EQ(plain._hp, 0);
}

TEST_F(StatusTest, PrimaryStatsGrowAHerosValues) {
  status._att_min_phy = status._att_min_mag = 0;
  EXPECT_EQ(status.pAttMin_Calculated(), status.pAttDefault() + 2);

  // The rate works on the base alone: 10 * 1.25 is floored to 12, and the 8 added afterwards makes
  // 20. Hit points follow the same order, with the flat 7 added after doubling and rounding.
  status._con = 10;
  status._con_rate = 0.25f;
  status._con_add = 8;
  status._hp_rate = 1;
  status._add_hp = 7;
  EXPECT_EQ(status.pConTot(), 20);
  EXPECT_EQ(status.pHpMax_Calculated(), FloorToInt((Weight(ETotalStatus::Tot_Hp) * 20 + kHp) * 2) + 7);

  status._str = 5;
  // The setter takes the total as it stands, including what 5 strength gives. Only the 10 points
  // added later raise the rate above 0.3.
  status.pPieRatePhy(0.3f);
  status._str += 10;
  EXPECT_FLOAT_EQ(status.pPieRatePhy(), 0.3f + 10 * Weight(ETotalStatus::Tot_PieRate_Phy));

  status._move_speed = status._move_speed_rate = 1;
  EXPECT_EQ(status.pMoveSpeed_Calculated(), 1.7f);
}

TEST_F(StatusTest, ShieldsTakeDamageInTurnBeforeHitPoints) {
  using enum HeroStatus::EShieldType;
  status.SetSheld(Shield, 60, 60);
  // Lowering the maximum also trims the shield from 60 to 50, so the two shields hold 60 together.
  // The first blow leaves 30 of that; the second uses it up and takes the other 5 from the hit
  // points.
  status.SetSheldMax(Shield, 50);
  status.SetSheld(Perk_1406, 10, 10);
  status.Damage(30);
  EXPECT_EQ(status.pShieldTot(), 30);
  EXPECT_EQ(Lost(hero()), 0);
  status.Damage(35);
  EXPECT_EQ(status.pShieldMax(), 0);
  EXPECT_EQ(Lost(hero()), 5);
}

TEST_F(StatusTest, ARefreshStartsAnewAndAddsEquipmentAndCollection) {
  const auto sword = std::make_shared<EquipInfo>(11010);
  sword->_att_max_phy = 9;
  // Option values count in thousandths: 2500 gives 2 whole points of strength but a rate of 2.5,
  // and 4000 on the rune gives 4 attack.
  sword->_options = {{0, EEquipOption::Str, 0, 2500}, {0, EEquipOption::GoldRate, 0, 100}};
  sword->_produce_options = {{0, EEquipOption::StrRate, 0, 2500}};
  sword->_rune_options = {{0, 7001, EEquipOption::Phy_Att, 0, 4000}};

  // Hit points of several groups add up; of mana only the last group counts.
  const auto collect_twice = [&](int32_t effect) {
    const auto rows = Table_Encyclopedia_Main::_list.begin();
    // The value must be above 0, or one group and two groups would give the same sum.
    const CollectionLevel& level = **std::find_if(rows, Table_Encyclopedia_Main::_list.end(), [&](const auto* row) {
      return row->_effect == effect && row->_value > 0;
    });
    const auto group = std::make_shared<DBGame_tb_player_collection_stat>();
    group->item_type = level._group;
    group->level = level._level;
    record().collection_stat.insert(record().collection_stat.end(), 2, group);
    return level._value;
  };
  record().collection_stat.clear();
  const int32_t hp = collect_twice(8), mp = collect_twice(9);

  status._att_rate_phy = 5;
  // The second pass would double the sword's share if Refresh kept earlier results. The null entry
  // stands for a place without equipment.
  for (int i = 0; i < 2; ++i) status.Refresh({nullptr, sword}, &record());
  EXPECT_EQ(status._att_rate_phy, 0);
  EXPECT_EQ(status._str, record().stat->strength + 2);
  EXPECT_FLOAT_EQ(status._str_rate, 2.5f);
  EXPECT_EQ(status._att_max_phy, status._tableInfo->_att_phy + 9 + 4);
  EXPECT_EQ(status.collectionHp, 2 * hp);
  EXPECT_EQ(status.collectionMp, mp);
}

TEST_F(StatusTest, ASkillsAmountsFollowTheHero) {
  status._att_min_mag = 100;
  status._att_max_mag = 200;
  status._skill_dmg_rate_mag = 0.25f;
  skill = {._att_type = EAttType::Magic,
           ._att_mag = 1.5f,
           ._att_fix = 10,
           ._att_stat_type = ETotalStatus::Tot_Hp,
           ._att_stat_value = 0.125f,
           ._self_buf = {EBufType::Bf_ReflexDmg, EBufType::Shield},
           ._self0_p = {5, 0.5f},
           ._self1_p = {0.25f}};
  // With 1000 hit points the least is (100 * 1.5 + 10 + 125) * 1.25 = 356.25, and the most (200 *
  // 1.5 + 10 + 125) * 1.25 = 543.75, both floored. The parameters go with the buffs by position:
  // _self0_p belongs to the reflex and _self1_p to the shield.
  int32_t least = 0, most = 0;
  SkillInfo::CalculateDamage(&status, &skill, least, most);
  EXPECT_EQ(least, 356);
  EXPECT_EQ(most, 543);
  EXPECT_EQ(SkillInfo::CalculateShield(&status, &skill), 250);
  EXPECT_EQ(SkillInfo::CalculateReflex(&status, &skill), 500);
}

}  // namespace
