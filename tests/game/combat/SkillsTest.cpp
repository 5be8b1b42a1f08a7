/*
 * Checks how learned skills, skill buttons, skill books and perks turn into what a hero can use.
 * The skill tests fill the player record through Knowing, have the hero set up its manager from
 * that record, and then question the manager. Those about chains and cooldowns set a remaining
 * time by hand and let it run down with Pass. The perk test fills the record itself and builds its
 * own PerkManager from the selected player.
 */
#include "game/combat/skills/PerkManager.h"
#include "game/combat/skills/SkillManager.h"
#include "game/items/ItemTool.h"
#include "game/items/inventory/Slot.h"
#include "tests/game/combat/CombatTest.h"

namespace {

struct SkillsTest : CombatTest {
  static constexpr int32_t kClose = 1001, kThrown = 5001, kBookOfClose = 8001;

  // The manager of a hero who has learned these, and has those on its buttons.
  SkillManager& Knowing(const std::vector<int32_t>& learned, std::vector<int32_t> buttons) {
    // The record must be complete before InitSkillManager, which is given the selected player. Ids
    // count from 1 in the order of `learned`, so a slot's id tells which row it came from.
    record().skills.clear();
    for (const int32_t key : learned) {
      const auto& row = record().skills.emplace_back(std::make_shared<DBGame_tb_player_skill>());
      row->id = static_cast<int32_t>(record().skills.size());
      row->skill_id = key;
    }
    record().skill_quickslot = {std::make_shared<DBGame_tb_player_skill_quickslot>()};
    record().skill_quickslot[0]->slots = std::move(buttons);
    hero().InitSkillManager(GlobalData::Instance()._selected_player);
    return *hero()._skillmanager;
  }
};

TEST_F(SkillsTest, AGroupHasOneSlotWithItsHighestLevel) {
  // Keys 1003 and 1005 belong to one group, so the four rows make two slots, with none for 987654.
  // The group's slot keeps the id of its first row, 1, but holds the higher skill, 1005 at level
  // 5. The button with 1003 is therefore left without a skill.
  const SkillManager& skills = Knowing({kClose + 2, kClose + 4, 987654, kThrown}, {kClose + 2, kClose + 4, 0});
  ASSERT_EQ(skills.pSlots().size(), 2u);
  EXPECT_EQ(skills.pSlots()[0]->_id, 1);
  EXPECT_FALSE(skills.pQuicks()[0]->Skill());
  EXPECT_EQ(skills.pQuicks()[1]->Skill()->_baseInfo->_level, 5);
  EXPECT_FALSE(skills.HasSkillInQuick(kThrown));
}

TEST_F(SkillsTest, AChainGoesOnOnlyWithinItsWindow) {
  SkillManager& skills = Knowing({}, {});
  // Three steps are the fewest that tell a first, a middle and a last one apart. The weapon is
  // found by the chain's group, because its skill key decides which chain it uses.
  const auto& [group, chain] =
      *std::ranges::find_if(skills.pDefaultSkills(), [](const auto& entry) { return entry.second.size() == 3; });
  const auto weapon = std::find_if(Table_Item_Weapon::_list.begin(), Table_Item_Weapon::_list.end(),
                                   [key = group](const auto* row) { return row->_skill_key == key; });
  const EquipInfo sword((*weapon)->_key);
  const auto after = [&](const SkillManager::SkillPtr& step, float seconds) {
    skills._defaultSkillInfo_lastUsed = step;
    skills._defaultSkillInfo_lastUsed_checkTime = 0.1f;
    Pass(seconds);
    return skills.GetDefaultSkill(&sword);
  };
  EXPECT_EQ(after(nullptr, 0), chain[0]);
  EXPECT_EQ(after(chain[0], 0.05f), chain[1]);
  EXPECT_EQ(after(chain[2], 0.05f), chain[0]);
  // Inside the window chain[1] would lead to chain[2], so chain[0] shows that 0.15 seconds outlast
  // the 0.1 allowed.
  EXPECT_EQ(after(chain[1], 0.15f), chain[0]);
  skills.pIsPVPMode(true);
  EXPECT_EQ(skills.GetDefaultSkill(nullptr)->_baseInfo->_key, 2);
}

TEST_F(SkillsTest, OnlySkillsOnButtonsCoolDownAndAreChosen) {
  SkillManager& skills = Knowing({kClose, kThrown, 2001}, {kThrown, kClose});
  const auto chosen_by = [&](EClass hero_class) { return skills.GetPlayerSkill_Random(hero_class)->_baseInfo->_key; };
  EXPECT_EQ(chosen_by(EClass::Knight), kClose);
  EXPECT_EQ(chosen_by(EClass::Wizard), kThrown);

  // A second takes the two skills on buttons from 3.5 to 2.5, so both still wait and a default
  // skill is chosen. The cut is half of a skill's full cooldown: 4 seconds finish one, while 2
  // leave the other at 0.5. The slot of 2001 is on no button, so neither step touches it and it
  // isn't counted as waiting.
  for (const auto& slot : skills.pSlots()) slot->_skillInfo->_remainTime = 3.5f;
  Pass(1);
  EXPECT_TRUE(SkillInfo::IsDefaultSkill(chosen_by(EClass::All)));
  skills.ReduceCoolTimeWithoutDefault(0.5f);  // of 8 and of 4 seconds
  EXPECT_EQ(skills.GetWaitingSkillCount(), 1);
  EXPECT_EQ(skills.pSlots()[2]->_skillInfo->_remainTime, 3.5f);
}

TEST_F(SkillsTest, AReadyMadeCharactersSkillsAreOnlyLent) {
  SkillManager& skills = Knowing({kClose}, {0, kClose});
  // The backup has to come before the preset replaces the buttons, or RollBack would not have the
  // hero's own to return to. The 0 in the preset takes up no button, so kThrown comes first.
  skills.BackupSlots();
  const Table_FriendlyPVP_Character::Values preset{._skills = {0, kThrown}};
  skills.Init_WithFriendPVPSkills(&preset);
  ASSERT_EQ(skills.pQuicks().size(), 5u);
  EXPECT_EQ(skills.pQuicks()[0]->Skill()->_baseInfo->_key, kThrown);
  skills.RollBack();
  EXPECT_EQ(skills.GetQuick(skills.GetSlotWithSkillKey(kClose)), skills.pQuicks()[1]);
}

TEST_F(SkillsTest, ABookSaysWhyItCannotBeRead) {
  Slot_Inven slot;
  EXPECT_EQ(Knowing({}, {}).CheckReadSkill(&slot), -99);
  slot._itemInfo = std::make_shared<SkillBookInfo>(kBookOfClose);
  EXPECT_EQ(Knowing({}, {}).CheckReadSkill(&slot), -3);
  EXPECT_EQ(Knowing({kClose + 9}, {}).CheckReadSkill(&slot), -1);
  // Changes to the record stay for the later calls, so the last one, with a dexterity of -1, still
  // has level 5.
  record().stat->level = 5;
  EXPECT_EQ(Knowing({kClose}, {}).CheckReadSkill(&slot), 0);
  record().stat->dexterity = -1;
  EXPECT_EQ(Knowing({}, {}).CheckReadSkill(&slot), -6);
}

// The first tree: 101 opens the rivals 102 and 103, either of which opens the rivals 104 and 105.
TEST_F(SkillsTest, PerksAreOpenedByAFullParentAndShutOutByARival) {
  record().perks.Clear();
  for (const auto& [key, points] :
       std::map<int32_t, int32_t>{{101, 4}, {102, 0}, {103, 2}, {104, 0}, {105, 0}, {987654, 1}}) {
    const auto perk = std::make_shared<DBGame_tb_player_perk>();
    perk->perk_id = key;
    perk->point = points;
    record().perks.Set(key, perk);
  }
  const PerkManager perks(GlobalData::Instance()._selected_player);
  const auto perk = [&](int32_t key) -> PerkManager::Slot& { return *perks.GetSlot_WithPerkKey(key); };
  // The sum is 4 + 2, without the point of 987654. Perk 102 sees the 2 points of its rival 103,
  // while 103 sees none in 102.
  EXPECT_EQ(perks.GetAllPoint(1), 6);
  EXPECT_EQ(perks.GetAgainstPoint(perk(102)), 2);
  EXPECT_EQ(perks.GetAgainstPoint(perk(103)), 0);
  EXPECT_FALSE(perks.IsParentPointMax(perk(104)));
  // A third point fills 103, and one full parent is enough to open 104 though 102 is empty. The
  // same third point in 105 then completes the tree, with its rival 104 still at 0.
  perk(103)._point = 3;
  EXPECT_TRUE(perks.IsParentPointMax(perk(104)));
  EXPECT_FALSE(perks.IsMaster(1));
  perk(105)._point = 3;
  EXPECT_TRUE(perks.IsMaster(1));
}

}  // namespace
