/*
 * Shows one ranking of the catacombs as a list that grows page by page, with one tab for the top
 * and one around the hero's own rank. Open keeps rows that are still fresh, and otherwise empties
 * the list and calls RequestPage, whose answer AddPage turns into rows. Both tabs share one list,
 * offset and request counter, so loading one discards the rows of the other.
 */
#include "ui/npc/people/UITombRanking.h"

#include "data/GlobalColors.h"
#include "data/PlayedHero.h"
#include "data/tables/TableManager.h"
#include "engine/text/Markup.h"
#include "game/commands/Command.h"
#include "game/commands/adventures/TowerCommands.h"
#include "records/Player.h"
#include "records/Pvp.h"
#include "ui/npc/NpcSounds.h"

REGISTER_COMPONENT(UIBestPlayer);
REGISTER_COMPONENT(UITombRanking);
OPERATIONS(UITombRanking, OnClick_Rank, OnClick_MyRank, OnClick_RankViewMore, OnClick_CloseRank);

void UIBestPlayer::Refresh(const DBGame_tb_player_tomb_raider& entry) {
  _crown->SetActive(entry.rank_total == 1);
  _rank->SetText(std::to_string(entry.rank_total));
  _level->SetText(std::to_string(entry.max_level));
  _score->SetText(std::to_string(entry.max_score));
  // The name is escaped, so that tags in it show as plain text and can't restyle the line.
  _name->SetText(
      engine::Format("<color=#ffcc00>Lv{0}</color> {1}", entry.player_level, engine::EscapeMarkup(entry.player_name)));
  const bool is_own = entry.player_name == TheHero().name;
  _rank->color = _name->color = _level->color = is_own ? GlobalColors::Rarity_Epic : GlobalColors::Default_Text;
  _score->color = GlobalColors::Rarity_Epic;
}

const DBGame_tb_player_tomb_raider& UITombRanking::OwnRecord() const {
  return weekly ? *TheHero().tomb_dungeon_weekly : *TheHero().tomb_dungeon;
}

void UITombRanking::Reset() {
  object().SetActive(false);
  _text_my_rank->SetText(std::to_string(OwnRecord().rank_total));
  _text_my_records->SetText(
      TableManager::GetString(825 /* Best floor and score */, OwnRecord().max_level, OwnRecord().max_score));
}

void UITombRanking::OnClick_Rank() { Open(Tab::Top, 0); }

// Starts half a page before the hero: rank 23 gives max(23, 5) - 5 = 18, and a rank of 5 or less
// gives 0.
void UITombRanking::OnClick_MyRank() { Open(Tab::Mine, std::max(OwnRecord().rank_total, _limit / 2) - _limit / 2); }

void UITombRanking::Open(Tab tab, int32_t offset) {
  constexpr double kSecondsFresh = 600;
  NpcSounds::Touch();
  object().SetActive(true);
  _btn_rank_top->SetOnSilently(tab == Tab::Top);
  _btn_my_rank->SetOnSilently(tab == Tab::Mine);
  _btn_rank_top->interactable = tab != Tab::Top;
  _btn_my_rank->interactable = tab != Tab::Mine;
  _btn_rank_view_more->SetActive(false);
  double& fresh_until = tab == Tab::Top ? _last_update_time : _last_update_myrank_time;
  if (engine().clock.time < fresh_until) return;

  for (auto* row : _scrollrect->content->object().GetComponentsInChildren<UIBestPlayer>()) row->object().Destroy();
  // The destroyed rows may belong to either tab, so both times are cleared. This has to come
  // before the next line, or the chosen tab would lose its new time.
  _last_update_time = _last_update_myrank_time = 0;
  fresh_until = engine().clock.time + kSecondsFresh;
  _offset = offset;
  RequestPage(false);
}

void UITombRanking::OnClick_RankViewMore() {
  NpcSounds::Touch();
  _btn_rank_view_more->SetActive(false);
  _offset += _limit;
  RequestPage(true);
}

void UITombRanking::OnClick_CloseRank() {
  NpcSounds::Touch();
  object().SetActive(false);
}

void UITombRanking::RequestPage(bool is_further) {
  const auto loaded = Bind(this, [this, is_further, request = ++_request](std::optional<Page> page) {
    // If request 4 has gone out, a late answer to 3 is dropped, or its rows would mix with the
    // newer ones.
    if (request != _request) return;
    if (page) return AddPage(*page, is_further);
    // After a failure neither tab counts as fresh, so the next Open loads again.
    _last_update_time = _last_update_myrank_time = 0;
  });
  const auto ask = weekly ? WebClientController::GetTombRader_Weekly : WebClientController::GetTombRader;
  ask(_offset, _limit, loaded);
}

void UITombRanking::AddPage(const Page& page, bool is_further) {
  for (const auto& entry : page) {
    SceneObject& row = Instantiate(*_prefab_best_player, &_scrollrect->content->object());
    row.SetActive(true);
    row.GetComponent<UIBestPlayer>()->Refresh(*entry);
  }
  // A first page offers more only in the top tab and when full: 10 rows show the button, 7 don't.
  // Further pages offer more until one comes back empty.
  const bool may_be_more = is_further ? !page.empty() : _btn_rank_top->IsOn() && std::ssize(page) >= _limit;
  // The new rows were added behind the button, so it moves to the end again.
  _btn_rank_view_more->SetLastSibling();
  _btn_rank_view_more->SetActive(may_be_more);
  if (is_further)
    StartRoutine(CoScrollToEnd());
  else
    _scrollrect->SetPosition({0, 1});
}

Task<> UITombRanking::CoScrollToEnd() {
  co_await engine::NextFrame();  // by then the new rows have their places
  _scrollrect->SetPosition({0, 0});
}
