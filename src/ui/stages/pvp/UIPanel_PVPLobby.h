#pragma once
#include "game/commands/adventures/PvpCommands.h"
#include "ui/framework/UIPanel_Base.h"
#include "ui/stages/lobby/UILobbyExchange.h"
#include "ui/stages/pvp/UIChallengerSelectItem.h"

class UIPvPLog_Popup;

// The lobby of the league, in which heroes fight copies of other heroes. Whenever it opens it reports a match that has
// just ended, and collects the rewards of past rounds. What it shows stands in the selected hero's record.
class UIPanel_PVPLobby final : public UIPanel_Base {
 public:
  void Show() override;
  void Hide() override;

  void OnClick_Close();
  void OnClick_ShowInformation();
  void OnClick_ShowExchange();
  void OnClick_ShowRank();
  void OnClick_ShowFights();
  void OnClick_RefreshChallengers_Free();
  void OnClick_RefreshChallengers_Paid();
  void OnClick_ResetTryCount();
  void UpdateHonorMedalCount();

  FIELDS(UIPanel_Base, _text_season_duration, _challenger_select_items, _text_my_scores, _text_highest_rank,
         _text_current_rank, _text_total_wins, _text_current_continue_wins, _text_rankers, _go_in_batch_battle,
         _text_batch_battle_count, _go_info, _go_exchange, _go_rank, _wrapper_remain_try_count, _text_remain_try_count,
         _go_btn_reset_try_count, _text_need_itemcount_increase_try_count, _text_try_count_reset_timer,
         _btn_changing_free_challenger, _btn_changing_paid_challenger, _shine, _text_remain_changing_free_challenger,
         _text_need_item_count_for_changing_paid_challenger, _text_honor_medal_count, _trans_image_score,
         _trans_image_scores, _trans_image_arena_medal, _trans_image_arena_medals)

 private:
  using Standing = WebClientController::PvpStanding;

  void RefreshPanel();
  void LoadInfo();
  void FadeIn();
  void UpdateAll();
  void UpdatePVPInfo();
  void UpdateMyPvpInfo();
  void UpdateChallengers();
  void UpdateRankers();
  Task<> COGetPrevWeekReward();
  Task<> COResetTimer_ForTryCount();
  Task<> COResetTimer_ForFreeChallengers(Standing standing);
  Task<> CORefreshChallengers();
  void ResetTryCount(int32_t price);
  void OnClick_Challenger(UIChallengerSelectItem& row);
  // Leaves for the match, unless the server turns it down or has not described the rival.
  void BeginChallenge(UIChallengerSelectItem::Offer offer, std::shared_ptr<DBGame_tb_player> rival);

  // ---- The end of a match ----
  void ReportMatch();
  void OnFinishPvpNormal(bool is_win, bool is_in_bags, Standing standing, int32_t medals, int32_t scores);
  void CollectMedals(int32_t count);
  void CollectScores(int32_t gained, int32_t total);
  Task<> CoFly(Ref<SceneObject> image, int32_t index, int32_t spread, Ref<SceneObject> counter,
               std::function<void()> arrived);

  std::vector<Ref<UIChallengerSelectItem>> _challenger_select_items;
  std::vector<Ref<Text>> _text_rankers;
  Ref<Text> _text_season_duration, _text_my_scores, _text_highest_rank, _text_current_rank, _text_total_wins;
  Ref<Text> _text_current_continue_wins, _text_batch_battle_count, _text_remain_try_count, _text_honor_medal_count;
  Ref<Text> _text_need_itemcount_increase_try_count, _text_try_count_reset_timer;
  Ref<Text> _text_remain_changing_free_challenger, _text_need_item_count_for_changing_paid_challenger;
  Ref<SceneObject> _go_in_batch_battle, _go_info, _wrapper_remain_try_count, _go_btn_reset_try_count;
  Ref<SceneObject> _btn_changing_free_challenger, _btn_changing_paid_challenger, _shine;
  Ref<UILobbyExchange> _go_exchange;
  Ref<UILobbyRank> _go_rank;
  Ref<UIPvPLog_Popup> _fights;                                                   // made when it is first wanted
  Ref<SceneObject> _trans_image_score, _trans_image_arena_medal;                 // where the flights end
  std::vector<Ref<SceneObject>> _trans_image_scores, _trans_image_arena_medals;  // what flies

  double _last_update_time = 0;  // the record counts as fresh until this real time
  bool _is_reporting = false, _is_rerolling = false, _is_challenging = false;
  Job<> _day_timer, _reroll_timer;
};
