/*
 * Checks that learning a skill or a perk leaves the same result in the manager, in the player's
 * record and on the server. A newly built SkillManager shows what the record holds, and calling
 * Play first shows what the server has kept. Hear runs a request and yields what its callback was
 * told.
 */
#include "game/combat/skills/PerkManager.h"
#include "game/combat/skills/SkillManager.h"
#include "records/Player.h"
#include "tests/game/OnServer.h"

namespace {

struct LearningTest : OnServer {
  // An empty button counts as 0, so the position in the list is the number of the button.
  static std::vector<int32_t> KeysOnButtons(const SkillManager& skills) {
    std::vector<int32_t> keys;
    for (const auto& quick : skills.pQuicks()) keys.push_back(quick->Skill() ? quick->Skill()->_baseInfo->_key : 0);
    return keys;
  }
};

TEST_F(LearningTest, ButtonsAndBooksAreTheSameHereInTheRecordAndOnTheServer) {
  constexpr int32_t kBook = 8001, kItsSkill = 1001;
  SkillManager skills(&hero());
  const SkillManager::SlotPtr slot = skills.GetSlotWithGroupKey(kItsSkill);
  ASSERT_TRUE(slot);
  const int32_t known = slot->_skillInfo->_baseInfo->_key;
  // Empties all buttons first, so the expected list does not depend on what the hero starts with.
  for (const auto& quick : skills.pQuicks()) skills.RegToQuick(nullptr, quick);
  skills.RegToQuick(slot, skills.pQuicks()[0]);
  skills.SwapQuick(skills.pQuicks()[0], skills.pQuicks()[2]);
  Give(kBook);
  EXPECT_TRUE(Hear<bool>(
      [&](auto done) { ASSERT_EQ(skills.ReadSkillBook(nullptr, bags().GetInvenSlotByItemId(kBook), done), 0); }));

  // The skill moved from button 0 to button 2, and the book raised it by one level, so the button
  // must follow to the next key.
  const std::vector<int32_t> expected = {0, 0, known + 1, 0, 0};
  EXPECT_EQ(KeysOnButtons(skills), expected);
  EXPECT_EQ(KeysOnButtons(SkillManager(&hero())), expected);
  EXPECT_EQ(bags().GetItemCountInInventory(kBook), 0);
  Play("Aldric");
  EXPECT_EQ(KeysOnButtons(SkillManager(&hero())), expected);
}

TEST_F(LearningTest, APerkTakesPointsUntilTheServerRefuses) {
  OnTheServer([](server::World&, server::HeroRecord& record) { record.stat->remain_skill_point = 10; });
  Play("Aldric");
  PerkManager perks(GlobalData::Instance()._selected_player);
  const auto open =
      std::ranges::find_if(perks.pSlots(), [](const auto& slot) { return !slot->IsParent() && slot->_point == 0; });
  ASSERT_NE(open, perks.pSlots().end());
  const int32_t unspent = perks.pRemainPoint(), most = (*open)->_info->_max_point;
  // Makes sure that points do not run out before the perk is full.
  ASSERT_GE(unspent, most);
  // Tries once more than the perk allows; only that last attempt may be refused, and it must cost
  // nothing.
  for (int32_t point = 0; point <= most; ++point)
    EXPECT_EQ(Hear<bool>([&](auto done) { perks.Learn(*open, done); }), point < most);
  EXPECT_EQ((*open)->_point, most);
  EXPECT_EQ(perks.pRemainPoint(), unspent - most);
}

}  // namespace
