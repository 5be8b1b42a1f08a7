/*
 * Drives the pages that open over a lobby: rules with rewards, and the ranking. Derived classes
 * supply the data through AddTier, ShowPlace and Load, while the code here shows it. A ranking is
 * loaded when it is opened, and its rows are filled later, as the list asks for them.
 */
#include "ui/stages/lobby/LobbyPages.h"

#include "core/time/SecondsSinceStart.h"
#include "data/lookups/RankRewards.h"
#include "engine/text/Markup.h"
#include "ui/framework/Rows.h"
#include "ui/framework/UISound.h"
#include "ui/stages/lobby/Lobby.h"

OPERATIONS(UILobbyPage, OnClick_Close);
OPERATIONS(UILobbyInformation, OnToggle_Rules);
REGISTER_COMPONENT(UIRaidRankRewardInformation);
OPERATIONS(UILobbyRank, OnClick_GiftBox);

void UILobbyPage::OnClick_Close() {
  PlayButtonSound();
  object().SetActive(false);
}

bool UILobbyPage::CloseOpenOne(const SceneObject& lobby) {
  const auto open = lobby.GetComponentsInChildren<UILobbyPage>();
  if (!open.empty()) open.back()->OnClick_Close();  // the one in front
  return !open.empty();
}

void UIRaidRankRewardInformation::Set(const RankRewardRow& tier) {
  // An empty band leaves the text that the row already has.
  if (std::string band = RankBandText(tier); !band.empty()) _text_rank->SetText(std::move(band));
  _text_reward->SetText(RankRewardText(tier));
}

void UILobbyInformation::OnToggle_Rules() {
  PlayButtonSound();
  _wrapper_rules->SetActive(_toggle_rules->IsOn());
  _wrapper_reward->SetActive(!_toggle_rules->IsOn());
}

void UILobbyInformation::OpenAtRewards() {
  object().SetActive(true);
  _toggle_reward->SetOn(true);
}

void UILobbyInformation::AddTier(const RankRewardRow& tier) { AddRow(*_go_rank_reward_info).Set(tier); }

void UILobbyRankItem::ShowPlace(int32_t rank, int32_t level, const std::string& name, int64_t score) {
  // Places count from 1, so rank 2 lights just the second medal and clears the number. A rank
  // beyond the medals lights none and is written out.
  for (int32_t place = 1; const auto& medal : _medals) medal->SetActive(rank == place++);
  const bool has_medal = rank >= 1 && rank <= std::ssize(_medals);
  _text_rank->SetText(has_medal ? "" : std::to_string(rank));
  _text_level->SetText(std::to_string(level));
  // Players' names are escaped so that tags in them show as text.
  _text_name->SetText(engine::EscapeMarkup(name));
  _text_score->SetText(Lobby::Grouped(score));
}

void UILobbyRank::ShowRank() {
  constexpr double kFreshSeconds = 3600;
  object().SetActive(true);
  // The limit starts at 0, so the first opening loads. A load at 100 seconds sets it to 3700, and
  // until then the page shows what it has. It is set before Load, so reopening the page while the
  // answer is on its way sends no second request.
  if (SecondsSinceStart() < _next_loading_time) return;
  _next_loading_time = SecondsSinceStart() + kFreshSeconds;
  Load();
}

void UILobbyRank::OnClick_GiftBox() {
  PlayButtonSound();
  Lobby::Hop(*_gift_box, 2);
  // The rewards page must stand under the same parent as this one, for the result is used
  // unchecked.
  object().Parent()->GetComponentInChildren<UILobbyInformation>(true)->OpenAtRewards();
}

void UILobbyRank::ListRows(size_t count, std::function<void(SceneObject& row, size_t at)> fill) {
  constexpr size_t kPlaces = 100;
  _nobody->SetActive(count == 0);
  // The list calls this after ListRows has returned, so `fill` is captured by value. Of 250
  // rankers, 100 are listed.
  _scrollrect->Init(static_cast<int32_t>(std::min(count, kPlaces)), [fill](ListView& list, int32_t index) {
    SceneObject* row = list.NewRow();
    fill(*row, index);
    return row;
  });
}
