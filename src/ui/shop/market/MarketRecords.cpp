/*
 * Shows the hero's own market trades and the ranking of the best traders. A trade row words its
 * text by whether the hero sold or bought, and a tap on it writes to the other side. In the
 * ranking window a choice of period goes through Choose() and Refresh() to ShowPeriod(), which
 * fills the lists from the rankings it holds or asks the server for them first. The three held
 * rankings and `_stat_type` are what these steps share.
 */
#include "ui/shop/market/MarketRecords.h"

#include "core/GameUtils.h"
#include "data/GlobalColors.h"
#include "data/PlayedHero.h"
#include "game/commands/account/ServiceCommands.h"
#include "records/Player.h"
#include "records/Pvp.h"
#include "records/Shop.h"
#include "ui/framework/Screens.h"
#include "ui/items/ItemScreens.h"
#include "ui/social/mail/UIPanel_PlayerMailbox.h"

using engine::Format;
using namespace ItemScreens;

REGISTER_COMPONENT(UIMarketLogs);
REGISTER_COMPONENT(UIBestMarketPlayer);
REGISTER_COMPONENT(UIMarketStatistics);
OPERATIONS(UIMarketLogs, OnClick_Item);
OPERATIONS(UIMarketStatistics, OnClick_LastTotal, OnClick_LastWeek, OnClick_CurrentWeek, OnToggleValueChange,
           OnClick_Close);

// ---- The hero's trades ----

void UIMarketLogs::Refresh() {
  const std::string& goods = TableManager::GetItemName(item->item_id);
  std::string text;
  if (item->owner_player_id == TheHero().id) {
    text = TableManager::GetString(570 /* {0} sold for {1} */, goods, item->price, item->sell_price, item->buyer_name);
  } else if (item->buyer_id == TheHero().id) {
    text = TableManager::GetString(571 /* {0} sold you {1} */, item->owner_player_name, goods, item->price);
  }
  // A trade in which the hero is neither seller nor buyer leaves both labels empty. The date has
  // to be set first, since the next line moves the text away.
  _text_date->SetText(text.empty() ? "" : GameUtils::ToDateTime(item->date_sold).Format("yyyy-MM-dd\nHH:mm"));
  _text_desc->SetText(std::move(text));
}

void UIMarketLogs::OnClick_Item() {
  constexpr int32_t kLetter = 573;
  PlayButtonSound();
  const DBGame_tb_player& hero = TheHero();
  const std::string& goods = TableManager::GetItemName(item->item_id);
  // The letter goes to the buyer if the hero sold, and to the seller if the hero bought; otherwise
  // no letter is opened.
  if (item->owner_player_id == hero.id) {
    UIPanel_PlayerMailbox::WriteTo(item->buyer_name, TableManager::GetString(572 /* Thank you for buying! */),
                                   TableManager::GetString(kLetter, goods, item->price, hero.name));
  } else if (item->buyer_id == hero.id) {
    UIPanel_PlayerMailbox::WriteTo(item->owner_player_name, TableManager::GetString(574 /* A question */),
                                   TableManager::GetString(kLetter, goods, item->price, item->price, hero.name));
  }
}

// ---- The best traders ----

void UIBestMarketPlayer::Refresh(int32_t rank, const std::string& player_name, int64_t gold) {
  _rank->SetText(Format("{0:N0}", rank));
  _name->SetText(player_name);
  _income->SetText(Format("{0:N0}", gold));
  // Rows are reused for other traders, so the default colour must be set again as well. The hero's
  // own line is recognised by name.
  for (const auto& label : {_rank, _name, _income})
    label->color = player_name == TheHero().name ? GlobalColors::Rarity_Epic : GlobalColors::Default_Text;
}

void UIMarketStatistics::Choose(MarketStatisticsType period) {
  PlayButtonSound();
  // Refresh() reads the period from here, so it is stored first.
  _stat_type = period;
  Refresh();
}

void UIMarketStatistics::Refresh() {
  switch (_stat_type) {
    case MarketStatisticsType::Total:
      return ShowPeriod(2050 /* all time */, _tb_statistics_market_total, &UIMarketStatistics::RefreshTotal);
    case MarketStatisticsType::LastWeek:
      return ShowPeriod(2051 /* last week */, _tb_statistics_market_last_week, &UIMarketStatistics::RefreshLastWeek);
    case MarketStatisticsType::CurrentWeek:
      return ShowPeriod(2052 /* this week */, _tb_statistics_market_current_week,
                        &UIMarketStatistics::RefreshCurrentWeek);
  }
}

void UIMarketStatistics::ShowPeriod(int32_t name, Rankings& held, void (UIMarketStatistics::*fill)()) {
  // The title changes at once, even while the rankings are still on their way.
  _text_title->SetText(Format("{0} <color=#cccc00><{1}></color>", TableManager::GetString(1794 /* Best traders */),
                              TableManager::GetString(name)));
  if (held) return (this->*fill)();
  // `period` keeps the choice as it was at the request, while `held` refers to the member that
  // will take the answer.
  const auto loaded = Bind(this, [this, &held, fill, period = _stat_type](Rankings rankings) {
    // After a failure `held` stays empty, so choosing the period again sends a new request.
    if (!rankings) return Tell(113 /* Something went wrong */);
    held = std::move(rankings);
    // If the player has moved on from last week to this week, last week's late answer is kept but
    // not drawn over the lists.
    if (period == _stat_type) (this->*fill)();
  });
  WebClientController::LoadStatistics_Market(static_cast<int32_t>(_stat_type), loaded);
}

void UIMarketStatistics::Fill(const Rankings& rankings) {
  // This lets the public Refresh methods be called before their period is loaded.
  if (!rankings) return;
  // `gold` is a pointer to the member that holds the sum, so one routine serves sellers by income
  // and buyers by outgo.
  const auto fill = [this](const ScrollView& view, const auto& ranking, auto gold) {
    SceneObject& rows = view.content->object();
    while (rows.ChildCount() < ranking.size()) AddCopy(*_row, rows);
    for (int32_t i = 0; std::cmp_less(i, rows.ChildCount()); ++i) {
      SceneObject& row = *rows.Child(i);
      // Spare rows are hidden, not removed: with 10 rows and 7 entries the last three go dark. The
      // rank is simply the place in the received list.
      row.SetActive(i < std::ssize(ranking));
      // A row is active only if it has an entry, so this also keeps `ranking[i]` in range.
      if (row.IsActive())
        row.GetComponent<UIBestMarketPlayer>()->Refresh(i + 1, ranking[i]->player_name, *ranking[i].*gold);
    }
  };
  fill(*_seller_scrollrect, rankings->_best_seller, &DBGame_tb_stats_market_best_seller::income);
  fill(*_buyer_scrollrect, rankings->_best_buyer, &DBGame_tb_stats_market_best_buyer::outgo);
}

void UIMarketStatistics::OnToggleValueChange(bool is_on) {
  // Only switching on makes a sound, so swapping the two lists clicks once. Which list shows
  // depends on the toggles themselves, not on `is_on`.
  if (is_on) PlayButtonSound();
  ShowPart(_seller_scrollrect, _seller_list->IsOn());
  ShowPart(_buyer_scrollrect, _buyer_list->IsOn());
}

void UIMarketStatistics::OnClick_Close(bool isSound) {
  if (isSound) PlayButtonSound();
  object().SetActive(false);
}
