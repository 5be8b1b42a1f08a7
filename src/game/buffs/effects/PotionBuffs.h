#pragma once
#include "game/buffs/Buff.h"

// Who lets a hero do something by itself; `AutoChoices` says what each allows.
enum class EAutoGiver : int32_t { Item, Hero, Pet };

// The marker of one thing that the hero does by itself: it drinks, eats, picks up or casts. Parameter 0 says who lets it.
class Buff_AutoPlay final : public Buff {
 public:
  explicit Buff_AutoPlay(const BuffOrigin& origin);
  EAutoGiver pGiver() const { return static_cast<EAutoGiver>(WholeParam(0)); }
};

// Raises one of a hero's six primary stats, for the seconds of parameter 0 and beyond death. It serves the types
// `Bf_Str_Potion` to `Bf_Luk_Potion`; a new one replaces the old one of its stat.
class Buff_StatPotion final : public Buff {
 public:
  Buff_StatPotion(const BuffOrigin& origin, StatField stat);
  void OnDestroy() override;

  int32_t pValue() const { return _value; }

 private:
  // Each lets the local hero's present HP, or MP, follow a change of its maximum.
  void FitHp(int32_t gained);
  void FitMp(int32_t gained);

  const int32_t _value = WholeParam(1);  // points
};
