#pragma once
#include "game/buffs/Buff.h"

// Takes control away from a fighter, or hampers it. Parameters: 0 chance, 1 seconds, 2 its own value, 5 is 1 to show no
// word, 6 is 1 when the owner's crowd-control reduction counts only in the village.
//
// Most of what these do lies with those who ask the list for them: `HasControlCC`, `HasBuff(EBufType::Silence)`.
class Buff_CrowdControl : public Buff {
 public:
  explicit Buff_CrowdControl(const BuffOrigin& origin);
  void OnAdd() override;
};

// Turns its owner into a chicken.
class Buff_Polymorph final : public BuffOf<EBufType::Polymorph, Buff_CrowdControl> {
 public:
  explicit Buff_Polymorph(const BuffOrigin& origin);
  void OnDestroy() override;

  const float _value = Param(2);  // the part of its defence that a chicken lacks
};
