/*
 * Shows the exp and gold gained while away, counts them up and pays them into the hero's record on
 * closing. SetItems must come first, since Show hides the panel again when both amounts are zero
 * or less. Show leaves the drawing to CoPresent, which waits for a free HUD. The close button and
 * the back button both end in OnClick_Close, which empties the two amounts and pays them out.
 */
#include "ui/settings/events/UIPanel_OfflineReward.h"

#include "core/Analytics.h"
#include "core/Messages.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "game/commands/Command.h"
#include "records/Account.h"
#include "records/Database.h"
#include "records/Player.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UISound.h"
#include "ui/hero/UIPanel_PlayerProperty.h"

REGISTER_COMPONENT(UIPanel_OfflineReward);
OPERATIONS(UIPanel_OfflineReward, OnClick_Close);

// The text counts in real time, so a paused game doesn't hold it. The bonus joins only on the last
// value: 1500 with a bonus of 300 ends as "1,500 (+300)", because the 300 are already in the 1500.
// An amount below 1 shows "MAX" and starts no tween.
static void CountUpGain(Text& text, int64_t amount, int64_t bonus, float delay) {
  text.SetText(amount < 1 ? "MAX" : "0");
  if (amount < 1) return;
  engine::TweenValue<int64_t>(
      &text, 0, amount, 0.5f,
      [&text, amount, bonus](int64_t shown) {
        text.SetText(engine::Format(shown == amount && bonus >= 1 ? "{0:N0} (+{1:N0})" : "{0:N0}", shown, bonus));
      })
      .Delay(delay)
      .RealTime();
}

void UIPanel_OfflineReward::SetItems(int64_t exp, int64_t gold, int64_t exp_bonus, int64_t gold_bonus) {
  _exp = exp;
  _gold = gold;
  _total_exp_bonus = exp_bonus;
  _total_gold_bonus = gold_bonus;
}

void UIPanel_OfflineReward::Show() {
  UIPanel_Base::Show();
  if (_exp <= 0 && _gold <= 0) return Hide();
  StartRoutine(CoPresent());
}

Task<> UIPanel_OfflineReward::CoPresent() {
  _wrapper->SetLocalScale({});
  _go_dim->SetActive(false);
  const UIManager& panels = *UIManager::Instance();
  co_await engine::Until(
      [&panels] { return !panels.IsShowNpcMenu() && panels.IsShowingPanel(EUIPanelType::Panel_HUD); });
  _go_dim->SetActive(true);
  ScaleTo(*_wrapper, 1.0f, 0.25f).With(Ease::OutBack).RealTime();
  CountUpGain(*_text_exp, _exp, _total_exp_bonus, 0.25f);
  CountUpGain(*_text_gold, _gold, _total_gold_bonus, 0.75f);
}

Task<bool> UIPanel_OfflineReward::HideByBackButton() {
  OnClick_Close();
  co_return true;
}

void UIPanel_OfflineReward::OnClick_Close() {
  // Both amounts are zeroed before anything is paid, so a second click during the closing tween
  // returns on the next line instead of paying twice.
  const int64_t exp = std::exchange(_exp, 0), gold = std::exchange(_gold, 0);
  if (exp <= 0 && gold <= 0) return;
  PlayUISound(sound::UI_Npc_Btn_Touch);
  Analytics::LogEvent("login_offline_reward");

  DBGame_tb_player& hero = TheHero();
  // The old balances are captured by value here, because this runs 2.3 seconds later, when AddGold
  // and AddExp have long changed the hero.
  const auto count_in_bar = [exp, gold, exp_before = hero.stat->exp, gold_before = hero.gold] {
    const int64_t cash = GlobalData::Instance()._database->account->Cash();
    UIPanel_PlayerProperty::ShowAllChangeAmount(exp_before, exp, cash, 0, gold_before, gold);
  };
  engine().scheduler.CallLater(this, 2.3, count_in_bar, 0, true);
  UIPanel_PlayerProperty::ShowCollectingEffect(exp, 0, gold);
  // A copy, not a shared pointer to the same stat, and taken before AddExp, so it keeps the values
  // from before the payment.
  hero.backupdata_stat = std::make_shared<DBGame_tb_player_stat>(*hero.stat);
  hero.AddGold(gold);
  hero.AddExp(exp);
  hero.UpdatePlayerStat();
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnChangedPlayerExp());
  ScaleTo(*_wrapper, 0.0f, 0.25f).With(Ease::InBack).RealTime().OnEnd(Bind(this, &UIPanel_OfflineReward::Hide));
}
