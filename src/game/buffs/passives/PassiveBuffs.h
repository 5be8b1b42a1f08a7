#pragma once
#include "game/buffs/Buff.h"

// The passive skills whose numbers others read. For the rest, ask `HasBuff`.

// A passive skill that shows its icon over its owner.
class Buff_Passive : public LastingBuff {
 public:
  explicit Buff_Passive(const BuffOrigin& origin) : LastingBuff(origin) { _isShowBuffIcon = true; }
};

// ---- Of heroes ----

// Hits harder at the wounded.
struct Buff_Ps_Cruel final : BuffOf<EBufType::Ps_Cruel, Buff_Passive> {
  using BuffOf::BuffOf;
  const float _targetHpPercent = Param(0);  // wounded is who has less
  const float _dmgRate = Param(1);
};

// Hits harder at those who have lost control.
struct Buff_Ps_Chase final : BuffOf<EBufType::Ps_Chase, Buff_Passive> {
  using BuffOf::BuffOf;
  const float _dmgRate = Param(0);
};

// ---- Of monsters ----

// May rise again when it dies.
struct Buff_Ps_Revive final : BuffOf<EBufType::Ps_Revive, LastingBuff> {
  using BuffOf::BuffOf;
  const float _chance = Param(0);
  const float _refreshHp = Param(1);  // the part of its maximum that it comes back with
};

// May fall into smaller monsters when it dies.
struct Buff_Ps_Divide final : BuffOf<EBufType::Ps_Divide, LastingBuff> {
  using BuffOf::BuffOf;
  const float _chance = Param(0);
  const int32_t _divideCount = WholeParam(1);
  const int32_t _divideMonKey = WholeParam(2);
};

// May resist bleeding.
struct Buff_Ps_Resist_Blood final : BuffOf<EBufType::Ps_Resist_Blood, Buff_Passive> {
  using BuffOf::BuffOf;
  const float _chance = Param(0);
};
