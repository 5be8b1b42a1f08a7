/*
 * Checks that the quest log opens on the tab where a reward can be taken: the daily rewards are
 * marked as taken and one weekly quest is filled up to its target.
 */
#include "records/Quest.h"
#include "tables/Mission.h"
#include "tests/game/OnServer.h"
#include "ui/quests/UIPanel_QuestLog.h"

namespace {

struct QuestLog : OnServer {};

TEST_F(QuestLog, OpensOnTheListWhereARewardWaits) {
  const CounterQuestRow& quest = *Table_TodayQuest_WeeklyQuest::_list[0];
  // Keys count from 1 and slots from 0, so the quest with key 1 is in slot 0.
  const auto slot = static_cast<size_t>(quest._key - 1);
  hero().today_quest->reward.fill(1);
  hero().weekly_quest->quest[slot] = quest._check_count;
  hero().weekly_quest->reward[slot] = 0;
  const auto loading = UIManager::Instance()->GetPanel(EUIPanelType::Panel_QuestLog);
  Until([&] { return loading.Done(); });
  UIPanel_Base& log = **loading.Result();
  log.Show();
  EXPECT_TRUE(log.object().FindDeep("Tab_Weekly")->GetComponent<Toggle>()->IsOn());
}

}  // namespace
