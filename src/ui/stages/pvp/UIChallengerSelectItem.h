/*
 * Declares the list entry for one opponent, which joins an offer, holding rank, points and winner,
 * with the player record behind it. Whoever fills the list calls Setup, sets eventEnter and reads
 * both records back through the accessors.
 */
#pragma once
#include "ui/framework/Widgets.h"
#include "ui/hero/portraits/UIPortrait.h"

struct DBGame_tb_player_pvp_normal_challengers;

// An opponent on offer in the league: who it is, and how the fight went if there has been one.
class UIChallengerSelectItem final : public Component {
 public:
  using Offer = std::shared_ptr<DBGame_tb_player_pvp_normal_challengers>;
  // In seconds, and the same for both directions, so fading out and in take equally long.
  static constexpr float FADE_DURATION = 0.33f;

  void Setup(Offer offer, std::shared_ptr<DBGame_tb_player> player);
  const Offer& ChallengerInfo() const { return _challenger_info; }
  const std::shared_ptr<DBGame_tb_player>& Challenger() const { return _challenger; }
  void FadeOut();
  void FadeIn();
  void OnClick_Select();
  void OnClick_Show_Detail();

  // Receives the item itself, so one handler can serve a whole list. It may stay unset; a tap then
  // does nothing more.
  std::function<void(UIChallengerSelectItem&)> eventEnter;

  FIELDS(Component, player_status_wrapper, text_name, text_level, text_rank, text_score, _go_win, _go_lose,
         _go_btn_challenge, _uiPortrait)

 private:
  void SetPlayer(std::shared_ptr<DBGame_tb_player> player);
  void SetWin(bool win);

  Ref<CanvasGroup> player_status_wrapper;
  Ref<Text> text_name, text_level, text_rank, text_score;
  Ref<SceneObject> _go_win, _go_lose, _go_btn_challenge;
  Ref<UIPortrait> _uiPortrait;
  std::shared_ptr<DBGame_tb_player> _challenger;
  Offer _challenger_info;
};
