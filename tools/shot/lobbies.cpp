/*
 * Registers pictures of the raid and arena lobbies, the mine, and the prompts about ranks, boss
 * rush and matches. Many are reached by their way alone; others run a function after it, which
 * changes the hero's records or plays a stage before it opens the panel, so that the panel is
 * filled from the new state. Panels that are awaited are handled in detached coroutines, which
 * finish while the game runs on before the picture is taken. The three matching prompts have no
 * way and are drawn without a game.
 */
#include "Sample.h"
#include "data/PlayedHero.h"
#include "game/commands/adventures/StageCommands.h"
#include "net/http/WebClient.h"
#include "records/Player.h"
#include "records/Pvp.h"
#include "ui/spare/Matching.h"
#include "ui/stages/StageRules.h"
#include "ui/stages/UIPanel_AskEnterBossRush.h"
#include "ui/stages/arena/UIPanel_ArenaRank.h"
#include "ui/stages/lobby/UIPanel_RankReward.h"

static Sample raid_lobby("Panel_RaidLobby", "do village",
                         [](UIManager& ui) { ui.ShowPanel(EUIPanelType::Panel_RaidLobby); });
static Sample league("Panel_PVPLobby", "do village", [](UIManager& ui) { ui.ShowPanel(EUIPanelType::Panel_PVPLobby); });

static Sample raid_beaten("Panel_RaidLobby:beaten", "do village", [](UIManager& ui) {
  // The stage is entered before it is reported as cleared, and both name stage 1 of the same raid.
  // The lobby opens last, after the report has been sent.
  WebClientController::EnterStage(kRaidId, 1, {}, {});
  const engine::ValueMap assault{{"dungeon_id", kRaidId}, {"stage_no", 1}, {"damage", 50'000'000}};
  WebClient::Instance().Post("/stage/clear_raid1_v1", assault, {}, false);
  ui.ShowPanel(EUIPanelType::Panel_RaidLobby);
});
// The part before the slash names the panel in which the button is looked for.
static Sample raid_store("Panel_RaidLobby:exchange", "do map\ndo raid-lobby\ntap Panel_RaidLobby/Exchange");
static Sample raid_best("Panel_RaidLobby:ranking", "do map\ndo raid-lobby\ntap Panel_RaidLobby/Ranking");
static Sample raid_rules("Panel_RaidLobby:rules", "do map\ndo raid-lobby\ntap Panel_RaidLobby/Rules");

// The way visits the lobby first, so the arena's records are there to be changed, and the panel is
// shown again at the end to be filled from them.
static Sample league_crowded("Panel_PVPLobby:crowded", "do league-lobby\ngive 6 9999", [](UIManager& ui) {
  constexpr char kName[] = "Wilhelmina Woodm";
  DBGame_tb_player& hero = TheHero();
  DBGame_tb_player_pvp_normal& mine = *hero.pvp_normal_my_info;
  // One chained assignment gives the five fields the same six digits, to try their widths
  // together.
  mine.scores = mine.rank_current = mine.rank_highest = mine.total_wins = mine.winning_streak = 123'456;
  mine.try_count_remains = 0;
  mine.current_try_count = 10;
  mine.increase_try_count = 9;
  // 3599 seconds are 59 minutes and 59 seconds, the last value below a full hour.
  mine.refresh_remainsec_free = 3599;
  for (const auto& offer : hero.pvp_normal_challengers) offer->challenger_rank = offer->challenger_scores = 123'456;
  // The first fight is won by the hero and the second by the challenger, so both outcomes are
  // seen. With fewer than two challengers at() throws, which DrawInGame reports before it saves
  // the picture.
  hero.pvp_normal_challengers.at(0)->winner_id = hero.id;
  hero.pvp_normal_challengers.at(1)->winner_id = hero.pvp_normal_challengers.at(1)->challenger_id;
  for (const auto& rival : hero.pvp_normal_players) rival->name = kName;
  for (const auto& ranker : hero.pvp_normal_rankers) ranker->player_name = kName;
  ui.ShowPanel(EUIPanelType::Panel_PVPLobby);
});
static Sample league_store("Panel_PVPLobby:exchange", "do league-lobby\ntap Panel_PVPLobby/Exchange");
static Sample league_best("Panel_PVPLobby:ranking", "do league-lobby\ntap Panel_PVPLobby/Ranking");
static Sample league_tiers("Panel_PVPLobby:rewards", "do league-lobby\ntap Panel_PVPLobby/Rules\ntap _toggle_reward");

static Sample mine("Panel_MyDungeonList:mine", "do mine\nwait 2");
static Sample mine_chest("Panel_MyDungeonList:mine-chest", "do mine\nwait 2\ntap Chest1");
static Sample mine_seam("Panel_MyDungeonList:mine-seam", "do mine\ntap GoldSeam/Dig");

// The panel may not be ready at once, so the coroutine waits for it. Its parameter is held by
// value in the coroutine's frame and stays usable after the caller has returned.
static Task<> AskBossRush(Ref<UIManager> ui) {
  const auto panel = co_await ui->GetPanel<UIPanel_AskEnterBossRush>(EUIPanelType::Panel_AskEnterBossRush);
  panel->Show();
  panel->Init(true, {});
}
static Sample boss_rush("Panel_AskEnterBossRush", "do village", [](UIManager& ui) { Detach(AskBossRush(&ui)); });

// Serves two panel types that share the class UIPanel_RankReward, so the type decides which layout
// is seen.
static Task<> ShowRankReward(Ref<UIManager> ui, EUIPanelType type) {
  const auto panel = co_await ui->GetPanel<UIPanel_RankReward>(type);
  panel->Show();
  panel->SetRankReward({.rank = 12, .round_no = 3, .item_id = 6 /* Honour Medal */, .item_count = 200});
}
static Sample raid_rank("Panel_RankReward", "do village",
                        [](UIManager& ui) { Detach(ShowRankReward(&ui, EUIPanelType::Panel_RankReward)); });
static Sample league_rank("Panel_PVPNormalReward", "do village",
                          [](UIManager& ui) { Detach(ShowRankReward(&ui, EUIPanelType::Panel_PVPNormalReward)); });

// Drawn without a game, so the texts are given here in place of a real match.
static Sample match_found("Panel_MatchingConfrim", [](UIManager& ui) {
  Get<UIPanel_MatchingConfrim>(ui, EUIPanelType::Panel_MatchingConfrim)
      .Show("Iron Greta awaits you in the arena.", "A match!");
});
static Sample match_notice("Panel_MatchingNotice", [](UIManager& ui) {
  Get<UIPanel_MatchingNotice>(ui, EUIPanelType::Panel_MatchingNotice).Show("A match!", 10);
});
static Sample match_sought("Panel_MatchingCancel", [](UIManager& ui) {
  Get<UIPanel_MatchingCancel>(ui, EUIPanelType::Panel_MatchingCancel).Show("Looking for an opponent...", {});
});
// This is a layout and not a panel type, so it is made by name and hung under the UI.
static Sample fights("UIPvPLog_Popup", "do village",
                     [](UIManager& ui) { LayoutRef{"UIPvPLog_Popup"}.Make(&ui.object()); });

// Takes a scrap of markup such as <ArenaRank/>, reads it as a layout and hangs a copy under the
// UI. Both pages are found through UIArenaPage, so a widget without that component cannot be shown
// this way.
static void ShowArenaPage(UIManager& ui, const char* widget) {
  const engine::Template layout = ui.engine().Get<engine::LayoutFiles>().Read(widget, "sample");
  Instantiate(layout.root(), &ui.object()).GetComponent<UIArenaPage>()->Show();
}
static Sample arena_rank("UIPanel_ArenaRank", "do village", [](UIManager& ui) { ShowArenaPage(ui, "<ArenaRank/>"); });
static Sample arena_past("UIPanel_ArenaHistory", "do village",
                         [](UIManager& ui) { ShowArenaPage(ui, "<ArenaHistory/>"); });
