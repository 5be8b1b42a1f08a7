#include "game/monsters/Monster.h"
#include "tests/game/Arena.h"
#include "ui/settings/console/UIPanel_Cheater.h"

namespace {

struct Console : Arena {
  void Run(const std::string& line) {
    engine.Create("Console").AddComponent<UIPanel_Cheater>().Parse(line);
    Pass(0.5f);
  }
  static const auto& monsters() { return MonsterManager::Instance()->pMonsters(); }
};

TEST_F(Console, SpawnsAndKillsMonsters) {
  Run("mon 10001 c3 lv7");
  ASSERT_TRUE(PassUntil([] { return monsters().size() == 3; }));
  EXPECT_EQ(monsters().begin()->second->pStatus()._level, 7);
  Run("allkill");
  EXPECT_TRUE(PassUntil([] { return monsters().empty(); }));
}

TEST_F(Console, TakesTheFirstWordThatFitsAndSurvivesNonsense) {
  for (const char* line :
       {"", "stage", "bb", "lll", "get_item x y", "reinforce_item 1 2", "mon", "mo 99999999999", "god"})
    Run(line);
  Run("hp 5");
  EXPECT_LT(hero().pHeroStatus()->_hp, 10);
  Run("hp");
  EXPECT_EQ(hero().pHeroStatus()->_hp, hero().pHeroStatus()->pHpMax_Calculated());
}

}  // namespace
