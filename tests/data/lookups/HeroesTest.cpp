/*
 * Checks the lookups for hero questions, upgrades, skills, perk trees and the item collection
 * against rows that the tests add to the static tables. The plain tests clear and fill their
 * tables themselves, while the collection tests share a fixture whose constructor does it anew for
 * each of them. Player records are built by hand and passed in, so the results depend on those
 * records and the table rows alone.
 */
#include "core/EditorDebug.h"
#include "data/lookups/Buffs.h"
#include "data/lookups/Collection.h"
#include "data/lookups/Heroes.h"
#include "data/lookups/Skills.h"
#include "tables/Text.h"
#include "tests/data/lookups/Keys.h"

namespace {

TEST(Heroes, AnswersBelongToTheirQuestions) {
  Table_Character_Build::Clear();
  Table_Character_Build::Add({._key = 1, ._question_id = 7, ._question = 100, ._answer_id = 1});
  Table_Character_Build::Add({._key = 2, ._question_id = 5, ._question = 101, ._answer_id = 1});
  Table_Character_Build::Add({._key = 3, ._question_id = 7, ._question = 999, ._answer_id = 2});
  // Rows with the same _question_id form one question. Questions keep the order of first
  // appearance, so 7 precedes 5, and the text comes from the first row of the group; the 999 of
  // the third row is ignored.
  const auto questions = HeroQuestions();
  ASSERT_EQ(questions.size(), 2u);
  EXPECT_EQ(questions[0].text, 100);
  EXPECT_EQ(Keys(questions[0].answers), (std::vector{1, 3}));
}

TEST(Heroes, UpgradesWaitForTheHerosLevel) {
  Table_PlayerUpgrade_cost::Clear();
  for (int32_t level = 1; level <= 3; ++level) {
    Table_PlayerUpgrade_cost::Add({._key = level, ._need_player_level = 10 * level});
  }
  // The rows ask for hero levels 10, 20 and 30. Below the first of them the answer is 0, not a
  // missing value, and 25 reaches the second but not the third.
  EXPECT_EQ(HighestUpgradeLevel(9), 0);
  EXPECT_EQ(HighestUpgradeLevel(25), 2);
}

TEST(Skills, AKeyFindsAllRowsOfASkill) {
  Table_Skill_Base::Clear();
  Table_Skill_Active::Clear();
  Table_Skill_Passive::Clear();
  const auto add = [](int32_t key, int32_t level, ESkillType type) {
    // The levels of one skill have consecutive keys and share the key of level 1 as _base: 1002 at
    // level 2 gives 1002 - 2 + 1 = 1001. FindSkillLevel depends on that link.
    Table_Skill_Base::Add({._key = key, ._base = key - level + 1, ._level = level, ._skillType = type});
  };
  add(1001, 1, ESkillType::Active);
  add(1002, 2, ESkillType::Active);
  add(1011, 1, ESkillType::Active);
  add(1021, 1, ESkillType::Passive);
  Table_Skill_Active::Values blow;
  blow._hit_type = EHitType::Range;
  blow._hit_id = 5;
  // Only 1001 and 1011 get an active row. One is open to all classes and the other to wizards, so
  // a knight can learn just the first.
  for (const auto& [key, learner] : {std::pair{1001, EClass::All}, {1011, EClass::Wizard}}) {
    blow._key = key;
    blow._class = static_cast<int32_t>(learner);
    Table_Skill_Active::Add(blow);
  }

  EXPECT_EQ(FindSkill(1001).active->_key, 1001);
  EXPECT_EQ(FindSkillLevel(1001, 2)->_key, 1002);
  EXPECT_EQ(FindSkillLevel(1001, 3), nullptr);
  EXPECT_EQ(Keys(LearnableSkills(EClass::Knight)), std::vector{1001});
  EXPECT_EQ(Keys(LearnableSkills(EClass::Wizard)), (std::vector{1001, 1011}));

  engine::LogCapture log;
  // The passive skill has a base row but no row in the passive table. The base is still returned
  // and the gap is logged.
  EXPECT_NE(FindSkill(1021).base, nullptr);
  EXPECT_TRUE(log.Contains("Table_Skill_Passive not found(key = 1021)"));
  Table_Skill_HitRange::Clear();
  // The hit type picks the table and _hit_id the row in it. With the range table empty nothing is
  // found; once row 5 exists the range is filled in, while the body stays null because this skill
  // hits by range.
  EXPECT_EQ(FindSkillHit(blow).range, nullptr);
  Table_Skill_HitRange::Add({._key = 5});
  EXPECT_NE(FindSkillHit(blow).range, nullptr);
  EXPECT_EQ(FindSkillHit(blow).body, nullptr);
}

TEST(Buffs, PerkTreesGoRound) {
  Table_Perk_Group::Clear();
  for (const auto& [key, use] : {std::pair{1, true}, {2, false}, {4, true}, {6, true}}) {
    Table_Perk_Group::Add({._key = key, ._use = use});
  }
  // Tree 2 is not in use and key 3 does not exist, so the step back from 4 lands on 1. Going past
  // either end continues at the other, which is why 6 comes before 1.
  EXPECT_EQ(PerkTreeBefore(4)->_key, 1);
  EXPECT_EQ(PerkTreeBefore(1)->_key, 6);
  EXPECT_EQ(PerkTreeAfter(1)->_key, 4);
  EXPECT_EQ(PerkTreeAfter(6)->_key, 1);
}

// Prepares one collectible item with two steps and two item groups with three levels each.
// GoogleTest builds a new fixture for every test, so the tables are cleared and refilled each
// time. Group makes a player's record for one of the groups.
class CollectionTest : public testing::Test {
 protected:
  CollectionTest() {
    Table_Item_Base::Clear();
    Table_Encyclopedia_Material::Clear();
    Table_Encyclopedia_Main::Clear();
    Table_Encyclopedia_Effect::Clear();
    Table_String::Clear();
    Table_Item_Base::Add({._key = 5, ._item_type = EItemType::Booty});
    Table_Encyclopedia_Material::Add({._key = 1, ._item_id = 5, ._step = 0, ._need_count = 10});
    Table_Encyclopedia_Material::Add({._key = 2, ._item_id = 5, ._step = 1, ._need_count = 20});
    const auto add = [](int32_t level, int32_t need_exp, int32_t value) {
      // The key is taken before the loop because the list grows by two rows in it. The ring gets
      // this key and the helm the next one, so the three calls use keys 1 to 6 without a clash.
      const int32_t key = 1 + static_cast<int32_t>(Table_Encyclopedia_Main::_list.size());
      for (const EItemType group : {EItemType::Ring, EItemType::Helm}) {
        Table_Encyclopedia_Main::Add({._key = key + (group == EItemType::Helm),
                                      ._group = group,
                                      ._level = level,
                                      ._need_exp = need_exp,
                                      ._effect = 1,
                                      ._value = value});
      }
    };
    add(0, 100, 0);
    add(1, 300, 7);
    add(999, 0, 50);
    Table_Encyclopedia_Effect::Add({._key = 1, ._effect = "attack"});
    // The bonus name expected in the tests is this text, not the lower-case word from the effect
    // row.
    Table_String::Add({._key = 1604, ._english = "Attack"});
  }

  static std::shared_ptr<DBGame_tb_player_collection_stat> Group(EItemType type, int32_t level, int32_t exp) {
    auto group = std::make_shared<DBGame_tb_player_collection_stat>();
    group->item_type = type;
    group->level = level;
    group->exp = exp;
    return group;
  }
};

TEST_F(CollectionTest, ItemsGoThroughTheirSteps) {
  struct Case {
    int32_t level, count, have, need;
    bool can_claim;
  };
  // The collected count runs on over all steps, so what the earlier steps used up is subtracted:
  // at level 1 a count of 30 leaves 20 after the 10 of step 0. Have and need meet there, and the
  // step can be claimed.
  for (const Case& test :
       {Case{0, 9, 9, 10, false}, {0, 10, 10, 10, true}, {1, 10, 0, 20, false}, {1, 30, 20, 20, true}}) {
    DBGame_tb_player_collection_item item;
    item.item_id = 5;
    item.level = test.level;
    item.collection_count = test.count;
    EXPECT_EQ(CurrentStep(item).have, test.have);
    EXPECT_EQ(CurrentStep(item).need, test.need);
    EXPECT_EQ(CurrentStep(item).CanClaim(), test.can_claim);
    // The steps are numbered 0 and 1, so level 2 is past the last one: complete, with nothing more
    // to claim.
    item.level = 2;
    EXPECT_TRUE(CurrentStep(item).is_complete);
    EXPECT_FALSE(CurrentStep(item).CanClaim());
  }
  // Item 5 is of type Booty but is listed under Material.
  EXPECT_EQ(CollectibleItems(EItemType::Material), std::vector{5});
}

TEST_F(CollectionTest, GroupsRiseAndGiveBonuses) {
  struct Case {
    int32_t level, exp;
    float gauge;
    bool can_level_up;
    int32_t bonus;
  };
  // Experience also runs on over the levels, so the gauge measures from the previous need: (200 -
  // 100) / (300 - 100) is 0.5. With 50 at level 1 the result would be negative and is held at 0.
  // Level 999 is full without a further rise. Level 5 has no row; it also shows a full gauge, with
  // a bonus of 0.
  for (const Case& test : {Case{0, 50, 0.5f, false, 0},
                           {0, 100, 1, true, 0},
                           {1, 200, 0.5f, false, 7},
                           {1, 50, 0, false, 7},
                           {999, 0, 1, false, 50},
                           {5, 0, 1, false, 0}}) {
    const auto group = Group(EItemType::Ring, test.level, test.exp);
    EXPECT_EQ(CollectionGauge(*group), test.gauge);
    EXPECT_EQ(CanLevelUp(*group), test.can_level_up);
    EXPECT_EQ(BonusOf(*group).value, test.bonus);
    EXPECT_EQ(BonusOf(*group).name, "Attack");
  }
  // Both groups raise the same effect, so their values 7 and 50 are added into a single bonus.
  const auto bonuses = BonusesOf({Group(EItemType::Ring, 1, 0), Group(EItemType::Helm, 999, 0)});
  ASSERT_EQ(bonuses.size(), 1u);
  EXPECT_EQ(bonuses[0].value, 57);
}

}  // namespace
