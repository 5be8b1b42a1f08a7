/*
 * Draws a list of counters, each row with a button that claims its next reward, and keeps the
 * HUD's information badge in step with them. UpdateStat switches the buttons off, clears the
 * badge, fetches the counters, and redraws the rows when the answer comes; a claimable row lights
 * the badge again. A click plays the row's effect, then runs the callback that InitStat gave it,
 * which claims the step and leads back to UpdateStat.
 */
#include "ui/hero/sheet/UIPlayerStat.h"

#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "data/lookups/Missions.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/tween/TweenPlayer.h"
#include "engine/value/TextFormat.h"
#include "game/commands/account/StatCommands.h"
#include "ui/hero/HeroScreens.h"

using namespace HeroScreens;

REGISTER_COMPONENT(UIStatItem);
OPERATIONS(UIStatItem, OnClick_Reward);
REGISTER_COMPONENT(UIPlayerStat);

namespace {

void LightInformationBadge(bool on) {
  using ObserverSystem::Msg::OnHUDNotice;
  ObserverSystem::Handler::Broadcast(OnHUDNotice(OnHUDNotice::Information, on));
}

}  // namespace

// ---- A row ----

void UIStatItem::OnCreated() { EnableButton(false); }

void UIStatItem::EnableButton(bool on) {
  _go_btn_reward->interactable = on;
  if (auto* attention = _go_btn_reward->GetComponent<engine::TweenPlayer>())
    on ? attention->Restart() : attention->Reset();
  // A pulse cut short would leave the button at the scale it had reached, so its size is set back
  // to 1.
  KillTweens(_go_btn_reward->object());
  _go_btn_reward->object().SetLocalScale({1, 1, 1});
}

void UIStatItem::ShowRewardButton(bool on) {
  EnableButton(on);
  if (!on) return;
  Pulse(_go_btn_reward->object(), 0.1f, 3, 1);
  LightInformationBadge(true);
  // Rows are drawn by rising type, so the last one moved stands highest: with 2 and 5 claimable
  // the list begins 5, 2, 0, 1.
  object().SetSiblingIndex(0);
}

void UIStatItem::UpdateText(const std::string& current, const std::string& goal) {
  _text_stat_value->SetText(current.empty() || goal.empty() ? current : current + " / " + goal);
}

void UIStatItem::ShowComplete(bool is_complete) {
  _go_complete->SetActive(is_complete);
  ShowPart(_go_btn_reward, !is_complete);
}

void UIStatItem::OnClick_Reward() {
  _go_effect_levelup->SetActive(true);
  if (auto* sparks = _go_effect_levelup->GetComponentInChildren<engine::ParticleSystem>(true)) {
    sparks->Rewind();
    sparks->Play();
  }
  EnableButton(false);
  if (_eventClick_reward) _eventClick_reward();
  Detach(StopEffect());
}

Task<> UIStatItem::StopEffect() {
  co_await engine::Seconds(0.2);
  if (auto* sparks = _go_effect_levelup->GetComponentInChildren<engine::ParticleSystem>(true)) sparks->Stop();
  _go_effect_levelup->SetActive(false);
}

// ---- The list ----

void UIPlayerStat::InitStat() {
  // The capture takes the counter's value before it moves on, so row 0 claims type 0, row 1 type
  // 1, and so forth.
  for (int32_t type = 0; const auto& row : _stat_items)
    row->_eventClick_reward = Bind(this, [this, type = type++] { OnClick_Reward(type); });
  _go_loading->SetActive(false);
  SwitchButtonsOff();
}

// Every row also goes back to its own place.
void UIPlayerStat::SwitchButtonsOff() {
  for (const auto& row : _stat_items) {
    row->ShowRewardButton(false);
    row->object().SetLastSibling();
  }
}

void UIPlayerStat::UpdateStat() {
  SwitchButtonsOff();
  if (!HeroOrNull()) return;
  LightInformationBadge(false);
  WebClientController::PlayingStat_Get(Bind(this, [this] {
    for (int32_t type = 0; type < std::ssize(_stat_items); ++type) UpdateRow(type);
  }));
}

void UIPlayerStat::UpdateRow(int32_t type) {
  const DBGame_tb_player& hero = TheHero();
  if (!hero.playing_stat || !hero.playing_stat_reward) return;
  const auto [counter, claimed_steps] = AchievementOf(type, *hero.playing_stat, *hero.playing_stat_reward).value();
  const AchievementStepRow* step = NextAchievementStep(type, claimed_steps);
  // With 3 steps claimed, a step of key 3 is already behind the hero and the row is complete; one
  // of key 4 is still ahead.
  const bool is_complete = !step || claimed_steps >= step->_key;
  UIStatItem& row = *_stat_items[type];
  row.UpdateText(engine::Format("{0:N0}", counter), is_complete ? "" : engine::Format("{0:N0}", step->_target_value));
  row.ShowComplete(is_complete);
  row.ShowRewardButton(!is_complete && CanClaim(*step, counter, claimed_steps));
}

void UIPlayerStat::OnClick_Reward(int32_t type) {
  // The buttons stay off until the claim is answered and UpdateStat has fetched the counters, so
  // one claim runs at a time.
  SwitchButtonsOff();
  WebClientController::PlayingStatReward_Claim(type, Bind(this, &UIPlayerStat::UpdateStat));
}
