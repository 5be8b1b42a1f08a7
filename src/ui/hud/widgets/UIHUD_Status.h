#pragma once
#include "ui/framework/Widgets.h"

class HeroStatus;

// A count of money or tickets, which is written only when it has changed.
class UIHUD_Amount final : public Component {
 public:
  void Show(int64_t amount);
  FIELDS(Component, _text)

 private:
  Ref<Text> _text;
  std::optional<int64_t> _shown;
};

// The hero's level, and how far it is to the next.
class UIHUD_Experience final : public Component {
 public:
  void Show(const HeroStatus& status);
  FIELDS(Component, _slider_exp, _text_player_exp, _text_player_level)

 private:
  Ref<Image> _slider_exp;
  Ref<Text> _text_player_exp, _text_player_level;
  std::tuple<int32_t, int64_t, int64_t> _shown{-1, -1, -1};  // level, experience, and what the next level takes
};

// A number with a picture that is filled as far as the number is of its highest.
class UIHUD_Gauge final : public Component {
 public:
  void Show(int32_t value, int32_t highest);
  FIELDS(Component, _fill, _text)

 private:
  Ref<Image> _fill;
  Ref<Text> _text;
  std::pair<int32_t, int32_t> _shown{-1, -1};
};

// All numbers of the hero that the HUD keeps current.
class UIHUD_Status final : public Component {
 public:
  void Update_Status(const HeroStatus& status);
  FIELDS(Component, _hpProgress, _gbj_Shield, _manaProgress, _exp, _textGold, _textSoul_stone)

 private:
  Ref<UIHUD_Gauge> _hpProgress, _gbj_Shield, _manaProgress;
  Ref<UIHUD_Experience> _exp;
  Ref<UIHUD_Amount> _textGold, _textSoul_stone;
};

// How much of `whole` a part is, from 0 to 1; 0 when there is no whole.
float ShareOfWhole(double part, double whole);
