#pragma once
#include "game/buffs/Buff.h"

// Marks its owner for the seconds of parameter 1: throwing daggers hurt it more. A new mark replaces the old.
class Buff_Df_ThrowingDagger final : public BuffOf<EBufType::Df_ThrowingDagger> {
 public:
  explicit Buff_Df_ThrowingDagger(const BuffOrigin& origin);

  const float _attRate = Param(2);
};
