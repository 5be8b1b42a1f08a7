/*
 * Shows the quest log, the card of today's quests, the arrows, the probe and the guide missions.
 * Most samples go through one coroutine, which awaits a panel, shows it and then lets a callback
 * press or fill it. Those that need quests under way first change the records of the selected
 * hero, so that the panel finds them when it opens.
 */
#include "Sample.h"
#include "data/GlobalData.h"
#include "records/Player.h"
#include "records/Quest.h"
#include "ui/quests/UIPanel_QuestGuide.h"
#include "ui/quests/UIPanel_QuestLog.h"
#include "ui/quests/UIPanel_QuestProbe.h"
#include "ui/quests/UIPanel_TodayQuestComplete.h"

// Shows a panel, and then hands it to `fill`.
template <class Panel>
static Task<> ShowQuestPanel(Ref<UIManager> ui, EUIPanelType type, std::function<void(Panel&)> fill) {
  // The callback is held by value, because the coroutine goes on after its caller has returned. It
  // runs after Show, and so has the last word on what is seen.
  const auto panel = co_await ui->GetPanel<Panel>(type);
  panel->Show();
  fill(*panel);
}

static void BeBusy() {
  DBGame_tb_player& hero = *GlobalData::Instance()._selected_player;
  // These writes go straight into the selected hero's own records, so a hero must be selected, and
  // what is set here stays for whatever reads the records later.
  hero.today_quest->quest = {50, 130, 1, 0, 1, 1, 3};
  hero.today_quest->reward = {0, 0, 1};
  for (const int32_t id : {1010, 4070 /* the longest title */, 4090}) {
    hero.GetNpcQuest(id)->is_taken_reward = false;
    // Only 1010 is complete. As no reward has been taken, that one is ready to be claimed, while
    // the other two are still under way.
    hero.GetNpcQuest(id)->is_complete = id == 1010;
  }
}

static Sample quest_log("Panel_QuestLog", "do village", [](UIManager& ui) {
  BeBusy();
  ui.ShowPanel(EUIPanelType::Panel_QuestLog);
});
static Sample weekly_quests("Panel_QuestLog:weekly", "do village\ntap Btn_Quest\ntap Tab_Weekly");
static Sample quest_details("Panel_QuestLog:details", "do village", [](UIManager& ui) {
  // The panel's type has to be named, since a lambda that takes auto& gives the compiler nothing
  // to deduce it from.
  Detach(ShowQuestPanel<UIPanel_QuestLog>(&ui, EUIPanelType::Panel_QuestLog, [](auto& log) {
    log.OnClick_CompletedQuestItem(Table_NpcQuest::GetItem(4115 /* the longest talk */));
  }));
});
static Sample quest_card("Panel_TodayQuestComplete", "do village", [](UIManager& ui) {
  BeBusy();
  Detach(ShowQuestPanel<UIPanel_TodayQuestComplete>(&ui, EUIPanelType::Panel_TodayQuestComplete,
                                                    [](auto& cards) { cards.ShowTodayQuestComplete(1); }));
});
static Sample quest_arrows("Panel_QuestGuide", "do village", [](UIManager& ui) {
  Detach(ShowQuestPanel<UIPanel_QuestGuide>(&ui, EUIPanelType::Panel_QuestGuide, [](auto& arrows) {
    // The target is given first, so that the call to show the way has somewhere to lead.
    arrows.SetTarget(EMapObjectType::BlackSmith);
    arrows.ShowGoToNpc();
  }));
});
static Sample quest_probe("Panel_QuestProbe", [](UIManager& ui) {
  Detach(ShowQuestPanel<UIPanel_QuestProbe>(&ui, EUIPanelType::Panel_QuestProbe, [](auto& find) { find.Init(4030); }));
});
static Sample guide_missions("Panel_GuideMission", "do village",
                             [](UIManager& ui) { ui.ShowPanel(EUIPanelType::Panel_GuideMission); });
