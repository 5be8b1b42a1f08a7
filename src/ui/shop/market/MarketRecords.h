#pragma once
#include "ui/framework/Widgets.h"

struct DBGame_tb_player_auction_sold_log;
struct DBGame_tb_stats_market;

// A row of the hero's own trades. A tap begins a letter to the other party.
class UIMarketLogs final : public Component {
 public:
  void Refresh();
  void OnClick_Item();

  std::shared_ptr<DBGame_tb_player_auction_sold_log> item;  // set before Refresh
  FIELDS(Component, _text_date, _text_desc)

 private:
  Ref<Text> _text_date, _text_desc;
};

// A line of the best sellers or buyers.
class UIBestMarketPlayer final : public Component {
 public:
  void Refresh(int32_t rank, const std::string& player_name, int64_t gold);
  FIELDS(Component, _rank, _name, _income)

 private:
  Ref<Text> _rank, _name, _income;
};

// The window of those who have sold and bought the most. Each period is loaded once.
class UIMarketStatistics final : public Component {
 public:
  enum class MarketStatisticsType : int32_t { Total, LastWeek, CurrentWeek };

  // Shows the period that was chosen last.
  void Refresh();
  // These fill the two lists, if their period has been loaded.
  void RefreshTotal() { Fill(_tb_statistics_market_total); }
  void RefreshLastWeek() { Fill(_tb_statistics_market_last_week); }
  void RefreshCurrentWeek() { Fill(_tb_statistics_market_current_week); }

  void OnClick_LastTotal() { Choose(MarketStatisticsType::Total); }
  void OnClick_LastWeek() { Choose(MarketStatisticsType::LastWeek); }
  void OnClick_CurrentWeek() { Choose(MarketStatisticsType::CurrentWeek); }
  void OnToggleValueChange(bool is_on);
  void OnClick_Close(bool isSound = true);

  FIELDS(Component, _seller_scrollrect, _buyer_scrollrect, _text_title, _seller_list, _buyer_list, _row)

 private:
  using Rankings = std::shared_ptr<DBGame_tb_stats_market>;

  void Choose(MarketStatisticsType period);
  // Puts the text `name` into the title, and fills the lists once the chosen period is `held`.
  void ShowPeriod(int32_t name, Rankings& held, void (UIMarketStatistics::*fill)());
  void Fill(const Rankings& rankings);

  Ref<ScrollView> _seller_scrollrect, _buyer_scrollrect;
  Ref<Text> _text_title;
  Ref<Toggle> _seller_list, _buyer_list;
  Ref<SceneObject> _row;  // a template
  Rankings _tb_statistics_market_total, _tb_statistics_market_last_week, _tb_statistics_market_current_week;
  MarketStatisticsType _stat_type = MarketStatisticsType::Total;
};
