/*
 * Shows the permanent upgrades with their prices and buys steps of them. Buy checks the conditions
 * and Spend starts the roulette and the server request side by side. The two meet in
 * _result_upgrade_id: the roulette hops while it is kUndecided and, once OnBought has stored an
 * id, slows down and lands there. _is_spinning keeps the buttons off until the roulette ends or
 * the tab is disabled. The price is taken from the local balances only after the server reports
 * success.
 */
#include "ui/hero/sheet/UIPlayerInfo_Upgrade.h"

#include "app/scenes/Scenes.h"
#include "core/Analytics.h"
#include "core/effects/Shiny.h"
#include "data/PlayedHero.h"
#include "data/lookups/Heroes.h"
#include "game/commands/account/GrowthCommands.h"
#include "records/Account.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"
#include "ui/hero/HeroScreens.h"
#include "ui/hero/UIPanel_PlayerProperty.h"

using namespace HeroScreens;

REGISTER_COMPONENT(UIPlayerUpgradeItem);
OPERATIONS(UIPlayerUpgradeItem, OnClick_Item);
REGISTER_COMPONENT(UIPlayerInfo_Upgrade);
OPERATIONS(UIPlayerInfo_Upgrade, OnClick_UpgradeBySoulstone, OnClick_UpgradeByGold);

namespace {

using Upgrades = DBGame_tb_player_upgrade;

// `level` counts the steps bought, while `effect` yields a fraction that is shown as a percentage.
// `title` is the key of the name's text.
struct UpgradeKind {
  EPlayerUpgradeType type;
  int32_t Upgrades::*level;
  float (Upgrades::*effect)() const;
  int32_t title;
};
// In the order of their ids, which is not that of their types.
constexpr UpgradeKind kUpgradeKinds[] = {
    {EPlayerUpgradeType::MovingSpeedUp, &Upgrades::move_speed_up, &Upgrades::MoveSpeedUp, 2510},
    {EPlayerUpgradeType::OfflineTimeUp, &Upgrades::offline_max_time_up, &Upgrades::OfflineMaxTimeUp, 2511},
    {EPlayerUpgradeType::OfflineRewardUp, &Upgrades::offline_reward_up, &Upgrades::OfflineRewardUp, 2512},
    {EPlayerUpgradeType::ReinforceSuccessRatioUp, &Upgrades::reinforce_success_ratio_up,
     &Upgrades::ReinforceSuccessRatioUp, 2513},
    {EPlayerUpgradeType::PotionUp, &Upgrades::potion_effect_up, &Upgrades::PotionEffectUp, 2514},
    {EPlayerUpgradeType::FoodUp, &Upgrades::food_effect_up, &Upgrades::FoodEffectUp, 2515},
    {EPlayerUpgradeType::ManaDown, &Upgrades::mana_down, &Upgrades::ManaDown, 2516},
    {EPlayerUpgradeType::CoolDown, &Upgrades::skill_cool_down, &Upgrades::CoolDown, 2517},
    {EPlayerUpgradeType::AttackDelayDown, &Upgrades::default_attack_speed_down, &Upgrades::AttackDelayDown, 2518},
};

constexpr char kRoulette[] = "COUpgradeEffect";

std::optional<int32_t> NextPrice(int32_t bought, int32_t Table_PlayerUpgrade_cost::Values::*price) {
  // Rows are numbered by purchase, from 1: with 4 steps bought, row 5 has the next price. Without
  // such a row there is no price, which shows as "-" and disables the button.
  const auto* cost = Table_PlayerUpgrade_cost::GetItem(bought + 1);
  return cost ? std::optional(cost->*price) : std::nullopt;
}

std::string PriceText(std::optional<int32_t> price) { return price ? engine::Format("{0:N0}", *price) : "-"; }

// Mirrors what the server has taken.
void PayForUpgrade(int32_t soul, int32_t gold) {
  DBGame_tb_player& hero = TheHero();
  // This needs the balances from before the payment, along with the changes. With 500 gold and a
  // price of 200 it gets 500 and -200, and only then does the gold drop to 300.
  UIPanel_PlayerProperty::ShowAllChangeAmount(hero.stat->exp, 0, TheAccount().Cash(), -soul, hero.gold, -gold);
  TheAccount().UseCash_ClientOnly(soul);
  hero.gold -= gold;
}

}  // namespace

// ---- One upgrade ----

void UIPlayerUpgradeItem::SetLevel(int32_t level, int32_t max_step) {
  _text_level->SetText(level >= max_step ? "<color=#00ff00>MAX</color>" : engine::Format("LEVEL {0}", level));
}

void UIPlayerUpgradeItem::ShowUpgradeEffect() {
  _effect_shiny->GetComponent<ShinyEffect>()->TweenEffect();
  Pulse(_text_level->object(), 0.2f, 1, 5).Delay(1);
}

void UIPlayerUpgradeItem::OnClick_Item() {
  // The search goes by type because the table's order differs from the enum's: PotionUp has the
  // value 3 but stands at index 4.
  const UpgradeKind* kind = std::ranges::find(kUpgradeKinds, _upgrade_type, &UpgradeKind::type);
  if (kind == std::end(kUpgradeKinds)) return;
  const float effect = std::invoke(kind->effect, *TheHero().upgrade);
  // An effect of 0.125 reads "+ 12.5 %".
  TellInBox(engine::Format("{0}\n\n+ {1:0.#} %", TableManager::GetString(kind->title), effect * 100));
}

// ---- The tab ----

void UIPlayerInfo_Upgrade::OnCreated() {
  _rect_highlight->SetActive(false);
  _go_upgrade_complete->SetActive(false);
}

// The roulette ends with the tab; what was bought shows when it is opened again.
void UIPlayerInfo_Upgrade::OnDisabled() {
  // _result_upgrade_id is left as it is. If the server hasn't answered yet, it is still kUndecided
  // and keeps the buttons off when the tab is opened again.
  _is_spinning = false;
  ShowPart(_rect_highlight, false);
}

void UIPlayerInfo_Upgrade::RefreshUpgradeInfo() {
  const Upgrades& upgrades = *TheHero().upgrade;
  for (size_t i = 0; i < std::min(_upgrades.size(), std::size(kUpgradeKinds)); ++i) {
    // Ids start at 1 and indexes at 0. A missing row counts as zero steps, for which SetLevel
    // shows MAX.
    const auto* effect = Table_PlayerUpgrade_Effect::GetItem(static_cast<int32_t>(i) + 1);
    _upgrades[i]->SetLevel(upgrades.*kUpgradeKinds[i].level, effect ? effect->_max_step : 0);
  }
  _need_soul = NextPrice(upgrades.level_soul, &Table_PlayerUpgrade_cost::Values::_need_soul);
  _need_gold = NextPrice(upgrades.level_gold, &Table_PlayerUpgrade_cost::Values::_need_gold);
  _text_upgrade_need_soul->SetText(PriceText(_need_soul));
  _text_upgrade_need_gold->SetText(PriceText(_need_gold));
  // The limit applies to each currency by itself: at a limit of 3, three steps bought with gold
  // don't use up those for soul stones.
  _max_level = HighestUpgradeLevel(PlayedLevel());
  _text_soul_levelup->SetText(engine::Format("{0} / {1}", upgrades.level_soul, _max_level));
  _text_gold_levelup->SetText(engine::Format("{0} / {1}", upgrades.level_gold, _max_level));

  const bool is_complete = upgrades.GetTotalLevel() == CountUpgradeSteps();
  ShowPart(_btn_upgrade_soul, !is_complete);
  ShowPart(_btn_upgrade_gold, !is_complete);
  _go_upgrade_complete->SetActive(is_complete);
  UpdateButtons();
}

void UIPlayerInfo_Upgrade::UpdateButtons() {
  // Both conditions are needed: the roulette goes on after the answer is in, and the answer can
  // still be due after the tab has ended the roulette.
  const bool is_idle = !_is_spinning && _result_upgrade_id != kUndecided;
  _btn_upgrade_soul->interactable = is_idle && _need_soul;
  _btn_upgrade_gold->interactable = is_idle && _need_gold;
}

// ---- Buying ----

void UIPlayerInfo_Upgrade::Buy(Currency currency) {
  if (!IsInVillage()) return Tell(3168 /* Only in the village */);
  const bool by_soul = currency == Currency::Soul;
  const std::optional<int32_t> price = by_soul ? _need_soul : _need_gold;
  const DBGame_tb_player& hero = TheHero();
  // Must come before the comparisons below, which dereference the price.
  if (!price) return;
  if (by_soul && TheAccount().Cash() < *price) return Tell(447 /* Not enough soul stones */);
  if (!by_soul && hero.gold < *price) return Tell(200 /* Not enough gold */);
  if ((by_soul ? hero.upgrade->level_soul : hero.upgrade->level_gold) >= _max_level)
    return Tell(3174 /* Level up first */);
  // Gold is spent at once; soul stones only after a confirmation. The price is captured by value,
  // so the amount spent is the one the player was asked about.
  if (!by_soul) return Spend(currency, *price);
  AskThen(TableManager::GetString(242121 /* Grow a gift for {0} soul stones? */, *price),
          Bind(this, [=, this] { Spend(currency, *price); }));
}

void UIPlayerInfo_Upgrade::Spend(Currency currency, int32_t price) {
  const bool by_soul = currency == Currency::Soul;
  if (_is_spinning) return;  // a second finger has been quicker
  // Reset before the routine starts, or it would find the previous result, skip the waiting and
  // land on the old upgrade.
  _result_upgrade_id = kUndecided;
  _is_spinning = true;
  UpdateButtons();
  StopRoutine(kRoulette);
  StartRoutine(COUpgradeEffect(), kRoulette);
  auto on_bought = Bind(this, &UIPlayerInfo_Upgrade::OnBought);
  WebClientController::UpgradePlayerBuy(by_soul, !by_soul, [=](int32_t result, int32_t upgrade_id) mutable {
    if (result == 1) {
      Analytics::LogEvent(by_soul ? "upgrade_soul" : "upgrade_gold");
      PayForUpgrade(by_soul ? price : 0, by_soul ? 0 : price);
    }
    on_bought(result, upgrade_id);
  });
}

void UIPlayerInfo_Upgrade::OnBought(int32_t result, int32_t upgrade_id) {
  // A failure may come with a negative id, and -1 would equal kUndecided and keep the buttons
  // locked. Raised to 0 it counts as an answer and matches no upgrade.
  _result_upgrade_id = std::max(upgrade_id, 0);
  if (result != 1) return UpgradeFailProcess(result);
  // While the roulette runs, the refresh is left to its end so that the new level doesn't give the
  // result away. If the tab was closed meanwhile, it has to happen here.
  if (!_is_spinning) RefreshUpgradeInfo();
}

void UIPlayerInfo_Upgrade::UpgradeFailProcess(int32_t code) {
  static const std::map<int32_t, std::string> kReasons{
      {-1, "최대치 도달"},            // the maximum is reached
      {-2, "영혼석 부족"},            // not enough soul stones
      {-3, "금화 부족"},              // not enough gold
      {-4, "webclient 잘못된 인수"},  // a wrong argument
      {-5, "db 프로지저 오류"},       // an error of the database
      {-9, "레벨 부족"},              // the level is too low
  };
  // The reason goes to the log only; a code outside the table is passed over.
  if (const auto reason = kReasons.find(code); reason != kReasons.end()) EditorDebug::Log(reason->second);
  // The routine must be stopped first: with the result no longer undecided it would go on to its
  // ending and congratulate the player.
  StopRoutine(kRoulette);
  EndRoulette();
}

// ---- The roulette ----

Task<> UIPlayerInfo_Upgrade::COUpgradeEffect() {
  constexpr int32_t kSlowJumps = 10, kBlinks = 3;
  int32_t last = -1;
  // Hops every 0.1 seconds for as long as the server takes. The ten slower jumps that follow add
  // about two seconds, however quick the answer was.
  while (_result_upgrade_id == kUndecided) {
    last = JumpAwayFrom(last);
    co_await engine::Seconds(0.1);
  }
  for (int32_t jump = 0; jump < kSlowJumps; ++jump) {
    JumpAwayFrom(last);
    co_await engine::Seconds(0.2);
  }
  ShowResultAndEffect(_result_upgrade_id);
  RefreshUpgradeInfo();
  PlayUISound(sound::Quest_Reward);
  Tell(3161 /* You feel stronger! */);
  // Six halves of 0.5 seconds: the frame is on in halves 0, 2 and 4 and off in the others, so
  // three blinks take three seconds.
  for (int32_t half = 0; half < 2 * kBlinks; ++half) {
    _rect_highlight->SetActive(half % 2 == 0);
    co_await engine::Seconds(0.5);
  }
  EndRoulette();
}

int32_t UIPlayerInfo_Upgrade::JumpAwayFrom(int32_t index) {
  // Draws again until the index differs. The first call passes -1, which no draw can equal, so any
  // upgrade may come first. At least two upgrades are needed for the loop to end.
  int32_t drawn = index;
  while (drawn == index) drawn = engine().random.Range(0, static_cast<int32_t>(_upgrades.size()));
  Highlight(drawn);
  return drawn;
}

void UIPlayerInfo_Upgrade::Highlight(int32_t index) {
  _rect_highlight->SetActive(true);
  _rect_highlight->SetPosition(_upgrades[index]->object().Position());
}

void UIPlayerInfo_Upgrade::ShowResultAndEffect(int32_t upgrade_id) {
  // Ids run from 1, so the 0 that OnBought stores in place of a negative id highlights nothing.
  if (upgrade_id < 1 || upgrade_id > std::ssize(_upgrades)) return;
  _upgrades[upgrade_id - 1]->ShowUpgradeEffect();
  Highlight(upgrade_id - 1);
}

void UIPlayerInfo_Upgrade::EndRoulette() {
  // Cleared before UpdateButtons, which would otherwise still see a running roulette and keep the
  // buttons off.
  _is_spinning = false;
  _rect_highlight->SetActive(false);
  UpdateButtons();
  for (const auto& button : {_btn_upgrade_soul, _btn_upgrade_gold}) Pulse(button->object(), 0.1f, 1, 5);
}
