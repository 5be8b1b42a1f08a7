#pragma once
#include "ui/framework/UIPanel_Base.h"
#include "ui/hero/portraits/UIPortrait_Pet.h"

// Asks for how long a pet is to be rented. Its opener does the buying.
class UIPanel_AskPetBuy final : public UIPanel_Base {
 public:
  UIPanel_AskPetBuy() { pTweenFade(false); }

  std::function<void(int32_t duration_hour)> _onBuy;
  // Gives the soul stones for one of the three times on offer.
  static int32_t PriceFor(int32_t duration_hour);

  // Fills it, with the shortest time chosen and nothing agreed.
  void Init(int32_t petKey);
  // Takes the time of that place, if its toggle is on.
  void OnToggle(size_t index);
  void OnBtnBuy();
  void OnBtnCancel(bool isSound = true);

  FIELDS(UIPanel_Base, _portrait, _textName, _textDesc, _toggles, _labels, _textNeedSoul, _toggle_agree)

 private:
  Ref<UIPortrait_Pet> _portrait;
  Ref<Text> _textName, _textDesc, _textNeedSoul;
  std::vector<Ref<Toggle>> _toggles;  // 6 hours, 10 days, 30 days
  std::vector<Ref<Text>> _labels;
  Ref<Toggle> _toggle_agree;
  int32_t _duration_hour = 0;
};
