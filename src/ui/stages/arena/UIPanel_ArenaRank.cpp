/*
 * Draws the arena ranking and the list of past games, twenty rows at a time. UIArenaPage does the
 * paging and asks the derived page for its count, its pattern row and each new row. Show asks the
 * server only if the page holds no records; the answer goes to Refresh, which stores the list and
 * draws it from the top. The ranking's buttons redraw from that stored list, and both pages drop
 * theirs when disabled.
 */
#include "ui/stages/arena/UIPanel_ArenaRank.h"

#include "data/tables/TableManager.h"
#include "engine/text/Markup.h"
#include "game/commands/rewards/EventCommands.h"
#include "records/Pvp.h"
#include "ui/framework/Rows.h"
#include "ui/framework/UISound.h"
#include "ui/stages/lobby/Lobby.h"

REGISTER_COMPONENT(UIArenaPlayer);
REGISTER_COMPONENT(UIArenaPlayerHistory);
OPERATIONS(UIArenaPage, RefreshData, OnClick_Close);
REGISTER_COMPONENT(UIPanel_ArenaRank);
OPERATIONS(UIPanel_ArenaRank, OnClick_TopRank, OnClick_MoreRank, OnClick_MyRank);
REGISTER_COMPONENT(UIPanel_ArenaHistory);

void UIArenaPlayer::Set(int32_t place, const DBGame_tb_pvp_nvsn_player_rank& ranker, bool is_highlighted) {
  const std::string_view look = is_highlighted ? "<color=#FFCC00>{0}</color>" : "{0}";
  rank->SetText(engine::Format(look, place));
  // The name is escaped, so markup typed into it appears as text and cannot break the colour tag
  // around it.
  player->SetText(engine::Format(look, engine::EscapeMarkup(ranker.player_name)));
  winCount->SetText(engine::Format(look, ranker.win));
}

void UIArenaPlayerHistory::Set(const DBGame_tb_pvp_nvsn_player_history& game) {
  player->SetText(engine::EscapeMarkup(game.player_name));
  prize_gold->SetText(std::to_string(game.prize_gold));
  prize_guild->SetText(std::to_string(game.prize_guild));
  regdate->SetText(game.regdate.Format("yyyy-MM-dd"));
}

void UIArenaPage::Show() {
  object().SetActive(true);
  if (Count() == 0) RefreshData();
}

void UIArenaPage::ShowLog(bool append, int32_t start, bool highlight) {
  if (!append) ::ClearRows(Pattern());
  // Appending ignores `start` and goes on at lastOffset. With 45 records the draws cover indices 0
  // to 19, 20 to 39 and 40 to 44, after which HasMore is false.
  start = append ? lastOffset : std::clamp(start, 0, Count());
  lastOffset = std::min(Count(), start + unitShowListNumber);
  for (int32_t i = start; i < lastOffset; ++i) AddRow(i, highlight);
  _nobody->SetActive(Count() == 0);
  if (!append) Lobby::ScrollTo(*_scrollrect_news, 1);
}

// ---- The ranking ----

void UIPanel_ArenaRank::Refresh(Rankers list, int32_t my_rank) {
  rankers = std::move(list);
  myRank = std::max(my_rank, 0);
  showMyRankText->SetText(myRank < 1 ? "" : TableManager::GetString(2415 /* Your rank: {0} */, myRank));
  Draw(false);
}

void UIPanel_ArenaRank::Draw(bool append, int32_t start, bool highlight) {
  ShowLog(append, start, highlight);
  // Must follow ShowLog, which moves the lastOffset that HasMore compares.
  _btn_more->interactable = HasMore();
}

void UIPanel_ArenaRank::RefreshData() {
  WebClientController::ArenaNvsNGetRank(Bind(this, &UIPanel_ArenaRank::Refresh));
}

// Indices count from 0 and places from 1, so a myRank of 0 matches no row.
void UIPanel_ArenaRank::AddRow(int32_t index, bool highlight) {
  ::AddRow(*arenaPlayer).Set(index + 1, *rankers[index], highlight && index + 1 == myRank);
}

void UIPanel_ArenaRank::OnClick_TopRank() {
  PlayUISound(sound::UI_Npc_Btn_Touch);
  Draw(false);
}

void UIPanel_ArenaRank::OnClick_MoreRank() {
  PlayUISound(sound::UI_Npc_Btn_Touch);
  Draw(true);
}

void UIPanel_ArenaRank::OnClick_MyRank() {
  PlayUISound(sound::UI_Npc_Btn_Touch);
  // Starts half a page above the hero: rank 57 gives index 47, so places 48 to 67 are drawn. Ranks
  // below 10 give a negative start, which ShowLog raises to 0.
  Draw(false, myRank - unitShowListNumber / 2, true);
}

void UIPanel_ArenaRank::OnDisabled() {
  rankers.clear();
  myRank = 0;
}

// ---- The past games ----

void UIPanel_ArenaHistory::Refresh(Games list) {
  history = std::move(list);
  ShowLog(false);
}

void UIPanel_ArenaHistory::RefreshData() {
  WebClientController::ArenaNvsNGetHistory(Bind(this, &UIPanel_ArenaHistory::Refresh));
}

void UIPanel_ArenaHistory::AddRow(int32_t index, bool) { ::AddRow(*arenaHistoryPlayer).Set(*history[index]); }
