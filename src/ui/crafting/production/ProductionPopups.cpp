/*
 * Holds the popups that a production run passes through: the question how many, the bar before a
 * request, and the result of each production. Each is given an action when it is shown and reports
 * back through it, so the run decides what comes next. The action is emptied before it is called,
 * and so is heard once. CraftingSkill supplies the level and experience that the results draw.
 */
#include "ui/crafting/production/ProductionPopups.h"

#include "data/PlayedHero.h"
#include "engine/tween/Sequence.h"
#include "records/Player.h"
#include "ui/crafting/bench/Crafting.h"

using namespace Crafting;

REGISTER_COMPONENT(UIItemProduct_ItemCounting);
OPERATIONS(UIItemProduct_ItemCounting, OnClick_Product, OnClick_Product_All, OnClick_Close);
REGISTER_COMPONENT(UIItemProduct_Popup_Progress);
OPERATIONS(UIItemProduct_Popup_Progress, OnClick_ProgressBackground, OnBtnCancel);
REGISTER_COMPONENT(UIItemProduct_Popup_Success);
REGISTER_COMPONENT(UIItemProduct_Popup_Failed);

CraftingSkill CraftingSkill::OfPlayedHero() {
  const auto& stat = TheHero().stat;
  return stat ? CraftingSkill{stat->produce_level, stat->produce_exp, stat->produce_exp_max} : CraftingSkill{};
}

float CraftingSkill::Fraction() const {
  // 150 of 600 gives 0.25, and 700 of 600 is held at 1. Without a maximum it is 0, which also
  // avoids a division by zero.
  return exp_max < 1 ? 0 : std::clamp(static_cast<float>(exp) / static_cast<float>(exp_max), 0.0f, 1.0f);
}

// ---- How many ----

std::string ChanceText(const Recipe& recipe) {
  const int32_t ratio = recipe._success_ratio;
  // 100 has a colour of its own, 70 to 99 share the second, and anything below 70 gets the third.
  return Words(1131 /* Chance of success */, ratio == 100 ? "3fcb19" : ratio >= 70 ? "d8b514" : "f32424", ratio);
}

void UIItemProduct_ItemCounting::Init(const Recipe& recipe, int32_t maxCount, std::function<void(int32_t)> onFinished) {
  // Only the address is kept, so the recipe must outlive the popup. It is set before the chooser
  // begins, because Refresh reads the price through it.
  _productionInfo = &recipe;
  _onFinished = std::move(onFinished);
  object().SetActive(true);
  _item_slot->SetItem(recipe._key, recipe._product_count);
  _item_name->SetText(TableManager::GetItemName(recipe._key));
  _chance->SetText(ChanceText(recipe));
  _amount->changed = Bind(this, &UIItemProduct_ItemCounting::Refresh);
  _amount->Begin(maxCount);
}

void UIItemProduct_ItemCounting::Refresh() {
  // Widened before the multiplication: 50,000 gold times 50,000 pieces is 2.5 billion, too much
  // for 32 bits.
  const int64_t gold = TheHero().gold, price = int64_t{_productionInfo->_need_gold} * _amount->Amount();
  _gold_current_amount->SetText(Format("{0:N0}", gold));
  _gold_price->SetText(Format("{0:N0}", price));
  // With 1,000 gold and a price of 1,500 this shows -500 in the warning colour.
  _gold_after_amount->SetText(Format(gold < price ? "<color=#f32424>{0:N0}</color>" : "{0:N0}", gold - price));
}

void UIItemProduct_ItemCounting::OnClick_Product() { Finish(_amount->Amount()); }
void UIItemProduct_ItemCounting::OnClick_Product_All() { Finish(_amount->Most()); }
void UIItemProduct_ItemCounting::OnClick_Close() { Finish(0); }

void UIItemProduct_ItemCounting::Finish(int32_t count) {
  PlayButtonSound();
  // A refusal leaves the popup open with its action still in place, so the player can choose
  // again. Closing passes 0 and skips the check, so it works without gold too.
  if (count > 0 && RefuseWithoutGold(_productionInfo->_need_gold)) return;
  object().SetActive(false);
  if (const auto onFinished = std::exchange(_onFinished, nullptr)) onFinished(count);
}

// ---- The bar ----

void UIItemProduct_Popup_Progress::Show(const Table_Item_Base::Values& baseInfo, sound beat,
                                        std::function<void(bool)> onEnd) {
  _onEnd = std::move(onEnd);
  // CanCancel reads this button's state, so showing it also allows the back key to cancel.
  _btnCancel->SetActive(true);
  Open(baseInfo, beat);
}

void UIItemProduct_Popup_Progress::DoProgress(const Recipe& recipe) {
  // A chance of 100 takes 1.25 seconds, 50 takes 1.875 and 0 takes 2.5. The clamp keeps other
  // numbers within these bounds.
  const float seconds = 2.5f * (1 - static_cast<float>(std::clamp(recipe._success_ratio, 0, 100)) / 200);
  Strike();
  _run =
      engine::TweenTo(*_progress, &Image::fill, 1, seconds).With(Ease::Linear).OnEnd(Bind(this, [this] { End(true); }));
}

void UIItemProduct_Popup_Progress::OnClick_ProgressBackground() {
  PlayUISound(sound::UI_Produce_Touch);
  // Finishing the bar early runs its end action, so a tap leads to End(true) just as waiting does.
  _run.Complete();
}

void UIItemProduct_Popup_Progress::OnBtnCancel() {
  PlayButtonSound();
  if (!CanCancel()) return;
  // Stopped before End, so that the bar cannot reach its own end and report true after a cancel.
  _run.Kill();
  Hide();
  End(false);
}

void UIItemProduct_Popup_Progress::End(bool goes_on) {
  // From here on nothing can be cancelled, as the action may send the request. The popup stays
  // open after a full bar; the caller hides it.
  _btnCancel->SetActive(false);
  if (const auto onEnd = std::exchange(_onEnd, nullptr)) onEnd(goes_on);
}

// ---- Results ----

void ProductionResultPopup::Show(const Outcome& outcome, std::function<void()> onEnd) {
  const auto share = [&](int32_t done) { return static_cast<float>(done) / static_cast<float>(outcome.total); };
  Open(std::move(onEnd));
  ItemTool::SetItemIcon(nullptr, _icon.get(), outcome.baseInfo->_icon, outcome.baseInfo->_rarity);
  _name->SetText(TableManager::GetItemName(outcome.baseInfo->_key));
  _level->SetText(std::to_string(outcome.after.level));
  _levelProgress->fill = outcome.after.Fraction();
  _textProgress->SetText(Format("{0} / {1}", outcome.current, outcome.total));
  engine::KillTweens(*_makeProgress);
  // The third of four moves the bar from 0.5 to 0.75. The total must be at least 1, since it is
  // the divisor.
  engine::TweenTo(*_makeProgress, &Image::fill, share(outcome.current), kBarSeconds).From(share(outcome.current - 1));
  _btnClose->SetActive(outcome.current == outcome.total);
  // Results before the last have no close button and go away after 2.5 seconds, which runs `onEnd`
  // and lets the next production begin.
  if (outcome.current < outcome.total) CallLater("GoOn", kBarSeconds + 0.5, [this] { OnBtnClose(false); });
}

void UIItemProduct_Popup_Success::Show(const Outcome& outcome, std::function<void()> onEnd) {
  // Growth left from the previous result would otherwise keep moving the same bar.
  _growth.Kill();
  ProductionResultPopup::Show(outcome, std::move(onEnd));
  Celebrate();
  const float from = outcome.before.Fraction(), to = outcome.after.Fraction();
  // The base class has already written the level and bar as they are after the work, so both are
  // set back before they grow.
  _level->SetText(std::to_string(outcome.before.level));
  _levelProgress->fill = from;

  engine::Sequence growth(*this);
  float seconds = kBarSeconds;
  if (outcome.after.level != outcome.before.level) {
    // The time is shared out by distance. From 0.75 to 0.25 of the next level the way is 0.5, so
    // filling up takes 1 second of the 2 and the rest takes 1. The way is 0 only from a full bar
    // to an empty one. A gain of several levels also passes through one full bar.
    const float way = 1 - from + to, first_stage = way > 0 ? kBarSeconds * (1 - from) / way : 0;
    growth.Append(engine::TweenTo(*_levelProgress, &Image::fill, 1, first_stage).With(Ease::Linear));
    growth.Call([this, level = outcome.after.level] {
      _level->SetText(std::to_string(level));
      _levelProgress->fill = 0;
    });
    seconds -= first_stage;
  }
  growth.Append(engine::TweenTo(*_levelProgress, &Image::fill, to, seconds));
  _growth = growth;
}

void UIItemProduct_Popup_Failed::Show(const Outcome& outcome, std::function<void()> onEnd) {
  ProductionResultPopup::Show(outcome, std::move(onEnd));
  PlayUISound(sound::UI_Reinforce_Failed);
}
