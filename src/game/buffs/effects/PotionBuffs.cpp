// Potions, food, boosts, and the switches of auto-play.
#include "game/buffs/effects/PotionBuffs.h"

#include "core/AtStart.h"
#include "core/Messages.h"
#include "game/buffs/BuffActions.h"
#include "game/buffs/Buff_Creator.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/party/Together.h"

using namespace BuffActions;
using namespace ObserverSystem;

// What an item has paid for outlasts its owner's death; the others give theirs anew.
Buff_AutoPlay::Buff_AutoPlay(const BuffOrigin& origin) : Buff(origin, Entrance::Heard) {
  SetTime(0);
  _isRemoveWhenOwnerDied = Type() != EBufType::Bf_AutoPotion;
}

Buff_StatPotion::Buff_StatPotion(const BuffOrigin& origin, StatField stat) : Buff(origin) {
  _isRemoveWhenOwnerDied = false;
  _isShowBuffIcon = true;
  SetTime(Param(0));
  // Must stay ahead of the readings of the maxima below. If the old potion went between them, its
  // loss would be set off against the gain of the new one.
  _owner.Remove_WithType(Type());
  // The stats are fields of `HeroStatus`, so any other owner gets just the icon and the time.
  if (!_hero) return;

  // Read before `Share`, so that the difference afterwards is what this potion adds: if it lifts
  // the maximum HP from 1000 to 1100, `FitHp` gets 100.
  const int32_t hp_before = _hero->pHpMax_Calculated(), mp_before = _hero->pMpMax_Calculated();
  Share(stat, static_cast<float>(pValue()));
  FitHp(_hero->pHpMax_Calculated() - hp_before);
  FitMp(_hero->pMpMax_Calculated() - mp_before);
}

void Buff_StatPotion::OnDestroy() {
  // The base class ends its part first, so that the present HP and MP are fitted to the maximum
  // that is left afterwards. The 0 means that nothing is handed out at the end.
  Buff::OnDestroy();
  FitHp(0);
  FitMp(0);
}

// Called for each of the six stats, but acts for `Bf_Con_Potion` alone, and only on the local
// hero. The fit comes first, then the gain is given on top; a gain of 0 skips the second step.
void Buff_StatPotion::FitHp(int32_t gained) {
  if (Type() != EBufType::Bf_Con_Potion || !IsLocalHero(Owner())) return;
  Together::FitHp(Owner());
  if (gained != 0) Together::GiveHp(Owner(), gained);
}

// The same for MP, where `Bf_Wis_Potion` is the type that counts.
void Buff_StatPotion::FitMp(int32_t gained) {
  if (Type() != EBufType::Bf_Wis_Potion || !IsLocalHero(Owner())) return;
  Together::FitMp(Owner());
  if (gained != 0) Together::GiveMp(Owner(), gained);
}

namespace {

// A potion or a meal, which restores parameter 1 at once, and more to a hero who has the rate for it.
class Buff_Refreshment : public Buff {
 protected:
  explicit Buff_Refreshment(const BuffOrigin& origin) : Buff(origin) { SetTime(0); }

  // The subclass picks the rate by a pointer to its field. Unlike mana, HP is given to whatever
  // owner the buff has.
  void RestoreHp(float HeroStatus::*rate) { Together::GiveHp(Owner(), ShowAmount(ECharacTextType::Hp, rate)); }
  // Only the local hero gains mana; false for anybody else.
  bool RestoreMp(float HeroStatus::*rate) {
    if (!IsLocalHero(Owner())) return false;
    Together::GiveMp(Owner(), ShowAmount(ECharacTextType::Mp, rate));
    return true;
  }

 private:
  // Returns the very number it shows, so text and gift agree. It is rounded down: 50 points at a
  // rate of 0.25 make 62.5, so 62. An owner who is no hero has a rate of 0.
  int32_t ShowAmount(ECharacTextType what, float HeroStatus::*rate) const {
    const int32_t amount = FloorToInt(Param(1) * (1 + (_hero ? _hero->*rate : 0)));
    Owner().ShowText_Type1(what, std::to_string(amount), kHealTextSeconds);
    return amount;
  }
};

struct Buff_Hp_Potion final : BuffOf<EBufType::Bf_HP_Potion, Buff_Refreshment> {
  explicit Buff_Hp_Potion(const BuffOrigin& origin) : BuffOf(origin) {
    RestoreHp(&HeroStatus::_hp_potion_rate);
    // Sent once the HP has been given; food restores in the same way but sends no message.
    Handler::Broadcast(Msg::OnAddedHP_ByPotion(&Owner()));
  }
};

struct Buff_Mp_Potion final : BuffOf<EBufType::Bf_MP_Potion, Buff_Refreshment> {
  explicit Buff_Mp_Potion(const BuffOrigin& origin) : BuffOf(origin) {
    // The message goes out only if mana was really given, hence the result of `RestoreMp`.
    if (RestoreMp(&HeroStatus::_mp_potion_rate)) Handler::Broadcast(Msg::OnAddedMP_ByPotion(&Owner()));
  }
};

struct Buff_Hp_Food final : BuffOf<EBufType::Bf_HP_Food, Buff_Refreshment> {
  explicit Buff_Hp_Food(const BuffOrigin& origin) : BuffOf(origin) { RestoreHp(&HeroStatus::_food_rate); }
};

struct Buff_Mp_Food final : BuffOf<EBufType::Bf_MP_Food, Buff_Refreshment> {
  explicit Buff_Mp_Food(const BuffOrigin& origin) : BuffOf(origin) { RestoreMp(&HeroStatus::_food_rate); }
};

// Shows for how long the server still gives more experience or gold.
class Buff_Boost final : public Buff {
 public:
  // Changes no stat itself, it only keeps the time on show.
  explicit Buff_Boost(const BuffOrigin& origin) : Buff(origin, Entrance::Heard) {
    _realTimeCheck = true;
    _isShowBuffIconWithTime = true;
    _isRemoveWhenOwnerDied = false;
  }
};

}  // namespace

// The field given with each stat potion reaches its constructor as `stat`. A range names just its
// two ends, so the order of the types in `EBufType` decides what it covers.
AT_START {
  using enum EBufType;
  Buff_Creator::RegisterEach<Buff_Hp_Potion, Buff_Mp_Potion, Buff_Hp_Food, Buff_Mp_Food>();

  Buff_Creator::Register<Buff_StatPotion>(Bf_Str_Potion, &HeroStatus::_str);
  Buff_Creator::Register<Buff_StatPotion>(Bf_Dex_Potion, &HeroStatus::_dex);
  Buff_Creator::Register<Buff_StatPotion>(Bf_Int_Potion, &HeroStatus::_int);
  Buff_Creator::Register<Buff_StatPotion>(Bf_Con_Potion, &HeroStatus::_con);
  Buff_Creator::Register<Buff_StatPotion>(Bf_Wis_Potion, &HeroStatus::_wis);
  Buff_Creator::Register<Buff_StatPotion>(Bf_Luk_Potion, &HeroStatus::_luk);

  Buff_Creator::RegisterRange<Buff_Boost>(Bf_ExpBoost_3Percents, Bf_GoldBoost_100Percents);
  Buff_Creator::RegisterRange<Buff_AutoPlay>(Bf_AutoPotion, Bf_AutoSkill5);
}
