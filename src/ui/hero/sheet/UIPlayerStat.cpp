#include "ui/hero/sheet/UIPlayerStat.h"

#include "data/GlobalData.h"
#include "data/lookups/Missions.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/tween/TweenPlayer.h"
#include "game/commands/account/StatCommands.h"
#include "ui/hero/HeroScreens.h"

using namespace HeroScreens;

REGISTER_COMPONENT(UIStatItem);
OPERATIONS(UIStatItem, OnClick_Reward);
REGISTER_COMPONENT(UIPlayerStat);

namespace {

struct Achievement {
  int64_t counter;
  int32_t claimed_steps;
};

// In the order of their types.
std::array<Achievement, 14> AchievementsOf(const DBGame_tb_player_playing_stat& done,
                                           const DBGame_tb_player_playing_stat_reward& claimed) {
  return {{
      {done.stat_level, claimed.reward_get_level},
      {done.stat_gold_get, claimed.reward_get_gold},
      {done.stat_gold_use, claimed.reward_use_gold},
      {done.stat_monster_kill, claimed.reward_monster_kill},
      {done.stat_elitemonster_kill, claimed.reward_elitemonster_kill},
      {done.stat_boss_kill, claimed.rewrad_boss_kill},
      {done.stat_field_clear, claimed.reward_field_clear},
      {done.stat_dungeon_clear, claimed.reward_dungeon_clear},
      {done.stat_raid_clear, claimed.reward_raid_clear},
      {done.stat_reinforce, claimed.reward_reinforce},
      {done.stat_produce, claimed.reward_produce},
      {done.stat_dead, claimed.reward_dead},
      {done.stat_login, claimed.reward_login},
      {done.stat_mine_box_open, claimed.reward_mine_box_open},
  }};
}

void LightInformationBadge(bool on) {
  using ObserverSystem::Msg::OnHUDNotice;
  ObserverSystem::Handler::Broadcast(OnHUDNotice(OnHUDNotice::Information, on));
}

}  // namespace

// ---- A row ----

void UIStatItem::OnCreated() { EnableButton(false); }

void UIStatItem::EnableButton(bool on) {
  _go_btn_reward->interactable = on;
  _go_btn_reward->GetComponent<Image>()->effects.grey = on ? 0 : 1;
  if (auto* attention = _go_btn_reward->GetComponent<engine::TweenPlayer>())
    on ? attention->Restart() : attention->Reset();
  KillTweens(_go_btn_reward->object());
  _go_btn_reward->object().SetLocalScale({1, 1, 1});
}

void UIStatItem::ShowRewardButton(bool on) {
  EnableButton(on);
  if (!on) return;
  Pulse(_go_btn_reward->object(), 0.1f, 3, 1);
  LightInformationBadge(true);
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
  if (!GlobalData::Instance()._selected_player) return;
  LightInformationBadge(false);
  WebClientController::PlayingStat_Get(Bind(this, [this] {
    for (int32_t type = 0; type < std::ssize(_stat_items); ++type) UpdateRow(type);
  }));
}

void UIPlayerStat::UpdateRow(int32_t type) {
  const DBGame_tb_player& hero = PlayedHero();
  if (!hero.playing_stat || !hero.playing_stat_reward) return;
  const auto [counter, claimed_steps] = AchievementsOf(*hero.playing_stat, *hero.playing_stat_reward).at(type);
  const AchievementStepRow* step = NextAchievementStep(type, claimed_steps);
  const bool is_complete = !step || claimed_steps >= step->_key;
  UIStatItem& row = *_stat_items[type];
  row.UpdateText(std::to_string(counter), is_complete ? "" : std::to_string(step->_target_value));
  row.ShowComplete(is_complete);
  row.ShowRewardButton(!is_complete && CanClaim(*step, counter, claimed_steps));
}

void UIPlayerStat::OnClick_Reward(int32_t type) {
  SwitchButtonsOff();
  WebClientController::PlayingStatReward_Claim(type, Bind(this, &UIPlayerStat::UpdateStat));
}
