/*
 * Drops one blast on a spot: Init fixes the strength and the place, and the routine it starts
 * waits, plays the effect, deals the damage once and despawns.
 */
#include "game/combat/areas/ColliderEntity_Cannonry.h"

#include "engine/core/Engine.h"
#include "enums/Resource.h"
#include "game/buffs/BuffActions.h"
#include "game/combat/Character.h"
#include "game/combat/Effects.h"

void ColliderEntity_Cannonry::Init(const Character& caster, int32_t roomID, float delay, float x, float attRate,
                                   float /*slowTime*/, float /*slowRate*/) {
  _casterType = caster.pEntityType();
  _team = caster.pTeam();
  // Taken at the cast, so later changes to the caster do not count. Rounded down: a rate of 1.5 on
  // 101 gives 151.
  _attMin = FloorToInt(attRate * static_cast<float>(caster.pStatus().pAttMin_Calculated()));
  _attMax = FloorToInt(attRate * static_cast<float>(caster.pStatus().pAttMax_Calculated()));
  StandOnFloor(roomID, x);
  LoadResource(prefab::Effect_Cannonry);
  StartRoutine(CoUpdate(delay));
}

// Until the shot, its visual only marks the place.
engine::Task<> ColliderEntity_Cannonry::CoUpdate(float delay) {
  constexpr float kSecondsOfFall = 0.35f, kSecondsOfSmoke = 3;
  // With a delay of 1 the effect starts at 1 second, the damage falls at 1.35 and the area goes at
  // 4.35.
  co_await engine::Seconds(delay);
  if (_gbjResource) PlayEffect(*_gbjResource);
  PlaySound(sound::Monster_BigGolem_Cannonry);
  co_await engine::Seconds(kSecondsOfFall);
  StopParticles();
  DoDamage();
  co_await engine::Seconds(kSecondsOfSmoke);
  Despawn();
}

void ColliderEntity_Cannonry::DoDamage() {
  const Box blast = pBoxWorld_Body();
  for (const engine::Ref<Character>& enemy : CharactersInRoom()) {
    if (!enemy || enemy->pTeam() == _team) continue;
    // Rolled before the overlap test, so an enemy out of reach uses up a random number too; moving
    // it would shift the later rolls.
    const int32_t damage = engine().random.RangeInclusive(_attMin, _attMax);
    if (blast.Overlaps(enemy->pBoxWorld_Def())) Hurt(*enemy, damage, BuffActions::DamageText(*enemy));
  }
}
