/*
 * Gives legendary options their shared ground: merging options of one type, carrying a rest over
 * to the successor, and striking monsters around a point. Construction runs from base to derived,
 * so fields that a derived option sets from Strength() already hold the merged sum. Strikes roll
 * damage here and pass it on through Together.
 */
#include "game/buffs/legends/LegendBuffs.h"

#include "core/AtStart.h"
#include "game/buffs/BuffActions.h"
#include "game/buffs/Buff_Creator.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/CollisionManager.h"
#include "game/map/MapRoom.h"
#include "game/party/Together.h"

using namespace BuffActions;

Buff_Legend::Buff_Legend(const BuffOrigin& origin) : LastingBuff(origin, Entrance::Shown) {
  _isItem = true;
  const auto* earlier = KindOf(Type()) == EBufKind::Merging ? _owner.GetBuff<Buff_Legend>(Type()) : nullptr;
  if (!earlier) return;
  // Sums build up along a chain: pieces of 0.1, 0.2 and 0.3 leave one buff with 0.6. The strength
  // has to be read before the earlier buff is removed.
  _strength += earlier->_strength;
  _owner.Remove(earlier);
}

std::vector<Character*> Buff_Legend::StrikeAround(const Character& centre, float reach, float rate, prefab effect) {
  constexpr float kHalfHeight = 0.2f;
  const Character& owner = Owner();
  const MapRoom* room = owner.FindRoom();
  if (!room) return {};

  // The box is wide but flat: a reach of 1 spans 2 across and only 0.4 in height, so monsters well
  // above or below the body centre are missed.
  const Box box =
      Box{-reach, -kHalfHeight, reach, kHalfHeight}.Shifted(centre.GetBoneWorldPos(ECharBoneType::Body_Center));
  std::vector<Character*> struck;
  for (Entity* entity : CollisionManager::CollisionMulti(box, owner.pEntityType(), owner.pTeam(),
                                                         room->pAttackableEntities(), {owner.pTeam()})) {
    Character* monster = entity->AsCharacter();
    if (!monster || !monster->IsMonster()) continue;
    if (effect != prefab::None) Together::ShowEffect(*monster, effect);
    // The attack is rolled anew for each monster, so one strike can deal different damage to each.
    Together::Hurt(
        *monster, PartOf(RollAttack(_status), rate),
        {.type = ECharacTextType::MonsterDamage, .seconds = Character::kDamageTextSeconds, .shakes_in_room = true});
    struck.push_back(monster);
  }
  return struck;
}

// It goes on with the cool-down of a buff of its type that has ended in this frame: one that was merged into it, or the
// same option before the status was refreshed.
Buff_LegendWithCoolDown::Buff_LegendWithCoolDown(const BuffOrigin& origin, size_t delay_index)
    : Buff_Legend(origin), _delay(Param(delay_index)), _remainTime(_owner.TakeCoolDown(Type()).value_or(_delay)) {}

void Buff_LegendWithCoolDown::OnDestroy() {
  Buff::OnDestroy();
  // A rest of 10 seconds with 3 left goes on at 3 in the successor; otherwise each status refresh
  // would restart the full wait.
  if (Type() != EBufType::Legend_DamagePerHp) _owner.LeaveCoolDown(Type(), _remainTime);  // that one always starts anew
}

void Buff_Legend_DamageAndKnockbackWhenRevive::Strike() {
  constexpr float kCertain = 2, kKnockbackDistance = 1;
  for (Character* monster : StrikeAround(Owner(), _distance, _attRate, prefab::MonsterExplosion_Yellow)) {
    // StrikeAround also returns monsters that its damage has just killed.
    if (monster->IsDied_EnterPortal()) continue;
    Together::AddBuff(*monster, EBufType::Knockback, {kCertain, kKnockbackDistance, DirectionAway(Owner(), *monster)},
                      Owner());
  }
}

AT_START {
  Buff_Creator::RegisterEach<Buff_Legend_ImmunePerTime, Buff_Legend_ReducePieRate, Buff_Legend_DamageWhenMaxHP,
                             Buff_Legend_EliteMonDamageRate, Buff_Legend_SkillPowerMyHpPer, Buff_Legend_DamagePerHp,
                             Buff_Legend_ReflexCC, Buff_Legend_FixAttMax, Buff_Legend_SkillRange,
                             Buff_Legend_ProjectileSkillRange, Buff_Legend_DefaultProjectileThrough,
                             Buff_Legend_SkillAnimChance, Buff_Legend_MoveSkillDistance, Buff_Legend_EnemySight,
                             Buff_Legend_DamageAndKnockbackWhenRevive>();
}
