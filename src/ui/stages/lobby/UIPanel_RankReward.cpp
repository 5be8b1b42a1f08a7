/*
 * Shows one reward at a time on a card: Present fetches the panel, fills it and suspends its
 * caller until the player closes it, so rewards claimed in a row never overlap. Show runs before
 * SetRankReward, which starts the timed entrance. Hide undoes what that entrance has switched on
 * and sends the card off the other side of the screen.
 */
#include "ui/stages/lobby/UIPanel_RankReward.h"

#include "engine/value/TextFormat.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UIOneLineNotice.h"
#include "ui/stages/lobby/Lobby.h"

REGISTER_COMPONENT(UIPanel_RankReward);
OPERATIONS(UIPanel_RankReward, Hide);
REGISTER_COMPONENT(UIPanel_PVPNormalReward);

Task<> UIPanel_RankReward::Present(engine::Unowned, EUIPanelType panel, Reward reward) {
  const auto card = co_await UIManager::Instance()->GetPanel<UIPanel_RankReward>(panel);
  if (!card) co_return;
  card->Show();
  card->SetRankReward(reward);
  co_await card->Closed();
  UIOneLineNotice::Noti_Received_Mailitem();
}

void UIPanel_RankReward::SetRankReward(const Reward& reward) {
  // The card of the reward before may still be sliding out, and that tween would pull at the same
  // position.
  KillTweens(*_wrapper);
  LocalMoveYTo(*_wrapper, 0, 0.5f).From(-2 * Lobby::kScreenHeight).Delay(1).With(Ease::OutBack).RealTime();
  _text_round_no->SetText(engine::Format("ROUND #{0}", reward.round_no));
  _text_rank->SetText("");
  // Starts as the card lands, 1 s of delay plus 0.5 s of fall, and counts down from 9999 to the
  // rank.
  engine::TweenValue<int32_t>(_text_rank.get(), 9999, reward.rank, 2,
                              [this](int32_t shown) { _text_rank->SetText(std::to_string(shown)); })
      .Delay(1.5f)
      .With(Ease::OutExpo)
      .RealTime()
      .OnEnd([this] { _go_confetti->SetActive(true); });
  _reward_wrapper->SetItem(reward.item_id, reward.item_count);
  Lobby::Hop(_reward_wrapper->object(), 3).Delay(2);
}

void UIPanel_RankReward::Hide() {
  UIPanel_Base::Hide();
  // The count must end first, since its OnEnd would light the confetti again after the next line
  // has put it out.
  KillTweens(*_text_rank);
  _go_confetti->SetActive(false);
  LocalMoveYTo(*_wrapper, 2 * Lobby::kScreenHeight, 0.5f).With(Ease::InBack).RealTime();
}
