#include "game/buffs/effects/ProtectionBuffs.h"

#include "app/scenes/Scenes.h"
#include "core/AtStart.h"
#include "core/Messages.h"
#include "core/UtilsChance.h"
#include "data/lookups/Rows.h"
#include "game/buffs/BuffActions.h"
#include "game/buffs/Buff_Creator.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/map/MapRoom.h"
#include "game/party/Together.h"

using namespace BuffActions;
using namespace ObserverSystem;

Buff_ManaShield::Buff_ManaShield(const BuffOrigin& origin) : BuffOf(origin) {
  _isShowBuffIcon = true;
  SetTime(Param(0));
  _owner.Remove_WithType(kType);
}

namespace {

// Nothing hurts its owner, for the seconds of parameter 0.
class Buff_Invincibility final : public Buff {
 public:
  explicit Buff_Invincibility(const BuffOrigin& origin) : Buff(origin) {
    _isShowBuffIcon = true;
    SetTime(Param(0));
  }
};

// Wards off all damage over time and crowd control, but slows its owner. Parameters: 0 seconds, 1 speed lost.
class Buff_GetUpAndGo final : public Buff {
 public:
  explicit Buff_GetUpAndGo(const BuffOrigin& origin) : Buff(origin) {
    SetTime(Param(0));
    Share(&CharacterStatus::_move_speed_rate, -Param(1));
  }
};

// Raises the resistance to crowd control. Parameters: 0 seconds, 1 by how much.
class Buff_ResistantCC final : public Buff {
 public:
  explicit Buff_ResistantCC(const BuffOrigin& origin) : Buff(origin) {
    SetTime(Param(0));
    Share(&CharacterStatus::_resistant_CC, Param(1));
  }
};

// Takes debuffs off its owner, or in a party off those near it. Parameters: 0 range, 1 how many: 2.5 is two, and with
// half a chance a third.
class Buff_RemoveDebuff final : public Buff {
 public:
  explicit Buff_RemoveDebuff(const BuffOrigin& origin) : Buff(origin) {
    SetTime(0);
    const bool isInParty = Together::IsFighting();
    if (!isInParty) ShowEffectOnce();
    for (float chance = Param(1); chance > 0; --chance) {
      if (isInParty)
        CleanseAlly(chance);
      else if (Utils::IsSuccessInChance(chance))
        _owner.Remove_DebuffInRandom();
    }
  }

 private:
  void CleanseAlly(float chance) {
    Character* ally = FindCharacter();
    if (!ally) return;
    ShowLocalEffectsWithNet(*ally);
    if (!Utils::IsSuccessInChance(chance)) return;
    const Buff* debuff = ally->pBuffs().GetDeBuffInRandom();
    if (!debuff->pUniqueKey().empty()) Together::TellBuffGone(*ally, debuff->pUniqueKey());
  }

  // Draws one of the owner's team who is in range and has a debuff.
  Character* FindCharacter() const {
    const MapRoom* room = Owner().FindRoom();
    if (!room) return nullptr;
    std::vector<Character*> ailing;
    for (Character* other : room->pCharacters()) {
      const bool isNear = std::abs(other->GetPosV2().x - Owner().GetPosV2().x) < _range;
      if (isNear && other->pTeam() == Owner().pTeam() && other->pBuffs().HasDebuff()) ailing.push_back(other);
    }
    return DrawOne(ailing, engine::Engine::Current().shuffle_random);
  }

  const float _range = Param(0);
};

// Takes damage in place of the local hero's hit points; a broken one stays until its time is over. Parameters: 0 the
// part of the maximum HP that it takes, 1 seconds.
class Buff_Shield final : public Buff {
 public:
  explicit Buff_Shield(const BuffOrigin& origin) : Buff(origin) {
    _owner.Remove_WithType(Type());
    SetTime(Param(1));
    if (IsLocalHero(Owner())) SetShield(PartOf(_status.pHpMax_Calculated(), Param(0)));
    _isShowBuffIcon = true;
  }
  void OnDestroy() override {
    SetShield(0);
    _isShowBuffIcon = false;
    Buff::OnDestroy();
  }

 private:
  void SetShield(int32_t value) {
    Together::Tell(&RoomSender::AddPacket_Player_SetShieldMax, Owner().pClientID(), value);
    if (!Together::Tell(&RoomSender::AddPacket_Player_SetShield, Owner().pClientID(), value) && _hero)
      _hero->SetSheld(HeroStatus::EShieldType::Shield, value, value);
  }
};

// Pricks whoever hits its owner, unless they dodge. Parameters: 0 seconds, 1 the damage, as a part of the owner's
// maximum HP.
class Buff_ReflexDmg final : public Buff {
 public:
  explicit Buff_ReflexDmg(const BuffOrigin& origin) : Buff(origin) {
    Listen(EType::OnDamaged);
    _isShowBuffIcon = true;
    SetTime(Param(0));
  }

 private:
  void React(const Msg::Base& msg) override {
    const auto& hit = msg.As<Msg::OnDamaged>();
    Character* attacker = hit._attacker;
    if (!IsHitOn(hit, Owner()) || attacker->IsDied_EnterPortal()) return;
    if (Together::IsOn() && !IsLocalHero(Owner())) return;  // its own client does it

    const float dodge = attacker->pStatus().pDodChance_Calculated();
    if (Utils::IsSuccessInChance(dodge, dodge + _status.pAccuracy_Calculated()))
      attacker->ShowText_Type1(attacker->IsMonster() ? ECharacTextType::Miss : ECharacTextType::Dodge);
    else
      Prick(*attacker);
  }

  void Prick(Character& attacker) const {
    attacker.ShowText_Type1(DamageText(attacker), std::to_string(_damage));
    const auto take_hp =
        attacker.IsMonster() ? &RoomSender::AddPacket_Monster_AdjustHP : &RoomSender::AddPacket_Player_AdjustHP;
    if (!Together::Tell(take_hp, attacker.pClientID(), -_damage)) attacker.Damage(_damage);
  }

  const int32_t _damage = PartOf(_status.pHpMax_Calculated(), Param(1));
};

}  // namespace

AT_START {
  using enum EBufType;
  // An immunity only has to be there: the resistance checks look for it.
  Buff_Creator::RegisterRange<LastingBuff>(Bf_Immune_Blood, Bf_Immune_Fascination);
  Buff_Creator::Register<Buff_Invincibility>(Bf_Invincibility);
  Buff_Creator::Register<Buff_GetUpAndGo>(GetUpAndGo);
  Buff_Creator::Register<Buff_ResistantCC>(Bf_ResistantCC);
  Buff_Creator::Register<Buff_RemoveDebuff>(RemoveDebuff);
  Buff_Creator::Register<Buff_Shield>(Shield);
  Buff_Creator::Register<Buff_ManaShield>(ManaShield);
  Buff_Creator::Register<Buff_ReflexDmg>(Bf_ReflexDmg);
}
