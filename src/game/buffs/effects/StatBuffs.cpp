#include "game/buffs/effects/StatBuffs.h"

#include "app/scenes/Scenes.h"
#include "core/AtStart.h"
#include "game/buffs/BuffActions.h"
#include "game/buffs/Buff_Creator.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/monsters/MonsterStatus.h"

using namespace BuffActions;

Buff_Df_ThrowingDagger::Buff_Df_ThrowingDagger(const BuffOrigin& origin) : BuffOf(origin, Entrance::Heard) {
  SetTime(Param(1));
  _owner.Remove_WithType(kType);
}

namespace {

// Lowers a rate for a while; several add up. Parameters: 0 chance, 1 seconds, 2 by how much.
class Buff_Weakness final : public Buff {
 public:
  Buff_Weakness(const BuffOrigin& origin, StatField rate) : Buff(origin, Entrance::Heard) {
    _isShowBuffIcon = true;
    SetTime(Param(1));
    Share(rate, -Param(2));
  }
};

// Slows a monster by parameter 0, until it finds itself outside a hero's aura again.
class Buff_AuraSlow final : public Buff {
 public:
  explicit Buff_AuraSlow(const BuffOrigin& origin) : Buff(origin) {
    SetTime(0);
    Share(&CharacterStatus::_move_speed_rate, -Param(0));
  }
};

// Raises a rate by parameter 0, for the rest of its owner's life.
class Buff_Bonus final : public Buff {
 public:
  Buff_Bonus(const BuffOrigin& origin, StatField rate, Entrance entrance) : Buff(origin, entrance) {
    SetTime(0);
    Share(rate, Param(0));
  }
};

// Speeds its owner up. Parameters: 0 seconds, 1 by how much.
class Buff_MoveSpeedRate final : public Buff {
 public:
  explicit Buff_MoveSpeedRate(const BuffOrigin& origin) : Buff(origin, Entrance::Heard) {
    SetTime(Param(0));
    Share(&CharacterStatus::_move_speed_rate, Param(1));
  }
};

// Speeds its owner up by parameter 0, but only in the village.
class Buff_MoveSpeedRate_InTown final : public Buff {
 public:
  explicit Buff_MoveSpeedRate_InTown(const BuffOrigin& origin) : Buff(origin, Entrance::Heard) {
    SetTime(0);
    Reapply();
  }
  void Reapply() override {
    Share(&CharacterStatus::_move_speed_rate, IsInVillage() ? Param(0) : 0);
    Buff::Reapply();
  }
};

// Spurs a monster on. Parameters: 1 speed of its walk, 2 of its attacks.
class Buff_DevilStatue final : public Buff {
 public:
  explicit Buff_DevilStatue(const BuffOrigin& origin) : Buff(origin) {
    SetTime(0);
    Share(&CharacterStatus::_move_speed_rate, Param(1));
    Share(&MonsterStatus::_attack_speed_rate, Param(2));
  }
};

// Raises a primary stat by the part of the hero's own points that parameter 0 names, while the skin is worn.
class Buff_SkinStat final : public LastingBuff {
 public:
  Buff_SkinStat(const BuffOrigin& origin, PrimaryStat stat) : LastingBuff(origin, Entrance::Shown), _stat(stat) {
    Reapply();
  }
  void Reapply() override {
    Share(_stat.bonus, _stat.PartOfOwn(_hero, Param(0)));
    Buff::Reapply();
  }

 private:
  const PrimaryStat _stat;
};

}  // namespace

AT_START {
  using enum EBufType;
  using Row = std::pair<EBufType, StatField>;

  const Row weaknesses[] = {
      {Df_PhyAttRate, &CharacterStatus::_att_rate_phy},
      {Df_MagAttRate, &CharacterStatus::_att_rate_mag},
      {Df_ReduceDefRatePhy, &CharacterStatus::_def_rate_phy},
      {Df_ReduceDefRateMag, &CharacterStatus::_def_rate_mag},
      {Df_ReduceMoveSpeed, &CharacterStatus::_move_speed_rate},
      {Df_ReduceAttSpeed, &CharacterStatus::_skill_anim_speed_rate},
  };
  for (const auto& [type, rate] : weaknesses) Buff_Creator::Register<Buff_Weakness>(type, rate);

  const Row shown_bonuses[] = {
      {Bf_DefRatePhy_Perk1502, &CharacterStatus::_def_rate_phy},
      {Bf_DefRateMag_Perk1503, &CharacterStatus::_def_rate_mag},
  };
  for (const auto& [type, rate] : shown_bonuses) Buff_Creator::Register<Buff_Bonus>(type, rate, Buff::Entrance::Shown);

  const Row unseen_bonuses[] = {
      {Bf_ActionDuration_All_Reduce, &HeroStatus::_actiontime_all_reduce_ratio},
      {Bf_ActionDuration_TreasureBox_Reduce, &HeroStatus::_actiontime_treasurebox_reduce_ratio},
      {Bf_ActionDuration_GemInBrick_Reduce, &HeroStatus::_actiontime_geminbrick_reduce_ratio},
      {Bf_ActionDuration_ElderBook_Reduce, &HeroStatus::_actiontime_elderbook_reduce_ratio},
      {Bf_ActionDuration_Stuff_Reduce, &HeroStatus::_actiontime_stuff_reduce_ratio},
      {Bf_ActionDuration_PyramidCoffin_Reduce, &HeroStatus::_actiontime_pyramidcoffin_reduce_ratio},
      {Bf_ItemGettingRange, &HeroStatus::_item_getting_range_ratio},
  };
  for (const auto& [type, rate] : unseen_bonuses) Buff_Creator::Register<Buff_Bonus>(type, rate, Buff::Entrance::Heard);

  Buff_Creator::Register<Buff_Df_ThrowingDagger>(Df_ThrowingDagger);
  Buff_Creator::Register<Buff_AuraSlow>(Df_ReduceMoveSpeed_Perk2102);
  Buff_Creator::Register<Buff_AuraSlow>(Df_ReduceMoveSpeed_Perk2103);
  Buff_Creator::Register<Buff_MoveSpeedRate>(Bf_MoveSpeedRate);
  Buff_Creator::Register<Buff_MoveSpeedRate_InTown>(Bf_MoveSpeedRate_InTown);
  Buff_Creator::Register<Buff_DevilStatue>(Bf_DevilStatue);
  Buff_Creator::Register<Buff_SkinStat>(Skin_StrRate, kStr);
  Buff_Creator::Register<Buff_SkinStat>(Skin_DexRate, kDex);
  Buff_Creator::Register<Buff_SkinStat>(Skin_IntRate, kInt);
  Buff_Creator::Register<Buff_SkinStat>(Skin_WisRate, kWis);
  Buff_Creator::Register<Buff_SkinStat>(Skin_ConRate, kCon);
}
