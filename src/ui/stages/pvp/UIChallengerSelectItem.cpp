/*
 * Shows one opponent of the league with portrait, rank and points, and either a button to fight or
 * the result of the fight. Setup must run before anything else, as the other methods read the
 * offer and the player it stores. A tap to fight goes out through eventEnter, while the details
 * are fetched and opened from here.
 */
#include "ui/stages/pvp/UIChallengerSelectItem.h"

#include "core/GameOption.h"
#include "data/tables/TableManager.h"
#include "game/commands/adventures/PvpCommands.h"
#include "records/Player.h"
#include "records/Pvp.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UISound.h"
#include "ui/hero/HeroScreens.h"
#include "ui/hero/sheet/UIPanel_NetPlayerInformation.h"
#include "ui/stages/lobby/Lobby.h"

REGISTER_COMPONENT(UIChallengerSelectItem);
OPERATIONS(UIChallengerSelectItem, OnClick_Select, OnClick_Show_Detail);

void UIChallengerSelectItem::Setup(Offer offer, std::shared_ptr<DBGame_tb_player> player) {
  // Stored before SetPlayer, which reads the rank and the points from it.
  _challenger_info = std::move(offer);
  SetPlayer(std::move(player));
  // Zero means that there has been no fight yet. Otherwise the player has won if the winner isn't
  // the opponent: against opponent 7, a winner of 12 is a win and a winner of 7 a loss.
  const int32_t winner = _challenger_info->winner_id;
  _uiPortrait->SetGrayScale(winner != 0);
  if (winner != 0) return SetWin(winner != _challenger->id);
  // Sets all three again, since the item may still show the result of an earlier offer.
  _go_btn_challenge->SetActive(true);
  _go_win->SetActive(false);
  _go_lose->SetActive(false);
}

void UIChallengerSelectItem::SetPlayer(std::shared_ptr<DBGame_tb_player> player) {
  _challenger = std::move(player);
  text_name->SetText(HeroScreens::ListedName(*_challenger));
  text_level->SetText(TableManager::GetString(1047 /* Lv. {0} */, _challenger->stat->level));
  text_rank->SetText(std::to_string(_challenger_info->challenger_rank));
  text_score->SetText(std::to_string(_challenger_info->challenger_scores));
  _uiPortrait->Refresh(*_challenger, GameOption::Instance()._hide_helm, GameOption::Instance()._hide_skin);
}

void UIChallengerSelectItem::SetWin(bool win) {
  _go_btn_challenge->SetActive(false);
  _go_win->SetActive(win);
  _go_lose->SetActive(!win);
}

void UIChallengerSelectItem::FadeOut() { FadeTo(*player_status_wrapper, 0, FADE_DURATION).RealTime(); }
void UIChallengerSelectItem::FadeIn() { FadeTo(*player_status_wrapper, 1, FADE_DURATION).RealTime(); }

void UIChallengerSelectItem::OnClick_Select() {
  PlayButtonSound();
  if (Lobby::CheckLevel(Constants::PvpLevel) && eventEnter) eventEnter(*this);
}

void UIChallengerSelectItem::OnClick_Show_Detail() {
  PlayButtonSound();
  // The callback captures nothing of this item, so the answer may arrive after the item is gone.
  WebClientController::PVPNormal_GetChallenger(_challenger->id, [](std::shared_ptr<DBGame_tb_player> player) {
    if (player) UIPanel_NetPlayerInformation::Open(std::move(player));
  });
}
