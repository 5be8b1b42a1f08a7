#pragma once
#include "game/commands/Callbacks.h"
#include "ui/framework/Widgets.h"

struct DBGame_tb_player_tomb_raider;

// One hero in a ranking of the catacombs.
class UIBestPlayer final : public Component {
 public:
  void Refresh(const DBGame_tb_player_tomb_raider& entry);

  FIELDS(Component, _rank, _name, _level, _score, _crown)

 private:
  Ref<Text> _rank, _name, _level, _score;
  Ref<SceneObject> _crown;
};

// The window of one ranking of the catacombs, of all time or of the week. It has two tabs, and each keeps what it has
// loaded for ten minutes, unless the other is chosen.
class UITombRanking final : public Component {
 public:
  // Closes it, and writes the hero's own rank and records anew.
  void Reset();

  // Both open the window.
  void OnClick_Rank();
  void OnClick_MyRank();
  void OnClick_RankViewMore();
  void OnClick_CloseRank();

  FIELDS(Component, weekly, _scrollrect, _prefab_best_player, _btn_rank_view_more, _text_my_rank, _text_my_records,
         _btn_rank_top, _btn_my_rank)

 private:
  enum class Tab { Top, Mine };
  static constexpr int32_t _limit = 10;  // rows on a page
  using Page = WebClientController::Records<DBGame_tb_player_tomb_raider>;

  const DBGame_tb_player_tomb_raider& OwnRecord() const;
  void Open(Tab tab, int32_t offset);
  void RequestPage(bool is_further);
  void AddPage(const Page& page, bool is_further);
  Task<> CoScrollToEnd();

  bool weekly = false;
  Ref<ScrollView> _scrollrect;
  Ref<SceneObject> _prefab_best_player, _btn_rank_view_more;  // both stand in the list
  Ref<Text> _text_my_rank, _text_my_records;
  Ref<Toggle> _btn_rank_top, _btn_my_rank;
  // Until when each tab shows what it has loaded, in game time; 0 for a tab whose rows are gone.
  double _last_update_time = 0, _last_update_myrank_time = 0;
  int32_t _offset = 0;
  uint32_t _request = 0;  // only the newest one is shown
};
