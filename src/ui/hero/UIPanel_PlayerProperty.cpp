/*
 * Drives the resource bar with two kinds of animation, running numbers and flying icons. The
 * static entries fetch the bar through ResourceBar, show it and hand over to its own methods. Soul
 * stones and gold run as tweens, while experience runs in the coroutine CoUpdatePlayerStat, which
 * can pass several levels and then opens the level-up panel. Both kinds use HideAfter, which makes
 * _rect_wrapper visible and keeps the time at which it goes. Texts are written from the records
 * first, and the runs then write over them.
 */
#include "ui/hero/UIPanel_PlayerProperty.h"

#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "engine/core/Log.h"
#include "engine/ui/Ui.h"
#include "engine/value/Numbers.h"
#include "engine/value/TextFormat.h"
#include "records/Account.h"
#include "records/Database.h"
#include "records/Player.h"
#include "tables/Character.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UISound.h"
#include "ui/hero/HeroScreens.h"
#include "ui/shop/UIPanel_CashShop.h"

using engine::Format;

REGISTER_COMPONENT(UIPanel_PlayerProperty);
OPERATIONS(UIPanel_PlayerProperty, OnClick_GoldPlus, OnClick_SoulStonePlus, OnClick_Option);

// Serves both as the length of a number's run and as the time that the bar stays for it, so a
// longer run needs no second change.
static constexpr float kCountSeconds = 2;
static constexpr double kLevelUpSeconds = 2.5;

// The bar of the scene, loaded if need be; none between scenes.
static UIPanel_PlayerProperty* ResourceBar() {
  UIManager* panels = UIManager::Instance();
  if (!panels) return nullptr;
  panels->GetPanel(EUIPanelType::Panel_PlayerProperty);
  return dynamic_cast<UIPanel_PlayerProperty*>(panels->GetShowingPanel(EUIPanelType::Panel_PlayerProperty));
}

// The top level is the one after which the table has no row.
static bool IsHighestLevel(int32_t level) { return !Table_Character_LevelExp::GetItem(level + 1); }

static std::string SignedAmount(int64_t amount) {
  // A negative amount brings its own minus sign, while a positive one needs the plus written out.
  if (amount == 0) return "0";
  return Format(amount < 0 ? "<color=red>{0:N0}</color>" : "<color=yellow>+ {0:N0}</color>", amount);
}

void UIPanel_PlayerProperty::OnCreated() {
  UIPanel_Base::OnCreated();
  // Only the wrapper is hidden, not the panel's own object.
  _rect_wrapper->SetActive(false);
}

void UIPanel_PlayerProperty::Show() {
  UIPanel_Base::Show();
  if (UIManager* panels = UIManager::Instance()) panels->SetAsLastSibling(object());
  SetCurrent();
}

void UIPanel_PlayerProperty::SetCurrent() {
  SetCurrentExp();
  SetCurrentSoul();
  SetCurrentGold();
}

void UIPanel_PlayerProperty::SetCurrentExp() {
  auto* hero = HeroOrNull();
  if (!hero) return;
  _text_player_level->SetText(Format("LV {0}", hero->stat->level));
  // Below the top level SetExp writes both bar and text; at the top there is no next level to
  // measure against, so the bar is simply full.
  if (!IsHighestLevel(hero->stat->level)) return SetExp(hero->stat->exp, hero->stat->exp_max);
  _slider_exp->fill = 1;
  _text_player_exp->SetText("MAX");
}

void UIPanel_PlayerProperty::SetCurrentSoul() {
  if (const auto& account = GlobalData::Instance()._database->account)
    _textSoul_stone->SetText(Format("{0:N0}", account->Cash()));
}

void UIPanel_PlayerProperty::SetCurrentGold() {
  if (auto* hero = HeroOrNull()) _textGold->SetText(Format("{0:N0}", hero->gold));
}

void UIPanel_PlayerProperty::SetExp(int64_t exp, int64_t exp_max) {
  // A maximum of 0 or less counts as full, which also avoids a division by zero.
  _slider_exp->fill = exp_max > 0 ? std::clamp(static_cast<float>(exp) / static_cast<float>(exp_max), 0.f, 1.f) : 1;
  // The cast cuts the fraction off: 50 of 200 reads 25 %, and 999 of 1000 reads 99 %, so 100 % is
  // not shown early.
  _text_player_exp->SetText(Format("{0} %", static_cast<int32_t>(_slider_exp->fill * 100)));
}

// Of several wishes to hide the bar the latest counts: nothing is cut off while it still moves.
void UIPanel_PlayerProperty::HideAfter(double seconds) {
  _rect_wrapper->SetActive(true);
  const double at = engine().clock.real_time + seconds;
  // With a hide due at 13, a wish made at 10.5 for 2 seconds asks for 12.5 and is dropped. One
  // made at 12 asks for 14 and replaces the pending call.
  if (at <= _hides_at) return;
  _hides_at = at;
  _tween_wrapper_hide.Stop();
  _tween_wrapper_hide = engine().scheduler.CallLater(
      this, seconds, [this] { _rect_wrapper->SetActive(false); }, 0, true);
}

// ---- Changes ----

void UIPanel_PlayerProperty::ShowAllChangeAmount(int64_t exp, int64_t exp_amount, int64_t soul, int64_t soul_amount,
                                                 int64_t gold, int64_t gold_amount, bool /*show_slide_effect*/,
                                                 std::function<void()> eventFinish) {
  UIPanel_PlayerProperty* bar = ResourceBar();
  if (!bar) return;
  // Show writes the present balances, so it has to come before Init, whose runs start from the
  // given ones.
  bar->Show();
  bar->Init({exp, exp_amount}, {soul, soul_amount}, {gold, gold_amount}, std::move(eventFinish));
}

void UIPanel_PlayerProperty::Init(Change exp, Change soul, Change gold, std::function<void()> eventFinish) {
  HideAfter(kCountSeconds);
  Count(*_textSoul_stone, *_textSoul_stone_change_amount, soul);
  Count(*_textGold, *_textGold_change_amount, gold);
  CountExp(exp, std::move(eventFinish));
}

void UIPanel_PlayerProperty::InitExp(int64_t exp, int64_t exp_amount) {
  BeginSingleChange(exp_amount);
  CountExp({exp, exp_amount}, {});
}

void UIPanel_PlayerProperty::InitSoul(int64_t soul, int64_t soul_amount) {
  BeginSingleChange(soul_amount);
  Count(*_textSoul_stone, *_textSoul_stone_change_amount, {soul, soul_amount});
}

void UIPanel_PlayerProperty::InitGold(int64_t gold, int64_t gold_amount) {
  BeginSingleChange(gold_amount);
  Count(*_textGold, *_textGold_change_amount, {gold, gold_amount});
}

void UIPanel_PlayerProperty::BeginSingleChange(int64_t amount) {
  // Refreshes all three balances first; the caller then starts the run of its own one over that
  // text. With an amount of 0 the bar is not brought into sight.
  SetCurrent();
  if (amount != 0) HideAfter(kCountSeconds);
}

void UIPanel_PlayerProperty::CountExp(Change exp, std::function<void()> eventFinish) {
  auto* hero = HeroOrNull();
  // Puts the bar at the given start before the coroutine takes over. At the top level the full bar
  // stays as it is.
  if (hero && !IsHighestLevel(hero->stat->level)) SetExp(exp.from, hero->stat->exp_max);
  CountDown(*_textExp_change_amount, exp.by);
  if (exp.by != 0) StartRoutine(CoUpdatePlayerStat(static_cast<double>(exp.by), std::move(eventFinish)));
}

// Runs a label's number from one value to another, in place of the run that it is in.
static engine::Tween RunNumber(Text& label, int64_t from, int64_t to, std::string (*write)(int64_t)) {
  // Two runs on one label would write over each other in turn, so the older one ends first.
  engine::KillTweens(label);
  const auto set = [write](Text& text, int64_t number) { text.SetText(write(number)); };
  return engine::TweenTo(
             label, [from](Text&) { return from; }, set, to, kCountSeconds)
      .From(from)
      .With(Ease::Linear)
      .RealTime();
}

void UIPanel_PlayerProperty::Count(Text& balance, Text& change_text, Change change) {
  // The sum stops at the limits of int64_t where it would overflow.
  RunNumber(balance, change.from, engine::SaturatingAdd(change.from, change.by),
            [](int64_t number) { return Format("{0:N0}", number); });
  CountDown(change_text, change.by);
}

void UIPanel_PlayerProperty::CountDown(Text& change_text, int64_t amount) {
  change_text.object().SetActive(amount != 0);
  if (amount == 0) return;
  // Runs from the signed amount to 0 while the balance runs the other way: for 500 gold the label
  // goes from + 500 to 0 as the balance gains 500.
  RunNumber(change_text, amount, 0, SignedAmount).OnStep([this] {
    // Repeated at each step, so that a panel opened during the run does not stay above the bar.
    if (UIManager* panels = UIManager::Instance()) panels->SetAsLastSibling(object());
  });
}

// Fills the bar once for each level gained; the whole gain takes about a second.
Task<> UIPanel_PlayerProperty::CoUpdatePlayerStat(double total_exp, std::function<void()> eventFinish) {
  const auto hero = GlobalData::Instance()._selected_player;
  // The run starts from the backup, so without one it ends here, and eventFinish is not called.
  if (!hero || !hero->backupdata_stat) co_return engine::LogInfo("game", "backupdata_stat is null");
  // Copies, because the run spans many frames in which the record may change.
  const DBGame_tb_player_stat before = *hero->backupdata_stat, after = *hero->stat;
  const auto display = [this](int32_t level, int64_t exp, int64_t exp_max) {
    _text_player_level->SetText(Format("LV {0:N0}", level));
    SetExp(exp, exp_max);
  };
  int32_t level = before.level;
  int64_t exp_max = before.exp_max;
  // Kept as a double so that small steps add up: a gain of 30 at 60 frames a second is 0.5 a
  // frame, which a whole number would lose.
  double exp = static_cast<double>(before.exp);
  display(level, before.exp, exp_max);
  co_await engine::NextFrame();

  const auto is_behind = [&] {
    // Stops the run at the new level and experience, even if the given gain would carry it
    // further.
    return level < after.level || (level == after.level && exp < static_cast<double>(after.exp));
  };
  while (total_exp > 0 && is_behind() && !IsHighestLevel(level)) {
    exp += total_exp * engine().clock.real_frame_time;
    if (exp >= static_cast<double>(exp_max)) {
      // What exceeds the maximum is dropped here, since the exact final values are written after
      // the loop.
      exp = 0;
      // The row exists, because the loop's condition has just checked that this level is not the
      // highest.
      exp_max = Table_Character_LevelExp::GetItem(++level)->_need_exp;
    }
    display(level, static_cast<int64_t>(exp), exp_max);
    co_await engine::NextFrame();
  }

  if (IsHighestLevel(before.level)) {
    _text_player_level->SetText("MAX");
    SetExp(1, 1);
  } else {
    display(after.level, after.exp, after.exp_max);
  }
  if (after.level != before.level && UIManager::Instance()) {
    // The celebration is not to be written over.
    for (const auto& change : {_textExp_change_amount, _textGold_change_amount, _textSoul_stone_change_amount}) {
      // The countdown has to stop before the panel opens: each of its steps lifts the bar to the
      // front and would cover the celebration.
      engine::KillTweens(*change);
      change->object().SetActive(false);
    }
    UIManager::Instance()->ShowPanel(EUIPanelType::Panel_PlayerLevelUp);
    // KeepLevelUpPanel cancels this call by its name, so the two strings must stay the same.
    CallLater("HideLevelUpPanel", kLevelUpSeconds, [] {
      // The manager is asked for again, since the one from before may be gone after the delay.
      if (UIManager* panels = UIManager::Instance()) panels->HidePanel(EUIPanelType::Panel_PlayerLevelUp);
    });
  }
  if (eventFinish) eventFinish();
}

// ---- Icons that fly ----

void UIPanel_PlayerProperty::ShowCollectingEffect(int64_t exp, int64_t soul, int64_t gold) {
  ShowCollectingEffectExp(exp);
  ShowCollectingEffectSoul(soul);
  ShowCollectingEffectGold(gold);
}
void UIPanel_PlayerProperty::ShowCollectingEffectExp(int64_t value, engine::Vec3 position) {
  Collect(Resource::Exp, value, position);
}
void UIPanel_PlayerProperty::ShowCollectingEffectSoul(int64_t value, engine::Vec3 position) {
  Collect(Resource::Soul, value, position);
}
void UIPanel_PlayerProperty::ShowCollectingEffectGold(int64_t value, engine::Vec3 position) {
  Collect(Resource::Gold, value, position);
}

void UIPanel_PlayerProperty::Collect(Resource resource, int64_t amount, engine::Vec3 position) {
  struct Burst {
    int32_t icons;
    int64_t above[3];  // by resource
  };
  // Rows go from the highest thresholds to the lowest, and the first one exceeded wins, so this
  // order matters. The columns follow the order of Resource. For gold, 50,000 is above 10,000 but
  // not above 100,000 and gives 8 icons; exactly 10,000 is not above its own threshold and gives
  // 5.
  static constexpr Burst kBursts[] = {
      {24, {10'000, 3'000'000, 10'000'000}},
      {20, {5'000, 300'000, 1'000'000}},
      {10, {2'500, 30'000, 100'000}},
      {8, {1'000, 3'000, 10'000}},
      {5, {500, 300, 1'000}},
      {3, {0, 0, 0}},
  };
  const auto burst = std::ranges::find_if(
      kBursts, [&](const Burst& row) { return amount > row.above[static_cast<size_t>(resource)]; });
  // An amount of 0 or less matches no row, and then the bar is not even loaded.
  UIPanel_PlayerProperty* bar = burst == std::end(kBursts) ? nullptr : ResourceBar();
  if (!bar) return;
  bar->Show();
  switch (resource) {
    case Resource::Exp: return bar->ShowExpEffect(burst->icons, position);
    case Resource::Soul: return bar->ShowSoulEffect(burst->icons, position);
    case Resource::Gold: return bar->ShowGoldEffect(burst->icons, position);
  }
}

static void FlyIcon(SceneObject& icon, engine::Vec3 from, engine::Vec3 to, float lag) {
  // Icons are used again, and one may still be in flight. Its old tweens would pull it away or
  // hide it in the middle of the new flight.
  engine::KillTweens(icon);
  icon.SetActive(true);
  // The last flight shrank the icon to 0.
  icon.SetLocalScale({1, 1, 1});
  if (from == engine::Vec3{})
    RectTransform::Need(icon).SetAnchoredPosition({});
  else
    icon.SetPosition(from);
  engine::Random& random = icon.engine().effect_random;
  // The square root spreads the icons evenly over a disc of radius 200; without it they would
  // crowd in the middle.
  const float angle = random.Range(0.f, 2 * std::numbers::pi_v<float>), reach = 200 * std::sqrt(random.Unit());
  const engine::Vec3 spread{reach * std::cos(angle), reach * std::sin(angle), 0};
  LocalMoveTo(icon, icon.LocalPosition() + spread, 1).With(Ease::InOutBack).RealTime();
  // Each icon spreads for 1 second, waits for its lag, flies for 1 second and shrinks in the last
  // 0.2. With a lag of 0.5 it sets off at 1.5, lands at 2.5 and is hidden at 2.7.
  MoveTo(icon, to, 1).With(Ease::InOutBack).Delay(1 + lag).RealTime();
  ScaleTo(icon, 0, 0.2f).With(Ease::InBack).Delay(2 + lag).RealTime().OnEnd([&icon] { icon.SetActive(false); });
}

void UIPanel_PlayerProperty::ShowExpEffect(int32_t count, engine::Vec3 position) {
  ShowEffect(_pool_object_exp, *_rect_target_exp, count, position);
}
void UIPanel_PlayerProperty::ShowSoulEffect(int32_t count, engine::Vec3 position) {
  ShowEffect(_pool_object_soul, *_rect_target_soul, count, position);
}
void UIPanel_PlayerProperty::ShowGoldEffect(int32_t count, engine::Vec3 position) {
  ShowEffect(_pool_object_gold, *_rect_target_gold, count, position);
}

void UIPanel_PlayerProperty::ShowEffect(const Icons& icons, const SceneObject& target, int32_t count,
                                        engine::Vec3 position) {
  constexpr float kLag = 0.05f;  // of each icon behind the one before
  // The pool has the last word: a count of 24 with 10 icons gives 10, and an empty pool gives
  // none, in spite of the minimum of 3.
  count = std::min(std::max(count, 3), static_cast<int32_t>(icons.size()));
  // Outlasts the last icon: of 24 it lags by 1.15 and is gone after 3.35 seconds, while the bar
  // stays for 4.2.
  HideAfter(3 + kLag * static_cast<float>(count));
  // Comes after HideAfter has made the wrapper active and before the target's position is read, so
  // that the icons fly to where the bar really lies.
  engine().Get<engine::Ui>().Layout();
  for (int32_t i = 0; i < count; ++i) FlyIcon(*icons[i], position, target.Position(), kLag * static_cast<float>(i));
}

// ---- Buttons ----

void UIPanel_PlayerProperty::OnClick_GoldPlus() {
  PlayButtonSound();
  // Both plus buttons open the same shop, and the callback picks the part of it to go to.
  OpenPanel<UIPanel_CashShop>(EUIPanelType::Panel_CashShop, [](UIPanel_CashShop& shop) { shop.GoToGold(); });
}

void UIPanel_PlayerProperty::OnClick_SoulStonePlus() {
  PlayButtonSound();
  OpenPanel<UIPanel_CashShop>(EUIPanelType::Panel_CashShop, [](UIPanel_CashShop& shop) { shop.GoToSoul(); });
}

void UIPanel_PlayerProperty::OnClick_Option() {
  PlayButtonSound();
  OpenPanel(EUIPanelType::Panel_Option);
}
