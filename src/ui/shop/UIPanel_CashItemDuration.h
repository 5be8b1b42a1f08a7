#pragma once
#include "ui/framework/UIPanel_Base.h"

// Asks for how long something is to be rented. Every whole day takes 1 % off the price.
class UIPanel_CashItemDuration final : public UIPanel_Base {
 public:
  // Names the product, and what an hour of it costs.
  void Init(std::string text, int32_t base_price);
  void Show() override;
  Task<bool> HideByBackButton() override;
  static int32_t PriceOf(int32_t base_price, int32_t hours);

  void ShowDurationWindow(bool show) { _duration_window->SetActive(show); }
  void OnClick_ShowDurationWindow();
  void OnBtnHideDurationWindow();
  void OnValueChangeToggles();
  void OnClick_Buy();
  void OnBtnClose();

  std::function<void(int32_t hours)> eventBuy;

  FIELDS(UIPanel_Base, _toggles_duration, _duration_window, _text_duration, _text_cash, _text_label)

 private:
  std::vector<Ref<Toggle>> _toggles_duration;
  Ref<SceneObject> _duration_window;
  Ref<Text> _text_duration, _text_cash, _text_label;
  int32_t _duration_hour = 0;  // 0: not chosen yet
  int32_t _base_price = std::numeric_limits<int32_t>::max();
};
