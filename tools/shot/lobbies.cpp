#include "Sample.h"
#include "ui/stages/UIPanel_AskEnterBossRush.h"
#include "ui/stages/arena/UIPanel_ArenaRank.h"
#include "ui/stages/lobby/UIPanel_RankReward.h"
#include "ui/stages/matching/Matching.h"

static Sample raid_lobby("Panel_RaidLobby", "do village", [](UIManager& ui) { ui.ShowPanel(EUIPanelType::Panel_RaidLobby); });
static Sample league("Panel_PVPLobby", "do village", [](UIManager& ui) { ui.ShowPanel(EUIPanelType::Panel_PVPLobby); });

static Task<> AskBossRush(Ref<UIManager> ui) {
  const auto panel = co_await ui->GetPanel<UIPanel_AskEnterBossRush>(EUIPanelType::Panel_AskEnterBossRush);
  panel->Show();
  panel->Init(true, {});
}
static Sample boss_rush("Panel_AskEnterBossRush", "do village", [](UIManager& ui) { Detach(AskBossRush(&ui)); });

static Task<> ShowRankReward(Ref<UIManager> ui, EUIPanelType type) {
  const auto panel = co_await ui->GetPanel<UIPanel_RankReward>(type);
  panel->Show();
  panel->SetRankReward({.rank = 12, .round_no = 3, .item_id = 6 /* Honour Medal */, .item_count = 200});
}
static Sample raid_rank("Panel_RankReward", "do village",
                        [](UIManager& ui) { Detach(ShowRankReward(&ui, EUIPanelType::Panel_RankReward)); });
static Sample league_rank("Panel_PVPNormalReward", "do village",
                          [](UIManager& ui) { Detach(ShowRankReward(&ui, EUIPanelType::Panel_PVPNormalReward)); });

static Sample match_found("Panel_MatchingConfrim", [](UIManager& ui) {
  Get<UIPanel_MatchingConfrim>(ui, EUIPanelType::Panel_MatchingConfrim).Show("Iron Greta awaits you in the arena.", "A match!");
});
static Sample match_notice("Panel_MatchingNotice", [](UIManager& ui) {
  Get<UIPanel_MatchingNotice>(ui, EUIPanelType::Panel_MatchingNotice).Show("A match!", 10);
});
static Sample match_sought("Panel_MatchingCancel", [](UIManager& ui) {
  Get<UIPanel_MatchingCancel>(ui, EUIPanelType::Panel_MatchingCancel).Show("Looking for an opponent...", {});
});
static Sample fights("UIPvPLog_Popup", "do village", [](UIManager& ui) { LayoutRef{"UIPvPLog_Popup"}.Make(&ui.object()); });

static void ShowArenaPage(UIManager& ui, const char* widget) {
  const engine::Template layout = ui.engine().Get<engine::LayoutFiles>().Read(widget, "sample");
  Instantiate(layout.root(), &ui.object()).GetComponent<UIArenaPage>()->Show();
}
static Sample arena_rank("UIPanel_ArenaRank", "do village", [](UIManager& ui) { ShowArenaPage(ui, "<ArenaRank/>"); });
static Sample arena_past("UIPanel_ArenaHistory", "do village", [](UIManager& ui) { ShowArenaPage(ui, "<ArenaHistory/>"); });
