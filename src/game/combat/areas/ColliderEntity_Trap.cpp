/*
 * Lays a trap on the floor of a room, waits out a fuse and strikes the players in a box once. Both
 * kinds start in Lay, which keeps the damage range that Blast rolls from, so Lay has to run first.
 * The lightning trap watches for a touch before its fuse starts. Blast does nothing on a client
 * for which Together::DecidesHere is false, though effects and sounds play there too.
 */
#include "game/combat/areas/ColliderEntity_Trap.h"

#include "engine/core/Engine.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "game/buffs/Buff_Creator.h"
#include "game/combat/Character.h"
#include "game/party/Together.h"

namespace {

constexpr float kSecondsAfterBlast = 1;

void PlayOnTrap(const engine::SceneObject* visual, std::string_view animation, bool loop) {
  if (auto* animator = visual ? visual->GetComponentInChildren<engine::SkeletonRenderer>(true) : nullptr)
    animator->skeleton().Play(animation, loop);
}

}  // namespace

void ColliderEntity_Trap::Lay(std::string uid, int32_t roomID, float x, int32_t damageMin, int32_t damageMax,
                              prefab resource) {
  _uid = std::move(uid);
  _damageMin = damageMin;
  _damageMax = damageMax;
  StandOnFloor(roomID, x);
  LoadResource(resource);
}

void ColliderEntity_Trap::Blast(const Box& box, EBufType ailment, const BuffParameters& parameters) {
  if (!Together::DecidesHere()) return;
  for (const engine::Ref<Character>& player : PlayersTouching(box)) {
    if (player) DoDamage(*player);
    // The reference is tested again, because the damage just done may have removed the player.
    if (player && Buff_Creator::CheckCreatable(player->pBuffs(), ailment, parameters, true))
      Afflict(*player, ailment, parameters);
  }
}

// Draws a whole number with both ends included, anew for each player: 10 and 12 give 10, 11 or 12.
void ColliderEntity_Trap::DoDamage(Character& target) {
  Hurt(target, engine().random.RangeInclusive(_damageMin, _damageMax), ECharacTextType::MonsterDamage);
}

// ---- Lightning ----

void ColliderEntity_TrapElectric::Init(std::string uid, int32_t roomID, float x, int32_t damageMin, int32_t damageMax) {
  // An object that is laid a second time still carries the flag of its last blast, and Explode
  // would return at once.
  _isExploded = false;
  Lay(std::move(uid), roomID, x, damageMin, damageMax, prefab::Effect_TrapElectric);
  PlayOnTrap(pGbjResource(), "idle", true);
  PlaySound(sound::TrapElectric);
  StartRoutine(CoCheckCollision(), "CoCheckCollision");
}

engine::Task<> ColliderEntity_TrapElectric::CoCheckCollision() {
  const Box trigger = pBoxWorld_Body();
  while (PlayersTouching(trigger).empty()) co_await engine::NextFrame();
  // A client that saw the touch waits here until it is the one that decides, and goes on even if
  // the player has left the box meanwhile.
  co_await engine::Until(Together::DecidesHere);
  if (!Together::Tell(&RoomSender::Add_RP_CreationistTrapElectricExplosion, _uid)) Explode();
}

void ColliderEntity_TrapElectric::Explode() {
  if (std::exchange(_isExploded, true)) return;
  // When the call comes from outside the routine, the watch has to end, or it could announce the
  // explosion again.
  StopRoutine("CoCheckCollision");
  StartRoutine(CoExplode());
}

engine::Task<> ColliderEntity_TrapElectric::CoExplode() {
  constexpr float kFuse = 0.5f, kChance = 2, kSecondsOfShock = 1;
  co_await engine::Seconds(kFuse);
  DespawnResource();
  PlayOnTrap(ShowEffect(prefab::Effect_TrapElectricExplosion), "trap", false);
  PlaySound(sound::TrapElectricExplosion);
  // Strikes those who stand in this box now, half a second after the fuse was lit; whoever lit it
  // may have left.
  Blast(GetBoxWorld("Explosion"), EBufType::Electric, {kChance, kSecondsOfShock});
  co_await engine::Seconds(kSecondsAfterBlast);
  Despawn();
}

// ---- Fire ----

void ColliderEntity_TrapFire::Init(std::string uid, int32_t roomID, float x, int32_t damageMin, int32_t damageMax) {
  Lay(std::move(uid), roomID, x, damageMin, damageMax, prefab::Effect_TrapBurn);
  PlayOnTrap(pGbjResource(), "fire", false);
  StartRoutine(CoExplode());
}

engine::Task<> ColliderEntity_TrapFire::CoExplode() {
  constexpr float kFuse = 0.3f, kChance = 0.5f, kSecondsOfBurning = 5, kShareOfHp = 0.05f;
  co_await engine::Seconds(kFuse);
  PlaySound(sound::TrapBurn);
  Blast(pBoxWorld_Body(), EBufType::Burn, {kChance, kSecondsOfBurning, kShareOfHp});
  co_await engine::Seconds(kSecondsAfterBlast);
  Despawn();
}
