/*
 * Lets the player pick one of eight rental times and shows its price before buying. Init names the
 * product and its hourly price, Show clears the last choice, and a toggle sets hours and price
 * together. OnClick_Buy hands the hours to eventBuy and leaves the purchase to it.
 */
#include "ui/shop/UIPanel_CashItemDuration.h"

#include "engine/value/Numbers.h"
#include "ui/framework/Screens.h"
#include "ui/items/ItemScreens.h"

REGISTER_COMPONENT(UIPanel_CashItemDuration);
OPERATIONS(UIPanel_CashItemDuration, OnClick_ShowDurationWindow, OnBtnHideDurationWindow, OnValueChangeToggles,
           OnClick_Buy, OnBtnClose);

// In the order of the toggles.
static constexpr int32_t kRentalHours[] = {1, 3, 5, 10, 24, 7 * 24, 15 * 24, 30 * 24};

// Exactly 24 still counts as hours, so the text says 24 hours rather than 1 day; 168 becomes 7
// days.
static std::string RentalText(int32_t hours) {
  return hours > 24 ? engine::Format("{0} {1}", hours / 24, TableManager::GetString(535 /* days */))
                    : engine::Format("{0} {1}", hours, TableManager::GetString(536 /* hours */));
}

int32_t UIPanel_CashItemDuration::PriceOf(int32_t base_price, int32_t hours) {
  // The integer division counts whole days only, so 10 hours get nothing off. At 10 an hour, 168
  // hours are 7 days: 0.93 * 10 * 168 = 1562.4, rounded down to 1562.
  const float factor = static_cast<float>(hours / 24) * -0.01f + 1;
  return engine::ToInt32(std::floor(factor * static_cast<float>(base_price) * static_cast<float>(hours)));
}

void UIPanel_CashItemDuration::Init(std::string text, int32_t base_price) {
  _text_label->SetText(std::move(text));
  _base_price = base_price;
}

void UIPanel_CashItemDuration::Show() {
  UIPanel_Base::Show();
  _duration_hour = 0;
  // Labels go by the place in this list, but OnValueChangeToggles goes by the place among
  // siblings. The two orders must agree, or a toggle would rent for another time than it names.
  for (size_t i = 0; i < std::min(_toggles_duration.size(), std::size(kRentalHours)); ++i) {
    _toggles_duration[i]->SetOnSilently(false);
    _toggles_duration[i]->object().GetComponentInChildren<Text>(true)->SetText(RentalText(kRentalHours[i]));
  }
  _text_duration->SetText(TableManager::GetString(579 /* How long? */));
  _text_cash->SetText("0");
  ShowDurationWindow(false);
}

void UIPanel_CashItemDuration::OnValueChangeToggles() {
  const auto chosen = std::ranges::find_if(_toggles_duration, [](const auto& toggle) { return toggle->IsOn(); });
  // With no toggle on, the last choice and its price stay as they are.
  if (chosen == _toggles_duration.end()) return;
  if (const size_t place = (*chosen)->object().SiblingIndex(); place < std::size(kRentalHours)) {
    _duration_hour = kRentalHours[place];
    _text_duration->SetText(RentalText(_duration_hour));
  }
  _text_cash->SetText(TableManager::GetString(581 /* {0} soul stones */, PriceOf(_base_price, _duration_hour)));
  ShowDurationWindow(false);
}

void UIPanel_CashItemDuration::OnClick_ShowDurationWindow() {
  PlayButtonSound();
  ShowDurationWindow(true);
}

void UIPanel_CashItemDuration::OnBtnHideDurationWindow() {
  PlayButtonSound();
  ShowDurationWindow(false);
}

void UIPanel_CashItemDuration::OnClick_Buy() {
  PlayButtonSound();
  if (_duration_hour < 1) return Tell(580 /* Choose for how long */);
  // Called through a copy, so the function outlives its own call even if it sets eventBuy anew.
  if (const auto buy = eventBuy) buy(_duration_hour);
  Hide();
}

void UIPanel_CashItemDuration::OnBtnClose() {
  PlayButtonSound();
  Hide();
}

Task<bool> UIPanel_CashItemDuration::HideByBackButton() {
  OnBtnClose();
  co_return true;
}
