#pragma once
#include "game/buffs/Buff.h"

// Takes a part off every hit on its owner, for the seconds of parameter 0. A new one replaces the old.
class Buff_ManaShield final : public BuffOf<EBufType::ManaShield> {
 public:
  explicit Buff_ManaShield(const BuffOrigin& origin);

  const float _reduceDmgRate = Param(1);
};
