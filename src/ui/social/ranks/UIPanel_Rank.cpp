/*
 * Keeps four rankings in memory and shows the one whose tab is open. Opening a tab draws what is
 * already held, then asks the server if that is an hour old or was never fetched; the answer is
 * stored under its own tab and drawn only if that tab is still open. The list view pulls its rows
 * from the current ranking through a callback. Hide saves the open tab and Show returns to it.
 */
#include "ui/social/ranks/UIPanel_Rank.h"

#include "core/time/SecondsSinceStart.h"
#include "data/PlayedHero.h"
#include "engine/storage/Preferences.h"
#include "game/commands/account/GrowthCommands.h"
#include "records/Pvp.h"
#include "records/Stage.h"
#include "ui/social/SocialScreens.h"

using namespace Social;

REGISTER_COMPONENT(UIPanel_Rank);
OPERATIONS(UIPanel_Rank, LoadRankLevel, LoadRankGold, LoadRankRaid, LoadRankPVP);

namespace {

constexpr char kLastRankView[] = "RANKCURRENTVIEW";

struct RankView {
  const char* type;
  bool has_unranked;  // one may have no place in it
};
// The position is the tab's number, shared with _rankings, _btn_views and the numbers passed to
// Open, so all must keep the same order.
constexpr RankView kRankViews[] = {{"level", false}, {"gold", false}, {"raid", true}, {"pvp_normal", true}};

std::string ValueOfRank(const DBGame_tb_rank_level& row) { return std::to_string(row.player_level); }
std::string ValueOfRank(const DBGame_tb_rank_gold& row) { return engine::Format("{0:N0}", row.player_gold); }
// Takes the rows that have no overload of their own, here raid and league, and leaves their value
// blank.
std::string ValueOfRank(const auto&) { return {}; }

using RankLines = std::optional<std::vector<UIPanel_Rank::Line>>;
// No rows at all is not the same as an empty ranking: it gives no lines, and Open then keeps what
// it had.
RankLines LinesOf(std::monostate) { return std::nullopt; }
RankLines LinesOf(const auto& rows) {
  std::vector<UIPanel_Rank::Line> lines;
  for (const auto& row : rows) lines.push_back({row->rank, row->player_id, Shown(row->player_name), ValueOfRank(*row)});
  return lines;
}

}  // namespace

void UIPanel_Rank::Show() {
  UIPanel_Base::Show();
  _my_rank->player_id = TheHero().id;
  _my_rank->_text_levelname->SetText(engine::Format("Lv{0} {1}", PlayedLevel(), Shown(TheHero().name)));
  // Set up once, and before LoadRanks, which already sets the list's count.
  if (!_listView->IsInitialized()) _listView->Init(0, Bind(this, &UIPanel_Rank::OnGetRankItemByIndex));
  LoadRanks();
}

void UIPanel_Rank::Hide() {
  UIPanel_Base::Hide();
  auto& preferences = engine().Get<engine::Preferences>();
  preferences.SetInt(kLastRankView, static_cast<int32_t>(_current_view));
  preferences.Save();
}

void UIPanel_Rank::LoadRanks() {
  // The cast turns a negative number into a huge one, so the single test below rejects both ends.
  // With a number out of range no tab is opened.
  const auto view = static_cast<size_t>(engine().Get<engine::Preferences>().GetInt(kLastRankView));
  if (view < _rankings.size()) Open(view);
}

void UIPanel_Rank::Open(size_t view) {
  constexpr double kFreshSeconds = 3600;
  _current_view = view;
  for (size_t i = 0; i < _btn_views.size(); ++i) _btn_views[i]->alpha = i == view ? 1 : 0.5f;
  ShowRanking();
  if (SecondsSinceStart() < _rankings[view].next_loaded_time) return;
  // Set before the request goes out, so that coming back to the tab while it is pending doesn't
  // send another. Opened at 100 seconds, a ranking is asked for again from 3700 on.
  _rankings[view].next_loaded_time = SecondsSinceStart() + kFreshSeconds;
  // Keeps the tab it was asked for, because the player may have moved to another by the time the
  // answer comes.
  const auto take = [this, view](const WebClientController::RankRows& rows, int32_t my_rank) {
    RankLines lines = std::visit([](const auto& list) { return LinesOf(list); }, rows);
    if (!lines) return;
    _rankings[view].lines = std::move(*lines);
    _rankings[view].my_rank = my_rank;
    if (view == _current_view) ShowRanking();
  };
  WebClientController::GetRanks(kRankViews[view].type, Bind(this, take));
}

void UIPanel_Rank::ShowRanking() {
  const Ranking& ranking = _rankings[_current_view];
  _listView->SetCount(static_cast<int32_t>(ranking.lines.size()));
  // Says that nobody is ranked only once an answer has come; until then the list is merely empty.
  _nobody->SetActive(ranking.my_rank && ranking.lines.empty());
  const int32_t rank = ranking.my_rank.value_or(-1);
  const bool is_unranked = rank < 1 && kRankViews[_current_view].has_unranked;
  // Blank until the answer is in. A rank of 0 then reads "-" for raid and league, but "0" for
  // level and gold.
  _my_rank->_text_rank->SetText(!ranking.my_rank ? "" : is_unranked ? "-" : std::to_string(rank));
  _my_rank->UpdateRankImage(rank);
}

SceneObject* UIPanel_Rank::OnGetRankItemByIndex(ListView& list, int32_t index) {
  const std::vector<Line>& lines = _rankings[_current_view].lines;
  // An index past the last line gets no row.
  if (index >= std::ssize(lines)) return nullptr;
  const Line& line = lines[static_cast<size_t>(index)];
  UIRankItem& row = *list.NewRow("UIRankItem")->GetComponent<UIRankItem>();
  row.player_id = line.player_id;
  row._text_rank->SetText(std::to_string(line.rank));
  row._text_levelname->SetText(line.player_name);
  row._text_value->SetText(line.value);
  row.UpdateRankImage(line.rank);
  return &row.object();
}
