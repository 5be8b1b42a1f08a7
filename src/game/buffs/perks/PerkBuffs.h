#pragma once
#include "game/buffs/Buff.h"

// The perks whose numbers others read. For those that only have to be there, ask `HasBuff`.

// What a learned point of a perk does to its hero.
class Buff_Perk : public LastingBuff {
 public:
  explicit Buff_Perk(const BuffOrigin& origin);

  float _value = Param(0);  // the main number: a fraction or an amount
};

template <EBufType type>
using PerkOf = BuffOf<type, Buff_Perk>;

// A perk that works with a chance.
class Buff_PerkWithChance : public Buff_Perk {
 public:
  using Buff_Perk::Buff_Perk;
  const float _chance = Param(0);
};

// A perk that is armed by one hit and spent by the next.
class Buff_PerkWithTrigger : public Buff_Perk {
 public:
  using Buff_Perk::Buff_Perk;
  bool _isActivated = false;
};

// A perk that acts on every so many casts of skills that are no default attack. A new stage begins the count anew.
class Buff_PerkCastCounter : public Buff_Perk {
 public:
  explicit Buff_PerkCastCounter(const BuffOrigin& origin);

  // Counts a cast; true for the one that the perk acts on, after which the count begins anew.
  bool CountCast();
  // Whether it will act on the next cast.
  bool IsDue() const { return _curCount + 1 >= _maxCount; }

  int32_t _curCount = 0;
  const int32_t _maxCount = WholeParam(3);

 protected:
  void React(const ObserverSystem::Msg::Base& msg) override;
};

// Shorten the wait between two HP potions, and two MP potions, by `_value`.
using Buff_Perk_02_Priestess_1_0 = PerkOf<EBufType::Perk_02_Priestess_1_0>;
using Buff_Perk_03_Empress_1_0 = PerkOf<EBufType::Perk_03_Empress_1_0>;

// Shorten the cool-down, and lower the mana cost, of a cast by `_value`. Who casts does the counting.
using Buff_Perk_03_Empress_2_0 = BuffOf<EBufType::Perk_03_Empress_2_0, Buff_PerkCastCounter>;
using Buff_Perk_03_Empress_2_1 = BuffOf<EBufType::Perk_03_Empress_2_1, Buff_PerkCastCounter>;

// After a dodge, the next hit is dodged too.
using Buff_Perk_10_WOF_1_0 = BuffOf<EBufType::Perk_10_WOF_1_0, Buff_PerkWithTrigger>;
// After a critical default attack, the next one is a luck critical.
using Buff_Perk_10_WOF_1_1 = BuffOf<EBufType::Perk_10_WOF_1_1, Buff_PerkWithTrigger>;

// Lowers the critical chance of hits on its owner by `_value`.
using Buff_Perk_11_Justics_2_0 = PerkOf<EBufType::Perk_11_Justics_2_0>;

// New damage over time replaces all the old; it is resisted while `_value` - 1 such buffs are there.
struct Buff_Perk_11_Justics_2_1 final : PerkOf<EBufType::Perk_11_Justics_2_1> {
  explicit Buff_Perk_11_Justics_2_1(const BuffOrigin& origin) : BuffOf(origin) { _value = std::floor(Param(3)); }
};

// May soften a hit that would kill.
struct Buff_Perk_14_Temperance_2_0 final : BuffOf<EBufType::Perk_14_Temperance_2_0, Buff_PerkWithChance> {
  using BuffOf::BuffOf;
  const float _reduce_dmg = Param(1);
};

// May soften a heavy hit.
struct Buff_Perk_14_Temperance_2_1 final : PerkOf<EBufType::Perk_14_Temperance_2_1> {
  using BuffOf::BuffOf;
  const float _hp_percent = Param(0);  // heavy is what takes so much of the maximum
  const float _reduce_dmg = Param(1);
  const float _chance = Param(2);
};

// May throw crowd control back at its caster.
using Buff_Perk_16_Tower_2_1 = BuffOf<EBufType::Perk_16_Tower_2_1, Buff_PerkWithChance>;

// May add `_value` to the damage rate of a critical hit.
struct Buff_Perk_17_Star_1_0 final : PerkOf<EBufType::Perk_17_Star_1_0> {
  using BuffOf::BuffOf;
  const float _chance = Param(1);
};

// A default attack may kill a monster that is no boss.
using Buff_Perk_17_Star_2_0 = BuffOf<EBufType::Perk_17_Star_2_0, Buff_PerkWithChance>;
