#pragma once
#include "game/commands/Callbacks.h"
#include "ui/framework/Widgets.h"

struct DBGame_tb_pvp_nvsn_player_history;
struct DBGame_tb_pvp_nvsn_player_rank;

// A hero's place in the team arena.
class UIArenaPlayer final : public Component {
 public:
  void Set(int32_t place, const DBGame_tb_pvp_nvsn_player_rank& ranker, bool is_highlighted);

  FIELDS(Component, player, rank, winCount)

 private:
  Ref<Text> player, rank, winCount;
};

// The winner of a past game, and its prizes.
class UIArenaPlayerHistory final : public Component {
 public:
  void Set(const DBGame_tb_pvp_nvsn_player_history& game);

  FIELDS(Component, player, prize_gold, prize_guild, regdate)

 private:
  Ref<Text> player, prize_gold, prize_guild, regdate;
};

// A page of the knight's menu that draws a long list twenty rows at a time. It forgets the list when it closes.
class UIArenaPage : public Component {
 public:
  static constexpr int32_t unitShowListNumber = 20;

  // Asks the server by itself if it has been given nothing.
  void Show();
  // Drops the list, and draws the one that the server has now.
  virtual void RefreshData() = 0;
  // Draws a page from `start` in place of all rows, or with `append` the next one below them.
  void ShowLog(bool append, int32_t start = 0, bool highlight = false);
  void OnClick_Close() { object().SetActive(false); }

  FIELDS(Component, _scrollrect_news, _nobody)

 protected:
  bool HasMore() const { return lastOffset < Count(); }
  virtual int32_t Count() const = 0;
  virtual SceneObject& Pattern() const = 0;
  virtual void AddRow(int32_t index, bool highlight) = 0;

 private:
  Ref<ScrollView> _scrollrect_news;
  Ref<SceneObject> _nobody;
  int32_t lastOffset = 0;  // the index after the last row drawn
};

// The ranking of the team arena: the widget <ArenaRank>.
class UIPanel_ArenaRank final : public UIArenaPage {
 public:
  using Rankers = WebClientController::Records<DBGame_tb_pvp_nvsn_player_rank>;

  // `my_rank` counts from 1; anything less means none.
  void Refresh(Rankers list, int32_t my_rank);
  void RefreshData() override;
  void OnClick_TopRank();
  void OnClick_MoreRank();
  void OnClick_MyRank();

  void OnDisabled() override;
  FIELDS(UIArenaPage, arenaPlayer, showMyRankText, _btn_more)

 private:
  void Draw(bool append, int32_t start = 0, bool highlight = false);
  int32_t Count() const override { return static_cast<int32_t>(rankers.size()); }
  SceneObject& Pattern() const override { return arenaPlayer->object(); }
  void AddRow(int32_t index, bool highlight) override;

  Ref<UIArenaPlayer> arenaPlayer;
  Ref<Text> showMyRankText;
  Ref<Button> _btn_more;
  Rankers rankers;
  int32_t myRank = 0;
};

// The last winners of the team arena: the widget <ArenaHistory>.
class UIPanel_ArenaHistory final : public UIArenaPage {
 public:
  using Games = WebClientController::Records<DBGame_tb_pvp_nvsn_player_history>;

  void Refresh(Games list);
  void RefreshData() override;

  void OnDisabled() override { history.clear(); }
  FIELDS(UIArenaPage, arenaHistoryPlayer)

 private:
  int32_t Count() const override { return static_cast<int32_t>(history.size()); }
  SceneObject& Pattern() const override { return arenaHistoryPlayer->object(); }
  void AddRow(int32_t index, bool highlight) override;

  Ref<UIArenaPlayerHistory> arenaHistoryPlayer;
  Games history;
};
